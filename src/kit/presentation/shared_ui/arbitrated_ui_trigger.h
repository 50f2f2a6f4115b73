#pragma once

#include "engine/assets/asset.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/shared_ui/arbitration_preferences.h"

namespace presentation {

class ISharedUIService;

// An asset that holds wishes for which of the HUD's elements are shown.
class ArbitratedUITriggerPackage : public engine::Asset {
public:
    const ArbitrationPreferencesList& ArbitrationPreferences() const { return m_arbitrationPreferences; }
    void Describe(engine::Fields& f) override;

private:
    ArbitrationPreferencesList m_arbitrationPreferences;
};

// Lets buttons and clips add wishes for the HUD and remove them. All that are left go when this component is switched off.
class ArbitratedUITrigger : public engine::Component {
public:
    void AddPackage(std::shared_ptr<ArbitratedUITriggerPackage> package);
    void RemovePackage(std::shared_ptr<ArbitratedUITriggerPackage> package);
    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override;

private:
    // The running scene's HUD; none without a scene that has one.
    static engine::Maybe<ISharedUIService> FindSharedUIService();

    engine::List<std::shared_ptr<ArbitratedUITriggerPackage>> m_activePackages;
};

}  // namespace presentation
