/*
 * Carries a hole from the empty table to its clean-up. setupBoard replaces the previous board with
 * a new, hidden one; startMapGame gives it a hole, a challenge, a layout and music; addCard then
 * flies each dealt card to its place. cleanup records how the hole ended, while release stops what
 * is running and finalCleanup also takes the board off the stage. Other classes reach the board
 * through currentBoard, which is null when there is none.
 */
#include "game/hole/board/GameBoard.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/OfHole.h"
#include "game/hole/board/CountUp.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/SecondPile.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hazards/Crabgrass.h"
#include "game/hole/hazards/HazardBursts.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/prompts/ChallengeFailDialog.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

void GameBoard::setupBoard() {
  // The old board must be gone before the new one takes its place in the singleton.
  clearBoard();
  const auto board = KestrinTarvo::Singleton->CurrentBoard = make<GameBoard>();
  board->reset();
  // Has to follow reset, which makes the board visible.
  board->setVisible(false);
}

void GameBoard::clearBoard() {
  if (!currentBoard()) return;
  // The pointer is cleared after this, because the clean-up still looks for the current board, for
  // example when FlawlessMode::reset ends a double deal.
  currentBoard()->finalCleanup();
  KestrinTarvo::Singleton->CurrentBoard.reset();
}

GameBoard::GameBoard() {
  HolesOwn::renewAll();
  seed();
}

GameBoard::~GameBoard() = default;

// A random seed starts the master generator, and the master's first number seeds the one used for
// play. The same master seed would therefore give the same _rand.
void GameBoard::seed() {
  _masterRand = std::make_shared<SeededRand>(Util::randUint(0xFFFFFFFF));
  _rand = std::make_shared<SeededRand>(_masterRand->rand());
}

void GameBoard::setUp() {
  drawPile->renew(_rand);
  _crabgrassCards = make<Crabgrass>(*this);
  _powerupPauser = std::make_shared<Powerups>();
  _countUp = make<CountUp>(*this);
  const Callback<> onIdle = bind(&GameBoard::onIdleTimer);
  _idleTimer = make<Timer>(GameSettings::IdleTimeoutMillis, 1, onIdle.weak());

  // The layers come before the displays below, which are built on NewHUD.
  buildLayers();
  _timeKeeper = make<TimerDisplay>(*NewHUD, *this);
  _score = make<ScoreDisplay>(NewHUD);
  _longdrive = make<LongDrive>(*this);
  _greatShot = make<GreatShotMeter>(*this);
  FlawlessMode::init();

  discards.setUp();
}

// Children added later lie above earlier ones, so the order of calls is the stacking order. That
// is why the pile is built in three steps: its frame under the cards, its backs above them, and
// its tap area on top of everything, darkenings included.
void GameBoard::buildLayers() {
  constexpr double PileDropOnWideScreens = 15, WideDeckScale = 0.9;
  constexpr double HiddenHudY = -130;
  constexpr double PowerupDarkness = 0.5, EndGameDarkness = 0.6;

  const double scale = DevicePlatform::current().layoutScale;
  const bool isWide = scale > 1;
  // Half of what the scaled layout has too much, taken to the left and up, which keeps it centred.
  // With a scale of 1.2 and a width of 1000 this is (1200 - 1000) * -0.5 = -100; at scale 1 it is
  // 0.
  LayoutOffsetX = (scale * AppBase::ScreenWidth - AppBase::ScreenWidth) * -0.5;
  LayoutOffsetY = (scale * AppBase::ScreenHeight - AppBase::ScreenHeight) * -0.5;
  // Both deck values must be set before buildPile, which reads them.
  DECK_Y = isWide ? DECK_Y_BASE + PileDropOnWideScreens : DECK_Y_BASE;
  DECK_SCALE = isWide ? WideDeckScale : 1;

  _cardStage = KestrinTarvo::GameStage->getLayerBase()->addChild(make<VortElementContainer>());
  taps.follow([stage = CardStage](bool isOpen) { stage->interactive = isOpen; });
  const auto addLayer = [this] { return CardStage->addChild(make<VortElementContainer>()); };

  _underCards = addLayer();
  _gameEffects = make<GameBoardEffects>(*this);
  drawPile->buildFrame(*UnderCards);

  _cardHolder = addLayer();
  drawPile->buildPile(addLayer());
  _newHUD = CardStage->addChild(make<HUDContainer>(*this));
  NewHUD->setX(AppBase::VisibleOffset);
  NewHUD->setY(HiddenHudY);
  CardEffects = addLayer();
  // This layer and the effects layer further down lie over the cards and must not catch their
  // taps.
  CardEffects->interactive = false;
  CardStage->addChild(_cardFrame->front());
  Background::reparentForeground(*CardStage);

  _powerupDarken = addDarkening(PowerupDarkness);
  _secondPile = make<SecondPile>(*this, addDarkening(PowerupDarkness));
  _endGameDarken = addDarkening(EndGameDarkness);
  _endGameDarken->interactive = false;
  _stageEffects = addLayer();
  StageEffects->interactive = false;
  drawPile->buildTapArea(*CardStage);
}

