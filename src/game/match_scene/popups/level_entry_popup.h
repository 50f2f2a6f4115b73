#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/match_scene/popups/level_popup_base.h"
#include "kit/framework/widgets/scene_widgets.h"

namespace match_scene {

class FVLevelEntryPopup;

// Shows what is to be done in the next level, and what a win brings. The player begins the level from here.
class FSLevelEntryPopup : public FSLevelPopupBase<FVLevelEntryPopup, world::WorldSceneServices> {
public:
    static constexpr const char* k_levelEntryPopupCloseMessage = "CloseLevelEntryPopup";
    static constexpr const char* k_posOrNegSocialFeatureInfoMessage = "PosOrNegSocialFeatureInfo";
    static constexpr const char* k_playButtonPressedMessage = "EnterLevel";

    explicit FSLevelEntryPopup(world::WorldSceneServices& services);

protected:
    engine::Maybe<const match3::LevelData> GetLevelData() const override;
    void TryPurchasePreGameBoost(account::InventoryTypeEnum type) override;
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void EnterLevel();
    void Close();

    const bool m_isForStage;
};

class FMLevelEntryPopup : public FMLevelPopupBase {
public:
    engine::List<framework::ConditionalUI> ConditionalUIs;

    engine::Maybe<foundation::LocalisedTextLabel> MatchEntryButtonText() const;
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_matchEntryButtonText;
};

class FVLevelEntryPopup : public FVLevelPopupBase<world::WorldSceneServices, framework::WorldHUDTypes> {
public:
    explicit FVLevelEntryPopup(FMLevelEntryPopup& mono) : FVLevelPopupBase(mono), m_derivedMono(mono) {}

protected:
    PreferencesList SharedUIPrefs() const override;
    int FirstTier() const override { return m_services->winStreakService->GetTier(); }
    void StateFirstEntry_Presenting() override;
    void StateEntry_Presenting() override;
    // Presents the popup, and then shows how the win streak is unlocked.
    engine::Routine PresentSequence() override;

private:
    void InitialiseTitleText();
    void OnLevelIndexChanged(int) { InitialiseTitleText(); }

    FMLevelEntryPopup& m_derivedMono;
};

}  // namespace match_scene
