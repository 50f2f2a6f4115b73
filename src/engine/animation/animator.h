#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/scene/component.h"

namespace engine {

class Animator;
class AnimatorController;
class Clip;
class ClipPlayer;

// What a figure decides while it is in a state. Each animator has its own.
class AnimatorBehaviour : public Described {
public:
    virtual void OnStateEnter(Animator&) {}
    // Called once a frame, with how often the state's clip has been played: 1.5 in the middle of its second time.
    virtual void OnStateUpdate(Animator&, float /*normalisedTime*/) {}
    // Reports what is wrong with the behaviour's data.
    virtual void Check(const AnimatorController&, AssetReader&) const {}
};

// What a figure that moves by itself can do. Each state plays a clip, and triggers lead from one to another:
//
//     {"Type": "AnimatorController", "Data": {
//         "States": [{"Name": "Closed", "Clip": "Chest/Closed", "Transitions": [{"Trigger": "Open", "To": "Opening"}]},
//                    {"Name": "Opening", "Clip": "Chest/Open", "Transitions": [{"To": "Closed", "Fade": 0.3}]}],
//         "Transitions": [{"Trigger": "Reset", "To": "Closed"}]}}
//
// It begins in the first state. A transition without a trigger is taken when the clip has ended; those outside the states
// hold in every state. A clip names only what it moves: all else goes back to how the template has it.
class AnimatorController : public Asset {
public:
    struct Transition {
        std::string trigger;
        std::string to;
        float fade = 0.15f;  // seconds from one pose to the next

        void Describe(Fields& f);
    };
    struct State {
        std::string name;
        Shared<Clip> clip;
        List<Transition> transitions;
        std::vector<std::unique_ptr<AnimatorBehaviour>> behaviours;

        State() = default;
        State(State&&) = default;
        void Describe(Fields& f);
    };

    const std::vector<State>& States() const { return m_states; }
    const List<Transition>& Transitions() const { return m_transitions; }
    Maybe<const State> Find(std::string_view state) const;
    bool HasTrigger(std::string_view trigger) const;

    void Describe(Fields& f) override;
    void Read(const Value& data, AssetReader& reader) override;

private:
    void Check(const State& state, AssetReader& reader) const;

    std::vector<State> m_states;
    List<Transition> m_transitions;
};

// Lets the object and those below it live by a controller, with the clip player beside it.
class Animator : public Component, public IUpdated {
public:
    Animator();
    ~Animator() override;

    // The controller has no states when the data names none that can be loaded; then the figure stands still.
    const AnimatorController& Controller() const { return *m_controller; }
    // The present state; none until the animator is switched on, which always begins with the first state.
    const std::string& CurrentState() const;

    // Sets a trigger, which stays set until a transition takes it.
    void SetTrigger(const std::string& trigger);
    void ResetAllTriggers() { m_triggers.Clear(); }

    // Does as if so much time had passed already, but makes none of the calls on the way: what was skipped is not heard.
    void Advance(float seconds);

    void OnUpdate() override;
    void Describe(Fields& f) override;
    void Check(AssetReader& reader) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void Step(float seconds);
    void Enter(const AnimatorController::State& state, float fade);
    bool TryTake(const List<AnimatorController::Transition>& transitions);

    Shared<AnimatorController> m_controller;
    Ref<ClipPlayer> m_player;
    std::shared_ptr<Clip> m_restPose;  // the template's values of everything that any of the clips moves
    const AnimatorController::State* m_current = nullptr;
    std::vector<std::unique_ptr<AnimatorBehaviour>> m_behaviours;  // of the current state
    float m_secondsInState = 0;
    OrderedSet<std::string> m_triggers;
};

}  // namespace engine
