#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class GenericEaser;
class SoundChannel;
class VortEmitter;
class VortEmitterConfig;

// The flames along the lower edge of a hole, with their crackle. Once lit they follow the board's drive: they
// grow as Fire mode comes near, burn high while it lasts, and sink and go out in smoke after it.
class FlameWall : public VortElementContainer {
 public:
  // The smoke rises in smokeLayer. onOut: whenever the flames have gone out; held weakly.
  FlameWall(const PlayBoard& board, std::shared_ptr<VortElementContainer> smokeLayer,
            const Callback<>& onOut);

  void light();
  void flareUp();
  void setPurple(bool purple);  // for Tarvo mode
  bool isBurning() const { return _isBurning; }

  void silence();
  void resumeSound();
  void cleanup();  // gone at once

 private:
  void onFrameUpdate(UpdateEvent& event);
  void startSmoke();
  void putOut();

  const PlayBoard& _board;
  std::shared_ptr<VortElementContainer> _smokeLayer;
  Callback<> _onOut;
  std::shared_ptr<VortEmitterConfig> _config;    // this hole's own: gravity and colours change
  std::shared_ptr<VortEmitter> _flames, _smoke;  // made when they are first needed
  std::weak_ptr<GenericEaser> _sinking;
  std::shared_ptr<SoundChannel> _sound;
  bool _isBurning = false;
  bool _isPurple = false;
};
