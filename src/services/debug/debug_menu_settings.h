#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/list.h"

namespace engine {
class Template;
}

namespace debug {

// What the testers' menu is made of. Its pages stand below its root pages, each of which is a topic.
class DebugMenuSettings : public engine::Asset {
public:
    engine::List<std::shared_ptr<engine::Template>> PageTemplates;
    std::shared_ptr<engine::Template> PageButtonTemplate, DebugConsoleTemplate, DebugMenuTemplate;

    void Describe(engine::Fields& f) override;
};

}  // namespace debug
