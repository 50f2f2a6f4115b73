/*
 * Picks the age provider that fits the build's store and passes requests on to it. A tester's
 * choice of canned answer lives in a small device data store and is given to the plug-in again
 * before each request, so a choice from an earlier run still counts. Without a plug-in or a
 * supported store there is no provider, and each call falls back to a default.
 */
#include "services/analytics/compliance/platform_age_verification_service.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace analytics {

// Unencrypted storage for the tester's choice; 0 stands for the store's own answer.
class AgeDebugDatastore : public foundation::DataStoreBase, public foundation::UnencryptedDataStoreAttribute {
public:
    static constexpr const char* k_typeName = "Quorvel.PlatformAgeVerification.AgeDebugDatastore";

    int debugOption = 0;

    void Describe(engine::Fields& f) override { f("debugOption", debugOption); }
};

PlatformAgeVerificationService::PlatformAgeVerificationService(engine::Maybe<IAgeSignalsPlugin> plugin, foundation::StoreVendor storeVendor,
                                                               engine::Maybe<foundation::IDataStoreManager> dataStoreManager)
    : m_dataStoreManager(dataStoreManager) {
    if (plugin && storeVendor == foundation::StoreVendor::GooglePlay) m_provider = std::make_unique<MainStoreAgeProvider>(*plugin);
    if (plugin && storeVendor == foundation::StoreVendor::Amazon) m_provider = std::make_unique<SecondStoreAgeProvider>(*plugin);
    if (!dataStoreManager) return;
    m_debugDatastore = dataStoreManager->RegisterDeviceStorage<AgeDebugDatastore>();
    dataStoreManager->Commit(*m_debugDatastore);
}

engine::Task<AgeResult> PlatformAgeVerificationService::RequestAgeInformation() {
    // The default result has the state None, and the task is already complete, so the caller
    // doesn't wait.
    if (!m_provider) return engine::CompletedTask(AgeResult());
    if (m_debugDatastore) SetupForTests(m_debugDatastore->debugOption);
    return m_provider->RequestAgeInformation();
}

int PlatformAgeVerificationService::SetAgeRangeThresholds(int first, int second, int third) {
    return m_provider ? m_provider->SetAgeRangeThresholds(first, second, third) : 0;
}

void PlatformAgeVerificationService::SetupForTests(int option) {
    if (!m_provider) return;
    // The store exists only if the constructor was given a manager, so this one check covers the
    // use of m_dataStoreManager too.
    if (m_debugDatastore) {
        m_debugDatastore->debugOption = option;
        m_dataStoreManager->Commit(*m_debugDatastore);
    }
    if (option == 0) {
        m_provider->ResetCheckToProduction();
    } else {
        m_provider->SetupForTests(option);
    }
}

int PlatformAgeVerificationService::GetSetupTestOption() const { return m_debugDatastore ? m_debugDatastore->debugOption : 0; }

}  // namespace analytics
