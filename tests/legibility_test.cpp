/*
 * Draws small scenes that have one fault each, or none, and checks that the search finds just
 * that. The cases share one canvas, which is emptied after each of them, so a widget left over
 * would show up as a fault in the next.
 */
#include "legibility.h"

#include "engine/draw/image.h"
#include "engine/draw/mask.h"
#include "engine/draw/text/label.h"
#include "engine/picture_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class LegibilityCheck : public PictureTest {
protected:
    // Without wrapping, a long text runs past its area instead of breaking into lines, which the
    // cases about leaving something rely on.
    Label& Write(SceneObject& parent, const Rect& area, const char* text, float size = 20) {
        Label& label = AddWidget<Label>(parent, area);
        label.SetWrapping(false);
        label.SetFontSize(size);
        label.SetText(text);
        return label;
    }
    SceneObject& canvas = MakeCanvas();
};

TEST_F(LegibilityCheck, TellsWhatCannotBeRead) {
    const Rect middle{{10, 30}, {90, 70}};
    // The border matters: only a picture with one is taken for a box that a text must stay inside.
    const auto sign = MakeSprite(R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30" data-border="9 9 9 9"/>)");
    const struct {
        const char* told;  // a part of the expected message; none when all is well
        std::function<void()> draw;
    } cases[] = {
        {nullptr, [&] { Write(canvas, middle, "Play"); }},
        {"lies on", [&] { Write(canvas, middle, "Play"), Write(canvas, middle, "Stop"); }},
        {"tiny", [&] { Write(canvas, middle, "Play", 8); }},
        {"raw", [&] { Write(canvas, middle, "{0} x"); }},
        {"leaves the screen", [&] { Write(canvas, middle, "Everybody plays"); }},
        {"leaves Widget", [&] { AddWidget<Image>(canvas, {{35, 30}, {65, 70}}).SetSprite(sign), Write(canvas, middle, "Players"); }},
        {"below Widget", [&] { Write(canvas, middle, "Play"), AddWidget<Image>(canvas, {{25, 40}, {45, 60}}); }},
        {"cut",
         [&] {
             // The mask ends at 60, whereas the label inside it reaches to 90, and no scroll view
             // excuses that.
             SceneObject& window = MakeWidget(canvas, {{0, 0}, {60, 100}});
             window.Add<Mask>();
             Write(window, middle, "Play");
         }},
    };
    for (const auto& [told, draw] : cases) {
        draw();
        const std::vector<std::string> faults = FindIllegible(engine);
        if (told) {
            // Exactly one message is expected, so a second fault that a scene causes by accident
            // fails the case.
            EXPECT_THAT(faults, ElementsAre(HasSubstr(told)));
        } else {
            EXPECT_THAT(faults, testing::IsEmpty());
        }
        while (!canvas.Children().empty()) canvas.Children().front()->DestroyNow();
    }
}

}  // namespace
}  // namespace engine
