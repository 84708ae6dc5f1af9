/*
 * Drives three in-race warnings: a bad connection to the server, driving the wrong way, and a
 * panel that goes away once the player has a car. The first two poll on a timer and add up the
 * time spent in the bad state, so a brief lapse shows nothing, and one good check sets that sum
 * back to zero. They start animator clips, which in turn switch the holder on and off.
 */
#include "ui/hud/gauges/warnings.h"

#include "foundation/scenes/destroy_for_server.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/upward.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"
#include "race/upward/network/race_server_link.h"
#include "services/events/race/connection_events.h"

namespace zr {

template struct Registered<HUDWrongConnection>;
template struct Registered<HUDWrongDirection>;
template struct Registered<HUDWarning>;

void HUDWrongConnection::OnCreated() { DestroyForServer(*this); }

void HUDWrongConnection::OnEnabled() {
  _isEnable = false;
  holder->SetActive(false);  // the animator has begun anew and no longer knows that it shows the warning
  animator->SetTrigger("hide");
}

void HUDWrongConnection::OnFrame() {
  if (!UNetwork::IsConnected() ||
      (_timer += Time::Delta()) <= GameplaySettings::NetworkSettings().timeUpdateWrongPing)
    return;
  _timer = 0;
  Sample();
}

void HUDWrongConnection::Sample() {
  const RaceNetworkSettings& settings = GameplaySettings::NetworkSettings();
  const RaceServerLink& server = Upward<RaceServerLink>::Get();
  const int ping = server.RoundTripTime(), lost = server.LostIncomingPackets();
  const bool isSlow = ping >= settings.wrongPingLimit;
  // The exchange stands first so that the stored count is renewed on every sample, even a slow
  // one. Losses are judged by growth since the last sample, not by the total.
  if (std::exchange(_lastCountIncomingPackage, lost) >= lost && !isSlow &&
      server.LostOutgoingPercent() <= 0) {
    _showDelayTimer = 0;
    if (std::exchange(_isEnable, false)) animator->SetTrigger("hide");
    return;
  }
  _showDelayTimer += settings.timeUpdateWrongPing;
  // The flag is set only once the delay has passed, and a flag already set ends the call, so one
  // bad spell triggers the clip and the ping report once.
  if (_showDelayTimer <= showDelay || std::exchange(_isEnable, true)) return;
  animator->SetTrigger("show");  // brings up the holder, and puts it back when it ends
  if (isSlow) AnalyticEventPingIssue::PingIssue(ping);
}

void HUDWrongDirection::OnFrame() {
  if ((_timer += Time::Delta()) < updateDelay) return;
  _timer = 0;
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  if (car->IsWrongDirection() && !car->IsDestroy()) {
    // With the defaults, four bad checks sum to 1.0, which isn't above showDelay; the fifth, at
    // 1.25, starts the clip.
    if ((_showDelayTimer += updateDelay) > showDelay && !holder->IsActive()) animator->Play("WrogWay_show");
    return;
  }
  _showDelayTimer = 0;
  // The holder stays active while the hide clip runs, so without the state check each poll would
  // restart that clip.
  if (holder->IsActive() && !animator->IsInState("WrogWay_hide")) animator->Play("WrogWay_hide");
}

void HUDWarning::OnFrame() {
  if (PlayerContext::Car()) warningRoot->SetActive(false);
}

void HUDWrongConnection::Describe(FieldTable& table) {
  table.Field("showDelay", &HUDWrongConnection::showDelay);
  table.Field("holder", &HUDWrongConnection::holder);
  table.Field("animator", &HUDWrongConnection::animator);
}

void HUDWrongDirection::Describe(FieldTable& table) {
  table.Field("showDelay", &HUDWrongDirection::showDelay);
  table.Field("updateDelay", &HUDWrongDirection::updateDelay);
  table.Field("holder", &HUDWrongDirection::holder);
  table.Field("animator", &HUDWrongDirection::animator);
}

void HUDWarning::Describe(FieldTable& table) { table.Field("warningRoot", &HUDWarning::warningRoot); }

}  // namespace zr
