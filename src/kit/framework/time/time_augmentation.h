#pragma once

#include <deque>

#include "engine/app/frame_time.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace framework {

// Game time at a speed of its own: what advances by its delta time runs faster or slower with it.
class TimeAugmentation {
public:
    explicit TimeAugmentation(const engine::FrameTime& time) : m_time(time) {}

    float TimeScale() const { return m_timeScale; }
    float DeltaTime() const { return m_time.Delta() * m_timeScale; }
    bool HasAugmentation() const { return m_timeScale != 1; }

    // Sets the speed; raises the event even when it stays the same.
    void SetTimeScale(float timeScale);
    void ResetTimeScale() { SetTimeScale(1); }
    // Returns to normal speed and drops the listeners.
    void Reset();

    engine::Listeners<float> OnTimeScaleChanged;

private:
    const engine::FrameTime& m_time;
    float m_timeScale = 1;
};

// The app's time channels, by number; the world's camera moves by channel 0. Changing a channel that does not exist does
// nothing, and it runs at normal speed.
class TimeAugmentationService : public IService {
public:
    TimeAugmentationService(const engine::FrameTime& time, int numberChannels);

    engine::Maybe<TimeAugmentation> TryGetTimeAugment(int channel);
    void SetTimeScale(int channel, float timeScale);
    void ResetTimeScale(int channel);
    void ResetAllTimeScales();
    float DeltaTime(int channel);
    bool HasAugmentation(int channel);

private:
    const engine::FrameTime& m_time;
    std::deque<TimeAugmentation> m_timeScaleChannels;
};

}  // namespace framework
