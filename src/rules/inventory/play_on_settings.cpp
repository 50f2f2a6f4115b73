#include "rules/inventory/play_on_settings.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace inventory {

namespace {

const engine::Registered<PlayOnServiceSettingsSO> s_playOnServiceSettings;

// The offer after that many purchases in this level. The last offer also counts for all further ones.
template <class Offer>
const Offer& OfferAfter(int purchases, const engine::List<Offer>& offers) {
    return offers[static_cast<std::size_t>(std::max(std::min(purchases, offers.Count() - 1), 0))];
}

PlayOnServiceSettings::RewardSets RewardSetsOf(const engine::List<engine::List<account::JsonInventoryItem>>& stated) {
    PlayOnServiceSettings::RewardSets sets;
    for (const auto& items : stated) {
        engine::List<ItemPtr>& set = sets.emplace_back();
        for (const auto& item : items) set.Add(std::make_shared<account::InventoryItem>(CountedItem(item)));
    }
    return sets;
}

}  // namespace

void PlayOnItemViewData::Describe(engine::Fields& f) {
    f("DiscountPercentage", DiscountPercentage)("VisibleInCuratedShop", VisibleInCuratedShop)("OrderInCuratedShop", OrderInCuratedShop);
    f("VisibleInFullShop", VisibleInFullShop)("OrderInFullShop", OrderInFullShop);
}

void PlayOnItem::Describe(engine::Fields& f) {
    f("PlayOnBundle", PlayOnBundle)("Prerequisites", Prerequisites)("PlayOnItemViewData", PlayOnItemViewData);
}

std::optional<account::PreGameBoostType> BoostOf(const ItemBase& reward) {
    const auto* const item = dynamic_cast<const account::InventoryItem*>(&reward);
    for (const auto boost : engine::EnumValues<account::PreGameBoostType>()) {
        if (item && static_cast<int>(item->InventoryType()) == static_cast<int>(boost)) return boost;
    }
    return {};
}

// Checks the settings: the popup needs a price in coins, and in a level only moves and boosts are of use.
void PlayOnServiceSettings::Check() const {
    constexpr int k_mostOfAKind = 1000;
    const auto isAmount = [](int amount) { return amount > 0 && amount <= k_mostOfAKind; };
    const auto isMoves = [](const ItemPtr& item) { return dynamic_cast<const ExtraMovesItem*>(item.get()) != nullptr; };
    const auto isUseful = [&](const ItemPtr& item) {
        return (isMoves(item) || BoostOf(*item)) && isAmount(dynamic_cast<const ItemAmount&>(*item).Amount());
    };
    settings::Require(!TransactionSettings.empty(), "TransactionSettings");
    for (const inventory::TransactionSettings& step : TransactionSettings) {
        settings::Require(step.Cost.Amount() > 0 && step.Cost.InventoryType() == account::InventoryTypeEnum::Money, "TransactionSettings");
        settings::Require(std::ranges::all_of(step.Items, isUseful) && std::ranges::any_of(step.Items, isMoves), "TransactionSettings");
    }
    if (MaxNumMoves <= 0) return;
    settings::Require(isAmount(LevelEasingNumBaseMoves), "LevelEasingNumBaseMoves");
    settings::Require(LevelEasingNumMovesPerLevelAttempt >= 0 && LevelEasingNumMovesPerLevelAttempt <= k_mostOfAKind,
                      "LevelEasingNumMovesPerLevelAttempt");
}

void PlayOnServiceSettings::DescribeCommon(engine::Fields& f) {
    f("PlayOnWithAdPrerequisites", PlayOnWithAdPrerequisites)("LevelEasingLevelAttemptsTrigger", LevelEasingLevelAttemptsTrigger);
    f("LevelEasingNumBaseMoves", LevelEasingNumBaseMoves)("LevelEasingNumMovesPerLevelAttempt", LevelEasingNumMovesPerLevelAttempt);
    f("MaxNumMoves", MaxNumMoves)("PlayOnItems", PlayOnItems);
}

void PlayOnServiceSettingsSO::Describe(engine::Fields& f) {
    f("TransactionSettings", TransactionSettings)("PlayOnWithAdRewards", PlayOnWithAdRewards)("PlayOnWithAdV2Rewards",
                                                                                              PlayOnWithAdV2Rewards);
    DescribeCommon(f);
}

void PlayOnSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("JsonTransactionSettings", m_jsonTransactionSettings);
    f("JsonPlayOnWithAdRewards", m_jsonPlayOnWithAdRewards)("JsonPlayOnWithAdV2Rewards", m_jsonPlayOnWithAdV2Rewards);
    DescribeCommon(f);
}

void PlayOnSettingsDataModel::OnPostDeserialisation() {
    if (!m_jsonTransactionSettings.empty()) TransactionSettings.clear();
    for (const JsonTransactionSettings& step : m_jsonTransactionSettings) {
        if (!step.TransactionCost) throw engine::DataError("playing on has no \"TransactionCost\"");
        TransactionSettings.Add(*step.ToSettings());
    }
    PlayOnWithAdRewards = RewardSetsOf(m_jsonPlayOnWithAdRewards);
    PlayOnWithAdV2Rewards = RewardSetsOf(m_jsonPlayOnWithAdV2Rewards);
    std::erase_if(PlayOnItems, [](const PlayOnItem& item) { return !item.PlayOnBundle.CanBeGranted(); });
}

engine::List<shop::ShopItemPtr> PlayOnTransactionSettingsProvider::GetAllPlayOnBundles() const {
    engine::List<shop::ShopItemPtr> bundles;
    for (const PlayOnItem& item : GetSettings().PlayOnItems) bundles.Add(std::make_shared<PlayOnBundle>(item.PlayOnBundle));
    return bundles;
}

account::InventoryItem PlayOnTransactionSettingsProvider::GetPlayOnCost(int numPlayOnsPurchased) const {
    return OfferAfter(numPlayOnsPurchased, GetSettings().TransactionSettings).Cost;
}

engine::List<ItemPtr> PlayOnTransactionSettingsProvider::GetRewards(int numPlayOnsPurchased, int numLevelAttempts) const {
    const PlayOnServiceSettings& settings = GetSettings();
    engine::List<ItemPtr> rewards = OfferAfter(numPlayOnsPurchased, settings.TransactionSettings).Items;
    const int furtherAttempts = numLevelAttempts - settings.LevelEasingLevelAttemptsTrigger;
    if (furtherAttempts <= 0 || settings.MaxNumMoves <= 0) return rewards;
    const int moves =
        std::min(settings.LevelEasingNumBaseMoves + settings.LevelEasingNumMovesPerLevelAttempt * furtherAttempts, settings.MaxNumMoves);
    for (ItemPtr& reward : rewards) {
        const auto* const sold = dynamic_cast<const ExtraMovesItem*>(reward.get());
        if (sold && sold->Amount() < moves) reward = std::make_shared<ExtraMovesItem>(moves);
    }
    return rewards;
}

engine::List<ItemPtr> PlayOnTransactionSettingsProvider::GetAdRewards(int numPlayOnsPurchased,
                                                                      std::optional<int> playOnWithAdVersion) const {
    const PlayOnServiceSettingsSO& asset = BundledSettings();
    return OfferAfter(numPlayOnsPurchased, playOnWithAdVersion == 2 ? asset.PlayOnWithAdV2Rewards : asset.PlayOnWithAdRewards);
}

}  // namespace inventory
