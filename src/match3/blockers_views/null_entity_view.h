/*
 * Supplies entity views that show nothing but still carry working value channels, so that logic
 * which moves, scales or recolours an entity finds something to write to. The factory answers a
 * request with a new view made through the match and gives it a target handler that all its views
 * share. From then on the view's Update drives the channels, while everything that would need a
 * scene gives an empty answer or does nothing.
 */
#pragma once

#include "match3/blockers_views/entity_view.h"
#include "match3/core/match_life.h"
#include "match3/specials/special_views.h"

namespace match3 {

// A view without a picture, for matches that nobody watches: the logic finds all outputs and waits for its animations as
// it would on the screen.
class NullEntityView : public IEntityView {
public:
    // Without a component the view is still complete; VisitComponents then finds nothing to visit.
    explicit NullEntityView(Maybe<engine::Living> component = {}) : m_component(component) {}

    Maybe<EVDMAdditiveVector3> Position() override { return m_position; }
    Maybe<EVDMMultiplicativeVector3> Scale() override { return m_scale; }
    Maybe<EVDMFloat> Angle() override { return m_angle; }
    Maybe<EVDMAnimation> Animation() override { return m_animation; }
    Maybe<EVDMColor> Color() override { return m_color; }
    Maybe<EVDMLayer> Layer() override { return m_layer; }
    Maybe<EVDMInt> Order() override { return m_order; }
    Maybe<EVDMText> Text() override { return m_text; }

    Maybe<IViewLayerProvider> LayerProvider() override { return {}; }
    Maybe<IMatchGameSceneEffects> SceneEffects() override { return {}; }
    void SetShadowVisibility(bool) override {}
    void SetShadowAnimation(std::string_view) override {}
    void SetShadowPosition(NumberVector3) override {}
    void ProcessMessage(std::string_view) override {}
    std::vector<std::string> GetNodeKeys() const override { return {}; }
    Maybe<IEntityViewParentNode> TryGetNode(std::string_view) override { return {}; }
    Maybe<IEntityViewParentNode> Parent() const override { return {}; }
    // Refusing matches Parent, which is empty at all times, so no caller is told that an
    // attachment took place.
    bool TrySetParent(Maybe<IEntityViewParentNode>) override { return false; }

    void Update(Number) override {
        // The fold runs the mixers from left to right and updates just those that ask for it. The
        // time step is ignored here, as no channel is advanced by it.
        const auto mix = [](auto&... mixers) { ((mixers.NeedsUpdate() ? mixers.Update() : void()), ...); };
        mix(m_position, m_scale, m_angle, m_animation, m_color, m_layer, m_order, m_text);
    }
    void Destroy() override {}
    bool HasPicture() const override { return false; }

protected:
    void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override {
        // The visitor's answer can be dropped because there is at most one component, so no
        // further visit depends on it.
        if (m_component) visitor(*m_component);
    }

private:
    Maybe<engine::Living> m_component;
    EVDMAdditiveVector3 m_position;
    EVDMMultiplicativeVector3 m_scale;
    EVDMFloat m_angle;
    EVDMAnimation m_animation;
    EVDMColor m_color;
    EVDMLayer m_layer;
    EVDMInt m_order;
    EVDMText m_text;
};

class NullEntityViewFactory : public IEntityViewFactory {
public:
    explicit NullEntityViewFactory(MatchLife& match) : m_match(match) {}

    // The specification is ignored: whatever entity is asked for gets the same kind of view.
    Maybe<IEntityView> TryCreateEntityView(const EntitySpecification&) override { return m_match.New<NullEntityView>(m_targetHandler); }
    void CacheEntityView(const EntitySpecification&) override {}

private:
    // Held by reference, so the match must outlive the factory.
    MatchLife& m_match;
    InstantTargetEntityHandler m_targetHandler;  // so that colour bombs reach their pieces
};

}  // namespace match3
