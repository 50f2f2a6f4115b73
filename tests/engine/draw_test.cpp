/*
 * Checks what the engine draws, and what a touch hits, by building small scenes and reading
 * colours back from a picture of 100 by 100 pixels. Row and Column give one letter for every ten
 * pixels, with '.' where nothing was drawn, and heights count from the bottom. A change to the
 * scene shows only after the next Draw, so the checks of the picture follow one. Other tests ask
 * sprites, cameras, the atlas or the choice of drawing sizes directly.
 */
#include <set>

#include "engine/app/screen.h"
#include "engine/assets/asset_reader.h"
#include "engine/data/members.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/draw/mask.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/particles/trail_renderer.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/label.h"
#include "engine/picture_test.h"
#include "log_lines.h"
#include "test_files.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class DrawTest : public PictureTest {
protected:
    // The attributes go into the opening svg tag, which is where a sprite finds its data-border.
    static std::string Svg(int size, const std::string& content, const std::string& attributes = "") {
        const std::string text = std::to_string(size);
        return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + text + "\" height=\"" + text + "\" " + attributes + ">" + content +
               "</svg>";
    }
    // The 100 pixels of the drawing don't set its size in the scene: SetSize makes it 4 by 4
    // units, which the orthographic camera of these tests shows as 40 by 40 pixels.
    SpriteRenderer& AddSprite(glm::vec3 position, const std::string& colour) {
        SceneObject& object = stage.Create(colour);
        object.SetLocalPosition(position);
        auto& sprite = object.Add<SpriteRenderer>();
        sprite.SetSprite(MakeSprite(Svg(100, "<rect width=\"100\" height=\"100\" fill=\"" + colour + "\"/>")));
        sprite.SetSize({4, 4});
        return sprite;
    }
    // A plain DataReader throws on a value that doesn't fit but passes over an unknown member, so
    // a misspelt member name would leave the material at its defaults without an error.
    static std::shared_ptr<Material> MaterialOf(const char* data) {
        auto material = std::make_shared<Material>();
        DataReader reader;
        ReadMembers(*material, ParseJson(data), reader);
        return material;
    }
};

TEST_F(DrawTest, YoungerSiblingsAndHigherCanvasesCoverOthers) {
    SceneObject& low = MakeCanvas();
    SceneObject& high = MakeCanvas();
    high.Find<Canvas>()->SetSortOrder(1);
    AddWidget<Image>(high, {{0, 0}, {20, 100}}, k_blue);
    auto& red = AddWidget<Image>(low, {{0, 0}, {50, 100}}, k_red);
    AddWidget<Image>(low, {{40, 0}, {80, 100}}, k_green);
    Draw();
    EXPECT_EQ("bbrrgggg..", Row(50));
    // Index 1 puts red after green, so red is drawn later and wins the strip from 40 to 50 that
    // both cover. Blue stays on top because its whole canvas is sorted higher.
    red.Object().SetSiblingIndex(1);
    Draw();
    EXPECT_EQ("bbrrrggg..", Row(50));
}

// A puzzle's piece that was found flies over everything to its place: its canvas rises over its siblings for that.
TEST_F(DrawTest, ACanvasInsideAnotherOneMayRiseOverItsSiblingsAndComeBack) {
    SceneObject& outer = MakeCanvas();
    SceneObject& piece = MakeWidget(outer, {{0, 0}, {50, 100}});
    piece.Add<Image>().SetColour(k_red);
    auto& inner = piece.Add<Canvas>();
    // The order alone changes nothing for a canvas inside another one: red stays under its younger
    // sibling until SetOverridesSorting makes the order count.
    inner.SetSortOrder(1);
    AddWidget<Image>(outer, {{20, 0}, {80, 100}}, k_green);
    Draw();
    EXPECT_EQ("rrgggggg..", Row(50));
    inner.SetOverridesSorting(true);
    AddWidget<Image>(outer, {{90, 0}, {100, 100}}, k_blue);
    Draw();
    EXPECT_EQ("rrrrrggg.b", Row(50));
    inner.SetOverridesSorting(false);
    Draw();
    EXPECT_EQ("rrgggggg.b", Row(50));
}

