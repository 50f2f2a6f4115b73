#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"

namespace engine {
class Image;
class Sprite;
class Template;
}  // namespace engine

namespace presentation {

// Shows one level of a group of properties: a mark on the bar, or its end.
class PropertyGroupLevelMono : public engine::Component {
public:
    // Levels count from 0.
    void SetPropertyGroupLevel(int level);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_propertyGroupLevelImage;
    engine::List<std::shared_ptr<engine::Sprite>> m_propertyGroupLevelSprites;
};

// Puts a mark on a progress bar for each level but the last, at even distances, and the last one's picture at its end.
class DeedCardCollectionProgressBarMono : public ProgressBarMono {
public:
    // The template needs as many marks as there are levels before the last.
    void ShowLevels(int maxPropertyGroupLevels);
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<PropertyGroupLevelMono>> m_markerInstances;
    engine::Ref<engine::SceneObject> m_propertyGroupLevelEndCapContainer;
    engine::Shared<engine::Template> m_propertyGroupLevelEndCap;
    engine::Ref<PropertyGroupLevelMono> m_endCap;
};

// Shows how far a collection of deed cards is towards the levels of its group of properties.
class DeedCardCollectionProgressBarView : public ProgressBarView {
public:
    DeedCardCollectionProgressBarView(engine::Maybe<foundation::LocalisationManager> localisationManager, ProgressBarMono& mono,
                                      int maxPropertyGroupLevels)
        : ProgressBarView(localisationManager, mono), m_maxPropertyGroupLevels(maxPropertyGroupLevels) {}

    // Shows the levels, on a bar that has marks for them.
    void Init();

private:
    const int m_maxPropertyGroupLevels;
};

}  // namespace presentation
