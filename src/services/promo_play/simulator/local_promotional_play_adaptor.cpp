/*
 * Answers the promotional play interface from a local configuration. That configuration lives in
 * m_events, on which the collections, cards and free entries are built, so a load or merge here
 * needn't be passed on to them. Initialise and the calls for free entries, redemption and cards
 * wait out AsyncDelay and only then read or change state; the queries about events, balance,
 * bundles and redeemable sets answer without waiting. What the simulator can't serve throws or
 * answers Failed.
 */
#include "services/promo_play/simulator/local_promotional_play_adaptor.h"

#include "engine/base/waits.h"
#include "kit/foundation/files/file_system.h"
#include "kit/foundation/files/resource_loader.h"

namespace promo_play {

static RequestResult ResultFor(const std::optional<PromotionalPlayEvent>& activeEvent) {
    return activeEvent ? RequestResult::Success : RequestResult::FailedNoEventActive;
}

// Setup holds references, so what they refer to must outlive the adaptor. Members are built in the
// order of their declaration: m_events must stay ahead of m_collections, and both ahead of
// m_cards, as the later ones are given references to them.
LocalPromotionalPlayAdaptor::LocalPromotionalPlayAdaptor(Setup setup)
    : m_setup(setup),
      m_events(setup.timeProvider, setup.dataStoreManager),
      m_collections(m_events, setup.dataStoreManager),
      m_cards(m_events, m_collections, setup.dataStoreManager, setup.random),
      m_freeEntries(m_events, setup.dataStoreManager) {}

engine::Task<> LocalPromotionalPlayAdaptor::LoadFullConfigurationFromResource(std::string resourcePath) {
    const std::optional<std::string> text = m_setup.resources.LoadText(resourcePath);
    if (!text) throw engine::Error("There is no configuration " + resourcePath);
    co_await LoadFullConfigurationFromJson(*text);
}

engine::Task<> LocalPromotionalPlayAdaptor::LoadFullConfigurationFromFile(std::string configFilePath) {
    // Unlike a missing resource, which throws, a missing file ends the call without an error and
    // without the AMOE update.
    if (m_setup.fileSystem.FileExists(configFilePath)) {
        co_await LoadFullConfigurationFromJson(m_setup.fileSystem.LoadFile(configFilePath));
    }
}

// The text is parsed before the task is returned. Text that can't be read becomes an absent
// configuration, which LoadFullConfiguration accepts.
engine::Task<> LocalPromotionalPlayAdaptor::LoadFullConfigurationFromJson(std::string jsonString) {
    return LoadFullConfiguration(ConfigFromJson(jsonString));
}

engine::Task<> LocalPromotionalPlayAdaptor::LoadFullConfiguration(std::optional<LocalPromotionalPlayConfiguration> config) {
    if (config) Configuration() = std::move(*config);
    // Comes after the replacement so that it works on the new configuration, and runs even when
    // there was none to take.
    m_freeEntries.UpdateAmoeBalanceState(m_events.Now());
    co_return;
}

engine::Task<> LocalPromotionalPlayAdaptor::MergeConfigurationFromJson(std::string jsonString) {
    const std::optional<LocalPromotionalPlayConfiguration> config = ConfigFromJson(jsonString);
    if (!config) co_return;
    // An entry is replaced whole, not field by field: events A and B merged with a new B and C
    // give A, the new B and C. Only the three maps below are merged; modes, weights or card
    // layouts in the text are ignored.
    const auto merge = [](auto& into, const auto& from) {
        for (const auto& [key, value] : from) into.Set(key, value);
    };
    merge(Configuration().events, config->events);
    merge(Configuration().eventCollectionSetRewards, config->eventCollectionSetRewards);
    merge(Configuration().collectionSetItems, config->collectionSetItems);
    m_freeEntries.UpdateAmoeBalanceState(m_events.Now());
}

std::optional<LocalPromotionalPlayConfiguration> LocalPromotionalPlayAdaptor::ConfigFromJson(const std::string& jsonString) {
    try {
        return foundation::Json::DeserializeOrNone<LocalPromotionalPlayConfiguration>(jsonString);
    } catch (const engine::Error& error) {
        engine::WriteLog(engine::LogLevel::Error, error.what());
        return std::nullopt;
    }
}

engine::Task<> LocalPromotionalPlayAdaptor::AsyncDelay() {
    return m_asyncDelay ? engine::Delay(m_setup.clock, *m_asyncDelay) : engine::CompletedTask();
}

engine::Task<bool> LocalPromotionalPlayAdaptor::Initialise() {
    co_await AsyncDelay();
    // IsInitialised stays false until the delay is over.
    m_initialised = true;
    co_return true;
}

// Goes by the working event, not the one that runs now. An id that isn't configured answers
// Success with false. The pointer leads into the configuration, which a load may replace, so
// nothing may be awaited between Find and its use.
engine::Task<Answer<bool>> LocalPromotionalPlayAdaptor::IsEventIn(bool (PromotionalPlayBaseInfo::*phase)(engine::DateTime) const) {
    const PromotionalPlayEvent* const event = Configuration().events.Find(m_workingEventId);
    co_return {RequestResult::Success, event && (event->*phase)(m_events.Now())};
}

engine::Task<RecordAnswer<PromotionalPlayEvent>> LocalPromotionalPlayAdaptor::TryGetActiveEvent() {
    const auto event = m_events.TryGetActiveEvent();
    co_return {ResultFor(event), event};
}

engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> LocalPromotionalPlayAdaptor::TryGetEventInfo() {
    const auto event = m_events.TryGetActiveEvent();
    co_return {ResultFor(event), event};
}

engine::Task<Answer<int>> LocalPromotionalPlayAdaptor::TryGetEntryTokenBalance() {
    const auto event = m_events.TryGetActiveEvent();
    // The 0 without an event is only a filler; the result tells it from an empty balance.
    co_return {ResultFor(event), event ? event->EntryTokenBalance : 0};
}

engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> LocalPromotionalPlayAdaptor::TryGetPromotionalBundles() {
    const auto event = m_events.TryGetActiveEvent();
    co_return {ResultFor(event), event ? event->PromotionalBundles : engine::List<PromotionalBundle>()};
}

engine::Task<RecordAnswer<AMOEState>> LocalPromotionalPlayAdaptor::TryGetAMOEStatus() {
    co_await AsyncDelay();
    co_return m_freeEntries.TryGetAMOEStatus();
}

engine::Task<RecordAnswer<AMOEState>> LocalPromotionalPlayAdaptor::TryAMOERequest(std::string) {
    co_await AsyncDelay();
    co_return m_freeEntries.TryAMOERequest();
}

engine::Task<Answer<int>> LocalPromotionalPlayAdaptor::TryGetNumberOfTokensGrantedPerAMOERequest() {
    co_await AsyncDelay();
    co_return m_freeEntries.TryGetNumberOfTokensGrantedPerAMOERequest();
}

engine::Task<RecordAnswer<EventRedeemableSets>> LocalPromotionalPlayAdaptor::TryGetActiveRedeemableSets() {
    const auto [result, sets] = m_collections.TryGetActiveRedeemableSets();
    co_return {result, sets};
}

engine::Task<Answer<std::string>> LocalPromotionalPlayAdaptor::TryInitiateRedemption(std::string redemptionItemId) {
    co_await AsyncDelay();
    const RequestResult result = m_collections.TryInitiateRedemption(redemptionItemId);
    co_return {result, result == RequestResult::Success ? k_playerEmail : ""};
}

engine::Task<RecordAnswer<EventCardState>> LocalPromotionalPlayAdaptor::TryStartPlay() {
    co_await AsyncDelay();
    if (m_events.TryGetActiveEvent()) co_await AsyncDelay();  // a second delay, as the real adapter sends two requests here
    // Looks the event up anew, so one that ended during the delays is refused.
    co_return m_cards.TryStartPlay();
}

engine::Task<RecordAnswer<EventCardState>> LocalPromotionalPlayAdaptor::TryGetEventCardState() {
    co_await AsyncDelay();
    co_return m_cards.TryGetEventCardState();
}

engine::Task<RecordAnswer<ScratchResult>> LocalPromotionalPlayAdaptor::TryScratch(int selectedSlot) {
    co_await AsyncDelay();
    // The slot is checked after the delay: of two overlapping requests for slot 3, the later finds
    // the slot revealed or the card gone, and fails.
    co_return m_cards.TryScratch(selectedSlot);
}

engine::Task<RecordAnswer<RestrictionsResponse>> LocalPromotionalPlayAdaptor::TryGetPurchaseRestrictions() {
    return engine::CompletedTask(RecordAnswer<RestrictionsResponse>{RequestResult::Failed});
}

void LocalPromotionalPlayAdaptor::SetIapProductIds(engine::List<std::string>) {
    throw engine::Error("The simulator approves no purchases");
}

// Being no coroutine, it throws from the call itself, not from the awaited task.
engine::Task<RequestResult> LocalPromotionalPlayAdaptor::TryApproveDocuments(engine::List<std::string>) {
    throw engine::Error("The simulator has no legal documents");
}

std::optional<TermsAndConditionsResponse> LocalPromotionalPlayAdaptor::TryGetCachedTermsAndConditionsResponse() const {
    throw engine::Error("The simulator has no legal documents");
}

engine::Task<RequestResult> LocalPromotionalPlayAdaptor::TryUpdateEmail(std::string) {
    throw engine::Error("The simulator keeps no e-mail address");
}

}  // namespace promo_play
