#include "app/debug/age_verification_service_test_ui.h"

#include "app/bootstrap/game.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/files/pass_phrase.h"

namespace analytics {

static const engine::Registered<AgeVerificationServiceTestUi> s_ageVerificationServiceTestUi;

void AgeVerificationServiceTestUi::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("Options", m_options)("SetOptionButton", m_setOptionButton)("ResultText", m_resultText);
    f("Thresholds", m_thresholds)("IosThresholdObjects", m_iosThresholdObjects);
    f("CheckAge", &AgeVerificationServiceTestUi::CheckAge)("SetOption", &AgeVerificationServiceTestUi::SetOption);
    f("SetThresholds", &AgeVerificationServiceTestUi::SetThresholds);
}

void AgeVerificationServiceTestUi::OnPageOpened() {
    if (m_service) return;
    const auto build = foundation::Build::Data(GetEngine().GetAssets());
    m_files =
        std::make_unique<foundation::BrisaFSPersistentData>(GetEngine().GetFolders(), foundation::BuildPassPhrase(), GetEngine().Clock());
    m_records = std::make_unique<foundation::DataStoreManager>(m_files->Unencrypted(), m_files->Encrypted());
    m_service = std::make_unique<PlatformAgeVerificationService>(bootstrap::Game::Running()->Outside().analyticsPlatforms.ageSignals,
                                                                 build->StoreVendor(), *m_records);
    m_options->Object().SetActive(m_service->HasProvider());
    m_options->SetValueSilently(m_service->GetSetupTestOption());
    m_setOptionButton->SetActive(m_service->HasProvider());
    for (const auto& object : m_iosThresholdObjects) object->SetActive(build->Platform() == foundation::Platform::IOS);
}

engine::Task<> AgeVerificationServiceTestUi::ShowAge() {
    const AgeResult result = co_await m_service->RequestAgeInformation();
    m_resultText->SetText(result.ToString());
}

void AgeVerificationServiceTestUi::SetOption() {
    m_service->SetupForTests(m_options->Value());
    debug::MenuNote::Show(Object().GetStage(), "The device will answer: " + m_options->Options()[m_options->Value()]);
}

void AgeVerificationServiceTestUi::SetThresholds() {
    const auto first = engine::ParseInt(m_thresholds[0]->Text());
    const auto second = engine::ParseInt(m_thresholds[1]->Text());
    const auto third = engine::ParseInt(m_thresholds[2]->Text());
    if (!first || !second || !third) return m_resultText->SetText("All age thresholds must be numbers");
    m_service->SetAgeRangeThresholds(*first, *second, *third);
}

}  // namespace analytics
