// The page "Effects" of the scene "PresentationDemo": particles, trails, bent text and the board's effects.
#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "game/match_scene/board_effects/darkening_layer_mono.h"
#include "game/match_scene/board_effects/screenshake_mono.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/particles/particle_components.h"
#include "kit/presentation/particles/particle_service.h"
#include "kit/presentation/particles/particles_marker.h"

namespace qa {

namespace {

class EffectsDemoPage : public engine::Component {
public:
    void Describe(engine::Fields& f) override {
        f("Service", m_serviceMono)("Rocket", m_rocket)("Fountain", m_fountain)("Leaves", m_leaves)("LeavesStop", m_leavesStop);
        f("Darkness", m_darkness)("Shake", m_shake)("Tokens", m_tokens)("Hidden", m_hidden);
        f("Open", &EffectsDemoPage::Open)("Close", &EffectsDemoPage::Close)("LaunchRocket", &EffectsDemoPage::LaunchRocket);
        f("ToggleFountain", &EffectsDemoPage::ToggleFountain)("ToggleLeaves", &EffectsDemoPage::ToggleLeaves);
        f("ShowPieces", &EffectsDemoPage::ShowPieces)("ShakeAll", &EffectsDemoPage::ShakeAll);
        f("ToggleDarkness", &EffectsDemoPage::ToggleDarkness);
    }

private:
    void Open() {
        // Adds the particle service before the page's effects, which look for it, are switched on.
        framework::SceneMono& scene = *framework::SceneMono::Instance();
        if (!presentation::IParticleService::OfScene()) {
            scene.GetServiceManager().AddService(scene.GetLife().New<presentation::ExtendedParticleService>(*m_serviceMono));
        }
        Show(true);
        ShowPieces();
    }
    void Close() { Show(false); }
    void Show(bool isOpen) {
        for (const auto& other : m_hidden) other->SetActive(!isOpen);
        Object().SetActive(isOpen);
    }

    void LaunchRocket() {
        m_rocket->Object().SetLocalPosition({GetEngine().Random().Float(-3, 3), 0, 0});
        m_rocket->Play();
    }
    void ToggleFountain() {
        m_isFountainOn = !m_isFountainOn;
        if (m_isFountainOn) {
            m_fountain->Play();
        } else {
            m_fountain->Stop();
        }
    }
    void ToggleLeaves() {
        if (m_leaves->IsEmitting()) {
            m_leavesStop->StopGradually();
        } else {
            m_leaves->Play();
        }
    }
    void ShowPieces() { StartRoutine(LetPiecesAppear()); }
    engine::Routine LetPiecesAppear() {
        for (const auto& token : m_tokens) token->GoToState("Appear");
        while (m_tokens[0]->IsPlaying()) co_yield engine::k_nextFrame;
        for (const auto& token : m_tokens) token->GoToState("Rest");
    }
    void ShakeAll() {
        m_shake->SetScreenshakeSettings("Large");
        m_shake->AddOwner(nullptr);
    }
    void ToggleDarkness() {
        m_isDark = !m_isDark;
        if (m_isDark) {
            m_darkness->AddOwner(this);
        } else {
            m_darkness->RemoveOwner(this);
        }
    }

    engine::Ref<presentation::ExtendedParticleServiceMono> m_serviceMono;
    engine::Ref<engine::ClipPlayer> m_rocket;
    engine::Ref<presentation::ParticlesMarker> m_fountain;
    engine::Ref<engine::ParticleSystem> m_leaves;
    engine::Ref<presentation::GradualParticleSystemStop> m_leavesStop;
    engine::Ref<match_scene::DarkeningLayerMono> m_darkness;
    engine::Ref<match_scene::ScreenshakeMono> m_shake;
    engine::List<engine::Ref<presentation::AnimationFSMMono>> m_tokens;
    engine::List<engine::Ref<engine::SceneObject>> m_hidden;  // what is switched off while the page is open
    bool m_isFountainOn = true;
    bool m_isDark = false;
};

const engine::Registered<EffectsDemoPage> s_page;

}  // namespace

}  // namespace qa
