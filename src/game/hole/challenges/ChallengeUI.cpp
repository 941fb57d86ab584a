/*
 * Builds the challenge's panel and runs its moves on the hole's clock. setUp adds the shade first,
 * then the plate, bar and icon, and the success plate last, so that the shade slides behind the
 * plate and success covers it. setProgress feeds the fill's tween and the number. Taps and
 * showChallengeMet both work the shade through showShade and hideShade, which share _isShadeOpen.
 * Fill and shade each keep a handle to their tween, so a new move replaces the running one.
 */
#include "game/hole/challenges/ChallengeUI.h"

#include <algorithm>
#include <cmath>

#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeSuccess.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Shake.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double ShadeClosedY = -124;
constexpr double ReminderRise = 200, ReminderSlideSeconds = 0.3;

}  // namespace

ChallengeUI::ChallengeUI(PlayBoard& board, std::string_view type, std::string description)
    : _board(board), _config(ChallengeUIConfig::of(type)), _description(std::move(description)) {}

void ChallengeUI::setUp() {
  name = "challenge";
  buildShade();
  const auto plate = addImage(hudPicture("challenge_base"));
  plate->interactive = true;
  // Virtual, and therefore called from here and not from the constructor, where a variant's
  // override would not run.
  if (_config.hasProgressBar) buildProgressBar();
  if (!_config.icons.empty()) addIcon();
  _success = addChild(make<ChallengeSuccess>(_board));

  _board.NewHUD->addChild(self(this));
  addEventListener(Util::TouchClickEvent, bind(&ChallengeUI::toggleShade));
}

std::shared_ptr<VortTextRendered> ChallengeUI::makeLabel(std::string_view text, int width, int height,
                                                         int style, double size, bool wraps) {
  const auto format = TextStyles::getTextFormat(style, size, TextAlign::Center);
  const auto label = make<VortTextRendered>(width, height, text, format, wraps);
  label->setFilters(TextStyles::getTextFilters(style, size));
  return label;
}

void ChallengeUI::retarget(Tween& tween, const std::shared_ptr<VortElement>& element,
                           std::string_view property, double to, double seconds, const Easer& easer) {
  // The running tween ends before the value is read, so the new one starts from what the element
  // then holds. The element must have the property: there is no fallback for a missing one.
  if (const auto running = tween.lock()) running->terminate();
  const double from = element->property(property).value();
  if (from != to) tween = HoleEaser::ease(element, seconds, easer)->addProp(property, from, to);
}

std::shared_ptr<VortImage> ChallengeUI::addMask(VortElementContainer& parent, const Rect& area) {
  // The area's size is divided by the texture's to get the scales: a width of 120 over a texture
  // 40 wide gives 3.
  const auto& square = Textures::SquareMask;
  const auto mask =
      parent.addImage(square, area.x, area.y, area.width / square->Width(), area.height / square->Height());
  mask->visible = false;
  return mask;
}

// The bar.

std::shared_ptr<VortElementContainer> ChallengeUI::addSocket(double y) {
  const auto socket = addChild(make<VortElementContainer>());
  socket->setX(_config.progressBarX);
  socket->setY(y);
  socket->interactive = false;
  return socket;
}

void ChallengeUI::buildProgressBar() {
  constexpr double SocketY = 7, TextY = 8, TextMargin = 10;
  constexpr Point FillPlace{5, 7};
  const auto fill = hudPicture("challenge_gradBar");
  // Scale at which the fill is full: a bar of 150 over a texture 100 wide gives 1.5. The fill
  // itself starts at 0, empty.
  _fillScale = _config.progressBarWidth / fill->Width();
  const auto socket = addSocket(SocketY);
  socket->addImage(hudPicture("socket_1"), 0, 0, _fillScale);
  _fill = socket->addImage(fill, FillPlace.x, FillPlace.y, 0);
  _fill->setTintAdd(_config.progressBarColor);
  if (_config.hasProgressText) addProgressText(*socket, TextY, _config.progressTextX - TextMargin);
}

void ChallengeUI::addProgressText(VortElementContainer& parent, double y, double maxWidth) {
  _progressText = parent.addChild(make<VortText>(Textures::ChallengeProgressFont));
  _progressText->name = "challengeProgress";
  _progressText->interactive = false;
  _progressText->setY(y);
  _progressText->setMaxWidth(maxWidth);
}

