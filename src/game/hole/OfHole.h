#pragma once

// State of the hole in play that a feature keeps for itself. It is made anew for each board, and stays after
// its hole until the next begins. No list of resets names it.
//
//   OfHole<FlawlessRun> run;   // at file level
//   ++run->length;
class HolesOwn {
 public:
  static void renewAll() { ++_holesBegun; }  // another hole begins

 protected:
  static inline unsigned _holesBegun = 0;
};

template <class T>
class OfHole : private HolesOwn {
 public:
  T& operator*() {
    if (_hole != _holesBegun) {
      _state = T();
      _hole = _holesBegun;
    }
    return _state;
  }
  T* operator->() { return &**this; }

 private:
  T _state{};
  unsigned _hole = _holesBegun;
};
