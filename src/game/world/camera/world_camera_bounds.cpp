/*
 * Draws a position that is past its soft limits back towards them, further the longer the time. On
 * each limited axis the overshoot becomes a share of the way from the soft to the hard limit, is
 * damped, and is turned back into a coordinate. The limits are read from scene objects at each
 * call, so moving those objects moves the bounds.
 */
#include "game/world/camera/world_camera_bounds.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world/camera/tween_specification.h"

namespace world {

static const engine::Registered<WorldCameraBoundsMono> s_worldCameraBoundsMono;

glm::vec3 WorldCameraBoundsMono::SoftMinimumPosition() const { return m_softMinimum->Position(); }

glm::vec3 WorldCameraBoundsMono::HardMinimumPosition() const { return m_hardMinimum->Position(); }

glm::vec3 WorldCameraBoundsMono::SoftMaximumPosition() const { return m_softMaximum->Position(); }

glm::vec3 WorldCameraBoundsMono::HardMaximumPosition() const { return m_hardMaximum->Position(); }

void WorldCameraBoundsMono::Describe(engine::Fields& f) {
    f("SoftMinimum", m_softMinimum)("HardMinimum", m_hardMinimum)("SoftMaximum", m_softMaximum)("HardMaximum", m_hardMaximum);
}

glm::vec3 WorldCameraBounds::EnforceBoundsWithTimeDelta(glm::vec3 position, float t, bool applyLog) const {
    const auto dampen = [&](float value, float soft, float hard) {
        const float penetration = CalculateNormalizedBoundaryPenetration(value / hard > 1 ? hard : value, soft, hard);
        // The logarithm flattens deep overshoots: a share of 1 counts as 0.69, but one of 0.1
        // still as 0.095.
        return CalculateAbsoluteBoundaryPenetration(ApplyDampingToPenetration(applyLog ? std::log1p(penetration) : penetration, t), soft,
                                                    hard);
    };
    const glm::vec3 softMinimum = m_parameters->SoftMinimumPosition(), softMaximum = m_parameters->SoftMaximumPosition();
    // These are x and z; the height passes through unchanged.
    for (const int axis : {0, 2}) {
        if (position[axis] < softMinimum[axis]) {
            position[axis] = dampen(position[axis], softMinimum[axis], m_parameters->HardMinimumPosition()[axis]);
        } else if (position[axis] > softMaximum[axis]) {
            position[axis] = dampen(position[axis], softMaximum[axis], m_parameters->HardMaximumPosition()[axis]);
        }
    }
    return position;
}

float WorldCameraBounds::CalculateNormalizedBoundaryPenetration(float position, float soft, float hard) {
    // The signs cancel at a minimum: soft -10, hard -20 and position -15 give 0.5. Equal limits
    // would divide by zero, so they count as a full share.
    return hard == soft ? 1 : glm::clamp((position - soft) / (hard - soft), 0.f, 9999.f);
}

float WorldCameraBounds::ApplyDampingToPenetration(float penetration, float t) {
    // With t at 1 a tenth is left, with t at 0 all of it.
    return penetration * glm::clamp(std::pow(WorldCameraUtils::k_freeBoundaryPenetrationDamping, t), 0.f, 1.f);
}

}  // namespace world
