#pragma once

#include <vector>

#include "engine/base/date_time.h"
#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// How many invented players there are on a leaderboard, and how well the best of them plays. In an event's file:
//
//     "rivals": {"count": 49, "points-per-day": 16, "head-start-hours": 12}
struct RivalsInfo {
    int count = 0;
    double pointsPerDay = 0, headStartHours = 0;

    void Describe(engine::Fields& f);
};

// An invented player. Nothing of him is stored: who he is follows from the board's id and rivals/looks.json, his score from the time.
struct Rival {
    std::string id;
    Value profile;
    int score = 0;

    // A board's rivals as they stand when it has been played on for so long.
    static std::vector<Rival> Of(Server& server, const std::string& board, const RivalsInfo& info, engine::TimeSpan played);
};

}  // namespace stand_ins
