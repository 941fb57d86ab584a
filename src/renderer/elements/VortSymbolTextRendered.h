#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortTextRendered.h"

// A line of text with elements in it: "You win %coin% 50" shows the element named "coin" in place of its
// name. Elements without a matching name take the places that are left, in order; the rest of either side
// doesn't show. Elements stand with their origin in the middle of their gap.
class VortSymbolTextRendered : public VortElementContainer {
 public:
  using Elements = std::vector<std::shared_ptr<VortElement>>;

  // Images, texts, containers and movies; others are left out.
  VortSymbolTextRendered(int width, int height, std::string_view text, const Elements& symbols,
                         const TextFormat& format);
  static std::shared_ptr<VortSymbolTextRendered> fromTextField(const TextField& field,
                                                               const Elements& symbols);

  const std::string& text() const { return _text; }
  void setText(std::string_view text);

  void addSymbol(const std::shared_ptr<VortElement>& asset);
  void addSymbolAt(const std::shared_ptr<VortElement>& asset, int index);
  void removeSymbolAt(int index);  // none there: nothing
  void removeSymbol(const VortElement& asset);
  void setSymbols(const Elements& assets);
  void updateSymbol(const VortElement& asset);  // after its size has changed
  bool hasSymbol(const VortElement& asset) const { return indexOf(asset) >= 0; }

  const Filters& filters() const { return _inner->filters(); }
  void setFilters(Filters filters);
  TextFormat& textFormat() { return _inner->textFormat(); }
  void forceRedraw() { _inner->forceRedraw(); }
  double textWidth() { return _inner->textWidth(); }
  double textHeight() { return _inner->textHeight(); }
  void center();

  VortElement* hitTest(double, double) override { return nullptr; }

 private:
  struct Symbol {
    std::shared_ptr<VortElement> asset;
    std::shared_ptr<VortElementContainer> holder;
    double width = 0;
    void measure();
  };
  struct Piece {  // of the text; a place for a symbol keeps its percent signs until the symbol has its gap
    std::string text;
    bool isPlace = false;
    const Symbol* symbol = nullptr;
  };

  int indexOf(const VortElement& asset) const;
  void insert(const std::shared_ptr<VortElement>& asset, int index);
  std::vector<Piece> match() const;
  void layOutAll();

  std::shared_ptr<VortTextRendered> _inner;
  std::shared_ptr<VortElementContainer> _layer;
  std::vector<Symbol> _symbols;
  std::string _text;
  bool _centered = false;
};
