#pragma once

#include <vector>

#include "engine/assets/asset.h"
#include "match3/core/objectives/objectives.h"

namespace match3 {

struct ObjectiveTypeContextBucket {
    ObjectiveTypeEnum type = ObjectiveTypeEnum::Collect;
    std::vector<std::string> contexts;

    void Describe(engine::Fields& f);
};

// The game's classification of what it counts. A context that it lacks never counts.
class ObjectiveTypeRegister : public engine::Asset, public IObjectiveTypeRegister {
public:
    std::optional<ObjectiveTypeEnum> TryGetByContext(std::string_view context) const override;
    const std::vector<ObjectiveTypeContextBucket>& Types() const { return m_types; }

    void Describe(engine::Fields& f) override;

private:
    std::vector<ObjectiveTypeContextBucket> m_types;
};

}  // namespace match3
