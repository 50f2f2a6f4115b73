#pragma once

#include "game/sweepstakes/prizes/prize_display.h"
#include "game/sweepstakes/redemption/redemption.h"
#include "kit/framework/flow/flow_input.h"

namespace foundation {
class LocalisedTextLabel;
}
namespace presentation {
class HorizontalPositionLayoutMono;
}

namespace sweepstakes {

class SweepStakeEventComponentProxy;

class FISweepStakeRedeemButton : public framework::FIButton {
public:
    class FISweepStakeRedeemButtonMessage : public framework::InputFlowMessage {
    public:
        explicit FISweepStakeRedeemButtonMessage(FISweepStakeRedeemButton& button) : InputFlowMessage(button), m_button(button) {}

        // The prize as the entry's button has it now.
        const Redemption& Prize() const { return m_button->Prize; }

    private:
        const engine::Ref<FISweepStakeRedeemButton> m_button;
    };

    Redemption Prize;

    void OnPressed() override { SendMessage(std::make_shared<FISweepStakeRedeemButtonMessage>(*this)); }
};

// One collection in the list of prizes: its stickers, how many of each the player holds, and the gift card for all of them.
// Stickers beyond its slots aren't shown. A collection without settings looks as the template does.
class SweepStakePrizeMono : public engine::Component {
public:
    struct StickerSlot {
        engine::Ref<engine::SceneObject> Object;
        engine::Ref<engine::Image> EmptyStickerImage, StickerImage;
        engine::Ref<engine::Label> StickerLabel;

        void Describe(engine::Fields& f);
    };

    engine::Ref<FISweepStakeRedeemButton> RedemptionButton;

    // Shows a collection: the first as the player has it, the second as anybody may see it.
    void Init(const promo_play::RedeemableSet& set, const presentation::GameLocalisationService& texts);
    void Init(const promo_play::CollectionsInfo& collection, const presentation::GameLocalisationService& texts);
    // Puts on the frame that the event has for that place in the list. Call it after Init.
    void ApplyTheme(const SweepStakeEventComponentProxy& theme, int scrollViewIndex);

    void Describe(engine::Fields& f) override;

private:
    void Show(const std::string& collectionName, const engine::List<int>& balances, const promo_play::CollectionRewardInfo& reward,
              const presentation::GameLocalisationService& texts);
    void RefreshCollected(const engine::List<int>& balances);
    void SetStickers(const SweepStakePrizeSetting& setting);
    void SetPanelColours(const SweepStakePrizeSetting& setting);

    engine::Shared<SweepStakePrizeSettingsSO> m_prizeSettings;
    engine::Ref<engine::SceneObject> m_notificationPip;
    engine::Ref<engine::Label> m_notificationPipLabel;
    engine::List<StickerSlot> m_collectibles;
    SweepStakePrizeDisplay m_prize;
    engine::Ref<engine::Image> m_backgroundImage, m_frameImage;
    engine::List<engine::Ref<engine::Image>> m_buttonBasePanels;
    engine::Ref<presentation::HorizontalPositionLayoutMono> m_layoutGroup;
    glm::vec2 m_layoutAlignmentSteps{1};  // for two stickers, and for any other number
    engine::Ref<foundation::LocalisedTextLabel> m_keepCollectingText;
};

}  // namespace sweepstakes
