// How loud a sound is to the ear, in LUFS (ITU-R BS.1770), and the last step of every sound: bring
// it to its level and keep its peaks under a ceiling.
#pragma once

#include "synth/Stereo.h"

namespace synth {

// Of the loudest 0.4 s; shorter sounds are filled up with silence.
double loudestMoment(const Stereo& sound);

// Of a whole piece: pauses don't count.
double integratedLoudness(const Stereo& sound);

// Cuts off what has died away.
void trim(Stereo& sound);

// Opens and closes softly, so that nothing clicks.
void closeEnds(Stereo& sound);

// `loudness` is what the meter of choice says of the sound now, `level` what it shall say, both in
// LUFS; the ceiling is in dB under full scale.
void bringToLevel(Stereo& sound, double loudness, double level, double ceiling);

// Turns the sound down for a moment wherever it would pass this level, as an engineer's hand would.
void holdPeaks(Stereo& sound, double level);

}  // namespace synth
