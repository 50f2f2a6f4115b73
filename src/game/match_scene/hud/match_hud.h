#pragma once

#include <optional>

#include "game/framework/hud_types.h"
#include "game/framework/level_variants.h"
#include "game/match_scene/hero_mode/hero_mode_ui.h"
#include "game/match_scene/hud/mr_parcello.h"
#include "game/match_scene/hud/objectives_ui.h"
#include "game/presentation/counters/currency_views.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"
#include "rules/account/game_account.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace match_scene {

// The match scene's HUD for levels of a certain kind.
class MatchGameHUDContainerMono : public framework::MatchGameLevelVariantEnablerMono {
public:
    engine::Maybe<presentation::AnimationFSMMono> Animation() const;
    engine::Maybe<foundation::LocalisedTextLabel> MovesLabel() const;
    engine::Maybe<ObjectivesUIMono> ObjectivesUI() const;
    engine::Maybe<HeroModeUIMono> HeroModeUI() const;

    bool IsCompatible(const LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animation;
    engine::Ref<foundation::LocalisedTextLabel> m_movesLabel;
    engine::Ref<ObjectivesUIMono> m_objectivesUIMono;
    engine::Ref<HeroModeUIMono> m_heroModeUIMono;
    bool m_isEndOfContentVariant = false;
};

// Everything around the board: objectives and moves at the top, boosts at the bottom, and what popups bring up.
class MatchHUDMono : public presentation::SharedUIMono<framework::MatchHUDTypes> {
public:
    struct MatchHUDTopBarSettings {
        framework::MatchGameLevelVariantField<MatchGameHUDContainerMono> HUDContainer;
        engine::List<engine::Ref<presentation::InventoryObserverViewMono>> CurrencyViewMonos;
        engine::Ref<match_scene::MrParcelloMono> MrParcelloMono;

        void Describe(engine::Fields& f);
    };

    MatchHUDTopBarSettings TopBarSettings;

    void Describe(engine::Fields& f) override;
};

// Shows and hides the HUD's elements for the scene's screens, and fills the top bar from the running level.
class MatchHUDService : public presentation::SharedUIService<framework::MatchHUDTypes> {
public:
    struct Services {
        MatchGameSessionAdapter& adapter;
        account::GameAccountProvider& gameAccountService;
        account::IPlayerLives& playerLivesService;
        const account::IEndOfContentStateProvider& endOfContentStateProvider;
        match3::PFXManager& pfxManager;
        account::HeroModeService& heroModeService;
        conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService;
    };

    MatchHUDService(MatchHUDMono& mono, const LevelParameters& levelParameters, const Services& services);

    // Called when the board is set up: from now on the mascot watches it.
    void Init(match3::IMatchGameSession& session);
    // Where in the world the scores of the finale fly to.
    glm::vec3 HeroModeProgressBarFillPosition() const;

private:
    void SetFirstPoses(MatchHUDMono& mono, MatchStartReason reason);

    const engine::Ref<MrParcelloMono> m_mrParcelloMono;
    MatchGameSessionAdapter& m_adapter;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    std::optional<MrParcelloTriggerListener> m_mrParcelloTriggerListener;
    std::optional<ObjectivesUIView> m_objectivesView;
    std::optional<MovesUIView> m_movesView;
    engine::Ref<HeroModeUIMono> m_heroModeUIMono;
    std::optional<HeroModeUIView> m_heroModeUIView;
    std::optional<presentation::CurrencyViewBarController> m_currencyViewBarController;
};

}  // namespace match_scene
