#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"

class CardFrame;
class Event;
class GameBoard;
class GenericEaser;
class VortElementContainer;
class VortTarget;

// The draw pile as it lies on the table: a deck, a few backs with the button on top, and the frame that holds
// all piles and counts the cards. It slides in and out with that frame.
class DrawPile : public Object {
 public:
  using Layer = std::shared_ptr<VortElementContainer>;

  // The board owns this, which keeps what everybody sees of the pile.
  DrawPile(GameBoard& board, CardBoard::DrawView& view)
      : _board(board),
        _deck(view.deck),
        _area(view.area),
        _backs(view.backs),
        _button(view.button),
        _frame(view.frame) {}
  void buildFrame(VortElementContainer& layer);
  void buildPile(const Layer& area);
  void buildTapArea(VortElementContainer& layer);

  const std::shared_ptr<VortTarget>& tapArea() const { return _tapArea; }

  void renew(const std::shared_ptr<SeededRand>& rand);  // a fresh deck
  void showCount();
  void setXRayCard();
  void addCards(int howMany, std::vector<DeckCard> cards, bool animate);

  void place(double x);  // in double deal elsewhere
  double x() const;
  void slideIn(const Callback<>& onDone);
  void slideOut();
  void slideBack();  // and stay after all
  void hide(bool hide, bool remove);

 private:
  void onTap(Event& event);
  void change(bool isRemoval, const std::optional<DeckCard>& given);
  DeckCard makeExtraCard();

  GameBoard& _board;
  std::shared_ptr<DrawDeck>& _deck;
  Layer &_area, &_backs;
  GameCard::Ptr& _button;
  std::shared_ptr<CardFrame>& _frame;
  std::shared_ptr<VortTarget> _tapArea;
  double _frameY = 0, _areaY = 0;                       // at rest
  std::weak_ptr<GenericEaser> _frameSlide, _areaSlide;  // on their way out
};
