#pragma once

#include <memory>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"
#include "kit/foundation/utils/general_pool.h"
#include "kit/presentation/currency_stream/tweens.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace presentation {

class AnimationFSMMono;

// The way of one flying icon: it waits for its turn, flies, has arrived and may finish a movement there, and is gone.
class CurrencyStreamFSM : public engine::Living {
public:
    enum class States { Activating, Active, Deactivating, Inactive };

    bool IsInState(States state) const { return m_currentState == state; }
    // Sets the state; does nothing when the icon is in it already.
    void ForceState(States state);

    engine::Listeners<States> StateEntered;

private:
    States m_currentState = States::Activating;
};

// What the template wants to happen when the icon gets into a state: a clip when it lands.
struct CurrencyStreamStateChangeEvent {
    CurrencyStreamFSM::States state{};
    engine::EventList engineEvent;

    void Describe(engine::Fields& f);
};

// One of an icon's images. The item's picture has the tag 0, a background 1.
struct CurrencyStreamModifiableImage {
    int tag = 0;
    engine::Ref<engine::Image> image;

    void Describe(engine::Fields& f);
};

// A flying icon as it stands in the scene.
class CurrencyStreamMono : public engine::Component {
public:
    // Sets the picture of all images with that tag.
    void SetSprite(const std::shared_ptr<engine::Sprite>& sprite, int tag);
    // The icon's animations, if it has any.
    engine::Maybe<AnimationFSMMono> Animation() const;
    const engine::List<CurrencyStreamStateChangeEvent>& StateChangeEvents() const { return m_stateChangeEvents; }

    void Describe(engine::Fields& f) override;

private:
    engine::List<CurrencyStreamModifiableImage> m_modifiableImages;
    engine::Ref<AnimationFSMMono> m_animation;
    engine::List<CurrencyStreamStateChangeEvent> m_stateChangeEvents;
};

// Flies one icon by its tweens, all at once. A pool lends it out; it can also be made by itself and updated by its owner.
//
// On its way the icon hangs on what it flies to, and may go with it: then it counts as arrived.
class CurrencyStreamController : public foundation::GeneralPoolItem {
public:
    CurrencyStreamController() { m_fsm.StateEntered.Add(this, &CurrencyStreamController::OnStateEntered); }

    // Gives the controller its icon: before anything else, and again when the icon's object has gone. The icon returns to the
    // parent that it has now.
    void Initialise(CurrencyStreamMono& model);
    bool IsGone() const { return !m_model; }

    CurrencyStreamController& SetParent(engine::SceneObject& parent);
    CurrencyStreamController& SetForward(const glm::vec3& forward);
    CurrencyStreamController& AddTween(std::unique_ptr<Vector3Tween> tween);
    // Lets the icon leave in this many seconds.
    void Start(float delay);
    void Update(float seconds);

    const CurrencyStreamFSM& FSM() const { return m_fsm; }
    CurrencyStreamMono& Model() const { return *m_model; }

    engine::Listeners<> ReachedDestination;

protected:
    void DerivedOnPooledItemReset() override;

private:
    void OnStateEntered(CurrencyStreamFSM::States state);
    void Fly();
    void ApplyTweens(float seconds);
    bool IsAnimating() const;
    glm::ivec2 ScreenSize() const;

    engine::Ref<CurrencyStreamMono> m_model;
    engine::Ref<engine::SceneObject> m_defaultParent;
    CurrencyStreamFSM m_fsm;
    std::vector<std::unique_ptr<Vector3Tween>> m_tweens;
    float m_time = 0;  // in seconds: below 0 until it flies
    glm::ivec2 m_screenAtStart{0};
    glm::vec3 m_parentAtStart{0};
};

}  // namespace presentation
