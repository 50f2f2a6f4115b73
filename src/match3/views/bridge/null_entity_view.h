#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/match_life.h"
#include "match3/specials/pieces/special_views.h"
#include "match3/views/bridge/entity_view.h"

namespace engine {
class Assets;
}

namespace match3 {

// A view without a picture, for matches that nobody watches: the logic finds all outputs and waits for its animations as
// it would on the screen.
class NullEntityView : public IEntityView {
public:
    explicit NullEntityView(std::vector<engine::Living*> components = {}) : m_components(std::move(components)) {}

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
    void SetShadowHeight(Number) override {}
    void ProcessMessage(std::string_view) override {}
    std::vector<std::string> GetNodeKeys() const override { return {}; }
    Maybe<IEntityViewParentNode> TryGetNode(std::string_view) override { return {}; }
    Maybe<IEntityViewParentNode> Parent() const override { return {}; }
    bool TrySetParent(Maybe<IEntityViewParentNode>) override { return false; }

    void Update(Number) override {
        const auto mix = [](auto&... mixers) { ((mixers.NeedsUpdate() ? mixers.Update() : void()), ...); };
        mix(m_position, m_scale, m_angle, m_animation, m_color, m_layer, m_order, m_text);
    }
    void Destroy() override {}
    bool HasPicture() const override { return false; }

protected:
    void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override {
        for (engine::Living* component : m_components) {
            if (!visitor(*component)) return;
        }
    }

private:
    std::vector<engine::Living*> m_components;
    EVDMAdditiveVector3 m_position;
    EVDMMultiplicativeVector3 m_scale;
    EVDMFloat m_angle;
    EVDMAnimation m_animation;
    EVDMColor m_color;
    EVDMLayer m_layer;
    EVDMInt m_order;
    EVDMText m_text;
};

// Makes views without a picture, with those components of their templates that the rules ask for.
class NullEntityViewFactory : public IEntityViewFactory {
public:
    explicit NullEntityViewFactory(MatchLife& match, Maybe<engine::Assets> assets = {}) : m_match(match), m_assets(assets) {}

    Maybe<IEntityView> TryCreateEntityView(const EntitySpecification& specification) override;
    void CacheEntityView(const EntitySpecification&) override {}

private:
    using Components = std::vector<engine::Living*>;

    Components MakeComponents(const std::string& viewType);

    MatchLife& m_match;
    Maybe<engine::Assets> m_assets;
    engine::OrderedMap<std::string, Components> m_components;  // by type of view
    // lets colour bombs reach their target pieces at once, as there are no beams
    InstantTargetEntityHandler m_targetHandler;
};

}  // namespace match3
