#include "engine/app/Window.h"

#include <SDL.h>
#include <algorithm>
#include <cctype>
#include <cmath>
#include <csignal>
#include <epoxy/gl.h>
#include <tuple>
#include <vector>

#include "engine/app/Device.h"
#include "engine/app/Letterbox.h"
#include "engine/drawing/textures/Png.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"

namespace {

volatile std::sig_atomic_t s_hasHungUp = false;

// SDL turns SIGINT and SIGTERM into a quit event, but not SIGHUP, which is sent when the terminal closes.
void listenForHangUp() {
  const auto before = std::signal(SIGHUP, [](int) { s_hasHungUp = true; });
  if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started with nohup
}

constexpr SDL_Point kDefaultSize{1280, 720}, kSmallestSize{640, 400};  // in points
constexpr double kSlowSwap = .1;                                       // seconds

// The largest window with the display's shape that leaves a margin on the desktop. The interface keeps the layout that
// it chooses for the first window, so another shape would leave black bars in full screen.
std::pair<int, int> sizeForDisplay() {
  SDL_Rect display, desktop;
  if (SDL_GetDisplayBounds(0, &display) != 0 || SDL_GetDisplayUsableBounds(0, &desktop) != 0)
    return {kDefaultSize.x, kDefaultSize.y};
  constexpr float kDesktopFraction = .85f;
  const float aspect = std::max(float(display.w) / float(display.h), Device::GetNarrowestAspect());
  const float height = kDesktopFraction * std::min(float(desktop.h), float(desktop.w) / aspect);
  const int rows = std::max(int(height), kSmallestSize.y);
  return {int(std::ceil(float(rows) * aspect)), rows};
}

// Returns a key's name for Input. Letters are lower case, both Ctrl keys have one name, and a phone's back key is
// Escape.
std::string keyName(SDL_Keycode key) {
  switch (key) {
    case SDLK_LCTRL:
    case SDLK_RCTRL:
      return "Ctrl";
    case SDLK_AC_BACK:
      return "Escape";
    case SDLK_KP_ENTER:
      return "Return";
    default:
      break;
  }
  std::string name = SDL_GetKeyName(key);
  if (name.size() == 1) name[0] = char(std::tolower(uint8_t(name[0])));
  return name;
}

int buttonNumber(uint8_t button) {
  if (button == SDL_BUTTON_LEFT) return 0;
  if (button == SDL_BUTTON_RIGHT) return 1;
  return button;
}

}  // namespace

Window::~Window() {
  if (m_context) SDL_GL_DeleteContext(m_context);
  if (m_window) SDL_DestroyWindow(m_window);
  SDL_Quit();
}

