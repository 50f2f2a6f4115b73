/*
 * Shows the cards of an encounter and settles which one the player takes. Each card's mono fills
 * in its pictures and texts and plays its animations on request, while the picker's view reacts
 * when a card starts to be revealed. The first pick is remembered in m_selectedIndex and moves the
 * picker to its Winning state; the other cards are then switched off. SelectedIndex is 0 before a
 * pick as well, so it means something only once a card has been picked.
 */
#include "game/world/mischief/mischief_card_picker.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/world/prizes/picker_entries.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/layout/base_layout_mono.h"
#include "rules/social/mischief/mischief_cards.h"

namespace world {

static const engine::Registered<MischiefSocialFeatureCardPickerEntryMono> s_mischiefCardEntry;
static const engine::Registered<MischiefSocialFeatureCardPickerEntryView> s_mischiefCardEntryView;
static const engine::Registered<MischiefSocialFeatureCardPickerMono> s_mischiefCardPicker;

void MischiefSocialFeatureCardPickerEntryMono::ShowCard(const social::MischiefCardSO& card) {
    m_bannerImage->SetSprite(card.BannerImageSprite);
    m_descriptionText->LocaliseWithKey(card.DescriptionLocaKey);
    m_rewardImage->SetSprite(card.RewardImageSprite);
    m_rewardText->LocaliseWithKey(card.RewardLocaKey);
    m_animationFSMMono->GoToState("Flip");
}

void MischiefSocialFeatureCardPickerEntryMono::PlayCallToActionAnimation(float normalisedOffsetTime) {
    m_animationFSMMono->TryGoToState("CallToAction", 1, normalisedOffsetTime);
}

void MischiefSocialFeatureCardPickerEntryMono::PlaySelectAnimation() { m_animationFSMMono->GoToState("Select"); }

void MischiefSocialFeatureCardPickerEntryMono::Describe(engine::Fields& f) {
    CardPickerEntryMono::Describe(f);
    f("BannerImage", m_bannerImage)("DescriptionText", m_descriptionText)("RewardImage", m_rewardImage)("RewardText", m_rewardText);
    f("AnimationFSMMono", m_animationFSMMono);
}

MischiefSocialFeatureCardPickerEntryMono& MischiefSocialFeatureCardPickerMono::CardAt(int index) const {
    // The cast to a reference throws std::bad_cast if an entry of the picker has another kind of
    // mono.
    return dynamic_cast<MischiefSocialFeatureCardPickerEntryMono&>(Entries()[index]->Mono());
}

void MischiefSocialFeatureCardPickerMono::ForceUpdate() {
    if (m_horizontalAnchoredLayoutMono) m_horizontalAnchoredLayoutMono->ForceUpdate();
}

void MischiefSocialFeatureCardPickerMono::Describe(engine::Fields& f) {
    CardPickerMono::Describe(f);
    f("HorizontalAnchoredLayoutMono", m_horizontalAnchoredLayoutMono);
}

MischiefSocialFeatureCardPickerView::MischiefSocialFeatureCardPickerView(MischiefSocialFeatureCardPickerMono& mono)
    : CardPickerView(mono, EntriesOfPicker(mono)) {}

void MischiefSocialFeatureCardPickerView::OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) {
    CardPickerView::OnCardEnteringRevealingState(card);
    if (CurrentNumberPicked() == 1) {
        m_selectedIndex = Entries().IndexOf(&card);
        ChangeState(StateEnum::Winning);
    }
    // Runs at each reveal, not just the first. With three cards and index 1 picked first, cards 0
    // and 2 are switched off; were card 2 to follow, m_selectedIndex would stay 1 and card 2 would
    // be switched off again.
    for (int index = 0; index < Entries().Count(); ++index) {
        if (index != m_selectedIndex) Entries()[index]->Mono().Object().SetActive(false);
    }
}

}  // namespace world
