/*
 * Holds the shader sources of the quad and particle programs and compiles each on demand.
 * `textured` chooses a program from the state of a batch, `entry` finds its sources in a table
 * ordered like the enum, and `get` keeps the compiled program in the slot of the same number.
 * `makeNext` fills empty slots ahead of need, and `dispose` empties them so that later requests
 * compile again.
 */
#include "renderer/VortProgram.h"

#include <algorithm>

namespace {

// Vertex programs.

constexpr const char* PlainVertex = R"(
attribute vec4 va0, va2;
varying vec4 multiply;
void main() {
  gl_Position = vec4(va0.xy, 0.0, 1.0);
  multiply = va2;
}
)";

// Passes no tints on, so it suits only batches whose quads are all untinted.
constexpr const char* TexturedVertex = R"(
attribute vec4 va0, va1;
varying vec2 uv;
void main() {
  gl_Position = vec4(va0.xy, 0.0, 1.0);
  uv = va1.xy;
}
)";

constexpr const char* MultVertex = R"(
attribute vec4 va0, va1, va2;
varying vec2 uv;
varying vec4 multiply;
void main() {
  gl_Position = vec4(va0.xy, 0.0, 1.0);
  uv = va1.xy;
  multiply = va2;
}
)";

constexpr const char* MultAddVertex = R"(
attribute vec4 va0, va1, va2, va3;
varying vec2 uv;
varying vec4 multiply, add;
void main() {
  gl_Position = vec4(va0.xy, 0.0, 1.0);
  uv = va1.xy;
  multiply = va2;
  add = va3;
}
)";

// The fourth component of `position` is 1, so the last number of each constant row acts as the
// translation into the mask's texture.
constexpr const char* MaskedVertex = R"(
attribute vec4 va0, va1, va2, va3;
uniform vec4 vc[11];
varying vec2 uv, maskUv;
varying vec4 multiply, add;
void main() {
  vec4 position = vec4(va0.xy, 0.0, 1.0);
  gl_Position = position;
  uv = va1.xy;
  maskUv = vec2(dot(position, vc[4]), dot(position, vc[5]));
  multiply = va2;
  add = va3;
}
)";

// Particles moved on the GPU: each lives its one life again and again until its stop time. Outside its times
// its quad has no size. The two kinds differ in where the centre is; `shown` may hide the particle too.
constexpr const char* MovedParticleHead = R"(
attribute vec4 va0, va1, va2, va3, va4, va5, va6, va7;
uniform vec4 vc[11];
varying vec2 uv;
varying vec4 color;
void main() {
  float time = vc[9].x;
  float age = fract((time - va3.x) / va3.y) * va3.y;
  bool shown = va3.x <= time && time < va3.z;
)";
// Start + speed * age + half the gravity * age squared. A gravity of 100 arrives as 50 and moves a
// particle by 50 * 4 = 200 in two seconds.
constexpr const char* GravityCenter = R"(
  vec2 center = va0.xy + va7.xy * age + vc[8].xy * age * age;
)";
// Angle and radius change evenly with age, and the centre lies on the far side of the emitter
// because the radius is subtracted. A particle that comes nearer than the least radius is hidden
// for the rest of its age as long as it stays below it.
constexpr const char* RadialCenter = R"(
  float angle = va0.x + va7.x * age;
  float radius = va0.y + va7.y * age;
  vec2 center = vc[10].xy - radius * vec2(cos(angle), sin(angle));
  shown = shown && radius >= vc[10].w;
)";
// A hidden particle gets scale 0, which puts its four corners on one point, so no pixel is drawn.
// The corner is scaled and turned about the centre before the transform to clip space.
constexpr const char* MovedParticleTail = R"(
  float scale = shown ? va5.x + va7.z * age : 0.0;
  float turn = va5.y + va7.w * age;
  vec2 corner = scale * vec2(va4.x * cos(turn) - va4.y * sin(turn), va4.x * sin(turn) + va4.y * cos(turn));
  vec4 place = vec4(center + corner, 0.0, 1.0);
  gl_Position = vec4(dot(place, vc[0]), dot(place, vc[1]), dot(place, vc[2]), dot(place, vc[3]));
  uv = va1.xy;
  color = va2 + va6 * age;
}
)";

// Fragment programs.

constexpr const char* PlainFragment = R"(
precision mediump float;
varying vec4 multiply;
void main() {
  gl_FragColor = multiply;
}
)";

constexpr const char* TexturedFragment = R"(
precision mediump float;
uniform sampler2D fs0;
varying highp vec2 uv;
void main() {
  gl_FragColor = texture2D(fs0, uv);
}
)";

// All four components are multiplied, which is right only because the tint is already multiplied
// by its own alpha.
constexpr const char* MultFragment = R"(
precision mediump float;
uniform sampler2D fs0;
varying highp vec2 uv;
varying vec4 multiply;
void main() {
  gl_FragColor = texture2D(fs0, uv) * multiply;
}
)";

// The add tint is weighted with the texture's alpha, so it keeps to the picture's shape: 0.5 of
// red adds 0.25 where the alpha is 0.5, and nothing where the picture is transparent.
constexpr const char* MultAddFragment = R"(
precision mediump float;
uniform sampler2D fs0;
varying highp vec2 uv;
varying vec4 multiply, add;
void main() {
  vec4 color = texture2D(fs0, uv);
  gl_FragColor = color * multiply + add * color.a;
}
)";

