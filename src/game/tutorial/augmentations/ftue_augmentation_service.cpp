/*
 * Files augmentations by key and runs their effects only while the master switch is on, though
 * entries can be added and removed either way.
 */
#include "game/tutorial/augmentations/ftue_augmentation_service.h"

#include "kit/foundation/log_utils.h"

namespace tutorial {

void FTUEAugmentationService::AddAugmentation(const std::string& key, std::shared_ptr<IFTUEAugmentation> augmentation) {
    if (const auto* const present = m_activeAugmentations.Find(key); present && !(*present)->Persistent()) {
        foundation::LogUtils::WarningLog("Removing pre-existing non-persistent augmentation for key " + key);
        RemoveAugmentation(key);
    }
    m_activeAugmentations.Set(key, augmentation);
    if (m_masterApply) augmentation->Apply();
}

bool FTUEAugmentationService::RemoveAugmentation(const std::string& key) {
    if (!m_activeAugmentations.Contains(key)) return false;
    // The local copy keeps the augmentation alive once its entry is gone, so that Remove can still
    // run on it.
    const auto augmentation = m_activeAugmentations.At(key);
    m_activeAugmentations.Remove(key);
    if (m_masterApply) augmentation->Remove();
    return true;
}

void FTUEAugmentationService::RemoveAllAugmentations(std::string_view keyStartsWith, bool includePersistent) {
    // Walks a copy, because RemoveAugmentation changes the map during the loop.
    for (const auto& [key, augmentation] : decltype(m_activeAugmentations)(m_activeAugmentations)) {
        if (key.starts_with(keyStartsWith) && (includePersistent || !augmentation->Persistent())) RemoveAugmentation(key);
    }
}

void FTUEAugmentationService::SetMasterApply(bool value) {
    // Setting the same value again does nothing, so the switch applies no augmentation twice.
    if (std::exchange(m_masterApply, value) == value) return;
    for (const auto& [key, augmentation] : m_activeAugmentations) value ? augmentation->Apply() : augmentation->Remove();
}

}  // namespace tutorial
