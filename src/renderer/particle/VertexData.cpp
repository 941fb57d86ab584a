/*
 * Writes particles into one flat array of floats, four vertices for each, so that their motion can
 * be computed from the time alone. Both init methods go through add and differ only in what they
 * pass as position and its change. Afterwards only the stop time is changed in place.
 */
#include "renderer/particle/VertexData.h"

#include "renderer/particle/Particle.h"

VortTexture::Picture particlePicture(const VortTexture& texture) {
  VortTexture::Picture picture = texture.picture();
  // Puts the origin in the middle of the whole texture, so that scale and rotation act about it.
  picture.area.x -= texture.OffsetX + texture.Width() / 2;
  picture.area.y -= texture.OffsetY + texture.Height() / 2;
  return picture;
}

void VertexData::clear(int capacity) {
  _reals.clear();
  // 92 floats for each particle: room for 10 takes 920.
  _reals.reserve(first(capacity));
}

void VertexData::initGravityParticle(const Particle& p, const VortTexture& texture, double startTime,
                                     double stopTime) {
  add(p, texture, startTime, stopTime, {p.x, p.y}, {p.velocityX, p.velocityY});
}

void VertexData::initRadialParticle(const Particle& p, const VortTexture& texture, double startTime,
                                    double stopTime) {
  // The position slots hold angle and radius here, not x and y.
  add(p, texture, startTime, stopTime, {p.emitRotation, p.emitRadius},
      {p.emitRotationDelta, p.emitRadiusDelta});
}

void VertexData::add(const Particle& p, const VortTexture& texture, double startTime, double stopTime,
                     const double (&position)[2], const double (&positionDelta)[2]) {
  const auto [area, box] = particlePicture(texture);
  const struct {
    double u, v, x, y;
  } corners[] = {{box.minU, box.minV, area.x, area.y},
                 {box.maxU, box.minV, area.right(), area.y},
                 {box.maxU, box.maxV, area.right(), area.bottom()},
                 {box.minU, box.maxV, area.x, area.bottom()}};
  for (const auto& corner : corners) {
    // The order must match SlotSizes, and the three times must stay at indices 8 to 10, where the
    // accessors look for them.
    const double vertex[FloatsPerVertex] = {
        position[0],      position[1],                                                //
        corner.u,         corner.v,                                                   //
        p.color.red,      p.color.green,      p.color.blue,      p.color.alpha,       //
        startTime,        p.totalTime,        stopTime,                               //
        corner.x,         corner.y,                                                   //
        p.scale,          p.rotation,                                                 //
        p.colorDelta.red, p.colorDelta.green, p.colorDelta.blue, p.colorDelta.alpha,  //
        positionDelta[0], positionDelta[1],   p.scaleDelta,      p.rotationDelta,
    };
    for (const double real : vertex) _reals.push_back(static_cast<float>(real));
  }
}

void VertexData::setStopTime(int particle, double stopTime) {
  // Each corner has its own copy: for particle 1, corner 2 it is at 92 + 2 * 23 + 10 = 148.
  for (std::size_t corner = 0; corner < 4; ++corner) {
    _reals[first(particle) + corner * FloatsPerVertex + StopTime] = static_cast<float>(stopTime);
  }
}
