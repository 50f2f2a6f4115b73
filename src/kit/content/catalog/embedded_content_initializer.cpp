/*
 * Installs the packs named in the build info into the persistent catalog folder and then hands
 * their folders to the catalog manager. The constructor starts a state machine and makes the first
 * move; Update drives the copying and unzipping, while the other steps do their work on entry.
 * ListWork fills two queues from what is on disk, CopyPacks and UnzipPacks empty them, and
 * FillCatalog reports the result. Each step ends by calling Next, which is what moves the machine
 * along, so a step that doesn't reach that call stays where it is.
 */
#include "kit/content/catalog/embedded_content_initializer.h"

#include <filesystem>

#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "kit/content/catalog/content_catalog_manager.h"
#include "kit/content/packs/zip_utils.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/yield_alarm_clock.h"

namespace content {

namespace fs = std::filesystem;

namespace {

// The clock is asked between packs, not within one, so each update finishes at least one queued
// pack, and a large pack isn't cut short.
constexpr std::int64_t k_installSliceMS = 200;
constexpr const char* k_clockName = "TransferPrePackedContentZips";

// The queue must not be empty. The name leaves the queue before its work begins, so a pack whose
// work fails isn't taken a second time.
std::string TakeFirst(std::deque<std::string>& names) {
    std::string name = std::move(names.front());
    names.pop_front();
    return name;
}

}  // namespace

using State = EmbeddedContentInitializer::FSMStateEnum;
using Transition = EmbeddedContentInitializer::FSMTransitionEnum;

// States with an update function are run again by later updates until their queue is empty; those
// with an entry function do their work once. The listing and directory steps name Next for failure
// as well, the same move that they make on success.
constexpr EmbeddedContentInitializer::FSM::State EmbeddedContentInitializer::k_states[] = {
    {.state = State::Uninitialized},
    {.state = State::Initializing, .entry = &EmbeddedContentInitializer::ListWork, .whenFailed = Transition::Next},
    {.state = State::CreatingCatalogDirectory,
     .entry = &EmbeddedContentInitializer::CreateCatalogDirectory,
     .whenFailed = Transition::Next},
    {.state = State::CopyingEmbeddedPacks, .update = &EmbeddedContentInitializer::CopyPacks},
    {.state = State::UnzippingEmbeddedPacks, .update = &EmbeddedContentInitializer::UnzipPacks},
    {.state = State::InitializingCatalog, .entry = &EmbeddedContentInitializer::StartCatalog},
};
// A single chain: each state has one way out, so one trigger is enough for the whole machine. A
// new step needs its row among the states and must be linked in here on both sides.
constexpr EmbeddedContentInitializer::FSM::Transition EmbeddedContentInitializer::k_transitions[] = {
    {Transition::Next, State::Uninitialized, State::Initializing},
    {Transition::Next, State::Initializing, State::CreatingCatalogDirectory},
    {Transition::Next, State::CreatingCatalogDirectory, State::CopyingEmbeddedPacks},
    {Transition::Next, State::CopyingEmbeddedPacks, State::UnzippingEmbeddedPacks},
    {Transition::Next, State::UnzippingEmbeddedPacks, State::InitializingCatalog},
    {Transition::Next, State::InitializingCatalog, State::Ready},
};
const EmbeddedContentInitializer::FSM::Structure EmbeddedContentInitializer::k_structure = {.states = k_states,
                                                                                            .transitions = k_transitions};

EmbeddedContentInitializer::EmbeddedContentInitializer(ContentCatalogManager& contentCatalogManager, const engine::Assets& resources,
                                                       const engine::Folders& folders, engine::IDeviceClock& clock)
    : m_contentCatalogManager(contentCatalogManager),
      m_resources(resources),
      m_catalog(folders),
      m_clock(clock),
      m_buildInfoProvider(resources),
      m_fsm(*this, k_structure) {
    // The machine is the last member, so the queues, paths and build info that ListWork reads
    // already exist when this first Next enters Initializing.
    m_fsm.Start();
    Next();
}

EmbeddedContentInitializer::PackInstallationState EmbeddedContentInitializer::GetStateForPack(const std::string& zipName) const {
    // The folder is looked for first, so an unpacked pack counts as FolderPresent whether or not
    // its archive is still there. For "ui_3" the folder is "ui_3" and the archive "ui_3.zip", both
    // in the catalog.
    if (fs::is_directory(m_catalog.GetPathInPersistentDataCatalog(zipName))) return PackInstallationState::FolderPresent;
    return fs::exists(ZipPath(zipName)) ? PackInstallationState::ZipFilePresent : PackInstallationState::DoesNotExist;
}

void EmbeddedContentInitializer::ListWork() {
    for (const std::string& zipName : m_buildInfoProvider.GetPostBuildInfo().PrePackedZips) {
        const PackInstallationState state = GetStateForPack(zipName);
        // A pack with neither folder nor archive goes into both queues, one with just its archive
        // into the unzip queue, and one with its folder into neither. Both queues are settled
        // here, before copying starts, so UnzipPacks doesn't look at the disk again to choose its
        // work.
        if (state == PackInstallationState::DoesNotExist) m_packsToCopy.push_back(zipName);
        if (state != PackInstallationState::FolderPresent) m_packsToUnzip.push_back(zipName);
    }
    Next();
}

void EmbeddedContentInitializer::CreateCatalogDirectory() {
    // Has to come before the copying, which writes its archives into the catalog. A directory that
    // already exists is no error.
    fs::create_directories(m_catalog.CatalogPersistentDataPath());
    Next();
}

void EmbeddedContentInitializer::CopyPacks() {
    const foundation::YieldAlarmClock clock(m_clock, k_installSliceMS, true, k_clockName);
    while (!m_packsToCopy.empty()) {
        CopyPack(TakeFirst(m_packsToCopy));
        // When the time runs out on the last pack, this still returns; the next update finds the
        // queue empty and goes straight to Next.
        if (clock.ShouldYield(true)) return;
    }
    Next();
}

void EmbeddedContentInitializer::CopyPack(const std::string& zipName) const {
    const auto bytes = m_resources.ReadText(fmt::format("{}/{}", CatalogUtils::PrePackedContentResourcesPath, zipName));
    // A resource that can't be read writes no archive. The unzip queue is separate and keeps the
    // name.
    if (bytes) engine::WriteFile(ZipPath(zipName), *bytes);
}

void EmbeddedContentInitializer::UnzipPacks() {
    const foundation::YieldAlarmClock clock(m_clock, k_installSliceMS, true, k_clockName);
    while (!m_packsToUnzip.empty()) {
        const std::string zipName = TakeFirst(m_packsToUnzip);
        UnzipPackAndCreateFakeDLCManifest(ZipPath(zipName), m_catalog.GetPathInPersistentDataCatalog(zipName));
        if (clock.ShouldYield(true)) return;
    }
    Next();
}

bool EmbeddedContentInitializer::UnzipPackAndCreateFakeDLCManifest(const std::string& zipPath, const std::string& folderPath) {
    try {
        // An exception is caught and logged here with both paths, so it doesn't break off the loop
        // over the other packs.
        ZipUtils::Unpack(zipPath, folderPath);
    } catch (const std::exception& error) {
        foundation::LogUtils::ErrorLog(fmt::format("Error unzipping {} to {} - {}", zipPath, folderPath, error.what()));
    }
    return true;
}

engine::Task<> EmbeddedContentInitializer::FillCatalog() {
    std::vector<ContentCatalogPack> packs;
    // Goes through the full build list and not the queues, as packs unpacked in an earlier run
    // belong in the catalog too.
    for (const std::string& zipName : m_buildInfoProvider.GetPostBuildInfo().PrePackedZips) {
        // The pack's name is what stands before the last underscore: "base_ui_3" gives "base_ui".
        // Without an underscore the whole name is kept. The folder path uses the full name.
        packs.emplace_back(zipName.substr(0, zipName.rfind('_')), std::string(), m_catalog.GetPathInPersistentDataCatalog(zipName));
    }
    co_await m_contentCatalogManager.PopulateFromContentCatalogPackList(std::move(packs));
    // Runs after the catalog manager has taken the list, so Ready stays false while that is still
    // going on.
    Next();
}

void PrePackedCatalogInstantiator::TestVirtualMap() const { m_CAS.GetResourceNamesAtPath({}, {.full = true, .recursive = true}); }

}  // namespace content