void ChallengeUI::addNumberBesideSocket() {
  constexpr double Y = 16, MaxWidth = 60;
  addProgressText(*this, Y, MaxWidth);
}

void ChallengeUI::setProgress(double fraction, const std::string& text) {
  if (_fill) moveFill(_fillTween, _fill, fraction);
  setProgressText(text);
}

void ChallengeUI::moveFill(Tween& tween, const std::shared_ptr<VortImage>& fill, double fraction) const {
  // With a full scale of 1.5, a fraction of 0.5 leads to 0.75. Fractions above 1 stop at the full
  // bar.
  retarget(tween, fill, "scaleX", std::clamp(fraction, 0.0, 1.0) * _fillScale, FILL_SECONDS,
           GenericEaser::LINEAR);
}

void ChallengeUI::setProgressText(const std::string& text) {
  if (!_progressText || text.empty()) return;
  _progressText->setText(text);
  // Keeps the number's right end in place: with progressTextX 100 and a line ending at 30, x
  // becomes 70. The text must be set first, as the line's end depends on it.
  _progressText->setX(_config.progressTextX - _progressText->lineEnd());
}

// The icon.

ChallengeUI::Icon ChallengeUI::buildIcon(const ChallengeUIConfig& config) {
  // The width so far is the next picture's x: with widths of 30 and 40, the second stands at 30
  // and the group is 70 wide.
  Icon icon{make<VortElementContainer>()};
  for (const char* const name : config.icons) {
    const auto texture = hudPicture(name);
    const auto image = icon.group->addImage(texture, icon.width, 0);
    icon.width += texture->Width();
    icon.height = std::max(icon.height, texture->Height());
    if (name == std::string_view("cardPail_mc")) fillPail(icon, *image);
  }
  return icon;
}

// "Don't draw": a card of the player's own design stands in the pail, and a cross before it.
void ChallengeUI::fillPail(Icon& icon, VortImage& pail) {
  constexpr double CardScale = 0.45, CardTurn = -8, RimTurn = -5, AboveRim = 23, CrossY = 14, Indent = 10;
  const Point place{pail.x() + 22, 10};
  if (const auto& back = CardImages::CardBackTexture) {
    const auto card = icon.group->addImage(back, place.x, place.y, CardScale, CardScale, CardTurn);
    // The window is only 23 high and tilted like the rim, so the card's lower part seems to be
    // inside the pail.
    card->setMask(addMask(*icon.group, {place.x, place.y, back->Width(), AboveRim}));
    card->mask()->setRotation(RimTurn);
  }
  icon.group->addImage(hudPicture("challenge_X"), 0, CrossY);
  // Moved only now, since the card was placed by the old x. The width grows by the same amount, or
  // the next picture would overlap the pail.
  pail.setX(pail.x() + Indent);
  icon.width += Indent;
}

void ChallengeUI::addIcon() {
  using enum ChallengeUIConfig::Placement;
  constexpr double LeftMargin = 6, RightMargin = 30, MiddleY = 30;
  const auto [group, width, height] = buildIcon(_config);
  // Room between the margin and the bar. With the bar at 86 it is 80: on the left, an icon 100
  // wide shrinks to 0.8 and stands at x 6, while one 60 wide keeps its size and is centred at 16.
  const double room = _config.progressBarX - LeftMargin;
  const double scale = _config.iconPlacement == Left ? std::min(1.0, room / width) : 1;
  group->setScaleX(scale);
  group->setScaleY(scale);
  group->setX(_config.iconPlacement == Right ? hudPicture("challenge_base")->Width() - width - RightMargin
                                             : std::max(0.0, LeftMargin + (room - width * scale) / 2));
  group->setY(MiddleY - height * scale / 2);
  addChild(group);
}

// The shade.

