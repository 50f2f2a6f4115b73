#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace engine {
class Sprite;
}

namespace inventory {
class ItemAmount;
class ItemBase;
class ItemDuration;
class MultipliableItemAmount;
}  // namespace inventory

namespace rewards {

class RewardUIElementMono;

// Turns a quantity into the text that an icon shows.
using RewardQuantityFormatter = std::function<std::string(int quantity)>;

// Fills a reward's icon: decides by the kind of the item which of its parts are shown and what they say.
class RewardUIElementView : public engine::Living {
public:
    RewardUIElementView(std::shared_ptr<const inventory::ItemBase> reward, RewardUIElementMono& mono,
                        std::shared_ptr<engine::Sprite> sprite);

    RewardUIElementMono& Mono() const { return *m_mono; }

    // Shows a picture, or hides it when there is none.
    void SetSprite(std::shared_ptr<engine::Sprite> sprite);
    // Writes a number, after whatever the icon puts before the numbers of such items.
    void SetQuantityText(const std::string& text);
    // Takes the icon away.
    void Destroy();

protected:
    const std::shared_ptr<const inventory::ItemBase> m_reward;
    const engine::Ref<RewardUIElementMono> m_mono;

private:
    void ApplyStyle();
};

class ItemAmountRewardUIElementView : public RewardUIElementView {
public:
    ItemAmountRewardUIElementView(std::shared_ptr<const inventory::ItemAmount> reward, RewardUIElementMono& mono,
                                  std::shared_ptr<engine::Sprite> sprite, RewardQuantityFormatter formatter);

protected:
    void ShowQuantity(int quantity);

private:
    const RewardQuantityFormatter m_customQuantityDelegate;
};

// A view that shows the number before it is multiplied, until it is told to reveal the whole.
class IMultipliableRewardElementView {
public:
    virtual ~IMultipliableRewardElementView() = default;
    // Plays the icon's animation; the number changes when its clip says so. Ends at once without a multiplier.
    virtual engine::Routine ApplyMultiplier() = 0;
};

class MultipliableRewardUIElementView : public ItemAmountRewardUIElementView, public IMultipliableRewardElementView {
public:
    MultipliableRewardUIElementView(std::shared_ptr<const inventory::MultipliableItemAmount> reward, RewardUIElementMono& mono,
                                    std::shared_ptr<engine::Sprite> sprite, RewardQuantityFormatter formatter);

    engine::Routine ApplyMultiplier() override;

private:
    void RefreshQuantityLabel() { ShowQuantity(m_itemAmount); }

    const int m_itemAmount;
    const bool m_hasMultiplier;
};

// The view of an item that lasts for a while, such as endless lives: shows for how long.
class ItemDurationRewardUIElementView : public RewardUIElementView {
public:
    ItemDurationRewardUIElementView(std::shared_ptr<const inventory::ItemDuration> reward, RewardUIElementMono& mono,
                                    std::shared_ptr<engine::Sprite> sprite,
                                    const presentation::GameLocalisationService& localisationService,
                                    presentation::GameLocalisationService::GameTimeFormatType timeFormat);
};

}  // namespace rewards
