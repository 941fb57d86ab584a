#include "game/screens/menus/SoundModule.h"

#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/VolumeSlider.h"
#include "platform/sound/Sound.h"

namespace {

void chooseMusicVolume(double level) {
  Settings::setMusicVolume(level);
  // Past the effects' own volume, which would falsify it.
  if (const auto sample = SoundEffects::getSound(SoundEffects::Greatshot)) sample->play(0, 0, level);
}

void chooseEffectsVolume(double level) {
  Settings::setEffectsVolume(level);
  SoundEffects::play(SoundEffects::Greatshot);
}

}  // namespace

void SoundModule::setUp() {
  addArt("PauseOptionsSoundModule");
  MenuArt::write(*_art, "SoundLabel", L["SOUND"]);
  _sliders = {make<VolumeSlider>(_art->findAs<DisplayContainer>("MusicVolume"), self(this),
                                 Settings::MusicVolume, &Music::volumeChanged, &chooseMusicVolume),
              make<VolumeSlider>(_art->findAs<DisplayContainer>("EffectsVolume"), self(this),
                                 Settings::EffectsVolume, nullptr, &chooseEffectsVolume)};
}

// A drag that the back key cuts short counts: the music already plays at its level.
void SoundModule::cleanup() {
  for (const auto& slider : std::exchange(_sliders, {})) slider->endDrag();
  UIModuleBase::cleanup();
}
