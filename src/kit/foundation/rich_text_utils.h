#pragma once

#include <string>
#include <string_view>

#include "engine/base/colour.h"

namespace foundation {

// Puts tags round texts, for labels that understand them.
class RichTextUtils {
public:
    static std::string AddRichTextColorToString(std::string_view text, const engine::Colour& colour) {
        return "<color=#" + colour.ToHex() + ">" + std::string(text) + "</color>";
    }
};

}  // namespace foundation
