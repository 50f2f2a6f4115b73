#include "game/events/reward_track/reward_track_popups.h"

#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "game/events/reward_track/reward_track_medallion.h"
#include "game/events/ui/reward_tiers_display.h"
#include "game/events/ui/titled_event_popup.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/widgets/scene_widgets.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/analytics/signals/event_signals.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/events/reward_items.h"
#include "services/content/game_content_service.h"

namespace events {

namespace {

class FMRewardTrackPopup : public FMTitledEventPopup {
public:
    engine::Ref<RewardTrackMedallionMono> RewardTrackProgressBar;

    bool IsCompatible(RewardTrackUiType uiType) const { return uiType == m_supportedUiType; }

    void Describe(engine::Fields& f) override {
        FMTitledEventPopup::Describe(f);
        f("RewardTrackProgressBar", RewardTrackProgressBar)("SupportedUiType", m_supportedUiType);
    }

private:
    RewardTrackUiType m_supportedUiType{};
};

class FVRewardTrackPopup : public FVTitledEventPopup<RewardTrackEvent> {
public:
    explicit FVRewardTrackPopup(FMRewardTrackPopup& mono) : FVTitledEventPopup(mono), m_progressBar(*mono.RewardTrackProgressBar) {}

protected:
    void StateEntry_Presenting() override {
        FVTitledEventPopup::StateEntry_Presenting();
        // The bar leaves out the pending progress, which the medallion is yet to show.
        const int target = std::max(m_event->NextGoalRequirement(), 0);
        presentation::ProgressBarView(m_services->localisationService->LocalisationManager(), *m_progressBar.ProgressBarMono)
            .Set(std::clamp(m_event->CurrentGoalProgress() - m_event->GetTotalPendingProgress(), 0, target), target);
        m_progressBar.SetTargetTokenImage(m_event->GetObjectiveType());
        ShowRewardOn(*m_progressBar.RewardElementMono, m_event->GetRewardForGoalIndex(m_event->GoalIndexForNextClaimableReward()));
    }

    const rewards::InventoryItemSpriteAtlas& Atlas() const { return *m_progressBar.InventoryAtlas; }
    void ShowRewardOn(rewards::RewardUIElementMono& element, const RewardPtr& reward) const {
        ShowItemOn(element, reward ? RewardToItemBaseConverter::FirstItemOf(*reward) : nullptr, Atlas());
    }

private:
    RewardTrackMedallionMono& m_progressBar;
};

class FMRewardTrackIntroPopup : public FMRewardTrackPopup {
public:
    engine::Ref<rewards::RewardUIElementMono> GrandPrizeRewardElementMono;
    engine::Ref<foundation::LocalisedTextLabel> DescriptionTextLabel;
    engine::List<framework::ConditionalUI> ConditionalUIs;
    events::CallToPlay CallToPlay;

