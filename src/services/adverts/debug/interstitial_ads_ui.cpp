#include "services/adverts/debug/interstitial_ads_ui.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "services/adverts/editor_ad_provider.h"

namespace adverts {

static const engine::Registered<InterstitialAdsUI> s_interstitialPanel;

InterstitialAdsPresenter::InterstitialAdsPresenter(InterstitialAdsUI& view, AdService& adService) : m_view(view), m_adService(adService) {}

void InterstitialAdsPresenter::Request(const std::string& placementId) {
    const auto onAvailable = [view = m_view] {
        if (!view) return;
        view->Available->Show(true);
        view->AddLogEntry("On interstitial ad available");
    };
    m_adService.RequestInterstitialAd(placementId, onAvailable, [view = m_view] {
        if (view) view->RequestFailed->Show(false);
    });
}

void InterstitialAdsPresenter::Show(const std::string& placementId) {
    const auto onShow = [view = m_view](const Impression& impression) {
        if (!view) return;
        view->Shown->Show(true);
        view->AddLogEntry("On show with provider placement: " + impression->ProviderPlacement.value().ToString());
        view->SetImpressionDataText(impression->ToString());
    };
    const auto onFailed = [view = m_view] {
        if (view) view->ShowFailed->Show(false);
    };
    const auto noting = [view = m_view](engine::Ref<ButtonImageToWhite> light, std::string what) {
        return [view, light, what](const std::string& id, const std::string& providerName) {
            if (!view) return;
            light->Show(true);
            view->AddLogEntry(what + " with game placement ID: " + id + " provided by " + providerName);
        };
    };
    m_view->SetImpressionDataText("");
    m_adService.ShowInterstitial(
        placementId, {onShow, onFailed, noting(m_view->Clicked, "On clicked"), noting(m_view->Closed, "On interstitial closed")});
}

ToggleAndListener::ToggleAndListener(engine::Toggle& toggle, bool& flag) : m_flag(flag) {
    toggle.Changed().Add(this, &ToggleAndListener::OnChanged);
    OnChanged(toggle.IsOn());
}

void InterstitialAdsUI::Describe(engine::Fields& f) {
    f("Placements", m_placements)("ScriptGroup", m_scriptGroup)("AvailableToLoadToggle", m_availableToLoadToggle);
    f("MockPlayerClick", m_mockPlayerClick)("ForceShowFailure", m_forceShowFailure)("ProviderName", m_providerName);
    f("LogText", m_logText)("ImpressionText", m_impressionText)("Available", Available)("RequestFailed", RequestFailed);
    f("Shown", Shown)("ShowFailed", ShowFailed)("Clicked", Clicked)("Closed", Closed);
    f("Request", &InterstitialAdsUI::Request)("Show", &InterstitialAdsUI::Show)("Close", &InterstitialAdsUI::Close);
    f("ClearLogEntry", &InterstitialAdsUI::ClearLogEntry);
}

void InterstitialAdsUI::OnAdServiceCreated(AdService& service) {
    m_presenter.emplace(*this, service);
    m_scripted = dynamic_cast<EditorAdProvider*>(&service.AdProvider());
    m_scriptGroup->SetActive(static_cast<bool>(m_scripted));
    SetImpressionDataText("");
    if (!m_scripted) return;

    m_toggleAndListeners.emplace_back(*m_availableToLoadToggle, m_scripted->AvailableAdForRequest);
    m_toggleAndListeners.emplace_back(*m_mockPlayerClick, m_scripted->PlayerClickedOnInterstitial);
    m_toggleAndListeners.emplace_back(*m_forceShowFailure, m_scripted->WasProviderErrorOnInterstitialShow);
    m_providerName->Changed().Add(this, &InterstitialAdsUI::OnProviderNameChanged);
    OnProviderNameChanged(m_providerName->Text());
}

void InterstitialAdsUI::AddLogEntry(const std::string& message) { m_logText->SetText(m_logText->Text() + "\n" + message); }

void InterstitialAdsUI::ClearLogEntry() { m_logText->SetText(""); }

void InterstitialAdsUI::SetImpressionDataText(const std::string& text) { m_impressionText->SetText(text); }

std::string InterstitialAdsUI::SelectedPlacement() const { return m_placements->Options()[m_placements->Value()]; }

void InterstitialAdsUI::OnProviderNameChanged(const std::string& name) { m_scripted->Name = name; }

void InterstitialAdsUI::Close() { m_scripted->CloseInterstitialAd(); }

}  // namespace adverts
