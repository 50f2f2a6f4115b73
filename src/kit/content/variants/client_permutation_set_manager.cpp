#include "kit/content/variants/client_permutation_set_manager.h"

namespace content {

ClientPermutationSetManager::ClientPermutationSetManager(IClientQualityResolver& clientQualityResolver)
    : m_clientQualityResolver(clientQualityResolver) {
    m_clientQualityResolver.InitForPlatform(NativePlatform);
    m_activePermutations.Version().SetName(VersionUtils::CurrentVersion());
    m_activePermutations.Platform().SetName(PlatformUtils::GetPermutationForContentPlatform(NativePlatform));
    m_activePermutations.Quality().SetName(QualityUtils::GetPermutationForContentQuality(NativeQuality()));
    ChangeLocale(NativeLocale);
}

void ClientPermutationSetManager::ChangeLocale(ContentLocale locale) {
    m_activePermutations.Locale().SetName(LocaleUtils::GetPermutationForContentLocale(locale));
}

}  // namespace content
