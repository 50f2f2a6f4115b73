/*
 * Drives a testers' screen for promotional play: controls bound in Describe call the handlers,
 * which ask the service and write its answers into labels. OnInitLocalAdapter has to run before
 * the other requests, since it finds or makes the service and then enables the controls that
 * OnStarted disabled. m_adaptor is set just when that service runs on the simulator, and the
 * methods that steer the simulator test it first. Requests are coroutines, so their labels change
 * only once an answer is there. Actions that can change the tester's tokens or prizes end in
 * OnRefreshInvoked, which reads the shown state anew.
 */
#include "app/qa/promo_play/promotional_play_ui.h"

#include "app/qa/promo_play/answer_text.h"
#include "app/qa/promo_play/promotional_play_card_ui.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "kit/debug/request_colours.h"
#include "kit/foundation/files/requires_file_systems.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/roots/app_mono.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/promotional_play_service.h"
#include "services/promo_play/simulator/local_promotional_play_adaptor.h"
#include "services/settings/time_service.h"

namespace qa {

using foundation::ServiceManager;
using promo_play::ItemSelectionMode;
using promo_play::PayoutMode;
using promo_play::RequestResult;

namespace {

const engine::Registered<PromotionalPlayUI> s_promotionalPlayUI;

// Fills a dropdown with the members of an enumeration, in their order: an option's index is the member's value.
template <class Mode>
void FillModes(engine::Dropdown& dropdown, const std::string& prefix) {
    // Index and value agree only while the enumeration counts from 0 without gaps. ChosenMode and
    // ShowModes cast between the two and rely on this.
    engine::List<std::string> options;
    for (const Mode mode : engine::EnumValues<Mode>()) options.Add(prefix + engine::EnumName(mode));
    dropdown.SetOptions(options);
    dropdown.SetValueSilently(0);
}

// Turns the chosen index back into a member, the reverse of FillModes: with the third option
// chosen, Value() is 2 and the result is the member whose value is 2.
template <class Mode>
Mode ChosenMode(const engine::Ref<engine::Dropdown>& dropdown) {
    return static_cast<Mode>(dropdown->Value());
}

}  // namespace

// The strings are the keys of the fields and handlers and are separate from the C++ names. Whoever
// changes a string must change the data that uses it as well.
void PromotionalPlayUI::Describe(engine::Fields& f) {
    using Self = PromotionalPlayUI;
    f("ConfigUrlInputField", m_configUrlInputField)("TokensText", m_tokensText)("EventStateText", m_eventStateText);
    f("OutputText", m_outputText)("PromotionalPlayText", m_promotionalPlayText)("AmoeText", m_amoeText);
    f("RedeemablesText", m_redeemablesText)("RedeemablesDropdown", m_redeemablesDropdown)("RedeemButton", m_redeemButton);
    f("PayoutModeDropdown", m_payoutModeDropdown)("EntryTokenSelectionModeDropdown", m_entryTokenSelectionModeDropdown);
    f("CollectableSelectionModeDropdown", m_collectableSelectionModeDropdown);
    f("InGameItemSelectionModeDropdown", m_inGameItemSelectionModeDropdown)("Interactables", m_interactables);
    f("CardTemplate", m_cardTemplate)("AmoeStatus", m_amoeStatus)("GetTokenByRequest", m_getTokenByRequest);
    f("AmoeRequest", m_amoeRequest)("AsynchDelayToggle", m_asynchDelayToggle);
    f("OnInitLocalAdapter", &Self::OnInitLocalAdapter)("OnRefreshInvoked", &Self::OnRefreshInvoked);
    f("OnStartPromotionalPlay", &Self::OnStartPromotionalPlay)("OnGetAMOEStatus", &Self::OnGetAMOEStatus);
    f("OnGetAMOETokensPerRequest", &Self::OnGetAMOETokensPerRequest)("OnRequestAMOETokens", &Self::OnRequestAMOETokens);
    f("OnRedemption", &Self::OnRedemption)("OnResetAMOEGrant", &Self::OnResetAMOEGrant)("OnAddEntryTokens", &Self::OnAddEntryTokens);
    f("OnResetEntryTokens", &Self::OnResetEntryTokens)("OnResetCollectionItems", &Self::OnResetCollectionItems);
    f("OnResetPlayState", &Self::OnResetPlayState);
}

// Fills the dropdowns before it listens to them, so that filling can't reach the handlers.
void PromotionalPlayUI::OnStarted() {
    FillModes<PayoutMode>(*m_payoutModeDropdown, "Payout mode: ");
    FillModes<ItemSelectionMode>(*m_entryTokenSelectionModeDropdown, "Entry Token:");
    FillModes<ItemSelectionMode>(*m_collectableSelectionModeDropdown, "Collectable: ");
    FillModes<ItemSelectionMode>(*m_inGameItemSelectionModeDropdown, "In Game Item: ");
    m_payoutModeDropdown->Changed().Add(this, &PromotionalPlayUI::OnPayoutModeChanged);
    m_entryTokenSelectionModeDropdown->Changed().Add(this, &PromotionalPlayUI::OnEntryTokenSelectionModeChanged);
    m_collectableSelectionModeDropdown->Changed().Add(this, &PromotionalPlayUI::OnCollectionSelectionModeChanged);
    m_inGameItemSelectionModeDropdown->Changed().Add(this, &PromotionalPlayUI::OnInGameItemSelectionModeChanged);
    m_asynchDelayToggle->Changed().Add(this, &PromotionalPlayUI::OnToggleAsynchDelay);
    // There is no service yet, and most request handlers use m_promotionalPlayService without a
    // test. OnInitLocalAdapter enables the controls once it is set.
    SetupInteractables(false);
}

void PromotionalPlayUI::SetupInteractables(bool enabled) {
    for (const auto& control : m_interactables) control->SetInteractable(enabled);
}

// Runs in a fixed order: service, adaptor, configuration, controls, modes, first refresh. Each
// step needs what the earlier ones have set.
engine::Task<> PromotionalPlayUI::OnInitLocalAdapter() {
    const auto registered = ServiceManager::Get<promo_play::PromotionalPlayService>();
    // A simulator from an earlier visit to the screen is still registered and is taken again, so
    // CreateSimulator runs only when the registry holds no service.
    m_promotionalPlayService = registered ? registered.Get() : co_await CreateSimulator();
    // Gives null when the service talks to another adapter. The screen then still shows and
    // requests things, but leaves configuration and modes alone.
    m_adaptor = dynamic_cast<promo_play::LocalPromotionalPlayAdaptor*>(&m_promotionalPlayService->Adapter());

    const std::string& address = m_configUrlInputField->Text();
    // Without an address nothing is sent, and the empty text makes LoadConfiguration take the
    // configuration from the app's resources.
    const std::string json = address.empty() ? "" : co_await DownloadConfig(address);
    if (m_adaptor) LoadConfiguration(json);
    SetupInteractables(true);
    if (m_adaptor) ShowModes();
    // Comes after SetupInteractables(true), because OnGetRedeemableSets has the last word on
    // whether the redeem controls are enabled.
    OnRefreshInvoked();
}

// Makes a simulator of the partner's service. It lives as long as the app, so that the screen finds it again when it is opened
// later.
engine::Task<promo_play::PromotionalPlayService*> PromotionalPlayUI::CreateSimulator() {
    // The app's life owns all that is made here. Objects owned by this screen would be gone while
    // the registered service still used them.
    engine::Life& life = framework::AppMono::Instance()->GetLife();
    const auto& time = *ServiceManager::Get<settings::TimeService>();
    // Needs a RequiresFileSystems component on this same object, with both file systems already
    // set.
    const auto files = Object().Find<foundation::RequiresFileSystems>();
    auto& records = life.New<foundation::DataStoreManager>(*files->UnencryptedFileSystem(), *files->EncryptedFileSystem());
    auto& simulator = life.New<promo_play::LocalPromotionalPlayAdaptor>(promo_play::LocalPromotionalPlayAdaptor::Setup{
        .fileSystem = *files->UnencryptedFileSystem(),
        .resources = life.New<foundation::EngineResourceLoader>(GetEngine().GetAssets()),
        .timeProvider = time,
        .dataStoreManager = records,
        .clock = GetEngine().Clock(),
        .random = GetEngine().Random(),
    });
    auto& service = life.New<promo_play::PromotionalPlayService>(simulator, time);
    ServiceManager::Add(service);
    // The caller waits for this, so the controls stay disabled until the service is initialised.
    co_await service.Initialise();
    co_return &service;
}

// Takes the path by value, so that the coroutine has its own copy while it waits, whatever happens
// to the input field's text.
engine::Task<std::string> PromotionalPlayUI::DownloadConfig(std::string path) {
    constexpr int k_timeoutSeconds = 5;
    const backend::HttpRequest request = backend::HttpRequestBuilder().Get().WithUrl(path).WithTimeoutSeconds(k_timeoutSeconds).Build();
    const backend::HttpResponse response =
        co_await ServiceManager::Get<backend::GameManagerService>()->RequestProvider().SendRequest(request);
    // A failed download gives the same empty text as a missing address, so it too ends with the
    // configuration from the resources.
    co_return response.Success() ? response.Body : "";
}

// The configuration is loaded before this returns. Errors are logged.
void PromotionalPlayUI::LoadConfiguration(std::string json) {
    if (json.empty()) {
        m_adaptor->LoadFullConfigurationFromResource("PromotionalPlay/PromoPlayConfig");
    } else {
        m_adaptor->LoadFullConfigurationFromJson(std::move(json));
    }
}

// Shows the modes that the simulator has after loading, which needn't be the first options chosen
// by FillModes. The values are set silently, or the change handlers would write them straight
// back. The caller has to make sure that m_adaptor is set.
void PromotionalPlayUI::ShowModes() {
    m_payoutModeDropdown->SetValueSilently(static_cast<int>(m_adaptor->GetPayoutMode()));
    m_entryTokenSelectionModeDropdown->SetValueSilently(static_cast<int>(m_adaptor->GetEntryTokenSelectionMode()));
    m_collectableSelectionModeDropdown->SetValueSilently(static_cast<int>(m_adaptor->GetCollectableSelectionMode()));
    m_inGameItemSelectionModeDropdown->SetValueSilently(static_cast<int>(m_adaptor->GetInGameItemSelectionMode()));
}

// Awaits none of the three requests. They may finish in any order, which does no harm as each
// writes to controls of its own.
void PromotionalPlayUI::OnRefreshInvoked() {
    OnGetActiveEvent();
    OnGetTokenBalance();
    OnGetRedeemableSets();
}

engine::Task<> PromotionalPlayUI::OnGetActiveEvent() {
    if (!m_promotionalPlayService) co_return;
    const auto [result, event] = co_await m_promotionalPlayService->TryGetActiveEvent();
    // After a failure the label keeps its last text, unlike the token label, which falls back to
    // default numbers.
    if (result == RequestResult::Success) m_eventStateText->SetText(TextOf(event));
}

engine::Task<> PromotionalPlayUI::OnGetTokenBalance() {
    const auto [result, event] = co_await m_promotionalPlayService->TryGetActiveEvent();
    // Success alone isn't enough, as there may be no active event. Without one the label reads 1
    // token to play and 0 left; with a cost of 2 and a balance of 5 it reads 2 and 5.
    const bool isKnown = result == RequestResult::Success && event;
    m_tokensText->SetText(
        fmt::format("PLAY {} Token(s).\n {} Token(s) Left", isKnown ? event->EntryTokenCost : 1, isKnown ? event->EntryTokenBalance : 0));
}

engine::Task<> PromotionalPlayUI::OnGetRedeemableSets() {
    const auto [result, sets] = co_await m_promotionalPlayService->TryGetActiveRedeemableSets();
    m_redeemablesText->SetText(TextOf(sets));
    m_redeemablesDropdown->SetOptions(sets ? sets->FindRedeemableSets() : engine::List<std::string>());
    // The old choice may lie beyond the end of the new list, so the choice goes back to the first
    // option.
    m_redeemablesDropdown->SetValueSilently(0);
    // OnRedemption uses the chosen index without a check, so the button must be off while the list
    // is empty.
    const bool canRedeem = !m_redeemablesDropdown->Options().empty();
    m_redeemablesDropdown->SetInteractable(canRedeem);
    m_redeemButton->SetInteractable(canRedeem);
}

engine::Task<> PromotionalPlayUI::OnStartPromotionalPlay() {
    const auto answer = co_await m_promotionalPlayService->TryStartPlay();
    m_promotionalPlayText->SetText("Start Play result = " + TextOf(answer));
    OnRefreshInvoked();
    // The card is created whatever the answer was; without a card in play it shows no slots. It
    // hangs two levels above this object, so this object needs a parent and a grandparent.
    engine::SceneObject& view = Object().GetStage().Create(*m_cardTemplate, Object().Parent()->Parent().Get());
    PromotionalPlayCardUI& card = *view.Find<PromotionalPlayCardUI>();
    // Added before the wait below, so that closing the card early refreshes this screen too.
    card.completionCallback.Add(this, &PromotionalPlayUI::OnRefreshInvoked);
    co_await card.SetPromotionalPlay(*m_promotionalPlayService);
}

// The colour marks only that a request is under way and goes back after any answer. Whether it
// succeeded is told by the result's name in the text.
engine::Task<> PromotionalPlayUI::OnGetAMOEStatus() {
    m_amoeStatus->SetColour(debug::k_waitingColour);
    const auto [result, state] = co_await m_promotionalPlayService->TryGetAMOEStatus();
    m_amoeText->SetText(fmt::format("result = {}\nstatus = {}", engine::EnumName(result), TextOf(state)));
    m_amoeStatus->SetColour(debug::k_untouchedColour);
}

engine::Task<> PromotionalPlayUI::OnGetAMOETokensPerRequest() {
    m_getTokenByRequest->SetColour(debug::k_waitingColour);
    const auto answer = co_await m_promotionalPlayService->GetNumberOfTokensGrantedPerAMOERequest();
    m_amoeText->SetText("Tokens granted per request = " + TextOf(answer));
    m_getTokenByRequest->SetColour(debug::k_untouchedColour);
}

engine::Task<> PromotionalPlayUI::OnRequestAMOETokens() {
    m_amoeRequest->SetColour(debug::k_waitingColour);
    const auto [result, state] = co_await m_promotionalPlayService->TryAMOERequest("brisa-suite");
    m_amoeText->SetText(fmt::format("result = {}\nstatus = {}", engine::EnumName(result), TextOf(state)));
    // A grant may change the token balance, which the status text doesn't show.
    OnRefreshInvoked();
    m_amoeRequest->SetColour(debug::k_untouchedColour);
}

engine::Task<> PromotionalPlayUI::OnRedemption() {
    // Copies the id, because a refresh during the wait may replace the dropdown's options.
    const std::string id = m_redeemablesDropdown->Options()[static_cast<std::size_t>(m_redeemablesDropdown->Value())];
    const auto answer = co_await m_promotionalPlayService->TryInitiateRedemption(id);
    m_outputText->SetText(TextOf(answer));
    OnRefreshInvoked();
}

void PromotionalPlayUI::OnResetAMOEGrant() {
    if (!m_adaptor) return;
    m_adaptor->ResetAmoeGranted();
    // Asks for the free entry status itself, since OnRefreshInvoked doesn't cover it.
    OnGetAMOEStatus();
}

void PromotionalPlayUI::OnAddEntryTokens() {
    if (m_adaptor) m_adaptor->AddEntryTokens(1);
    OnRefreshInvoked();
}

void PromotionalPlayUI::OnResetEntryTokens() {
    if (m_adaptor) m_adaptor->ResetEntryTokens();
    OnRefreshInvoked();
}

void PromotionalPlayUI::OnResetCollectionItems() {
    if (m_adaptor) m_adaptor->ResetCollectionItems();
    OnRefreshInvoked();
}

void PromotionalPlayUI::OnResetPlayState() {
    if (m_adaptor) m_adaptor->ResetPlayState();
    OnRefreshInvoked();
}

// Ignores the argument and reads the dropdown, which must already hold the new value when Changed
// is raised. The three handlers below work in the same way.
void PromotionalPlayUI::OnPayoutModeChanged(int) {
    if (m_adaptor) m_adaptor->SetPayoutMode(ChosenMode<PayoutMode>(m_payoutModeDropdown));
}

void PromotionalPlayUI::OnEntryTokenSelectionModeChanged(int) {
    if (m_adaptor) m_adaptor->SetEntryTokenSelectionMode(ChosenMode<ItemSelectionMode>(m_entryTokenSelectionModeDropdown));
}

void PromotionalPlayUI::OnCollectionSelectionModeChanged(int) {
    if (m_adaptor) m_adaptor->SetCollectionSelectionMode(ChosenMode<ItemSelectionMode>(m_collectableSelectionModeDropdown));
}

void PromotionalPlayUI::OnInGameItemSelectionModeChanged(int) {
    if (m_adaptor) m_adaptor->SetInGameItemSelectionMode(ChosenMode<ItemSelectionMode>(m_inGameItemSelectionModeDropdown));
}

// Switched on, the simulator gets a delay of 1000 ms, that is one second; switched off, the delay
// is removed.
void PromotionalPlayUI::OnToggleAsynchDelay(bool isOn) {
    constexpr int k_delayMilliseconds = 1000;
    if (!m_adaptor) return;
    if (isOn) {
        m_adaptor->SetAsyncDelay(k_delayMilliseconds);
    } else {
        m_adaptor->UnsetAsyncDelay();
    }
}

}  // namespace qa
