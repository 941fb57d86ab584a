#pragma once

#include "game/kit/effects/EffectBase.h"

// An effect with a rhythm: a beat, which begins and ends with the object at rest, then a pause, for ever.
// `stop` lets a beat end.
class BeatEffect : public EffectBase {
 public:
  void stop() override { _stopping = true; }

 protected:
  BeatEffect(const std::shared_ptr<SceneNode>& object, std::initializer_list<std::string_view> properties,
             double time, Callback<> onComplete, double beatSeconds, double restSeconds)
      : EffectBase(object, properties, time, std::move(onComplete)),
        _beatSeconds(beatSeconds),
        _restSeconds(restSeconds) {}

  virtual void showBeat(SceneNode& object, double secondsIntoBeat) = 0;
  virtual void beatEnded() {}

 private:
  void animate(SceneNode& object, double seconds) override;

  double _beatSeconds;
  double _restSeconds;
  double _secondsIntoBeat = 0;
  double _restLeftSeconds = 0;  // below 0: the next beat is already that old
  bool _stopping = false;
};
