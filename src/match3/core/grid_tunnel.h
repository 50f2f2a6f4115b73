#pragma once

#include "match3/core/observable.h"

namespace match3 {

class IEntity;

// Lets pieces fall across a gap in the board. It opens while the cells below have room for one more.
class IGridTunnel {
public:
    virtual ~IGridTunnel() = default;
    // Once all its cells are in place.
    virtual void Init() = 0;
    virtual void OnEntityEnteredTunnel(IEntity& entity) = 0;
    virtual void OnEntityExitedTunnel(IEntity& entity) = 0;
    virtual void RefreshStatus() = 0;
    virtual void SetCollisionFlags(int flags) = 0;

    ObservableBool Open;
};

}  // namespace match3
