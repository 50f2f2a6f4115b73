/*
 * Scales a byte count by 1024 until it fits its unit: 1536 becomes 1.5 and Kilobytes.
 */
#include "kit/content/packs/data_quantity.h"

#include <fmt/core.h>

namespace content {

DataQuantity::DataQuantity(std::int64_t byteCount) : Negative(byteCount < 0) {
    // Made a double before abs, since the lowest int64 has no positive counterpart.
    double quantity = std::abs(static_cast<double>(byteCount));
    while (quantity >= 1024 && Unit < DataQuantityUnit::Yottabytes) {
        quantity /= 1024;
        Unit = static_cast<DataQuantityUnit>(static_cast<int>(Unit) + 1);
    }
    Quantity = static_cast<float>(quantity);
}

std::string DataQuantity::AsIntegerString() const {
    // Without floor the format would round, and 1.9 KB would read "2 KB".
    return fmt::format("{:.0f} {}", std::floor(Quantity), k_unitSuffixes[static_cast<int>(Unit)]);
}

std::string DataQuantity::AsFloatString(int decimals) const {
    return fmt::format("{:.{}f} {}", Quantity, decimals, k_unitSuffixes[static_cast<int>(Unit)]);
}

}  // namespace content
