/*
 * Builds the panel of an item dialog out of one piece of art, slides it in and out, and sends its
 * pictures flying when the item is handed over. setUp must come first, as it cuts the art into
 * pieces and makes the containers that the other methods fill. Pictures go into the item container
 * or the gift box, and spinArcGiftsTo or spinArcItemsTo later moves them to the stage's base layer
 * and throws them one after another. The advance button has a cycle of its own: it falls when
 * tapped and can be put back.
 */
#include "game/hole/store/ItemDialogBase.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/effects/ObjectSpinArc.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/Button.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

VortElementContainer& baseLayer() {
  return *KestrinTarvo::GameStage->getLayerBase();
}

// In the coordinates around a picture of the panel.
Rect areaOf(const VortImage& image) {
  // The texture's offset and size give the box in the picture's own coordinates; the local
  // transform takes it into those of its parent. For a turned picture this is the box around it.
  const VortTexture& texture = *image.texture();
  return image.localTransform().bounds({texture.OffsetX, texture.OffsetY, texture.Width(), texture.Height()});
}

}  // namespace

// Building.

ItemDialogBase::ItemDialogBase(Content content) : DialogBase(content.darken), _content(std::move(content)) {
  // The listener is moved out of _content and handed to DialogBase, so that it is kept in one
  // place only.
  callOnClose(std::exchange(_content.onClose, nullptr));
}

void ItemDialogBase::setUp() {
  DialogBase::setUp();
  const Placeholders placeholders = buildPanel();
  // From here on the order of the calls is the order of the layers: each piece raised and each
  // container added lies above those before it.
  _bg = raisePiece("inst_BG");
  if (_content.useGift) buildGiftBox(placeholders.gift.place);
  buildWindow();

  _itemContainer = _bgBase->addChild(make<VortElementContainer>());
  StoreLook::place(*_itemContainer, placeholders.item.place);
  _itemContainer->setRotation(placeholders.item.rotation);
  buildBadgeAndBanner();
  if (_content.showCloseButton) showCloseButton();

  _advanceHome = placeholders.advance;
  _advanceHolder = _bgBase->addChild(make<VortElementContainer>());
  StoreLook::place(*_advanceHolder, _advanceHome.place);
  // The panel waits a full panel height above the screen's top edge, and moveIn starts from there.
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, -areaOf(*_bg).height});
}

ItemDialogBase::Placeholders ItemDialogBase::buildPanel() {
  constexpr int SheetSize = 1024, GiftSheetSize = 1280, WidestPiece = 850;
  const auto art = Platform::the().symbols->create("link_itemDialog");
  // Notes where a placeholder stands in the art, then removes it. This has to happen before the
  // art is turned into textures, or the placeholder would be drawn as part of the panel.
  const auto take = [&art](const char* name) {
    const auto piece = art->find(name);
    const Placement placement{art->globalToLocal(piece->localToGlobal({0, 0})), piece->rotation(),
                              piece->scaleX(), piece->scaleY()};
    piece->removeFromParent();
    return placement;
  };
  const Placeholders placeholders{take("inst_obj"), take("inst_advanceBtn"), take("inst_cardGift_holder")};

  std::vector<std::string> pieces = {"inst_BG", "inst_nameBanner", "inst_BundleBadge", "inst_mask"};
  if (_content.useGift) {
    pieces.insert(pieces.end(), {"inst_giftItemMask", "inst_giftShadow"});
  } else {
    // Without a gift these are taken only to get them out of the art; their placements are not
    // needed.
    for (const char* name : {"inst_giftBG", "inst_giftItemMask", "inst_giftShadow"}) take(name);
  }
  const int size = _content.useGift ? GiftSheetSize : SheetSize;
  _bgBase = addChild(VortUtils::spriteToVortElement(art, pieces, size, size, WidestPiece));
  return placeholders;
}

std::shared_ptr<VortImage> ItemDialogBase::raisePiece(const char* name) {
  // The piece is a child already; adding it again brings it to the top.
  return _bgBase->addChild(_bgBase->getChildByName<VortImage>(name));
}

void ItemDialogBase::buildGiftBox(Point place) {
  _giftContainer = _bgBase->addChild(make<VortElementContainer>());
  StoreLook::place(*_giftContainer, place);
  _giftMask = raisePiece("inst_giftItemMask");
  // The mask only lends its shape to the gifts and is not itself to be seen.
  _giftMask->visible = false;
  raisePiece("inst_giftShadow");
}

