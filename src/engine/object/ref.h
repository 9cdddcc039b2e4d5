#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

namespace engine {

class Tracked;

// Thrown where code uses a Ref whose target is gone, or that never had one.
class DeadReference : public std::logic_error {
 public:
  explicit DeadReference(const char* type);
};

// What a target and its Refs share. Refs may be copied and dropped on any thread, their target is
// for the main thread only.
struct Life {
  Tracked* target;
  std::atomic<uint32_t> refs;
};

// Whatever can be remembered across frames: objects, components, assets.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) {}
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked() { EmptyRefs(); }

  // How many Refs hold on to this.
  uint32_t RefCount() const;

 protected:
  // From here on every Ref to this reads as empty.
  void EmptyRefs();

 private:
  template <class T>
  friend class Ref;
  static void Release(Life* life);
  Life* ShareLife();

  Life* life_ = nullptr;
  bool gone_ = false;
};

// Remembers a Tracked across frames. Reads as empty once the target is gone.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) { Point(target); }
  Ref(T& target) { Point(&target); }
  Ref(const Ref& other) { Take(other.life_, other.pointer_); }
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other) {
    Take(other.life_, other.pointer_);
  }
  Ref(Ref&& other) noexcept : life_(other.life_), pointer_(other.pointer_) { other.life_ = nullptr; }
  Ref& operator=(Ref other) noexcept {
    std::swap(life_, other.life_);
    std::swap(pointer_, other.pointer_);
    return *this;
  }
  ~Ref() {
    if (life_) Tracked::Release(life_);
  }

  // The target, or none.
  T* Get() const { return life_ && life_->target ? pointer_ : nullptr; }
  explicit operator bool() const { return life_ && life_->target; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = Get()) return *target;
    throw DeadReference(typeid(T).name());
  }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  // The same target, also when it is gone: for keys in maps and sets.
  bool SameAs(const Ref& other) const { return life_ == other.life_; }
  const void* Identity() const { return life_; }

 private:
  template <class U>
  friend class Ref;

  void Point(T* target) {
    if (!target) return;
    life_ = const_cast<std::remove_const_t<T>*>(target)->Tracked::ShareLife();
    pointer_ = target;
  }
  void Take(Life* life, T* pointer) {
    if (!life) return;
    life->refs.fetch_add(1, std::memory_order_relaxed);
    life_ = life;
    pointer_ = pointer;
  }

  Life* life_ = nullptr;
  T* pointer_ = nullptr;
};

}  // namespace engine
