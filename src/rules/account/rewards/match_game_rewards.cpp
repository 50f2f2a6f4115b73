#include "rules/account/rewards/match_game_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/config/game_configuration_service.h"
#include "rules/match_scene/levels/difficulty_flags.h"

namespace account {

namespace {

const engine::Registered<MatchGameRewardsLevelVariantSO> s_variants;
const engine::Registered<MatchGameRewardsDictionarySO> s_dictionary;

constexpr const char* k_usualRewards = "Default";

}  // namespace

void MatchGameRewards::Describe(engine::Fields& f) { f("ValidForDifficulties", ValidForDifficulties)("Rewards", Rewards); }

void MatchGameRewardsLevelVariantSO::Describe(engine::Fields& f) { f("Variants", Variants); }

void MatchGameRewardsDictionarySO::Describe(engine::Fields& f) { f("Rewards", Rewards); }

void MatchGameRewardsLevelVariantDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("MatchGameRewardsLevelVariants", MatchGameRewardsLevelVariants);
}

std::optional<MatchGameRewards> MatchGameRewardsLevelVariantDataModel::SelectActiveVariant(
    const match_scene::LevelParameters& level) const {
    const auto last = match_scene::LastThatFits(MatchGameRewardsLevelVariants, level, [](const auto& entry) { return entry.first; });
    if (!last) return {};
    return MatchGameRewards{static_cast<match_scene::LevelDifficultyFlagsEnum>(last->first), last->second.Rewards()};
}

engine::Maybe<const MatchGameRewards> MatchGameRewardsLevelVariantSO::SelectActiveVariant(const match_scene::LevelParameters& level) const {
    return match_scene::LastThatFits(Variants, level, &MatchGameRewards::ValidForDifficulties);
}

engine::Maybe<const MatchGameRewardsLevelVariantSO> MatchGameRewardsProviderService::GetSettings() const {
    const auto type = m_gameConfigurationService.TryGetValue(config::GameConfigurationStringEnum::MetaGameType);
    const auto* found = type ? m_matchGameRewards->Rewards.Find(*type) : nullptr;
    if (!found) found = m_matchGameRewards->Rewards.Find(k_usualRewards);
    return found ? found->get() : nullptr;
}

}  // namespace account
