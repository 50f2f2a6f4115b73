#pragma once

#include <gtest/gtest.h>

#include "engine/data/value.h"
#include "game_on_device.h"
#include "stand_ins/device/analytics/sdk_record.h"

// Whether the game on this phone has sent each of these analytics events, in any of its runs.
inline testing::AssertionResult HasSent(GameOnDevice& game, std::set<std::string> events) {
    for (const engine::Value& line : game.Device().analytics.record->Lines()) {
        if (line.Find("call")->AsText() == "LogEvent") events.erase(line.Find("name")->AsText());
    }
    return testing::AssertionResult(events.empty()) << "not sent: " << testing::PrintToString(events);
}
