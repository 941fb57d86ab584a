/*
 * Shapes text with Pango at one large size and divides the results by it. `shapeText` makes a
 * `Shaper` for a single call: it decodes the text, settles the language, finds the possible line
 * breaks and sets the fonts, then goes through paragraphs, Pango's items and glyph clusters down
 * to letters. The glyphs in the result point to outlines that the shared `FontMap` owns and reads
 * once per font and glyph. Byte offsets, code point indexes and UTF-16 positions are all in use
 * here, and `_byteToPoint` links them.
 */
#include "platform/display/TextShaper.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <memory>
#include <utility>

#include "platform/display/TextUnits.h"

namespace {

// Letters are measured at this size; everything handed out is divided by it.
constexpr double MeasuredSize = 1000;
constexpr double TabWidth = 1;  // in parts of the font size

// Lets a unique_ptr give a C library's object back through that library's own function. The
// function is part of the type, so the deleter carries no state.
template <auto Free>
struct FreeWith {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
using FontDescription = std::unique_ptr<PangoFontDescription, FreeWith<pango_font_description_free>>;
using Attributes = std::unique_ptr<PangoAttrList, FreeWith<pango_attr_list_unref>>;
using GlyphString = std::unique_ptr<PangoGlyphString, FreeWith<pango_glyph_string_free>>;

// Uses the list up and closes it. Paths are escaped because a "&" or "<" in a directory's name
// would break the XML.
void addDirectories(std::string& xml, const char* tag, FcStrList* directories) {
  while (const FcChar8* path = FcStrListNext(directories)) {
    const std::unique_ptr<char, FreeWith<g_free>> escaped(
        g_markup_escape_text(reinterpret_cast<const char*>(path), -1));
    xml += std::string("<") + tag + ">" + escaped.get() + "</" + tag + ">";
  }
  FcStrListDone(directories);
}

// The installed fonts without the rules by which a machine replaces and adjusts them.
FcConfig* plainFontConfiguration() {
  // Serves only to learn the directories. Their names are copied into the XML before it is
  // destroyed.
  FcConfig* system = FcInitLoadConfig();
  std::string xml = "<?xml version=\"1.0\"?><fontconfig>";
  addDirectories(xml, "dir", FcConfigGetFontDirs(system));
  addDirectories(xml, "cachedir", FcConfigGetCacheDirs(system));
  xml += "</fontconfig>";
  FcConfigDestroy(system);

  FcConfig* plain = FcConfigCreate();
  FcConfigParseAndLoadFromMemory(plain, reinterpret_cast<const FcChar8*>(xml.c_str()), FcTrue);
  // The fonts are looked up here, after the directories are known. The caller owns the
  // configuration returned.
  FcConfigBuildFonts(plain);
  return plain;
}

// Lives as long as the program: fonts and outlines are shared by all texts.
class FontMap {
 public:
  static FontMap& the() {
    static FontMap map;
    return map;
  }

  PangoContext* context() const { return _context; }

  PangoFont* load(const FaceStyle& style) {
    return pango_font_map_load_font(_map, _context, description(style).get());
  }

  static FontDescription description(const FaceStyle& style) {
    FontDescription description(pango_font_description_new());
    pango_font_description_set_family(description.get(), style.family.c_str());
    pango_font_description_set_weight(description.get(), static_cast<PangoWeight>(style.weight));
    pango_font_description_set_style(description.get(),
                                     style.italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    // Absolute, so that no screen resolution enters the measure. Pango counts in 1/1024: 1000
    // becomes 1,024,000.
    pango_font_description_set_absolute_size(description.get(), MeasuredSize * PANGO_SCALE);
    return description;
  }

  // The outlines lie behind unique_ptrs that are never dropped, so the pointers handed out stay
  // valid while the maps grow. The font is referenced once, when its first glyph is asked for;
  // without that its address could pass to another font and bring up the wrong outlines.
  const GlyphOutline* outline(PangoFont* font, PangoGlyph glyph) {
    auto& known = _outlines[font];
    if (known.empty()) g_object_ref(font);  // its address is the key
    std::unique_ptr<GlyphOutline>& outline = known[glyph];
    if (!outline) outline = read(font, glyph);
    return outline.get();
  }

 private:
  // The FreeType kind is asked for because the fontconfig settings below apply only to such a map.
  FontMap() : _map(pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT)) {
    FcConfig* configuration = plainFontConfiguration();
    pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(_map), configuration);
    FcConfigDestroy(configuration);

