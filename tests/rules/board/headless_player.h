/*
 * Plays turns on a HeadlessBoard by calling the board's services directly and granting at once
 * what the tiles and cards give. A turn pays for the roll, rolls, walks and then lands, and
 * landing may draw a card that moves the token and lands it again, so these methods call one
 * another until nothing more follows. A grant goes through the reward handler and is then released
 * to the shown balance, which PlayBoard compares with the real one after each turn or level.
 * Completing the last tier sets a flag that ends PlayBoard's loop.
 */
#pragma once

#include "game/world/autobot/board_auto_bot.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/board/data/biasing_settings.h"
#include "rules/board/headless_board.h"
#include "rules/board/rewards/corner_rewards.h"

// Plays the board as the autobot does, but far faster than a scene. In each step it takes what the scene's flows would give, and
// throws when something is wrong.
class HeadlessPlayer : public engine::Living {
public:
    explicit HeadlessPlayer(HeadlessBoard& game) : m_game(game) {}

    struct Tally {
        int rolls = 0;
        int levels = 0;
    };

    // Plays until the present board is complete, and the next one has begun.
    Tally PlayBoard() {
        Tally tally;
        // The flag is cleared here, as it stays set from a board that this player completed
        // before.
        for (m_isBoardComplete = false; !m_isBoardComplete;) {
            // Counted together, so a board that neither rolls nor levels can finish throws once
            // the sum has reached 1001.
            if (tally.rolls + tally.levels > 1000) throw engine::Error("The board " + m_game.Info().ID() + " doesn't end");
            if (TryPlayTurn()) {
                ++tally.rolls;
            } else {
                world::BoardAutoBot::MockPlayLevel();
                ++tally.levels;
            }
            RequireShownBalanceToBeReal();
        }
        m_game.LoadScene();
        return tally;
    }

    // Plays a turn; false when the player has no dice.
    bool TryPlayTurn() {
        board::BoardService& service = m_game.Service();
        if (!service.RollActionPurchaseHandler().TryHandleRollActionPurchase()) return false;
        service.MainController().TriggerRoll();
        service.DiceRoller().CurrentRollRequest()->Result();
        const bool isDouble = service.DiceRoller().DiceRollsIdentical();
        m_game.Account().Board().IncrementDiceRolls(isDouble);
        if (isDouble)
            Grant({std::make_shared<account::InventoryItem>(service.ActiveDiceContext().Currency, 1)}, Context::ActionCardContext);
        Walk(service.DiceRoller().RolledAmount());
        // Comes after all that the turn gave. A game that ends before this, as in the middle of a
        // walk, starts again with the price of the roll given back.
        m_game.Account().SettleExchange();
        return true;
    }

    void Follow(const board::CardOutcome& outcome) {
        if (const auto* move = std::get_if<board::CardMove>(&outcome)) return Walk(move->moveAmount);
        if (const auto* teleport = std::get_if<board::CardTeleport>(&outcome)) return Teleport(teleport->targetTileIndex);
        if (std::holds_alternative<board::CardGoToJail>(outcome)) return GoToJail();
        // The one kind that is left, as std::get throws for any other. Rewards that are already
        // granted are only released to the shown balance, for granting them here would give them
        // twice.
        const auto& ceremony = std::get<board::CardRewardCeremony>(outcome);
        ceremony.isGranted ? Show(ceremony.context) : Grant(ceremony.rewards, ceremony.context);
    }

    // The cards of all crates that the player has opened, in order.
    const std::vector<std::string>& Crates() const { return m_crates; }

    void RequireShownBalanceToBeReal() {
        for (const auto type : engine::EnumValues<account::InventoryTypeEnum>()) {
            if (m_game.Account().DeferredInventory().GetQuantity(type) == m_game.Count(type)) continue;
            throw engine::Error("Some " + engine::EnumName(type) + " is never shown");
        }
    }

private:
    using Context = account::RewardHandlingContext;

    void Walk(int steps) {
        HeadlessScene& scene = m_game.Scene();
        // A walk that passes Go is held there, so that the spinner's deed comes before the tile at
        // its end. The token's moves must take no time: the walk then runs within MoveAvatarAsync
        // until it ends or is held, and an unfinished one is known to stand on Go.
        scene.tiles.TileInteractionEvent.Add(this, &HeadlessPlayer::PauseOnGo);
        const engine::Task<> walk = scene.service.MainController().MoveAvatarAsync(steps);
        scene.tiles.TileInteractionEvent.Remove(this, &HeadlessPlayer::PauseOnGo);
        if (!walk.IsCompleted()) {
            Spin();
            // The spinner's deed may complete the board. The rest of the walk is then dropped,
            // since PlayBoard builds a new scene.
            if (m_isBoardComplete) return;
            scene.service.BoardTraversalStrategy().SetPauseState(false);
        }
        m_game.Finish(walk);
        Land();
    }

    void PauseOnGo(const board::ITileInfo& tile, const std::string& behaviour) {
        // Only for passing: a walk that stops on Go gets its spin from Land, so Go gives one spin
        // either way.
        if (tile.IndexOnBoard() == 0 && behaviour == board::Behaviours::Passed)
            m_game.Service().BoardTraversalStrategy().SetPauseState(true);
    }

