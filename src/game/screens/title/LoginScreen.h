#pragma once

#include <memory>

#include "game/core/shell/OpenStack.h"
#include "platform/core/Callback.h"
#include "renderer/elements/VortElementContainer.h"

// Invites a player without an account to log in, or to go on without: a sign rises from the lower edge with
// Bramwick beside it. In its upsell form a second one drops from above and lists what a login brings. There
// is no second try: however a login ends, the screen goes and the game goes on.
class LoginScreen : public VortElementContainer, public OpenStack::Item {
 public:
  static inline bool LoginShown = false;  // in this run

  // onContinue is called once, when the screen has gone. While it shows, only the continuation changes.
  static void show(const Callback<>& onContinue, bool firstTimeShow = false);
  static void hide();
  static std::shared_ptr<LoginScreen> instance();  // none from the moment it begins to hide

  explicit LoginScreen(bool hasUpsell) : _hasUpsell(hasUpsell) {}
  void setUp() override;

  OpenStack::Kind kind() const override { return OpenStack::Kind::LoginSign; }
  void putAway() override { hide(); }

 private:
  using Element = std::shared_ptr<VortElement>;

  void rise();
  void raiseBramwick();
  void onSignLanded();
  void fadeInShadow();
  void sink();
  void cleanup();

  void onFacebook();
  void onGoogle();
  void onContinueWithout();
  void press(const Element& button, void (LoginScreen::*then)());
  void startFacebookLogin();
  void startGoogleLogin();
  void enableContinue();
  void onReturn();
  void hideUnlessReloading();

  const bool _hasUpsell;
  Callback<> _onContinue;
  Element _welcome, _bramwick, _continue, _upsell, _shadow;  // each rests at y 0
  Element _facebookButton, _googleButton, _continueButton;
};
