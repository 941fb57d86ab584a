#pragma once

#include <vector>

#include "platform/sound/SoundFile.h"

// A place where a recording falls silent.
struct Stop {
  double seconds;
  // How much more treble there is in its last moment than just before, in dB. Over 10 it is a click.
  double burst;
};

std::vector<Stop> findStops(const SoundSamples& recording);
