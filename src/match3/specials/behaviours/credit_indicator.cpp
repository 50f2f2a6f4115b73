/*
 * Shows a rising or falling credit count that ends itself. Initialise attaches drivers for text,
 * animation and layer to the main view; Update then refreshes the text, moves the entity, steps
 * the animation and schedules the next update, until the animation's duration has been played.
 */
#include "match3/specials/behaviours/credit_indicator.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_position.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<CreditIndicatorBehaviourExtraProxySO> s_creditIndicator;

namespace {

constexpr const char* k_name = "CreditIndicator";
constexpr float k_priority = -100;

}  // namespace

void CreditIndicatorBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("InitialSpeed", initialSpeed)("Acceleration", acceleration)("HoldTime", holdTime)("Animation", animation)("Layer", layer);
}

CreditIndicatorBehaviourModule::CreditIndicatorBehaviourModule(IEntity& entity, const CreditIndicatorBehaviourExtraProxySO& settings)
    : EntityBehaviourModule(entity),
      m_settings(settings),
      m_textViewDriver("", true, 1, 0, 0, "+"),
      m_animation(settings.animation),
      m_animationViewDriver(k_name, true, 1, 1, k_priority, m_animation),
      m_layerViewDriver(k_name, true, 1, 1, k_priority, nullptr),
      m_speed(settings.initialSpeed) {
    m_animation.SetTimeRate(1);
}

void CreditIndicatorBehaviourModule::Initialise() {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view) return;
    if (view->Text()) view->Text()->AddDriver(m_textViewDriver);
    if (view->Animation()) view->Animation()->AddDriver(m_animationViewDriver);
    const auto layer = view->LayerProvider() ? view->LayerProvider()->GetLayer(m_settings.layer) : Maybe<IViewLayer>();
    if (!layer || !view->Layer()) return;
    // The driver was made without a layer, so it gets one before it joins the view.
    m_layerViewDriver.SetValue(layer);
    view->Layer()->AddDriver(m_layerViewDriver);
}

void CreditIndicatorBehaviourModule::UpdateText() {
    m_textViewDriver.SetValue(m_creditTaker ? "+" + std::to_string(m_creditTaker->Count()) : "+");
}

void CreditIndicatorBehaviourModule::Update() {
    UpdateText();
    m_speed += m_settings.acceleration * Delta();
    // Movement uses the full time step, so the entity keeps moving while the animation is held.
    Entity().Position().TrySetUnattachedPosition(Entity().Position().Position() + m_speed * Delta());
    const Number duration = m_settings.animation.Duration();
    Number step = Delta();
    if (m_hold && m_animation.Rate() > 0) {
        const Number holdAt = duration > 0 ? m_settings.holdTime / duration : 0;
        // Stops the animation exactly at the hold point. With duration 2 and hold time 0.5, holdAt
        // is 0.25; at progress 0.2 and rate 0.5 the step is at most 0.1.
        step = std::min(step, (holdAt - m_animation.Progress()) / m_animation.Rate());
    }
    m_animation.Update(step);
    // Counts played time, so a hold, where the step shrinks to 0, also puts off the end.
    m_time += step;
    if (m_time >= duration) TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::None);
    ScheduleUpdateNextFrame();
}

}  // namespace match3
