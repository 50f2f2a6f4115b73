#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/base/ref.h"
#include "engine/scene/rect.h"

namespace engine {

class AssetReader;
class Component;
class DataType;
class SceneObject;
struct FoundMember;

// Where a clip's values go in one tree of objects: found once, so that posing costs no look-up.
class ClipBinding {
public:
    // Reports tracks that find nothing or do not fit.
    ClipBinding(SceneObject& root, std::shared_ptr<Clip> clip, AssetReader& reader);

    const Clip& GetClip() const { return *m_clip; }
    // Whether every track has its target: false when something was not found or has been destroyed since.
    bool IsComplete() const;

    // Sets everything as the clip has it at that time; below a weight of 1 mixed with what is there.
    void Pose(float time, float weight);
    // Adds the present values of everything that this clip moves to another clip, which then leads back to them.
    void AddCurrentPose(Clip& pose) const;
    // Tells the components whose members were changed.
    void NotifyComponents() const;
    // Prepares for another playback: the next pose sets every value, also those that did not change since the last one, and tracks
    // that start from the present value read it anew.
    void Restart();

private:
    enum class Target { Position, Rotation, Scale, Placement, Floats, Integer, Active, Enabled, Other };

    // One track's way to its target. Numbers glide from key to key, `count` of them from `first` on; the rest switches.
    struct Channel {
        Clip::Track* track;
        Ref<SceneObject> object;
        Target target;
        Component* component = nullptr;
        void* member = nullptr;
        const DataType* type = nullptr;
        glm::vec2 RectPlacement::* placement = nullptr;
        int first = 0;
        int count = 0;
        int size = 0;             // how many numbers the whole target has, such as 4 for a colour
        glm::vec4 start{0};       // the target's numbers when the clip began
        std::size_t key = 0;      // the key that was passed last
        bool isSwitched = false;  // whether the target has been set to that key's value
    };

    // Finds what a field's name stands for; false when there is nothing of that name.
    static bool FindTarget(Channel& channel, std::string_view field);
    static bool FindInObject(Channel& channel, std::string_view field);
    static bool FindInComponent(Channel& channel, std::string_view type, std::string_view field);
    static void FindMemberTarget(Channel& channel, const FoundMember& member);
    static bool ReadValues(Channel& channel, AssetReader& reader);

    static void SeekKey(Channel& channel, float time);
    static glm::vec4 CurrentNumbers(const Channel& channel);
    static glm::vec4 NumbersOf(const Channel& channel, std::size_t key);
    static glm::vec4 NumbersAt(const Channel& channel, float time);
    static void Glide(const Channel& channel, const glm::vec4& numbers, float weight);
    static void Switch(Channel& channel);
    static std::shared_ptr<void> CurrentValue(const Channel& channel);
    static glm::vec4 Load(const Channel& channel);
    static void Store(const Channel& channel, const glm::vec4& numbers);

    std::shared_ptr<Clip> m_clip;
    std::vector<Channel> m_channels;
    std::vector<Ref<Component>> m_changed;
    bool m_isComplete = true;
};

}  // namespace engine
