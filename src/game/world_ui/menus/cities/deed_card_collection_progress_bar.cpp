#include "game/world_ui/menus/cities/deed_card_collection_progress_bar.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/scene/transform_utils.h"

namespace presentation {

namespace {

const engine::Registered<PropertyGroupLevelMono> s_propertyGroupLevel;
const engine::Registered<DeedCardCollectionProgressBarMono> s_deedCardCollectionProgressBar;

}  // namespace

void PropertyGroupLevelMono::Describe(engine::Fields& f) {
    f("PropertyGroupLevelImage", m_propertyGroupLevelImage)("PropertyGroupLevelSprites", m_propertyGroupLevelSprites);
}

void PropertyGroupLevelMono::SetPropertyGroupLevel(int level) {
    m_propertyGroupLevelImage->SetSprite(m_propertyGroupLevelSprites[static_cast<std::size_t>(level)]);
}

void DeedCardCollectionProgressBarMono::Describe(engine::Fields& f) {
    ProgressBarMono::Describe(f);
    f("MarkerInstances", m_markerInstances)("PropertyGroupLevelEndCapContainer", m_propertyGroupLevelEndCapContainer);
    f("PropertyGroupLevelEndCap", m_propertyGroupLevelEndCap);
}

void DeedCardCollectionProgressBarMono::ShowLevels(int maxPropertyGroupLevels) {
    for (int level = 0; level < m_markerInstances.Count(); ++level) {
        PropertyGroupLevelMono& marker = *m_markerInstances[static_cast<std::size_t>(level)];
        const bool isShown = level < maxPropertyGroupLevels - 1;
        marker.Object().SetActive(isShown);
        if (!isShown) continue;
        marker.SetPropertyGroupLevel(level);
        const float share = static_cast<float>(level + 1) / static_cast<float>(maxPropertyGroupLevels);
        foundation::TransformUtils::SetAnchors(marker.Object(), {share, 0}, {share, 0});
    }
    if (!m_endCap) {
        auto& endCap = Object().GetStage().Create(*m_propertyGroupLevelEndCap, &*m_propertyGroupLevelEndCapContainer);
        m_endCap = endCap.Find<PropertyGroupLevelMono>().Get();
    }
    m_endCap->SetPropertyGroupLevel(maxPropertyGroupLevels - 1);
}

void DeedCardCollectionProgressBarView::Init() {
    if (auto* bar = dynamic_cast<DeedCardCollectionProgressBarMono*>(&Mono())) bar->ShowLevels(m_maxPropertyGroupLevels);
}

}  // namespace presentation
