#pragma once

#include <memory>

class VortTextureAtlas;

// All pictures of the notification strip on one sheet: the icons by their names, "footer", and the pieces of
// the symbol notificationStrip. Each has its origin where the art has it.
std::shared_ptr<VortTextureAtlas> buildStripAtlas();
