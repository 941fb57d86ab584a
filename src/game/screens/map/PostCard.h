#pragma once

#include <memory>
#include <optional>

#include "game/core/shell/OpenStack.h"
#include "renderer/elements/VortElementContainer.h"

class Bitmap;
class GenericEaser;
class HoleDescriptor;
class VortRect;
class VortTextureAtlas;

// The picture that a hole gives for its first star. It lies on the map as a thumbnail; a tap zooms it up, and
// the next tap anywhere puts it back. Postcards exist while their course's map has its fine picture.
class PostCard : public VortElementContainer, public OpenStack::Item {
 public:
  using Picture = std::shared_ptr<Bitmap>;

  PostCard(VortTextureAtlas& mapAtlas, std::shared_ptr<HoleDescriptor> hole);
  void setUp() override;
  void cleanup();

  static std::shared_ptr<PostCard> ofHole(int holeId);  // or none
  static std::shared_ptr<PostCard> shown();             // at its full size, or none

  int holeId() const;
  void update();   // the thumbnail follows the hole's stars, and comes back if it was hidden
  void preload();  // fetches the picture ahead of its use
  void load(const Callback<Picture>& onLoaded);  // with none when it can't be had

  // onClosed is called once in any case: when the picture has gone again, and at once without one.
  void show(const Picture& picture, bool animate = true, const Callback<>& onClosed = nullptr);
  void close();

  OpenStack::Kind kind() const override { return OpenStack::Kind::Postcard; }
  void putAway() override { close(); }

 private:
  void onPress(PointerEvent& event);
  void onRelease(PointerEvent& event);
  void onLoadedForTap(Picture picture);

  void addImageOf(const Picture& picture);
  Point placeOverThumbnail() const;
  void zoomIn();
  void settle();
  void waitForTap();
  void removeImage();

  std::shared_ptr<HoleDescriptor> _hole;
  std::shared_ptr<VortTexture> _thumbTexture;  // knows its place on the map; none: the sheet lacks it
  std::shared_ptr<VortImage> _thumbnail, _image;
  std::shared_ptr<VortRect> _cover;  // until the picture begins to go
  std::weak_ptr<GenericEaser> _motion;
  Callback<> _onClosed;
  std::optional<double> _pressYPx;
};
