#include "rules/experiments/experiment_group_picker.h"

#include "engine/base/random.h"
#include "kit/foundation/log_utils.h"

namespace experiments {

engine::Maybe<const ExperimentGroupProfile> ExperimentGroupPickerMinuteSplitter::TryPickGroupForExperiment(
    const Experiment& experiment, const framework::PrerequisitePackage& package) {
    engine::List<const ExperimentGroupProfile*> eligible;
    std::int64_t weightSum = 0;
    for (const ExperimentGroupProfile& group : experiment.Profile.Groups) {
        if (!group.Prerequisites.CheckPrerequisites(package)) continue;
        eligible.Add(&group);
        weightSum += group.Weight;
    }
    if (eligible.empty()) return {};
    if (eligible.size() == 1) return eligible.front();
    if (weightSum <= 0) {
        if (Verbose) {
            foundation::LogUtils::WarningLog("Experiment " + experiment.Profile.Name +
                                             " groups have no cumulative weight, cannot select a group");
        }
        return {};
    }

    auto draw = static_cast<std::int64_t>(m_random.Bits() % static_cast<std::uint64_t>(weightSum));
    for (const ExperimentGroupProfile* group : eligible) {
        draw -= group->Weight;
        if (draw < 0) return group;
    }
    return eligible.back();
}

}  // namespace experiments
