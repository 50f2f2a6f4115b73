/*
 * Scales the frame's delta time separately for each numbered channel. The service creates its
 * channels once, and its methods that take a number look them up through TryGetTimeAugment, so the
 * range is checked in one place.
 */
#include "kit/framework/time/time_augmentation.h"

namespace framework {

void TimeAugmentation::SetTimeScale(float timeScale) {
    // Stored before the event, so a listener that asks for DeltaTime gets the new speed.
    m_timeScale = timeScale;
    OnTimeScaleChanged.Raise(timeScale);
}

void TimeAugmentation::Reset() {
    // Comes before the clearing, so the listeners still hear of the return to 1.
    ResetTimeScale();
    OnTimeScaleChanged.Clear();
}

TimeAugmentationService::TimeAugmentationService(const engine::FrameTime& time, int numberChannels) : m_time(time) {
    for (int i = 0; i < numberChannels; ++i) m_timeScaleChannels.emplace_back(time);
}

engine::Maybe<TimeAugmentation> TimeAugmentationService::TryGetTimeAugment(int channel) {
    const bool exists = channel >= 0 && channel < static_cast<int>(m_timeScaleChannels.size());
    return exists ? &m_timeScaleChannels[static_cast<std::size_t>(channel)] : nullptr;
}

void TimeAugmentationService::SetTimeScale(int channel, float timeScale) {
    if (const auto found = TryGetTimeAugment(channel)) found->SetTimeScale(timeScale);
}

void TimeAugmentationService::ResetTimeScale(int channel) { SetTimeScale(channel, 1); }

void TimeAugmentationService::ResetAllTimeScales() {
    for (TimeAugmentation& channel : m_timeScaleChannels) channel.ResetTimeScale();
}

float TimeAugmentationService::DeltaTime(int channel) {
    const auto found = TryGetTimeAugment(channel);
    // A frame of 0.02 seconds at a scale of 0.5 gives 0.01; without the channel it stays 0.02.
    return found ? found->DeltaTime() : m_time.Delta();
}

bool TimeAugmentationService::HasAugmentation(int channel) {
    const auto found = TryGetTimeAugment(channel);
    return found && found->HasAugmentation();
}

}  // namespace framework
