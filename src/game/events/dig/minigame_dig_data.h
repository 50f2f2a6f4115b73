#pragma once

#include "game/events/minigames/token_event.h"

// What the server says of a dig, and what is saved of it.
namespace events {

using MinigameDigStageData = CoverGridData;

struct MinigameDigEventPayload : LevelCurrencyPayload {
    int RandomSeed = 0;
    bool AddEventStartTimeToRandomSeed = false;
    int InitialEventCurrency = 0;
    engine::List<MinigameDigStageData> Stages;

    void Describe(engine::Fields& f);
};

struct MinigameDigEventSaveData : SavedDataModel {
    int CompletedStages = 0;
    engine::OrderedSet<int> CurrentCoversRevealed;
    bool IsInitialCurrencyAwarded = false;
    int EventCurrencySpent = 0;

    void AddEventCurrencySpent(int tokens) { EventCurrencySpent += tokens; }
    std::string Name() const override { return "MinigameDigEventSaveData"; }
    void Describe(engine::Fields& f) override;
};

struct MinigameDigEventComponentView : ComponentWithData<MinigameDigEventComponentView> {
    static constexpr const char* typeAndVersion = "minigame-dig-event-view-v1";
    // The ids of texts.
    struct DataModel {
        std::string titleLabelRel, stageLabelRel, titleHowToPlayRel, howToPlay1Rel, howToPlay2Rel, howToPlay3Rel, howToPlay4Rel;
        std::string outOfResourceRel, eventCompletedTitleRel, eventCompletedLabelRel, lastChanceLabelRel, loseLabelRel;

        void Describe(engine::Fields& f);
    } data;
};

class MinigameDigEventComponentProxy : public ComponentProxy, public IComponentProxy {
public:
    explicit MinigameDigEventComponentProxy(Event& parentEvent);

    std::string TitleLabel() const override { return Text(m_textIds.titleLabelRel); }
    // The text has "{0}" for the stage's number.
    std::string StageLabel() const { return Text(m_textIds.stageLabelRel); }
    std::string TitleHowToPlay() const { return Text(m_textIds.titleHowToPlayRel); }
    std::string HowToPlay1() const { return Text(m_textIds.howToPlay1Rel); }
    std::string HowToPlay2() const { return Text(m_textIds.howToPlay2Rel); }
    std::string HowToPlay3() const { return Text(m_textIds.howToPlay3Rel); }
    std::string HowToPlay4() const { return Text(m_textIds.howToPlay4Rel); }
    std::string OutOfResource() const { return Text(m_textIds.outOfResourceRel); }
    std::string EventCompletedTitle() const { return Text(m_textIds.eventCompletedTitleRel); }
    std::string EventCompletedLabel() const { return Text(m_textIds.eventCompletedLabelRel); }
    std::string LastChanceLabel() const { return Text(m_textIds.lastChanceLabelRel); }
    std::string LoseLabel() const { return Text(m_textIds.loseLabelRel); }

private:
    std::string Text(const std::string& id) const { return ParentEvent().GetLocalisedText(id); }

    MinigameDigEventComponentView::DataModel m_textIds;
};

}  // namespace events
