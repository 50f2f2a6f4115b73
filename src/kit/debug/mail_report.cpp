#include "kit/debug/mail_report.h"

#include "engine/app/screen.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/log_utils.h"

namespace debug {

bool OpenMailReport(engine::Screen& screen, std::string_view subject, std::string_view body) {
    using foundation::PercentEncode;
    if (screen.OpenMail("mailto:?subject=" + PercentEncode(subject) + "&body=" + PercentEncode(body))) return true;
    foundation::LogUtils::WarningLog("No program on this device takes the mail.");
    return false;
}

}  // namespace debug
