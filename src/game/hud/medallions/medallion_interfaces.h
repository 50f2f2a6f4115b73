#pragma once

#include <string>

#include "engine/base/list.h"
#include "game/events/core/medallion_contracts.h"
#include "kit/presentation/currency_stream/ceremony_stream_destination.h"

namespace framework {
class IFlowInput;
}

namespace hud {

// A round button in the HUD that stands for a running event or a feature. Several may share an id.
class IMedallionView {
public:
    virtual ~IMedallionView() = default;

    virtual const std::string& MedallionId() const = 0;
    virtual bool IsMarkedForDestruction() const = 0;

    virtual void Update() = 0;
    virtual void Refresh() = 0;
    // Lets go of the medallion. It may be called twice, and after the scene object has gone.
    virtual void Release() = 0;

    engine::Listeners<> OnDestroyed;
};

// A medallion that the player can tap.
class IInteractiveMedallion {
public:
    virtual ~IInteractiveMedallion() = default;
    virtual framework::IFlowInput& FlowInputComponent() const = 0;
};

class IInteractiveMedallionMultipleSources {
public:
    virtual ~IInteractiveMedallionMultipleSources() = default;
    virtual engine::List<framework::IFlowInput*> FlowInputComponents() const = 0;
};

// A medallion beside which a level's progress appears, before it flies in.
class IMedallionRewardCeremonyParticipant : public virtual presentation::ICeremonyStreamDestination {
public:
    virtual events::MedallionCeremonyType CeremonyType() const = 0;
    virtual engine::SceneObject& StreamCeremonyParent() = 0;
    virtual engine::SceneObject& StreamSpawnPosition() = 0;
    virtual float StreamSpawnRadius() const = 0;
};

// The medallion of a reward track: ceremonies wait until its bar has filled.
class IRewardTrackMedallion {
public:
    virtual ~IRewardTrackMedallion() = default;
    virtual bool IsProgressBarAnimating() const = 0;
};

}  // namespace hud
