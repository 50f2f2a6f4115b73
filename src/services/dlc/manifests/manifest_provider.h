/*
 * Declares what the download service needs to get its manifests: a factory that makes one provider
 * for each kind, and the providers themselves. A provider is made for a DLCService and does its
 * work from Initialise on. The game's provider also takes policies, filters and a content version,
 * which have to be set before that call.
 */
#pragma once

#include <memory>

#include "services/dlc/idlc_service.h"

namespace dlc {

class DLCService;

// Gets hold of one kind of manifest and loads it into the download service, at the start and whenever there is a new one.
class IDlcManifestProvider {
public:
    virtual ~IDlcManifestProvider() = default;

    virtual engine::Task<> Initialise() = 0;
    // What this says depends on the provider: the game's turns false as soon as Initialise begins,
    // the catalog ones only after their first load.
    virtual bool IsUninitialised() const = 0;
};

class IDlcGameManifestProvider : public IDlcManifestProvider {
public:
    virtual void SetUpForInitialise(ManifestProviderStartupPolicy startupManifestPolicy, ManifestProviderReloadPolicy manifestReloadPolicy,
                                    DLCPlatform platform, DLCLanguage language, DLCQualityLevel dlcQualityLevel,
                                    std::string gameContentVersion) = 0;

    virtual const std::string& CurrentContentVersion() const = 0;
    // Only stores the version; the next request to the backend uses it.
    virtual void SetCurrentContentVersion(std::string version) = 0;
    virtual void SetCurrentPlatform(DLCPlatform platform) = 0;
    virtual void SetCurrentLanguage(DLCLanguage language) = 0;
    virtual void SetCurrentQualityLevel(DLCQualityLevel level) = 0;
    virtual void SetMinSecondsForManifestRefresh(std::int64_t seconds) = 0;
    virtual void SetMaxSecondsForManifestRefresh(std::int64_t seconds) = 0;

    // Tells how the last answered request went, not whether a manifest was loaded.
    virtual const RemoteRefreshResult& LastRemoteRefreshResult() const = 0;
    // Where the manifest that is loaded came from.
    virtual ManifestSource Source() const = 0;
};

class IDlcManifestProviderFactory {
public:
    virtual ~IDlcManifestProviderFactory() = default;

    // The provider keeps a reference to dlcService, which must outlive it.
    virtual std::unique_ptr<IDlcGameManifestProvider> CreateGameContentManifestProvider(DLCService& dlcService) const = 0;
    virtual std::unique_ptr<IDlcManifestProvider> CreateOtaContentManifestProvider(DLCService& dlcService) const = 0;
    virtual std::unique_ptr<IDlcManifestProvider> CreateEventContentManifestProvider(DLCService& dlcService) const = 0;
};

}  // namespace dlc
