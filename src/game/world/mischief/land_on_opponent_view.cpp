#include "game/world/mischief/land_on_opponent_view.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world/board/avatar_view.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"
#include "game/world/mischief/mischief_board_service.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/board/runtime/board_service.h"
#include "rules/social/bots/participants.h"
#include "rules/social/mischief/mischief_social_feature_service.h"

namespace world {

static const engine::Registered<FMMischiefSocialFeatureLandOnOpponent> s_landOnOpponent;

void FMMischiefSocialFeatureLandOnOpponent::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("PresentCameraYawDelta", PresentCameraYawDelta)("PresentCameraFocusOffset", PresentCameraFocusOffset);
    f("PresentCameraTween", PresentCameraTween)("DelayBeforeIntroAnim", DelayBeforeIntroAnim);
    f("AvatarAnimTriggerDelay", AvatarAnimTriggerDelay)("DelayUntilSquareOffAnim", DelayUntilSquareOffAnim);
    f("LaneChangeDuration", LaneChangeDuration)("SubtitleTextKey", SubtitleTextKey)("SubtitleText", SubtitleText);
    f("ContentParentAnimationFSMMono", ContentParentAnimationFSMMono)("CardPickerMono", CardPickerMono)("TradePanel", TradePanel);
}

std::unique_ptr<framework::FlowView> FMMischiefSocialFeatureLandOnOpponent::CreateFlowView() {
    return std::make_unique<FVMischiefSocialFeatureLandOnOpponent>(*this);
}

FVMischiefSocialFeatureLandOnOpponent::FVMischiefSocialFeatureLandOnOpponent(FMMischiefSocialFeatureLandOnOpponent& mono)
    : FVWorldBase(mono), m_derivedMono(mono), m_cardPickerView(*mono.CardPickerMono) {
    m_remainActiveInBackground = true;
    m_cardPickerView.StateChanged().Add(this, &FVMischiefSocialFeatureLandOnOpponent::OnPickerStateChanged);
}

board::GameAvatarPresenter& FVMischiefSocialFeatureLandOnOpponent::Player() const {
    return m_services->boardService->PlayerAvatarPresenter();
}

void FVMischiefSocialFeatureLandOnOpponent::Init(board::OpponentAvatarPresenter& opponent) {
    m_opponentAvatarPresenter = opponent;
    m_tradePanel = std::make_unique<TradePanelView>(*m_derivedMono.TradePanel, *m_services);
    SetupSubtitle(opponent.Model().Participant->ShortName());
    // A player who has the third die already gets no cards. A Surprise card may lead to a second meeting in one turn, when another
    // taxi would bring nothing.
    const bool hasThirdDie = m_services->mischiefSocialFeatureService->ExtraDieAvailable();
    m_availableCards =
        hasThirdDie ? social::MischiefCards() : m_services->mischiefBoardService->MischiefCardProvider().TryGetAvailableCards();
    m_cardPickerView.Reset();
}

void FVMischiefSocialFeatureLandOnOpponent::SetupSubtitle(const std::string& opponentName) {
    m_derivedMono.SubtitleText->SetRichText(false);
    m_derivedMono.SubtitleText->LocaliseWithKey(m_derivedMono.SubtitleTextKey, {opponentName});
}

void FVMischiefSocialFeatureLandOnOpponent::SetupCardPicker() {
    MischiefSocialFeatureCardPickerMono& picker = *m_derivedMono.CardPickerMono;
    for (int index = 0; index < picker.Entries().Count(); ++index) {
        picker.CardAt(index).Object().SetActive(index < m_availableCards.Count());
        if (index < m_availableCards.Count()) picker.CardAt(index).ShowCard(*m_availableCards[index]);
    }
    picker.ForceUpdate();
}

void FVMischiefSocialFeatureLandOnOpponent::OnPickerStateChanged(presentation::ICardPickerView::StateEnum state) {
    if (state != presentation::ICardPickerView::StateEnum::Winning) return;
    MischiefSocialFeatureCardPickerEntryMono& entry = m_derivedMono.CardPickerMono->CardAt(m_cardPickerView.SelectedIndex());
    m_derivedMono.ContentParentAnimationFSMMono->GoToState("Hide");
    GoToAnimation("HideButtons");
    entry.PlaySelectAnimation();
    CardSelected.Raise(m_availableCards[m_cardPickerView.SelectedIndex()]->CardId, entry);
}

engine::Task<> FVMischiefSocialFeatureLandOnOpponent::PlayTradeCeremony() {
    m_derivedMono.CardPickerMono->SetInteractability(false);
    GoToAnimation("HideTrade");
    return m_tradePanel->PlayTradeCeremony(Player(), *m_opponentAvatarPresenter);
}

void FVMischiefSocialFeatureLandOnOpponent::StateEntry_Presenting() {
    const glm::vec3 facing = Player().View().Forward();
    const float yaw = glm::mod(glm::degrees(std::atan2(facing.x, facing.z)), 360.f);
    TweenSpecification flight = m_derivedMono.PresentCameraTween;
    flight.Yaw = foundation::MathExtensions::Wrap(yaw + m_derivedMono.PresentCameraYawDelta, -360.f, 360.f);
    flight.FocusPosition = Player().View().Position() + m_derivedMono.PresentCameraFocusOffset;
    m_cameraTweenModule.SetTweenRoundFocus(m_services->cameraService->WorldCamera(), flight);
    m_services->cameraService->ControlArbitrator().AddContestant(m_presentCameraTweenContestant);
    FVWorldBase::StateEntry_Presenting();
}

