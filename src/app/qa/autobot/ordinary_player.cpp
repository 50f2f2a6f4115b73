/*
 * Builds a seeded player from a copy of the loaded settings, so that its own weights don't change
 * the loaded asset.
 */
#include "app/qa/autobot/ordinary_player.h"

#include "engine/assets/assets.h"

namespace qa {

static AutobotSettings OrdinarySettings(engine::Assets& assets) {
    AutobotSettings settings = *assets.Load<AutobotSettings>(AutobotSettings::k_path);
    // Replaces all weights: DistanceToObjectiveModifer isn't named and gets its default, not the
    // loaded value.
    settings.ScoreWeights = {
        .SpecialActivation = 10, .SpecialCombination = 20, .ObjectiveProgress = 5, .SpecialCreation = 10, .RegularTokenMatch = 2};
    return settings;
}

OrdinaryPlayer::OrdinaryPlayer(engine::Assets& assets, std::uint64_t seed)
    : m_settings(OrdinarySettings(assets)), m_eyes(seed), m_player(m_settings, m_eyes) {}

}  // namespace qa
