/*
 * Builds a tappable picture with one or two texts over it and runs its motions. setUp makes the
 * picture and the texts, so calls that set a text, bounce or tint need it to have run. Slide,
 * bounce and glow are held by weak pointers, and starting one first ends its predecessor, so two
 * do not pull at the same value. The glow works through setProperty, which turns "tint" into a
 * colour added to the picture.
 */
#include "game/screens/menus/StripIcon.h"

#include <utility>

#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double IconShownY = 24, IconHiddenY = 200, IconSlideSeconds = 0.2;

// The box is one and a half times as high as the type size, 48 for size 32, and is centred on
// middle.
std::shared_ptr<VortTextRendered> iconText(int width, const std::string& font, int size, std::uint32_t ink,
                                           Point middle) {
  const TextFormat format{.font = font, .size = size, .color = 0xFFFFFF, .align = TextAlign::Center};
  const auto text = make<VortTextRendered>(width, size * 3 / 2, "", format);
  text->setFilters({GlowFilter{.color = ink, .blurX = 5, .blurY = 5, .strength = 10}});
  text->center();
  text->setX(middle.x);
  text->setY(middle.y);
  return text;
}

// A motion that has ended and gone leaves an expired pointer, so this does nothing then, nor
// before the first motion.
void endMotion(const std::weak_ptr<GenericEaser>& motion) {
  if (const auto running = motion.lock()) running->terminate();
}

}  // namespace

StripIcon::StripIcon(std::shared_ptr<VortTextureAtlas> atlas, std::string texture, Location location,
                     const Callback<>& onTap)
    : _atlas(std::move(atlas)), _location(location), _onTap(onTap.weak()) {
  // The name is also the key by which setUp finds the texture, so it must not change before that.
  name = std::move(texture);
}

void StripIcon::setUp() {
  _image = addChild(make<VortImage>(_atlas->getTexture(name)));
  _image->addEventListener(Util::TouchClickEvent, bind(&StripIcon::onClicked));
  addTexts();
}

void StripIcon::addTexts() {
  constexpr std::uint32_t RedInk = 0x6B0A1E, WoodInk = 0x4A210B;
  if (_location == Location::Corner) {
    _text = addChild(iconText(72, TextStyles::EMBEDDED_FONT_GAME, 32, RedInk, {0, -6}));
    _subtext = addChild(iconText(100, TextStyles::EMBEDDED_FONT_STANDARD, 20, WoodInk, {0, 39}));
    return;
  }
  constexpr Point Corner{30, -22};
  _badge = addImage(_atlas->getTexture("inst_badge"), Corner.x, Corner.y);
  _badge->visible = false;
  _text = addChild(iconText(48, TextStyles::EMBEDDED_FONT_GAME, 22, RedInk, {Corner.x, Corner.y - 1}));
}

const std::string& StripIcon::text() const {
  return _text->text();
}

void StripIcon::setText(std::string_view text) {
  _text->setText(text);
  // Corner icons have no badge. In the footer it would be a bare patch without a text, so it comes
  // and goes with it.
  if (_badge) _badge->visible = !text.empty();
}

void StripIcon::setCount(int count) {
  setText(count > 0 ? std::to_string(count) : "");
}

const std::string& StripIcon::subtext() const {
  // Static, because the caller gets a reference that must outlive this call.
  static const std::string none;
  return _subtext ? _subtext->text() : none;
}

void StripIcon::setSubtext(std::string_view text) {
  if (_subtext) _subtext->setText(text);
}

void StripIcon::onClicked() {
  SoundEffects::play(SoundEffects::Button);
  flash(false);
  scaleBounce();
  _onTap();
}

// Motions.

void StripIcon::slideIn() {
  _isShowing = interactive = true;
  endMotion(_slide);
  _slide = GenericEaser::ease(self(this), IconSlideSeconds, GenericEaser::DEACCEL)
               ->addProp("y", IconHiddenY, IconShownY);
}

void StripIcon::slideOut(const Callback<>& onGone) {
  _isShowing = interactive = false;
  annoyPlayer(false);
  flash(false);
  endMotion(_slide);
  // Starts from the present y, so an icon caught on its way in turns back without a jump.
  _slide = GenericEaser::ease(self(this), IconSlideSeconds, GenericEaser::ACCEL, onGone, true)
               ->addProp("y", y(), IconHiddenY);
}

void StripIcon::scaleBounce() {
  endMotion(_bounce);
  // Back to full size first, so that quick taps do not build on a half-grown picture.
  _image->setScaleX(1);
  _image->setScaleY(1);
  _bounce = GenericEaser::scaleBounce(_image, 1.15, 0.5);
}

void StripIcon::jiggle() {
  _image->setRotation(0);
  GenericEaser::wiggle(_image, 12, 0.5);
}

void StripIcon::annoyPlayer(bool on) {
  constexpr double EverySeconds = 3;
  if (!on) return TimeMan::cancelCall(bind(&StripIcon::jiggle));
  TimeMan::callAfter(bind(&StripIcon::jiggle), EverySeconds, 0);
}

void StripIcon::flash(bool on) {
  // Asking for the state it is already in changes nothing, so a repeated flash(true) does not
  // restart the glow.
  if (std::exchange(_isFlashing, on) == on) return;
  if (on) return startFlashing();
  endMotion(_glowEaser);
  // The glow may be cut off at any brightness, so the leftover tint is cleared by hand.
  setProperty("tint", 0);
}

void StripIcon::startFlashing() {
  constexpr double BrightestTint = 34;
  endMotion(_glowEaser);
  const auto glow = GenericEaser::ease(self(this), 1, GenericEaser::WAVE)->addProp("tint", 0, BrightestTint);
  glow->Repeat = glow->Reset = true;
  _glowEaser = glow;
}

// The flashing has ended by itself while the footer was off the stage.
void StripIcon::attach() {
  VortElementContainer::attach();
  if (_isFlashing) startFlashing();
}

std::optional<double> StripIcon::property(std::string_view propertyName) const {
  return propertyName == "tint" ? _tint : VortElementContainer::property(propertyName);
}

bool StripIcon::setProperty(std::string_view propertyName, double value) {
  if (propertyName != "tint") return VortElementContainer::setProperty(propertyName, value);
  _tint = static_cast<int>(value);
  // Multiplying copies the grey into red, green and blue: 34 is 0x22 and gives 0x222222. Above 255
  // one channel would spill into the next.
  _image->setTintAdd(static_cast<std::uint32_t>(_tint) * 0x010101);
  return true;
}
