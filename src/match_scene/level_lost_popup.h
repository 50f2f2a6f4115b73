/*
 * Declares the lost-level popup as a state that decides, a mono that holds the scene's references
 * and a view that fills them in. The state's base finds the view when it attaches and calls its
 * Init with the level from GetLevelData, and the mono creates that view.
 */
#pragma once

#include "match_scene/level_popup_base.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// Declared ahead because the state names it as a template argument before the class is defined.
class FVLevelLostPopup;

// The level is lost, which takes the life that was promised for it. The player tries again or leaves.
class FSLevelLostPopup : public FSLevelPopupBase<FVLevelLostPopup, MatchGameSceneServices> {
public:
    static constexpr const char* k_levelLostPopupDismissedMessage = "LevelLostPopupDismissed";
    static constexpr const char* k_levelRetryButtonPressedMessage = "LevelRetryButtonPressed";

    explicit FSLevelLostPopup(MatchGameSceneServices& services);

protected:
    const match3::LevelData& GetLevelData() const override;
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void HandleRetry(MatchStartReason reason);
    void OnCloseRequested();

    // Empty until a retry or a close has settled where to go; StateUpdate_Active takes it and
    // empties it again.
    std::string m_sceneToLoad;
    // Set by the first dismissal and not reset afterwards.
    bool m_closeRequested = false;
};

class FMLevelLostPopup : public FMLevelPopupBase {
public:
    engine::Maybe<foundation::LocalisedTextLabel> TitleText() const;
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_titleText;
};

class FVLevelLostPopup : public FVLevelPopupBase<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    explicit FVLevelLostPopup(FMLevelLostPopup& mono) : FVLevelPopupBase(mono), m_mono(mono) {}

    void Init(const match3::LevelData& level, const match3::IObjectiveTypeRegister& objectiveTypes) override;

protected:
    PreferencesList SharedUIPrefs() const override;
    void StateEntry_Presenting() override;

private:
    // The same object that the base holds, kept with its own type to reach TitleText.
    FMLevelLostPopup& m_mono;
};

}  // namespace match_scene
