#include "game/world/mischief/mischief_board_service.h"

#include "engine/app/engine.h"
#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/template.h"
#include "game/world/board/avatar_view.h"
#include "game/world/camera/world_camera_service.h"
#include "game/world/mischief/land_on_opponent.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/particles/billboard.h"
#include "rules/board/actions/biasable_dice_roller.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/runtime/board_service.h"
#include "rules/social/avatar_provider_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "services/content/game_content_service.h"

namespace world {
namespace {

const engine::Registered<SocialDarkeningLayerMono> s_socialDarkeningLayer;
const engine::Registered<MischiefSocialFeatureBoardServiceMono> s_mischiefBoard;

constexpr float k_opponentsSidestepSeconds = 0.2f;

template <class Condition>
engine::Maybe<board::OpponentAvatarPresenter> FirstOpponent(const engine::List<board::OpponentAvatarPresenter*>& opponents,
                                                            const board::OpponentAvatarPresenter* excluded, Condition condition) {
    for (board::OpponentAvatarPresenter* opponent : opponents) {
        if (opponent != excluded && condition(opponent->Model())) return opponent;
    }
    return {};
}

}  // namespace

void SocialDarkeningLayerMono::Show() { m_animationFSMMono->GoToState("Show"); }

void SocialDarkeningLayerMono::Hide() { m_animationFSMMono->GoToState("Hide"); }

void SocialDarkeningLayerMono::Describe(engine::Fields& f) { f("AnimationFSMMono", m_animationFSMMono); }

void MischiefSocialFeatureBoardServiceMono::Describe(engine::Fields& f) {
    f("OpponentAvatarView", OpponentAvatarView)("MischiefCardDeckSO", MischiefCardDeckSO);
    f("SocialDarkeningLayerMono", SocialDarkeningLayerMono);
}

MischiefSocialFeatureBoardService::MischiefSocialFeatureBoardService(MischiefSocialFeatureBoardServiceMono& mono,
                                                                     WorldSceneServices& services)
    : m_mono(mono),
      m_services(services),
      m_mischiefSocialFeatureService(*services.mischiefSocialFeatureService),
      m_mischiefCardProvider(mono.MischiefCardDeckSO, mono.GetEngine().Random()),
      m_faces(services.gameContentService->CAS()) {}

OpponentAvatarView& MischiefSocialFeatureBoardService::ViewOf(const Opponent& opponent) {
    return dynamic_cast<OpponentAvatarView&>(opponent.View());
}

void MischiefSocialFeatureBoardService::OnBoardServiceInitialised() {
    if (IsActive()) CreateOpponents();
    const board::PlayerAvatarPresenter& player = BoardService()->PlayerAvatarPresenter();
    if (DoesOpponentAvatarPresenterOccupyTileIndex(player.TileId()))
        dynamic_cast<AvatarView&>(player.View()).LaneOffset = Opponent::k_leftLaneOffset;
}

OpponentMoves MischiefSocialFeatureBoardService::Moves() const {
    const board::BoardService& board = *BoardService();
    const auto& dice = board.DiceRoller().InitialDiceSet();
    int reach = 0;
    for (int die = 0; die < std::min(m_services.numDiceProviderService->GetNumDice(), dice.Count()); ++die) reach += dice[die].Model->Max();
    return {.tileCount = board.CurrentBoardInfo()->TileCount(),
            .canHoldOpponent = [this](int tile) { return CanOpponentAvatarOccupyTileIndex(tile); },
            .playerTile = board.GetPlayerTokenPositionOnCurrentBoard(),
            .playerReach = reach,
            .isMeetingAllowed = m_mischiefSocialFeatureService.CanPlayerOvertakeOpponent()};
}

// Places the opponents. They stay where an earlier scene has left them, unless the board or their number is another. Those who were
// still walking then have arrived.
void MischiefSocialFeatureBoardService::PlaceOpponents() {
    social::MischiefSocialFeatureService& feature = m_mischiefSocialFeatureService;
    const engine::List<int> tiles = Moves().ChooseFirstTiles(feature.Settings().NumOpponents);
    const std::string boardId = BoardService()->CurrentBoardInfo()->ID();
    if (feature.BoardOfOpponents == boardId && feature.OpponentAvatarModels.size() == tiles.size()) {
        for (const auto& model : feature.OpponentAvatarModels) {
            if (model->DestinationTileId != -1) model->TileId = model->DestinationTileId;
        }
        return;
    }
    feature.BoardOfOpponents = boardId;
    feature.OpponentAvatarModels.clear();
    for (const int tile : tiles) {
        const auto model = std::make_shared<board::OpponentAvatarModel>();
        model->TileId = tile;
        model->Participant = feature.GetRandomParticipant();
        if (model->Participant) feature.OpponentAvatarModels.Add(model);
    }
}

void MischiefSocialFeatureBoardService::CreateOpponents() {
    PlaceOpponents();
    auto& player = dynamic_cast<AvatarView&>(BoardService()->PlayerAvatarPresenter().View());
    const int figures = std::max(player.GetNumAvatarVariations(), 1);
    int figure = player.GetAvatarVariationIndex();
    for (const auto& model : m_mischiefSocialFeatureService.OpponentAvatarModels) {
        figure = (figure + 1) % figures;
        if (figure == player.GetAvatarVariationIndex()) figure = (figure + 1) % figures;
        Opponent& opponent = CreatePresenter(model);
        opponent.View().TrySetAvatarVariation(figure);
        BoardService()->BoardPresenter().GetTile(model->TileId)->Trigger(board::Behaviours::OpponentEntered);
        m_opponentAvatarPresenters.Add(&opponent);
    }
    player.AvatarVariationChanged.Add(this, &MischiefSocialFeatureBoardService::OnPlayerChangedFigure);
    m_services.matchmakingTradeService->OnRefreshCurrentPlayerCompletedEvent.Add(this,
                                                                                 &MischiefSocialFeatureBoardService::LinkMatchmadePlayers);
    LinkMatchmadePlayers();
}

auto MischiefSocialFeatureBoardService::CreatePresenter(std::shared_ptr<board::OpponentAvatarModel> model) -> Opponent& {
    const board::BoardPresenter& tiles = BoardService()->BoardPresenter();
    const board::TilePresenter& tile = *tiles.GetTile(model->TileId);
    auto& view = *m_services.stage->Create(*m_mono->OpponentAvatarView, &m_mono->Object()).Find<OpponentAvatarView>();
    view.SetPortraitSprite(model->Participant->AvatarImage());
    view.SetPositionAndDirection(tile.Position(), tiles.GetDirection(tile));
    view.Billboard().SetFocusTransform(m_services.cameraService->CameraComponent().Object());
    return m_services.life->New<Opponent>(view, std::move(model));
}

// Keeps the opponents' figures different from the player's: an opponent with the figure that the player has just chosen gets the
// player's former one.
void MischiefSocialFeatureBoardService::OnPlayerChangedFigure(int former) {
    const int figure = dynamic_cast<AvatarView&>(BoardService()->PlayerAvatarPresenter().View()).GetAvatarVariationIndex();
    for (Opponent* const opponent : m_opponentAvatarPresenters) {
        if (ViewOf(*opponent).GetAvatarVariationIndex() == figure) opponent->View().TrySetAvatarVariation(former);
    }
}

// Links the opponents' tokens with the players that matchmaking has found, anew after each search. A token shows the face of its
// player.
void MischiefSocialFeatureBoardService::LinkMatchmadePlayers() {
    const social::MatchmakingTradeService& trades = *m_services.matchmakingTradeService;
    if (!trades.IsRefreshCurrentPlayerCompleted()) return;
    for (int index = 0; index < m_opponentAvatarPresenters.Count(); ++index) {
        board::OpponentAvatarModel& model = *m_mischiefSocialFeatureService.OpponentAvatarModels[index];
        std::shared_ptr<engine::Sprite> face = model.Participant->AvatarImage();
        if (index < trades.GetOpponentsCount()) {
            model.MatchmakingOpponentIndex = index;
            const auto& profile = trades.Opponents()[index].Profile;
            if (profile && !profile->GetDisplayName().empty())
                face =
                    m_faces.LoadAsset<engine::Sprite>(social::AvatarProviderService::ChosenPicturePath(profile->AvatarName, m_faces.CAS()));
        }
        ViewOf(*m_opponentAvatarPresenters[index]).SetPortraitSprite(std::move(face));
    }
}

auto MischiefSocialFeatureBoardService::TryGetOpponentAvatarPresenterAtTileIndex(int tileIndex, const Opponent* excluded) const
    -> engine::Maybe<Opponent> {
    return FirstOpponent(m_opponentAvatarPresenters, excluded, [&](const auto& model) { return model.TileId == tileIndex; });
}

auto MischiefSocialFeatureBoardService::TryGetOpponentAvatarPresenterTargetingTileIndex(int tileIndex, const Opponent* excluded) const
    -> engine::Maybe<Opponent> {
    return FirstOpponent(m_opponentAvatarPresenters, excluded, [&](const auto& model) { return model.DestinationTileId == tileIndex; });
}

bool MischiefSocialFeatureBoardService::DoesOpponentAvatarPresenterOccupyTileIndex(int tileIndex) const {
    return static_cast<bool>(TryGetOpponentAvatarPresenterAtTileIndex(tileIndex));
}

bool MischiefSocialFeatureBoardService::IsOpponentAvatarParkedOnTile(int tileIndex) const {
    return std::ranges::any_of(m_opponentAvatarPresenters, [&](const Opponent* one) { return IsParkedOn(one->Model(), tileIndex); });
}

bool MischiefSocialFeatureBoardService::CanOpponentAvatarOccupyTileIndex(int tileIndex) const {
    const auto tile = BoardService()->CurrentBoardInfo()->GetTileInfo(tileIndex);
    return tile && tile->Type() == board::TileTypeEnum::Property;
}

bool MischiefSocialFeatureBoardService::DoesTileRangeContainOpponentAvatar(int tileIndex, int range) const {
    for (int offset = 0; offset < range; ++offset) {
        if (DoesOpponentAvatarPresenterOccupyTileIndex(BoardService()->CurrentBoardInfo()->GetIndexOfOffsetTile(tileIndex, offset)))
            return true;
    }
    return false;
}

bool MischiefSocialFeatureBoardService::IsActive() const { return m_mischiefSocialFeatureService.IsActive(); }

match_scene::MatchOutcome MischiefSocialFeatureBoardService::LastMatchOutcome() const {
    return m_mischiefSocialFeatureService.LastMatchOutcome();
}

// Moves the opponents. They choose their tiles in turn, beginning with the nearest behind the player, and all walk together.
engine::Task<> MischiefSocialFeatureBoardService::MoveOpponents(engine::Listener<> onOpponentsMoved) {
    const OpponentMoves moves = Moves();
    engine::List<const board::AvatarModel*> models;
    for (const Opponent* opponent : m_opponentAvatarPresenters) models.Add(&opponent->Model());
    engine::List<Opponent*> inTurn = m_isMoving ? engine::List<Opponent*>() : m_opponentAvatarPresenters;
    std::ranges::stable_sort(inTurn, {}, [&](const Opponent* opponent) { return moves.DistanceToPlayer(opponent->TileId()); });

    std::vector<engine::Task<>> walks;
    for (Opponent* opponent : inTurn) {
        const int rolled = moves.ChooseOpponentAvatarRolledAmount(opponent->Model(), models, m_mono->GetEngine().Random());
        if (rolled == 0) continue;
        opponent->SetDestinationTileId((opponent->TileId() + rolled) % moves.tileCount);
        walks.push_back(Traverse(*opponent, rolled));
    }
    if (!walks.empty()) {
        m_isMoving = true;
        const engine::Undo whenArrived([this] { m_isMoving = false; });
        co_await engine::WhenAll(walks);
    }
    onOpponentsMoved();
}

engine::Task<> MischiefSocialFeatureBoardService::Traverse(Opponent& opponent, int rolledAmount) {
    const board::BoardPresenter& tiles = BoardService()->BoardPresenter();
    const engine::Curve& pace = BoardService()->BoardTravelSettings().TravelCurve;
    co_await opponent.StartMoveAsync();
    for (int step = 1; step <= rolledAmount; ++step) {
        board::TilePresenter& current = *tiles.GetTile(opponent.TileId());
        board::TilePresenter& next = tiles.GetNextTile(current);
        co_await current.Trigger(board::Behaviours::OpponentExited);
        co_await next.Trigger(board::Behaviours::OpponentEntered);
        opponent.View().SetDurationRatio(pace.Evaluate(static_cast<float>(step) / static_cast<float>(rolledAmount)));
        const auto heading = TryGetOpponentAvatarPresenterTargetingTileIndex(next.Id(), &opponent);
        const bool isInTheWay = (heading && heading->TileId() == next.Id()) || IsOpponentAvatarParkedOnTile(next.Id());
        opponent.MoveLaneAsync(isInTheWay ? Opponent::k_leftLaneOffset : Opponent::k_centreLaneOffset, k_opponentsSidestepSeconds);
        co_await opponent.MoveToAsync(next.Position());
        opponent.SetTileId(next.Id());
    }
    co_await opponent.FinishMoveAsync();
}

auto MischiefSocialFeatureBoardService::TryGetOpponentOnTile(int tileIndex) const -> engine::Maybe<Opponent> {
    const auto opponent = TryGetOpponentAvatarPresenterAtTileIndex(tileIndex);
    return opponent && IsActive() ? opponent : nullptr;
}

int MischiefSocialFeatureBoardService::MaxNumberOfOvertakeInteractionsPerRoll() const {
    return m_mischiefSocialFeatureService.Settings().MaxNumberOfOvertakeInteractionsPerRoll;
}

framework::FlowState& MischiefSocialFeatureBoardService::Overtake(Opponent& opponent) {
    m_mischiefSocialFeatureService.LogOvertake();
    return m_services.life->New<FSMischiefSocialFeatureLandOnOpponent>(m_services, opponent);
}

}  // namespace world
