#include "engine/draw/multisample_sheet.h"

#include <epoxy/gl.h>

namespace engine {

void MultisampleSheet::Begin(glm::ivec2 screenSize) {
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_screen);
    if (screenSize != m_size) Make(screenSize);
    glBindFramebuffer(GL_FRAMEBUFFER, m_sampled);
}

void MultisampleSheet::End() {
    const auto copy = [this](unsigned from, unsigned to) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    };
    glDisable(GL_SCISSOR_TEST);
    copy(m_sampled, m_merged);
    copy(m_merged, static_cast<unsigned>(m_screen));
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(m_screen));
}

void MultisampleSheet::Make(glm::ivec2 size) {
    constexpr int k_samples = 4;  // every OpenGL ES 3 has these
    Release();
    m_size = size;
    glGenFramebuffers(1, &m_sampled);
    glGenFramebuffers(1, &m_merged);
    glGenRenderbuffers(3, m_stores);
    const auto attach = [&](unsigned picture, unsigned store, int samples, unsigned format, unsigned place) {
        glBindFramebuffer(GL_FRAMEBUFFER, picture);
        glBindRenderbuffer(GL_RENDERBUFFER, store);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, store);
    };
    attach(m_sampled, m_stores[0], k_samples, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(m_sampled, m_stores[1], k_samples, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    attach(m_merged, m_stores[2], 0, GL_RGBA8, GL_COLOR_ATTACHMENT0);
}

void MultisampleSheet::Release() {
    if (m_sampled == 0) return;
    glDeleteFramebuffers(1, &m_sampled);
    glDeleteFramebuffers(1, &m_merged);
    glDeleteRenderbuffers(3, m_stores);
}

}  // namespace engine
