#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "services/inventory/items.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace account {
class GameAccountInventory;
}

namespace engine {
class CanvasGroup;
class ClipPlayer;
class Image;
class Sprite;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// One thing that a win pays: its picture, and how much. When the player has as much of it as he can hold, it shows as full.
class LevelEntryRewardPanelEntryMono : public engine::Component {
public:
    void Show(const std::shared_ptr<engine::Sprite>& sprite, const std::string& text, bool isFull);
    void Hide();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_fullPanel;
    engine::Ref<engine::SceneObject> m_normalPanel;
    engine::List<engine::Ref<engine::Image>> m_iconImages;
    engine::Ref<foundation::LocalisedTextLabel> m_label;
};

// Tells what the panel is about when the player taps it.
class LevelEntryRewardMessagePopupMono : public engine::Component {
public:
    void ShowMessagePopup();
    void HideMessagePopup();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_messagesPopupAnimation;
    engine::Ref<engine::CanvasGroup> m_messagesPopupCanvasGroup;
};

// What winning the level would bring, in the popups before it and after it was lost.
class LevelEntryRewardPanelMono : public engine::Component {
public:
    // Shows the first rewards: as many as the panel has places, except those that have no picture.
    void RefreshRewards(const engine::List<inventory::ItemPtr>& rewards, const account::GameAccountInventory& inventory);
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<LevelEntryRewardPanelEntryMono>> m_entryMonos;
    engine::Ref<LevelEntryRewardMessagePopupMono> m_rewardMessagePopupMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
};

}  // namespace match_scene
