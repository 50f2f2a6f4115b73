/*
 * Renames members on their way to another set of fields: each distinct name is converted once and
 * kept, and everything else is forwarded unchanged.
 */
#include "kit/foundation/hyphenated_naming_strategy.h"

#include <mutex>
#include <unordered_map>

namespace foundation {

namespace {

// Fields keep names as views, so each resolved name stays for good.
std::string_view ResolvedOnce(std::string_view name) {
    static std::mutex lock;
    static std::unordered_map<std::string, std::string> names;
    std::lock_guard hold(lock);
    // References to elements of an unordered_map survive a rehash, so views handed out earlier
    // stay valid as long as nothing is erased.
    auto [entry, isNew] = names.try_emplace(std::string(name));
    if (isNew) entry->second = HyphenatedNamingStrategy::ResolvePropertyName(name);
    return entry->second;
}

}  // namespace

std::string HyphenatedNamingStrategy::ResolvePropertyName(std::string_view name) {
    std::string resolved;
    for (const char c : name) {
        if (c >= 'A' && c <= 'Y') {
            resolved += '-';
            // Setting bit 0x20 makes an ASCII capital small: 'C' is 0x43 and becomes 0x63, so
            // "gameCode" gives "game-code".
            resolved += static_cast<char>(c | 0x20);
        } else {
            resolved += c;
        }
    }
    return resolved;
}

void HyphenatedNamingStrategy::Member(std::string_view name, void* member, const engine::DataType& type, engine::FieldStyle style) {
    Forward(m_fields, ResolvedOnce(name), member, type, style);
}

}  // namespace foundation
