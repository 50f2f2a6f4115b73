#include "game/world/city/buildings/building_ai.h"

#include "game/world/city/buildings/building_view.h"

namespace world {

class BaseBuildingState {
public:
    explicit BaseBuildingState(BuildingView& view) : m_view(view) {}
    virtual ~BaseBuildingState() = default;

    virtual void OnEnter(const BuildingFSMPackage& package) = 0;
    virtual void Update() {}
    virtual void OnExit() {}
    virtual bool IsComplete() const = 0;

protected:
    BuildingView& m_view;
};

namespace {

class BuildingLoopingAnimationState : public BaseBuildingState {
public:
    BuildingLoopingAnimationState(BuildingView& view, std::string animationName)
        : BaseBuildingState(view), m_animationName(std::move(animationName)) {}

    void OnEnter(const BuildingFSMPackage&) override { m_view.PlayAnimationOnView(0, m_animationName, 0); }
    bool IsComplete() const override { return false; }

private:
    const std::string m_animationName;
};

class BuildingSpawnState : public BaseBuildingState {
public:
    using BaseBuildingState::BaseBuildingState;

    void OnEnter(const BuildingFSMPackage& package) override {
        const auto* change = std::get_if<BuildingFSMViewChangePackage>(&package);
        if (!change) return;
        for (const int viewIndex : change->ViewIndices) m_view.PresentView(viewIndex);
        m_currentState = StateEnum::Showing;
        m_animationRoutine = m_view.PresentPendingViews(change->AnimationStaggerDuration);
        m_animationRoutine.Step();
    }
    void Update() override {
        if (m_currentState != StateEnum::Showing || m_animationRoutine.Step()) return;
        m_view.ConsumePresentedViews();
        if (!m_view.HasPresentingView()) m_currentState = StateEnum::Complete;
    }
    bool IsComplete() const override { return m_currentState == StateEnum::Complete; }

private:
    enum class StateEnum { None, Showing, Complete };

    engine::Routine m_animationRoutine;
    StateEnum m_currentState = StateEnum::None;
};

class BuildingOneShotAnimateState : public BaseBuildingState {
public:
    using BaseBuildingState::BaseBuildingState;

    void OnEnter(const BuildingFSMPackage& package) override {
        m_view.PlayAnimationOnView(0, std::get<BuildingFSMOneShotAnimatePackage>(package).AnimationName, 0);
        m_currentState = StateEnum::Playing;
    }
    void Update() override {
        if (m_currentState == StateEnum::Playing && !m_view.IsViewPlayingAnyAnimation(0)) m_currentState = StateEnum::Complete;
    }
    bool IsComplete() const override { return m_currentState == StateEnum::Complete; }

private:
    enum class StateEnum { None, Playing, Complete };

    StateEnum m_currentState = StateEnum::None;
};

class BuildingRestyleState : public BuildingOneShotAnimateState {
public:
    using BuildingOneShotAnimateState::BuildingOneShotAnimateState;

    void OnExit() override { m_view.PlayAnimationOnView(0, BuildingView::k_restyleIdleAnimationName, 0); }
};

}  // namespace

BuildingAI::BuildingAI(const BuildingFSM& fsm, BuildingFSM::Signals& signalManager, BuildingView& view)
    : m_fsm(fsm), m_signalManager(signalManager) {
    using enum BuildingFSM::StatesEnum;
    m_states.Set(Idle, std::make_unique<BuildingLoopingAnimationState>(view, BuildingView::k_idleAnimationName));
    m_states.Set(Spawning, std::make_unique<BuildingSpawnState>(view));
    m_states.Set(Restyle, std::make_unique<BuildingRestyleState>(view));
    m_signalManager.AddSignal(BuildingFSM::ActionsEnum::OnStateEntered, this, &BuildingAI::OnStateChanged);
}

BuildingAI::~BuildingAI() = default;

void BuildingAI::Update() {
    if (!m_currentStateAction) return;
    m_currentStateAction->Update();
    CheckStateComplete();
}

void BuildingAI::OnStateChanged(const BuildingFSMPackage& package) {
    if (std::holds_alternative<BuildingFSMStateCompletedPackage>(package)) return;
    if (m_currentStateAction) m_currentStateAction->OnExit();
    const auto* state = m_states.Find(std::visit([](const auto& entered) { return entered.CurrentState; }, package));
    m_currentStateAction = state ? state->get() : nullptr;
    if (!m_currentStateAction) return;
    m_currentStateAction->OnEnter(package);
    CheckStateComplete();
}

void BuildingAI::CheckStateComplete() {
    if (!m_currentStateAction->IsComplete()) return;
    m_signalManager.FireSignal(BuildingFSM::ActionsEnum::OnStateCompleted,
                               BuildingFSMStateCompletedPackage{m_fsm.CurrentState(), BuildingFSM::StatesEnum::Idle});
}

}  // namespace world
