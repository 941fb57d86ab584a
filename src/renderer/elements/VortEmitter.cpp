/*
 * Emits particles of one texture and moves them in one of two ways, fixed by the constructor. On
 * the processor, onFrameUpdate ages the particles, then bears new ones, and drawParticles adds the
 * living to the stage's quads. On the GPU, each particle's birth values, start and stop time are
 * written once into _moved, and a draw passes little more than the time. start sets the emission
 * going, while attach gets the texture binding and the frame updates; on the GPU path, whichever
 * comes second fits the stop times to the emission.
 */
#include "renderer/elements/VortEmitter.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "framework/TimeMan.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
// After a stall of 3 seconds the particles move on by 0.2 only.
constexpr double LongestStep = 0.2;       // seconds
constexpr double DisabledDuration = 0.5;  // seconds
constexpr double RoundingError = 1e-6;    // seconds; must not add a life

// The values of a vertex lie one after another, so each slot begins where the one before ends:
// sizes of 3, 4 and 2 would give the offsets 0, 3 and 7. Without vertices it clears the slots.
void setSlots(GpuContext& gpu, const std::shared_ptr<GpuVertexBuffer>& vertices) {
  int offset = 0;
  for (int slot = 0; slot < GpuContext::VertexSlots; ++slot) {
    const int floats = VertexData::SlotSizes[static_cast<std::size_t>(slot)];
    gpu.setVertexSlot(slot, vertices, offset, floats);
    offset += floats;
  }
}

template <std::size_t Count>
void setConstants(GpuContext& gpu, int first, const double (&values)[Count]) {
  std::array<float, Count> reals;
  std::copy(std::begin(values), std::end(values), reals.begin());
  gpu.setVertexConstants(first, reals);
}
}  // namespace

// The config must not be null. _texture and _useGpu read _config, not the moved-from parameter, so
// _config has to be declared before them in the class.
VortEmitter::VortEmitter(std::shared_ptr<VortEmitterConfig> config, std::shared_ptr<VortTexture> texture,
                         bool useGPU)
    : _config(std::move(config)),
      _texture(texture ? std::move(texture) : _config->mDefaultTexture),
      // An emitter without particles (its file was missing) ends at once, as it does on the processor.
      _useGpu(useGPU && _config->mMaxNumParticles > 0) {
  if (!_texture) throw std::invalid_argument("texture must not be null");
  // Enough births to replace all particles once per life span: 100 particles that live 2 seconds
  // give 50 births a second. Without a life span nothing is born.
  _emissionRate = _config->mLifespan > 0 ? _config->mMaxNumParticles / _config->mLifespan : 0;
  interactive = false;
}

void VortEmitter::setMask(std::shared_ptr<VortImage> mask) {
  // Only drawParticles applies a mask. What counts is the path in use: an emitter without
  // particles takes a mask even if the GPU was asked for.
  if (_useGpu) throw std::logic_error("cant use GPU with mask");
  _mask = std::move(mask);
}

// Life.

void VortEmitter::attach() {
  // Disabled emitters on the processor get neither a binding nor frame updates; start ends them by
  // a timer.
  if (!Enabled && !_useGpu) return;
  _binding = _texture->Atlas.bind(*stage());
  if (_useGpu) {
    // Made anew on each attach; stopTime allows for an emission that is already under way.
    makeMovedParticles();
  } else if (_particles.empty()) {
    // Sized once: attaching again keeps the living particles.
    _particles.resize(static_cast<std::size_t>(_config->mMaxNumParticles));
  }
  TimeMan::frameListen(bind(&VortEmitter::onFrameUpdate));
}

void VortEmitter::detach() {
  // Needs a binding equal to the one that attach registered.
  TimeMan::stopFrameListen(bind(&VortEmitter::onFrameUpdate));
  // The buffer belongs to the GPU context of this stage; drawMovedParticles makes another when
  // needed.
  _vertices.reset();
  if (!stage()->comesBack()) _onDone = _onDone.weak();
}

void VortEmitter::start(double durationSeconds, bool autoRemove, const Callback<>& onDone) {
  // The time fields come first, since stopTime below reads them.
  _emissionTime = durationSeconds;
  _timePassed = 0;
  _autoRemove = autoRemove;
  _onDone = onDone;
  if (_useGpu) {
    // On the GPU path the count only tells whether the emitter runs; a draw covers all of _moved.
    _numParticles = _config->mMaxNumParticles;
    for (int i = 0; i < _moved.numParticles(); ++i) {
      _moved.setStopTime(i, stopTime(_moved.startTime(i), _moved.lifeTime(i)));
    }
    // The uploaded vertices hold the old stop times. Dropping them makes the next draw upload the
    // new ones.
    _vertices.reset();
  } else if (!Enabled) {
    // Nothing will be emitted, but whoever waits for the end is still told.
    TimeMan::callAfter(bind(&VortEmitter::end), DisabledDuration);
  }
}

