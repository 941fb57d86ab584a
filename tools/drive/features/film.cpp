// The film before the first game.

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/kit/assets/VortVideo.h"
#include "native/VideoContext.h"
#include "platform/data/Json.h"
#include "platform/video/FilmPlayer.h"

namespace {

// Gives the device a video player and shows whether a film is playing and how far it has come. The
// player's installation is queued in beforeGame, behind whatever earlier commands have put there,
// and the command is handed to repeatAfterRestart.
void addVideoPlayer(Script& script, const Line&) {
  script.options().beforeGame.push_back(&FilmPlayer::install);
  script.repeatAfterRestart("film on");
}

void describeFilm(Json& state) {
  state["film"] = {{"playing", VortVideo::isVideoPlaying()},
                   {"seconds", VideoContext::Instance().getCurrentPosition()}};
}

const bool hasFilm = Feature::add(
    {.commands = {{"film on", "", "the device has a video player; last thing before the game starts",
                   &addVideoPlayer}},
     .describe = &describeFilm});

}  // namespace
