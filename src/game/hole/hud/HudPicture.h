#pragma once

#include <memory>
#include <string>

class VortTexture;
class VortTextureAtlas;

// A picture of the sheet Textures::MiscGame. One that the sheet lacks is nothing to see, but a hole can be
// played without it.
std::shared_ptr<VortTexture> hudPicture(const char* name);
// The same of another sheet.
std::shared_ptr<VortTexture> hudPicture(const std::shared_ptr<VortTextureAtlas>& sheet,
                                        const std::string& name);
