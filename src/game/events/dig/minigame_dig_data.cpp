#include "game/events/dig/minigame_dig_data.h"

#include "engine/data/fields.h"

namespace events {

void MinigameDigEventPayload::Describe(engine::Fields& f) {
    LevelCurrencyPayload::Describe(f);
    f("RandomSeed", RandomSeed)("InitialEventCurrency", InitialEventCurrency);
    f("AddEventStartTimeToRandomSeed", AddEventStartTimeToRandomSeed)("Stages", Stages);
}

void MinigameDigEventSaveData::Describe(engine::Fields& f) {
    f("CompletedStages", CompletedStages)("CurrentCoversRevealed", CurrentCoversRevealed);
    f("IsInitialCurrencyAwarded", IsInitialCurrencyAwarded)("EventCurrencySpent", EventCurrencySpent);
}

void MinigameDigEventComponentView::DataModel::Describe(engine::Fields& f) {
    f("titleLabelRel", titleLabelRel)("stageLabelRel", stageLabelRel)("titleHowToPlayRel", titleHowToPlayRel);
    f("howToPlay1Rel", howToPlay1Rel)("howToPlay2Rel", howToPlay2Rel)("howToPlay3Rel", howToPlay3Rel)("howToPlay4Rel", howToPlay4Rel);
    f("outOfResourceRel", outOfResourceRel)("eventCompletedTitleRel", eventCompletedTitleRel);
    f("eventCompletedLabelRel", eventCompletedLabelRel)("lastChanceLabelRel", lastChanceLabelRel)("loseLabelRel", loseLabelRel);
}

MinigameDigEventComponentProxy::MinigameDigEventComponentProxy(Event& parentEvent) : ComponentProxy(parentEvent) {
    if (const auto view = parentEvent.TryGetFirstComponentByType<MinigameDigEventComponentView>()) m_textIds = view->data;
}

}  // namespace events
