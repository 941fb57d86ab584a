#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/kit/ui/ButtonBase.h"
#include "game/kit/ui/ButtonStyle.h"

class GenericEaser;
class VortTextureAtlas;

// A button in one of the game's styles:
//
//   addChild(make<Button>(ButtonStyle::GreenMed, L["OK"], bind(&Sign::onOk)));
//
// A label that may get a text later starts as ""; std::nullopt makes none. `textStyle` is an id of TextStyles
// in place of the style's own lettering.
//
// The style CheckBox is a check box without a label. Its owner mostly switches its input off and sets it from
// taps on the row around it.
class Button : public ButtonBase {
 public:
  explicit Button(const ButtonStyle& style, std::optional<std::string> label = {},
                  const Listener& onClick = {}, double textMargin = 18, int textStyle = -1,
                  bool disableOnClick = false);
  void setUp() override;

  void setLabel(std::string_view text);  // a button without label: nothing
  // Puts an icon in the middle of the picture.
  void addChildToCenter(const std::shared_ptr<VortElement>& element);

  bool isChecked() const { return _isChecked; }
  void setChecked(bool checked);

 protected:
  void onClickButton(PointerEvent& event) override;

 private:
  static const std::shared_ptr<VortTextureAtlas>& atlas();
  static std::shared_ptr<VortImage> picture(const std::string& textureName);
  void addLabel();
  void addCheck();

  const ButtonStyle& _style;
  std::optional<std::string> _labelText;
  double _textMargin;
  int _textStyle;
  std::shared_ptr<VortImage> _check;
  std::weak_ptr<GenericEaser> _checkMotion;
  bool _isChecked = false;
};
