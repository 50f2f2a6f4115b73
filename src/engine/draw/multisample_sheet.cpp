#include "engine/draw/multisample_sheet.h"

#include <algorithm>
#include <epoxy/gl.h>

namespace engine {

bool MultisampleSheet::Suits(glm::ivec2 screenSize, std::string_view renderer) {
    constexpr std::string_view k_software[] = {"llvmpipe", "softpipe", "SwiftShader"};
    const bool isSoftware = std::ranges::any_of(k_software, [&](std::string_view name) { return renderer.find(name) != renderer.npos; });
    return !isSoftware || screenSize.x * screenSize.y <= 640 * 1140;
}

void MultisampleSheet::BeginFrame() {
    constexpr int k_most = 60;
    if (++m_framesUnused > k_most) Release();
}

void MultisampleSheet::Begin(glm::ivec2 screenSize) {
    m_framesUnused = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_screen);
    if (screenSize != m_size) Make(screenSize);
    if (m_sampled != 0) glBindFramebuffer(GL_FRAMEBUFFER, m_sampled);
}

void MultisampleSheet::End() {
    if (m_sampled == 0) return;
    const auto copy = [this](unsigned from, unsigned to) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    };
    // depth and stencil are needed no more; a phone's chip would write them to memory
    constexpr unsigned k_done = GL_DEPTH_STENCIL_ATTACHMENT;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &k_done);
    glDisable(GL_SCISSOR_TEST);
    copy(m_sampled, m_merged);
    copy(m_merged, static_cast<unsigned>(m_screen));
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(m_screen));
}

void MultisampleSheet::Make(glm::ivec2 size) {
    constexpr int k_samples = 4;  // every device with OpenGL ES 3 can take as many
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
    for (const unsigned picture : {m_sampled, m_merged}) {
        glBindFramebuffer(GL_FRAMEBUFFER, picture);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) continue;
        Release();  // hard edges are better than no picture
        m_size = size;
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(m_screen));
        return;
    }
}

void MultisampleSheet::Release() {
    m_size = {};
    if (m_sampled == 0) return;
    glDeleteFramebuffers(1, &m_sampled);
    glDeleteFramebuffers(1, &m_merged);
    glDeleteRenderbuffers(3, m_stores);
    m_sampled = 0;
}

}  // namespace engine
