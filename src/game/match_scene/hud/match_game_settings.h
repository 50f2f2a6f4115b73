/*
 * Declares the settings menu as a flow state, a component that creates the view, and the view
 * itself, with a separate component for the group of buttons. The state handles messages and
 * reaches the view only to choose how it is dismissed. The view reads the services and pushes
 * their values into the group, which knows nothing about audio or haptics and just shows what it
 * is told.
 */
#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "kit/framework/widgets/toggles.h"

namespace presentation {
class AnimationFSMMono;
}

namespace match_scene {

// The menu over the board: music, sounds and haptics on and off, and the way out of the level. The board waits meanwhile.
class FSMatchGameSettings : public framework::Screen<FSUntilLevelIsWon<>, class FMMatchGameSettings, class FVMatchGameSettings> {
public:
    // Besides opening by name elsewhere, this text is matched in ProcessMessage, where it closes
    // the open menu.
    static constexpr const char* k_settingsMessage = "Settings";
    // Leads to the quit popup, and not merely out of the menu.
    static constexpr const char* k_closeMessage = "Close";

    using Screen::Screen;

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void SetDismissType(framework::SharedUIDismissType type);
};

// The menu's buttons, which unfold together.
class MatchSettingGroupMono : public engine::Component {
public:
    // State names of the group's animator; they must match the states set up there.
    static constexpr const char* k_showAnimName = "Show";
    static constexpr const char* k_hideAnimName = "Hide";

    void ToggleGroup(bool turningOn);
    // `on` shows music and sounds as muted, and haptics as switched off. `skip` shows it without animation.
    void ToggleMusicSubButton(bool on, bool skip) { m_toggleMusic->ToggleButton(on, skip, false); }
    void ToggleSFXSubButton(bool on, bool skip) { m_toggleSFX->ToggleButton(on, skip, false); }
    void ToggleHapticsSubButton(bool on, bool skip) { m_toggleHaptics->ToggleButton(on, skip, false); }
    void SetHapticsGameObjectActive(bool active);
    void SetQuitLevelGameBtnObjectActive(bool active);

    void Describe(engine::Fields& f) override;

private:
    // These references are filled from data through Describe and are used without a null check, so
    // the group needs all of them set.
    engine::Ref<framework::UIToggleMono> m_toggleMusic;
    engine::Ref<framework::UIToggleMono> m_toggleSFX;
    engine::Ref<framework::UIToggleMono> m_toggleHaptics;
    engine::Ref<presentation::AnimationFSMMono> m_groupAnimator;
    // A plain scene object is enough, as the group only switches it on and off.
    engine::Ref<engine::SceneObject> m_quitLevelButton;
};

class FMMatchGameSettings : public framework::FlowViewMono {
public:
    MatchSettingGroupMono& Group() const { return *m_matchSettingGroupMono; }
    engine::SceneObject& ToggleLayoutGroup() const { return *m_toggleLayoutGroup; }
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<MatchSettingGroupMono> m_matchSettingGroupMono;
    // The object whose layout is rebuilt after buttons have been shown or hidden.
    engine::Ref<engine::SceneObject> m_toggleLayoutGroup;
};

class FVMatchGameSettings : public framework::FVSharedUI<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    explicit FVMatchGameSettings(FMMatchGameSettings& mono) : m_mono(mono) {}

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }
    PreferencesList SharedUIPrefs() const override;
    void StateEntry_Presenting() override;
    void StateEntry_Dismissing() override;

private:
    // The component passes itself in when it creates the view, and must outlive it.
    FMMatchGameSettings& m_mono;
};

}  // namespace match_scene