TEST_F(DrawTest, GroupsFadeHideAndLockWhatIsBelow) {
    SceneObject& outer = MakeWidget(MakeCanvas(), {{0, 0}, {100, 100}});
    SceneObject& inner = MakeWidget(outer, {{0, 0}, {100, 100}});
    auto& outerGroup = outer.Add<CanvasGroup>();
    auto& innerGroup = inner.Add<CanvasGroup>();
    auto& image = AddWidget<Image>(inner, {{0, 0}, {100, 100}});
    outerGroup.SetAlpha(0.5f);
    innerGroup.SetAlpha(0.5f);
    Draw();
    // Alphas multiply along the parents: 0.5 * 0.5 * 255 is about 64. Once the inner group ignores
    // its parents, only its own 0.5 is left, which gives 128, and the outer group's lock no longer
    // reaches the image either.
    EXPECT_NEAR(64, picture.data[0] & 0xFF, 1);
    outerGroup.SetInteractable(false);
    EXPECT_FALSE(CanvasGroup::IsInteractable(image.Object()));
    innerGroup.SetIgnoresParents(true);
    EXPECT_TRUE(CanvasGroup::IsInteractable(image.Object()));
    Draw();
    EXPECT_NEAR(128, picture.data[0] & 0xFF, 1);
}

TEST_F(DrawTest, MasksCutByRectangleAndByShape) {
    SceneObject& canvas = MakeCanvas();
    SceneObject& frame = MakeWidget(canvas, {{20, 0}, {60, 100}});
    auto& mask = frame.Add<Mask>();
    // The frame starts at 20, so this image spans 0 to 100 of the picture and the mask alone
    // decides what is seen: 20 to 60, or 30 to 40 with a padding of 10 on the left and 20 on the
    // right.
    auto& cut = AddWidget<Image>(frame, {{-20, 0}, {80, 100}}, k_red);
    Draw();
    EXPECT_EQ("..rrrr....", Row(50));
    mask.SetPadding({10, 0, 20, 0});
    Draw();
    EXPECT_EQ("...r......", Row(50));
    mask.SetPadding({});

    // A shaped mask within the rectangular one: what is drawn is cut by both.
    SceneObject& disc = MakeWidget(frame, {{0, 0}, {80, 80}});
    auto& shape = disc.Add<Image>();
    shape.SetSprite(MakeSprite(Svg(80, "<circle cx=\"40\" cy=\"40\" r=\"40\"/>")));
    auto& discMask = disc.Add<Mask>();
    discMask.SetUsesShape(true);
    discMask.SetShowsGraphic(false);
    AddWidget<Image>(disc, {{0, 0}, {80, 80}}, k_blue);
    cut.SetEnabled(false);
    Draw();
    EXPECT_EQ("..bbbb....", Row(40));
    // The disc has its centre at (60, 40) and a radius of 40. At height 5 it reaches sqrt(40 * 40
    // - 35 * 35), about 19, to each side, so from 41 to 79, and the rectangular mask ends at 60.
    EXPECT_EQ("....bb....", Row(5)) << "beside the disc";
    mask.SetEnabled(false);
    Draw();
    EXPECT_EQ("..bbbbbbbb", Row(40));

    cut.SetEnabled(true);
    mask.SetEnabled(true);
    // An image that isn't maskable is drawn whole although it lies in the masked frame; the disc
    // covers it from 20 to 60.
    cut.SetMaskable(false);
    Draw();
    EXPECT_EQ("rrbbbbrrrr", Row(40));
}

