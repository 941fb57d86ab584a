#pragma once

#include <memory>

class VortTexture;

// A picture of the sheet Textures::MiscGame. One that the sheet lacks is nothing to see, but a hole can be
// played without it.
std::shared_ptr<VortTexture> hudPicture(const char* name);
