#pragma once

#include "engine/base/enum_names.h"
#include "game/match_scene/hud/objectives_ui.h"
#include "game/match_scene/match_flow_bases.h"
#include "game/match_scene/match_game_reward_listener.h"
#include "game/match_scene/popups/level_entry_reward_panel.h"
#include "game/world_ui/pre_game_boost.h"
#include "game/world_ui/win_streak_status_panel.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/objectives_progress.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/inventory/purchase_settings.h"

namespace match_scene {

// Adds the coins that the finale of a level of this difficulty brings by itself to the coins among the rewards, so that coins are
// listed once.
void AddCoinsOfFinale(engine::List<inventory::ItemPtr>& rewards, const account::HeroModeService& finale, LevelDifficultyEnum difficulty);

using PreGameBoosts = engine::OrderedMap<account::PreGameBoostType, std::unique_ptr<world_ui::PreGameBoost>>;

// The template of a popup that shows a level's objectives, before it is played or after it was lost.
class FMLevelPopupBase : public FMMatchBase {
public:
    engine::Maybe<ObjectivesUIMono> ObjectivesUI() const { return m_objectivesUIMono.Get(); }
    engine::Maybe<LevelEntryRewardPanelMono> RewardPanel() const { return m_levelEntryRewardPanelMono.Get(); }
    // The strip below the popup, for players who have come as far as the win streak.
    engine::Maybe<engine::SceneObject> Footer() const { return m_footer.Get(); }
    engine::Maybe<world_ui::WinStreakStatusPanelMono> WinStreakStatusPanel() const { return m_winStreakStatusPanelMono.Get(); }
    void BindPreGameBoosts(const PreGameBoosts& boosts, const presentation::GameLocalisationService& texts);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<ObjectivesUIMono> m_objectivesUIMono;
    engine::Ref<LevelEntryRewardPanelMono> m_levelEntryRewardPanelMono;
    engine::Ref<engine::SceneObject> m_footer;
    engine::Ref<world_ui::WinStreakStatusPanelMono> m_winStreakStatusPanelMono;
    engine::List<engine::Ref<world_ui::PreGameBoostButtonMono>> m_preGameBoostButtonMonos;
};

// The view of a popup that shows a level's objectives, in the world as in the level's scene.
template <class SceneServicesType, class SharedUITypes>
class FVLevelPopupBase : public framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes> {
public:
    explicit FVLevelPopupBase(FMLevelPopupBase& mono)
        : framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>(mono), m_levelPopupMono(mono) {}

    // Called by the popup's state each time that it opens. Without a level there are no objectives to show.
    virtual void Init(const PreGameBoosts& boosts, engine::Maybe<const match3::LevelData> level,
                      const match3::IObjectiveTypeRegister& objectiveTypes) {
        m_levelPopupMono.BindPreGameBoosts(boosts, *this->m_services->localisationService);
        const match3::MatchGameObjectivesData objectives(level ? level->objectives : decltype(level->objectives)(), objectiveTypes);
        m_objectivesUIView = std::make_unique<ObjectivesUIView>(*m_levelPopupMono.ObjectivesUI(), objectives);
    }

protected:
    using Base = FVLevelPopupBase;
    using AnimatedBase = framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>;

    // The tier that the streak's panel shows at first.
    virtual int FirstTier() const = 0;

    // Marks the objectives with ticks and crosses. Of several objectives that share an icon, the last one decides.
    void SetObjectivesCompletionStatus(const match3::ObjectivesProgress& progress) {
        for (const auto& [context, objectives] : progress.TrackedObjectives()) {
            const auto element = m_objectivesUIView->Find(context);
            if (!element || objectives.empty()) continue;
            if (objectives.back()->IsCompleted.Value()) {
                element->SetComplete(true);
            } else {
                element->SetFailed(true);
            }
        }
    }

    // Writes "Level 7", or the stage for those who have won all levels.
    void ShowTitle(foundation::LocalisedTextLabel& label) const {
        const account::EndOfContentService& endOfContent = *this->m_services->endOfContentService;
        if (endOfContent.IsPlayerParticipatingInEndOfContent()) {
            label.LocaliseWithKey("Header[StageNum]", {endOfContent.GetStageIndex()});
        } else {
            label.LocaliseWithKey("Header[LevelNum]", {CurrentLevel().levelIndex});
        }
    }

    world_ui::WinStreakStatusPanelView& WinStreakPanel() { return *m_winStreakStatusPanelView; }

    void StateEntry_Presenting() override {
        AnimatedBase::StateEntry_Presenting();
        account::WinStreakService& winStreak = *this->m_services->winStreakService;
        if (!m_winStreakStatusPanelView) {
            m_winStreakStatusPanelView = std::make_unique<world_ui::WinStreakStatusPanelView>(
                *m_levelPopupMono.WinStreakStatusPanel(), winStreak, this->m_services->localisationService->LocalisationManager());
        }
        this->SetObjectActive(true);
        m_levelPopupMono.Footer()->SetActive(winStreak.IsUnlocked());
        m_winStreakStatusPanelView->Init(FirstTier());
        RefreshRewards();
    }

