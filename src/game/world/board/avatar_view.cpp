/*
 * Moves tokens about the board and shows one of their designs. A clip serves as the clock of a
 * hop: Play reports how far it has come in each frame, and MoveToAsync turns that share into a
 * place and a rotation. The place in m_position stays at the take-off until the hop is over, so it
 * is the fixed start of the blend. The lane offset is kept apart from the hop and read by
 * OnLateUpdate. The opponent's token adds a portrait and a pin, and a small looper turns an object
 * by the game's time.
 */
#include "game/world/board/avatar_view.h"

#include <utility>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/base/main_loop.h"
#include "engine/base/numbers.h"
#include "engine/base/rotation.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/particles/billboard.h"

namespace world {

namespace {

const engine::Registered<AvatarView> s_avatarView;
const engine::Registered<OpponentAvatarView> s_opponentAvatarView;
const engine::Registered<LocalRotationLooper> s_localRotationLooper;

constexpr float k_degreesPerLoop = 360;

// Rounds the heading to whole quarter turns about the vertical axis. A direction of (3, 0, 1) has
// an angle of about 1.25, which is 0.8 quarters, so it becomes 1 and the token faces 90 degrees.
// Height plays no part.
glm::quat NearestSideOfTheBoard(const glm::vec3& direction) {
    const double quarters = engine::RoundHalfEven(std::atan2(double{direction.x}, double{direction.z}) / glm::half_pi<double>());
    return engine::RotationFromDegrees({0, static_cast<float>(quarters) * 90, 0});
}

// A quaternion and its negative are the same rotation, so the sign is flipped where needed to turn
// the shorter way round. The share is clamped because glm::lerp accepts only 0 to 1, and the blend
// has to be normalised to be a rotation again.
glm::quat TurnedTowards(const glm::quat& from, const glm::quat& to, float share) {
    return glm::normalize(glm::lerp(from, glm::dot(from, to) < 0 ? -to : to, glm::clamp(share, 0.f, 1.f)));
}

}  // namespace

void AvatarView::OnStarted() {
    m_position = Object().Position();
    if (!m_animation->IsPlaying()) m_animation->Play(k_idle);
}

void AvatarView::OnLateUpdate() {
    glm::vec3 place = m_animationLayerTransform->LocalPosition();
    if (std::exchange(place.x, LaneOffset * m_laneWidth) != place.x) m_animationLayerTransform->SetLocalPosition(place);
}

bool AvatarView::TrySetAvatarVariation(int index) {
    if (index < -1 || index >= m_avatars.Count()) return false;
    const int former = std::exchange(m_avatarIndex, index);
    // No design has the number -1, so that index switches all of them off.
    for (int design = 0; const auto& avatar : m_avatars) avatar->SetActive(design++ == index);
    // The new index is already stored here, so listeners can read it from the view while they are
    // handed the former one. Choosing the same design again raises nothing.
    if (former != index) AvatarVariationChanged(former);
    return true;
}

glm::vec3 AvatarView::Forward() const { return Object().Forward(); }

// Both have to change together: the next hop blends from m_position, not from where the object is.
void AvatarView::SetPosition(glm::vec3 position) {
    m_position = position;
    Object().SetPosition(position);
}

void AvatarView::SetPositionAndDirection(glm::vec3 position, glm::vec3 forward) {
    SetPosition(position);
    // A zero vector has no direction; the token then keeps its present rotation.
    if (forward != glm::vec3(0)) Object().LookAlong(forward);
}

engine::Task<> AvatarView::MoveToAsync(glm::vec3 target) {
    const glm::quat startRotation = Object().Rotation();
    const glm::quat targetRotation = NearestSideOfTheBoard(target - Object().Position());
    const glm::vec3 offsetTarget = target + m_positionOffset;
    // Play finishes by reporting 1, even if the clip is missing or cut short, so the token gets
    // the pose at the end of both curves in any case.
    co_await Play(GetEngine().Random().Choose(m_jumpClipNames), m_moveAnimTimeRatio, [=, this](float time) {
        Object().SetPosition(glm::mix(m_position, offsetTarget, glm::clamp(m_moveCurve.Evaluate(time), 0.f, 1.f)));
        Object().SetRotation(TurnedTowards(startRotation, targetRotation, m_rotationCurve.Evaluate(time)));
    });
    // Only now does the take-off point move on. Changing it during the hop would shift the start
    // of the blend in the lambda above.
    m_position = offsetTarget;
}

engine::Task<> AvatarView::FinishMoveAsync() {
    if (!ProhibitFinishMoveJump) co_await PlayAsyncAnim(k_jumpEnd);
    m_animation->Play(k_idle);
}

// Changes LaneOffset alone. The start is remembered, so each step blends over the whole way. With
// a duration of 0.2 and frames of 0.15 the shares are 0.75 and then 1, as the last step is capped.
// An easing that overshoots is cut off at either end.
engine::Task<> AvatarView::MoveLaneAsync(float targetLaneOffset, float duration, std::function<float(float)> easing) {
    const float start = LaneOffset;
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += GetEngine().Time().Delta();
        const float share = std::min(elapsed / duration, 1.f);
        LaneOffset = glm::mix(start, targetLaneOffset, glm::clamp(easing ? easing(share) : share, 0.f, 1.f));
        co_await engine::NextFrame();
    }
}

