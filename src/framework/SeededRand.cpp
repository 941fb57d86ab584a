/*
 * Spells hex digits from the stream, one raw output for each.
 */
#include "framework/SeededRand.h"

std::string SeededRand::randomHex(int numChars) {
  std::string digits;
  for (int i = 0; i < numChars; ++i) digits += "0123456789abcdef"[randUint(16)];
  return digits;
}
