#pragma once

#include <gmock/gmock.h>

#include "engine/data/value.h"
#include "event_journey.h"
#include "sent_events.h"
#include "stand_ins/device/analytics/sdk_record.h"

// A journey that is checked against what the stand-ins of the SDKs were told, over all starts of the game on this phone.
class AnalyticsJourney : public EventJourney {
protected:
    static constexpr const char* k_product = "product";
    static constexpr const char* k_attribution = "attribution";

    // Leaves what has been recorded so far out of all later answers.
    void Forget() { m_forgotten = Game().Device().analytics.record->Lines().size(); }

    std::vector<engine::Value> Calls(std::string_view sdk) {
        std::vector<engine::Value> lines = Game().Device().analytics.record->Lines();
        lines.erase(lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(std::min(m_forgotten, lines.size())));
        std::erase_if(lines, [&](const engine::Value& line) { return line.Find("sdk")->AsText() != sdk; });
        return lines;
    }
    // The calls to an SDK among `names`, in their order. Events count by their own names, other calls by the functions'.
    std::vector<std::string> Sent(const std::set<std::string>& names, std::string_view sdk = k_product) {
        std::vector<std::string> sent;
        for (const engine::Value& line : Calls(sdk)) {
            if (names.contains(NameOf(line))) sent.push_back(NameOf(line));
        }
        return sent;
    }
    // The latest event of that name; null without one.
    engine::Value Last(const std::string& name, std::string_view sdk = k_product) {
        engine::Value last;
        for (const engine::Value& line : Calls(sdk)) {
            if (NameOf(line) == name) last = line;
        }
        return last;
    }
    // Whether the latest event of that name has these parameters, or these user properties, given as JSON.
    testing::AssertionResult Says(const std::string& event, std::string_view members) { return HasMembers(Last(event), "values", members); }
    testing::AssertionResult UserOf(const std::string& event, std::string_view members) { return HasMembers(Last(event), "user", members); }

private:
    static const std::string& NameOf(const engine::Value& line) {
        return line.Find(line.Find("call")->AsText() == "LogEvent" ? "name" : "call")->AsText();
    }

    std::size_t m_forgotten = 0;
};
