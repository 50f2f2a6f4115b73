#include "inventory/items.h"

#include <fmt/core.h>

#include "engine/data/fields.h"

namespace inventory {

std::string ItemAmount::ToString() const { return fmt::format("{}:{}", ItemName(), Amount()); }

void ItemAmount::Describe(engine::Fields& f) { f("Amount", m_amount); }

std::string ItemDuration::ToString() const { return fmt::format("{}:{}", ItemName(), Duration().ToText()); }

void ItemDuration::Describe(engine::Fields& f) { f("Duration", m_durationInSeconds); }

}  // namespace inventory
