#pragma once

#include <cstdint>
#include <optional>

#include "kit/framework/services/service.h"

namespace engine {
class IDeviceClock;
class Preferences;
}  // namespace engine

namespace framework {

// How long the last start took, kept on the device.
class NetActiveTimeSinceStartupSave {
public:
    explicit NetActiveTimeSinceStartupSave(engine::Preferences& preferences) : m_preferences(preferences) {}

    void Save(double seconds);
    float NetActiveTimeSinceStartupSeconds() const;

private:
    engine::Preferences& m_preferences;
};

// Measures how long the player waits for the game to start. Time in which they are elsewhere or read a question doesn't count.
class NetActiveTimeSinceStartupProvider : public IService, public IAppFocusSubscriber {
public:
    NetActiveTimeSinceStartupProvider(const engine::IDeviceClock& clock, framework::NetActiveTimeSinceStartupSave save)
        : m_clock(clock), m_save(save) {}

    // Begins to measure, with the seconds for which the program has run already.
    void Start(double startOffset);
    // Stops the measuring for a while. Pauses nest.
    void Pause();
    void Unpause();
    // Ends the measuring, as the first scene of the game is ready, and saves the time.
    void End();

    double NetActiveTimeSinceStartupSeconds() const;
    const framework::NetActiveTimeSinceStartupSave& NetActiveTimeSinceStartupSave() const { return m_save; }

    void AppLostFocus() override { Pause(); }
    void AppGainedFocus() override { Unpause(); }

private:
    const engine::IDeviceClock& m_clock;
    framework::NetActiveTimeSinceStartupSave m_save;
    double m_countedSeconds = 0;
    std::optional<std::int64_t> m_runningSince;
    int m_numberOfActivePauses = 0;
    bool m_isMeasuring = false;
};

}  // namespace framework
