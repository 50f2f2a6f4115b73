#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// Takes the price of all lives, which the caller then gives and saves. False when there aren't enough coins.
bool TryPayForRefill(account::GameAccount& account, const account::PlayerLivesService& lives);
// Buys all lives, gives and saves them. When the player hasn't enough coins, it returns false and spends nothing.
bool TryPurchaseRefill(account::GameAccountService& accounts, account::PlayerLivesService& lives);

// What every popup about lives shows: how many there are, when the next one comes and what a refill costs.
struct LivesLabels {
    // Called once a frame.
    void Update(const account::PlayerLivesService& lives) const;
    void Describe(engine::Fields& f);

    engine::Ref<foundation::LocalisedTextLabel> TitleText;
    engine::Ref<foundation::LocalisedTextLabel> NumLivesLabelText;
    engine::Ref<foundation::LocalisedTextLabel> TimeUntilLifeRegeneratedLabelText;
    engine::Ref<presentation::AnimationFSMMono> ClockanimationFSMMono;
    engine::Ref<foundation::LocalisedTextLabel> RefillLivesCostText;
};

class FMNoMoreLivesPopupBase : public FMWithSharedButtons {
public:
    const LivesLabels& Labels() const { return m_labels; }
    void Describe(engine::Fields& f) override;

private:
    LivesLabels m_labels;
};

template <class SceneServicesType, class SharedUITypes>
class FVNoMoreLivesPopupBase : public framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes> {
public:
    explicit FVNoMoreLivesPopupBase(FMNoMoreLivesPopupBase& mono)
        : framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>(mono), m_mono(mono) {}

protected:
    using Base = framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>;

    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }

    void StateEntry_Presenting() override {
        Base::StateEntry_Presenting();
        UpdateView();
    }
    void StateUpdate_Interactive() override {
        Base::StateUpdate_Interactive();
        UpdateView();
    }
    // A player who has bought endless lives in the shop doesn't see this popup again: it is about to close.
    void StateEntry_Foregrounding() override {
        if (this->m_services->playerLivesService->CanUseMoreLives()) {
            Base::StateEntry_Foregrounding();
        } else {
            this->QueueTransition(framework::FlowView::Transition::CompleteForegrounding);
        }
    }

private:
    void UpdateView() { m_mono.Labels().Update(*this->m_services->playerLivesService); }

    FMNoMoreLivesPopupBase& m_mono;
};

// Meets a player who wants to play and has no life left: they wait, or pay. The popup closes by itself when they have no use for more.
template <class SceneServicesType>
class FSNoMoreLivesPopupBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    static constexpr const char* k_dismissPopupButtonID = "NoMoreLivesPopupDismissed";
    static constexpr const char* k_freeLivesButtonID = "FreeLivesButtonPressed";
    static constexpr const char* k_refillLivesButtonID = "RefillLivesButtonPressed";

    using framework::FSCommonServicedBase<SceneServicesType>::FSCommonServicedBase;

protected:
    using Base = FSNoMoreLivesPopupBase;

    virtual void PushShop() = 0;

    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice_indirect"; }

    void StateUpdate_Active() override {
        if (this->m_services.playerLivesService->CanUseMoreLives()) {
            framework::FSCommonServicedBase<SceneServicesType>::StateUpdate_Active();
        } else {
            this->Stack()->Pop();
        }
    }

    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        if (message.AsString() == k_dismissPopupButtonID) {
            Close("close");
        } else if (message.AsString() == k_freeLivesButtonID) {
            Close("free_lives");
        } else if (message.AsString() == k_refillLivesButtonID) {
            Refill();
        } else {
            return framework::FSCommonServicedBase<SceneServicesType>::ProcessMessage(message);
        }
        return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }

private:
    void Close(const char* outcome) {
        this->AnalyticsBuilder().SetOutcome(outcome);
        this->Stack()->Pop();
    }

    // Buys a refill, or leads to the shop. A player who comes back from there with coins finds this popup again.
    void Refill() {
        if (TryPurchaseRefill(*this->m_services.accountService, *this->m_services.playerLivesService)) {
            Close("refill_lives");
        } else {
            PushShop();
        }
    }
};

class FMNoMoreLivesPopup : public FMNoMoreLivesPopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSNoMoreLivesPopupMatchGame : public framework::Screen<FSNoMoreLivesPopupBase<MatchGameSceneServices>, FMNoMoreLivesPopup> {
public:
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";

    using Screen::Screen;

protected:
    void PushShop() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

}  // namespace match_scene
