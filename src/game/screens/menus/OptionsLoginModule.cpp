/*
 * Switches the options panel between an offer to log in and the account of a player who has.
 * `setAccountInfo` is the common way back to rest: it stops the motions, puts the pieces in their
 * places and picks the block by the login state. A Facebook login runs as a chain of slides, each
 * starting the next step: the button sinks, Cancel comes out, and then the login begins. Touching
 * a button blocks its block of buttons at once, and the step that follows the press decides when
 * they work again.
 */
#include "game/screens/menus/OptionsLoginModule.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/Question.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Shape.h"

namespace {

constexpr double FacebookTravel = 20;  // downwards, while its login runs
constexpr double SlideSeconds = 0.2;

}  // namespace

void OptionsLoginModule::setUp() {
  addArt("PauseOptionsOptionsLoginModule");
  const auto title = _art->findAs<DisplayContainer>("TitleClip");
  Util::setMaskText(title, L["OPTIONS"]);
  Util::disableMouseAll(*title);
  setUpOffer();
  setUpAccount();
  setAccountInfo();
  MenuArt::makeButton(_art->find("CloseButton"), &PauseMenu::close, bind(&OptionsLoginModule::disableAll));
  KestrinTarvo::Singleton->addEventListener(PlayerItems::HolesPlayedUpdatedEvent,
                                            bind(&OptionsLoginModule::setAccountInfo));
}

void OptionsLoginModule::cleanup() {
  stopSlides();
  // Also stops the spinner's clip, which may still be playing if the menu closes during a login.
  showSpinner(false);
  KestrinTarvo::Singleton->removeEventListener(PlayerItems::HolesPlayedUpdatedEvent,
                                               bind(&OptionsLoginModule::setAccountInfo));
  UIModuleBase::cleanup();
}

void OptionsLoginModule::setUpOffer() {
  _offer = _art->findAs<DisplayContainer>("ConnectionBlock");
  _facebook = _offer->findAs<DisplayContainer>("FBConnectBtn");
  _others = _offer->findAs<DisplayContainer>("SubConnectionBlock");
  _cancel = _offer->findAs<DisplayContainer>("FBCancelButton");
  // Taken as authored, before anything slides. All later motion is measured from these, so
  // repeated logins don't let the pieces drift.
  _facebookRestY = _facebook->y();
  _othersRestY = _others->y();
  _cancelRestY = _cancel->y();

  MenuArt::write(*_offer, "SaveProgress", L["SAVE_PROGRESS"]);
  MenuArt::write(*_offer, "SeeFriends", L["SEE_FRIENDS"]);
  MenuArt::write(*_offer, "GetLives", L["GET_LIVES"]);
  MenuArt::write(*_others, "OrText", L["OR"]);
  MenuArt::write(*_cancel, "inst_text", L["CANCEL"]);
  MenuArt::makeButton(_facebook, bind(&OptionsLoginModule::showFBConnecting),
                      bind(&OptionsLoginModule::disableOffer));
  MenuArt::makeButton(_cancel, bind(&OptionsLoginModule::hideFBConnecting));
  addProviderButtons(*_others, &OptionsLoginModule::onOtherLogin, &OptionsLoginModule::disableOffer);
}

void OptionsLoginModule::setUpAccount() {
  _account = _art->findAs<DisplayContainer>("ConnectedBlock");
  MenuArt::write(*_account, "inst_manageText", L["MANAGE"]);
  MenuArt::write(*_account, "AddMoreText", L["ADD_MORE"]);
  MenuArt::makeButton(_account->find("ManageButton"), bind(&OptionsLoginModule::onManage),
                      bind(&OptionsLoginModule::disableAccount));
  addProviderButtons(*_account, &OptionsLoginModule::onManage, &OptionsLoginModule::disableAccount);
}

