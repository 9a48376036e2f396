#pragma once
#include <cstdint>
#include <type_traits>

// What can vanish while others still point at it: scene objects and their components. A Ref to a destroyed one tests as
// absent at once, everywhere, even while its last code is still running.
class Referable {
 public:
  Referable();
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;
  virtual ~Referable();

  // False from the moment it was destroyed.
  bool IsAlive() const { return s_generations[m_slot] == m_generation; }

 protected:
  // Makes every Ref to this absent.
  void Vanish();

 private:
  template <class T>
  friend class Ref;
  static uint32_t* s_generations;  // one for each slot
  uint32_t m_slot, m_generation;
};

// A reference that knows whether its target still exists. Keep these across frames, never raw pointers.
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
  requires std::is_convertible_v<Derived*, T*> Ref(const Ref<Derived>& other) : Ref(static_cast<T*>(other.Get())) {}

  T* Get() const { return m_target && Referable::s_generations[m_slot] == m_generation ? m_target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }

  // Absent references are equal, whatever they once meant.
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

 private:
  T* m_target = nullptr;
  uint32_t m_slot = 0, m_generation = 0;
};

// A call of an object's operation, for those who may call later: nothing happens once the object is gone, and the
// answer is an empty one.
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
