#pragma once

#include <list>

#include "services/adverts/ad_service.h"
#include "services/adverts/debug/indicator.h"

namespace engine {
class Dropdown;
class Label;
class TextField;
class Toggle;
}  // namespace engine

namespace adverts {

class EditorAdProvider;
class InterstitialAdsUI;

// Asks for an interstitial and shows it, and writes down what came of it.
class InterstitialAdsPresenter {
public:
    InterstitialAdsPresenter(InterstitialAdsUI& view, AdService& adService);

    void Request(const std::string& placementId);
    void Show(const std::string& placementId);

private:
    const engine::Ref<InterstitialAdsUI> m_view;
    AdService& m_adService;
};

// Keeps a flag of the scripted advert provider equal to the state of a switch.
class ToggleAndListener : public engine::Living {
public:
    ToggleAndListener(engine::Toggle& toggle, bool& flag);

private:
    void OnChanged(bool isOn) { m_flag = isOn; }

    bool& m_flag;
};

// A tester's panel for interstitials. With the scripted provider it has switches that say how they go.
class InterstitialAdsUI : public engine::Component {
public:
    void OnAdServiceCreated(AdService& service);

    void AddLogEntry(const std::string& message);
    void ClearLogEntry();
    void SetImpressionDataText(const std::string& text);

    engine::Ref<ButtonImageToWhite> Available, RequestFailed, Shown, ShowFailed, Clicked, Closed;

    void Describe(engine::Fields& f) override;

private:
    std::string SelectedPlacement() const;
    void OnProviderNameChanged(const std::string& name);
    void Request() { m_presenter->Request(SelectedPlacement()); }
    void Show() { m_presenter->Show(SelectedPlacement()); }
    void Close();

    engine::Ref<engine::Dropdown> m_placements;
    engine::Ref<engine::SceneObject> m_scriptGroup;
    engine::Ref<engine::Toggle> m_availableToLoadToggle, m_mockPlayerClick, m_forceShowFailure;
    engine::Ref<engine::TextField> m_providerName;
    engine::Ref<engine::Label> m_logText, m_impressionText;
    engine::Ref<EditorAdProvider> m_scripted;
    std::list<ToggleAndListener> m_toggleAndListeners;
    std::optional<InterstitialAdsPresenter> m_presenter;
};

}  // namespace adverts
