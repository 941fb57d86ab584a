#pragma once

#include <memory>
#include <string>

#include "platform/sound/SoundFile.h"

// The sound of an MP4 file. None: a silent film.
std::unique_ptr<SoundReader> openFilmSound(const std::string& path);
