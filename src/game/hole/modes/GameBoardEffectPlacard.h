#pragma once

#include <memory>

#include "game/hole/modes/TopBarMessageQueue.h"
#include "platform/core/Geometry.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class GenericEaser;
class VortImage;
class VortTexture;

// Big letters that drop in at the top of the board when the message queue gives them their turn, and fly out
// again when it is over.
class GameBoardEffectPlacard : public VortElementContainer {
 public:
  void queue();
  virtual void hide(bool forceHide = false);                        // forceHide: what it announces is over
  void forgetQueue() { _queueId = TopBarMessageQueue::NoMessage; }  // the queue has dropped all that waited
  bool isShowing() const { return _isShowing; }

 protected:
  static constexpr double PlacardOnScreenTime = 1.5;  // seconds, as those below
  static constexpr double SHOW_TIME = 0.5, HIDE_TIME = 0.3;

  GameBoardEffectPlacard(PlayBoard& board, std::shared_ptr<VortTexture> texture);
  void setUp() override;

  virtual void show();
  virtual bool isWanted() const { return true; }  // asked when its turn has come
  // The queue has refused it: it stays out of sight, but what it sends is sent.
  virtual void bypassDisplay();
  void giveWay() { hide(); }

  // The letters, what stands before them and a line that belongs to them, in the middle of the screen. The
  // line stands below, or behind the letters where the cards leave no room below. Widths in units.
  struct Arrangement {
    double scale;  // of all parts
    double left;
    Point line;  // its middle
  };
  Arrangement arrange(double widthBefore, double lineWidth);
  std::shared_ptr<VortImage> addCentred(const std::shared_ptr<VortTexture>& texture, double x, double y);

  PlayBoard& Board;
  std::shared_ptr<VortImage> PlacardImage;

 private:
  void takeTurn();
  void deQueue();
  void endMotion();

  std::shared_ptr<VortTexture> _texture;
  std::weak_ptr<GenericEaser> _motion;
  int _queueId = TopBarMessageQueue::NoMessage;
  bool _isShowing = false;
};
