/*
 * Keeps the player's consent answers on the device and at the backend in step. A fetch puts the
 * backend's list into the service's data store, Merge has the local store compare that list with
 * its own answers, and PerformMerge then takes remote answers over or sends local ones. Save
 * stores an answer before it sends it, so a failed send leaves it unmarked for a later merge.
 * Sends of one category queue behind a lock, while a shared count of sent answers tells Update
 * that a list it has just fetched may be too old.
 */
#include "services/backend/player_data/consent_service.h"

#include "kit/framework/time/time_provider.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/service_base.h"

namespace backend {

using engine::Task;
using JsonObject = engine::Value::Object;

namespace {

constexpr const char* k_putConsentContentType = "application/vnd.quorvel.player-summary.consent.v1+json";

std::string ConsentPath(const std::string& playerId) { return "/player-summary/" + playerId + "/consent"; }

}  // namespace

GMConsentService::GMConsentService(ServiceBase& service, const IOnlineAuthenticator& online, const framework::ITimeProvider& time,
                                   foundation::IDataStoreManager& dataStoreManager)
    : m_service(service), m_online(online), m_time(time), m_store(dataStoreManager) {
    service.Player().Bind(this, &GMConsentService::Uninitialise);
}

void GMConsentService::SetDefaultConsentVersionForCategory(std::string_view category, std::string version) {
    m_defaultConsentCategoryVersions.Set(category, std::move(version));
}

Task<> GMConsentService::Initialise(ManualMerge manualMerge) {
    if (m_isInitialised) co_return;
    if (m_online.AuthenticatedAndOnline()) co_await GetRemoteConsentList();
    Merge(manualMerge);
    m_isInitialised = true;
    OnInitialised();
}

// Bound to the service's Player() in the constructor. Only the fetched list goes; the stored
// answers stay, and the next Initialise fetches and merges again.
void GMConsentService::Uninitialise() {
    m_isInitialised = false;
    m_service.DataStore().ConsentList = nullptr;
}

Task<> GMConsentService::Update(ManualMerge manualMerge) {
    if (!m_online.AuthenticatedAndOnline()) co_return;
    const int sentBefore = m_answersSent;
    co_await GetRemoteConsentList();
    // If an answer was sent while the list was fetched, the list may lack it, although it counts as sent: so the list is fetched
    // again.
    if (m_answersSent != sentBefore) co_return co_await Update(manualMerge);
    Merge(manualMerge);
}

// Without a list, as when the client has been offline since the start, the store is initialised
// from an empty one. A merge is handed over only if there is a callback, the player should be
// asked and something differs; nothing is carried out then until the receiver calls PerformMerge.
void GMConsentService::Merge(const ManualMerge& manualMerge) {
    const auto& list = m_service.DataStore().ConsentList;
    const ConsentMergeOperation operation =
        m_store.Initialise(list ? list->requiredConsents : std::vector<ConsentListItem>(), !m_online.AuthenticatedAndOnline());
    if (manualMerge && operation.GetFinalAskPlayer() && operation.GetFinalMergeType() != MergeType::None) {
        manualMerge(operation);
    } else {
        PerformMerge(operation);
    }
}

void GMConsentService::PerformMerge(const ConsentMergeOperation& operation) {
    using enum MergeType;
    const bool isOffline = !m_online.AuthenticatedAndOnline();
    for (const auto& [category, value] : operation.consents) {
        // The version goes first, because the Save below may start a Send, and VersionToSend reads
        // the version back from the store.
        if (!value.Data.ConsentVersion.empty()) m_store.SaveVersion(category, value.Data.ConsentVersion);
        if (value.Type == LocalOutdated || value.Type == LocalAndRemoteOutdated) m_store.MergeRemoteToLocal(operation, isOffline, category);
        // LocalAndRemoteOutdated passes through both this step and the one before. OnSaved stays
        // silent, since the player has given no new answer here.
        if (value.Type == RemoteOutdated || value.Type == LocalAndRemoteOutdated) Save(category, value.Data.ConsentType, false);
    }
}

void GMConsentService::Save(const std::string& category, ConsentType type, bool invokeOnSaved) {
    const auto time = static_cast<std::uint64_t>(m_time.UtcNow().ToUnixSeconds());
    m_store.Save(category, type, time, true);
    // The task isn't awaited, so Save returns without knowing whether the backend took the answer.
    if (m_online.AuthenticatedAndOnline()) Send(category, type, time);
    if (invokeOnSaved) OnSaved(category, type);
}

// The category is taken by value, because Save doesn't wait and its reference may be gone before
// this coroutine ends. IsSent is asked only once the lock is held: with two equal answers in a
// row, the second call waits for the first and then finds nothing left to send.
Task<> GMConsentService::Send(std::string category, ConsentType type, std::uint64_t time) {
    const auto held = co_await m_sending[category].Take();
    if (m_store.IsSent(category)) co_return;  // an earlier call has sent the same answer
    if (!co_await PutRemoteConsent(category, type == ConsentType::Given, time)) co_return;
    ++m_answersSent;
    // Save may have stored another answer during the request, so the store is told which one the
    // backend took.
    m_store.MarkSent(category, type);
}

// Prefers the version stored for the category, then the default that was set for it, then "v1".
// The terms of service have a page address as their version instead, made from the HTTP domain,
// which must contain "api.": "api.host" gives "terms-of-service.host/versioned/1.html".
std::string GMConsentService::VersionToSend(const std::string& category) const {
    const ConsentTypeDataStoreResponse stored = LoadLocal(category);
    if (!stored.Error && stored.ConsentVersion != ConsentTypeData::k_unsetVersion) return stored.ConsentVersion;
    if (const std::string* version = m_defaultConsentCategoryVersions.Find(category)) return *version;
    if (category != ConsentCategory::TERMS_OF_SERVICE) return "v1";
    constexpr std::string_view k_api = "api.";
    std::string site = m_service.HttpDomain();
    return site.replace(site.find(k_api), k_api.size(), "terms-of-service.") + "/versioned/1.html";
}

Task<bool> GMConsentService::PutRemoteConsent(std::string category, bool isGiven, std::uint64_t time) {
    const JsonObject answer{{"consent-version", VersionToSend(category)}, {"consent-timestamp", time}, {"consent-given", isGiven}};
    auto route = m_service.Route(RouteKeys::PutTargetedAdsConsent, MethodType::PUT, ConsentPath(m_online.Id()) + "/" + category);
    route.WithOutboundContentType(k_putConsentContentType).AddAcceptHeaders({"application/json"}).WithBody(engine::WriteJson(answer));
    const Task<SimpleResponse> response = m_service.PerformManagedRoute<SimpleResponse>(route.Build());
    // Raised before the answer is awaited, so listeners learn nothing about success from it.
    OnPutRemoteConsent();
    co_return !(co_await response).WasError;
}

Task<ConsentTypeDataStoreResponse> GMConsentService::Load(std::string category) {
    co_await Update();
    OnLoaded();
    co_return LoadLocal(category);
}

engine::OrderedMap<std::string, ConsentTypeDataStoreResponse> GMConsentService::LoadAllLocal() const {
    engine::OrderedMap<std::string, ConsentTypeDataStoreResponse> all;
    for (const char* category : ConsentCategory::ALL) all.Set(category, LoadLocal(category));
    return all;
}

Task<GetRemoteConsentListResult> GMConsentService::GetRemoteConsentList() { return GetRemoteConsentList(m_service, m_online.Id()); }

Task<GetRemoteConsentListResult> GMConsentService::GetRemoteConsentList(ServiceBase& asPlayer, std::string playerId) {
    auto route = asPlayer.Route(RouteKeys::GetConsentList, MethodType::GET, ConsentPath(playerId));
    const auto list =
        co_await asPlayer.PerformManagedRoute<ConsentsListModel>(route.AddAcceptHeaders({ConsentsListModel::k_contentType}).Build());
    // The list goes to the data store of asPlayer, with or without an error, whereas Merge and the
    // link lookup read that of m_service.
    asPlayer.DataStore().ConsentList = std::make_shared<ConsentsListModel>(list);
    OnGetRemoteConsentList();
    co_return GetRemoteConsentListResult{list, list.WasError};
}

std::string GMConsentService::GetLinkByCategoryAndRel(std::string_view category, std::string_view rel) const {
    const auto& list = m_service.DataStore().ConsentList;
    return list ? list->GetLinkByServiceAndRel(category, rel) : std::string();
}

// Not a coroutine: the body is built before the function returns, so the two references needn't
// outlive the call.
Task<GDPRRemovalResponse> GMConsentService::StartGDPRDeletionRequest(const std::string& removalToken, const std::string& externalId) {
    const JsonObject request{{"data", JsonObject{{"removalToken", removalToken}, {"externalId", externalId}}}};
    auto route = m_service.Route(MethodType::POST, "/gdpr-service/removal-requests");
    route.WithOutboundContentType(GDPRRemovalResponse::k_contentType).AddAcceptHeaders({GDPRRemovalResponse::k_contentType});
    return m_service.PerformManagedRoute<GDPRRemovalResponse>(route.WithBody(engine::WriteJson(request)).Build());
}

void GMConsentService::Reset() { SwitchPlayerWithRemoteState({}); }

// Reset runs during the call itself, even before the returned task is awaited.
Task<> GMConsentService::SwitchPlayer() {
    Reset();
    return Update();
}

void GMConsentService::SwitchPlayerWithRemoteState(const GetRemoteConsentListResult& remote) {
    m_service.DataStore().ConsentList = std::make_shared<ConsentsListModel>(remote.data);
    m_store.Delete();
    // Merge needs the new list in place and the former player's answers deleted. It precedes the
    // loop because a new store takes no answers before its first merge.
    Merge();
    for (const ConsentListItem& item : remote.data.requiredConsents) {
        // An item without a timestamp was never answered and stays so. Of the others, only the
        // text "true" counts as given.
        const bool isAnswered = !item.timestamp.empty();
        if (isAnswered)
            m_store.Save(item.service, item.consentGiven == "true" ? ConsentType::Given : ConsentType::Denied, item.Time(), false);
    }
    m_isInitialised = true;
    OnInitialised();
}

}  // namespace backend
