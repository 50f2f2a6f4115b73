#pragma once

#include "app/qa/promo_play/event_config.h"
#include "engine/assets/asset.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace backend {
class HttpRequestBuilder;
struct HttpResponse;
}  // namespace backend

namespace engine {
class Image;
class Label;
class TextField;
class Toggle;
}  // namespace engine

namespace qa {

class DateTimeEntry;
class DurationEntry;
class TabNavigationHelper;

// Where the partner's configurator is, and who the tool is to it. The secret for that is in no file: a tester types it.
class EventSetupSettings : public engine::Asset {
public:
    static constexpr const char* k_path = "PromotionalPlay/EventSetupSettings";

    std::string TokenEndpoint;
    std::string ConfiguratorBase;  // without a "/" at its end
    std::string ClientId, Audience;

    void Describe(engine::Fields& f) override;
};

// Makes, lists and deletes the partner's events for testers. The token for that is kept in memory only.
class ZENDRYPromoPlayEventSetupUI : public engine::Component {
public:
    static constexpr int k_defaultTumblingWindowGrantsLimit = 1;
    static constexpr int k_defaultMiniGameCost = 5;
    static constexpr int k_defaultGrantsOnEventEntry = 5;
    static constexpr int k_defaultGrantsForBundle = 10;
    static constexpr int k_defaultAmoeGrantsPerEntry = 1;
    static constexpr const char* k_defaultBundleId = "vek-bundle-001-promo";
    static constexpr const char* k_defaultTokenType = "SE";
    static constexpr int k_secondsInDay = 86'400;

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void FillDefaults();

    // The event as it was typed; none when an input is wrong: the tool says which.
    std::optional<std::string> TryCreateEventConfig();
    bool TrySetGracePeriods(EventConfig& config);
    bool TrySetBundles(EventConfig& config);
    static engine::List<TokenConfig> CreateListWithSingleTokenConfigEntry(const std::string& text, int defaultAmount);

    engine::Task<> OnFetchToken();
    engine::Task<> OnCreateEvent();
    engine::Task<> OnFetchAvailableEventIds();
    engine::Task<> OnDeleteEvent();
    // Whether there is a token. Without one the button turns red, and the tool says why.
    bool HasTokenFor(engine::Image& button);
    engine::Task<backend::HttpResponse> Send(backend::HttpRequestBuilder request);

    engine::Shared<EventSetupSettings> m_settings;
    engine::Ref<engine::Label> m_responseText;
    engine::Ref<DateTimeEntry> m_startDateTime, m_amoeEndTime, m_gracePeriodEndTime, m_endDateTime;
    engine::Ref<DurationEntry> m_preEventDurationInput, m_tumblingWindowDurationInput;
    engine::Ref<engine::TextField> m_clientSecretInput, m_eventIdInput, m_tumblingWindowGrantsLimitInput, m_miniGameCostInput;
    engine::Ref<engine::TextField> m_grantsOnEventEntryInput, m_amoeGrantsPerEntryInput, m_bundleIdInput, m_grantAmountInput;
    engine::Ref<engine::TextField> m_prizePoolAmountInput, m_prizePoolCurrencyCodeInput;
    engine::Ref<engine::Toggle> m_termsAndConditionsToggle, m_privacyPolicyToggle;
    engine::Ref<TabNavigationHelper> m_tabNavigationHelper;
    engine::Ref<engine::Image> m_authenticateButton, m_createButton, m_deleteButton, m_fetchEventsButton;

    std::string m_token;
};

}  // namespace qa
