/*
 * Deals a row of seven cards and runs a fixed timetable of motions over it, again and again.
 * deal() fills the tableau and books the motions with TimeMan, and its own next run as the last of
 * them. The motions that end on the discard pile are given the table itself as their board. The
 * steps pick their cards from _cards by index, so the layout in deal() and the indexes in the
 * steps must be changed together.
 */
#include "CardTable.h"

#include "framework/TimeMan.h"
#include "game/hole/cards/BlowAway.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/cards/FlipOver.h"
#include "game/hole/cards/FlipToDiscard.h"
#include "game/hole/cards/FloatingScore.h"
#include "game/hole/cards/SpinArc.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"

namespace {

constexpr int Clubs = 1, Diamonds = 3, Hearts = 4, Critters = 5, Fire = 6;
constexpr double DrawX = 375, DiscardX = 512;

class TableCard : public CardElement {
 public:
  using CardElement::CardElement;
  void setUp() override { setCardImage(); }
  void setCardImage() override {
    removeChildren();
    const auto id = static_cast<std::size_t>(CardImages::cardId(Suit, Value));
    // The id serves as an index only for a face-up card with a suit. Suit 0, as in newCard(0, 0)
    // for the draw pile, shows the back.
    const auto picture = Facedown || Suit == 0 ? CardImages::CardBackTexture : CardImages::CardTextures[id];
    if (picture) addImage(picture)->center();
  }
  std::shared_ptr<VortElementContainer> effectsLayer() const override { return effects; }

  std::shared_ptr<VortElementContainer> effects;
};

void put(VortElement& element, double x, double y) {
  element.setX(x);
  element.setY(y);
}

}  // namespace

void CardTable::setUp() {
  put(*_ground->addChild(newCard(0, 0)), DrawX, deckY());
  _pile = _ground->addChild(make<VortElementContainer>());
  _tableau = _ground->addChild(make<VortElementContainer>());
  // Has to be set before deal(), as newCard copies this pointer into every card that it makes.
  CardEffects = _ground->addChild(make<VortElementContainer>());
  deal();
}

CardTable::Card CardTable::newCard(int value, int suit) {
  const auto card = make<TableCard>(value, suit);
  card->effects = CardEffects;
  return card;
}

bool CardTable::setVisibleDiscard(const Card& card, int, bool, bool) {
  // The pile holds one card at a time: the new one takes the place of the one before.
  _pile->removeChildren();
  _pile->addChild(card);
  put(*card, DiscardX, deckY());
  return true;
}

void CardTable::deal() {
  constexpr int Cards = 7;
  // Drops only the references of the last round; the children of the tableau are not touched here.
  _cards.clear();
  for (int i = 0; i < Cards; ++i) {
    // Values run from 2 to 8 and suits go round from 1 to 4: card 5 gets value 7 and suit 1 + 5 %
    // 4 = 2.
    const Card card = _tableau->addChild(newCard(2 + i, Clubs + i % Hearts));
    card->Facedown = i == 2;
    // Facedown has only now been set, so the image must be chosen again.
    card->setCardImage();
    put(*card, 200 + 105 * i, 280 + i % 2 * 40);
    _cards.push_back(card);
  }
  // All delays count from the deal, not from the step before: the next deal at 7.5 s comes 1.5 s
  // after the sweep at 6 s.
  TimeMan::callAfter(bind(&CardTable::draw), 0.6);
  TimeMan::callAfter(bind(&CardTable::throwCard), 1.4);
  TimeMan::callAfter(bind(&CardTable::turnOver), 2.4);
  TimeMan::callAfter(bind(&CardTable::convert), 3);
  TimeMan::callAfter(bind(&CardTable::sweep), 6);
  TimeMan::callAfter(bind(&CardTable::deal), 7.5);
}

void CardTable::draw() {
  FlipToDiscard::flipCardToDiscard(newCard(10, Diamonds), self(this), 1, DrawX, DiscardX);
}

void CardTable::throwCard() {
  const Card card = _cards.front();
  FloatingScore::add(1250, FloatingScore::FLOATING_SCORE_CLEAR_CARD, *_ground, card->x(), card->y() - 70);
  SpinArc::spinArcToDiscard(card, self(this), 2, DiscardX, deckY(), false,
                            Sparks::make(Particles::FlameTrailConfig));
}

void CardTable::turnOver() {
  FlipOver::flipCard(_cards[2]);
}

void CardTable::convert() {
  // Card 4 was dealt as clubs, since 1 + 4 % 4 = 1.
  ConvertCard::convertCard(_cards[4], Fire, Critters);
}

void CardTable::sweep() {
  // Goes by the children of the tableau and not by _cards, so a card that has left the tableau by
  // now is passed over.
  for (int i = 0; i < _tableau->numChildren(); ++i) BlowAway::blowAway(_tableau->getChildAt(i), 1);
}
