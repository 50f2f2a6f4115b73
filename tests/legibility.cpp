/*
 * Searches the stage for texts and buttons that a player couldn't read or reach, and gives back
 * one message for each fault. Each visible label is measured in screen pixels and checked against
 * the screen, its masks, the picture behind it and its own letters. Labels that pass as visible
 * are gathered, and only then compared in pairs. Pictures and buttons follow. While this runs, all
 * widgets answer to touches, so that asking for the graphics at a point tells what is drawn there,
 * topmost first. The stage must not change meanwhile, because plain pointers to its widgets are
 * kept.
 */
#include "legibility.h"

#include <fmt/core.h>
#include <glib.h>
#include <regex>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/drawing.h"
#include "engine/draw/image.h"
#include "engine/draw/mask.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/slider.h"

namespace {

using engine::Rect;

constexpr float k_leastLetter = 13;  // the height of a text's tallest letter, where the screen is 1080 wide
constexpr float k_slack = 0.006f;    // as a share of the screen's width

// Areas that don't meet give a rectangle whose min lies beyond its max: 0 to 10 and 20 to 30
// become 20 to 10. IsEmpty recognises that, and it also takes areas that merely touch as empty.
Rect Shared(const Rect& a, const Rect& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }
bool IsEmpty(const Rect& area) { return area.min.x >= area.max.x || area.min.y >= area.max.y; }

// Whether the letter belongs to a script that comes before Hebrew in Unicode, such as Latin, Greek or Cyrillic.
bool HasSpacesBetweenWords(char32_t letter) { return g_unichar_isalpha(letter) && letter < 0x590; }

// The outermost canvas around the widget. All canvases inside it are seen through its camera.
const engine::Canvas* CanvasOf(const engine::SceneObject& widget) {
    // The search goes on from the canvas's parent, because FindInParents begins with the object
    // itself and would find the same canvas for ever.
    const engine::Canvas* canvas = widget.FindInParents<engine::Canvas>().Get();
    while (canvas && !canvas->IsRoot()) canvas = canvas->Object().Parent()->FindInParents<engine::Canvas>().Get();
    return canvas;
}

// A colour of 0.5 in a group of 0.5 gives 0.25, which Read takes as too faint to be seen.
float AlphaOf(const engine::Graphic& graphic) { return graphic.GetColour().a * OpacityOf(graphic.Object()); }

// Lets every widget answer to a touch while this object lives, so that a touch finds what lies on top.
class AllAnswer {
public:
    // Notes only the widgets that it changes, so that the destructor doesn't switch off those that
    // answered before.
    explicit AllAnswer(const engine::Stage& stage) {
        for (engine::Graphic* graphic : stage.FindAll<engine::Graphic>()) {
            if (graphic->IsRaycastTarget()) continue;
            graphic->SetRaycastTarget(true);
            m_graphics.push_back(graphic);
        }
        for (engine::CanvasGroup* group : stage.FindAll<engine::CanvasGroup>()) {
            if (group->BlocksRaycasts()) continue;
            group->SetBlocksRaycasts(true);
            m_groups.push_back(group);
        }
    }
    // A copy would switch the widgets back while the other object still needs them.
    AllAnswer(const AllAnswer&) = delete;
    ~AllAnswer() {
        for (engine::Graphic* graphic : m_graphics) graphic->SetRaycastTarget(false);
        for (engine::CanvasGroup* group : m_groups) group->SetBlocksRaycasts(false);
    }

private:
    std::vector<engine::Graphic*> m_graphics;
    std::vector<engine::CanvasGroup*> m_groups;
};

// Holds what one search needs. It serves for a single call of Take, which gives the gathered
// faults away.
class Look {
public:
    explicit Look(engine::Engine& engine)
        : m_engine(engine),
          m_all(engine.GetStage()),
          m_screen{{0, 0}, glm::vec2(engine.GetScreen().Size())},
          m_slack(m_screen.max.x * k_slack) {}

