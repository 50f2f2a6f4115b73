/*
 * Owns a framebuffer with multisampled colour and depth-stencil buffers. Draw between Begin and
 * End; End resolves the samples into the same place on the screen and leaves the screen bound. All
 * of it, the destructor included, needs the current OpenGL context.
 */
#include "engine/draw/smooth_target.h"

#include <epoxy/gl.h>

namespace engine {

SmoothTarget::SmoothTarget(glm::ivec2 size, int samples) : m_size(size), m_samples(samples) {
    int most = 0, opacityBits = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // It can only be brought to a screen of the same form.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_BACK, GL_FRAMEBUFFER_ATTACHMENT_ALPHA_SIZE, &opacityBits);
    const auto makeBuffer = [&](unsigned& buffer, unsigned format, unsigned place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        // The count is held to what the driver allows, while m_samples keeps the number asked for.
        // Fits therefore still matches a request for 8 where 4 is the most.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples, most), format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    makeBuffer(m_colour, opacityBits ? GL_RGBA8 : GL_RGB8, GL_COLOR_ATTACHMENT0);
    makeBuffer(m_depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

SmoothTarget::~SmoothTarget() {
    glDeleteFramebuffers(1, &m_frame);
    glDeleteRenderbuffers(1, &m_colour);
    glDeleteRenderbuffers(1, &m_depth);
}

void SmoothTarget::Begin() { glBindFramebuffer(GL_FRAMEBUFFER, m_frame); }

void SmoothTarget::End(glm::ivec2 corner, glm::ivec2 size) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The scissor would clip the blit. It stays off afterwards.
    glDisable(GL_SCISSOR_TEST);
    const glm::ivec2 end = corner + size;
    // Resolving samples allows no scaling, so both rectangles are the same.
    glBlitFramebuffer(corner.x, corner.y, end.x, end.y, corner.x, corner.y, end.x, end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

}  // namespace engine
