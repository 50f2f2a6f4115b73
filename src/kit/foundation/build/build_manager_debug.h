/*
 * Declares a component that writes facts of the build into labels, and a debug menu page beside
 * it.
 */
#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Label;
}

namespace foundation {

// Shows developers on the screen which build they have before them.
class BuildManagerDebug : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    using LabelRef = engine::Ref<engine::Label>;

    LabelRef m_gmEnvironmentText;
    LabelRef m_testDefineText, m_persistentDefineText, m_customDefineText;
    // Its scene object is destroyed in OnStarted, whatever the environment.
    LabelRef m_stagingOnlyText;
    LabelRef m_applicationIdentifierText;
    LabelRef m_buildPlatformText;
    LabelRef m_vendorText;
};

// Adds nothing to its base, but as a type of its own it can be registered separately.
class BuildManagerDebugPage : public debug::DebugMenuPage {};

}  // namespace foundation
