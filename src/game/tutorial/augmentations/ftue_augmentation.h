#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/described.h"

namespace tutorial {

// One augmentation as a step's file describes it, such as {"Type": "ArrowInfo", "Data": {…}}.
class IFTUEAugmentationInfo : public engine::Described {
public:
    float ApplyDelay = 0;  // seconds before the augmentation is shown; only arrows and the hand heed it

    void Describe(engine::Fields& f) override;
};

// One thing that a step changes while it is active. It may be applied and removed several times.
class IFTUEAugmentation {
public:
    virtual ~IFTUEAugmentation() = default;

    virtual void Apply() = 0;
    virtual void Remove() = 0;
    virtual const IFTUEAugmentationInfo& AugmentationInfo() const = 0;

    // Whether the augmentation outlives its step, until the block ends.
    virtual bool Persistent() const { return false; }
    // A name that stands in place of the number within the step: a later augmentation of the same name replaces this one.
    virtual std::optional<std::string> Identifier() const { return std::nullopt; }
};

}  // namespace tutorial
