/*
 * Links the outputs that an entity's logic sets to an object in the scene. A view holds a mixer
 * for each output that its template can show, and Update hands the mixed values on to the
 * components. The object can go before the view does, so methods check m_mono first and then do
 * nothing or answer with none. The factory finds the template for a specification, keeps it for
 * later views and wraps each object made from it.
 */
#include "match3/views/bridge/mono_based_entity_view.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/session/view_choice_settings.h"
#include "match3/views/bridge/scene_effects.h"

namespace match3 {

namespace {

// Skips an output that the template lacks or whose mixer has nothing new. The mixer is updated
// before its value is read, so that show gets the new mix.
template <class Mixer, class Show>
void Refresh(std::optional<Mixer>& mixer, Show&& show) {
    if (!mixer || !mixer->NeedsUpdate()) return;
    mixer->Update();
    show(mixer->CurrentValue());
}

}  // namespace

// Setup comes first because it finds the components that the checks below ask for. A mixer exists
// just when its output does, and Update relies on this when it uses an output without a check. The
// nodes learn their view last, when all mixers are in place.
MonoBasedEntityView::MonoBasedEntityView(EntityViewMono& mono, Maybe<MatchGameSceneEffectsMono> sceneEffects) : m_mono(mono) {
    mono.Setup(sceneEffects);
    if (mono.Position()) m_position.emplace();
    if (mono.Scale()) m_scale.emplace();
    if (mono.Angle()) m_angle.emplace();
    if (mono.MainAnimation()) m_animation.emplace();
    if (mono.Color()) m_color.emplace();
    if (mono.Layer()) m_layer.emplace();
    if (mono.Order()) m_order.emplace();
    if (mono.Text()) m_text.emplace();
    for (const auto& node : mono.Nodes()) node->Init(*this);
}

Maybe<engine::SceneObject> MonoBasedEntityView::GameObject() const { return m_mono ? &m_mono->Object() : nullptr; }

Maybe<IViewLayerProvider> MonoBasedEntityView::LayerProvider() {
    const Maybe<MatchGameSceneEffectsMono> effects = m_mono ? m_mono->SceneEffects() : nullptr;
    return effects ? effects->ViewLayerProvider() : Maybe<IViewLayerProvider>();
}

Maybe<IMatchGameSceneEffects> MonoBasedEntityView::SceneEffects() { return m_mono ? m_mono->SceneEffects() : nullptr; }

void MonoBasedEntityView::SetShadowVisibility(bool visible) {
    if (m_mono && m_mono->ShadowGameObject()) m_mono->ShadowGameObject()->SetActive(visible);
}

void MonoBasedEntityView::SetShadowAnimation(std::string_view key) {
    if (!m_mono || !m_mono->ShadowGameObject()) return;
    if (const auto player = m_mono->ShadowGameObject()->Find<presentation::AnimationFSMMono>()) player->GoToState(key);
}

void MonoBasedEntityView::SetShadowHeight(Number height) {
    if (!m_mono || !m_mono->ShadowGameObject()) return;
    SceneObject& shadow = *m_mono->ShadowGameObject();
    // Only y is the height; x and z keep their values.
    shadow.SetLocalPosition({shadow.LocalPosition().x, height, shadow.LocalPosition().z});
}

void MonoBasedEntityView::ProcessMessage(std::string_view message) {
    if (m_mono) m_mono->ProcessMessage(message);
}

std::vector<std::string> MonoBasedEntityView::GetNodeKeys() const {
    std::vector<std::string> keys;
    if (!m_mono) return keys;
    for (const auto& node : m_mono->Nodes()) keys.push_back(node->Name());
    return keys;
}

Maybe<IEntityViewParentNode> MonoBasedEntityView::TryGetNode(std::string_view key) {
    if (!m_mono) return {};
    // When nodes share a name the first one wins, though GetNodeKeys lists the name once for each
    // of them.
    for (const auto& node : m_mono->Nodes()) {
        if (node->Name() == key) return node.Get();
    }
    return {};
}

// The old node must let the view go before the new one takes it; if it refuses, m_parent stays and
// the answer is false. Without a new parent the view is only detached, which counts as success.
bool MonoBasedEntityView::TrySetParent(Maybe<IEntityViewParentNode> parent) {
    if (m_parent && !m_parent->TryRemoveChild(*this)) return false;
    m_parent = parent;
    return !parent || parent->TryAddChild(*this);
}

void MonoBasedEntityView::Update(Number) {
    EntityViewMono* const mono = m_mono.Get();
    if (!mono) return;
    Refresh(m_position, [mono](const NumberVector3& position) { mono->Position()->UpdatePosition(position); });
    Refresh(m_angle, [mono](float angle) { mono->Angle()->UpdateAngle(angle); });
    Refresh(m_scale, [mono](const NumberVector3& scale) { mono->Scale()->UpdateScale(scale); });
    Refresh(m_color, [mono](const engine::Colour& colour) { mono->Color()->UpdateColor(colour); });
    Refresh(m_animation, [mono](Maybe<EntityViewAnimationInstance> instance) { mono->MainAnimation()->UpdateAnimation(instance); });
    Refresh(m_layer, [mono](Maybe<IViewLayer> layer) { mono->Layer()->UpdateLayer(layer); });
    Refresh(m_order, [mono](int order) { mono->Order()->UpdateOrder(order); });
    Refresh(m_text, [mono](const std::string& text) { mono->Text()->UpdateText(text); });
}

// Removes the object from the scene but not this view, which may still be called afterwards.
void MonoBasedEntityView::Destroy() {
    if (m_mono) m_mono->Object().Destroy();
}

void MonoBasedEntityView::VisitComponents(const std::function<bool(engine::Living&)>& visitor) {
    if (!m_mono) return;
    for (const auto& component : m_mono->Object().Components()) {
        if (!visitor(*component)) return;
    }
}

Maybe<IEntityView> EntityViewFactory::TryCreateEntityView(const EntitySpecification& specification) {
    const auto found = FindTemplate(specification);
    if (!found) return {};
    engine::SceneObject& object = m_sceneEffects.Object().GetStage().Create(*found);
    const auto mono = object.Find<EntityViewMono>();
    if (!mono) foundation::LogUtils::ErrorLog("evm = null");
    return m_match.New<MonoBasedEntityView>(*mono, m_sceneEffects);
}

void EntityViewFactory::CacheEntityView(const EntitySpecification& specification) { FindTemplate(specification); }

std::shared_ptr<engine::Template> EntityViewFactory::FindTemplate(const EntitySpecification& specification) {
    if (!specification.view) return nullptr;
    std::string name = specification.view->type;
    const auto* choice = dynamic_cast<const RandomViewSelectionProxySO*>(specification.view->settings.get());
    // An empty list of choices leaves the type's own name in use. Otherwise each call draws anew,
    // so two entities of one type can look different, and CacheEntityView takes a draw too.
    if (choice && !choice->ViewTypes().empty()) {
        engine::Random& random = m_sceneEffects.GetEngine().Random();
        name = random.Choose(choice->ViewTypes());
    }
    const auto found = TryGetOrLoadViewPrefab(name);
    // A type "Box" without a template at "Match/Views/Box" gets "Match/Views/EntityViewMono"
    // instead.
    return found ? found : TryGetOrLoadViewPrefab(k_fallbackView);
}

std::shared_ptr<engine::Template> EntityViewFactory::TryGetOrLoadViewPrefab(const std::string& name) {
    if (const auto* known = m_cachedViewPrefabs.Find(name)) return *known;
    auto loaded = m_sceneEffects.GetEngine().GetAssets().Load<engine::Template>("Match/Views/" + name);
    // A failed load isn't kept, so the next request for that name asks the assets again.
    if (loaded) m_cachedViewPrefabs.Set(name, loaded);
    return loaded;
}

}  // namespace match3