TEST_F(DrawTest, AFillShowsItsPart) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    const struct {
        FillMethod fill;
        float amount;
        std::string row, column;
    } cases[] = {
        {FillMethod::None, 0.3f, "wwwwwwwwww", "wwwwwwwwww"},       {FillMethod::Left, 0.3f, "www.......", ".........."},
        {FillMethod::Right, 0.3f, ".......www", "wwwwwwwwww"},      {FillMethod::Bottom, 0.3f, "..........", "www......."},
        {FillMethod::Top, 0.3f, "..........", ".......www"},        {FillMethod::Clockwise, 0.25f, ".....wwwww", ".....wwwww"},
        {FillMethod::Clockwise, 0.75f, ".....wwwww", "wwwwwwwwww"}, {FillMethod::CounterClockwise, 0.25f, "wwwww.....", ".........."},
        {FillMethod::Left, 0, "..........", ".........."}};
    for (const auto& test : cases) {
        image.SetFill(test.fill);
        image.SetFillAmount(test.amount);
        Draw();
        EXPECT_EQ(test.row, Row(65)) << static_cast<int>(test.fill) << " " << test.amount;
        EXPECT_EQ(test.column, Column(75)) << static_cast<int>(test.fill) << " " << test.amount;
    }
}

TEST_F(DrawTest, BordersKeepTheirWidthWhenASpriteIsStretched) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    const std::string content =
        "<rect width=\"40\" height=\"40\" fill=\"#f00\"/><rect x=\"10\" y=\"10\" width=\"20\" height=\"20\" fill=\"#0f0\"/>";
    image.SetSprite(MakeSprite(Svg(40, content, "data-border=\"10 10 10 10\"")));
    Draw();
    EXPECT_EQ("rggggggggr", Row(50));
    EXPECT_EQ("rggggggggr", Column(50));
    image.SetLayout(ImageLayout::Simple);
    Draw();
    // Stretched as a whole, 40 pixels become 100 and the red edge of 10 becomes 25. Letters 2 and
    // 7, counted from 0, stand where the colour changes, so they aren't compared.
    EXPECT_EQ("rr?gggg?rr", Row(50).replace(2, 1, "?").replace(7, 1, "?"));
    image.SetLayout(ImageLayout::Tiled);
    Draw();
    // Tiles repeat the whole drawing, border included, every 40 pixels: red to 10, green to 30,
    // red to 50, green to 70 and so on.
    EXPECT_EQ("rggrrggrrg", Row(15));
}

TEST_F(DrawTest, SpritesOverASharedPictureHaveABorderOrAPartOfTheirOwn) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    const auto framed = MakeSprite(Svg(40, R"(<rect width="40" height="40" fill="#f00"/><path d="M10 10H30V30H10z" fill="#0f0"/>)"));
    image.SetSprite(Sprite::WithBorder(framed, {10, 10, 10, 10}));
    Draw();
    EXPECT_EQ("rggggggggr", Row(50));

    // The left quarter of the sprite is transparent, and so isn't stored in the atlas.
    const auto striped = MakeSprite(Svg(40, R"(<path d="M10 0H40V20H10z" fill="#00f"/><path d="M10 20H40V40H10z" fill="#f00"/>)"));
    // The corner counts from the lower left of the drawing. This part is transparent in its first
    // 10 of 20 columns and red in the rest. The next one takes the heights 16 to 36, with 4 red
    // rows and 16 blue ones, so a fifth of the column is red.
    image.SetSprite(Sprite::CutOut(striped, {0, 0}, {20, 20}));
    Draw();
    EXPECT_EQ(".....rrrrr", Row(85));
    image.SetSprite(Sprite::CutOut(striped, {20, 16}, {20, 20}));
    Draw();
    EXPECT_EQ("rrbbbbbbbb", Column(50));
}

TEST_F(DrawTest, ASpriteFitsOrCoversARectangleOfAnotherShape) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 40}});
    image.SetSprite(
        MakeSprite(Svg(80, "<rect width=\"80\" height=\"80\" fill=\"#0f0\"/><rect width=\"80\" height=\"40\" fill=\"#f00\"/>")));
    // Fit makes the square 40 by 40 and centres it at 30 to 70. Cover makes it 100 by 100 and
    // shows the middle 40 of its height, so green still meets red at 20.
    const std::tuple<ImageAspect, std::string, std::string> cases[] = {{ImageAspect::Stretch, "gggggggggg", "ggrr......"},
                                                                       {ImageAspect::Fit, "...gggg...", "ggrr......"},
                                                                       {ImageAspect::Cover, "gggggggggg", "ggrr......"}};
    for (const auto& [aspect, row, column] : cases) {
        image.SetAspect(aspect);
        Draw();
        EXPECT_EQ(row, Row(5));
        EXPECT_EQ(column, Column(55));
    }
}