// Closed, only its rod shows under the bar. It opens as far as its text is high.
void ChallengeUI::buildShade() {
  constexpr int TextWidth = 240, TextHeight = 96;  // a higher one would hide free cards
  constexpr double Height = 196, TextSize = 26, TextX = 19, TextFoot = 168, OpenTextY = 58, CheckScale = 2;
  constexpr Point CheckPlace{150, 135};
  _shade = addChild(make<VortElementContainer>());
  _shade->setY(ShadeClosedY);
  const auto cloth = hudPicture("challenge_shade");
  _shade->addImage(cloth, 0, 0, 1, Height / cloth->Height());

  const auto text =
      makeLabel(_description, TextWidth, TextHeight, TextStyles::BROWN_STANDARD, TextSize, true);
  _shadeText = _shade->addChild(text);
  hideShadeText();
  text->setX(TextX);
  text->setY(TextFoot - text->textHeight());
  // Brings the top of the text to 58 when open. A text 60 high starts at 108 on the shade, which
  // then opens to -50; one 90 high starts at 78 and opens further, to -20.
  _shadeOpenY = OpenTextY - text->y();

  _shadeCheck =
      _shade->addImage(hudPicture("greenCheck_paint"), CheckPlace.x, CheckPlace.y, CheckScale, CheckScale);
  _shadeCheck->center();
  _shadeCheck->visible = false;
}

void ChallengeUI::showShade() {
  constexpr double Seconds = 0.5;
  if (std::exchange(_isShadeOpen, true)) return;
  SoundEffects::play(SoundEffects::HoleChallengeUIOpen);
  // A close just before this has left a call waiting that would blank the text of the reopened
  // shade.
  HoleTime::cancelCall(bind(&ChallengeUI::hideShadeText));
  _shadeText->visible = true;
  retarget(_shadeTween, _shade, "y", _shadeOpenY, Seconds, GenericEaser::ELASTIC);
}

void ChallengeUI::hideShade() {
  constexpr double Seconds = 0.3;
  if (!std::exchange(_isShadeOpen, false)) return;
  SoundEffects::play(SoundEffects::HoleChallengeUIClose);
  // The text stays until the slide is over.
  HoleTime::callAfter(bind(&ChallengeUI::hideShadeText), Seconds);
  retarget(_shadeTween, _shade, "y", ShadeClosedY, Seconds, std::make_shared<Back>(EasingFraction::IN_OUT));
}

// It would peep over the plate when the top bar shakes.
void ChallengeUI::hideShadeText() {
  _shadeText->visible = false;
}

void ChallengeUI::toggleShade() {
  if (_isShadeOpen) {
    hideShade();
  } else {
    showShade();
  }
}

void ChallengeUI::shake() {
  constexpr int Distance = 4;
  constexpr double Seconds = 0.2;
  HoleTime::own(Shake::shake(self(this), Util::randNumber(M_PI), Distance, Seconds));
}

// Success.

void ChallengeUI::showChallengeMet() {
  // All times count from this call. The plate starts to fall at 0.3 and lands at 0.6, just before
  // the shade's check at 0.7. The shade closes at 3; if the cards must still be cleared, the panel
  // rises at 3.5 and showReminder follows at 4.
  constexpr double TimeToPlate = 0.3, TimeToCheck = 0.7, TimeToClose = 3, TimeToReminder = 3.5;
  showShade();
  HoleTime::callAfter(_success->bind(&ChallengeSuccess::drop), TimeToPlate);
  HoleTime::callAfter(bind(&ChallengeUI::checkShade), TimeToCheck);
  HoleTime::callAfter(bind(&ChallengeUI::hideShade), TimeToClose);
  if (!_board.mayLeaveCards()) HoleTime::callAfter(bind(&ChallengeUI::riseForReminder), TimeToReminder);
}

void ChallengeUI::checkShade() {
  constexpr double Faint = 0.3;
  ChallengeSuccess::stamp(_shadeCheck, Faint);
}

void ChallengeUI::riseForReminder() {
  constexpr double HiddenSeconds = 0.2;
  // A tap may have opened the shade again since the timed close; if not, this does nothing.
  hideShade();
  HoleEaser::translateTo(self(this), x(), y() - ReminderRise, ReminderSlideSeconds, GenericEaser::ACCEL);
  // showReminder adds the rise to the y it finds, so it must wait until the slide up is over. From
  // -200 the panel returns to 0, but from -150 it would end at 50.
  HoleTime::callAfter(bind(&ChallengeUI::showReminder), ReminderSlideSeconds + HiddenSeconds);
}

void ChallengeUI::showReminder() {
  // The panel then stays raised.
  if (_board.GameOver) return;
  _success->showReminder();
  HoleEaser::translateTo(self(this), x(), y() + ReminderRise, ReminderSlideSeconds, GenericEaser::BOUNCE);
}
