#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <type_traits>

// A service of which the program has exactly one. It is created on first use and never destroyed, because services may
// call each other until the process ends.
//
//   class Economy : public Singleton<Economy> {
//     friend Singleton;
//     Economy();          // private
//   };
//
// A constructor may use other services, but not its own.
template <class T>
class Singleton {
 public:
  Singleton(const Singleton&) = delete;
  Singleton& operator=(const Singleton&) = delete;

  // Can be called from any thread. The service itself usually belongs to the main thread.
  static T& Instance() {
    T* existing = s_instance.load(std::memory_order_acquire);
    return existing ? *existing : CreateInstance();
  }

  // Whether the instance exists. Does not create it, so callers can check for an optional service.
  static bool IsInstanced() { return s_instance.load(std::memory_order_acquire) != nullptr; }

 protected:
  Singleton() = default;
  ~Singleton() = default;

 private:
  static T& CreateInstance() {
    static_assert(!std::is_default_constructible_v<T>,
                  "the class has at least one accesible ctor making it impossible to enforce singleton behaviour");
    std::lock_guard lock(s_initLock);
    if (!s_instance) s_instance.store(new T, std::memory_order_release);
    return *s_instance;
  }

  static inline std::atomic<T*> s_instance = nullptr;
  static inline std::mutex s_initLock;
};
