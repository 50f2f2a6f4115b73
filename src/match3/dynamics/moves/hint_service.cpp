#include "match3/dynamics/moves/hint_service.h"

#include <algorithm>
#include <climits>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/basics/containers.h"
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
#include "match3/specials/pieces/special_combo.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

namespace {

const engine::Registered<HintServiceSettingsSO> s_settings;

const ColorMatchSwapMoveOption* AsColorMatch(const SwapMoveOption* move) { return dynamic_cast<const ColorMatchSwapMoveOption*>(move); }

GridCoordinates DestinationOf(const SwapMoveOption& move) {
    return IGrid::FormatOf(move.Swappable().Entity().Grid()).GetNeighbourCoordinates(move.Coordinates(), move.Direction());
}

std::vector<GridCoordinates> CellsOf(const EntityMatchResult& match) {
    return GridPatternMaskUtils::GetRelativeCoordinatesFromMask(match.PrimarySpecification()->gridPattern.Mask(), match.PrimaryLocation());
}

}  // namespace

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

MatchGameHintService::MatchGameHintService(std::shared_ptr<const HintServiceSettingsSO> settings) : m_settings(std::move(settings)) {
    for (const HintPriorityBucket& bucket : m_settings->priorityBuckets) {
        for (const HintVisualisationSetting& setting : bucket.hintVisualisationSettings) m_settingsByPriority.push_back(&setting);
    }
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
    if (std::exchange(m_shouldRebuildHintsList, false)) m_session->Profiler().Measure(m_rebuildHintsWork, [this] { BuildHintsList(); });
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

void MatchGameHintService::BuildHintsList() {
    m_hintIndex = 0;
    const MovesByKey moves = SortMoves();
    for (const HintPriorityBucket& bucket : m_settings->priorityBuckets) {
        for (const HintVisualisationSetting& setting : bucket.hintVisualisationSettings) {
            const auto* const candidates = moves.Find(setting.formedEntityType);
            if (!candidates) continue;
            for (const SwapMoveOption* move : *candidates) {
                if (!IsRuledOut(*move)) m_hintsToShow.push_back({move, &setting});
            }
        }
        if (!m_hintsToShow.empty()) return;
    }
}

MatchGameHintService::MovesByKey MatchGameHintService::SortMoves() const {
    MovesByKey sorted;
    for (const IMoveOption* option : m_session->Grid().MoveOptions()->ListValidMoveOptions()) {
        const auto* const move = dynamic_cast<const SwapMoveOption*>(option);
        const std::string key = move ? KeyOf(*move) : "";
        if (key.empty()) continue;
        std::vector<const SwapMoveOption*>& moves = sorted[key];
        // Two specials can be swapped from both sides.
        const bool isKnown = !AsColorMatch(move) && std::any_of(moves.begin(), moves.end(), [move](const SwapMoveOption* known) {
            return !AsColorMatch(known) && known->OtherSwappable().Get() == &move->Swappable();
        });
        if (!isKnown) moves.push_back(move);
    }
    return sorted;
}

std::string MatchGameHintService::KeyOf(const SwapMoveOption& move) const {
    if (const ColorMatchSwapMoveOption* const colorMatch = AsColorMatch(&move)) {
        const EntityMatchResult* const match = colorMatch->MatchResult();
        if (!match || !match->HasMatch()) return "";
        if (match->Specials().empty()) return m_settings->nonSpecialFormingMatchesKey;
        const int priority = PriorityOf(match->Specials());
        return priority == INT_MAX ? "" : m_settingsByPriority[priority]->formedEntityType;
    }
    const IEntity& entity = move.Swappable().Entity();
    const Maybe<IEntitySwappable> other = move.OtherSwappable();
    if (!other || !entity.Special() || !other->Entity().Special()) return "";
    return std::string(GetComboEntityTypeToCreate(entity.EntityType(), other->Entity().EntityType()));
}

int MatchGameHintService::PriorityOf(const std::vector<std::string>& specials) const {
    for (std::size_t i = 0; i < m_settingsByPriority.size(); ++i) {
        if (Contains(specials, m_settingsByPriority[i]->formedEntityType)) return static_cast<int>(i);
    }
    return INT_MAX;
}

// A match that makes a special covers those that overlap it and make nothing better.
bool MatchGameHintService::IsRuledOut(const SwapMoveOption& move) const {
    const ColorMatchSwapMoveOption* const candidate = AsColorMatch(&move);
    if (!candidate) return false;
    if (HasDisqualifyingDestination(*candidate)) return true;
    const std::vector<std::string>& specials = candidate->MatchResult()->Specials();
    return std::any_of(m_hintsToShow.begin(), m_hintsToShow.end(), [&](const PotentialHint& hint) {
        const ColorMatchSwapMoveOption* const chosen = AsColorMatch(hint.move);
        if (!chosen || chosen->MatchResult()->Specials().empty() || !Overlaps(*chosen, *candidate)) return false;
        return specials.empty() || PriorityOf(chosen->MatchResult()->Specials()) <= PriorityOf(specials);
    });
}

bool MatchGameHintService::HasDisqualifyingDestination(const ColorMatchSwapMoveOption& move) const {
    const std::vector<IEntityUnit*>& units = m_session->Grid().TryGetLocation(DestinationOf(move))->AllUnits();
    return std::any_of(units.begin(), units.end(), [this](const IEntityUnit* unit) {
        return Contains(m_settings->colourMatchDisqualifyingEntityTypes, unit->Entity().EntityType());
    });
}

bool MatchGameHintService::Overlaps(const ColorMatchSwapMoveOption& a, const ColorMatchSwapMoveOption& b) const {
    const auto cellsWithOrigin = [](const ColorMatchSwapMoveOption& move) {
        std::vector<GridCoordinates> cells = CellsOf(*move.MatchResult());
        cells.push_back(move.Coordinates());
        return cells;
    };
    const std::vector<GridCoordinates> cellsA = cellsWithOrigin(a), cellsB = cellsWithOrigin(b);
    const auto shared = std::count_if(cellsA.begin(), cellsA.end(), [&](GridCoordinates cell) { return Contains(cellsB, cell); });
    return shared >= m_settings->numSharedEntitiesToDisqualifyHintCandidate;
}

void MatchGameHintService::CreateHint() {
    const PotentialHint hint = m_hintsToShow[m_hintIndex];
    if (hint.move->Status() != MoveOptionStatusEnum::EvaluatedValid) {
        foundation::LogUtils::WarningLog("[HintService] Hint match has been disrupted and is no longer valid, rebuilding hint list.");
        InvokeRebuildHintsList();
        return;
    }
    m_hintIndex = (m_hintIndex + 1) % m_hintsToShow.size();
    const ColorMatchSwapMoveOption* const colorMatch = AsColorMatch(hint.move);
    const std::vector<GridCoordinates> cells =
        colorMatch ? CellsOf(*colorMatch->MatchResult()) : std::vector{hint.move->Coordinates(), DestinationOf(*hint.move)};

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
    if (!AsColorMatch(hint.move)) {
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
    auto& driver = entity.Match().New<EVDAnimation>("Hint", specification,
                                                    EntityViewAnimationInstance::Play(entity.Match(), std::move(animation), true));
    driver.SetActive(true);
    mixer->AddDriver(driver);
    m_activeAnimationViewDrivers.emplace_back(&entity, &driver);
}

// With outlines it lasts until one of them goes or something happens.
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
    if (!m_session) return;  // they ended with it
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
