#include "kit/foundation/texts/text_template.h"

#include <charconv>

#include "kit/foundation/texts/culture_info.h"
#include "kit/foundation/texts/text_gap.h"

namespace foundation {

namespace {

std::string WriteParameter(const engine::Value& value, std::string_view format) {
    if (value.IsText()) return value.AsText();
    if (value.IsNull()) return {};
    if (!value.IsNumber() || (value.IsInteger() && format.empty())) return engine::WriteJson(value);
    return CultureInfo::InvariantCulture()->FormatNumber(value.AsNumber(), format);
}

// What stands between the braces: "1" or "1:00".
std::string FillPlaceholder(std::string_view placeholder, const TextParameters& parameters) {
    std::size_t index = 0;
    const char* end = placeholder.data() + placeholder.size();
    const auto [behind, error] = std::from_chars(placeholder.data(), end, index);
    if (error != std::errc() || (behind != end && *behind != ':'))
        throw engine::Error("Bad placeholder {" + std::string(placeholder) + "}");
    if (index >= parameters.size()) throw engine::Error("There is no parameter for {" + std::string(placeholder) + "}");
    return WriteParameter(parameters[index], behind == end ? std::string_view() : std::string_view(behind + 1, end));
}

}  // namespace

std::string FillTemplate(std::string_view text, const TextParameters& parameters) {
    const std::string_view whole = text;
    std::string filled;
    while (!text.empty()) {
        const std::size_t brace = std::min(text.find_first_of("{}"), text.size());
        filled += text.substr(0, brace);
        text.remove_prefix(brace);
        if (text.empty()) break;
        if (text.size() > 1 && text[1] == text[0]) {
            filled += text[0];
            text.remove_prefix(2);
            continue;
        }
        const std::size_t end = text.find('}');
        if (text[0] == '}' || end == text.npos) throw engine::Error("A brace stands alone");
        const std::string parameter = FillPlaceholder(text.substr(1, end - 1), parameters);
        ReportGap(whole, parameter);
        filled += parameter;
        text.remove_prefix(end + 1);
    }
    return filled;
}

}  // namespace foundation