engine::Task<> FVMischiefSocialFeatureLandOnOpponent::PlayIntro() {
    co_await engine::GameSeconds(m_derivedMono.DelayBeforeIntroAnim);
    Player().PlayAsyncAnim("Avatar_TradeIntro");
    m_opponentAvatarPresenter->PlayAsyncAnim("Avatar_TradeIntro");
    co_await engine::GameSeconds(m_derivedMono.AvatarAnimTriggerDelay);
    SetObjectActive(true);
    GoToAnimation(PresentAnimName());
    m_derivedMono.ContentParentAnimationFSMMono->GoToState("Show");
    SetupCardPicker();
    m_services->mischiefBoardService->ShowSocialDarkeningLayer();
    while (IsAnimating()) co_await engine::NextFrame();
}

engine::Routine FVMischiefSocialFeatureLandOnOpponent::PresentSequence() {
    const engine::Task<> intro = PlayIntro();
    m_derivedMono.CardPickerMono->SetInteractability(false);
    SetSurroundingsVisible(false);
    const engine::Task<> delay = engine::GameSeconds(m_derivedMono.DelayUntilSquareOffAnim);
    while (SharedUIAnimator().IsPlaying() || !delay.IsCompleted()) co_yield engine::k_nextFrame;

    TriggerFreeNeighbours(board::Behaviours::OpponentEntered);
    const auto squareOff = engine::WhenAny(Player().PlayAsyncAnim("Avatar_HalfMoveTurn180Backwards"),
                                           m_opponentAvatarPresenter->PlayAsyncAnim("Avatar_HalfForward"));
    while (!squareOff.IsCompleted() || !intro.IsCompleted()) co_yield engine::k_nextFrame;
}

void FVMischiefSocialFeatureLandOnOpponent::StateExit_Presenting() {
    FVWorldBase::StateExit_Presenting();
    m_derivedMono.CardPickerMono->SetInteractability(true);
    m_tradePanel->ShowGhosts();
    Player().PlayAsyncAnim(AvatarView::k_idle);
    m_opponentAvatarPresenter->PlayAsyncAnim(AvatarView::k_idle);
}

void FVMischiefSocialFeatureLandOnOpponent::StateEntry_Interactive() {
    constexpr float k_lagOfEachCard = 0.33f;
    FVWorldBase::StateEntry_Interactive();
    for (int index = 0; index < m_availableCards.Count(); ++index) {
        MischiefSocialFeatureCardPickerEntryMono& card = m_derivedMono.CardPickerMono->CardAt(index);
        if (card.Object().IsActive()) card.PlayCallToActionAnimation(static_cast<float>(index) * k_lagOfEachCard);
    }
}

void FVMischiefSocialFeatureLandOnOpponent::StateEntry_Dismissing() {
    FVWorldBase::StateEntry_Dismissing();
    m_derivedMono.CardPickerMono->SetInteractability(false);
    m_tradePanel->DestroyGhosts();
    TriggerFreeNeighbours(board::Behaviours::OpponentExited);

    TweenSpecification flight = WorldCameraUtils::GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum::PlayerFocus);
    flight.Set(m_services->cameraSettingsProvider->FollowCameraSettings.GetCameraTransformSettings(
        m_services->worldPlayerProvider->CameraFocusPosition()));
    flight.RateMode = m_derivedMono.PresentCameraTween.RateMode;
    flight.RateParameter = m_derivedMono.PresentCameraTween.RateParameter;
    m_cameraTweenModule.SetTween(flight);
    m_services->cameraService->ControlArbitrator().AddContestant(m_dismissCameraTweenContestant);
    m_services->cameraService->ControlArbitrator().RemoveContestant(m_presentCameraTweenContestant);
    RemoveSharedUIContestants();
}

engine::Routine FVMischiefSocialFeatureLandOnOpponent::DismissSequence() {
    using Token = board::GameAvatarPresenter;
    m_services->mischiefBoardService->HideSocialDarkeningLayer();
    SetSurroundingsVisible(true);
    Player().MoveLaneAsync(Token::k_leftLaneOffset, m_derivedMono.LaneChangeDuration);
    m_opponentAvatarPresenter->MoveLaneAsync(Token::k_rightLaneOffset, m_derivedMono.LaneChangeDuration);
    const auto parting = engine::WhenAny(Player().PlayAsyncAnim("Avatar_HalfMoveTurn180Forwards"),
                                         m_opponentAvatarPresenter->PlayAsyncAnim("Avatar_HalfForwardToOrigin"));
    while (!parting.IsCompleted() || m_cameraTweenModule.Tweening()) co_yield engine::k_nextFrame;
    m_services->cameraService->ControlArbitrator().RemoveContestant(m_dismissCameraTweenContestant);
    co_yield FVWorldBase::DismissSequence();
}

void FVMischiefSocialFeatureLandOnOpponent::SetSurroundingsVisible(bool areVisible) {
    for (const board::OpponentAvatarPresenter* other : m_services->mischiefBoardService->OpponentAvatarPresenters()) {
        if (other != m_opponentAvatarPresenter.Get())
            MischiefSocialFeatureBoardService::ViewOf(*other).SetInformationPinVisibility(areVisible);
    }
    for (const auto& tile : m_services->boardService->BoardPresenter().Model().Tiles)
        tile->Trigger(areVisible ? board::Behaviours::ShowOrnamentation : board::Behaviours::HideOrnamentation);
}

void FVMischiefSocialFeatureLandOnOpponent::TriggerFreeNeighbours(const char* behaviour) {
    const board::BoardService& board = *m_services->boardService;
    for (const int step : {1, -1}) {
        const int tile = board.CurrentBoardInfo()->GetIndexOfOffsetTile(m_opponentAvatarPresenter->TileId(), step);
        if (!m_services->mischiefBoardService->DoesOpponentAvatarPresenterOccupyTileIndex(tile))
            board.BoardPresenter().GetTile(tile)->Trigger(behaviour);
    }
}

}  // namespace world
