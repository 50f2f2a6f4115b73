#include "services/promo_play/simulator/local_free_entries.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace promo_play {

class LocalAmoeBalanceDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.PromotionalPlay.LocalAmoeBalanceDataStore";

    AmoeBalance amoeBalance;

    void Describe(engine::Fields& f) override { f("amoeBalance", amoeBalance); }
};

namespace {

// The window of time for free entries at that moment; empty when there is none. The last one ends with the cutoff.
TumblingWindow TryGetCurrentAmoeWindow(const PromotionalPlayEvent& event, const LocalAmoeConfig* config, engine::DateTime now) {
    if (!config || now < event.StartTime || now >= event.AmoeCutoffTime) return {};
    const std::int64_t length = std::max(config->AmoeWindowSeconds, 0) * engine::TimeSpan::k_ticksPerSecond;
    const std::int64_t before = length > 0 ? (now - event.StartTime).ticks / length : 0;
    const engine::DateTime start = event.StartTime + engine::TimeSpan{before * length};
    return {start, std::min(start + engine::TimeSpan{length}, event.AmoeCutoffTime)};
}

// Makes the balance that of the event and its present window. When either is new, nothing counts as granted yet, and the result is
// true.
bool UpdateAmoeBalanceForEvent(const PromotionalPlayEvent& event, const LocalAmoeConfig* config, AmoeBalance& balance,
                               engine::DateTime now) {
    const bool isNewEvent = balance.id != event.EventId;
    if (isNewEvent) {
        balance = {.id = event.EventId};
        if (config) balance.tokenType = config->AmoeTokenType;
        if (config) balance.limit = config->AmoeWindowTokenLimit;
    }
    const TumblingWindow window = TryGetCurrentAmoeWindow(event, config, now);
    if (window == TumblingWindow{balance.startedAt, balance.endsAt}) return isNewEvent;
    balance.granted = 0;
    balance.startedAt = window.startedAt;
    balance.endsAt = window.endsAt;
    return true;
}

}  // namespace

void AmoeBalance::Describe(engine::Fields& f) {
    f("id", id)("tokenType", tokenType)("granted", granted)("limit", limit)("startedAt", startedAt)("endsAt", endsAt);
}

LocalFreeEntries::LocalFreeEntries(LocalEvents& events, foundation::IDataStoreManager& dataStoreManager)
    : m_events(events),
      m_dataStoreManager(dataStoreManager),
      m_store(dataStoreManager.RegisterDeviceStorage<LocalAmoeBalanceDataStore>()),
      m_balance(m_store->amoeBalance) {}

RecordAnswer<AMOEState> LocalFreeEntries::TryGetAMOEStatus() {
    UpdateAmoeBalanceState(m_events.Now());
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::FailedNoEventActive, CreateAmoeStateFromBalance(nullptr)};
    return {CutoffOf(*event).value_or(RequestResult::Success),
            CreateAmoeStateFromBalance(m_events.configuration.eventAmoeConfigurations.Find(event->EventId))};
}

RecordAnswer<AMOEState> LocalFreeEntries::TryAMOERequest() {
    UpdateAmoeBalanceState(m_events.Now());
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::Failed, CreateAmoeStateFromBalance(nullptr)};
    if (const auto cutoff = CutoffOf(*event)) return {*cutoff, CreateAmoeStateFromBalance(nullptr)};

    const LocalAmoeConfig* const config = m_events.configuration.eventAmoeConfigurations.Find(event->EventId);
    if (m_balance.granted >= m_balance.limit) return {RequestResult::FailedLimitExceeded, CreateAmoeStateFromBalance(config)};
    // Free entries need a configuration and a current window.
    if (!config || m_balance.startedAt == engine::DateTime()) {
        return {RequestResult::FailedToGrantFreeEntries, CreateAmoeStateFromBalance(config)};
    }
    m_events.AddEntryTokens(config->TokensGrantedPerAMOERequest);
    ++m_balance.granted;
    Commit();
    return {RequestResult::Success, CreateAmoeStateFromBalance(config)};
}

Answer<int> LocalFreeEntries::TryGetNumberOfTokensGrantedPerAMOERequest() {
    const LocalAmoeConfig* const config = m_events.FindForActiveEvent(m_events.configuration.eventAmoeConfigurations);
    if (!config) return {RequestResult::Failed};
    return {RequestResult::Success, config->TokensGrantedPerAMOERequest};
}

std::optional<RequestResult> LocalFreeEntries::CutoffOf(const PromotionalPlayEvent& event) const {
    const engine::DateTime now = m_events.Now();
    if (!event.IsInAmoeCutoff(now)) return std::nullopt;
    return event.IsInGracePeriod(now) ? RequestResult::FailedInGracePeriod : RequestResult::FailedInCutoff;
}

void LocalFreeEntries::UpdateAmoeBalanceState(engine::DateTime currentTime) {
    if (const auto event = m_events.TryGetActiveEvent()) {
        const LocalAmoeConfig* const config = m_events.configuration.eventAmoeConfigurations.Find(event->EventId);
        if (UpdateAmoeBalanceForEvent(*event, config, m_balance, currentTime)) Commit();
    } else if (!m_balance.id.empty()) {
        m_balance = {};
        Commit();
    }
}

void LocalFreeEntries::ResetAmoeGranted() {
    m_balance.granted = 0;
    Commit();
}

AMOEState LocalFreeEntries::CreateAmoeStateFromBalance(const LocalAmoeConfig* config) const {
    return {.eventId = m_balance.id,
            .tokenType = m_balance.tokenType,
            .granted = m_balance.granted,
            .limit = m_balance.limit,
            .tokensGrantedPerRequest = config ? config->TokensGrantedPerAMOERequest : 0,
            .tumblingWindow = {m_balance.startedAt, m_balance.endsAt}};
}

void LocalFreeEntries::Commit() { m_dataStoreManager.Commit(*m_store); }

}  // namespace promo_play
