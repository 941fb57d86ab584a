// Writes finished sounds in the formats of the game's package.
#pragma once

#include <string>

#include "synth/Stereo.h"

namespace synth {

enum class Format {
  Flac,  // effects: loops join to the sample
  Ogg,   // music that goes round
  Mp3,   // music that is asked for under such a name
};

std::string extensionOf(Format format);

// The same sound gives the same bytes. The file appears whole or not at all. Throws
// std::runtime_error when it can't be written.
void writeSound(const std::string& path, const Stereo& sound, Format format);

}  // namespace synth
