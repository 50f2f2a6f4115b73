#pragma once

namespace engine {

class Fields;

// Base of what is made by its type's name in data: components, settings assets, records chosen by type.
class Described {
public:
    virtual ~Described() = default;

    // Names the members that data, templates and clips may set and the operations that they may call; always the
    // same ones in the same order. A derived type describes its base first.
    virtual void Describe(Fields&) {}
};

}  // namespace engine