// Those that the block has and the settings allow. The art has them in a full row; fewer keep its middle.
void OptionsLoginModule::addProviderButtons(const DisplayContainer& block, Step onPressed, Step onTouched) {
  constexpr double Spacing = 72;
  const std::pair<const char*, bool> providers[] = {{"FBConnectBtn", true},
                                                    {"TConnectBtn", GameSettings::TwitterSupported},
                                                    {"ContactsConnectBtn", true},
                                                    {"GPConnectBtn", GameSettings::GooglePlusSupported}};
  std::vector<std::shared_ptr<DisplayObject>> row;
  double x = 0;
  int count = 0;
  for (const auto& [piece, isSupported] : providers) {
    if (!block.has(piece)) continue;
    const auto button = block.find(piece);
    // Buttons that the settings rule out count towards the middle too, since the art was laid out
    // with them.
    x += button->x();
    ++count;
    button->visible = isSupported;
    if (isSupported) row.push_back(button);
  }
  // The mean x is the row's middle, and half the new row's width is taken off it. Four buttons at
  // 0, 72, 144 and 216 have their middle at 108; if two remain, they start at 108 - 36 = 72 and
  // stand at 72 and 144.
  x = x / count - Spacing * static_cast<double>(row.size() - 1) / 2;
  for (const auto& button : row) {
    button->setX(std::exchange(x, x + Spacing));
    MenuArt::makeButton(button, bind(onPressed), bind(onTouched));
  }
}

// What shows.

void OptionsLoginModule::setAccountInfo() {
  stopSlides();
  _isConnecting = false;
  _cancel->visible = false;
  // Parks the hidden Cancel where the Facebook button sinks to, so that it later slides out from
  // there.
  _cancel->setY(_facebookRestY + FacebookTravel);
  _facebook->setY(_facebookRestY);
  showSpinner(false);
  _others->setY(_othersRestY);
  _others->visible = true;

  const bool isLoggedIn = LoginHelper::isLoggedIn();
  _account->visible = _account->mouseChildren = isLoggedIn;
  _offer->visible = !isLoggedIn;
  // Lifts the block that a touch or a running login has put on the offer.
  enableOffer(!isLoggedIn);
  if (isLoggedIn) showAccount();
}

void OptionsLoginModule::showAccount() {
  constexpr double RoomForIcon = 17;
  MenuArt::write(*_account, "LoginName", LocalizedStrings::toUpperCase(LoginHelper::getLoginName()));
  MenuArt::write(*_account, "NumStarsText", std::to_string(PlayerItems::getTotalStars()));
  showPicture();
  const bool hasFacebook = LoginHelper::isFacebookConnected();
  const auto photo = _account->find("Photo");
  _account->find("FBIcon")->visible = hasFacebook;
  // Centred under the photo, and 17 further right when the Facebook icon needs room: a photo at 10
  // that is 100 wide gives 60, or 77 with the icon.
  _account->find("ManageButton")->setX(photo->x() + photo->width() / 2 + (hasFacebook ? RoomForIcon : 0));
}

// Builds the picture anew each time and takes the former one out, so refreshes don't pile up. A
// portrait of 110 behind a rounded window of 100, moved by -5 and -7, loses 5 at each side, 7 at
// the top and 3 at the bottom.
void OptionsLoginModule::showPicture() {
  constexpr double Size = 110, Window = 100, Corner = 16;
  constexpr Point Offset = {-5, -7};
  const auto player = FriendsList::getSelfData();
  player->setProfilePic(LoginHelper::getPictureURL());
  if (_picture) _picture->removeFromParent();
  _picture = make<DisplayContainer>();
  const auto portrait = player->getProfilePic(Size);
  portrait->setX(Offset.x);
  portrait->setY(Offset.y);
  const auto window = make<Shape>();
  window->roundedRectangle({0, 0, Window, Window}, Corner, Corner, {});
  _picture->addChild(portrait);
  _picture->addChild(window);
  _picture->setMask(window);
  _account->findAs<DisplayContainer>("inst_Avatarbg")->addChild(_picture);
}

// Logins may end after the menu has closed, when there is nothing left to refresh.
void OptionsLoginModule::refreshIfOpen() {
  if (onStage()) setAccountInfo();
}

// In place of the Facebook button's label.
void OptionsLoginModule::showSpinner(bool isShown) {
  MenuArt::write(*_facebook, "inst_text", isShown ? "" : L["CONNECT_NOW"]);
  const auto spinner = _facebook->findAs<Clip>("FBConnectingSpinner");
  spinner->visible = isShown;
  isShown ? spinner->gotoAndPlay(1) : spinner->gotoAndStop(1);
}

void OptionsLoginModule::enableOffer(bool isEnabled) {
  ButtonUtils::enableButton(*_facebook, isEnabled);
  _others->mouseChildren = isEnabled;
}

void OptionsLoginModule::disableAll() {
  disableOffer();
  disableAccount();
}

// Logins.

