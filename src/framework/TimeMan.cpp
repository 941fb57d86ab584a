/*
 * Runs two clocks from one call per frame: real time grows by the measured seconds, ideal time by
 * a fixed step, and only the latter halts in a pause. Each clock has its own timed calls and frame
 * listeners, while named listeners and next-frame calls are shared; `init` replaces the whole
 * state. `frameUpdate` runs the next-frame calls, then for real and after it for ideal time the
 * named listeners, the frame listeners and the timed calls. Callbacks may add, cancel or clear
 * meanwhile, so the loops use copies or entries already taken out, and marks on the entries show
 * what has ended.
 */
#include "framework/TimeMan.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "framework/Console.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"

int TimeMan::IdealFPS = 0;
double TimeMan::FrameTime = 0;
double TimeMan::RealFPS = 0;
std::shared_ptr<TextField> TimeMan::FPSDisplay;

namespace {

using Lifetime = TimeMan::Lifetime;

struct TimedCallback {
  double nextCallAt;
  Callback<> callback;  // none: cancelled, dropped when it reaches the head
  int repeatCount;      // 1: the next run is the last; 0 or less: endless
  // The wait before the first run and the period between later ones.
  double delay;
  Lifetime lifetime;
};

// The timed calls of one clock, in order of their due times; of equal ones the newest comes first.
class CallList {
 public:
  double now = 0;

  // A callback has at most one live entry, the one in `_lookup`. Scheduling it again ends the old
  // entry, even from within its own run.
  void schedule(const Callback<>& callback, double delay, int repeatCount, Lifetime lifetime) {
    cancel(callback);
    auto entry =
        std::make_shared<TimedCallback>(TimedCallback{now + delay, callback, repeatCount, delay, lifetime});
    _lookup[callback] = entry;
    insert(std::move(entry));
  }

  // Only empties the entry and forgets it in `_lookup`. The list keeps the empty entry until
  // `process` or `clear` drops it.
  void cancel(const Callback<>& callback) {
    const auto found = _lookup.find(callback);
    if (found == _lookup.end()) return;
    found->second->callback = nullptr;
    _lookup.erase(found);
  }

  void clear() {
    for (const auto& entry : std::vector(_entries)) {  // who goes with his call may schedule another
      // The copy keeps the callback alive until `cancel` is through, as the entry's own one is
      // emptied on the way.
      if (entry->lifetime == Lifetime::Hole && entry->callback) cancel(Callback<>(entry->callback));
    }
    // The call that is running is no longer in the list: it must not come back either.
    if (_running && _running->lifetime == Lifetime::Hole && _running->callback) {
      cancel(Callback<>(_running->callback));
    }
    std::erase_if(_entries, [](const auto& entry) { return !entry->callback; });
  }

  // Runs what is due, earliest first. A repeated call that has fallen behind catches up here: with
  // a delay of 0.25, scheduled at 0, a clock that jumps to 1 runs it for 0.25, 0.5, 0.75 and 1,
  // four times in one go.
  void process() {
    while (!_entries.empty()) {
      if (_entries.front()->callback && now < _entries.front()->nextCallAt) return;
      const auto entry = _entries.front();
      // Out of the list before it runs, because the callback may schedule or clear and so change
      // the list.
      _entries.erase(_entries.begin());
      if (entry->callback) run(entry);
    }
  }

  // Cancelled entries still in the list don't count. A running call does, until it is cancelled or
  // its last run is over.
  int pending() const { return static_cast<int>(_lookup.size()); }

 private:
  void run(const std::shared_ptr<TimedCallback>& entry) {
    // Held here, since a cancel during the call empties the entry.
    const Callback<> callback = entry->callback;
    _running = entry;
    try {
      callback();
    } catch (...) {
      Console::errorInCatch("Exception in callback: ");
      // Makes this the last run, so a call that throws isn't repeated.
      entry->repeatCount = 1;
    }
    _running.reset();
    if (!entry->callback) return;  // cancelled or replaced during the call
    if (entry->repeatCount == 1) return cancel(callback);
    // A count of 3 goes to 2, then to 1, and the check above ends it after the third run. It never
    // gets down to 0, which would mean endless.
    if (entry->repeatCount > 0) --entry->repeatCount;
    // Counted from the due time and not from `now`, so late frames don't shift the rhythm.
    entry->nextCallAt += entry->delay;
    // Endless runs without a period would fall due at once, for ever: they come once per frame.
    if (entry->delay == 0 && entry->repeatCount <= 0) entry->nextCallAt = std::nextafter(now, INFINITY);
    insert(entry);
  }

