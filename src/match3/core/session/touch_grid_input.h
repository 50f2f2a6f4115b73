#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/session/session_input.h"

namespace match3 {

// Where fingers and the mouse are on the board, in its own units; the scene sees to the camera.
class IBoardPointers {
public:
    struct Touch {
        int fingerID;
        NumberVector2 position;
        bool isLifted = false;
    };
    struct Mouse {
        NumberVector2 position;
        bool leftWentDown;
        bool leftWentUp;
        bool isLeftHeld;
        bool isRightHeld;
    };

    virtual ~IBoardPointers() = default;
    // All fingers that are down, and those that the player lifts in this frame. One that is missing was taken away by the system.
    virtual std::vector<Touch> Touches() const = 0;
    virtual Mouse MouseState() const = 0;
};

// Turns the player's fingers into commands, and follows every finger on the board. A drag counts as soon as it is long enough, a tap when
// the finger leaves near where it came down, and each finger's coming down counts by itself.
class TouchGridInput {
public:
    explicit TouchGridInput(const IBoardPointers& pointers) : m_pointers(pointers) {}
    virtual ~TouchGridInput() = default;

    void SetInputCommandTranslator(Maybe<IGridInputCommandTranslator> translator) { m_translator = translator; }
    virtual void Update();
    // Appends the commands that have come up since the last time.
    void CollectCommands(GridCommands& commands);

protected:
    struct TrackedTouch {
        TrackedTouch() = default;
        explicit TrackedTouch(NumberVector2 position) : startPosition(position), currentPosition(position) {}

        NumberVector2 startPosition{};
        NumberVector2 currentPosition{};
        // Makes the touch's command. It belongs to the first mode that took touches since the finger came down; in another mode the
        // touch means nothing.
        Maybe<IGridInputCommandTranslator> translator;
        bool isTapDownDue = true;
        bool isConsumed = false;  // the touch has made its command, or never will
    };

    const IBoardPointers& Pointers() const { return m_pointers; }
    void Evaluate(TrackedTouch& touch, bool hasEnded);
    void SendTapDown(TrackedTouch& touch, GridCommands& commands);
    virtual void CollectPressDownCommands(GridCommands& commands);

private:
    const IBoardPointers& m_pointers;
    Maybe<IGridInputCommandTranslator> m_translator;
    engine::OrderedMap<int, TrackedTouch> m_trackedTouches;
    GridCommands m_commandQueue;
};

// Lets the left mouse button play too; the right one gives the move up.
class MouseSimulatedTouchGridInput : public TouchGridInput {
public:
    using TouchGridInput::TouchGridInput;
    void Update() override;

private:
    void CollectPressDownCommands(GridCommands& commands) override;

    std::optional<TrackedTouch> m_mouse;
};

// Says what touches mean in play: a drag swaps, a tap presses.
class OpenPlayInputCommandTranslator : public IGridInputCommandTranslator {
public:
    std::unique_ptr<IGridCommand> TryCreateCommandForTapAtCoordinates(GridCoordinates coordinates) override;
    std::unique_ptr<IGridCommand> TryCreateCommandForTapDownAtCoordinates(GridCoordinates coordinates) override;
    std::unique_ptr<IGridCommand> TryCreateCommandForDragFromCoordinatesInDirection(GridCoordinates coordinates,
                                                                                    Direction direction) override;
};

// Says what touches mean while a boost is placed: a tap places it, nothing else counts.
class BoostPlacementInputCommandTranslator : public IGridInputCommandTranslator {
public:
    std::unique_ptr<IGridCommand> TryCreateCommandForTapAtCoordinates(GridCoordinates coordinates) override;
    std::unique_ptr<IGridCommand> TryCreateCommandForTapDownAtCoordinates(GridCoordinates) override { return nullptr; }
    std::unique_ptr<IGridCommand> TryCreateCommandForDragFromCoordinatesInDirection(GridCoordinates, Direction) override { return nullptr; }
};

}  // namespace match3
