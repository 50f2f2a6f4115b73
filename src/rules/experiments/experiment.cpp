#include "rules/experiments/experiment.h"

#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"

namespace experiments {

namespace {

const engine::Registered<ExperimentGameConfigurationModification> s_configurationModification;

using Modifications = decltype(ExperimentGroupProfile::GameModifications);

// The form of a group's modifications. They are read with the names of their types, but written without: only testers read that.
struct ModificationsForm : engine::DataForm<Modifications> {
    static void Read(Modifications& target, const engine::Value& from, engine::DataReader& reader) {
        DataForm::Read(target, from, reader);
        if (target.Contains(nullptr)) reader.Fail("expected a modification");
    }
    static engine::Value Write(const Modifications& source, engine::FieldStyle style) {
        engine::Value::Array items;
        for (const auto& modification : source) items.push_back(engine::WriteMembers(*modification, style));
        return items;
    }
};

struct WeightForm : engine::DataForm<int> {
    static engine::Value Write(int weight, engine::FieldStyle) { return weight == 1 ? engine::Value() : engine::Value(weight); }
};

const std::string& AbbreviationOr(const std::string& abbreviation, const std::string& name) {
    return abbreviation.find_first_not_of(" \t\r\n") == std::string::npos ? name : abbreviation;
}

}  // namespace

void ExperimentGameModification::Describe(engine::Fields& f) { f("Name", Name); }

void ExperimentGameConfigurationModification::Describe(engine::Fields& f) {
    ExperimentGameModification::Describe(f);
    f("ConfigurationOverride", ConfigurationOverride);
}

void ExperimentGroupProfile::Describe(engine::Fields& f) {
    f("Name", Name)("Abbreviation", Abbreviation)("Weight", Weight, engine::TypeOf<int, WeightForm>(), engine::FieldStyle::OmitNull);
    f("Prerequisites", Prerequisites)("GameModifications", GameModifications, engine::TypeOf<Modifications, ModificationsForm>());
}

engine::Maybe<const ExperimentGroupProfile> ExperimentProfile::TryGetGroup(std::string_view name) const {
    const auto found = std::find_if(Groups.begin(), Groups.end(), [&](const auto& group) { return group.Name == name; });
    return found == Groups.end() ? nullptr : &*found;
}

void ExperimentProfile::Describe(engine::Fields& f) {
    f("Name", Name)("Abbreviation", Abbreviation)("Groups", Groups)("Prerequisites", Prerequisites);
}

void Experiment::Apply(const ExperimentGroupProfile& group, config::GameConfigurationService& configuration) {
    if (m_activeGroupProfile) return;
    m_activeGroupProfile = group;
    for (const auto& modification : group.GameModifications) modification->Apply(configuration);
}

void Experiment::Revert(config::GameConfigurationService& configuration) {
    if (!m_activeGroupProfile) return;
    for (const auto& modification : m_activeGroupProfile->GameModifications) modification->Revert(configuration);
    m_activeGroupProfile.reset();
}

std::string Experiment::CreateGroupAssignmentString() const {
    const std::string group = m_activeGroupProfile ? AbbreviationOr(m_activeGroupProfile->Abbreviation, m_activeGroupProfile->Name) : "!";
    return AbbreviationOr(Profile.Abbreviation, Profile.Name) + ":" + (group.empty() ? "?" : group);
}

void Experiment::Describe(engine::Fields& f) { f("Profile", Profile); }

}  // namespace experiments
