/*
 * Borrows pooled particle effects for markers and hands them back. ChangeState or a parent marker
 * leads to Spawn, which asks the virtual TryGetParticlesItem for an item, keeps it in m_poolItem
 * and then starts the child markers. Release undoes this for the marker and its children and sets
 * the state back to Inactive.
 */
#include "kit/presentation/particles/particles_marker.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/particles/particle_service.h"

namespace presentation {

using engine::Maybe;

static const engine::Registered<BaseParticlesMarker> s_baseMarker;
static const engine::Registered<ParticlesMarker> s_marker;
static const engine::Registered<ExtendedParticlesMarker> s_extendedMarker;

void BaseParticlesMarker::Describe(engine::Fields& f) {
    f("ParticleData", m_particleData)("ChildParticleMarkers", m_childParticleMarkers);
    f("Stop", &BaseParticlesMarker::Stop)("Release", &BaseParticlesMarker::Release);
}

void BaseParticlesMarker::OnCreated() {
    const auto own = Object().Find<engine::ParticleSystem>();
    // A marker whose object has no particle system of its own gets no such signal and keeps its
    // item until something else releases it.
    if (own) own->Stopped.Add(this, &BaseParticlesMarker::OnParticleSystemStopped);
}

Maybe<ParticlesPoolItem> BaseParticlesMarker::TryGetParticlesItem(const engine::SceneObject& parent) {
    const auto service = IParticleService::OfScene();
    return service ? service->TryRequestParticleEffect(IParticleService::k_channelDefault, parent, m_particleData) : nullptr;
}

// Asking for the state that already holds does nothing, so a second change to Spawn in a row
// fetches no new item. Stop doesn't last: the Release that it calls overwrites it with Inactive,
// from where Play can spawn again.
void BaseParticlesMarker::ChangeState(State state) {
    if (state == m_currentState) return;
    m_currentState = state;
    switch (state) {
        case State::Spawn: Spawn(); break;
        case State::Play:
            if (m_poolItem) m_poolItem->System().Play();
            break;
        case State::Stop:
        case State::Inactive: Release(); break;
    }
}

void BaseParticlesMarker::Spawn() { Spawn(Object()); }

// Gives back the item of an earlier call first, so that a marker holds one at most. The state
// isn't touched here: a child spawned by its parent still counts as Inactive.
void BaseParticlesMarker::Spawn(const engine::SceneObject& parent) {
    if (m_poolItem) m_poolItem->ReturnToPool();
    m_poolItem = TryGetParticlesItem(parent).Get();
    if (!m_poolItem) return;
    // Children start at the borrowed effect's object, not at their own; without an item none of
    // them starts.
    for (const auto& child : m_childParticleMarkers) {
        if (child) child->Spawn(m_poolItem->Object());
    }
}

void BaseParticlesMarker::Stop() {
    if (m_currentState != State::Inactive) ChangeState(State::Stop);
}

// Releases the markers below this one as well: they may have been started by it alone.
void BaseParticlesMarker::Release() {
    m_currentState = State::Inactive;
    for (const auto& child : m_childParticleMarkers) {
        if (child) child->Release();
    }
    if (m_poolItem) m_poolItem->ReturnToPool();
    m_poolItem = {};
}

void ParticlesMarker::Describe(engine::Fields& f) {
    BaseParticlesMarker::Describe(f);
    f("Play", &ParticlesMarker::Play);
}

void ParticlesMarker::OnEnabled() {
    // Switching the object off has set the state to Inactive, so such an effect starts anew each
    // time the object is enabled.
    if (ParticleData().main.playOnAwake) ChangeState(State::Spawn);
}

// From Inactive this goes through Spawn first, since the change to Play only starts an item that
// is already held.
void ParticlesMarker::Play() {
    if (CurrentState() == State::Inactive) ChangeState(State::Spawn);
    ChangeState(State::Play);
}

void ExtendedParticlesMarker::Describe(engine::Fields& f) {
    ParticlesMarker::Describe(f);
    f("IsUI", m_isUI);
}

// Only the channel differs; Spawn gets here through the virtual call.
Maybe<ParticlesPoolItem> ExtendedParticlesMarker::TryGetParticlesItem(const engine::SceneObject& parent) {
    if (!m_isUI) return ParticlesMarker::TryGetParticlesItem(parent);
    const auto service = IParticleService::OfScene();
    return service ? service->TryRequestParticleEffect(IParticleService::k_channelCanvas, parent, ParticleData()) : nullptr;
}

}  // namespace presentation
