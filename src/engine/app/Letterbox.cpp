#include "engine/app/Letterbox.h"

#include <epoxy/gl.h>

void centreFrameInWindow(int width, int frameHeight, int windowHeight) {
  const bool wasScissoring = glIsEnabled(GL_SCISSOR_TEST);
  glDisable(GL_SCISSOR_TEST);

  // The source and destination of a blit must not overlap, so the frame is copied to a renderbuffer first.
  GLuint renderbuffer = 0, framebuffer = 0;
  glGenRenderbuffers(1, &renderbuffer);
  glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, frameHeight);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, renderbuffer);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, frameHeight, 0, 0, width, frameHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);

  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  const GLfloat black[] = {0, 0, 0, 1};
  glClearBufferfv(GL_COLOR, 0, black);
  const int bar = (windowHeight - frameHeight) / 2;
  glBlitFramebuffer(0, 0, width, frameHeight, 0, bar, width, bar + frameHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);

  glDeleteFramebuffers(1, &framebuffer);
  glDeleteRenderbuffers(1, &renderbuffer);
  if (wasScissoring) glEnable(GL_SCISSOR_TEST);
}
