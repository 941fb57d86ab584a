#pragma once

#include <memory>
#include <string>

class SoundSource;

// The game's music: one track, and the loop that takes over from a course's track for the rest of the hole.
//
//   Music::setGameMusic(course.music);
//   Music::play(Music::Game);
//
// It follows the player's volume and mute switch, and is silent while the game is in the background.
class Music {
 public:
  Music() = delete;

  static constexpr const char* GameLoop = "gameloop";
  static constexpr const char* Game = "game";  // the course's track
  static constexpr const char* Title = "title";
  static constexpr const char* Score = "scoringloop";  // these two have no sound: they mean silence
  static constexpr const char* Cave = "cave";

  static void init();

  // Nothing when the track plays already. The course's track never repeats.
  static void play(const std::string& id, bool loop = true);
  static void stop();                                            // the track; the loop goes on
  static void setGameMusic(std::shared_ptr<SoundSource> track);  // for the next `play(Game)`

  static void playGameLoop();
  static void stopGameLoop();  // also one that waits for its time
  static bool isGameLoopPlaying();

  // Another tune, for which track and loop wait: they go on where they were when it has ended. It plays at
  // the effects' volume, and not at all where these are silent. Once broken off it goes on at its place.
  static void playInterlude(const std::shared_ptr<SoundSource>& tune);  // nothing while one plays
  static void breakInterlude();
  static void endInterlude();  // `stop` ends it, too

  // Every `pause` wants its own `unpause`.
  static void pause();
  static void unpause();

  // For what is playing now.
  static void volumeChanged(double volume);
  static void mutingChanged(bool muted);
  static void setBackground(bool inBackground);
};
