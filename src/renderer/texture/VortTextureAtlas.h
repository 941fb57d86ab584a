#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Callback.h"
#include "renderer/GpuResident.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureBinding.h"
#include "renderer/texture/VortTextureSource.h"

class VortElement;
class VortStage;

// A sheet: one GPU texture from one source, and its named sub-textures. It is uploaded when the first element
// that draws from it joins a stage, or when a screen binds it ahead of use, and again after a lost context.
// Its owner disposes it when the screen closes; elements that are still there then draw nothing.
//
//   auto sheet = make<VortTextureAtlas>(make<FileTextureSource>(url, 1024, 1024));
//   sheet->addTextureData(xml);
//   addImage(sheet->getTexture("flag"));
class VortTextureAtlas : public Object, public GpuResident {
 public:
  // Set by the stage when the context is there.
  static int MaxTextureWidth;
  static int MaxTextureHeight;
  static bool PowerOfTwoRequired;  // of every texture size

  // Throws std::runtime_error when the source exceeds the largest texture.
  explicit VortTextureAtlas(std::shared_ptr<VortTextureSource> source);
  ~VortTextureAtlas() override { VortTextureAtlas::dispose(); }

  const std::shared_ptr<VortTextureSource>& textureSource() const { return _source; }
  double Width() const { return _source->width() / _source->pixelDensity(); }  // points
  double Height() const { return _source->height() / _source->pixelDensity(); }
  std::string toString() const;

  // In source pixels. The frame offset tells where the picture lies from the element's origin. A name that is
  // there already gets the new rectangle.
  std::shared_ptr<VortTexture> addTexture(std::string_view name, int x, int y, int width, int height,
                                          int frameX = 0, int frameY = 0);
  // The sub-texture "default" over the whole source.
  std::shared_ptr<VortTexture> addWhole();
  // Every SubTexture of an atlas description (XML), coordinates multiplied by the scale.
  void addTextureData(const std::string& xml, double scale = 1);
  // Cuts a sub-texture along the edges of its stretchable middle (source pixels from its corner). Pieces are
  // named after it: TL TC TR, L C R, BL BC BR.
  void sliceTexture(const std::string& name, const Rect& grid);
  bool isSliced(const VortTexture& texture) const;

  std::shared_ptr<VortTexture> getTexture(std::string_view name);  // or none
  int numTextures() const { return static_cast<int>(_textures.size()); }
  std::shared_ptr<VortTexture> textureAt(int index);  // in order of first registration

  // Reads the source's size again. Throws like the constructor.
  void updateSource();

  // None when the sheet can't be uploaded. onReady is called once an upload has ended, well or not, and at
  // once when that has happened already.
  std::shared_ptr<VortTextureBinding> bind(const VortStage& stage, const Callback<>& onReady = nullptr);
  bool isBound() const { return _binding != nullptr; }
  bool bindAttempted() const { return _binding && _binding->attempted(); }
  bool isUploaded() const { return _binding && _binding->uploaded(); }

  // For sheets over a bitmap: change the bitmap, then upload it again.
  void setImage(std::string_view name, const Bitmap& picture);
  void refreshBinding();

  // Frees the texture. The sheet stays usable and is uploaded again when it is next bound.
  void dispose() override;
  void contextLost() override;

  // In a new context: those that somebody waits for, whether or not an element draws from them yet.
  static void bindAwaited(const VortStage& stage);

  static void disposeAll();
  static void disposeUnusedTextures(const VortElement& root);
  static void showBoundAtlases();  // on the debug output

 private:
  std::shared_ptr<VortTexture> shared(VortTexture* texture);
  void awaitContext(const std::vector<Callback<>>& waiting);

  int _serialNumber;
  std::shared_ptr<VortTextureSource> _source;
  std::shared_ptr<VortTextureBinding> _binding;
  std::vector<Callback<>> _waiting;  // while there is no context, or an upload was cut off with one
  std::vector<std::unique_ptr<VortTexture>> _textures;
  std::map<std::string, VortTexture*, std::less<>> _byName;
};
