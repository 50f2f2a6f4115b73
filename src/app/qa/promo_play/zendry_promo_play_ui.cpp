/*
 * Runs a tester's page whose buttons each make one call to the partner or the promotional play
 * service and print what came back. OnStarted builds the page's own chain first: sign-in context,
 * authenticator, request layer, adaptor and service, all held by m_life, and the handlers depend
 * on it. The sign-in handlers and the account report share the context's token manager. Calls that
 * concern an event go through ForEvent, which hands the typed id to the service. The answer then
 * passes through Report, or is put into words by the handler itself, and ends in Respond.
 */
#include "app/qa/promo_play/zendry_promo_play_ui.h"

#include "app/bootstrap/game.h"
#include "app/qa/promo_play/answer_text.h"
#include "app/qa/promo_play/promotional_play_card_ui.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "kit/foundation/files/requires_file_systems.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/game_manager_service.h"
#include "services/promo_play/partner/zendry_promotional_play_adaptor.h"
#include "services/promo_play/promotional_play_service.h"
#include "services/promo_play/sign_in/auth_browser.h"
#include "services/promo_play/sign_in/requires_zendry_token_manager.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"
#include "services/settings/time_service.h"

namespace qa {

using foundation::ServiceManager;
using promo_play::RequestResult;
using promo_play::ZendryAuthenticator;

namespace {

const engine::Registered<ZENDRYPromoPlayUI> s_zendryPromoPlayUI;

// True or False tells only whether a value is present, so an empty string still counts as True. A
// missing account id gives "TryGetAccountId: result = False accountId = " with nothing behind the
// last sign.
std::string AccountLine(const char* what, const char* name, const std::optional<std::string>& value) {
    return fmt::format("{}: result = {} {} = {}", what, value ? "True" : "False", name, value.value_or(""));
}

}  // namespace

void ZENDRYPromoPlayUI::Describe(engine::Fields& f) {
    using Self = ZENDRYPromoPlayUI;
    // Fields and button handlers stand under string keys, separate from the C++ names, so the
    // compiler can't notice when a key and the data that uses it drift apart.
    f("EventId", m_eventId)("EntryMethod", m_entryMethod)("PrizeId", m_prizeId)("Documents", m_documents)("Email", m_email);
    f("ResponseText", m_responseText)("CardTemplate", m_cardTemplate)("CardUiParent", m_cardUiParent);
    f("SignInPopupTemplate", m_signInPopupTemplate)("OnAuthInPopupPressed", &Self::OnAuthInPopupPressed);
    f("OnAuthFBPressed", &Self::OnAuthFBPressed)("OnAuthSIWAPressed", &Self::OnAuthSIWAPressed);
    f("OnGetActiveEvent", &Self::OnGetActiveEvent)("OnGetEventInfo", &Self::OnGetEventInfo);
    f("OnGetEntryTokenBalance", &Self::OnGetEntryTokenBalance)("OnGetAmoeStatus", &Self::OnGetAmoeStatus);
    f("OnAmoeRequest", &Self::OnAmoeRequest)("OnRedeemableSetsRequest", &Self::OnRedeemableSetsRequest);
    f("OnPromotionalBundleRequest", &Self::OnPromotionalBundleRequest)("OnRedemptionRequest", &Self::OnRedemptionRequest);
    f("OnStartPromotionalPlay", &Self::OnStartPromotionalPlay)("OnGetPurchaseRestrictions", &Self::OnGetPurchaseRestrictions);
    f("OnDocumentApproval", &Self::OnDocumentApproval)("OnUpdateEmailAddress", &Self::OnUpdateEmailAddress);
    f("OnGetTnvIds", &Self::OnGetTnvIds)("OnGetResponseBodies", &Self::OnGetResponseBodies);
}

void ZENDRYPromoPlayUI::OnStarted() {
    using namespace promo_play;
    // The shared pointer itself goes into m_life, so the build data lives as long as the clients
    // made from it. With only a local pointer here, the reference could dangle after OnStarted.
    const auto& build = *m_life.New<std::shared_ptr<const foundation::BuildData>>(foundation::Build::Data(GetEngine().GetAssets()));
    ZendrySignInContext& signIn = CreateSignInContext(build);
    // OnAuthPressed later writes the chosen identity provider into this same context, which is why
    // the page keeps hold of it after the authenticator is built.
    m_signIn = signIn;
    m_tokens = signIn.tokens;
    m_authenticator = m_life.New<ZendryAuthenticator>(signIn, /*useFacebookClientLogin*/ true);
    // The listeners are added before any button can start a sign-in, so the first failure is
    // already shown.
    m_authenticator->OnOtherException.Add(this, &ZENDRYPromoPlayUI::OnOtherException);
    m_authenticator->OnAccessTokenRequestException.Add(this, &ZENDRYPromoPlayUI::OnAccessTokenRequestException);
    m_authenticator->OnAuthCodeRequestException.Add(this, &ZENDRYPromoPlayUI::OnAuthCodeRequestException);

    const auto& time = *ServiceManager::Get<settings::TimeService>();
    // This wraps the context's plain requests with retries, waits between them and a rate limit.
    // The adaptor gets the wrapper beside the context, whose own requests stay unwrapped.
    auto& requests = m_life.New<HttpRequestRetryController>(signIn.requests, m_life.New<DefaultRetryWaiterController>(signIn.clock),
                                                            m_life.New<RateLimiter>(), signIn.clock);
    auto& adaptor = m_life.New<ZendryPromotionalPlayAdaptor>(
        ZendryPromotionalPlayAdaptor::Setup{signIn, requests, time, *ServiceManager::Get<backend::GameManagerService>()});
    m_promotionalPlayService = m_life.New<PromotionalPlayService>(adaptor, time);
}

// Everything made here belongs to m_life, and the rest is borrowed from the engine, the services
// or the outside world. The object must carry a RequiresFileSystems component, since both file
// systems come from it.
promo_play::ZendrySignInContext& ZENDRYPromoPlayUI::CreateSignInContext(const foundation::BuildData& build) {
    using namespace promo_play;
    engine::Engine& engine = GetEngine();
    const auto files = Object().Find<foundation::RequiresFileSystems>();
    auto& records = m_life.New<foundation::DataStoreManager>(*files->UnencryptedFileSystem(), *files->EncryptedFileSystem());
    // A token manager handed over by a component on this object is used as it is and not owned
    // here. With no such component, or when it hands over none, a new manager over the page's own
    // records takes its place.
    const auto provider = Object().Find<RequiresZendryTokenManager>();
    const engine::Maybe<ZendryTokenManager> handed = provider ? provider->TokenManager() : nullptr;
    const auto partner = engine.GetAssets().Load<ZendrySettings>(ZendrySettings::k_settingsFilePath);
    const bootstrap::OutsideWorld& outside = bootstrap::Game::Running()->Outside();
    return m_life.New<ZendrySignInContext>(ZendrySignInContext{
        .configuration = partner->Configuration(build),
        .build = build,
        .requests = ServiceManager::Get<backend::GameManagerService>()->RequestProvider(),
        .tokens = handed ? *handed : m_life.New<ZendryTokenManager>(records),
        .cache = m_life.New<ZendryAuthenticationCacheManager>(records),
        .clock = engine.Clock(),
        .input = engine.GetInput(),
        .systemBrowser = outside.systemBrowser ? *outside.systemBrowser : m_life.New<EngineSystemBrowser>(engine.GetScreen()),
        .authBrowser = outside.authBrowser,
        .facebook = outside.facebook,
    });
}

engine::Task<> ZENDRYPromoPlayUI::OnAuthPressed(promo_play::ZendryIdentityProvider identityProvider) {
    // The provider has to be in the context before the first wait, because the authenticator was
    // built on that context.
    m_signIn->identityProvider = identityProvider;
    // Renewal is tried first, and the short circuit decides the rest. Renewed makes the left side
    // false, so Authenticate is skipped and the account is reported. Any other outcome starts a
    // full sign-in, and only if that fails too is the branch entered.
    if (co_await m_authenticator->RefreshTokens() != promo_play::TokenRenewal::Renewed && !co_await m_authenticator->Authenticate()) {
        // Clears what an earlier sign-in may have left, so that a failed attempt doesn't leave its
        // access token in use.
        m_tokens->SetAccessToken("");
        co_return;
    }
    ReportAccount();
}

// Goes straight to a full sign-in: unlike OnAuthPressed it tries no renewal, leaves the identity
// provider as it was, and doesn't clear the access token on failure.
engine::Task<> ZENDRYPromoPlayUI::OnAuthInPopupPressed() {
    using promo_play::ZendryAuthWebviewController;
    engine::SceneObject& popup = Object().GetStage().Create(*m_signInPopupTemplate);
    // The popup template must hold this controller somewhere among its children, as the result is
    // used without a test.
    const engine::Ref<ZendryAuthWebviewController> page = *popup.FindInChildren<ZendryAuthWebviewController>();
    m_authenticator->SetWebViewController(page);
    const bool isSignedIn = co_await m_authenticator->Authenticate();
    // Takes the page away again whatever the outcome, so that a later sign-in from the other
    // buttons isn't led into this popup.
    m_authenticator->SetWebViewController({});
    // The popup may have gone while the sign-in was waiting, so the reference is tested before it
    // is used again.
    if (page) page->AuthenticationDone(isSignedIn);
    if (isSignedIn) ReportAccount();
}

// Each Respond replaces the label's text, so the email line is the one left on screen; the account
// id can still be read in the log.
void ZENDRYPromoPlayUI::ReportAccount() {
    Respond(AccountLine("TryGetAccountId", "accountId", m_tokens->TryGetAccountId()));
    Respond(AccountLine("TryGetAccountEmail", "email", m_tokens->TryGetAccountEmail()));
}

// This handler and the two after it only show what went wrong. What happens to the token is up to
// the handler that waits for Authenticate.
void ZENDRYPromoPlayUI::OnOtherException(const std::string& message) {
    Respond("ZendryAuthenticator threw `other` exception with message: " + message);
}

void ZENDRYPromoPlayUI::OnAccessTokenRequestException(const std::string& error, const std::string& description) {
    Respond("ZendryAuthenticator threw `AccessTokenRequestException` exception with error: " + error + ", description: " + description);
}

void ZENDRYPromoPlayUI::OnAuthCodeRequestException(const std::string& error, const std::string& description) {
    Respond("ZendryAuthenticator threw `AuthorizationCodeRequestException` exception with error: " + error +
            ", description: " + description);
}

// The text is read at every call, so an edited id counts from the next press. Handlers that bypass
// this, such as OnGetEntryTokenBalance, leave the service with the id it already had.
promo_play::PromotionalPlayService& ZENDRYPromoPlayUI::ForEvent() {
    m_promotionalPlayService->SetEventId(m_eventId->Text());
    return *m_promotionalPlayService;
}

// Callers drop the returned task and don't wait, so the strings and the request are taken by
// value: the coroutine needs them after the caller has returned.
template <class Value>
engine::Task<> ZENDRYPromoPlayUI::Report(std::string operation, std::string value, engine::Task<promo_play::Answer<Value>> request) {
    const promo_play::Answer<Value> answer = co_await request;
    Respond(fmt::format("{}: result = {}, {} = {}", operation, engine::EnumName(answer.result), value, TextOf(answer.value)));
}

void ZENDRYPromoPlayUI::Respond(const std::string& line) {
    m_responseText->SetText(line);
    engine::WriteLog(engine::LogLevel::Info, line);
}

engine::Task<> ZENDRYPromoPlayUI::OnGetActiveEvent() {
    const auto [result, event] = co_await ForEvent().TryGetActiveEvent();
    std::string line = fmt::format("TryGetActiveEvent: result = {}, activeEvent = {}", engine::EnumName(result), TextOf(event));
    const auto terms = m_promotionalPlayService->TryGetCachedTermsAndConditionsResponse();
    // Only a failure over terms lists the documents, taken from the response the service has
    // cached; a response without a list adds no ids. They are parted by spaces here, while
    // OnDocumentApproval splits its input at commas.
    if (result == RequestResult::FailedTermsAndConditions && terms) {
        line += ", document ids =";
        for (const auto& document : terms->documents.value_or(engine::List<promo_play::DocumentInfo>())) line += " " + document.documentId;
    }
    Respond(line);
}

void ZENDRYPromoPlayUI::OnGetEventInfo() { Report("TryGetEventInfo", "eventInfo", ForEvent().TryGetEventInfo()); }

void ZENDRYPromoPlayUI::OnGetEntryTokenBalance() {
    Report("GetEntryTokenBalance", "tokenBalance", m_promotionalPlayService->GetEntryTokenBalance());
}

void ZENDRYPromoPlayUI::OnGetAmoeStatus() { Report("TryGetAmoeStatus", "state", ForEvent().TryGetAMOEStatus()); }

void ZENDRYPromoPlayUI::OnAmoeRequest() { Report("TryAMOERequest", "state", ForEvent().TryAMOERequest(m_entryMethod->Text())); }

void ZENDRYPromoPlayUI::OnRedeemableSetsRequest() { Report("TryGetActiveRedeemableSets", "sets", ForEvent().TryGetActiveRedeemableSets()); }

void ZENDRYPromoPlayUI::OnPromotionalBundleRequest() {
    Report("TryGetPromotionalBundles", "promotionalBundles", ForEvent().TryGetPromotionalBundles());
}

void ZENDRYPromoPlayUI::OnGetPurchaseRestrictions() {
    Report("TryGetPurchaseRestrictions", "purchaseRestrictions", ForEvent().TryGetPurchaseRestrictions());
}

engine::Task<> ZENDRYPromoPlayUI::OnRedemptionRequest() {
    // This answer is a single value that TextOf writes out, not a result with a value beside it,
    // so Report doesn't fit.
    Respond("TryRedemptionRequest: result = " + TextOf(co_await ForEvent().TryInitiateRedemption(m_prizeId->Text())));
}

engine::Task<> ZENDRYPromoPlayUI::OnStartPromotionalPlay() {
    const auto answer = co_await ForEvent().TryStartPlay();
    Respond(fmt::format("TryStartPlay: result = {}, eventCardState = {}", engine::EnumName(answer.result), TextOf(answer.value)));
    // A game already in progress opens the card just as a fresh start does; any other result ends
    // with the line above.
    if (answer.result != RequestResult::Success && answer.result != RequestResult::SuccessGameAlreadyInProgress) co_return;
    engine::SceneObject& view = Object().GetStage().Create(*m_cardTemplate, m_cardUiParent.Get());
    // The card works with this page's own service, and so with the event id typed here.
    co_await view.Find<PromotionalPlayCardUI>()->SetPromotionalPlay(*m_promotionalPlayService);
}

engine::Task<> ZENDRYPromoPlayUI::OnDocumentApproval() {
    engine::List<std::string> ids;
    // An empty field gives an empty list, whatever Split would make of it, and the request is
    // still sent. "a,b" gives the ids "a" and "b"; spaces around a comma aren't removed here.
    if (const std::string& text = m_documents->Text(); !text.empty()) {
        for (const std::string& id : engine::Split(text, ',')) ids.Add(id);
    }
    Respond("TryApproveDocuments: result = " + engine::EnumName(co_await ForEvent().TryApproveDocuments(ids)));
}

engine::Task<> ZENDRYPromoPlayUI::OnUpdateEmailAddress() {
    Respond("TryUpdateEmail: result = " + engine::EnumName(co_await m_promotionalPlayService->TryUpdateEmail(m_email->Text())));
}

// The service answers this and the next one from what it holds, so there is nothing to wait for.
void ZENDRYPromoPlayUI::OnGetTnvIds() {
    Respond("GetTnvIds: tnvList = [" + engine::Join(m_promotionalPlayService->GetTnvIds(), ",") + "]");
}

void ZENDRYPromoPlayUI::OnGetResponseBodies() {
    Respond("GetResponseBodies: responseBodies = [" + engine::Join(m_promotionalPlayService->GetResponseBodies(), ",") + "]");
}

}  // namespace qa
