#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/hole/board/GameMode.h"
#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "platform/data/Value.h"

class CourseDescriptor;
class GameBackground;
class PlayBoard;
class HoleChallenge;
class HoleSettings;

// One hole of a course: its place on the map, and the answer to every question about its rules. Those stand
// in the hole settings (GameSettings::Holes) and are read at each question, so that new settings count at
// once. Only the hole in play keeps its rules:
//
//   const auto hole = MapCourses::getHoleByID(PlayerItems::getCurrentHoleID());
//   const auto played = hole->inPlay();
class HoleDescriptor : public Object {
 public:
  static constexpr std::size_t NumbersPerCurve = 6;

  // Pin and path in map units; the path to the next hole in curves of six numbers each: start, control, end.
  // Without a mode, the hole's id tells it.
  HoleDescriptor(int courseID, int holeID, int holeNumber, int x, int y, std::vector<double> beziers,
                 std::optional<GameMode> mode = std::nullopt);
  void setUp() override;  // joins its course, in place of an earlier hole of the same id
  static std::shared_ptr<HoleDescriptor> buildFromJSON(int courseID, const ValueMap& holeObj);

  const int id;  // counts through all courses
  const int courseID;
  const int number;  // within the course, from 1
  const int x, y;
  const std::vector<double> pathBezier;  // begins at the pin
  const GameMode gameMode;
  std::string gagImage, gagThumbTexture;  // of the postcard, if the hole has one
  std::optional<Point> gagCamera;         // the middle of the camera that waits for it, in map units

  std::shared_ptr<CourseDescriptor> course() const;  // none: unknown
  bool isTournament() const;
  std::shared_ptr<GameBackground> background() const;
  int displayNumber() const;  // as the player reads it
  bool cartFacesLeft() const;
  bool hasGag() const { return !gagThumbTexture.empty(); }
  std::string toString() const { return "HoleDescriptor " + std::to_string(id); }

  bool isTutorial() const { return id <= 2; }
  bool isTimed() const { return gameMode.isTimed; }
  bool getEndAfterChallenge() const { return gameMode.endAfterObjective; }
  int getChallengeTime() const { return 60; }  // seconds of a timed hole

  // The list of the hole's settings, one layout for each tableau (HoleLayouts.h).
  ValueList& layout() const;
  int par() const;
  int unlockStars() const;  // stars that the player needs to enter
  bool hasStars() const;
  // Scores of one, two and three stars; empty for the daily hole. Worked out at the first question.
  const std::vector<int>& starCriteria() const;

  std::string getChallengeType() const;
  std::vector<int> getChallengeParams() const;
  std::string getChallengeDescription() const;
  std::shared_ptr<HoleChallenge> buildChallenge(PlayBoard& board) const;
  // Sets the board's clock and modes for this hole, and builds its challenge.
  std::shared_ptr<HoleChallenge> customizeBoard(PlayBoard& board) const;

  int drawPileCount() const;  // 0: unlimited
  int getNumCardsToAddToDrawPile(int round) const;
  // Kinds of critter cards that may be dealt; none: no critters at all.
  std::optional<ValueList> getBonusCards(bool overrideTutorial = false) const;
  // Ids of the items that hide in the draw pile, by chance.
  std::vector<int> getDrawPilePowerups(int forRound = -1) const;
  std::vector<int> getPlusFivePowerups() const;  // in bought cards

  bool isPowerupTutorial() const;
  bool shouldDisableTableauScripting() const;  // the lesson has been learnt

  // The same hole with a copy of its verified rules, which no setting that arrives later changes. It is not
  // on the map.
  std::shared_ptr<HoleDescriptor> inPlay() const;

 private:
  HoleSettings& settings() const;
  const std::vector<int>& scoreThresholds() const;  // also of the daily hole
  double baseScore() const;
  std::vector<int> pickPowerups(const ValueList& chances) const;

  std::shared_ptr<HoleSettings> _ownRules;  // of a hole in play
  mutable std::optional<std::vector<int>> _scoreThresholds;
};
