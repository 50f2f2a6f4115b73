#include "engine/draw/text/rich_text.h"

#include <array>
#include <cstdlib>
#include <utility>

namespace engine {

namespace {

// Stands for a sprite in the plain text.
constexpr std::string_view k_objectCharacter = "\xEF\xBF\xBC";

constexpr std::array<std::pair<std::string_view, RichText::Kind>, 8> k_tags{{{"b", RichText::Kind::Bold},
                                                                             {"i", RichText::Kind::Italic},
                                                                             {"u", RichText::Kind::Underline},
                                                                             {"s", RichText::Kind::Strikethrough},
                                                                             {"color", RichText::Kind::Colour},
                                                                             {"size", RichText::Kind::Size},
                                                                             {"link", RichText::Kind::Link},
                                                                             {"sprite", RichText::Kind::Sprite}}};

constexpr std::array<std::pair<std::string_view, Colour>, 8> k_colours{{{"white", {1, 1, 1, 1}},
                                                                        {"black", {0, 0, 0, 1}},
                                                                        {"red", {1, 0, 0, 1}},
                                                                        {"green", {0, 0.5f, 0, 1}},
                                                                        {"blue", {0, 0, 1, 1}},
                                                                        {"yellow", {1, 0.92f, 0.016f, 1}},
                                                                        {"orange", {1, 0.5f, 0, 1}},
                                                                        {"grey", {0.5f, 0.5f, 0.5f, 1}}}};

std::string_view Unquoted(std::string_view text) {
    const bool isQuoted = text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front();
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

std::optional<Colour> FindColour(std::string_view text) {
    for (const auto& [name, colour] : k_colours) {
        if (name == text) return colour;
    }
    return text.starts_with('#') ? Colour::ParseHex(text) : std::nullopt;
}

// What stands between "<" and ">"; none when it is no opening tag that is known.
std::optional<RichText::Span> ReadTag(std::string_view tag) {
    const auto nameEnd = tag.find_first_of(" =");
    const std::string_view name = tag.substr(0, nameEnd);
    std::string_view value = nameEnd == tag.npos ? std::string_view() : tag.substr(nameEnd + 1);
    const auto known = std::find_if(k_tags.begin(), k_tags.end(), [&](const auto& entry) { return entry.first == name; });
    if (known == k_tags.end()) return {};

    RichText::Span span{known->second};
    switch (span.kind) {
        case RichText::Kind::Colour: {
            const auto colour = FindColour(Unquoted(value));
            if (!colour) return {};
            span.colour = *colour;
            return span;
        }
        case RichText::Kind::Size:
            span.size = std::strtof(std::string(Unquoted(value)).c_str(), nullptr);
            span.isShare = value.find('%') != value.npos;
            if (span.isShare) span.size /= 100;
            if (!(span.size > 0)) return {};
            return span;
        case RichText::Kind::Sprite:
            if (value.starts_with("name=")) value.remove_prefix(5);
            [[fallthrough]];
        case RichText::Kind::Link:
            if (value.empty()) return {};
            span.value = Unquoted(value);
            return span;
        default: return value.empty() ? std::optional(span) : std::nullopt;
    }
}

}  // namespace

RichText RichText::Parse(std::string_view text) {
    RichText rich;
    std::vector<std::size_t> open;  // spans whose end hasn't come yet
    const auto close = [&](std::string_view name) {
        for (auto last = open.rbegin(); last != open.rend(); ++last) {
            Span& span = rich.spans[*last];
            const auto matches = [&](const auto& entry) { return entry.first == name && entry.second == span.kind; };
            if (std::none_of(k_tags.begin(), k_tags.end(), matches)) continue;
            span.end = rich.plain.size();
            open.erase(std::next(last).base());
            return true;
        }
        return false;
    };

    while (!text.empty()) {
        const auto begin = text.find('<');
        rich.plain += text.substr(0, begin);
        if (begin == text.npos) break;
        text.remove_prefix(begin);
        const auto end = text.find('>');
        const std::string_view tag = end == text.npos ? std::string_view() : text.substr(1, end - 1);
        if (tag == "br") {
            rich.plain += '\n';
        } else if (tag.starts_with('/') && close(tag.substr(1))) {
            // the tag has ended a span; there is nothing else to do
        } else if (auto span = ReadTag(tag)) {
            span->begin = rich.plain.size();
            if (span->kind == Kind::Sprite) {
                rich.plain += k_objectCharacter;
                span->end = rich.plain.size();
            } else {
                open.push_back(rich.spans.size());
            }
            rich.spans.push_back(std::move(*span));
        } else {
            rich.plain += '<';
            text.remove_prefix(1);
            continue;
        }
        text.remove_prefix(end + 1);
    }
    for (const std::size_t span : open) rich.spans[span].end = rich.plain.size();
    return rich;
}

}  // namespace engine
