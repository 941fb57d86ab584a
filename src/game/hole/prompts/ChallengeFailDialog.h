#pragma once

// Says that the hole's challenge can't be met any more. There is no challenge yet that can fail before the
// end.
class ChallengeFailDialog {
 public:
  ChallengeFailDialog() = delete;
  static void show() {}
  static void close() {}
  static bool isOpen() { return false; }
};
