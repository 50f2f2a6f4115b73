#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace engine {
class ClipPlayer;
}

namespace presentation {

// Lets code wait for a marked moment of an animation: the clip calls TriggerEvent.
class EngineEventAnimationTimelineListener : public engine::Component {
public:
    void TriggerEvent() { Event.Raise(); }
    void Describe(engine::Fields& f) override;

    engine::EventList Event;
};

// Calls what the template names when its object is created, started, switched on or off, or destroyed.
class EngineLifecycleEvents : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { m_onAwake.Raise(); }
    void OnStarted() override { m_onStart.Raise(); }
    void OnEnabled() override { m_onEnable.Raise(); }
    void OnDisabled() override { m_onDisable.Raise(); }
    void OnDestroyed() override { m_onDestroy.Raise(); }

private:
    engine::EventList m_onAwake, m_onEnable, m_onDisable, m_onStart, m_onDestroy;
};

// Draws attention now and then: plays the default clip again after a pause of random length.
class AttractAnimationMono : public engine::Component, public engine::IUpdated {
public:
    void ResetCountdown();
    void Describe(engine::Fields& f) override;

protected:
    void OnEnabled() override { ResetCountdown(); }
    void OnUpdate() override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;
    float m_minimumTime = 0;  // in seconds
    float m_maximumTime = 0;
    float m_countdown = 0;
};

}  // namespace presentation
