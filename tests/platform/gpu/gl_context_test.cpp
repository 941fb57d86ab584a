/*
 * Draws through OpenGL on the small surface of GlScene and compares single pixels read back from
 * it, then checks the errors and the life of a context. Each test makes its own scene, so clip,
 * culling, blending and constants never reach the next one. Colours go in as four floats and come
 * back as one number with alpha in the top byte.
 */
#include <gmock/gmock.h>

#include "GlScene.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

constexpr std::uint32_t Black = 0xFF000000, Red = 0xFFFF0000, Blue = 0xFF0000FF;

TEST(GlContext, DrawsOnlyInsideTheClip) {
  GlScene scene;
  scene.context->setClip(Rect{10.5, 5, 20, 10});  // outwards: 10 to 31
  scene.drawPlain({0, 0, 64, 48}, {1, 0, 0, 1});
  // With the old clip still set, the blue rectangle would be cut away completely.
  scene.context->setClip(std::nullopt);
  scene.drawPlain({60, 40, 4, 8}, {0, 0, 1, 1});

  const auto picture = scene.context->readBack();
  ASSERT_EQ(picture->width(), 64);
  // Right and bottom edges are outside: the clip covers x 10 to 30 and y 5 to 14, so 31 and 15
  // stay black.
  const std::pair<Point, std::uint32_t> expected[] = {{{9, 5}, Black},   {{10, 5}, Red},    {{30, 14}, Red},
                                                      {{31, 14}, Black}, {{10, 4}, Black},  {{10, 15}, Black},
                                                      {{60, 40}, Blue},  {{59, 40}, Black}, {{63, 47}, Blue}};
  for (const auto& [at, color] : expected) {
    EXPECT_EQ(picture->pixel(static_cast<int>(at.x), static_cast<int>(at.y)), color) << at.x << ", " << at.y;
  }
}

TEST(GlContext, CullsTrianglesThatTurnTheirBack) {
  GlScene scene;
  scene.context->setCulling(Culling::Back);
  scene.drawPlain({0, 0, 32, 48}, {1, 0, 0, 1});    // clockwise
  // From 64 with a width of -32 it covers the right half, but its corners now run
  // counter-clockwise.
  scene.drawPlain({64, 0, -32, 48}, {0, 0, 1, 1});  // mirrored
  const auto picture = scene.context->readBack();
  EXPECT_EQ(picture->pixel(16, 24), Red);
  EXPECT_EQ(picture->pixel(48, 24), Black);
}

