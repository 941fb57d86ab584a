/*
 * Shows a font as a page of sample lines. The page is built once, in the constructor, with a text
 * field for each sample; after that area() only reports its size and draw() only scales it.
 * openFont gives none for a name that is not in the list of fonts, so that the search in
 * openExhibit goes on.
 */
#include "FontExhibit.h"

#include <algorithm>

#include "SymbolExhibit.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"

namespace {

constexpr double Width = 1000, Margin = 20, Size = 30;
constexpr std::uint32_t Ink = 0x4A210B;

// The page grows with this table: another line here needs no other change.
constexpr const char* Samples[] = {
    "ABCDEFGHIJKLMNOPQRSTUVWXYZ 0123456789",
    "abcdefghijklmnopqrstuvwxyz .,:;!?%&+-()/*",
    "Clear all “hearts” before the clock runs out! © 1,250",
    "Räume alle Karten ab! Größe, Übermut, „Zack“",
    "Retirez toutes les cartes ! Œuvre, cœur, Ça, été, où",
    "¡Quita todas las cartas! ¿Qué tal, señor Muñoz?",
    "Elimina tutte le carte! È già così, più in là",
    "Limpe todas as cartas! Ação, coração, você",
    "Ruim alle kaarten op! Eén, geïnd, reünie",
    "Уберите все карты! Съёмка, щука, Югра, эхо",
    "Tüm kartları temizle! İstanbul, ığdır, şeftali",
    "すべてのカードを片付けよう！「ゴルフ」は楽しい",
    "모든 카드를 치우세요! 골프 솔리테어",
    "在时间结束之前清除所有的牌！（高尔夫）",
};

class FontExhibit : public Exhibit {
 public:
  explicit FontExhibit(const Fonts::Font& font) : _page(make<DisplayContainer>()) {
    double y = Margin;
    for (const char* sample : Samples) {
      const auto line = make<TextField>();
      TextFormat format;
      format.font = font.name;
      format.size = Size;
      format.color = Ink;
      line->setEmbedFonts(font.embedded);
      line->setDefaultTextFormat(format);
      line->setText(sample);
      line->setAutoSize(AutoSize::Left);
      line->setX(Margin);
      line->setY(y);
      // Each line takes 1.4 * 30 = 42 units. The 14 samples end at y = 20 + 14 * 42 = 608, and the
      // margin below makes the height 628.
      y += 1.4 * Size;
      _page->addChild(line);
    }
    _height = y + Margin;
  }

  // The width is fixed and doesn't follow the text: a line longer than 980 units runs past the
  // area.
  Rect area() const override { return {0, 0, Width, _height}; }
  void draw(Bitmap& target, double pixelsPerUnit) override {
    drawScaled(target, *_page, area(), pixelsPerUnit);
  }

 private:
  std::shared_ptr<DisplayContainer> _page;
  double _height = 0;
};

}  // namespace

std::unique_ptr<Exhibit> openFont(const std::string& name) {
  const std::vector<Fonts::Font> fonts = currentFonts().list();
  const auto font = std::find_if(fonts.begin(), fonts.end(), [&](const auto& f) { return f.name == name; });
  // The list of fonts ends with this call, which is fine as the constructor reads the font and
  // keeps no reference to it.
  return font == fonts.end() ? nullptr : std::make_unique<FontExhibit>(*font);
}
