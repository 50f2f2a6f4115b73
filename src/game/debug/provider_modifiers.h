#pragma once

#include "kit/debug/debug_value_items.h"
#include "rules/account/facets/game_account_inventory.h"

namespace account {
class PlayerLivesService;
}

namespace events {
class Event;
}

// What testers' rows can show and change. All of it is real: the account and the events save it as if it had been earned.
namespace debug {

class DebugInventoryTypeIntProviderModifier : public IDebugQuantityProviderModifier<int> {
public:
    DebugInventoryTypeIntProviderModifier(account::GameAccountInventory& inventory, account::InventoryTypeEnum type)
        : m_inventory(inventory), m_type(type) {}

    int GetQuantity() override { return m_inventory->GetQuantity(m_type); }
    // Adds to the quantity. A tester may take away more than there is, and leave a negative quantity.
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<account::GameAccountInventory> m_inventory;
    const account::InventoryTypeEnum m_type;
};

// Changes until when the player has an inventory type without limit, in steps of seconds.
class DebugInventoryTypeDateTimeProviderModifier : public IDebugQuantityProviderModifier<engine::DateTime> {
public:
    DebugInventoryTypeDateTimeProviderModifier(account::GameAccountInventory& inventory, account::InventoryTypeEnum type)
        : m_inventory(inventory), m_type(type) {}

    engine::DateTime GetQuantity() override;
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<account::GameAccountInventory> m_inventory;
    const account::InventoryTypeEnum m_type;
};

class DebugLivesProviderModifier : public IDebugQuantityProviderModifier<int> {
public:
    DebugLivesProviderModifier(account::GameAccountInventory& inventory, account::PlayerLivesService& livesService)
        : m_inventory(inventory), m_livesService(livesService) {}

    int GetQuantity() override { return m_inventory->GetQuantity(account::InventoryTypeEnum::Lives); }
    // Spends lives one by one, as levels do. Of very many lives, all but the last ones go at once.
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<account::GameAccountInventory> m_inventory;
    account::PlayerLivesService& m_livesService;
};

// Changes how much an event has collected.
class DebugEventQuantityProviderModifier : public IDebugQuantityProviderModifier<int> {
public:
    DebugEventQuantityProviderModifier(events::Event& event, std::string collectableId);

    // How much the event has collected; the lowest int for what it doesn't collect.
    int GetQuantity() override;
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<events::Event> m_event;
    const std::string m_collectableId;
};

}  // namespace debug
