#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"

namespace engine {
class Template;
}

namespace presentation {

// Names the effects that answer messages to a view.
class ParticleEffectDictionarySO : public engine::Asset {
public:
    const engine::OrderedMap<std::string, std::shared_ptr<engine::Template>>& Dictionary() const { return m_dictionary; }

    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<engine::Template>> m_dictionary;
};

}  // namespace presentation
