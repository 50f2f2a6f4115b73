#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/layout/rect_position_data.h"

namespace engine {
class Button;
class Image;
class Sprite;
}  // namespace engine
namespace foundation {
class LocalisedTextLabel;
}
namespace framework {
class FIButton;
class INotificationEvaluator;
}  // namespace framework
namespace presentation {
class LayoutGroupCompanionMono;
class UnreadMessageBadgeMono;
}  // namespace presentation

namespace hud {

class WorldHUDBottomBarLayout;

// A picture, and the one in its place for those who take part in the end of content.
struct ThemeableSprite {
    engine::Shared<engine::Sprite> Regular;
    engine::Shared<engine::Sprite> EoC;

    const std::shared_ptr<engine::Sprite>& Get(bool isInEndOfContent) const { return isInEndOfContent ? EoC : Regular; }
    bool Any(const std::shared_ptr<engine::Sprite>& sprite) const { return sprite == Regular || sprite == EoC; }
    void Describe(engine::Fields& f);
};

struct ThemeableMasklessUIImage {
    engine::Ref<engine::Image> Image;
    ThemeableSprite Sprite;

    void Refresh(bool isInEndOfContent) const;
    void Describe(engine::Fields& f);
};

// Where the parts of a tab stand.
struct TabPositionSettings {
    presentation::RectPositionData RootTransform, IconTransform, LabelTransform;

    void Describe(engine::Fields& f);
};

// One tab of the bar; the component stands on the tab's root.
class WorldHUDBottomBarTab : public engine::Component {
public:
    engine::Listeners<WorldHUDBottomBarTab&> Tapped;

    // The name of the tab's button, which is also the message that a tap on it sends.
    std::string InputName() const;
    // The key of the evaluator that counts for the tab's badge.
    const std::string& TabId() const { return m_tabId; }

    const std::shared_ptr<engine::Sprite>& Artwork() const;
    void SetArtwork(std::shared_ptr<engine::Sprite> sprite);
    void SetLabelVisibility(bool isVisible);
    // Puts the tab's parts so far on the way from one placement to the other, from 0 to 1.
    void Place(const TabPositionSettings& from, const TabPositionSettings& to, float progress);
    void SetWidth(float width);

    // Sets the evaluator that counts for the tab's badge, in place of the present one; none removes that.
    void SetNotificationEvaluator(std::shared_ptr<framework::INotificationEvaluator> evaluator);
    void SetNotificationsOnTab(int count);

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnClicked() { Tapped.Raise(*this); }

    engine::Ref<framework::FIButton> m_fiButton;
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_icon;
    engine::Ref<foundation::LocalisedTextLabel> m_label;
    std::string m_tabId;
    engine::Ref<presentation::UnreadMessageBadgeMono> m_notificationBadge;  // may be none
    std::shared_ptr<framework::INotificationEvaluator> m_notificationEvaluator;
};

// The bar as it stands in the scene. Exactly one tab begins with the selected artwork.
class WorldHUDBottomBarSettings : public engine::Component {
public:
    engine::Ref<engine::SceneObject> BarTransform;
    ThemeableSprite SelectedSprite, NormalSprite;
    TabPositionSettings Selected, Normal;
    float SelectionSwapDuration = 0;  // in seconds
    engine::List<engine::Ref<WorldHUDBottomBarTab>> Tabs;
    engine::Ref<presentation::LayoutGroupCompanionMono> LayoutGroupCompanion;
    engine::Ref<WorldHUDBottomBarLayout> LayoutGroup;
    engine::List<ThemeableMasklessUIImage> ThemeableMasklessUIImages;

    void Describe(engine::Fields& f) override;
};

}  // namespace hud
