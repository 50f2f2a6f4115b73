#pragma once

#include <string_view>

namespace match3 {

class EntitySpecialFSM;
class EntitySpecialModule;
struct EntitySpecialSpecification;

// Whether there is a machine for specials of that type.
bool IsSpecialType(std::string_view entityType);

// The machine by which a special of the module's entity type lives; an error for other types.
EntitySpecialFSM& CreateSpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification);

}  // namespace match3
