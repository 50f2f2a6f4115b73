#include "kit/presentation/currency_stream/currency_stream_controller.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace presentation {

using States = CurrencyStreamFSM::States;

namespace {

const engine::Registered<CurrencyStreamMono> s_currencyStreamMono;

}  // namespace

void CurrencyStreamFSM::ForceState(States state) {
    if (state == m_currentState) return;
    m_currentState = state;
    StateEntered.Raise(state);
}

void CurrencyStreamStateChangeEvent::Describe(engine::Fields& f) { f("State", state)("EngineEvent", engineEvent); }

void CurrencyStreamModifiableImage::Describe(engine::Fields& f) { f("Tag", tag)("Image", image); }

void CurrencyStreamMono::Describe(engine::Fields& f) {
    f("ModifiableImages", m_modifiableImages)("Animation", m_animation)("StateChangeEvents", m_stateChangeEvents);
}

void CurrencyStreamMono::SetSprite(const std::shared_ptr<engine::Sprite>& sprite, int tag) {
    for (const CurrencyStreamModifiableImage& modifiable : m_modifiableImages) {
        if (modifiable.tag == tag && modifiable.image) modifiable.image->SetSprite(sprite);
    }
}

engine::Maybe<AnimationFSMMono> CurrencyStreamMono::Animation() const { return m_animation.Get(); }

void CurrencyStreamController::Initialise(CurrencyStreamMono& model) {
    m_model = model;
    m_defaultParent = model.Object().Parent().Get();
}

CurrencyStreamController& CurrencyStreamController::SetParent(engine::SceneObject& parent) {
    m_model->Object().SetParent(&parent, engine::Keep::Local);
    return *this;
}

CurrencyStreamController& CurrencyStreamController::SetForward(const glm::vec3& forward) {
    m_model->Object().LookAlong(forward);
    return *this;
}

CurrencyStreamController& CurrencyStreamController::AddTween(std::unique_ptr<Vector3Tween> tween) {
    m_tweens.push_back(std::move(tween));
    return *this;
}

void CurrencyStreamController::Start(float delay) {
    m_time = -delay;
    m_screenAtStart = ScreenSize();
    m_parentAtStart = m_model->Object().Parent()->Position();
    m_fsm.ForceState(States::Activating);
}

void CurrencyStreamController::Update(float seconds) {
    if (IsGone()) {
        if (!m_fsm.IsInState(States::Inactive)) m_fsm.ForceState(States::Deactivating);
        m_fsm.ForceState(States::Inactive);
    } else if (m_fsm.IsInState(States::Activating)) {
        m_time += seconds;
        if (m_time >= 0) m_fsm.ForceState(States::Active);
    } else if (m_fsm.IsInState(States::Active)) {
        m_time += seconds;
        Fly();
    } else if (m_fsm.IsInState(States::Deactivating) && !IsAnimating()) {
        m_fsm.ForceState(States::Inactive);
    }
}

void CurrencyStreamController::Fly() {
    ApplyTweens(m_time);
    const bool isThere = std::all_of(m_tweens.begin(), m_tweens.end(), [this](const auto& tween) { return m_time >= tween->Duration(); });
    if (isThere) m_fsm.ForceState(States::Deactivating);
}

glm::ivec2 CurrencyStreamController::ScreenSize() const { return m_model->GetEngine().GetScreen().Size(); }

void CurrencyStreamController::ApplyTweens(float seconds) {
    engine::SceneObject& icon = m_model->Object();
    // If the phone was unfolded during the flight, the whole way is shifted by as much as its end has moved.
    const glm::vec3 moved = ScreenSize() == m_screenAtStart ? glm::vec3(0) : icon.Parent()->Position() - m_parentAtStart;
    for (const auto& tween : m_tweens) {
        const std::optional<glm::vec3> value = tween->At(seconds, icon.Position() - moved);
        if (!value) continue;
        switch (tween->Id()) {
            case EngineTransformTweenIds::Scale: icon.SetLocalScale(*value); break;
            case EngineTransformTweenIds::Rotation: icon.SetEuler(*value); break;
            case EngineTransformTweenIds::Position: icon.SetPosition(*value + moved); break;
        }
    }
}

bool CurrencyStreamController::IsAnimating() const {
    const auto animation = m_model ? m_model->Animation() : nullptr;
    return animation && animation->IsActiveAndEnabled() && animation->IsPlaying();
}

// The icon is first seen where its way begins. It stands there before the template's events run: they may start its clips.
void CurrencyStreamController::OnStateEntered(States state) {
    if (state == States::Active) {
        m_model->Object().SetActive(true);
        ApplyTweens(0);
    }
    if (m_model) {
        for (const CurrencyStreamStateChangeEvent& event : m_model->StateChangeEvents()) {
            if (event.state == state) event.engineEvent.Raise();
        }
    }
    if (state == States::Deactivating) ReachedDestination.Raise();
    if (state == States::Inactive && m_model) m_model->Object().SetActive(false);
}

void CurrencyStreamController::DerivedOnPooledItemReset() {
    m_fsm.ForceState(States::Inactive);
    m_tweens.clear();
    if (!m_model) return;
    if (const auto animation = m_model->Animation()) animation->SkipCurrentState();
    m_model->Object().SetParent(m_defaultParent.Get(), engine::Keep::Local);
}

}  // namespace presentation
