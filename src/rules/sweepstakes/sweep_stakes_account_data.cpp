/*
 * Keeps a player's sweepstakes progress in the account's key-value stores, one store for each type
 * of value. Event times, approved documents and the join date are read from the account whenever
 * they are needed. Completed sets are also held in a dictionary, which has to be built before
 * counts can be changed; each change then writes the whole dictionary back as text. Changing a
 * count by a difference also saves the account, while the other setters only update its stores.
 */
#include "rules/sweepstakes/sweep_stakes_account_data.h"

#include "engine/base/text.h"

namespace sweepstakes {

namespace {

constexpr const char* k_approvedDocumentsKey = "SSTermsApprovedDocs";
constexpr const char* k_completedSetsKey = "CompletedRedeemableSets";

using EventInfo = promo_play::PromotionalPlayBaseInfo;
// Pairs each key with the field it fills. Reading, writing and clearing all loop over this table,
// so a new time needs only a new entry here.
constexpr std::pair<const char*, engine::DateTime EventInfo::*> k_eventTimes[] = {
    {"SSPreEventStart", &EventInfo::PreEventStartTime}, {"SSStart", &EventInfo::StartTime}, {"SSCutOff", &EventInfo::AmoeCutoffTime},
    {"SSGraceStart", &EventInfo::GraceStartTime},       {"SSEnd", &EventInfo::EndTime},
};

}  // namespace

void SweepStakesAccountData::Clear() {
    // A key has to be removed from the store of its own type, so a new value needs its key in the
    // matching list.
    for (const char* key : {"SSSeen", "SSInfoSeen", "SSEES", "SSTAS", "SSGR"}) m_gameAccount.Bools().TryRemove(key);
    for (const char* key : {k_completedSetsKey, k_approvedDocumentsKey}) m_gameAccount.Strings().TryRemove(key);
    for (const char* key : {"SSComingSoonSeen", "SSEventJoinDate", "SSTrackedTumblingWindowEndTime"}) m_gameAccount.Dates().TryRemove(key);
    for (const auto& [key, time] : k_eventTimes) m_gameAccount.Dates().TryRemove(key);
    m_gameAccount.Ints().TryRemove("SSIAPTokensGainedInTumblingWindow");
}

promo_play::PromotionalPlayBaseInfo SweepStakesAccountData::EventTimes() const {
    EventInfo info;
    // A time that isn't stored comes back as the store's default.
    for (const auto& [key, time] : k_eventTimes) info.*time = m_gameAccount.Dates().GetValueOrDefault(key);
    return info;
}

void SweepStakesAccountData::SetEventTimes(const EventInfo& info) {
    for (const auto& [key, time] : k_eventTimes) m_gameAccount.Dates().Set(key, info.*time);
}

std::set<std::string> SweepStakesAccountData::ApprovedDocuments() const {
    const auto ids = engine::Split(m_gameAccount.Strings().GetValueOrDefault(k_approvedDocumentsKey), ';');
    return {ids.begin(), ids.end()};
}

void SweepStakesAccountData::AddApprovedDocuments(const engine::List<std::string>& documentIds) {
    // Merging through a set drops duplicates: "a;b" with b and c added becomes "a;b;c". An id
    // mustn't contain a semicolon, or it would be read back as two.
    std::set<std::string> approved = ApprovedDocuments();
    approved.insert(documentIds.begin(), documentIds.end());
    approved.erase("");
    m_gameAccount.Strings().Set(k_approvedDocumentsKey, engine::Join(approved, ";"));
}

bool SweepStakesAccountData::AreDocumentsApproved(const engine::List<std::string>& documentIds) const {
    const std::set<std::string> approved = ApprovedDocuments();
    // An empty list of documents counts as approved.
    return std::all_of(documentIds.begin(), documentIds.end(), [&](const std::string& id) { return approved.contains(id); });
}

void SweepStakesAccountData::SetEventJoinDate(engine::DateTime date) {
    // The first date stays; later calls change nothing until Clear removes it.
    if (!m_gameAccount.Dates().TryGetValue("SSEventJoinDate")) m_gameAccount.Dates().Set("SSEventJoinDate", date);
}

void SweepStakesAccountData::BuildCompletedRedeemableSetsDictionary(const engine::List<std::string>& setIds) {
    m_completedRedeemableSets.Clear();
    // Set before the loop below, because SetCompletedRedeemableSet does nothing without it.
    m_areSetsBuilt = true;
    const std::optional<std::string> stored = m_gameAccount.Strings().TryGetValue(k_completedSetsKey);
    if (!stored) {
        // With nothing stored, each given set starts at 0 and is written to the account. Once
        // there is stored text, it alone decides which sets exist, and setIds isn't used.
        for (const std::string& id : setIds) SetCompletedRedeemableSet(id, 0);
        return;
    }
    for (const std::string& entry : engine::Split(*stored, ';')) {
        const auto parts = engine::Split(entry, ',');
        // Entries without a readable count are skipped: "a,2;b" loads only a, with 2.
        const auto count = parts.size() > 1 ? engine::ParseInt(parts[1]) : std::nullopt;
        if (count) m_completedRedeemableSets.Set(parts[0], *count);
    }
}

void SweepStakesAccountData::SetCompletedRedeemableSet(const std::string& id, int count) {
    // Before the dictionary is built, writing it out would replace the stored counts with a single
    // entry.
    if (!m_areSetsBuilt) return;
    m_completedRedeemableSets.Set(id, count);
    std::vector<std::string> entries;
    for (const auto& [set, completed] : m_completedRedeemableSets) entries.push_back(set + "," + std::to_string(completed));
    m_gameAccount.Strings().Set(k_completedSetsKey, engine::Join(entries, ";"));
}

void SweepStakesAccountData::ModifyRedeemableSetCompletionCount(const std::string& id, int change) {
    const int* const count = m_completedRedeemableSets.Find(id);
    // Sets that aren't in the dictionary are ignored, not added, and then nothing is saved.
    if (!count) return;
    SetCompletedRedeemableSet(id, *count + change);
    m_gameAccount.SaveEverywhere();
}

}  // namespace sweepstakes
