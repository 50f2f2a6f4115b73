/*
 * Keeps a fixed set of slots filled with the most urgent packs that still wait, and hands the
 * priority of each chosen pack to the downloader. A change of a pack's state or of the priority
 * order leads to UpdateSlots, which collects the reusable slots and then walks the packs by rank.
 * These steps share the slots, so a nested update is postponed until the present one has finished
 * its pass.
 */
#include "services/content/download_slot_manager.h"

#include "engine/base/undo.h"
#include "kit/content/downloads/pack_priority_manager.h"
#include "services/content/built_in_content_downloader.h"

namespace content {

namespace {

bool WaitsForDownload(ContentDownloadState state) {
    return state == ContentDownloadState::Initialise || state == ContentDownloadState::ReadyToDownload ||
           state == ContentDownloadState::Queued;
}

// A pack that still waits is planned anew each time, so that it moves up when it has become more urgent; but one that the
// downloader has queued will be fetched, and keeps its slot.
bool IsFree(const DownloadSlot& slot, ContentDownloadState state) {
    // Must come first, as Queued also counts as waiting below and would free the slot.
    if (!slot.Vacant() && state == ContentDownloadState::Queued) return false;
    return slot.Vacant() || WaitsForDownload(state) || state == ContentDownloadState::ReadyToInstall ||
           state == ContentDownloadState::Installing || state == ContentDownloadState::Installed;
}

}  // namespace

bool DownloadSlot::SetPack(std::string pack) {
    m_pack = std::move(pack);
    return true;
}

// m_slots is declared before m_downloader and so initialised first; the threshold is therefore
// read from the parameter.
DownloadSlotManager::DownloadSlotManager(IContentDownloader& downloader, PackPriorityManager& packPriorityManager)
    : m_slots{DownloadSlot(1.0f), DownloadSlot(1.0f), DownloadSlot(0.6f), DownloadSlot(downloader.DownloadThresholdPriority())},
      m_downloader(downloader),
      m_packPriorityManager(packPriorityManager) {
    // Strictest first, so that the search in FillSlots takes the most demanding slot a pack can
    // satisfy and leaves the easier ones to less urgent packs.
    std::sort(m_slots.begin(), m_slots.end(),
              [](const DownloadSlot& a, const DownloadSlot& b) { return a.MinPriority() > b.MinPriority(); });
    RegisterWithSystems();
}

void DownloadSlotManager::RegisterWithSystems() {
    m_downloader.OnPackStateChanged.Add(this, &DownloadSlotManager::OnPackStateChanged);
    m_packPriorityManager.OnPackPriorityListReordered.Add(this, &DownloadSlotManager::UpdateSlots);
}

void DownloadSlotManager::UnregisterFromSystems() {
    m_downloader.OnPackStateChanged.Remove(this, &DownloadSlotManager::OnPackStateChanged);
    m_packPriorityManager.OnPackPriorityListReordered.Remove(this, &DownloadSlotManager::UpdateSlots);
}

void DownloadSlotManager::OnPackStateChanged(const std::string&) { UpdateSlots(); }

void DownloadSlotManager::UpdateSlots() {
    // Giving a pack its priority may change its state at once, which asks for an update again.
    m_isOutdated = true;
    // A nested call only leaves its mark in m_isOutdated. The outer loop clears the mark before it
    // fills, so a request made during the filling leads to one more pass.
    if (m_isUpdating) return;
    m_isUpdating = true;
    const engine::Undo finish([this] { m_isUpdating = false; });
    while (std::exchange(m_isOutdated, false)) FillSlots();
}

engine::List<DownloadSlot*> DownloadSlotManager::FreeSlots() {
    engine::List<DownloadSlot*> free, failed;
    for (DownloadSlot& slot : m_slots) {
        const ContentDownloadState state = slot.Vacant() ? ContentDownloadState::None : StateOf(slot.Pack());
        // A failed pack stays in its slot here; it is replaced only when FillSlots puts another
        // one there.
        if (state == ContentDownloadState::CriticalError) failed.Add(&slot);
        if (!IsFree(slot, state)) continue;
        slot.Vacate();
        free.Add(&slot);
    }
    free.insert(free.end(), failed.begin(), failed.end());
    return free;
}

void DownloadSlotManager::FillSlots() {
    engine::List<DownloadSlot*> free = FreeSlots();
    for (int rank = 0; !free.empty() && rank < m_packPriorityManager.PrioritizedPackCount(); ++rank) {
        const PrioritizedPack pack = *m_packPriorityManager.GetPrioritizedPackWithPriorityRank(rank);
        const auto slot =
            std::find_if(free.begin(), free.end(), [&](const DownloadSlot* each) { return each->MinPriority() <= pack.Priority; });
        // With free slots of 1.0, 1.0, 0.6 and 0.00001, waiting packs of priority 1.0, 0.7 and 0.5
        // get the first, the third and the last. A pack that finds no slot or no longer waits is
        // skipped, and the walk goes on.
        if (slot == free.end() || !WaitsForDownload(StateOf(pack.Name))) continue;
        (*slot)->SetPack(pack.Name);
        free.erase(slot);
        // May change the pack's state and so call UpdateSlots; the guard there keeps the list of
        // free slots intact.
        m_downloader.TrySetPackPriority(pack.Name, pack.Priority);
    }
}

ContentDownloadState DownloadSlotManager::StateOf(const std::string& pack) const {
    // A pack without a state counts as None, which is not a waiting state, so it gets no slot.
    return m_downloader.TryGetPackDownloadState(pack).value_or(ContentDownloadState::None);
}

engine::List<const DownloadSlot*> DownloadSlotManager::GetAvailableSlots() const {
    engine::List<const DownloadSlot*> vacant;
    for (const DownloadSlot& slot : m_slots) {
        if (slot.Vacant()) vacant.Add(&slot);
    }
    return vacant;
}

float DownloadSlotManager::GetIndexedSlotMinimumPriority(int index) const {
    // The index is checked while still signed, so -1 is refused instead of becoming a huge number.
    return index >= 0 && index < SlotCount() ? m_slots[static_cast<std::size_t>(index)].MinPriority() : 0;
}

std::string DownloadSlotManager::GetIndexedSlotPackName(int index) const {
    return index >= 0 && index < SlotCount() ? m_slots[static_cast<std::size_t>(index)].Pack() : std::string();
}

}  // namespace content