void ItemDialogBase::buildWindow() {
  constexpr double TextShare = 0.9, TextSize = 32;
  _mask = raisePiece("inst_mask");
  _mask->visible = false;
  const Rect window = areaOf(*_mask);
  const auto layer = _bgBase->addChild(make<VortElementContainer>());
  // The layer's origin is the window's top left corner, so the contents count from there. In a
  // window 300 wide the text's box is 270 wide, with its middle at 150.
  StoreLook::place(*layer, {window.x, window.y});
  _maskContents = layer->addChild(make<VortElementContainer>());
  _descriptionText = StoreLook::addText(
      *_maskContents, _content.description, {TextStyles::IVORY_STANDARD, TextSize, TextAlign::Center, true},
      window.width * TextShare, window.height * TextShare, {window.width / 2, window.height / 2});
  updateMask();
}

void ItemDialogBase::updateMask() {
  VortUtils::applyMask(_maskContents.get(), _mask);
}

void ItemDialogBase::buildBadgeAndBanner() {
  constexpr double TitleWidth = 400, TitleHeight = 85, TitleSize = 64, TitleDown = 50;
  const auto badge = raisePiece("inst_BundleBadge");
  const Rect badgeArea = areaOf(*badge);
  _multiplierContainer = _bgBase->addChild(make<VortElementContainer>());
  // The container's origin is the middle of the badge, so the badge and the number on it can be
  // moved or scaled as one around that point.
  StoreLook::place(*_multiplierContainer,
                   {badgeArea.x + badgeArea.width / 2, badgeArea.y + badgeArea.height / 2});
  StoreLook::lift(badge, *_multiplierContainer);
  createMultiplierText(_content.itemMultiplier);

  const Rect banner = areaOf(*raisePiece("inst_nameBanner"));
  StoreLook::addText(*_bgBase, LocalizedStrings::toUpperCase(_content.title),
                     {TextStyles::YELLOW_GAME, TitleSize}, TitleWidth, TitleHeight,
                     {banner.x + banner.width / 2, banner.y + TitleDown});
}

void ItemDialogBase::createMultiplierText(int multiplier, int size) {
  constexpr int Width = 105, Height = 100;
  constexpr double Up = 5;
  // A text from an earlier call is replaced, so the number can be changed while the dialog is
  // open.
  if (_multiplierText) _multiplierText->removeFromParent();
  const TextFormat format{
      .font = TextStyles::EMBEDDED_FONT_GAME, .size = size, .color = 0xFFFFFF, .align = TextAlign::Center};
  _multiplierText = make<VortTextRendered>(Width, Height, "x" + std::to_string(multiplier), format);
  _multiplierText->setFilters({GlowFilter{.color = 0x5A0A16, .blurX = 6, .blurY = 6, .strength = 1000}});
  _multiplierText->center();
  _multiplierText->setY(-Up);
  _multiplierContainer->addChild(_multiplierText);
  // This hides the badge along with the number when there is just one of the item.
  _multiplierContainer->visible = multiplier > 1;
}

void ItemDialogBase::showCloseButton() {
  constexpr double Left = 5, Down = 20, Turn = 5.5;
  if (!_closeButton) return;
  const Rect panel = areaOf(*_bg);
  // Placed from the panel's right edge: with x -300 and a width of 600 the button is at x 295.
  StoreLook::place(*_bgBase->addChild(_closeButton), {panel.x + panel.width - Left, panel.y + Down});
  _closeButton->setRotation(Turn);
}

// Coming and going.

void ItemDialogBase::moveIn(const Callback<>& onArrived) {
  constexpr double Seconds = 0.3;
  slideIn(y(), AppBase::ScreenHeight / 2.0, Seconds, onArrived);
}

void ItemDialogBase::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  slideOut(-areaOf(*_bg).height, Seconds, onGone);
}

void ItemDialogBase::cleanup() {
  // The listener for closing is told first, while the dialog's parts are still there.
  tellClosed();
  if (_advanceButton) _advanceButton->cleanup();
  _advanceButton.reset();
  _onAdvance = nullptr;
  DialogBase::cleanup();
  // The textures go last, after the base class has finished with the elements that draw from them.
  _bg->texture()->Atlas.dispose();
}

// The button.

