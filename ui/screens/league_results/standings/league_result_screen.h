#pragma once

#include "platform/core/json.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "ui/screens/league_results/standings/league_race_report.h"
#include "ui/screens/league_results/standings/league_result_views.h"
#include "ui/screens/loading/bg_screen.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

// What the two league results share. They open while others may still be racing and repaint when somebody finishes,
// one repaint at a time. Next leads to the reward screen.
template <class T>
class LeagueResultScreen : public RaceResultScreen<T> {
 public:
  static void Open() {
    ScreenController::Instance().GetScreen<T>()->StopAllRoutines();
    BgScreen::OpenBeforeShowScreen<T>();
    T::OpenAsync({}, true, true);
  }

  void OnNext() {
    if (!Bottom().EnableNextButton()) return;
    Bottom().SetEnableNextButton(false);
    _report.Send();
  }

  void OnParticipantReachedFinish(Participant& participant) {
    if (!participant.isNotPlayable) RequestRepaint();
  }

  Routine RepaintAsync() override {
    const Ref<LeagueResultScreen> self = this;
    Bottom().Init([this] { OnNext(); });
    _canRepaint = false;
    co_await Repaint();
    if (self) _canRepaint = true;
  }

  // The screen becomes active only after its first paint, so it has missed whoever finished during that.
  void OnEnabled() override {
    RaceResultScreen<T>::OnEnabled();
    RaceEndController::onParticipantReachedFinish.Add(this, &LeagueResultScreen::OnParticipantReachedFinish);
    UNetwork::onStopClient.Add(this, &LeagueResultScreen::RequestRepaint);  // nobody else will finish
    _report.onFailed = [this] { Bottom().SetEnableNextButton(true); };
    Bottom().SetEnableNextButton(true);
    _canRepaint = true;
    RequestRepaint();
  }

  void OnDisabled() override {
    RaceResultScreen<T>::OnDisabled();
    RaceEndController::onParticipantReachedFinish.Remove(this,
                                                         &LeagueResultScreen::OnParticipantReachedFinish);
    UNetwork::onStopClient.Remove(this, &LeagueResultScreen::RequestRepaint);
    _report.Cancel();
  }

 protected:
  virtual Routine Repaint() = 0;  // the screen may be destroyed while it waits
  virtual LeagueTeamBottomView& Bottom() const = 0;

  static Json RowsToJson(const LeagueResultRows& rows) {
    Json::Array list;
    for (const auto& row : rows)
      list.push_back(Json::Object{{"place", row.place},
                                  {"name", row.name},
                                  {"pts", row.pts},
                                  {"time", row.time},
                                  {"rank", row.rank},
                                  {"car", ToText(row.car)},
                                  {"isPlayer", row.isPlayer},
                                  {"isRaceEnded", row.isRaceEnded},
                                  {"isMvp", row.isMvp}});
    return list;
  }

  LeagueRaceReport _report;

 private:
  void OnBackKey() override { OnNext(); }

  void RequestRepaint() {
    _needRepaint = true;
    if (_canRepaint) this->StartRoutine(RepaintWhileNeeded());
  }

  Routine RepaintWhileNeeded() {
    _canRepaint = false;
    co_await NextFrame();  // by then the finish has been booked, and those of the same step too
    while (std::exchange(_needRepaint, false)) co_await Repaint();
    _canRepaint = true;
  }

  bool _canRepaint = true, _needRepaint = false;
};

}  // namespace zr
