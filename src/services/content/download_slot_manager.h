#pragma once

#include <array>
#include <string>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "services/content/download_utils.h"

namespace content {

class IContentDownloader;
class PackPriorityManager;

// Room for one pack on its way to the device. Only packs that are urgent enough may take it.
class DownloadSlot {
public:
    explicit DownloadSlot(float minPriority = 0) : m_minPriority(minPriority) {}

    float MinPriority() const { return m_minPriority; }
    const std::string& Pack() const { return m_pack; }
    bool SetPack(std::string pack);
    bool Vacate() { return SetPack({}); }
    bool Vacant() const { return m_pack.empty(); }

private:
    float m_minPriority;
    std::string m_pack;
};

// Chooses the packs that the download service may fetch next: always the most urgent ones.
class DownloadSlotManager : public engine::Living {
public:
    DownloadSlotManager(IContentDownloader& downloader, PackPriorityManager& packPriorityManager);

    void RegisterWithSystems();
    void UnregisterFromSystems();

    // Frees the slots of packs that have arrived and gives them to others.
    void UpdateSlots();
    void OnPackStateChanged(const std::string& pack);

    int SlotCount() const { return static_cast<int>(m_slots.size()); }
    engine::List<const DownloadSlot*> GetAvailableSlots() const;
    // The slot's minimum priority and its pack's name; 0 and empty for an index without a slot.
    float GetIndexedSlotMinimumPriority(int index) const;
    std::string GetIndexedSlotPackName(int index) const;

private:
    void FillSlots();
    // The slots that can be given to another pack. One whose download has failed is given away only when no other is free.
    engine::List<DownloadSlot*> FreeSlots();
    ContentDownloadState StateOf(const std::string& pack) const;

    std::array<DownloadSlot, 4> m_slots;
    IContentDownloader& m_downloader;
    PackPriorityManager& m_packPriorityManager;
    bool m_isUpdating = false;
    bool m_isOutdated = false;  // an update was asked for during the present one, so the slots are filled once more
};

}  // namespace content
