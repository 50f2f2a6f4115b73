#pragma once

#include <glm/vec2.hpp>
#include <string>

namespace engine {

enum class HorizontalAlignment { Left, Centre, Right, Justified };
enum class VerticalAlignment { Top, Middle, Bottom };
// What becomes of text that the rectangle can't hold.
enum class TextOverflow { Show, Ellipsis };

// Everything that decides where the letters of a text stand.
struct TextStyle {
    std::string text;
    bool isRichText = true;
    std::string family;
    int weight = 400;
    float size = 36;
    float minSize = 0;  // how far the text may shrink to fit; 0 keeps its size
    glm::vec2 room{0};  // a width of 0 lets the text be as wide as it likes
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Top;
    bool isRightToLeft = false;
    bool isWrapping = true;
    bool keepsWordsWhole = false;  // never breaks a word, even one that is wider than the room
    TextOverflow overflow = TextOverflow::Show;
    float lineSpacing = 0;
    float characterSpacing = 0;
    std::string spriteFolder;

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

}  // namespace engine
