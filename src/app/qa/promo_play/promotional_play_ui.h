#pragma once

#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace engine {
class Dropdown;
class Image;
class Label;
class Selectable;
class Template;
class TextField;
class Toggle;
}  // namespace engine

namespace promo_play {
class LocalPromotionalPlayAdaptor;
class PromotionalPlayService;
}  // namespace promo_play

namespace qa {

// A tester's way through promotional play as a player has it: entries, free entries, scratch cards and prizes. It takes the service
// that is registered; without one it registers a simulator on this device, which it can then steer.
class PromotionalPlayUI : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void SetupInteractables(bool enabled);

    engine::Task<> OnInitLocalAdapter();
    engine::Task<promo_play::PromotionalPlayService*> CreateSimulator();
    engine::Task<std::string> DownloadConfig(std::string path);
    void LoadConfiguration(std::string json);
    void ShowModes();

    void OnRefreshInvoked();
    engine::Task<> OnGetActiveEvent();
    engine::Task<> OnGetTokenBalance();
    engine::Task<> OnGetRedeemableSets();

    engine::Task<> OnStartPromotionalPlay();
    engine::Task<> OnGetAMOEStatus();
    engine::Task<> OnGetAMOETokensPerRequest();
    engine::Task<> OnRequestAMOETokens();
    engine::Task<> OnRedemption();

    // The functions from here on steer the simulator; without it they only refresh the screen or do nothing.
    void OnResetAMOEGrant();
    void OnAddEntryTokens();
    void OnResetEntryTokens();
    void OnResetCollectionItems();
    void OnResetPlayState();
    void OnPayoutModeChanged(int);
    void OnEntryTokenSelectionModeChanged(int);
    void OnCollectionSelectionModeChanged(int);
    void OnInGameItemSelectionModeChanged(int);
    void OnToggleAsynchDelay(bool isOn);

    engine::Ref<engine::TextField> m_configUrlInputField;
    engine::Ref<engine::Label> m_tokensText, m_eventStateText, m_outputText, m_promotionalPlayText, m_amoeText, m_redeemablesText;
    engine::Ref<engine::Dropdown> m_redeemablesDropdown, m_payoutModeDropdown;
    engine::Ref<engine::Dropdown> m_entryTokenSelectionModeDropdown, m_collectableSelectionModeDropdown, m_inGameItemSelectionModeDropdown;
    engine::Ref<engine::Selectable> m_redeemButton;
    engine::List<engine::Ref<engine::Selectable>> m_interactables;  // disabled until the service is initialised
    engine::Shared<engine::Template> m_cardTemplate;
    engine::Ref<engine::Image> m_amoeStatus, m_getTokenByRequest, m_amoeRequest;
    engine::Ref<engine::Toggle> m_asynchDelayToggle;

    engine::Ref<promo_play::PromotionalPlayService> m_promotionalPlayService;
    engine::Ref<promo_play::LocalPromotionalPlayAdaptor> m_adaptor;
};

}  // namespace qa
