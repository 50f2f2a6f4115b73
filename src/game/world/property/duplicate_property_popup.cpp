#include "game/world/property/duplicate_property_popup.h"

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/data/type_registry.h"
#include "game/world/property/property_deed_card_ui.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/presentation/animation/animation_listeners.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"

namespace world {

static const engine::Registered<FMDuplicateProperty> s_duplicatePropertyPopup;

class FVDuplicateProperty : public FVWorldTileBase {
public:
    explicit FVDuplicateProperty(FMDuplicateProperty& mono) : FVWorldTileBase(mono), m_popup(mono) {
        mono.ProgressBarStartAnimEvent->Event.Add(this, &FVDuplicateProperty::OnProgressBarStart);
    }

    using FVWorldTileBase::Init;
    void Init(const board::IPropertyTileInfo& tile, int numberDuplicates) {
        m_numberDuplicates = numberDuplicates;
        const int level = m_services->accountService->Account().PropertyPortfolio().GetBoardLevel(tile.Board());
        ShowPropertyOnDeedCard(*m_popup.PropertyDeedCardMono, *m_popup.DeedCardConfiguration, tile.Property(), level,
                               m_services->boardService->BoardLocalisationHelper());
    }

    float ConsumeDelay() const { return m_popup.ConsumeDelay; }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }

    engine::Routine PresentSequence() override {
        const int target = m_services->boardService->PropertyEstateAgent().DuplicatesRequiredForDeed();
        presentation::ProgressBarView bar(m_services->localisationService->LocalisationManager(), *m_popup.DuplicateProgressBar);
        bar.Set(m_numberDuplicates - 1, target);

        m_pauseProgressBarAnimation = true;
        engine::Routine showing = FVWorldTileBase::PresentSequence();
        while (showing.Step() && m_pauseProgressBarAnimation) co_yield engine::k_nextFrame;
        co_yield bar.AnimateProgressSequence(m_numberDuplicates - 1, m_numberDuplicates, target);
        bar.Set(m_numberDuplicates, target);
        co_yield std::move(showing);
    }

private:
    void OnProgressBarStart() { m_pauseProgressBarAnimation = false; }

    FMDuplicateProperty& m_popup;
    int m_numberDuplicates = 0;
    bool m_pauseProgressBarAnimation = false;
};

FSDuplicateProperty::FSDuplicateProperty(WorldSceneServices& services, const board::IPropertyTileInfo& tile)
    : Screen(services, tile),
      m_propertyTile(tile),
      m_numberDuplicates(services.accountService->Account().PropertyPortfolio().GetNumberDuplicatesForBoard(tile.Board())) {}

void FSDuplicateProperty::StateEntry_Attaching() {
    if (const auto view = View()) {
        view->Init(m_propertyTile, m_numberDuplicates);
        m_countdownTimer = view->ConsumeDelay();
    }
    FSWorldTileBase::StateEntry_Attaching();
}

void FSDuplicateProperty::StateUpdate_Active() {
    FSWorldTileBase::StateUpdate_Active();
    m_countdownTimer -= m_services.stage->GetEngine().Time().Delta();
    if (m_countdownTimer <= 0) Stack()->Pop();
}

void FMDuplicateProperty::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ConsumeDelay", ConsumeDelay)("DuplicateProgressBar", DuplicateProgressBar)("ProgressBarStartAnimEvent", ProgressBarStartAnimEvent);
    f("PropertyDeedCardMono", PropertyDeedCardMono)("DeedCardConfiguration", DeedCardConfiguration);
}

std::unique_ptr<framework::FlowView> FMDuplicateProperty::CreateFlowView() { return std::make_unique<FVDuplicateProperty>(*this); }

}  // namespace world
