#pragma once

#include <functional>

#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"
#include "rules/board/framework/presenters.h"

namespace account {
enum class BoardTokenEnum;
}

namespace social {
class ISocialFeatureParticipant;
}

namespace board {

class ITileInfo;
class TileInteractionListenerService;

// Called while a teleported token is hidden at its new place; it appears when the task is done.
using OnTeleportedDelegate = std::function<engine::Task<>()>;

// A token of this game: it has a figure, plays animations, steps aside and can be teleported.
class GameAvatarPresenter : public AvatarPresenter {
public:
    // Where tokens stand that share a tile.
    static constexpr float k_centreLaneOffset = 0;
    static constexpr float k_leftLaneOffset = -1;
    static constexpr float k_rightLaneOffset = 0;

    GameAvatarPresenter(IGameAvatarView& view, std::shared_ptr<AvatarModel> model)
        : AvatarPresenter(view, std::move(model)), m_derivedView(view) {}

    IGameAvatarView& View() const { return m_derivedView; }

    void SetBoardToken(account::BoardTokenEnum token) { m_derivedView.TrySetAvatarVariation(static_cast<int>(token)); }
    void ClearBoardToken() { m_derivedView.TrySetAvatarVariation(-1); }

    engine::Task<> PlayAsyncAnim(std::string animationName) { return m_derivedView.PlayAsyncAnim(std::move(animationName)); }
    void StopAnimation(const std::string& animationName) { m_derivedView.StopAnimation(animationName); }
    engine::Task<> MoveLaneAsync(float laneOffset, float duration) { return m_derivedView.MoveLaneAsync(laneOffset, duration); }
    // Lets the token vanish and appear on another tile. Until it has appeared, its tile is the old one.
    engine::Task<> TeleportAvatarAsync(TilePresenter& targetTile, glm::vec3 targetDirection, OnTeleportedDelegate onTeleported);

private:
    IGameAvatarView& m_derivedView;
};

// The player's own token: it is the figure that they chose, and the account remembers where it stops.
class PlayerAvatarPresenter : public GameAvatarPresenter {
public:
    PlayerAvatarPresenter(IGameAvatarView& view, std::unique_ptr<AvatarModel> model,
                          TileInteractionListenerService& tileInteractionListenerService, account::GameAccountProvider& gameAccountService);

    void UpdateBoardToken();

private:
    void OnTileInteracted(const ITileInfo& info, const std::string& behaviourType);

    account::GameAccountProvider& m_gameAccountService;
};

struct OpponentAvatarModel : AvatarModel {
    std::shared_ptr<social::ISocialFeatureParticipant> Participant;
    int MatchmakingOpponentIndex = -1;  // -1 for a bot
};

// Another player's token: a car, until the board gives it a figure that the player hasn't.
class OpponentAvatarPresenter : public GameAvatarPresenter {
public:
    OpponentAvatarPresenter(IGameAvatarView& view, std::shared_ptr<OpponentAvatarModel> model);

    const OpponentAvatarModel& Model() const { return static_cast<const OpponentAvatarModel&>(AvatarPresenter::Model()); }
};

}  // namespace board
