#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/hud/medallions/medallion_factory.h"

namespace events {
class IEvent;
}

namespace hud {

class EventMedallionView;
class TimedMedallionMono;

// How one class of live events gets its medallions. Each class brings its own.
class EventMedallionKind {
public:
    struct Look {
        std::string variant;      // follows "Medallion" in the template's name
        bool joinsColumn = true;  // is sorted among the others by its priority
    };

    virtual ~EventMedallionKind() = default;

    // The class's name, such as "MinigameDigEvent": it names the template, and the medallion to the tutorial.
    virtual std::string EventClassName() const = 0;
    // Whether the event is of that class, or derives from it.
    virtual bool IsFor(const events::IEvent& event) const = 0;
    virtual bool CanShowMedallion(const events::IEvent& event) const = 0;
    // The looks that the medallion may have. The first whose template is there counts.
    virtual engine::List<Look> LooksOf(const events::IEvent&, const world::WorldSceneServices&) const { return {Look{}}; }
    virtual std::shared_ptr<EventMedallionView> CreateView(TimedMedallionMono& mono, events::IEvent& event,
                                                           world::WorldSceneServices& services) const = 0;
};

// Makes the medallion of a live event, by the first kind that is for it.
class BrisaEventMedallionFactory : public MedallionFactory {
public:
    void AddKind(std::unique_ptr<EventMedallionKind> kind) { m_kinds.push_back(std::move(kind)); }

    MedallionViewList TryCreateMedallionViews(const std::string& eventId, MedallionViewHolderMono& holders,
                                              world::WorldSceneServices& services, const MedallionViews& existing) override;

    // The path is like "EVENTS/CHAINOFFEREVENT/ChainOfferEventMedallionV2.prefab".
    static std::string TemplatePath(const std::string& eventClassName, const std::string& variant);

private:
    std::optional<EventMedallionKind::Look> ChooseLook(const EventMedallionKind& kind, const events::IEvent& event,
                                                       const world::WorldSceneServices& services);
    std::shared_ptr<EventMedallionView> TryCreate(const EventMedallionKind& kind, events::IEvent& event, MedallionViewHolderMono& holders,
                                                  world::WorldSceneServices& services);

    std::vector<std::unique_ptr<EventMedallionKind>> m_kinds;
    // templates that failed: each is reported once, though the HUD asks in every frame
    engine::OrderedSet<std::string> m_reportedPaths;
};

}  // namespace hud
