#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

// Callbacks with an identity. The frame clock and the event dispatchers replace and remove handlers by
// what they call, so two callbacks are equal when they name the same operation of the same object, or are
// copies of one function object:
//
//   TimeMan::callAfter(bind(&GameBoard::nextBoard), 1.0);   // again: replaces the pending call
//
// `bind` is a member of Object. A callback holds its owner strongly; `weak()` gives the same callback with a
// weak hold, which does nothing once the owner is gone. A function object has no owner: whatever it has
// captured stays held, also after `weak()`.

class Object;

// One operation of one object, not yet tied to the arguments it will be called with.
template <class C, class R, class... OpArgs>
struct Binding {
  std::shared_ptr<Object> owner;
  R (C::*operation)(OpArgs...);
};

// How the arguments of a call reach an operation that declares fewer or narrower ones.
namespace callback_detail {

template <class To, class From>
decltype(auto) narrow(From& from) {
  using Target = std::remove_reference_t<To>;
  using Source = std::remove_reference_t<From>;
  if constexpr (std::is_polymorphic_v<std::remove_cv_t<Source>> && std::is_reference_v<To> &&
                std::is_base_of_v<std::remove_cv_t<Source>, std::remove_cv_t<Target>> &&
                !std::is_same_v<std::remove_cv_t<Source>, std::remove_cv_t<Target>>) {
    return dynamic_cast<Target&>(from);
  } else {
    return static_cast<To>(from);
  }
}

}  // namespace callback_detail

template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class C, class R, class... OpArgs>
  Callback(const Binding<C, R, OpArgs...>& binding) : _owner(binding.owner), _identity(binding.owner.get()) {
    static_assert(sizeof(binding.operation) <= sizeof(_operation));
    static_assert(sizeof...(OpArgs) <= sizeof...(Args), "the operation wants more than the call gives");
    std::memcpy(_operation.data(), &binding.operation, sizeof(binding.operation));
    _call = &callOperation<C, R, OpArgs...>;
  }

  // A function object: equal to its own copies only. It must not capture a bare `this`.
  template <class F>
  requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Callback>)
      Callback(F function) {
    auto held = std::make_shared<std::function<void(Args...)>>(std::move(function));
    _identity = held.get();
    _function = std::move(held);
  }
  template <class F>
  requires(sizeof...(Args) > 0 && std::is_invocable_v<F&> && !std::is_invocable_v<F&, Args...>)
      Callback(F function)
      : Callback([f = std::move(function)](Args...) mutable { f(); }) {}

  explicit operator bool() const { return _call || _function; }

  void operator()(Args... args) const {
    if (_function) {
      const auto function = _function;  // lives through its own removal
      (*function)(std::forward<Args>(args)...);
      return;
    }
    if (!_call) return;
    if (const auto owner = _owner ? _owner : _weakOwner.lock()) _call(*owner, _operation, args...);
  }

  Callback weak() const {
    Callback copy = *this;
    copy._weakOwner = copy._owner ? std::weak_ptr<Object>(copy._owner) : copy._weakOwner;
    copy._owner.reset();
    return copy;
  }

  // True for a weakly held callback whose owner has gone.
  bool expired() const { return _call && !_owner && _weakOwner.expired(); }

  bool operator==(const Callback& other) const {
    return _identity == other._identity && _call == other._call && _operation == other._operation;
  }

  std::size_t hash() const {
    std::size_t bits = 0;
    std::memcpy(&bits, _operation.data(), sizeof(bits));
    return std::hash<const void*>()(_identity) ^ (bits * 0x9E3779B97F4A7C15ull);
  }

 private:
  using Operation = std::array<std::byte, 16>;

  template <class C, class R, class... OpArgs>
  static void callOperation(Object& owner, const Operation& bytes, Args... args) {
    R (C::*operation)(OpArgs...);
    std::memcpy(&operation, bytes.data(), sizeof(operation));
    C& object = static_cast<C&>(owner);
    auto all = std::forward_as_tuple(args...);
    callLeading<OpArgs...>(object, operation, all, std::index_sequence_for<OpArgs...>());
  }

  template <class... OpArgs, class C, class Op, class Tuple, std::size_t... I>
  static void callLeading(C& object, Op operation, [[maybe_unused]] Tuple& all, std::index_sequence<I...>) {
    (object.*operation)(callback_detail::narrow<OpArgs>(std::get<I>(all))...);
  }

  std::shared_ptr<Object> _owner;
  std::weak_ptr<Object> _weakOwner;
  std::shared_ptr<std::function<void(Args...)>> _function;
  const void* _identity = nullptr;
  Operation _operation{};
  void (*_call)(Object&, const Operation&, Args...) = nullptr;
};

template <class... Args>
struct std::hash<Callback<Args...>> {
  std::size_t operator()(const Callback<Args...>& callback) const { return callback.hash(); }
};

// Base of everything that is shared, listens or calls back. Build with make<T>(...).
class Object : public std::enable_shared_from_this<Object> {
 public:
  Object() = default;
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object() = default;

  // Runs once, right after construction by make<T>: virtual functions and `bind` work here, not in
  // constructors.
  virtual void setUp() {}

  // An operation of this object as a callback.
  template <class C, class R, class... OpArgs>
  Binding<C, R, OpArgs...> bind(R (C::*operation)(OpArgs...)) {
    return {shared_from_this(), operation};
  }

 protected:
  // This object as a shared pointer of its own class, to be captured by function objects.
  template <class T>
  std::shared_ptr<T> self(T*) {
    return std::static_pointer_cast<T>(shared_from_this());
  }
};

template <class T, class... Args>
std::shared_ptr<T> make(Args&&... args) {
  auto object = std::make_shared<T>(std::forward<Args>(args)...);
  object->setUp();
  return object;
}
