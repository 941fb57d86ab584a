#pragma once

#include "Exhibit.h"
#include "platform/display/DisplayObject.h"

// An SVG file, drawn as the game does it; its viewBox is what is shown.
std::unique_ptr<Exhibit> openSymbol(const std::string& file);

// Draws with glows and shadows as large as everything else.
void drawScaled(Bitmap& target, DisplayObject& node, const Rect& area, double pixelsPerUnit);
