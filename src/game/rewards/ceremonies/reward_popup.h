#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/ui/event_list.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "game/rewards/ceremonies/reward_chest.h"
#include "kit/framework/flow/flow_view_mono.h"

namespace engine {
class Canvas;
class TouchReceiver;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace hud {
class DarkeningCanvasPriorityArbitrationContestant;
}

namespace rewards {

class InventoryItemSpriteAtlas;

class CurrencyStreamSettingsProvider;
class RewardUIElementMono;

enum class RewardFlowStateSettingsEnum { None, IgnoreInventoryStream };

// The parts of a reward popup. In the names of its animation states "{0}" stands for the number of rewards that are shown.
class FMRewardBase : public framework::FMAnimated {
public:
    engine::Shared<InventoryItemSpriteAtlas> InventoryAtlas;
    engine::List<engine::Ref<RewardUIElementMono>> RewardMonos;  // one for each reward; further rewards are counted unseen
    engine::List<RewardChest> ChestTypes;
    engine::Ref<engine::SceneObject> ChestRoot;
    std::string PresentRewardsAnimName = "Present {0} Rewards";

    RewardFlowStateSettingsEnum RewardFlowStateSettings = RewardFlowStateSettingsEnum::None;
    engine::Shared<CurrencyStreamSettingsProvider> RewardStreamSettings;
    engine::EventList OnRewardStreamStart;

    presentation::ArbitrationPreferencesList ArbitrationPreferences;
    engine::Shared<hud::DarkeningCanvasPriorityArbitrationContestant> DarkeningContestant;  // may be none

    // Times in seconds, for views that claim each shard by itself.
    float DelayBeforeClaimVFX = 0.5f;
    float DelayBetweenClaimAnimations = 0.1f;

    // Raised when the popup is switched off, also when its scene ends.
    engine::Listeners<> DisabledEvent;
    engine::Listeners<> CutShortEvent;

    void SetTitleLabelKey(const std::string& key);
    void SetTapToOpenVisibility(bool isVisible);
    void SetTapToClaimVisibility(bool isVisible);
    void SetInputEnabled(bool isEnabled);
    void SetCanvasSortingOrder(int order);
    void RevertCanvasSortingOrderToDefault();

    // Plays a ceremony that the flow does not wait for.
    void PlayByItself(engine::Routine ceremony);
    bool IsPlayingByItself() const { return m_ceremony && m_ceremony->IsRunning(); }
    // Ends a ceremony that plays by itself: its rewards are counted at once. One that the flow waits for plays on.
    void CutShort();

    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override;

private:
    engine::Ref<engine::Canvas> m_canvas;
    std::optional<int> m_defaultCanvasSortingOrder;  // set while the canvas has another order
    engine::Ref<engine::TouchReceiver> m_inputReceiver;
    engine::Ref<foundation::LocalisedTextLabel> m_titleTextLabel, m_titleTextFrontLabel, m_tapToOpenLabel, m_tapToClaimLabel;
    engine::List<engine::Ref<engine::SceneObject>> m_toDeactivateOnDisable;
    std::shared_ptr<engine::RoutineHandle> m_ceremony;
};

// One of the scene's popups for any rewards. One view serves all its ceremonies.
class FMReward : public FMRewardBase {
public:
    bool IsCompatible(RewardPopupType type) const { return type == m_popupType; }

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    RewardPopupType m_popupType = RewardPopupType::Default;
};

}  // namespace rewards
