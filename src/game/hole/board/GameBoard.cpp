#include "game/hole/board/GameBoard.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hazards/Crabgrass.h"
#include "game/hole/hazards/HazardBursts.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlum.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

GameBoard::GameBoard() {
  seed();
}

GameBoard::~GameBoard() = default;

void GameBoard::seed() {
  MasterRand = std::make_shared<SeededRand>(Util::randUint(0xFFFFFFFF));
  Rand = std::make_shared<SeededRand>(MasterRand->rand());
}

void GameBoard::setUp() {
  Draw = std::make_shared<DrawDeck>(Rand);
  _magicDealProbs = GameSettings::MagicDealUnplayableProbs;
  CrabgrassCards = make<Crabgrass>(*this);
  PowerupPauser = std::make_shared<Powerups>();
  const Callback<> onIdle = bind(&GameBoard::onIdleTimer);
  _idleTimer = make<Timer>(GameSettings::IdleTimeoutMillis, 1, onIdle.weak());

  buildLayers();
  buildDrawPile();
  Scoring::reset();
  TimeKeeper = make<TimerDisplay>(*NewHUD, *this);
  Score = make<ScoreDisplay>(NewHUD);
  Longdrive = make<LongDrive>(*this);
  GreatShot = make<GreatShotMeter>(*this);
  FlawlessMode::init();

  _darezosWildParticles = Sparks::make(Particles::JokerWildConfig);
  if (_darezosWildParticles) {
    _darezosWildParticles->setX(DISCARD_X);
    _darezosWildParticles->setY(DECK_Y);
    DrawArea->addChild(_darezosWildParticles);
  }
}

void GameBoard::buildLayers() {
  constexpr double PileDropOnWideScreens = 15, WideDeckScale = 0.9;
  constexpr double FrameRise = 50, WideFrameRise = 40, HiddenHudY = -130;
  constexpr double PowerupDarkness = 0.5, EndGameDarkness = 0.6;

  const double scale = DevicePlatform::current().layoutScale;
  const bool isWide = scale > 1;
  LayoutOffsetX = (scale * AppBase::ScreenWidth - AppBase::ScreenWidth) * -0.5;
  LayoutOffsetY = (scale * AppBase::ScreenHeight - AppBase::ScreenHeight) * -0.5;
  DECK_Y = isWide ? DECK_Y_BASE + PileDropOnWideScreens : DECK_Y_BASE;
  DECK_SCALE = isWide ? WideDeckScale : 1;

  CardStage = KestrinTarvo::GameStage->getLayerBase()->addChild(make<VortElementContainer>());
  taps.follow([stage = CardStage](bool isOpen) { stage->interactive = isOpen; });
  const auto addLayer = [this] { return CardStage->addChild(make<VortElementContainer>()); };

  UnderCards = addLayer();
  GameEffects = make<GameBoardEffects>(*this);
  _cardFrame = UnderCards->addChild(make<CardFrame>());
  _cardFrameY = AppBase::ScreenHeight - (isWide ? WideFrameRise : FrameRise);
  _cardFrame->setY(_cardFrameY);
  _cardFrame->setCardCount(2);
  _cardFrame->visible = false;

  CardHolder = addLayer();
  DrawArea = addLayer();
  _drawPileY = DrawArea->y();
  NewHUD = CardStage->addChild(make<HUDContainer>());
  NewHUD->setX(AppBase::VisibleOffset);
  NewHUD->setY(HiddenHudY);
  CardEffects = addLayer();
  CardEffects->interactive = false;
  CardStage->addChild(_cardFrame->front());
  Background::reparentForeground(*CardStage);

  PowerupDarken = addDarkening(PowerupDarkness);
  _doubleDealDarken = addDarkening(PowerupDarkness);
  _endGameDarken = addDarkening(EndGameDarkness);
  _endGameDarken->interactive = false;
  StageEffects = addLayer();
  StageEffects->interactive = false;
}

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

