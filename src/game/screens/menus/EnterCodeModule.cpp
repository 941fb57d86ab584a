/*
 * Runs the entry of a tournament event's code as a small cycle around one text field: a prompt,
 * the typing, then a verdict in the same field. Focus empties the field and starts the typing;
 * Enter or loss of focus leads to `submit`, which compares the text with the event's code, and
 * `_isTyping` keeps one entry from being judged twice. A right code is stored and the map sign and
 * title strip are refreshed, while a wrong one opens the field again after a pause.
 */
#include "game/screens/menus/EnterCodeModule.h"

#include <string>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/marketing/EventUtils.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/services/Locale.h"

namespace {

constexpr std::uint32_t CodePromptColor = 0xFFF1C4, CodeTypingColor = 0xD6BFBA;
constexpr std::uint32_t CodeRightColor = 0x00FF22, CodeWrongColor = 0xFF0000;

// Text of blanks alone becomes empty: the first erase takes everything, and npos + 1 wraps to 0
// for the second. " ab " gives "ab".
std::string withoutOuterBlanks(std::string text) {
  constexpr const char* Blanks = " \t\r\n";
  text.erase(0, text.find_first_not_of(Blanks));
  return text.erase(text.find_last_not_of(Blanks) + 1);
}

}  // namespace

void EnterCodeModule::setUp() {
  constexpr int FrameWithField = 2;
  addArt("link_enterCode", FrameWithField);
  MenuArt::write(*_art, "codeLabel", L["PROMO_CODE"]);
  _field = _art->findAs<TextField>("inst_text");
  _field->setInput(true);
  _field->addEventListener("focusIn", bind(&EnterCodeModule::onFocusIn));
  _field->addEventListener("focusOut", bind(&EnterCodeModule::onFocusOut));
  _field->addEventListener("keyDown", bind(&EnterCodeModule::onKeyDown));
  say(L["TAP_TO_ENTER"], CodePromptColor);
  allowEntry();
  KestrinTarvo::Singleton->addEventListener(PlayerItems::HolesPlayedUpdatedEvent,
                                            bind(&EnterCodeModule::updateVisibility));
  updateVisibility();
}

void EnterCodeModule::cleanup() {
  _isTyping = false;
  UIModuleBase::cleanup();
}

void EnterCodeModule::updateVisibility() {
  // The last event found is kept when none asks any more, so its own `shouldEnterCode` then
  // decides.
  if (const auto event = TournamentEvent::getEventAskingForCode()) _event = event;
  visible = _event && _event->shouldEnterCode();
}

// The field takes no taps afterwards.
void EnterCodeModule::say(std::string_view text, std::uint32_t color) {
  Util::setText(_field, text);
  _field->setTextFormat({.color = color});
  _field->mouseEnabled = false;
}

void EnterCodeModule::allowEntry() {
  _field->mouseEnabled = true;
}

void EnterCodeModule::onFocusIn() {
  _isTyping = true;
  _field->setText("");
  _field->setDefaultTextFormat({.color = CodeTypingColor});
}

// The soft keyboard's dismissal ends here, too.
void EnterCodeModule::onFocusOut() {
  if (!_isTyping) return;
  if (!_field->text().empty()) return submit();
  _isTyping = false;
  say(L["TAP_TO_ENTER"], CodePromptColor);
  allowEntry();
}

void EnterCodeModule::onKeyDown(KeyEvent& key) {
  if (!_isTyping || key.keyCode != key::Enter) return;
  // Submitting clears `_isTyping` before the focus is dropped, so a focusOut that this causes
  // returns early instead of submitting again.
  submit();
  Platform::the().display->setFocus(nullptr);
}

void EnterCodeModule::submit() {
  constexpr double RetryMs = 1000;
  _isTyping = false;
  const std::string code = withoutOuterBlanks(_field->text());
  // Case doesn't count, and an empty entry is wrong even if the event's code were empty too.
  const bool isRight = !code.empty() && plainLowerCase(code) == plainLowerCase(_event->entryCode);
  if (isRight) {
    say(L["SUCCESS"], CodeRightColor);
    LocalStorage::Data()["entryCode"] = code;
    LocalStorage::update();
    MapSign::update();
    TitleScreen::updateNotificationStrip();
  } else {
    say(L["INVALID"], CodeWrongColor);
    // The verdict stays untappable for one second. The weak callback doesn't keep a closed module
    // alive.
    Timer::once(RetryMs, Callback<>(bind(&EnterCodeModule::allowEntry)).weak());
  }
  ValueMap extra;
  extra["promo_code"] = _event->entryCode;
  extra["promo_successful"] = isRight ? "1" : "0";
  EventUtils::customEvent("promo_code", 1, 1, {"marketing", "promo", ""}, extra);
}
