/*
 * Manages a sheet's named rectangles and the life of its GPU texture. Rectangles come from
 * addTexture() directly, from an XML description or from slicing, and are handed out as pointers
 * that keep the whole sheet alive. bind() creates the binding and lets the source fill it;
 * dispose() and contextLost() drop it, so that the next bind() starts afresh. Callbacks that find
 * no context wait in the sheet, and a list common to the sheets lets bindAwaited() take them up
 * again.
 */
#include "renderer/texture/VortTextureAtlas.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <pugixml.hpp>
#include <stdexcept>
#include <utility>

#include "platform/core/DebugOutput.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/BitmapTextureSource.h"

int VortTextureAtlas::MaxTextureWidth = 2048;
int VortTextureAtlas::MaxTextureHeight = 2048;
bool VortTextureAtlas::PowerOfTwoRequired = false;

namespace {

int serialNumbers = 0;

// Sheets that somebody waits for while there is no context.
std::vector<std::weak_ptr<VortTextureAtlas>> awaitedAtlases;

// The sheets that are on the GPU now.
std::vector<std::shared_ptr<VortTextureAtlas>> boundAtlases() {
  // Callers dispose sheets while they loop, and dispose() leaves the residents: a separate list
  // isn't disturbed by that, and its pointers keep the sheets alive meanwhile.
  std::vector<std::shared_ptr<VortTextureAtlas>> atlases;
  for (GpuResident* const resident : GpuResident::allResidents()) {
    if (const auto atlas = dynamic_cast<VortTextureAtlas*>(resident)) {
      atlases.push_back(std::static_pointer_cast<VortTextureAtlas>(atlas->shared_from_this()));
    }
  }
  return atlases;
}

}  // namespace

VortTextureAtlas::VortTextureAtlas(std::shared_ptr<VortTextureSource> source)
    : _serialNumber(++serialNumbers), _source(std::move(source)) {
  updateSource();
}

std::string VortTextureAtlas::toString() const {
  return "VortTextureAtlas " + std::to_string(_serialNumber) + " " + _source->toString();
}

void VortTextureAtlas::updateSource() {
  const int width = _source->textureWidth(), height = _source->textureHeight();
  // The size after scaling counts: a source 4096 wide passes a limit of 2048 when its factor is
  // 0.5.
  if (width > MaxTextureWidth || height > MaxTextureHeight) {
    throw std::runtime_error("texture too large: " + _source->toString() + " " + std::to_string(width) +
                             " x " + std::to_string(height));
  }
  for (const auto& texture : _textures) texture->updateTextureBox();
}

// Sub-textures.

std::shared_ptr<VortTexture> VortTextureAtlas::shared(VortTexture* texture) {
  // Shares the sheet's ownership count but points at the sub-texture, which belongs to _textures.
  return {shared_from_this(), texture};
}

std::shared_ptr<VortTexture> VortTextureAtlas::addTexture(std::string_view name, int x, int y, int width,
                                                          int height, int frameX, int frameY) {
  const auto known = _byName.find(name);
  if (known != _byName.end()) {
    // Changed in place, so that whoever holds the texture already sees the new rectangle.
    known->second->setTextureDimensions(x, y, width, height, frameX, frameY);
    return shared(known->second);
  }
  // Each texture has its own allocation, so the pointers in _byName stay valid when the vector
  // grows.
  _textures.push_back(std::make_unique<VortTexture>(*this, std::string(name)));
  _textures.back()->setTextureDimensions(x, y, width, height, frameX, frameY);
  _byName.emplace(name, _textures.back().get());
  return shared(_textures.back().get());
}

std::shared_ptr<VortTexture> VortTextureAtlas::addWhole() {
  return addTexture("default", 0, 0, _source->width(), _source->height());
}

void VortTextureAtlas::addTextureData(const std::string& xml, double scale) {
  pugi::xml_document document;
  if (!document.load_string(xml.c_str())) {
    debugOutput("unreadable description of " + toString());
    return;
  }
  int right = 0, bottom = 0, withoutSize = 0;
  for (const pugi::xml_node& node : document.document_element().children("SubTexture")) {
    const auto scaled = [&](const char* attribute) {
      constexpr double Largest = 1 << 20;  // far beyond any sheet, and sums still fit
      // Rounds down, also below zero: 15 at a scale of 0.5 gives 7, and a frameX of -3 gives -2,
      // which becomes an offset of 2. The clamp comes before the cast, as a double that doesn't
      // fit an int has no defined result.
      return static_cast<int>(
          std::clamp(std::floor(node.attribute(attribute).as_int() * scale), -Largest, Largest));
    };
    const int x = scaled("x"), y = scaled("y"), width = scaled("width"), height = scaled("height");
    addTexture(node.attribute("name").value(), x, y, width, height, -scaled("frameX"), -scaled("frameY"))
        ->ClearAround = _source->transparent();  // a rule for authored sheets
    right = std::max(right, x + width);
    bottom = std::max(bottom, y + height);
    if (width <= 0 || height <= 0) ++withoutSize;
  }
  if (withoutSize > 0) {
    debugOutput("pictures without a size in the description of " + toString() + ": " +
                std::to_string(withoutSize));
  }
  // A source that knows its width keeps its size. Otherwise the furthest edges become the size,
  // and updateSource() fills in the boxes that addTexture() had to leave out.
  if (_source->width() != 0) return;
  _source->resize(right, bottom);
  updateSource();
}

std::shared_ptr<VortTexture> VortTextureAtlas::getTexture(std::string_view name) {
  const auto known = _byName.find(name);
  if (known != _byName.end()) return shared(known->second);
  if (!_byName.empty()) reportMissingArt("picture " + std::string(name));  // an empty sheet is still loading
  return nullptr;
}

