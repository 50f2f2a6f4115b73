#include "engine/base/text.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using foundation::LogUtils;

namespace {

// Reports a bad name where the caller wants that; the error ends the operation.
std::nullopt_t Refuse(const PackNameReading& reading, const std::string& problem) {
    if (reading.logErrors) LogUtils::ErrorLog(problem);
    return std::nullopt;
}

}  // namespace

std::string PackUtils::GetPackPrefix(const PermutationSet& permutations) {
    return fmt::format("{}_{}_{}_{}", permutations.Version().Name(), permutations.Platform().Name(), permutations.Quality().Name(),
                       permutations.Locale().Name());
}

std::string PackUtils::GetPackName(const PermutationSet& permutations, std::string_view name) {
    return fmt::format("{}{}{}", GetPackPrefix(permutations), k_packPermutationSpacer, name);
}

std::string PackUtils::GetPackName(const PermutationSet& permutations, const DesignationList& designations) {
    return GetPackName(permutations, designations.FullName());
}

std::optional<PackNameParts> PackUtils::GetPermutationsAndDesignationsFromPackName(std::string_view packName, PackNameReading reading) {
    // Names become parts of paths on the device.
    if (packName.find_first_of("/\\") != packName.npos)
        return Refuse(reading, fmt::format("pack name {} contains a path separator", packName));

    std::vector<std::string> parts = engine::Split(engine::ToUpper(packName), k_packPermutationSpacer);
    const std::size_t permutationCount = reading.localOnly ? 0 : PermutationSet::k_count;
    if (!reading.localOnly && parts.size() <= permutationCount) {
        return Refuse(reading, fmt::format("pack name {} doesn't contain enough parts to specify permutations and at least one designation",
                                           packName));
    }

    PackNameParts name{PermutationSet(reading.filter), {}};
    for (std::size_t i = 0; i < permutationCount; ++i) {
        Permutation& permutation = name.Permutations.GetIndexedPermutation(static_cast<int>(i));
        permutation.SetName(parts[i]);
        if (permutation.IsValid()) continue;
        Refuse(reading, fmt::format("pack name has invalid {} permutation {}", permutation.Category().CategoryName(), permutation.Name()));
        if (!reading.allowInvalidPermutations) return std::nullopt;
    }
    for (std::size_t i = permutationCount; i < parts.size(); ++i) name.Designations.AddDesignation(parts[i], parts[i]);
    return name;
}

std::vector<std::string> PackUtils::GetAllCompatiblePackPrefixes(const PermutationSet& permutations) {
    std::vector<std::string> prefixes;
    PermutationSet combination;
    for (const std::string& locale : permutations.Locale().GetCompatiblePermutationNames()) {
        combination.Locale().SetName(locale);
        for (const std::string& quality : permutations.Quality().GetCompatiblePermutationNames()) {
            combination.Quality().SetName(quality);
            for (const std::string& platform : permutations.Platform().GetCompatiblePermutationNames()) {
                combination.Platform().SetName(platform);
                for (const std::string& version : permutations.Version().GetCompatiblePermutationNames()) {
                    combination.Version().SetName(version);
                    prefixes.push_back(GetPackPrefix(combination));
                }
            }
        }
    }
    return prefixes;
}

std::vector<std::string> PackUtils::GetAllCompatiblePackNames(const PermutationSet& permutations, const DesignationList& designations) {
    std::vector<std::string> names = GetAllCompatiblePackPrefixes(permutations);
    for (std::string& name : names) name += k_packPermutationSpacer + designations.FullName();
    return names;
}

}  // namespace content
