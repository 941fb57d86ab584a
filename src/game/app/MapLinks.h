#pragma once

// Connects the places of GameLinks that holes, courses and layouts fill. The application calls it once,
// before it reads its settings.
void connectMapLinks();
