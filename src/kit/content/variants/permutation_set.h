#pragma once

#include <array>
#include <optional>

#include "engine/base/ref.h"
#include "kit/content/variants/permutation_category.h"

namespace content {

// One variant part of a pack's name: the kind of client that the pack is for, in one category.
class Permutation {
public:
    // A permutation without a name takes the one that stands for every value, or else the category's usual one.
    Permutation(const PermutationCategory& category, std::string_view name, bool filter);

    const PermutationCategory& Category() const { return *m_category; }
    const std::string& Name() const { return m_name; }
    // Whether this belongs to a filter, where "*" matches every name.
    bool Filter() const { return m_filter; }

    bool SetName(std::string_view name);

    bool IsValid() const { return m_category->IsNameValid(m_name, m_filter); }
    bool IsUniversal() const { return m_category->HasUniversalPermutation() && m_name == m_category->UniversalPermutationName(); }
    bool IsWildcard() const { return m_filter && m_name == "*"; }
    // What a folder of this variant is called: P_ANDROID.
    std::string FolderName() const;
    // The names of packs that suit this one: its own name, then the one that stands for every value.
    std::vector<std::string> GetCompatiblePermutationNames() const;

private:
    const PermutationCategory* m_category;
    std::string m_name;
    bool m_filter;
};

// The kind of client that a pack is made for, or that this client is: version, platform, quality and locale.
class PermutationSet {
public:
    static constexpr int k_count = 4;

    explicit PermutationSet(bool filter = false);

    Permutation& Version() { return m_permutations[0]; }
    Permutation& Platform() { return m_permutations[1]; }
    Permutation& Quality() { return m_permutations[2]; }
    Permutation& Locale() { return m_permutations[3]; }
    const Permutation& Version() const { return m_permutations[0]; }
    const Permutation& Platform() const { return m_permutations[1]; }
    const Permutation& Quality() const { return m_permutations[2]; }
    const Permutation& Locale() const { return m_permutations[3]; }
    bool Filter() const { return m_filter; }

    // The parts in the order in which they stand in a pack's name.
    int IndexedPermutationCount() const { return k_count; }
    Permutation& GetIndexedPermutation(int index);
    const Permutation& GetIndexedPermutation(int index) const;
    engine::Maybe<const Permutation> GetPermutationWithSymbol(std::string_view symbol) const;

    struct FolderValue {
        const PermutationCategory* category;
        std::string value;
    };
    // Reads a folder's name such as P_ANDROID.
    static std::optional<FolderValue> TryParsePermutationFromFolderName(std::string_view folderName);
    // Takes over the value that a folder's name holds; false when it holds none.
    bool ProcessTag(std::string_view folderName);

    bool CompatibleWith(const Permutation& permutation) const;
    bool CompatibleWith(const PermutationSet& other) const;

private:
    std::array<Permutation, k_count> m_permutations;
    bool m_filter;
};

struct PermutationUtils {
    static bool ArePermutationsCompatible(const Permutation& a, const Permutation& b);
    static bool ArePermutationSetsCompatible(const PermutationSet& a, const PermutationSet& b);
};

}  // namespace content
