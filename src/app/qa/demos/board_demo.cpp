// The scene "Board", a level without its HUD: ./play --scene Board. The mouse plays; or it plays itself, "BoardAutoplay".
#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "game/match_scene/board_pointers.h"
#include "game/match_scene/entity_debug_view.h"
#include "game/match_scene/game_grid_view.h"
#include "game/match_scene/match_camera.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/presentation/audio/audio_providers.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/level_session_adapter.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/session/match_game_session.h"
#include "match3/core/session/session_mode.h"
#include "match3/dynamics/moves/hint_service.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_layers.h"
#include "match3/views/pieces/objective_views.h"

namespace qa {

namespace {

using namespace match3;

// Connects the session to the demo's simple views: moves go to a label and objectives to the test
// counters. It keeps references only, so the input, the counters and the label must outlive it.
class DemoAdapter : public LevelSessionAdapter {
public:
    DemoAdapter(MatchLife& match, const MatchContent& content, const LevelData& level, EntityFactory& entityFactory,
                GridFactory& gridFactory, IMatchGameSessionInput& input, TestObjectiveViewMono& objectives, engine::Label& moves)
        : LevelSessionAdapter(match, content, level, entityFactory, gridFactory), m_input(input), m_objectives(objectives), m_moves(moves) {
        // The objectives come from the base class, which is complete by now, so the counters are
        // ready before the first change is reported.
        m_objectives.Setup(Objectives());
    }

    // Makes nothing, despite its name: the input was chosen by MakeInput before this adapter was
    // built.
    IMatchGameSessionInput& CreateInput() override { return m_input; }
    void MovesChanged(int moves) override { m_moves.SetText(std::to_string(moves)); }
    void ObjectiveChanged(std::string_view context, int remaining, bool) override { m_objectives.UpdateObjective(context, remaining); }
    void ObjectiveCompletenessChanged(std::string_view context, bool complete) override {
        m_objectives.UpdateCompleteness(context, complete);
    }
    // The counters' canvas stands in the board's world.
    NumberVector2 GetPositionFor(const IObjectiveData& objective) override {
        // The place of the counter for this objective, found by its context, which is also the key
        // for the updates above.
        return m_objectives.Find(objective.Context())->Object().Position();
    }

private:
    IMatchGameSessionInput& m_input;
    TestObjectiveViewMono& m_objectives;
    engine::Label& m_moves;
};

class PlayMode : public MatchGameSessionModeBase {
public:
    explicit PlayMode(IGridInputCommandTranslator& translator) : MatchGameSessionModeBase("Play", translator) {}

    // Looks at each update whether the grid has asked for a shuffle and, if so, tries one. In any
    // other state the grid is left alone.
    void Update() override {
        IGrid& grid = Session().Grid();
        if (grid.ShuffleStatus() == ShuffleStatusEnum::Requested) grid.TryShuffle(true);
    }
};

// Builds a whole match by hand when the scene starts and then drives it at each update. OnStarted
// makes the parts in the order in which they need each other; OnUpdate relies on the camera
// service, the session and the hints that it leaves behind.
class BoardDemo : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override {
        m_cameraService->Update();
        m_session->Update(GetEngine().Time().Delta());
        // Hints are for a player at the mouse; when the board plays itself, none are requested.
        if (!m_autoplay) m_hints->TryRequestHint();
    }

