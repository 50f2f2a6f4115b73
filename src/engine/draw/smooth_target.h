#pragma once

#include <glm/vec2.hpp>

namespace engine {

// A hidden picture with several samples to a pixel, which smooth the edges of solid things.
class SmoothTarget {
public:
    SmoothTarget(glm::ivec2 size, int samples);
    SmoothTarget(const SmoothTarget&) = delete;
    SmoothTarget& operator=(const SmoothTarget&) = delete;
    ~SmoothTarget();

    bool Fits(glm::ivec2 size, int samples) const { return size == m_size && samples == m_samples; }

    // What follows is drawn to it; End brings a part of it to the screen.
    void Begin();
    void End(glm::ivec2 corner, glm::ivec2 size);

private:
    glm::ivec2 m_size;
    int m_samples;
    unsigned m_frame = 0;
    unsigned m_colour = 0;
    unsigned m_depth = 0;
};

}  // namespace engine
