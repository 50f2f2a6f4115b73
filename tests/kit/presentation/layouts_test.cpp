/*
 * Builds widgets from template text, lets the engine run a frame and compares the places and sizes
 * that the layout components worked out. Some layouts express a child's share through its anchors,
 * others move it by an offset or resize the widget itself. Several components do not notice a
 * change by themselves, so those tests change a child first and then ask for an update. The
 * expected numbers follow from the widget's 300 × 400 and the children's 50 × 50.
 */
#include <gtest/gtest.h>

#include "engine/draw/camera.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/layout/layout_group_companion_mono.h"
#include "kit/presentation/layout/position_layouts.h"
#include "kit/presentation/layout/scale_components.h"
#include "kit/presentation/layout/scale_with_children.h"
#include "test_engine.h"

namespace presentation {
namespace {

// A widget of 300 × 400 with a layout and some children of 50 × 50.
class LayoutsTest : public testing::Test {
protected:
    // Writes a template around the given component text, loads it and returns the object after one
    // frame, when the layout has done its work. The text is pasted into a list, so it may hold
    // several components separated by commas. The children are called Child0, Child1 and so on,
    // and a count of zero leaves an empty list.
    engine::SceneObject& Make(const std::string& layout, int childCount) {
        std::string children;
        for (int i = 0; i < childCount; ++i)
            children += std::string(i ? ", " : "") + R"({"Name": "Child)" + std::to_string(i) + R"(", "Rect": {"SizeDelta": [50, 50]}})";
        // A new number for each call keeps templates apart when a test makes several with the same
        // engine.
        const std::string name = "Layout" + std::to_string(++m_made);
        engine->GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {name + ".json", R"({"Type": "Template", "Data": {"Rect": {"SizeDelta": [300, 400]}, "Components": [)" + layout +
                                 R"(], "Children": [)" + children + "]}}"}}));
        engine::SceneObject& made = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(name));
        engine->RunFrame(0.1f);
        return made;
    }

    TestEngine engine;

private:
    int m_made = 0;
};

// Rounds to thousandths, so that float errors do not matter in a comparison: (0.5, 0.75) becomes
// "500,750".
std::string Text(glm::vec2 a) { return std::to_string(std::lround(a.x * 1000)) + "," + std::to_string(std::lround(a.y * 1000)); }

TEST_F(LayoutsTest, ChildrenGetSharesOfTheWidget) {
    // The layout is given count children, and the anchors of the one at index child are compared.
    struct Case {
        const char* layout;
        int count;
        int child;
        glm::vec2 min, max;
    };
    // Cells fill from the top left while y grows upwards. Child 2 is the first in the second of
    // four rows, so it reaches from 1 - 2 / 4 = 0.5 to 0.75.
    const auto grid = R"({"Type": "GridAnchoredLayoutMono", "Data": {"NumberOfCellsHoriz": 2, "NumberOfCellsVert": 4}})";
    // Three children need two of the four rows, which leaves one free row above and one below. The
    // first row is therefore at 0.5 to 0.75 and the second at 0.25 to 0.5.
    const auto centredGrid =
        R"({"Type": "GridAnchoredLayoutMono", "Data": {"Alignment": "CENTER", "NumberOfCellsHoriz": 2, "NumberOfCellsVert": 4}})";
    // The row is stretched to 1.2 times the widget, from -0.1 to 1.1, while each of four children
    // keeps a width of 0.25. Child 0 thus ends at 0.15 and child 3 starts at 0.85. A single child
    // fills 0 to 1, whatever the multiplier.
    const auto wideRow = R"({"Type": "HorizontalAnchoredLayoutMono", "Data": {"CenterAlign": true, "StepMultiplier": 1.2}})";
    for (const Case& c : std::initializer_list<Case>{
             {grid, 3, 2, {0, 0.5f}, {0.5f, 0.75f}},
             {centredGrid, 3, 0, {0, 0.5f}, {0.5f, 0.75f}},
             {centredGrid, 3, 2, {0, 0.25f}, {0.5f, 0.5f}},
             {R"({"Type": "GridAnchoredLayoutMono", "Data": {"XStepMultiplier": 2, "YStepMultiplier": 3}})", 1, 0, {0, 0}, {0.5f, 1}},
             {wideRow, 4, 0, {-0.1f, 0.5f}, {0.15f, 0.5f}},
             {wideRow, 4, 3, {0.85f, 0.5f}, {1.1f, 0.5f}},
             {wideRow, 1, 0, {0, 0.5f}, {1, 0.5f}},
             {R"({"Type": "VerticalAnchoredLayoutMono"})", 4, 0, {0.5f, 0.75f}, {0.5f, 1}},
             {R"({"Type": "VerticalAnchoredLayoutMono", "Data": {"Alignment": "CENTER"}})", 4, 0, {0.5f, 0}, {0.5f, 0.25f}}}) {
        const engine::RectPlacement placement = Make(c.layout, c.count).Children()[static_cast<std::size_t>(c.child)]->Placement();
        EXPECT_EQ(Text(placement.anchorMin), Text(c.min)) << c.layout << " " << c.count;
        EXPECT_EQ(Text(placement.anchorMax), Text(c.max)) << c.layout << " " << c.count;
        // The anchors alone give the size; the 50 × 50 from the template must be gone, or it would
        // be added to the share.
        EXPECT_EQ(placement.sizeDelta, glm::vec2(0));
    }
}

