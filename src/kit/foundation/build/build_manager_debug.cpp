/*
 * Fills a set of text labels with the facts of the running build. Describe binds each label to a
 * name; OnStarted then reads the build record once and writes environment, identifier, platform
 * and store into the labels. Nothing here refreshes them later.
 */
#include "kit/foundation/build/build_manager_debug.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/build/build_data.h"

namespace foundation {

static const engine::Registered<BuildManagerDebug> s_buildManagerDebug;
static const engine::Registered<BuildManagerDebugPage> s_buildManagerDebugPage;

void BuildManagerDebug::Describe(engine::Fields& f) {
    f("gmEnvironmentText", m_gmEnvironmentText)("testDefineText", m_testDefineText)("persistentDefineText", m_persistentDefineText);
    f("customDefineText", m_customDefineText)("stagingOnlyText", m_stagingOnlyText);
    f("applicationIdentifierText", m_applicationIdentifierText)("buildPlatformText", m_buildPlatformText)("vendorText", m_vendorText);
}

void BuildManagerDebug::OnStarted() {
    // Throws when the record is missing, and at that point no label has been touched.
    const std::shared_ptr<const BuildData> build = Build::Data(GetEngine().GetAssets());
    m_gmEnvironmentText->SetText(std::string(engine::EnumName(build->GMEnvironment())));
    // These three get a fixed text; nothing in the record feeds them.
    for (const LabelRef& label : {m_testDefineText, m_persistentDefineText, m_customDefineText}) label->SetText("Disabled");
    // This destroys the scene object that carries the label, so m_stagingOnlyText must not be used
    // after this line.
    m_stagingOnlyText->Object().Destroy();
    m_applicationIdentifierText->SetText(build->ApplicationIdentifier());
    m_buildPlatformText->SetText(std::string(engine::EnumName(build->Platform())));
    m_vendorText->SetText(std::string(engine::EnumName(build->StoreVendor())));
}

}  // namespace foundation
