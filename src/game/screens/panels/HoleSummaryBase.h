#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/kit/ui/DialogBase.h"

class Clip;
class HoleDescriptor;
class HoleLeaderboard;
class TextField;

// What the panels before and after a hole share: the hanging board with the hole's goals, the way back to the
// map, the heart that pays for a try, a character beside the board and the friends' scores below it.
class HoleSummaryBase : public DialogBase {
 public:
  using Hole = std::shared_ptr<HoleDescriptor>;

  explicit HoleSummaryBase(Hole hole);

  const Hole& hole() const { return _hole; }
  const std::shared_ptr<VortImage>& character() const { return _character; }  // or none

  // Lifts the board of the panel that is shown, if one is, until the dialog has left.
  static void makeRoomFor(EventDispatcher& dialog);

 protected:
  static constexpr double HeartScale = 0.56;  // at rest

  // The steps of `initDialog`, in this order.
  std::shared_ptr<Clip> makeArt(int frame, const Listener& onBackToMap);
  // The hole's challenge, and "clear all cards" unless that is the challenge. Answers their fields.
  std::vector<std::shared_ptr<TextField>> writeObjectives(const Clip& art) const;
  void convertArt(const std::shared_ptr<Clip>& art, std::vector<std::string> movingPieces);
  std::shared_ptr<Button> addButton(const char* name, const ButtonStyle& style,
                                    std::optional<std::string> label, const Listener& onTap, Point place,
                                    double turn = 0, double textMargin = 18);
  void makeCharacter();

  void slideInCharacter();
  virtual void showLeaderboard();
  void consumeHeart(const Callback<>& onDone);
  void onLeaving() override;
  void cleanup() override;

  Hole _hole;
  std::shared_ptr<VortElementContainer> _content, _upper;
  std::shared_ptr<VortImage> _heart, _heartPaper;
  std::shared_ptr<Button> _backToMapButton;

 private:
  void raiseCharacter();
  void slideOutCharacter();
  void slideBoard(double y);
  void lowerBoard();

  std::shared_ptr<VortImage> _character;
  std::weak_ptr<GenericEaser> _characterSlide, _boardSlide;
  std::shared_ptr<HoleLeaderboard> _leaderboard;
};
