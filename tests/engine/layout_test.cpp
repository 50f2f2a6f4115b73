#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/draw/canvas.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_group.h"

namespace engine {

// Writes a rectangle as failures show it: x, y from the upper left corner, width, height.
void PrintTo(const Rect& rect, std::ostream* out) {
    *out << "{" << rect.min.x << ", " << rect.min.y << ", " << rect.max.x << ", " << rect.max.y << "}";
}

namespace {

using testing::ElementsAre;

class LayoutTest : public testing::Test {
protected:
    LayoutTest() { Resize(panel, {300, 200}); }

    static void Resize(SceneObject& object, glm::vec2 size) { object.SetPlacement({.sizeDelta = size}); }

    SceneObject& Child(glm::vec2 size, LayoutWish width = {}, LayoutWish height = {}) {
        SceneObject& child = engine.GetStage().Create("Child", &panel);
        Resize(child, size);
        LayoutElement& element = child.Add<LayoutElement>();
        element.SetWidth(width);
        element.SetHeight(height);
        return child;
    }

    // Where the children lie, measured from the panel's upper left corner, y down.
    std::vector<Rect> Places() {
        std::vector<Rect> places;
        const Rect own = panel.LocalRect();
        for (const SceneObject* child : panel.Children()) {
            const Rect rect = child->LocalRect();
            const glm::vec2 at(child->LocalPosition());
            places.push_back({{at.x + rect.min.x - own.min.x, own.max.y - at.y - rect.max.y},
                              {at.x + rect.max.x - own.min.x, own.max.y - at.y - rect.min.y}});
        }
        return places;
    }

    Engine engine{{.dataFolder = testing::TempDir() + "layout_test", .isOffscreen = true, .isSilent = true}};
    SceneObject& panel = engine.GetStage().Create("Panel");
};

TEST_F(LayoutTest, ARowDividesItsWidth) {
    HorizontalLayout& row = panel.Add<HorizontalLayout>();
    row.SetPadding({.left = 10, .right = 10, .top = 20, .bottom = 0});
    row.SetSpacing(10);
    row.SetExpandsChildren(Axis::Horizontal, false);
    Child({5, 5}, {.min = 20, .preferred = 50});
    Child({5, 5}, {.preferred = 60, .flexible = 1});
    RebuildLayout(panel);
    EXPECT_THAT(Places(), ElementsAre(Rect{{10, 20}, {60, 200}}, Rect{{70, 20}, {290, 200}}));

    // The panel is too narrow, so all children shrink from their preferred towards their minimum size.
    Resize(panel, {95, 200});
    RebuildLayout(panel);
    EXPECT_THAT(Places(), ElementsAre(Rect{{10, 20}, {45, 200}}, Rect{{55, 20}, {85, 200}}));
}

TEST_F(LayoutTest, AColumnKeepsSizesAndAligns) {
    VerticalLayout& column = panel.Add<VerticalLayout>();
    column.SetChildAlignment(Alignment::LowerRight);
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        column.SetControlsSize(axis, false);
        column.SetExpandsChildren(axis, false);
    }
    Child({100, 50});
    Child({40, 30}).SetActive(false);
    Child({60, 70});
    RebuildLayout(panel);
    const std::vector<Rect> places = Places();
    EXPECT_EQ(places[0], (Rect{{200, 80}, {300, 130}}));
    EXPECT_EQ(places[2], (Rect{{240, 130}, {300, 200}}));
}

TEST_F(LayoutTest, AGridBreaksItsLines) {
    GridLayout& grid = panel.Add<GridLayout>();
    grid.SetCellSize({90, 40});
    grid.SetSpacing({10, 5});
    for (int i = 0; i < 4; ++i) Child({1, 1});
    struct Case {
        GridConstraint constraint;
        int count;
        Rect last;
    };
    for (const Case& test :
         {Case{GridConstraint::Flexible, 0, {{0, 45}, {90, 85}}}, Case{GridConstraint::FixedColumns, 2, {{100, 45}, {190, 85}}},
          Case{GridConstraint::FixedRows, 1, {{300, 0}, {390, 40}}}}) {
        grid.SetConstraint(test.constraint, test.count);
        RebuildLayout(panel);
        EXPECT_EQ(Places().back(), test.last);
    }
}

TEST_F(LayoutTest, AFitterWrapsItsTextAndTheColumnAroundIt) {
    panel.Add<VerticalLayout>().SetExpandsChildren(Axis::Vertical, false);
    panel.Add<ContentSizeFitter>().SetFit(FitMode::Unconstrained, FitMode::PreferredSize);
    SceneObject& text = engine.GetStage().Create("Text", &panel);
    Resize(text, {1, 1});
    Label& label = text.Add<Label>();
    label.SetText("A few words that need more than the one line they were given at first");
    Resize(panel, {250, 10});
    RebuildLayout(panel);
    const float height = panel.LocalRect().Size().y;
    EXPECT_FLOAT_EQ(height, label.PreferredSize(250).y);
    EXPECT_GT(height, 2 * label.FontSize());

    label.SetText("Short");
    engine.RunFrame(0.01f);
    EXPECT_LT(panel.LocalRect().Size().y, height / 2);
}

TEST_F(LayoutTest, AnEnabledGroupOnlyActsWhenSomethingChanged) {
    HorizontalLayout& row = panel.Add<HorizontalLayout>();
    row.SetControlsSize(Axis::Horizontal, false);
    SceneObject& child = Child({50, 50});
    engine.RunFrame(0.01f);
    const RectPlacement arranged = child.Placement();

    RectPlacement moved = arranged;
    moved.anchoredPosition.x += 25;
    child.SetPlacement(moved);
    engine.RunFrame(0.01f);
    EXPECT_EQ(child.Placement(), moved) << "a clip may move it";

    Child({50, 50});
    engine.RunFrame(0.01f);
    EXPECT_NE(child.Placement(), moved);

    row.SetEnabled(false);
    child.SetPlacement(arranged);
    Child({50, 50});
    engine.RunFrame(0.01f);
    EXPECT_EQ(child.Placement(), arranged);
}

TEST_F(LayoutTest, AnAspectIsKeptWithinTheParent) {
    SceneObject& picture = Child({10, 10});
    AspectRatioFitter& fitter = picture.Add<AspectRatioFitter>();
    fitter.SetRatio(2);
    fitter.SetMode(AspectMode::FitInParent);
    engine.RunFrame(0.01f);
    EXPECT_EQ(picture.LocalRect().Size(), glm::vec2(300, 150));
    fitter.SetMode(AspectMode::EnvelopeParent);
    engine.RunFrame(0.01f);
    EXPECT_EQ(picture.LocalRect().Size(), glm::vec2(400, 200));
}

}  // namespace
}  // namespace engine
