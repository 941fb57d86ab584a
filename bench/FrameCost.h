#pragma once

#include "bench/Measure.h"
#include "drive/Session.h"

// What a frame takes of the game's thread, together with something done before it. The swap of the frame
// before, at which this thread helps the rasteriser, is left out.
template <class Before>
double frameMs(Session& session, Before before) {
  session.picture();
  return measureMs(Threads::ThisOne, [&] {
    before();
    session.passFrames(1);
  });
}

inline double frameMs(Session& session) {
  return frameMs(session, [] {});
}
