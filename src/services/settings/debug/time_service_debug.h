#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "kit/debug/debug_menu_page.h"

namespace engine {
class Dropdown;
}

namespace settings {

class TimeService;

// A row with a step that its two buttons add and take away.
class TimeOffsetUnitPanel : public engine::Component {
public:
    void Init(std::string label, std::function<void()> addOffset, std::function<void()> subtractOffset);
    void Add() { m_addOffset(); }
    void Subtract() { m_subtractOffset(); }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_label;
    std::function<void()> m_addOffset, m_subtractOffset;
};

// Shows testers the game's clock, and lets them shift it and make it run faster.
class TimeServiceDebug : public engine::Component, public engine::IUpdated {
public:
    void AddOffset(std::int64_t seconds);
    void ClearOffset();
    void UpdateMultiplierFactor(int amount);
    void ClearMultiplier();
    void SetSetSaveMode(int index);

    // The offset as "1D 2H 30S ".
    static std::string FormatOffsetAsHumanReadableString(std::int64_t seconds);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void AddRow(engine::SceneObject& parent, const char* label, int step, std::function<void(int)> apply);

    engine::Ref<engine::Label> m_remoteUtcTimeText, m_systemUtcTimeText, m_systemNowTimeText, m_timeAtLastSyncText;
    engine::Ref<engine::Label> m_uptimeAtLastSyncText, m_timeTypeText, m_currentUptimeText;
    engine::Ref<engine::Label> m_currentOffset, m_timeMultiplierFactorLabel, m_timeMultiplierFactorOffset;
    engine::Shared<engine::Template> m_rowTemplate;
    engine::Ref<engine::SceneObject> m_timeOffsetParent, m_timeMultiplierParent;
    engine::Ref<engine::Dropdown> m_saveModeDropdown;
    engine::Ref<TimeService> m_timeService;
};

class TimeServicePage : public debug::DebugMenuPage {};

}  // namespace settings
