#pragma once

#include <string>
#include <vector>

#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// What a line is measured in: its points of health, its columns or its rows.
enum class ShorteningEntityHealthMetric { Health, WidthUnits, HeightUnits };

// A line on the board. Its parts have settings of their own below.
class LineBlockerBehaviorExtraProxySO : public ExtraProxySO {
public:
    Direction direction = Direction::Up;
    ShorteningEntityHealthMetric healthMetric = ShorteningEntityHealthMetric::Health;
    std::string damageableSegmentEntityType;
    int maxLineLength = 1;             // the longest one that there are animations for
    int minimumInitialLineLength = 0;  // how many cells of a growing line do not count as its length

    void Describe(engine::Fields& f) override;
};

class GrowingEntityBehaviourExtraProxySO : public LineBlockerBehaviorExtraProxySO {
public:
    std::vector<std::string> growthBlockingEntityTypes;  // the line cannot grow into cells with these
    std::vector<std::string> endLifecycleOfEntityTypes;  // these end when the line grows into their cell
    bool growthBlockedByMultiUnitEntities = false;
    std::string targetInhibitingEntityType;  // a mark that lies on the line while it cannot grow
    bool growingVertically = false;          // the line grows upwards; otherwise against its direction

    void Describe(engine::Fields& f) override;
};

class VaryingLineBlockerBehaviourExtraProxySO : public GrowingEntityBehaviourExtraProxySO {
public:
    std::string entryIndicatorEntityType;  // stands at the line's left end
    std::string exitIndicatorEntityType;   // stands at the line's right end
    EVDAnimationSpecification entryIndicatorRemovalAnimation;
    EVDAnimationSpecification exitIndicatorRemovalAnimation;

    void Describe(engine::Fields& f) override;
};

// How a line of one direction looks as it changes.
struct LineDirectionAnimationPairing {
    Direction direction = Direction::Up;
    std::string animationID;
    float animationLength = 0;  // seconds
    // Whether the clip starts with the line's first length, whatever that is, or else with the longest possible one.
    bool playAnimationFromBeginning = false;
    std::string animationVFX;  // a message that the view gets at each step

    void Describe(engine::Fields& f);
};

// How a line is shown.
class LineBlockerLineBehaviorExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification animationSpecification;
    std::vector<LineDirectionAnimationPairing> lineDirectionAnimationPairings;
    std::string placeholderEntityID;  // entities of this type hold the cells that the picture still covers
    std::vector<std::string> updateLineLengthMessages;

    void Describe(engine::Fields& f) override;
};

class GrowingEntityLineBehaviorExtraProxySO : public LineBlockerLineBehaviorExtraProxySO {
public:
    EntityViewAnimation removalAnimationSpecification;
    EVDAnimationSpecification idleAnimationSpecification;
    EVDAnimationSpecification growthBlockedAnimationSpecification;
    bool playCompletionAnimation = false;

    void Describe(engine::Fields& f) override;
};

// The piece at the end of a line from which its tokens come.
class LineBlockerBaseBehaviorExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification animationSpecification;  // played for each lost segment
    EVDAnimationSpecification idleAnimationSpecification;
    EVDAnimationSpecification removalAnimationSpecification;
    float animationStartDelay = 0;  // seconds from the last loss to the animation
    float spawnDelay = 0;           // seconds from the animation's start to the token
    std::string spawnedEntityType;  // the tokens' type; empty where the line's own generator makes them

    void Describe(engine::Fields& f) override;
};

}  // namespace match3
