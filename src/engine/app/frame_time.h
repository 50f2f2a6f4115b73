#pragma once

#include <cstdint>

namespace engine {

// The game's time, stepped once a frame. Nobody else reads a clock for it, so a test can step it as it likes.
class FrameTime {
public:
    // The longest frame: one that took longer counts as this long.
    static constexpr float k_longestDelta = 1.f / 10;
    static constexpr float k_fixedStep = 1.f / 50;

    // The seconds since the last frame, scaled and as they were.
    float Delta() const { return m_delta; }
    float UnscaledDelta() const { return m_unscaledDelta; }
    // The seconds since the start, scaled and as they were.
    double Now() const { return m_now; }
    double UnscaledNow() const { return m_unscaledNow; }
    // The frame's length and the time, neither scaled nor capped: for whoever measures how smoothly the game runs.
    float RealDelta() const { return m_realDelta; }
    double RealNow() const { return m_realNow; }
    std::int64_t Frame() const { return m_frame; }

    float Scale() const { return m_scale; }
    void SetScale(float scale) { m_scale = scale; }

    void Step(float seconds);

    // Counts off one fixed step that has become due in scaled time; false when none is.
    bool TakeFixedStep();

private:
    float m_delta = 0;
    float m_unscaledDelta = 0;
    float m_realDelta = 0;
    double m_realNow = 0;
    double m_now = 0;
    double m_unscaledNow = 0;
    double m_fixedNow = 0;
    std::int64_t m_frame = 0;
    float m_scale = 1;
};

}  // namespace engine
