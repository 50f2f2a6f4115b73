#include "game/world/city/railway_settings.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/animation/animation_listeners.h"
#include "kit/presentation/audio/audio_triggers.h"

namespace world {

void RailwayStation::Describe(engine::Fields& f) {
    f("LowPoly", LowPoly)("ParticleEffectAttachmentNode", ParticleEffectAttachmentNode)("AnimationStart", AnimationStart);
    f("AnimationTimelineListener", AnimationTimelineListener);
}

void RailwaySettings::Describe(engine::Fields& f) {
    f("Train", Train)("Animator", Animator)("RailwayStations", RailwayStations);
    f("RailwayStationParticleSystem", RailwayStationParticleSystem)("RailwayStationAudioTrigger", RailwayStationAudioTrigger);
}

}  // namespace world
