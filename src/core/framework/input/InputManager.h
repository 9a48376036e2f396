#pragma once

// Keeps the world from acting on a touch that a button or layer already consumed. The flag lasts one frame: the
// interface sets it in its step, and the world camera reads and clears it in its late step.
class InputManager {
 public:
  static InputManager& Instance() {
    static InputManager s_Instance;
    return s_Instance;
  }
  void ConsumeInput() { m_InputConsumed = true; }
  void UnConsumeInput() { m_InputConsumed = false; }
  bool IsInputConsumed() const { return m_InputConsumed; }

 private:
  bool m_InputConsumed = false;
};
