/*
 * Holds the settings from which pieces get their matching, swapping and shuffling behaviour, each
 * with a Describe method that lists its fields. The shuffling specification is an engine asset of
 * its own; the others are plain structures to be held by value.
 */
#pragma once

#include <string>
#include <vector>

#include "match3/dynamics/matching/match_color.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

struct MatchableSpecification {
    MatchColorEnum matchType = MatchColorEnum::Wildcard;
    EVDAnimationSpecification matchAnimationViewDriver;
    EntityViewAnimation matchAnimation;
    // Names of the modifiers that keep a piece from matching. The state machine turns them into
    // conditions once, in its Init.
    std::vector<std::string> inhibitingModifiers;
    // Handed to the destruction delegate together with the animation when the piece enters its
    // Matched state.
    float detachmentDeadline = 0.25f;  // seconds until a matched piece leaves its cell

    void Describe(engine::Fields& f);
};

struct MatchingSpecification {
    MatchableSpecification color;

    void Describe(engine::Fields& f);
};

enum class SwappableTypeEnum { Default, Colour, Special };

struct EntitySwappableSpecification {
    SwappableTypeEnum type = SwappableTypeEnum::Default;
    bool preventSwapWithDefaultSwappables = false;
    std::vector<std::string> inhibitingModifiers;
    EVDVector3Specification positionViewDriver;
    EVDAnimationSpecification animationViewDriver;
    EVDLayerSpecification layerViewDriver;
    EVDIntSpecification orderViewDriver{{.priority = -1}, 100};  // draws a piece that is being swapped in front of all that rest

    void Describe(engine::Fields& f);
};

class EntityShufflingSpecification : public engine::Asset {
public:
    EVDVector3Specification positionViewDriver;
    std::vector<std::string> inhibitingModifiers;
    float shuffleDuration = 0;  // seconds

    void Describe(engine::Fields& f) override;
};

}  // namespace match3
