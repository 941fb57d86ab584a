#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class GameCard;
class VortImage;
class VortRect;
class VortText;
class VortTextRendered;

// The frame around draw pile and discard piles: a back part, which is this element, and a front layer that
// the board puts over the cards. It counts the cards that are left and lets the player see the next one
// (X-ray vision).
//
// The streak meter joins the front layer as its lowest child.
class CardFrame : public VortElementContainer {
 public:
  explicit CardFrame(PlayBoard& board) : _board(board) {}  // owns this
  void setUp() override;
  void setY(double y) override;  // of both layers

  const std::shared_ptr<VortElementContainer>& front() const { return _front; }

  // Once, on holes with a limited draw pile; `setCardsLeft` does nothing before.
  void showCardCount();
  void setCardsLeft(int count);
  // How thick the board's draw pile looks.
  void updateCardStack(int count) const;
  void cardHitPail();  // the pail is knocked when a card leaves or lands

  void setCardCount(int cardCount = 2);  // 3: room for a second discard pile
  void setWidth(double width, double offset = 0);

  void remove();   // both layers
  void cleanup();  // X-ray vision ends

  void xRayStart(const Callback<>& onComplete);
  void activateXRayVision(bool on);                         // not with an empty draw pile
  void setXRayCard(const std::shared_ptr<GameCard>& card);  // none: ends
  void xRayPause();
  void xRayResume();

 private:
  void buildFront();
  void onXRayUpdate(UpdateEvent& event);
  void showXRayCard(bool visible);  // still faded out

  // CardFrameXRay.cpp: the steps of `xRayStart`.
  Point xRayPlace() const;  // on the board's layer for effects
  void xRayWhirl();
  void xRaySparks();
  void xRayFlash();
  void xRayBegin();

  PlayBoard& _board;
  std::shared_ptr<VortElementContainer> _front;
  std::shared_ptr<GameCard> _xRayVisionCard;
  std::shared_ptr<VortImage> _back, _pail, _footer;

  std::shared_ptr<VortElementContainer> _drawPileCount;
  std::shared_ptr<VortImage> _manyLeft, _fewLeft;
  std::shared_ptr<VortTextRendered> _cardsLeftLabel;
  std::shared_ptr<VortText> _cardsLeftCount;  // none before `showCardCount`

  bool _useXRayVision = false;
  bool _xRayPaused = false;
  double _xRaySeconds = 0;  // into the cycle
  std::shared_ptr<VortRect> _flash;
  Callback<> _onXRayStarted;
};
