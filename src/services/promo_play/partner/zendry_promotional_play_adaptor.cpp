/*
 * Talks to the partner over HTTP for event data, free entries, redemptions, scratch cards and
 * purchase approval. Requests to the partner's own API go through Call, which adds the account's
 * token and renews it once if it is refused; requests to the play service go straight to Send with
 * the token that an entry has returned. A card runs from entry to init to start to scratch, and
 * the access and round found on the way are cached for one account and one event. A scratch whose
 * answer got lost is kept and sent again later, so that its outcome can still be shown.
 */
#include "services/promo_play/partner/zendry_promotional_play_adaptor.h"

#include <set>

#include "engine/base/text.h"
#include "kit/foundation/codecs/url.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/core/contracts.h"
#include "services/promo_play/partner/partner_routes.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"
#include "services/promo_play/try_deserialise.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

using foundation::Json;

namespace {

// Both prefixes end in a slash because the event id is appended directly.
constexpr const char* k_orchestratorEvents = "/orchestrator/v1/events/";
constexpr const char* k_purchaseEvents = "/purchases/v2/events/";
// Counts the first attempt too, so a purchase is repeated at most three times. This is apart from
// the k_maxRequestRetries that Send passes on for each single request.
constexpr int k_purchaseAttempts = 4;

// Converts the record in an answer to the type that callers expect.
template <class T, class Convert>
auto Converted(const RecordAnswer<T>& answer, Convert convert) -> RecordAnswer<std::invoke_result_t<Convert, const T&>> {
    // Without a record the convert function isn't called, and the reason for the failure is handed
    // on unchanged.
    if (!answer.value) return {answer.result};
    return {answer.result, std::invoke(convert, *answer.value)};
}

// Gives an empty string if no account can be read from the token, so callers can compare accounts
// without a special case.
std::string AccountOf(const IOAuthTokenStore& tokens) {
    return ZendryServiceUtilities::TryGetAccountIdFromToken(tokens.AccessToken()).value_or("");
}

// The result of a request about a card. An answer that reports an error, or doesn't show a card, is no success.
RequestResult ResultOfPlay(const RecordAnswer<GameStatePlay>& play) {
    // The error is checked before the card, so an answer with both counts as failed. Success
    // guarantees a gameResponse, which TryStartPlay relies on when it dereferences it.
    if (!play.value) return play.result;
    if (play.value->ContainsErrorGameResponse()) return RequestResult::Failed;
    return play.value->ContainsGameResponse() ? RequestResult::Success : RequestResult::FailedInvalidState;
}

// Passed and failed are the partner's word about the order itself. Everything else leaves the order undecided, and the partner can
// be asked again: a full limit is that of a day, and a status without a reason may come from a gateway, which knows of no order.
inventory::VerificationState VerdictOf(const backend::HttpResponse& response) {
    using enum inventory::VerificationState;
    using enum ZendryErrorCode;
    // Statuses that can come with a successful response and still decide nothing. Any other status
    // except APPROVED fails the order, so a new status that is only temporary must be added here.
    static const std::set<ApprovalStatus> s_undecided{ApprovalStatus::ERROR, ApprovalStatus::PURCHASE_IS_PENDING,
                                                      ApprovalStatus::MISSING_ACCOUNT_LINK, ApprovalStatus::PURCHASE_LIMITS_EXCEEDED};
    // Reasons that say something about the player, the place or the service, but don't condemn the
    // order. None is listed so that a problem without a reason isn't taken for a verdict.
    static const std::set<ZendryErrorCode> s_hindrances{None,
                                                        UnknownError,
                                                        InternalServerError,
                                                        EntryGeoBlocked,
                                                        EventVpnBlocked,
                                                        EntryLegalDocumentedNotApproved,
                                                        PurchaseIsPending,
                                                        PurchaseError,
                                                        PlayerNotFound,
                                                        PurchaseMissingAccountLink,
                                                        PurchaseLimitsExceeded};
    // A successful response whose body can't be read is no approval, but no refusal either.
    if (response.Success()) {
        const auto approval = TryDeserialise<ApprovalResponse>(response.Body);
        if (!approval || s_undecided.contains(approval->status)) return NOT_VERIFIED;
        return approval->status == ApprovalStatus::APPROVED ? PASSED : FAILED;
    }
    const auto problem = TryDeserialise<ErrorProblemDetails>(response.Body);
    // Only a known reason from the partner itself is a verdict. A number instead of a reason may come from a gateway, and a newer
    // reason is unknown to this version of the game.
    const bool isReason = problem && std::ranges::count(engine::EnumValues<ZendryErrorCode>(), problem->error) > 0;
    // For example, PURCHASE_IS_CANCELLED with isRetryable false gives FAILED, while the same
    // reason with isRetryable true, or PURCHASE_IS_PENDING, gives NOT_VERIFIED.
    return !isReason || problem->isRetryable || s_hindrances.contains(problem->error) ? NOT_VERIFIED : FAILED;
}

// Two reasons a: b and c: d are logged as "Error dict: {a:b,c:d}". A body that isn't a map of
// texts is passed over silently, as the log is only an aid.
void LogErrorDictionary(const std::string& body) {
    const auto reasons = TryDeserialise<engine::OrderedMap<std::string, std::string>>(body);
    if (!reasons) return;
    std::vector<std::string> entries;
    for (const auto& [key, value] : *reasons) entries.push_back(key + ":" + value);
    engine::WriteLog(engine::LogLevel::Info, "Error dict: {" + engine::Join(entries, ",") + "}");
}

}  // namespace

