/*
 * Paints the two bars of the league reward screen, one for the trophy result and one for a single
 * offer below it. Both get the race's numbers from their caller and keep nothing between calls, so
 * they can be repainted at will; the total and the league's name are read from LeagueManager at
 * each paint. Reapint picks one state in a fixed order: hidden, trophy road, empty, wait for
 * attempts, or buy back.
 */
#include "ui/screens/league_results/reward/league_reward_bars.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/types/leagues.h"
#include "schema/types/leagues_calls.h"
#include "server/rules/currencies.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"

namespace zr {

template struct Registered<LeaguesRewardScreenV2Header>;
template struct Registered<LeagueRewardScreenBottom>;

// A missing label or background stops the whole paint, while the effect is optional. The plus sign
// is added by hand, since to_string writes only the minus: 12 gives "+12", -7 gives "-7", and 0
// gives "0" on the positive colour.
void LeaguesRewardScreenV2Header::Repaint(int delta, bool recoverTrophies) {
  if (!_backImage || !_trophiesLabel || !_trophiesMainLabel || !_leagueNameLabel) return;
  SetActiveSafe(_effect, recoverTrophies);
  _backImage->color = delta < 0 ? _negativeColor : _positiveColor;
  _trophiesLabel->text = Format(Localize(_trophiesLabelText), (delta > 0 ? "+" : "") + std::to_string(delta));
  const int trophies = CapAmount(LeagueManager::Instance()->LeagueStatus()->trophies);
  _trophiesMainLabel->text =
      Format(Localize(_trophiesMainText), UIColor::GetColoredOswaldString(UIColor::White, trophies));
  const LeaguePtr league = LeagueManager::CurrentLeague();
  // Without a current league the label is emptied, so a name from an earlier paint can't remain.
  _leagueNameLabel->text = league ? Localize(league->leagueName) : "";
}

void LeaguesRewardScreenV2Header::Describe(FieldTable& table) {
  table.Field("backImage", &LeaguesRewardScreenV2Header::_backImage);
  table.Field("trophiesLabel", &LeaguesRewardScreenV2Header::_trophiesLabel);
  table.Field("positiveColor", &LeaguesRewardScreenV2Header::_positiveColor);
  table.Field("negativeColor", &LeaguesRewardScreenV2Header::_negativeColor);
  table.Field("trophiesMainLabel", &LeaguesRewardScreenV2Header::_trophiesMainLabel);
  table.Field("leagueNameLabel", &LeaguesRewardScreenV2Header::_leagueNameLabel);
  table.Field("effect", &LeaguesRewardScreenV2Header::_effect, "none");
  table.Field("trophiesLabelText", &LeaguesRewardScreenV2Header::_trophiesLabelText);
  table.Field("trophiesMainText", &LeaguesRewardScreenV2Header::_trophiesMainText);
}

// The trophy road wins over lost trophies when both are given. (false, 0, false) hides the bar,
// (true, 30, false) offers 30 trophies back while attempts remain, and (false, 30, true) points to
// the road.
void LeagueRewardScreenBottom::Reapint(bool canShowAd, int recoverCount, bool gotoProfile) {
  constexpr AdsManager::ShowFor insurance = AdsManager::ShowFor::TrophiesInsurance;
  Object().SetActive(recoverCount > 0 || gotoProfile);
  if (!Object().IsActive()) return;
  // All three are switched off first, so each way out below has to switch on only what it shows.
  SetActiveSafe(std::vector<Ref<Component>>{_btnAdd, _infoLabel, _watchAdBtn}, false);
  _btnAdd->interactable = true;
  // It tells when there are attempts again. If that happens meanwhile, it leads where the add button does.
  _watchAdBtn->Init(insurance, {}, [this] { _btnAdd->onClick.SafetyInvoke(); });

  if (gotoProfile) return ShowOffer(_toTrophyRoadText, _addButtonTrophyRoadText);
  if (!canShowAd) return;
  // The add button stays hidden here, yet its click handler is still what the callback given to
  // Init runs.
  if (AdsManager::GetRemainingAttempts(insurance) < 1) return SetActiveSafe(_watchAdBtn, true);
  ShowOffer(Format(Localize(_trophyRecoverText), recoverCount), _addButtonShowmeText);
}

void LeagueRewardScreenBottom::ShowOffer(const std::string& info, const std::string& caption) {
  SetActiveSafe(std::vector<Ref<Component>>{_btnAdd, _infoLabel, _btnAddlLabel}, true);
  _infoLabel->text = info;
  _btnAddlLabel->text = Localize(caption);
}

void LeagueRewardScreenBottom::Describe(FieldTable& table) {
  table.Field("btnAdd", &LeagueRewardScreenBottom::_btnAdd);
  table.Field("watchAdBtn", &LeagueRewardScreenBottom::_watchAdBtn);
  table.Field("btnAddlLabel", &LeagueRewardScreenBottom::_btnAddlLabel);
  table.Field("infoLabel", &LeagueRewardScreenBottom::_infoLabel);
  table.Field("trophyRecoverText", &LeagueRewardScreenBottom::_trophyRecoverText);
  table.Field("toTrophyRoadText", &LeagueRewardScreenBottom::_toTrophyRoadText);
  table.Field("addButtonShowmeText", &LeagueRewardScreenBottom::_addButtonShowmeText);
  table.Field("addButtonTrophyRoadText", &LeagueRewardScreenBottom::_addButtonTrophyRoadText);
}

}  // namespace zr
