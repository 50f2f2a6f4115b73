#pragma once

#include "engine/base/date_time.h"
#include "engine/base/numbers.h"
#include "services/events/saved/saved_data_model.h"

// The records that the framework itself keeps for an event.
namespace events {

struct SavedDataCompletedGoal : SavedDataModel {
    engine::OrderedSet<std::string> CompletedGoals;

    std::string Name() const override { return "CompletedGoals"; }
    void Describe(engine::Fields& f) override;
};

struct SavedDataCollectedItems : SavedDataModel {
    engine::OrderedMap<std::string, int> CollectedItems;

    std::string Name() const override { return "CollectedItems"; }
    void Describe(engine::Fields& f) override;
};

// What became of the event's rewards. None is in both sets.
struct SavedDataRewards : SavedDataModel {
    engine::OrderedSet<std::string> Claimable;
    engine::OrderedSet<std::string> Claimed;

    std::string Name() const override { return "Rewards"; }
    void Describe(engine::Fields& f) override;
};

struct SavedDataTeamLeaderboard : SavedDataModel {
    static constexpr int k_noCount = std::numeric_limits<int>::min();

    std::string LeaderboardUrl;
    int ParticipantsCount = k_noCount;

    std::string Name() const override { return "TeamLeaderboard"; }
    void Describe(engine::Fields& f) override;
};

struct SavedDataRaceLeaderboard : SavedDataModel {
    enum class RegistrationState { Unregistered, InitialRegistration, FinalRegistration };

    std::string LeaderboardUrl;
    RegistrationState State = RegistrationState::Unregistered;

    std::string Name() const override { return "RaceLeaderboard"; }
    void Describe(engine::Fields& f) override;
};

struct SavedDataClansLeaderboard : SavedDataModel {
    bool RegistrationCompleted = false;

    std::string Name() const override { return "ClansLeaderboard"; }
    void Describe(engine::Fields& f) override;
};

struct SavedDataEvent : SavedDataModel {
    engine::DateTime TerminationTime;  // when the backend took the report that the event has ended
    engine::DateTime RunEndTime;       // the end of the run in which the player has taken part, seen or not
    engine::DateTime EndTime;          // the end that the player has come to, by the calendar of that time; none while the event runs
    bool IsPast = false;               // the player has nothing more to do with the event, whether or not the backend knows

    std::string Name() const override { return "Event"; }
    void Describe(engine::Fields& f) override;
};

// What an entry in an event's inbox carries.
struct NotificationPayloadDataModel : SavedDataModel {
    virtual void Merge(const NotificationPayloadDataModel& other) = 0;
};

struct IntegerPayloadDataModel : NotificationPayloadDataModel {
    int Integer;

    explicit IntegerPayloadDataModel(int amount = 0) : Integer(amount) {}
    void Merge(const NotificationPayloadDataModel& other) override;
    std::string Name() const override { return "IntegerNotificationPayload"; }
    void Describe(engine::Fields& f) override;
};

// A payload with its type. It is saved as {"Type": the payload's name, "Payload": …}.
struct NotificationPayloadContainer {
    std::shared_ptr<NotificationPayloadDataModel> Payload;
    engine::Value Unread;  // the payload's data as it was read, until Revive makes the payload of it

    // Makes the payload; none when it isn't one that the factory knows.
    void Revive(const SavedDataModelFactory& factory);
};

struct NotificationStoreModel {
    std::string Id;
    std::string Type;
    bool RemoveConsumedOnAdd = false;
    bool MergeOnAdd = false;
    NotificationPayloadContainer PayloadContainer;

    // Takes in another payload; nothing happens when either has none.
    void Merge(const NotificationStoreModel& other);
    void Describe(engine::Fields& f);
};

// The entries of an event's inbox by their ids; none is in both maps.
struct SavedDataNotificationInbox : SavedDataModel {
    engine::OrderedMap<std::string, NotificationStoreModel> PendingNotifications;
    engine::OrderedMap<std::string, NotificationStoreModel> ConsumedNotifications;

    std::string Name() const override { return "NotificationInbox"; }
    void OnLoaded(const SavedDataModelFactory& factory) override;
    void Describe(engine::Fields& f) override;
};

}  // namespace events
