#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/data/data_type.h"
#include "engine/data/reader.h"
#include "kit/framework/conditions/prerequisite_package.h"

namespace framework {

// A condition that stands in data: of a sale, a tutorial's step, a button. There it is {"Type": …, "Data": {…}}, where the
// type is one that is registered and a prerequisite.
class IPrerequisite : public engine::Described {
public:
    virtual bool IsMet(const PrerequisitePackage& parameters) const = 0;
};

// Conditions of which all have to be met. In data it is a list of them.
struct PrerequisiteCollection {
    engine::List<std::shared_ptr<IPrerequisite>> prerequisites;

    bool CheckPrerequisites(const PrerequisitePackage& parameters) const;
};

// Met when any of its conditions is; never without one.
class ORPrerequisite : public IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Framework.Prerequisites.ORPrerequisite";

    bool IsMet(const PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;

private:
    PrerequisiteCollection m_prerequisites;
};

// Conditions as an asset of their own.
class PrerequisiteCollectionSO : public engine::Asset {
public:
    const PrerequisiteCollection& Prerequisites() const { return m_prerequisites; }
    bool CheckPrerequisites(const PrerequisitePackage& parameters) const { return m_prerequisites.CheckPrerequisites(parameters); }
    void Describe(engine::Fields& f) override;

private:
    PrerequisiteCollection m_prerequisites;
};

}  // namespace framework

template <>
struct engine::DataForm<framework::PrerequisiteCollection> {
    using Form = DataForm<List<std::shared_ptr<framework::IPrerequisite>>>;

    static void Read(framework::PrerequisiteCollection& target, const Value& from, DataReader& reader) {
        if (from.IsArray() || from.IsNull()) {
            Form::Read(target.prerequisites, from, reader);
            if (from.IsNull() || target.prerequisites.size() == from.AsArray().size()) return;
        }
        // A condition that can't be read counts as not met: an OR without any alternatives never is.
        target.prerequisites = {std::make_shared<framework::ORPrerequisite>()};
        reader.ReportProblem(DataError("expected prerequisites"));
    }
    static Value Write(const framework::PrerequisiteCollection& source, FieldStyle style) {
        return Form::Write(source.prerequisites, style);
    }
};
