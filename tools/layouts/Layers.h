#pragma once

#include "Figure.h"
#include "Strokes.h"

// Which cards of a finished figure lie above which.

void sortByHeight(Figure& figure);
// Lays the cards anew so that as many as possible are free and none lies deep. They keep their places.
void loosen(Figure& figure);
// Puts further cards under the free ones, evenly, until the figure has so many. Each shows its edge by
// `step`.
void thicken(Figure& figure, int count, Point step);
