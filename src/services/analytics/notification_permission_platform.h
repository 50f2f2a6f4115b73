#pragma once

#include "engine/base/task.h"

namespace analytics {

// The phone's say in whether the game may show notifications.
class INotificationPermissionPlatform {
public:
    virtual ~INotificationPermissionPlatform() = default;

    virtual bool HasPermission() const = 0;
    // Lets the phone ask the player; true when he allows it.
    virtual engine::Task<bool> RequestPermission() = 0;
};

}  // namespace analytics
