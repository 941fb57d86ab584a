/*
 * Draws figures into the cells of pages, 6 across and 7 down, and writes each page as a PNG. The
 * card art is loaded and shrunk once, then shared by all pages. For each figure drawFigure sets up
 * the cell, lays out the cards and calls drawCard, which moves and turns the origin so that
 * CardArt can centre its pictures there. Each level saves and restores the cairo state, so no clip
 * or transform reaches the next card or cell.
 */
#include "ContactSheet.h"

#include <cairo.h>

#include <cmath>
#include <cstdio>
#include <map>
#include <memory>
#include <numbers>
#include <pugixml.hpp>
#include <stdexcept>

#include "Tableau.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"

namespace {

constexpr int PagesAcross = 6, PagesDown = 7;
constexpr double Scale = 0.3;
constexpr double TitleHeight = 16, Gap = 6;
// The part of the screen that holds a tableau.
constexpr double BoardLeft = -4, BoardTop = 84, BoardWidth = 1032, BoardHeight = 516;
constexpr double ArtPixelsPerUnit = 2;

using Surface = std::shared_ptr<cairo_surface_t>;

// The pictures of one texture sheet, each drawn small once.
class CardArt {
 public:
  // Needs both NAME.png and NAME.xml, the latter telling where each picture lies on the sheet, and
  // throws if either can't be read.
  CardArt(const std::string& folder, const std::string& name) {
    const Surface sheet(cairo_image_surface_create_from_png((folder + "/" + name + ".png").c_str()),
                        cairo_surface_destroy);
    pugi::xml_document document;
    if (cairo_surface_status(sheet.get()) != CAIRO_STATUS_SUCCESS ||
        !document.load_file((folder + "/" + name + ".xml").c_str()))
      throw std::runtime_error("no sheet " + folder + "/" + name);
    for (const auto picture : document.child("TextureAtlas").children("SubTexture")) {
      const double width = picture.attribute("width").as_double(),
                   height = picture.attribute("height").as_double();
      // Twice the final size, to leave detail for turned cards. A picture 200 pixels wide spans
      // 100 units, is kept 60 wide and ends up 30 wide on the page.
      const double scale = 2 * Scale / ArtPixelsPerUnit;
      const Surface small(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(width * scale),
                                                     static_cast<int>(height * scale)),
                          cairo_surface_destroy);
      cairo_t* context = cairo_create(small.get());
      cairo_scale(context, scale, scale);
      // Shifts the sheet so that the picture's corner falls on the origin; the edges of the small
      // surface cut off its neighbours.
      cairo_set_source_surface(context, sheet.get(), -picture.attribute("x").as_double(),
                               -picture.attribute("y").as_double());
      cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_BEST);
      cairo_paint(context);
      cairo_destroy(context);
      _pictures[picture.attribute("name").value()] = small;
    }
  }

  // Centred on the origin, in units of the board.
  void draw(cairo_t* context, const std::string& name) const {
    const auto picture = _pictures.find(name);
    // A name the sheet lacks draws nothing and raises no error.
    if (picture == _pictures.end()) return;
    cairo_surface_t* surface = picture->second.get();
    cairo_save(context);
    // Cancels the Scale already set by drawFigure and halves the double-size picture.
    cairo_scale(context, 0.5 / Scale, 0.5 / Scale);
    cairo_set_source_surface(context, surface, -cairo_image_surface_get_width(surface) / 2.0,
                             -cairo_image_surface_get_height(surface) / 2.0);
    cairo_paint(context);
    cairo_restore(context);
  }

 private:
  std::map<std::string, Surface> _pictures;
};

// Any card will do where the layout fixes none, but the same on every drawing.
std::string faceOf(const FigureCard& card, unsigned number) {
  // Unsigned multiplication wraps, which scatters neighbouring numbers. Number 0 gives card0001;
  // number 1 gives 40503, so suit 3 and value 12, which is card0051.
  const unsigned any = (number * 2654435761u) >> 16;
  // The place in "CSDH" is the suit's number, with thirteen cards to each: 7H is 3 * 13 + 7,
  // card0046.
  const int suit = card.suit ? static_cast<int>(std::string("CSDH").find(card.suit)) : any % 4;
  const int value = card.value ? card.value : any / 4 % 13 + 1;
  char name[32];
  std::snprintf(name, sizeof name, "card%04d", suit * 13 + value);
  return name;
}

