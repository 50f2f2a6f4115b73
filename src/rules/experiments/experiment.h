#pragma once

#include <memory>
#include <optional>
#include <string>

#include "kit/framework/conditions/prerequisite.h"
#include "rules/config/game_configuration_service.h"

namespace experiments {

// Something that is different for the players of a group.
class ExperimentGameModification : public engine::Described {
public:
    std::string Name;

    virtual void Apply(config::GameConfigurationService& configuration) const = 0;
    virtual void Revert(config::GameConfigurationService& configuration) const = 0;

    void Describe(engine::Fields& f) override;
};

// Gives keys of the configuration their values.
class ExperimentGameConfigurationModification : public ExperimentGameModification {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Experiments.ExperimentGameConfigurationModification";

    config::GameConfigurationOverrideInfo ConfigurationOverride;

    void Apply(config::GameConfigurationService& configuration) const override { configuration.AddOverride(ConfigurationOverride); }
    void Revert(config::GameConfigurationService& configuration) const override {
        configuration.RemoveOverride(ConfigurationOverride.Name);
    }

    void Describe(engine::Fields& f) override;
};

struct ExperimentGroupProfile {
    std::string Name;
    std::string Abbreviation;
    int Weight = 1;
    framework::PrerequisiteCollection Prerequisites;
    engine::List<std::shared_ptr<ExperimentGameModification>> GameModifications;

    void Describe(engine::Fields& f);
};

struct ExperimentProfile {
    std::string Name;
    std::string Abbreviation;
    engine::List<ExperimentGroupProfile> Groups;
    framework::PrerequisiteCollection Prerequisites;

    // The first group of that name.
    engine::Maybe<const ExperimentGroupProfile> TryGetGroup(std::string_view name) const;

    void Describe(engine::Fields& f);
};

// Splits players into groups that play different variants of the game. At most one of its groups is in force.
class Experiment {
public:
    ExperimentProfile Profile;

    // Puts a group in force. Nothing happens while another one is.
    void Apply(const ExperimentGroupProfile& group, config::GameConfigurationService& configuration);
    void Revert(config::GameConfigurationService& configuration);
    const std::optional<ExperimentGroupProfile>& ActiveGroupProfile() const { return m_activeGroupProfile; }

    // The group in a short form for analytics: "Experiment:Group", as short as their abbreviations make it; "!" stands for no group.
    std::string CreateGroupAssignmentString() const;

    void Describe(engine::Fields& f);

private:
    std::optional<ExperimentGroupProfile> m_activeGroupProfile;
};

}  // namespace experiments
