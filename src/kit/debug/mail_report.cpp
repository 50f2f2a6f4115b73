#include "kit/debug/mail_report.h"

#include "engine/app/screen.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/log_utils.h"

namespace debug {

// The system hands no program an address of more than 128 kB.
static std::string FittingBody(std::string_view body) {
    constexpr std::size_t k_longest = 100'000;
    std::string text = foundation::PercentEncode(body);
    if (text.size() <= k_longest) return text;
    const std::size_t line = text.find("%0A", text.size() - k_longest);
    return foundation::PercentEncode("This is only the end: the whole is too long for a mail.") +
           (line == text.npos ? "" : text.substr(line));
}

bool OpenMailReport(engine::Screen& screen, std::string_view subject, std::string_view body) {
    if (screen.OpenMail("mailto:?subject=" + foundation::PercentEncode(subject) + "&body=" + FittingBody(body))) return true;
    foundation::LogUtils::WarningLog("No program on this device takes the mail.");
    return false;
}

}  // namespace debug
