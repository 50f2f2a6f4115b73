#pragma once

namespace match3 {

// The behaviour of pieces that blockers give out for an objective. Whoever makes one tells it when it is in its place.
class ISpawnedObjectiveToken {
public:
    virtual ~ISpawnedObjectiveToken() = default;
    virtual void SetupForCollection() = 0;
};

}  // namespace match3
