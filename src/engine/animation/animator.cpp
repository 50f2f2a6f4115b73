/*
 * Plays an object's clips as a state machine. AnimatorController is the data, checked when it is
 * read; Animator runs it through the ClipPlayer on the same object. OnCreated notes the rest pose,
 * OnEnabled enters the first state, and each update goes through Step, which counts time, informs
 * the behaviours and looks for a transition that is due. Triggers wait in m_triggers until a
 * transition takes them, and every change of state passes through Enter.
 */
#include "engine/animation/animator.h"

#include "engine/animation/clip_binding.h"
#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

const Registered<AnimatorController> s_controller;
const Registered<Animator> s_animator;

bool Knows(const List<AnimatorController::Transition>& transitions, std::string_view trigger) {
    return std::any_of(transitions.begin(), transitions.end(), [&](const auto& transition) { return transition.trigger == trigger; });
}

}  // namespace

void AnimatorController::Transition::Describe(Fields& f) { f("Trigger", trigger)("To", to)("Fade", fade); }

void AnimatorController::State::Describe(Fields& f) { f("Name", name)("Clip", clip)("Transitions", transitions)("Behaviours", behaviours); }

void AnimatorController::Describe(Fields& f) { f("States", m_states)("Transitions", m_transitions); }

void AnimatorController::Read(const Value& data, AssetReader& reader) {
    Asset::Read(data, reader);
    if (m_states.empty()) reader.AddProblem("the animator has no states");
    for (State& state : m_states) {
        Check(state, reader);
        // Comes after Check, which would otherwise not see that the clip is missing. With the
        // empty clip in place, Step can ask for its length without a test.
        if (!state.clip) state.clip = std::make_shared<Clip>();
    }
    for (const Transition& transition : m_transitions) {
        // An empty trigger means "at the end of the clip", which is allowed only among a state's
        // own transitions, not among these that hold for every state.
        if (transition.trigger.empty() || !Find(transition.to)) {
            reader.AddProblem("the transition \"" + transition.trigger + "\" to \"" + transition.to + "\" can't be taken");
        }
    }
}

void AnimatorController::Check(const State& state, AssetReader& reader) const {
    const std::string name = "the state \"" + state.name + "\"";
    // Find returns the first state of a name, so for a second "Idle" it gives another address than
    // the state being checked.
    if (Find(state.name).Get() != &state) reader.AddProblem(name + " is there twice");
    if (!state.clip) reader.AddProblem(name + " has no clip");
    for (const Transition& transition : state.transitions) {
        if (!Find(transition.to)) reader.AddProblem(name + " leads to \"" + transition.to + "\", which does not exist");
        if (transition.trigger.empty() && state.clip && state.clip->IsLooping()) reader.AddProblem(name + " waits for the end of a loop");
    }
    for (const auto& behaviour : state.behaviours) {
        if (behaviour) behaviour->Check(*this, reader);
    }
}

Maybe<const AnimatorController::State> AnimatorController::Find(std::string_view state) const {
    const auto found = std::find_if(m_states.begin(), m_states.end(), [&](const State& one) { return one.name == state; });
    return found == m_states.end() ? nullptr : &*found;
}

bool AnimatorController::HasTrigger(std::string_view trigger) const {
    return Knows(m_transitions, trigger) ||
           std::any_of(m_states.begin(), m_states.end(), [&](const State& state) { return Knows(state.transitions, trigger); });
}

Animator::Animator() : m_controller(std::make_shared<AnimatorController>()) {}
Animator::~Animator() = default;

void Animator::Describe(Fields& f) {
    f("Controller", m_controller)("SetTrigger", &Animator::SetTrigger);
    // The data may leave the controller empty, and the other methods use the pointer untested, so
    // an empty controller fills the gap.
    if (!m_controller) m_controller = std::make_shared<AnimatorController>();
}

void Animator::Check(AssetReader& reader) {
    if (m_controller->States().empty() || !Object().Find<ClipPlayer>()) {
        reader.AddProblem("the animator needs a controller, and a clip player beside it");
        return;
    }
    for (const AnimatorController::State& state : m_controller->States()) {
        if (state.clip) ClipPlayer::CheckClip(Object(), state.clip, reader);
    }
}

