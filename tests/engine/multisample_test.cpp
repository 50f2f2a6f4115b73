#include <SDL_video.h>
#include <epoxy/gl.h>

#include "engine/draw/graphics_thread.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/picture_test.h"
#include "in_library.h"
#include "temp_folder.h"

namespace {

// A phone's graphics chip merges the samples of a picture by itself when the game turns to another one. This driver does so, or has a
// fault; the game's calls go through the functions below.
enum class Chip { Absent, Sound, WithoutFunctions, WithOneSample, ForgetsPicture, RefusesScreen };
Chip s_chip = Chip::Absent;
int s_merges = 0;
unsigned s_texture = 0;
glm::ivec2 s_size;
constexpr unsigned k_samples = 12345;  // the name of the renderbuffer that plays the chip's memory
decltype(epoxy_glBindFramebuffer) s_bind = nullptr;

void BindFramebuffer(unsigned target, unsigned picture) {
    int last = 0, drawn = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &last);
    if (last != 0) {
        glGetFramebufferAttachmentParameteriv(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME, &drawn);
    }
    if (drawn == k_samples && picture != static_cast<unsigned>(last)) {
        unsigned merged = 0;
        glGenFramebuffers(1, &merged);
        s_bind(GL_READ_FRAMEBUFFER, static_cast<unsigned>(last));
        s_bind(GL_DRAW_FRAMEBUFFER, merged);
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, s_texture, 0);
        glBlitFramebuffer(0, 0, s_size.x, s_size.y, 0, 0, s_size.x, s_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glDeleteFramebuffers(1, &merged);
        ++s_merges;
    }
    s_bind(target, picture);
}

void StoreOnChip(unsigned target, int samples, unsigned format, int width, int height) {
    glRenderbufferStorageMultisample(target, s_chip == Chip::WithOneSample ? 0 : samples, format, width, height);
    s_size = {width, height};
}

void AttachOnChip(unsigned target, unsigned place, unsigned kind, unsigned texture, int level, int samples) {
    if (s_chip == Chip::ForgetsPicture) return;
    if (s_chip == Chip::WithOneSample) return glFramebufferTexture2D(target, place, kind, texture, level);
    if (s_chip == Chip::RefusesScreen && s_size.x >= 100) return glEnable(GL_NONE);  // an error
    s_texture = texture;
    glBindRenderbuffer(GL_RENDERBUFFER, k_samples);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, s_size.x, s_size.y);
    glFramebufferRenderbuffer(target, place, GL_RENDERBUFFER, k_samples);
}

}  // namespace

bool epoxy_has_gl_extension(const char* name) {
    if (name == std::string_view("GL_EXT_multisampled_render_to_texture")) return s_chip != Chip::Absent;
    return InLibrary(epoxy_has_gl_extension, "epoxy_has_gl_extension")(name);
}

void* SDL_GL_GetProcAddress(const char* name) {
    const bool isStore = name == std::string_view("glRenderbufferStorageMultisampleEXT");
    if (!isStore && name != std::string_view("glFramebufferTexture2DMultisampleEXT")) {
        return InLibrary(SDL_GL_GetProcAddress, "SDL_GL_GetProcAddress")(name);
    }
    if (s_chip == Chip::WithoutFunctions) return nullptr;
    return isStore ? reinterpret_cast<void*>(StoreOnChip) : reinterpret_cast<void*>(AttachOnChip);
}

namespace engine {
namespace {

TEST(MultisampleSheet, GivesTheSameSoftEdgesWhetherTheChipMergesTheSamplesOrFails) {
    const auto draw = [](Chip chip) {
        const TempFolder folder;
        Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true, .width = 100, .height = 100});
        engine.GetScreen().Open();
        engine.GetScreen().Graphics().Run([&] {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);  // from the first call on, the library's function is known
            s_bind = std::exchange(epoxy_glBindFramebuffer, BindFramebuffer);
            s_chip = chip;
            s_merges = 0;
        });
        engine.Quality().antiAliasing = 4;
        engine.GetStage().Create("Camera").Add<Camera>().Object().SetLocalPosition({0, 0, -10});
        auto& box = engine.GetStage().Create("Box").Add<MeshRenderer>();
        box.Object().SetEuler({0, 0, 20});
        box.SetMesh(Mesh::Cube());
        for (const glm::ivec2 size :
             {glm::ivec2(100, 100), glm::ivec2(60, 80), glm::ivec2(100, 100)}) {  // the phone is folded and unfolded
            engine.GetScreen().SetSize(size);
            engine.GetDrawing().DrawFrame();
        }
        const Pixels picture = engine.GetScreen().Read();
        engine.GetScreen().Graphics().Run([] { epoxy_glBindFramebuffer = s_bind; });
        return picture.data;
    };
    const auto expected = draw(Chip::Absent);
    const auto isMixed = [](std::uint32_t pixel) { return (pixel & 0xFF) % 255 != 0; };
    EXPECT_GT(std::ranges::count_if(expected, isMixed), 20);
    EXPECT_TRUE(draw(Chip::Sound) == expected);
    EXPECT_GT(s_merges, 0);
    for (const Chip chip : {Chip::WithoutFunctions, Chip::WithOneSample, Chip::ForgetsPicture, Chip::RefusesScreen}) {
        EXPECT_TRUE(draw(chip) == expected) << static_cast<int>(chip);
    }
    s_chip = Chip::Absent;
}

}  // namespace
}  // namespace engine
