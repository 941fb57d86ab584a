/*
 * Plays the opening film and lays captions over it in step with the film's own clock. The video's
 * frame reports drive a table of timed steps: most replace the text of one main caption, two add
 * further pieces beside it, and the last fades the whole container out. The band and the main
 * caption have to exist before the video starts, because its callbacks use them. A tap merely
 * stops the video, while the tidying up and the call of onDone lie in onIntroComplete, which also
 * serves when the film cannot be played.
 */
#include "game/screens/title/Intro.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/VortVideo.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

// One line of a caption, centred on its origin.
class IntroTextField : public DisplayContainer {
 public:
  void setText(const std::string& text) {
    constexpr double Size = 36, Width = 1024, Height = 64;
    // A new field is made for each text, and the old one goes with removeChildren.
    _field = make<TextField>();
    _field->setDefaultTextFormat({.font = TextStyles::EMBEDDED_FONT_STANDARD,
                                  .size = Size,
                                  .color = 0xFFFFFF,
                                  .align = TextAlign::Center});
    _field->setBox(Width, Height);
    removeChildren();
    addChild(_field);
    Util::setText(_field, text);
    _field->setX(-Width / 2);
    // The height can be measured only once the text is in. The box is 1024 wide with centred text,
    // so an x of -512 puts the middle of the line on the origin.
    _field->setY(-_field->textHeight() / 2);
  }
  double textWidth() const { return _field ? _field->textWidth() : 0; }

  void bounce() {
    // Both axes run through the same scales, so the letters keep their proportions.
    const std::vector<double> scales{1.6, 1, 1.2, 1};
    const auto steps = GenericEaser::stepProp(self(this), "scaleX", scales, {0.1, 0.08, 0.07, 0.05});
    steps->addStepProp("scaleY", scales)->MeasuredTime = true;
  }

 private:
  std::shared_ptr<TextField> _field;
};

// One entry of the caption table. Entries must stand in ascending order of startSeconds, because
// the search stops at the first one that is not yet due.
struct Intro::Step {
  enum Entry { AtOnce, FadesIn, Bounces, JoinsRow, AllFadeOut };
  double startSeconds;  // of the film
  const char* key;
  Entry entry;
  double shownSeconds = 0;  // 0: it stays
};

void Intro::start(const Callback<>& onDone) {
  make<Intro>(onDone);  // lives as long as the player holds its callbacks
}

void Intro::setUp() {
  buildBand();
  Platform::the().display->root()->addEventListener(Util::TouchClickEvent, bind(&Intro::onIntroSkip));
  if (!VortVideo::playVideo(GameSettings::IntroVideoFilename, bind(&Intro::onIntroComplete),
                            bind(&Intro::onVideoFrameUpdate))) {
    onIntroComplete();
  }
}

// On a tablet the captions stand in the black bar under the film, elsewhere on a dark band over it.
void Intro::buildBand() {
  constexpr double WideAspect = 1.5, FilmHeight = 640, LeastBand = 60, BandAlpha = 0.7;
  const double width = AppBase::VisibleWidth + 1, bottom = AppBase::ScreenHeight;  // with the cut fraction
  // For a stage and screen of 1024 by 768 the aspect is 1.33 and the film's scale 1, so the bar is
  // (768 - 640) / 2 = 64 high, and the band with it. From an aspect of 1.5 on there is no bar, and
  // the band has its least height of 60.
  const double aspect = 1.0 * KestrinTarvo::StageWidth / KestrinTarvo::StageHeight;
  const double filmScale = aspect * AppBase::ScreenHeight / AppBase::ScreenWidth;
  const double bar = aspect >= WideAspect ? 0 : std::max(0.0, (bottom - FilmHeight * filmScale) / 2);
  const double band = std::max(bar, LeastBand);

  const auto shade = make<Shape>();
  if (bar > 0) shade->rectangle({0, bottom - bar, width, bar}, {.color = 0x000000});
  shade->rectangle({0, bottom - band, width, band}, {.color = 0x000000, .alpha = BandAlpha});
  const auto caption = make<IntroTextField>();
  caption->setX(AppBase::VisibleWidth / 2.0);
  caption->setY(bottom - band / 2);
  _captions = {caption};

  _textContainer = make<DisplayContainer>();
  _textContainer->name = "captions";
  // The captions take no taps themselves; the listener that skips the film sits on the root.
  _textContainer->mouseEnabled = _textContainer->mouseChildren = false;
  _textContainer->setX(AppBase::VisibleOffset);
  _textContainer->addChild(shade);
  _textContainer->addChild(caption);
  KestrinTarvo::ModalOverlay->addChild(_textContainer);
}

