/*
 * Caches loaded assets by requested type and path, and hands them back to the content system
 * together. Load and Store fill the same map, which ReleaseAssets empties; CASKSelfDestruct ties
 * that release to the end of a scene object.
 */
#include "kit/content/tree/cask.h"

#include "engine/app/engine.h"
#include "kit/foundation/log_utils.h"

namespace content {

using engine::Maybe;
using engine::Ref;
using engine::SceneObject;

// A CASK that was moved from has given its map away, so it releases nothing here.
CASK::~CASK() {
    if (m_CAS) engine::Guarded(typeid(*this), [this] { ReleaseAssets(); });
}

std::shared_ptr<engine::Asset> CASK::Load(std::type_index type, std::string_view path,
                                          const std::function<std::shared_ptr<engine::Asset>()>& load) {
    if (const AssetsByPath* const assets = m_assets.Find(type)) {
        if (const auto* const held = assets->Find(path)) return *held;
    }
    auto asset = load();
    // The type's map is touched only after a successful load, so a failure leaves no trace and the
    // next call tries again.
    if (asset) m_assets[type].Set(path, asset);
    return asset;
}

bool CASK::Store(std::type_index type, std::shared_ptr<engine::Asset> asset, std::string_view path) {
    if (path.empty()) {
        foundation::LogUtils::WarningLog(
            fmt::format("CASK storing asset {} without CAS path. This will be cleaned up as normal, but the CASK cache cannot prevent "
                        "redundant duplicates of this item being loaded.",
                        asset ? asset->Name() : ""));
    }
    // The empty path is a key like the others, so a second asset of the same type without a path
    // gets false.
    return m_assets[type].TryAdd(path, std::move(asset));
}

void CASK::ReleaseAssets() {
    for (const auto& [type, assets] : m_assets) {
        for (const auto& [path, asset] : assets) m_CAS->ReleaseAsset(asset);
    }
    m_assets.Clear();
}

Maybe<CASKSelfDestruct> CASKSelfDestruct::UniqueSelfDestructingCASK(Ref<SceneObject> anchor, ContentAbstractionSystem& cas) {
    if (!anchor) return nullptr;
    const auto present = anchor->Find<CASKSelfDestruct>();
    return present ? present : CreateSelfDestructingCASK(anchor, cas);
}

Maybe<CASKSelfDestruct> CASKSelfDestruct::CreateSelfDestructingCASK(Ref<SceneObject> anchor, ContentAbstractionSystem& cas) {
    return AttachCASKAsSelfDestructing(anchor, std::make_shared<content::CASK>(cas));
}

Maybe<CASKSelfDestruct> CASKSelfDestruct::AttachCASKAsSelfDestructing(Ref<SceneObject> anchor, std::shared_ptr<content::CASK> cask) {
    if (!anchor) return nullptr;
    auto& component = anchor->Add<CASKSelfDestruct>();
    component.SetCASK(std::move(cask));
    return component;
}

void CASKSelfDestruct::OnDestroyed() {
    if (!m_CASK || GetEngine().IsQuitting()) return;
    // Others may share the CASK, so letting go of the pointer alone might not release the assets.
    m_CASK->ReleaseAssets();
    m_CASK = nullptr;
}

}  // namespace content