    void StateEntry_Foregrounding() override {
        AnimatedBase::StateEntry_Foregrounding();
        RefreshRewards();
    }

    void RefreshRewards() {
        const LevelParameters level = CurrentLevel();
        auto rewards =
            MatchRewardsProvider(level, *this->m_services->gameFeatureRegistryService, *this->m_services->rewardMutator).PossibleRewards();
        AddCoinsOfFinale(rewards, *this->m_services->heroModeService, level.difficulty);
        m_levelPopupMono.RewardPanel()->RefreshRewards(rewards, this->m_services->accountService->Account().Inventory());
    }

private:
    LevelParameters CurrentLevel() const {
        return this->m_services->matchGameManagerService->CurrentLevelParameterProvider()->GetLevelParameters();
    }

    FMLevelPopupBase& m_levelPopupMono;
    std::unique_ptr<ObjectivesUIView> m_objectivesUIView;
    std::unique_ptr<world_ui::WinStreakStatusPanelView> m_winStreakStatusPanelView;
};

// The state of a popup that shows a level's objectives. ViewType is the popup's own view.
template <class ViewType, class SceneServicesType>
class FSLevelPopupBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    FSLevelPopupBase(SceneServicesType& services, const match3::IObjectiveTypeRegister& objectiveTypes)
        : framework::FSCommonServicedBase<SceneServicesType>(services), m_objectiveTypeRegister(objectiveTypes) {}

protected:
    using Base = FSLevelPopupBase;

    // The level that the popup is about; none when it can't be loaded.
    virtual engine::Maybe<const match3::LevelData> GetLevelData() const = 0;
    // Offers a boost to a player who has none.
    virtual void TryPurchasePreGameBoost(account::InventoryTypeEnum type) = 0;

    // The boosts that the player takes along.
    engine::List<account::PreGameBoostType> GetSelectedPreGameBoosts() const {
        engine::List<account::PreGameBoostType> selected;
        for (const auto& [type, boost] : m_preGameBoosts) {
            if (boost->Selected()) selected.Add(type);
        }
        return selected;
    }

    // Takes the chosen boosts out of the player's stock, except those that he has without limit for a while. Returns the boosts
    // taken.
    engine::List<account::PreGameBoostType> SpendSelectedPreGameBoosts() {
        engine::List<account::PreGameBoostType> spent;
        account::GameAccountInventory& inventory = this->m_services.accountService->Account().Inventory();
        for (const account::PreGameBoostType type : GetSelectedPreGameBoosts()) {
            const world_ui::PreGameBoost& boost = *m_preGameBoosts[type];
            const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, engine::EnumName(type), 1};
            if (!boost.TimedUnlimited() && inventory.TrySpendQuantity(boost.InventoryType(), 1, info)) spent.Add(type);
        }
        return spent;
    }

    void OnBoostPurchased(account::InventoryTypeEnum type) { m_preGameBoosts[static_cast<account::PreGameBoostType>(type)]->TrySelect(); }

    bool SendAnalytics() const override { return true; }
    void SetOutcome(const char* outcome) { this->AnalyticsBuilder().SetOutcome(outcome); }

    void StateEntry_Attaching() override {
        framework::FSCommonServicedBase<SceneServicesType>::StateEntry_Attaching();
        const auto view = this->template ViewAs<ViewType>();
        if (!view) return;
        const account::GameAccountInventory& inventory = this->m_services.accountService->Account().Inventory();
        const inventory::BoostPurchaseSettings& prices = this->m_services.boostPurchaseSettingsProviderService->GetSettings();
        for (const account::PreGameBoostType type : engine::EnumValues<account::PreGameBoostType>()) {
            const bool isForSale = prices.IsForSale(static_cast<account::InventoryTypeEnum>(type));
            m_preGameBoosts.Set(
                type, std::make_unique<world_ui::PreGameBoost>(inventory, type, *this->m_services.matchGameBoostUnlockService, isForSale));
        }
        view->Init(m_preGameBoosts, GetLevelData(), m_objectiveTypeRegister);
    }

    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        const auto* const pressed = dynamic_cast<const world_ui::FIPreGameBoostBtn::FIPreGameBoostButtonMessage*>(&message);
        if (!pressed) return framework::FSCommonServicedBase<SceneServicesType>::ProcessMessage(message);
        world_ui::PreGameBoost& boost = *m_preGameBoosts[pressed->PreGameBoostType()];
        if (boost.Locked()) {
            boost.InvokeLockedTooltip();
        } else if (boost.CanBeBought()) {
            TryPurchasePreGameBoost(boost.InventoryType());
        } else {
            boost.TryToggle();
        }
        return framework::IFlowMessage::ProcessResult::OK_Actioned;
    }

private:
    PreGameBoosts m_preGameBoosts;
    const match3::IObjectiveTypeRegister& m_objectiveTypeRegister;
};

}  // namespace match_scene