// A few backs, each a little higher and further right than the one below; the top one is the button.
void GameBoard::buildDrawPile() {
  constexpr int Backs = 7;
  constexpr double FirstX = -13, StepX = 2.7, FirstY = 12, StepY = -2, Turn = -7;
  constexpr double HitWidth = 150, HitHeight = 140, HitTop = 620;

  DrawButtonContainer = DrawArea->addChild(make<VortElementContainer>());
  DrawButtonContainer->interactive = false;
  for (int i = 0; i < Backs; ++i) {
    DrawButton = make<GameCard>(0, GameCard::SUIT_NONE);
    DrawButton->MyBoard = self(this);
    DrawButton->setX(FirstX + i * StepX);
    DrawButton->setY(FirstY + i * StepY);
    DrawButton->setRotation(Turn);
    DrawButton->setScaleX(DECK_SCALE);
    DrawButton->setScaleY(DECK_SCALE);
    DrawButtonContainer->addChild(DrawButton);
  }
  DrawButtonContainer->setY(DECK_Y);
  DrawArea->addChild(DrawButton);
  DrawButton->setY(DECK_Y);

  DrawHitArea = CardStage->addChild(make<VortTarget>(HitWidth, HitHeight));
  DrawHitArea->setOffsetX(HitWidth / 2);
  DrawHitArea->setY(HitTop);
  DrawHitArea->addEventListener(Util::TouchClickEvent, bind(&GameBoard::onDrawTap));
  placeDrawPile(DRAW_X);
  drawing.follow([button = DrawButton, area = DrawArea, hitArea = DrawHitArea](bool isOpen) {
    button->interactive = area->interactive = hitArea->interactive = isOpen;
  });
}

void GameBoard::placeDrawPile(double x) {
  constexpr double TopCardOffset = 3.2;
  DrawButtonContainer->setX(x);
  DrawButton->setX(x + TopCardOffset);
  DrawHitArea->setX(x);
}

double GameBoard::drawX() const {
  return DoubleDeal || FlawlessMode::isSuperFlawless() ? DOUBLEDRAW_X : DRAW_X;
}

void GameBoard::onDrawTap(Event& event) {
  event.stopPropagation();
  cardClicked(DrawButton);
}

void GameBoard::setVisible(bool visible) {
  CardStage->visible = visible;
}

void GameBoard::reset() {
  HoleLayouts::resetLayoutIndex();
  seed();
  setVisible(true);
  GameOver = false;

  dropDiscards();
  CurrentRound = 0;
  CurrentFrameNumber = LastMoveFrameNumber = 0;
  TimeKeeper->reset();
  Score->reset();
  Longdrive->reset();
  Scoring::reset();

  CardHolder->removeChildren();
  CardsOnBoard = 0;
  ClickableCards.clear();
  CrabgrassCards->clear();
  InLeewayPeriod = false;
  FlawlessMode::setActive(false, true);
  FlawlessMode::setSuperFlawlessAnimating(false);
  Minilog.reset();
  _cardFrame->visible = true;
  DrawArea->visible = true;
}

bool GameBoard::isLimitedDeck() const {
  return Hole->gameMode.isLimitedDrawPile;
}

std::shared_ptr<HoleLayout> GameBoard::getLayout() {
  return HoleLayouts::getNextLayout();
}

void GameBoard::startMapGame(const std::shared_ptr<HoleDescriptor>& holeData) {
  if (SweeperMode) {
    startSweeperTest(*holeData);
  } else {
    Hole = holeData->inPlay();
    Holechallenge = Hole->customizeBoard(*this);
  }
  NewHUD->enableStars(Hole->hasStars(), Hole->isTournament());
  HoleLayouts::setCourses(Hole->layout());
  HoleLayouts::resetLayoutIndex();
  if (Holechallenge) {
    Holechallenge->addEventListener(ChallengeEvent::CHALLENGE_COMPLETE, bind(&GameBoard::challengeMet));
  }
  if (Hole->gameMode.isTimed) setTimeLimit();
  if (Hole->drawPileCount() > 0) _cardFrame->showCardCount();
  Store = make<StoreInHoleBottom_v2>(self(this));
  reportTutorialHole(Hole->id, "begin");

  CurrentLayout = getLayout();
  setVisible(true);
  GameOver = false;
  Textures::Powerups->bind(*KestrinTarvo::GameStage);  // now, or the first critter would wait for its sheet
  Music::play(Music::Game);
  gameBeginSequence();
  EventUtils::logLevelStart(std::to_string(Hole->id));
  LeanPlum::track("hole_start", Hole->id, "", holeFigures());
}

