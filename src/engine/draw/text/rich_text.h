#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/colour.h"

namespace engine {

// A text apart from its tags. What no known tag is stays part of the text.
struct RichText {
    enum class Kind { Bold, Italic, Underline, Strikethrough, Colour, Size, Link, Sprite };
    // Where a tag holds, in bytes of the plain text.
    struct Span {
        Kind kind;
        std::size_t begin = 0;
        std::size_t end = 0;
        std::string value;  // the link's ID, the sprite's name
        Colour colour;
        float size = 0;  // in units of the canvas, or a share of the label's own
        bool isShare = false;
    };

    std::string plain;
    std::vector<Span> spans;

    static RichText Parse(std::string_view text);
};

}  // namespace engine
