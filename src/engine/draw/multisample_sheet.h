#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <string_view>

namespace engine {

// A picture as large as the screen with four samples to a pixel, which softens every edge that is drawn on it.
class MultisampleSheet {
public:
    MultisampleSheet() = default;
    MultisampleSheet(const MultisampleSheet&) = delete;
    MultisampleSheet& operator=(const MultisampleSheet&) = delete;
    ~MultisampleSheet() { Release(); }

    // Whether a screen of that size gets soft edges from the renderer of that name. A phone's chip gives them to any; a software renderer
    // can afford them in a small window only, and seams have to do on a larger screen.
    static bool Suits(glm::ivec2 screenSize, std::string_view renderer);

    // The texture that holds the merged picture. OpenGL ES lets the program choose a texture's name; the atlas' pages have those above.
    static constexpr unsigned k_texture = 1;

    // Has the graphics chip merge the samples by itself, if it can. Most phones' chips do, and the samples, four times as much as the
    // picture, never go to memory. Some drivers only say so: `drawSlope` draws a slanted edge on a small sheet, which has to come out soft.
    void TryChip(const std::function<void()>& drawSlope);

    // Lets go of a sheet that hasn't been used for a while: it is large.
    void BeginFrame();
    // What is drawn between Begin and End goes on the sheet, and at the end from there to the screen. On a device that can't hold a
    // sheet of this size it goes straight to the screen.
    void Begin(glm::ivec2 screenSize);
    void End();

private:
    void Make(glm::ivec2 size);
    // False when the device refuses the sheet.
    bool TryMake(glm::ivec2 size);
    void Release();

    glm::ivec2 m_size{0};
    int m_framesUnused = 0;
    int m_screen = 0;  // the framebuffer that was bound before Begin, and gets the picture in the end
    // The driver's functions for samples that the chip merges; absent where the samples are stored, and merged by a copy.
    void (*m_storeOnChip)(unsigned target, int samples, unsigned format, int width, int height) = nullptr;
    void (*m_attachOnChip)(unsigned target, unsigned place, unsigned kind, unsigned texture, int level, int samples) = nullptr;
    // The samples are merged in a picture of their own format, which the screen need not have.
    unsigned m_sampled = 0, m_merged = 0;
    unsigned m_stores[2] = {};
};

}  // namespace engine
