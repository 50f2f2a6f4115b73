#include "game/world/pos_or_neg/social_feature_picker.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/world_scene_services.h"
#include "game/rewards/elements/game_picker_entries.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world/prizes/picker_entries.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_game_settings.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace world {

static const engine::Registered<PosOrNegSocialFeatureCardPickerMono> s_posOrNegCardPicker;

void PosOrNegSocialFeatureCardPickerMono::Describe(engine::Fields& f) {
    using Table = foundation::WeightedItemCollection<foundation::BaseWeightedItem<social::PosOrNegSocialFeatureCardData>>;
    CardPickerMono::Describe(f);
    f("SelectableCards", static_cast<Table&>(SelectableCards));
}

SocialFeaturePickerView::SocialFeaturePickerView(PosOrNegSocialFeatureCardPickerMono& mono, WorldSceneServices& services)
    : CardPickerView(mono, EntriesOfPicker(mono)), m_picker(mono), m_services(services) {}

SocialFeaturePickerView::~SocialFeaturePickerView() = default;

void SocialFeaturePickerView::RefreshCardViews(const social::PosOrNegSocialFeatureSettings& settings) {
    using enum social::PosOrNegSocialFeatureActions;
    engine::Random& random = m_picker.GetEngine().Random();
    const auto course = m_services.accountService->Account().Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress("CardFeature");
    const bool tutorialActive = course && course->State == tutorial::FTUECourseStateEnum::Active;
    m_cardsViews.clear();
    for (const auto& card : m_picker.SelectableCards.GetSelectableCards(Entries().Count(), tutorialActive, random)) {
        const auto result = card.ActionType == Negative && !settings.CheckForNegativeSuccess(random) ? Negative : Positive;
        m_cardsViews.Add(
            {card.ActionType, result, card.TileIndex, settings.Rewards().GetRewards(card.TileIndex, card.ActionType, result, random)});
        Show(m_cardsViews.back(), Entries()[m_cardsViews.size() - 1]->Mono());
    }
}

void SocialFeaturePickerView::Show(PosOrNegSocialFeatureCardsView& card, presentation::CardPickerEntryMono& entry) const {
    auto& face = dynamic_cast<rewards::SocialFeaturePickerEntryMono&>(entry);
    const inventory::ItemPtr shown =
        card.Rewards.empty() ? std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::Money, 0) : card.Rewards.front();
    face.SetBoostPanelActiveState(card.SocialFeatureActionType == social::PosOrNegSocialFeatureActions::Positive);
    face.SetRewardLabelsActiveState(card.SocialFeatureActionType);
    face.RewardUIElementMono().SetVisibility(true);
    card.Icon = DrawRewardIcon(shown, face.RewardUIElementMono(), *face.InventoryAtlas());
    const auto tile = m_services.boardService->CurrentBoardInfo()->GetTileInfo(card.TileIndex);
    if (const auto icon = tile ? face.UtilityIconAtlas()->TryGet(tile->Name()) : std::nullopt) face.SetImageIcon(*icon);
}

void SocialFeaturePickerView::Reset() {
    m_selectedIndex = -1;
    CardPickerView::Reset();
}

void SocialFeaturePickerView::OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) {
    CardPickerView::OnCardEnteringRevealingState(card);
    if (CurrentNumberPicked() != 1) return;
    m_selectedIndex = Entries().IndexOf(&card);
    ChangeState(StateEnum::Winning);
}

void SocialFeaturePickerView::OnCardEnteredRevealedState(presentation::CardPickerEntryView&) {
    if (CurrentState() == StateEnum::Winning) ChangeState(StateEnum::Win);
}

void SocialFeaturePickerView::OnStateChanged(StateEnum state) {
    if (state == StateEnum::Win) CardPicked.Raise(m_cardsViews[m_selectedIndex]);
    CardPickerView::OnStateChanged(state);
}

}  // namespace world
