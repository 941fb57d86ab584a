#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <string>

#include "drive/Session.h"
#include "drive/Sight.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/sound/SilentSound.h"

// The real game, loaded and with nothing on its screen yet.
class MenuTest : public testing::Test {
 protected:
  static Session::Options blindDevice() {
    Session::Options options;
    options.packageFolder = BUILD_DIR "/package";
    options.drawn = false;
    return options;
  }

  // Taps the piece of that name and waits for what it does.
  void press(const std::string& name) {
    const Sight sight;
    game.tap(sight.aimAt(sight.named(name)));
    game.passSeconds(0.3);
  }
  static bool shows(const std::string& text) { return !Sight().withText(text).empty(); }
  static long timesPlayed(const std::string& sound) {
    const auto& plays = static_cast<SilentSound&>(*Platform::the().sound).plays;
    return std::ranges::count(plays, sound, &SilentSound::Play::sound);
  }

  Session game{blindDevice()};
};