    _context = pango_font_map_create_context(_map);
    _options = cairo_font_options_create();
    // Hinting and rounding would fit advances to the pixels of the measured size, and they would
    // no longer scale evenly to other sizes.
    cairo_font_options_set_hint_style(_options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(_options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(_options, CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(_context, _options);
    pango_context_set_round_glyph_positions(_context, FALSE);
    pango_context_set_base_dir(_context, PANGO_DIRECTION_LTR);

    // A cairo context needs a surface, but only paths are read from this one, so a single pixel
    // will do. The context keeps its own reference to it.
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
    _reader = cairo_create(surface);
    cairo_surface_destroy(surface);
  }

  // Lets cairo lay the glyph's path at the origin and copies it in parts of the font size. The
  // reader is shared, so the path of the glyph before must be cleared first.
  std::unique_ptr<GlyphOutline> read(PangoFont* font, PangoGlyph glyph) {
    cairo_scaled_font_t* scaled = pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font));
    cairo_set_font_face(_reader, cairo_scaled_font_get_font_face(scaled));
    cairo_set_font_options(_reader, _options);
    cairo_set_font_size(_reader, MeasuredSize);
    cairo_new_path(_reader);
    const cairo_glyph_t single{glyph, 0, 0};
    cairo_glyph_path(_reader, &single, 1);
    const std::unique_ptr<cairo_path_t, FreeWith<cairo_path_destroy>> path(cairo_copy_path(_reader));
    return std::make_unique<GlyphOutline>(*path, 1 / MeasuredSize);
  }

  PangoFontMap* _map;
  PangoContext* _context;
  cairo_font_options_t* _options;
  cairo_t* _reader;
  std::map<PangoFont*, std::map<PangoGlyph, std::unique_ptr<GlyphOutline>>> _outlines;
};

bool isHangul(char32_t c) {
  return (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0x1100 && c < 0x1200);
}
bool isKana(char32_t c) {
  return c >= 0x3040 && c < 0x3100;
}

bool isHiragana(char32_t c) {
  return c >= 0x3040 && c < 0x30A0;
}
// The middle dot lies in the katakana range but separates words. Left out, it counts as no word's
// end, and a line may break behind it.
bool isKatakana(char32_t c) {
  return isKana(c) && !isHiragana(c) && c != U'・';
}
bool isKanji(char32_t c) {
  return (c >= 0x4E00 && c < 0xA000) || c == U'々';
}
bool isOneOf(char32_t c, std::u32string_view letters) {
  return letters.find(c) != letters.npos;
}

// Japanese has no spaces, and the standard lets it break nearly anywhere: on a sign that tears words apart.
// A phrase is a word in kanji or katakana with the hiragana behind it. `at` is not 0.
bool beginsJapanesePhrase(const std::vector<CodePoint>& text, std::size_t at) {
  constexpr std::u32string_view PhraseEnds = U"がをにはでとのもへやてらくいなるたばか", Honorifics = U"おご";
  // Past the end it gives a space, so looking one letter ahead needs no check.
  const auto letterAt = [&](std::size_t i) { return i < text.size() ? text[i].value : U' '; };
  const char32_t last = letterAt(at - 1), next = letterAt(at);
  const bool endsWord = isHiragana(last) || isKatakana(last) || isKanji(last) ||
                        (last < 0x80 && std::isalnum(static_cast<int>(last)));
  // Behind punctuation and other signs that end no word, the break that the general rules allow
  // stands as it is.
  if (!endsWord || last == U'を' || isOneOf(next, U"「（")) return true;
  if (isOneOf(last, U"がは") && at > 1 && isKatakana(letterAt(at - 2))) return true;
  // An honorific before a kanji opens a word although it is hiragana: in "のお金" the break falls
  // before "お", not before "金".
  const bool beginsWord = !isHiragana(next) || (isOneOf(next, Honorifics) && isKanji(letterAt(at + 1)));
  // In "私は学校" a break may come before "学", which follows the particle "は", but not before "校",
  // since "学" ends no phrase.
  return beginsWord && isOneOf(last, PhraseEnds);
}

// The first kana or hangul decides. Kanji alone settle nothing, as Chinese uses them too, so then
// the caller's language holds.
std::string_view languageOf(const std::vector<CodePoint>& text, std::string_view otherwise) {
  for (const CodePoint& point : text) {
    if (isKana(point.value)) return "ja";
    if (isHangul(point.value)) return "ko";
  }
  return otherwise;
}

// Any language but Japanese and Korean gets the simplified Chinese forms, so that Chinese
// characters in such a text still find a font.
const char* eastAsianFamily(std::string_view language) {
  if (language == "ja") return "Noto Sans CJK JP";
  if (language == "ko") return "Noto Sans CJK KR";
  return "Noto Sans CJK SC";
}

// Shapes a text paragraph by paragraph.
class Shaper {
 public:
  Shaper(std::string_view text, const std::vector<FaceRange>& faces, std::string_view language)
      : _text(text),
        _points(codePoints(text)),
        _language(languageOf(_points, language)),
        _breaks(_points.size() + 1) {
    // Every byte at first maps to the end, then the bytes that begin a character get its index.
    // "é!" gives 0, 2, 1, 2: the last entry lets a range end at the text's end.
    _byteToPoint.assign(text.size() + 1, static_cast<int>(_points.size()));
    for (std::size_t i = 0; i < _points.size(); i++) _byteToPoint[_points[i].byte] = static_cast<int>(i);
    _pangoLanguage = pango_language_from_string(std::string(_language).c_str());
    // Needs both languages set above: one picks the fallback family, the other becomes an
    // attribute.
    setAttributes(faces);
    // Fills one entry per character and one for the end, hence the size of `_breaks`.
    pango_get_log_attrs(text.data(), static_cast<int>(text.size()), 0, _pangoLanguage, _breaks.data(),
                        static_cast<int>(_breaks.size()));
  }

