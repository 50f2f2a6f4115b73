/*
 * Turns an entity's type name into the state machine that runs it. A constant table pairs each
 * name with a function that builds one machine class with fixed options. Both public functions go
 * through the same lookup, so a name that passes the check also has a builder.
 */
#include "match3/specials/pieces/special_kinds.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"
#include "match3/specials/bombs/area_bomb.h"
#include "match3/specials/bombs/colour_bomb_combo.h"
#include "match3/specials/bombs/in_game_boosts.h"
#include "match3/specials/bombs/line_bomb.h"
#include "match3/specials/bombs/target_bomb.h"
#include "match3/specials/pieces/entity_special_module.h"

namespace match3 {

namespace {

using Destroy = DestroyMergingEntities;
using Charging = AreaBombCharging;
using Aim = TargetBombAim;

// The second member is a reference to a function, so a row can't be written without a builder, and
// a found row is called with no null check on it.
struct Kind {
    std::string_view entityType;
    EntitySpecialFSM& (*create)(EntitySpecialModule&, const EntitySpecialSpecification&);
};

// Each combination of machine and options gives its own function, all with the same signature, so
// that they fit in one table. The options follow the two references: the row for
// EntitySpecialDoubleAreaBomb calls New with module, specification, OnActivating and Quiet. A row
// without options passes just the first two.
template <class Machine, auto... options>
EntitySpecialFSM& Make(EntitySpecialModule& module, const EntitySpecialSpecification& specification) {
    return module.Entity().Match().New<Machine>(module, specification, options...);
}

// Keep the names unique, as the first matching row wins. The options must fit the machine's
// constructor in number, order and type. Rows with the same machine and options, such as the first
// two, build alike; any difference between them has to come from the module or the specification.
constexpr Kind k_kinds[] = {
    {"EntitySpecialLineBombH", &Make<EntitySpecialLineBombFSM, Destroy::Never>},
    {"EntitySpecialLineBombV", &Make<EntitySpecialLineBombFSM, Destroy::Never>},
    {"EntitySpecialLineBombHColourBomb", &Make<EntitySpecialLineBombFSM, Destroy::Never>},
    {"EntitySpecialLineBombVColourBomb", &Make<EntitySpecialLineBombFSM, Destroy::Never>},
    {"EntitySpecialAreaLineBomb", &Make<EntitySpecialLineBombFSM, Destroy::Never>},
    {"EntitySpecialDoubleLineBomb", &Make<EntitySpecialLineBombFSM, Destroy::OnActivating>},
    {"EntitySpecialAreaBomb", &Make<EntitySpecialAreaBombFSM, Destroy::Never, Charging::Quiet>},
    {"EntitySpecialAreaBombBlocker2x2Damage", &Make<EntitySpecialAreaBombFSM, Destroy::Never, Charging::Quiet>},
    {"EntitySpecialAreaBombColourBomb", &Make<EntitySpecialAreaBombFSM, Destroy::Never, Charging::Quiet>},
    {"EntitySpecialDoubleAreaBomb", &Make<EntitySpecialAreaBombFSM, Destroy::OnActivating, Charging::Quiet>},
    {"EntitySpecialDoubleColourBomb", &Make<EntitySpecialAreaBombFSM, Destroy::OnActivating, Charging::StopsAndDarkensTheGame>},
    {"Entity2x2ColourMatchBlockerDamage", &Make<EntitySpecialAreaBombFSM, Destroy::OnActivating, Charging::StopsAndDarkensTheGame>},
    {"EntitySpecialTargetBomb", &Make<EntitySpecialTargetBombFSM, Destroy::Never, Aim::EntityCentre>},
    {"EntitySpecialDoubleTargetBomb", &Make<EntitySpecialTargetBombFSM, Destroy::OnActivated, Aim::EntityCentre>},
    {"EntitySpecialWeakTargetBomb", &Make<EntitySpecialTargetBombFSM, Destroy::OnActivated, Aim::EntityCentre>},
    {"EntitySpecialTargetSpawningDropperTargetBomb", &Make<EntitySpecialTargetBombFSM, Destroy::OnActivated, Aim::EntityCentre>},
    {"EntitySpecialTargetAreaBomb", &Make<EntitySpecialTargetBombFSM, Destroy::Never, Aim::EntityPosition>},
    {"EntitySpecialTargetLineBomb", &Make<EntitySpecialTargetBombFSM, Destroy::Never, Aim::EntityPosition>},
    {"EntitySpecialColorBomb", &Make<EntitySpecialColourBombFSM, Destroy::Never>},
    {"EntitySpecialColorBombLineBombCombo", &Make<EntitySpecialColourBombComboFSM, Destroy::OnActivating>},
    {"EntitySpecialColorBombAreaBombCombo", &Make<EntitySpecialColourBombComboFSM, Destroy::OnActivating>},
    {"EntitySpecialColorBombTargetBombCombo", &Make<EntitySpecialColourBombComboFSM, Destroy::OnActivating>},
    {"EntityInGameBoostSingleHit", &Make<EntityInGameBoostSingleHitFSM>},
    {"EntityInGameBoostRowHit", &Make<EntityInGameBoostLineHitFSM>},
    {"EntityInGameBoostColumnHit", &Make<EntityInGameBoostLineHitFSM>},
    {"EntityInGameBoostShuffle", &Make<EntityInGameBoostShuffleFSM>},
};

// The iterators of an array are plain pointers, so a hit is returned as it is. The end pointer
// isn't null and has to become nullptr, because the callers test for that. Names must match whole
// and in case.
const Kind* Find(std::string_view entityType) {
    const auto found = std::ranges::find(k_kinds, entityType, &Kind::entityType);
    return found == std::end(k_kinds) ? nullptr : found;
}

}  // namespace

bool IsSpecialType(std::string_view entityType) { return Find(entityType); }

EntitySpecialFSM& CreateSpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification) {
    const std::string& type = module.Entity().EntityType();
    const Kind* const kind = Find(type);
    if (!kind) foundation::LogUtils::ErrorLog("There are no specials of type " + type);
    return kind->create(module, specification);
}

}  // namespace match3