    // Labels come first, because Compare needs the complete list of visible texts.
    std::vector<std::string> Take() {
        for (engine::Label* label : m_engine.GetStage().FindAll<engine::Label>()) {
            if (label->Object().IsActiveInHierarchy() && label->IsEnabled()) Read(*label);
        }
        // With j below i each pair is met once, and no text is compared with itself.
        for (std::size_t i = 0; i < m_texts.size(); ++i) {
            for (std::size_t j = 0; j < i; ++j) Compare(m_texts[i], m_texts[j]);
        }
        for (engine::Image* image : m_engine.GetStage().FindAll<engine::Image>()) {
            // An image without a sprite is left out before the comparison, so that it can't be
            // taken for one that shows the placeholder.
            if (image->Object().IsActiveInHierarchy() && image->GetSprite() && image->GetSprite() == m_engine.GetDrawing().Placeholder())
                m_faults.push_back("no picture: " + image->Object().PathText());
        }
        LookAtButtons();
        return std::move(m_faults);
    }

private:
    struct Text {
        engine::Label* label;
        std::string plain;
        Rect area;  // that the letters take on the screen, in pixels
    };

    void Tell(const std::string& fault, const Text& text) {
        m_faults.push_back(fmt::format("{}: \"{}\" in {}", fault, text.plain, text.label->Object().PathText()));
    }

    // What is drawn at the point, from the label downwards; nothing when something hides the label there.
    std::vector<engine::Graphic*> From(const engine::Label& label, glm::vec2 point) const {
        const auto hits = m_engine.GetDrawing().GraphicsAt(point);
        const auto found = std::ranges::find(hits, &label);
        // Only a picture that is opaque enough and wider than 300 of its own units hides a label,
        // as a window does that lies over the scene. Such a label isn't checked at all. Smaller
        // pictures are left to CheckCover, which reports them.
        const bool isCovered = std::any_of(hits.begin(), found, [](engine::Graphic* above) {
            return !dynamic_cast<engine::Label*>(above) && AlphaOf(*above) > 0.4f && above->Object().LocalRect().Size().x > 300;
        });
        // If the label itself isn't drawn at the point, found is the end, and the result is empty
        // too.
        return isCovered ? std::vector<engine::Graphic*>() : std::vector<engine::Graphic*>(found, hits.end());
    }

    // Passes over a label that nobody can see: without canvas or letters, too faint, off the
    // screen or hidden. What remains joins the list for Compare and goes through the single
    // checks, so one text may cause several messages.
    void Read(engine::Label& label) {
        const engine::Canvas* canvas = CanvasOf(label.Object());
        const std::string plain = label.PlainText();
        if (!canvas || !label.Object().HasRect() || plain.empty() || label.Characters().empty() || AlphaOf(label) < 0.4f) return;
        const Text text{&label, plain, canvas->OnScreen(label.Object(), label.TextBounds())};
        const Rect inScreen = Shared(text.area, m_screen);
        if (IsEmpty(inScreen)) return;
        // The part of the label's own rectangle in which its letters are visible. Its centre is
        // where From looks for what lies above and below.
        const Rect room = Shared(inScreen, canvas->OnScreen(label.Object(), label.Object().LocalRect()));
        if (IsEmpty(room)) return Tell("outside its own room", text);
        const std::vector<engine::Graphic*> below = From(label, room.Centre());
        if (below.empty()) return;
        m_texts.push_back(text);

        const Rect safe = m_engine.GetScreen().SafeArea();
        // One pixel of rounding is allowed. The sides are measured against the whole screen, the
        // upper edge against the safe area.
        if (text.area.min.x < -1 || text.area.max.x > m_screen.max.x + 1) Tell("leaves the screen", text);
        if (text.area.max.y > safe.max.y + 1) Tell("under the notch", text);
        CheckMasks(text);
        CheckBox(text, below);
        CheckLetters(text, canvas->ScaleFactor());
        CheckCover(text);
        // Finds a letter followed by a word in square brackets, an unfilled place such as {0}, and
        // tags that are shown as text. It is static because building the expression is costly.
        static const std::regex k_raw(R"(\w\[\w+\]|\{\d|</?\w+[^>]*>)");
        if (std::regex_search(plain, k_raw)) Tell("raw", text);
    }

