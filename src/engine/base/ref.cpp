#include "engine/base/ref.h"

#include <string>
#include <string_view>

namespace engine {

void ThrowAbsent(const char* what) {
    // The compiler's text reads "… [T = engine::Camera]".
    std::string_view text = what;
    const auto begin = text.find("T = ");
    if (begin != text.npos) text = text.substr(begin + 4, text.find_first_of("];", begin) - begin - 4);
    throw Error("Used an absent " + std::string(text));
}

}  // namespace engine
