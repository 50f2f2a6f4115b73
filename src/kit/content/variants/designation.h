#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace content {

// What a folder of authored content stands for, as its name tells.
enum class ContentFolderType { Normal, Permutation, SolidDesignation, GhostDesignation, Resources, FormatError };

// One of the words that say what a pack holds: "CORE" in V1_ANDROID_HI_EN_CORE. Requests may put a wildcard or a range
// of numbers in its place: "*" stands for any one, "**" at the end for one or more, "LEVEL#10TO20" for LEVEL10 to LEVEL20.
struct Designation {
    std::string DesignationName;  // in capitals, for matching
    std::string SolidName;        // as the folder is called, its case kept

    bool IsGhost() const { return SolidName.empty(); }
    bool IsWildcard() const { return DesignationName == "*"; }
    bool IsDoubleWildcard() const { return DesignationName == "**"; }
    bool IsWildcardOrDoubleWildcard() const { return IsWildcard() || IsDoubleWildcard(); }
    bool IsNumbercard() const { return DesignationName.find('#') != std::string::npos; }
    // The index in the name of the "#" before a range of numbers, or with `includeSymbol` of the character behind it; none when
    // nothing follows the "#".
    std::optional<std::size_t> TryGetNumbercardStartIndex(bool includeSymbol) const;

    // Reads a folder's name such as "_Core", "_Core_" or "_Core_Menus". The folder's type is set in any case.
    static std::optional<Designation> TryParseDesignationFromFolderName(std::string_view folderName, ContentFolderType& type);
};

class DesignationList {
public:
    std::vector<Designation> Designations;

    std::string FullName() const;
    bool EndsInWildcard() const { return !Designations.empty() && Designations.back().IsWildcard(); }
    bool EndsInDoubleWildcard() const { return !Designations.empty() && Designations.back().IsDoubleWildcard(); }
    bool EndsInNumbercard() const { return !Designations.empty() && Designations.back().IsNumbercard(); }

    void AddDesignation(std::string designationName, std::string solidName);
    // Adds the designation that a folder's name holds and answers its solid name; none when it holds none.
    std::optional<std::string> ProcessTag(std::string_view folderName);

    bool CompatibleWith(const DesignationList& other) const;
};

struct DesignationUtils {
    static constexpr std::string_view k_wildcardSymbol = "*";
    static constexpr std::string_view k_doubleWildcardSymbol = "**";
    static constexpr char k_numbercardSymbol = '#';
    static constexpr std::string_view k_numbercardRangeSplitters[] = {"TO", "-"};

    struct Range {
        int minimum, maximum;
    };
    // Reads "7", "3TO9" or "3-9"; a splitter without a number on either side is reported as an error.
    static std::optional<Range> TryParseRange(std::string_view text);

    static bool AreDesignationListsCompatible(const DesignationList& a, const DesignationList& b);
};

}  // namespace content
