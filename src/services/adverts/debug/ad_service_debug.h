#pragma once

#include "services/adverts/ad_service.h"
#include "services/adverts/debug/indicator.h"

namespace engine {
class Dropdown;
class Label;
class Voice;
}  // namespace engine

namespace adverts {

class AdServiceDebug;

// Does what the buttons of the panel ask for, and writes down what came of it.
class RewardedAdsPresenter : public engine::Living {
public:
    RewardedAdsPresenter(AdServiceDebug& view, AdService& adService);

    void RequestAdClicked() { m_adService.RequestRewardedAd(Begin()); }
    void CheckAndShowAdClicked() { m_adService.CheckAndShowRewardedAd(Begin()); }
    void RequestAndShowClicked();

private:
    // Takes note of a new attempt, and answers the chosen placement.
    std::string Begin();
    void OnNotMapped(const std::string& id);
    void OnShow(const std::string& id, const Impression& impression);
    void OnShowFailure(const std::string& id, AdFailure failure);
    void OnClick(const std::string& id);
    void OnCompletion(const std::string& id, bool rewarded);

    AdServiceDebug& m_view;
    AdService& m_adService;
};

// A tester's panel for the game's rewarded adverts, with a light for each thing that the service can tell.
class AdServiceDebug : public engine::Component, public engine::IUpdated {
public:
    void OnAdServiceCreated(AdService& service);

    std::string SelectedPlacement() const;
    void AddLogEntry(const std::string& message);
    void SetImpressionText(const std::string& text);
    void SetAvailable(bool isAvailable);
    void ResetCallbackButtons();

    engine::Ref<ButtonImageToWhite> Shown, ShowFailed, Clicked, Completed, NoInternet, Unmapped;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void AskForAdvertisingId();
    void OnAdvertisingId(const std::string& id, bool trackingEnabled, const std::string& error);
    void OnAvailable(const std::string&);
    void OnUnavailable(const std::string&, AdFailure);

    void RequestRewardedAd() { m_presenter->RequestAdClicked(); }
    void CheckAndShowRewardedAd() { m_presenter->CheckAndShowAdClicked(); }
    void RequestAndShowRewardedAd() { m_presenter->RequestAndShowClicked(); }
    void ShowTestSuite() { m_service->ShowTestSuite(); }
    void GiveGdprConsent() { m_service->GrantGdprConsent(); }
    void RevokeGdprConsent() { m_service->RevokeGdprConsent(); }
    void PlayAudio();
    void StopAudio();

    engine::Ref<engine::Dropdown> m_placements;
    engine::Ref<engine::Label> m_providerText, m_advertisingIdText, m_stateText, m_logText, m_impressionText;
    engine::Ref<ButtonImageToWhite> m_available, m_unavailable;
    engine::Ref<engine::Voice> m_music;  // to hear what an advert does to the game's sound
    engine::Ref<AdService> m_service;
    std::unique_ptr<RewardedAdsPresenter> m_presenter;
    bool m_isAvailable = false;
};

}  // namespace adverts