  ShapedText run() {
    _shaped.letters.reserve(_points.size());
    std::size_t begin = 0;
    // A text ending in "\n" comes round once more with `begin` at its end, adds nothing and stops.
    // An empty paragraph is not shaped and leaves only its line break.
    while (begin <= _text.size()) {
      const std::size_t end = std::min(_text.find('\n', begin), _text.size());
      if (end > begin) shapeParagraph(static_cast<int>(begin), static_cast<int>(end));
      if (end < _text.size()) {
        ShapedLetter letter;
        letter.begin = _points[static_cast<std::size_t>(_byteToPoint[end])].unit;
        letter.end = letter.begin + 1;
        letter.lineBreak = true;
        _shaped.letters.push_back(letter);
      }
      begin = end + 1;
    }
    // Moves the result out, so a shaper can run only once.
    return std::move(_shaped);
  }

 private:
  // The list takes over the attribute. Positions are bytes, as Pango counts them.
  void insert(PangoAttribute* attribute, std::size_t begin, std::size_t end) {
    attribute->start_index = static_cast<guint>(begin);
    attribute->end_index = static_cast<guint>(end);
    pango_attr_list_insert(_attributes.get(), attribute);
  }

  void setAttributes(const std::vector<FaceRange>& faces) {
    _attributes.reset(pango_attr_list_new());
    std::size_t begin = 0;
    for (const FaceRange& range : faces) {
      // Ranges end at UTF-16 positions and are turned into bytes here. They must come in rising
      // order, since each begins at the end of the one before.
      const std::size_t end = byteOfUnit(_text, range.end);
      FaceStyle style = range.style;
      // Pango tries the families in the order listed, so the wanted one stays first.
      if (style.fallback) style.family += std::string(",Liberation Sans,") + eastAsianFamily(_language);
      insert(pango_attr_font_desc_new(FontMap::description(style).get()), begin, end);
      // Switched off, a letter that the family lacks comes back marked as unknown, and `addLetter`
      // leaves it without glyph or width.
      insert(pango_attr_fallback_new(range.style.fallback), begin, end);
      begin = end;
    }
    insert(pango_attr_language_new(_pangoLanguage), 0, _text.size());
    // Every letter keeps a box of its own.
    insert(pango_attr_font_features_new("liga=0,clig=0,dlig=0"), 0, _text.size());
  }

