#include "game/world/tiles/social_tile.h"

#include <fmt/format.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/hud/world_hud_utils.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/world/pos_or_neg/social_popup_target_player_mono.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_listeners.h"
#include "kit/presentation/layout/layout_group_companion_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/data/biasing_settings.h"
#include "rules/board/data/display_assets.h"
#include "rules/board/runtime/board_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"

namespace world {
namespace {

const engine::Registered<FMRegularUtilityTile> s_regularUtilityPopup;
const engine::Registered<FMSocialUtilityTile> s_socialUtilityPopup;

void SetActiveIfThere(const engine::Ref<engine::SceneObject>& object, bool isActive) {
    if (object) object->SetActive(isActive);
}

}  // namespace

void SocialTileCardUIElement::SetIconSprite(std::shared_ptr<engine::Sprite> sprite) const { IconImage->SetSprite(std::move(sprite)); }
void SocialTileCardUIElement::Describe(engine::Fields& f) { f("Parent", Parent)("IconImage", IconImage); }

void FMSocialTile::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("TileNameLabels", TileNameLabels)("Configuration", Configuration);
    f("BoostCardUI", BoostCardUI)("StealCardUI", StealCardUI)("RegularCardUI", RegularCardUI);
    f("RewardUIElementMonos", RewardUIElementMonos)("RewardUITransforms", RewardUITransforms);
    f("LayoutGroupCompanionMono", LayoutGroupCompanionMono)("InventoryAtlas", InventoryAtlas)("RewardStreamSettings", RewardStreamSettings);
    f("CrossImage", CrossImage)("PlayerNameMono", PlayerNameMono);
    f("ParticleEffectAnimationEventTrigger", ParticleEffectAnimationEventTrigger);
    f("PositiveParticleEffect", PositiveParticleEffect)("NegativeParticleEffect", NegativeParticleEffect);
}

std::unique_ptr<framework::FlowView> FMSocialTile::CreateFlowView() { return std::make_unique<FVSocialTile>(*this); }

FVSocialTile::FVSocialTile(FMSocialTile& mono) : FVWorldTileBase(mono), m_popup(mono) {
    if (const auto& trigger = mono.ParticleEffectAnimationEventTrigger) trigger->Event.Add(this, &FVSocialTile::PlayOutcomeParticleEffect);
}

void FVSocialTile::InitView(const board::ITileInfo& tileInfo, const std::string& playerGUID, Action activeAction,
                            TileRewards pendingRewards) {
    m_activeAction = activeAction;
    m_pendingRewards = std::move(pendingRewards);
    ShowDealMaker(playerGUID);
    if (const auto* const config = m_popup.Configuration->Configuration.Find(tileInfo.IndexOnBoard())) {
        ShowCard(tileInfo, *config);
        ShowRewards();
    }
}

void FVSocialTile::ShowDealMaker(const std::string& playerGUID) {
    if (!m_popup.PlayerNameMono) return;
    const auto feature = m_services->posOrNegSocialFeatureService;
    const social::ParticipantPtr participant = feature ? feature->ParticipantProvider().TryFindParticipant(playerGUID) : nullptr;
    m_popup.PlayerNameMono->Object().SetActive(participant != nullptr);
    if (!participant) return;
    m_popup.PlayerNameMono->SetLabel("Info[CardFeature_DealCut]", participant->Name());
    m_popup.PlayerNameMono->SetAvatar(participant->AvatarImage());
}

void FVSocialTile::ShowCard(const board::ITileInfo& tileInfo, const board::SocialTileCardConfig& config) {
    for (const auto& label : m_popup.TileNameLabels) {
        if (tileInfo.Type() == board::TileTypeEnum::Utility) {
            label->SetText(m_services->boardService->BoardLocalisationHelper().GetLocalisedTileName(tileInfo));
        } else {
            label->LocaliseWithKey(config.CardTextKey);
        }
    }
    // The popup serves every tile, so a plain one must put away the card of an earlier deal.
    m_popup.BoostCardUI.Parent->SetActive(m_activeAction == Action::Positive);
    m_popup.StealCardUI.Parent->SetActive(m_activeAction == Action::Negative);
    m_popup.RegularCardUI.Parent->SetActive(m_activeAction == Action::None);
    for (const auto* card : {&m_popup.BoostCardUI, &m_popup.StealCardUI, &m_popup.RegularCardUI}) {
        if (card->Parent->IsActive()) card->SetIconSprite(config.CardSprite);
    }
}