TEST_F(DrawTest, ADrawingInMillimetresIsAsLargeAsTheSameInPixels) {
    const auto sprite = MakeSprite(R"(<svg xmlns="http://www.w3.org/2000/svg" width="25.4mm" height="5.08cm" viewBox="0 0 1 2"/>)");
    // An inch is 25.4 millimetres or 96 pixels, so 5.08 centimetres are 192. The viewBox of 1 by 2
    // doesn't set the size.
    EXPECT_NEAR(sprite->Size().x, 96, 0.01);
    EXPECT_NEAR(sprite->Size().y, 192, 0.01);
}

// A drawing that didn't fill its picture would leave a gap between neighbouring pictures.
TEST_F(DrawTest, ADrawingFillsItsPictureAlsoWhereWholePixelsHaveOtherProportions) {
    auto& rope = AddWidget<Image>(MakeCanvas(), {{10, 10}, {18, 87}});
    rope.SetSprite(
        MakeSprite(R"(<svg xmlns="http://www.w3.org/2000/svg" width="14" height="128"><rect width="14" height="128" fill="#f00"/></svg>)"));
    Draw();
    // In the sprite's own proportions, a height of 77 would need a width of 77 * 14 / 128, about
    // 8.4, but the widget has 8 whole pixels. Each of its 616 pixels must be red all the same.
    int full = 0;
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 100; ++x) full += At(x, y) == 'r';
    }
    EXPECT_EQ(8 * 77, full);
}

TEST_F(DrawTest, TouchesFindTheTopmostWidgetThatTakesThem) {
    SceneObject& canvas = MakeCanvas();
    auto& back = AddWidget<Image>(canvas, {{0, 0}, {100, 100}});
    SceneObject& frame = MakeWidget(canvas, {{0, 0}, {50, 100}});
    frame.Add<Mask>();
    auto& group = frame.Add<CanvasGroup>();
    auto& front = AddWidget<Image>(frame, {{20, 20}, {80, 80}});
    // The front image spans 20 to 80, but the frame's mask ends at 50, so a touch at 60 reaches
    // the back. A left padding of 15 moves the front's edge to 35, past the touch at 30, and -10
    // moves it out to 10, which takes in 12.
    const auto hit = [&](float x, float y) { return engine.GetDrawing().GraphicAt({x, y}).Get(); };
    EXPECT_EQ(&front, hit(30, 50));
    EXPECT_EQ(&back, hit(10, 50));
    EXPECT_EQ(&back, hit(60, 50)) << "the mask cuts it";
    EXPECT_THAT(engine.GetDrawing().GraphicsAt({30, 50}), ElementsAre(&front, &back));
    front.SetRaycastPadding({15, 0, 0, 0});
    EXPECT_EQ(&back, hit(30, 50));
    front.SetRaycastPadding({-10, 0, 0, 0});
    EXPECT_EQ(&front, hit(12, 50));
    group.SetBlocksRaycasts(false);
    EXPECT_EQ(&back, hit(30, 50));
    back.SetRaycastTarget(false);
    EXPECT_EQ(nullptr, hit(30, 50));
}

TEST_F(DrawTest, SpritesAreSortedByLayerOrderAndDepth) {
    MakeCamera();
    auto& red = AddSprite({-1, 0, 1}, "#f00");
    auto& green = AddSprite({1, 0, 0}, "#0f0");
    Draw();
    // Red spans 20 to 60 and green 40 to 80, and the smaller z is nearer. Letter 8 begins right at
    // green's edge, so it is overwritten and whatever is drawn there passes.
    EXPECT_EQ("..rrggggg.", Row(50).replace(8, 1, "g")) << "the nearer one covers";
    red.SetSortingOrder(1);
    Draw();
    EXPECT_EQ('r', At(50, 50));
    // The layer counts before the order: green's order is still 0, yet it covers red with its
    // order of 1.
    green.SetSortingLayer(1);
    Draw();
    EXPECT_EQ('g', At(50, 50));
}

TEST_F(DrawTest, AMaterialWritesAMaskThatOthersTest) {
    MakeCamera();
    // White writes the mask from 10 to 50 without showing itself, and red spans 30 to 70, so
    // Inside leaves 30 to 50 and Outside 50 to 70. Red has the higher order because the mask must
    // be written before it is tested.
    AddSprite({-2, 0, 0}, "#fff").SetSharedMaterial(MaterialOf(R"({"Mask": "Write"})"));
    auto& piece = AddSprite({0, 0, 0}, "#f00");
    piece.SetSortingOrder(1);
    piece.SetSharedMaterial(MaterialOf(R"({"Mask": "Inside"})"));
    Draw();
    EXPECT_EQ("...rr.....", Row(50));
    piece.SetSharedMaterial(MaterialOf(R"({"Mask": "Outside"})"));
    Draw();
    EXPECT_EQ(".....rr...", Row(50));
}

TEST_F(DrawTest, SolidThingsHideWhatLiesBehindThemWhateverItsOrder) {
    Camera& camera = MakeCamera();
    camera.SetOrthographic(false);
    SceneObject& box = stage.Create("Box");
    box.SetLocalScale({4, 4, 4});
    auto& cube = box.Add<MeshRenderer>();
    cube.SetMesh(Mesh::Cube());
    cube.SetSharedMaterial(MaterialOf(R"({"Colour": "#0000FF", "Lit": false})"));
    // The camera looks towards growing z, so at 5 the sprite is behind the box and its high order
    // doesn't help; at -5 it is in front.
    auto& sprite = AddSprite({0, 0, 5}, "#f00");
    sprite.SetSortingOrder(5);
    Draw();
    EXPECT_EQ('b', At(50, 50));
    sprite.Object().SetLocalPosition({0, 0, -5});
    Draw();
    EXPECT_EQ('r', At(50, 50));
    sprite.SetSortingOrder(-1);
    Draw();
    EXPECT_EQ('b', At(50, 50)) << "what is sorted below 0 is the backdrop of solid things";
}

TEST_F(DrawTest, ScreenAndWorldAreConvertedThereAndBack) {
    Camera& camera = MakeCamera();
    camera.Object().SetEuler({20, 40, 0});
    for (const bool isOrthographic : {true, false}) {
        camera.SetOrthographic(isOrthographic);
        // The point lies 1 to the right of the camera, 2 up and 7 ahead. WorldToScreen gives the
        // distance ahead as z, and ScreenToWorld needs it to find the same point again.
        const glm::vec3 point = camera.Object().Position() + camera.Object().Rotation() * glm::vec3(1, 2, 7);
        const glm::vec3 onScreen = camera.WorldToScreen(point);
        EXPECT_NEAR(7, onScreen.z, 1e-4);
        EXPECT_GT(onScreen.x, 50) << "x points to the right";
        EXPECT_GT(onScreen.y, 50);
        EXPECT_LT(glm::distance(point, camera.ScreenToWorld(onScreen)), 1e-4);
        const glm::vec4 drawn = camera.Projection() * camera.View() * glm::vec4(point, 1);
        // Dividing by w gives -1 to 1 across the view; adding 1 and multiplying by 50 turns that
        // into the picture's 0 to 100 pixels.
        EXPECT_LT(glm::distance(glm::vec2(onScreen), (glm::vec2(drawn) / drawn.w + 1.f) * 50.f), 1e-3) << "where it is drawn";
        EXPECT_TRUE(camera.IsVisible({point, point}));
        const glm::vec3 behind = camera.Object().Position() - camera.Object().Forward();
        EXPECT_FALSE(camera.IsVisible({behind, behind}));
    }
}

TEST_F(DrawTest, ACanvasBeforeACameraFillsItsView) {
    Camera& camera = MakeCamera();
    camera.Object().SetEuler({0, 90, 0});
    camera.SetOrthographicSize(3);
    SceneObject& object = MakeCanvas();
    auto& canvas = *object.Find<Canvas>();
    // Such a canvas follows the camera's turn and the size of its view, so the rectangle from 20
    // to 50 is drawn and hit at just those pixels.
    canvas.SetSpace(CanvasSpace::Camera);
    auto& image = AddWidget<Image>(object, {{20, 20}, {50, 100}}, k_red);
    Draw();
    EXPECT_EQ("..rrr.....", Row(50));
    EXPECT_TRUE(image.IsHit({30, 50}));
    EXPECT_FALSE(image.IsHit({60, 50}));

    image.Object().Add<Canvas>();  // a canvas inside another one doesn't move its widget
    EXPECT_TRUE(image.IsHit({30, 50}));
    EXPECT_FALSE(image.IsHit({60, 50}));
}

TEST_F(DrawTest, ABrokenDrawingIsLoggedOnceAndShownAsAPlaceholder) {
    const LogLines log;
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    image.SetSprite(MakeSprite("<svg width=\"10\" height=\"10\"><rect</svg>"));
    // The second Draw shows that the failure is remembered: another error in the log would break
    // the ElementsAre below.
    Draw();
    Draw();
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("can't be shown")));
    EXPECT_NE('.', At(50, 50));
}

TEST_F(DrawTest, APictureThatIsCutOffCoversNoSoundOne) {
    const LogLines log;
    const std::string picture = R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><rect width="4" height="4"/></svg>)";
    // Each round adds a source for the same asset: the whole drawing, then its first 95 / 2 + 30 =
    // 77 bytes, which end inside the rect tag, then the mere start of a PNG. Load must still find
    // the sound drawing of 4 by 4.
    for (const std::string& bytes : {picture, picture.substr(0, picture.size() / 2 + 30), std::string("\x89PNG\r\n")}) {
        const std::string name = bytes.starts_with("<svg") ? "Dot.svg" : "Dot.png";
        engine.GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{{name, bytes}}));
        const auto dot = engine.GetAssets().Load<Sprite>("Dot");
        ASSERT_TRUE(dot);
        EXPECT_EQ(dot->Size(), glm::vec2(4));
    }
    for (const char* name : {"Dot.svg", "Dot.png"}) EXPECT_THAT(log.errors, testing::Contains(HasSubstr(name)));
}

