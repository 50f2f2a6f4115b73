#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"

namespace engine {
class Template;
}

namespace debug {

// What the testers' menu is made of. Its pages stand below its root pages, each of which is a topic.
class DebugMenuSettings : public engine::Asset {
public:
    engine::List<std::string> PageTemplates;  // by their paths: they are many, and loaded when the menu is first opened
    engine::Shared<engine::Template> PageButtonTemplate, DebugConsoleTemplate, DebugMenuTemplate;

    void Describe(engine::Fields& f) override;
};

}  // namespace debug
