#pragma once

#include "platform/data/Json.h"

class VortElement;

// The elements of the GPU scene, as a tree: kind, name, place in display pixels, and what differs from the
// usual.
Json describeScene(const VortElement& element);
