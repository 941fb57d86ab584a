/*
 * Gives the tests of card effects a board and cards that count what is done to them. CardScene
 * holds one TestBoard on the scene's layer; an effect flies cards in its CardEffects and hands
 * them to setVisibleDiscard() or returnToDrawPile(). The tests then read the counters and lists.
 */
#pragma once

#include "game/hole/cards/CardBoard.h"
#include "game/hole/cards/CardElement.h"
#include "game/kit/effects/EffectScene.h"

struct TestCard : CardElement {
  using CardElement::CardElement;
  void setCardImage() override { ++timesDrawn; }
  std::shared_ptr<VortElementContainer> effectsLayer() const override { return nullptr; }
  int timesDrawn = 0;
};

// One discard spot, which shows what it is told to.
struct TestBoard : CardBoard {
  explicit TestBoard(VortElementContainer& layer) : pile(layer.addChild(make<VortElementContainer>())) {
    CardEffects = layer.addChild(make<VortElementContainer>());
  }

  Card newCard(int value, int suit) override { return make<TestCard>(value, suit); }
  bool setVisibleDiscard(const Card& card, int indexPos, bool, bool) override {
    landed.push_back(indexPos);
    // The index is noted even when the card is refused, so a test can tell a refusal from a flight
    // that never asked.
    if (!shows) return card->removeFromParent(), false;
    pile->addChild(card);
    card->setX(512);
    card->setY(695);
    return true;
  }
  void startWaterAnimation(const CardElement&) override { ++splashes; }
  void cardHitPail() override { ++knocks; }
  void returnToDrawPile(const CardElement& card) override { returned.push_back(card.Value); }

  std::shared_ptr<VortElementContainer> pile;
  bool shows = true;
  int splashes = 0, knocks = 0;
  std::vector<int> landed, returned;
};

struct CardScene : EffectScene {
  // DECK_SCALE is static, so a changed value would reach the next test.
  ~CardScene() override { CardBoard::DECK_SCALE = 1; }

  std::shared_ptr<TestCard> addCard(double x, double y) {
    const auto card = scene.layer->addChild(make<TestCard>(7, 4));
    card->setX(x);
    card->setY(y);
    return card;
  }

  std::shared_ptr<TestBoard> board = std::make_shared<TestBoard>(*scene.layer);
};
