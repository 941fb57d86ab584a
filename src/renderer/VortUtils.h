#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/Bitmap.h"
#include "platform/display/DisplayObject.h"
#include "renderer/texture/CustomTextureSource.h"
#include "renderer/texture/VortTextureSource.h"

class Clip;
class VortElement;
class VortElementContainer;
class VortImage;
class VortMovie;
class VortTexture;
class VortTextureAtlas;

// Names a symbol of the art library as a texture's picture.
struct EmbeddedArt {
  explicit EmbeddedArt(std::string symbolName) : symbol(std::move(symbolName)) {}
  std::string symbol;
};

// What a texture can be made of. A text is the address of a picture file, a function builds a bitmap at every
// upload.
using AnyImage =
    std::variant<std::shared_ptr<VortTextureSource>, std::shared_ptr<Bitmap>, std::shared_ptr<DisplayObject>,
                 std::string, EmbeddedArt, CustomTextureSource::Builder>;

// The settings that everything drawn at run time follows, and the renderer's toolbox for authored art.
//
// Whatever makes a sheet here only plans it. The art is drawn when the first element that uses the sheet
// joins a stage, and again after a lost context, each time as it is then: screens fill texts and hide pieces
// in between. The sheet keeps the art for as long as it lives; its owner disposes it when the screen closes.
class VortUtils {
 public:
  VortUtils() = delete;

  // Back-buffer pixels per layout unit (display height / 768). The application sets both once, when the stage
  // is ready and before any art is converted.
  static double ScreenPixelDensity;
  static Quality RenderQuality;

  // Pixels per unit at which art is drawn into textures.
  static double drawingDensity();

  // The smallest power of two that is not below the number; the number is at most 2^31.
  static std::uint32_t getNextPowerOfTwo(std::uint32_t number);

  // A sheet of one picture, and that picture as its sub-texture "default". Sizes are source pixels: 0 takes
  // the image's own. Texture sources and bitmaps bring their own size and density; a bitmap counts as drawn
  // for the display, and is scaled down when no texture could hold it. Throw std::invalid_argument for no
  // image, std::runtime_error for one that is too large.
  static std::shared_ptr<VortTextureAtlas> anythingToTextureAtlas(const AnyImage& image, int width = 0,
                                                                  int height = 0, bool transparent = true,
                                                                  double pixelDensity = 1,
                                                                  bool compressed = false);
  static std::shared_ptr<VortTexture> anythingToTexture(const AnyImage& image, int width = 0, int height = 0,
                                                        bool transparent = true, double pixelDensity = 1,
                                                        bool compressed = false);

  // A node of the display tree at the display's density (0) or another one. An image of it shows the node
  // where it was. The node leaves its container for one of the texture's own, and its filters, given in
  // units, grow with the density. No node gives a clear picture.
  static std::shared_ptr<VortTexture> displayObjectToTexture(const std::shared_ptr<DisplayObject>& object,
                                                             double pixelDensity = 0);

  // One sheet with a picture of every piece of the art that bears a listed name, without the listed pieces
  // inside it. The art's own name stands for the whole art. Several pieces of one name share the picture of
  // the first visible one. Sheet size, maxWidth and padding in units, units and pixels. Pieces wider than
  // maxWidth, glows included, are drawn at one pixel per unit; when not everything fits, all are drawn
  // smaller.
  static std::shared_ptr<VortTextureAtlas> buildTextureAtlas(const std::shared_ptr<DisplayObject>& sprite,
                                                             const std::vector<std::string>& instanceNames,
                                                             int textureWidth = 1024,
                                                             int textureHeight = 1024, int maxWidth = 1024,
                                                             double pixelDensity = 0, int padding = 2);
  // The same sheet and an element tree with the art's layout: containers for pieces that hold listed ones,
  // images for the others, all under their names. No names: the whole art as one image. List the art's own
  // name first: the sheet is that of the first image.
  static std::shared_ptr<VortElementContainer> spriteToVortElement(
      const std::shared_ptr<DisplayObject>& sprite, std::vector<std::string> instanceNames = {},
      int textureWidth = 1024, int textureHeight = 1024, int maxWidth = 1024, int padding = 2);

  // The frames of a clip, from 1 on, on one sheet and as a flip-book. endFrame 0: the last; `inflate`: units
  // of room around each frame. Frames that the sheet has no room for are left out.
  struct TimelineOptions {
    int startFrame = 1, endFrame = 0;
    double frameRate = 30;
    double scaleX = 1, scaleY = 1;
    bool repeating = false;
    double inflate = 0;
  };
  static std::shared_ptr<VortMovie> timelineToVortMovie(const std::shared_ptr<Clip>& clip,
                                                        const TimelineOptions& options);

  // A whole number above 0.5, else a half, quarter ... down to 1/64.
  static double getCleanScaleFactor(double scale);

  // Whole trees of elements. The colours of every leaf, its alpha kept; defaults clear its tints.
  static void setObjectColor(VortElement* element, double redMultiplier = 1, double greenMultiplier = 1,
                             double blueMultiplier = 1, double redOffset = 0, double greenOffset = 0,
                             double blueOffset = 0);
  // The mask of every image and rendered text but the mask itself; none removes the masks.
  static void applyMask(VortElement* element, const std::shared_ptr<VortImage>& mask);
  // Size of everything in the tree, in the coordinates around the element; x and y are 0.
  static Rect getAssetDimensions(VortElement& asset);
};
