#pragma once

#include <array>
#include <glm/vec4.hpp>

#include "engine/draw/camera.h"

namespace engine {

// What a camera sees at one moment, worked out once for all the things that it draws.
class CameraView {
public:
    explicit CameraView(const Camera& camera);

    // Whether a part of the box may be in view.
    bool Contains(const Bounds& bounds) const;
    // A bit for each side of the view that the point lies beyond.
    std::uint8_t SidesPassedBy(const glm::vec3& point) const {
        const auto passes = [&](std::size_t side) { return (glm::dot(m_sides[side], glm::vec4(point, 1)) < 0) << side; };
        return static_cast<std::uint8_t>(passes(0) | passes(1) | passes(2) | passes(3));
    }
    bool ContainsWhole(const Bounds& bounds) const;
    // Whether the eye is in front of the plane, given as its normal and the offset in its equation.
    bool IsBefore(const glm::vec4& plane) const { return glm::dot(plane, m_eye) > 0; }
    // The direction from the point to the eye; of length 1 for a camera without perspective.
    glm::vec3 TowardsEye(const glm::vec3& point) const { return glm::vec3(m_eye) - point * m_eye.w; }
    // The width of a pixel at that point, in units of the world.
    float PixelWidth(const glm::vec3& point) const { return glm::dot(m_pixelWidth, glm::vec4(point, 1)); }
    float LeastPixelWidth(const Bounds& bounds) const;
    float HeightInPixels() const { return m_heightInPixels; }

    friend bool operator==(const CameraView&, const CameraView&) = default;

private:
    std::array<glm::vec4, 6> m_sides;  // the planes that bound the view, facing inwards
    glm::vec4 m_eye;                   // infinitely far away without perspective
    glm::vec4 m_pixelWidth;
    float m_heightInPixels;
};

}  // namespace engine
