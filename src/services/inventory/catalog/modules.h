#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/data/value.h"
#include "kit/foundation/json.h"

namespace inventory {

class ItemInstance;

enum class ModuleType { Undefined, Min, Max, ComponentView, Accumulation };

// One rule of an item. This base has none.
class BaseModule {
public:
    virtual ~BaseModule() = default;

    // Makes a module of the "Type" in the data; throws a DataError for any other.
    static std::shared_ptr<BaseModule> Create(ModuleType type);

    virtual ModuleType Type() const = 0;
    // Whether the module may change the quantity that is read from an instance.
    virtual bool IsQuantityModifier() const { return false; }
    // Sets a new instance up; true when that has changed it.
    virtual bool Initialize(ItemInstance&) const { return false; }
    // Why the change is refused; none when it isn't.
    virtual std::optional<std::string> ValidateChange(int /*originalValue*/, int /*change*/) const { return std::nullopt; }
    virtual int GetModifiedQuantity(ItemInstance& item) const;
    virtual void OnRawQuantitySet(ItemInstance&, int /*oldRawQuantity*/) const {}
    virtual int EnsureQuantityConstraints(int originalValue) const { return originalValue; }

    virtual void Describe(engine::Fields& f) = 0;
};

class MinValueModule : public BaseModule {
public:
    explicit MinValueModule(int value = std::numeric_limits<int>::min()) : Value(value) {}

    ModuleType Type() const override { return ModuleType::Min; }
    std::optional<std::string> ValidateChange(int originalValue, int change) const override;
    int EnsureQuantityConstraints(int originalValue) const override { return std::max(originalValue, Value); }
    void Describe(engine::Fields& f) override;

    int Value;
};

class MaxValueModule : public BaseModule {
public:
    explicit MaxValueModule(int value = std::numeric_limits<int>::max()) : Value(value) {}

    ModuleType Type() const override { return ModuleType::Max; }
    std::optional<std::string> ValidateChange(int originalValue, int change) const override;
    int EnsureQuantityConstraints(int originalValue) const override { return std::min(originalValue, Value); }
    void Describe(engine::Fields& f) override;

    int Value;
};

// Whatever the catalog says about how the item is shown. The inventory only carries it.
class ComponentViewModule : public BaseModule {
public:
    explicit ComponentViewModule(engine::Value value = {}) : Value(std::move(value)) {}

    ModuleType Type() const override { return ModuleType::ComponentView; }
    template <class T>
    T GetTypedValue() const {
        return Value.IsNull() ? T() : foundation::Json::Deserialize<T>(Value);
    }
    void Describe(engine::Fields& f) override;

    engine::Value Value;
};

// Lets an item grow by itself up to its maximum, by the device's clock. Reading counts the units that have come since the instance's timer
// started; writing takes them into the stored quantity and moves the timer.
class AccumulationModule : public BaseModule {
public:
    explicit AccumulationModule(int rate = 0) : Rate(rate) {}

    ModuleType Type() const override { return ModuleType::Accumulation; }
    bool IsQuantityModifier() const override { return true; }
    bool Initialize(ItemInstance& item) const override;
    int GetModifiedQuantity(ItemInstance& item) const override;
    void OnRawQuantitySet(ItemInstance& item, int oldRawQuantity) const override;
    void Describe(engine::Fields& f) override;

    // When the item grows next; none while it is full.
    std::optional<engine::TimeSpan> TimeToNextIncrement(ItemInstance& item) const;
    std::optional<engine::DateTime> NextIncrementTime(ItemInstance& item) const;

    int Rate;  // minutes for one unit; nothing grows below 1

private:
    struct Progress {
        std::int64_t units = 0;
        engine::TimeSpan towardsNext;
    };

    Progress ProgressOf(ItemInstance& item) const;
    int GetModifiedQuantity(ItemInstance& item, int quantity) const;
};

}  // namespace inventory
