/*
 * Runs the resource loader against scripted answers, with the clock, background work, transfers
 * and timers all moved by hand. `get` asks for a resource and then turns these by a few steps
 * until the answer has come. The number of requests the client has seen tells whether the cache or
 * the network answered.
 */
#include "framework/res/ResLoader.h"

#include <gtest/gtest.h>

#include <optional>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ScriptedHttpClient.h"

namespace {

struct Loading : testing::Test {
  Loading() {
    auto& platform = Platform::the();
    platform.clock = clock;
    platform.work = work;
    platform.timers = std::make_shared<Timers>(clock);
    platform.http = http;
    // The loader's state is static, so each test sets the base address again and empties the
    // cache.
    ResLoader::init("https://assets.test/");
    ResLoader::clearCache();
  }

  // None: no callback yet.
  std::optional<ResLoader::Resource> get(const std::string& url, int kind, bool cache = true) {
    // Shared with the callback, which may still write to it after `get` has returned.
    const auto answer = std::make_shared<std::optional<ResLoader::Resource>>();
    ResLoader::getResource(
        url, kind, [answer](const ResLoader::Resource& resource) { *answer = resource; }, cache);
    for (int i = 0; i < 5; ++i) {
      clock->advance(10);
      work->run();
      http->run();
      Platform::the().timers->run();
    }
    return *answer;
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>();
  std::shared_ptr<ScriptedHttpClient> http =
      std::make_shared<ScriptedHttpClient>(std::make_shared<MemoryFiles>(work), work, clock);
};

TEST_F(Loading, RemembersWhatCameAndAsksAgainForWhatDidNot) {
  http->answer("https://assets.test/layout.json", {.body = "{}"});
  EXPECT_EQ(std::get<std::string>(*get("layout.json", ResLoader::TEXT)), "{}");
  get("https://assets.test/layout.json", ResLoader::TEXT);
  // The relative and the full address share one cache entry.
  EXPECT_EQ(http->requests.size(), 1u);

  for (int i = 0; i < 2; ++i) EXPECT_EQ(get("gone.json", ResLoader::TEXT)->index(), 0u);
  // One request for the layout and two for the missing file, as a failure isn't remembered.
  EXPECT_EQ(http->requests.size(), 3u);
}

// A hotel's login page in place of a portrait, and a kind that nobody loads: one empty answer each.
TEST_F(Loading, WhatIsNoPictureIsNotRemembered) {
  http->answer("https://assets.test/face.png", {.body = "<html>Welcome"});
  for (int i = 0; i < 2; ++i) EXPECT_EQ(get("face.png", ResLoader::BITMAP)->index(), 0u);
  EXPECT_EQ(http->requests.size(), 2u);
  EXPECT_EQ(get("face.png", 9)->index(), 0u);
}

}  // namespace