    void Describe(engine::Fields& f) override {
        FMRewardTrackPopup::Describe(f);
        CallToPlay.Describe(f);
        f("GrandPrizeRewardElementMono", GrandPrizeRewardElementMono)("DescriptionTextLabel", DescriptionTextLabel);
        f("ConditionalUIs", ConditionalUIs);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVRewardTrackIntroPopup : public FVRewardTrackPopup {
public:
    explicit FVRewardTrackIntroPopup(FMRewardTrackIntroPopup& mono) : FVRewardTrackPopup(mono), m_fmRewardTrackIntroPopup(mono) {}

protected:
    void StateEntry_Presenting() override {
        FVRewardTrackPopup::StateEntry_Presenting();
        for (auto& conditional : m_fmRewardTrackIntroPopup.ConditionalUIs)
            conditional.Refresh(m_services->prerequisitePackageProviderService->DefaultPackage());
        ShowRewardOn(*m_fmRewardTrackIntroPopup.GrandPrizeRewardElementMono, m_event->GetGrandPrize());
        ShowCall();
        InitializeInputs();
    }
    void OnTimeUpChanged() override { ShowCall(); }

private:
    void ShowCall() {
        m_fmRewardTrackIntroPopup.DescriptionTextLabel->SetText(CallToWin(Description()));
        m_fmRewardTrackIntroPopup.CallToPlay.Show(/*isCalled*/ !IsTimeUp(), *m_services);
    }

    std::string Description() const {
        // The server's text is no format: its other braces stay as they are.
        constexpr std::string_view k_place = "{0}";
        std::string text = m_event->ComponentProxyEvent().EventInfoLabel();
        for (std::size_t place; (place = text.find(k_place)) != std::string::npos;) {
            text.replace(place, k_place.size(), std::to_string(m_event->NextGoalRequirement()));
        }
        return text;
    }

    FMRewardTrackIntroPopup& m_fmRewardTrackIntroPopup;
};

class FMRewardTrackTierPopup : public FMRewardTrackPopup {
public:
    engine::Ref<events::RewardTiersDisplay> RewardTiersDisplay;

    void Describe(engine::Fields& f) override {
        FMRewardTrackPopup::Describe(f);
        f("RewardTiersDisplay", RewardTiersDisplay);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVRewardTrackTierPopup : public FVRewardTrackPopup {
public:
    explicit FVRewardTrackTierPopup(FMRewardTrackTierPopup& mono) : FVRewardTrackPopup(mono), m_tiers(*mono.RewardTiersDisplay) {}

protected:
    void StateEntry_Presenting() override {
        FVRewardTrackPopup::StateEntry_Presenting();
        const int next = m_event->GoalIndexForNextClaimableReward();
        m_tiers.DisplayRewards(m_event->Rewards(), Atlas(), next);
        m_tiers.SetScrollToIndex(next);
        InitializeInputs();
    }

private:
    RewardTiersDisplay& m_tiers;
};

std::unique_ptr<framework::FlowView> FMRewardTrackIntroPopup::CreateFlowView() { return std::make_unique<FVRewardTrackIntroPopup>(*this); }

std::unique_ptr<framework::FlowView> FMRewardTrackTierPopup::CreateFlowView() { return std::make_unique<FVRewardTrackTierPopup>(*this); }

const engine::Registered<FMRewardTrackIntroPopup> s_rewardTrackIntroPopup;
const engine::Registered<FMRewardTrackTierPopup> s_rewardTrackTierPopup;

// Takes the popup of the track's look that stands in the scene, and loads it when none does.
template <class T>
class FindRewardTrackVariantMonoInSceneViewProvider : public framework::LoadFromCASViewProvider {
public:
    FindRewardTrackVariantMonoInSceneViewProvider(world::WorldSceneServices& services, const std::string& name, RewardTrackUiType type)
        : LoadFromCASViewProvider(*services.stage, services.gameContentService->CAS(),
                                  "EVENTS/REWARDTRACKEVENT/" + RewardTrackUITypeUtils::NameForUIType(name, type) + ".prefab"),
          m_searchedStage(*services.stage),
          m_type(type) {}

protected:
    void StartRequest() override {
        for (T* mono : m_searchedStage.FindAll<T>()) {
            if (mono->IsCompatible(m_type)) return m_status->CompleteWithView(mono->GetFlowView());
        }
        foundation::LogUtils::WarningLog(fmt::format("Failed to find a {} compatible with Reward Track UI Type {}",
                                                     engine::SimpleTypeName(typeid(T)), engine::EnumName(m_type)));
        LoadFromCASViewProvider::StartRequest();
    }

private:
    engine::Stage& m_searchedStage;
    const RewardTrackUiType m_type;
};

}  // namespace

void FSRewardTrackPopup::StateEntry_Attaching() {
    if (m_view) ViewAs<FVRewardTrackPopup>()->SetEvent(m_event);
    FSEventPopup::StateEntry_Attaching();
}

void FSRewardTrackPopup::StateEntry_Active() {
    m_services.signalProvider->Fire(analytics::EventInteractionSignal{m_context, analytics::GameEventType::RewardTrackEvent,
                                                                      m_event->NextGoalRequirement(), m_event->CurrentGoalProgress()});
    FSEventPopup::StateEntry_Active();
}

FSRewardTrackIntroPopup::FSRewardTrackIntroPopup(world::WorldSceneServices& services, RewardTrackEvent& event, bool shouldReturnToTierPopup)
    : FSRewardTrackPopup(services, event, analytics::EventInteractionContext::EventIntroPopup),
      m_shouldReturnToTierPopup(shouldReturnToTierPopup) {
    m_viewProvider = std::make_unique<FindRewardTrackVariantMonoInSceneViewProvider<FMRewardTrackIntroPopup>>(
        services, "RewardTrackIntroPopup", event.UiType());
}

void FSRewardTrackIntroPopup::StateEntry_Attaching() {
    FSRewardTrackPopup::StateEntry_Attaching();
    m_event->MarkEventAsIntroduced();
}

FSRewardTrackPopup::ProcessResult FSRewardTrackIntroPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Play") {
        Stack()->Swap(m_services.routes->ToLevel());
    } else if (message.AsString() == "Close" && m_shouldReturnToTierPopup) {
        Stack()->Swap(NewState<FSRewardTrackTierPopup>(*m_event));
    } else {
        return FSRewardTrackPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

FSRewardTrackTierPopup::FSRewardTrackTierPopup(world::WorldSceneServices& services, RewardTrackEvent& event)
    : FSRewardTrackPopup(services, event, analytics::EventInteractionContext::EventProgressPopup) {
    m_viewProvider = std::make_unique<FindRewardTrackVariantMonoInSceneViewProvider<FMRewardTrackTierPopup>>(
        services, "RewardTrackTierPopup", event.UiType());
}

FSRewardTrackPopup::ProcessResult FSRewardTrackTierPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Info") return FSRewardTrackPopup::ProcessMessage(message);
    Stack()->Swap(NewState<FSRewardTrackIntroPopup>(*m_event, /*shouldReturnToTierPopup*/ true));
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace events
