#include "game/account/rewards/match_game_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/config/game_configuration_service.h"
#include "game/framework/level_variants.h"

namespace account {

namespace {

const engine::Registered<MatchGameRewardsLevelVariantSO> s_variants;
const engine::Registered<MatchGameRewardsDictionarySO> s_dictionary;

constexpr const char* k_usualRewards = "Default";

}  // namespace

void MatchGameRewards::Describe(engine::Fields& f) { f("ValidForDifficulties", ValidForDifficulties)("Rewards", Rewards); }

void MatchGameRewardsLevelVariantSO::Describe(engine::Fields& f) { f("Variants", Variants); }

void MatchGameRewardsDictionarySO::Describe(engine::Fields& f) { f("Rewards", Rewards); }

void JsonRewardsSettings::Describe(engine::Fields& f) { f("JsonInventoryItems", JsonInventoryItems); }

engine::List<inventory::ItemPtr> JsonRewardsSettings::Rewards() const {
    engine::List<inventory::ItemPtr> rewards;
    for (const JsonInventoryItem& item : JsonInventoryItems) rewards.Add(item.ToItem());
    return rewards;
}

void MatchGameRewardsLevelVariantDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("MatchGameRewardsLevelVariants", MatchGameRewardsLevelVariants);
}

std::optional<MatchGameRewards> MatchGameRewardsLevelVariantDataModel::SelectActiveVariant(
    const match_scene::LevelParameters& level) const {
    std::optional<MatchGameRewards> last;
    for (const auto& [number, rewards] : MatchGameRewardsLevelVariants) {
        const auto difficulties = static_cast<framework::LevelDifficultyFlagsEnum>(number);
        if (framework::Contains(difficulties, level.difficulty)) last = {difficulties, rewards.Rewards()};
    }
    return last;
}

engine::Maybe<const MatchGameRewards> MatchGameRewardsLevelVariantSO::SelectActiveVariant(const match_scene::LevelParameters& level) const {
    const auto fits = [&](const MatchGameRewards& rewards) { return framework::Contains(rewards.ValidForDifficulties, level.difficulty); };
    const auto last = std::find_if(Variants.rbegin(), Variants.rend(), fits);
    return last == Variants.rend() ? nullptr : &*last;
}

engine::Maybe<const MatchGameRewardsLevelVariantSO> MatchGameRewardsProviderService::GetSettings() const {
    const auto type = m_gameConfigurationService.TryGetValue(config::GameConfigurationStringEnum::MetaGameType);
    const auto* found = type ? m_matchGameRewards->Rewards.Find(*type) : nullptr;
    if (!found) found = m_matchGameRewards->Rewards.Find(k_usualRewards);
    return found ? found->get() : nullptr;
}

}  // namespace account
