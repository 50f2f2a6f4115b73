#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace presentation {

// Shows the shard that lies on the other side of a trade.
class TradeShardGhostViewMono : public engine::Component {
public:
    void Darken();
    void Hide();
    void DestroyView();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_darkeningLayer;
};

}  // namespace presentation
