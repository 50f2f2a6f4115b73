#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/routine.h"

namespace content {

class VirtualResourceInfo;

// Loads what the virtual tree knows of but no pack holds, such as files that remote settings put over the packs' own.
class ICASExternalProvider {
public:
    using AssetLoaded = std::function<void(std::shared_ptr<engine::Asset>)>;

    virtual ~ICASExternalProvider() = default;

    virtual std::shared_ptr<engine::Asset> LoadAsset(const VirtualResourceInfo& resource) = 0;
    // Loads an asset and hands it to `onLoaded`.
    virtual engine::Routine LoadAssetAsync(VirtualResourceInfo resource, AssetLoaded onLoaded, int priority) = 0;
    virtual std::optional<std::string> LoadAllBytes(const VirtualResourceInfo& resource) = 0;
    virtual std::optional<std::string> LoadAllText(const VirtualResourceInfo& resource) = 0;
    // Gives an asset back; true when it was the provider's.
    virtual bool ReleaseAsset(const std::shared_ptr<engine::Asset>& asset) = 0;
};

}  // namespace content
