#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "rules/match_scene/levels/level_parameters.h"

namespace config {
class GameFeatureRegistryService;
}

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace account {

// Knows what the player has collected for live events in this level.
class IEventProgressTracker {
public:
    virtual ~IEventProgressTracker() = default;
    virtual const engine::OrderedMap<std::string, int>& CollectedItems() const = 0;
};

// Stands on the root of an indicator for what a player would lose, and shows how much is at stake.
class IQuantityAtStakeView {
public:
    virtual ~IQuantityAtStakeView() = default;
    virtual void Setup(int quantity) = 0;
};

// What a player loses who gives a level up.
struct LevelLossInformation {
    std::string TextualLossIndicator;
    std::shared_ptr<const engine::Template> VisualLossIndicator;  // may be none
    std::function<void(engine::SceneObject&)> SetUpVisual;        // fills the copy that is shown; may be none

    // Makes an indicator that has an IQuantityAtStakeView show the quantity.
    static std::function<void(engine::SceneObject&)> Showing(int quantity);
};

// A game feature that has something at stake in levels.
class ILevelLossInformationProvider {
public:
    virtual ~ILevelLossInformationProvider() = default;
    // What the player would lose with this level; none when nothing is at stake.
    virtual std::optional<LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                        const IEventProgressTracker& eventProgress) = 0;
};

// Gathers what all features have at stake, for the popups that ask whether the player really wants to leave.
class LevelLossInformationProvider {
public:
    LevelLossInformationProvider(const config::GameFeatureRegistryService& features, match_scene::LevelParameters levelParameters,
                                 const IEventProgressTracker& eventProgressTracker)
        : m_gameFeatureRegistryService(features),
          m_levelParameters(std::move(levelParameters)),
          m_eventProgressTracker(eventProgressTracker) {}

    std::vector<LevelLossInformation> GetLevelLossInformation() const;

private:
    const config::GameFeatureRegistryService& m_gameFeatureRegistryService;
    const match_scene::LevelParameters m_levelParameters;
    const IEventProgressTracker& m_eventProgressTracker;
};

}  // namespace account
