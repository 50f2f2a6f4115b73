#include "game/world/flow/small_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/flow_view_providers.h"
#include "game/world/flow/level_entry_route.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/events/end_of_content_event.h"
#include "services/content/game_content_service.h"

namespace world {

namespace {

const engine::Registered<FMOutOfDice> s_outOfDice;
const engine::Registered<FMDeviceFull> s_deviceFull;
const engine::Registered<FMBoardsContentCompleted> s_boardsContentCompleted;
const engine::Registered<FMLevelsContentCompleted> s_levelsContentCompleted;
const engine::Registered<FMMetaHowToPopup> s_metaHowToPopup;

class FVPlainWorldPopup : public FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUDBehindFade(1, 2); }
};

class FVContentCompleted : public framework::FVAnimatedArbitratedUI<FMContentCompleted, WorldSceneServices> {
public:
    explicit FVContentCompleted(FMContentCompleted& mono) : FVAnimatedArbitratedUI(mono), m_derivedMono(mono) {}

    void SetViewConfig(std::optional<ContentCompletedViewConfig> viewConfig) { m_contentCompletedViewConfig = std::move(viewConfig); }

protected:
    void StateEntry_Presenting() override {
        m_derivedMono.LocaliseLabels(m_contentCompletedViewConfig);
        FVAnimatedArbitratedUI::StateEntry_Presenting();
    }

private:
    FMContentCompleted& m_derivedMono;
    std::optional<ContentCompletedViewConfig> m_contentCompletedViewConfig;
};

// The popup's template for this player. It offers a level only while there is one. Between two leagues, dice that were won in a
// league can't be rolled.
const char* TemplateOfOutOfDice(const WorldSceneServices& services) {
    const account::EndOfContentService& endOfContent = *services.endOfContentService;
    if (endOfContent.IsInEndOfContentButNoActiveEndOfContentEvent()) {
        const bool hasGoldDice =
            services.accountService->Account().Inventory().GetQuantity(account::InventoryTypeEnum::EndOfContentDice) > 0;
        return hasGoldDice ? "FEATURES/METAGAME/FMOutOfDice Variant GoldDiceWait.prefab"
                           : "FEATURES/METAGAME/FMOutOfDice Variant LevelsCompleted.prefab";
    }
    if (endOfContent.IsPlayerParticipatingInEndOfContent()) return FSOutOfDice::k_endOfContentCasPath;
    // A player who has closed the league's invitation finds it again on his way to a level.
    return endOfContent.IsInEndOfContent() && endOfContent.HasEndOfContentEvent()
               ? "FEATURES/METAGAME/FMOutOfDice Variant JoinLeague.prefab"
               : FSOutOfDice::k_genericCasPath;
}

}  // namespace

FSOutOfDice::FSOutOfDice(WorldSceneServices& services) : FSWorldBase(services) {
    // Removes the popup that was shown the last time, as it may come from another template.
    if (const auto last = services.stage->Find<FMOutOfDice>()) last->Object().Destroy();
    m_viewProvider = std::make_unique<framework::LoadFromCASViewProvider>(*services.stage, services.gameContentService->CAS(),
                                                                          TemplateOfOutOfDice(services));
}

FSWorldBase::ProcessResult FSOutOfDice::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "LevelEntryButtonPressed") {
        AnalyticsBuilder().SetOutcome("play");
        Stack()->Swap(NewState<FSGoingToLevelEntryFlow>());
    } else if (message.AsString() == "Close") {
        AnalyticsBuilder().SetOutcome("close");
        Stack()->Pop();
    } else {
        return ProcessResult::OK_Ignored;
    }
    return ProcessResult::OK_ActionedExclusive;
}

framework::FlowState& CreateOutOfDice(WorldSceneServices& services) {
    const auto league = services.endOfContentService->TryGetPlayerParticipatingEndOfContentEvent();
    const int ownDice = services.accountService->Account().DeferredInventory().GetQuantity(account::InventoryTypeEnum::Dice);
    if (league && league->IsEndTimeReached() && ownDice > 0) return services.life->New<FSGoingToLevelEntryFlow>(services);
    return services.life->New<FSOutOfDice>(services);
}

std::unique_ptr<framework::FlowView> FMPlainWorldPopup::CreateFlowView() { return std::make_unique<FVPlainWorldPopup>(*this); }

void FSContentCompleted::OnViewProvided() {
    if (const auto view = ViewAs<FVContentCompleted>()) view->SetViewConfig(m_contentCompletedViewConfig);
    FSWorldBase::OnViewProvided();
}

FSWorldBase::ProcessResult FSContentCompleted::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    OnClose();
    return ProcessResult::OK_ActionedExclusive;
}

void FSBoardsContentCompleted::OnClose() {
    if (m_services.accountService->ActiveAccount()) {
        LoadWorldScene();
    } else {
        Stack()->Pop();
    }
}

FSLevelsContentCompleted::FSLevelsContentCompleted(WorldSceneServices& services) : Screen(services) {
    SetViewConfig({"Header[LevelsCompleted]", services.endOfContentService->KeyOfNoLevels()});
}

void FSLevelsContentCompleted::StateEntry_Attaching() {
    m_services.endOfContentService->SetShouldShowEndOfContentPopup(false);
    FSContentCompleted::StateEntry_Attaching();
}

void FMContentCompleted::LocaliseLabels(const std::optional<ContentCompletedViewConfig>& config) {
    if (!m_ownKeys) m_ownKeys = {m_title ? m_title->LocalisedKey() : "", m_description ? m_description->LocalisedKey() : ""};
    const ContentCompletedViewConfig& keys = config ? *config : *m_ownKeys;
    if (m_title) m_title->LocaliseWithKey(keys.TitleLocalisationKey);
    if (m_description) m_description->LocaliseWithKey(keys.DescriptionLocalisationKey);
}

void FMContentCompleted::Describe(engine::Fields& f) {
    FMArbitratedWorldPopup::Describe(f);
    f("Title", m_title)("Description", m_description);
}

std::unique_ptr<framework::FlowView> FMContentCompleted::CreateFlowView() { return std::make_unique<FVContentCompleted>(*this); }

std::unique_ptr<framework::FlowView> FMMetaHowToPopup::CreateFlowView() {
    return std::make_unique<framework::FVAnimatedArbitratedUI<FMMetaHowToPopup, WorldSceneServices>>(*this);
}

}  // namespace world
