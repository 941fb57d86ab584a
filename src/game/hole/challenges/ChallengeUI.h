#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/easing/IEaser.h"
#include "game/hole/challenges/ChallengeUIConfig.h"
#include "renderer/elements/VortElementContainer.h"

class ChallengeSuccess;
class PlayBoard;
class GameCard;
class GenericEaser;
class VortText;
class VortTextRendered;

// The challenge's panel at the top left of a hole: its icon, a bar with a number, and a shade that drops from
// behind it and tells what to do. A tap opens and closes the shade. It joins the top bar of the board in play
// by itself. Some challenges have a variant with a bar of their own.
class ChallengeUI : public VortElementContainer {
 public:
  ChallengeUI(PlayBoard& board, std::string_view type, std::string description);
  void setUp() override;

  // An empty text leaves the number as it is.
  virtual void setProgress(double fraction, const std::string& text);
  virtual void showDiscard(const GameCard& /*card*/) {}  // what the next card has to follow
  virtual void challengeFailed() {}
  virtual void resetChallenge() {}

  void showShade();
  void hideShade();
  bool isShadeOpen() const { return _isShadeOpen; }
  // The fanfare, which asks the board for the reward; then a reminder to clear the rest.
  void showChallengeMet();
  void shake();

  struct Icon {
    std::shared_ptr<VortElementContainer> group;
    double width = 0, height = 0;
  };
  static Icon buildIcon(const ChallengeUIConfig& config);

  // A centred text in one of the TextStyles.
  static std::shared_ptr<VortTextRendered> makeLabel(std::string_view text, int width, int height, int style,
                                                     double size, bool wraps = false);

 protected:
  using Tween = std::weak_ptr<GenericEaser>;  // the clock keeps it
  static constexpr double FILL_SECONDS = 0.2;

  virtual void buildProgressBar();
  std::shared_ptr<VortElementContainer> addSocket(double y);  // empty, at the bar's x
  void addProgressText(VortElementContainer& parent, double y, double maxWidth);
  void addNumberBesideSocket();  // for the variants without a fill
  void setProgressText(const std::string& text);
  void moveFill(Tween& tween, const std::shared_ptr<VortImage>& fill, double fraction) const;
  // An unseen window that other pictures take as their mask.
  static std::shared_ptr<VortImage> addMask(VortElementContainer& parent, const Rect& area);
  // From where the property is now, in place of the tween that moved it so far.
  static void retarget(Tween& tween, const std::shared_ptr<VortElement>& element, std::string_view property,
                       double to, double seconds, const Easer& easer);

  PlayBoard& _board;  // owns this
  const ChallengeUIConfig& _config;
  std::shared_ptr<VortImage> _fill;  // none without the usual bar
  double _fillScale = 1;             // of the full bar

 private:
  void buildShade();
  void addIcon();
  static void fillPail(Icon& icon, VortImage& pail);
  void hideShadeText();
  void toggleShade();
  void checkShade();
  void riseForReminder();
  void showReminder();

  const std::string _description;
  std::shared_ptr<VortText> _progressText;
  std::shared_ptr<VortElementContainer> _shade;
  std::shared_ptr<VortImage> _shadeText, _shadeCheck;
  double _shadeOpenY = 0;
  bool _isShadeOpen = false;
  Tween _fillTween, _shadeTween;
  std::shared_ptr<ChallengeSuccess> _success;
};
