#include "game/world_ui/concepts/concept_introduction_popup.h"

#include <fmt/format.h>

#include "engine/data/type_registry.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/account/game_account_service.h"

namespace world_ui {

namespace {

const engine::Registered<FMInGameBoostConceptIntroductionRewardPopup> s_boostIntroductionPopup;

class FVConceptIntroductionRewardPopup : public world::FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override { return world::HideWorldHUDBehindFade(1, 2); }
};

}  // namespace

FMConceptIntroductionRewardPopup::FMConceptIntroductionRewardPopup() = default;
FMConceptIntroductionRewardPopup::~FMConceptIntroductionRewardPopup() = default;

void FMConceptIntroductionRewardPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("NameText", m_nameText)("NameBackingText", m_nameBackingText)("MessageText", m_messageText);
    f("RewardUIElementMono", m_rewardUIElementMono)("InventoryAtlas", m_inventoryAtlas);
}

std::unique_ptr<framework::FlowView> FMConceptIntroductionRewardPopup::CreateFlowView() {
    return std::make_unique<FVConceptIntroductionRewardPopup>(*this);
}

void FMConceptIntroductionRewardPopup::Show(const std::string& nameKey, const std::string& descriptionKey,
                                            const engine::List<inventory::ItemPtr>& rewards) {
    m_nameText->LocaliseWithKey(nameKey);
    if (m_nameBackingText) m_nameBackingText->LocaliseWithKey(nameKey);
    m_messageText->LocaliseWithKey(descriptionKey);
    m_rewardUIElementMono->SetVisibility(!rewards.empty());
    if (rewards.empty()) return;
    m_rewardView = rewards::RewardUIElementFactory::CreateView(rewards.front(), *m_rewardUIElementMono,
                                                               m_inventoryAtlas->GetSpriteForItem(rewards.front().get()));
}

template <class T>
FSConceptIntroductionRewardPopup<T>::FSConceptIntroductionRewardPopup(world::WorldSceneServices& services, IntroducedConcept<T> introduced)
    : FSWorldBase(services), m_concept(std::move(introduced)) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<typename ConceptPopupOf<T>::Mono>>(*services.stage);
}

template <class T>
void FSConceptIntroductionRewardPopup<T>::StateEntry_Attaching() {
    m_services.stage->template Find<typename ConceptPopupOf<T>::Mono>()->Show(m_concept.NameLocalisationKey,
                                                                              m_concept.DescriptionLocalisationKey, m_concept.Rewards);
    FSWorldBase::StateEntry_Attaching();
}

template <class T>
framework::IFlowMessage::ProcessResult FSConceptIntroductionRewardPopup<T>::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != k_claimMessage) return FSWorldBase::ProcessMessage(message);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

template <class T>
void FSConceptIntroductionRewardSequence<T>::StateUpdate_Active() {
    if (!Stack()->ReadyForRequest()) return;
    switch (m_sequenceStage) {
        case SequenceStageEnum::ShowPopup:
            m_sequenceStage = SequenceStageEnum::ShowReward;
            // the introduction comes only once on this board, whatever becomes of it
            m_monitor.ClearPendingConcept(m_concept.Concept);
            Stack()->Push(NewState<FSConceptIntroductionRewardPopup<T>>(m_concept));
            break;
        case SequenceStageEnum::ShowReward:
            m_sequenceStage = SequenceStageEnum::Complete;
            ShowReward();
            break;
        case SequenceStageEnum::Complete: Stack()->Pop(); break;
    }
}

template <class T>
void FSConceptIntroductionRewardSequence<T>::ShowReward() {
    const std::string name = fmt::format("ConceptIntroduction_{}", engine::EnumName(m_concept.Concept));
    rewards::FSRewardBase& ceremony =
        rewards::RewardFlowStateBuilder::Create(m_services, {name, name, {}, account::CurrencyChangeReason::Award}, m_concept.Rewards)
            .HandlesInventoryRewarding(true)
            .WithoutDarkeningLayer()
            .Build();
    ceremony.RewardsHandledEvent.Add(this, &FSConceptIntroductionRewardSequence::OnRewardsHandled);
    Stack()->Push(ceremony);
}

// The gift and the note that it was given are saved together.
template <class T>
void FSConceptIntroductionRewardSequence<T>::OnRewardsHandled() {
    m_monitor.MarkConceptRewardPaid(m_concept.Concept);
    m_services.accountService->Account().SaveOnDevice();
}

template class FSConceptIntroductionRewardPopup<account::InGameBoostType>;
template class FSConceptIntroductionRewardSequence<account::InGameBoostType>;
template class FSConceptIntroductionRewardPopup<account::PreGameBoostType>;
template class FSConceptIntroductionRewardSequence<account::PreGameBoostType>;

}  // namespace world_ui
