#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_handlers.h"
#include "match3/core/grid/grid_coordinates.h"

namespace engine {
class Camera;
class Image;
class Label;
}  // namespace engine

namespace match3 {
class IEntity;
class IGrid;
}  // namespace match3

namespace match_scene {

class EntityUIDebugView;

// Shows one side of the piece that is looked at.
class EntityUIDebugViewWidget : public engine::Component {
public:
    virtual bool ShouldShowForEntity(match3::IEntity&) const { return false; }
    virtual void UpdateWidgetForEntity(match3::IEntity&) {}
    void OnLinkClicked(std::string_view linkID);

    void Describe(engine::Fields& f) override;

protected:
    engine::Ref<engine::Label> m_widgetNameText;

private:
    engine::Ref<EntityUIDebugView> m_view;
};

// Shows developers what a piece of the board is up to. The right mouse button picks the one under it, and again the next
// one in the same cell; the digit keys write its number, which Backspace deletes; and pieces are links to each other.
class EntityUIDebugView : public engine::Component, public engine::IUpdated {
public:
    void SetGrid(match3::IGrid& grid) { m_grid = grid; }
    // A link such as "#12" looks at the piece of that number.
    void OnLinkClicked(std::string_view linkID);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void PickAt(glm::vec2 pixel);
    void ReadKeys();
    // Looks for the piece whose number was typed.
    void FindEntity();
    void Refresh();

    engine::Ref<engine::Label> m_entityIDText;
    engine::Ref<engine::Label> m_entityTypeText;
    engine::Ref<engine::Label> m_entityInformationText;
    engine::Ref<engine::Camera> m_projectionCamera;
    engine::List<engine::Ref<EntityUIDebugViewWidget>> m_widgets;

    engine::Maybe<match3::IGrid> m_grid;
    std::optional<std::int64_t> m_id;
    engine::Maybe<match3::IEntity> m_entity;
    std::optional<match3::GridCoordinates> m_lastClickedLocation;
    std::size_t m_locationCycleIndex = 0;
};

// Shows where a piece is, and where it is going.
class EUIDVWPosition : public EntityUIDebugViewWidget {
public:
    bool ShouldShowForEntity(match3::IEntity&) const override { return true; }
    void UpdateWidgetForEntity(match3::IEntity& entity) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_locationCoordinatesText;
    engine::Ref<engine::Label> m_destinationCoordinatesText;
    engine::Ref<engine::Label> m_positionText;
    engine::Ref<engine::Label> m_travelProgressText;
};

// Texts in two columns.
class EUIDVInfoTable : public engine::Component {
public:
    void ClearTable();
    void AddInfoToTable(std::string_view key, std::string_view value);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_keyText;
    engine::Ref<engine::Label> m_valueText;
};

// Shows how a piece falls, what it rests on and what rests on it, and whether its dynamics will run in the next frame.
class EUIDVWDynamics : public EntityUIDebugViewWidget {
public:
    bool ShouldShowForEntity(match3::IEntity& entity) const override;
    void UpdateWidgetForEntity(match3::IEntity& entity) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_nextUpdateScheduledIndicator;
    engine::Ref<EUIDVInfoTable> m_dynamicsInfoTable;
};

// Takes clicks on the links of a text to its widget.
class EntityUIDebugViewLinkListener : public engine::Component, public engine::IPressHandler {
public:
    void OnPointerClick(const engine::PointerEvent& event) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_text;
    engine::Ref<EntityUIDebugViewWidget> m_widget;
};

}  // namespace match_scene