void FVSocialTile::ShowRewards() {
    m_rewardIcons.clear();
    for (int index = 0; index < m_popup.RewardUIElementMonos.Count(); ++index) {
        rewards::RewardUIElementMono& element = *m_popup.RewardUIElementMonos[index];
        const bool isUsed = index < m_pendingRewards.Count();
        element.SetVisibility(isUsed);
        if (isUsed) m_rewardIcons.Add(DrawRewardIcon(m_pendingRewards[index], element, *m_popup.InventoryAtlas));
    }
    SetActiveIfThere(m_popup.CrossImage, m_pendingRewards.empty());
    m_popup.LayoutGroupCompanionMono->ForceUpdate();
}

void FVSocialTile::OnWillForeground() {
    // the view is back from under another screen, and its bids for the HUD still stand
    if (CurrentState() > State::Presenting) return;
    m_hideAllPreference.Add(m_services->sharedUIService, hud::WorldUIArbitrationManager::k_hideAll);
}

FVSocialTile::PreferencesList FVSocialTile::SharedUIPrefs() const {
    return m_activeAction == Action::None ? HideWorldHUD(1) : FVWorldTileBase::SharedUIPrefs();
}

engine::Routine FVSocialTile::PresentSequence() {
    const auto tile = m_services->boardService->BoardPresenter().GetTile(m_tileInfo->IndexOnBoard());
    const engine::Task<> dealLeaving = tile->Trigger("PosOrNegSocialFeatureAttachmentConsume");
    while (!dealLeaving.IsCompleted()) co_yield engine::k_nextFrame;

    FVWorldTileBase::OnWillForeground();
    m_hideAllPreference.Remove();
    SetObjectActive(true);
    m_popup.LayoutGroupCompanionMono->ForceUpdate();
    co_yield FVWorldTileBase::PresentSequence();
    GoToAnimation("TapToContinue");
    while (IsAnimating()) co_yield engine::k_nextFrame;
}

void FVSocialTile::PlayOutcomeParticleEffect() {
    if (m_activeAction == Action::Negative) SetActiveIfThere(m_popup.NegativeParticleEffect, true);
    if (m_activeAction == Action::Positive) SetActiveIfThere(m_popup.PositiveParticleEffect, true);
}

engine::Routine FVSocialTile::DismissSequence() {
    return foundation::RoutineUtils::Together(
        DismissPopup(),
        FlyTileRewards(*m_services, TileRewardFlight{m_pendingRewards, account::RewardHandlingContext::k_socialFeatureContext,
                                                     m_popup.RewardUITransforms, m_popup.RewardStreamSettings}));
}

engine::Routine FVSocialTile::DismissPopup() {
    GoToAnimation(DismissAnimName());
    co_yield FVWorldTileBase::DismissSequence();
    RemoveSharedUIContestants();
}

void FVSocialTile::StateExit_Dismissing() {
    FVWorldTileBase::StateExit_Dismissing();
    m_hideAllPreference.Remove();
    SetActiveIfThere(m_popup.PositiveParticleEffect, false);
    SetActiveIfThere(m_popup.NegativeParticleEffect, false);
}

void FSSocialTile::StateEntry_Attaching() {
    FSWorldTileBase::StateEntry_Attaching();

    const int tileIndex = m_tile->IndexOnBoard();
    const auto feature = m_services.posOrNegSocialFeatureService;
    const social::TileStatus deal = feature ? feature->TileStatusProvider().GetTileStatus(tileIndex) : social::TileStatus();
    m_activeAction = deal.action;
    if (m_activeAction != social::PosOrNegSocialFeatureActions::None) feature->TileStatusProvider().ConsumeStatus(tileIndex);

    engine::Random& random = m_services.stage->GetEngine().Random();
    const TileRewards rewards = (feature ? feature->Settings().Rewards().TryGetRewards(tileIndex, m_activeAction, random) : std::nullopt)
                                    .value_or(m_tile->Board().BoardGameBiasingSettings().DefaultSocialTileRewards);
    const TileRewards unhandled = m_services.rewardHandler->HandleRewards(rewards, account::RewardHandlingContext::SocialFeatureContext);
    if (!unhandled.empty()) foundation::LogUtils::WarningLog(fmt::format("There were {} unhandled social rewards", unhandled.size()));
    ViewAs<FVSocialTile>()->InitView(*m_tile, deal.playerGUID, m_activeAction, rewards);
}

void FSSocialTile::StateUpdate_Active() {
    if (m_activeAction == social::PosOrNegSocialFeatureActions::None)
        ReceiveMessage(std::make_shared<framework::StringFlowMessage>("Close"));
    FSWorldTileBase::StateUpdate_Active();
}

}  // namespace world
