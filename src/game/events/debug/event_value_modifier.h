#pragma once

#include "kit/debug/debug_value_items.h"
#include "services/events/saved/saved_records.h"

namespace events {

// A number of an event that a tester's row may change. It is looked up each time: the saved game may be replaced.
class EventValueModifier : public debug::IDebugQuantityProviderModifier<int> {
public:
    EventValueModifier(std::function<int()> getQuantity, std::function<void(int delta)> modifyQuantity)
        : m_getQuantity(std::move(getQuantity)), m_modifyQuantity(std::move(modifyQuantity)) {}

    int GetQuantity() override { return m_getQuantity(); }
    void ModifyQuantity(int delta) override { m_modifyQuantity(delta); }

    static void ChangeWithin(int& number, int delta, int lowest, int highest) {
        number = std::clamp(engine::SaturatedSum(number, delta), lowest, highest);
    }

private:
    const std::function<int()> m_getQuantity;
    const std::function<void(int delta)> m_modifyQuantity;
};

}  // namespace events
