#pragma once

#include "kit/debug/debug_menu_page.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/analytics/compliance/platform_age_verification_service.h"

namespace engine {
class Dropdown;
class TextField;
}  // namespace engine

namespace analytics {

// Lets testers ask the store for the player's age, or have one of the canned answers. The game has no such service, so the page
// makes its own.
class AgeVerificationServiceTestUi : public debug::DebugMenuPage {
public:
    void CheckAge() { ShowAge(); }
    void SetOption();
    void SetThresholds();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Task<> ShowAge();

    engine::Ref<engine::Dropdown> m_options;
    engine::Ref<engine::SceneObject> m_setOptionButton;
    engine::Ref<engine::Label> m_resultText;
    engine::List<engine::Ref<engine::TextField>> m_thresholds;
    engine::List<engine::Ref<engine::SceneObject>> m_iosThresholdObjects;
    std::unique_ptr<foundation::BrisaFSPersistentData> m_files;
    std::unique_ptr<foundation::DataStoreManager> m_records;
    std::unique_ptr<PlatformAgeVerificationService> m_service;
};

}  // namespace analytics
