#pragma once

#include <optional>

#include "match3/core/basics/conditions.h"
#include "match3/dynamics/moves/shuffling.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class EntityShufflingSpecification;

// Shows a piece on its way to its new cell while the board is shuffled. The piece itself changes its cell when all pieces have
// arrived.
class EntityShufflingModule : public IEntityShufflingModule {
public:
    // The settings must live as long as the match.
    EntityShufflingModule(IEntity& entity, const EntityShufflingSpecification& specification)
        : IEntityShufflingModule(entity), m_specification(specification) {}

    void Initialise() override;
    bool Shuffleable() const override { return m_entityShufflingCondition.CurrentState(); }
    void ShuffleTo(GridCoordinates destination, engine::Listener<IEntity&> onEntityShuffled) override;
    void Update() override;

private:
    const EntityShufflingSpecification& m_specification;
    // met while no inhibiting modifier keeps the piece from being shuffled
    AndLogicConditionListBase m_entityShufflingCondition{true};
    Maybe<EVDVector3> m_positionViewDriver;
    std::optional<engine::Listener<IEntity&>> m_onEntityShuffled;
    bool m_isShuffling = false;
    Number m_progress = 0;
    NumberVector2 m_way{};
};

}  // namespace match3
