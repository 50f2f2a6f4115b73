#pragma once

namespace account {

// What a player plays who has won all levels there are.
class IEndOfContentStateProvider {
public:
    virtual ~IEndOfContentStateProvider() = default;
    virtual bool IsInEndOfContent() const = 0;
    virtual bool IsPlayerParticipatingInEndOfContent() const = 0;
    virtual bool IsAtStartOfEndOfContent() const = 0;
};

}  // namespace account
