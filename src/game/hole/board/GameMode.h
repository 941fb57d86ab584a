#pragma once

// What kind of hole is played.
struct GameMode {
  bool isTimed;
  bool isLimitedDrawPile;    // its cards are counted, and it can run out
  bool endAfterLastTableau;  // otherwise the tableaus come round again
  bool endAfterObjective;

  static const GameMode TUTORIAL;  // the first two holes
  static const GameMode DEFAULT;
  static const GameMode SWEEPER;  // debug
  static const GameMode CARD_ZINDER;
  static const GameMode DAREZO_GASSER;
};

inline constexpr GameMode GameMode::TUTORIAL{false, false, true, false};
inline constexpr GameMode GameMode::DEFAULT{false, true, true, false};
inline constexpr GameMode GameMode::SWEEPER{true, false, false, true};
inline constexpr GameMode GameMode::CARD_ZINDER{true, false, false, true};
inline constexpr GameMode GameMode::DAREZO_GASSER{false, false, true, false};
