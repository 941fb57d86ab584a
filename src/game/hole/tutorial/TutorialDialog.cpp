/*
 * Shows one lesson at a time over the current CardBoard. setUp() first puts the message in order,
 * then lays the darkening and the lifted elements on CardStage, then opens the box and moves it
 * off the cards. The open lesson is held by a single pointer in this file, which also decides
 * whether close() does anything. Closing takes the parts down and leaves onDone to a later frame,
 * where it is dropped if the board's game is over by then.
 */
#include "game/hole/tutorial/TutorialDialog.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/HoleTime.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/tutorial/HighlightedElement.h"
#include "game/kit/ui/GenericDialogStage3D.h"
#include "game/kit/ui/ScreenCover.h"

namespace {

constexpr double LessonDarkness = 0.4, LessonFadeSeconds = 0.3;

std::shared_ptr<TutorialDialog> openLesson;

// On the board, with a margin.
std::vector<Rect> areasOfCards(const TutorialDialog::Elements& elements) {
  constexpr double HalfWidth = 52, HalfHeight = 70;
  const double scale = DevicePlatform::current().layoutScale;
  const Rect card{-HalfWidth * scale, -HalfHeight * scale, 2 * HalfWidth * scale, 2 * HalfHeight * scale};
  std::vector<Rect> areas;
  for (const auto& element : elements) {
    // Only a GameCard yields an area; a button or another lifted element does not push the box
    // away.
    if (dynamic_cast<const GameCard*>(element.get())) areas.push_back(element->localTransform().bounds(card));
  }
  return areas;
}

// The shortest move on the screen that takes the box off the cards, or off as much of them as can be.
Point wayClearOf(const std::vector<Rect>& cards, const Rect& box) {
  constexpr double Step = 8;
  constexpr double CostOfRise = 1, CostOfShift = 3;  // for a unit, against a hidden square unit
  const Rect screen = AppBase::fullScreen();
  // Moving 8 units up costs 8, 8 units sideways 24, and a hidden corner of 10 by 10 units costs
  // 100. So the box would rise 50 units to uncover that corner.
  const auto cost = [&](Point move) {
    double sum = CostOfShift * std::abs(move.x) + CostOfRise * std::abs(move.y);
    for (const Rect& card : cards) {
      const Rect hidden = card.intersection({box.x + move.x, box.y + move.y, box.width, box.height});
      sum += hidden.width * hidden.height;
    }
    return sum;
  };
  Point best;
  // Staying put is the first candidate and a tie does not replace it, so without cards the box
  // keeps its place.
  double least = cost(best);
  // The start is rounded up to a multiple of Step, so that no sideways shift at all is among the
  // candidates: with the box 100 units from the left edge, x runs from -96 through 0. A box larger
  // than the screen gets no candidate and stays.
  for (double x = Step * std::ceil((screen.x - box.x) / Step); box.right() + x <= screen.right(); x += Step) {
    for (double y = screen.y - box.y; box.bottom() + y <= screen.bottom(); y += Step) {
      if (const double here = cost({x, y}); here < least) {
        least = here;
        best = {x, y};
      }
    }
  }
  return best;
}

}  // namespace

void TutorialDialog::show(Message message) {
  closeCurrent();
  openLesson = make<TutorialDialog>(std::move(message));
}

const std::shared_ptr<TutorialDialog>& TutorialDialog::current() {
  return openLesson;
}

void TutorialDialog::closeCurrent() {
  if (const auto dialog = openLesson) dialog->close();
}

void TutorialDialog::setUp() {
  std::erase(_message.highlightThings, nullptr);
  std::erase(_message.closingThings, nullptr);
  // Comes after the null entries are erased, so a list that held nothing else counts as empty
  // here.
  if (_message.buttonKey.empty() && _message.closingThings.empty()) _message.buttonKey = "OK";
  _noToasts = AchievementNotification::takePlace("lesson");
  darkenAndLift();
  openBox();
}

void TutorialDialog::darkenAndLift() {
  const auto& stage = CardBoard::current()->CardStage;
  _darken = stage->addChild(makeScreenCover(0x000000, 0));
  _darken->name = "lessonDarkening";
  HoleEaser::fadeIn(_darken, LessonFadeSeconds, LessonDarkness);

  _highlightedThings = stage->addChild(make<VortElementContainer>());
  for (const auto& element : _message.highlightThings) {
    const auto lifted = _highlightedThings->addChild(make<HighlightedElement>(element));
    // The tap is heard by the lifted element, so a closing thing has to be among highlightThings
    // as well.
    if (std::ranges::count(_message.closingThings, element) > 0)
      lifted->addEventListener(Util::TouchClickEvent, bind(&TutorialDialog::close));
  }
}

void TutorialDialog::openBox() {
  const std::string label = _message.buttonKey.empty() ? "" : L[_message.buttonKey];
  const Listener onButton = bind(&TutorialDialog::close);
  _dialogGpu =
      GenericDialog::showDialogStage3D(_message.title, _message.text, onButton.weak(), label, _message.y);
  OpenStack::remove(*_dialogGpu);  // neither the back key nor another box closes a lesson

  const Rect box = _dialogGpu->localTransform().bounds(_dialogGpu->area());
  Elements cards = _message.highlightThings;
  cards.insert(cards.end(), _message.keptInSight.begin(), _message.keptInSight.end());
  const Point move = wayClearOf(areasOfCards(cards), box);
  _dialogGpu->setX(_dialogGpu->x() + move.x);
  _dialogGpu->setY(_dialogGpu->y() + move.y);
}

void TutorialDialog::close() {
  // A second tap, or a dialog that is no longer the open one, ends here, so onDone is scheduled
  // once.
  if (openLesson.get() != this) return;
  // openLesson may be the last owner; the local pointer keeps this object alive to the end of the
  // method.
  const auto keepAlive = std::exchange(openLesson, nullptr);
  _noToasts.release();
  _dialogGpu->close();
  // The fade takes a while, but the darkening must stop catching taps at once.
  _darken->interactive = false;
  HoleEaser::fadeOut(_darken, LessonFadeSeconds, nullptr, true);
  _highlightedThings->removeFromParent();
  HoleTime::callAfterNextFrame(bind(&TutorialDialog::done));
}

void TutorialDialog::done() {
  if (!CardBoard::current()->GameOver) _message.onDone();
}
