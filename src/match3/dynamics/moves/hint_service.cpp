#include "match3/dynamics/moves/hint_service.h"

#include <algorithm>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/commands.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/moves/move_option.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

static const engine::Registered<HintServiceSettingsSO> s_settings;

void HintVisualisationSetting::Describe(engine::Fields& f) {
    f("FormedEntityType", formedEntityType)("SwappingEntityAnimation", swappingEntityAnimation);
    f("NonSwappingMatchContentsAnimation", nonSwappingMatchContentsAnimation)("ShowOutlineAroundHint", showOutlineAroundHint);
}

void HintPriorityBucket::Describe(engine::Fields& f) { f("HintVisualisationSettings", hintVisualisationSettings); }

void HintServiceSettingsSO::Describe(engine::Fields& f) {
    f("BoardInactivityDurationBeforeFirstHint", boardInactivityDurationBeforeFirstHint);
    f("DurationBetweenSubsequentHints", durationBetweenSubsequentHints);
    f("NumSharedEntitiesToDisqualifyHintCandidate", numSharedEntitiesToDisqualifyHintCandidate);
    f("PriorityBuckets", priorityBuckets)("NonSpecialFormingMatchesKey", nonSpecialFormingMatchesKey);
    f("HintOutlineEntityType", hintOutlineEntityType)("ColourMatchDisqualifyingEntityTypes", colourMatchDisqualifyingEntityTypes);
}

void MatchGameHintService::SetSession(IMatchGameSession& session) {
    InvokeRebuildHintsList();
    m_session = session;
    session.CommandProcessedEvent.Add(this, &MatchGameHintService::OnCommandProcessed);
    session.OnSuccessfulMoveDetected.Add(this, &MatchGameHintService::InvokeRebuildHintsList);
}

void MatchGameHintService::TryRequestHint() {
    if (m_hintActive && HasRunItsCourse()) DestroyActiveHint();
    if (m_hintActive) {
        m_timeElapsedSinceHintStarted += m_session->Delta();
        return;
    }
    const float patience =
        m_hasShownFirstHint ? m_settings->durationBetweenSubsequentHints : m_settings->boardInactivityDurationBeforeFirstHint;
    if (m_session->SecondsSinceGridActivity() < patience) return;
    if (std::exchange(m_shouldRebuildHintsList, false)) {
        m_hintIndex = 0;
        m_session->Profiler().Measure(m_rebuildHintsWork, [this] { m_hintsToShow = HintChoice(m_session->Grid(), *m_settings).Choose(); });
    }
    if (m_hintsToShow.empty()) return;
    m_hasShownFirstHint = true;
    CreateHint();
}

void MatchGameHintService::InvokeRebuildHintsList() {
    m_hasShownFirstHint = false;
    m_shouldRebuildHintsList = true;
    m_hintsToShow.clear();
    DestroyActiveHint();
}

void MatchGameHintService::CreateHint() {
    const PotentialHint hint = m_hintsToShow[m_hintIndex];
    if (!hint.IsStillThere()) {
        foundation::LogUtils::WarningLog("[HintService] Hint match has been disrupted and is no longer valid, rebuilding hint list.");
        InvokeRebuildHintsList();
        return;
    }
    m_hintIndex = (m_hintIndex + 1) % m_hintsToShow.size();
    const std::vector<GridCoordinates> cells = hint.Cells();
    PlayAnimations(hint, cells);
    if (hint.visualisationSetting->showOutlineAroundHint) {
        for (const GridCoordinates cell : cells) CreateOutline(cell);
    }
    m_timeElapsedSinceHintStarted = 0;
    m_hintActive = true;
    IGrid& grid = m_session->Grid();
    for (const GridCoordinates cell : cells) {
        const Maybe<IGridLocation> location = grid.TryGetLocation(cell);
        if (!location) continue;
        location->UnitsChangedCallbackList.AddListener(*this);
        m_activeHintGridLocations.push_back(location.Get());
    }
    grid.ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
}

void MatchGameHintService::CreateOutline(GridCoordinates cell) {
    IGrid& grid = m_session->Grid();
    const Maybe<IEntity> outline = CreateOnGrid(grid, m_settings->hintOutlineEntityType, cell);
    if (!outline) return;
    if (outline->View()) outline->View()->Update();
    outline->OnEntityDestroyedEvent.Add(this, &MatchGameHintService::OnOutlineDestroyed);
    m_activeHintOutlineEntities.push_back(outline.Get());
}

