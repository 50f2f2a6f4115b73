#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <span>
#include <vector>

#include "engine/draw/shape.h"

namespace engine {

class Material;

// The stencil buffer's lower half counts nested widget masks, its highest bit is the mask of the world.
enum class StencilUse : std::uint8_t { None, Raise, Lower, WriteWorldMask, InsideWorldMask, OutsideWorldMask };

// How triangles are drawn. Neighbours of equal state go out in one call.
struct DrawState {
    bool blends = true;
    bool testsDepth = false;
    bool writesDepth = false;
    bool showsColour = true;
    StencilUse stencil = StencilUse::None;
    std::uint8_t maskDepth = 0;     // of widget masks round it
    int scissor[4] = {0, 0, 0, 0};  // x, y, width, height in pixels; all when the width is 0

    friend bool operator==(const DrawState&, const DrawState&) = default;
};

// Collects the triangles of a frame, in their order, and hands them to the graphics library in as few calls as it can.
class DrawList {
public:
    DrawList();
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;
    ~DrawList();

    // What follows is drawn like this.
    void SetState(const DrawState& state) { m_state = state; }
    const DrawState& State() const { return m_state; }

    // Moves the shape to the world and colours it. Additive surfaces brighten what lies behind them.
    void Add(const Shape& shape, const glm::mat4& toWorld, const Colour& tint, bool isAdditive = false);
    // Room for triangles in the world's space whose colours are already multiplied by their opacity.
    struct Room {
        Vertex* vertices;
        std::uint32_t* indices;
        std::uint32_t firstVertex;
    };
    Room Reserve(int vertexCount, int indexCount, std::uint32_t pages);

    // Draws everything as seen through the matrix, and empties the list.
    void Flush(const glm::mat4& viewProjection, unsigned atlasTexture);

    std::uint32_t UsedPages() const { return m_pages; }
    void BeginFrame();
    // Of the frame so far.
    int DrawCalls() const { return m_drawCalls; }
    int Triangles() const { return m_triangles; }

private:
    struct Batch {
        DrawState state;
        std::uint32_t firstIndex;
        std::uint32_t indexCount;
    };

    void Apply(const DrawState& state, const DrawState* before);

    DrawState m_state;
    std::vector<Batch> m_batches;
    std::vector<Vertex> m_vertices;
    std::vector<std::uint32_t> m_indices;
    std::uint32_t m_pages = 0;
    int m_drawCalls = 0;
    int m_triangles = 0;

    unsigned m_program = 0;
    int m_matrixPlace = 0;
    unsigned m_array = 0;
    unsigned m_vertexBuffer = 0;
    unsigned m_indexBuffer = 0;
};

}  // namespace engine
