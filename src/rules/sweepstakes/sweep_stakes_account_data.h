#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "kit/foundation/account/game_account_base.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

// What the player has seen, approved and collected in the present sweepstakes. Dates are empty until they are set.
class SweepStakesAccountData {
public:
    explicit SweepStakesAccountData(foundation::IAccount& account) : m_gameAccount(account) {}

    // The event's id at the partner firm. For another event the caller clears the data first.
    std::string ZENDRYEventId() const { return m_gameAccount.Strings().GetValueOrDefault("PPEID"); }
    void SetZENDRYEventID(std::string id) { m_gameAccount.Strings().Set("PPEID", std::move(id)); }
    // The event's times as the partner last stated them, and empty dates before. Nothing else of the info is filled.
    promo_play::PromotionalPlayBaseInfo EventTimes() const;
    void SetEventTimes(const promo_play::PromotionalPlayBaseInfo& info);
    // Forgets what belongs to the event. Reminders are limited beyond it, so their record stays.
    void Clear();

    bool EventSeenFlag() const { return m_gameAccount.Bools().GetValueOrDefault("SSSeen"); }
    void SetEventSeenFlag(bool seen) { m_gameAccount.Bools().Set("SSSeen", seen); }
    bool InfoSeenFlag() const { return m_gameAccount.Bools().GetValueOrDefault("SSInfoSeen"); }
    void SetInfoSeenFlag(bool seen) { m_gameAccount.Bools().Set("SSInfoSeen", seen); }
    bool EventEndSeenFlag() const { return m_gameAccount.Bools().GetValueOrDefault("SSEES"); }
    void SetEventEndSeenFlag(bool seen) { m_gameAccount.Bools().Set("SSEES", seen); }
    engine::DateTime ComingSoonSeenTime() const { return m_gameAccount.Dates().GetValueOrDefault("SSComingSoonSeen"); }
    void SetComingSoonSeenTime(engine::DateTime time) { m_gameAccount.Dates().Set("SSComingSoonSeen", time); }

    int FeatureReminderOccurrenceCount() const { return m_gameAccount.Ints().GetValueOrDefault("SSRemindCount"); }
    void SetFeatureReminderOccurrenceCount(int count) { m_gameAccount.Ints().Set("SSRemindCount", count); }
    engine::DateTime FeatureReminderSeenTime() const { return m_gameAccount.Dates().GetValueOrDefault("SSRemindSeen"); }
    void SetFeatureReminderSeenTime(engine::DateTime time) { m_gameAccount.Dates().Set("SSRemindSeen", time); }
    // Counts something that has called the player to the sweepstakes. The count holds until the end of that day.
    void CountFeatureReminder(engine::DateTime now) {
        SetFeatureReminderOccurrenceCount(FeatureReminderOccurrenceCount() + 1);
        SetFeatureReminderSeenTime(now);
    }
    engine::DateTime AMOEReminderSeenTime() const { return m_gameAccount.Dates().GetValueOrDefault("SSAMOERemindSeen"); }
    void SetAMOEReminderSeenTime(engine::DateTime time) { m_gameAccount.Dates().Set("SSAMOERemindSeen", time); }

    // Whether the player has approved the terms, and whether they may take part where they are; none while that is unknown.
    std::optional<bool> CachedTermsApprovalStatus() const { return m_gameAccount.Bools().TryGetValue("SSTAS"); }
    void CacheTermsApproval(bool approved) { m_gameAccount.Bools().Set("SSTAS", approved); }
    void ClearCachedTermsApproval() { m_gameAccount.Bools().TryRemove("SSTAS"); }
    std::optional<bool> CachedGeoRestrictionStatus() const { return m_gameAccount.Bools().TryGetValue("SSGR"); }
    void CacheGeoRestrictionStatus(bool allowed) { m_gameAccount.Bools().Set("SSGR", allowed); }
    void ClearCachedGeoRestrictionStatus() { m_gameAccount.Bools().TryRemove("SSGR"); }

    void AddApprovedDocuments(const engine::List<std::string>& documentIds);
    bool AreDocumentsApproved(const engine::List<std::string>& documentIds) const;
    void ClearApprovedDocuments() { m_gameAccount.Strings().TryRemove("SSTermsApprovedDocs"); }

    // Notes when the player joined the event; the first date stays.
    void SetEventJoinDate(engine::DateTime date);
    engine::DateTime GetEventJoinDate() const { return m_gameAccount.Dates().GetValueOrDefault("SSEventJoinDate"); }
    // Whether the player has ever approved this event's terms. When they change he has to approve them anew, and keeps what he has won.
    bool HasJoinedEvent() const { return m_gameAccount.Dates().TryGetValue("SSEventJoinDate").has_value(); }

    // Tokens that came with purchases, within a span of time that begins anew when it has ended.
    engine::DateTime GetTrackedTumblingWindowEndTime() const {
        return m_gameAccount.Dates().GetValueOrDefault("SSTrackedTumblingWindowEndTime");
    }
    void SetTrackedTumblingWindowEndTime(engine::DateTime time) { m_gameAccount.Dates().Set("SSTrackedTumblingWindowEndTime", time); }
    int GetIAPTokensGainedInTumblingWindow() const { return m_gameAccount.Ints().GetValueOrDefault("SSIAPTokensGainedInTumblingWindow"); }
    void SetIAPTokensGainedInTumblingWindow(int tokens) { m_gameAccount.Ints().Set("SSIAPTokensGainedInTumblingWindow", tokens); }

    // How often each set of the event was completed. It is empty until it is built, and no completion counts before.
    const engine::OrderedMap<std::string, int>& CompletedRedeemableSets() const { return m_completedRedeemableSets; }
    // Reads the counts from the account, or else begins with every set at 0.
    void BuildCompletedRedeemableSetsDictionary(const engine::List<std::string>& setIds);
    void SetCompletedRedeemableSet(const std::string& id, int count);
    // Changes a set's count and saves the account, also at the backend.
    void ModifyRedeemableSetCompletionCount(const std::string& id, int change);

private:
    std::set<std::string> ApprovedDocuments() const;

    foundation::IAccount& m_gameAccount;
    engine::OrderedMap<std::string, int> m_completedRedeemableSets;
    bool m_areSetsBuilt = false;
};

}  // namespace sweepstakes
