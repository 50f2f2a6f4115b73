#pragma once

#include <optional>
#include <string>

#include "engine/base/task.h"
#include "kit/foundation/build/build_data.h"

namespace support {

// The stores on the phone, as far as they take ratings.
class IRateUsPlatform {
public:
    virtual ~IRateUsPlatform() = default;

    virtual void OpenStorePage(foundation::StoreVendor store, const std::string& applicationIdentifier) = 0;
    // Asks the store for the data that its own question for a rating is launched with; none when that fails.
    virtual engine::Task<std::optional<std::string>> RequestReviewFlow() = 0;
    virtual void LaunchReviewFlow(const std::string& reviewInfo) = 0;
};

}  // namespace support
