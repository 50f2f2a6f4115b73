#pragma once

namespace presentation {

// Something that others wait for until it has finished moving.
class IAnimator {
public:
    virtual ~IAnimator() = default;
    virtual bool IsPlaying() const = 0;
};

}  // namespace presentation
