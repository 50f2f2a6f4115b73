#pragma once

#include "app/bootstrap/startup/fs_startup_step.h"
#include "kit/framework/flow/flow_view_mono.h"

// The popups of the start that only tell something.
namespace bootstrap {

class FMStartupPopup : public framework::FMAnimated {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMGeoBlockPopup : public FMStartupPopup {};
class FMForceUpdatePopup : public FMStartupPopup {};
class FMAgeRestrictedPopup : public FMStartupPopup {};
class FMTrackingPreRequestPopup : public FMStartupPopup {};
class FMEarlyDebug : public FMStartupPopup {};

// The game can't be played here. Nothing leaves it.
class FSGeoBlockPopup : public FSStartupPopup<FMGeoBlockPopup> {
public:
    using FSStartupPopup::FSStartupPopup;
};

// This version can't be played any more. "Update" opens the store; nothing leaves it.
class FSForceUpdatePopup : public FSStartupPopup<FMForceUpdatePopup> {
public:
    using FSStartupPopup::FSStartupPopup;

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

// The player is too young. They can read the terms, and quit.
class FSAgeRestrictedPopup : public FSStartupPopup<FMAgeRestrictedPopup> {
public:
    explicit FSAgeRestrictedPopup(StartupSceneServices& services);

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

// Explains the phone's question about adverts before it comes. "Continue" closes it.
class FSTrackingPreRequestPopup : public FSStartupPopup<FMTrackingPreRequestPopup> {
public:
    explicit FSTrackingPreRequestPopup(StartupSceneServices& services);

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

// For testers, before the account is loaded: begins with one that has the tutorial behind it.
class FSEarlyDebug : public FSStartupPopup<FMEarlyDebug> {
public:
    explicit FSEarlyDebug(StartupSceneServices& services);

protected:
    std::string AnalyticsContext() const override { return "player_choice"; }
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

}  // namespace bootstrap
