/*
 * Checks the GPU classes that need no graphics driver: a context that notes its calls as lines of
 * text, and a surface that answers requests for a context in run() and can be told to refuse them.
 */
#include <gmock/gmock.h>

#include "platform/gpu/GpuSurface.h"
#include "platform/gpu/RecordingContext.h"

namespace {

TEST(RecordingContext, TellsTheFrameInReadableLines) {
  RecordingContext context;
  const auto program = context.createProgram({"plain", "", ""});
  const auto indexes = context.createIndexBuffer(6);
  const auto texture = context.createTexture(4, 2);
  texture->upload(Bitmap(4, 2));
  // Starts a new frame: calls() lists only what follows, while the counts go on and still hold the
  // upload of 4 * 2 * 4 = 32 bytes.
  context.present();
  context.setClip(Rect{1, 2, 30, 40});
  context.setProgram(program);
  context.setTexture(0, texture);
  context.drawTriangles(indexes, 0, 2);
  // Objects are numbered in order of creation across all kinds: program 1, indexes 2, texture 3.
  EXPECT_THAT(context.calls(), testing::ElementsAre("clip 1 2 30 40", "program 1 plain", "fs0 texture 3",
                                                    "draw 2 triangles from 0 of indexes 2"));
  EXPECT_EQ(context.counts.draws, 1);
  EXPECT_EQ(context.counts.uploadedBytes, 32);
  EXPECT_EQ(context.counts.textures, 1);
}

// What the stage relies on: an answer never inside the call, a second try after a refusal, and a new context
// unasked after a loss.
TEST(GpuSurface, AnswersLaterAndReplacesALostContext) {
  const auto gpu = makeRecordingGpu();
  std::vector<std::string> heard;
  const auto hear = [&](Event& event) { heard.push_back(event.type); };
  gpu->addEventListener("contextCreated", Listener(hear));
  gpu->addEventListener("error", Listener(hear));
  // Requests count from 1, and the replacement after a loss counts too: it is the third.
  gpu->refuses = [](int request) { return request == 1 || request == 3; };

  gpu->requestContext(false);
  EXPECT_TRUE(heard.empty());
  gpu->run();
  EXPECT_FALSE(gpu->context());
  gpu->requestContext(true);
  gpu->run();
  EXPECT_EQ(gpu->context()->level(), GpuLevel::Basic);
  gpu->run();
  EXPECT_THAT(heard, testing::ElementsAre("error", "contextCreated"));

  gpu->loseContext();
  gpu->run();  // the replacement is refused, too
  // A refused replacement is not tried again unasked, so this run adds no event.
  gpu->run();
  EXPECT_THAT(heard, testing::ElementsAre("error", "contextCreated", "error"));
}

}  // namespace
