#pragma once

#include "engine/base/list.h"
#include "services/inventory/inventory_base.h"
#include "services/inventory/items.h"

namespace account {

// Everything that is counted for a player. The numbers are saved, so they never change.
enum class InventoryTypeEnum {
    Dice,
    Money,
    PreGameBoostLineBomb,
    PreGameBoostAreaBomb,
    PreGameBoostColourBomb,
    InGameBoostDamageSingle,
    InGameBoostDamageRow,
    InGameBoostDamageColumn,
    InGameBoostShuffle,
    Lives,
    PreGameBoostTargetBomb,
    SocialFeatureCard,
    RewardTrackEventCurrency,
    ClientSaveTag,
    SweepStakesSticker,
    SweepStakeCurrency,
    PictureRevealToken,
    MinigameDigToken,
    MultiplierLeaderboardToken,
    EndOfContentToken,
    CompetitiveBurstEventToken,
    BoardCollectEventToken,
    Shard,
    EndOfContentDice
};

// Whether one can have as much of it as one likes for a while: all boosts, and lives.
bool IsTimedUnlimitedInventoryType(InventoryTypeEnum type);

// The boosts that are placed before a level starts. They share their numbers with the inventory.
enum class PreGameBoostType { PreGameBoostLineBomb = 2, PreGameBoostAreaBomb = 3, PreGameBoostColourBomb = 4, PreGameBoostTargetBomb = 10 };

// The tools that the player uses while a level is played. They share their numbers with the inventory too.
enum class InGameBoostType { DamageSingle = 5, DamageRow = 6, DamageColumn = 7, Shuffle = 8 };

// Why a quantity changed; analytics want to know.
enum class CurrencyChangeReason {
    Purchase,
    Debug,
    NewAccount,
    Award,
    HeroModeAward,
    PropertyTileAward,
    BoardCompletionAward,
    EventReward,
    FTUE_Award,
    NoChange,
    ClientSaveTag,
    AdLottery,
    GoTileReward,
    Tax,
    FreeParking,
    Notice,
    Tutorial
};

// An item that stands for a quantity of one type.
class IInventoryItem {
public:
    virtual ~IInventoryItem() = default;
    virtual InventoryTypeEnum InventoryType() const = 0;
    virtual int Amount() const = 0;
};

class InventoryItem : public inventory::MultipliableItemAmount, public IInventoryItem {
public:
    explicit InventoryItem(InventoryTypeEnum type = InventoryTypeEnum::Dice, int amount = 0, int multiplier = 1)
        : MultipliableItemAmount(amount, multiplier), m_inventoryType(type) {}

    std::string ItemName() const override;
    InventoryTypeEnum InventoryType() const override { return m_inventoryType; }
    int Amount() const override { return MultipliableItemAmount::Amount(); }

    void Describe(engine::Fields& f) override;

private:
    InventoryTypeEnum m_inventoryType;
};

// An inventory type without end, for a while.
class TimedInventoryItem : public inventory::ItemDuration, public IInventoryItem {
public:
    explicit TimedInventoryItem(InventoryTypeEnum type = InventoryTypeEnum::Dice, int seconds = 0)
        : ItemDuration(seconds), m_inventoryType(type) {}

    std::string ItemName() const override;
    InventoryTypeEnum InventoryType() const override { return m_inventoryType; }
    // The duration in seconds.
    int Amount() const override { return m_durationInSeconds; }

    void Describe(engine::Fields& f) override;

private:
    InventoryTypeEnum m_inventoryType;
};

class SweepStakeStickerItem : public InventoryItem {
public:
    explicit SweepStakeStickerItem(std::string name = {})
        : InventoryItem(InventoryTypeEnum::SweepStakesSticker, 1), m_name(std::move(name)) {}
    std::string ItemName() const override { return m_name; }

    std::string RewardId;  // the prize that is won with the set to which the sticker belongs

private:
    std::string m_name;
};

// A figure for the board.
class AvatarTokenItem : public inventory::ItemBase {
public:
    // The name is like "Token_Car".
    explicit AvatarTokenItem(std::string tokenName = {}) : m_tokenName(std::move(tokenName)) {}
    std::string ItemName() const override { return m_tokenName; }
    void Describe(engine::Fields& f) override;

private:
    std::string m_tokenName;
};

enum class RewardCardPackSize { Mini, Small, Large, Mega, None };

// A pouch: so many cards drawn from a deck.
class RewardCardsRewardItem : public inventory::ItemAmount {
public:
    explicit RewardCardsRewardItem(std::string deckName = {}, int amount = 0, RewardCardPackSize packSize = RewardCardPackSize::None)
        : ItemAmount(amount), m_deckName(std::move(deckName)), m_packSize(packSize) {}

    const std::string& DeckName() const { return m_deckName; }
    RewardCardPackSize PackSize() const { return m_packSize; }
    std::string ItemName() const override { return m_deckName; }
    std::string ToString() const override;

    void Describe(engine::Fields& f) override;

private:
    std::string m_deckName;
    RewardCardPackSize m_packSize;
};

struct RewardCardsRewardItemExtensions {
    using Pouch = std::shared_ptr<RewardCardsRewardItem>;

    // The pouches among the items.
    static engine::List<Pouch> ContainsRewardCardItems(const engine::List<inventory::ItemPtr>& items);
    // The pouch, if the items are one pouch and nothing else.
    static Pouch ContainsSingleRewardCardItem(const engine::List<inventory::ItemPtr>& items) {
        return items.size() == 1 ? std::dynamic_pointer_cast<RewardCardsRewardItem>(items[0]) : nullptr;
    }
};

struct InventoryUtils {
    // Any text but the exact name of a type is an error.
    static InventoryTypeEnum GetTypeEnumForString(std::string_view name);
    // How much of the type there is among the items.
    static int Count(const engine::List<inventory::ItemPtr>& items, InventoryTypeEnum type);
    // For logs: each item on a line of its own.
    static std::string ToString(const engine::List<inventory::ItemPtr>& items, std::string prefix);
};

}  // namespace account
