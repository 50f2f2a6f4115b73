#pragma once

#include <glm/vec3.hpp>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace world {

// Where the camera's focus may go: freely within the soft corners, against growing resistance up to the hard ones. The heights
// of the hard corners are the nearest and the farthest zoom. Each corner is an object of the scene.
class WorldCameraBoundsMono : public engine::Component {
public:
    glm::vec3 SoftMinimumPosition() const;
    glm::vec3 HardMinimumPosition() const;
    glm::vec3 SoftMaximumPosition() const;
    glm::vec3 HardMaximumPosition() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_softMinimum, m_hardMinimum, m_softMaximum, m_hardMaximum;
};

// Draws a focus that has left the soft bounds back towards them. The bounds lie on both sides of the origin.
class WorldCameraBounds {
public:
    explicit WorldCameraBounds(const WorldCameraBoundsMono& parameters) : m_parameters(parameters) {}

    const WorldCameraBoundsMono& Parameters() const { return *m_parameters; }
    void SetParameters(const WorldCameraBoundsMono& parameters) { m_parameters = parameters; }

    // Draws a focus that is out of bounds back for `t` seconds, and returns its new place: a tenth of the overshoot is left after
    // one second. With `applyLog` a large overshoot counts for less.
    glm::vec3 EnforceBoundsWithTimeDelta(glm::vec3 position, float t, bool applyLog) const;

private:
    // How far a position lies on the way from the soft bound to the hard one, as a share; and back.
    static float CalculateNormalizedBoundaryPenetration(float position, float soft, float hard);
    static float CalculateAbsoluteBoundaryPenetration(float normalised, float soft, float hard) {
        return soft + (hard - soft) * normalised;
    }
    static float ApplyDampingToPenetration(float penetration, float t);

    engine::Maybe<const WorldCameraBoundsMono> m_parameters;
};

}  // namespace world
