#pragma once

#include <memory>

#include "engine/base/ordered.h"
#include "game/tutorial/augmentations/ftue_augmentation.h"

namespace tutorial {

// Holds the augmentations that are in force, under the keys that their steps give them.
class FTUEAugmentationService {
public:
    // The new augmentation takes the place of one with that key. A persistent one isn't removed first, so its effect has no gap.
    void AddAugmentation(const std::string& key, std::shared_ptr<IFTUEAugmentation> augmentation);
    bool RemoveAugmentation(const std::string& key);
    void RemoveAllAugmentations(std::string_view keyStartsWith, bool includePersistent);

    // A switch for all augmentations; they stay filed while it is off.
    bool MasterApply() const { return m_masterApply; }
    void SetMasterApply(bool value);

private:
    engine::OrderedMap<std::string, std::shared_ptr<IFTUEAugmentation>> m_activeAugmentations;
    bool m_masterApply = true;
};

}  // namespace tutorial
