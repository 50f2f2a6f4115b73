#pragma once

#include <string>
#include <vector>

#include "match3/core/objectives/objective_type_register.h"
#include "match3/core/objectives/targeting_settings.h"

namespace match3 {

class EntitySpecialSpawnData;
class IEntityLibrary;

// What the authored types of entities lack: other types, modifier receivers and rules that they rely on, animations that
// never end. In play all that fails without a word. One line for each fault.
std::vector<std::string> FindProblems(const IEntityLibrary& library, const EntitySpecialSpawnData& specialSpawnData);

// Lists the objectives that a target bomb would pass over.
std::vector<std::string> FindProblems(const IEntityLibrary& library, const ObjectiveTypeRegister& objectives,
                                      const TargetingSettings& targeting);

}  // namespace match3
