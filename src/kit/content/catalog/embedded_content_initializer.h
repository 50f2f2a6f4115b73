#pragma once

#include <deque>

#include "engine/base/task.h"
#include "kit/content/build_info_provider.h"
#include "kit/content/catalog/catalog_utils.h"
#include "kit/framework/state_machine/exec_fsm.h"

namespace engine {
class IDeviceClock;
}

namespace content {

class ContentAbstractionSystem;
class ContentCatalogManager;

// At the first start, copies the packs that the app ships with out of the app and unpacks them; then fills the catalog
// with them. Its owner steps it once a frame until it is ready; a step takes about 200 ms at the most.
class EmbeddedContentInitializer : public engine::Living {
public:
    enum class PackInstallationState { DoesNotExist, ZipFilePresent, FolderPresent };
    enum class FSMStateEnum {
        Uninitialized,
        Initializing,
        CreatingCatalogDirectory,
        CopyingEmbeddedPacks,
        UnzippingEmbeddedPacks,
        InitializingCatalog,
        Ready
    };
    enum class FSMTransitionEnum { Next };

    EmbeddedContentInitializer(ContentCatalogManager& contentCatalogManager, const engine::Assets& resources,
                               const engine::Folders& folders, engine::IDeviceClock& clock);

    void Update() { m_fsm.Update(); }
    bool Ready() const { return m_fsm.CurrentState() == FSMStateEnum::Ready; }

    // How far the archive of that name is on the device.
    PackInstallationState GetStateForPack(const std::string& zipName) const;
    // A failure is reported as an error, and leaves no folder.
    static bool UnzipPackAndCreateFakeDLCManifest(const std::string& zipPath, const std::string& folderPath);

private:
    using FSM = framework::ExecFSM<EmbeddedContentInitializer, FSMStateEnum, FSMTransitionEnum>;
    static const FSM::State k_states[];
    static const FSM::Transition k_transitions[];
    static const FSM::Structure k_structure;

    void Next() { m_fsm.TryTransition(FSMTransitionEnum::Next); }
    void ListWork();
    void CreateCatalogDirectory();
    void CopyPacks();
    void UnzipPacks();
    void StartCatalog() { FillCatalog(); }
    engine::Task<> FillCatalog();
    void CopyPack(const std::string& zipName) const;
    std::string ZipPath(const std::string& zipName) const { return m_catalog.GetPathInPersistentDataCatalog(zipName + ".zip"); }

    ContentCatalogManager& m_contentCatalogManager;
    const engine::Assets& m_resources;
    const CatalogUtils m_catalog;
    engine::IDeviceClock& m_clock;
    BuildInfoProvider m_buildInfoProvider;
    std::deque<std::string> m_packsToCopy;
    std::deque<std::string> m_packsToUnzip;
    FSM m_fsm;
};

// Makes the whole catalog folder anew out of the one archive that the app ships with.
class PrePackedCatalogInstantiator {
public:
    PrePackedCatalogInstantiator(ContentAbstractionSystem& cas, const engine::Assets& resources, const engine::Folders& folders)
        : m_CAS(cas), m_resources(resources), m_catalog(folders) {}

    bool EnsureCatalogIsUnpacked() const { return m_catalog.EnsurePrePackedCatalogIsCreated(m_resources, true); }
    // For tests: walks all of the virtual tree.
    void TestVirtualMap() const;

private:
    ContentAbstractionSystem& m_CAS;
    const engine::Assets& m_resources;
    const CatalogUtils m_catalog;
};

}  // namespace content