void ItemDialogBase::showAdvanceButton(const Listener& onAdvance) {
  constexpr double TextMargin = 18;
  // A call without a listener keeps the one from before; if there has been none, no button
  // appears. It is held weakly, so its object must be kept alive elsewhere.
  if (onAdvance) _onAdvance = onAdvance.weak();
  if (!_onAdvance) return;
  // The button is built once. Later calls only bring it back.
  if (_advanceButton) return resetAdvanceButton();
  _advanceButton = make<Button>(ButtonStyle::GreenMed, _content.advanceLabel,
                                bind(&ItemDialogBase::onAdvanceClicked), TextMargin, -1, true);
  _advanceButton->name = "inst_advanceBtn";
  _advanceButton->setRotation(_advanceHome.rotation);
  _advanceButton->setScaleX(_advanceHome.scaleX);
  _advanceButton->setScaleY(_advanceHome.scaleY);
  _advanceHolder->addChild(_advanceButton);
}

void ItemDialogBase::onAdvanceClicked(Event& tap) {
  constexpr double BelowScreen = 200, Turn = 30, Seconds = 0.3;
  // Lifting the holder off the panel makes this test fail for a further tap during the fall: the
  // listener is called again, but no second fall starts.
  if (_advanceHolder->parent() == _bgBase.get()) {
    StoreLook::lift(_advanceHolder, baseLayer());
    // Set before the listener runs, so that a reset it asks for waits until the fall is over.
    _isAdvanceButtonFalling = true;
    GenericEaser::ease(_advanceHolder, Seconds, GenericEaser::POWERIN,
                       bind(&ItemDialogBase::advanceButtonGone), true)
        ->addProp("y", _advanceHolder->y(), AppBase::ScreenHeight + BelowScreen)
        ->addProp("rotation", 0, Turn);
  }
  _onAdvance(tap);
}

void ItemDialogBase::advanceButtonGone() {
  _isAdvanceButtonFalling = false;
  // Carries out a reset that was asked for during the fall. The flag above must be cleared first,
  // or the reset would be put off again.
  if (_resetsAdvanceButton) resetAdvanceButton();
}

void ItemDialogBase::resetAdvanceButton() {
  constexpr double StartScale = 0.5, Seconds = 0.2;
  // During a fall the wish is only noted, and advanceButtonGone comes back to it. Otherwise an old
  // wish is cleared here.
  _resetsAdvanceButton = _isAdvanceButtonFalling;
  if (!_advanceButton || _isAdvanceButtonFalling) return;
  _advanceButton->enable();
  // A holder that still has a parent has not fallen, so enabling the button was enough.
  if (_advanceHolder->parent()) return;

  const auto holder = _bgBase->addChild(_advanceHolder);
  StoreLook::place(*holder, _advanceHome.place);
  StoreLook::scale(*holder, StartScale);
  holder->setRotation(0);
  // Takes no taps until it has grown to its full size.
  holder->interactive = false;
  GenericEaser::scaleTo(holder, 1, 1, Seconds, GenericEaser::BOUNCE,
                        [holder] { holder->interactive = true; });
  GenericEaser::fadeIn(holder, Seconds);
}

// Pictures.

void ItemDialogBase::addItemAt(const Picture& item, double offsetX, double offsetY, double rotation,
                               int index) {
  if (!item) return;
  _itemContainer->addChildAt(item, std::clamp(index, 0, _itemContainer->numChildren()));
  // Raised by half its height, a picture centred on its origin stands on the given point: with
  // offsetY 0 and a height of 120 it is placed at y -60.
  StoreLook::place(*item, {offsetX, offsetY - VortUtils::getAssetDimensions(*item).height / 2});
  item->setRotation(rotation);
}

void ItemDialogBase::addItem(const Picture& item, double offsetX, double offsetY, double rotation) {
  // One below the top: with three pictures there the new one goes in at 2, under the topmost. In
  // an empty container the -1 is clamped to 0. The first picture added this way thus stays in
  // front.
  addItemAt(item, offsetX, offsetY, rotation, _itemContainer->numChildren() - 1);
}

void ItemDialogBase::removeItem(const Picture& item) {
  _itemContainer->removeChild(item);
}

void ItemDialogBase::addGiftItem(const Picture& item, double offsetX, double offsetY, double rotation) {
  if (!item || !_giftContainer) return;
  StoreLook::place(*_giftContainer->addChild(item), {offsetX, offsetY});
  item->setRotation(rotation);
  VortUtils::applyMask(item.get(), _giftMask);
}