void drawCard(cairo_t* context, const CardArt& art, const CardArt& backs, const sight::Card& card,
              const FigureCard& source, int number) {
  // P_RANDOM is no single critter, so one face stands in for it.
  const auto* critter = source.type == "P_RANDOM" ? findCritter(valueOf(CritterKind::BONUS_SKYBALL))
                                                  : findCritterInLayout(source.type);
  const auto* hazard = findHazardInLayout(source.type);
  cairo_save(context);
  cairo_translate(context, card.x, card.y);
  cairo_rotate(context, card.rotation * std::numbers::pi / 180);
  art.draw(context, "CardShadow");
  // The order of these cases decides what hides what: a lock covers the card's own kind, and a
  // sand wedge shows its picture even where the card lies face down.
  if (source.lock == 'W') {
    art.draw(context, "WaterCard_back");
    art.draw(context, "water_lock");
  } else if (source.lock == 'D') {
    art.draw(context, "SandCard");
    art.draw(context, "sand_lock");
  } else if (hazard && hazard->kind == HazardKind::SANDWEDGE) {
    art.draw(context, hazard->picture);
  } else if (!card.isFaceUp) {
    source.type == "S" ? art.draw(context, "SandCard") : backs.draw(context, "cardback0001");
  } else if (critter) {
    art.draw(context, critter->face);
  } else {
    art.draw(context, faceOf(source, number));
    // Lies over the face, which stays visible as on a plain card.
    if (hazard) art.draw(context, hazard->picture);
  }
  cairo_restore(context);
}

void drawFigure(cairo_t* context, const CardArt& art, const CardArt& backs, const Figure& figure) {
  const auto cards = layOut(figure);
  cairo_save(context);
  // Keeps cards that reach beyond the board from painting over the neighbouring figures.
  cairo_rectangle(context, 0, 0, BoardWidth * Scale, BoardHeight * Scale + TitleHeight);
  cairo_clip(context);
  // Only the red part differs: 0.5 gives green, 1 gives orange.
  cairo_set_source_rgb(context, faultsOf(figure).empty() ? 0.5 : 1, 0.75, 0.3);
  cairo_paint(context);
  int free = 0;
  // Adds one for each card with an empty covers list. The title ends in this count, after the
  // number of all cards.
  for (const sight::Card& card : cards) free += card.covers.empty();
  cairo_set_source_rgb(context, 0, 0, 0);
  cairo_set_font_size(context, 12);
  cairo_move_to(context, 3, 12);
  cairo_show_text(context, (std::to_string(figure.id) + " " + figure.name + "  " +
                            std::to_string(cards.size()) + "/" + std::to_string(free))
                               .c_str());
  cairo_translate(context, 0, TitleHeight);
  cairo_scale(context, Scale, Scale);
  // The last transform set acts first: the point 100,184 moves to 104,100, shrinks to 31.2,30 and
  // ends at 31.2,46 below the title.
  cairo_translate(context, -BoardLeft, -BoardTop);
  // Relies on layOut keeping the order of figure.cards, as both are read by the same index. The
  // number passed on differs from card to card and so varies the free faces.
  for (std::size_t i = 0; i < cards.size(); ++i)
    drawCard(context, art, backs, cards[i], figure.cards[i], figure.id + static_cast<int>(i));
  cairo_restore(context);
}

}  // namespace

void drawContactSheets(const std::vector<Figure>& figures, const std::string& textureFolder,
                       const std::string& folder) {
  const CardArt art(textureFolder, "PCCards"), backs(textureFolder, "cardbacks");
  // A cell takes 315.6 by 176.8 pixels with its gap, a page 1893 by 1237.
  const double width = BoardWidth * Scale + Gap, height = BoardHeight * Scale + TitleHeight + Gap;
  constexpr int OnePage = PagesAcross * PagesDown;
  for (std::size_t first = 0; first < figures.size(); first += OnePage) {
    const Surface page(cairo_image_surface_create(CAIRO_FORMAT_RGB24, static_cast<int>(width * PagesAcross),
                                                  static_cast<int>(height * PagesDown)),
                       cairo_surface_destroy);
    cairo_t* context = cairo_create(page.get());
    // The last page may hold fewer figures; its other cells stay black, as a new RGB24 surface is.
    for (int i = 0; i < OnePage && first + i < figures.size(); ++i) {
      cairo_save(context);
      // Fills row by row: index 7 lands in the second row, second column.
      cairo_translate(context, width * (i % PagesAcross), height * (i / PagesAcross));
      drawFigure(context, art, backs, figures[first + i]);
      cairo_restore(context);
    }
    cairo_destroy(context);
    char name[32];
    // Pages count from 1: the one that starts at figure 42 is sheet_02.
    std::snprintf(name, sizeof name, "/sheet_%02d.png", static_cast<int>(first / OnePage) + 1);
    cairo_surface_write_to_png(page.get(), (folder + name).c_str());
  }
}
