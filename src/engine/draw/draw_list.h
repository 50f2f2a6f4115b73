#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/pictures/shape.h"

namespace engine {

class Atlas;
class GraphicsThread;

// What a triangle does with the stencil buffer, whose lower half counts nested widget masks, and whose highest bit is the mask of the
// world.
enum class StencilUse : std::uint8_t { None, Raise, Lower, WriteWorldMask, InsideWorldMask, OutsideWorldMask };

// How triangles are drawn. Neighbours of equal state and page go out in one call.
struct DrawState {
    bool blends = true;
    bool testsDepth = false;
    bool writesDepth = false;
    bool showsColour = true;
    bool cutsOut = false;  // leaves out what is nearly clear
    bool isGrey = false;   // draws everything without colours
    StencilUse stencil = StencilUse::None;
    std::uint8_t maskDepth = 0;  // how many widget masks lie round the triangles
    bool hasScissor = false;
    int scissor[4] = {0, 0, 0, 0};  // x, y, width, height in pixels

    friend bool operator==(const DrawState&, const DrawState&) = default;
};

// Where pixels lie in the world: a point of the world, times the scale, plus the offset, is a point of the screen in pixels.
struct PixelGrid {
    glm::vec2 scale{1};
    glm::vec2 offset{0};
};

// Collects the triangles of a frame, in their order, and hands them to the graphics library in as few calls as it can.
class DrawList {
public:
    explicit DrawList(GraphicsThread& graphics);
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;
    ~DrawList();

    // Sets how everything that follows is drawn.
    void SetState(const DrawState& state) { m_state = state; }
    const DrawState& State() const { return m_state; }

    // Where the screen's pixels lie in the world, for views that look straight at it: things at rest are put exactly on
    // them and are as sharp as they were drawn.
    void SetPixelGrid(std::optional<PixelGrid> grid) { m_grid = grid; }

    // Moves the shape to the world and colours it. Additive surfaces brighten what lies behind them.
    void Add(const Shape& shape, const glm::mat4& toWorld, const Colour& tint, bool isAdditive = false, bool isAtRest = false);
    // Room for triangles in the world's space whose colours are already multiplied by their opacity.
    struct Room {
        Vertex* vertices;
        std::uint32_t* indices;
        std::uint32_t firstVertex;
    };
    Room Reserve(int vertexCount, int indexCount, int page);

    // Draws everything as seen through the matrix, and empties the list.
    void Flush(const glm::mat4& viewProjection, const Atlas& atlas);

    // What is flushed between BeginMultisampling and EndMultisampling has soft edges, where the renderer can afford them; see
    // MultisampleSheet.
    bool CanMultisample(glm::ivec2 screenSize) const;
    void BeginMultisampling(glm::ivec2 screenSize);
    void EndMultisampling();

    void BeginFrame();
    // How many draw calls and triangles the frame has taken so far.
    int DrawCalls() const { return m_drawCalls; }
    int Triangles() const { return m_triangles; }

private:
    struct Batch {
        DrawState state;
        int page;      // the atlas' page with the pictures
        bool isSolid;  // nothing is seen through the colours
        std::uint32_t firstIndex;
        std::uint32_t indexCount;
    };

    // Collected triangles. The vectors only grow: filling new items first would take as long as writing them.
    struct Collection {
        std::vector<Vertex> vertices;
        std::vector<std::uint32_t> indices;
        std::size_t vertexCount = 0;
        std::size_t indexCount = 0;
    };

    class Device;

    void Count(int page, bool isSolid, std::size_t indexCount, std::size_t firstIndex);
    Room MakeRoom(std::size_t vertexCount, std::size_t indexCount);
    Collection TakeDrawn();
    void GiveBack(Collection drawn);

    DrawState m_state;
    std::vector<Batch> m_batches;
    Collection m_collected;
    int m_drawCalls = 0;
    int m_triangles = 0;

    std::optional<PixelGrid> m_grid;

    GraphicsThread& m_graphics;
    std::unique_ptr<Device> m_device;  // only the graphics thread touches it
    std::string m_renderer;            // the name of the device's renderer
    // Collections that have been drawn, kept to use their memory again: allocating that much would take longer than filling it.
    std::mutex m_drawnLock;
    std::vector<Collection> m_drawn;
};

}  // namespace engine