    // Tells of a text whose first or last letter lies under a picture. The tutorial's shade doesn't count, because it only darkens.
    void CheckCover(const Text& text) {
        const engine::SceneObject& object = text.label->Object();
        const auto& letters = text.label->Characters();
        // Read lets no label without letters through, so front and back exist. For a single letter
        // both are the same.
        for (const auto* letter : {&letters.front(), &letters.back()}) {
            const Rect area = CanvasOf(object)->OnScreen(object, {letter->corners[0], letter->corners[2]});
            // The graphics come from the top down, so the loop may end at the label: what follows
            // lies below it. Pictures inside the label's own object don't count.
            for (engine::Graphic* above : m_engine.GetDrawing().GraphicsAt(area.Centre())) {
                if (above == text.label) break;
                if (dynamic_cast<engine::Image*>(above) && AlphaOf(*above) > 0.8f && !above->Object().IsWithin(object))
                    return Tell("below " + above->Object().Name(), text);
            }
        }
    }

    // Goes through all masks above the label. Running over the edge is allowed in a direction in
    // which a scroll view around the mask can move, since the player can bring the rest into
    // sight.
    void CheckMasks(const Text& text) {
        for (auto object = text.label->Object().Parent(); object; object = object->Parent()) {
            const auto mask = object->Find<engine::Mask>();
            if (!mask || !mask->IsEnabled() || mask->UsesShape()) continue;
            const auto scrolls = object->FindInParents<engine::ScrollView>();
            const Rect window = CanvasOf(*object)->OnScreen(*object, mask->Window());
            const bool isCutAside = text.area.min.x < window.min.x - 1 || text.area.max.x > window.max.x + 1;
            const bool isCut = text.area.min.y < window.min.y - 1 || text.area.max.y > window.max.y + 1;
            if ((isCutAside && !(scrolls && scrolls->IsHorizontal())) || (isCut && !(scrolls && scrolls->IsVertical()))) Tell("cut", text);
        }
    }

    // Tells of a text that is larger than the button, sign or panel behind it. These are pictures that can be stretched round
    // something.
    void CheckBox(const Text& text, const std::vector<engine::Graphic*>& below) {
        // The list goes downwards from the label, and the first picture that qualifies settles the
        // matter. A text on a button is thus not measured against the panel behind the button.
        for (engine::Graphic* graphic : below) {
            const auto* image = dynamic_cast<engine::Image*>(graphic);
            if (!image || !image->GetSprite() || !image->GetSprite()->HasBorder() || AlphaOf(*image) < 0.4f) continue;
            const auto bar = image->Object().FindInParents<engine::Slider>();
            // The filling of a progress bar may end anywhere below its text.
            if (bar && &bar->Object() != &image->Object()) continue;
            const Rect box = CanvasOf(image->Object())->OnScreen(image->Object(), image->Object().LocalRect());
            // A picture lower than four fifths of the text isn't taken for its background: behind
            // a text of 50 pixels, one of 38 is passed over.
            if (box.max.y - box.min.y < (text.area.max.y - text.area.min.y) * 0.8f) continue;
            // The larger overhang of the two sides in each direction, negative where the text
            // stays inside.
            const glm::vec2 beyond = glm::max(box.min - text.area.min, text.area.max - box.max);
            if (beyond.x > m_slack || beyond.y > m_slack)
                Tell(fmt::format("leaves {} by {:.0f}, {:.0f}", image->Object().Name(), beyond.x, beyond.y), text);
            return;
        }
    }

    // Letters are measured in pixels, and the scale turns the limit into pixels too: at a scale of
    // 2 the tallest letter needs 26. Dividing by it gives the message the size in canvas units.
    void CheckLetters(const Text& text, float scale) {
        const auto& letters = text.label->Characters();
        const engine::SceneObject& object = text.label->Object();
        const engine::Canvas& canvas = *CanvasOf(object);
        float tallest = 0;
        for (const auto& letter : letters) {
            const Rect area = canvas.OnScreen(object, {letter.corners[0], letter.corners[2]});
            tallest = std::max(tallest, area.max.y - area.min.y);
        }
        // A text that begins with a sign, such as a lone dot or dash, may be low.
        if (tallest < k_leastLetter * scale && g_unichar_isalnum(letters.front().code))
            Tell(fmt::format("tiny ({:.0f})", tallest / scale), text);
        if (letters.Count() > 1 && letters.back().code != U'…' && text.plain.find("…") == std::string::npos) {
            for (const auto& letter : letters) {
                if (letter.code == U'…') Tell("shortened", text);
            }
        }
        CheckWords(text);
    }