template <class T>
RecordAnswer<T> ZendryPromotionalPlayAdaptor::Reply::As() const {
    // The body of a failed reply isn't read here. Callers that need it, as for 412 or 403, take it
    // from the response.
    if (result != RequestResult::Success) return {result};
    const std::optional<T> record = TryDeserialise<T>(response.Body);
    return {record ? RequestResult::Success : RequestResult::FailedInvalidState, record};
}

template <class T>
auto ZendryPromotionalPlayAdaptor::Cached(T value) const -> CachedPlayState<T> {
    // A value cached at 12:00:00 expires at 13:00:00, as the constant is 3600 seconds.
    return {std::move(value), m_setup.timeProvider.UtcNow() + engine::TimeSpan::Seconds(k_playStateExpirySeconds)};
}

// Whether the cached value can be used: it hasn't expired, and belongs to the account that is signed in. Another one must not play
// with this one's entries.
bool ZendryPromotionalPlayAdaptor::IsFresh(const auto& cache) const {
    // This must be the same span as the one Cached adds, since the expiry time is judged together
    // with it. The parameter is auto because the two caches hold different types; an empty cache
    // is never fresh.
    const auto length = engine::TimeSpan::Seconds(k_playStateExpirySeconds);
    return cache && !framework::IsPauseOver(m_setup.timeProvider.UtcNow(), cache->expiryTime, length) &&
           m_playAccount == AccountOf(m_setup.signIn.tokens);
}

void ZendryPromotionalPlayAdaptor::SetEventId(const std::string& eventId) {
    // std::exchange stores the new id and returns the old one. Setting the same id again therefore
    // keeps the caches, and with them the card in play. An unanswered scratch needs no reset here,
    // because IsScratchUnanswered compares its game instance.
    if (std::exchange(m_workingEventId, eventId) == eventId) return;
    m_gameTokenCache.reset();
    m_roundIdCache.reset();
}

