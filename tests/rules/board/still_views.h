/*
 * Stands in for the board's graphics, so that the board's services can run without a scene. The
 * views keep just enough state for the services to work and for tests to look at, such as the
 * token's position and direction and the numbers last rolled. Views hands these members to a
 * BoardService, so a StillViews has to live at least as long as that service.
 */
#pragma once

#include "engine/base/waits.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/runtime/board_service.h"

// Views of a board, a token and dice that show nothing and take no time, unless the test gives the token some.
struct StillViews {
    class Tile : public board::ITileView {
    public:
        void Initialise(int id) override { m_id = id; }
        int Id() const override { return m_id; }
        std::optional<int> NextId() const override { return (m_id + 1) % k_count; }
        // Adds the count before taking one away, because % of a negative number isn't positive in
        // C++: on 40 tiles, tile 0 gives 39 % 40 = 39.
        std::optional<int> PreviousId() const override { return (m_id + k_count - 1) % k_count; }
        // The tiles stand in a row, one unit apart, so x tells which tile a token stands on.
        glm::vec3 Position() const override { return {m_id, 0, 0}; }
        board::TileBehaviours& Behaviours() override { return m_behaviours; }

    private:
        int m_id = 0;
        board::TileBehaviours m_behaviours;
    };

    class Board : public board::IBoardView {
    public:
        void Initialise() override {
            // Adds to the list, so it is to be called once. The pointers lead into this very
            // object, which must not be copied or moved after that.
            for (Tile& tile : m_tiles) m_views.Add(&tile);
        }
        const engine::List<board::ITileView*>& TileViews() const override { return m_views; }

    private:
        std::array<Tile, board::BoardUtils::k_tileCount> m_tiles;
        engine::List<board::ITileView*> m_views;
    };

    class Token : public board::IGameAvatarView {
    public:
        float seconds = 0;  // how long each of the token's hops and animations takes
        int variation = -1;
        int finishedWalks = 0;

        glm::vec3 Position() const override { return m_position; }
        glm::vec3 Forward() const override { return m_forward; }
        void SetPosition(glm::vec3 position) override { m_position = position; }
        void SetPositionAndDirection(glm::vec3 position, glm::vec3 forward) override {
            m_position = position;
            m_forward = forward;
        }
        engine::Task<> StartMoveAsync() override { return engine::CompletedTask(); }
        engine::Task<> MoveToAsync(glm::vec3 target) override {
            // The position jumps to the target at once, and only the end of the task waits. During
            // a hop the token therefore already stands at the next tile's place.
            m_position = target;
            return engine::GameSeconds(seconds);
        }
        engine::Task<> FinishMoveAsync() override {
            ++finishedWalks;
            return engine::CompletedTask();
        }
        bool TrySetAvatarVariation(int index) override {
            variation = index;
            return true;
        }
        engine::Task<> PlayAsyncAnim(std::string) override { return engine::GameSeconds(seconds); }
        void StopAnimation(const std::string&) override {}
        engine::Task<> MoveLaneAsync(float, float) override { return engine::CompletedTask(); }
        void SetDurationRatio(float) override {}

    private:
        glm::vec3 m_position{0}, m_forward{0};
    };

    class Die : public board::IDieView {
    public:
        float RollDuration() const override { return 0; }
        void Initialise() override {}
        engine::Task<> Roll(int) override { return engine::CompletedTask(); }
        void Destroy() override {}
    };

    class Cup : public board::IDiceRollerView {
    public:
        std::vector<int> shown;

        void Initialise(const engine::List<board::IDie*>&) override {}
        void OnDiceSetChanged(const engine::List<board::IDie*>&) override {}
        engine::Task<> HandleRolledAmountUpdate(engine::List<board::IDie*> dice) override {
            // Keeps the latest roll alone, in the order of the dice.
            shown.clear();
            for (const board::IDie* die : dice) shown.push_back(die->Result());
            return engine::CompletedTask();
        }
    };

    static constexpr int k_count = board::BoardUtils::k_tileCount;

    Board board;
    Token token;
    Die die;
    Cup cup;

    board::BoardViews Views() {
        // Three dice, for rolls with an extra one. All three share this one view and one DieModel.
        const engine::List<board::DieParts> dice(3, {die, std::make_shared<board::DieModel>()});
        return {board, token, cup, dice, dice, std::make_shared<board::BoardTravelSettings>()};
    }
};
