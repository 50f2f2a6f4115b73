#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/scene/component.h"
#include "game/rewards/streams/stream_destination_provider.h"
#include "services/promo_play/redeemable_sets.h"

namespace engine {
class Image;
}
namespace presentation {
class AnimationFSMMono;
}

namespace sweepstakes {

// The place of one sticker, to which it flies when it is won.
class SweepStakeBoardTileMono : public engine::Component, public presentation::ICeremonyStreamDestination {
public:
    std::string Identifier;  // the game's name for the sticker, such as "StickerRed1"
    // Raised only when the sticker comes or goes.
    engine::Listeners<> TileStateChanged;

    bool HasSticker() const;
    void EnableSticker() { ShowSticker(true); }
    void DisableSticker() { ShowSticker(false); }
    // Shows or hides the effect that marks a sticker whose collection can be redeemed.
    void SetRedeemableEffect(bool isVisible);
    bool RedeemableCeremonySeen() const { return m_redeemableCeremonySeen; }

    engine::SceneObject& StreamDestinationPosition() override;
    void PlayArrivalAnimation() override;
    void StopArrivalAnimation() override {}
    void Describe(engine::Fields& f) override;

private:
    void ShowSticker(bool isShown);

    engine::Ref<engine::Image> m_slotImage, m_stickerImage;
    engine::Ref<engine::SceneObject> m_redeemableEffect;
    engine::Ref<presentation::AnimationFSMMono> m_ceremonyStreamArrivalAnimation;
    bool m_redeemableCeremonySeen = false;
};

// Shows the stickers that the player holds, each on its tile. Those that have no tile aren't shown.
class SweepStakeBoardViewMono : public engine::Component {
public:
    engine::List<engine::Ref<SweepStakeBoardTileMono>> Stickers;

    void Refresh(const promo_play::EventRedeemableSets& sets);
    void DisableAllStickers();
    void Describe(engine::Fields& f) override;
};

class SweepStakeBoardTileProvider : public engine::Component, public rewards::IInventoryStreamDestinationProvider {
public:
    engine::OrderedMap<std::string, engine::Ref<SweepStakeBoardTileMono>> TileMap;

    // Where a sticker lands that flies to this tile, on a canvas above everything that it passes.
    engine::SceneObject& CeremonyStreamNode(const engine::SceneObject& tile) const;
    // The tile of a sticker; other items have none.
    engine::Maybe<presentation::ICeremonyStreamDestination> TryGetInventoryStreamDestination(const account::IInventoryItem& item) override;
    // Whether each tile shows a collection that can be redeemed.
    engine::OrderedMap<std::string, bool> GetInitialStickerStates() const;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_ceremonyStreamNode;
};

}  // namespace sweepstakes
