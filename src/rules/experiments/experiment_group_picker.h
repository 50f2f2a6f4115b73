#pragma once

#include "rules/experiments/experiment.h"

namespace engine {
class Random;
}

namespace experiments {

// Draws a player's group by weight, among those whose conditions the player meets.
class ExperimentGroupPickerMinuteSplitter {
public:
    explicit ExperimentGroupPickerMinuteSplitter(engine::Random& random) : m_random(random) {}

    bool Verbose = false;

    // The only eligible group is picked whatever its weight; of several without any weight, none.
    engine::Maybe<const ExperimentGroupProfile> TryPickGroupForExperiment(const Experiment& experiment,
                                                                          const framework::PrerequisitePackage& package);

private:
    engine::Random& m_random;
};

}  // namespace experiments
