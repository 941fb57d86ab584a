#pragma once

#include <array>
#include <memory>

#include "game/hole/HoleTime.h"
#include "game/hole/store/StoreInHoleItemBase.h"

class AttentionGlow;
class BlockerGlow;
class CountBadge;

// The slot of a power-up: a stack of up to three cards with their count. Empty, it shows a small picture of
// the item and a plus sign, or a lock. Free units are not shown here: they wait in the free slot.
class StoreInHoleBottomItem_v2 : public StoreInHoleItemBase {
 public:
  static constexpr int MAX_CARD_STACK = 3;

  using StoreInHoleItemBase::StoreInHoleItemBase;
  void setUp() override;
  void cleanup() override;

  bool isLocked() const override;  // for the hole in play
  void showDialog() override;
  bool consumePowerup() override;
  void setDisplay(bool animate = true) override;
  void setAttention(bool enabled, bool force = false) override;
  void showBlocker() override;
  void hideBlocker() override;

  int shownCount() const;
  bool hasAttention() const;

 protected:
  virtual bool isForSale() const { return true; }

 private:
  void buildTray();
  void buildLock(Point place);
  void buildStack();
  void buildPlusSign();

  void updateAttention(bool force = false);
  void updatePlusSign();
  void onCountStep(int before, int now);
  void setCardStack(int cards);
  void markTopCard(int cards);  // with the badge and the glow

  std::array<std::shared_ptr<VortElementContainer>, MAX_CARD_STACK> _cards;
  std::array<Motion, MAX_CARD_STACK> _cardMotions;
  std::shared_ptr<AttentionGlow> _attention;
  std::shared_ptr<BlockerGlow> _blocker;
  std::shared_ptr<CountBadge> _badge;
  std::shared_ptr<VortImage> _plusSign;
  HoleMotion _badgeFade, _plusMotion;
  double _plusRaisedY = 0;
  bool _showingAttention = false;
};