engine::Task<> AvatarView::PlayAsyncAnim(std::string name) { return Play(std::move(name), 1, {}); }

engine::Task<> AvatarView::Play(std::string name, float durationRatio, std::function<void(float)> onProgress) {
    const engine::Ref<engine::ClipPlayback> playback = m_animation->Play(name) ? m_animation->Playback(name).Get() : nullptr;
    // A ratio of 2 halves the speed, so the clip takes twice as long. A ratio of 0 or less leaves
    // the speed as it is.
    if (playback && durationRatio > 0) playback->speed = 1 / durationRatio;
    while (playback && m_animation->IsPlaying(name)) {
        if (onProgress) onProgress(playback->NormalisedTime());
        co_await engine::NextFrame();
    }
    // Reached also when the clip couldn't be played or was replaced, so callers can rely on a
    // final 1.
    if (onProgress) onProgress(1);
}

void AvatarView::StopAnimation(const std::string& name) {
    if (m_animation) m_animation->StopClip(name);
}

void AvatarView::Describe(engine::Fields& f) {
    f("MoveCurve", m_moveCurve)("RotationCurve", m_rotationCurve)("PositionOffset", m_positionOffset);
    f("MoveAnimTimeRatio", m_moveAnimTimeRatio)("LaneWidth", m_laneWidth)("Animation", m_animation)("JumpClipNames", m_jumpClipNames);
    f("Avatars", m_avatars)("AnimationLayerTransform", m_animationLayerTransform)("AvatarHolderTransform", m_avatarHolderTransform);
}

void OpponentAvatarView::SetInformationPinVisibility(bool visible) { m_informationPin->SetActive(visible); }

void OpponentAvatarView::SetPortraitSprite(std::shared_ptr<engine::Sprite> sprite) { m_portrait->SetSprite(std::move(sprite)); }

void OpponentAvatarView::Describe(engine::Fields& f) {
    AvatarView::Describe(f);
    f("Billboard", m_billboard)("SocialPayoutObject", m_socialPayoutObject)("InformationPin", m_informationPin)("Portrait", m_portrait);
}

// The start is kept because each frame's rotation is worked out from it, not added to the last
// one, so no error builds up.
void LocalRotationLooper::OnCreated() { m_startLocalRotation = Object().LocalRotation(); }

void LocalRotationLooper::OnUpdate() {
    if (m_duration <= 0) return;
    // With a duration of 4 seconds, time 9 gives 2.25 turns, of which 0.25 is left: 90 degrees.
    const auto share = static_cast<float>(glm::fract(GetEngine().Time().Now() / m_duration));
    Object().SetLocalRotation(m_startLocalRotation * glm::angleAxis(glm::radians(share * k_degreesPerLoop), glm::normalize(m_axis)));
}

void LocalRotationLooper::Describe(engine::Fields& f) { f("Axis", m_axis)("Duration", m_duration); }

}  // namespace world
