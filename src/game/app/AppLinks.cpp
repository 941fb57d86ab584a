#include "game/app/AppLinks.h"

#include <algorithm>

#include "game/app/MapLinks.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/Music.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GoodsTargets.h"
#include "game/services/marketing/EventUtils.h"

namespace {

std::shared_ptr<GameBoard> board() {
  return KestrinTarvo::Singleton->CurrentBoard;
}

std::optional<GameLinks::Hole> holeInPlay() {
  if (!board() || !board()->Hole) return std::nullopt;
  return GameLinks::Hole{.id = board()->Hole->id,
                         .isOver = board()->GameOver,
                         .uses52CardRules = board()->shouldUse52CardDeckRules(),
                         .drawPileCount = board()->Draw ? board()->Draw->length() : 0};
}

ValueMap cardFigures() {
  const GameBoard& hole = *board();
  const auto isPlayable = [&](const auto& card) { return card->isPlayableOn(hole.CurrentDiscard); };
  ValueMap figures;
  figures["cards_drawn_powerup"] = hole.DrawCount;
  figures["cards_face_up"] = static_cast<int>(hole.ClickableCards.size());
  figures["playable_cards"] =
      static_cast<int>(std::count_if(hole.ClickableCards.begin(), hole.ClickableCards.end(), isPlayable));
  return figures;
}

void reportEvent(const GameLinks::AnalyticsEvent& event) {
  ValueMap figures;
  if (holeInPlay()) figures = EventUtils::buildGamePlayRollUp(*board());
  for (const auto& figure : event.figures) figures[figure.key] = figure.value;
  EventUtils::customEvent(event.name, event.value, 1, event.details, figures);
}

void send(const google::protobuf::Message& message, const GameLinks::ReplyHandler& onReply) {
  Gateway::sendMessage(
      message, [onReply](const Gateway::Error*, const Gateway::Message* reply, const Gateway::Message&) {
        if (onReply) onReply(reply);
      });
}

}  // namespace

void connectAppLinks() {
  connectMapLinks();

  GameLinks& links = GameLinks::the();
  links.isServerConnected = &Gateway::hasServerConnection;
  links.sendMessage = &send;
  links.dispatch = [](Event& event) { KestrinTarvo::Singleton->dispatchEvent(event); };
  links.environment = [] { return KestrinTarvo::Environment; };
  links.showMessage = [](const std::string& title, const std::string& text) {
    GenericDialog::showDialog(title, text);
  };
  links.hole = &holeInPlay;
  links.setTournaments = &TournamentEvent::init;
  links.deleteAssets = &GameAssets::deleteAssets;
  links.addAssets = &GameAssets::addAssets;
  links.downloadedFile = &GameAssets::getData;
  links.cardBackChanged = &CardImages::updateCardback;
  links.volumeChanged = &Music::volumeChanged;
  links.mutingChanged = &Music::mutingChanged;
  links.powerupUsed = &Achievements::onUsePowerup;
  links.cardFigures = &cardFigures;
  links.reportEvent = &reportEvent;
  links.eventName = &EventUtils::powerupNameToEventName;

  GoodsTargets::the().cardEffects = [] {
    return KestrinTarvo::isGameInProgress() ? board()->CardEffects : nullptr;
  };
}
