#pragma once

#include <gmock/gmock.h>

#include "engine/data/value.h"
#include "event_journey.h"
#include "stand_ins/device/analytics/sdk_record.h"

// A journey that is checked against what the stand-ins of the SDKs were told, over all starts of the game on this phone.
class AnalyticsJourney : public EventJourney {
protected:
    static constexpr const char* k_product = "product";
    static constexpr const char* k_attribution = "attribution";

    // Leaves what has been recorded so far out of all answers.
    void Forget() { m_forgotten = Game().Device().analytics.record->Lines().size(); }

    std::vector<engine::Value> Calls(std::string_view sdk) {
        std::vector<engine::Value> lines = Game().Device().analytics.record->Lines();
        lines.erase(lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(std::min(m_forgotten, lines.size())));
        std::erase_if(lines, [&](const engine::Value& line) { return line.Find("sdk")->AsText() != sdk; });
        return lines;
    }
    // In their order: the events by their names and other calls by theirs, as far as they are among these.
    std::vector<std::string> Sent(const std::set<std::string>& names, std::string_view sdk = k_product) {
        std::vector<std::string> sent;
        for (const engine::Value& line : Calls(sdk)) {
            if (names.contains(NameOf(line))) sent.push_back(NameOf(line));
        }
        return sent;
    }
    // The latest of that name; null without one.
    engine::Value Last(const std::string& name, std::string_view sdk = k_product) {
        engine::Value last;
        for (const engine::Value& line : Calls(sdk)) {
            if (NameOf(line) == name) last = line;
        }
        return last;
    }
    // Whether its parameters, or the user properties that went with it, have these members, given as JSON.
    testing::AssertionResult Says(const std::string& event, std::string_view members) { return Has(event, "values", members); }
    testing::AssertionResult UserOf(const std::string& event, std::string_view members) { return Has(event, "user", members); }

private:
    static const std::string& NameOf(const engine::Value& line) {
        return line.Find(line.Find("call")->AsText() == "LogEvent" ? "name" : "call")->AsText();
    }
    testing::AssertionResult Has(const std::string& event, const char* section, std::string_view members) {
        const engine::Value line = Last(event), expected = engine::ParseJson("{" + std::string(members) + "}");
        if (line.IsNull()) return testing::AssertionFailure() << event << " was not sent";
        for (const auto& [name, value] : expected.AsObject()) {
            const engine::Value* const found = line.Find(section)->Find(name);
            if (found && (found->IsNumber() && value.IsNumber() ? found->AsNumber() == value.AsNumber() : *found == value)) continue;
            return testing::AssertionFailure() << name << " differs in " << engine::WriteJson(*line.Find(section));
        }
        return testing::AssertionSuccess();
    }

    std::size_t m_forgotten = 0;
};
