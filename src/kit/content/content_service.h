#pragma once

#include "kit/content/build_info_provider.h"
#include "kit/content/bundles/asset_bundle_manager.h"
#include "kit/content/catalog/content_catalog_manager.h"
#include "kit/content/downloads/pack_priority_manager.h"
#include "kit/content/packs/content_pack_manager.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/content/variants/client_permutation_set_manager.h"

namespace engine {
class Engine;
}

namespace content {

// The game's content, as everybody else sees it.
class IContentService {
public:
    virtual ~IContentService() = default;
    virtual ContentCatalogManager& CatalogManager() = 0;
    virtual content::PackPriorityManager& PackPriorityManager() = 0;
    virtual ClientPermutationSetManager& PermutationSetManager() = 0;
    virtual ContentAbstractionSystem& CAS() = 0;
};

// Makes the parts of the content system and connects them: a pack that is mounted brings its files into the tree, and
// everything that the engine loads by its path comes from there. Lives for the whole run.
class BaseContentService : public engine::Living, public IContentService {
public:
    // The quality resolver decides which packs this device gets.
    BaseContentService(engine::Engine& engine, std::unique_ptr<IClientQualityResolver> clientQualityResolver);

    ContentCatalogManager& CatalogManager() override { return m_catalogManager; }
    content::PackPriorityManager& PackPriorityManager() override { return m_packPriorityManager; }
    ClientPermutationSetManager& PermutationSetManager() override { return m_permutationSetManager; }
    ContentAbstractionSystem& CAS() override { return m_CAS; }
    content::BuildInfoProvider& BuildInfoProvider() { return m_buildInfoProvider; }
    IClientQualityResolver& ClientQualityResolver() { return *m_clientQualityResolver; }
    ContentPackManager& PackManager() { return m_packManager; }
    content::AssetBundleManager& AssetBundleManager() { return m_assetBundleManager; }

private:
    void IntegrateServices(engine::Engine& engine);
    void OnPackAdded(Pack& pack);
    void OnPackRemoved(Pack& pack);

    // The parts, in the order in which they hear of packs.
    content::BuildInfoProvider m_buildInfoProvider;
    std::unique_ptr<IClientQualityResolver> m_clientQualityResolver;
    ClientPermutationSetManager m_permutationSetManager;
    ContentPackManager m_packManager;
    ContentCatalogManager m_catalogManager;
    content::PackPriorityManager m_packPriorityManager;
    content::AssetBundleManager m_assetBundleManager;
    ContentAbstractionSystem m_CAS;
};

}  // namespace content
