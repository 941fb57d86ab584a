#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/kit/ui/HoleDialogBase.h"

class CardBoard;

// The panel that opens the first hole with a limited draw pile: a text, Bramwick peeking round its edge and a
// loose stack of cards. After three seconds or a tap it lifts away, while the cards fly into the draw pile
// and its counter counts up.
class TutorialIntro : public HoleDialogBase {
 public:
  // continueFunction runs when the last card has landed; never if the hole is left before.
  static std::shared_ptr<TutorialIntro> showHole3Intro(const Callback<>& continueFunction);

  // bramwick: the name of his symbol.
  TutorialIntro(std::string text, std::string bramwick, double bramwickX, int numCards = 10);
  void setUp() override;

 protected:
  void addToScene() override;
  void moveIn(const Callback<>& onArrived) override;
  void onLeaving() override;
  void moveOut(const Callback<>& onGone) override;
  void onVisible() override;
  void cleanup() override;

 private:
  void buildCards();
  std::shared_ptr<CardBoard> board() const;  // none once its hole is over
  void leave() { close(); }
  void flyToPile(const std::shared_ptr<VortImage>& card, int turn, CardBoard& board);
  void land(VortImage& card);

  const std::string _text, _bramwickSymbol;
  const double _bramwickX;
  const int _cardCount;
  std::weak_ptr<CardBoard> _board;
  Callback<> _continue;
  std::shared_ptr<VortImage> _bramwick;
  std::vector<std::shared_ptr<VortImage>> _cards;  // the top one last
  std::shared_ptr<VortElement> _clickMask;
  int _cardsLanded = 0;
};
