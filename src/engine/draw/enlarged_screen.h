#pragma once

#include <glm/vec2.hpp>

namespace engine {

class Screen;

// Makes the screen so many times larger while it lives, and what is drawn goes to memory: for a picture that is finer than the screen.
class [[nodiscard]] EnlargedScreen {
public:
    EnlargedScreen(Screen& screen, int scale);
    EnlargedScreen(const EnlargedScreen&) = delete;
    EnlargedScreen& operator=(const EnlargedScreen&) = delete;
    ~EnlargedScreen();

private:
    void Resize(glm::ivec2 size, glm::ivec2 notchMin, glm::ivec2 notchMax);

    Screen& m_screen;
    const glm::ivec2 m_size, m_notchMin, m_notchMax;
    unsigned m_picture = 0;
    unsigned m_stores[2] = {};
};

}  // namespace engine