void VortEmitter::end() {
  // Taken out first: removal runs detach, which may change _onDone, and the callback may start the
  // emitter with a new one. After the removal no member is touched, as the parent may have held
  // the last reference.
  const Callback<> onDone = std::exchange(_onDone, nullptr);
  if (_autoRemove) removeFromParent();
  onDone();
}

void VortEmitter::onFrameUpdate(UpdateEvent& event) {
  const double seconds = std::min(event.UpdateIdealDelta, LongestStep);
  _timePassed += seconds;
  // Once the followed element is gone, the emitter stays at its last place.
  if (const auto followed = _followed.lock()) {
    emitterX = followed->x();
    emitterY = followed->y();
  }
  if (_useGpu) return updateMovedParticles(seconds);
  // Ageing comes before births: bearParticles moves the newborn by their own share of the frame,
  // and they must not move twice.
  ageParticles(seconds);
  bearParticles(seconds);
  if (_numParticles > 0 || _emissionTime > 0 || !_autoRemove) return;
  // Dropped and not called: ageParticles calls it where the last particle dies.
  _onDone = nullptr;
  removeFromParent();
}

void VortEmitter::render(const Matrix& toClip, double) {
  // Until the atlas has been uploaded there is nothing to draw with; the particles move on
  // meanwhile.
  if (_numParticles == 0 || !_binding || !_binding->uploaded()) return;
  const Matrix place = localTransform().then(toClip);
  _useGpu ? drawMovedParticles(place) : drawParticles(place);
}

bool VortEmitter::usesAtlas(const VortTextureAtlas& atlas) const {
  return &_texture->Atlas == &atlas;
}

std::optional<double> VortEmitter::property(std::string_view name) const {
  // Lets whoever sets properties by name move the point of emission apart from the element itself.
  if (name == "emitterX") return emitterX;
  if (name == "emitterY") return emitterY;
  return VortElement::property(name);
}

bool VortEmitter::setProperty(std::string_view name, double value) {
  if (name != "emitterX" && name != "emitterY") return VortElement::setProperty(name, value);
  (name == "emitterX" ? emitterX : emitterY) = value;
  return true;
}

// Particles moved by the processor.

void VortEmitter::ageParticles(double seconds) {
  for (int i = 0; i < _numParticles;) {
    Particle& particle = _particles[static_cast<std::size_t>(i)];
    if (particle.currentTime < particle.totalTime) {
      _config->advanceParticle(particle, *this, seconds);
      ++i;
      continue;
    }
    --_numParticles;
    // The last living particle fills the gap, and the same index is looked at again: with 3 alive
    // and 0 dead, number 2 moves to 0 and is aged next. The living thus stay together at the
    // front, but change their order.
    particle = _particles[static_cast<std::size_t>(_numParticles)];
    if (_numParticles > 0) continue;
    const Callback<> onDone = _onDone;  // may start the emitter anew
    onDone();
  }
}

void VortEmitter::bearParticles(double seconds) {
  if (_emissionTime <= 0 || _emissionRate <= 0) return;
  // The array is sized on the first attach, so it also bounds a limit that has grown since.
  const int room = std::min(_config->mMaxNumParticles, static_cast<int>(_particles.size()));
  // Each birth uses up one interval, and what is left is the newborn's age. At 50 a second, a
  // frame of 0.05 seconds from 0 bears three, aged 0.05, 0.03 and 0.01; the remaining -0.01 delays
  // the next one.
  for (_birthTime += seconds; _birthTime > 0; _birthTime -= 1 / _emissionRate) {
    // A birth without room still uses up its time, so that no burst follows when room appears.
    if (_numParticles >= room) continue;
    Particle& particle = _particles[static_cast<std::size_t>(_numParticles)];
    if (!_config->initParticle(particle, *this)) continue;
    _config->advanceParticle(particle, *this, _birthTime);
    ++_numParticles;
  }
  _emissionTime = std::max(_emissionTime - seconds, 0.0);
}

void VortEmitter::drawParticles(const Matrix& toClip) {
  std::optional<MaskPlacement> mask;
  if (_mask) {
    mask = _mask->placementAsMask();
    // Without a placement for the mask nothing is drawn, rather than everything unmasked.
    if (!mask) return;
    mask->forParticles = true;
  }
  QuadBatcher& quads = stage()->quads();
  quads.setStyle({_binding->texture(), true, _config->mBlendFactorSource, _config->mBlendFactorDestination,
                  mask ? &*mask : nullptr});

  const auto [area, box] = particlePicture(*_texture);
  for (std::size_t i = 0; i < static_cast<std::size_t>(_numParticles); ++i) {
    const Particle& p = _particles[i];
    // Scale and rotation (radians) in one; unrotated particles are spared the sine and cosine. A
    // scale of 2 turned by 90 degrees gives c = 0 and s = 2, which takes (1, 0) to (0, 2) from the
    // particle's place.
    const double c = p.rotation == 0 ? p.scale : p.scale * std::cos(p.rotation);
    const double s = p.rotation == 0 ? 0 : p.scale * std::sin(p.rotation);
    const Matrix place{c, s, -s, c, p.x, p.y};
    const ColorVector color{static_cast<float>(p.color.red), static_cast<float>(p.color.green),
                            static_cast<float>(p.color.blue), static_cast<float>(p.color.alpha)};
    quads.add(area, place.then(toClip), box, {color, {}});
  }
}

