#pragma once
#include <cstdint>
#include <type_traits>

// The base class of scene objects and components, which may be destroyed while others still refer to them. All Refs to
// a destroyed object are null at once, even while the object's own code is still running.
class Referable {
 public:
  Referable();
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;
  virtual ~Referable();

  // False as soon as the object has been destroyed, even if its memory has not been freed yet.
  bool IsAlive() const { return s_generations[m_slot] == m_generation; }

 protected:
  // Makes every Ref to this object null.
  void Invalidate();

 private:
  template <class T>
  friend class Ref;
  static uint32_t* s_generations;  // by slot
  uint32_t m_slot, m_generation;
};

// A weak reference, which becomes null when its target is destroyed. Use it, and not a raw pointer, for everything that
// is kept beyond the current call.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (!target || !target->IsAlive()) return;
    m_target = target, m_slot = target->m_slot, m_generation = target->m_generation;
  }
  template <class Derived>
    requires std::is_convertible_v<Derived*, T*>
  Ref(const Ref<Derived>& other) : Ref(static_cast<T*>(other.Get())) {}

  T* Get() const { return m_target && Referable::s_generations[m_slot] == m_generation ? m_target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }

  // All null references are equal, whatever they referred to before.
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

 private:
  T* m_target = nullptr;
  uint32_t m_slot = 0, m_generation = 0;
};

// Wraps a method of an object in a callback that may outlive the object. After the object's destruction, the callback
// does nothing and returns a default value.
template <class T, class Owner, class Result, class... Arguments>
auto whileAlive(T* object, Result (Owner::*operation)(Arguments...)) {
  return [ref = Ref<T>(object), operation](Arguments... arguments) -> Result {
    return ref ? (ref.Get()->*operation)(arguments...) : Result();
  };
}
template <class T, class Owner, class Result, class... Arguments>
auto whileAlive(T* object, Result (Owner::*operation)(Arguments...) const) {
  return [ref = Ref<T>(object), operation](Arguments... arguments) -> Result {
    return ref ? (ref.Get()->*operation)(arguments...) : Result();
  };
}
