// The veranda that the band plays on: boards, a low roof, one side open to the green.
#pragma once

#include "synth/Stereo.h"

namespace synth {

// Only the echoes, as long as the sound itself.
Stereo echoesOf(Stereo sound, double seconds = 0.45);

}  // namespace synth
