#include "engine/app/frame_time.h"

#include <algorithm>

namespace engine {

void FrameTime::Step(float seconds) {
    m_realDelta = std::max(seconds, 0.f);
    m_realNow += m_realDelta;
    m_unscaledDelta = std::min(m_realDelta, k_longestDelta);
    m_delta = m_unscaledDelta * m_scale;
    m_unscaledNow += m_unscaledDelta;
    m_now += m_delta;
    ++m_frame;
}

bool FrameTime::TakeFixedStep() {
    constexpr double k_rounding = 1e-6;
    if (m_fixedNow + k_fixedStep > m_now + k_rounding) return false;
    m_fixedNow += k_fixedStep;
    return true;
}

}  // namespace engine
