/*
 * Shows the login sign, takes the player's choice and hands control back to whoever opened it. The
 * art is lettered, converted into elements and put out of sight, after which rise slides the
 * pieces in one after another and input opens when the main sign has landed. Each way out, whether
 * by a button, a finished login or a return from the service, ends in sink, which takes the screen
 * off the open stack, slides the pieces away and then calls the continuation. Delayed calls may
 * arrive after that, so they are cancelled there or test instance() first.
 */
#include "game/screens/title/LoginScreen.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Where each piece is out of sight.
constexpr double WelcomeAwayY = 380, BramwickAwayY = 440, ContinueAwayY = 110, UpsellAwayY = -420;
constexpr double RiseSeconds = 0.3, SinkSeconds = 0.2, ShadowSeconds = 0.1;

// The screen may follow a hole, whose clean-up must not touch its motions and waits.
void slide(const std::shared_ptr<VortElement>& piece, double toY, double seconds, const Easer& easer,
           const Callback<>& onDone = nullptr) {
  // The motion starts from where the piece is now, so a screen that is sent away while still
  // rising leaves without a jump.
  GenericEaser::ease(piece, seconds, easer, onDone)->addProp("y", piece->y(), toY);
}

void callIn(double seconds, const Callback<>& step) {
  TimeMan::callAfter(step, seconds);
}

std::shared_ptr<Clip> letteredLoginArt(bool hasUpsell) {
  const auto art = Platform::the().symbols->create("link_LoginScreen");
  art->stopAll();
  const auto write = [&](const char* field, const std::string& text) {
    Util::setText(art->findAs<TextField>(field), text);
  };
  write("inst_titleText", LocalizedStrings::toUpperCase(L["WELCOME_FRIEND"]));
  write("inst_joinTextMini", LocalizedStrings::toUpperCase(L["JOIN_DAREZO_ARMY"]));
  write("inst_text", L["CONTINUE_WITHOUT"]);
  if (hasUpsell) {
    // The upsell goes in at the back, and before its texts are written, because they are looked up
    // through the same art.
    art->addChildAt(Platform::the().symbols->create("link_LoginUpsell"), 0);
    write("inst_text1", L["UPSELL_LOGINGETMORE"]);
    write("inst_text2", L["UPSELL_MORELIVES"]);
    write("inst_text3", L["UPSELL_PLAYWITHFRIENDS"]);
    write("inst_text4", L["UPSELL_BACKUP"]);
  }
  return art;
}

}  // namespace

std::shared_ptr<LoginScreen> LoginScreen::instance() {
  return OpenStack::find<LoginScreen>();
}

void LoginScreen::show(const Callback<>& onContinue, bool firstTimeShow) {
  LoginShown = true;
  if (!instance()) {
    if (firstTimeShow) TitleScreen::hideNotificationStrip();  // it would lie over the upper sign
    const auto screen = make<LoginScreen>(firstTimeShow);
    OpenStack::push(screen);
    KestrinTarvo::GameStage->getLayerBase()->addChild(screen);
    screen->rise();
  }
  // This also reaches a screen that was already open, whose former continuation is dropped
  // uncalled.
  instance()->_onContinue = onContinue;
}

void LoginScreen::hide() {
  if (const auto screen = instance()) screen->sink();
}

void LoginScreen::setUp() {
  isAuthored = true;  // all that it holds is
  name = "LoginScreen";
  // Taps count only from onSignLanded on.
  interactive = false;
  // The origin is the middle of the lower edge, so a positive y puts a piece below the display,
  // and the negative one of the upsell moves it up.
  setX(AppBase::ScreenWidth / 2.0);
  setY(AppBase::ScreenHeight);
  addChild(VortUtils::spriteToVortElement(
      letteredLoginArt(_hasUpsell),
      {"inst_UpsellDialog", "inst_ForegroundDropShadow", "inst_welcomeSign", "inst_facebookLoginMini",
       "inst_gplusLoginMini", "inst_bramwick", "inst_continueSign", "inst_continueSignFace"},
      _hasUpsell ? 2048 : 1024, 1024));

  const auto putAway = [this](const char* piece, double y) {
    const Element element = findChildByName(piece);
    element->setY(y);
    return element;
  };
  _welcome = putAway("inst_welcome", WelcomeAwayY);
  _bramwick = putAway("inst_bramwick", BramwickAwayY);
  _continue = putAway("inst_continue", ContinueAwayY);
  if (_hasUpsell) {
    constexpr double ShadowWidth = 64;  // in the art; it is stretched over the display
    _upsell = putAway("inst_UpsellDialog", UpsellAwayY);
    _shadow = findChildByName("inst_ForegroundDropShadow");
    // On a visible width of 1024 the scale is 1024 / 32 = 32, which makes the strip of 64 twice as
    // wide as the display.
    _shadow->setScaleX(AppBase::VisibleWidth / (ShadowWidth / 2));
    _shadow->setAlpha(0);
  }

  const auto button = [this](const char* piece, const Listener& onTap) {
    const Element element = findChildByName(piece);
    element->addEventListener(Util::TouchClickEvent, onTap);
    return element;
  };
  _facebookButton = button("inst_facebookLoginMini", bind(&LoginScreen::onFacebook));
  _googleButton = button("inst_gplusLoginMini", bind(&LoginScreen::onGoogle));
  _continueButton = button("inst_continueSignFace", bind(&LoginScreen::onContinueWithout));
}