    // Letters that follow each other in the text stand in one line, where words have spaces between them.
    void CheckWords(const Text& text) {
        const auto& letters = text.label->Characters();
        const char* place = text.plain.c_str();
        const engine::Label::Character* before = nullptr;
        for (const auto& letter : letters) {
            // Stays true only if nothing but letters was skipped since the last drawn one. In "ab
            // cd" the skipped space separates b from c, so a new line is allowed there.
            bool isNext = before != nullptr;
            while (*place && g_utf8_get_char(place) != letter.code) {
                isNext = isNext && !g_unichar_isspace(g_utf8_get_char(place)) && g_unichar_isalpha(g_utf8_get_char(place));
                place = g_utf8_next_char(place);
            }
            if (*place) place = g_utf8_next_char(place);
            const bool isWord = before && HasSpacesBetweenWords(before->code) && HasSpacesBetweenWords(letter.code);
            // The upper corner of this letter lies under the lower corner of the one before, so a
            // new line has begun between them.
            if (isNext && isWord && letter.corners[1].y < before->corners[0].y) return Tell("a split word", text);
            before = &letter;
        }
    }

    void Compare(const Text& a, const Text& b) {
        // Texts that lie apart give a negative size here, which the limits below sort out.
        const glm::vec2 shared = Shared(a.area, b.area).Size();
        const glm::vec2 least = glm::min(a.area.Size(), b.area.Size());
        // A small overlap is allowed, because the areas may touch where the letters don't: up to
        // 15 percent of the lower text, 9 pixels of 60. Two labels with the same words aren't
        // reported.
        if (shared.x < m_slack || shared.y < m_slack || shared.y < least.y * 0.15f || a.plain == b.plain) return;
        Tell(fmt::format("lies on \"{}\"", b.plain).c_str(), a);
    }

    void LookAtButtons() {
        const Rect safe = m_engine.GetScreen().SafeArea();
        for (engine::Selectable* button : m_engine.GetStage().FindAll<engine::Selectable>()) {
            const engine::Canvas* canvas = CanvasOf(button->Object());
            if (!canvas || !button->Object().IsActiveInHierarchy() || !button->Object().HasRect() || !button->IsEnabled()) continue;
            const Rect area = canvas->OnScreen(button->Object(), button->Object().LocalRect());
            // Something wider than 95 percent of the screen, 1026 of 1080 pixels, isn't judged as
            // a button, since it may reach past the edges.
            if (IsEmpty(Shared(area, m_screen)) || area.max.x - area.min.x > m_screen.max.x * 0.95f) continue;
            const auto hits = m_engine.GetDrawing().GraphicsAt(Shared(area, m_screen).Centre());
            // Skips a button that is covered at the middle of its visible part, or that can hardly
            // be seen there.
            if (hits.empty() || !hits.front()->Object().IsWithin(button->Object()) || AlphaOf(*hits.front()) < 0.1f) continue;
            const bool scrolls(button->Object().FindInParents<engine::ScrollView>());
            const bool isOut =
                area.min.x < -m_slack || area.min.y < -m_slack || area.max.x > safe.max.x + m_slack || area.max.y > safe.max.y + m_slack;
            // In a scroll view the player can move the button into sight.
            if (isOut && !scrolls) m_faults.push_back("a button outside: " + button->Object().PathText());
        }
    }

    engine::Engine& m_engine;
    // Switches the widgets over as soon as the search is set up, and back when it is destroyed.
    const AllAnswer m_all;
    // Stands before m_slack, which is computed from it; members are initialised in the order of
    // their declaration.
    const Rect m_screen;  // in pixels
    const float m_slack;
    std::vector<Text> m_texts;  // texts that can be seen
    std::vector<std::string> m_faults;
};

}  // namespace

// Multiplies the groups from the widget up to the root: 0.5 inside 0.5 gives 0.25. A group that
// ignores its parents still counts itself but ends the walk. A disabled group is passed over
// together with that setting.
float OpacityOf(const engine::SceneObject& widget) {
    float alpha = 1;
    for (const engine::SceneObject* object = &widget; object; object = object->Parent().Get()) {
        const auto group = object->Find<engine::CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        alpha *= group->Alpha();
        if (group->IgnoresParents()) break;
    }
    return alpha;
}

// The temporary lives until the end of the statement, so the widgets get their settings back
// before the caller goes on.
std::vector<std::string> FindIllegible(engine::Engine& engine) { return Look(engine).Take(); }
