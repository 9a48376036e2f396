/*
 * Pushes SDL events into the queue and checks what Window::ReadEvents() makes of them: touches in
 * Input, and the swap interval of the GL context. A window must be open first, because
 * sendWindowEvent() takes the window id from the current GL context. The tests are skipped where
 * no window can be opened.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/app/Window.h"
#include "engine/input/Input.h"

namespace {

void sendWindowEvent(SDL_WindowEventID kind) {
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.windowID = SDL_GetWindowID(SDL_GL_GetCurrentWindow());
  event.window.event = uint8_t(kind);
  SDL_PushEvent(&event);
}

TEST(Window, ADragEndsWhenAnotherWindowTakesTheFocus) {
  Window window;
  std::string error;
  if (!window.Open(640, 400, true, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
  SDL_Event press{};
  press.type = SDL_MOUSEBUTTONDOWN;
  press.button.button = SDL_BUTTON_LEFT;
  SDL_PushEvent(&press);
  window.ReadEvents();
  Input::BeginFrame();
  EXPECT_EQ(Input::GetTouches().size(), 1);
  // The release of the button may go to the other window, so the touch has to vanish here, without
  // a frame that reports it as ended.
  sendWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
  window.ReadEvents();
  Input::BeginFrame();
  EXPECT_TRUE(Input::GetTouches().empty());
}

// Some desktops delay the frames of a covered window, and a game that waits for them stands still.
TEST(Window, WaitsForTheDisplayOnlyWhileItHasTheFocus) {
  // SDL reads this variable when it starts its video system, so it must be set before Open().
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window window;
  std::string error;
  if (!window.Open(640, 400, false, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
  const auto hasVsyncAfter = [&](SDL_WindowEventID kind) {
    sendWindowEvent(kind);
    window.ReadEvents();
    // An interval of 0 means that a buffer swap does not wait for the display.
    return SDL_GL_GetSwapInterval() != 0;
  };
  EXPECT_TRUE(hasVsyncAfter(SDL_WINDOWEVENT_FOCUS_GAINED));
  EXPECT_FALSE(hasVsyncAfter(SDL_WINDOWEVENT_FOCUS_LOST));
  SDL_Event motion{};
  motion.type = SDL_MOUSEMOTION;
  SDL_PushEvent(&motion);
  EXPECT_FALSE(hasVsyncAfter(SDL_WINDOWEVENT_EXPOSED)) << "a mouse that passes over it changes nothing";
  EXPECT_TRUE(hasVsyncAfter(SDL_WINDOWEVENT_FOCUS_GAINED));
}

}  // namespace
