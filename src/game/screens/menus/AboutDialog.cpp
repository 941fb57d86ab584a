#include "game/screens/menus/AboutDialog.h"

#include <string>
#include <utility>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "game/screens/menus/CreditsDialog.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Shape.h"
#include "platform/services/Application.h"
#include "platform/services/Locale.h"
#include "platform/services/SystemBrowser.h"

namespace {

// The logo stands out above the box.
constexpr double AboutBoxWider = 40, AboutBoxLower = 20;
constexpr Point AboutArtInBox{15, -40};

// In the device library's own view where that is wanted and there; else in the browser.
void showMakersPage(bool useLibrary, void (*showInLibrary)(), const std::string& url) {
  if (useLibrary && ZIREvaInterface::isSupported()) return showInLibrary();
  if (!plainLowerCase(url).starts_with("https://")) return Console::warning("No https address for this page");
  Platform::the().browser->open(url);
}

}  // namespace

std::shared_ptr<AboutDialog> AboutDialog::showDialog(const Callback<>& closure, bool useDimmer) {
  closeOpenDialog();
  const auto art = MenuArt::create("PauseOptionsAboutDialog");
  art->findAs<Clip>("inst_logo")->gotoAndStop(plainLowerCase(LocalizedStrings::Language));
  art->setScaleX(PauseMenu::SCALER);
  art->setScaleY(PauseMenu::SCALER);
  const auto box = make<AboutDialog>(art, closure);
  if (useDimmer) box->_myDimmer = Dimmer::addDimmer();
  KestrinTarvo::ModalOverlay->addChild(box);
  center(*box);
  OpenDialog = box;
  return box;
}

AboutDialog::AboutDialog(std::shared_ptr<Clip> contents, const Callback<>& closure)
    : GenericDialog("", "", {}, closure, BUTTON_STYLE_BG, {}, 0, 0,
                    static_cast<int>(contents->width() + AboutBoxWider),
                    static_cast<int>(contents->height() - AboutBoxLower)),
      _about(std::move(contents)) {}

void AboutDialog::setUp() {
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
  MenuArt::write(*_about, label, L[key]);
  MenuArt::makeButton(_about->find(button), bind(onPressed));
}

void AboutDialog::showTerms() {
  showMakersPage(GameSettings::UseZirevaLegal, &ZIREvaInterface::showLegal, GameSettings::LegalURL);
}

void AboutDialog::showSupport() {
  showMakersPage(GameSettings::UseZirevaSupport, &ZIREvaInterface::showSupport, GameSettings::SupportURL);
}

void AboutDialog::showPrivacy() {
  showMakersPage(GameSettings::UseZirevaPrivacy, &ZIREvaInterface::showPrivacy, GameSettings::PrivacyURL);
}

void AboutDialog::showCredits() {
  CreditsDialog::showDialog();
}
