#include "engine/draw/canvas_content.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/graphic.h"
#include "engine/draw/mask.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"

namespace engine {

namespace {

constexpr int k_none = -1;

float Width(const glm::mat4& matrix) { return glm::length(glm::vec3(matrix[0])); }

bool HasOrderOfItsOwn(const Canvas& inner) { return inner.IsEnabled() && inner.OverridesSorting(); }

}  // namespace

bool CanvasContent::IsUpToDate() const {
    return m_treeVersion == m_canvas.Object().GetStage().TreeVersion() &&
           std::ranges::all_of(m_innerCanvases, [](const Inner& inner) { return HasOrderOfItsOwn(*inner.canvas) == inner.isDrawnAlone; });
}

void CanvasContent::Update() {
    if (IsUpToDate()) return;
    m_treeVersion = m_canvas.Object().GetStage().TreeVersion();
    m_innerCanvases.clear();
    m_groups.clear();
    m_masks.clear();
    m_items.clear();
    AddSurroundings();
    Add(m_canvas.Object(), static_cast<int>(m_groups.size()) - 1, static_cast<int>(m_masks.size()) - 1);
}

// A canvas inside another one is still faded and cut by what lies round it there.
void CanvasContent::AddSurroundings() {
    std::vector<SceneObject*> parents;
    for (auto parent = m_canvas.Object().Parent(); parent; parent = parent->Parent()) parents.push_back(parent.Get());
    for (auto parent = parents.rbegin(); parent != parents.rend(); ++parent) {
        if (auto group = (*parent)->Find<CanvasGroup>()) m_groups.push_back({group.Get(), static_cast<int>(m_groups.size()) - 1});
        auto mask = (*parent)->Find<Mask>();
        if (mask && !mask->UsesShape()) m_masks.push_back({mask.Get(), nullptr, static_cast<int>(m_masks.size()) - 1, 0});
    }
}

void CanvasContent::Add(SceneObject& object, int group, int mask) {
    if (!object.IsActiveInHierarchy()) return;
    Mask* cuts = nullptr;
    std::vector<Graphic*> graphics;
    for (const auto& component : object.Components()) {
        if (auto* graphic = ComponentAs<Graphic>(*component)) {
            graphics.push_back(graphic);
        } else if (auto* found = ComponentAs<CanvasGroup>(*component)) {
            m_groups.push_back({found, group});
            group = static_cast<int>(m_groups.size()) - 1;
        } else if (auto* found = ComponentAs<Mask>(*component)) {
            cuts = found;
        } else if (auto* canvas = ComponentAs<Canvas>(*component)) {
            if (canvas == &m_canvas) continue;
            m_innerCanvases.push_back({canvas, HasOrderOfItsOwn(*canvas)});
            if (m_innerCanvases.back().isDrawnAlone) return;
        }
    }
    Graphic* shape = cuts && cuts->UsesShape() && !graphics.empty() ? graphics.front() : nullptr;
    for (Graphic* graphic : graphics) m_items.push_back({Step::Draw, graphic, group, mask, graphic == shape ? cuts : nullptr});
    if (cuts) {
        const int depth = mask == k_none ? 0 : m_masks[static_cast<std::size_t>(mask)].depth;
        m_masks.push_back({cuts, shape, mask, depth + (shape ? 1 : 0)});
        mask = static_cast<int>(m_masks.size()) - 1;
    }
    if (shape) m_items.push_back({Step::BeginMask, shape, group, mask});
    for (SceneObject* child : object.Children()) Add(*child, group, mask);
    if (shape) m_items.push_back({Step::EndMask, shape, group, mask});
}

void CanvasContent::ReadGroups() {
    for (Group& entry : m_groups) {
        entry.alpha = 1;
        entry.blocks = true;
        const bool isOn = entry.group->IsEnabled();
        if (entry.parent != k_none && !(isOn && entry.group->IgnoresParents())) {
            const Group& parent = m_groups[static_cast<std::size_t>(entry.parent)];
            entry.alpha = parent.alpha;
            entry.blocks = parent.blocks;
        }
        if (!isOn) continue;
        entry.alpha *= entry.group->Alpha();
        entry.blocks = entry.blocks && entry.group->BlocksRaycasts();
    }
}

void CanvasContent::ReadMasks() {
    const glm::ivec2 screen = m_canvas.GetEngine().GetScreen().Size();
    for (Cut& cut : m_masks) {
        cut.scissor = {0, 0, screen.x, screen.y};
        if (cut.parent != k_none) cut.scissor = m_masks[static_cast<std::size_t>(cut.parent)].scissor;
        if (cut.shape || !cut.mask->IsEnabled()) continue;
        const Rect area = m_canvas.OnScreen(cut.mask->Object(), cut.mask->Window());
        const glm::ivec2 low(glm::round(area.min)), high(glm::round(area.max));
        cut.scissor = {std::max(cut.scissor[0], low.x), std::max(cut.scissor[1], low.y), std::min(cut.scissor[2], high.x),
                       std::min(cut.scissor[3], high.y)};
    }
}

DrawState CanvasContent::StateOf(const Item& item, const DrawState& state) const {
    DrawState made = state;
    made.isGrey = item.graphic->IsGrey();
    if (item.mask == k_none || (item.step == Step::Draw && !item.graphic->IsMaskable())) return made;
    const Cut& cut = m_masks[static_cast<std::size_t>(item.mask)];
    const auto& [left, bottom, right, top] = cut.scissor;
    const glm::ivec2 screen = m_canvas.GetEngine().GetScreen().Size();
    if (left > 0 || bottom > 0 || right < screen.x || top < screen.y) {
        made.hasScissor = true;
        made.scissor[0] = left;
        made.scissor[1] = bottom;
        made.scissor[2] = right - left;
        made.scissor[3] = top - bottom;
    }
    made.maskDepth = static_cast<std::uint8_t>(cut.depth);
    if (item.step == Step::Draw) return made;
    made.showsColour = false;
    made.stencil = item.step == Step::BeginMask ? StencilUse::Raise : StencilUse::Lower;
    if (item.step == Step::BeginMask) --made.maskDepth;
    return made;
}

// Whether the widget lies outside of what masks show, such as a row that is scrolled out of its list: then it isn't drawn. Text may
// reach a little beyond its rectangle, hence the margin.
bool CanvasContent::IsOutside(const Item& item, const DrawState& state) const {
    constexpr float k_margin = 100;
    const glm::vec2 low(state.scissor[0], state.scissor[1]);
    const glm::vec2 high = low + glm::vec2(state.scissor[2], state.scissor[3]);
    if (high.x <= low.x || high.y <= low.y) return true;
    const SceneObject& object = item.graphic->Object();
    const Rect area = m_canvas.OnScreen(object, object.LocalRect());
    return area.min.x > high.x + k_margin || area.min.y > high.y + k_margin || area.max.x < low.x - k_margin ||
           area.max.y < low.y - k_margin;
}

void CanvasContent::Draw(DrawList& list, const DrawState& state, Maybe<Camera> camera) {
    Update();
    ReadGroups();
    ReadMasks();
    const float pixels = camera ? camera->PixelsPerUnit(m_canvas.Object().Position()) : 1;
    const float usual = Width(m_canvas.Object().WorldMatrix()) * pixels;
    for (const Item& item : m_items) {
        Graphic& graphic = *item.graphic;
        const float now = Width(graphic.Object().WorldMatrix()) * pixels;
        if (!graphic.IsEnabled() || now <= 0) continue;
        const bool isShape = item.step != Step::Draw;
        const float alpha = isShape || item.group == k_none ? 1 : m_groups[static_cast<std::size_t>(item.group)].alpha;
        if (alpha <= 0 || (item.own && item.own->IsEnabled() && !item.own->ShowsGraphic())) continue;
        const DrawState own = StateOf(item, state);
        if (own.hasScissor && !isShape && IsOutside(item, own)) continue;
        list.SetState(own);
        Guarded(graphic, "Draw", [&] { graphic.Draw(list, alpha, now, usual); });
    }
}

std::vector<Graphic*> CanvasContent::At(glm::vec2 screenPoint) {
    Update();
    ReadGroups();
    const glm::vec3 point = m_canvas.ScreenToWorld(screenPoint);
    const auto isCut = [&](const Item& item) {
        if (!item.graphic->IsMaskable()) return false;
        for (int mask = item.mask; mask != k_none; mask = m_masks[static_cast<std::size_t>(mask)].parent) {
            const Mask& cut = *m_masks[static_cast<std::size_t>(mask)].mask;
            if (cut.IsEnabled() && !cut.Window().Contains(glm::vec2(cut.Object().ToLocal(point)))) return true;
        }
        return false;
    };
    std::vector<Graphic*> hit;
    for (auto item = m_items.rbegin(); item != m_items.rend(); ++item) {
        const Graphic& graphic = *item->graphic;
        if (item->step != Step::Draw || !graphic.IsEnabled() || !graphic.IsRaycastTarget()) continue;
        if (item->group != k_none && !m_groups[static_cast<std::size_t>(item->group)].blocks) continue;
        if (graphic.Contains(point) && !isCut(*item)) hit.push_back(item->graphic);
    }
    return hit;
}

}  // namespace engine
