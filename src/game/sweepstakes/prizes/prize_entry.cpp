/*
 * Fills one entry of the prize list from either of two sources: the player's own set with its
 * balances, or the public description of a collection. Both Init methods set up the button and the
 * pip and then meet in Show, which looks up the game's settings for the collection, fills the
 * button's prize and the gift card, and refreshes the sticker slots. ApplyTheme follows and may
 * put the event's frame over what Init left.
 */
#include "game/sweepstakes/prizes/prize_entry.h"

#include <map>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/meshes/material.h"
#include "engine/scene/scene_object.h"
#include "game/sweepstakes/play_rewards.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/presentation/layout/position_layouts.h"

namespace sweepstakes {

static const engine::Registered<FISweepStakeRedeemButton> s_redeemButton;
static const engine::Registered<SweepStakePrizeMono> s_prizeEntry;

void SweepStakePrizeMono::Init(const promo_play::RedeemableSet& set, const presentation::GameLocalisationService& texts) {
    // The stickers are sorted by the game's names for them, as their pictures are. The partner may have another order.
    std::multimap<std::string, int> stickers;
    for (const auto& [item, balance] : set.ItemBalances.SetItemBalances)
        stickers.emplace(SweepStakeRewardIdentifierConverter::ToClientIdentifier(item), balance);
    engine::List<int> balances;
    for (const auto& [sticker, balance] : stickers) balances.Add(balance);
    // The assignment replaces the whole redemption, so it has to come before Show, which adds the
    // settings and the reward that the button's message carries.
    RedemptionButton->Prize = {set.RedeemableId, set.RewardId};
    RedemptionButton->Object().SetActive(set.IsRedeemable());
    m_notificationPip->SetActive(set.IsRedeemable());
    // The scarcest sticker sets the number of full sets: balances of 2, 1 and 3 make one, and 2, 0
    // and 3 make none. Without balances it is 0, as min needs at least one element.
    m_notificationPipLabel->SetText(std::to_string(balances.empty() ? 0 : std::ranges::min(balances)));
    Show(set.RedeemableId, balances, set.RewardInfo, texts);
}

void SweepStakePrizeMono::Init(const promo_play::CollectionsInfo& collection, const presentation::GameLocalisationService& texts) {
    RedemptionButton->Object().SetActive(false);
    m_notificationPip->SetActive(false);
    // Nothing is known of the player's stickers here, so each one counts as 0. Three items give
    // three balances of 0, shown as "X 0".
    Show(collection.Name, engine::List<int>(collection.CategoryItemsIds.size(), 0), collection.RewardInfo, texts);
}

void SweepStakePrizeMono::Show(const std::string& collectionName, const engine::List<int>& balances,
                               const promo_play::CollectionRewardInfo& reward, const presentation::GameLocalisationService& texts) {
    const SweepStakePrizeSetting* const setting =
        m_prizeSettings->Dictionary.Find(SweepStakeRewardIdentifierConverter::ToClientIdentifier(collectionName));
    Redemption& prize = RedemptionButton->Prize;
    prize.prizeSetting = setting ? std::optional(*setting) : std::nullopt;
    prize.rewardInfo = reward;
    m_prize.Show(prize.prizeSetting, reward, texts);
    RefreshCollected(balances);
    // Without settings, the stickers, panels and colours stay as they are; the card's amount and
    // types are already shown.
    if (!setting) return;
    SetStickers(*setting);
    SetPanelColours(*setting);
}

void SweepStakePrizeMono::RefreshCollected(const engine::List<int>& balances) {
    for (int i = 0; const StickerSlot& slot : m_collectibles) {
        // An index past the end gives no balance. With two balances and four slots, the first two
        // slots show and the other two are turned off.
        const auto balance = foundation::ListUtils::TryGetElement(balances, i++);
        slot.Object->SetActive(static_cast<bool>(balance));
        if (!balance) continue;
        slot.StickerLabel->SetText(fmt::format("X {}", *balance));
        slot.StickerImage->SetEnabled(*balance > 0);
    }
    m_keepCollectingText->Localise({balances.Count()});
    m_layoutGroup->SetStepMultiplier(balances.size() == 2 ? m_layoutAlignmentSteps.x : m_layoutAlignmentSteps.y);
    // The slots and the step have just changed, so the layout must be computed after both.
    m_layoutGroup->ForceUpdate();
}

void SweepStakePrizeMono::SetStickers(const SweepStakePrizeSetting& setting) {
    using foundation::ListUtils;
    for (int i = 0; const StickerSlot& slot : m_collectibles) {
        slot.StickerLabel->SetMaterial(setting.LabelMaterial);
        if (const auto sprite = ListUtils::TryGetElement(setting.StickerSprites, i)) slot.StickerImage->SetSprite(*sprite);
        if (const auto sprite = ListUtils::TryGetElement(setting.EmptyStickerSprites, i)) slot.EmptyStickerImage->SetSprite(*sprite);
        ++i;
    }
}

void SweepStakePrizeMono::SetPanelColours(const SweepStakePrizeSetting& setting) {
    // Settings bring their own background, so the frame goes; ApplyTheme can turn it on again,
    // which is why it must come after Init.
    m_frameImage->SetEnabled(false);
    m_backgroundImage->SetSprite(setting.BackgroundSprite);
    for (const auto& panel : m_buttonBasePanels) panel->SetSprite(setting.ButtonBaseSprite);

    // The label gets a material of its own, as all entries share the template's.
    const auto outlined = std::make_shared<engine::Material>(*m_prize.CardTypesText->GetMaterial());
    outlined->SetOutlineColour(setting.TextColour);
    outlined->SetShadowColour(setting.TextColour);
    m_prize.CardTypesText->SetMaterial(outlined);
}

void SweepStakePrizeMono::ApplyTheme(const SweepStakeEventComponentProxy& theme, int scrollViewIndex) {
    const SpritePtr frame = theme.TryGetPrizeEntryFrame(scrollViewIndex);
    // Without a frame for this place the image is turned off, so that an earlier picture doesn't
    // stay.
    m_frameImage->SetEnabled(frame != nullptr);
    if (frame) m_frameImage->SetSprite(frame);
}

void SweepStakePrizeMono::StickerSlot::Describe(engine::Fields& f) {
    f("Object", Object)("EmptyStickerImage", EmptyStickerImage)("StickerImage", StickerImage)("StickerLabel", StickerLabel);
}

void SweepStakePrizeMono::Describe(engine::Fields& f) {
    f("SweepStakePrizeSettings", m_prizeSettings)("RedemptionButton", RedemptionButton);
    f("NotificationPip", m_notificationPip)("NotificationPipLabel", m_notificationPipLabel);
    f("Collectibles", m_collectibles)("LayoutGroup", m_layoutGroup)("LayoutAlignmentSteps", m_layoutAlignmentSteps);
    f("Prize", m_prize)("BackgroundImage", m_backgroundImage)("FrameImage", m_frameImage)("ButtonBasePanels", m_buttonBasePanels);
    f("KeepCollectingText", m_keepCollectingText);
}

}  // namespace sweepstakes
