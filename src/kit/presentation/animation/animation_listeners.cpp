/*
 * Describes components that expose events to scene data, and replays an animation at random
 * intervals. For the latter each update lowers a countdown, and when it runs out the animation
 * plays and a new wait is drawn.
 */
#include "kit/presentation/animation/animation_listeners.h"

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"

namespace presentation {

namespace {

const engine::Registered<EngineEventAnimationTimelineListener> s_timelineListener;
const engine::Registered<EngineLifecycleEvents> s_lifecycleEvents;
const engine::Registered<AttractAnimationMono> s_attractAnimation;

}  // namespace

void EngineEventAnimationTimelineListener::Describe(engine::Fields& f) {
    f("Event", Event)("TriggerEvent", &EngineEventAnimationTimelineListener::TriggerEvent);
}

void EngineLifecycleEvents::Describe(engine::Fields& f) {
    f("OnAwake", m_onAwake)("OnEnable", m_onEnable)("OnDisable", m_onDisable)("OnStart", m_onStart)("OnDestroy", m_onDestroy);
}

void AttractAnimationMono::Describe(engine::Fields& f) {
    f("Animation", m_animation)("MinimumTime", m_minimumTime)("MaximumTime", m_maximumTime);
}

// Draws from the drawing's random source for effects, between the two configured times.
void AttractAnimationMono::ResetCountdown() { m_countdown = GetEngine().GetDrawing().EffectsRandom().Float(m_minimumTime, m_maximumTime); }

void AttractAnimationMono::OnUpdate() {
    m_countdown -= GetEngine().Time().Delta();
    // The new wait counts from the start of the animation, not its end, and time overshot in this
    // frame isn't carried over: at 0.01 left and a frame of 0.03, the 0.02 is dropped.
    if (m_countdown > 0) return;
    m_animation->Play();
    ResetCountdown();
}

}  // namespace presentation