bool Window::Open(int width, int height, bool headless, bool draws, std::string& error) {
  const auto fails = [&] {
    error = SDL_GetError();
    return false;
  };
  m_isHeadless = headless;
  m_width = width > 0 ? width : kDefaultSize.x;
  m_height = height > 0 ? height : kDefaultSize.y;
  FitView();
  SDL_SetMainReady();
  listenForHangUp();
  if (!draws) return SDL_Init(SDL_INIT_EVENTS) == 0 || fails();

  if (headless) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // KDE would drop all desktop effects meanwhile
  if (SDL_Init(SDL_INIT_VIDEO)) return fails();
  if (!headless && !SDL_getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
    error = "there is no display; --headless draws without one";  // rather than running invisibly
    return false;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  if (width <= 0 && !headless) std::tie(m_width, m_height) = sizeForDisplay();
  if (!Create(m_width, m_height, SDL_WINDOW_ALLOW_HIGHDPI)) return fails();
  m_context = SDL_GL_CreateContext(m_window);
  if (!m_context) {
    error = std::string("the graphics driver does not support OpenGL ES 3.0 (") + SDL_GetError() + ")";
    return false;
  }
  SDL_GL_SetSwapInterval(0);
  SetVsync(true);
  return true;
}

bool Window::Create(int width, int height, uint32_t flags) {
  m_window = SDL_CreateWindow("Tavrin", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | flags);
  if (!m_window) return false;
  SDL_SetWindowMinimumSize(m_window, std::min(kSmallestSize.x, width), std::min(kSmallestSize.y, height));
  FitView();
  return true;
}

// Whether a window has extra pixels is decided when it is created.
void Window::DropExtraPixels() {
  if (m_pixelsPerPoint == 1) return;
  SDL_Window* scaled = m_window;
  int width = 0, height = 0;
  SDL_GetWindowSize(scaled, &width, &height);
  if (!Create(width, height, 0)) {
    m_window = scaled;
    return;
  }
  SDL_GL_MakeCurrent(m_window, m_context);
  SDL_DestroyWindow(scaled);
}

void Window::ShowError(const std::string& message) {
  if (SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY"))
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Tavrin", message.c_str(), nullptr);
}

void Window::SetIcon(const std::string& pngPath) {
  PngImage icon;
  if (!m_window || m_isHeadless || !icon.Read(files::read(pngPath).value_or(""))) return;
  std::vector<uint32_t> topRowFirst;
  for (auto row = icon.pixels.end(); row != icon.pixels.begin(); row -= icon.width)
    topRowFirst.insert(topRowFirst.end(), row - icon.width, row);
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(topRowFirst.data(), icon.width, icon.height, 32,
                                                            icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(m_window, surface);
  SDL_FreeSurface(surface);
}

// ---- events ----

void Window::ReadEvents() {
  if (s_hasHungUp) m_isClosing = true;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_QUIT)
      m_isClosing = true;
    else if (event.type == SDL_WINDOWEVENT)
      OnWindowEvent(event);
    else if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
      ToggleFullScreen();
    else
      OnInputEvent(event);
  }
}

void Window::OnWindowEvent(const SDL_Event& event) {
  if (event.window.windowID != SDL_GetWindowID(m_window)) return;  // the window that DropExtraPixels has replaced
  switch (event.window.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      m_isHidden = true;
      break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
      m_isHidden = false;
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
      m_hasFocus = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
      if (!m_hasFocus) Input::CancelTouches();  // their release goes to the other window
      SetVsync(m_hasFocus);
      break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      FitView();
      break;
    default:
      break;
  }
}

void Window::OnInputEvent(const SDL_Event& event) {
  SetVsync(m_hasFocus);
  const int bottomBar = (m_height - m_viewHeight) / 2;
  const auto pixel = [&](int point) { return (float(point) + .5f) * m_pixelsPerPoint - .5f; };
  const auto inView = [&](int x, int y) { return Vector2(pixel(x), float(m_height - 1 - bottomBar) - pixel(y)); };
  const auto finger = [&](FingerTouch::Phase phase) {
    const SDL_TouchFingerEvent& touch = event.tfinger;
    Input::Touch(touch.fingerId, phase, {touch.x * float(m_width), (1 - touch.y) * float(m_height) - float(bottomBar)});
  };
  switch (event.type) {
    case SDL_FINGERDOWN:
      return finger(FingerTouch::eBegan);
    case SDL_FINGERMOTION:
      return finger(FingerTouch::eMoved);
    case SDL_FINGERUP:
      return finger(FingerTouch::eEnded);
    case SDL_MOUSEMOTION:
      return Input::MoveMouse(inView(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      Input::MoveMouse(inView(event.button.x, event.button.y));
      return Input::PressMouse(buttonNumber(event.button.button), event.type == SDL_MOUSEBUTTONDOWN);
    case SDL_MOUSEWHEEL:
      return Input::TurnWheel(event.wheel.preciseY);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return Input::PressKey(keyName(event.key.keysym.sym), event.type == SDL_KEYDOWN);
    case SDL_TEXTINPUT:
      return Input::TypeText(event.text.text);
    default:
      return;
  }
}

void Window::ToggleFullScreen() {
  const bool isFullScreen = SDL_GetWindowFlags(m_window) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(m_window, isFullScreen ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::FitView() {
  if (m_window) {
    int widthInPoints = 0;
    SDL_GetWindowSize(m_window, &widthInPoints, nullptr);
    SDL_GL_GetDrawableSize(m_window, &m_width, &m_height);
    m_pixelsPerPoint = float(m_width) / float(widthInPoints);
  }
  const int tallest = int(std::lround(float(m_width) / Device::GetNarrowestAspect()));
  m_viewHeight = m_isHeadless ? m_height : std::clamp(tallest, 1, m_height);
  Input::SetScreen(m_width, m_viewHeight);
}

// The timeout is needed because a SIGHUP does not end the wait.
void Window::WaitForEvent() { SDL_WaitEventTimeout(nullptr, 250); }

// ---- showing a frame ----

// Some desktops show a covered window only once a second. A swap that waits for that would stop the game, which has to
// go on in the background. Nothing tells whether a window is covered, so vsync is off while the window has no focus,
// and from a slow swap until the next input.
void Window::SetVsync(bool isOn) {
  if (m_isHeadless || isOn == m_hasVsync) return;
  m_hasVsync = isOn;
  SDL_GL_SetSwapInterval(isOn);
}

void Window::Present() {
  if (m_viewHeight < m_height) centreFrameInWindow(m_width, m_viewHeight, m_height);
  const uint64_t start = SDL_GetPerformanceCounter();
  SDL_GL_SwapWindow(m_window);
  const double took = double(SDL_GetPerformanceCounter() - start) / double(SDL_GetPerformanceFrequency());
  if (took > kSlowSwap) SetVsync(false);
}

void Window::WaitForGpu() { glFinish(); }

#ifdef __SANITIZE_ADDRESS__
// Graphics drivers leak a few bytes. Keeping them loaded until exit lets the leak checker tell their leaks from ours.
extern "C" int dlclose(void*) { return 0; }
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libEGL_mesa.so\nleak:libLLVM\n"; }
#endif
