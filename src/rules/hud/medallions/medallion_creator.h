#pragma once

#include <string>

namespace hud {

class IMedallionFactory;

// A game feature with medallions of its own. It hands on what makes them, and needn't know more of them.
class IMedallionCreator {
public:
    virtual ~IMedallionCreator() = default;

    virtual std::string MedallionIdentifier() const = 0;
    virtual IMedallionFactory& MedallionFactory() = 0;
};

}  // namespace hud
