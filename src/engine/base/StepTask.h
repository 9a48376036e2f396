#pragma once
#include <coroutine>
#include <utility>

// A coroutine for long work that is spread over frames:
//
//   StepTask Forest::Plant() {
//     for (Tree& tree : m_trees) {
//       tree.Grow();
//       co_await NextFrame();
//     }
//   }
//
// Its owner calls Step once per frame. Destroying the task cancels the remaining work.
struct NextFrame : std::suspend_always {};

class StepTask {
 public:
  struct promise_type {
    StepTask get_return_object() { return StepTask(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { throw; }
  };

  StepTask() = default;
  StepTask(StepTask&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
  StepTask& operator=(StepTask&& other) noexcept {
    std::swap(m_handle, other.m_handle);
    return *this;
  }
  ~StepTask() {
    if (m_handle) m_handle.destroy();
  }

  // Resumes until the next co_await. Does nothing if the task is empty or finished.
  void Step() {
    if (IsRunning()) m_handle.resume();
  }
  bool IsRunning() const { return m_handle && !m_handle.done(); }

 private:
  using Handle = std::coroutine_handle<promise_type>;
  explicit StepTask(Handle handle) : m_handle(handle) {}
  Handle m_handle;
};
