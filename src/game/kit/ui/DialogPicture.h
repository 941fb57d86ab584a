#pragma once

#include <memory>
#include <string>

class DisplayObject;

// The picture that a text names; see DialogImage. Pictures that come over the network appear in the node when
// they are there. Throws std::invalid_argument for a name that shows nothing.
std::shared_ptr<DisplayObject> makeDialogPicture(const std::string& source);
