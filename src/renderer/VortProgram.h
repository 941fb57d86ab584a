#pragma once

#include <array>
#include <memory>

#include "platform/gpu/Gpu.h"
#include "renderer/GpuResident.h"

// The renderer's catalogue of GPU programs, one catalogue to a stage. A program is made on the context at its
// first request and again after a lost context.
//
// Colours are multiplied by alpha everywhere. S is the texture's colour; each vertex carries a multiply tint
// M and an add tint A, both multiplied by the combined alpha:
//   Textured S, TexturedTintedMult S*M, TexturedTintedMultAdd S*M + A*S.alpha.
//
// Registers of the programs for quads: vertex slots 0 position in clip space, 1 texture coordinates, 2
// multiply tint (of plain quads the colour), 3 add tint.
class VortProgram : public GpuResident {
 public:
  enum Name {
    Plain,  // the colour of the vertices
    NearestTextured,
    LinearTextured,
    NearestTexturedTintedMult,
    LinearTexturedTintedMult,
    NearestTexturedTintedMultAdd,
    LinearTexturedTintedMultAdd,
    // Vertex constants 4 and 5 carry clip space to the mask's texture. Fragment constants: 2 and 3 the mask's
    // tints, 4 its texture box (min u, min v, max u, max v).
    MaskedNearestTexturedTintedMultAdd,
    MaskedLinearTexturedTintedMultAdd,
    MaskedParticle,  // the same for particles: see MaskPlacement
    // Particles moved on the GPU. Vertex slots: 0 start position (radial: angle, radius), 1 texture
    // coordinates, 2 start colour, 3 start time, life span, stop time, 4 corner offset, 5 start scale and
    // rotation, 6 colour change, 7 change of position (radial: angle, radius), scale and rotation, all per
    // second. Vertex constants: 0 to 3 the transform to clip space, 8 half the gravity, 9 the time, 10
    // emitter x, y, 0, least radius.
    GravityParticle,
    RadialParticle,
    Count
  };

  // The program for textured quads of one state. plain: neither faded nor tinted.
  static Name textured(bool masked, bool tintedAdd, bool plain, bool smoothing);

  const std::shared_ptr<GpuProgram>& get(GpuContext& context, Name name);
  // Makes one more that nobody has asked for, so that none has to be made in the middle of a hole.
  void makeNext(GpuContext& context);
  void dispose() override;

 private:
  std::array<std::shared_ptr<GpuProgram>, Count> _programs;
};
