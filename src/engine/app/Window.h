#pragma once
#include <cstdint>
#include <string>

struct SDL_Window;
union SDL_Event;

// The game's window, or an off-screen surface. It forwards touch, mouse and keyboard events to Input, and tracks when
// the program is hidden, shown or asked to quit (close button, SIGINT, SIGTERM or SIGHUP). F11 toggles full screen.
//
// The game draws into the view, which is the whole window, or a letterboxed band when the window is too narrow. On a
// scaled desktop a window has more pixels than points. Sizes given to Open are in points, all others are in pixels.
class Window {
 public:
  Window() = default;
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  // A size of 0 fits the display. Without `draws` there is no OpenGL context and only quit events are handled. Returns
  // false and sets `error` on failure.
  bool Open(int width, int height, bool headless, bool draws, std::string& error);
  // Makes pixels as large as points, so that a software rasteriser has fewer of them to draw on a scaled desktop.
  void DropExtraPixels();
  void SetIcon(const std::string& pngPath);
  // A message box that waits for the player. Without a display nothing happens.
  static void ShowError(const std::string& message);

  void ReadEvents();
  void WaitForEvent();
  int GetWidth() const { return m_width; }  // of the view, in pixels
  int GetHeight() const { return m_viewHeight; }
  bool IsHidden() const { return m_isHidden; }
  bool IsClosing() const { return m_isClosing; }
  bool HasFocus() const { return m_hasFocus; }

  void Present();
  void WaitForGpu();

 private:
  bool Create(int width, int height, uint32_t flags);
  void SetVsync(bool isOn);
  void FitView();
  void OnWindowEvent(const SDL_Event& event);
  void OnInputEvent(const SDL_Event& event);
  void ToggleFullScreen();

  SDL_Window* m_window = nullptr;
  void* m_context = nullptr;
  int m_width = 0, m_height = 0, m_viewHeight = 0;
  float m_pixelsPerPoint = 1;
  bool m_isHeadless = false, m_isHidden = false, m_isClosing = false, m_hasFocus = true, m_hasVsync = false;
};
