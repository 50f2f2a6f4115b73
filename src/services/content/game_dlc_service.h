#pragma once

#include "kit/framework/services/service.h"
#include "services/content/content_dlc_service.h"

namespace content {

// Gives the pack with the game's own files the highest priority, wherever the player goes.
class GameRootVirtualDependencyGenerator : public IVirtualDependencyGenerator {
public:
    void AddVirtualDependencyRequests(VirtualContentDependency& dependency, const IDependencyGeneratorParameters* parameters) override;
};

// The map of places by which downloads get their priorities. It has a single place: the whole game.
class GameContentNavigationMapProvider : public IContentNavigationMapProvider {
public:
    ContentNavigationNode& GetRootNode() override { return m_rootNode; }

private:
    GameRootVirtualDependencyGenerator m_generator;
    ContentNavigationNode m_rootNode{"", nullptr, true, m_generator};
};

// Downloads what "BuildInfo/ContentPriorityList" names, while the player plays.
class GameBackgroundContentPrioritizer : public BaseBackgroundContentPrioritizer {
public:
    using BaseBackgroundContentPrioritizer::BaseBackgroundContentPrioritizer;

private:
    VirtualContentDependency CreateVirtualContentDependency() override;
};

// Decides which of this game's content packs are downloaded when. Nothing is downloaded before Initialize.
class GameDLCService : public BaseContentDLCService, public framework::IService {
public:
    GameDLCService(IContentService& contentService, dlc::IDLCService& dlcService, BuildInfoProvider& buildInfoProvider,
                   settings::IRemoteSettingsService& remoteSettingsService, const engine::Assets& resources)
        : BaseContentDLCService(contentService, dlcService, buildInfoProvider, remoteSettingsService), m_resources(resources) {}

private:
    std::unique_ptr<IContentNavigationMapProvider> CreateContentNavigationMapProvider() override;
    std::unique_ptr<BaseBackgroundContentPrioritizer> CreateBackgroundContentPrioritizer() override;

    const engine::Assets& m_resources;
};

}  // namespace content
