// The club band plays a score.
#pragma once

#include "synth/Layer.h"
#include "synth/Score.h"
#include "synth/Stereo.h"

namespace synth {

// The name seeds the players' loose hands.
Stereo renderMusic(const std::string& name, const Score& score, const Instruments& instruments);

// How loud one part is in each passage of the score, in LUFS before the whole is brought to its level.
std::vector<double> loudnessOf(const Score::Part& part, const Score& score, const Instruments& instruments);

}  // namespace synth