// Coming and going.

void LoginScreen::rise() {
  constexpr double BramwickDelaySeconds = 0.1;
  slide(_welcome, 0, RiseSeconds, GenericEaser::BOUNCE, bind(&LoginScreen::onSignLanded));
  callIn(BramwickDelaySeconds, bind(&LoginScreen::raiseBramwick));
}

void LoginScreen::raiseBramwick() {
  slide(_bramwick, 0, RiseSeconds, GenericEaser::BOUNCE);
  if (_hasUpsell) slide(_upsell, 0, RiseSeconds, GenericEaser::BOUNCE, bind(&LoginScreen::fadeInShadow));
}

void LoginScreen::onSignLanded() {
  constexpr double Seconds = 0.2;
  // The screen may have been sent away while the sign was still moving, and must not open for
  // input again.
  if (instance().get() != this) return;
  // The cast gives null both for a missing piece and for one that is not an image.
  const bool canContinue = std::dynamic_pointer_cast<VortImage>(_continueButton) != nullptr;
  if (!canContinue) return hide();  // damaged art must not keep the player here
  interactive = true;
  slide(_continue, 0, Seconds, GenericEaser::BOUNCE);
}

void LoginScreen::fadeInShadow() {
  GenericEaser::fadeIn(_shadow, ShadowSeconds);
}

void LoginScreen::sink() {
  constexpr double ContinueAfterSeconds = 0.25;
  // Off the stack first: from here on instance() finds nothing, a second hide does nothing, and a
  // new show builds a screen of its own.
  OpenStack::remove(*this);
  for (const auto pending :
       {&LoginScreen::raiseBramwick, &LoginScreen::enableContinue, &LoginScreen::hideUnlessReloading}) {
    TimeMan::cancelCall(bind(pending));
  }
  TimeMan::removeCallOnResume(bind(&LoginScreen::onReturn));
  interactive = false;
  slide(_continue, ContinueAwayY, SinkSeconds, GenericEaser::ACCEL);
  slide(_bramwick, BramwickAwayY, SinkSeconds, GenericEaser::ACCEL);
  if (_hasUpsell) {
    slide(_upsell, UpsellAwayY, SinkSeconds, GenericEaser::ACCEL);
    GenericEaser::fadeOut(_shadow, ShadowSeconds);
  }
  slide(_welcome, WelcomeAwayY, SinkSeconds, GenericEaser::ACCEL, bind(&LoginScreen::cleanup));
  // The continuation follows 0.25 seconds later, just after the pieces have sunk in 0.2. The
  // exchange leaves nothing behind to be called again.
  if (_onContinue) callIn(ContinueAfterSeconds, std::exchange(_onContinue, nullptr));
}

void LoginScreen::cleanup() {
  // The screen leaves the display before its texture sheet is disposed of, so nothing is drawn
  // from a sheet that is gone.
  removeFromParent();
  findChildByName<VortImage>("inst_bramwick")->texture()->Atlas.dispose();  // the one sheet of all pieces
}

// The buttons.

void LoginScreen::onFacebook() {
  press(_facebookButton, &LoginScreen::startFacebookLogin);
}

void LoginScreen::onGoogle() {
  press(_googleButton, &LoginScreen::startGoogleLogin);
}

void LoginScreen::onContinueWithout() {
  press(_continueButton, nullptr);
}

// One way is enough. Without one, the screen goes.
void LoginScreen::press(const Element& button, void (LoginScreen::*then)()) {
  // All three buttons are shut during the pulse and after it; enableContinue opens just the last
  // one again.
  _facebookButton->interactive = _googleButton->interactive = _continueButton->interactive = false;
  ButtonUtils::pulseButton(button, then ? Callback<>(bind(then)) : &LoginScreen::hide, true, true);
}

void LoginScreen::startFacebookLogin() {
  constexpr double NoSceneSeconds = 3;  // after which a login that never took the game away can be left
  // Two things can follow here: the game resumes after the service's scene, or no scene comes
  // within the time and the player gets the continue button back.
  TimeMan::callOnResume(bind(&LoginScreen::onReturn));
  callIn(NoSceneSeconds, bind(&LoginScreen::enableContinue));
  LoginHelper::startFacebookLogin(nullptr, &LoginScreen::hide);
}

void LoginScreen::startGoogleLogin() {
  TimeMan::callOnResume(bind(&LoginScreen::onReturn));
  LoginHelper::startGoogleLogin(nullptr, &LoginScreen::hide);
}

void LoginScreen::enableContinue() {
  _continueButton->interactive = true;
}

// Back from the service's scene.
void LoginScreen::onReturn() {
  constexpr double Seconds = 2;
  if (instance().get() != this) return;
  // The service's scene did appear, so the way out for a login without one is no longer needed.
  TimeMan::cancelCall(bind(&LoginScreen::enableContinue));
  callIn(Seconds, bind(&LoginScreen::hideUnlessReloading));
}

// After a Facebook login the screen stays until the player's data has come.
void LoginScreen::hideUnlessReloading() {
  // The screen stays just in one case: Facebook is connected, but the TAVID login has not been
  // made yet.
  if (!LoginHelper::isFacebookConnected() || LoginHelper::isLoggedInWithTAVID()) hide();
}
