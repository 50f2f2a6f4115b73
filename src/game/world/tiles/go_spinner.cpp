#include "game/world/tiles/go_spinner.h"

#include <fmt/format.h>

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "game/world/flow/tile_action_feature_junction.h"
#include "game/world/prizes/tile_rewards.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/runtime/board_service.h"

namespace world {

static const engine::Registered<FMGo> s_goSpinner;
static const engine::Registered<FMGo::PropertySegmentBadge> s_goSegmentBadge;

void FMGo::PropertySegmentBadge::SetVisibility(bool isVisible) {
    m_label->SetEnabled(isVisible);
    m_sprite->SetEnabled(isVisible);
}

void FMGo::PropertySegmentBadge::Describe(engine::Fields& f) {
    f("Label", m_label)("Sprite", m_sprite)("SetVisibility", &PropertySegmentBadge::SetVisibility);
}

void FMGo::Describe(engine::Fields& f) {
    FMGoWheelBase::Describe(f);
    f("SpinSegmentNames", SpinSegmentNames)("SpinSegmentAnimations", SpinSegmentAnimations);
    f("MinimumSpins", MinimumSpins)("DismissDelay", DismissDelay);
}

std::unique_ptr<framework::FlowView> FMGo::CreateFlowView() { return std::make_unique<FVGo>(*this); }

void FVGo::Init(int numberSpins, int segmentIndex, const board::IPropertyInfo& selectedProperty) {
    m_numberSpins = numberSpins;
    m_selectedSegmentIndex = segmentIndex;
    m_selectedProperty = selectedProperty;
}

void FVGo::StateEntry_Presenting() {
    FVWorldTileBase::StateEntry_Presenting();
    m_popup.SpinButton->SetActive(true);
    for (int segment = 0; segment < m_popup.SpinSegmentNames.Count(); ++segment) {
        foundation::LocalisedTextLabel& name = *m_popup.SpinSegmentNames[segment];
        const bool isSelected = m_selectedProperty && segment == m_selectedSegmentIndex;
        name.Object().SetActive(isSelected);
        if (isSelected) name.SetText(m_services->boardService->BoardLocalisationHelper().GetPropertyName(*m_selectedProperty));
    }
}

void FVGo::StateUpdate_Presenting() {
    FVWorldTileBase::StateUpdate_Presenting();
    m_popup.ApplyColours();
}

void FVGo::StateUpdate_Dismissing() {
    FVWorldTileBase::StateUpdate_Dismissing();
    m_popup.ApplyColours();
}

engine::Routine FVGo::DismissSequence() {
    m_popup.SpinButton->SetActive(false);
    if (m_selectedProperty) {
        co_yield m_popup.Spin(m_numberSpins, *m_popup.SpinSegmentAnimations[m_selectedSegmentIndex]);
        co_yield foundation::RoutineUtils::Wait(m_popup, m_popup.DismissDelay);
    }
    GoToAnimation(DismissAnimName());
    while (IsAnimating()) co_yield engine::k_nextFrame;
}

void FVGo::StateExit_Dismissing() {
    FVWorldTileBase::StateExit_Dismissing();
    m_popup.ResetWheel();
    m_selectedProperty = nullptr;
}

int FSGo::GetSegmentIndex(board::PropertyGroupColorEnum groupColour) const {
    const auto& segments = m_services.boardInfoService->GlobalBoardSettings().GoSpinnerSettings().PropertyGroupSettings;
    for (int index = 0; index < segments.Count(); ++index) {
        if (segments[index].PropertyGroup == groupColour) return index;
    }
    foundation::LogUtils::ErrorLog(fmt::format("FSGo::GetSegmentIndex - No spinner segment for group {}", engine::EnumName(groupColour)));
}

void FSGo::StateEntry_Initializing() {
    m_selectRequest = m_services.boardService->BoardActionService().BeginSelectSpinnerProperty();
    FSWorldTileBase::StateEntry_Initializing();
}

void FSGo::StateExit_Initializing() {
    m_targetPropertyInfo = std::exchange(m_selectRequest, std::nullopt).value().Result();
    const auto view = View();
    if (!m_targetPropertyInfo || !view) return;

    const int segment = GetSegmentIndex(m_targetPropertyInfo->Group().GroupColor());
    const int groups = m_services.boardService->CurrentBoardInfo()->PropertyGroupCount();
    view->Init(segment + groups * view->MinimumSpins(), segment, *m_targetPropertyInfo);
}

void FSGo::StateUpdate_Active() {
    if (m_targetPropertyInfo) {
        FSWorldTileBase::StateUpdate_Active();
    } else {
        Stack()->Pop();
    }
}

FSWorldBase::ProcessResult FSGo::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != FMGo::k_spinMessage) return FSWorldTileBase::ProcessMessage(message);
    const auto tile = m_services.boardService->CurrentBoardInfo()->GetTileInfo(m_targetPropertyInfo->IndexOnBoard());
    Stack()->Swap(TileActionFeatureJunction::Create(m_services, tile, "Go Spinner", /*saveLocal*/ false, /*saveRemote*/ false));
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace world
