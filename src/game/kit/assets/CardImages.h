#pragma once

#include <memory>
#include <vector>

#include "platform/core/Callback.h"

class Bitmap;
class VortTexture;

// The faces of all cards, and the one back that every face-down card shows. A new card back is drawn into
// that texture: cards that lie there change with it.
class CardImages {
 public:
  using Texture = std::shared_ptr<VortTexture>;

  CardImages() = delete;

  // Suits: 1 clubs, 2 spades, 3 diamonds, 4 hearts, values ace to king; 5 critter cards, values their kinds.
  static constexpr int cardId(int suit, int value) { return (suit - 1) * 13 + value; }
  static std::vector<Texture> CardTextures;  // by card id; none at 0
  static Texture face(int suit, int value);  // none for a card that doesn't exist
  static inline Texture CardBackTexture;
  static inline Texture HorseshoeTexture;  // face of the flying lucky-bounce card

  // Once, when the game's sheets are described.
  static void init();
  // After Settings::CardBack has changed.
  static void updateCardback();

  // For the choice of a card back: all designs, Settings::CardBack being an index, and their pixels, which
  // are held from one call to the other.
  static std::vector<Texture> getCardbackTextures();
  static void loadCardbackData(const Callback<>& onLoaded);
  static std::shared_ptr<Bitmap> getCardbackPicture(
      const VortTexture& design);  // none while they are not held
  static void disposeCardbackData();
};
