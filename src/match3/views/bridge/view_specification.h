#pragma once

#include <memory>
#include <optional>
#include <string>

#include "match3/core/basics/numbers.h"
#include "match3/core/entities/extra_proxy.h"

namespace match3 {

class EntityViewAnimation;

// Settings from which a module makes a view driver: its part in the mix, and the value it starts with.
struct EntityViewDriverSpecification {
    bool active = true;
    float additive = 0;
    float priority = 0;
    float strength = 1;

    void Describe(engine::Fields& f);
};

struct EVDVector3Specification : EntityViewDriverSpecification {
    NumberVector3 value{};
    void Describe(engine::Fields& f);
};

struct EVDFloatSpecification : EntityViewDriverSpecification {
    float value = 0;
    void Describe(engine::Fields& f);
};

struct EVDIntSpecification : EntityViewDriverSpecification {
    int value = 0;
    void Describe(engine::Fields& f);
};

struct EVDLayerSpecification : EntityViewDriverSpecification {
    std::string layerName;
    void Describe(engine::Fields& f);
};

struct EVDTextSpecification : EntityViewDriverSpecification {
    std::string text;
    void Describe(engine::Fields& f);
};

struct EVDAnimationSpecification : EntityViewDriverSpecification {
    std::string animationName;
    float animationDuration = 1;  // seconds
    void Describe(engine::Fields& f);
};

class ViewSpecificationUtils {
public:
    // The animation of the settings, which plays once.
    static EntityViewAnimation CreateEntityViewAnimation(const EVDAnimationSpecification& specification);
};

// What an entity looks like: a view template by name, and settings for it.
struct ViewSpecification {
    std::string type;
    bool preCache = false;
    engine::Shared<const ExtraProxySO> settings;

    void Describe(engine::Fields& f);
};

}  // namespace match3
