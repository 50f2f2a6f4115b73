#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/random.h"
#include "engine/base/ref.h"
#include "engine/draw/meshes/scene_light.h"

namespace engine {

class Atlas;
class Camera;
class CameraView;
class Canvas;
class DrawList;
class Engine;
class Graphic;
class Label;
class PictureCache;
class Renderer;
class Sprite;
class TextPainter;
struct DrawState;

// Draws each frame what cameras and canvases show: cameras by their depth; in each, sprites, particles and canvases by
// sorting layer, order and depth, with the solid things between those below 0, their backdrop, and the rest; overlays last.
class Drawing {
public:
    explicit Drawing(Engine& engine);
    Drawing(const Drawing&) = delete;
    Drawing& operator=(const Drawing&) = delete;
    ~Drawing();

    // Draws a frame, as the last step of it; Screen::Present shows it.
    void DrawFrame();
    // Draws the scene as it stands now and writes it as a PNG file, perhaps several times as large as the screen; false and a log
    // line when that fails.
    bool SavePicture(const std::string& path, int scale = 1);

    // The topmost widget at a point of the screen that takes touches; none where they reach the world.
    Maybe<Graphic> GraphicAt(glm::vec2 screenPoint) const;
    // All widgets at a point of the screen that take touches, the topmost first.
    List<Graphic*> GraphicsAt(glm::vec2 screenPoint) const;

    SceneLight& Light() { return m_light; }
    // Called while a canvas is drawn: draws what a camera with a target sees, over the widgets so far.
    void DrawInWidget(Camera& camera);
    // The view of the camera that is being drawn.
    const CameraView& View() const { return *m_view; }

    // Raised with the label whose text was laid out anew.
    Listeners<Label&> TextLaidOut;

    // How many draw calls and triangles the last frame took.
    int DrawCalls() const;
    int Triangles() const;

    // The source of chance for what is only seen: the game's own stays the same, however many sparks fly.
    Random& EffectsRandom() { return m_effectsRandom; }
    // How often pictures are halved: on a device that is short of memory they are kept at half their size, or a quarter.
    int PictureHalvings() const;

    Engine& GetEngine() const { return m_engine; }
    // The atlas of all pictures. It opens the screen when it is first asked for.
    Atlas& GetAtlas();
    TextPainter& GetText() { return *m_text; }
    PictureCache& GetPictureCache() { return *m_pictureCache; }
    std::shared_ptr<Sprite> Placeholder();
    // A soft white disc, for particles without a picture.
    const Sprite& Spot();

    // Everything that is switched on and may be seen adds itself here.
    void Add(Camera& camera);
    void Add(Canvas& canvas) { m_canvases.push_back(&canvas); }
    void Add(Renderer& renderer) { m_renderers.push_back(&renderer); }
    void Remove(Camera& camera);
    void Remove(Canvas& canvas) { std::erase(m_canvases, &canvas); }
    void Remove(Renderer& renderer) { std::erase(m_renderers, &renderer); }
    void AddCover() { ++m_covers; }
    void RemoveCover() { --m_covers; }
    const std::vector<Camera*>& Cameras() const { return m_cameras; }

private:
    struct Pass;

    void Begin(const Pass& pass);
    // Draws what a camera sees, within the mask that `surroundings` has.
    void DrawCamera(Camera& camera, const DrawState& surroundings);
    void DrawOverlays();

    Engine& m_engine;
    std::unique_ptr<Atlas> m_atlas;
    std::unique_ptr<PictureCache> m_pictureCache;
    std::unique_ptr<TextPainter> m_text;
    std::unique_ptr<DrawList> m_list;
    std::shared_ptr<Sprite> m_placeholder;
    std::unique_ptr<Sprite> m_spot;
    std::unique_ptr<CameraView> m_view;
    int m_covers = 0;
    SceneLight m_light;
    Random m_effectsRandom{1};
    const Pass* m_pass = nullptr;  // the pass whose triangles are being collected
    std::vector<Camera*> m_cameras;
    std::vector<Camera*> m_widgetCameras;
    std::vector<Canvas*> m_canvases;
    std::vector<Renderer*> m_renderers;
};

}  // namespace engine
