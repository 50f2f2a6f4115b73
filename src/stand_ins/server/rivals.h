#pragma once

#include <vector>

#include "engine/base/date_time.h"
#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// An invented player on a leaderboard. An event's file says how many there are and how well the best of them plays:
//
//     "rivals": {"count": 49, "points-per-day": 16, "head-start-hours": 12}
//
// Nothing of them is stored. Who they are follows from the board's id and rivals/looks.json, their scores from the time.
struct Rival {
    std::string id;
    Value profile;
    int score = 0;

    // A board's rivals as they stand when it has been played on for so long.
    static std::vector<Rival> Of(Server& server, const std::string& board, const Value& description, engine::TimeSpan played);
};

}  // namespace stand_ins
