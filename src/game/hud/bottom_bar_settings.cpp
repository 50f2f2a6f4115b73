#include "game/hud/bottom_bar_settings.h"

#include <utility>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "game/hud/bottom_bar_layout.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/widgets/notifications.h"
#include "kit/presentation/hud_widgets/unread_message_badge.h"
#include "kit/presentation/layout/layout_group_companion_mono.h"

namespace hud {

namespace {
const engine::Registered<WorldHUDBottomBarTab> s_bottomBarTab;
const engine::Registered<WorldHUDBottomBarSettings> s_bottomBarSettings;
}  // namespace

void ThemeableSprite::Describe(engine::Fields& f) { f("Regular", Regular)("EoC", EoC); }

void ThemeableMasklessUIImage::Refresh(bool isInEndOfContent) const { Image->SetSprite(Sprite.Get(isInEndOfContent)); }

void ThemeableMasklessUIImage::Describe(engine::Fields& f) { f("Image", Image)("Sprite", Sprite); }

void TabPositionSettings::Describe(engine::Fields& f) {
    f("RootTransform", RootTransform)("IconTransform", IconTransform)("LabelTransform", LabelTransform);
}

void WorldHUDBottomBarTab::Describe(engine::Fields& f) {
    f("FiButton", m_fiButton)("Button", m_button)("Image", m_image)("Icon", m_icon)("Label", m_label);
    f("TabId", m_tabId)("NotificationBadge", m_notificationBadge);
}

void WorldHUDBottomBarTab::OnCreated() { m_button->Clicked().Add(this, &WorldHUDBottomBarTab::OnClicked); }

std::string WorldHUDBottomBarTab::InputName() const { return m_fiButton->Name(); }

const std::shared_ptr<engine::Sprite>& WorldHUDBottomBarTab::Artwork() const { return m_image->GetSprite(); }

void WorldHUDBottomBarTab::SetArtwork(std::shared_ptr<engine::Sprite> sprite) { m_image->SetSprite(std::move(sprite)); }

void WorldHUDBottomBarTab::SetLabelVisibility(bool isVisible) { m_label->Object().SetActive(isVisible); }

void WorldHUDBottomBarTab::Place(const TabPositionSettings& from, const TabPositionSettings& to, float progress) {
    presentation::RectPositionData::Apply(from.RootTransform, to.RootTransform, Object(), progress);
    presentation::RectPositionData::Apply(from.IconTransform, to.IconTransform, *m_icon, progress);
    presentation::RectPositionData::Apply(from.LabelTransform, to.LabelTransform, m_label->Object(), progress);
}

void WorldHUDBottomBarTab::SetWidth(float width) { foundation::TransformUtils::SetWidth(Object(), width); }

void WorldHUDBottomBarTab::SetNotificationEvaluator(std::shared_ptr<framework::INotificationEvaluator> evaluator) {
    if (m_notificationEvaluator)
        m_notificationEvaluator->NotificationsCountChanged.Remove(this, &WorldHUDBottomBarTab::SetNotificationsOnTab);
    m_notificationEvaluator = std::move(evaluator);
    if (!m_notificationEvaluator) return;
    m_notificationEvaluator->NotificationsCountChanged.Add(this, &WorldHUDBottomBarTab::SetNotificationsOnTab);
    // An error in the badge is only logged, so that the player still has the bar.
    engine::Guarded("The badge of " + TabId(), [this] { SetNotificationsOnTab(m_notificationEvaluator->GetPendingNotificationsCount()); });
}

void WorldHUDBottomBarTab::SetNotificationsOnTab(int count) {
    if (!m_notificationBadge) return;
    m_notificationBadge->SetImageActive(count > 0);
    m_notificationBadge->SetAmountLabel(std::to_string(count));
}

void WorldHUDBottomBarSettings::Describe(engine::Fields& f) {
    f("BarTransform", BarTransform)("SelectedSprite", SelectedSprite)("NormalSprite", NormalSprite);
    f("Selected", Selected)("Normal", Normal)("SelectionSwapDuration", SelectionSwapDuration)("Tabs", Tabs);
    f("LayoutGroupCompanion", LayoutGroupCompanion)("LayoutGroup", LayoutGroup)("ThemeableMasklessUIImages", ThemeableMasklessUIImages);
}

}  // namespace hud
