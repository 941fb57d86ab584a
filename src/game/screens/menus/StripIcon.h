#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class VortTextRendered;
class VortTextureAtlas;

// A picture of the notification strip that can be tapped, named after its texture. It may carry a count, and
// has ways to catch the eye. All its motions run on game time.
class StripIcon : public VortElementContainer {
 public:
  // In the corner an icon bears its count in its middle and a line beneath; in the footer a badge.
  enum class Location { Corner, Left, Right };
  static constexpr double WIDTH = 100;

  // onTap is held weakly.
  StripIcon(std::shared_ptr<VortTextureAtlas> atlas, std::string texture, Location location,
            const Callback<>& onTap);
  void setUp() override;

  Location location() const { return _location; }
  const std::string& text() const;
  void setText(std::string_view text);
  void setCount(int count);  // nothing shows for 0
  const std::string& subtext() const;
  void setSubtext(std::string_view text);

  // In the footer. At the end of its way out it leaves its parent.
  bool isShowing() const { return _isShowing; }
  void slideIn();
  void slideOut(const Callback<>& onGone);

  void scaleBounce();
  void annoyPlayer(bool on);  // a jiggle every few seconds
  void flash(bool on);
  bool isFlashing() const { return _isFlashing; }

  // "tint": the grey that is added to the picture.
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 protected:
  void attach() override;

 private:
  void addTexts();
  void onClicked();
  void jiggle();
  void startFlashing();

  std::shared_ptr<VortTextureAtlas> _atlas;
  Location _location;
  Callback<> _onTap;
  std::shared_ptr<VortImage> _image, _badge;
  std::shared_ptr<VortTextRendered> _text, _subtext;
  std::weak_ptr<GenericEaser> _slide, _bounce, _glowEaser;
  bool _isShowing = false;
  bool _isFlashing = false;
  int _tint = 0;
};
