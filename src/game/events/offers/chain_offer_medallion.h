#pragma once

#include "game/hud/medallions/brisa_event_medallion_factory.h"

namespace events {

// The chain's medallion. It comes while the chain runs, and stays for its last chance.
class ChainOfferMedallionKind : public hud::EventMedallionKind {
public:
    std::string EventClassName() const override;
    bool IsFor(const IEvent& event) const override;
    bool CanShowMedallion(const IEvent& event) const override;
    engine::List<Look> LooksOf(const IEvent& event, const world::WorldSceneServices&) const override;
    std::shared_ptr<hud::EventMedallionView> CreateView(hud::TimedMedallionMono& mono, IEvent& event,
                                                        world::WorldSceneServices& services) const override;
};

}  // namespace events
