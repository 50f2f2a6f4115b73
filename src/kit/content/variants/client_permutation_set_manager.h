#pragma once

#include "kit/content/variants/permutation_set.h"

namespace content {

// Decides how good the pictures and sounds are that this device gets.
class IClientQualityResolver {
public:
    virtual ~IClientQualityResolver() = default;
    virtual void InitForPlatform(ContentPlatform platform) = 0;
    virtual ContentQuality GetClientQuality() = 0;
};

// Knows what kind of client this device is, and so which packs it can use.
class ClientPermutationSetManager {
public:
    static constexpr ContentPlatform NativePlatform = PlatformUtils::NativePlatform;
    static constexpr ContentLocale NativeLocale = LocaleUtils::k_defaultLocale;

    explicit ClientPermutationSetManager(IClientQualityResolver& clientQualityResolver);

    const PermutationSet& ActivePermutations() const { return m_activePermutations; }
    void SetActivePermutations(PermutationSet permutations) { m_activePermutations = std::move(permutations); }
    ContentQuality NativeQuality() { return m_clientQualityResolver.GetClientQuality(); }
    void ChangeLocale(ContentLocale locale);

private:
    IClientQualityResolver& m_clientQualityResolver;
    PermutationSet m_activePermutations;
};

}  // namespace content
