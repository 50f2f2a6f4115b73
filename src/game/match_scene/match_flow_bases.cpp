#include "game/match_scene/match_flow_bases.h"

#include "engine/data/fields.h"

namespace match_scene {

void FMMatchBase::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("SupportedDifficulties", m_supportedDifficulties)("EndOfContentSupport", m_endOfContentSupport);
}

bool FMMatchBase::IsCompatible(const LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const {
    const int state = static_cast<int>(GetCurrentEndOfContentFlagsEnum(endOfContent));
    return (static_cast<int>(m_endOfContentSupport) & state) != 0 && framework::Contains(m_supportedDifficulties, level.difficulty);
}

EndOfContentFlagsEnum FMMatchBase::GetCurrentEndOfContentFlagsEnum(const account::IEndOfContentStateProvider& endOfContent) const {
    return endOfContent.IsPlayerParticipatingInEndOfContent() ? EndOfContentFlagsEnum::EndOfContent
                                                              : EndOfContentFlagsEnum::NonEndOfContent;
}

}  // namespace match_scene
