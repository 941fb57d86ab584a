// The pictures of the social service's users. One of the cast has the game's own portrait; any other name is
// offers/portrait.svg, in colours and a mood that follow from it.

#include <array>
#include <filesystem>

#include "standin/Content.h"
#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {
namespace {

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

// Empty for any other name. No name can lead out of the folder: it is taken without its path.
std::string castPortrait(const std::filesystem::path& picture) {
  const auto symbols = std::filesystem::path(Server::offersFolder()).parent_path() / "package/symbols";
  return contentOf(symbols / ("link_portrait" + picture.stem().string() + ".svg"));
}

}  // namespace

void addPortraits(Server& server) {
  server.route("/portraits/",
               [ball = contentOf(Server::offersFolder() + "/portrait.svg")](const Request& request) {
                 const std::string ofCast = castPortrait(request.path);
                 return Response{.body = pngOf(ofCast.empty() ? dressed(ball, request.path) : ofCast),
                                 .contentType = "image/png"};
               });
}

}  // namespace standin
