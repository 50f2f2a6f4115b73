#include "game/world/introductions/board_token_selection_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/input/collider.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/maths/easing_function.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/audio/audio_triggers.h"

namespace world {

namespace {

const engine::Registered<SelectableBoardTokenMono> s_selectableBoardTokenMono;
const engine::Registered<BoardTokenSelectionView> s_boardTokenSelectionView;

using WheelEase = foundation::EasingFunction::Ease;

constexpr engine::Colour k_noDarkening{0, 0, 0, 0};

}  // namespace

bool SelectableBoardTokenMono::IntersectsRay(const engine::Ray& ray) const { return m_collider->Cast(ray, 1000).has_value(); }

void SelectableBoardTokenMono::PlayAnimation(std::string_view name) const {
    if (m_animation) m_animation->GoToState(name);
}

void SelectableBoardTokenMono::Describe(engine::Fields& f) {
    f("Collider", m_collider)("Token", Token)("TokenKey", TokenKey)("Animation", m_animation);
}

void BoardTokenSelectionView::Init() {
    if (m_originalDarkenerColour) return;
    m_originalDarkenerColour = m_darkener->GetColour();
    for (const auto& token : m_selectableTokens) m_originalPositions.Add(token->Object().LocalPosition());
}

void BoardTokenSelectionView::Present() {
    Init();
    SetState(StateEnum::Presenting);
    UpdateState(0);
}

void BoardTokenSelectionView::SelectToken(SelectableBoardTokenMono& token) {
    m_selectedToken = token;
    SetState(StateEnum::Selecting);
    if (m_selectionAudioTrigger) m_selectionAudioTrigger->PlaySfx();
    BoardTokenSelectedEvent.Raise(token.TokenKey);
}

bool BoardTokenSelectionView::TryDebugSelectAToken() {
    if (m_selectedToken || m_state != StateEnum::Presented || !m_allowInteractions) return false;
    SelectToken(*m_selectableTokens[0]);
    return true;
}

void BoardTokenSelectionView::OnUpdate() {
    if (m_originalDarkenerColour) UpdateState(GetEngine().Time().Delta());
}

void BoardTokenSelectionView::SetState(StateEnum state) {
    m_state = state;
    m_newState = true;
}

bool BoardTokenSelectionView::IncreaseProgress(float deltaTime, float duration) {
    m_progress = duration > 0 ? std::min(m_progress + deltaTime / duration, 1.f) : 1;
    return m_progress == 1;
}

void BoardTokenSelectionView::Enter() {
    m_progress = 0;
    switch (m_state) {
        case StateEnum::Dismissed: Dismiss(); break;
        case StateEnum::Presenting:
            Object().SetActive(true);
            m_darkener->Object().SetActive(true);
            m_selectionParticleEffect->SetActive(false);
            break;
        case StateEnum::Presented: ShowWheel(1); break;
        case StateEnum::Selecting: m_selectedToken->PlayAnimation("Avatar_FTUESelection"); break;
        case StateEnum::Selected:
            for (const auto& token : m_selectableTokens) token->Object().SetActive(token == m_selectedToken);
            break;
        case StateEnum::Dispatching: {
            const engine::SceneObject& model = *m_selectedToken->Token;
            m_takeOff = {model.Position(), model.Rotation(), model.WorldScale().x};
            break;
        }
        case StateEnum::Complete:
            m_darkener->Object().SetActive(false);
            m_selectionParticleEffect->SetActive(false);
            break;
    }
}

void BoardTokenSelectionView::UpdateState(float deltaTime) {
    if (std::exchange(m_newState, false)) Enter();
    switch (m_state) {
        case StateEnum::Dismissed: break;
        case StateEnum::Presenting:
            if (IncreaseProgress(deltaTime, m_presentDuration)) SetState(StateEnum::Presented);
            ShowWheel(m_progress);
            break;
        case StateEnum::Presented: LookForTouch(); break;
        case StateEnum::Selecting:
            if (IncreaseProgress(deltaTime, m_selectDuration)) SetState(StateEnum::Selected);
            SingleOut();
            break;
        case StateEnum::Selected:
            if (IncreaseProgress(deltaTime, m_selectedDuration)) SetState(StateEnum::Dispatching);
            break;
        case StateEnum::Dispatching:
            if (IncreaseProgress(deltaTime, m_dispatchDuration)) SetState(StateEnum::Complete);
            Fly();
            if (m_state == StateEnum::Complete) BoardTokenDispatchedEvent.Raise(m_selectedToken->TokenKey);
            break;
        case StateEnum::Complete:
            m_selectedToken->Object().SetActive(false);
            SetState(StateEnum::Dismissed);
            break;
    }
}

void BoardTokenSelectionView::Dismiss() {
    for (const auto& token : m_selectableTokens) token->Object().SetActive(false);
    m_selectionWheelTransform->SetLocalPosition({0, 0, m_dismissedDistance});
    m_darkener->SetColour(k_noDarkening);
    Object().SetActive(false);
}

void BoardTokenSelectionView::ShowWheel(float share) {
    const float eased = share < 1 ? foundation::EasingFunction::Evaluate(WheelEase::EaseOutExpo, share) : 1;
    m_selectionWheelTransform->SetLocalPosition({0, 0, glm::mix(m_dismissedDistance, m_presentedDistance, eased)});
    m_darkener->SetColour(engine::Colour::Mix(k_noDarkening, *m_originalDarkenerColour, share));
    for (std::size_t place = 0; const auto& token : m_selectableTokens) {
        token->Object().SetActive(true);
        token->Object().SetLocalPosition(m_originalPositions[place++]);
        token->Object().SetLocalScale(glm::vec3(eased));
    }
}

void BoardTokenSelectionView::LookForTouch() {
    const engine::Input& input = GetEngine().GetInput();
    if (!m_allowInteractions || !input.DidPrimaryGoDown()) return;
    const engine::Ray ray = m_camera->ScreenRay(input.PrimaryPosition());
    const auto touched = std::ranges::find_if(m_selectableTokens, [&](const auto& token) { return token->IntersectsRay(ray); });
    if (touched != m_selectableTokens.end()) SelectToken(**touched);
}

void BoardTokenSelectionView::SingleOut() {
    m_selectionParticleEffect->SetActive(HasReached(m_selectParticleStartTime, m_selectDuration));
    const auto left = [this](WheelEase ease) { return 1 - foundation::EasingFunction::Evaluate(ease, m_progress); };
    for (std::size_t place = 0; place < m_selectableTokens.size(); ++place) {
        engine::SceneObject& token = m_selectableTokens[place]->Object();
        if (m_selectableTokens[place] == m_selectedToken) {
            token.SetLocalPosition(m_originalPositions[place] * left(WheelEase::EaseOutQuad));
        } else {
            token.SetLocalScale(glm::vec3(left(WheelEase::EaseOutExpo)));
        }
    }
}

void BoardTokenSelectionView::Fly() {
    const float fade = std::min(m_dispatchDarkenerFadeDuration, m_dispatchDuration);
    const float faded = fade > 0 ? std::min(m_progress * m_dispatchDuration / fade, 1.f) : 1;
    m_darkener->SetColour(engine::Colour::Mix(*m_originalDarkenerColour, k_noDarkening, faded));
    if (HasReached(m_dispatchParticleEndTime, m_dispatchDuration)) m_selectionParticleEffect->SetActive(false);

    engine::SceneObject& model = *m_selectedToken->Token;
    const float fall = foundation::EasingFunction::Evaluate(WheelEase::EaseInQuart, m_progress);
    model.SetPosition(glm::mix(m_takeOff.position, m_dispatchLocation->Position(), glm::vec3(m_progress, fall, m_progress)));
    model.SetRotation(glm::slerp(m_takeOff.rotation, m_dispatchLocation->Rotation(), m_progress));
    const float goal = m_takeOff.scale == 0 ? 1 : m_dispatchLocation->WorldScale().x / m_takeOff.scale;
    model.SetLocalScale(glm::vec3(glm::mix(1.f, goal, m_progress)));
}

void BoardTokenSelectionView::Describe(engine::Fields& f) {
    f("Camera", m_camera)("DismissedDistance", m_dismissedDistance)("PresentedDistance", m_presentedDistance);
    f("PresentDuration", m_presentDuration)("SelectDuration", m_selectDuration)("SelectParticleStartTime", m_selectParticleStartTime);
    f("SelectedDuration", m_selectedDuration)("DispatchDuration", m_dispatchDuration);
    f("DispatchDarkenerFadeDuration", m_dispatchDarkenerFadeDuration)("DispatchParticleEndTime", m_dispatchParticleEndTime);
    f("SelectionWheelTransform", m_selectionWheelTransform)("SelectableTokens", m_selectableTokens)("Darkener", m_darkener);
    f("SelectionParticleEffect", m_selectionParticleEffect)("DispatchLocation", m_dispatchLocation);
    f("SelectionAudioTrigger", m_selectionAudioTrigger);
}

}  // namespace world
