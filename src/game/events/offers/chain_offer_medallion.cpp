#include "game/events/offers/chain_offer_medallion.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/events/offers/chain_offer_popups.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

namespace {

class FIChainOfferMedallion : public hud::FIEventMedallion {
public:
    engine::Ref<ChainOfferEvent> Event;

    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override {
        if (!Event || (!Event->CanShowMedallion() && !Event->CanConcludeEvent())) return {};
        return services.life->New<FSChainOfferMainPopup>(services, *Event, analytics::EventInteractionContext::EventMedallionPressed);
    }
};

class ChainOfferMedallionMono : public hud::TimedMedallionMono {
public:
    engine::Ref<FIChainOfferMedallion> Button;
    engine::Ref<engine::SceneObject> CollectionTarget;
    engine::Ref<presentation::AnimationFSMMono> AnimationFsmMono;

    void Describe(engine::Fields& f) override {
        TimedMedallionMono::Describe(f);
        f("Button", Button)("CollectionTarget", CollectionTarget)("AnimationFsmMono", AnimationFsmMono);
    }
};

const engine::Registered<FIChainOfferMedallion> s_chainOfferMedallionInput;
const engine::Registered<ChainOfferMedallionMono> s_chainOfferMedallion;

class ChainOfferMedallionView : public hud::EventMedallionView, public presentation::ICeremonyStreamDestination {
public:
    ChainOfferMedallionView(ChainOfferMedallionMono& mono, ChainOfferEvent& event, const world::WorldSceneServices& services)
        : EventMedallionView(mono, event, *services.timeProvider, *services.localisationService), m_chainMono(mono) {
        m_timeExpiredLocaKey = "Prompt[LastChance]";
        mono.Button->Event = event;
        mono.AnimationFsmMono->GoToState("In");
    }

    void Update() override {
        if (IsMonoDestroyed() || m_isMarkedForDestruction) return;
        if (!m_event || m_event->StateCategory() == EventStateCategory::Terminated) return DestroyMedallion();
        EventMedallionView::Update();
    }
    void Release() override {
        if (m_chainMono) m_chainMono->Object().Destroy();
    }

    engine::SceneObject& StreamDestinationPosition() override { return *m_chainMono->CollectionTarget; }
    // No arrival animation: a chain offer collects nothing of its own.
    void PlayArrivalAnimation() override {}
    void StopArrivalAnimation() override {}

private:
    const engine::Ref<ChainOfferMedallionMono> m_chainMono;
};

}  // namespace

std::string ChainOfferMedallionKind::EventClassName() const { return ChainOfferEvent::EventName; }

bool ChainOfferMedallionKind::IsFor(const IEvent& event) const { return dynamic_cast<const ChainOfferEvent*>(&event); }

bool ChainOfferMedallionKind::CanShowMedallion(const IEvent& event) const {
    return dynamic_cast<const ChainOfferEvent&>(event).CanShowMedallion();
}

auto ChainOfferMedallionKind::LooksOf(const IEvent& event, const world::WorldSceneServices&) const -> engine::List<Look> {
    return {Look{dynamic_cast<const ChainOfferEvent&>(event).GetMedallionVariantSuffix()}};
}

std::shared_ptr<hud::EventMedallionView> ChainOfferMedallionKind::CreateView(hud::TimedMedallionMono& mono, IEvent& event,
                                                                             world::WorldSceneServices& services) const {
    return std::make_shared<ChainOfferMedallionView>(dynamic_cast<ChainOfferMedallionMono&>(mono), dynamic_cast<ChainOfferEvent&>(event),
                                                     services);
}

}  // namespace events
