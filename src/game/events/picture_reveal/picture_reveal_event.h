#pragma once

#include "game/events/picture_reveal/picture_reveal_modules.h"

namespace events {

// The player buys away the covers of one picture after another. Each picture pays a reward, the last the grand prize.
class PictureRevealEvent : public TokenEvent {
public:
    static constexpr const char* TypeAndVersion = "picture-reveal.event.kq.v1";
    static constexpr const char* EventName = "PictureRevealEvent";
    static constexpr const char* k_progressCollectibleId = "picture-reveal-tokens";
    static constexpr const char* k_pictureCompleteFormulaName = "formula-picture-complete-goal";

    PictureRevealEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                       GameInventoryEventCurrencyHandler inventoryCurrencyHandler);

    // The event's texts and pictures. Content without a view has empty texts.
    const PictureRevealEventComponentProxy& ComponentProxyEvent() const;
    bool HasPlayed() const override { return m_revealModule && m_revealModule->TotalRevealedCoversForAllPictures() > 0; }
    std::string LoseLabel() const override { return ComponentProxyEvent().LoseLabel(); }
    account::InventoryTypeEnum CurrencyType() const override { return account::InventoryTypeEnum::PictureRevealToken; }
    events::MedallionCeremonyType MedallionCeremonyType() const override { return MedallionCeremonyType::PictureRevealEvent; }
    bool CanShowStartPopup() const { return Inbox().HasPendingNotificationsOfType(Notification::BuiltInTypes::EventStarted); }
    bool CanIntroduceEvent() const override { return StateCategory() == EventStateCategory::Active && CanShowStartPopup(); }

    events::PictureRevealModule& PictureRevealModule() const { return *m_revealModule; }
    const events::PictureRevealRewardsModule& PictureRevealRewardsModule() const { return *m_rewardsModule; }
    PictureRevealEventSaveData& GetSaveData() const { return GetSavedDataOfType<PictureRevealEventSaveData>(); }
    bool HasCompleted() const override { return m_revealModule && m_revealModule->AreAllPicturesRevealed(); }
    // Whether tokens go to this event. After the event's end they do so only while the player's last chance is in progress: he may
    // never come for it.
    bool IsCollecting() const override {
        return TokenEvent::IsCollecting() && !HasCompleted() && (IsLastChanceInProgress || !IsDefaultEventEnded());
    }
    void ResetExtraSaveData() override;

protected:
    const LevelCurrencyPayload& LevelCurrency() const override { return m_eventPayload; }
    void OnDataUpdated() override;
    void RegisterModules() override;
    void RegisterStates() override;
    void RegisterRuleFunctions() override;
    void DeregisterRuleFunctions() override { RemoveStepRule(k_pictureCompleteFormulaName); }
    void OnInitialise() override { MakeSequential(); }

private:
    void MakeSequential();
    void AddLastChanceNotificationIfRequired();
    // Whether the player can take a cover away without tokens: some cost nothing. False until he has been introduced to the event.
    bool HasFreeCoverLeft() const;

    const GameInventoryEventCurrencyHandler m_gameInventoryEventCurrencyHandler;
    PictureRevealEventPayload m_eventPayload;
    const PictureRevealEventComponentProxy m_proxyWithoutView{*this};
    engine::Maybe<events::PictureRevealModule> m_revealModule;
    engine::Maybe<events::PictureRevealRewardsModule> m_rewardsModule;
};

}  // namespace events
