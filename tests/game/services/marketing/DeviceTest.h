/*
 * Loads the game for tests of code that talks to a native library. A test sets the library's
 * scripted answers, calls start(), and afterwards reads the recorded calls or the console
 * problems. Answers that loading itself should see must be set before start().
 */
#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "drive/Session.h"
#include "drive/StandIn.h"
#include "framework/Console.h"
#include "game/core/settings/ValueConversion.h"
#include "native/VideoContext.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/ScriptedExtensions.h"

// The whole game, loaded without network, on a device whose library does what the test says.
class DeviceTest : public testing::Test {
 protected:
  void start(bool hasLibrary = true) {
    const auto extensions = std::make_shared<ScriptedExtensions>();
    if (hasLibrary) extensions->contexts[std::string(VideoContext::ExtensionId) + "/ZIREvaContext"] = library;
    // Runs before the game loads, so loading already meets the scripted extensions.
    options.beforeGame.push_back([extensions] { Platform::the().extensions = extensions; });
    addStandIn(options);
    session.emplace(options);
  }
  // The sink writes to a member of this fixture and must be gone before the fixture is.
  void TearDown() override { Console::setSink(nullptr); }

  void giveProfile(const Json& profile) {
    library->answers["getDeviceProfile"] = [profile](const ValueList&) { return valueFromJson(profile); };
  }

  std::vector<ValueList> calls(std::string_view method) const {
    std::vector<ValueList> found;
    for (const auto& call : library->calls) {
      if (call.method == method) found.push_back(call.arguments);
    }
    return found;
  }

  // From now on.
  void collectProblems() {
    Console::setSink([lines = &problems](const Console::LogItem& item) {
      if (item.type != Console::Level::Info) lines->push_back(item.text);
    });
    problems.clear();
  }

  Session::Options options{
      .packageFolder = BUILD_DIR "/package", .userFolder = testing::TempDir() + "user", .drawn = false};
  std::shared_ptr<ScriptedExtension> library = make<ScriptedExtension>();
  std::vector<std::string> problems;
  // Declared last and so destroyed first, while the library and the problem list still exist.
  std::optional<Session> session;
};
