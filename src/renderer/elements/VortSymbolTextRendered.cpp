/*
 * Shows a line of text in which elements stand in gaps made of spaces. match cuts the text at its
 * percent signs and pairs the places with symbols. layOutAll then lays the line out twice through
 * _inner, first with the names still in it to learn the font size and the width of a space, then
 * with the gaps, and moves each symbol's holder over its gap. Changes of the text, the filters or
 * the symbols run this whole layout again.
 */
#include "renderer/elements/VortSymbolTextRendered.h"

#include <algorithm>
#include <cmath>

#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "platform/services/Locale.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortMovie.h"

namespace {

bool canBeShown(const VortElement* element) {
  return dynamic_cast<const VortImage*>(element) || dynamic_cast<const VortElementContainer*>(element) ||
         dynamic_cast<const VortMovie*>(element);
}

double fittedSize(const TextField& field) {
  // Never below 1, since layOutAll divides by it; a format without a size counts as 12.
  return std::max(1.0, std::floor(field.textFormat().size.value_or(12)));
}

// At the size of the text that is laid out now.
double widthOfSpace(VortTextRendered& text) {
  const std::size_t first = text.text().find(' ');
  const bool hasSpace = first != std::string::npos;
  if (!hasSpace) text.setText(" ");
  // Boundaries are counted in UTF-16 units, the text in bytes: in "é 5" the space is at byte 2 but
  // at position 1.
  const int position = hasSpace ? utf16Length(std::string_view(text.text()).substr(0, first)) : 0;
  const auto box = text.layOut().charBoundaries(position);
  // Never 0, because symbol widths are divided by it.
  return box && box->width > 0 ? box->width : 1;
}

}  // namespace

VortSymbolTextRendered::VortSymbolTextRendered(int width, int height, std::string_view text,
                                               const Elements& symbols, const TextFormat& format)
    : _inner(addChild(make<VortTextRendered>(width, height, "", format))),
      _layer(addChild(make<VortElementContainer>())),
      _text(text) {
  // Does the first layout, for which _text is already set.
  setSymbols(symbols);
}

std::shared_ptr<VortSymbolTextRendered> VortSymbolTextRendered::fromTextField(const TextField& field,
                                                                              const Elements& symbols) {
  const auto text =
      make<VortSymbolTextRendered>(static_cast<int>(field.width()), static_cast<int>(field.height()),
                                   field.text(), symbols, field.defaultTextFormat());
  text->setFilters(field.filters());
  text->setX(field.x());
  text->setY(field.y());
  text->setRotation(field.rotation());
  return text;
}

void VortSymbolTextRendered::setText(std::string_view text) {
  if (text == _text) return;
  _text = text;
  layOutAll();
}

void VortSymbolTextRendered::setFilters(Filters filters) {
  _inner->setFilters(std::move(filters));
  layOutAll();
}

void VortSymbolTextRendered::center() {
  _centered = true;
  _inner->center();
  layOutAll();
}

// The list of symbols.

void VortSymbolTextRendered::Symbol::measure() {
  width = VortUtils::getAssetDimensions(*asset).width;
  if (!asset->name.empty()) holder->name = asset->name;
  // The holder does the placing, so the asset gives up a position of its own.
  asset->setX(0);
  asset->setY(0);
}

int VortSymbolTextRendered::indexOf(const VortElement& asset) const {
  const auto found = std::find_if(_symbols.begin(), _symbols.end(),
                                  [&](const Symbol& symbol) { return symbol.asset.get() == &asset; });
  return found == _symbols.end() ? -1 : static_cast<int>(found - _symbols.begin());
}

void VortSymbolTextRendered::insert(const std::shared_ptr<VortElement>& asset, int index) {
  if (!canBeShown(asset.get())) return;
  Symbol symbol{asset, _layer->addChild(make<VortElementContainer>())};
  symbol.holder->addChild(asset);
  symbol.measure();
  // An index out of range goes to the nearer end. Nothing is laid out here, so that setSymbols can
  // insert many and lay out once.
  _symbols.insert(_symbols.begin() + std::clamp(index, 0, static_cast<int>(_symbols.size())), symbol);
}

void VortSymbolTextRendered::addSymbol(const std::shared_ptr<VortElement>& asset) {
  addSymbolAt(asset, static_cast<int>(_symbols.size()));
}

void VortSymbolTextRendered::addSymbolAt(const std::shared_ptr<VortElement>& asset, int index) {
  insert(asset, index);
  layOutAll();
}

void VortSymbolTextRendered::removeSymbolAt(int index) {
  if (index < 0 || index >= static_cast<int>(_symbols.size())) return;
  const auto symbol = _symbols.begin() + index;
  _layer->removeChild(symbol->holder);
  _symbols.erase(symbol);
  layOutAll();
}

