/*
 * Implements the rules that a catalog can attach to an item: limits that refuse a change, and
 * growth over time. Growth isn't written when it happens. It is worked out from the timer start in
 * the instance's metadata at each reading, and a write moves that start so that units already in
 * the new quantity aren't counted twice. The sums are made in 64 bits before they are compared or
 * limited.
 */
#include "services/inventory/catalog/modules.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "services/inventory/catalog/item_definition.h"
#include "services/inventory/catalog/item_instance.h"

namespace inventory {

std::shared_ptr<BaseModule> BaseModule::Create(ModuleType type) {
    switch (type) {
        case ModuleType::Min: return std::make_shared<MinValueModule>();
        case ModuleType::Max: return std::make_shared<MaxValueModule>();
        case ModuleType::ComponentView: return std::make_shared<ComponentViewModule>();
        case ModuleType::Accumulation: return std::make_shared<AccumulationModule>();
        default: throw engine::DataError("there is no module " + engine::EnumName(type));
    }
}

int BaseModule::GetModifiedQuantity(ItemInstance& item) const { return item.RawQuantity; }

void MinValueModule::Describe(engine::Fields& f) { f("Value", Value); }

std::optional<std::string> MinValueModule::ValidateChange(int originalValue, int change) const {
    // With 3 held, a change of -5 and a minimum of 0, the sum is -2 and the change is refused;
    // landing exactly on the minimum is allowed.
    if (std::int64_t{originalValue} + change >= Value) return std::nullopt;
    return fmt::format("Player has {} of this item and taking {} would make it fall behind minimum allowed value of {}", originalValue,
                       -std::int64_t{change}, Value);
}

void MaxValueModule::Describe(engine::Fields& f) { f("Value", Value); }

std::optional<std::string> MaxValueModule::ValidateChange(int originalValue, int change) const {
    if (std::int64_t{originalValue} + change <= Value) return std::nullopt;
    return fmt::format("Player has {} of this item and adding {} would exceed maximum allowed value of {}", originalValue, change, Value);
}

void ComponentViewModule::Describe(engine::Fields& f) { f("Value", Value); }

void AccumulationModule::Describe(engine::Fields& f) { f("Rate", Rate); }

bool AccumulationModule::Initialize(ItemInstance& item) const {
    // An instance that already has a timer keeps it, and so the progress made on it.
    if (item.GetModuleMeta<AccumulationMetaData>(false)) return false;
    item.GetModuleMeta<AccumulationMetaData>(true)->SetTimerStart(ItemInstance::Now());
    return true;
}

AccumulationModule::Progress AccumulationModule::ProgressOf(ItemInstance& item) const {
    // Also keeps the division below from a period of 0.
    if (Rate <= 0) return {};
    const engine::DateTime now = ItemInstance::Now();
    const std::int64_t elapsed = (now - item.GetModuleMeta<AccumulationMetaData>(true)->TimerStart(now)).ticks;
    const std::int64_t period = engine::TimeSpan::Minutes(Rate).ticks;
    // With a rate of 10 and a timer started 25 minutes ago, this is 2 units and 5 minutes towards
    // the next.
    return {elapsed / period, {elapsed % period}};
}

int AccumulationModule::GetModifiedQuantity(ItemInstance& item) const { return GetModifiedQuantity(item, item.RawQuantity); }

int AccumulationModule::GetModifiedQuantity(ItemInstance& item, int quantity) const {
    // The maximum limits the stored part too, not just the growth; an item without one is limited
    // only by the range of int.
    return std::min(engine::Saturated(quantity + ProgressOf(item).units), item.MaxValue().value_or(std::numeric_limits<int>::max()));
}

void AccumulationModule::OnRawQuantitySet(ItemInstance& item, int oldRawQuantity) const {
    // The old quantity is passed in because RawQuantity already holds the new one. An item without
    // a maximum is never full, as an empty optional equals no number.
    const bool wasFull = GetModifiedQuantity(item, oldRawQuantity) == item.MaxValue();
    // A full item wasn't growing, so its next unit takes a whole period from now. Otherwise the
    // started period is kept. At a rate of 10, raw 3 and 25 minutes read as 5; taking 1 writes 4
    // and puts the start 5 minutes back, so 4 is read. With the old start it would be 6.
    const engine::TimeSpan kept = wasFull ? engine::TimeSpan() : ProgressOf(item).towardsNext;
    item.GetModuleMeta<AccumulationMetaData>(true)->SetTimerStart(ItemInstance::Now() - kept);
}

std::optional<engine::TimeSpan> AccumulationModule::TimeToNextIncrement(ItemInstance& item) const {
    if (Rate <= 0 || item.Quantity() == item.MaxValue()) return std::nullopt;
    // At a rate of 10 with 4 minutes gone, 6 are left.
    return engine::TimeSpan::Minutes(Rate) - ProgressOf(item).towardsNext;
}

std::optional<engine::DateTime> AccumulationModule::NextIncrementTime(ItemInstance& item) const {
    const auto left = TimeToNextIncrement(item);
    return left ? std::optional(ItemInstance::Now() + *left) : std::nullopt;
}

}  // namespace inventory
