#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/profiler.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/moves/hint_choice.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class IEntity;
class IGridCommand;
class IGridLocation;
class IMatchGameSession;

// How a hint for one kind of move is shown.
struct HintVisualisationSetting {
    std::string formedEntityType;                       // the special that the move makes, or the key for moves that make none
    EVDAnimationSpecification swappingEntityAnimation;  // the direction is added to the animation's name: "NudgeLeft"
    EVDAnimationSpecification nonSwappingMatchContentsAnimation;
    bool showOutlineAroundHint = false;

    void Describe(engine::Fields& f);
};

// Moves of equal worth, in the order in which they are shown.
struct HintPriorityBucket {
    std::vector<HintVisualisationSetting> hintVisualisationSettings;

    void Describe(engine::Fields& f);
};

class HintServiceSettingsSO : public engine::Asset {
public:
    float boardInactivityDurationBeforeFirstHint = 2.5f;  // seconds
    float durationBetweenSubsequentHints = 2.5f;
    int numSharedEntitiesToDisqualifyHintCandidate = 2;  // matches with at least so many common cells overlap
    std::vector<HintPriorityBucket> priorityBuckets;     // a later one is used when the earlier ones have no move
    std::string nonSpecialFormingMatchesKey;
    std::string hintOutlineEntityType;
    std::vector<std::string> colourMatchDisqualifyingEntityTypes;  // no piece is hinted into a cell with one of these

    void Describe(engine::Fields& f) override;
};

// Shows a player who hesitates a move, the most valuable ones first and in turn.
class MatchGameHintService : public engine::Living,
                             public framework::IService,
                             public ICallbackListener<IGridLocation&>,
                             public IProfilable {
public:
    explicit MatchGameHintService(std::shared_ptr<const HintServiceSettingsSO> settings) : m_settings(std::move(settings)) {}
    std::string ProfilableName() const override { return "HintService"; }

    // Called at the start of every level, with the level's session.
    void SetSession(IMatchGameSession& session);
    // Called once a frame, as long as the game lets the player think.
    void TryRequestHint();
    // Called when the board has changed: takes back the present hint and chooses anew.
    void InvokeRebuildHintsList();

private:
    void CreateHint();
    void CreateOutline(GridCoordinates cell);
    void PlayAnimations(const PotentialHint& hint, const std::vector<GridCoordinates>& cells);
    void AddAnimationViewDriver(IEntity& entity, const EVDAnimationSpecification& specification, std::string_view suffix);
    bool HasRunItsCourse() const;
    void DestroyActiveHint();

    void OnCommandProcessed(const IGridCommand& command);
    void DestroyHintThatIsTaken(const IGridCommand& command);
    void OnOutlineDestroyed(IEntity&) { DestroyActiveHint(); }
    void ReceiveCallback(IGridLocation& location) override;

    engine::Shared<const HintServiceSettingsSO> m_settings;
    engine::Ref<IMatchGameSession> m_session;
    const ProfilableSurrogate m_commandProcessedWork{"HSCommandProcessed", *this};
    const ProfilableSurrogate m_rebuildHintsWork{"HSRebuildHints", *this};

    std::vector<PotentialHint> m_hintsToShow;
    std::size_t m_hintIndex = 0;  // the place of the next hint in the list
    bool m_shouldRebuildHintsList = true;
    bool m_hasShownFirstHint = false;  // whether a hint was shown since the last change of the board

    bool m_hintActive = false;
    Number m_timeElapsedSinceHintStarted = 0;
    std::vector<IEntity*> m_activeHintOutlineEntities;
    std::vector<IGridLocation*> m_activeHintGridLocations;
    std::vector<std::pair<IEntity*, EVDAnimation*>> m_activeAnimationViewDrivers;
};

}  // namespace match3
