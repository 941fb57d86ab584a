#pragma once

#include <initializer_list>
#include <limits>
#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "framework/TimeMan.h"
#include "platform/core/SceneNode.h"

// An effect that moves an object about its place and leaves it as it was: it saves what it changes and puts
// that back at its end. What is Resting comes to rest. It runs on game time, and an object has one running
// effect of each kind: starting a kind again ends the running one first.
//
// An effect lives because the frame clock calls it. It does not keep its object; when that goes, the effect
// ends.
class EffectBase : public Object {
 public:
  static constexpr double FOREVER = std::numeric_limits<double>::infinity();

  ~EffectBase() override;
  void setUp() override;

  // Of the program at first. One of a hole ends with it: its object is put back, and nobody is told.
  void setLifetime(TimeMan::Lifetime lifetime);

  const std::weak_ptr<SceneNode> Obj;
  const double Time;  // seconds until the effect ends by itself
  bool Done = false;

  // Ends at once.
  void onDone();
  // Ends when the object next comes to rest.
  virtual void stop() { onDone(); }

 protected:
  // `properties`: the names of those that the effect changes.
  EffectBase(const std::shared_ptr<SceneNode>& object, std::initializer_list<std::string_view> properties,
             double time, Callback<> onComplete = nullptr);

  // For the static entries, before they build the new effect.
  static void endRunning(const std::type_info& kind, const SceneNode& object);

  virtual void animate(SceneNode& object, double seconds) = 0;
  // Puts back what else the effect has changed. Runs once at its end, also when that is the end of the hole.
  virtual void ended() {}
  double elapsedSeconds() const { return _elapsedSeconds; }

  double startValue(std::size_t property) const { return _saved[property].value; }
  void setFromStart(SceneNode& object, std::size_t property, double distance) const;

 private:
  void onFrameUpdate(UpdateEvent& event);
  void end();
  void restore();

  struct Saved {
    std::string_view name;
    double value;
  };
  std::vector<Saved> _saved;
  double _elapsedSeconds = 0;
  Callback<> _onComplete;
};
