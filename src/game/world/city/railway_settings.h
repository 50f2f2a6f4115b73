#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"

namespace engine {
class ClipPlayer;
class Fields;
class ParticleSystem;
class SceneObject;
}  // namespace engine

namespace presentation {
class AudioTrigger;
class EngineEventAnimationTimelineListener;
}  // namespace presentation

namespace world {

// The stop behind a railway tile.
struct RailwayStation {
    engine::Ref<engine::SceneObject> LowPoly;
    engine::Ref<engine::SceneObject> ParticleEffectAttachmentNode;
    float AnimationStart = 0;  // seconds into the train's round at which it comes into sight here
    engine::Ref<presentation::EngineEventAnimationTimelineListener> AnimationTimelineListener;

    void Describe(engine::Fields& f);
};

// The line that runs round a city.
struct RailwaySettings {
    engine::Ref<engine::SceneObject> Train;
    engine::Ref<engine::ClipPlayer> Animator;
    engine::List<RailwayStation> RailwayStations;  // in the order of the board
    engine::Ref<engine::ParticleSystem> RailwayStationParticleSystem;
    engine::Ref<presentation::AudioTrigger> RailwayStationAudioTrigger;  // may be absent

    void Describe(engine::Fields& f);
};

}  // namespace world