std::shared_ptr<VortTexture> VortTextureAtlas::textureAt(int index) {
  // at() throws std::out_of_range for a bad index; a negative one turns into a huge number and is
  // caught too.
  return shared(_textures.at(static_cast<std::size_t>(index)).get());
}

void VortTextureAtlas::sliceTexture(const std::string& name, const Rect& grid) {
  const auto whole = getTexture(name);
  if (!whole) throw std::invalid_argument("no texture to slice: " + name);
  struct Strip {
    const char* name;
    int from, size;
  };
  const int left = static_cast<int>(grid.x), middle = static_cast<int>(grid.width);
  const int top = static_cast<int>(grid.y), center = static_cast<int>(grid.height);
  // Of a symmetric picture only the left half is there: its middle is reflected, its right side flipped.
  const bool half = whole->Reflect;
  // For a picture 50 wide with left 10 and middle 30, L takes 0 to 10, C 10 to 40 and R 40 to 50.
  // Stored as a half of 25, C takes 10 to 25 and R takes 0 to 10 again, flipped.
  const Strip columns[] = {{"L", 0, left},
                           {"C", left, half ? middle / 2 : middle},
                           {"R", half ? 0 : left + middle, half ? left : whole->SourceWidth - left - middle}};
  const Strip rows[] = {
      {"T", 0, top}, {"", top, center}, {"B", top + center, whole->SourceHeight - top - center}};

  for (const Strip& row : rows) {
    const bool edge = *row.name != 0;
    // A missing top or bottom row is left out. The middle row is registered regardless, as
    // isSliced() looks for L, C and R.
    if (edge && row.size <= 0) continue;
    for (const Strip& column : columns) {
      const auto piece = addTexture(name + row.name + column.name, whole->SourceX + column.from,
                                    whole->SourceY + row.from, column.size, row.size);
      piece->Reflect = half && *column.name == 'C';
      piece->FlipU = half && *column.name == 'R';
    }
  }
}

bool VortTextureAtlas::isSliced(const VortTexture& texture) const {
  const std::string& name = texture.Name;
  return !name.empty() && _byName.contains(name + "L") && _byName.contains(name + "C") &&
         _byName.contains(name + "R");
}

// On the GPU.

std::shared_ptr<VortTextureBinding> VortTextureAtlas::bind(const VortStage& stage,
                                                           const Callback<>& onReady) {
  const auto& context = stage.context();
  if (!context || context->disposed()) {
    if (onReady) awaitContext({onReady});
    return nullptr;
  }
  auto binding = _binding;
  if (!binding) {
    // A callback run during the upload may let go of the sheet's last owner or dispose the sheet;
    // this pointer and the local binding outlast that.
    const auto keepAlive = shared_from_this();
    _binding = binding = std::make_shared<VortTextureBinding>(context, stage.ownDrawing, stage.frameNumber());
    joinResidents();
    // Handed over before the upload, since one that ends at once calls them right away.
    for (const auto& waiting : std::exchange(_waiting, {})) binding->callWhenReady(waiting);
    try {
      _source->upload(binding);
    } catch (const std::exception& error) {
      dispose();
      debugOutput(std::string("error binding texture: ") + error.what());
      return nullptr;
    }
  }
  if (onReady) binding->callWhenReady(onReady);
  return binding;
}

void VortTextureAtlas::setImage(std::string_view name, const Bitmap& picture) {
  const auto texture = getTexture(name);
  const auto source = std::dynamic_pointer_cast<BitmapTextureSource>(_source);
  if (!texture || !source) return;
  source->bitmap()->copy(picture,
                         {0, 0, static_cast<double>(picture.width()), static_cast<double>(picture.height())},
                         {texture->PixelX, texture->PixelY});
}

void VortTextureAtlas::refreshBinding() {
  if (_binding && std::dynamic_pointer_cast<BitmapTextureSource>(_source)) _source->upload(_binding);
}

void VortTextureAtlas::dispose() {
  // A load still under way holds the binding itself, and finds it disposed when it ends.
  if (_binding) _binding->dispose();
  _binding.reset();
  _waiting.clear();
  leaveResidents();
}

void VortTextureAtlas::contextLost() {
  // Taken out first, because dispose() clears both lists of callbacks.
  const auto waiting = _binding ? _binding->takeWaiting() : std::vector<Callback<>>();
  dispose();
  if (!waiting.empty()) awaitContext(waiting);
}

void VortTextureAtlas::awaitContext(const std::vector<Callback<>>& waiting) {
  _waiting.insert(_waiting.end(), waiting.begin(), waiting.end());
  // A sheet may be listed twice: bind() empties _waiting, so bindAwaited() passes over the second
  // entry.
  awaitedAtlases.push_back(std::static_pointer_cast<VortTextureAtlas>(shared_from_this()));
}

void VortTextureAtlas::bindAwaited(const VortStage& stage) {
  // The list is emptied before the loop, so a sheet that has to wait again joins a new one.
  for (const auto& awaited : std::exchange(awaitedAtlases, {})) {
    const auto atlas = awaited.lock();
    if (atlas && !atlas->_waiting.empty()) atlas->bind(stage);
  }
}

void VortTextureAtlas::disposeAll() {
  for (const auto& atlas : boundAtlases()) atlas->dispose();
}

void VortTextureAtlas::disposeUnusedTextures(const VortElement& root) {
  for (const auto& atlas : boundAtlases()) {
    if (!root.usesAtlas(*atlas)) atlas->dispose();
  }
}

void VortTextureAtlas::showBoundAtlases() {
  debugOutput("BOUND ATLASES:");
  for (const auto& atlas : boundAtlases()) debugOutput("  " + atlas->toString());
}
