#include "engine/draw/enlarged_screen.h"

#include <epoxy/gl.h>

#include "engine/app/screen.h"
#include "engine/draw/graphics_thread.h"

namespace engine {

EnlargedScreen::EnlargedScreen(Screen& screen, int scale)
    : m_screen(screen), m_size(screen.m_size), m_notchMin(screen.m_notchMin), m_notchMax(screen.m_notchMax) {
    screen.Open();
    Resize(scale * m_size, scale * m_notchMin, scale * m_notchMax);
    screen.Graphics().Run([this, size = screen.m_size] {
        glGenFramebuffers(1, &m_picture);
        glGenRenderbuffers(2, m_stores);
        glBindFramebuffer(GL_FRAMEBUFFER, m_picture);
        const auto attach = [size](unsigned store, unsigned format, unsigned place) {
            glBindRenderbuffer(GL_RENDERBUFFER, store);
            glRenderbufferStorage(GL_RENDERBUFFER, format, size.x, size.y);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, store);
        };
        attach(m_stores[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
        attach(m_stores[1], GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    });
}

EnlargedScreen::~EnlargedScreen() {
    Resize(m_size, m_notchMin, m_notchMax);
    m_screen.Graphics().Run([this] {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glDeleteFramebuffers(1, &m_picture);
        glDeleteRenderbuffers(2, m_stores);
    });
}

void EnlargedScreen::Resize(glm::ivec2 size, glm::ivec2 notchMin, glm::ivec2 notchMax) {
    m_screen.m_size = size;
    m_screen.m_notchMin = notchMin;
    m_screen.m_notchMax = notchMax;
}

}  // namespace engine
