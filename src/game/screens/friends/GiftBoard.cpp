/*
 * Turns the symbol's art into one element, and takes out of it the parts that change later: the
 * title, the heart's texture, the tabs, the search box and the login panel. setUp builds them in
 * an order in which each step finds what it needs, and ends in activateTab, which brings tabs,
 * search box and title in line with _activeTab.
 */
#include "game/screens/friends/GiftBoard.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/ArtText.h"
#include "game/screens/friends/TabButton.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

// One text of the art: the piece that holds the field, the field's name in it, and the key of the
// localized string. setUp doesn't test for a missing piece, so the names must match the symbol.
struct BoardText {
  const char *piece, *field, *key;
};
constexpr BoardText BoardTexts[] = {
    {"inst_tab1", "inst_text", "FRIENDS"},
    {"inst_tab2", "inst_text", "INBOX"},
    {"inst_loginUpsell", "inst_text1", "UPSELL_LOGINGETMORE"},
    {"inst_loginUpsell", "inst_text2", "UPSELL_MORELIVES"},
    {"inst_loginUpsell", "inst_text3", "UPSELL_PLAYWITHFRIENDS"},
    {"inst_loginUpsell", "inst_text4", "UPSELL_BACKUP"},
    {"inst_facebookButton", "inst_text", "CONNECT_NOW"},
};

}  // namespace

void GiftBoard::setUp() {
  constexpr int SheetWidth = 1024, SheetHeight = 2048;
  const auto art = Platform::the().symbols->create("link_LifeGiftDialog");
  // The texts must be written before the art is converted below, as the converted element is made
  // from it.
  for (const BoardText& text : BoardTexts)
    writeArtText(*art->findAs<DisplayContainer>(text.piece), text.field, L[text.key]);
  const auto title = art->findAs<TextField>("inst_title");
  _title = VortTextRendered::fromTextField(*title);
  // Taken out of the art, or the title would be drawn into the face as well, beneath the one whose
  // text changes.
  title->removeFromParent();

  const auto face =
      addChild(VortUtils::spriteToVortElement(art,
                                              {art->name, "inst_heart", "inst_search", "inst_tab1",
                                               "inst_tab2", "inst_loginUpsell", "inst_facebookButton"},
                                              SheetWidth, SheetHeight));
  const auto heart = face->findChildByName<VortImage>("inst_heart");
  _heart = heart->texture();
  // Only the texture is wanted, for heart() to hand out; the image itself must not show on the
  // board.
  heart->removeFromParent();
  _searchBox = face->findChildByName("inst_search");
  _loginPanel = face->findChildByName("inst_loginUpsell");
  _facebookButton = face->findChildByName("inst_facebookButton");
  addTabs(*face, *art);
  addChild(_title);
  activateTab(_activeTab);
}

// The tabs hang from a rail: the mask's upper edge is the rail's lower one.
void GiftBoard::addTabs(VortElementContainer& face, const Clip& art) {
  constexpr double MaskWidth = 500, MaskHeight = 100, BelowGroup = 7;
  const auto place = art.find("inst_tabs");
  const auto& square = Textures::SquareMask;
  // Scales are the wanted size over the texture's: a square 10 wide would be stretched 50 times to
  // cover 500.
  const auto mask = addImage(square, place->x(), place->y() + BelowGroup, MaskWidth / square->Width(),
                             MaskHeight / square->Height());
  // It only marks out where the tabs may show and is not to be drawn itself.
  mask->visible = false;
  for (const int index : {TAB_FRIENDS, TAB_INBOX}) {
    // The art counts its tabs from 1, the constants from 0: TAB_INBOX = 1 is inst_tab2.
    const auto picture = face.findChildByName("inst_tab" + std::to_string(index + 1));
    VortElementContainer& group = *picture->parent();
    // Added to the picture's own parent, so the tab shares its coordinates.
    const auto tab = group.addChild(make<TabButton>(picture, mask, index == _activeTab));
    tab->name = index == TAB_FRIENDS ? "friendsTab" : "inboxTab";
    _tabs.at(static_cast<std::size_t>(index)) = tab;
  }
}

void GiftBoard::activateTab(int index) {
  _activeTab = index;
  for (const int other : {TAB_FRIENDS, TAB_INBOX}) tab(other)->activate(other == index);
  _searchBox->visible = index == TAB_FRIENDS;
  _title->setText(L[index == TAB_FRIENDS ? "ASK_FOR_LIVES" : "YOUR_MESSAGES"]);
}