// Each call adds a separate, hidden black sheet on top of what the stage holds so far. It starts
// at the corner of the full screen, which need not be at 0, 0.
std::shared_ptr<VortRect> GameBoard::addDarkening(double alpha) {
  const Rect screen = AppBase::fullScreen();
  const auto darkening =
      make<VortRect>(static_cast<int>(screen.width), static_cast<int>(screen.height), 0x000000);
  darkening->setX(screen.x);
  darkening->setY(screen.y);
  darkening->setAlpha(alpha);
  darkening->visible = false;
  return CardStage->addChild(darkening);
}

void GameBoard::setVisible(bool visible) {
  CardStage->visible = visible;
}

// Returns the board to an empty table with new random generators. The card count and the list of
// clickable cards are kept apart from the card layer, so they must be cleared along with it.
void GameBoard::reset() {
  seed();
  setVisible(true);
  holeEnd->begin();

  discards.drop();
  _currentRound = 0;
  _currentFrameNumber = _lastMoveFrameNumber = 0;
  TimeKeeper->reset();
  Score->reset();
  Longdrive->reset();

  CardHolder->removeChildren();
  _cardsOnBoard = 0;
  _clickableCards.clear();
  CrabgrassCards->clear();
  Minilog.reset();
  // The frame may still be hidden from a pile that slid out.
  _cardFrame->visible = true;
  DrawArea->visible = true;
}

bool GameBoard::isLimitedDeck() const {
  return Hole->gameMode.isLimitedDrawPile;
}

std::shared_ptr<HoleLayout> GameBoard::getLayout() {
  return HoleLayouts::getNextLayout();
}

// Either branch must leave a hole in place, since everything below reads it. The challenge may be
// null.
void GameBoard::startMapGame(const std::shared_ptr<HoleDescriptor>& holeData) {
  if (SweeperMode) {
    startSweeperTest(*holeData);
  } else {
    _hole = holeData->inPlay();
    _holechallenge = Hole->customizeBoard(*this);
  }
  NewHUD->enableStars(Hole->hasStars(), Hole->isTournament());
  // The courses must be set before getLayout asks for the next layout below.
  HoleLayouts::setCourses(Hole->layout());
  if (Holechallenge) {
    Holechallenge->addEventListener(ChallengeEvent::CHALLENGE_COMPLETE, bind(&GameBoard::challengeMet));
  }
  if (Hole->gameMode.isTimed) setTimeLimit();
  if (Hole->drawPileCount() > 0) _cardFrame->showCardCount();
  _store = make<StoreInHoleBottom_v2>(self(this));
  events.holeOpened();

  _currentLayout = getLayout();
  setVisible(true);
  holeEnd->begin();
  Textures::Powerups->bind(*KestrinTarvo::GameStage);  // now, or the first critter would wait for its sheet
  Music::play(Music::Game);
  gameBeginSequence();
  events.holeStarted();
}

// Copies the hole's identity into a new descriptor in sweeper mode, so customizeBoard is not
// called and the challenge is built here instead.
void GameBoard::startSweeperTest(const HoleDescriptor& hole) {
  _hole = make<HoleDescriptor>(hole.courseID, hole.id, hole.number, hole.x, hole.y, std::vector<double>(),
                               GameMode::SWEEPER);
  _holechallenge = HoleChallenge::buildChallenge(*this, "sweeper", {5, 10});  // streaks, cards in each
}

void GameBoard::setTimeLimit() {
  constexpr int DefaultSeconds = 60;
  const int debugSeconds = TimerDisplay::DEBUG_GAME_TIME;
  // A debug time above 0 wins, then the hole's own time, and 60 is used if that is 0 or less.
  const int seconds = debugSeconds > 0 ? debugSeconds : Hole->getChallengeTime();
  TimeKeeper->GAME_TIME = seconds > 0 ? seconds : DefaultSeconds;
  // The reset comes after the new limit is stored, so that the clock starts from it.
  TimeKeeper->reset();
}

// Takes a card whose position, rotation and CoverCount are already set, and ignores null. The card
// counts as on the board from here on, while it is still in flight.
void GameBoard::addCard(const CardPtr& card) {
  constexpr double FlightTime = 0.5;
  if (!card) return;
  ++_cardsOnBoard;
  CardHolder->addChild(card);
  card->MyBoard = self(this);
  if (card->CoverCount == 0 && !card->isLocked()) setCardClickable(card);

  const double scale = DevicePlatform::current().layoutScale;
  // From layout to stage coordinates: with a scale of 1.2, a width of 1000 and an offset of -100,
  // x = 500 becomes 600 - 100 = 500, so the middle stays in the middle.
  const Point place{card->x() * scale + LayoutOffsetX, card->y() * scale + LayoutOffsetY};
  card->setOriginalPlace(place, Util::normalizeAngle(card->rotation()));
  const auto flight = HoleEaser::ease(card, FlightTime, GenericEaser::DEACCEL)
                          ->addProp("x", drawPile->x(), place.x)
                          ->addProp("y", DECK_Y, place.y)
                          ->addProp("rotation", 0, card->getOriginalRotation());
  if (DECK_SCALE != 1) flight->addProp("scaleX", DECK_SCALE, 1)->addProp("scaleY", DECK_SCALE, 1);
  // One frame more than the flight, so that isDealing stays true until the last card has landed.
  // Each further card moves this time on.
  _dealtAt = HoleTime::getCurrTime() + FlightTime + HoleTime::FrameTime;
}

