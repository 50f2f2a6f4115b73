#pragma once

#include <string>

namespace match3 {

class IGrid;

struct ProcessGridCommandResult {
    bool commandActioned = false;  // the command counts as a successful move
    bool consumeMove = false;      // the command costs a move

    friend bool operator==(ProcessGridCommandResult, ProcessGridCommandResult) = default;
    std::string ToText() const;
};

// One thing that the player, an autoplay or the boost bar does to the board. A command that cannot act leaves the board as it is. Tutorials
// allow exact command texts, so these never change.
class IGridCommand {
public:
    virtual ~IGridCommand() = default;
    virtual ProcessGridCommandResult Process(IGrid& grid) = 0;
    virtual std::string ToText() const = 0;
};

// Runs commands unless somebody holds a lock; locks nest.
class GridCommandProcessor {
public:
    explicit GridCommandProcessor(IGrid& grid) : m_grid(grid) {}

    void Lock() { ++m_numLocks; }
    void Release() {
        if (m_numLocks > 0) --m_numLocks;
    }
    bool IsLocked() const { return m_numLocks > 0; }

    ProcessGridCommandResult TryProcessCommand(IGridCommand& command) {
        return IsLocked() ? ProcessGridCommandResult{} : command.Process(m_grid);
    }

private:
    IGrid& m_grid;
    int m_numLocks = 0;
};

}  // namespace match3
