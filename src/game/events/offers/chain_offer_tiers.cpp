/*
 * Lays out the chain as a track of rows and gives each row its button and its look. One progress
 * number drives the track: its whole part is the current tier, and its fraction tells how far the
 * rows have slid towards the next. ChainOfferTrackLayout turns row and progress into a slot, a
 * position and a scale, while IndividualItemScrollOptions can stagger the slide from slot to slot.
 * UpdateTierTextures sets the looks for rows at rest, and SetTextureCrossFadeValue blends them
 * during a slide.
 */
#include "game/events/offers/chain_offer_tiers.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "game/hud/medallions/medallion_input.h"

namespace events {

static const engine::Registered<ChainOfferRewardTierDisplayItem> s_chainOfferTier;
static const engine::Registered<ChainOfferRewardTiersDisplay> s_chainOfferTiers;

void ChainOfferRewardTierDisplayItem::ClaimButton::Describe(engine::Fields& f) { f("Input", input)("Caption", caption); }

void ChainOfferRewardTierDisplayItem::Blend::Describe(engine::Fields& f) { f("Present", present)("Coming", coming); }

void ChainOfferRewardTierDisplayItem::Describe(engine::Fields& f) {
    RewardTierDisplayItem::Describe(f);
    // The index of each button is the numeric value of its offer type, by which SetChainOfferType
    // picks it. Changing the order here alone would show the wrong button.
    f("ClaimWithIAP", m_buttons[0])("ClaimWithAd", m_buttons[1])("ClaimFree", m_buttons[2])("ClaimWithCoin", m_buttons[3]);
    f("BackgroundTextures", m_backgroundTextures)("ButtonBaseTextures", m_buttonBaseTextures);
    f("Background", m_background)("ButtonBases", m_buttonBases);
}

void ChainOfferRewardTierDisplayItem::SetChainOfferType(ChainOfferEventOfferType type, const std::optional<std::string>& caption) {
    const ClaimButton& chosen = m_buttons.at(static_cast<std::size_t>(type));
    for (const ClaimButton& button : m_buttons) button.input->Object().SetActive(&button == &chosen);
    // PostDisplaySetup puts the claim name on FIButton's object, so this must point to the button
    // that is shown.
    FIButton = chosen.input;
    if (caption) chosen.caption->SetText(*caption);
}

void ChainOfferRewardTierDisplayItem::SetTierDisplayItemAppearance(TierDisplayItemAppearanceEnum appearance) {
    // Invalid stands one before Current, and would give distance -1 and an index outside the
    // pictures.
    if (appearance == TierDisplayItemAppearanceEnum::Invalid) return;
    const int distance = static_cast<int>(appearance) - static_cast<int>(TierDisplayItemAppearanceEnum::Current);
    const auto dress = [distance](const Blend& blend, const Looks& looks) {
        // From Current to OffScreen the distance runs 0, 1, 2, 3. The present picture is then 0,
        // 1, 2, 2 and the coming one 0, 0, 1, 2, which is the look one tier nearer. Both lists
        // therefore need three pictures.
        blend.present->SetSprite(looks[std::min(distance, 2)]);
        blend.coming->SetSprite(looks[std::max(distance - 1, 0)]);
    };
    dress(m_background, m_backgroundTextures);
    for (const Blend& base : m_buttonBases) dress(base, m_buttonBaseTextures);
}

void ChainOfferRewardTierDisplayItem::SetTextureCrossFadeValue(float fade) {
    // White leaves the picture's own colours alone, so only the alpha changes.
    const engine::Colour colour{1, 1, 1, std::clamp(fade, 0.f, 1.f)};
    m_background.coming->SetColour(colour);
    for (const Blend& base : m_buttonBases) base.coming->SetColour(colour);
}

float IndividualItemScrollOptions::GetIndividualRelativeProgress(int slot, int slots, float slide) const {
    const float first = OverlapFactor / 2 + StartMargin;
    // Spreads the slots' middles over what the margins and half an overlap at either end leave
    // free. With an overlap of 0.2, no margins and 4 slots, the middles are 0.1, 0.3, 0.5 and 0.7.
    // The divisor is never 0, as SlideOf asks only for slots that exist.
    const float middle = first + (1 - OverlapFactor / 2 - EndMargin - first) / static_cast<float>(slots) * static_cast<float>(slot);
    // Each slot moves from one overlap before its middle to one after. In the example above, a
    // slide of 0.3 gives slot 0 a value of 1, slot 1 half and slot 2 nothing. Without overlap the
    // row jumps at its middle, which also avoids a division by 0.
    const float own = OverlapFactor > 0 ? std::clamp((slide - middle + OverlapFactor) / (2 * OverlapFactor), 0.f, 1.f) : slide >= middle;
    return ScrollCurve.IsEmpty() ? own : ScrollCurve.Evaluate(own);
}

void IndividualItemScrollOptions::Describe(engine::Fields& f) {
    f("Enabled", Enabled)("OverlapFactor", OverlapFactor)("StartMargin", StartMargin)("EndMargin", EndMargin)("ScrollCurve", ScrollCurve);
}

float ChainOfferTrackLayout::SlideOf(int row, float progress) const {
    const float slide = progress - std::trunc(progress);
    const int slot = SlotOf(row, progress);
    if (!IndividualItemScrollOptions.Enabled || !HasSlot(slot)) return slide;
    return IndividualItemScrollOptions.GetIndividualRelativeProgress(slot, TierDisplayPositions.Count(), slide);
}

glm::vec2 ChainOfferTrackLayout::PositionOf(int row, float progress) const {
    // The slot depends on the whole part of the progress alone, so a row keeps it for the whole
    // slide. With start slot 1 and progress 4.25, row 5 is in slot 2 and heads for slot 1.
    const int slot = SlotOf(row, progress);
    // Rows without a listed slot stand in a plain column, one unit apart: at progress 4, row 6 is
    // at y -2.
    const glm::vec2 from = HasSlot(slot) ? TierDisplayPositions[slot] : glm::vec2(0, static_cast<int>(progress) - row);
    const glm::vec2 step = HasSlot(slot) && slot > 0 ? TierDisplayPositions[slot - 1] - from : glm::vec2(0, 1);
    return InitialPosition + ElementSize * (from + step * SlideOf(row, progress));
}

float ChainOfferTrackLayout::ScaleOf(int row, int leavingRow, float progress) const {
    const float slide = std::clamp(progress - static_cast<float>(leavingRow), 0.f, 1.f);
    // The shrinking curve is read backwards, from 1 to 0. With leaving row 2 and 3 rows seen, row
    // 2 shrinks, 3 and 4 keep full size, 5 grows, and the others have scale 0.
    if (row == leavingRow) return ScaleDownCurve.Evaluate(1 - slide);
    if (row == leavingRow + TierDisplayPositionsCount) return ScaleUpCurve.Evaluate(slide);
    return row > leavingRow && row < leavingRow + TierDisplayPositionsCount ? 1 : 0;
}

void ChainOfferTrackLayout::Describe(engine::Fields& f) {
    f("TierDisplayPositions", TierDisplayPositions)("TierDisplayPositionsStart", TierDisplayPositionsStart);
    f("TierDisplayPositionsCount", TierDisplayPositionsCount)("InitialPosition", InitialPosition)("ElementSize", ElementSize);
    f("ScaleUpCurve", ScaleUpCurve)("ScaleDownCurve", ScaleDownCurve)("IndividualItemScrollOptions", IndividualItemScrollOptions);
}

void ChainOfferRewardTiersDisplay::Describe(engine::Fields& f) {
    RewardTiersDisplay::Describe(f);
    f("LockedMessageKey", m_lockedMessageKey)("MessageDisplayer", m_messageDisplayer);
}

void ChainOfferRewardTiersDisplay::PostDisplaySetup() {
    for (int row = 0; row < RowCount(); ++row) Row(row).FIButton->Object().SetName("Claim-" + std::to_string(row));
}

void ChainOfferRewardTiersDisplay::UpdateTierTextures(int currentTier) {
    using enum ChainOfferRewardTierDisplayItem::TierDisplayItemAppearanceEnum;
    for (int row = 0; row < RowCount(); ++row) {
        const int distance = row - currentTier;
        // Rows already passed have a negative distance and fall under OffScreen too.
        Row(row).SetTierDisplayItemAppearance(distance == 0 ? Current : distance == 1 ? Next : distance == 2 ? OneAfterNext : OffScreen);
        // After a slide, the picture that had faded in is now the present one, so hiding the upper
        // image causes no visible jump.
        Row(row).SetTextureCrossFadeValue(0);
    }
}

void ChainOfferRewardTiersDisplay::OnButtonClicked(int row, const std::string& chainTip) {
    // The range is checked before Row uses the index, and an unlocked row gets neither the shake
    // nor the message.
    if (row < 0 || row >= RowCount() || !Row(row).Locked()) return;
    Row(row).ShowIsLockedCeremony();
    m_messageDisplayer->DisplayMessageWithKey(chainTip.empty() ? m_lockedMessageKey : chainTip);
}

}  // namespace events
