#pragma once
#include <string>

struct SDL_Window;

// The window of the game, or a picture of the same size that nobody sees. It hands fingers, mouse and keys on to Input
// and notes when the program is hidden, shown again, or asked to end (by its window, Ctrl-C, a terminate signal or a
// hang-up).
class Window {
 public:
  Window() = default;
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  // Without pictures only the wish to end is heard. False, with a reason, when the machine cannot draw.
  bool Open(int width, int height, bool headless, bool pictures, std::string& error);

  // A message box that waits for the player. Without a display nothing happens.
  static void ShowError(const std::string& message);

  void ReadEvents();
  void WaitForEvent();
  // It asks to keep its size, but some desktops give it another.
  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }
  bool IsHidden() const { return m_isHidden; }
  bool IsClosing() const { return m_isClosing; }

  // Shows what was drawn. Finishing waits until the card is done with it.
  void Show();
  void Finish();

 private:
  SDL_Window* m_window = nullptr;
  void* m_context = nullptr;
  int m_width = 0, m_height = 0;
  bool m_isHidden = false, m_isClosing = false;
};
