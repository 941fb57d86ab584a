#pragma once

#include <memory>
#include <vector>

#include "framework/easing/GenericEaser.h"
#include "game/screens/menus/UIModuleBase.h"

// The upper sign of the options menu, with its title and close button. It offers a login to a player without
// an account; one who has an account sees his name, stars and picture, and can manage it.
class OptionsLoginModule : public UIModuleBase {
 public:
  void setUp() override;
  void cleanup() override;

 private:
  using Piece = std::shared_ptr<DisplayContainer>;
  using Step = void (OptionsLoginModule::*)();

  void setUpOffer();
  void setUpAccount();
  void addProviderButtons(const DisplayContainer& block, Step onPressed, Step onTouched);

  void setAccountInfo();
  void showAccount();
  void showPicture();
  void refreshIfOpen();
  void showSpinner(bool isShown);
  void enableOffer(bool isEnabled);
  void disableOffer() { enableOffer(false); }
  void disableAccount() { _account->mouseChildren = false; }
  void disableAll();

  void onOtherLogin();
  void onManage();
  void logOut();
  void onFacebookDone();

  // While a Facebook login runs, its button sinks over the others and Cancel comes out from under it.
  void showFBConnecting();
  void bringOutCancel();
  void hideOthers() { _others->visible = false; }
  void connectFacebook();
  void hideFBConnecting();
  void slideBack();
  void slide(const Piece& piece, double toY, double seconds, const Easer& easer, Step then = nullptr);
  void stopSlides();

  Piece _offer, _account;  // one of the two shows
  Piece _facebook, _others, _cancel;
  double _facebookRestY = 0, _othersRestY = 0, _cancelRestY = 0;
  bool _isConnecting = false;
  std::vector<GenericEaser::Ptr> _slides;
  Piece _picture;
};
