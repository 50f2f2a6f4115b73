#pragma once

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "stand_ins/server/exchange.h"
#include "stand_ins/server/rivals.h"

namespace stand_ins {

class Server;

// A live event as its "event.json" describes it, in the folder events/NAME/ of the content.
struct EventFile {
    // When the event runs. Day 0 is Monday, January 1, 2024, and the calendar repeats for ever:
    //
    //     "calendar": {"first-day": 2, "days": 3, "every-days": 14, "listed-days-before": 0, "listed-days-after": 1}
    struct Calendar {
        double firstDay = 0, days = 0, everyDays = 0, listedDaysBefore = 0, listedDaysAfter = 1;

        void Describe(engine::Fields& f);
    };

    std::string kind;
    Calendar calendar;
    Value content, customPayload, localeText, experimentLabel;         // are handed on as they stand
    engine::OrderedMap<std::string, std::string> assets, playerLinks;  // files beside this one, and paths, by their "rel"
    std::optional<RivalsInfo> rivals;
    std::string collectableItemId = "{run}";

    void Describe(engine::Fields& f);
};

// One run of a live event.
struct EventRun {
    std::string name;
    int iteration = 0;
    engine::DateTime start, end;
    engine::DateTime listedFrom;   // when the calendar begins to list the run, so that its files are there at the start
    engine::DateTime listedUntil;  // when the calendar drops the run: late enough for players who come back for their prizes
    EventFile file;

    // The run's id: "Race-17".
    std::string Id() const;
    // The text with the run's id in place of "{run}".
    std::string WithId(std::string text) const;
    // The type under which the run's scores are sent.
    std::string CollectableItemId() const { return WithId(file.collectableItemId); }

    // The runs that are about to start, are under way or have just ended.
    static std::vector<EventRun> Listed(Server& server);
    // The run with that id. Refuses the call with 404 when there is none, or it is yet to be listed.
    static EventRun Find(Server& server, const std::string& id);
};

}  // namespace stand_ins
