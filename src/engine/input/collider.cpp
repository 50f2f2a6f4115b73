/*
 * Finds where a ray, from anywhere in the world or through a pixel of the screen, first enters the
 * shapes that can be touched. Colliders asks each collider that is switched on; that one turns the
 * ray into the space of its object and hands it to its own Enter, which solves for box, mesh, ball
 * or rod. The answer counts in lengths of the direction, and since that count is the same in both
 * spaces, it serves as the distance in the world.
 */
#include "engine/input/collider.h"

#include <glm/gtx/intersect.hpp>
#include <glm/gtx/norm.hpp>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

const Registered<BoxCollider> s_boxCollider;
const Registered<MeshCollider> s_meshCollider;
const Registered<SphereCollider> s_sphereCollider;
const Registered<CapsuleCollider> s_capsuleCollider;

// How many times its direction a ray goes until it enters a ball; or a tube, when the three vectors lie in the plane across it.
std::optional<float> EnterRound(const glm::vec3& fromCentre, const glm::vec3& direction, float radius) {
    // Solves a*t*t + 2*b*t + c = 0 for the nearer crossing. From (0, 0, -3) along (0, 0, 1) with
    // radius 1, a = 1, b = -3 and c = 8, so root = 1 and the result is 3 - 1 = 2.
    const float a = glm::length2(direction), b = glm::dot(fromCentre, direction), c = glm::length2(fromCentre) - radius * radius;
    const float root = b * b - a * c;
    if (a == 0 || c < 0 || b > 0 || root < 0) return {};
    return (-b - std::sqrt(root)) / a;
}

// The ray is in the box from its latest entry on any axis to its earliest exit; if the exit comes
// first, it passes by.
std::optional<float> EnterBox(const Ray& localRay, const Bounds& box) {
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    for (int axis = 0; axis < 3; ++axis) {
        const float origin = localRay.origin[axis], direction = localRay.direction[axis];
        if (direction == 0) {
            // Along these faces the ray is between them all the way or not at all, and a division
            // by 0 could give NaN.
            if (origin < box.min[axis] || origin > box.max[axis]) return {};
            continue;
        }
        const float first = (box.min[axis] - origin) / direction, second = (box.max[axis] - origin) / direction;
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
    }
    if (enter < 0 || enter > leave) return {};
    return enter;
}

}  // namespace

std::optional<RayHit> Collider::Cast(const Ray& ray, float length) {
    const glm::mat4& matrix = Object().WorldMatrix();
    if (glm::determinant(glm::mat3(matrix)) == 0) return {};
    const glm::mat4 toLocal = glm::inverse(matrix);
    const glm::vec3 direction = glm::normalize(ray.direction);
    // The local direction must not be normalised again. With an object scaled by 2, a ray that
    // starts 5 from the centre of a box of size 1 is 2.5 away in local space, its direction 0.5
    // long: (2.5 - 0.5) / 0.5 gives 4, the distance in the world.
    const auto distance = Enter({glm::vec3(toLocal * glm::vec4(ray.origin, 1)), glm::mat3(toLocal) * direction});
    if (!distance || *distance > length) return {};
    return RayHit{this, ray.origin + direction * *distance, *distance};
}

Bounds Collider::WorldBounds() const { return LocalBounds().Moved(Object().WorldMatrix()); }

void Collider::OnEnabled() { GetEngine().GetColliders().Add(*this); }
void Collider::OnDisabled() { GetEngine().GetColliders().Remove(*this); }

void BoxCollider::Describe(Fields& f) { f("Centre", m_centre)("Size", m_size); }

std::optional<float> BoxCollider::Enter(const Ray& localRay) const { return EnterBox(localRay, LocalBounds()); }

Maybe<const Mesh> MeshCollider::Shape() const {
    const auto shown = Object().Find<MeshRenderer>();
    return shown ? shown->GetMesh().get() : nullptr;
}

Bounds MeshCollider::LocalBounds() const {
    const auto shape = Shape();
    return shape ? shape->GetBounds() : Bounds{};
}