TEST(GlContext, TexturesStandUprightAndBlendByTheirAlpha) {
  GlScene scene;
  Bitmap bitmap(2, 2);
  bitmap.row(0)[0] = Red;
  bitmap.row(0)[1] = Blue;
  // Colours are already multiplied by alpha. The fourth pixel is left as it was made, and must let
  // the white below show through.
  bitmap.row(1)[0] = 0x80008000;  // half of green
  const auto texture = scene.context->createTexture(2, 2);
  texture->upload(bitmap);

  scene.drawPlain({0, 0, 64, 48}, {1, 1, 1, 1});
  // Source plus target * (1 - alpha), which is right for multiplied colours; a source factor of
  // alpha would darken them twice.
  scene.context->setBlending(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
  scene.drawTextured({0, 0, 64, 48}, texture);
  auto picture = scene.context->readBack();
  // The four texels meet at x 32, y 24, so the pixels around that point show one each and would
  // reveal a flipped picture.
  EXPECT_EQ(picture->pixel(31, 23), Red);
  EXPECT_EQ(picture->pixel(32, 23), Blue);
  // Over white, red and blue keep 255 - 128 = 127, or 0x7F; green is 128 + 127 = 255.
  EXPECT_EQ(picture->pixel(31, 24), 0xFF7FFF7F);
  EXPECT_EQ(picture->pixel(32, 24), 0xFFFFFFFF);

  bitmap.row(0)[0] = Blue;
  // A second upload replaces the content in place; no new texture is needed.
  texture->upload(bitmap);
  scene.drawTextured({0, 0, 64, 48}, texture);
  EXPECT_EQ(scene.context->readBack()->pixel(0, 0), Blue);
}

// Constants belong to the context, though GL keeps them by program; none may be lost in between.
TEST(GlContext, ConstantsOutliveAChangeOfProgram) {
  GlScene scene;
  const auto matrix = scene.context->createProgram(
      {"matrix",
       "attribute vec4 va0; uniform vec4 vc[11];"
       "void main() { gl_Position = vec4(dot(va0, vc[0]), dot(va0, vc[1]), 0.0, 1.0); }",
       "precision mediump float; uniform vec4 fc[5]; void main() { gl_FragColor = fc[0] + fc[4]; }"});
  // Two rows of an identity matrix, so positions pass unchanged. They are set before the program
  // that reads them is in use.
  scene.context->setVertexConstants(0, std::array<float, 8>{1, 0, 0, 0, 0, 1, 0, 0});
  scene.context->setFragmentConstants(4, std::array<float, 4>{0, 0, 1, 0});
  // Sets constant 0 to red while another program is active.
  scene.drawPlain({0, 0, 32, 48}, {1, 0, 0, 1});
  scene.context->setProgram(matrix);
  // Only places the rectangle, since drawPlain() would switch back to the plain program.
  scene.placeRectangle({32, 0, 32, 48});
  scene.context->drawTriangles(scene.indexes, 0, 2);
  const auto picture = scene.context->readBack();
  EXPECT_EQ(picture->pixel(16, 24), Red);
  // Red from constant 0 plus blue from constant 4: both must have reached the second program.
  EXPECT_EQ(picture->pixel(48, 24), 0xFFFF00FF);
}

TEST(GlContext, ReportsProgramErrorsWithNameAndLog) {
  GlScene scene;
  const int before = scene.context->counts.programs;
  const auto compile = [&](const char* vertex, const char* fragment) {
    // Returns a function, as ThrowsMessage has to make the call itself to catch what it throws.
    return [&scene, vertex, fragment] { scene.context->createProgram({"glitter", vertex, fragment}); };
  };
  const char* vertex = "void main() { gl_Position = vec4(0.0); }";
  EXPECT_THAT(
      compile(vertex, "void main() { gl_FragColor = sparkle; }"),
      ThrowsMessage<std::runtime_error>(AllOf(HasSubstr("\"glitter\", fragment"), HasSubstr("sparkle"))));
  // Each shader is valid alone, but the vertex shader never writes the varying, so the failure
  // comes when they are linked.
  EXPECT_THAT(
      compile(vertex, "precision mediump float; varying vec4 never; void main() { gl_FragColor = never; }"),
      ThrowsMessage<std::runtime_error>(HasSubstr("glitter")));
  // Failed programs must not stay in the count.
  EXPECT_EQ(scene.context->counts.programs, before);
}

TEST(GlContext, RefusesWhatNoGpuCanHold) {
  GlScene scene;
  EXPECT_THROW(scene.context->createTexture(4097, 1), std::runtime_error);
  EXPECT_THROW(scene.context->createTexture(0, 1), std::runtime_error);
  // The buffer holds vertices 0 to 3, so one more at 4 is past its end.
  EXPECT_THROW(scene.vertices->upload(std::array<float, 4>{}, 4), std::out_of_range);
  // Two triangles from index 3 need 3 + 6 = 9 indexes, and there are 6.
  EXPECT_THROW(scene.context->drawTriangles(scene.indexes, 3, 2), std::runtime_error);
  scene.context->errorChecking = false;
  EXPECT_NO_THROW(scene.context->drawTriangles(scene.indexes, 3, 2));
}

TEST(GlContext, LosingItEndsItsObjectsAndBringsANewOne) {
  GlScene scene;
  const auto texture = scene.context->createTexture(2, 2);
  texture->upload(Bitmap(2, 2, false, Red));
  // Keeps the old context alive, as renew() replaces the scene's own pointer.
  const auto lost = scene.context;
  scene.gpu->loseContext();
  EXPECT_TRUE(lost->disposed());
  EXPECT_EQ(lost->counts.textures + lost->counts.programs + lost->counts.vertexBuffers, 0);

  // Everything old stays safe to use.
  texture->upload(Bitmap(2, 2, false, Blue));
  lost->setTexture(0, texture);
  lost->drawTriangles(scene.indexes, 0, 2);
  texture->dispose();
  // Creating is the exception: it throws, while uploads, draws and dispose() on the lost context
  // pass quietly.
  EXPECT_THROW(lost->createTexture(2, 2), std::runtime_error);

  scene.gpu->run();  // unasked
  ASSERT_NE(scene.gpu->context(), lost);
  EXPECT_FALSE(scene.gpu->context()->disposed());
  // The new context starts without the scene's buffers and programs, so they are built again
  // before drawing.
  scene.renew();
  scene.drawPlain({0, 0, 64, 48}, {1, 0, 0, 1});
  EXPECT_EQ(scene.context->readBack()->pixel(1, 1), Red);
}

}  // namespace