// Of the steps that the film has passed since the last report only the last one is taken.
void Intro::onVideoFrameUpdate(double seconds) {
  constexpr double FadeOutSeconds = 0.5;
  static constexpr Step Steps[] = {{0.5, "INTRO_LIFEWASGOOD", Step::FadesIn, 2.9},
                                   {3.8, "INTRO_BUT", Step::FadesIn, 2.5},
                                   {6.6, "INTRO_AND", Step::Bounces, 2.6},
                                   {9.5, "INTRO_ANGRY", Step::FadesIn, 3},
                                   {13.2, "INTRO_VERYANGRY", Step::Bounces, 1.2},
                                   {15.2, "INTRO_FIGHT", Step::AtOnce, 2.3},
                                   {17.87, "INTRO_ITSTIMEFORVELLIX", Step::FadesIn, 2.5},
                                   {21.4, "INTRO_WENEEDYOU", Step::Bounces, 1.4},
                                   {23.2, "INTRO_JOINUS", Step::FadesIn, 1.8},
                                   {26.5, "INTRO_ITSTIME", Step::Bounces},
                                   {28, "INTRO_TOKICK", Step::JoinsRow},
                                   {29.3, "INTRO_SOMEGRASS", Step::JoinsRow},
                                   {32, "", Step::AllFadeOut}};
  const Step* due = nullptr;
  // A report that jumps from 6 to 10 seconds passes both INTRO_AND and INTRO_ANGRY and shows the
  // latter. As _stepsPassed only grows, no step is taken twice.
  while (_stepsPassed < std::size(Steps) && seconds >= Steps[_stepsPassed].startSeconds)
    due = &Steps[_stepsPassed++];
  if (!due) return;
  if (due->entry == Step::AllFadeOut) {
    GenericEaser::fadeOut(_textContainer, FadeOutSeconds, nullptr, true);
  } else if (due->entry == Step::JoinsRow) {
    addPiece(*due);
  } else {
    showCaption(*due);
  }
}

void Intro::showCaption(const Step& step) {
  constexpr double FadeInSeconds = 0.1;
  const auto& caption = _captions.front();
  // A fade-out still under way, or one still planned for the previous text, would take the new
  // text away.
  if (const auto hiding = _hideAnim.lock()) hiding->terminate();
  TimeMan::cancelCall(bind(&Intro::hideCaption));
  caption->setText(L[step.key]);
  // The last fade-out has left the caption transparent.
  caption->setAlpha(1);
  if (step.entry == Step::Bounces) caption->bounce();
  if (step.entry == Step::FadesIn) GenericEaser::fadeIn(caption, FadeInSeconds);
  if (step.shownSeconds > 0) TimeMan::callAfter(bind(&Intro::hideCaption), step.shownSeconds);
}

void Intro::hideCaption() {
  constexpr double Seconds = 0.05;
  _hideAnim = GenericEaser::fadeOut(_captions.front(), Seconds);
}

// All pieces read as one line in the middle of the screen.
void Intro::addPiece(const Step& step) {
  const auto piece = make<IntroTextField>();
  piece->setText(L[step.key]);
  piece->setY(_captions.front()->y());
  _textContainer->addChild(piece);
  _captions.push_back(piece);
  piece->bounce();

  // With widths of 200, 100 and 60 around a middle of 512, the row starts at 332 and the pieces
  // are centred at 432, 582 and 662. Pieces that already stand move to the left whenever one
  // joins.
  double left = AppBase::VisibleWidth / 2.0;
  for (const auto& caption : _captions) left -= caption->textWidth() / 2;
  for (const auto& caption : _captions) {
    caption->setX(left + caption->textWidth() / 2);
    left += caption->textWidth();
  }
}

void Intro::onIntroSkip() {
  VortVideo::stopVideo();
}

void Intro::onIntroComplete() {
  Platform::the().display->root()->removeEventListener(Util::TouchClickEvent, bind(&Intro::onIntroSkip));
  // A hide that is still planned would otherwise run on captions that have left the screen.
  TimeMan::cancelCall(bind(&Intro::hideCaption));
  _textContainer->removeFromParent();
  // The exchange empties _onDone, so it is called once even if the end is reported again.
  if (_onDone) TimeMan::callAfterNextFrame(std::exchange(_onDone, nullptr));
}