void GameBoard::startSweeperTest(const HoleDescriptor& hole) {
  Hole = make<HoleDescriptor>(hole.courseID, hole.id, hole.number, hole.x, hole.y, std::vector<double>(),
                              GameMode::SWEEPER);
  Holechallenge = HoleChallenge::buildChallenge("sweeper", {5, 10});  // streaks, cards in each
}

void GameBoard::setTimeLimit() {
  constexpr int DefaultSeconds = 60;
  const int debugSeconds = TimerDisplay::DEBUG_GAME_TIME;
  const int seconds = debugSeconds > 0 ? debugSeconds : Hole->getChallengeTime();
  TimerDisplay::GAME_TIME = seconds > 0 ? seconds : DefaultSeconds;
  TimeKeeper->reset();
}

void GameBoard::addCard(const CardPtr& card) {
  constexpr double FlightTime = 0.5;
  if (!card) return;
  ++CardsOnBoard;
  CardHolder->addChild(card);
  card->MyBoard = self(this);
  if (card->CoverCount == 0 && !card->isLocked()) setCardClickable(card);

  const double scale = DevicePlatform::current().layoutScale;
  const auto flight = HoleEaser::ease(card, FlightTime, GenericEaser::DEACCEL)
                          ->addProp("x", drawX(), card->x() * scale + LayoutOffsetX)
                          ->addProp("y", DECK_Y, card->y() * scale + LayoutOffsetY)
                          ->addRotation(0, card->rotation());
  if (DECK_SCALE != 1) flight->addProp("scaleX", DECK_SCALE, 1)->addProp("scaleY", DECK_SCALE, 1);
  _dealtAt = HoleTime::getCurrTime() + FlightTime + HoleTime::FrameTime;
}

bool GameBoard::isDealing() const {
  return !CardsToDeal.empty() || HoleTime::getCurrTime() < _dealtAt;
}

GameBoard::CardList GameBoard::tableauCards() const {
  CardList cards;
  for (int i = 0; i < CardHolder->numChildren(); ++i) {
    if (auto card = std::dynamic_pointer_cast<GameCard>(CardHolder->getChildAt(i)))
      cards.push_back(std::move(card));
  }
  return cards;
}

// What the analytics are told.

ValueMap GameBoard::holeFigures() const {
  ValueMap figures;
  figures["hole"] = Hole->id;
  figures["tableau"] = CurrentRound;
  return figures;
}

void GameBoard::reportEvent(const std::string& name, const std::string& group, const std::string& item,
                            const std::string& step, const ValueMap& figures) const {
  EventUtils::customEvent(name, 1, 1, {group, item, step}, figures);
}

void GameBoard::reportTutorialHole(int hole, const std::string& step) const {
  constexpr int LastTutorialHole = 18;
  if (hole > LastTutorialHole) return;
  const bool isStart = step == "begin" || step == "unlock";
  reportEvent("tutorial_hole_" + std::to_string(hole) + "_" + step, "story", "tutorial",
              isStart ? "step_begin" : "step_" + step,
              step == "begin" ? holeFigures() : EventUtils::buildGamePlayRollUp(*this));
}

// For the flights of cards.

CardBoard::Card GameBoard::newCard(int value, int suit) {
  return make<GameCard>(value, suit);
}

void GameBoard::startWaterAnimation(const CardElement& card) {
  if (const auto* gameCard = dynamic_cast<const GameCard*>(&card))
    HazardBursts::startWaterAnimation(*gameCard);
}

void GameBoard::cardHitPail() {
  _cardFrame->cardHitPail();
}

void GameBoard::returnToDrawPile(const CardElement& card) {
  Draw->addTopCard(DeckCard(card.Value, card.Suit, true));
  if (!_returningCards.empty()) _returningCards.pop_back();
  setXRayCard();
  _cardFrame->setCardsLeft(Draw->length());
  DrawButton->visible = true;
}

GameBoard& currentBoard() {
  return *KestrinTarvo::Singleton->CurrentBoard;
}
