#pragma once

#include "game/world/pos_or_neg/card_feature_view.h"
#include "game/world/pos_or_neg/social_feature_picker.h"

namespace engine {
class CanvasGroup;
}
namespace presentation {
class EngineEventAnimationTimelineListener;
}

namespace world {

class SocialPopupTargetPlayerMono;

class PosOrNegSocialFeatureCardPickedMessage : public framework::StringFlowMessage {
public:
    static constexpr const char* k_cardPickedMessage = "CardPicked";

    PosOrNegSocialFeatureCardPickedMessage(inventory::ItemPtr reward, social::PosOrNegSocialFeatureActions action)
        : StringFlowMessage(k_cardPickedMessage), Reward(std::move(reward)), Action(action) {}

    const inventory::ItemPtr Reward;  // may be none
    const social::PosOrNegSocialFeatureActions Action;
};

class FMPosOrNegSocialFeaturePopup : public FMCardFeatureBase {
public:
    // The settings of the cards on this popup. Remote settings don't replace them.
    engine::Shared<social::PosOrNegSocialFeatureSettings> PosOrNegSocialFeatureSettings;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<SocialPopupTargetPlayerMono> TargetPlayerMono;
    engine::Ref<PosOrNegSocialFeatureCardPickerMono> CardPickerMono;
    engine::Ref<rewards::RewardUIElementMono> FinalRewardMono;
    engine::Ref<foundation::LocalisedTextLabel> RewardContextLabel;
    engine::Ref<engine::CanvasGroup> TopBanner;
    engine::Ref<presentation::EngineEventAnimationTimelineListener> ParticleEffectAnimationEventTrigger;
    engine::Ref<engine::SceneObject> PositiveParticleEffect, NegativeParticleEffect;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVPosOrNegSocialFeaturePopup : public FVCardFeatureBase {
public:
    explicit FVPosOrNegSocialFeaturePopup(FMPosOrNegSocialFeaturePopup& mono);

    void SetParticipant(social::ParticipantPtr participant);
    // Deals the cards; when the player has turned one, it shows what has come of it.
    void StartCeremony();

protected:
    void StateFirstEntry_Presenting() override;
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override { m_ceremonySequence.Step(); }
    void StateExit_Dismissing() override;

private:
    engine::Routine Ceremony();
    engine::Routine DealCards();
    engine::Routine WaitForCardPick();
    engine::Routine FocusCard();
    engine::Routine PlaySuccessOrFailAnimation();
    engine::Routine ActivateTapToContinue() { return Play("ActivateTapToContinue"); }
    engine::Routine Play(std::string state);
    void OnCardPicked(const PosOrNegSocialFeatureCardsView& card);
    void PlayOutcomeParticleEffect();

    FMPosOrNegSocialFeaturePopup& m_popup;
    std::optional<SocialFeaturePickerView> m_cardPickerView;
    engine::Routine m_ceremonySequence;
    social::ParticipantPtr m_currentParticipant;
    engine::Maybe<const PosOrNegSocialFeatureCardsView> m_pickedCard;
    RewardIcon m_finalReward;
};

}  // namespace world
