#pragma once

// Prevents the world from reacting to a touch that a button or menu layer has already handled. The flag lasts for one
// frame: the interface sets it in its step, and the world camera reads it and clears it in its late step.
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
