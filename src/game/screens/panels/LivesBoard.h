#pragma once

#include <array>
#include <memory>

#include "platform/core/Event.h"
#include "renderer/elements/VortElementContainer.h"

class Button;
class Clip;
class VortTextRendered;

// The face of GetMoreLivesDialog: title, countdown, two rows of offers in the layout that the settings
// choose, and the check box for the reminder. It shows; what a tap does is the dialog's business.
class LivesBoard : public VortElementContainer {
 public:
  enum Offer { Refill, Expand, Free, Ask, OfferCount };

  void setUp() override;

  const std::shared_ptr<Button>& button(Offer offer) const {
    return _buttons[offer];
  }  // none without its panel
  VortElement& checkBox() const { return *_checkBox; }
  void setChecked(bool isChecked) { _check->visible = isChecked; }
  void showCountdown(double seconds);
  void hideCountdown();

 private:
  enum class Place { Wide, Left, Right };
  void addRows(Clip& art);
  void addPanel(Clip& art, Offer offer, Place place, double top);
  void addCountdown(const Clip& art);

  std::array<std::shared_ptr<Button>, OfferCount> _buttons;
  std::shared_ptr<VortElement> _checkBox, _check, _nextLabel;
  std::shared_ptr<VortTextRendered> _newLifeIn;
};