  // Splits the paragraph into items of one font and direction each, in reading order. It passes
  // the whole text with offsets, not a piece of it, because the attributes count from the text's
  // start.
  void shapeParagraph(int begin, int end) {
    GList* items = pango_itemize_with_base_dir(FontMap::the().context(), PANGO_DIRECTION_LTR, _text.data(),
                                               begin, end - begin, _attributes.get(), nullptr);
    for (GList* entry = items; entry; entry = entry->next) {
      auto* item = static_cast<PangoItem*>(entry->data);
      shapeItem(*item, begin, end);
      pango_item_free(item);
    }
    g_list_free(items);
  }

  void shapeItem(const PangoItem& item, int paragraphBegin, int paragraphEnd) {
    const GlyphString glyphs(pango_glyph_string_new());
    // The paragraph goes along as context, so that letters which join take the right form at an
    // item's edge too.
    pango_shape_full(_text.data() + item.offset, item.length, _text.data() + paragraphBegin,
                     paragraphEnd - paragraphBegin, &item.analysis, glyphs.get());
    // Odd levels run from right to left, and their glyphs are then walked from the last to the
    // first.
    const bool backwards = item.analysis.level % 2 != 0;
    const int count = glyphs->num_glyphs;
    // Letters in reading order: glyphs stand as they are seen.
    for (int done = 0; done < count;) {
      const int edge = backwards ? count - 1 - done : done;
      int size = 1;
      // Glyphs of one cluster make one letter. Backwards with clusters 4, 2, 2, 0 in an item of 6
      // bytes, the letters are glyph 3 for bytes 0 to 2, glyphs 1 and 2 for 2 to 4, and glyph 0
      // for 4 to 6.
      while (done + size < count &&
             glyphs->log_clusters[backwards ? edge - size : edge + size] == glyphs->log_clusters[edge])
        size++;
      const int next = done + size;
      // A letter ends where the next cluster begins; the last one ends with the item. Cluster
      // offsets count from the item's start, so `item.offset` is added below.
      const int nextByte =
          next < count ? glyphs->log_clusters[backwards ? count - 1 - next : next] : item.length;
      addLetter(item, *glyphs, backwards ? edge - size + 1 : edge, size,
                item.offset + glyphs->log_clusters[edge], item.offset + nextByte);
      done = next;
    }
  }

  void addLetter(const PangoItem& item, const PangoGlyphString& glyphs, int first, int count, int beginByte,
                 int endByte) {
    const int point = _byteToPoint[static_cast<std::size_t>(beginByte)];
    const int endPoint = _byteToPoint[static_cast<std::size_t>(endByte)];
    const CodePoint& begin = _points[static_cast<std::size_t>(point)];
    // The end comes from the last character of the cluster, so accents are included: "e" with a
    // combining accent covers two units.
    const CodePoint& last = _points[static_cast<std::size_t>(endPoint) - 1];

    ShapedLetter letter;
    letter.begin = begin.unit;
    letter.end = last.unit + last.units();
    letter.level = item.analysis.level;
    // 0x3000 is the wide space of East Asian text. A no-break space is not counted.
    letter.space = begin.value == ' ' || begin.value == '\t' || begin.value == 0x3000;
    // Asked for the first character only, so no break can fall inside a cluster.
    letter.mayBreakBefore = mayBreakBefore(point);
    letter.firstGlyph = static_cast<int>(_shaped.glyphs.size());
    // From Pango's units to parts of the font size: a width of 512,000 becomes 0.5.
    const double unit = 1 / (MeasuredSize * PANGO_SCALE);
    for (int i = first; i < first + count; i++) {
      const PangoGlyphInfo& glyph = glyphs.glyphs[i];
      if (glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG) {
        letter.missing = true;
        continue;
      }
      // An empty glyph has nothing to draw, but its width still counts below.
      if (glyph.glyph != PANGO_GLYPH_EMPTY)
        _shaped.glyphs.push_back({FontMap::the().outline(item.analysis.font, glyph.glyph),
                                  letter.advance + glyph.geometry.x_offset * unit,
                                  glyph.geometry.y_offset * unit});
      letter.advance += glyph.geometry.width * unit;
    }
    // A tab gets a fixed width whatever the font says, and is never missing even if the font has
    // no glyph for it.
    if (begin.value == '\t') {
      letter.advance = TabWidth;
      letter.missing = false;
    }
    letter.glyphCount = static_cast<int>(_shaped.glyphs.size()) - letter.firstGlyph;
    _shaped.letters.push_back(letter);
  }

