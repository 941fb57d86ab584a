/*
 * Builds the art for one kind of failure: the board and its background are both stopped at the
 * same frame, then the title is looked up, capitalised and written in.
 */
#include "game/hole/prompts/FailureBoard.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/ArtText.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"

std::shared_ptr<Clip> FailureBoard::art(Frame frame, const char* titleKey) {
  const auto board = Platform::the().symbols->create("link_outOfCardsBase");
  board->gotoAndStop(frame);
  board->findAs<Clip>("inst_BG")->gotoAndStop(frame);
  writeArtText(*board, "inst_nameText", LocalizedStrings::toUpperCase(L[titleKey]));
  return board;
}
