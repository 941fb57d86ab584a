/*
 * Lays ready-made art over a generic dialog box and fills in its texts, version and four buttons.
 * showDialog() closes the dialog that is open, prepares the art, and adds the new box to the modal
 * overlay and the open stack. setUp() places the art relative to the box's background and ties
 * each button to the page it opens.
 */
#include "game/screens/menus/AboutDialog.h"

#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "game/screens/menus/CreditsDialog.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/services/marketing/MakersPages.h"
#include "platform/core/Platform.h"
#include "platform/display/Shape.h"
#include "platform/services/Application.h"
#include "platform/services/Locale.h"

namespace {

// The logo stands out above the box.
constexpr double AboutBoxWider = 40, AboutBoxLower = 20;
constexpr Point AboutArtInBox{15, -40};

}  // namespace

std::shared_ptr<AboutDialog> AboutDialog::showDialog(const Callback<>& closure, bool useDimmer) {
  closeOpenDialog();
  const auto art = MenuArt::create("PauseOptionsAboutDialog");
  // The logo has a frame for each language, picked by its lower-case name.
  art->findAs<Clip>("inst_logo")->gotoAndStop(plainLowerCase(LocalizedStrings::Language));
  // Must come before the box is made, which takes its size from the scaled art.
  art->setScaleX(PauseMenu::SCALER);
  art->setScaleY(PauseMenu::SCALER);
  const auto box = make<AboutDialog>(art, closure);
  if (useDimmer) box->_myDimmer = Dimmer::addDimmer();
  KestrinTarvo::ModalOverlay->addChild(box);
  center(*box);
  OpenStack::push(box);
  return box;
}

// Art of 500 x 400 gives a box of 540 x 380. The base is built before _about, so contents can
// still be read here and is moved afterwards.
AboutDialog::AboutDialog(std::shared_ptr<Clip> contents, const Callback<>& closure)
    : GenericDialog("", "",
                    {.onClose = closure,
                     .buttonStyle = BUTTON_STYLE_BG,
                     .width = static_cast<int>(contents->width() + AboutBoxWider),
                     .height = static_cast<int>(contents->height() - AboutBoxLower)}),
      _about(std::move(contents)) {}

void AboutDialog::setUp() {
  // Comes first, as the background measured below belongs to the base.
  GenericDialog::setUp();
  // The panel takes the taps between the buttons, which would close the box.
  const Rect frame = _background->boundsIn(this);
  const auto panel = make<DisplayContainer>();
  const auto area = make<Shape>();
  area->rectangle(frame, {.alpha = 0});
  panel->addChild(area);
  addChild(panel);
  _about->setX(frame.x + AboutArtInBox.x);
  _about->setY(frame.y + AboutArtInBox.y);
  // Added after the panel, so the buttons lie above it and get their taps.
  addChild(_about);

  addButton("ToSButton", "ToSText", "TERMS_OF_SERVICE", &AboutDialog::showTerms);
  addButton("SupportBtn", "SupportText", "SUPPORT", &AboutDialog::showSupport);
  addButton("PrivacyBtn", "PrivacyText", "PRIVACY", &AboutDialog::showPrivacy);
  addButton("CreditsBtn", "CreditsText", "CREDITS", &AboutDialog::showCredits);
  MenuArt::write(*_about, "CopyrightSymbol", "©");
  MenuArt::write(*_about, "CopyrightText", L["TAVRIN_COPYRIGHT"]);
  MenuArt::write(*_about, "VersionText",
                 L["VERSION"] + " " + Platform::the().application->device.applicationVersion);
}

void AboutDialog::addButton(const char* button, const char* label, const char* key,
                            void (AboutDialog::*onPressed)()) {
  // Label and button are separate parts of the art, each found by its own name.
  MenuArt::write(*_about, label, L[key]);
  MenuArt::makeButton(_about->find(button), bind(onPressed));
}

void AboutDialog::showTerms() {
  MakersPages::showTerms();
}

void AboutDialog::showSupport() {
  MakersPages::showSupport();
}

void AboutDialog::showPrivacy() {
  MakersPages::showPrivacy();
}

void AboutDialog::showCredits() {
  // Closes this box too, as the credits close the open dialog before they appear.
  CreditsDialog::showDialog();
}