void ItemDialogBase::removeGiftItem(const Picture& item) {
  if (!item || !_giftContainer) return;
  // The mask is taken off before the picture leaves, so that it can be shown whole elsewhere.
  VortUtils::applyMask(item.get(), nullptr);
  _giftContainer->removeChild(item);
}

// The gifts leave their box, join the items and bounce in turn; then all of them fly off together
// through spinArcItemsTo. Without gifts the items fly at once.
void ItemDialogBase::spinArcGiftsTo(const Arc& arc) {
  constexpr double Swelled = 1.2, BounceSeconds = 0.3;
  const int gifts = _giftContainer ? _giftContainer->numChildren() : 0;
  if (gifts == 0) return spinArcItemsTo(arc);
  _onArcsEnded = arc.onComplete;
  // Listening starts before the bounces, so onComplete is also called if the hole ends during
  // them.
  HoleTime::addEventListener("clear", bind(&ItemDialogBase::endArcs));
  for (int i = 0; i < gifts; ++i) {
    // Lifting a gift takes it out of the box, so the next one moves up to index 0.
    const Picture gift = _giftContainer->getChildAt(0);
    VortUtils::applyMask(gift.get(), nullptr);
    StoreLook::lift(gift, *_itemContainer);
    // Makes up for the turn of the new parent: a gift at 25 degrees in a container turned by 10
    // gets 15 and looks the same.
    gift->setRotation(gift->rotation() - _itemContainer->rotation());
    Callback<> bounced;
    // The first gift waits longest: with three gifts and a stagger of 0.2 the delays are 0.2, 0.1
    // and 0. The end of its bounce therefore starts the flight.
    if (i == 0) bounced = [dialog = self(this), arc] { dialog->spinArcItemsTo(arc); };
    HoleTime::callAfter([gift, bounced] { HoleEaser::scaleBounce(gift, Swelled, BounceSeconds, bounced); },
                        (gifts - 1 - i) * arc.staggerSeconds / 2);
  }
}

void ItemDialogBase::spinArcItemsTo(const Arc& arc) {
  const int items = _itemContainer->numChildren();
  _onArcsEnded = arc.onComplete;
  if (items == 0) return endArcs();
  HoleTime::addEventListener("clear", bind(&ItemDialogBase::endArcs));
  for (int i = 0; i < items; ++i) {
    const Picture picture = _itemContainer->getChildAt(0);
    StoreLook::lift(picture, baseLayer());
    // On the base layer the container's turn is lost, so it is added to the picture's own: 15 in a
    // container turned by 10 becomes 25.
    picture->setRotation(picture->rotation() + _itemContainer->rotation());
    // The pictures are no longer children of the dialog; this list lets endArcs remove those still
    // on the way.
    _flying.push_back(picture);
    HoleTime::callAfter(
        [dialog = self(this), picture, arc, i] { dialog->throwPicture(picture, arc, i == 0); },
        (items - 1 - i) * arc.staggerSeconds);
  }
}

void ItemDialogBase::throwPicture(const Picture& picture, const Arc& arc, bool isLast) {
  constexpr double BurstSeconds = 0.3;
  // A picture may have lost its parent while it waited for its turn; then there are no sparks, as
  // they are placed below it.
  if (arc.burst && picture->parent()) {
    Sparks::burst(baseLayer(), {picture->x(), picture->y()}, BurstSeconds, Particles::BombConfig,
                  {.texture = Particles::BombTexture, .below = picture.get()});
  }
  HoleTime::own(ObjectSpinArc::arcTo(picture, arc.destination.x, arc.destination.y, arc.scale, arc.scale,
                                     arc.alpha, [dialog = self(this), picture, isLast] {
                                       picture->removeFromParent();
                                       if (isLast) dialog->endArcs();
                                     }));
}

// The end of a hole stops every arc, and comes here, too.
void ItemDialogBase::endArcs() {
  HoleTime::removeEventListener("clear", bind(&ItemDialogBase::endArcs));
  // The list and the callback are emptied before use, so coming here twice removes and reports
  // nothing again, and the listener may start new arcs.
  for (const Picture& picture : std::exchange(_flying, {})) picture->removeFromParent();
  std::exchange(_onArcsEnded, nullptr)();
}