// Outside the mask's box only its add tint counts: nothing, for an untinted mask.
constexpr const char* MaskedFragment = R"(
precision mediump float;
uniform sampler2D fs0, fs1;
uniform highp vec4 fc[5];
varying highp vec2 uv, maskUv;
varying vec4 multiply, add;
void main() {
  vec4 color = texture2D(fs0, uv);
  color = color * multiply + add * color.a;
  bool inside = fc[4].x <= maskUv.x && fc[4].y <= maskUv.y && maskUv.x < fc[4].z && maskUv.y < fc[4].w;
  vec4 mask = inside ? texture2D(fs1, maskUv) : vec4(0.0);
  gl_FragColor = color * clamp(mask * fc[2] + fc[3], 0.0, 1.0);
}
)";

// Clamping the coordinates to the box repeats the mask's edge outside it, where the general masked
// program would read nothing. The add tint of the vertices isn't used.
constexpr const char* MaskedParticleFragment = R"(
precision mediump float;
uniform sampler2D fs0, fs1;
uniform highp vec4 fc[5];
varying highp vec2 uv, maskUv;
varying vec4 multiply;
void main() {
  float mask = texture2D(fs1, clamp(maskUv, fc[4].xy, fc[4].zw)).a;
  gl_FragColor = texture2D(fs0, uv) * multiply * clamp(mask * fc[2].a + fc[3].a, 0.0, 1.0);
}
)";

// The colour grows or shrinks with age without limit, hence the clamp: an alpha of 0.2 that
// changes by -0.5 a second is -0.3 after one second and must count as 0.
constexpr const char* ParticleFragment = R"(
precision mediump float;
uniform sampler2D fs0;
varying highp vec2 uv;
varying vec4 color;
void main() {
  gl_FragColor = clamp(texture2D(fs0, uv) * color, 0.0, 1.0);
}
)";

struct Entry {
  const char* name;
  // Filtering belongs to the program, so nearest and linear variants are separate entries with the
  // same sources.
  Filtering filtering;
  std::string vertex;
  std::string fragment;
};

// The rows must stand in the order of the enum, because `name` is the index; a new program needs
// its row at the matching place. `Count` itself is no valid name. The table is built once, at the
// first call, since the particle sources are joined from head, centre and tail.
const Entry& entry(VortProgram::Name name) {
  constexpr auto Nearest = Filtering::Nearest, Linear = Filtering::Linear;
  const auto moved = [](const char* center) {
    return std::string(MovedParticleHead) + center + MovedParticleTail;
  };

  static const std::array<Entry, VortProgram::Count> entries{{
      {"Plain", Linear, PlainVertex, PlainFragment},
      {"NearestTextured", Nearest, TexturedVertex, TexturedFragment},
      {"LinearTextured", Linear, TexturedVertex, TexturedFragment},
      {"NearestTexturedTintedMult", Nearest, MultVertex, MultFragment},
      {"LinearTexturedTintedMult", Linear, MultVertex, MultFragment},
      {"NearestTexturedTintedMultAdd", Nearest, MultAddVertex, MultAddFragment},
      {"LinearTexturedTintedMultAdd", Linear, MultAddVertex, MultAddFragment},
      {"MaskedNearestTexturedTintedMultAdd", Nearest, MaskedVertex, MaskedFragment},
      {"MaskedLinearTexturedTintedMultAdd", Linear, MaskedVertex, MaskedFragment},
      {"MaskedParticle", Linear, MaskedVertex, MaskedParticleFragment},
      {"GravityParticle", Linear, moved(GravityCenter), ParticleFragment},
      {"RadialParticle", Linear, moved(RadialCenter), ParticleFragment},
  }};
  return entries[name];
}

}  // namespace

// The order of the tests matters. Masked programs handle both tints, so the mask decides first; an
// add tint comes before `plain`, which speaks of the multiply tint alone. An unmasked batch with
// an add tint and white multiply tints therefore still takes a MultAdd program.
VortProgram::Name VortProgram::textured(bool masked, bool tintedAdd, bool plain, bool smoothing) {
  if (masked) return smoothing ? MaskedLinearTexturedTintedMultAdd : MaskedNearestTexturedTintedMultAdd;
  if (tintedAdd) return smoothing ? LinearTexturedTintedMultAdd : NearestTexturedTintedMultAdd;
  if (plain) return smoothing ? LinearTextured : NearestTextured;
  return smoothing ? LinearTexturedTintedMult : NearestTexturedTintedMult;
}

// The reference is to the slot itself, so it becomes empty at `dispose`. Copy the pointer to keep
// the program longer.
const std::shared_ptr<GpuProgram>& VortProgram::get(GpuContext& context, Name name) {
  auto& program = _programs[name];
  if (!program) {
    const Entry& source = entry(name);
    program = context.createProgram(
        {source.name, source.vertex, source.fragment, {source.filtering, source.filtering}});
    joinResidents();
  }
  return program;
}

// Makes at most one program a call, in enum order, which spreads the cost of compiling. Once all
// slots are filled it does nothing.
void VortProgram::makeNext(GpuContext& context) {
  const auto missing = std::ranges::find(_programs, nullptr);
  if (missing != _programs.end()) get(context, static_cast<Name>(missing - _programs.begin()));
}

void VortProgram::dispose() {
  for (auto& program : _programs) {
    if (program) program->dispose();
    program.reset();
  }
  leaveResidents();
}
