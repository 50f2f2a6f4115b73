#include "game/world/pos_or_neg/pos_or_neg_popup_view.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world/pos_or_neg/social_popup_target_player_mono.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_listeners.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"
#include "rules/framework/game_message_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_game_settings.h"

namespace world {

static const engine::Registered<FMPosOrNegSocialFeaturePopup> s_posOrNegPopup;

void FMPosOrNegSocialFeaturePopup::Describe(engine::Fields& f) {
    FMCardFeatureBase::Describe(f);
    f("PosOrNegSocialFeatureSettings", PosOrNegSocialFeatureSettings)("InventoryAtlas", InventoryAtlas)("TopBanner", TopBanner);
    f("TargetPlayerMono", TargetPlayerMono)("CardPickerMono", CardPickerMono)("FinalRewardMono", FinalRewardMono);
    f("RewardContextLabel", RewardContextLabel)("ParticleEffectAnimationEventTrigger", ParticleEffectAnimationEventTrigger);
    f("PositiveParticleEffect", PositiveParticleEffect)("NegativeParticleEffect", NegativeParticleEffect);
}

std::unique_ptr<framework::FlowView> FMPosOrNegSocialFeaturePopup::CreateFlowView() {
    return std::make_unique<FVPosOrNegSocialFeaturePopup>(*this);
}

FVPosOrNegSocialFeaturePopup::FVPosOrNegSocialFeaturePopup(FMPosOrNegSocialFeaturePopup& mono) : FVCardFeatureBase(mono), m_popup(mono) {
    mono.ParticleEffectAnimationEventTrigger->Event.Add(this, &FVPosOrNegSocialFeaturePopup::PlayOutcomeParticleEffect);
}

void FVPosOrNegSocialFeaturePopup::SetParticipant(social::ParticipantPtr participant) {
    m_currentParticipant = std::move(participant);
    m_popup.TargetPlayerMono->SetLabel("Info[CardFeature_TargetDescription]", m_currentParticipant->Name());
    m_popup.TargetPlayerMono->SetAvatar(m_currentParticipant->AvatarImage());
}

void FVPosOrNegSocialFeaturePopup::StateFirstEntry_Presenting() {
    m_cardPickerView.emplace(*m_popup.CardPickerMono, *m_services);
    m_cardPickerView->CardPicked.Add(this, &FVPosOrNegSocialFeaturePopup::OnCardPicked);
}

void FVPosOrNegSocialFeaturePopup::StateEntry_Presenting() {
    m_cardPickerView->RefreshCardViews(*m_popup.PosOrNegSocialFeatureSettings);
    m_popup.CardPickerMono->SetInteractability(false);
    FVCardFeatureBase::StateEntry_Presenting();
}

void FVPosOrNegSocialFeaturePopup::StartCeremony() {
    m_popup.TopBanner->SetInteractable(false);
    m_ceremonySequence = Ceremony();
}

// Runs the deal step by step. The tutorial is told of the end of each step, and of the end of the whole.
engine::Routine FVPosOrNegSocialFeaturePopup::Ceremony() {
    using Self = FVPosOrNegSocialFeaturePopup;
    constexpr const char* k_ceremonyKey = "SocialFeatureDeal";
    for (const auto begin :
         {&Self::DealCards, &Self::WaitForCardPick, &Self::FocusCard, &Self::PlaySuccessOrFailAnimation, &Self::ActivateTapToContinue}) {
        co_yield (this->*begin)();
        m_services->gameMessageService->ReceiveCeremonyEndedMessage(k_ceremonyKey);
    }
    m_services->gameMessageService->ReceiveCeremonyEndedMessage(k_ceremonyKey);
}

engine::Routine FVPosOrNegSocialFeaturePopup::DealCards() {
    co_yield m_cardInventoryItemProgressBarView->AnimateProgressSequence(CardCount() + 1, CardCount(), MaximumCardCount().value_or(0));
    co_yield Play("DealCards");
}

engine::Routine FVPosOrNegSocialFeaturePopup::WaitForCardPick() {
    m_popup.CardPickerMono->SetInteractability(true);
    while (!m_pickedCard) co_yield engine::k_nextFrame;
}

engine::Routine FVPosOrNegSocialFeaturePopup::FocusCard() {
    co_yield Play(fmt::format("FocusCard{}", m_cardPickerView->SelectedIndex() + 1));
    const bool isSteal = m_pickedCard->SocialFeatureActionType == social::PosOrNegSocialFeatureActions::Negative;
    m_popup.TargetPlayerMono->SetLabel(isSteal ? "Info[CardFeature_StoleFromTarget]" : "Info[CardFeature_BoostedTarget]",
                                       m_currentParticipant->Name());
}

engine::Routine FVPosOrNegSocialFeaturePopup::PlaySuccessOrFailAnimation() {
    const bool hasSucceeded = m_pickedCard->SocialFeatureActionResult == social::PosOrNegSocialFeatureActions::Positive;
    for (const char* state : {"Success", hasSucceeded ? "RevealReward" : "RevealFailure"}) {
        co_yield Play(state);
    }
}

engine::Routine FVPosOrNegSocialFeaturePopup::Play(std::string state) {
    GoToAnimation(state);
    while (IsAnimating()) co_yield engine::k_nextFrame;
}

void FVPosOrNegSocialFeaturePopup::OnCardPicked(const PosOrNegSocialFeatureCardsView& card) {
    m_pickedCard = card;
    const bool isSteal = card.SocialFeatureActionType == social::PosOrNegSocialFeatureActions::Negative;
    m_popup.RewardContextLabel->LocaliseWithKey(isSteal ? "Info[CardFeature_LOOT]" : "Info[CardFeature_REWARD]");
    const inventory::ItemPtr reward = card.Rewards.empty() ? nullptr : card.Rewards.front();
    m_popup.FinalRewardMono->SetVisibility(reward != nullptr);
    if (reward) m_finalReward = DrawRewardIcon(reward, *m_popup.FinalRewardMono, *m_popup.InventoryAtlas);
    SendMessageToParentFlowState(std::make_shared<PosOrNegSocialFeatureCardPickedMessage>(reward, card.SocialFeatureActionType));
}

void FVPosOrNegSocialFeaturePopup::PlayOutcomeParticleEffect() {
    if (!m_pickedCard) return;
    const bool hasSucceeded = m_pickedCard->SocialFeatureActionResult == social::PosOrNegSocialFeatureActions::Positive;
    (hasSucceeded ? m_popup.PositiveParticleEffect : m_popup.NegativeParticleEffect)->SetActive(true);
}

// Resets the deal. What the ceremony's clips have moved is put back by the clip "Show", when the popup comes again.
void FVPosOrNegSocialFeaturePopup::StateExit_Dismissing() {
    m_ceremonySequence = {};
    m_pickedCard = nullptr;
    m_cardPickerView->Reset();
    m_popup.TopBanner->SetInteractable(true);
    m_popup.PositiveParticleEffect->SetActive(false);
    m_popup.NegativeParticleEffect->SetActive(false);
    FVCardFeatureBase::StateExit_Dismissing();
}

}  // namespace world