std::optional<float> MeshCollider::Enter(const Ray& localRay) const {
    const auto shape = Shape();
    if (!shape || !EnterBox(localRay, shape->GetBounds())) return {};
    std::optional<float> nearest;
    // The triangles are in no order of distance, so all are tried.
    for (std::size_t i = 0; i + 2 < shape->triangles.size(); i += 3) {
        const auto corner = [&](std::size_t number) { return shape->vertices[static_cast<std::size_t>(shape->triangles[i + number])]; };
        glm::vec2 where;
        float distance = 0;
        if (!glm::intersectRayTriangle(localRay.origin, localRay.direction, corner(0), corner(1), corner(2), where, distance)) continue;
        if (distance >= 0 && distance < nearest.value_or(std::numeric_limits<float>::infinity())) nearest = distance;
    }
    return nearest;
}

void SphereCollider::Describe(Fields& f) { f("Centre", m_centre)("Radius", m_radius); }

std::optional<float> SphereCollider::Enter(const Ray& localRay) const {
    return EnterRound(localRay.origin - m_centre, localRay.direction, m_radius);
}

void CapsuleCollider::Describe(Fields& f) {
    f("Centre", m_centre)("Radius", m_radius)("Height", m_height)("Direction", m_direction, FieldStyle::ByName);
}

glm::vec3 CapsuleCollider::ToEnd() const {
    glm::vec3 end(0);
    // The defaults give 2 / 2 - 0.5 = 0.5. A height below twice the radius gives 0, which makes
    // the rod a ball.
    end[static_cast<int>(m_direction)] = std::max(m_height / 2 - m_radius, 0.f);
    return end;
}

Bounds CapsuleCollider::LocalBounds() const {
    const glm::vec3 reach = ToEnd() + m_radius;
    return {m_centre - reach, m_centre + reach};
}

std::optional<float> CapsuleCollider::Enter(const Ray& localRay) const {
    const glm::vec3 end = ToEnd(), origin = localRay.origin - m_centre;
    // Measures from the nearest point of the middle line. Without this test a ray from inside the
    // straight part could still enter the ball at an end.
    if (glm::length(origin - glm::clamp(origin, -end, end)) < m_radius) return {};

    const int axis = static_cast<int>(m_direction);
    glm::vec3 across = origin, directionAcross = localRay.direction;
    across[axis] = directionAcross[axis] = 0;
    const auto side = EnterRound(across, directionAcross, m_radius);
    // The tube is endless here, so its entry counts only between the centres of the two balls.
    // These lie within the tube and can't be entered sooner.
    if (side && std::abs(origin[axis] + localRay.direction[axis] * *side) <= end[axis]) return side;
    const auto upper = EnterRound(origin - end, localRay.direction, m_radius);
    const auto lower = EnterRound(origin + end, localRay.direction, m_radius);
    // An empty optional is less than any number, so std::min alone would prefer a miss.
    return upper && lower ? std::min(upper, lower) : upper ? upper : lower;
}

std::optional<RayHit> Colliders::Cast(const Ray& ray, float length) const {
    std::optional<RayHit> nearest;
    for (Collider* collider : m_colliders) {
        // Each hit shortens the reach for the rest; of two at the same distance the one added
        // later wins.
        if (const auto hit = collider->Cast(ray, nearest ? nearest->distance : length)) nearest = hit;
    }
    return nearest;
}

Maybe<Collider> Colliders::At(glm::vec2 screenPoint) const {
    if (m_colliders.empty()) return {};
    std::vector<Camera*> cameras = m_engine.GetDrawing().Cameras();
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) { return a->Depth() > b->Depth(); });
    for (const Camera* camera : cameras) {
        if (!camera->ViewportInPixels().Contains(screenPoint)) continue;
        if (const auto hit = Cast(camera->ScreenRay(screenPoint), camera->Far())) return hit->collider;
    }
    return {};
}

}  // namespace engine
