#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"

// What the rules ask of the board, the tokens and the dice on the screen. They know no more of the screen, and so run without a window.
namespace board {

class IDie;

// The occasions on which a tile's behaviours are triggered.
struct Behaviours {
    static constexpr const char* Entered = "Entered";  // the token heads for the tile
    static constexpr const char* Passed = "Passed";
    static constexpr const char* Exited = "Exited";
    static constexpr const char* Stopped = "Stopped";
    static constexpr const char* ExitedFirstMove = "ExitedFirstMove";
    static constexpr const char* Highlight = "Highlight";
    static constexpr const char* UnHighlight = "UnHighlight";
    static constexpr const char* JailEnter = "JailIntro";
    static constexpr const char* JailExit = "JailExit";
    static constexpr const char* ShowFreeParking = "ShowFreeParking";
    static constexpr const char* CollectFreeParking = "CollectFreeParking";
    static constexpr const char* PropertyHouseCollection = "PropertyHouseCollection";
    static constexpr const char* HideOrnamentation = "HideOrnamentation";
    static constexpr const char* ShowOrnamentation = "ShowOrnamentation";
    static constexpr const char* OpponentEntered = "OpponentEntered";
    static constexpr const char* OpponentExited = "OpponentExited";
};

// What a tile does on one occasion. The token waits for it.
class ITileBehaviour {
public:
    virtual ~ITileBehaviour() = default;
    // The occasion: one of the texts in Behaviours.
    virtual std::string Type() const = 0;
    virtual engine::Task<> Activate() = 0;
};

// A tile's behaviours by type, in the order in which they run.
using TileBehaviours = engine::OrderedMap<std::string, engine::List<ITileBehaviour*>>;

class ITileView {
public:
    virtual ~ITileView() = default;
    // Sets the tile's id, and gathers the behaviours that stand on the tile.
    virtual void Initialise(int id) = 0;
    virtual int Id() const = 0;
    virtual std::optional<int> NextId() const = 0;
    virtual std::optional<int> PreviousId() const = 0;
    // Where a token stands on the tile, in the world.
    virtual glm::vec3 Position() const = 0;
    // The tile's behaviours. Its presenter adds others behind these.
    virtual TileBehaviours& Behaviours() = 0;
};

class IBoardView {
public:
    virtual ~IBoardView() = default;
    // Links the tiles into a ring.
    virtual void Initialise() = 0;
    // The tiles in the board's order.
    virtual const engine::List<ITileView*>& TileViews() const = 0;
};

// Where a token is, for the camera.
class IAvatarTransform {
public:
    virtual ~IAvatarTransform() = default;
    virtual glm::vec3 Position() const = 0;
    virtual glm::vec3 Forward() const = 0;
};

// A token that hops from tile to tile.
class IGameAvatarView : public IAvatarTransform {
public:
    virtual void SetPosition(glm::vec3 position) = 0;
    virtual void SetPositionAndDirection(glm::vec3 position, glm::vec3 forward) = 0;
    virtual engine::Task<> StartMoveAsync() = 0;
    virtual engine::Task<> MoveToAsync(glm::vec3 target) = 0;
    virtual engine::Task<> FinishMoveAsync() = 0;
    // Shows the figure with that number among BoardTokenEnum; none for -1.
    virtual bool TrySetAvatarVariation(int index) = 0;
    // Plays an animation. One that the token doesn't know is done at once.
    virtual engine::Task<> PlayAsyncAnim(std::string name) = 0;
    virtual void StopAnimation(const std::string& name) = 0;
    // Moves the token sideways; the offset is in lanes, the duration in seconds.
    virtual engine::Task<> MoveLaneAsync(float targetLaneOffset, float duration) = 0;
    // How long the next hops take; 1 is the usual.
    virtual void SetDurationRatio(float ratio) = 0;
};

class IDieView {
public:
    virtual ~IDieView() = default;
    // How long a die rolls, in seconds.
    virtual float RollDuration() const = 0;
    virtual void Initialise() = 0;
    virtual engine::Task<> Roll(int rollValue) = 0;
    virtual void Destroy() = 0;
};

// Shows the set of dice. The dice that it was given live until it has been told of the next change of the set.
class IDiceRollerView {
public:
    virtual ~IDiceRollerView() = default;
    virtual void Initialise(const engine::List<IDie*>& diceSet) = 0;
    virtual void OnDiceSetChanged(const engine::List<IDie*>& diceSet) = 0;
    // Rolls the dice; done when they lie still.
    virtual engine::Task<> HandleRolledAmountUpdate(engine::List<IDie*> rolledDice) = 0;
};

}  // namespace board
