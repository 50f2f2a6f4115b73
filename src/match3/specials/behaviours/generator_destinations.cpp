/*
 * Chooses where a generator's tokens go by reading the board at the moment of the call; beyond
 * drawing from the match's random sequence it changes nothing there. Some queries yield pieces to
 * replace, either near the generator or from the highest row down, and others yield bare cells,
 * for tiles or around the generator. A list of cells becomes a Draw, from which TakeOne picks one
 * cell after another. The results hold plain pointers and coordinates, so they go stale once
 * pieces move or vanish.
 */
#include "match3/specials/behaviours/generator_destinations.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/containers.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/specials/behaviours/generator.h"
#include "match3/specials/behaviours/spawning_container.h"

namespace match3 {

namespace {

// This pair of overloads lets TakeFromTheTop work on pieces and on bare cells with the same code.
GridCoordinates CellOf(IEntity* entity) { return entity->Position().Coordinates(); }
GridCoordinates CellOf(GridCoordinates cell) { return cell; }

// Takes candidates row by row from the highest row down, by chance within a row, until there are as many as wanted.
template <class T>
void TakeFromTheTop(std::vector<T> candidates, std::size_t wanted, engine::Random& random, std::vector<T>& taken) {
    // What is in taken already counts towards wanted. With wanted 5, two taken, two candidates at
    // y 8 and four at y 7, both from row 8 are taken and then one of row 7 by chance.
    while (taken.size() < wanted && !candidates.empty()) {
        const auto isHigher = [](const T& a, const T& b) { return CellOf(a).y < CellOf(b).y; };
        const int top = CellOf(*std::max_element(candidates.begin(), candidates.end(), isHigher)).y;
        std::vector<T> row;
        std::copy_if(candidates.begin(), candidates.end(), std::back_inserter(row), [&](const T& one) { return CellOf(one).y == top; });
        // The whole row leaves the candidates even if not all of it is taken, so each pass shrinks
        // the list and the loop ends.
        std::erase_if(candidates, [&](const T& one) { return CellOf(one).y == top; });
        while (taken.size() < wanted && !row.empty()) taken.push_back(random.Take(row));
    }
}

// Tells whether a blocker stays in its cell after its work is done: a generator that closes
// instead of being destroyed, or a container that isn't in destroy mode and has an active
// deactivating animation. CellsAround keeps tokens out of such cells.
bool IsEntityPermanent(const IEntity& entity) {
    const auto generator = TryGetBehaviourModule<GeneratorBehaviourModule>(entity);
    if (generator && generator->CompletionMode() == GeneratorCompletionMode::CloseAll) return true;
    const auto* const container = dynamic_cast<const SpawningContainerBehaviourModule*>(entity.Behaviour().Get());
    return container && !container->Settings().destroyMode && container->Settings().deactivatingAnimationViewDriver.active;
}

}  // namespace

IGrid& GeneratorDestinations::Board() const { return *m_generator.Grid(); }

// Whether a token may take the place of this piece. A falling piece can't be replaced, as it is about to leave its cell to the next
// one.
bool GeneratorDestinations::IsReplaceable(IEntity& entity, const Entities& taken) const {
    // Matching() has to be tested before Color() is asked for, and callers rely on a true result
    // to use Matching() without a test of their own. Excluding the spawned type keeps tokens from
    // replacing each other, and taken keeps a piece from being listed twice.
    return !entity.Position().Travelling() && entity.Matching() && entity.Matching()->Color() &&
           entity.EntityType() != m_settings.spawnedEntityType && !(entity.Damage() && entity.Damage()->IsDamageLocked()) &&
           !Contains(taken, &entity);
}

bool GeneratorDestinations::IsNearby(IEntity& entity) const {
    const NumberVector2 centre = m_generator.Position().Coordinates();
    const NumberVector2 cell = entity.Position().Coordinates();
    const NumberVector2 range = m_settings.randomDistributionRange;
    // The lower edge belongs to the box and the upper one doesn't. With the centre at 5, a range
    // of 2 covers cells 3 to 6, while 2.5 covers 3 to 7 and is even on both sides. A range of 0
    // covers no cell, so every piece then counts as far.
    return cell.x >= centre.x - range.x && cell.x < centre.x + range.x && cell.y >= centre.y - range.y && cell.y < centre.y + range.y;
}

// The result can be longer than wanted, as nothing is drawn or cut off here. With wanted 5, three
// near pieces and forty far ones, it holds 43 with the near ones in front; with six near pieces it
// holds just those six.
GeneratorDestinations::Entities GeneratorDestinations::PiecesNearby(int wanted) const {
    Entities near;
    Entities far;
    for (IEntity* entity : Board().AttachedEntities()) {
        const Maybe<IGridLocation> location = Board().TryGetLocation(entity->Position().Coordinates());
        if (!location || location->Tunnel() || !entity->Target() || !entity->Target()->CanTargetEntity()) continue;
        // IsReplaceable comes first because it makes sure that there is a matching module to ask
        // whether the piece is matched.
        if (!IsReplaceable(*entity, near) || entity->Matching()->Matched()) continue;
        (IsNearby(*entity) ? near : far).push_back(entity);
    }
    if (static_cast<int>(near.size()) < wanted) near.insert(near.end(), far.begin(), far.end());
    return near;
}

// Adds to targets until it holds wanted pieces, counting those that were in it before, and tells
// whether that number was reached. Without respectTargeting the test is looser: a piece with no
// target module will do, and one that has a module needs to meet its availability condition only.
bool GeneratorDestinations::TakePiecesFromTheTop(Entities& targets, int wanted, bool respectTargeting) const {
    Entities candidates;
    const auto& locations = Board().Locations();
    for (auto location = locations.rbegin(); location != locations.rend(); ++location) {
        if (!*location) continue;
        for (const IEntityUnit* unit : (*location)->AllUnits()) {
            IEntity& entity = unit->Entity();
            // Leaves out what an earlier pass put into targets, so that a second pass can't add
            // the same piece again.
            if (!IsReplaceable(entity, candidates) || Contains(targets, &entity)) continue;
            const Maybe<IEntityTargetModule> target = entity.Target();
            const bool isAvailable =
                respectTargeting ? target && target->CanTargetEntity() : !target || target->TargetAvailabilityCondition();
            if (isAvailable) candidates.push_back(&entity);
        }
    }
    // A negative number would turn into a huge one as an unsigned size, and every candidate would
    // be taken.
    const auto count = static_cast<std::size_t>(std::max(wanted, 0));
    TakeFromTheTop(std::move(candidates), count, m_generator.Match().Random(), targets);
    return targets.size() >= count;
}

// Goes from the best choice to the last resort: targetable pieces, then empty cells, then pieces
// under the looser test. With 6 to spawn, 3 pieces and 2 empty cells, the last pass is asked for 6
// - 2 = 4 pieces in total and so adds one to the 3. The two lists together may still fall short of
// the number.
void GeneratorDestinations::FromTheTop(Entities& pieces, Cells& emptyCells) const {
    const int wanted = m_settings.numberToSpawn;
    if (TakePiecesFromTheTop(pieces, wanted, true)) return;
    emptyCells = TakeEmptyCellsFromTheTop(wanted - static_cast<int>(pieces.size()));
    if (static_cast<int>(pieces.size() + emptyCells.size()) < wanted) {
        TakePiecesFromTheTop(pieces, wanted - static_cast<int>(emptyCells.size()), false);
    }
}

// Room means that no unit lies on the token's own layer; units on other layers don't matter. When
// the factory knows no specification for the token there is no layer to compare, and every
// location passes.
bool GeneratorDestinations::HasRoomForToken(const IGridLocation& location) const {
    const EntitySpecification* const token = Board().EntityFactory().TryGetEntitySpecification(m_settings.spawnedEntityType);
    const auto& units = location.AllUnits();
    return !token || std::none_of(units.begin(), units.end(), [&](const IEntityUnit* unit) { return unit->Layer() == token->layer; });
}

GeneratorDestinations::Cells GeneratorDestinations::TakeEmptyCellsFromTheTop(int wanted) const {
    Cells candidates;
    const auto& locations = Board().Locations();
    for (auto location = locations.rbegin(); location != locations.rend(); ++location) {
        if (*location && HasRoomForToken(**location)) candidates.push_back((*location)->Coordinates());
    }
    Cells cells;
    TakeFromTheTop(std::move(candidates), static_cast<std::size_t>(std::max(wanted, 0)), m_generator.Match().Random(), cells);
    return cells;
}

// Each unit in the cell has a veto: one that lies on the tile layer already, one whose entity is
// permanent, or one under an inhibiting modifier. A cell without units passes, as there is nothing
// to object.
bool GeneratorDestinations::TakesTile(IGridLocation& location) const {
    if (location.Tunnel()) return false;
    const auto& units = location.AllUnits();
    return std::all_of(units.begin(), units.end(), [this](const IEntityUnit* unit) {
        IEntity& entity = unit->Entity();
        if (unit->Layer() == m_settings.tileLayer || (entity.Lifecycle() && entity.Lifecycle()->Permanent())) return false;
        const auto isApplied = [&](const std::string& key) {
            // An entity without a modifier module can't be inhibited. One that has the module but
            // doesn't know the key gives a warning and counts as not inhibited either.
            const Maybe<ObservableBool> applied =
                entity.Modifier() ? entity.Modifier()->TryGetObservableBoolForModifierType(key) : Maybe<ObservableBool>();
            if (entity.Modifier() && !applied) foundation::LogUtils::WarningLog("Couldn't find receiver with key " + key);
            return applied && applied->Value();
        };
        return std::none_of(m_settings.inhibitingModifiers.begin(), m_settings.inhibitingModifiers.end(), isApplied);
    });
}

GeneratorDestinations::Cells GeneratorDestinations::CellsForTiles() const {
    Cells cells;
    Board().ForEachLocation([&](IGridLocation& location) {
        if (TakesTile(location)) cells.push_back(location.Coordinates());
    });
    return cells;
}

// The cell itself stays in the list; just its neighbours in the movement directions of the grid's
// format go, and those that aren't listed are passed over.
void GeneratorDestinations::RemoveNeighboursOf(GridCoordinates cell, Cells& from) const {
    const IGridFormat& format = Board().Format();
    for (const Direction direction : format.MovementDirections()) std::erase(from, format.GetNeighbourCoordinates(cell, direction));
}

// Preferred are cells that aren't next to a token that is still flying in.
GeneratorDestinations::Draw GeneratorDestinations::DrawFrom(Cells cells) const {
    // Braces evaluate from left to right, so the list is copied into cells before it is moved into
    // preferred. Both start out equal, and stay so here when the settings don't ask for distance
    // between tokens.
    Draw draw{cells, std::move(cells)};
    if (!m_settings.prioritiseGenerationsOnNonNeighbouringLocations) return draw;
    using Travel = GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate;
    // A token counts as flying in while one of its begin delegates is the curved travel.
    const auto isFlight = [](const IEntityLifecycleDelegate* delegate) { return dynamic_cast<const Travel*>(delegate) != nullptr; };
    for (IEntity* entity : Board().AssociatedEntities()) {
        if (entity->EntityType() != m_settings.spawnedEntityType || !entity->Lifecycle()) continue;
        const auto& beginning = entity->Lifecycle()->LifecycleBeginDelegates();
        if (std::any_of(beginning.begin(), beginning.end(), isFlight)) RemoveNeighboursOf(entity->Position().Coordinates(), draw.preferred);
    }
    return draw;
}

// The draw must have a cell left. The taken cell disappears from both lists, so repeated calls
// give different cells. Once preferred has run out the remaining cells are used, which means that
// distance between tokens is a wish and doesn't reduce their number.
GridCoordinates GeneratorDestinations::TakeOne(Draw& draw) const {
    const GridCoordinates cell = m_generator.Match().Random().Take(draw.preferred.empty() ? draw.cells : draw.preferred);
    std::erase(draw.cells, cell);
    if (m_settings.prioritiseGenerationsOnNonNeighbouringLocations) RemoveNeighboursOf(cell, draw.preferred);
    return cell;
}

// Both search settings are distances from the centre, the first towards lower coordinates and the
// second towards higher ones. With the centre at 5, a minimum of 1 and a maximum of 2 cover 4 to 7
// on each axis, 16 cells at most. Positions off the grid and invisible locations are left out.
GeneratorDestinations::Cells GeneratorDestinations::CellsAround() const {
    const GridCoordinates centre = m_generator.Position().Coordinates();
    Cells cells;
    for (int x = centre.x - m_settings.neighbourSearchMin; x <= centre.x + m_settings.neighbourSearchMax; ++x) {
        for (int y = centre.y - m_settings.neighbourSearchMin; y <= centre.y + m_settings.neighbourSearchMax; ++y) {
            const Maybe<IGridLocation> location = Board().TryGetLocation({x, y});
            if (!location || location->Invisible()) continue;
            const auto& units = location->AllUnits();
            const auto isTile = [this](const IEntityUnit* unit) { return unit->Layer() == m_settings.tileLayer; };
            const bool hasTile = std::any_of(units.begin(), units.end(), isTile);
            if (m_settings.generatorTargetLayer != GeneratorTargetLayer::Tile || !hasTile) cells.push_back({x, y});
        }
    }
    // Cells of blockers that stay for good are dropped, and this generator's own cell goes the
    // same way if it closes instead of being destroyed.
    if (Board().EntityFactory().TryGetEntitySpecification(m_settings.spawnedEntityType)) {
        for (IEntity* entity : Board().AssociatedEntities()) {
            if (IsEntityPermanent(*entity)) std::erase(cells, CellOf(entity));
        }
    }
    return cells;
}

}  // namespace match3
