#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "game/tutorial/augmentations/ftue_augmentation.h"

namespace account {
class MatchGameManagerService;
}

namespace tutorial {

class FTUEAugmentationFlowSpy;
class GameHighlightingSystem;

// Makes of a step's data the augmentation that carries it out.
class FTUEAugmentationFactory {
public:
    FTUEAugmentationFactory(GameHighlightingSystem& highlighting, FTUEAugmentationFlowSpy& flowSpy,
                            account::MatchGameManagerService& matchGameManager);

    // Makes the augmentation for the info's exact type; an unknown type is an error.
    std::shared_ptr<IFTUEAugmentation> CreateAugmentationForInfo(const IFTUEAugmentationInfo& info) const;

private:
    template <class Augmentation, class... Services>
    void Know(Services&... services);

    std::unordered_map<std::type_index, std::function<std::shared_ptr<IFTUEAugmentation>(const IFTUEAugmentationInfo&)>> m_factoryDelegates;
};

}  // namespace tutorial
