#include "game/events/board_collection/board_collection_token_sequence_controller.h"

#include "engine/base/waits.h"
#include "game/events/board_collection/board_collection_medallion.h"
#include "game/hud/world_hud.h"
#include "game/hud/world_hud_view.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "kit/foundation/log_utils.h"
#include "rules/events/event_items.h"

namespace events {

void BoardCollectionEventTokenSequenceController::SetEvent(BoardCollectionEvent& event) { m_boardCollectionEvent = event; }

void BoardCollectionEventTokenSequenceController::FindMedallions() {
    m_eventMedallions.clear();
    for (auto* medallion : m_worldHUDService.View().MedallionViews().GetMedallionsOfType<BoardCollectionMedallionView>()) {
        if (medallion->MedallionId() == m_boardCollectionEvent->Id()) m_eventMedallions.Add(medallion);
    }
}

engine::Task<> BoardCollectionEventTokenSequenceController::HandleTokens(std::function<glm::vec3()> spawnPosition, int tileIndex,
                                                                         float delaySeconds) {
    if (!m_boardCollectionEvent) co_return;
    const EventCurrencyItem tokens = m_boardCollectionEvent->GetEventCurrencyItem();
    FindMedallions();
    m_boardCollectionEvent->CollectProgressForToken();
    m_boardCollectionEvent->TileIndexAssigner().RemoveActiveTile(tileIndex);
    m_tokensInProcess += tokens.Amount();
    m_shouldAnimateProgressBar = true;

    co_await engine::GameSeconds(delaySeconds);
    bool areFlying = false;
    engine::Guarded(typeid(*this), [&] {
        for (const auto& medallion : m_eventMedallions) {
            if (medallion) medallion->FadeMedallionIn();
        }
        areFlying = m_inventoryStreamService.TryAddEventCurrencyStream(
            spawnPosition(), tokens, m_inventoryStreamService.CurrencyStreamSettingsProvider(),
            {this, &BoardCollectionEventTokenSequenceController::ReachedDestination});
    });
    if (areFlying) co_return;
    // An event that was withdrawn meanwhile has no medallion to fly to.
    if (tokens.Event()) {
        foundation::LogUtils::ErrorLog(
            "BoardCollectionEventTokenSequenceController tried to collect 0 tokens or TryAdd method failed- failing safely", true);
    }
    ReachedDestination(account::InventoryTypeEnum::BoardCollectEventToken, tokens.Amount());
}

void BoardCollectionEventTokenSequenceController::ReachedDestination(account::InventoryTypeEnum, int amount) {
    m_tokensInProcess -= amount;
    if (std::exchange(m_shouldAnimateProgressBar, false) && m_boardCollectionEvent) m_boardCollectionEvent->InvokeOnProgressMade();
    if (m_tokensInProcess > 0) return;
    for (const auto& medallion : m_eventMedallions) {
        if (medallion) medallion->FadeMedallionOut();
    }
}

bool BoardCollectionEventTokenSequenceController::ShouldBlockTileAction() const {
    const auto isAnimating = [](const auto& medallion) { return medallion && medallion->GetIsAnimatingProgress(); };
    return m_tokensInProcess > 0 || std::ranges::any_of(m_eventMedallions, isAnimating);
}

}  // namespace events
