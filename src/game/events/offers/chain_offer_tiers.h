#pragma once

#include <array>

#include "engine/base/curve.h"
#include "game/events/offers/chain_offer_content.h"
#include "game/events/ui/reward_tiers_display.h"

namespace hud {
class MessageDisplayer;
}

namespace events {

// The row of one tier of the chain, with the button for its kind of offer. Its look changes as the tier comes nearer.
class ChainOfferRewardTierDisplayItem : public RewardTierDisplayItem {
public:
    enum class TierDisplayItemAppearanceEnum { Invalid, Current, Next, OneAfterNext, OffScreen };

    // Shows the button for a kind of offer. The caption is a word or a price; without one the template's text stays.
    void SetChainOfferType(ChainOfferEventOfferType type, const std::optional<std::string>& caption);

    void SetTierDisplayItemAppearance(TierDisplayItemAppearanceEnum appearance);
    // Blends the row's look, from the present one at 0 to the next at 1.
    void SetTextureCrossFadeValue(float fade);

    void Present() override { GoToState("Present"); }
    void ShowIsLockedCeremony() override { GoToState("IsLockedCeremony"); }

    void Describe(engine::Fields& f) override;

private:
    struct ClaimButton {
        engine::Ref<framework::FIButton> input;
        engine::Ref<engine::Label> caption;

        void Describe(engine::Fields& f);
    };
    // Two images of one part of the row: its present look, and over it the next one, which fades in.
    struct Blend {
        engine::Ref<engine::Image> present, coming;

        void Describe(engine::Fields& f);
    };
    using Looks = engine::List<std::shared_ptr<engine::Sprite>>;  // pictures for the current tier, the next, and later ones

    std::array<ClaimButton, 4> m_buttons;  // one for each ChainOfferEventOfferType
    Looks m_backgroundTextures, m_buttonBaseTextures;
    Blend m_background;
    engine::List<Blend> m_buttonBases;
};

// Lets the rows of a slide begin one after the other. Its numbers are fractions of the slide.
struct IndividualItemScrollOptions {
    bool Enabled = false;
    float OverlapFactor = 0, StartMargin = 0, EndMargin = 0;
    engine::Curve ScrollCurve;  // may be empty

    float GetIndividualRelativeProgress(int slot, int slots, float slide) const;
    void Describe(engine::Fields& f);
};

// Where the rows stand, and how large they are, at a given progress. Between two whole numbers the rows are sliding on.
struct ChainOfferTrackLayout {
    engine::List<glm::vec2> TierDisplayPositions;  // the slots, in units of ElementSize
    int TierDisplayPositionsStart = 0;             // the current tier's slot
    int TierDisplayPositionsCount = 0;             // how many rows are seen
    glm::vec2 InitialPosition{0}, ElementSize{1};
    engine::Curve ScaleUpCurve, ScaleDownCurve;
    events::IndividualItemScrollOptions IndividualItemScrollOptions;

    // How far the row has come on its way to the next slot.
    float SlideOf(int row, float progress) const;
    glm::vec2 PositionOf(int row, float progress) const;
    float ScaleOf(int row, int leavingRow, float progress) const;

    void Describe(engine::Fields& f);

private:
    int SlotOf(int row, float progress) const { return TierDisplayPositionsStart + row - static_cast<int>(progress); }
    bool HasSlot(int slot) const { return slot >= 0 && slot < TierDisplayPositions.Count(); }
};

class ChainOfferRewardTiersDisplay : public RewardTiersDisplay {
public:
    ChainOfferRewardTierDisplayItem& Row(int index) const { return dynamic_cast<ChainOfferRewardTierDisplayItem&>(*DisplayItems()[index]); }
    int RowCount() const { return DisplayItems().Count(); }

    void UpdateTierTextures(int currentTier);
    // Shakes a row that is locked, and tells why by the tip, or else by the template's message.
    void OnButtonClicked(int row, const std::string& chainTip);

    void Describe(engine::Fields& f) override;

protected:
    int GetRank(int, int rewardIndex) const override { return rewardIndex; }
    void PostDisplaySetup() override;

private:
    std::string m_lockedMessageKey;
    engine::Ref<hud::MessageDisplayer> m_messageDisplayer;
};

}  // namespace events
