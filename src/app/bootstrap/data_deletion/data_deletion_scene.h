#pragma once

#include "game/framework/common_scene_services.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"

namespace compliance {
class PlayerDataDeletionService;
}

namespace bootstrap {

struct DataDeletionSceneServices : framework::CommonSceneServices {
    engine::Maybe<compliance::PlayerDataDeletionService> playerDataDeletionService;
};

// The last scene of a player whose data the backend has deleted: wipes the device and says so. It can't be left.
class DataDeletionSceneMono : public framework::SceneMono {
protected:
    void Kickstart() override;

private:
    void OnFocusChanged(bool);

    DataDeletionSceneServices m_services;
};

class FMDeleteDataSuccessPopup : public framework::FMAnimated {
public:
    // How the data came to be deleted: the player asked for it here, or it happened while they were away.
    enum class State { InAppDeletion, ExternalDeletion };

    engine::Ref<engine::SceneObject> InAppDeletionText, ExternalDeletionText;
    engine::Ref<engine::SceneObject> RemainsText;  // shown when some files could not be deleted

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVDeleteDataSuccessPopup : public framework::FVAnimated {
public:
    explicit FVDeleteDataSuccessPopup(FMDeleteDataSuccessPopup& mono) : FVAnimated(mono), m_mono(mono) {}

    void Show(FMDeleteDataSuccessPopup::State state, bool isDeviceClean);

private:
    FMDeleteDataSuccessPopup& m_mono;
};

// Tells that the data is deleted. Its one button closes the app.
class FSDeleteDataSuccessPopup : public framework::Screen<framework::FSCommonServicedBase<DataDeletionSceneServices>,
                                                          FMDeleteDataSuccessPopup, FVDeleteDataSuccessPopup> {
public:
    FSDeleteDataSuccessPopup(DataDeletionSceneServices& services, bool isDeviceClean) : Screen(services), m_isDeviceClean(isDeviceClean) {}

protected:
    void OnViewProvided() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    const bool m_isDeviceClean;
};

}  // namespace bootstrap
