#pragma once

#include <string>
#include <string_view>

#include "engine/base/colour.h"

namespace foundation {

// Tags that the labels understand.
class RichTextUtils {
public:
    static std::string AddRichTextColorToString(std::string_view text, const engine::Colour& colour) {
        return "<color=#" + colour.ToHex() + ">" + std::string(text) + "</color>";
    }
};

}  // namespace foundation
