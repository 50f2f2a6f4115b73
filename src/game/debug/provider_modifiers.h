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
    // A tester may take more than there is, and leave less than nothing.
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<account::GameAccountInventory> m_inventory;
    const account::InventoryTypeEnum m_type;
};

// Changes until when there is as much of a type as one likes, in seconds.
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
    // Spends each life by itself, as a level would; of very many the first ones in one go.
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<account::GameAccountInventory> m_inventory;
    account::PlayerLivesService& m_livesService;
};

// Changes how much an event has collected.
class DebugEventQuantityProviderModifier : public IDebugQuantityProviderModifier<int> {
public:
    DebugEventQuantityProviderModifier(events::Event& event, std::string collectableId);

    // The amount; the lowest number there is for what the event doesn't collect.
    int GetQuantity() override;
    void ModifyQuantity(int delta) override;

private:
    const engine::Ref<events::Event> m_event;
    const std::string m_collectableId;
};

}  // namespace debug
