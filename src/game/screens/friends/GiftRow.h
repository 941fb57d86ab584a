#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/core/Event.h"
#include "renderer/elements/VortElementContainer.h"

class Button;
class ButtonStyle;
class VortTextRendered;
class VortTextureAtlas;

// A slip of paper in the list of the lives dialog. All rows draw their paper from one sheet, and their texts
// when they first come into sight: a row costs little until then.
class GiftRow : public VortElementContainer {
 public:
  static constexpr int FullWidth = 710, FullHeight = 100, HalfWidth = 345, HalfHeight = 83;
  enum class Paper { Gift, Message, Friend };  // the last is of half width

  using Sheet = std::shared_ptr<VortTextureAtlas>;
  static Sheet makeSheet();

  GiftRow(Sheet sheet, Paper paper) : _sheet(std::move(sheet)), _paper(paper) {}
  void setUp() override;

  int getWidth() const { return _paper == Paper::Friend ? HalfWidth : FullWidth; }
  int getHeight() const { return _paper == Paper::Friend ? HalfHeight : FullHeight; }

  virtual void onInSight() {}
  virtual void cleanup();

 protected:
  static constexpr std::uint32_t DarkInk = 0x330000, RedInk = 0x660000;

  // The two lines beside the picture. Outside text is cut to fit.
  std::shared_ptr<VortTextRendered> addHeadline(const std::string& text);
  std::shared_ptr<VortTextRendered> addSmallPrint(const std::string& text, std::uint32_t color);
  // At the right end.
  std::shared_ptr<Button> addButton(const ButtonStyle& style, const std::string& label,
                                    const Listener& onClick);

 private:
  std::shared_ptr<VortTextRendered> addLine(const std::string& text, double size, std::uint32_t color,
                                            double fromMiddle, double smallestShare);

  Sheet _sheet;
  Paper _paper;
};
