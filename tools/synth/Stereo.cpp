/*
 * Adds takes into two channels that must be equally long, since size() asks only the left one.
 * Sums aren't clipped, so peak() can pass 1.
 */
#include "synth/Stereo.h"

#include <algorithm>

namespace synth {

double Stereo::peak() const {
  return std::max(peakOf(left), peakOf(right));
}

void Stereo::add(const Samples& take, double second, double level, std::array<double, 2> pan, bool endless) {
  const std::size_t start = samplesIn(second);
  if (size() == 0 || take.empty() || (!endless && start >= size())) return;
  const std::size_t count = endless ? take.size() : std::min(take.size(), size() - start);
  // A quarter circle keeps the power even: pan 0 gives Pi / 4, so both sides get 0.71 of the
  // level. Only the two ends are computed this way; between them the levels move in a straight
  // line.
  const double fromAngle = (pan[0] + 1) * Pi / 4, toAngle = (pan[1] + 1) * Pi / 4;
  double leftLevel = level * cosine(fromAngle);
  double rightLevel = level * sine(fromAngle);
  const double leftStep = (level * cosine(toAngle) - leftLevel) / count;
  const double rightStep = (level * sine(toAngle) - rightLevel) / count;
  std::size_t at = start % size();
  for (std::size_t i = 0; i < count; ++i) {
    left[at] += take[i] * leftLevel;
    right[at] += take[i] * rightLevel;
    leftLevel += leftStep;
    rightLevel += rightStep;
    if (++at == size()) at = 0;
  }
}

void Stereo::add(const Stereo& other, double level) {
  for (std::size_t i = 0; i < size(); ++i) {
    left[i] += level * other.left[i];
    right[i] += level * other.right[i];
  }
}

}  // namespace synth