// Sends one request and turns each outcome except cancellation into a Reply. The texts are taken
// by value because the coroutine can be suspended while the caller's temporaries are destroyed.
auto ZendryPromotionalPlayAdaptor::Send(PartnerRoute route, std::string url, std::string token, std::string body) -> engine::Task<Reply> {
    // Without a token that the route requires, nothing is sent, and the response stays empty.
    if (route.token == PartnerRoute::Token::Required && token.empty()) co_return {RequestResult::FailedNoAccessToken};

    backend::HttpRequestBuilder request = ZendryServiceUtilities::RequestTo(url, m_setup.signIn.build);
    request.WithTimeoutSeconds(route.timeoutSeconds);
    if (route.token != PartnerRoute::Token::None) request.AddHeader("Authorization", "Bearer " + token);
    if (!body.empty()) request.AddHeader("Content-Type", "application/json");
    const std::string_view method = route.method;
    // Any method other than GET and PUT is sent as POST.
    method == "GET" ? request.Get() : method == "PUT" ? request.Put(body) : request.Post(body);

    backend::HttpResponse response;
    try {
        response = co_await m_setup.requests.SendRequest(request.Build(), k_maxRequestRetries, route.neverRetried);
    } catch (const engine::Cancelled&) {
        // Cancellation is passed on, so that the caller doesn't take it for a failed connection
        // and carry on.
        throw;
    } catch (const std::exception& error) {
        // The partner has sent an invalid address or token. The caller gets an answer all the same.
        response = backend::HttpResponse::ConnectionError(error.what());
    }
    // The route decides what a failed status means, so the same status can give different results
    // on different routes.
    co_return {response.Success() ? RequestResult::Success : route.ResultOfFailure(response), response};
}

// Sends a request with the account's token. If that is refused as unauthorised, the token is
// renewed and the request repeated once; the second reply is final, so a token that keeps being
// refused can't cause a loop.
auto ZendryPromotionalPlayAdaptor::Call(PartnerRoute route, std::string path, std::string body) -> engine::Task<Reply> {
    // The token and the account are noted before the first wait. Both can change during it, and
    // the checks below need to know what this request was sent with.
    const std::string url = m_setup.signIn.configuration.apiBaseUrl + path, token = m_setup.signIn.tokens.AccessToken();
    const std::string account = AccountOf(m_setup.signIn.tokens);
    Reply reply = co_await Send(route, url, token, body);
    if (reply.result != RequestResult::FailedUnauthorised) co_return reply;
    // If another call has renewed the token meanwhile, that one is used.
    const bool isOther = m_setup.signIn.tokens.AccessToken() != token;
    const TokenRenewal renewal = isOther ? TokenRenewal::Renewed : co_await m_authenticator.RefreshTokens();
    // If another account has signed in meanwhile, the request isn't repeated in its name.
    const bool isRenewed = renewal == TokenRenewal::Renewed && AccountOf(m_setup.signIn.tokens) == account;
    if (isRenewed) co_return co_await Send(route, url, m_setup.signIn.tokens.AccessToken(), body);
    // Only a refused renewal leaves FailedUnauthorised standing. If the renewal failed otherwise,
    // or the account has changed, the caller gets a server error, which doesn't claim that the
    // sign-in is void.
    if (renewal != TokenRenewal::Refused) reply.result = RequestResult::FailedServerError;
    co_return reply;
}

// For an event id abc and the orchestrator prefix this gives /orchestrator/v1/events/abc, to which
// callers append the rest.
std::string ZendryPromotionalPlayAdaptor::EventPath(const char* prefix) const { return prefix + foundation::PathSegment(m_workingEventId); }

engine::Task<RecordAnswer<PromotionalPlayInfo>> ZendryPromotionalPlayAdaptor::TryGetPromotionalPlayEventInfo() {
    co_return (co_await Call(PartnerRoutes::k_eventInfo, EventPath(k_orchestratorEvents))).As<PromotionalPlayInfo>();
}