// Particles moved by the GPU. Births are spread evenly over a life span; from then on each particle lives its
// life again and again, up to its stop time.

void VortEmitter::makeMovedParticles() {
  const int capacity = std::min(_config->mMaxNumParticles, VortEmitterConfig::MaxParticles);
  const double interval = _emissionRate > 0 ? 1 / _emissionRate : 0;
  const bool circling = _config->mEmitterType == VortEmitterConfig::EMITTER_TYPE_RADIAL;
  const auto init = circling ? &VertexData::initRadialParticle : &VertexData::initGravityParticle;
  _moved.clear(capacity);
  Particle particle;
  for (int i = 0; i < capacity; ++i) {
    _config->initParticle(particle, *this, true);
    // Four particles that live 2 seconds start at 0, 0.5, 1 and 1.5.
    const double startTime = i * interval;
    (_moved.*init)(particle, *_texture, startTime, stopTime(startTime, particle.totalTime));
  }
}

// The end of the last life that begins during the emission.
double VortEmitter::stopTime(double startTime, double lifeTime) const {
  // The largest float, as the vertices hold floats.
  if (_emissionTime == Endless) return std::numeric_limits<float>::max();
  // _emissionTime is what remains, so adding _timePassed gives the end on the clock of the start
  // times, even in the middle of an emission.
  const double emissionEnd = _timePassed + _emissionTime - RoundingError;
  // Rounds up to whole lives: with start 0.5, life 2 and end 5, 2.25 lives become 3 and the
  // particle stops at 6.5. With end 4.5 it is exactly 2 lives; without RoundingError, noise could
  // make that 3.
  return startTime + lifeTime * std::ceil((emissionEnd - startTime) / lifeTime);
}

void VortEmitter::updateMovedParticles(double seconds) {
  if (_numParticles == 0 || _emissionTime == Endless) return;
  _emissionTime -= seconds;
  // The time runs on below 0 until the longest life is over: with a life span of 2 and a variance
  // of 0.5, until it is under -2.5.
  if (_emissionTime >= -(_config->mLifespan + _config->mLifespanVariance)) return;
  // Cleared before end(), whose callback may start the emitter again and set the count anew.
  _numParticles = 0;
  end();
}

void VortEmitter::drawMovedParticles(const Matrix& toClip) {
  GpuContext& gpu = *stage()->context();
  QuadBatcher& quads = stage()->quads();
  // Quads collected so far lie below the particles and must be drawn before the program and
  // textures change.
  quads.flush();
  if (!_vertices) {
    // Four corners for each particle, matching the two triangles drawn below.
    _vertices = gpu.createVertexBuffer(4 * _moved.numParticles(), VertexData::FloatsPerVertex);
    _vertices->upload(_moved.rawData());
  }

  const bool circling = _config->mEmitterType == VortEmitterConfig::EMITTER_TYPE_RADIAL;
  gpu.setProgram(
      stage()->programs().get(gpu, circling ? VortProgram::RadialParticle : VortProgram::GravityParticle));
  gpu.setBlending(_config->mBlendFactorSource, _config->mBlendFactorDestination);
  gpu.setCulling(Culling::None);
  gpu.setTexture(0, _binding->texture());
  setSlots(gpu, _vertices);
  // The flat transform as a 4 by 4 matrix, row by row; z stays as it is.
  setConstants(gpu, 0,
               {toClip.a, toClip.c, 0, toClip.tx, toClip.b, toClip.d, 0, toClip.ty, 0, 0, 1, 0, 0, 0, 0, 1});
  // Halved once here, as in the distance g / 2 * t * t.
  setConstants(gpu, 8, {_config->mGravityX / 2, _config->mGravityY / 2, 0, 0});
  setConstants(gpu, 9, {_timePassed, _timePassed, _timePassed, _timePassed});
  setConstants(gpu, 10, {emitterX, emitterY, 0, _config->mMinRadius});
  gpu.drawTriangles(quads.indexes(), 0, 2 * _moved.numParticles());
  // Later draws must not find the particles' buffer in their slots.
  setSlots(gpu, nullptr);
}
