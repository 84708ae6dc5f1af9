#pragma once

#include "platform/scene/object.h"

// On the screens where a member of a party may wait, going back has to ask the party first.
namespace zr {

class BaseScreen;

// Waits until the top bar has come to the screen, and lets a party of more than one place block it.
Routine LetPartyBlockTopBar(Ref<BaseScreen> screen);

void UnblockTopBar(const BaseScreen& screen);

}  // namespace zr
