#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

// A power-up's card that looks out of its gift wrapping.
class CardGift : public VortElementContainer {
 public:
  explicit CardGift(std::shared_ptr<VortTexture> cardTexture);
  void setUp() override;

 private:
  std::shared_ptr<VortTexture> _cardTexture;
};
