#include "kit/presentation/widgets/popup_shade.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"

namespace presentation {

namespace {

// The darkness that a popup leaves behind, on a sheet of its own; it fades by itself.
class LeftShade : public engine::Component, public engine::IUpdated {
public:
    void Begin(const engine::Colour& colour) {
        m_image = Object().Add<engine::Image>();
        m_image->SetColour(colour);
        m_image->SetRaycastTarget(false);
        m_darkness = colour.a;
    }
    float TakeOver() {
        const float darkness = m_image->GetColour().a;
        Object().Parent()->DestroyNow();
        return darkness;
    }

    void OnUpdate() override {
        constexpr float k_wait = 0.08f, k_lifting = 0.17f;  // seconds
        m_age += GetEngine().Time().Delta();
        m_image->SetAlpha(m_darkness * std::clamp(1 - (m_age - k_wait) / k_lifting, 0.f, 1.f));
        if (m_age >= k_wait + k_lifting) Object().Parent()->Destroy();
    }

private:
    engine::Ref<engine::Image> m_image;
    float m_darkness = 0, m_age = 0;
};

const engine::Registered<PopupShade> s_popupShade;

const engine::Canvas& RootCanvasOf(const PopupShade& shade) { return shade.Object().FindInParents<engine::Canvas>()->Root(); }

}  // namespace

void PopupShade::Describe(engine::Fields& f) { f("IsLeaving", m_isLeaving); }

void PopupShade::OnCreated() { m_image = Object().Find<engine::Image>().Get(); }

void PopupShade::OnEnabled() { m_image->SetAlpha(TakeOverDarkness()); }

float PopupShade::TakeOverDarkness() const {
    const engine::Stage& stage = Object().GetStage();
    float darkness = 0;
    for (LeftShade* left : stage.FindAll<LeftShade>()) darkness = std::max(darkness, left->TakeOver());
    for (const PopupShade* other : stage.FindAll<PopupShade>()) {
        if (!other->m_isLeaving || !other->IsActiveAndEnabled()) continue;
        darkness = std::max(darkness, other->m_image->GetColour().a);
        other->m_image->SetAlpha(0);
    }
    return darkness;
}

void PopupShade::OnDisabled() {
    // True when the popup was switched off, false when it is destroyed with its scene.
    const bool isSwitchedOff = Object().Parent() && !Object().Parent()->IsActive();
    m_isLeaving = false;
    if (!isSwitchedOff) return;
    if (m_image->GetColour().a > 0) LeaveDarkness();
    m_image->SetAlpha(0);  // when the popup comes back, it takes over the darkness that another popup or the HUD has left
}

// Leaves the darkness just below the popup's canvas, where the next popup may come. If another popup stays there, the sheet lies
// above it, or that one would light up at once.
void PopupShade::LeaveDarkness() const {
    const engine::Canvas& canvas = RootCanvasOf(*this);
    const auto staysThere = [&](const PopupShade* other) {
        return other->IsActiveAndEnabled() && !other->m_isLeaving && RootCanvasOf(*other).SortOrder() == canvas.SortOrder();
    };
    const bool isOverAnother = std::ranges::any_of(Object().GetStage().FindAll<PopupShade>(), staysThere);
    engine::SceneObject& sheet = Object().GetStage().Create("LeftShade");
    sheet.SetPlacement({});
    auto& left = sheet.Add<engine::Canvas>();
    left.SetSpace(canvas.Space());
    left.SetCamera(canvas.GetCamera());
    left.SetSortingLayer(canvas.SortingLayer());
    left.SetSortOrder(canvas.SortOrder() - (isOverAnother ? 0 : 1));
    engine::SceneObject& shade = Object().GetStage().Create("Shade", &sheet);
    shade.SetPlacement({.anchorMin{0}, .anchorMax{1}, .sizeDelta{0}});
    shade.Add<LeftShade>().Begin(m_image->GetColour());
}

}  // namespace presentation
