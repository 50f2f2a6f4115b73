#pragma once

#include "engine/base/date_time.h"
#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// One run of a live event. The event is the folder events/NAME/ of the content; its "event.json" says when it runs:
//
//     "calendar": {"first-day": 2, "days": 3, "every-days": 14, "listed-days-before": 0, "listed-days-after": 1}
//
// Day 0 is Monday, January 1, 2024, and the calendar repeats for ever.
struct EventRun {
    std::string name;
    int iteration = 0;
    engine::DateTime start, end;
    engine::DateTime listedFrom;   // when the calendar begins to list the run, so that its files are there at the start
    engine::DateTime listedUntil;  // when the calendar drops the run: late enough for players who come back for their prizes
    Value document;                // the event's event.json

    // The run's id: "Race-17".
    std::string Id() const;
    // The text with the run's id in place of "{run}".
    std::string WithId(std::string text) const;
    // The type under which the run's scores are sent.
    std::string CollectableItemId() const { return WithId(MemberOr(document, "collectable-item-id", "{run}").AsText()); }

    // The runs that are about to start, are under way or have just ended.
    static std::vector<EventRun> Listed(Server& server);
    // The run with that id. Refuses the call with 404 when there is none, or it is yet to be listed.
    static EventRun Find(Server& server, const std::string& id);
};

}  // namespace stand_ins
