#include "game/match_scene/match_flow_bases.h"

#include "engine/data/fields.h"
#include "kit/foundation/work_facade/work_facade_service.h"
#include "kit/framework/flow/flow_input.h"

namespace match_scene {

engine::List<framework::IFlowInput*> FMWithSharedButtons::GetEmbeddedInputs() const {
    engine::List<framework::IFlowInput*> inputs = FMAnimated::GetEmbeddedInputs();
    for (const auto& button : m_sharedButtons) inputs.Add(&*button);
    return inputs;
}

void FMWithSharedButtons::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("SharedButtons", m_sharedButtons);
}

void FMMatchBase::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    DescribeVariant(f);
}

void MatchGameLevelVariant::DescribeVariant(engine::Fields& f) {
    f("SupportedDifficulties", m_supportedDifficulties)("EndOfContentSupport", m_endOfContentSupport);
}

bool MatchGameLevelVariant::IsCompatible(const LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const {
    const int state = static_cast<int>(GetCurrentEndOfContentFlagsEnum(endOfContent));
    return (static_cast<int>(m_endOfContentSupport) & state) != 0 && Contains(m_supportedDifficulties, level.difficulty);
}

EndOfContentFlagsEnum MatchGameLevelVariant::GetCurrentEndOfContentFlagsEnum(
    const account::IEndOfContentStateProvider& endOfContent) const {
    return endOfContent.IsPlayerParticipatingInEndOfContent() ? EndOfContentFlagsEnum::EndOfContent
                                                              : EndOfContentFlagsEnum::NonEndOfContent;
}

void AfterPendingWork(const MatchGameSceneServices& services, std::function<void()> goOn) {
    const auto facade = services.workFacadeService;
    if (!facade || !facade->IsWorkRequired()) return goOn();
    facade->SetAutoReleaseFacade(true);
    facade->StartWork(2, std::move(goOn));
}

}  // namespace match_scene
