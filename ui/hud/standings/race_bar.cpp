/*
 * Places racers on a bar according to the share of the track they have covered. OnCreated pairs
 * each participant with a marker, reusing the player's view and copying the prototype for the
 * others. Repaint then gives the markers their targets and fills the bar up to the player, jumping
 * there when the bar is enabled and gliding in ordinary frames. A racer who finishes or disappears
 * is removed from the list for good.
 */
#include "ui/hud/standings/race_bar.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDRaceBarPlayerView>;
template struct Registered<HUDRaceBar>;

static constexpr float raceBarGlide = 0.02f;  // share of the remaining way in each frame

void HUDRaceBarPlayerView::Setup(MarkerType type) {
  // Begins at the place the marker already has; otherwise OnFrame would pull it towards 0 until
  // the first SetPosition.
  _desiredPosition = Get<AnchoredRect>()->anchoredPosition.x;
  // The player's marker keeps the colours it has and needs no entry in settings.
  if (type == MarkerType::None) return;
  const Settings* look = FindEntry(settings, &Settings::type, type);
  if (!look) return LogError("settings not found");
  outline->color = look->outlineColor;
  content->color = look->contentColor;
}

void HUDRaceBarPlayerView::SetPosition(float x, bool atOnce) {
  // The target is set in both cases, so that after a jump OnFrame has nothing left to glide back
  // to.
  _desiredPosition = x;
  if (atOnce) Get<AnchoredRect>()->anchoredPosition.x = x;
}

void HUDRaceBarPlayerView::OnFrame() {
  float& x = Get<AnchoredRect>()->anchoredPosition.x;
  // From 0 towards 100 the marker moves to 2, then to 3.96, slowing down as it gets closer.
  x = Lerp(x, _desiredPosition, raceBarGlide);
}

static bool IsAlly(const Participant& racer) {
  // A team number of 0 or less counts as no team, and outside team races nobody is an ally.
  return RaceEndController::IsTeamRace() && racer.team > 0 && IsPlayersTeam(racer.team);
}

void HUDRaceBar::OnCreated() {
  using enum HUDRaceBarPlayerView::MarkerType;
  for (const auto& player : TeamCompetitionManager::Instance()->Players()) {
    Participant& racer = *player->participant;
    const bool isPlayer = PlayerContext::IsPlayer(racer);
    const Ref<HUDRaceBarPlayerView> view =
        isPlayer ? playerView : Copy(botViewPrototype, botViewPrototype->Object().Parent());
    view->Setup(isPlayer                           ? None
                : !RaceEndController::IsTeamRace() ? Opponent
                : IsAlly(racer)                    ? TeamAlly
                                                   : TeamEnemy);
    _viewOverParticipant.push_back({racer, view});
  }
  // The prototype is just a pattern for the copies and takes no place on the bar itself.
  SetActiveSafe(botViewPrototype, false);
}

void HUDRaceBar::Repaint(bool atOnce) {
  const float width = fill->Area().Size().x;
  // The way runs from the left edge of the fill to the finish mark, which needn't be at the fill's
  // right edge. A fill 400 wide centred at 0 starts at -200; with the finish at 180, a racer at 50
  // percent stands at -10.
  const float start = fill->Area().anchoredPosition.x - width / 2, end = finish->Area().anchoredPosition.x;
  // The predicate also does the painting, so one pass updates the markers and drops those that are
  // done. The finish is coloured as its first-placed racer leaves the list.
  std::erase_if(_viewOverParticipant, [&](const Marker& marker) {
    const Ref<Participant> racer = marker.participant;
    if (!racer || racer->isRaceEnded) {
      if (racer && racer->positionOnFinish == 1)
        finish->color = IsAlly(*racer) ? colorFinishAlly : colorFinishEnemy;
      SetActiveSafe(marker.view, false);
      return true;
    }
    const float progress = CoveredPercent(*racer) / 100;
    marker.view->SetPosition(Lerp(start, end, progress), atOnce);
    // The amount is a share of the fill's own width, hence the conversion: in the example above
    // 0.5 * 380 / 400 = 0.475, or 190 units from the left edge, which is -10 again. Using the
    // markers' glide share keeps the edge close to the player's marker.
    if (marker.view == playerView)
      fill->fillAmount = Lerp(fill->fillAmount, progress * (end - start) / width, atOnce ? 1 : raceBarGlide);
    return false;
  });
}

void HUDRaceBarPlayerView::Settings::Describe(FieldTable& table) {
  table.Field("type", &Settings::type);
  table.Field("outlineColor", &Settings::outlineColor);
  table.Field("contentColor", &Settings::contentColor);
}

void HUDRaceBarPlayerView::Describe(FieldTable& table) {
  table.Field("outline", &HUDRaceBarPlayerView::outline);
  table.Field("content", &HUDRaceBarPlayerView::content);
  table.Field("settings", &HUDRaceBarPlayerView::settings);
}

void HUDRaceBar::Describe(FieldTable& table) {
  table.Field("playerView", &HUDRaceBar::playerView);
  table.Field("botViewPrototype", &HUDRaceBar::botViewPrototype);
  table.Field("fill", &HUDRaceBar::fill);
  table.Field("finish", &HUDRaceBar::finish);
  table.Field("colorFinishAlly", &HUDRaceBar::colorFinishAlly);
  table.Field("colorFinishEnemy", &HUDRaceBar::colorFinishEnemy);
}

}  // namespace zr
