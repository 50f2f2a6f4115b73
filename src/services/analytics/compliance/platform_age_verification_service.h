#pragma once

#include <memory>

#include "kit/foundation/build/build_data.h"
#include "kit/foundation/service_manager.h"
#include "services/analytics/compliance/age_providers.h"

namespace foundation {
class IDataStoreManager;
}

namespace analytics {

class AgeDebugDatastore;

// Asks the build's store how old the player is. Only testers do that at present.
class PlatformAgeVerificationService : public engine::Living, public foundation::IService {
public:
    // The data stores keep the answer that a tester has chosen; without them it is lost with the run.
    PlatformAgeVerificationService(engine::Maybe<IAgeSignalsPlugin> plugin, foundation::StoreVendor storeVendor,
                                   engine::Maybe<foundation::IDataStoreManager> dataStoreManager);

    // Whether the build's store can be asked. Other stores tell nothing, and the result is None.
    bool HasProvider() const { return m_provider != nullptr; }
    engine::Task<AgeResult> RequestAgeInformation();
    int SetAgeRangeThresholds(int first, int second, int third);

    // Chooses one of the plug-in's canned answers, or 0 for the store's own. The choice holds for later runs too.
    void SetupForTests(int option);
    int GetSetupTestOption() const;

private:
    std::unique_ptr<AgeProvider> m_provider;
    const engine::Maybe<foundation::IDataStoreManager> m_dataStoreManager;
    std::shared_ptr<AgeDebugDatastore> m_debugDatastore;
};

}  // namespace analytics
