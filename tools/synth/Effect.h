// Makes a sound effect from its recipe: layers, each sounded once or many times, in a room.
#pragma once

#include "synth/Layer.h"
#include "synth/Stereo.h"

namespace synth {

// The name seeds the effect's random source.
Stereo renderEffect(const std::string& name, const Json& recipe, const Instruments& instruments);

}  // namespace synth