  void insert(std::shared_ptr<TimedCallback> entry) {
    const auto notSooner = [&](const auto& other) { return other->nextCallAt >= entry->nextCallAt; };
    const auto place = std::find_if(_entries.begin(), _entries.end(), notSooner);
    _entries.insert(place, std::move(entry));
  }

  std::vector<std::shared_ptr<TimedCallback>> _entries;
  std::unordered_map<Callback<>, std::shared_ptr<TimedCallback>> _lookup;
  std::shared_ptr<TimedCallback> _running;
};

// The per-frame listeners of one clock, called in order of registration.
class ListenerSet {
 public:
  // A second registration changes nothing: the listener keeps its place and its first lifetime.
  void add(const TimeMan::FrameListener& listener, Lifetime lifetime) {
    auto& entry = _lookup[listener];
    if (entry) return;
    entry = std::make_shared<Entry>(Entry{listener, lifetime, true});
    _entries.push_back(entry);
  }

  void remove(const TimeMan::FrameListener& listener) {
    const auto found = _lookup.find(listener);
    if (found == _lookup.end()) return;
    const auto entry = found->second;
    // `call` may be going through its copy at this moment; the mark makes it skip this entry.
    entry->registered = false;
    _lookup.erase(found);
    std::erase(_entries, entry);
  }

  void clear() {
    for (const auto& entry : std::vector(_entries)) {
      if (entry->lifetime == Lifetime::Hole) remove(TimeMan::FrameListener(entry->listener));
    }
  }

  void call(UpdateEvent& event) {
    // Works on a copy, so a listener added during the round is first called in the next one.
    _called.assign(_entries.begin(), _entries.end());
    for (const auto& entry : _called) {
      if (!entry->registered) continue;
      try {
        entry->listener(event);
      } catch (...) {
        Console::errorInCatch("Error in frame listener:");
        remove(TimeMan::FrameListener(entry->listener));
      }
    }
    _called.clear();
  }

  int size() const { return static_cast<int>(_entries.size()); }

 private:
  struct Entry {
    TimeMan::FrameListener listener;
    Lifetime lifetime;
    bool registered;
  };
  std::vector<std::shared_ptr<Entry>> _entries;
  std::vector<std::shared_ptr<Entry>> _called;  // reused copy
  std::unordered_map<TimeMan::FrameListener, std::shared_ptr<Entry>> _lookup;
};

// Listeners of the clock's named events. One that throws is reported once and goes on being called.
class NamedListeners {
 public:
  // The pair of name and listener is kept once; the same listener may stand under several names.
  void add(std::string_view name, const Listener& listener, Lifetime lifetime) {
    for (const auto& entry : _entries) {
      if (entry->name == name && entry->listener == listener) return;
    }
    _entries.push_back(std::make_shared<Entry>(Entry{std::string(name), listener, lifetime, false, true}));
  }

  void remove(std::string_view name, const Listener& listener) {
    std::erase_if(_entries, [&](const auto& entry) {
      if (entry->name != name || !(entry->listener == listener)) return false;
      entry->registered = false;
      return true;
    });
  }

  void clear() {
    const auto keepAlive = _entries;  // who goes with his entry may add another
    std::erase_if(_entries, [](const auto& entry) {
      if (entry->lifetime == Lifetime::Hole) entry->registered = false;
      return !entry->registered;
    });
  }

  void dispatch(Event& event) {
    // As with the frame listeners, who is added during the round waits for the next event, and who
    // is removed is skipped by his mark.
    std::vector<std::shared_ptr<Entry>> called;
    std::copy_if(_entries.begin(), _entries.end(), std::back_inserter(called),
                 [&](const auto& entry) { return entry->name == event.type; });
    for (const auto& entry : called) {
      if (!entry->registered) continue;
      try {
        entry->listener(event);
      } catch (...) {
        if (!entry->reported) Console::errorInCatch("Error in listener of " + event.type + ":");
        entry->reported = true;
      }
    }
  }

  int size() const { return static_cast<int>(_entries.size()); }