TEST_F(LayoutsTest, ChildrenAreSpreadOverTheWidget) {
    // Axis 0 compares x and axis 1 compares y; the number of places is also the number of children
    // to make.
    struct Case {
        const char* layout;
        int axis;
        std::vector<float> places;
    };
    // Children stand 300 / 3 = 100 apart in a row and 400 / 4 = 100 in a column. Rows are mirrored
    // unless told otherwise, so the first child is on the right. Without a centred alignment a row
    // starts at the edge, at -150, and a column at the top, at 200.
    for (const Case& c : std::initializer_list<Case>{
             {R"({"Type": "HorizontalPositionLayoutMono", "Data": {"Alignment": "MiddleCentre"}})", 0, {100, 0, -100}},
             {R"({"Type": "HorizontalPositionLayoutMono", "Data": {"Alignment": "MiddleCentre", "Mirror": false}})", 0, {-100, 0, 100}},
             {R"({"Type": "HorizontalPositionLayoutMono", "Data": {"Mirror": false}})", 0, {-150, -50, 50}},
             {R"({"Type": "VerticalPositionLayoutMono"})", 1, {200, 100, 0, -100}},
             {R"({"Type": "VerticalPositionLayoutMono", "Data": {"Alignment": "LowerCentre"}})", 1, {-200, -100, 0, 100}}}) {
        std::vector<float> places;
        for (const engine::SceneObject* child : Make(c.layout, static_cast<int>(c.places.size())).Children()) {
            places.push_back(std::round(child->Placement().anchoredPosition[c.axis]));
        }
        EXPECT_EQ(places, c.places) << c.layout;
    }
}

TEST_F(LayoutsTest, ChildrenSlideToTheirNewPlacesWhenOneIsSwitchedOff) {
    engine::SceneObject& row =
        Make(R"({"Type": "HorizontalPositionLayoutMono", "Data": {"Alignment": "MiddleCentre", "Mirror": false}})", 3);
    // Two children are left to share the row, 300 / 2 = 150 apart, so their new places are -75 and
    // 75.
    row.Children()[0]->SetActive(false);
    const auto placeOf = [&row](std::size_t child) { return std::round(row.Children()[child]->Placement().anchoredPosition.x); };
    auto& layout = *row.Find<HorizontalPositionLayoutMono>();
    // Starting the routine must not make the children jump: child 1 is still at 0 until frames
    // have run.
    layout.StartRoutine(layout.Tick(1));
    EXPECT_EQ(placeOf(1), 0);
    for (int i = 0; i < 5; ++i) engine->RunFrame(0.1f);
    // Half a second is about half of the way, -37.5. The tolerance of 8 allows for one frame more
    // or less, which is 7.5 at an even speed.
    EXPECT_NEAR(placeOf(1), -37, 8);
    // Twelve frames make 1.2 seconds, safely past the one second of the slide, so the places are
    // exact.
    for (int i = 0; i < 7; ++i) engine->RunFrame(0.1f);
    EXPECT_EQ(placeOf(1), -75);
    EXPECT_EQ(placeOf(2), 75);
}

