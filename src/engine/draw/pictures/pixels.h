#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

typedef struct _cairo_surface cairo_surface_t;

namespace engine {

// An allocator that leaves new items uninitialised: pictures are large, and whoever makes one fills it.
template <class T>
struct UnfilledAllocator : std::allocator<T> {
    template <class U>
    struct rebind {
        using other = UnfilledAllocator<U>;
    };
    template <class U>
    void construct(U* place) {
        ::new (static_cast<void*>(place)) U;
    }
    template <class U, class... Args>
    void construct(U* place, Args&&... args) {
        ::new (static_cast<void*>(place)) U(std::forward<Args>(args)...);
    }
};

// A picture in memory, row by row from the top: red, green, blue and opacity, a byte each, the colours already
// multiplied by the opacity.
struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<std::uint32_t, UnfilledAllocator<std::uint32_t>> data;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), data(static_cast<std::size_t>(width) * height) {}
};

// A part of a picture, in pixels from its upper left corner.
struct PixelPart {
    int left = 0, top = 0, right = 0, bottom = 0;
};
// The part that isn't clear, with one clear pixel round it where there is one, so that its edge stays soft.
PixelPart VisiblePart(const Pixels& pixels);

// Reads a PNG picture; none when the bytes are none.
std::optional<Pixels> ReadPng(std::string_view bytes);
// Width and height as the file's first bytes tell them, without decoding it. None where that is no PNG file, or its end is missing.
std::optional<glm::ivec2> PngSize(std::string_view bytes);
// A picture from outside that claims to be wider or higher isn't read: a small file could take all memory.
constexpr int k_largestSideFromOutside = 4096;
// Reads a PNG or JPEG picture from outside. None for other bytes.
std::optional<Pixels> ReadPicture(std::string_view bytes, int largestSide = k_largestSideFromOutside);
bool WritePng(const Pixels& pixels, const std::string& path);
Pixels FromCairo(cairo_surface_t* surface);
// The picture in another size, smoothly resized.
Pixels Resize(const Pixels& pixels, int width, int height);

}  // namespace engine