 private:
  struct Entry {
    std::string name;
    Listener listener;
    Lifetime lifetime;
    bool reported;
    bool registered;
  };
  std::vector<std::shared_ptr<Entry>> _entries;
};

// The calls of the next frames, in three turns.
class NextFrameCalls {
 public:
  // Outside `run`, a call moves up from `_afterNext` to `_next` to `_this` and is due in the third
  // run. During `run` the lists have already moved up, so it joins `_next` and comes two runs
  // later. Duplicates aren't looked for: a function added twice runs twice.
  void add(const Callback<>& function, Lifetime lifetime) {
    (_isRunning ? _next : _afterNext).push_back({function, lifetime});
  }
  // Due in the second run from now. With the program's lifetime, it is left alone by `clear`.
  void addForNext(const Callback<>& function) { _next.push_back({function, Lifetime::Program}); }

  void run() {
    _due = std::move(_this);
    _this = std::move(_next);
    _next = std::move(_afterNext);
    _afterNext.clear();
    _isRunning = true;
    for (std::size_t i = 0; i < _due.size(); ++i) {
      const Callback<> function = _due[i].function;  // it may clear the list
      try {
        function();
      } catch (...) {
        Console::errorInCatch("Error in next frame callback:");
      }
    }
    _isRunning = false;
    _due.clear();
  }

  void clear() {
    std::vector<Callback<>> ended;  // who goes with his call may add another
    // Empties the functions but leaves their entries in place, so the index and size that `run`
    // goes by stay valid.
    for (auto* const calls : {&_due, &_this, &_next, &_afterNext}) {
      for (Call& call : *calls) {
        if (call.lifetime == Lifetime::Hole) ended.push_back(std::exchange(call.function, nullptr));
      }
    }
  }

 private:
  struct Call {
    Callback<> function;
    Lifetime lifetime;
  };
  std::vector<Call> _due, _this, _next, _afterNext;
  bool _isRunning = false;
};

struct State {
  bool initialised = false;
  bool paused = false;
  std::int64_t lastFrameMs = 0;
  int frameCounter = 0;
  double timeCounter = 0;
  CallList idealCalls, realCalls;
  ListenerSet idealListeners, realListeners;
  NamedListeners named;
  NextFrameCalls nextFrameCalls;
  std::vector<Callback<>> onResume;
  UpdateEvent idealUpdate{UpdateEvent::UPDATE, 0, 0};
  UpdateEvent realUpdate{UpdateEvent::REAL_UPDATE, 0, 0};
};

// Made on first use, so it can be reached before `init`, though `init` then drops what was
// registered.
State& state() {
  static State state;
  return state;
}

CallList& calls(bool realtime) {
  return realtime ? state().realCalls : state().idealCalls;
}
ListenerSet& listeners(bool realtime) {
  return realtime ? state().realListeners : state().idealListeners;
}

// The pictures of the last second: a step that only makes up for lost time shows none.
void countFrame(double frameSeconds) {
  State& s = state();
  const auto& display = Platform::the().display;
  if (!display || !display->isUnseenStep) ++s.frameCounter;
  s.timeCounter += frameSeconds;
  if (s.timeCounter < 1) return;
  if (TimeMan::FPSDisplay) TimeMan::FPSDisplay->setText(std::to_string(s.frameCounter));
  s.frameCounter = 0;
  // The rest is carried over: 0.98 and a frame of 0.04 make 1.02, so 0.02 already counts for the
  // next second.
  s.timeCounter -= 1;
}

}  // namespace

void TimeMan::init(const Display& display) {
  setFrameRate(static_cast<int>(display.frameRate));
  debugTrace("TimeMan frameRate " + std::to_string(IdealFPS));
  // Drops every call and listener registered so far, and ends a pause.
  state() = State();
  state().initialised = true;
  state().lastFrameMs = Platform::the().clock->runTimeMs();
}

// The rate must be above zero, as the ideal step is its inverse: 50 gives steps of 0.02 seconds.
void TimeMan::setFrameRate(int framesPerSecond) {
  IdealFPS = framesPerSecond;
  FrameTime = 1.0 / framesPerSecond;
}

