/*
 * Draws one player's place in a hole's score list and opens that player's profile on a tap. setUp
 * fills a clip, makes the card from it and asks for the portrait, which onPicture lays over the
 * card whenever it comes. Press and release are listened to only if the player is found among the
 * friends. cleanup takes the images down and disposes of their textures.
 */
#include "game/screens/panels/LeaderboardEntry.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double EntryScale = 0.86;

}  // namespace

LeaderboardEntry::LeaderboardEntry(std::shared_ptr<FriendData> player, int holeId, int rank, int total)
    : _player(std::move(player)), _holeId(holeId), _rank(rank), _total(total) {}

std::string LeaderboardEntry::shortName(const std::string& name) {
  std::string shortened;
  for (const std::string& word : Util::split(name, " ")) {
    const std::vector<CodePoint> letters = codePoints(word);
    // The initial is cut at the start of the second code point, not after one byte, so an accented
    // letter stays whole. "Ben Carl Moss" becomes "Ben C. M.", and a name without words becomes
    // "?".
    const std::string initial = letters.size() > 1 ? word.substr(0, letters[1].byte) : word;
    shortened += shortened.empty() ? word : " " + initial + ".";
  }
  return shortened.empty() ? "?" : shortened;
}

void LeaderboardEntry::setUp() {
  constexpr int OwnFrame = 1, OthersFrame = 2;
  constexpr double PictureSize = 70;
  // Ranks count from 0 and places from 1. The sum is made in long long, so even the largest int
  // cannot overflow.
  name = "place" + std::to_string(_rank + 1LL);
  const auto art = Platform::the().symbols->create("link_CampaignLeaderboardRow");
  art->gotoAndStop(_player->isSelf() ? OwnFrame : OthersFrame);
  // For rank 5 of 10 the part is 0.5, which gives red 1.5 and green 1. Rank 0 has no green at all,
  // and a total of 0 is treated like it instead of dividing by zero.
  const double part = _total > 0 ? static_cast<double>(_rank) / _total : 0;  // from red to yellow
  art->find("inst_Background")
      ->setColorTransform({.redMultiplier = 1 + part, .greenMultiplier = 2 * part, .blueMultiplier = 0});
  art->find("inst_firstplace")->visible = _rank == 0;
  writeTexts(*art);
  art->setScaleX(EntryScale);
  art->setScaleY(EntryScale);
  _card = addChild(make<VortImage>(VortUtils::displayObjectToTexture(art)));

  const auto emptyFrame = art->find("inst_Avatar");
  // The portrait is added to the entry and not to the scaled clip, so its place has to be scaled
  // here.
  _pictureMiddle = {emptyFrame->x() * EntryScale, emptyFrame->y() * EntryScale};
  // The picture may come during this very call, so _card and _pictureMiddle must be set before it.
  // The empty frame is then hidden, as _picture is already there.
  _player->getFramedProfilePic(PictureSize, bind(&LeaderboardEntry::onPicture));
  emptyFrame->visible = !_picture;

  if (!FriendsList::getFriendByRaveID(_player->RaveID)) return;  // a stranger has no profile to show
  addEventListener("mouseDown", bind(&LeaderboardEntry::onPress));
  addEventListener("mouseUp", bind(&LeaderboardEntry::onRelease));
}

void LeaderboardEntry::writeTexts(const Clip& art) const {
  constexpr int PlacesWithText = 10;
  const std::string place = std::to_string(_rank + 1LL);
  // Ranks 0 to 9 use the translated texts PLACE1 to PLACE10; rank 10 is written as the plain
  // number 11.
  writeArtText(art, "inst_Rank", _rank < PlacesWithText ? L["PLACE" + place] : place);
  writeArtText(art, "inst_Score", Util::numberFormat(_player->getHoleScore(_holeId)));
  const auto field = art.findAs<TextField>("inst_Name");
  Util::setText(field, shortenedToFit(shortName(_player->Name), field->defaultTextFormat(), field->width()));
}

void LeaderboardEntry::onPicture(const std::shared_ptr<DisplayObject>& picture) {
  // There may be no picture, or it may come after cleanup has emptied _card.
  if (!picture || !_card) return;
  picture->setScaleX(picture->scaleX() * EntryScale);
  picture->setScaleY(picture->scaleY() * EntryScale);
  const Rect bounds = picture->boundsUnder(picture->transform());
  // The drawing need not begin at its own origin, so its offset is taken off too. For a middle of
  // 50 and bounds that start at 5 and are 60 wide, x is 50 - 5 - 30 = 15, and the picture covers
  // 20 to 80.
  _picture =
      addImage(VortUtils::displayObjectToTexture(picture), _pictureMiddle.x - bounds.x - bounds.width / 2,
               _pictureMiddle.y - bounds.y - bounds.height / 2);
  // With the card's mask the portrait is cut off where the card is.
  _picture->setMask(_card->mask());
}

void LeaderboardEntry::onPress(PointerEvent& press) {
  _tap.press(press);
}

// A drag that has scrolled the row opens nothing.
void LeaderboardEntry::onRelease(PointerEvent& release) {
  constexpr double LeastDrag = 10;
  if (!_tap.isTap(release, LeastDrag)) return;
  make<PlayerProfileDialog>(FriendsList::Friends{_player},
                            PlayerProfileDialog::PLAYER_MESSAGE_FROM_LEADERBOARD, _holeId)
      ->show();
}

void LeaderboardEntry::cleanup() {
  // The images leave the entry before their textures are disposed of, so none is drawn without its
  // texture. Both members are emptied as well, which makes a second cleanup harmless.
  removeChildren();
  for (const auto& image : {std::exchange(_card, nullptr), std::exchange(_picture, nullptr)}) {
    if (image) image->texture()->Atlas.dispose();
  }
}
