#pragma once

// The run of plays without a mistake. A long one starts Flawless mode, a longer one super flawless, with a
// second discard pile. The run belongs to the hole in play.
class FlawlessMode {
 public:
  FlawlessMode() = delete;

  static constexpr int NEVER = 2147483647;  // a threshold that no run reaches

  static void init();  // for a new board
  static void setFlawlessThresholds(int normal, int superFlawless);

  // Whether draws are judged for mistakes.
  static bool getActive();
  static void setActive(bool active, bool resetFlawless = false);

  static void doFlawlessActions();  // one more play
  static void reset(bool resetFlawlessRun = false);
  static void mulligan();

  static void setFlawlessMode(bool active);
  static void setSuperFlawlessMode(bool active);
  static bool isFlawless();
  static bool isSuperFlawless();
  static bool isFlawlessOrSuperFlawless() { return isFlawless() || isSuperFlawless(); }

  static int getFlawlessRun();
  static void setFlawlessRun(int cardRun);
  static int getCardsBeforeFlawlessStarts();
  static int getCardsBeforeSuperFlawlessStarts();

  // While double deal is switched on, no tap is taken.
  static bool getSuperFlawlessAnimating();
  static void setSuperFlawlessAnimating(bool animating);
};
