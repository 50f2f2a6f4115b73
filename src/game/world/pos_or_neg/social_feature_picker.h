#pragma once

#include "game/world/prizes/tile_rewards.h"
#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_selectable_cards.h"

namespace social {
class PosOrNegSocialFeatureSettings;
}

namespace world {

// The hand's component. Its cards are SocialFeaturePickerEntryMonos.
class PosOrNegSocialFeatureCardPickerMono : public presentation::CardPickerMono {
public:
    social::PosOrNegSocialFeatureSelectableCards SelectableCards;

    void Describe(engine::Fields& f) override;
};

// One card of the hand. What it brings is settled when it is dealt.
struct PosOrNegSocialFeatureCardsView {
    social::PosOrNegSocialFeatureActions SocialFeatureActionType{};
    social::PosOrNegSocialFeatureActions SocialFeatureActionResult{};  // Negative for a steal that fails
    int TileIndex = 0;
    TileRewards Rewards;
    RewardIcon Icon;
};

// A hand of which the player turns one card.
class SocialFeaturePickerView : public presentation::CardPickerView {
public:
    SocialFeaturePickerView(PosOrNegSocialFeatureCardPickerMono& mono, WorldSceneServices& services);
    ~SocialFeaturePickerView() override;

    // Deals another hand.
    void RefreshCardViews(const social::PosOrNegSocialFeatureSettings& settings);
    // Raised when the picked card has turned over.
    engine::Listeners<const PosOrNegSocialFeatureCardsView&> CardPicked;
    int SelectedIndex() const { return m_selectedIndex; }
    void Reset() override;

protected:
    void OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) override;
    void OnCardEnteredRevealedState(presentation::CardPickerEntryView& card) override;
    void OnStateChanged(StateEnum state) override;

private:
    void Show(PosOrNegSocialFeatureCardsView& card, presentation::CardPickerEntryMono& entry) const;

    PosOrNegSocialFeatureCardPickerMono& m_picker;
    WorldSceneServices& m_services;
    engine::List<PosOrNegSocialFeatureCardsView> m_cardsViews;
    int m_selectedIndex = -1;
};

}  // namespace world
