/*
 * Puts up a backdrop ahead of another screen and holds its picture back until that screen is
 * ready. Opening it runs OnEnabled, which hides the message and the picture and requests the
 * picture of the target race's track. RevealPicture then waits frame by frame and switches the
 * picture on. The wait for players shares a flag with that routine, so its message ends the first
 * wait early.
 */
#include "ui/screens/loading/bg_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/canvas/text/label.h"
#include "race/session/flow/race_end_controller.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/hud/gauges/race_start.h"

namespace zr {

void BgScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("backImage", &BgScreen::_backImage, "none");
  table.Field("waitingMessage", &BgScreen::_waitingMessage, "none");
  table.Field("awaitedPlayers", &BgScreen::_awaitedPlayers, "none");
}
template struct Registered<BgScreen>;

Ref<BgScreen> BgScreen::GetInstance() { return ScreenController::Instance().GetScreen<BgScreen>(); }

void BgScreen::ShowWaitingForPlayersMessage() {
  const Ref<BgScreen> screen = GetInstance();
  if (!screen || !screen->_waitingMessage) return;
  screen->_waitingMessage->Show(Localize(GameplaySettings::AdditionalLocalized().waitingForPlayersMessage));
  screen->_isWaitingForPlayers = true;
}

void BgScreen::NameAwaitedPlayers(std::string names) {
  if (const Ref<BgScreen> screen = GetInstance(); screen && screen->_awaitedPlayers)
    screen->_awaitedPlayers->text = std::move(names);
}

void BgScreen::HideWaitingMessage() {
  if (const Ref<BgScreen> screen = GetInstance(); screen && screen->_waitingMessage)
    screen->_waitingMessage->Hide();
}

void BgScreen::OnEnabled() {
  // Left set from an earlier wait, the flag would let RevealPicture skip its wait for the screen.
  _isWaitingForPlayers = false;
  if (_waitingMessage) _waitingMessage->Hide();
  if (!_backImage) return;
  // Stays off until RevealPicture switches it on, even if the picture arrives sooner.
  _backImage->SetEnabled(false);
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (race && !race->trackScreenName.empty())
    IconManager::GetTrackBackAsync(race->trackScreenName, _backImage);
}

void BgScreen::OpenBeforeShowScreen(const TypeInfo& screen) {
  const Ref<BgScreen> backdrop = Open();
  if (backdrop && backdrop->_backImage) backdrop->StartRoutine(backdrop->RevealPicture(screen));
}

Routine BgScreen::RevealPicture(const TypeInfo& screen) {
  // Being active isn't enough: a screen that is still repainting would have the picture appear
  // before its own content.
  const auto isUp = [&screen] {
    const Ref<BaseScreen> shown = ScreenController::Instance().TryGetScreen(screen);
    return ScreenController::ScreenIsActive(shown) && !shown->IsRepaint();
  };
  while (!isUp() && !_isWaitingForPlayers) co_await NextFrame();
  while (!_backImage->sprite) co_await NextFrame();
  // Reached only with a sprite in place, so the image isn't switched on empty.
  _backImage->SetEnabled(true);
}

}  // namespace zr
