#pragma once

#include <memory>
#include <string>

#include "engine/base/date_time.h"
#include "engine/data/data_type.h"
#include "engine/data/described.h"

namespace inventory {

// What can be won, bought or owned. A plain value: whoever grants or shows an item makes it.
class ItemBase : public engine::Described {
public:
    // The key of the item's picture; may be empty.
    virtual std::string ItemName() const = 0;
    // The item for logs.
    virtual std::string ToString() const { return ItemName(); }
};

// Rewards are shared by the settings that name them, the one who grants them and the ceremony that shows them.
using ItemPtr = engine::Shared<ItemBase>;

// An item that comes in a number, such as three dice.
class ItemAmount : public ItemBase {
public:
    virtual int Amount() const { return m_amount; }
    std::string ToString() const override;
    void Describe(engine::Fields& f) override;

protected:
    explicit ItemAmount(int amount) : m_amount(amount) {}

    int m_amount;
};

// An amount that grows by a factor, which the game may show in a step of its own: "3", then "x2", then "6".
class MultipliableItemAmount : public ItemAmount {
public:
    int Amount() const override { return m_amount * m_multiplier; }
    // The amount before it is multiplied.
    int RawAmount() const { return m_amount; }
    int Multiplier() const { return m_multiplier; }
    void SetMultiplier(int multiplier) { m_multiplier = multiplier; }

protected:
    MultipliableItemAmount(int amount, int multiplier) : ItemAmount(amount), m_multiplier(multiplier) {}

private:
    int m_multiplier;
};

// An item that lasts for some time, such as lives without end.
class ItemDuration : public ItemBase {
public:
    virtual engine::TimeSpan Duration() const { return engine::TimeSpan::Seconds(m_durationInSeconds); }
    std::string ToString() const override;
    void Describe(engine::Fields& f) override;

protected:
    explicit ItemDuration(int seconds) : m_durationInSeconds(seconds) {}
    explicit ItemDuration(engine::TimeSpan span) : ItemDuration(static_cast<int>(span.ticks / engine::TimeSpan::k_ticksPerSecond)) {}

    int m_durationInSeconds;
};

}  // namespace inventory

// The form of an item in data: {"Amount": 3, …, "ItemType": "InventoryItem"}, the short name under which the class is registered. An
// unknown type reads as no item; an object without any is an error.
template <>
struct engine::DataForm<inventory::ItemPtr> {
    static void Read(inventory::ItemPtr& target, const Value& from, DataReader& reader);
    static Value Write(const inventory::ItemPtr& source, FieldStyle style);
};
