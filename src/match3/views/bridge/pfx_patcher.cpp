/*
 * Turns the short effect name in a clip's call into the template that this view's list gives for
 * it, and hands the call on to the view. Each patched operation looks the name up, copies the
 * call, puts the template into the copy as its asset and passes the copy to m_view. A name without
 * a usable entry ends in a logged warning, and the view isn't called.
 */
#include "match3/views/bridge/pfx_patcher.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "kit/foundation/log_utils.h"
#include "match3/views/bridge/entity_view_mono.h"

namespace match3 {

using engine::OperationCall;
using foundation::LogUtils;

static const engine::Registered<PFXPatcher> s_patcher;

void PFXPatcher::PFXInfo::Describe(engine::Fields& f) {
    f("ReferenceName", referenceName)("Reference", reference)("SpawnParent", spawnParent);
}

void PFXPatcher::Describe(engine::Fields& f) {
    f("View", m_view)("PfxReferences", m_pfxReferences);
    f("PlayPFXPatched", &PFXPatcher::PlayPFXPatched)("PlayPFXOncePatched", &PFXPatcher::PlayPFXOncePatched);
    f("CreateChildPFXPatched", &PFXPatcher::CreateChildPFXPatched);
    f("CreateChildPFXOncePatched", &PFXPatcher::CreateChildPFXOncePatched);
    f("DestroyManagedPFXPatched", &PFXPatcher::DestroyManagedPFXPatched);
}

// The first entry with the name decides: a later duplicate isn't looked at, even when the first
// has no template. The result points into m_pfxReferences, so don't keep it across a change of
// that list.
const PFXPatcher::PFXInfo* PFXPatcher::TryGetReference(std::string_view referenceName) const {
    constexpr const char* k_toName = "Please add the reference name and assign an effect template, or remove the entry.";
    if (referenceName.empty()) {
        LogUtils::WarningLog(fmt::format("Missing reference name in the Triggered PFX Patcher for {}. {}", Object().Name(), k_toName));
        return nullptr;
    }
    for (const PFXInfo& info : m_pfxReferences) {
        if (info.referenceName != referenceName) continue;
        if (info.reference) return &info;
        LogUtils::WarningLog(
            fmt::format("Missing reference for {} in the Triggered PFX Patcher for {}. Please assign an effect template, "
                        "or remove the entry.",
                        referenceName, Object().Name()));
        return nullptr;
    }
    LogUtils::WarningLog(
        fmt::format("Missing reference name {} in the Triggered PFX Patcher for {}. {}", referenceName, Object().Name(), k_toName));
    return nullptr;
}

void PFXPatcher::Forward(const OperationCall& event, void (EntityViewMono::*operation)(const OperationCall&)) {
    const PFXInfo* const info = TryGetReference(event.text);
    if (!info) return;
    // The caller's call stays as it is. Only the copy gets the template, and its text is still the
    // short name.
    OperationCall patched = event;
    patched.asset = info->reference;
    ((*m_view).*operation)(patched);
}

// Doesn't go through Forward, because PlayPFXAtLocation also takes the object at which to play.
// This is the one operation that heeds an entry's spawnParent; without one, the view's own object
// is used.
void PFXPatcher::PlayPFXPatched(const OperationCall& event) {
    const PFXInfo* const info = TryGetReference(event.text);
    if (!info) return;
    OperationCall patched = event;
    patched.asset = info->reference;
    m_view->PlayPFXAtLocation(patched, info->spawnParent ? *info->spawnParent : m_view->Object());
}

void PFXPatcher::PlayPFXOncePatched(const OperationCall& event) { Forward(event, &EntityViewMono::PlayPFXOnce); }
void PFXPatcher::CreateChildPFXPatched(const OperationCall& event) { Forward(event, &EntityViewMono::CreateChildPFX); }
void PFXPatcher::CreateChildPFXOncePatched(const OperationCall& event) { Forward(event, &EntityViewMono::CreateChildPFXOnce); }
void PFXPatcher::DestroyManagedPFXPatched(const OperationCall& event) { Forward(event, &EntityViewMono::DestroyManagedPFX); }

}  // namespace match3