  bool mayBreakBefore(int point) const {
    const auto at = static_cast<std::size_t>(point);
    // The general rules come first; the languages below can only take breaks away. Leaving at 0
    // also keeps the looks at the letter before inside the text.
    if (point == 0 || !_breaks[at].is_line_break) return false;
    if (_language == "ja") return beginsJapanesePhrase(_points, at);
    // Korean breaks at its spaces only: neither inside a word nor between a number and what it counts.
    return _language != "ko" || _points[at - 1].value == ' ';
  }

  // The order of these members matters: they are initialised in it, and `_language` and `_breaks`
  // are made from `_points`. `_text` and `_language` are views, so what they point to must outlive
  // the shaper.
  std::string_view _text;
  std::vector<CodePoint> _points;
  std::string_view _language;
  std::vector<PangoLogAttr> _breaks;
  std::vector<int> _byteToPoint;
  PangoLanguage* _pangoLanguage;
  Attributes _attributes;
  ShapedText _shaped;
};

}  // namespace

// An element's length counts its header: 2 for a move or line, 4 for a curve, 1 for a close. So
// there are at most three points, which is what a step has room for.
GlyphOutline::GlyphOutline(const cairo_path_t& path, double scale) {
  for (int i = 0; i < path.num_data; i += path.data[i].header.length) {
    const cairo_path_data_t* data = &path.data[i];
    Step step{data->header.type, {}, {}};
    for (int p = 1; p < data->header.length; p++) {
      step.x[p - 1] = data[p].point.x * scale;
      step.y[p - 1] = data[p].point.y * scale;
    }
    _steps.push_back(step);
  }
}

// Scales first, then moves: a point at 0.5 drawn at size 24 from x = 10 lands at 22. It neither
// clears the path nor paints, so the outlines of many glyphs can gather in one path.
void GlyphOutline::append(cairo_t* context, double x, double y, double size) const {
  for (const Step& s : _steps) {
    const auto px = [&](int i) { return x + s.x[i] * size; };
    const auto py = [&](int i) { return y + s.y[i] * size; };
    switch (s.type) {
      case CAIRO_PATH_MOVE_TO:
        cairo_move_to(context, px(0), py(0));
        break;
      case CAIRO_PATH_LINE_TO:
        cairo_line_to(context, px(0), py(0));
        break;
      case CAIRO_PATH_CURVE_TO:
        cairo_curve_to(context, px(0), py(0), px(1), py(1), px(2), py(2));
        break;
      case CAIRO_PATH_CLOSE_PATH:
        cairo_close_path(context);
        break;
    }
  }
}

// The views are needed only during the call. The outlines in the result belong to the shared font
// map and are not to be freed.
ShapedText shapeText(std::string_view text, const std::vector<FaceRange>& faces, std::string_view language) {
  if (text.empty()) return {};
  return Shaper(text, faces, language).run();
}

// Asks one upright font, without fallback. Fonts found are kept for later calls; one that fails to
// load gives false and is tried again next time. All characters below 0x20 count as present, and
// so does an empty text.
bool faceHasGlyphs(FaceName face, std::string_view text) {
  static std::map<std::pair<std::string, int>, PangoFont*> fonts;
  PangoFont*& font = fonts[{std::string(face.family), face.weight}];
  if (!font) font = FontMap::the().load({std::string(face.family), face.weight, false, false});
  if (!font) return false;
  const std::vector<CodePoint> points = codePoints(text);
  return std::all_of(points.begin(), points.end(), [&](const CodePoint& p) {
    return p.value < 0x20 || pango_font_has_char(font, p.value);
  });
}
