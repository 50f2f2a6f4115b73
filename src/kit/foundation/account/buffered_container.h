#pragma once

namespace foundation {

// A part of a player's account that gathers its changes and is written without them.
class IBufferedContainer {
public:
    virtual ~IBufferedContainer() = default;

    // Called just before the account is written: the gathered changes become part of what is written.
    virtual void PrepareForSave() = 0;
};

}  // namespace foundation
