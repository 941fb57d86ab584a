/*
 * Opens the terms, support and privacy pages. Each method only fills in a `Page` from the
 * settings, and `show` picks the way: device library, browser or message box.
 */
#include "game/services/marketing/MakersPages.h"

#include <string>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/services/Locale.h"
#include "platform/services/SystemBrowser.h"

namespace {

// Lives only for the call of `show`; `url` refers to the setting itself.
struct Page {
  bool isLibrarys;
  void (*showInLibrary)();
  const std::string& url;
  const char *title, *text;  // keys
};

void show(const Page& page) {
  constexpr int BoxWidth = 800;
  if (page.isLibrarys && ZIREvaInterface::isSupported()) return page.showInLibrary();
  if (plainLowerCase(page.url).starts_with("https://")) return Platform::the().browser->open(page.url);
  GenericDialog::showDialog(L[page.title], L[page.text], {.width = BoxWidth});
}

}  // namespace

void MakersPages::showTerms() {
  show({GameSettings::UseZirevaLegal, &ZIREvaInterface::showLegal, GameSettings::LegalURL, "TERMS_OF_SERVICE",
        "TERMS_PAGE"});
}

void MakersPages::showSupport() {
  show({GameSettings::UseZirevaSupport, &ZIREvaInterface::showSupport, GameSettings::SupportURL, "SUPPORT",
        "SUPPORT_PAGE"});
}

void MakersPages::showPrivacy() {
  show({GameSettings::UseZirevaPrivacy, &ZIREvaInterface::showPrivacy, GameSettings::PrivacyURL, "PRIVACY",
        "PRIVACY_PAGE"});
}
