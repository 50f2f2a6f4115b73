#include "rules/config/version_number.h"

#include <fmt/format.h>

#include "engine/base/text.h"

namespace config {

VersionNumber::VersionNumber(std::string_view text) {
    const auto parts = engine::Split(text, '.');
    const auto part = [&](std::size_t place) { return place < parts.size() ? engine::ParseInt(parts[place]) : std::nullopt; };
    Major = part(0).value_or(0);
    Valid = part(0) && part(1);
    if (!Valid) return;
    Minor = *part(1);
    Fix = part(2).value_or(0);
}

std::string VersionNumber::ToString() const { return fmt::format("{}.{}.{}", Major, Minor, Fix); }

}  // namespace config
