#pragma once

#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <memory>

#include "engine/base/curve.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "rules/board/framework/board_views.h"

namespace engine {
class ClipPlayer;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace presentation {
class BillboardMono;
}  // namespace presentation

namespace world {

// A token on the board. It holds every design and shows one. Clips pose its body; this class moves it from tile to tile, as far as
// the hop's clip has come.
class AvatarView : public engine::Component, public engine::ILateUpdated, public board::IGameAvatarView {
public:
    static constexpr const char* k_idle = "Avatar_Idle";
    static constexpr const char* k_jumpStart = "Avatar_JumpStart";
    static constexpr const char* k_jumpEnd = "Avatar_JumpEnd";
    static constexpr const char* k_reverse = "Avatar_Reverse";

    bool ProhibitFinishMoveJump = false;  // set when its walk ends on an opponent's tile
    float LaneOffset = 0;                 // how many lanes the token stands to its right

    // Shows a design. For one that the token lacks it is false, and nothing changes; -1 hides all.
    bool TrySetAvatarVariation(int index) override;
    int GetAvatarVariationIndex() const { return m_avatarIndex; }
    int GetNumAvatarVariations() const { return m_avatars.Count(); }
    engine::Listeners<int> AvatarVariationChanged;  // raised with the former design

    // Where the token stands; during a hop, where it took off.
    glm::vec3 Position() const override { return m_position; }
    glm::vec3 Forward() const override;
    void SetPosition(glm::vec3 position) override;
    void SetPositionAndDirection(glm::vec3 position, glm::vec3 forward) override;
    engine::SceneObject& AnimationLayerTransform() const { return *m_animationLayerTransform; }
    engine::SceneObject& AvatarHolderTransform() const { return *m_avatarHolderTransform; }

    engine::Task<> StartMoveAsync() override { return PlayAsyncAnim(k_jumpStart); }
    void SetDurationRatio(float ratio) override { m_moveAnimTimeRatio = ratio; }
    // Makes one hop; the token ends facing along a side of the board.
    engine::Task<> MoveToAsync(glm::vec3 target) override;
    engine::Task<> FinishMoveAsync() override;

    engine::Task<> MoveLaneAsync(float targetLaneOffset, float duration) override { return MoveLaneAsync(targetLaneOffset, duration, {}); }
    engine::Task<> MoveLaneAsync(float targetLaneOffset, float duration, std::function<float(float)> easing);

    engine::Task<> PlayAsyncAnim(std::string name) override;
    void StopAnimation(const std::string& name) override;

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    // Plays a clip in place of the present one; whoever waits for the end of that one goes on.
    engine::Task<> Play(std::string name, float durationRatio, std::function<void(float)> onProgress);

    engine::Curve m_moveCurve;
    engine::Curve m_rotationCurve;
    glm::vec3 m_positionOffset{0};
    float m_moveAnimTimeRatio = 1;
    float m_laneWidth = 1;
    engine::Ref<engine::ClipPlayer> m_animation;
    engine::List<std::string> m_jumpClipNames;
    engine::List<engine::Ref<engine::SceneObject>> m_avatars;  // in the order of BoardTokenEnum
    engine::Ref<engine::SceneObject> m_animationLayerTransform;
    engine::Ref<engine::SceneObject> m_avatarHolderTransform;

    glm::vec3 m_position{0};
    int m_avatarIndex = -1;
};

// Another player's token, with their portrait above it.
class OpponentAvatarView : public AvatarView {
public:
    // The part of the token that has to be pointed at the camera.
    presentation::BillboardMono& Billboard() const { return *m_billboard; }
    engine::SceneObject& SocialPayoutObject() const { return *m_socialPayoutObject; }

    void SetInformationPinVisibility(bool visible);
    void SetPortraitSprite(std::shared_ptr<engine::Sprite> sprite);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::BillboardMono> m_billboard;
    engine::Ref<engine::SceneObject> m_socialPayoutObject;
    engine::Ref<engine::SceneObject> m_informationPin;
    engine::Ref<engine::SpriteRenderer> m_portrait;
};

// Turns its object round and round, by the game's time.
class LocalRotationLooper : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    glm::vec3 m_axis{0, 1, 0};
    float m_duration = 1;  // of one turn, in seconds
    glm::quat m_startLocalRotation{1, 0, 0, 0};
};

}  // namespace world
