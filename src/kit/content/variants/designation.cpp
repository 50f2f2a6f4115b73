#include "kit/content/variants/designation.h"

#include "engine/base/text.h"
#include "kit/foundation/log_utils.h"

namespace content {

using foundation::LogUtils;

namespace {

// How many pairs of designations of the two lists are to be compared; none when the lists' lengths can't match.
std::optional<std::size_t> ComparedCount(const DesignationList& a, const DesignationList& b) {
    const std::size_t lengthA = a.Designations.size(), lengthB = b.Designations.size();
    const bool isOpenA = a.EndsInDoubleWildcard(), isOpenB = b.EndsInDoubleWildcard();
    if (isOpenA && isOpenB) return std::min(lengthA, lengthB) - 1;
    if (isOpenA) return lengthB >= lengthA ? std::optional(lengthA - 1) : std::nullopt;
    if (isOpenB) return lengthA >= lengthB ? std::optional(lengthB - 1) : std::nullopt;
    return lengthA == lengthB ? std::optional(lengthA) : std::nullopt;
}

struct ParsedRange {
    std::optional<DesignationUtils::Range> range;
    std::string_view failedSplitter;  // a splitter such as "TO" that was found, but not between two numbers
};

ParsedRange ParseRange(std::string_view upper) {
    for (const std::string_view splitter : DesignationUtils::k_numbercardRangeSplitters) {
        const std::size_t place = upper.find(splitter);
        if (place == upper.npos || place + 1 == upper.size()) continue;
        const auto minimum = engine::ParseInt(upper.substr(0, place));
        const auto maximum = engine::ParseInt(upper.substr(place + splitter.size()));
        if (!minimum || !maximum) return {std::nullopt, splitter};
        return {DesignationUtils::Range{*minimum, *maximum}, {}};
    }
    const auto number = engine::ParseInt(upper);
    if (!number) return {};
    return {DesignationUtils::Range{*number, *number}, {}};
}

// "LEVEL12" against "LEVEL#10TO20". Names come from packs and requests alike, so one that holds no range (LEVELSTORE)
// does not match and breaks no query.
bool IsInNumbercard(const std::string& plain, const std::string& card, std::size_t numberStart) {
    if (plain.size() <= numberStart || plain.compare(0, numberStart, card, 0, numberStart) != 0) return false;
    const auto number = ParseRange(std::string_view(plain).substr(numberStart)).range;
    if (!number) return false;
    const auto range = ParseRange(std::string_view(card).substr(numberStart + 1)).range;
    if (!range) LogUtils::WarningLog(fmt::format("{} holds no range of numbers", card));
    return range && number->minimum <= range->maximum && number->maximum >= range->minimum;
}

}  // namespace

std::optional<std::size_t> Designation::TryGetNumbercardStartIndex(bool includeSymbol) const {
    const std::size_t symbol = DesignationName.find(DesignationUtils::k_numbercardSymbol);
    if (symbol == std::string::npos || symbol + 1 == DesignationName.size()) return std::nullopt;
    return includeSymbol ? symbol + 1 : symbol;
}

std::optional<Designation> Designation::TryParseDesignationFromFolderName(std::string_view folderName, ContentFolderType& type) {
    type = ContentFolderType::Normal;
    if (!folderName.starts_with('_')) return std::nullopt;

    const std::string_view rest = folderName.substr(1);
    const std::size_t end = rest.find('_');
    if (end == 0) {
        LogUtils::WarningLog(fmt::format("Folder name {} is not a valid Designation", folderName));
        type = ContentFolderType::FormatError;
        return std::nullopt;
    }
    type = ContentFolderType::SolidDesignation;
    if (end == rest.npos) return Designation{engine::ToUpper(rest), std::string(rest)};
    if (end + 1 == rest.size()) {
        type = ContentFolderType::GhostDesignation;
        return Designation{engine::ToUpper(rest.substr(0, end)), std::string(rest.substr(0, end))};
    }
    return Designation{engine::ToUpper(rest.substr(0, end)), std::string(rest.substr(end + 1))};
}

std::string DesignationList::FullName() const {
    std::string name;
    for (const Designation& designation : Designations) {
        if (&designation != &Designations.front()) name += '_';
        name += designation.DesignationName;
    }
    return name;
}

void DesignationList::AddDesignation(std::string designationName, std::string solidName) {
    Designations.push_back({std::move(designationName), std::move(solidName)});
}

std::optional<std::string> DesignationList::ProcessTag(std::string_view folderName) {
    ContentFolderType type;
    auto designation = Designation::TryParseDesignationFromFolderName(folderName, type);
    if (!designation) return std::nullopt;
    Designations.push_back(std::move(*designation));
    return Designations.back().SolidName;
}

bool DesignationList::CompatibleWith(const DesignationList& other) const {
    return DesignationUtils::AreDesignationListsCompatible(*this, other);
}

std::optional<DesignationUtils::Range> DesignationUtils::TryParseRange(std::string_view text) {
    const std::string upper = engine::ToUpper(text);
    const ParsedRange parsed = ParseRange(upper);
    if (!parsed.failedSplitter.empty()) {
        LogUtils::ErrorLog(fmt::format("range string {} contains splitter {} but cannot parse 2 integers from the strings on either side",
                                       upper, parsed.failedSplitter));
    }
    return parsed.range;
}

bool DesignationUtils::AreDesignationListsCompatible(const DesignationList& a, const DesignationList& b) {
    const auto count = ComparedCount(a, b);
    if (!count) return false;

    for (std::size_t i = 0; i < *count; ++i) {
        const Designation& one = a.Designations[i];
        const Designation& other = b.Designations[i];
        const auto oneCard = one.TryGetNumbercardStartIndex(false), otherCard = other.TryGetNumbercardStartIndex(false);
        // A range of numbers decides alone; what follows it is not compared.
        if (oneCard && !otherCard) return IsInNumbercard(other.DesignationName, one.DesignationName, *oneCard);
        if (otherCard && !oneCard) return IsInNumbercard(one.DesignationName, other.DesignationName, *otherCard);
        if (one.DesignationName != other.DesignationName && !one.IsWildcardOrDoubleWildcard() && !other.IsWildcardOrDoubleWildcard()) {
            return false;
        }
    }
    return true;
}

}  // namespace content
