/*
 * Wires the content parts together and links them to the engine. The pack manager's events drive
 * the virtual tree: adding a pack merges its map, removing it takes the map out again. The
 * engine's assets get a source that reads from that same tree.
 */
#include "kit/content/content_service.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/undo.h"
#include "kit/content/tree/virtual_file_source.h"

namespace content {

BaseContentService::BaseContentService(engine::Engine& engine, std::unique_ptr<IClientQualityResolver> clientQualityResolver)
    : m_buildInfoProvider(engine.GetAssets()),
      m_clientQualityResolver(std::move(clientQualityResolver)),
      m_permutationSetManager(*m_clientQualityResolver),
      m_catalogManager(m_permutationSetManager, m_packManager, engine.Clock()),
      m_assetBundleManager(m_packManager, engine.GetAssets()),
      m_CAS(m_packManager, m_assetBundleManager, engine.GetAssets()) {
    IntegrateServices(engine);
}

void BaseContentService::IntegrateServices(engine::Engine& engine) {
    m_packManager.OnPackAdded.Add(this, &BaseContentService::OnPackAdded);
    m_packManager.OnPackRemoved.Add(this, &BaseContentService::OnPackRemoved);
    engine.GetAssets().AddSource(std::make_unique<VirtualFileSource>(m_CAS));
}

void BaseContentService::OnPackAdded(Pack& pack) {
    // A pack that is refused leaves nothing behind.
    engine::Undo forgetBundles([&] { m_assetBundleManager.OnPackRemoved(pack); });
    m_CAS.MergeWholeIntoVirtualMap(pack.VirtualMap(), VirtualConflictMode::FailOnEqualPriority);
    // Reached only if the merge returned. If it throws, the guard is still armed and makes the
    // bundle manager forget the pack.
    forgetBundles.Dismiss();
}

void BaseContentService::OnPackRemoved(Pack& pack) { m_CAS.RemoveFromVirtualMap(pack.VirtualMap()); }

}  // namespace content
