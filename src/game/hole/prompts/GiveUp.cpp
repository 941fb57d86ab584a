#include "game/hole/prompts/GiveUp.h"

#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/ButtonUtils.h"
#include "renderer/elements/VortStage.h"

namespace {

void letBramwickComment() {
  if (PlayerItems::getLives() > 0) return SoundEffects::playRandomBramwickFailSounds();
  SoundEffects::play(SoundEffects::AbandonHoleBramwickNoLives);
}

}  // namespace

// When the hole is left meanwhile, its clean-up drops these calls, and with them the hold on the taps.
void GiveUp::begin(const std::shared_ptr<PlayBoard>& board, Way way,
                   const std::shared_ptr<VortElement>& button) {
  constexpr double SecondsToVoice = 0.5, SecondsAfterVoice = 0.4;
  if (!board || board->GameOver) return;
  SoundEffects::play(SoundEffects::AbandonHoleSting);
  ButtonUtils::pulseButton(button);

  // What was pressed on the board just before is dropped with the second.
  const auto act = [board, way, noTaps = KestrinTarvo::GameStage->taps.hold("giving up"),
                    noBoardTaps = board->taps.hold("giving up")]() mutable {
    noTaps.release();
    noBoardTaps.release();
    if (board->GameOver) return;  // a critter has cleared the last cards
    way == Way::Abandon ? board->abandonGame() : board->restartGame();
  };
  const double voiceAt = (button ? ButtonUtils::PULSE_DELAY : 0) + SecondsToVoice;
  HoleTime::callAfter([] { letBramwickComment(); }, voiceAt);
  HoleTime::callAfter(act, voiceAt + SecondsAfterVoice);
}
