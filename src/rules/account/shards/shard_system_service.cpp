#include "rules/account/shards/shard_system_service.h"

#include "engine/base/numbers.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/game_configuration_service.h"

namespace account {

using events::Shard;
using events::ShardKey;
using events::ShardTypeEnum;

static constexpr const char* k_shardTutorialSeenKey = "Shrd_Tut";

bool ShardRewardHandler::TryHandle(inventory::ItemBase& item, const RewardContextProvider& context, GameAccount& account) {
    auto* const shard = dynamic_cast<Shard*>(&item);
    if (!shard) return false;
    GameAccountShardsSystem& shards = account.ShardsSystem();
    if (shard->ShardType() == ShardTypeEnum::Consumable) {
        const int missing =
            m_settingsProvider.GetSettings().GetCountRequirement(shard->Key()) - shards.ShardInventory().GetShardsCount(shard->Key());
        if (shard->Count() > missing) shard->SetCount(std::max(0, missing));
    }
    shards.AddShard(*shard, context.CurrencyChangeReason, context.DeferredInventoryContext);
    return true;
}

inventory::ItemPtr ShardToRewardItemConverter::ConvertToRewardableItem(const Shard& shard) const {
    if (shard.ShardType() == ShardTypeEnum::Consumable) return std::make_shared<AvatarTokenItem>(shard.ItemName());
    const auto typeName = events::TimedInventoryItemShard::TryGetInventoryItemType(shard);
    if (!typeName) return nullptr;
    const InventoryTypeEnum type = InventoryUtils::GetTypeEnumForString(*typeName);
    const int requirement = m_settingsProvider.GetSettings().GetCountRequirement(shard.Key());
    if (requirement <= 0) return nullptr;

    const int amount = engine::ToInt(static_cast<double>(shard.Key().Value) * (shard.Count() / requirement));
    if (events::TimedInventoryItemShard::IsTimedInventoryItem(shard)) return std::make_shared<TimedInventoryItem>(type, amount);
    return std::make_shared<InventoryItem>(type, amount);
}

int ShardRedemptionHandler::Redeem(ShardKey key, int mostSets) {
    const std::shared_ptr<GameAccount> account = m_gameAccountService.ActiveAccount();
    if (!account) return 0;
    ShardInventory& inventory = account->ShardsSystem().ShardInventory();
    const int requirement = m_settingsProvider.GetSettings().GetCountRequirement(key);
    const int sets = requirement > 0 ? std::min(mostSets, inventory.GetShardsCount(key) / requirement) : 0;
    if (sets <= 0) return 0;

    const Shard oneSet(inventory.TryGetShard(key)->ShardType(), key, requirement);
    const inventory::ItemPtr reward = ShardToRewardItemConverter(m_settingsProvider).ConvertToRewardableItem(oneSet);
    int redeemed = 0;
    while (redeemed < sets && m_rewardHandler.TryHandleReward(reward, Context)) ++redeemed;
    if (redeemed == 0) {
        foundation::LogUtils::WarningLog("Unable to redeem " + key.ToString());
        return 0;
    }
    Shard& held = *inventory.TryGetShard(key);
    held.TryConsume(redeemed * requirement);
    account->SaveOnDevice();
    ShardRedeemed(Shard(held));
    return redeemed;
}

ShardSystemService::ShardSystemService(GameAccountProvider& gameAccountService,
                                       conditions::PrerequisitePackageProviderService& prerequisites, PlayerIdSource playerId,
                                       RewardHandler& rewardHandler, const account::ShardSystemSettingsProvider& settingsProvider,
                                       const config::GameConfigurationService& configuration)
    : m_gameAccountService(gameAccountService),
      m_prerequisites(prerequisites),
      m_playerId(std::move(playerId)),
      m_settingsProvider(settingsProvider),
      m_configuration(configuration),
      m_converter(settingsProvider),
      m_redemptionHandler(gameAccountService, rewardHandler, settingsProvider) {}

bool ShardSystemService::Enabled() const {
    return m_configuration.TryGetValue(config::GameConfigurationBoolEnum::ShardSystemEnabled).value_or(false);
}

bool ShardSystemService::PrerequisitesMet() const {
    return m_settingsProvider.GetSettings().ArePrerequisitesMet(m_prerequisites.DefaultPackage());
}

bool ShardSystemService::TutorialSeen() const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account && account->Bools().GetValueOrDefault(k_shardTutorialSeenKey);
}

void ShardSystemService::SetTutorialSeen(bool isSeen) { m_gameAccountService.Account().Bools().Set(k_shardTutorialSeenKey, isSeen); }

int ShardSystemService::RandomSeed() const {
    std::uint32_t hash = 0;
    for (const unsigned char letter : m_playerId()) hash = hash * 31 + letter;
    return static_cast<int>(hash);
}

int ShardSystemService::GetShardsCount(const ShardKey& key) const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account ? account->ShardsSystem().ShardInventory().GetShardsCount(key) : 0;
}

bool ShardSystemService::CanClaim(const ShardKey& key) const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account && !account->PlayerToken().HasUnlocked(key.RewardID) && GetShardsCount(key) >= GetCountRequirement(key);
}

std::optional<float> ShardSystemService::TryGetClaimableProgress(const Shard& shard) const {
    if (shard.Count() == 0) return 0.f;
    const int requirement = GetCountRequirement(shard.Key());
    if (requirement == 0) return std::nullopt;
    return static_cast<float>(shard.Count()) / static_cast<float>(requirement);
}

float ShardSystemService::GetClaimableProgress(const Shard& shard) const {
    return TryGetClaimableProgress({shard.ShardType(), shard.Key(), GetShardsCount(shard.Key())}).value_or(0);
}

int ShardSystemService::TotalClaimableCount() const {
    const auto& account = m_gameAccountService.ActiveAccount();
    if (!account) return 0;
    int sets = 0;
    for (const auto& [key, shard] : account->ShardsSystem().ShardInventory().Shards()) {
        if (CanClaim(key)) sets += engine::ToInt(TryGetClaimableProgress(shard).value_or(0));
    }
    return sets;
}

}  // namespace account