void VortSymbolTextRendered::removeSymbol(const VortElement& asset) {
  // An unknown asset gives -1, which removeSymbolAt ignores.
  removeSymbolAt(indexOf(asset));
}

void VortSymbolTextRendered::setSymbols(const Elements& assets) {
  _layer->removeChildren();
  _symbols.clear();
  for (const auto& asset : assets) insert(asset, static_cast<int>(_symbols.size()));
  layOutAll();
}

void VortSymbolTextRendered::updateSymbol(const VortElement& asset) {
  const int index = indexOf(asset);
  if (index < 0) return;
  _symbols[static_cast<std::size_t>(index)].measure();
  layOutAll();
}

// Layout.

// Cuts the text at its percent signs and gives the places to the symbols; places without one lose their text.
std::vector<VortSymbolTextRendered::Piece> VortSymbolTextRendered::match() const {
  // "You win %coin% 50" becomes "You win ", the place "%coin%" and " 50". A percent sign at the
  // very end makes a place with an empty name.
  std::vector<Piece> pieces;
  for (std::size_t begin = 0; begin < _text.size();) {
    const bool isPlace = _text[begin] == '%';
    const std::size_t inside = begin + (isPlace ? 1 : 0);
    const std::size_t end = std::min(_text.find('%', inside), _text.size());
    const std::string text = _text.substr(inside, end - inside);
    pieces.push_back({isPlace ? "%" + text + "%" : text, isPlace});  // the last one may lack its end
    begin = isPlace ? end + 1 : end;
  }

  std::vector<const Symbol*> waiting;
  const auto give = [&](const Symbol& symbol, auto fits) {
    const auto place = std::find_if(pieces.begin(), pieces.end(), [&](const Piece& piece) {
      return piece.isPlace && !piece.symbol && fits(piece);
    });
    if (place != pieces.end()) place->symbol = &symbol;
    return place != pieces.end();
  };
  // Goes from the last symbol to the first: of two named "coin" with one place "%coin%", the later
  // one gets it and the earlier one waits. Putting those that wait at the front brings them back
  // into list order for the places left over.
  for (auto symbol = _symbols.rbegin(); symbol != _symbols.rend(); ++symbol) {
    const std::string name = plainUpperCase("%" + symbol->holder->name + "%");
    const bool placed = !symbol->holder->name.empty() &&
                        give(*symbol, [&](const Piece& piece) { return plainUpperCase(piece.text) == name; });
    if (!placed) waiting.insert(waiting.begin(), &*symbol);
  }
  for (const Symbol* const symbol : waiting) give(*symbol, [](const Piece&) { return true; });
  std::erase_if(pieces, [](const Piece& piece) { return piece.isPlace && !piece.symbol; });
  return pieces;
}

void VortSymbolTextRendered::layOutAll() {
  std::vector<Piece> pieces = match();
  const auto wholeText = [&pieces] {
    std::string text;
    for (const Piece& piece : pieces) text += piece.text;
    return text;
  };
  // A holder is shown again only when its symbol has got a gap.
  for (const Symbol& symbol : _symbols) symbol.holder->visible = false;

  _inner->setText(wholeText());
  // The size that counts as scale 1 for the symbols: if the text with its gaps comes out at 30
  // instead of 40, they shrink to 0.75.
  const double sizeBefore = fittedSize(_inner->layOut());
  const double spaceWidth = widthOfSpace(*_inner);
  for (Piece& piece : pieces) {
    // Gaps are rounded down to whole spaces: a symbol 50 wide and spaces of 8 give 6 spaces, 48
    // wide.
    if (piece.symbol)
      piece.text = std::string(static_cast<std::size_t>(piece.symbol->width / spaceWidth), ' ');
  }
  _inner->setText(wholeText());
  const TextField& field = _inner->layOut();
  const double scale = fittedSize(field) / sizeBefore;

  int position = 0;
  for (const Piece& piece : pieces) {
    // Read before position moves on, so it is the box of the gap's first space.
    const auto gap = piece.symbol ? field.charBoundaries(position) : std::nullopt;
    position += utf16Length(piece.text);
    if (!gap) continue;
    VortElementContainer& holder = *piece.symbol->holder;
    holder.visible = true;
    holder.setScaleX(scale);
    holder.setScaleY(scale);
    // From the left edge of the gap to the symbol's middle: a gap at 100, a width of 50 and a
    // scale of 0.75 add up to 118.75, plus fieldX.
    holder.setX(_inner->fieldX() + gap->x + piece.symbol->width * scale / 2);
    holder.setY(gap->y + gap->height / 2);
  }
  _inner->textWidth();  // draws it
  if (!_centered) return;
  // The centred text is shifted by its offsets; the layer takes the same ones, so that the symbols
  // stay over their gaps.
  _layer->setOffsetX(_inner->offsetX());
  _layer->setOffsetY(_inner->offsetY());
}
