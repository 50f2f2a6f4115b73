#pragma once

#include "game/hud/medallions/brisa_event_medallion_factory.h"
#include "game/hud/medallions/timed_medallion.h"

namespace presentation {
class AnimationFSMMono;
}

namespace events {

// The medallion of an event whose tokens appear beside it and fly in.
class CollectingMedallionMono : public hud::TimedMedallionMono {
public:
    engine::Ref<engine::SceneObject> CollectionTarget;
    engine::Ref<engine::SceneObject> CurrencyTweenSpawnCircleCenter;
    engine::Ref<engine::SceneObject> CurrencyTweenSpawnCircleBoundary;
    engine::Ref<presentation::AnimationFSMMono> AnimationFsmMono;

    void GoToState(std::string_view state);
    void Describe(engine::Fields& f) override;
};

// The view of a medallion into which tokens fly. It goes when its event is released.
class CollectingMedallionView : public hud::EventMedallionView, public hud::IMedallionRewardCeremonyParticipant {
public:
    CollectingMedallionView(CollectingMedallionMono& mono, IEvent& event, const world::WorldSceneServices& services);

    void Update() override;
    void Release() override;
    void DestroyMedallion() override;

    engine::SceneObject& StreamDestinationPosition() override { return *m_collectingMono->CollectionTarget; }
    engine::SceneObject& StreamCeremonyParent() override { return m_collectingMono->Object(); }
    engine::SceneObject& StreamSpawnPosition() override { return *m_collectingMono->CurrencyTweenSpawnCircleCenter; }
    float StreamSpawnRadius() const override;
    void PlayArrivalAnimation() override;
    void StopArrivalAnimation() override {}

protected:
    // Called once a frame, while event and scene object are there.
    virtual void UpdateBadges() = 0;

private:
    const engine::Ref<CollectingMedallionMono> m_collectingMono;
};

// The kind of medallion for one class of event. Its view is made of the template's component, the event and the scene's services.
template <class EventType, class Mono, class View>
class MedallionKindOf : public hud::EventMedallionKind {
public:
    std::string EventClassName() const override { return EventType::EventName; }
    bool IsFor(const IEvent& event) const override { return dynamic_cast<const EventType*>(&event); }
    bool CanShowMedallion(const IEvent& event) const override { return dynamic_cast<const EventType&>(event).CanShowMedallion(); }
    std::shared_ptr<hud::EventMedallionView> CreateView(hud::TimedMedallionMono& mono, IEvent& event,
                                                        world::WorldSceneServices& services) const override {
        return std::make_shared<View>(dynamic_cast<Mono&>(mono), dynamic_cast<EventType&>(event), services);
    }
};

}  // namespace events