// Nudges the pieces that change places, and what one of them would match with.
void MatchGameHintService::PlayAnimations(const PotentialHint& hint, const std::vector<GridCoordinates>& cells) {
    const HintVisualisationSetting& setting = *hint.visualisationSetting;
    IEntity& swapping = hint.move->Swappable().Entity();
    const Direction direction = hint.move->Direction();
    AddAnimationViewDriver(swapping, setting.swappingEntityAnimation, engine::EnumName(direction));
    if (!dynamic_cast<const ColorMatchSwapMoveOption*>(hint.move.Get())) {
        AddAnimationViewDriver(hint.move->OtherSwappable()->Entity(), setting.swappingEntityAnimation,
                               engine::EnumName(m_session->Grid().Format().GetInverseDirection(direction)));
        return;
    }
    const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(swapping);
    for (const GridCoordinates cell : cells) {
        for (const IEntityUnit* unit : m_session->Grid().TryGetLocation(cell)->ContainedUnits()) {
            const Maybe<IEntityMatchable> other = EntityMatchingUtils::TryGetMatchableFromEntity(unit->Entity());
            if (!other || !other->MatchesWith(*matchable)) continue;
            AddAnimationViewDriver(unit->Entity(), setting.nonSwappingMatchContentsAnimation, "");
            break;
        }
    }
}

void MatchGameHintService::AddAnimationViewDriver(IEntity& entity, const EVDAnimationSpecification& specification,
                                                  std::string_view suffix) {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(entity);
    if (!mixer) return;
    EntityViewAnimation animation(specification.animationName + std::string(suffix), specification.animationDuration, false);
    auto& instance = EntityViewAnimationInstance::Play(entity.Match(), std::move(animation), true);
    instance.SetNormalisedProgress(0, true);  // starts anew even if the same hint was shown until now
    auto& driver = entity.Match().New<EVDAnimation>("Hint", specification, instance);
    driver.SetActive(true);
    mixer->AddDriver(driver);
    m_activeAnimationViewDrivers.emplace_back(&entity, &driver);
}

// Whether the hint's animations have ended. A hint with outlines lasts until one of these goes or something happens.
bool MatchGameHintService::HasRunItsCourse() const {
    return m_activeHintOutlineEntities.empty() &&
           std::all_of(m_activeAnimationViewDrivers.begin(), m_activeAnimationViewDrivers.end(), [this](const auto& shown) {
               return shown.second->Value()->Animation()->Duration() <= m_timeElapsedSinceHintStarted;
           });
}

void MatchGameHintService::DestroyActiveHint() {
    m_hintActive = false;
    const auto locations = std::exchange(m_activeHintGridLocations, {});
    const auto outlines = std::exchange(m_activeHintOutlineEntities, {});
    const auto drivers = std::exchange(m_activeAnimationViewDrivers, {});
    if (!m_session) return;  // outlines and animations have ended together with their session
    for (IGridLocation* location : locations) location->UnitsChangedCallbackList.RemoveListener(*this);
    for (IEntity* outline : outlines) {
        outline->OnEntityDestroyedEvent.Remove(this, &MatchGameHintService::OnOutlineDestroyed);
        if (outline->Lifecycle()) outline->Lifecycle()->TryEndLifecycle();
    }
    for (const auto& [entity, driver] : drivers) {
        if (const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(*entity)) mixer->RemoveDriver(*driver);
    }
}

void MatchGameHintService::OnCommandProcessed(const IGridCommand& command) {
    m_session->Profiler().Measure(m_commandProcessedWork, [&] { DestroyHintThatIsTaken(command); });
}

void MatchGameHintService::DestroyHintThatIsTaken(const IGridCommand& command) {
    const auto* const swap = dynamic_cast<const SwapCommand*>(&command);
    if (!swap) return;
    const GridCoordinates cells[] = {swap->Coordinates(),
                                     m_session->Grid().Format().GetNeighbourCoordinates(swap->Coordinates(), swap->Direction())};
    const bool isOutlined = std::any_of(m_activeHintOutlineEntities.begin(), m_activeHintOutlineEntities.end(), [&](IEntity* outline) {
        return std::find(std::begin(cells), std::end(cells), outline->Position().Coordinates()) != std::end(cells);
    });
    if (isOutlined) DestroyActiveHint();
}

void MatchGameHintService::ReceiveCallback(IGridLocation& location) {
    if (!location.IncomingUnits().empty() || !location.OutgoingUnits().empty()) InvokeRebuildHintsList();
}

}  // namespace match3