bool GameBoard::isDealing() const {
  // The first test covers cards still waiting, the second those in the air.
  return !CardsToDeal.empty() || HoleTime::getCurrTime() < _dealtAt;
}

GameBoard::CardList GameBoard::tableauCards() const {
  CardList cards;
  for (int i = 0; i < CardHolder->numChildren(); ++i) {
    // Children of the layer that are not game cards are passed over.
    if (auto card = std::dynamic_pointer_cast<GameCard>(CardHolder->getChildAt(i)))
      cards.push_back(std::move(card));
  }
  return cards;
}

// The clean-up.

void GameBoard::cleanup() {
  // Without this test a second call would record the result again, as release guards only its own
  // work. finalCleanup calls release directly, so a board that is merely replaced records neither
  // success nor failure.
  if (_isCleanedUp) return;
  if (Hole) outcome().isSuccess() ? LocalStorage::resetHoleFailure() : LocalStorage::addHoleFailure();
  release();
}

// Ends all that listens, waits or moves, whatever the hole was doing.
void GameBoard::release() {
  // The flag is set before any work, so a call that comes back here during the clean-up returns at
  // once.
  if (std::exchange(_isCleanedUp, true)) return;
  _countUp->cancel();
  DrawHitArea->removeAllListeners();
  // The challenge and the store exist only after startMapGame, and a board may be released before
  // that.
  if (Holechallenge) {
    Holechallenge->removeEventListener(ChallengeEvent::CHALLENGE_COMPLETE, bind(&GameBoard::challengeMet));
  }
  Tutorial::stop();
  if (Store) Store->cleanup();
  setVisible(false);
  _running = false;
  holeEnd->finish();

  GreatShot->cleanup();
  GameEffects->stop();
  // Clears the run as well, and needs the board to be still current in order to end its double
  // deal.
  FlawlessMode::reset(true);
  StageEffects->removeChildren();
  CardEffects->removeChildren();  // with the trails of flying cards, which nothing else would stop
  _idleTimer->stop();
  MegaPowerup::cleanup();
  *PowerupPauser = Powerups();  // its critters will never be done, and what waits for them holds the board
  Longdrive->stop();
  Music::stop();
  Music::stopGameLoop();
  // Music is resumed only if this board had paused it.
  if (std::exchange(_isMusicPaused, false)) Music::unpause();
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();

  _cardFrame->cleanup();
  discards.cleanup();
  Background::moveForegroundToBack();
  ChallengeFailDialog::closeOpenDialog();
  HoleFailUpsell::closeOpenDialog();
  if (Textures::Megas) Textures::Megas->dispose();
  PauseButton::instance()->hide();
}

void GameBoard::finalCleanup() {
  // Does nothing if cleanup has already run.
  release();
  // The store was handed the board itself, so dropping it ends any hold it has on the board.
  _store.reset();
  CardStage->removeFromParent();
}

// For the flights of cards.

CardBoard::Card GameBoard::newCard(int value, int suit) {
  return make<GameCard>(value, suit);
}

void GameBoard::startWaterAnimation(const CardElement& card) {
  // Any other kind of card element is ignored.
  if (const auto* gameCard = dynamic_cast<const GameCard*>(&card))
    HazardBursts::startWaterAnimation(*gameCard);
}

void GameBoard::cardHitPail() {
  _cardFrame->cardHitPail();
}

// The card goes back on top first, so that the X-ray view and the count see the deck with it. The
// button is shown again because showCount hides it when the pile runs empty.
void GameBoard::returnToDrawPile(const CardElement& card) {
  Draw->addTopCard(DeckCard(card.Value, card.Suit, true));
  lastMove.cardReturned();
  drawPile->setXRayCard();
  _cardFrame->setCardsLeft(Draw->length());
  DrawButton->visible = true;
}

// Null before the singleton exists as well as between two boards, so callers have to check. Both
// versions of current below return this same board as one of its base types.
std::shared_ptr<GameBoard> currentBoard() {
  return KestrinTarvo::Singleton ? KestrinTarvo::Singleton->CurrentBoard : nullptr;
}

std::shared_ptr<PlayBoard> PlayBoard::current() {
  return currentBoard();
}

std::shared_ptr<CardBoard> CardBoard::current() {
  return currentBoard();
}