TEST_F(DrawTest, AMissingPictureIsReportedAndShownAsAPlaceholder) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    AssetReader reader(engine);
    // The reader gathers problems instead of throwing, so the material is still read, and
    // reported, after the sprite has failed.
    ReadMembers(image, ParseJson(R"({"Sprite": "No/Such", "Material": "No/Such", "Colour": "#FFFFFF"})"), reader);
    EXPECT_THAT(reader.Problems(), ElementsAre(HasSubstr("No/Such"), HasSubstr("No/Such")));
    EXPECT_EQ(engine.GetDrawing().Placeholder(), image.GetSprite());
    Draw();
    EXPECT_NE('.', At(50, 50)) << "an empty material hides nothing";
}

TEST_F(DrawTest, WhatAppearsIsDrawnOnceForTheSizeAtWhichItWillRest) {
    struct {
        std::vector<float> sizes;
        float drawn;
    } const cases[] = {{{0.9f, 0.9f, 0.9f, 0.9f, 0.9f}, 0.9f}, {{0.6f, 0.8f, 1.05f, 1, 1, 1, 1}, 1}, {{1.5f, 1.5f, 1.5f, 1.5f}, 1.5f}};
    for (const auto& [sizes, drawn] : cases) {
        // Update tells whether the shape has to be drawn anew. In the second case the size passes
        // through 0.6, 0.8 and 1.05 before it rests at 1, and just the resting size is to be
        // drawn.
        ShapeScale scale;
        const auto count = std::ranges::count_if(sizes, [&](float size) { return scale.Update(size, 1); });
        EXPECT_EQ(1, count) << drawn;
        EXPECT_EQ(drawn, scale.Value());
    }
}

TEST_F(DrawTest, WhatSwellsIsDrawnInFewSizesWhichItFindsAgain) {
    std::set<float> drawn;
    for (int swell = 0; swell < 5; ++swell) {
        ShapeScale scale;
        for (int frame = 0; frame < 40; ++frame) {
            // Each run grows at its own speed: frame 39 reaches 1 + 39 * 20 / 400 = 2.95 in the
            // first and 3.34 in the last. The set is shared by the runs, so they must settle on
            // the same few sizes to stay within 4.
            if (scale.Update(1 + static_cast<float>(frame * (20 + swell)) / 400, 1)) drawn.insert(scale.Value());
        }
    }
    EXPECT_LE(drawn.size(), 4u);
}

TEST_F(DrawTest, PicturesThatLostTheirPlaceInTheAtlasAreDrawnAgain) {
    auto& image = AddWidget<Image>(MakeCanvas(), {{0, 0}, {100, 100}});
    Atlas& atlas = engine.GetDrawing().GetAtlas();
    Pixels red(Atlas::k_largestPicture, Atlas::k_largestPicture);
    std::fill(red.data.begin(), red.data.end(), 0xFF0000FF);
    const auto large = std::make_shared<Sprite>(engine.GetDrawing(), red);
    const std::uint32_t version = atlas.Version();
    // With <= the loop adds one picture more than k_mostPixels has room for, so earlier ones must
    // lose their place.
    for (int i = 0; i <= Atlas::k_mostPixels / (Atlas::k_largestPicture * Atlas::k_largestPicture); ++i) {
        // The buffer turns green from here on, despite its name. The sprite made from it before
        // must still come out red at the end, when it needs a place in the atlas again.
        std::fill(red.data.begin(), red.data.end(), 0xFF00FF00);
        atlas.BeginFrame();
        atlas.Add({red.width, red.height}, [red] { return red; });
    }
    EXPECT_GT(atlas.Version(), version);
    image.SetColour(k_green);
    Draw();
    EXPECT_EQ('g', At(50, 50));
    image.SetColour({});
    image.SetSprite(large);
    Draw();
    EXPECT_EQ('r', At(50, 50));
}

TEST_F(DrawTest, ATrailFollowsItsObjectAndFades) {
    MakeCamera();
    SceneObject& object = stage.Create("Comet");
    auto& trail = object.Add<TrailRenderer>();
    trail.SetLifetime(0.5f);
    for (int i = 0; i < 5; ++i) {
        object.SetLocalPosition({static_cast<float>(i) - 2, 0, 0});
        engine.RunFrame(0.05f);
    }
    // Five frames of 0.05 seconds take 0.25, less than the lifetime of 0.5, so the positions are
    // all there, oldest first. The 0.8 seconds that follow outlast them while the object stands
    // still.
    EXPECT_EQ(5u, trail.Positions().size());
    EXPECT_EQ(glm::vec3(-2, 0, 0), trail.Positions()[0]);
    Draw();
    EXPECT_EQ("...wwww...", Row(50));
    for (int i = 0; i < 8; ++i) engine.RunFrame(0.1f);
    EXPECT_LE(trail.Positions().size(), 1u);
}

// Chinese characters have no room for fatter strokes, so they stay as they are.
TEST_F(DrawTest, LettersAreFatterInAHeadlineWhereTheyHaveRoomForThat) {
    auto& label = AddWidget<Label>(MakeCanvas(), {{0, 0}, {100, 100}});
    label.SetFontSize(60);
    const auto litPixels = [&](const char* text, const char* material) {
        label.SetText(text);
        label.SetMaterial(MaterialOf(material));
        Draw();
        return std::ranges::count_if(picture.data, [](std::uint32_t pixel) { return (pixel & 0xFF) > 0x80; });
    };
    const char* const k_headline = R"({"Emboldening": 0.05})";
    // The factor asks for clearly fatter strokes, not just other edges, while the Chinese
    // character must light exactly as many pixels as without the emboldening.
    EXPECT_GT(litPixels("I", k_headline), litPixels("I", "{}") * 1.3);
    EXPECT_EQ(litPixels("町", k_headline), litPixels("町", "{}"));
}

}  // namespace
}  // namespace engine
