/*
 * Turns calls to the analytics libraries into JSON objects and hands them to the shared record,
 * each with the name of its library and of the call. Most methods do no more than that. The
 * exceptions are the attribution library, which also resolves deep links and holds back a result
 * until it is started, and the product library, which stops recording events and revenue after an
 * opt-out. Some calls are recorded under another name than their method's, which matters to
 * whoever searches the record.
 */
#include "stand_ins/device/analytics/recording_sdks.h"

#include "engine/base/waits.h"
#include "engine/input/input.h"
#include "services/backend/core/url_encoder.h"

namespace stand_ins {

using engine::Value;

// Makes a JSON object with one member for each entry, in the order in which the map is walked.
template <class Map>
static Value ObjectOf(const Map& map) {
    Value::Object members;
    members.reserve(map.size());
    for (const auto& [name, value] : map) members.push_back({name, value});
    return members;
}

// Keeps "not told" apart from a real value: an empty optional becomes null, while false or 0 is
// written as such.
template <class T>
static Value ValueOrNull(const std::optional<T>& value) {
    return value ? Value(*value) : Value();
}

AttributionSdk::AttributionSdk(SdkRecord& record, engine::Input& input) : m_record(record), m_input(input) {
    input.DeepLinkOpened().Add(this, &AttributionSdk::OnLinkOpened);
}

void AttributionSdk::SetCustomLinkDomain(const std::string& domain) {
    Write("SetCustomLinkDomain", {{"value", domain}});
    m_linkDomain = domain;
    // A link may have been opened before the domain was known, and OnLinkOpened would have passed
    // over it then. So the current link is tried again, now against the new domain.
    OnLinkOpened(m_input.DeepLink());
}

void AttributionSdk::StartPurchaseConnector(const PurchaseConnectorOptions& options) {
    Write("StartPurchaseConnector", {{"isSandbox", options.isSandbox},
                                     {"logsSubscriptions", options.logsSubscriptions},
                                     {"logsInAppPurchases", options.logsInAppPurchases},
                                     {"reportsValidation", options.reportsValidation}});
}

void AttributionSdk::SubscribeToDeepLinks(engine::Listener<const DeepLinkResult&> listener) {
    Write("SubscribeToDeepLinks");
    m_deepLinkResolved.Add(listener);
}

void AttributionSdk::Start() {
    Write("Start");
    // The flag has to be set before Deliver is called, or the link would only be put back to wait.
    // The exchange empties the waiting place, so a second Start doesn't deliver the same link
    // again. Listeners must have subscribed by now to hear of it.
    m_isStarted = true;
    if (auto link = std::exchange(m_waitingLink, std::nullopt)) Deliver(std::move(*link));
}

void AttributionSdk::Deliver(DeepLinkResult result) {
    if (m_isStarted) {
        m_deepLinkResolved(result);
    } else {
        // Only one result can wait; a later one takes the place of an earlier one.
        m_waitingLink = std::move(result);
    }
}

void AttributionSdk::OnLinkOpened(const std::string& link) {
    // The slash after the domain is part of the test, so a longer host name that merely begins
    // with the domain doesn't match. Links that don't match are dropped without a result.
    if (!link.starts_with("https://" + m_linkDomain + "/")) return;
    DeepLinkResult result;
    const std::size_t query = link.find('?');
    // Only the query is read, and the path has no effect. The query "a=1&b&c=x%20y" gives a as "1"
    // and c as "x y", while b is skipped for want of a sign. The split is at the first sign, so
    // "d=e=f" gives d the value "e=f". Values are decoded, names are not.
    for (const std::string& pair : engine::Split(query == link.npos ? "" : link.substr(query + 1), '&')) {
        const std::size_t sign = pair.find('=');
        if (sign != pair.npos) result.link.Set(pair.substr(0, sign), backend::UrlEncoder::UrlDecode(pair.substr(sign + 1)));
    }
    // A link of the right domain without a usable pair is still reported, as NotFound, so
    // listeners get an answer for it.
    result.status = result.link.empty() ? DeepLinkResult::Status::NotFound : DeepLinkResult::Status::Found;
    Deliver(std::move(result));
}

// Recorded as "LogEvent", the call name that the app and product libraries use too.
void AttributionSdk::SendEvent(const std::string& name, const analytics::TextProperties& values) {
    Value::Object details{{"name", name}};
    details.push_back({"values", ObjectOf(values)});
    Write("LogEvent", std::move(details));
}

void AttributionSdk::LogAdRevenue(const std::string& monetisationNetwork, MediationNetwork mediation, const std::string& currency,
                                  double revenue, const analytics::TextProperties& additionalParameters) {
    Write("LogAdRevenue", {{"network", monetisationNetwork},
                           {"mediation", engine::EnumName(mediation)},
                           {"currency", currency},
                           {"revenue", revenue},
                           {"values", ObjectOf(additionalParameters)}});
}

void AttributionSdk::SetConsentData(const ConsentData& consent) {
    Write("SetConsentData", {{"isSubjectToGdpr", consent.isSubjectToGdpr},
                             {"hasDataUsageConsent", ValueOrNull(consent.hasDataUsageConsent)},
                             {"hasAdsPersonalisation", ValueOrNull(consent.hasAdsPersonalisation)}});
}

void AttributionSdk::SetSharingFilterForPartners(const std::vector<std::string>& partners) {
    Write("SetSharingFilterForPartners", {{"value", Value::Array(partners.begin(), partners.end())}});
}

void SecondAttributionSdk::TrackEvent(const Event& event) {
    m_record.Write(k_name, "TrackEvent",
                   {{"token", event.token},
                    {"transactionId", event.transactionId},
                    {"revenue", ValueOrNull(event.revenue)},
                    {"currency", event.currency}});
}

// Recorded as "LogAdRevenue", like the first attribution library's call, so one search finds the
// ad revenue of both.
void SecondAttributionSdk::TrackAdRevenue(const AdRevenue& revenue) {
    m_record.Write(k_name, "LogAdRevenue",
                   {{"source", revenue.source},
                    {"revenue", revenue.revenue},
                    {"currency", revenue.currency},
                    {"network", revenue.network},
                    {"unit", revenue.unit},
                    {"placement", revenue.placement}});
}

engine::Task<AppAnalyticsSdk::DependencyStatus> AppAnalyticsSdk::CheckAndFixDependencies() {
    co_await engine::NextFrame();
    co_await engine::NextFrame();
    co_return dependencies;
}

void AppAnalyticsSdk::LogEvent(const std::string& name, const std::vector<Parameter>& parameters) {
    Value::Object values;
    // A parameter's value is a variant; the visit writes it as the JSON type of what it holds, so
    // a number isn't turned into text.
    for (const auto& [key, value] : parameters) values.push_back({key, std::visit([](const auto& one) { return Value(one); }, value)});
    m_record.Write(k_name, "LogEvent", {{"name", name}, {"values", std::move(values)}});
}

void ProductAnalyticsSdk::SetOptOut(bool optOut) {
    // The choice itself is recorded in both directions, even while the player is opted out; only
    // events and revenue are held back.
    m_record.Write(k_name, "SetOptOut", {{"value", optOut}});
    m_hasOptedOut = optOut;
}

void ProductAnalyticsSdk::SetTrackingOptions(const engine::OrderedMap<std::string, bool>& options) {
    m_record.Write(k_name, "SetTrackingOptions", {{"values", ObjectOf(options)}});
}

void ProductAnalyticsSdk::LogEvent(const std::string& name, const analytics::Properties& properties) {
    if (m_hasOptedOut) return;
    Value::Object details{{"name", name}, {"userId", m_userId}};
    // The event's own properties go under "values" and the user's under "user", so equal names in
    // the two can't clash.
    details.push_back({"values", analytics::ToJson(properties)});
    details.push_back({"user", m_userProperties});
    m_record.Write(k_name, "LogEvent", std::move(details));
}

// Unlike an event, a revenue line carries neither the user's id nor the user's properties.
void ProductAnalyticsSdk::LogRevenue(const analytics::IAPDetails& purchase, const analytics::Properties& properties) {
    if (m_hasOptedOut) return;
    m_record.Write(k_name, "LogRevenue",
                   {{"productId", purchase.productId},
                    {"quantity", purchase.quantity},
                    {"price", purchase.price},
                    {"revenueType", purchase.revenueType},
                    {"receipt", purchase.receipt},
                    {"receiptSignature", purchase.receiptSignature},
                    {"values", analytics::ToJson(properties)}});
}

}  // namespace stand_ins
