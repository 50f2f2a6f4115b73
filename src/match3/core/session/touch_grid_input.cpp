/*
 * Follows fingers, and optionally the left mouse button, and turns their movement into grid
 * commands through the current translator. Update measures how far a touch has gone and queues a
 * tap or drag command; CollectCommands then hands over the queue and adds the press-downs that are
 * still due. Both paths share the tracked touches, whose flags keep a touch to one tap or drag and
 * one press-down.
 */
#include "match3/core/session/touch_grid_input.h"

#include "engine/base/numbers.h"
#include "match3/core/session/commands.h"

namespace match3 {

namespace {

// How far the finger must move for a swap, and may move for a tap, in cells.
constexpr float k_swapDragDistanceThreshold = 0.75f;
// Between the two thresholds lies a dead zone: a finger lifted after 0.5 cells makes neither a tap
// nor a drag.
constexpr float k_tapDistanceThreshold = 0.25f;

// Rounds down rather than towards zero: x = -0.3 belongs to cell -1, not to cell 0.
GridCoordinates CellUnder(NumberVector2 position) { return {engine::ToInt(std::floor(position.x)), engine::ToInt(std::floor(position.y))}; }

// The longer axis wins and a tie goes to the vertical one, so (0.6, 0.6) is Up.
Direction DirectionOf(NumberVector2 v) {
    if (std::abs(v.x) > std::abs(v.y)) return v.x > 0 ? Direction::Right : Direction::Left;
    return v.y > 0 ? Direction::Up : Direction::Down;
}

}  // namespace

void TouchGridInput::Update() {
    const std::vector<IBoardPointers::Touch> touches = m_pointers.Touches();
    for (const IBoardPointers::Touch& touch : touches) {
        // A finger first seen as it lifts gets no entry and is skipped below.
        if (!touch.isLifted) m_trackedTouches.TryAdd(touch.fingerID, TrackedTouch(touch.position));
        TrackedTouch* tracked = m_trackedTouches.Find(touch.fingerID);
        if (!tracked) continue;
        tracked->currentPosition = touch.position;
        Evaluate(*tracked, touch.isLifted);
    }
    // Runs after Evaluate, because a lifted finger needs its entry once more to become a tap.
    // Fingers that vanished without lifting go too, without a command.
    m_trackedTouches.RemoveIf([&touches](const auto& entry) {
        return std::none_of(touches.begin(), touches.end(),
                            [&entry](const auto& touch) { return touch.fingerID == entry.first && !touch.isLifted; });
    });
}

void TouchGridInput::Evaluate(TrackedTouch& touch, bool hasEnded) {
    if (!touch.translator) touch.translator = m_translator;
    const NumberVector2 dragged = touch.currentPosition - touch.startPosition;
    const bool isDrag = Magnitude(dragged) >= k_swapDragDistanceThreshold;
    const bool isTap = hasEnded && Magnitude(dragged) <= k_tapDistanceThreshold;
    if (touch.isConsumed || (!isDrag && !isTap)) return;
    // Set before the translator is compared, so a touch that outlives its mode is used up and
    // cannot act if that mode comes back.
    touch.isConsumed = true;
    if (!m_translator || touch.translator.Get() != m_translator.Get()) return;
    std::unique_ptr<IGridCommand> command =
        isDrag ? m_translator->TryCreateCommandForDragFromCoordinatesInDirection(CellUnder(touch.startPosition), DirectionOf(dragged))
               : m_translator->TryCreateCommandForTapAtCoordinates(CellUnder(touch.currentPosition));
    if (command) m_commandQueue.push_back(std::move(command));
}

void TouchGridInput::CollectCommands(GridCommands& commands) {
    for (std::unique_ptr<IGridCommand>& command : m_commandQueue) commands.push_back(std::move(command));
    m_commandQueue.clear();
    // SendTapDown dereferences m_translator. While there is none, the press-downs of touches still
    // tracked stay due.
    if (m_translator) CollectPressDownCommands(commands);
}

void TouchGridInput::CollectPressDownCommands(GridCommands& commands) {
    for (auto& [finger, touch] : m_trackedTouches) SendTapDown(touch, commands);
}

void TouchGridInput::SendTapDown(TrackedTouch& touch, GridCommands& commands) {
    // Cleared even if the translator makes no command, so it is asked once per touch.
    if (!std::exchange(touch.isTapDownDue, false)) return;
    if (auto command = m_translator->TryCreateCommandForTapDownAtCoordinates(CellUnder(touch.startPosition))) {
        commands.push_back(std::move(command));
    }
}

void MouseSimulatedTouchGridInput::Update() {
    TouchGridInput::Update();
    const IBoardPointers::Mouse mouse = Pointers().MouseState();
    if (!m_mouse) {
        // The frame of the press just records the start; evaluation begins with the next Update.
        if (mouse.leftWentDown) m_mouse.emplace(mouse.position);
        return;
    }
    m_mouse->currentPosition = mouse.position;
    // Holding the right button skips evaluation and then drops the touch. A plain release is
    // evaluated first, so that it can still count as a tap.
    if (!mouse.isRightHeld) Evaluate(*m_mouse, mouse.leftWentUp);
    if (mouse.isRightHeld || !mouse.isLeftHeld) m_mouse.reset();
}

void MouseSimulatedTouchGridInput::CollectPressDownCommands(GridCommands& commands) {
    TouchGridInput::CollectPressDownCommands(commands);
    if (m_mouse) SendTapDown(*m_mouse, commands);
}

std::unique_ptr<IGridCommand> OpenPlayInputCommandTranslator::TryCreateCommandForTapAtCoordinates(GridCoordinates coordinates) {
    return std::make_unique<PressCommand>(coordinates);
}

std::unique_ptr<IGridCommand> OpenPlayInputCommandTranslator::TryCreateCommandForTapDownAtCoordinates(GridCoordinates coordinates) {
    return std::make_unique<PressDownCommand>(coordinates);
}

std::unique_ptr<IGridCommand> OpenPlayInputCommandTranslator::TryCreateCommandForDragFromCoordinatesInDirection(GridCoordinates coordinates,
                                                                                                                Direction direction) {
    return std::make_unique<SwapCommand>(coordinates, direction);
}

std::unique_ptr<IGridCommand> BoostPlacementInputCommandTranslator::TryCreateCommandForTapAtCoordinates(GridCoordinates coordinates) {
    return std::make_unique<PlacePlaceableCommand>(coordinates);
}

}  // namespace match3
