#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "game/kit/ui/DialogBase.h"

class VortTextRendered;

// Base of the boards that drop into the middle of the screen to present one power-up: its name on a banner,
// its pictures in a row or in a gift box, a window with a text, and one button, which falls off when pressed.
// The art is link_itemDialog.
//
// Pictures belong to the derived class.
class ItemDialogBase : public DialogBase {
 public:
  using Picture = std::shared_ptr<VortElement>;
  static constexpr int DEFAULT_MULTIPLIER_TEXT_SIZE = 75;
  static constexpr int OnTop = std::numeric_limits<int>::max();

  struct Content {
    std::string title, description;
    std::string advanceLabel = "";
    Callback<> onClose = nullptr;  // once the dialog has left
    bool showCloseButton = true;
    int itemMultiplier = 1;
    bool useGift = false;
    bool darken = false;
  };
  explicit ItemDialogBase(Content content);
  void setUp() override;

  void showCloseButton() override;

  // The item row. A picture has its pivot in its middle and stands on the row; `addItem` puts it just beneath
  // the top one.
  void addItemAt(const Picture& item, double offsetX = 0, double offsetY = 0, double rotation = 0,
                 int index = OnTop);
  void addItem(const Picture& item, double offsetX = 0, double offsetY = 0, double rotation = 0);
  void removeItem(const Picture& item);
  // The gift box; without one nothing happens.
  void addGiftItem(const Picture& item, double offsetX = 0, double offsetY = 0, double rotation = 0);
  void removeGiftItem(const Picture& item);

  // Pictures leave for good, the top one first, for a point of the base layer.
  struct Arc {
    Point destination;
    double scale = 1, alpha = 1;
    double staggerSeconds = 0;
    bool burst = false;
    Callback<> onComplete = nullptr;  // when the last has landed, or the hole ends
  };
  void spinArcItemsTo(const Arc& arc);
  void spinArcGiftsTo(const Arc& arc);  // they bounce out of the box and fly with the row

  // Makes the button, or brings it back. The handler's object is held weakly.
  void showAdvanceButton(const Listener& onAdvance = nullptr);
  void updateMask();  // after adding to _maskContents

 protected:
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;
  void createMultiplierText(int multiplier, int size = DEFAULT_MULTIPLIER_TEXT_SIZE);  // 1: no badge
  void resetAdvanceButton();
  virtual void onAdvanceClicked(Event& tap);

  std::shared_ptr<VortElementContainer> _bgBase;  // holds all that the panel shows
  std::shared_ptr<VortImage> _mask;               // the shape of the window
  std::shared_ptr<VortElementContainer> _maskContents;
  std::shared_ptr<VortTextRendered> _descriptionText;
  std::shared_ptr<Button> _advanceButton;

 private:
  struct Placement {
    Point place;
    double rotation = 0, scaleX = 1, scaleY = 1;
  };
  struct Placeholders {
    Placement item, advance, gift;
  };
  Placeholders buildPanel();
  std::shared_ptr<VortImage> raisePiece(const char* name);
  void buildGiftBox(Point place);
  void buildWindow();
  void buildBadgeAndBanner();

  void advanceButtonGone();
  void throwPicture(const Picture& picture, const Arc& arc, bool isLast);
  void endArcs();

  Content _content;
  Listener _onAdvance;
  std::shared_ptr<VortImage> _bg, _giftMask;
  std::shared_ptr<VortElementContainer> _itemContainer, _giftContainer, _multiplierContainer;
  std::shared_ptr<VortTextRendered> _multiplierText;
  std::shared_ptr<VortElementContainer> _advanceHolder;  // what falls off
  Placement _advanceHome;
  bool _isAdvanceButtonFalling = false, _resetsAdvanceButton = false;
  std::vector<Picture> _flying;
  Callback<> _onArcsEnded;
};
