/*
 * Fills a developer's panel of texts about one piece of the board and rewrites it on every update.
 * OnUpdate takes a mouse pick, then typed keys, then refreshes. The shared state is the number
 * m_id and the piece m_entity: a pick sets both, while typing and links set the number and leave
 * FindEntity to look up the piece, which may not exist. The widgets then show or hide themselves
 * for that piece. A click on a link goes from the listener to its widget and on to the view. No
 * piece can be picked or found before SetGrid is called.
 */
#include "game/match_scene/entity_debug_view.h"

#include <charconv>
#include <fmt/ranges.h>
#include <limits>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "match3/core/basics/class_name.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/movement/entity_support.h"
#include "match3/dynamics/movement/gravity_module.h"

namespace match_scene {

namespace {

const engine::Registered<EntityUIDebugView> s_view;
const engine::Registered<EUIDVWPosition> s_position;
const engine::Registered<EUIDVInfoTable> s_table;
const engine::Registered<EUIDVWDynamics> s_dynamics;
const engine::Registered<EntityUIDebugViewLinkListener> s_links;

// Number 12 becomes an underlined "#12" whose link ID is also "#12".
// EntityUIDebugView::OnLinkClicked parses that ID, so the two formats have to change together.
std::string GetEntityIDLinkText(const match3::IEntity& entity) { return fmt::format("<u><link=\"#{0}\">#{0}</link></u>", entity.ID()); }

std::string TextOf(match3::GridCoordinates coordinates) { return fmt::format("({},{})", coordinates.x, coordinates.y); }

std::string SupportingOf(const match3::IEntitySupport& support) {
    std::vector<std::string> links;
    for (const match3::IEntitySupportable* held : support.Supporting()) links.push_back(GetEntityIDLinkText(held->Entity()));
    return fmt::format("{}", fmt::join(links, ", "));
}

// A supporter that belongs to a piece becomes a link, the support of the grid's edge becomes plain
// text, and one of another kind becomes "?". The edge is looked up once, before the loop, and
// stays null for a piece without a grid.
std::string SupportersOf(const match3::IEntitySupportable& supportable) {
    const auto grid = supportable.Entity().Grid();
    const match3::IEntitySupport* edge = grid ? grid->GridEdge().SupportRedirect().Get() : nullptr;
    std::vector<std::string> names;
    for (const match3::IEntitySupport* supporter : supportable.Supporters()) {
        const auto* piece = dynamic_cast<const match3::EntityDynamicsSupport*>(supporter);
        names.push_back(piece ? GetEntityIDLinkText(piece->Entity()) : supporter == edge ? "GridEdge" : "?");
    }
    return fmt::format("{}", fmt::join(names, ", "));
}

}  // namespace

void EntityUIDebugViewWidget::Describe(engine::Fields& f) { f("WidgetNameText", m_widgetNameText)("View", m_view); }

void EntityUIDebugViewWidget::OnLinkClicked(std::string_view linkID) {
    if (m_view) m_view->OnLinkClicked(linkID);
}

void EntityUIDebugView::Describe(engine::Fields& f) {
    f("EntityIDText", m_entityIDText)("EntityTypeText", m_entityTypeText)("EntityInformationText", m_entityInformationText);
    f("ProjectionCamera", m_projectionCamera)("Widgets", m_widgets);
}

void EntityUIDebugView::OnUpdate() {
    const engine::Input& input = GetEngine().GetInput();
    if (input.DidMouseGoDown(1)) PickAt(input.MousePosition());
    // Picking and typing both come before Refresh, so the texts show a new choice within the same
    // update.
    ReadKeys();
    Refresh();
}

// Goes from screen to world to cell, and picks one unit of that cell. A click off the board or on
// an empty cell returns early and leaves the current piece as it was.
void EntityUIDebugView::PickAt(glm::vec2 pixel) {
    if (!m_grid) return;
    const glm::vec2 point(m_projectionCamera->ScreenToWorld(pixel));
    const match3::GridCoordinates coordinates = m_grid->Format().GetCoordinatesFromPosition(match3::NumberVector2(point));
    const auto location = m_grid->TryGetLocation(coordinates);
    if (!location || location->AllUnits().empty()) return;
    const auto& units = location->AllUnits();
    // With three units in a cell, repeated clicks give the indices 0, 1, 2 and 0 again. A click on
    // another cell starts at 0, and so does an index past the end because the cell now holds fewer
    // units.
    ++m_locationCycleIndex;
    if (coordinates != m_lastClickedLocation || m_locationCycleIndex >= units.size()) m_locationCycleIndex = 0;
    m_lastClickedLocation = coordinates;
    m_entity = units[m_locationCycleIndex]->Entity();
    m_id = m_entity->ID();
}

// Edits m_id as a line of decimal digits, and looks for the piece after each change, so m_entity
// follows the number while it is being typed.
void EntityUIDebugView::ReadKeys() {
    const engine::Input& input = GetEngine().GetInput();
    for (int digit = 0; digit < 10; ++digit) {
        if (!input.DidKeyGoDown(static_cast<engine::Key>('0' + digit))) continue;
        // Typing 2 after 1 gives 1 * 10 + 2 = 12. The bound keeps the multiplication within 64
        // bits: a digit that could overflow is dropped and the number stays.
        if (m_id.value_or(0) < std::numeric_limits<std::int64_t>::max() / 10) m_id = m_id.value_or(0) * 10 + digit;
        FindEntity();
        // One digit is taken per update, the lowest if several keys go down together.
        break;
    }
    if (input.DidKeyGoDown(engine::Key::Backspace) && m_id) {
        // 123 becomes 12, while a single digit such as 7 becomes no number at all, rather than 0.
        m_id = *m_id < 10 ? std::nullopt : std::optional(*m_id / 10);
        FindEntity();
    }
}

void EntityUIDebugView::OnLinkClicked(std::string_view linkID) {
    if (!linkID.starts_with('#')) return;
    int id = 0;
    const auto [end, error] = std::from_chars(linkID.data() + 1, linkID.data() + linkID.size(), id);
    // The whole rest of the link must be a number: "#12" passes, while "#", "#12a" and a value too
    // large for an int change nothing.
    if (error != std::errc() || end != linkID.data() + linkID.size()) return;
    m_id = id;
    FindEntity();
}

void EntityUIDebugView::FindEntity() {
    // The old piece is let go first, so a number without a match leaves m_entity empty, which
    // Refresh reports as "NOT FOUND". An empty m_id equals no piece's number.
    m_entity = {};
    if (!m_grid) return;
    for (match3::IEntity* entity : m_grid->AssociatedEntities()) {
        if (entity->ID() == m_id) m_entity = entity;
    }
}

// Writes all texts from m_id and m_entity. A number without a piece still shows, so that the user
// sees what has been typed.
void EntityUIDebugView::Refresh() {
    if (m_entity) m_id = m_entity->ID();
    m_entityIDText->SetText("#" + (m_id ? std::to_string(*m_id) : ""));
    m_entityTypeText->SetText(m_entity ? m_entity->EntityType() : m_id ? "NOT FOUND" : "");
    m_entityInformationText->SetText(m_entity ? m_entity->DebugString() : "");
    for (const auto& widget : m_widgets) {
        // ShouldShowForEntity guards the update: a widget's UpdateWidgetForEntity runs only if it
        // has just accepted this piece.
        const bool isShown = m_entity && widget->ShouldShowForEntity(*m_entity);
        widget->Object().SetActive(isShown);
        if (isShown) widget->UpdateWidgetForEntity(*m_entity);
    }
}

void EUIDVWPosition::Describe(engine::Fields& f) {
    EntityUIDebugViewWidget::Describe(f);
    f("LocationCoordinatesText", m_locationCoordinatesText)("DestinationCoordinatesText", m_destinationCoordinatesText);
    f("PositionText", m_positionText)("TravelProgressText", m_travelProgressText);
}

void EUIDVWPosition::UpdateWidgetForEntity(match3::IEntity& entity) {
    const match3::IEntityPosition& position = entity.Position();
    m_locationCoordinatesText->SetText(TextOf(position.Coordinates()));
    m_positionText->SetText(fmt::format("({}, {})", float(position.Position().x), float(position.Position().y)));
    // Destination and progress are hidden for a piece at rest, and the early return then leaves
    // their old texts unwritten.
    m_destinationCoordinatesText->Object().SetActive(position.Travelling());
    m_travelProgressText->Object().SetActive(position.Travelling());
    if (!position.Travelling()) return;
    m_destinationCoordinatesText->SetText(TextOf(position.Destination()));
    m_travelProgressText->SetText(fmt::format("{}", float(position.TravelProgress())));
}

void EUIDVInfoTable::Describe(engine::Fields& f) { f("KeyText", m_keyText)("ValueText", m_valueText); }

void EUIDVInfoTable::ClearTable() {
    m_keyText->SetText("");
    m_valueText->SetText("");
}

void EUIDVInfoTable::AddInfoToTable(std::string_view key, std::string_view value) {
    // Each row is put after a line break, the first one too: "FSM" and then "Supporting" give
    // "\nFSM\nSupporting". Both columns grow by one line per call, which keeps a key level with
    // its value as long as neither contains a line break.
    m_keyText->SetText(fmt::format("{}\n{}", m_keyText->Text(), key));
    m_valueText->SetText(fmt::format("{}\n{}", m_valueText->Text(), value));
}

void EUIDVWDynamics::Describe(engine::Fields& f) {
    EntityUIDebugViewWidget::Describe(f);
    f("NextUpdateScheduledIndicator", m_nextUpdateScheduledIndicator)("DynamicsInfoTable", m_dynamicsInfoTable);
}

bool EUIDVWDynamics::ShouldShowForEntity(match3::IEntity& entity) const { return bool(entity.Dynamics()); }

// Relies on ShouldShowForEntity having found a dynamics module, since it dereferences the module
// directly.
void EUIDVWDynamics::UpdateWidgetForEntity(match3::IEntity& entity) {
    match3::IEntityDynamicsModule& dynamics = *entity.Dynamics();
    m_nextUpdateScheduledIndicator->SetEnabled(dynamics.UpdateScheduledNextFrame());
    m_widgetNameText->SetText(match3::ClassName(dynamics));
    // The table only appends, so without this the rows would pile up with every update.
    m_dynamicsInfoTable->ClearTable();
    if (const auto* gravity = dynamic_cast<match3::EntityGravityDynamicsModule*>(&dynamics)) {
        m_dynamicsInfoTable->AddInfoToTable("FSM", gravity->StateName());
    }
    if (const auto support = dynamics.Support()) m_dynamicsInfoTable->AddInfoToTable("Supporting", SupportingOf(*support));
    if (const auto supportable = dynamics.Supportable()) m_dynamicsInfoTable->AddInfoToTable("Supporters", SupportersOf(*supportable));
}

void EntityUIDebugViewLinkListener::Describe(engine::Fields& f) { f("Text", m_text)("Widget", m_widget); }

void EntityUIDebugViewLinkListener::OnPointerClick(const engine::PointerEvent& event) {
    // A click beside the links finds none and is ignored.
    if (const auto link = m_text->LinkAt(event.position)) m_widget->OnLinkClicked(*link);
}

}  // namespace match_scene
