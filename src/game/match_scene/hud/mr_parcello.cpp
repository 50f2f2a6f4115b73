#include "game/match_scene/hud/mr_parcello.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session.h"

namespace match_scene {

namespace {

const engine::Registered<MrParcelloPrerequisitePackage> s_package;
const engine::Registered<MrParcelloMono> s_mono;

class MrParcelloPrerequisiteMoveCountProvider : public framework::ILiveValue {
public:
    explicit MrParcelloPrerequisiteMoveCountProvider(const match3::IMatchGameSession& session) : m_matchGameSession(session) {}
    std::optional<int> ToInt() const override { return m_matchGameSession.Moves(); }

private:
    const match3::IMatchGameSession& m_matchGameSession;
};

class MrParcelloPrerequisiteProgressMayOccurStateProvider : public framework::ILiveValue {
public:
    explicit MrParcelloPrerequisiteProgressMayOccurStateProvider(const match3::IMatchGameSession& session) : m_matchGameSession(session) {}
    std::optional<bool> ToBool() const override { return m_matchGameSession.ProgressMayOccur(); }

private:
    const match3::IMatchGameSession& m_matchGameSession;
};

}  // namespace

void MrParcelloMono::Describe(engine::Fields& f) {
    f("EntitiesConsideredImpressive", EntitiesConsideredImpressive)("PrerequisitePackage", PrerequisitePackage);
}

MrParcelloTriggerListener::MrParcelloTriggerListener(const MrParcelloMono& mono, MatchGameSessionAdapter& adapter)
    : m_mrParcelloMono(mono), m_prerequisitesPackage(mono.PrerequisitePackage->PrerequisitePackage) {
    m_prerequisitesPackage->Set(k_levelWonPackageKey, false);
    m_prerequisitesPackage->Set(k_impressiveEntityAttachedPackageKey, false);
    adapter.OnAllObjectivesComplete.Add(this, &MrParcelloTriggerListener::OnAllObjectivesComplete);
}

void MrParcelloTriggerListener::Init(match3::IMatchGameSession& session) {
    using LiveValue = std::shared_ptr<const framework::ILiveValue>;
    m_prerequisitesPackage->Set(k_moveCountPackageKey, LiveValue(std::make_shared<MrParcelloPrerequisiteMoveCountProvider>(session)));
    m_prerequisitesPackage->Set(k_progressMayOccurStatePackageKey,
                                LiveValue(std::make_shared<MrParcelloPrerequisiteProgressMayOccurStateProvider>(session)));
    match3::IGrid& grid = session.Grid();
    grid.OnEntityAttachedEvent.Add(this, &MrParcelloTriggerListener::OnEntityAttachedEvent);
    grid.OnEntityDetachedEvent.Add(this, &MrParcelloTriggerListener::OnEntityDetachedEvent);
}

void MrParcelloTriggerListener::OnEntityEvent(const match3::IEntity& entity, bool isAttached) {
    if (!m_mrParcelloMono || !m_mrParcelloMono->EntitiesConsideredImpressive.Contains(entity.EntityType())) return;
    m_prerequisitesPackage->Set(k_impressiveEntityAttachedPackageKey, isAttached);
}

}  // namespace match_scene
