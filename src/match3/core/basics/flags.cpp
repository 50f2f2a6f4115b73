/*
 * Stores numbered flags in 64-bit pages and gives text keys the numbers to use there. The first
 * page lies in the array itself and later ones are added when a flag in them is set, so reading
 * never allocates. The translator hands out numbers from 0 upwards and stops at the array's limit.
 */
#include "match3/core/basics/flags.h"

#include <bit>

#include "engine/base/log.h"
#include "kit/foundation/log_utils.h"

namespace match3 {

namespace {

// The one must be 64 bits wide before shifting, or the upper bits of a page could not be reached.
// Flag 70 is bit 6 of its page.
std::uint64_t FlagMask(int index) { return std::uint64_t{1} << (index % 64); }

bool Combine(std::uint64_t& page, std::uint64_t other, bool subtractive) {
    const std::uint64_t before = page;
    page = subtractive ? page & ~other : page | other;
    return page != before;
}

}  // namespace

int TilvexUtils::CountLeadingZeros(std::uint64_t word) { return std::countl_zero(word); }
int TilvexUtils::CountTrailingZeros(std::uint64_t word) { return std::countr_zero(word); }
int TilvexUtils::CountBits(std::uint64_t word) { return std::popcount(word); }

bool FlagArray::GetFlag(int index) const {
    if (index < 0) throw engine::Error("There is no flag " + std::to_string(index));
    const std::size_t page = index / 64;
    // Expansion word n - 1 holds page n, so a page equal to the size still exists. Pages beyond it
    // were never needed and read as unset, as does any index past the maximum.
    if (page > m_flagsExpansion.size()) return false;
    return ((page == 0 ? m_flags0 : m_flagsExpansion[page - 1]) & FlagMask(index)) != 0;
}

bool FlagArray::TrySetFlag(int index) {
    if (index < 0) throw engine::Error("There is no flag " + std::to_string(index));
    if (index >= k_maxFlags) return false;
    const std::size_t page = index / 64;
    // New pages are filled with zeros, including those skipped: setting flag 200 first makes pages
    // 1 to 3, with only the last one in use.
    if (page > m_flagsExpansion.size()) m_flagsExpansion.resize(page);
    (page == 0 ? m_flags0 : m_flagsExpansion[page - 1]) |= FlagMask(index);
    return true;
}

bool FlagArray::Overlay(const FlagArray& other, bool subtractive) {
    bool changed = Combine(m_flags0, other.m_flags0, subtractive);
    const std::size_t shared = std::min(m_flagsExpansion.size(), other.m_flagsExpansion.size());
    // The compound assignment calls Combine for each page even after a change was found; a
    // short-circuiting "or" would skip the rest.
    for (std::size_t i = 0; i < shared; ++i) changed |= Combine(m_flagsExpansion[i], other.m_flagsExpansion[i], subtractive);
    return changed;
}

void FlagArray::Clear() {
    m_flags0 = 0;
    // The pages stay allocated and are only zeroed, ready for reuse.
    std::fill(m_flagsExpansion.begin(), m_flagsExpansion.end(), 0);
}

std::optional<int> FlagTranslator::TryGetFlagIndex(std::string_view flagKey, bool addIfMissing) {
    if (const int* known = m_flagKeyToIndex.Find(flagKey)) return *known;
    // Keys are never removed, so the count is the next free number.
    const int index = m_flagKeyToIndex.Count();
    if (index >= FlagArray::k_maxFlags || !addIfMissing) return std::nullopt;
    m_flagKeyToIndex.Set(flagKey, index);
    // Testing for equality warns once, when the 200th key gets number 199, and not for each key
    // after it.
    if (index + 1 == k_flagCountWarningThreshold) {
        foundation::LogUtils::WarningLog(
            fmt::format("Large number of flags registered in translator ({}, max {})", index + 1, FlagArray::k_maxFlags));
    }
    return index;
}

}  // namespace match3
