/*
 * Builds the HUD around the board and connects it to the running level. The service's constructor
 * picks the top bar variant that suits the level, creates the views for objectives, moves, finale
 * and currencies from it, and puts the elements into their first poses. Init follows once a
 * session exists, and starts the mascot's listener. The variant is chosen once, so the views keep
 * pointing into the same container.
 */
#include "game/match_scene/hud/match_hud.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "match3/core/objectives/objectives.h"
#include "rules/account/game_account.h"
#include "rules/conditions/prerequisite_package_provider_service.h"

namespace match_scene {

using enum framework::MatchHUDTypes;

static const engine::Registered<MatchGameHUDContainerMono> s_hudContainer;
static const engine::Registered<MatchHUDMono> s_matchHUDMono;

void MatchGameHUDContainerMono::Describe(engine::Fields& f) {
    MatchGameLevelVariantEnablerMono::Describe(f);
    f("Animation", m_animation)("MovesLabel", m_movesLabel)("ObjectivesUIMono", m_objectivesUIMono);
    f("HeroModeUIMono", m_heroModeUIMono)("IsEndOfContentVariant", m_isEndOfContentVariant);
}

engine::Maybe<presentation::AnimationFSMMono> MatchGameHUDContainerMono::Animation() const { return m_animation.Get(); }

engine::Maybe<foundation::LocalisedTextLabel> MatchGameHUDContainerMono::MovesLabel() const { return m_movesLabel.Get(); }

engine::Maybe<ObjectivesUIMono> MatchGameHUDContainerMono::ObjectivesUI() const { return m_objectivesUIMono.Get(); }

engine::Maybe<HeroModeUIMono> MatchGameHUDContainerMono::HeroModeUI() const { return m_heroModeUIMono.Get(); }

bool MatchGameHUDContainerMono::IsCompatible(const LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const {
    // The variant must agree with the player's state in both directions: an end-of-content
    // container is refused for a player who is not taking part, and an ordinary one for a player
    // who is. The base class's conditions apply on top.
    return endOfContent.IsPlayerParticipatingInEndOfContent() == m_isEndOfContentVariant &&
           MatchGameLevelVariantEnablerMono::IsCompatible(level, endOfContent);
}

void MatchHUDMono::MatchHUDTopBarSettings::Describe(engine::Fields& f) {
    f("HUDContainer", HUDContainer)("CurrencyViewMonos", CurrencyViewMonos)("MrParcelloMono", MrParcelloMono);
}

void MatchHUDMono::Describe(engine::Fields& f) {
    SharedUIMono::Describe(f);
    f("TopBarSettings", TopBarSettings);
}

MatchHUDService::MatchHUDService(MatchHUDMono& mono, const LevelParameters& levelParameters, const Services& services)
    : SharedUIService(mono, true, true),
      m_mrParcelloMono(mono.TopBarSettings.MrParcelloMono),
      m_adapter(services.adapter),
      m_prerequisitePackageProviderService(services.prerequisitePackageProviderService) {
    auto& topBar = mono.TopBarSettings;
    // The result is dereferenced straight away, so the scene needs a variant that is compatible
    // with each level it can load, and that variant needs the parts fetched from it below.
    auto& container = *topBar.HUDContainer.SelectActiveVariant(levelParameters, services.endOfContentStateProvider);
    // The objectives' animator belongs to the chosen variant, so it can be registered only now. It
    // has to be there before SetFirstPoses looks it up, or the objectives' first pose would be
    // skipped.
    mono.SetAnimator(Objectives, *container.Animation());
    m_objectivesView.emplace(*container.ObjectivesUI(), services.adapter, services.pfxManager);
    m_movesView.emplace(*container.MovesLabel(), services.adapter);
    // Kept as a member because the fill position is asked for later, during the finale.
    m_heroModeUIMono = container.HeroModeUI().Get();
    m_heroModeUIView.emplace(*m_heroModeUIMono, *container.Animation(), services.heroModeService);
    m_currencyViewBarController.emplace(services.gameAccountService, topBar.CurrencyViewMonos, services.playerLivesService);
    // The callback captures this service and reads its objectives view, so it may be called only
    // while the service lives, and only for objectives that have an entry in that view.
    services.adapter.OnGetPositionForObjective = [this](const match3::IObjectiveData& objective) {
        return m_objectivesView->Find(objective.Context())->WorldPosition();
    };
    SetFirstPoses(mono, levelParameters.matchStartReason);
}

void MatchHUDService::Init(match3::IMatchGameSession& session) {
    // The mascot is optional; without one there is nothing to set up, and no listener is created.
    if (!m_mrParcelloMono) return;
    // The package is assigned before the listener is built on the same component, so the listener
    // finds it in place.
    m_mrParcelloMono->PrerequisitePackage->PrerequisitePackage =
        std::make_shared<framework::PrerequisitePackage>(m_prerequisitePackageProviderService.DefaultPackage());
    // emplace returns the new listener, which is initialised directly. A second call to Init would
    // destroy the previous listener and start afresh with the new session.
    m_mrParcelloTriggerListener.emplace(*m_mrParcelloMono, m_adapter).Init(session);
}

glm::vec3 MatchHUDService::HeroModeProgressBarFillPosition() const { return m_heroModeUIMono->ProgressBarFillPoint->Position(); }

void MatchHUDService::SetFirstPoses(MatchHUDMono& mono, MatchStartReason reason) {
    const auto skipTo = [&mono](framework::MatchHUDTypes element, const char* state) {
        // Elements without an animator are passed over. The others jump to the end of the state,
        // so the player sees no movement while the scene opens.
        if (const auto animator = mono.TryGetAnimator(element)) animator->SkipToStateEnd(state);
    };
    // These begin hidden whatever the start reason, a retry included.
    for (const auto element : {SettingsBar, BackgroundFade, Dice, Currency, Lives}) skipTo(element, "Hide");
    // Objectives and boosts are in place at once when the player tries a level again; otherwise they begin out of sight.
    for (const auto element : {Objectives, MatchBottomBar}) skipTo(element, reason == MatchStartReason::FromRetry ? "Show" : "Hide");
    // Bids that are withdrawn at once leave all elements hidden, so that the first screen that wants one makes it move in.
    const PreferencesList bids = Manager::All(0, false);
    // The same list is added and then withdrawn, so no bid of the service's own remains to compete
    // with those of the screens.
    AddContestants(bids);
    RemoveContestants(bids);
}

}  // namespace match_scene
