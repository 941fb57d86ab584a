#pragma once

#include <optional>
#include <vector>

#include "framework/Gate.h"
#include "platform/core/Geometry.h"
#include "renderer/elements/VortElementContainer.h"

class ItemShelf;
class LivesStrip;
class VortImage;
class VortRect;
class VortStage;
class VortTexture;

// Bought goods arrive: their pictures gather in a heap that flies to the middle of the screen, and leave it
// one by one for the store within the hole, for the strip, or for a given point. The player's goods have
// changed before; only the strip's count of lives follows the pictures.
//
// The dispenser starts when it is made, and takes itself away. As long as it is on the stage, the stage takes
// no taps.
class DispensePowerupCards : public VortElementContainer {
 public:
  static constexpr double CARD_DISPENSE_TIME = 0.5;  // of a picture's flight
  static constexpr double MOVE_TO_POSITION_TIME = 0.3;
  static constexpr int LIFE = 0;  // among the items

  // quantities: for the items at the same places, 1 where there is none. startingPos and endingPos are points
  // of the stage's bottom layer, the screen's middle without an end; cardDest is one of the stage: without it
  // the goods find their own way. onComplete is called once, at the end.
  DispensePowerupCards(const std::vector<int>& cards, const std::vector<int>& quantities, Point startingPos,
                       double startingScale = 1, std::optional<Point> endingPos = std::nullopt,
                       double endingScale = 1, std::optional<Point> cardDest = std::nullopt,
                       double cardDestScale = 1, Callback<> onComplete = nullptr);
  void setUp() override;

 protected:
  void attach() override;
  void detach() override;

 private:
  using Icon = std::shared_ptr<VortImage>;

  void buildHeap();
  void darken();
  void fadeDarkness(double alpha, bool remove);
  void flyToEndingPos();

  void dispense();
  void chooseDestinations();
  void sendNext();
  void fly(const Icon& icon, int item);
  void landed(const Icon& icon, int item);
  void lifeArrived();
  void hideStrip();
  void showNextGroup();
  void nextGroupShown();

  void clockCleared();
  void finish();

  bool goesToShelf() const { return _destination == Destination::Shelf; }
  std::shared_ptr<ItemShelf> shelf() const;
  int itemToSend() const { return _items[_numSent]; }

  enum class Destination { Given, Shelf, Strip };

  std::vector<int> _items;  // one entry a picture, in the order of their flights
  std::size_t _numSent = 0;
  int _numLives = 0;  // still to arrive
  std::vector<std::shared_ptr<VortTexture>> _textures;

  Point _startingPos, _endingPos;
  double _startingScale, _endingScale;
  std::optional<Point> _givenDest;
  double _cardDestScale;
  Callback<> _onComplete;

  Gate::Hold _noTaps;
  std::shared_ptr<VortStage> _stage;
  std::shared_ptr<LivesStrip> _strip;
  Destination _destination = Destination::Given;
  std::shared_ptr<VortElementContainer> _heap, _inFlight;  // the first to go lies on top of the heap
  std::shared_ptr<VortRect> _darkness;
  Point _cardDest, _lifeDest;  // in the frame of `_inFlight`
  int _currentItem = LIFE;     // of the group that is being sent
  Icon _finalIcon;             // its landing ends the group
  bool _hidesStrip = false;
  bool _finished = false;
};
