#include "game/debug/provider_modifiers.h"

#include <algorithm>
#include <climits>

#include "engine/base/enum_names.h"
#include "kit/framework/time/monitored_timer.h"
#include "rules/account/lives/player_lives_service.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/event.h"

namespace debug {

void DebugInventoryTypeIntProviderModifier::ModifyQuantity(int delta) {
    if (delta == 0) return;
    using enum account::CurrencyChangeReason;
    const auto maximum = m_inventory->TryGetMaximumPermittedAmount(m_type);
    if (delta < 0 || !maximum) {
        m_inventory->ModifyQuantity(m_type, delta, {Debug, engine::EnumName(m_type), delta});
        return;
    }
    const int target = static_cast<int>(std::min(std::int64_t{GetQuantity()} + delta, std::int64_t{*maximum}));
    m_inventory->SetQuantity(m_type, target, {Debug, engine::EnumName(m_type), target});
}

engine::DateTime DebugInventoryTypeDateTimeProviderModifier::GetQuantity() {
    const auto timer = m_inventory->TryGetTimer(m_type);
    return timer && timer->CachedExpiryTime() != engine::DateTime() ? timer->ExpiryTime() : engine::DateTime();
}

void DebugInventoryTypeDateTimeProviderModifier::ModifyQuantity(int delta) {
    m_inventory->AddTimeForType(m_type, engine::TimeSpan::Seconds(delta), "Debug");
}

void DebugLivesProviderModifier::ModifyQuantity(int delta) {
    using enum account::InventoryTypeEnum;
    if (delta > 0) return m_livesService.AddLives(delta);
    if (delta == 0 || m_livesService.IsInfiniteLivesActive()) return;
    // Spending a million lives one by one would take minutes, so only the last ones are spent as a player does: that starts the
    // timer for the next life.
    constexpr std::int64_t k_spentSingly = 200;
    const std::int64_t spent = std::clamp<std::int64_t>(-std::int64_t{delta}, 0, std::max(GetQuantity(), 0));
    const int atOnce = static_cast<int>(std::max<std::int64_t>(spent - k_spentSingly, 0));
    m_inventory->ModifyQuantity(Lives, -atOnce, {account::CurrencyChangeReason::Debug, engine::EnumName(Lives), -atOnce});
    for (std::int64_t left = spent - atOnce; left > 0; --left) m_livesService.TryDeductLife();
}

DebugEventQuantityProviderModifier::DebugEventQuantityProviderModifier(events::Event& event, std::string collectableId)
    : m_event(event), m_collectableId(std::move(collectableId)) {}

int DebugEventQuantityProviderModifier::GetQuantity() {
    return m_event->GetComponentProxyByType<events::ComponentProxyCollectableItems>()
        ->TryGetCollectedItemValue(m_collectableId)
        .value_or(INT_MIN);
}

void DebugEventQuantityProviderModifier::ModifyQuantity(int delta) {
    if (delta > 0) return m_event->CollectItemById(m_collectableId, delta);
    if (delta == 0) return;
    const auto amount = static_cast<std::uint32_t>(-std::int64_t{delta});
    m_event->GetComponentProxyByType<events::ComponentProxyCollectableItems>()->ConsumeItemById(m_collectableId, amount);
}

}  // namespace debug
