#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "match3/views/bridge/entity_view_mono.h"

namespace engine {
class Template;
}

namespace match3 {

class MatchLife;

// An entity's picture in the scene. It hands each output to the scene only when its value may have changed.
class MonoBasedEntityView : public IEntityView {
public:
    MonoBasedEntityView(EntityViewMono& mono, Maybe<MatchGameSceneEffectsMono> sceneEffects);

    // The view's object; none when the view has been destroyed.
    Maybe<engine::SceneObject> GameObject() const;

    Maybe<EVDMAdditiveVector3> Position() override { return Get(m_position); }
    Maybe<EVDMMultiplicativeVector3> Scale() override { return Get(m_scale); }
    Maybe<EVDMFloat> Angle() override { return Get(m_angle); }
    Maybe<EVDMAnimation> Animation() override { return Get(m_animation); }
    Maybe<EVDMColor> Color() override { return Get(m_color); }
    Maybe<EVDMLayer> Layer() override { return Get(m_layer); }
    Maybe<EVDMInt> Order() override { return Get(m_order); }
    Maybe<EVDMText> Text() override { return Get(m_text); }

    Maybe<IViewLayerProvider> LayerProvider() override;
    Maybe<IMatchGameSceneEffects> SceneEffects() override;

    void SetShadowVisibility(bool visible) override;
    void SetShadowAnimation(std::string_view key) override;
    void SetShadowHeight(Number height) override;
    void ProcessMessage(std::string_view message) override;

    std::vector<std::string> GetNodeKeys() const override;
    Maybe<IEntityViewParentNode> TryGetNode(std::string_view key) override;
    Maybe<IEntityViewParentNode> Parent() const override { return m_parent; }
    bool TrySetParent(Maybe<IEntityViewParentNode> parent) override;

    void Update(Number dt) override;
    void Destroy() override;

protected:
    void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override;

private:
    template <class Mixer>
    static Maybe<Mixer> Get(std::optional<Mixer>& mixer) {
        return mixer ? &*mixer : nullptr;
    }

    engine::Ref<EntityViewMono> m_mono;
    Maybe<IEntityViewParentNode> m_parent;
    std::optional<EVDMAdditiveVector3> m_position;
    std::optional<EVDMMultiplicativeVector3> m_scale;
    std::optional<EVDMFloat> m_angle;
    std::optional<EVDMAnimation> m_animation;
    std::optional<EVDMColor> m_color;
    std::optional<EVDMLayer> m_layer;
    std::optional<EVDMInt> m_order;
    std::optional<EVDMText> m_text;
};

// Makes views from templates in "Match/Views/", by the name that the type of entity gives. Each is loaded once a match.
class EntityViewFactory : public IEntityViewFactory {
public:
    EntityViewFactory(MatchLife& match, MatchGameSceneEffectsMono& sceneEffects) : m_match(match), m_sceneEffects(sceneEffects) {}

    Maybe<IEntityView> TryCreateEntityView(const EntitySpecification& specification) override;
    void CacheEntityView(const EntitySpecification& specification) override;

private:
    // The view of entities whose own template is missing.
    static constexpr const char* k_fallbackView = "EntityViewMono";

    std::shared_ptr<engine::Template> FindTemplate(const EntitySpecification& specification);
    std::shared_ptr<engine::Template> TryGetOrLoadViewPrefab(const std::string& name);

    MatchLife& m_match;
    MatchGameSceneEffectsMono& m_sceneEffects;
    engine::OrderedMap<std::string, std::shared_ptr<engine::Template>> m_cachedViewPrefabs;
};

}  // namespace match3
