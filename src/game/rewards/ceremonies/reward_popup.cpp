#include "game/rewards/ceremonies/reward_popup.h"

#include <utility>

#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/ui/touch_receiver.h"
#include "game/hud/darkening.h"
#include "game/rewards/ceremonies/reward_view.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace rewards {

static const engine::Registered<FMReward> s_rewardPopup;

void FMRewardBase::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("InventoryAtlas", InventoryAtlas)("RewardMonos", RewardMonos)("ChestTypes", ChestTypes)("ChestRoot", ChestRoot);
    f("PresentRewardsAnimName", PresentRewardsAnimName)("RewardFlowStateSettings", RewardFlowStateSettings);
    f("RewardStreamSettings", RewardStreamSettings)("OnRewardStreamStart", OnRewardStreamStart);
    f("ArbitrationPreferences", ArbitrationPreferences)("DarkeningCanvasPriorityArbitrationContestant", DarkeningContestant);
    f("DelayBeforeClaimVFX", DelayBeforeClaimVFX)("DelayBetweenClaimAnimations", DelayBetweenClaimAnimations);
    f("Canvas", m_canvas)("InputReceiver", m_inputReceiver)("ToDeactivateOnDisable", m_toDeactivateOnDisable);
    f("TitleTextLabel", m_titleTextLabel)("TitleTextFrontLabel", m_titleTextFrontLabel);
    f("TapToOpenLabel", m_tapToOpenLabel)("TapToClaimLabel", m_tapToClaimLabel);
}

void FMRewardBase::SetTitleLabelKey(const std::string& key) {
    for (const auto& label : {m_titleTextLabel, m_titleTextFrontLabel}) {
        if (label) label->LocaliseWithKey(key);
    }
}

void FMRewardBase::SetTapToOpenVisibility(bool isVisible) {
    if (m_tapToOpenLabel) m_tapToOpenLabel->Object().SetActive(isVisible);
}

void FMRewardBase::SetTapToClaimVisibility(bool isVisible) {
    if (m_tapToClaimLabel) m_tapToClaimLabel->Object().SetActive(isVisible);
}

void FMRewardBase::SetInputEnabled(bool isEnabled) {
    if (m_inputReceiver) m_inputReceiver->SetEnabled(isEnabled);
}

void FMRewardBase::SetCanvasSortingOrder(int order) {
    if (!m_canvas) return;
    if (!m_defaultCanvasSortingOrder) m_defaultCanvasSortingOrder = m_canvas->SortOrder();
    m_canvas->SetSortOrder(order);
}

void FMRewardBase::RevertCanvasSortingOrderToDefault() {
    if (const auto order = std::exchange(m_defaultCanvasSortingOrder, std::nullopt)) m_canvas->SetSortOrder(*order);
}

void FMRewardBase::PlayByItself(engine::Routine ceremony) {
    Object().SetActive(true);
    m_ceremony = StartRoutine(std::move(ceremony));
}

void FMRewardBase::CutShort() {
    if (IsPlayingByItself()) CutShortEvent.Raise();
}

void FMRewardBase::OnDisabled() {
    m_ceremony.reset();
    for (const auto& object : m_toDeactivateOnDisable) {
        if (object) object->SetActive(false);
    }
    DisabledEvent.Raise();
}

void FMReward::Describe(engine::Fields& f) {
    FMRewardBase::Describe(f);
    f("PopupType", m_popupType);
}

std::unique_ptr<framework::FlowView> FMReward::CreateFlowView() { return std::make_unique<FVReward>(*this); }

}  // namespace rewards
