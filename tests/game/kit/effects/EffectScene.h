#pragma once

#include "framework/TimeMan.h"
#include "game/TestLinks.h"
#include "game/kit/effects/CardBoard.h"
#include "game/kit/effects/CardElement.h"
#include "platform/core/Random.h"
#include "renderer/SceneTest.h"

struct TestCard : CardElement {
  using CardElement::CardElement;
  void setCardImage() override { ++timesDrawn; }
  int getHazard() const override { return hazard; }
  std::shared_ptr<VortElementContainer> effectsLayer() const override { return nullptr; }
  int timesDrawn = 0;
  int hazard = 0;
};

// One discard spot, which shows what it is told to.
struct TestBoard : CardBoard {
  explicit TestBoard(VortElementContainer& layer) : pile(layer.addChild(make<VortElementContainer>())) {
    CardEffects = layer.addChild(make<VortElementContainer>());
  }

  double deckScale() const override { return scale; }
  double deckY() const override { return 695; }
  double secondDiscardX() const override { return 583; }
  Card newCard(int value, int suit) override { return make<TestCard>(value, suit); }
  bool setVisibleDiscard(const Card& card, int indexPos, bool, bool) override {
    landed.push_back(indexPos);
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
  double scale = 1;
  bool shows = true;
  int splashes = 0, knocks = 0;
  std::vector<int> landed, returned;
};

// A stage whose game clock runs at 60 frames a second, moved by hand.
struct EffectScene : testing::Test {
  EffectScene() {
    installLinks();
    Platform::the().random = std::make_shared<SeededRandom>(1);
    TimeMan::init(*scene.display);
  }
  ~EffectScene() override { TimeMan::init(*scene.display); }

  void frame() {
    scene.clock->advance(1000.0 / 60);
    TimeMan::frameUpdate();
  }
  void frames(int count) {
    for (; count > 0; --count) frame();
  }
  // As the board does at the end of a hole.
  static void endHole() {
    TimeMan::clearAllCalls();
    TimeMan::clearAllListeners();
  }

  std::shared_ptr<TestCard> addCard(double x, double y) {
    const auto card = scene.layer->addChild(make<TestCard>(7, 4));
    card->setX(x);
    card->setY(y);
    return card;
  }

  Scene scene{1024, 768, true};
  std::shared_ptr<TestBoard> board = std::make_shared<TestBoard>(*scene.layer);
};
