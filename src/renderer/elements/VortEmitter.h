#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "platform/core/Callback.h"
#include "renderer/elements/VortElement.h"
#include "renderer/particle/Particle.h"
#include "renderer/particle/VertexData.h"
#include "renderer/particle/VortEmitterConfig.h"

class GpuVertexBuffer;
class QuadBatcher;
class UpdateEvent;
class VortImage;
class VortTextureBinding;

// Shows the particles of one configuration, while it is on the stage.
//
//   const auto burst = layer->addChild(make<VortEmitter>(Particles::BombConfig));
//   burst->start(0.4);  // seconds; then it takes itself away
//
// Particles are moved by the processor or, with useGPU, by the GPU: for large effects that run long. The
// GPU's repeat the one life that they drew when the emitter joined the stage, and know no radial or
// tangential pull.
//
// Opacity and tints play no part; a hidden emitter goes on.
class VortEmitter : public VortElement {
 public:
  static constexpr double Endless = std::numeric_limits<double>::infinity();
  // False: emitters on the processor that join the stage from now on show nothing and are soon done.
  static inline bool Enabled = true;

  // Throws std::invalid_argument when neither a texture is given nor the configuration has one.
  explicit VortEmitter(std::shared_ptr<VortEmitterConfig> config,
                       std::shared_ptr<VortTexture> texture = nullptr, bool useGPU = false);

  // autoRemove: the emitter leaves its parent after its last particle.
  // onDone comes when the last particle has gone; on the processor whenever none lives, also between two
  // births. Its object is kept alive until the emitter leaves the stage.
  void start(double durationSeconds = Endless, bool autoRemove = true, const Callback<>& onDone = nullptr);
  // No more births. The GPU's particles go on for one life span and vanish at once.
  void stop() { _emissionTime = 0; }
  bool running() const { return _emissionTime > 0; }

  // Where particles are born, in the emitter's own space; to be tweened by these names.
  double emitterX = 0, emitterY = 0;
  // The emission point takes the place of the element at every update. None: no longer.
  void follow(const std::shared_ptr<VortElement>& element) { _followed = element; }

  // Multiplies the particles by the mask's alpha at their place. Its edge goes on without end: a mask that
  // cuts has a clear rim. Throws std::logic_error with useGPU.
  void setMask(std::shared_ptr<VortImage> mask);
  const std::shared_ptr<VortImage>& mask() const { return _mask; }

  const std::shared_ptr<VortEmitterConfig>& getConfig() const { return _config; }
  const std::shared_ptr<VortTexture>& texture() const { return _texture; }
  int numParticles() const { return _numParticles; }

  void onFrameUpdate(UpdateEvent& event);

  void render(const Matrix& toClip, double parentAlpha) override;
  bool usesAtlas(const VortTextureAtlas& atlas) const override;
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 protected:
  void attach() override;
  void detach() override;

 private:
  void end();

  // On the processor.
  void ageParticles(double seconds);
  void bearParticles(double seconds);
  void drawParticles(const Matrix& toClip);

  // On the GPU.
  void makeMovedParticles();
  double stopTime(double startTime, double lifeTime) const;
  void updateMovedParticles(double seconds);
  void drawMovedParticles(const Matrix& toClip);

  std::shared_ptr<VortEmitterConfig> _config;
  std::shared_ptr<VortTexture> _texture;
  std::shared_ptr<VortTextureBinding> _binding;
  bool _useGpu;
  double _emissionRate;      // births a second
  double _emissionTime = 0;  // seconds left. On the GPU it goes on below 0
  double _timePassed = 0;    // since `start`
  bool _autoRemove = false;
  Callback<> _onDone;
  std::weak_ptr<VortElement> _followed;
  std::shared_ptr<VortImage> _mask;

  int _numParticles = 0;             // living; on the GPU all until the end
  std::vector<Particle> _particles;  // the living ones first
  double _birthTime = 0;             // seconds not yet spent on births, mostly below 0

  VertexData _moved;
  std::shared_ptr<GpuVertexBuffer> _vertices;  // none: to be uploaded
};