// Enters the event and caches the access to the play service that the answer names. Every caller
// that only wants the state, such as the token balance, therefore also replaces m_gameTokenCache.
engine::Task<RecordAnswer<PromotionalPlayState>> ZendryPromotionalPlayAdaptor::TryGetPromotionalPlayState() {
    // Copied before the wait, because another account or event may be set while the request is
    // under way.
    const std::string account = AccountOf(m_setup.signIn.tokens), eventId = m_workingEventId;
    // A copy, so that removing 412 below affects this request alone and not the shared route.
    PartnerRoute route = PartnerRoutes::k_entry;
    // Just after the player has approved the terms, a refusal for missing approval (412) is tried again: the approval may reach
    // this part of the partner's servers a moment later.
    const bool hasJustApproved = m_hasJustApproved;
    if (hasJustApproved) route.neverRetried.Remove(412);
    Reply reply = co_await Call(route, EventPath(k_orchestratorEvents) + "/enter");
    // Cleared whatever the outcome, so the extra tries are granted to one entry. If the flag
    // wasn't set at the start, it is left alone, as an approval may have come in during the wait.
    if (hasJustApproved) m_hasJustApproved = false;
    // This has to come before As, which then sees a failure and doesn't try to read the terms as a
    // state.
    if (reply.response.ResultCode == 412) reply.result = KeepTermsAndConditions(reply.response.Body);
    const auto state = reply.As<PromotionalPlayState>();

    // The old access is dropped even if the entry failed, so EnterPlayService can tell from an
    // empty cache that this entry brought no game.
    m_gameTokenCache.reset();
    // The account is replaced in any case, while the round survives only if the account is still
    // the same.
    if (std::exchange(m_playAccount, account) != account) m_roundIdCache.reset();
    // If the event was changed during the wait, the state is still returned, but its access isn't
    // cached for the new event.
    if (state.value && state.value->game && eventId == m_workingEventId) {
        m_gameTokenCache = Cached(PlayAccess{state.value->game->url, state.value->game->token, state.value->eventDetails.gameInstanceId});
    }
    co_return state;
}

RequestResult ZendryPromotionalPlayAdaptor::KeepTermsAndConditions(const std::string& body) {
    // Cleared first, so that terms from an earlier refusal aren't shown when the new body can't be
    // read.
    m_termsAndConditions.reset();
    try {
        m_termsAndConditions = Json::DeserializeOrNone<TermsAndConditionsResponse>(body);
        return RequestResult::FailedTermsAndConditions;
    } catch (const engine::DataError&) {
        return RequestResult::FailedInvalidState;
    }
}

engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> ZendryPromotionalPlayAdaptor::TryGetEventInfo() {
    m_setup.requests.ClearRequestLogging();
    if (m_workingEventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    co_return Converted(co_await TryGetPromotionalPlayEventInfo(), &PromotionalPlayInfo::ToBaseInfo);
}

// Fetches the event's data and asks the given member function about the present time. The answer
// is also false if the request failed or the data belong to another event than the one now set, so
// callers must look at the result before they trust a false.
engine::Task<Answer<bool>> ZendryPromotionalPlayAdaptor::IsEventIn(bool (PromotionalPlayBaseInfo::*phase)(engine::DateTime) const) {
    const auto [result, info] = co_await TryGetEventInfo();
    co_return {result, info && info->EventId == m_workingEventId && (*info.*phase)(m_setup.timeProvider.UtcNow())};
}

// Needs both the player's state and the event's data. The state comes first, and if it can't be
// had, the second request is spared.
engine::Task<RecordAnswer<PromotionalPlayEvent>> ZendryPromotionalPlayAdaptor::TryGetActiveEvent() {
    m_setup.requests.ClearRequestLogging();
    if (m_workingEventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    const auto state = co_await TryGetPromotionalPlayState();
    if (!state.value) co_return {state.result};
    const auto [result, info] = co_await TryGetPromotionalPlayEventInfo();
    if (!info) co_return {result};
    co_return {result, state.value->ToEvent(*info, m_setup.timeProvider.UtcNow())};
}

engine::Task<Answer<int>> ZendryPromotionalPlayAdaptor::TryGetEntryTokenBalance() {
    m_setup.requests.ClearRequestLogging();
    if (m_workingEventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    const auto [result, state] = co_await TryGetPromotionalPlayState();
    // The 0 stands for an unknown balance if the result is a failure.
    co_return {result, state ? state->Balance() : 0};
}

// Sends a request for free entries only while the event takes them. The event's data are fetched
// anew each time, and no request follows if they are missing. An empty event id is caught by
// TryGetEventInfo, which also clears the request logging.
engine::Task<RecordAnswer<AMOEState>> ZendryPromotionalPlayAdaptor::CallInAmoeTime(PartnerRoute route, std::string body) {
    const auto [result, info] = co_await TryGetEventInfo();
    if (!info) co_return {result};
    // Checked before the cutoff, so if both apply the caller is told of the grace period.
    if (info->IsInGracePeriod(m_setup.timeProvider.UtcNow())) co_return {RequestResult::FailedInGracePeriod};
    if (info->IsInAmoeCutoff(m_setup.timeProvider.UtcNow())) co_return {RequestResult::FailedInCutoff};
    // The id comes from the data just checked, not from m_workingEventId, which may have changed
    // during the wait.
    const Reply reply = co_await Call(route, "/amoe/v2/" + foundation::PathSegment(info->EventId), body);
    co_return Converted(reply.As<ZendryAmoeState>(), &ZendryAmoeState::ToAMOEState);
}

engine::Task<RecordAnswer<AMOEState>> ZendryPromotionalPlayAdaptor::TryGetAMOEStatus() {
    return CallInAmoeTime(PartnerRoutes::k_amoeState, {});
}

engine::Task<RecordAnswer<AMOEState>> ZendryPromotionalPlayAdaptor::TryAMOERequest(std::string entryMethod) {
    return CallInAmoeTime(PartnerRoutes::k_amoeRequest, Json::Serialize(AmoeRequest{entryMethod}));
}

engine::Task<Answer<int>> ZendryPromotionalPlayAdaptor::TryGetNumberOfTokensGrantedPerAMOERequest() {
    const auto [result, state] = co_await TryGetAMOEStatus();
    co_return {result, state ? state->tokensGrantedPerRequest : 0};
}

engine::Task<RecordAnswer<EventRedeemableSets>> ZendryPromotionalPlayAdaptor::TryGetActiveRedeemableSets() {
    m_setup.requests.ClearRequestLogging();
    co_return Converted(co_await TryGetPromotionalPlayState(), &PromotionalPlayState::ToRedeemableSets);
}

// On success gives the email address from the partner's answer, otherwise an empty text with the
// reason in the result.
engine::Task<Answer<std::string>> ZendryPromotionalPlayAdaptor::TryInitiateRedemption(std::string redemptionItemId) {
    m_setup.requests.ClearRequestLogging();
    if (m_workingEventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    const std::string path = EventPath("/redemptions/v1/events/") + "/rewards/" + foundation::PathSegment(redemptionItemId) + "/redeem";
    const auto [result, redemption] = (co_await Call(PartnerRoutes::k_redemption, path)).As<RedemptionResponse>();
    co_return {result, redemption ? redemption->email : ""};
}

// No event is needed, since the path names the player only as "me" and the token tells who that
// is. The body of the answer isn't read, so a success status is enough.
engine::Task<RequestResult> ZendryPromotionalPlayAdaptor::TryUpdateEmail(std::string email) {
    m_setup.requests.ClearRequestLogging();
    co_return (co_await Call(PartnerRoutes::k_email, "/redemptions/v1/players/me/email", Json::Serialize(EmailUpdateRequest{email})))
        .result;
}

engine::Task<RequestResult> ZendryPromotionalPlayAdaptor::TryApproveDocuments(engine::List<std::string> documents) {
    m_setup.requests.ClearRequestLogging();
    if (m_workingEventId.empty()) co_return RequestResult::FailedEventIdNotSet;
    const std::string path = EventPath("/legal/v2/events/") + "/documents/approval";
    const Reply reply = co_await Call(PartnerRoutes::k_documentApproval, path, Json::Serialize(DocumentsApprovalRequest{documents}));
    // Lets the next entry repeat a 412 instead of taking it as final at once.
    if (reply.result == RequestResult::Success) m_hasJustApproved = true;
    co_return reply.result;
}

// Gives the access to the play service, from the cache if it is fresh and by a new entry if not.
// The access is returned as a copy, so callers can go on using it after the cache has been reset.
auto ZendryPromotionalPlayAdaptor::EnterPlayService() -> engine::Task<RecordAnswer<PlayAccess>> {
    if (!IsFresh(m_gameTokenCache)) {
        // A round goes with the access it was found under, so it isn't carried over to a new one.
        m_roundIdCache.reset();
        const RequestResult result = (co_await TryGetPromotionalPlayState()).result;
        if (result != RequestResult::Success) co_return {result};
        // The entry can succeed without naming a game, or the event may have changed meanwhile; in
        // both cases nothing was cached.
        if (!m_gameTokenCache) co_return {RequestResult::Failed};
    }
    if (!foundation::Url::Parse(m_gameTokenCache->value.url)) {
        // Otherwise the same unusable address would be found again until the cache expires.
        m_gameTokenCache.reset();
        co_return {RequestResult::FailedInvalidState};
    }
    co_return {RequestResult::Success, m_gameTokenCache->value};
}

engine::Task<RecordAnswer<GameStateInit>> ZendryPromotionalPlayAdaptor::TryGameInit(PlayAccess access) {
    // Only the answer to this init may say which round is open. If it fails or names none, the
    // cache stays empty, and TryScratch takes that as no open round.
    m_roundIdCache.reset();
    if (access.token.empty()) m_gameTokenCache.reset();
    const std::string body = Json::Serialize(GameInitRequest{access.gameInstanceId});
    // Send and not Call, because this token belongs to the play service, and renewing the
    // account's token wouldn't replace it.
    const auto init = (co_await Send(PartnerRoutes::k_gameInit, access.url + "/v1/init", access.token, body)).As<GameStateInit>();
    if (init.value && !init.value->currentRoundId.empty()) m_roundIdCache = Cached(init.value->currentRoundId);
    co_return init;
}

// Gets the card in play with an access that the caller already has, so that TryStartPlay can look
// for an open card without clearing the request logging halfway.
engine::Task<RecordAnswer<EventCardState>> ZendryPromotionalPlayAdaptor::TryGetEventCardStateInternal(PlayAccess access) {
    const auto [result, init] = co_await TryGameInit(access);
    if (!init) co_return {result};
    if (init->ContainsErrorGameResponse()) co_return {RequestResult::Failed};
    // No card may also mean that the last scratch ended it and the answer got lost, so that is
    // settled before the card is reported as gone.
    if (!init->ContainsGameResponse()) co_return co_await TryGetCardEndedUnseen(access);
    // The card is still open and its present state is known, so the old scratch needn't be
    // repeated.
    m_unansweredScratch.reset();
    co_return {result, init->gameResponse->ToCardState(m_workingEventId)};
}

engine::Task<RecordAnswer<EventCardState>> ZendryPromotionalPlayAdaptor::TryGetEventCardState() {
    m_setup.requests.ClearRequestLogging();
    const auto [result, access] = co_await EnterPlayService();
    if (!access) co_return {result};
    co_return co_await TryGetEventCardStateInternal(*access);
}

// Starts a new card only when it is certain that none is open. An open card, or one that ended
// unseen, is returned as SuccessGameAlreadyInProgress.
engine::Task<RecordAnswer<EventCardState>> ZendryPromotionalPlayAdaptor::TryStartPlay() {
    m_setup.requests.ClearRequestLogging();
    const auto [entered, access] = co_await EnterPlayService();
    if (!access) co_return {entered};
    const auto open = co_await TryGetEventCardStateInternal(*access);
    if (open.value) co_return {RequestResult::SuccessGameAlreadyInProgress, open.value};
    // Any other failure leaves it unknown whether a card is open, so none is started. A network
    // error, for instance, ends here.
    if (open.result != RequestResult::FailedNoGameInProgress) co_return open;

    const std::string body = Json::Serialize(GameStartRequest{access->gameInstanceId});
    const Reply reply = co_await Send(PartnerRoutes::k_gameStart, access->url + "/v1/play", access->token, body);
    if (reply.response.ResultCode == 403) LogErrorDictionary(reply.response.Body);
    const auto start = reply.As<GameStatePlay>();
    if (const RequestResult result = ResultOfPlay(start); result != RequestResult::Success) co_return {result};
    // The round isn't cached from this answer. If m_roundIdCache is empty, the first TryScratch
    // finds the round with an init.
    co_return {RequestResult::Success, start.value->gameResponse->ToCardState(m_workingEventId)};
}

// Scratches one slot and keeps the request until an answer to it has been read. If the access or
// the round isn't fresh, an entry or an init comes first.
engine::Task<RecordAnswer<ScratchResult>> ZendryPromotionalPlayAdaptor::TryScratch(int selectedSlot) {
    m_setup.requests.ClearRequestLogging();
    const auto [entered, access] = co_await EnterPlayService();
    if (!access) co_return {entered};
    if (!IsFresh(m_roundIdCache)) {
        const RequestResult result = (co_await TryGameInit(*access)).result;
        if (result != RequestResult::Success) co_return {result};
        // Without a round the scratch can go on only if an unanswered one for the same game is
        // there to be repeated. This check also guarantees that m_unansweredScratch has a value
        // when it is dereferenced below.
        if (!m_roundIdCache && !IsScratchUnanswered(*access)) co_return {RequestResult::FailedNoGameInProgress};
    }

    // If there is no open round, the earlier request is sent unchanged, with its own slot and
    // round, whatever slot the player has now chosen.
    const GamePlayRequest request =
        m_roundIdCache ? GamePlayRequest{access->gameInstanceId, {selectedSlot}, m_roundIdCache->value} : *m_unansweredScratch;
    const auto play = co_await SendScratch(*access, request);
    // Any record counts as an answer, even one that reports an error. Only without a record does
    // the outcome stay unknown, and the request is kept.
    m_unansweredScratch = play.value ? std::nullopt : std::optional(request);
    if (play.result != RequestResult::Success) {
        // The next scratch then starts with an init, which tells whether the round is still open.
        m_roundIdCache.reset();
        co_return {play.result};
    }
    if (play.value->roundCompleted) {
        // A finished card needs a new entry, so the next call must not find the old access.
        m_gameTokenCache.reset();
        m_roundIdCache.reset();
    }
    ScratchResult scratch = play.value->ToScratchResult(m_workingEventId);
    // If slot 3 was repeated but the player has now scratched slot 5, the revealed slot moves from
    // 3 to 5, where he expects it. For a new scratch both numbers are the same.
    scratch.EventCardState->MoveRevealedSlot(request.gameRequest.scratchPosition, selectedSlot);
    co_return {RequestResult::Success, scratch};
}

auto ZendryPromotionalPlayAdaptor::SendScratch(PlayAccess access, GamePlayRequest request) -> engine::Task<RecordAnswer<GameStatePlay>> {
    const std::string body = Json::Serialize(request);
    auto play = (co_await Send(PartnerRoutes::k_gameScratch, access.url + "/v1/play", access.token, body)).As<GameStatePlay>();
    // The result may become a failure while the record stays. TryScratch depends on this to tell
    // an answer with an error from no answer at all.
    play.result = ResultOfPlay(play);
    co_return play;
}

// Sends the last scratch again if its answer got lost, to learn whether it has ended the card. If it hasn't, the player finds the
// card as he left it, and his next scratch shows what this one has revealed.
engine::Task<RecordAnswer<EventCardState>> ZendryPromotionalPlayAdaptor::TryGetCardEndedUnseen(PlayAccess access) {
    if (!IsScratchUnanswered(access)) co_return {RequestResult::FailedNoGameInProgress};
    const int slot = m_unansweredScratch->gameRequest.scratchPosition;
    const auto play = co_await SendScratch(access, *m_unansweredScratch);
    // The scratch is kept here, as its outcome is still unknown and can be asked for again.
    if (play.result == RequestResult::FailedNetworkError) co_return {play.result};
    // The card is given up if the partner doesn't repeat his answer, or if it has ended with another scratch, on another device:
    // nothing may keep the player from the next card.
    if (play.result != RequestResult::Success || !play.value->HasEndedAt(slot)) {
        m_unansweredScratch.reset();
        co_return {RequestResult::FailedNoGameInProgress};
    }
    EventCardState card = play.value->gameResponse->ToCardState(m_workingEventId);
    // If the lost scratch was on slot 3, the card is shown with slot 3 still covered.
    // m_unansweredScratch stays set, so the next TryScratch repeats that request and reveals the
    // outcome.
    card.RevealedSlots.Remove(slot);
    co_return {RequestResult::Success, card};
}

engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> ZendryPromotionalPlayAdaptor::TryGetPromotionalBundles() {
    co_return Converted(co_await TryGetEventInfo(), [](const PromotionalPlayBaseInfo& info) { return info.PromotionalBundles; });
}

engine::Task<RecordAnswer<RestrictionsResponse>> ZendryPromotionalPlayAdaptor::TryGetPurchaseRestrictions() {
    if (m_workingEventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    // The partner is asked about the id from the online authenticator, not about the account in
    // the token. Without it no request is made.
    const std::string player = m_setup.onlineAuthenticator.Id();
    if (player.empty()) co_return {RequestResult::FailedNoExternalId};
    const std::string path = EventPath(k_purchaseEvents) + "/restrictions?externalPlayerId=" + foundation::PercentEncode(player);
    auto restrictions = (co_await Call(PartnerRoutes::k_purchaseRestrictions, path)).As<RestrictionsResponse>();
    if (restrictions.value) {
        // Both amounts are divided by the same factor, so the granted total and the limit stay
        // comparable.
        restrictions.value->grantedTotal /= ZendryConstants::tokenAdjustmentFactor;
        restrictions.value->limit /= ZendryConstants::tokenAdjustmentFactor;
    }
    co_return restrictions;
}

// Asks for approval until the partner gives an answer that isn't marked as retryable, or the
// attempts are used up. The event id is a parameter because an order may belong to another event
// than the one now set.
auto ZendryPromotionalPlayAdaptor::TryApprovePurchase(std::string eventId, std::string body, const char* platform) -> engine::Task<Reply> {
    if (eventId.empty()) co_return {RequestResult::FailedEventIdNotSet};
    const std::string path = k_purchaseEvents + foundation::PathSegment(eventId) + "/" + platform + "/approval";
    for (int attempt = 1;; ++attempt) {
        const Reply reply = co_await Call(PartnerRoutes::k_purchaseApproval, path, body);
        const auto problem = reply.response.Success() ? std::nullopt : TryDeserialise<ErrorProblemDetails>(reply.response.Body);
        // A failure whose body can't be read ends the loop, as nothing says that a repeat would
        // help. The fourth reply is returned even if it is marked as retryable.
        if (!problem || !problem->isRetryable || attempt == k_purchaseAttempts) co_return reply;
    }
}

engine::Task<RecordAnswer<ApprovalResponse>> ZendryPromotionalPlayAdaptor::TryApprovePurchaseIos(IosApprovalRequest request) {
    co_return (co_await TryApprovePurchase(m_workingEventId, Json::Serialize(request), "ios")).As<ApprovalResponse>();
}

engine::Task<RecordAnswer<ApprovalResponse>> ZendryPromotionalPlayAdaptor::TryApprovePurchaseAndroid(AndroidApprovalRequest request) {
    co_return (co_await TryApprovePurchase(m_workingEventId, Json::Serialize(request), "android")).As<ApprovalResponse>();
}

engine::Task<> ZendryPromotionalPlayAdaptor::VerifyPurchase(inventory::StoreProduct product, inventory::OrderInfo order, Verdict callback) {
    using enum inventory::VerificationState;
    m_setup.requests.ClearRequestLogging();
    const bool isPromotional =
        order.PromotionalEvent ? !order.PromotionalEvent->empty() : m_iapProductIds.Contains(product.Definition.StoreSpecificId);
    if (!isPromotional) co_return callback(PASSED, 0);

    // An order keeps the event it was bought for, even if another has been set since. The event
    // now set is used only if the order names none.
    const std::string eventId = order.PromotionalEvent.value_or(m_workingEventId);
    Reply reply;
    if (!order.AppleSignedTransaction.empty()) {
        reply = co_await TryApprovePurchase(eventId, Json::Serialize(IosApprovalRequest{order.AppleSignedTransaction}), "ios");
    } else if (const auto request = AndroidApprovalRequest::TryCreateFromReceiptBody(order.Receipt)) {
        reply = co_await TryApprovePurchase(eventId, Json::Serialize(*request), "android");
    } else {
        // Without a signed transaction or a readable receipt there is nothing to show the partner,
        // so the order fails without a request.
        co_return callback(FAILED, 0);
    }
    callback(VerdictOf(reply.response), 0);
}

}  // namespace promo_play