TEST_F(LayoutsTest, AWidgetIsAsLargeAsItsChildren) {
    engine::SceneObject& row = Make(R"({"Type": "HorizontalLayout", "Data": {"Padding": {"Left": 7, "Right": 8}, "ControlsWidth": false}},
        {"Type": "ScaleWithChildren", "Data": {"ScaleHorizontal": true, "Minimum": [100, 0]}})",
                                    3);
    // Three children of 50 and a padding of 7 + 8 make 165. The height stays at 400, because only
    // the horizontal scale is switched on.
    EXPECT_EQ(row.Placement().sizeDelta, glm::vec2(165, 400));
    engine::RectPlacement larger = row.Children()[0]->Placement();
    larger.sizeDelta.x += 100;
    row.Children()[0]->SetPlacement(larger);
    // A frame alone does not pick up the new size of a child; ForceUpdate does, and gives 165 +
    // 100 = 265.
    engine->RunFrame(0.1f);
    EXPECT_EQ(row.Placement().sizeDelta.x, 165);
    row.Find<ScaleWithChildren>()->ForceUpdate();
    EXPECT_EQ(row.Placement().sizeDelta.x, 265);
    while (row.Children().Count() > 1) row.Children().back()->DestroyNow();
    row.Children()[0]->DestroyNow();
    // Here a frame is enough, unlike after the resizing above. With no children the padding comes
    // to 15, so the minimum of 100 decides.
    engine->RunFrame(0.1f);
    EXPECT_EQ(row.Placement().sizeDelta.x, 100);
}

TEST_F(LayoutsTest, AWidgetFollowsTheSizeOfItsFriend) {
    engine::SceneObject& widget = Make(R"({"Type": "ScaleWithFriend", "Data": {"ScaleHorizontal": true, "ScaleMultiplier": [2, 2],
        "Padding": [10, 10], "FriendTransform": "Child0"}})",
                                       1);
    // The friend's width times the multiplier plus the padding: 50 × 2 + 10 = 110, and later 80 ×
    // 2 + 10 = 170. The height is not scaled and stays at 400.
    EXPECT_EQ(widget.Placement().sizeDelta, glm::vec2(110, 400));
    widget.Children()[0]->SetPlacement({.sizeDelta = {80, 50}});
    widget.Find<ScaleWithFriend>()->ForceUpdate();
    EXPECT_EQ(widget.Placement().sizeDelta, glm::vec2(170, 400));
}

TEST_F(LayoutsTest, AnObjectIsSeenAsLargeFromAnyDistanceUpToALimit) {
    auto& eye = engine->GetStage().Create("Eye").Add<engine::Camera>();
    auto& object = Make(R"({"Type": "ScaleWithCameraForward", "Data": {"Maximum": 10}})", 0);
    // Puts the object straight ahead of the camera and calls Init again, which works out the scale
    // for the new distance.
    const auto scaleAt = [&](float distance) {
        object.SetPosition(eye.Object().Position() + eye.Object().Forward() * distance);
        object.Find<ScaleWithCameraForward>()->Init(eye);
        return object.LocalScale().x;
    };
    const float near = scaleAt(2);
    // Without this check a scale of zero would pass the next comparison, since twice zero is zero.
    EXPECT_GT(near, 0);
    EXPECT_FLOAT_EQ(scaleAt(4), 2 * near);
    EXPECT_EQ(scaleAt(1000), 10);
}

TEST_F(LayoutsTest, ALayoutGroupArrangesOnlyWhenItsCompanionIsAsked) {
    engine::SceneObject& row =
        Make(R"({"Type": "HorizontalLayout"}, {"Type": "LayoutGroupCompanionMono", "Data": {"UpdateOnStart": true}})", 3);
    const auto width = [&row] { return row.Children()[0]->LocalRect().Size().x; };
    EXPECT_EQ(width(), 100);
    // The two that remain keep their 300 / 3 = 100 until the companion is asked, and then get 300
    // / 2 = 150.
    row.Children()[2]->DestroyNow();
    engine->RunFrame(0.1f);
    EXPECT_EQ(width(), 100);
    row.Find<LayoutGroupCompanionMono>()->ForceUpdate();
    EXPECT_EQ(width(), 150);
}

}  // namespace
}  // namespace presentation
