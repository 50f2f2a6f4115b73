/*
 * Lets testers create, list and delete events at the configurator over HTTP. OnStarted fills the
 * form with defaults, and OnFetchToken gets the bearer token, kept in m_token, without which the
 * other three requests aren't sent. OnCreateEvent has TryCreateEventConfig and its helpers turn
 * the form into JSON before it posts it. The four requests go through Send, which adds the token
 * and the timeout. The button's colour shows the outcome, and for events the response text gives
 * the details.
 */
#include "app/qa/promo_play/zendry_promo_play_event_setup_ui.h"

#include <fmt/core.h>

#include "app/qa/promo_play/event_setup_entries.h"
#include "engine/app/device_clock.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "kit/debug/request_colours.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/try_deserialise.h"

namespace qa {

namespace {

const engine::Registered<EventSetupSettings> s_eventSetupSettings;
const engine::Registered<ZENDRYPromoPlayEventSetupUI> s_zendryPromoPlayEventSetupUI;

// Starts with a slash because it is appended directly to ConfiguratorBase.
constexpr const char* k_configurations = "/configurator/v1/configurations";

// The one member read from the token answer. Its key is the name that OAuth 2 gives to it.
struct TokenAnswer {
    std::string access_token;

    void Describe(engine::Fields& f) { f("access_token", access_token); }
};

// Blanks around the number are allowed, so " 12 " gives 12; text that isn't a whole number gives
// nothing.
std::optional<int> Number(const std::string& text) { return engine::ParseInt(engine::Trim(text)); }

// Whole seconds, with any fraction dropped. The result is negative when the second time lies
// before the first.
std::int64_t SecondsBetween(const DateTimeEntry& from, const DateTimeEntry& to) {
    return (to.GetDateTimeAsDateTime() - from.GetDateTimeAsDateTime()).ticks / engine::TimeSpan::k_ticksPerSecond;
}

}  // namespace

void EventSetupSettings::Describe(engine::Fields& f) {
    f("TokenEndpoint", TokenEndpoint)("ConfiguratorBase", ConfiguratorBase)("ClientId", ClientId)("Audience", Audience);
}

void ZENDRYPromoPlayEventSetupUI::Describe(engine::Fields& f) {
    using Self = ZENDRYPromoPlayEventSetupUI;
    f("Settings", m_settings)("ResponseText", m_responseText)("StartDateTime", m_startDateTime)("AmoeEndTime", m_amoeEndTime);
    f("GracePeriodEndTime", m_gracePeriodEndTime)("EndDateTime", m_endDateTime)("PreEventDurationInput", m_preEventDurationInput);
    f("TumblingWindowDurationInput", m_tumblingWindowDurationInput)("ClientSecretInput", m_clientSecretInput);
    f("EventIdInput", m_eventIdInput)("TumblingWindowGrantsLimitInput", m_tumblingWindowGrantsLimitInput);
    f("MiniGameCostInput", m_miniGameCostInput)("GrantsOnEventEntryInput", m_grantsOnEventEntryInput);
    f("AmoeGrantsPerEntryInput", m_amoeGrantsPerEntryInput)("BundleIdInput", m_bundleIdInput)("GrantAmountInput", m_grantAmountInput);
    f("PrizePoolAmountInput", m_prizePoolAmountInput)("PrizePoolCurrencyCodeInput", m_prizePoolCurrencyCodeInput);
    f("TermsAndConditionsToggle", m_termsAndConditionsToggle)("PrivacyPolicyToggle", m_privacyPolicyToggle);
    f("TabNavigationHelper", m_tabNavigationHelper)("AuthenticateButton", m_authenticateButton)("CreateButton", m_createButton);
    f("DeleteButton", m_deleteButton)("FetchEventsButton", m_fetchEventsButton)("OnFetchToken", &Self::OnFetchToken);
    f("OnCreateEvent", &Self::OnCreateEvent)("OnDeleteEvent", &Self::OnDeleteEvent);
    f("OnFetchAvailableEventIds", &Self::OnFetchAvailableEventIds);
}

void ZENDRYPromoPlayEventSetupUI::OnStarted() {
    FillDefaults();
    // Takes every text field below this object, so a field added to the scene needs no change
    // here.
    m_tabNavigationHelper->RegisterInputFields(Object().FindAllInChildren<engine::TextField>());
}

void ZENDRYPromoPlayEventSetupUI::FillDefaults() {
    // Reads the clock once, so that the four times lie exactly 4, 6 and 7 days after the start.
    // TrySetGracePeriods then gets 2 days for using tokens and 1 day for redeeming.
    const engine::DateTime now = GetEngine().Clock().UtcNow();
    m_startDateTime->SetDateTime(now);
    m_amoeEndTime->SetDateTime(now + engine::TimeSpan::Days(4));
    m_gracePeriodEndTime->SetDateTime(now + engine::TimeSpan::Days(6));
    m_endDateTime->SetDateTime(now + engine::TimeSpan::Days(7));
    // A sixth of a day is 4 hours, the same as the "PT4H" that TryCreateEventConfig falls back on;
    // the day below matches its "PT24H".
    m_tumblingWindowDurationInput->SetDuration(k_secondsInDay / 6);
    m_preEventDurationInput->SetDuration(k_secondsInDay);
    m_tumblingWindowGrantsLimitInput->SetText(std::to_string(k_defaultTumblingWindowGrantsLimit));
    m_miniGameCostInput->SetText(std::to_string(k_defaultMiniGameCost));
    m_grantsOnEventEntryInput->SetText(std::to_string(k_defaultGrantsOnEventEntry));
    m_amoeGrantsPerEntryInput->SetText(std::to_string(k_defaultAmoeGrantsPerEntry));
    m_bundleIdInput->SetText(k_defaultBundleId);
    m_grantAmountInput->SetText(std::to_string(k_defaultGrantsForBundle));
}

// An empty result means that the reason is already in the response text, so the caller only has to
// colour its button.
std::optional<std::string> ZENDRYPromoPlayEventSetupUI::TryCreateEventConfig() {
    if (m_eventIdInput->Text().empty()) {
        m_responseText->SetText("Event ID is required");
        return std::nullopt;
    }
    // The event ends at the free entry end time, not at m_endDateTime. The later times go in as
    // grace periods: with the defaults the event ends after 4 days, tokens can be used until day 6
    // and prizes redeemed until day 7. Durations are ISO 8601 texts, with a fixed one where the
    // field gives none.
    EventConfig config{
        .eventId = m_eventIdInput->Text(),
        .eventStartsAt = m_startDateTime->GetDateTimeAsDateTime(),
        .eventEndsAt = m_amoeEndTime->GetDateTimeAsDateTime(),
        .miniGameCost = CreateListWithSingleTokenConfigEntry(m_miniGameCostInput->Text(), k_defaultMiniGameCost),
        .tumblingWindowDuration = m_tumblingWindowDurationInput->TryGetDurationAsDurationString().value_or("PT4H"),
        .tumblingWindowGrantsLimit =
            CreateListWithSingleTokenConfigEntry(m_tumblingWindowGrantsLimitInput->Text(), k_defaultTumblingWindowGrantsLimit),
        .grantsOnEventEntry = CreateListWithSingleTokenConfigEntry(m_grantsOnEventEntryInput->Text(), k_defaultGrantsOnEventEntry),
        .amoeGrantsPerEntry = CreateListWithSingleTokenConfigEntry(m_amoeGrantsPerEntryInput->Text(), k_defaultAmoeGrantsPerEntry),
        .preEventDuration = m_preEventDurationInput->TryGetDurationAsDurationString().value_or("PT24H"),
    };
    // Stops at the first failure, so that its message isn't replaced by one about the bundles.
    if (!TrySetGracePeriods(config) || !TrySetBundles(config)) return std::nullopt;

    const std::optional<int> prize = Number(m_prizePoolAmountInput->Text());
    // The amount has no default, unlike the token amounts, so an unreadable one ends the attempt
    // with an error.
    if (!prize) throw engine::Error("The prize pool's amount is no whole number");
    // The prize amount goes in as entered, while token amounts are turned into hundredths.
    config.prizePool = {*prize, m_prizePoolCurrencyCodeInput->Text()};
    if (m_termsAndConditionsToggle->IsOn()) config.legalDocuments.Add(LegalDocumentConfig::TermsAndConditions());
    if (m_privacyPolicyToggle->IsOn()) config.legalDocuments.Add(LegalDocumentConfig::PrivacyPolicy());
    return foundation::Json::Serialize(config);
}

// Turns the gaps between the form's times into the three grace periods. Both redeeming and removal
// count from the end of the token grace period, so removal falls 180 days after m_endDateTime.
bool ZENDRYPromoPlayEventSetupUI::TrySetGracePeriods(EventConfig& config) {
    constexpr std::int64_t k_secondsOfData = 180 * k_secondsInDay;
    const std::int64_t redeemSeconds = SecondsBetween(*m_gracePeriodEndTime, *m_endDateTime);
    // Each entry's text is a reference into config, so the loop below writes straight into it.
    // With the default times the seconds are 172800, 86400 and 15638400, that is 2, 1 and 181
    // days.
    const struct {
        const char* name;
        std::int64_t seconds;
        std::string& text;
    } periods[] = {{"Token Use", SecondsBetween(*m_amoeEndTime, *m_gracePeriodEndTime), config.tokenUseGracePeriod},
                   {"Redeem Prize", redeemSeconds, config.redeemPrizeGracePeriod},
                   {"Remove Data", redeemSeconds + k_secondsOfData, config.removeDataGracePeriod}};
    for (const auto& period : periods) {
        const std::optional<std::string> duration = TryGetDurationAsDurationString(period.seconds);
        if (!duration) m_responseText->SetText(fmt::format("{} Duration is invalid", period.name));
        // Periods before this one are already written, but the caller drops the whole config on
        // false.
        if (!duration) return false;
        period.text = *duration;
    }
    return true;
}

bool ZENDRYPromoPlayEventSetupUI::TrySetBundles(EventConfig& config) {
    // No ids means an event without bundles, which is valid; the amounts are then not looked at.
    if (m_bundleIdInput->Text().empty()) return true;
    const std::vector<std::string> ids = engine::Split(m_bundleIdInput->Text(), ',');
    const std::vector<std::string> amounts = engine::Split(m_grantAmountInput->Text(), ',');
    // Ids and amounts are paired by position, so "a,b" with "5,10" gives a 500 hundredths and b
    // 1000. Different counts would leave an id without its amount.
    if (ids.size() != amounts.size()) {
        m_responseText->SetText("bundle id input number of elements does not match grand amount input number of elements.");
        return false;
    }
    for (std::size_t i = 0; i < ids.size(); ++i) {
        config.promotionalBundles.Add({ids[i], CreateListWithSingleTokenConfigEntry(amounts[i], k_defaultGrantsForBundle)});
    }
    return true;
}

// Makes a list of one entry, with the amount in hundredths: "3" becomes 300. Text that is no
// number counts as 0 and so takes the default, as do amounts below 1 or above k_most.
engine::List<TokenConfig> ZENDRYPromoPlayEventSetupUI::CreateListWithSingleTokenConfigEntry(const std::string& text, int defaultAmount) {
    // k_most is 21474836, the largest amount whose product with 100, here 2147483600, still fits
    // an int.
    constexpr int k_hundredths = 100, k_most = std::numeric_limits<int>::max() / k_hundredths;
    const int amount = Number(text).value_or(0);
    return {{(amount >= 1 && amount <= k_most ? amount : defaultAmount) * k_hundredths, k_defaultTokenType}};
}

engine::Task<> ZENDRYPromoPlayEventSetupUI::OnFetchToken() {
    // The OAuth 2 client credentials grant, sent as a form. The secret comes from the input field
    // and isn't part of the settings.
    const foundation::Query form{{"grant_type", "client_credentials"},
                                 {"client_id", m_settings->ClientId},
                                 {"client_secret", m_clientSecretInput->Text()},
                                 {"audience", m_settings->Audience}};
    backend::HttpRequestBuilder request;
    request.Post(foundation::QueryText(form)).WithUrl(m_settings->TokenEndpoint);
    request.AddHeader("Content-Type", "application/x-www-form-urlencoded");

    // Cleared before sending, so that Send adds no old token to this request and a failed attempt
    // leaves none behind.
    m_token.clear();
    const backend::HttpResponse response = co_await Send(request);
    m_authenticateButton->SetColour(debug::OutcomeColour(response.Success()));
    if (!response.Success()) co_return;
    const auto answer = promo_play::TryDeserialise<TokenAnswer>(response.Body);
    // A successful answer without a readable token is an error; m_token stays empty, and the other
    // requests are still refused.
    if (!answer) throw engine::Error("The answer with the configurator's token can't be read");
    m_token = answer->access_token;
}

// Checks only that a token is there. One that the server no longer accepts shows up as a failed
// request instead.
bool ZENDRYPromoPlayEventSetupUI::HasTokenFor(engine::Image& button) {
    if (!m_token.empty()) return true;
    button.SetColour(debug::OutcomeColour(false));
    m_responseText->SetText("Token is null or empty, please authenticate first");
    return false;
}

// Works on its own copy of the builder and hands on the provider's task, so the caller does the
// waiting.
engine::Task<backend::HttpResponse> ZENDRYPromoPlayEventSetupUI::Send(backend::HttpRequestBuilder request) {
    // Only the token request gets here without a token, since the others ask HasTokenFor first.
    if (!m_token.empty()) request.AddHeader("Authorization", "Bearer " + m_token);
    request.WithTimeoutSeconds(backend::HttpRequest::k_defaultHttpRequestTimeout);
    return foundation::ServiceManager::Get<backend::GameManagerService>()->RequestProvider().SendRequest(request.Build());
}

engine::Task<> ZENDRYPromoPlayEventSetupUI::OnCreateEvent() {
    const std::optional<std::string> config = TryCreateEventConfig();
    if (!config) m_createButton->SetColour(debug::OutcomeColour(false));
    // Without a config HasTokenFor isn't called, so its message can't replace the one about the
    // form.
    if (!config || !HasTokenFor(*m_createButton)) co_return;

    backend::HttpRequestBuilder request;
    request.Post(*config).WithUrl(m_settings->ConfiguratorBase + k_configurations).AddHeader("Content-Type", "application/json");
    const backend::HttpResponse response = co_await Send(request);
    // Shown after a failure too, as the body may say what the configurator refused.
    m_responseText->SetText(response.Body);
    m_createButton->SetColour(debug::OutcomeColour(response.Success()));
}

engine::Task<> ZENDRYPromoPlayEventSetupUI::OnFetchAvailableEventIds() {
    // Checked before anything is sent; HasTokenFor has then already coloured the button and given
    // the reason.
    if (!HasTokenFor(*m_fetchEventsButton)) co_return;
    const backend::HttpResponse response =
        co_await Send(backend::HttpRequestBuilder().Get().WithUrl(m_settings->ConfiguratorBase + k_configurations));
    m_fetchEventsButton->SetColour(debug::OutcomeColour(response.Success()));
    if (!response.Success()) {
        m_responseText->SetText(fmt::format("Failed to fetch events: {}", response.ResultCode));
        co_return;
    }
    std::string ids;
    for (const FetchedEventConfig& event : foundation::Json::Deserialize<engine::List<FetchedEventConfig>>(response.Body)) {
        ids += event.eventId + "\n";
    }
    m_responseText->SetText(ids);
    engine::WriteLog(engine::LogLevel::Info, ids);
}

engine::Task<> ZENDRYPromoPlayEventSetupUI::OnDeleteEvent() {
    if (!HasTokenFor(*m_deleteButton)) co_return;
    // Copied before the wait, so that a failure message names the id that was sent even if the
    // field has changed since.
    const std::string id = m_eventIdInput->Text();
    // The path takes the id with "quorvel-" in front, whereas the field and the posted config hold
    // it without. PathSegment encodes the id, so that a character such as a slash stays within its
    // segment.
    const std::string path = fmt::format("{}/QX7/{}", k_configurations, foundation::PathSegment("quorvel-" + id));
    const backend::HttpResponse response =
        co_await Send(backend::HttpRequestBuilder().Delete().WithUrl(m_settings->ConfiguratorBase + path));
    m_responseText->SetText(response.Success() ? response.Body : fmt::format("Failed to delete event: {}\n{}", id, response.ResultCode));
    m_deleteButton->SetColour(debug::OutcomeColour(response.Success()));
}

}  // namespace qa
