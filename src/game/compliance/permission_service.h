#pragma once

#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/listeners.h"

namespace compliance {

enum class PermissionState { Undetermined, Granted, Denied };

// The phone's permission to follow the player from app to app, for adverts. This platform asks no such thing.
class AdsTrackingPermissionService {
public:
    virtual ~AdsTrackingPermissionService() = default;

    virtual PermissionState Response() const = 0;
    virtual bool IsPermissionRequestPermitted() const = 0;
    virtual bool ShouldAskPermission() const = 0;
    virtual void TryAskPermission() = 0;
    engine::Listeners<PermissionState> OnPermissionChangedEvent;

    bool HasResponse() const { return Response() != PermissionState::Undetermined; }
    bool PermissionGranted() const { return Response() == PermissionState::Granted; }
    bool PermissionDenied() const { return Response() == PermissionState::Denied; }
    std::string ResponseForAnalytics() const { return engine::EnumName(Response()); }
};

}  // namespace compliance
