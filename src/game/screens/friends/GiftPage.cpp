/*
 * Gives the pages of the lives dialog their slightly tilted buttons, hidden until the page shows
 * them, and decorates a button with the heart picture of the shared board.
 */
#include "game/screens/friends/GiftPage.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Button.h"
#include "game/screens/friends/GiftBoard.h"

std::shared_ptr<Button> GiftPage::addButton(const ButtonStyle& style, const std::string& key,
                                            const Listener& onClick, double x, double textMargin) {
  constexpr double Y = 594, Tilt = -2;
  const auto button = addChild(make<Button>(style, L[key], onClick, textMargin));
  // The name is the text's key, so it stays the same in every language.
  button->name = key;
  button->visible = false;
  button->setX(x);
  button->setY(Y);
  button->setRotation(Tilt);
  return button;
}

void GiftPage::addHeartTo(Button& button) const {
  constexpr double Scale = 0.94, Turn = -16;
  constexpr Point Place = {-6, 28};
  button.addImage(_shared.board->heart(), Place.x, Place.y, Scale, Scale, Turn);
}
