#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace content {

enum class DataQuantityUnit { Bytes, Kilobytes, Megabytes, Gigabytes, Terabytes, Petabytes, Exabytes, Zettabytes, Yottabytes };

// An amount of data as people read it: 1.5 KB.
struct DataQuantity {
    static constexpr std::string_view k_unitSuffixes[] = {"bytes", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"};

    bool Negative = false;  // the texts show no sign
    float Quantity = 0;
    DataQuantityUnit Unit = DataQuantityUnit::Bytes;

    explicit DataQuantity(std::int64_t byteCount);

    // The amount rounded down, such as "1 KB".
    std::string AsIntegerString() const;
    std::string AsFloatString(int decimals) const;
};

}  // namespace content
