#include "engine/app/Window.h"

#include <SDL.h>
#include <cctype>
#include <csignal>
#include <epoxy/gl.h>

#include "engine/input/Input.h"

namespace {

volatile std::sig_atomic_t s_hasHungUp = false;

// SDL turns the interrupt and terminate signals into a quit event, but not the end of the terminal.
void listenForHangUp() {
  const auto before = std::signal(SIGHUP, [](int) { s_hasHungUp = true; });
  if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started with nohup
}

// Letters in lower case, both Ctrl keys as one, and a phone's back key as Escape.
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
  return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : int(button);
}

}  // namespace

Window::~Window() {
  if (m_context) SDL_GL_DeleteContext(m_context);
  if (m_window) SDL_DestroyWindow(m_window);
  SDL_Quit();
}

bool Window::Open(int width, int height, bool headless, bool pictures, std::string& error) {
  const auto fails = [&] {
    error = SDL_GetError();
    return false;
  };
  m_width = width, m_height = height;
  Input::SetScreen(width, height);
  SDL_SetMainReady();
  listenForHangUp();
  if (!pictures) return SDL_Init(SDL_INIT_EVENTS) == 0 || fails();

  if (headless) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (SDL_Init(SDL_INIT_VIDEO)) return fails();
  if (!headless && !SDL_getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
    error = "there is no display; --headless draws without one";  // and not a game that nobody sees
    return false;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  m_window =
      SDL_CreateWindow("Tavrin", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_OPENGL);
  if (!m_window) return fails();
  m_context = SDL_GL_CreateContext(m_window);
  if (!m_context) return fails();
  SDL_GL_SetSwapInterval(headless ? 0 : 1);
  return true;
}

void Window::ShowError(const std::string& message) {
  if (SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY"))
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Tavrin", message.c_str(), nullptr);
}

void Window::ReadEvents() {
  if (s_hasHungUp) m_isClosing = true;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    const auto pixels = [&](int x, int y) { return Vector2(x, m_height - 1 - y); };
    const auto finger = [&](FingerTouch::Phase phase) {
      const SDL_TouchFingerEvent& touch = event.tfinger;
      Input::Touch(touch.fingerId, phase, {touch.x * float(m_width), (1 - touch.y) * float(m_height)});
    };
    switch (event.type) {
      case SDL_QUIT:
        m_isClosing = true;
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
          m_isHidden = true;
        if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN)
          m_isHidden = false;
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
          m_width = event.window.data1, m_height = event.window.data2;
          Input::SetScreen(m_width, m_height);
        }
        break;
      case SDL_FINGERDOWN:
        finger(FingerTouch::eBegan);
        break;
      case SDL_FINGERMOTION:
        finger(FingerTouch::eMoved);
        break;
      case SDL_FINGERUP:
        finger(FingerTouch::eEnded);
        break;
      case SDL_MOUSEMOTION:
        Input::MoveMouse(pixels(event.motion.x, event.motion.y));
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        Input::MoveMouse(pixels(event.button.x, event.button.y));
        Input::PressMouse(buttonNumber(event.button.button), event.type == SDL_MOUSEBUTTONDOWN);
        break;
      case SDL_MOUSEWHEEL:
        Input::TurnWheel(event.wheel.preciseY);
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        Input::PressKey(keyName(event.key.keysym.sym), event.type == SDL_KEYDOWN);
        break;
      case SDL_TEXTINPUT:
        Input::TypeText(event.text.text);
        break;
      default:
        break;
    }
  }
}

void Window::WaitForEvent() { SDL_WaitEventTimeout(nullptr, 250); }  // a signal does not wake it
void Window::Show() { SDL_GL_SwapWindow(m_window); }
void Window::Finish() { glFinish(); }

#ifdef __SANITIZE_ADDRESS__
// Graphics drivers lose a few bytes. They stay loaded to the very end, so that this can be told from losses of our own.
extern "C" int dlclose(void*) { return 0; }
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libEGL_mesa.so\nleak:libLLVM\n"; }
#endif
