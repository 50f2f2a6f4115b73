/*
 * Turns the two scales of need, in time and in distance, into floats between 0 and 1. Both scales
 * draw on the same six constants, which lie 0.2 apart, so a temporal and a spatial priority can be
 * compared directly. The value functions give the top of a level's band and the range functions
 * its depth, written as differences of those constants, so changing one constant moves the bands
 * and keeps neighbours touching.
 */
#pragma once

namespace content {

// When content is needed.
enum class TemporalPriorityLevel { Always, Now, Next, Later, Eventual, Never, Expired };
// How far from the player's place in the game content is needed.
enum class SpatialPriorityLevel { Local, Neighbouring, Distant, Unreachable, Unknown };

// The levels as priorities from 0 to 1. A level's band runs from its value down by its range.
struct PriorityUtils {
    static constexpr float k_immediateDependencyPriority = 1.0f;
    static constexpr float k_highDependencyPriority = 0.8f;
    static constexpr float k_midDependencyPriority = 0.6f;
    static constexpr float k_lowDependencyPriority = 0.4f;
    static constexpr float k_consumedDependencyPriority = 0.2f;
    static constexpr float k_nonDependencyPriority = 0.0f;

    // Always and Now share 1.0. Never has no case of its own and gets 0 from the default, as would
    // a number outside the enum.
    static constexpr float GetTemporalPriorityLevelValue(TemporalPriorityLevel level) {
        switch (level) {
            case TemporalPriorityLevel::Always:
            case TemporalPriorityLevel::Now: return k_immediateDependencyPriority;
            case TemporalPriorityLevel::Next: return k_highDependencyPriority;
            case TemporalPriorityLevel::Later: return k_midDependencyPriority;
            case TemporalPriorityLevel::Eventual: return k_lowDependencyPriority;
            case TemporalPriorityLevel::Expired: return k_consumedDependencyPriority;
            default: return k_nonDependencyPriority;
        }
    }
    // Next runs from 0.8 down to 0.6 and Later from 0.6 to 0.4. Eventual goes from 0.4 right down
    // to 0, so its band spans the 0.2 of Expired. The levels left to the default are single points
    // without depth.
    static constexpr float GetTemporalPriorityLevelRange(TemporalPriorityLevel level) {
        switch (level) {
            case TemporalPriorityLevel::Next: return k_highDependencyPriority - k_midDependencyPriority;
            case TemporalPriorityLevel::Later: return k_midDependencyPriority - k_lowDependencyPriority;
            case TemporalPriorityLevel::Eventual: return k_lowDependencyPriority;
            default: return 0;
        }
    }

    static constexpr float GetSpatialPriorityLevelValue(SpatialPriorityLevel level) {
        switch (level) {
            case SpatialPriorityLevel::Local: return k_immediateDependencyPriority;
            case SpatialPriorityLevel::Neighbouring: return k_highDependencyPriority;
            case SpatialPriorityLevel::Distant: return k_midDependencyPriority;
            case SpatialPriorityLevel::Unknown: return k_lowDependencyPriority;
            default: return k_nonDependencyPriority;
        }
    }
    // Local has depth here, from 1.0 down to 0.8, unlike Now on the temporal scale. Unknown covers
    // 0.4 down to 0, and Unreachable stays fixed at 0.
    static constexpr float GetSpatialPriorityLevelRange(SpatialPriorityLevel level) {
        switch (level) {
            case SpatialPriorityLevel::Local: return k_immediateDependencyPriority - k_highDependencyPriority;
            case SpatialPriorityLevel::Neighbouring: return k_highDependencyPriority - k_midDependencyPriority;
            case SpatialPriorityLevel::Distant: return k_midDependencyPriority - k_lowDependencyPriority;
            case SpatialPriorityLevel::Unknown: return k_lowDependencyPriority;
            default: return 0;
        }
    }
};

}  // namespace content
