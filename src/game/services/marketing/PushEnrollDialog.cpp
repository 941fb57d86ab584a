/*
 * Asks the player, in the game's own dialog, whether he wants push notifications, and stores the
 * answer. `showDialog` first checks whether asking makes sense and otherwise runs the caller's
 * closure at once; `show` asks without these checks. "Yes" and "not now" both write to
 * LocalStorage and close, and `cleanup` then registers with the device library if it reports push
 * as enabled.
 */
#include "game/services/marketing/PushEnrollDialog.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"

namespace {

// Indexed by message type, counted from PUSH_DIALOG_MESSAGE_1, so the rows must keep the order of
// those constants. The constructor clamps the type to this range.
constexpr struct {
  const char *title, *text, *yes;
} PushPromptTexts[] = {{"PUSH_NOTIFICATION_TITLE", "PUSH_NOTIFICATION_BODY_1", "YOU_BET"},
                       {"PUSH_NOTIFICATION_TITLE", "PUSH_NOTIFICATION_BODY_2", "YOU_BET"},
                       {"PUSH_NOTIFICATION_TITLE", "PUSH_NOTIFICATION_BODY_3", "YOU_BET"},
                       {"PUSH_NOTIFICATION_TITLE_2", "PUSH_NOTIFICATION_BODY_4", "DO_IT"}};

void poseButton(Button& button, const char* name, Point place, Point scale, double turn) {
  button.name = name;
  button.setX(place.x);
  button.setY(place.y);
  button.setScaleX(scale.x);
  button.setScaleY(scale.y);
  button.setRotation(turn);
}

// Counts sessions, not days. With a threshold of 5 and a refusal in session 12, session 15 is
// still too early (3 < 5), while session 17 may ask again.
bool wasPushRefusedLately() {
  const double sessionsSince = LocalStorage::Data()["SessionCount"].number() -
                               LocalStorage::GameData()["pushNotificationSessionCount"].number();
  return sessionsSince < GameSettings::PushNotificationSessionThreshold;
}

}  // namespace

// The closure runs in every case, at once or when the dialog closes, so callers can put their next
// step there. `forceDialog` overrides a recent refusal, but not a device without push or one where
// it is already enabled.
void PushEnrollDialog::showDialog(int messageType, bool forceDialog, const Callback<>& closure,
                                  const std::string& friendName) {
  if (!DevicePlatform::isPushSupported || ZIREvaInterface::pushNotificationEnabled()) return closure();
  if (!forceDialog && wasPushRefusedLately()) return closure();
  make<PushEnrollDialog>(messageType, closure, friendName)->show();
}

void PushEnrollDialog::show(int messageType, const Callback<>& onShow) {
  make<PushEnrollDialog>(messageType, nullptr, "")->show(onShow);
}

// The prompt before a message to a friend closes no other dialog: the player goes back to the friend's card.
PushEnrollDialog::PushEnrollDialog(int messageType, const Callback<>& closure, std::string friendName)
    : PopUpDialog(messageType != PUSH_DIALOG_MESSAGE_4),
      _messageType(std::clamp<int>(messageType, PUSH_DIALOG_MESSAGE_1, PUSH_DIALOG_MESSAGE_4)),
      _friendName(std::move(friendName)) {
  callOnClose(closure);
}

void PushEnrollDialog::initDialog() {
  constexpr double Margin = 18;
  constexpr Point BoardCorner{320, -180};
  constexpr double CloseInset = 5;
  const auto& texts = PushPromptTexts[_messageType - PUSH_DIALOG_MESSAGE_1];
  const auto art = Platform::the().symbols->create("link_push_optIn");
  writeArtText(*art, "inst_headerText", L[texts.title]);
  writeArtText(*art, "inst_captionText", LocalizedStrings::fill(L[texts.text], {{"%friend%", _friendName}}));
  // The art becomes a texture here, so its texts have to be written before; later changes to `art`
  // would not show.
  addImage(VortUtils::displayObjectToTexture(art));

  const auto addButton = [&](const ButtonStyle& style, const char* labelKey, const Listener& onTap) {
    return addChild(make<Button>(style, L[labelKey], onTap, Margin, TextStyles::IVORY_OUTLINE));
  };
  poseButton(*addButton(ButtonStyle::WhiteBig, "NOT_NOW", bind(&PushEnrollDialog::onNotNow)), "no",
             {-140, 100}, {0.7, 0.9}, -2);
  poseButton(*addButton(ButtonStyle::OrangeBig, texts.yes, bind(&PushEnrollDialog::onYes)), "yes", {140, 100},
             {0.9, 0.9}, 4.8);
  // Has to come before the next call, which uses `_closeButton`.
  initCloseButton();
  // Positions count from the dialog's origin, which is put at the middle of the screen below. The
  // button lands at (315, -175), 5 units inside the board's upper right corner.
  poseButton(*_closeButton, "close", {BoardCorner.x - CloseInset, BoardCorner.y + CloseInset}, {0.7, 0.7},
             15);
  showCloseButton();
  setX(AppBase::ScreenWidth / 2.0);
  setY(AppBase::ScreenHeight / 2.0);
}

// The answer is stored before `close`, so it is already there when the caller's closure runs.
void PushEnrollDialog::onYes() {
  LocalStorage::GameData()["pushNotificationsRegistered"] = true;
  LocalStorage::update();
  close();
}

void PushEnrollDialog::onNotNow() {
  LocalStorage::GameData()["pushNotificationsRegistered"] = false;
  // Remembers the session of the refusal, from which `wasPushRefusedLately` counts.
  LocalStorage::GameData()["pushNotificationSessionCount"] = LocalStorage::Data()["SessionCount"].integer();
  LocalStorage::update();
  close();
}

// Closing by the corner button is a refusal like "not now", and starts the same waiting time.
void PushEnrollDialog::onClickClose(Event&) {
  onNotNow();
}

// Runs after either answer, so it asks the library for the current state instead of relying on
// which button was tapped.
void PushEnrollDialog::cleanup() {
  PopUpDialog::cleanup();
  if (ZIREvaInterface::pushNotificationEnabled()) ZIREvaInterface::ph_RegisterForPushNotifications();
}