void OptionsLoginModule::onOtherLogin() {
  // The touch has disabled the offer. It is enabled again before the login starts, so a login that
  // is given up leaves the buttons working.
  enableOffer(true);
  LoginHelper::startGenericLogin(bind(&OptionsLoginModule::refreshIfOpen));
}

// Serves the Manage button and the provider buttons of the account alike. What opens depends on
// the kind of login: account settings for one, a question about logging out for the other.
void OptionsLoginModule::onManage() {
  _account->mouseChildren = true;
  if (LoginHelper::isLoggedInWithRave()) {
    LoginHelper::showAccountSettings(bind(&OptionsLoginModule::refreshIfOpen));
  } else if (LoginHelper::isLoggedInWithTAVID()) {
    Question::ask(L["LOG_OUT"], LoginHelper::getLoginName(), bind(&OptionsLoginModule::logOut));
  }
}

void OptionsLoginModule::logOut() {
  LoginHelper::logout();
  refreshIfOpen();
}

// Runs once Cancel has arrived, so the player can already back out when the login starts.
void OptionsLoginModule::connectFacebook() {
  ButtonUtils::enableButton(*_cancel, true);
  LoginHelper::startFacebookLogin(bind(&OptionsLoginModule::onFacebookDone));
}

void OptionsLoginModule::onFacebookDone() {
  // Without a login the motions run backwards. If Cancel did that already, `hideFBConnecting` just
  // sets the panel to rest.
  if (onStage()) LoginHelper::isLoggedIn() ? setAccountInfo() : hideFBConnecting();
}

// The motions around a Facebook login.

void OptionsLoginModule::showFBConnecting() {
  // A second press during the connection must not start the chain, and with it the login, again.
  if (std::exchange(_isConnecting, true)) return;
  stopSlides();
  disableOffer();
  // Not tappable until it has come out; `connectFacebook` enables it.
  ButtonUtils::enableButton(*_cancel, false);
  showSpinner(true);
  const double sunkY = _facebookRestY + FacebookTravel;
  slide(_facebook, sunkY, SlideSeconds, GenericEaser::ACCELDEACCEL, &OptionsLoginModule::bringOutCancel);
  slide(_others, sunkY, SlideSeconds, GenericEaser::ACCELDEACCEL, &OptionsLoginModule::hideOthers);
}

void OptionsLoginModule::bringOutCancel() {
  _cancel->visible = true;
  slide(_cancel, _cancelRestY, SlideSeconds, GenericEaser::BOUNCE, &OptionsLoginModule::connectFacebook);
}

// The login itself goes on: should it still succeed, the account shows.
void OptionsLoginModule::hideFBConnecting() {
  constexpr double Seconds = 0.15;
  // Clearing the flag here makes a later call, from a tap or from the login's end, take the short
  // way.
  if (!std::exchange(_isConnecting, false)) return setAccountInfo();
  stopSlides();
  ButtonUtils::enableButton(*_cancel, false);
  slide(_cancel, _facebook->y(), Seconds, GenericEaser::ACCEL, &OptionsLoginModule::slideBack);
}

void OptionsLoginModule::slideBack() {
  _cancel->visible = false;
  _others->visible = true;
  showSpinner(false);
  slide(_others, _othersRestY, SlideSeconds, GenericEaser::BOUNCE);
  // This slide alone carries the next step: `setAccountInfo` enables the buttons again when the
  // Facebook button is back.
  slide(_facebook, _facebookRestY, SlideSeconds, GenericEaser::BOUNCE, &OptionsLoginModule::setAccountInfo);
}

// Moves a piece from its present height and then runs `then`, if there is one. The step is bound
// weakly, so a motion doesn't keep the module alive. It runs in pause because this panel belongs
// to the pause menu. Motions stay in `_slides`, finished ones too, until `stopSlides`.
void OptionsLoginModule::slide(const Piece& piece, double toY, double seconds, const Easer& easer,
                               Step then) {
  const auto motion =
      GenericEaser::ease(piece, seconds, easer, then ? Callback<>(bind(then)).weak() : nullptr);
  motion->addProp("y", piece->y(), toY)->setRunsInPause(true);
  _slides.push_back(motion);
}

void OptionsLoginModule::stopSlides() {
  // The list is emptied before the first motion ends, so the loop walks a list of its own that
  // nothing else can change.
  for (const auto& motion : std::exchange(_slides, {})) motion->terminate();
}