    void Describe(engine::Fields& f) override {
        f("Level", m_level)("Autoplay", m_autoplay)("Camera", m_camera)("SceneEffects", m_sceneEffects);
        f("DarkeningLayer", m_darkeningLayer)("Screenshake", m_screenshake)("ViewLayers", m_viewLayers)("GridView", m_gridView);
        f("DisplayArea", m_displayArea)("Objectives", m_objectives)("Moves", m_moves)("EntityDebugView", m_entityDebugView);
    }

protected:
    void OnStarted() override {
        engine::Engine& engine = GetEngine();
        // Comes before the match is built, so that a sound service is there for whatever the match
        // creates.
        ProvideSound();
        m_content = std::make_unique<MatchContent>(engine.GetAssets());
        // The level must exist: value() throws if there is no text at this path.
        m_levelData = std::make_unique<LevelData>(ReadLevel(engine.GetAssets().ReadText(m_level).value()));
        m_match = std::make_unique<MatchLife>(engine.Random(), engine.Time(), engine.Clock());
        // The scene effects get their layers, darkening and shake before the view factory below is
        // handed a reference to them.
        m_sceneEffects->SetViewLayerProvider(m_viewLayers->CreateViewLayerProvider());
        m_sceneEffects->SetupEffects(m_darkeningLayer, m_screenshake);

        auto& entities =
            m_match->New<EntityFactory>(*m_match, m_match->New<EntityViewFactory>(*m_match, *m_sceneEffects), m_content->EntityLibrary());
        entities.PreCacheEntities();
        auto& grids = m_match->New<match_scene::GameGridFactory>(*m_match, entities, Object().GetStage(), *m_gridView);
        auto& adapter =
            m_match->New<DemoAdapter>(*m_match, *m_content, *m_levelData, entities, grids, MakeInput(), *m_objectives, *m_moves);
        // The seed is drawn from the engine's random numbers, below 1 << 30, which still fits an
        // int. The session then has a generator of its own.
        m_session = m_match->New<MatchGameSession>(*m_match, adapter, nullptr, RNG(engine.Random().Int(1 << 30)));
        m_session->SetConfiguration(MatchGameConfiguration(MatchGameConfiguration::k_Fix2266));
        m_session->Initialise();
        m_session->TryAddMode(m_match->New<PlayMode>(m_match->New<OpenPlayInputCommandTranslator>()), true);

        m_cameraSettings = std::make_unique<match_scene::MatchGameCameraSettings>(m_displayArea);
        m_cameraService = std::make_unique<match_scene::MatchGameCameraService>(*m_camera, *m_cameraSettings);
        // The order matters from here to OnUIReady. The camera is set to the grid, then the canvas
        // is fitted and its layout rebuilt, and only then does the session learn that the UI is
        // ready. The positions that the adapter gives for the counters are thus those of the
        // finished layout.
        m_cameraService->SetGrid(m_session->Grid());
        m_cameraService->Update();
        m_objectives->Object().FindInParents<engine::Canvas>()->Fit();
        engine::RebuildLayout(m_objectives->Object());
        m_session->OnUIReady();
        m_hints = m_match->New<MatchGameHintService>(engine.GetAssets().Load<HintServiceSettingsSO>("Match/HintServiceSettings"));
        // Must be done before the first update, which asks for hints unless the board plays
        // itself.
        m_hints->SetSession(*m_session);
        m_entityDebugView->SetGrid(m_session->Grid());
    }

private:
    void ProvideSound() {
        // If the service is already running, it is used as it is, and no second one is added.
        if (presentation::AudioService::Running()) return;
        engine::Engine& engine = GetEngine();
        framework::AppMono& app = *framework::AppMono::Instance();
        // Provider and service are made in the app's life and not in the match's, because the
        // service is registered with the app and isn't bound to this board.
        auto& provider = app.GetLife().New<presentation::ResourcesAudioProvider>(engine.GetStage());
        app.GetServiceManager().AddService(app.GetLife().New<presentation::GameAudioService>(
            provider, presentation::AudioModel(engine.GetPreferences()), engine.Time(), engine.Random()));
    }

    // Needs m_match, which owns whatever is made here. With autoplay the input picks the moves
    // itself and no pointers are made. Otherwise the mouse goes through three steps, each built on
    // the one before: pointers that use the camera, touches on the grid, and the interactive
    // input.
    IMatchGameSessionInput& MakeInput() {
        if (m_autoplay) {
            auto& input = m_match->New<MGSIHighestPriorityMoveAutoplay>();
            input.SetMinimumTimeBetweenPickingMoves(0.6f);
            return input;
        }
        auto& pointers = m_match->New<match_scene::BoardPointers>(*m_camera);
        return m_match->New<MGSIInteractive>(m_match->New<MouseSimulatedTouchGridInput>(pointers));
    }

    std::string m_level;
    bool m_autoplay = false;
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<MatchGameSceneEffectsMono> m_sceneEffects;
    engine::Ref<IDarkeningLayer> m_darkeningLayer;
    engine::Ref<IScreenshake> m_screenshake;
    engine::Shared<ViewLayersSO> m_viewLayers;
    engine::Shared<match_scene::GameGridViewSettingsSO> m_gridView;
    match_scene::DisplayArea m_displayArea;
    engine::Ref<TestObjectiveViewMono> m_objectives;
    engine::Ref<engine::Label> m_moves;
    engine::Ref<match_scene::EntityUIDebugView> m_entityDebugView;

    // Members are destroyed in reverse order. The camera service therefore goes before its
    // settings, and the match, with all that was made in it, before the level data and the content
    // that its objects refer to.
    std::unique_ptr<MatchContent> m_content;
    std::unique_ptr<LevelData> m_levelData;
    std::unique_ptr<MatchLife> m_match;
    // The session and the hints are made in m_match; they are empty until OnStarted has run.
    Maybe<MatchGameSession> m_session;
    Maybe<MatchGameHintService> m_hints;
    std::unique_ptr<match_scene::MatchGameCameraSettings> m_cameraSettings;
    std::unique_ptr<match_scene::MatchGameCameraService> m_cameraService;
};

const engine::Registered<BoardDemo> s_boardDemo;

}  // namespace

}  // namespace qa
