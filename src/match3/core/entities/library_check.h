#pragma once

#include <string>
#include <vector>

namespace match3 {

class EntitySpecialSpawnData;
class IEntityLibrary;

// What the authored types of entities lack: other types, modifier receivers and rules that they rely on, animations that
// never end. In play all that fails without a word. One line for each fault.
std::vector<std::string> FindProblems(const IEntityLibrary& library, const EntitySpecialSpawnData& specialSpawnData);

}  // namespace match3
