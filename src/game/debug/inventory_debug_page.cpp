#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/debug/provider_modifiers.h"
#include "game/events/core/game_brisa_event_service.h"
#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/event_service.h"

namespace debug {

namespace {

using account::InventoryTypeEnum;

// Shows and changes all quantities of the inventory, and until when the player has a type without limit.
class InventoryDebugPage : public DebugMenuPage {
public:
    // The rows are made anew each time, because another account may be active.
    void OnPageOpened() override {
        m_activeItems.Clear();
        const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
        m_inventory = app.GetService<account::GameAccountService>()->Account().Inventory();
        for (const InventoryTypeEnum type : engine::EnumValues<InventoryTypeEnum>()) {
            if (GetIsInventoryTypeUnlimited(type)) {
                CreateLivesInventoryDebugItem(type, *app.GetService<account::PlayerLivesService>());
            } else {
                CreateInventoryDebugItem(type);
            }
        }
        for (const InventoryTypeEnum type : engine::EnumValues<InventoryTypeEnum>()) {
            if (GetIsInventoryTypeUnlimited(type)) CreateInfiniteInventoryDebugItem(type);
        }
        CreateInfiniteItemsOf<account::PreGameBoostType>();
        CreateInfiniteItemsOf<account::InGameBoostType>();
        CreateEntriesForEvents(*app.GetService<events::GameBrisaEventService>());
    }

    void OnPageClosed() override { m_activeItems.Clear(); }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("EventCurrencyDebugItem", m_intItem)("DateTimeDebugItem", m_dateTimeItem)("GridLayout", m_gridLayout);
    }

private:
    static bool GetIsInventoryTypeUnlimited(InventoryTypeEnum type) { return type == InventoryTypeEnum::Lives; }

    void AddRow(const std::string& name, std::unique_ptr<IDebugQuantityProviderModifier<int>> value) {
        m_activeItems.Create(*m_intItem, *m_gridLayout).Find<GenericIntDebugItem>()->Init(name, std::move(value));
    }
    void CreateInventoryDebugItem(InventoryTypeEnum type) {
        AddRow(engine::EnumName(type), std::make_unique<DebugInventoryTypeIntProviderModifier>(*m_inventory, type));
    }
    void CreateLivesInventoryDebugItem(InventoryTypeEnum type, account::PlayerLivesService& lives) {
        AddRow(engine::EnumName(type), std::make_unique<DebugLivesProviderModifier>(*m_inventory, lives));
    }
    void CreateInfiniteInventoryDebugItem(InventoryTypeEnum type) {
        m_activeItems.Create(*m_dateTimeItem, *m_gridLayout)
            .Find<GenericDateTimeDebugItem>()
            ->Init(engine::EnumName(type), std::make_unique<DebugInventoryTypeDateTimeProviderModifier>(*m_inventory, type));
    }
    // Adds rows for all boosts of an enum. Its members have the same numbers as in InventoryTypeEnum.
    template <class Boost>
    void CreateInfiniteItemsOf() {
        for (const Boost boost : engine::EnumValues<Boost>()) CreateInfiniteInventoryDebugItem(static_cast<InventoryTypeEnum>(boost));
    }
    void CreateEntriesForEvents(const events::GameBrisaEventService& service) {
        for (const auto& [eventId, event] : service.BrisaEventService().GetAllEvents()) {
            const auto collectables = event->GetComponentProxyByType<events::ComponentProxyCollectableItems>();
            if (!collectables) continue;
            for (const std::string& id : collectables->CollectableItemsIds()) {
                AddRow(id, std::make_unique<DebugEventQuantityProviderModifier>(*event, id));
            }
        }
    }

    engine::Shared<engine::Template> m_intItem, m_dateTimeItem;
    engine::Ref<engine::SceneObject> m_gridLayout;
    engine::Ref<account::GameAccountInventory> m_inventory;
    CreatedRows m_activeItems;
};

const engine::Registered<InventoryDebugPage> s_inventoryDebugPage;

}  // namespace

}  // namespace debug
