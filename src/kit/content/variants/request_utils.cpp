#include "kit/content/variants/request_utils.h"

#include "engine/base/text.h"

namespace content {

namespace {

struct TokenWheel {
    std::string token;  // with its braces
    const std::vector<std::string>* values;
    std::size_t place = 0;
};

bool IsTokenName(std::string_view name) {
    return !name.empty() && std::all_of(name.begin(), name.end(), [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '_'); });
}

std::vector<std::string_view> FindTokenNames(std::string_view line) {
    std::vector<std::string_view> names;
    for (std::size_t open = line.find('{'); open != line.npos; open = line.find('{', open + 1)) {
        const std::size_t close = line.find('}', open);
        if (close == line.npos) break;
        const std::string_view name = line.substr(open + 1, close - open - 1);
        if (IsTokenName(name) && std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
    }
    return names;
}

std::string FillIn(std::string line, const std::vector<TokenWheel>& wheels) {
    for (const TokenWheel& wheel : wheels) {
        const std::string& value = (*wheel.values)[wheel.place];
        for (std::size_t at = line.find(wheel.token); at != line.npos; at = line.find(wheel.token, at + value.size())) {
            line.replace(at, wheel.token.size(), value);
        }
    }
    return line;
}

// Turns the wheels on to the next combination of tokens; false when every combination has been shown.
bool Advance(std::vector<TokenWheel>& wheels) {
    for (TokenWheel& wheel : wheels) {
        if (++wheel.place < wheel.values->size()) return true;
        wheel.place = 0;
    }
    return false;
}

}  // namespace

std::optional<ContentRequest> RequestUtils::ParseContentRequest(std::string_view request) {
    const bool isFullPack = request.starts_with(k_fullPackFilterPrefix);
    const bool isSpeculative = request.ends_with(k_speculativeRequestPrefix);
    if (isFullPack) request.remove_prefix(1);
    if (isSpeculative && !request.empty()) request.remove_suffix(1);
    // Requests may use wildcards in every place.
    auto parts =
        PackUtils::GetPermutationsAndDesignationsFromPackName(request, {.localOnly = !isFullPack, .logErrors = true, .filter = true});
    if (!parts) return std::nullopt;
    return ContentRequest{std::move(parts->Permutations), std::move(parts->Designations), isSpeculative};
}

std::vector<std::string> RequestUtils::GetAllTokenPermutations(std::string_view line,
                                                               const engine::OrderedMap<std::string, std::vector<std::string>>& tokens) {
    const std::vector<std::string> sublines = engine::Split(line, k_sublineSeparatorChar);
    const std::vector<std::string_view> names = FindTokenNames(line);
    if (tokens.empty() || names.empty()) return sublines;

    std::vector<TokenWheel> wheels;
    for (const std::string_view name : names) {
        const auto* values = tokens.Find(name);
        if (values && !values->empty()) wheels.push_back({"{" + std::string(name) + "}", values});
    }
    std::vector<std::string> requests;
    if (wheels.empty()) return requests;
    do {
        for (const std::string& subline : sublines) requests.push_back(FillIn(subline, wheels));
    } while (Advance(wheels));
    return requests;
}

}  // namespace content
