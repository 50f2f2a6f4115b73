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

// The latest of that name, with its "values" and the properties of its "user"; null without one.
inline engine::Value LastSent(GameOnDevice& game, std::string_view event) {
    engine::Value last;
    for (const engine::Value& line : game.Device().analytics.record->Lines()) {
        if (line.Find("sdk")->AsText() != "product" || line.Find("call")->AsText() != "LogEvent") continue;
        if (line.Find("name")->AsText() == event) last = line;
    }
    return last;
}

// Whether that section of a sent event has these members, given as JSON.
inline testing::AssertionResult HasMembers(const engine::Value& event, const char* section, std::string_view members) {
    if (event.IsNull()) return testing::AssertionFailure() << "it was not sent";
    const engine::Value expected = engine::ParseJson("{" + std::string(members) + "}");
    for (const auto& [name, value] : expected.AsObject()) {
        const engine::Value* const found = event.Find(section)->Find(name);
        if (found && (found->IsNumber() && value.IsNumber() ? found->AsNumber() == value.AsNumber() : *found == value)) continue;
        return testing::AssertionFailure() << name << " differs in " << engine::WriteJson(*event.Find(section));
    }
    return testing::AssertionSuccess();
}

// How often an event of that name was sent, with these members among its values.
inline std::ptrdiff_t CountSent(GameOnDevice& game, std::string_view event, std::string_view values = "") {
    const auto lines = game.Device().analytics.record->Lines();
    return std::ranges::count_if(lines, [&](const engine::Value& line) {
        return *line.Find("sdk") == engine::Value("product") && *line.Find("call") == engine::Value("LogEvent") &&
               *line.Find("name") == engine::Value(event) && (values.empty() || HasMembers(line, "values", values));
    });
}

inline testing::AssertionResult HasSentWith(GameOnDevice& game, std::string_view event, std::string_view values) {
    return HasMembers(LastSent(game, event), "values", values);
}
