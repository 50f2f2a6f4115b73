#pragma once

#include "kit/framework/flow/flow_input.h"
#include "rules/account/facets/game_account_inventory.h"

namespace engine {
class Label;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {
class MatchGameBoostUnlockService;
}

namespace presentation {
class AnimationFSMMono;
class GameLocalisationService;
}  // namespace presentation

namespace world_ui {

// One kind of boost that the player may take along into the next level. Boosts that are without end for a while come along by themselves.
class PreGameBoost : public engine::Living {
public:
    enum class ReturnEnum { Ok, NotEnough, Locked, InfiniteCannotBeToggled };

    PreGameBoost(const account::GameAccountInventory& inventory, account::PreGameBoostType type,
                 match_scene::MatchGameBoostUnlockService& unlocks, bool isForSale);

    account::InventoryTypeEnum InventoryType() const { return static_cast<account::InventoryTypeEnum>(m_type); }
    bool Selected() const { return m_selected || TimedUnlimited(); }
    bool Locked() const { return m_locked && !TimedUnlimited(); }
    int Quantity() const { return m_inventory.GetQuantity(InventoryType()); }
    bool CanBeBought() const { return m_isForSale && Quantity() == 0 && !TimedUnlimited(); }
    bool TimedUnlimited() const { return m_inventory.IsWithoutEnd(InventoryType()); }
    engine::TimeSpan GetUnlimitedTimeRemaining() const;
    // The level that opens the boost.
    int GetBoostUnlockLevel() const;

    ReturnEnum TrySelect();
    ReturnEnum TryToggle();
    void Unselect() { m_selected = false; }

    // Has a locked boost's button say when it unlocks: once for each tap.
    void InvokeLockedTooltip() { m_showLockedTooltip = m_locked; }
    bool TakeLockedTooltip() { return std::exchange(m_showLockedTooltip, false); }

private:
    const account::GameAccountInventory& m_inventory;
    const account::PreGameBoostType m_type;
    match_scene::MatchGameBoostUnlockService& m_unlocks;
    const bool m_isForSale;
    bool m_locked = false;
    bool m_selected = false;  // the player has chosen to take the boost along, and pays for it
    bool m_showLockedTooltip = false;
};

// The boost's button in a popup.
class PreGameBoostButtonMono : public engine::Component, public engine::IUpdated {
public:
    account::PreGameBoostType PreGameBoostType() const { return m_preGameBoostType; }
    void SetPreGameBoost(PreGameBoost& boost, const presentation::GameLocalisationService& texts) {
        m_preGameBoost = boost;
        m_texts = texts;
    }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void ShowState(const PreGameBoost& boost);
    void ShowLockedTooltip(const PreGameBoost& boost);

    account::PreGameBoostType m_preGameBoostType{};
    engine::Ref<engine::SceneObject> m_buttonTopUnselected, m_buttonTopSelected, m_buttonTopLocked;
    engine::Ref<engine::SceneObject> m_notification, m_plusButton, m_checkNotification, m_infiniteNotificationTimer;
    engine::Ref<engine::Label> m_quantityText, m_timerText;
    engine::Ref<presentation::AnimationFSMMono> m_lockedTooltipAnimation;
    engine::Ref<foundation::LocalisedTextLabel> m_lockedTooltipText;
    std::string m_lockedTooltipLocKey;
    std::string m_lockedTooltipAnimationState;
    engine::Ref<PreGameBoost> m_preGameBoost;
    engine::Maybe<const presentation::GameLocalisationService> m_texts;
};

// Tells the popup which boost was tapped.
class FIPreGameBoostBtn : public framework::FIButton {
public:
    class FIPreGameBoostButtonMessage : public framework::InputFlowMessage {
    public:
        explicit FIPreGameBoostButtonMessage(FIPreGameBoostBtn& button)
            : InputFlowMessage(button), m_preGameBoostType(button.m_preGameBoostType) {}
        account::PreGameBoostType PreGameBoostType() const { return m_preGameBoostType; }

    private:
        const account::PreGameBoostType m_preGameBoostType;
    };

    void OnPressed() override;
    void Describe(engine::Fields& f) override;

private:
    account::PreGameBoostType m_preGameBoostType{};
};

}  // namespace world_ui
