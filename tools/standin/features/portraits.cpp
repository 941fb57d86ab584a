// The pictures of the social service's users: offers/portrait.svg, in colours and a mood that follow from the
// picture's name.

#include <librsvg/rsvg.h>

#include <array>
#include <fstream>
#include <memory>
#include <sstream>

#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

constexpr int PortraitSide = 200;  // px

std::string dressed(std::string svg, const std::string& name) {
  constexpr std::array Grounds = {"#86D5F6", "#B4DC5E", "#FFD23F", "#FFB0A0",
                                  "#C9B2FA", "#7FE3D2", "#FBE8B4"};
  constexpr std::array Caps = {"#DE2B2B", "#1E8FDB", "#1B7D3F", "#B424D6", "#FF8F1C", "#3D4F66"};
  constexpr std::array Moods = {"grin", "smirk", "cheer"};
  std::size_t number = 0;
  for (const unsigned char letter : name) number = number * 31 + letter;
  const auto choose = [&](const std::string& token, const auto& choices) {
    for (std::size_t at; (at = svg.find(token)) != svg.npos;)
      svg.replace(at, token.size(), choices[number % choices.size()]);
    number /= choices.size();
  };
  choose("%ground%", Grounds);
  choose("%cap%", Caps);
  choose("%mood%", Moods);
  return svg;
}

std::string pngOf(const std::string& svg) {
  const std::unique_ptr<RsvgHandle, void (*)(void*)> drawing(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), nullptr),
      &g_object_unref);
  if (!drawing) throw std::runtime_error("offers/portrait.svg is missing, or no SVG");
  cairo_surface_t* picture = cairo_image_surface_create(CAIRO_FORMAT_RGB24, PortraitSide, PortraitSide);
  cairo_t* canvas = cairo_create(picture);
  const RsvgRectangle area = {0, 0, PortraitSide, PortraitSide};
  rsvg_handle_render_document(drawing.get(), canvas, &area, nullptr);
  std::string png;
  const auto append = [](void* target, const unsigned char* bytes, unsigned count) {
    static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(bytes), count);
    return CAIRO_STATUS_SUCCESS;
  };
  cairo_surface_write_to_png_stream(picture, append, &png);
  cairo_destroy(canvas);
  cairo_surface_destroy(picture);
  return png;
}

}  // namespace

void addPortraits(Server& server) {
  std::ostringstream svg;
  svg << std::ifstream(Server::offersFolder() + "/portrait.svg").rdbuf();
  server.route("/portraits/", [svg = svg.str()](const Request& request) {
    return Response{.body = pngOf(dressed(svg, request.path)), .contentType = "image/png"};
  });
}

}  // namespace standin