    void Teleport(int tile) {
        m_game.Finish(m_game.Service().MainController().TeleportAvatarAsync(*m_game.Service().BoardPresenter().GetTile(tile)));
        Land();
    }

    void GoToJail() {
        board::TilePresenter& jail = *m_game.Service().BoardPresenter().GetTile(board::BoardUtils::k_jailTileIndex);
        m_game.Finish(m_game.Service().MainController().SendAvatarToJailAsync(jail, {}));
        Grant(AppService<board::JailRewardsSettingsProviderService>().GetSettings().Rewards, Context::JailFeatureContext);
    }

    void Land() {
        HeadlessScene& scene = m_game.Scene();
        const board::ITileInfo& tile = *m_game.Info().GetTileInfo(m_game.TokenTile());
        switch (tile.Type()) {
            case board::TileTypeEnum::Property: return Collect(tile.As<board::IPropertyTileInfo>()->Property());
            case board::TileTypeEnum::Go: return Spin();
            case board::TileTypeEnum::Jail: return GoToJail();
            case board::TileTypeEnum::JustVisiting: return;
            case board::TileTypeEnum::Chance: {
                const auto colour = tile.As<board::IChanceTileInfo>()->ChanceColour();
                return Play(scene.chance.ChanceCardHandler(), scene.chance.ChanceCardProvider().BeginDrawCard(colour).Result());
            }
            case board::TileTypeEnum::TreasureCrate: {
                const auto card = scene.crates.TreasureCrateCardProvider().BeginDrawCard().Result();
                m_crates.push_back(card->CardId());
                return Play(scene.crates.TreasureCrateCardHandler(), card);
            }
            case board::TileTypeEnum::Railway: {
                const int station = board::BoardUtils::GetStationIndexFromTileIndex(tile.IndexOnBoard());
                const auto tickets = scene.railways.GetBiasableRailwayCardsProvider(station)->BeginDrawCards(3).Result();
                return Play(scene.railways.CardHandler(), m_game.Engine().Random().Choose(tickets));
            }
            // Every tile type without a case of its own pays the social rewards of this board.
            default: return Grant(m_game.Info().BoardGameBiasingSettings().DefaultSocialTileRewards, Context::SocialFeatureContext);
        }
    }

    void Play(const board::CardHandler& handler, engine::Maybe<const board::ICard> card) { Follow(handler.TryHandle(card).value()); }

    void Spin() { Collect(*m_game.Scene().actions.BeginSelectSpinnerProperty().Result()); }

    void Collect(const board::IPropertyInfo& property) {
        account::GameAccountPropertyPortfolio& portfolio = m_game.Account().PropertyPortfolio();
        const board::IBoardInfo& info = m_game.Info();
        // A deed held already becomes a duplicate. When there are enough duplicates they are
        // traded for a locked property, which goes through this method again and takes the lower
        // path because it isn't held yet.
        if (portfolio.HasPropertyAtCurrentLevel(property)) {
            Grant({std::make_shared<account::DuplicateDeedCardItem>(property, 1)}, Context::PropertyAcquiredContext);
            const board::PropertyEstateAgent& agent = m_game.Service().PropertyEstateAgent();
            if (portfolio.TryConsumeDuplicates(info, agent.DuplicatesRequiredForDeed())) Collect(*agent.TryGetRandomLockedProperty());
            return;
        }
        // Counted before the grant, which brings the deed itself: for the first deed of a group
        // this is 0, for the second 1.
        const int held = portfolio.GetNumberOfPropertiesOwnedForGroupAtCurrentLevel(property.Group());
        Grant(m_game.Scene().deedRewards.GetSettings().TryGetRewardsIncludingProperty(property, portfolio.GetBoardLevel(info), held),
              Context::PropertyAcquiredContext);
        if (portfolio.HasBoardAtCurrentLevel(info)) CompleteTier(info);
    }

    void CompleteTier(const board::IBoardInfo& info) {
        Grant(m_game.Scene().completionRewards.TryGetCompletionRewardsForCurrentBoardAndTier().value(), Context::BoardCompleteContext);
        account::GameAccountPropertyPortfolio& portfolio = m_game.Account().PropertyPortfolio();
        // Other tiers remain, so the deeds are consolidated and the same board goes on. With none
        // left, the flag is set and the board is left.
        if (portfolio.PropertiesUntilCompletion(info) > 0) return portfolio.ConsolidateCompletedBoard(info);

        m_isBoardComplete = true;
        m_game.Service().TryLeaveCompletedBoard();
    }

    void Grant(const engine::List<inventory::ItemPtr>& items, const account::RewardContextProvider& context) {
        if (!AppService<account::RewardHandler>().HandleRewards(items, context).empty()) throw engine::Error("A reward was refused");
        Show(context);
    }

    // Releases the rewards to the counters, as their ceremony does.
    void Show(const account::RewardContextProvider& context) {
        m_game.Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(context.DeferredInventoryContext);
    }

    HeadlessBoard& m_game;
    bool m_isBoardComplete = false;
    std::vector<std::string> m_crates;
};
