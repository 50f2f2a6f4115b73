#include "kit/content/variants/permutation_set.h"

#include "kit/foundation/log_utils.h"

namespace content {

namespace {

const VersionPermutationCategory s_versionCategory;
const PlatformPermutationCategory s_platformCategory;
const QualityPermutationCategory s_qualityCategory;
const LocalePermutationCategory s_localeCategory;
const PermutationCategory* const s_categories[] = {&s_versionCategory, &s_platformCategory, &s_qualityCategory, &s_localeCategory};

}  // namespace

Permutation::Permutation(const PermutationCategory& category, std::string_view name, bool filter)
    : m_category(&category), m_name(name), m_filter(filter) {
    if (m_name.empty()) m_name = category.UniversalPermutationName();
    if (m_name.empty()) m_name = category.DefaultPermutationName();
}

bool Permutation::SetName(std::string_view name) {
    m_name = m_category->ProcessName(name);
    return true;
}

std::string Permutation::FolderName() const { return std::string(m_category->CategorySymbol()) + "_" + m_name; }

std::vector<std::string> Permutation::GetCompatiblePermutationNames() const {
    std::vector<std::string> names{m_name};
    if (!IsUniversal() && m_category->HasUniversalPermutation()) names.emplace_back(m_category->UniversalPermutationName());
    return names;
}

PermutationSet::PermutationSet(bool filter)
    : m_permutations{Permutation(s_versionCategory, {}, filter), Permutation(s_platformCategory, {}, filter),
                     Permutation(s_qualityCategory, {}, filter), Permutation(s_localeCategory, {}, filter)},
      m_filter(filter) {}

Permutation& PermutationSet::GetIndexedPermutation(int index) {
    if (index < 0 || index >= k_count) foundation::LogUtils::ErrorLog(fmt::format("Invalid permutation index {}", index));
    return m_permutations[static_cast<std::size_t>(index)];
}

const Permutation& PermutationSet::GetIndexedPermutation(int index) const {
    return const_cast<PermutationSet*>(this)->GetIndexedPermutation(index);
}

engine::Maybe<const Permutation> PermutationSet::GetPermutationWithSymbol(std::string_view symbol) const {
    for (const Permutation& permutation : m_permutations) {
        if (permutation.Category().CategorySymbol() == symbol) return permutation;
    }
    return nullptr;
}

std::optional<PermutationSet::FolderValue> PermutationSet::TryParsePermutationFromFolderName(std::string_view folderName) {
    const std::size_t spacer = folderName.find('_');
    if (spacer == folderName.npos || folderName.find('_', spacer + 1) != folderName.npos) return std::nullopt;
    const std::string_view symbol = folderName.substr(0, spacer), value = folderName.substr(spacer + 1);
    for (const PermutationCategory* category : s_categories) {
        if (category->CategorySymbol() == symbol && category->IsNameValid(value, false)) return FolderValue{category, std::string(value)};
    }
    return std::nullopt;
}

bool PermutationSet::ProcessTag(std::string_view folderName) {
    const auto parsed = TryParsePermutationFromFolderName(folderName);
    if (!parsed) return false;
    for (Permutation& permutation : m_permutations) {
        if (&permutation.Category() == parsed->category) permutation.SetName(parsed->value);
    }
    return true;
}

bool PermutationSet::CompatibleWith(const Permutation& permutation) const {
    const auto own = GetPermutationWithSymbol(permutation.Category().CategorySymbol());
    return own && PermutationUtils::ArePermutationsCompatible(*own, permutation);
}

bool PermutationSet::CompatibleWith(const PermutationSet& other) const {
    return PermutationUtils::ArePermutationSetsCompatible(*this, other);
}

bool PermutationUtils::ArePermutationsCompatible(const Permutation& a, const Permutation& b) {
    return a.Name() == b.Name() || a.IsUniversal() || b.IsUniversal() || a.IsWildcard() || b.IsWildcard();
}

bool PermutationUtils::ArePermutationSetsCompatible(const PermutationSet& a, const PermutationSet& b) {
    for (int i = 0; i < PermutationSet::k_count; ++i) {
        if (!ArePermutationsCompatible(a.GetIndexedPermutation(i), b.GetIndexedPermutation(i))) return false;
    }
    return true;
}

}  // namespace content