void TimeMan::frameUpdate() {
  State& s = state();
  if (!s.initialised) return;

  const std::int64_t nowMs = Platform::the().clock->runTimeMs();
  const double frameSeconds = (nowMs - s.lastFrameMs) / 1000.0;
  // Two updates in the same millisecond leave the last rate standing.
  if (frameSeconds > 0) RealFPS = 1 / frameSeconds;
  s.lastFrameMs = nowMs;
  countFrame(frameSeconds);

  s.nextFrameCalls.run();

  s.realUpdate.UpdateIdealDelta = s.idealUpdate.UpdateIdealDelta = FrameTime;
  s.realUpdate.UpdateActualDelta = s.idealUpdate.UpdateActualDelta = frameSeconds;
  s.named.dispatch(s.realUpdate);
  s.realListeners.call(s.realUpdate);
  s.realCalls.now += frameSeconds;
  s.realCalls.process();
  // Looked at only here, so a pause set by anything above already stops ideal time in this frame.
  if (s.paused) return;

  s.named.dispatch(s.idealUpdate);
  s.idealListeners.call(s.idealUpdate);
  // Up to here `getCurrTime` gives the listeners the time before this step; the timed calls below
  // see the time after it.
  s.idealCalls.now += FrameTime;
  s.idealCalls.process();
}

void TimeMan::callAfter(const Callback<>& callback, double delaySeconds, int repeatCount, bool realtime,
                        Lifetime lifetime) {
  // Comes before the checks, so a refused delay still ends what was pending. Only the chosen clock
  // is touched: the same callback may wait on the other one as well.
  cancelCall(callback, realtime);
  if (!(delaySeconds >= 0)) {  // not a number either
    debugOutput("callAfter with negative delay " + std::to_string(delaySeconds));
  } else if (!state().initialised) {
    debugOutput("TimeMan not initt'ed");
  } else {
    calls(realtime).schedule(callback, delaySeconds, repeatCount, lifetime);
  }
}

void TimeMan::cancelCall(const Callback<>& callback, bool realtime) {
  calls(realtime).cancel(callback);
}

void TimeMan::callAfterNextFrame(const Callback<>& function, Lifetime lifetime) {
  state().nextFrameCalls.add(function, lifetime);
}

void TimeMan::callOnResume(const Callback<>& function) {
  auto& onResume = state().onResume;
  if (std::find(onResume.begin(), onResume.end(), function) == onResume.end()) onResume.push_back(function);
}

void TimeMan::removeCallOnResume(const Callback<>& function) {
  std::erase(state().onResume, function);
}

void TimeMan::frameListen(const FrameListener& listener, bool realtime, Lifetime lifetime) {
  listeners(realtime).add(listener, lifetime);
}

void TimeMan::stopFrameListen(const FrameListener& listener, bool realtime) {
  listeners(realtime).remove(listener);
}

void TimeMan::pause() {
  state().paused = true;
}

// What waits for a resume is handed on even if nothing was paused. It isn't run here but joins the
// next-frame calls, which run in a later frame.
void TimeMan::unpause() {
  State& s = state();
  s.paused = false;
  for (const Callback<>& function : s.onResume) s.nextFrameCalls.addForNext(function);
  s.onResume.clear();
}

bool TimeMan::isPaused() {
  return state().paused;
}
double TimeMan::getCurrTime() {
  return state().idealCalls.now;
}

// Has to come before `clearAllListeners`, or the hole's own listeners for "clear" would be gone
// when it is told. What waits for a resume stays.
void TimeMan::clearAllCalls() {
  State& s = state();
  s.idealCalls.clear();
  s.realCalls.clear();
  s.nextFrameCalls.clear();
  Event event("clear");
  s.named.dispatch(event);
}

void TimeMan::clearAllListeners() {
  state().idealListeners.clear();
  state().realListeners.clear();
  state().named.clear();
}

void TimeMan::addEventListener(std::string_view name, const Listener& listener, Lifetime lifetime) {
  state().named.add(name, listener, lifetime);
}

void TimeMan::removeEventListener(std::string_view name, const Listener& listener) {
  state().named.remove(name, listener);
}

// A callback that waits on both clocks counts twice.
int TimeMan::pendingCallCount() {
  return state().idealCalls.pending() + state().realCalls.pending();
}
int TimeMan::frameListenerCount() {
  return state().idealListeners.size() + state().realListeners.size() + state().named.size();
}