const std::string& Animator::CurrentState() const {
    static const std::string none;
    return m_current ? m_current->name : none;
}

void Animator::SetTrigger(const std::string& trigger) {
    // A name that no transition uses would wait for ever, so it is refused at once.
    if (!m_controller->HasTrigger(trigger)) throw Error("The animator " + m_controller->Name() + " has no trigger " + trigger);
    // The trigger stays until a transition takes it, so one that the current state can't use may
    // still act in a later state.
    m_triggers.Add(trigger);
}

void Animator::OnCreated() {
    m_player = *Object().Find<ClipPlayer>();
    m_restPose = std::make_shared<Clip>();
    AssetReader reader(GetEngine());
    for (const AnimatorController::State& state : m_controller->States()) {
        // Has to run before any clip plays: it records the present values of the members that the
        // state's clip moves, and Enter later returns to them.
        ClipBinding(Object(), state.clip, reader).AddCurrentPose(*m_restPose);
    }
}

void Animator::OnEnabled() {
    // The first state in the list is the start, so enabling the object again begins there afresh.
    if (!m_controller->States().empty()) Enter(m_controller->States().front(), 0);
}

void Animator::Enter(const AnimatorController::State& state, float fade) {
    m_current = &state;
    m_secondsInState = 0;
    m_player->Stop();
    // Members that the new clip doesn't move go back to the template's pose: at once, or while the clip is blended in. After that
    // only the clip plays.
    const auto rest = m_player->FadeIn(m_restPose, fade);
    if (rest && fade > 0) rest->speed = 0;
    m_player->FadeIn(state.clip, fade);
    // The controller is shared data, so the animator works on behaviours of its own, replaced at
    // each entry. OnStateEnter comes last, when the state, its time and its clip are already set.
    DataForm<std::vector<std::unique_ptr<AnimatorBehaviour>>>::Assign(m_behaviours, state.behaviours);
    for (const auto& behaviour : m_behaviours) behaviour->OnStateEnter(*this);
}

void Animator::Advance(float seconds) {
    constexpr float k_step = 1.f / 30;
    // Small steps keep a long skip true to normal play, since one Step takes at most one
    // transition. Advancing by 0.05 seconds makes a step of 1/30 and one of about 0.017.
    for (; seconds > 0; seconds -= k_step) {
        Step(std::min(seconds, k_step));
        for (const auto& playback : m_player->m_playing) m_player->Step(*playback, std::min(seconds, k_step));
        m_player->Advance(0);  // shows the pose, and drops the calls noted on the way: what is skipped isn't heard
    }
}

void Animator::OnUpdate() { Step(GetEngine().Time().Delta()); }

void Animator::Step(float seconds) {
    if (!m_current) return;
    m_secondsInState += seconds;
    // Behaviours get the time as a share of the clip: 0.5 seconds into a clip of 2 gives 0.25. It
    // isn't wrapped, so it passes 1 when the state outlasts its clip.
    for (const auto& behaviour : m_behaviours) behaviour->OnStateUpdate(*this, m_secondsInState / m_current->clip->Length());
    // Transitions for every state go before the state's own. They wait until the loop above is
    // done, because Enter replaces m_behaviours.
    if (!TryTake(m_controller->Transitions())) TryTake(m_current->transitions);
}

bool Animator::TryTake(const List<AnimatorController::Transition>& transitions) {
    for (const AnimatorController::Transition& transition : transitions) {
        // Remove both tests for the trigger and uses it up, so one trigger causes one transition.
        // List order decides when several are due. Without a trigger, a clip of 2 seconds is left
        // once m_secondsInState reaches 2.
        const bool isDue =
            transition.trigger.empty() ? m_secondsInState >= m_current->clip->Length() : m_triggers.Remove(transition.trigger);
        if (!isDue) continue;
        Enter(*m_controller->Find(transition.to), transition.fade);
        // Stops here because m_current and the time now belong to the new state, and the rest of
        // the list must not be judged by them.
        return true;
    }
    return false;
}

}  // namespace engine
