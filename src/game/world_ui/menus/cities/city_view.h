#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

namespace board {
struct CityCollectionInfo;
}

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class DeedCardCollectionProgressBarMono;
}

namespace world_ui {

// The card of one city: in colour once the player has been there, grey before.
class CityViewMono : public engine::Component {
public:
    enum class State { ComingSoon, Locked, Active, Completed };

    void Init(int cityNumber, const board::CityCollectionInfo& city, State state, bool disableProgressBar);
    presentation::DeedCardCollectionProgressBarMono& DeedProgressBar() const { return *m_deedProgressBar; }

    void Describe(engine::Fields& f) override;

private:
    struct Face {
        engine::Ref<engine::SceneObject> RootPanel;
        engine::Ref<foundation::LocalisedTextLabel> CityNumberText, CityNameText;
        engine::Ref<engine::Image> CityImage;
        engine::Shared<engine::Sprite> DefaultCitySprite;

        void Describe(engine::Fields& f);
    };

    std::string m_cityNumberLocKey = "Info[City_Number]";
    Face m_normal, m_gray;
    engine::Ref<presentation::DeedCardCollectionProgressBarMono> m_deedProgressBar;
    engine::Ref<engine::SceneObject> m_completedPanel, m_comingSoonPanel, m_lockedPanel;
};

}  // namespace world_ui
