/*
 * Works out the reward brackets of the weekly race and lists them, and also runs a plain notice
 * with one button. On a repaint the helper turns today's race, the player's place and the size of
 * the leader board into rows, which the view draws from a pool. OnShow has to come before that, as
 * it hands the helper its texts and sets up the pool.
 */
#include "ui/screens/challenges/weekly/rank_rewards_screens.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/localization/label_localizator.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "schema/find_record.h"
#include "schema/types/challenges.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/challenges/weekly/weekly_challenge_cells.h"

namespace zr {

template struct Registered<RankRewardsInfoItemView>;
template struct Registered<RankRewardsInfoView>;
template struct Registered<RankRewardsInfoScreen>;
template struct Registered<WeeklyChallengeRankRewardsPopupView>;
template struct Registered<WeeklyChallengeRankRewardsPopup>;

// --- the brackets ---

void RankRewardsInfoViewModelHelper::Update(RankRewardsInfoViewModel& model) const {
  const WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  const GameEventPtr& race = challenge.TodayRace();
  // Without a race today the list is emptied, so no rows from an earlier update linger.
  if (!race) return model.items.clear();
  SetRankRewardItemModels(*race->EventPrefab(), challenge.GetPlayerLeaderboardPosition(),
                          challenge.GetLeaderboardPlayersCount(), model);
}

void RankRewardsInfoViewModelHelper::SetRankRewardItemModels(const schema::TGameEventPrefab& race, int place,
                                                             int leaderboardSize,
                                                             RankRewardsInfoViewModel& model) const {
  // An id without a record still gives a row, only with no rewards. isPlayer chooses the wording
  // as well as the mark.
  const auto addRow = [&](const WeeklyChallengeScreenLocalization::PlaceText& text, int limit,
                          const std::string& rewardsId, bool isPlayer) {
    const auto set = FindRecord(RemotePrefabsManager::Prefabs().weeklyChallengeRankRewards,
                                &schema::TWeeklyChallengeRankRewards::id, rewardsId);
    model.items.push_back(
        {Format(Localize(text.GetText(isPlayer)), limit), set ? *set->rewards : ItemList(), isPlayer});
  };
  // Each number is the upper end of a bracket that starts just after the one before: places 1, 2,
  // 100 mean 1st, 2nd, and 3rd to 100th. Place 3 is marked in the last, as 2 < 3 <= 100. The first
  // bracket relies on At giving 0 for index -1, which also keeps place 0 unmarked.
  const std::vector<int32_t>&places = race.placeAbs, &percentages = race.placePercent;
  model.items.clear();

  // A bracket of several places is never named after one of them.
  for (int i = 0; i < std::ssize(places); i++)
    addRow(places[i] == i + 1 ? _localization->AbsolutePlace(i + 1) : _localization->finishInTop, places[i],
           At(*race.weeklyChallengeRankAbsRewardIds, i), At(places, i - 1) < place && place <= places[i]);

  // Guards the division below; an empty leader board has no percentages, so just the places are
  // listed.
  if (leaderboardSize <= 0) return;
  // Starting with 100.0 keeps the division in floating point: place 3 of 1000 gives 0.3 and not 0.
  const double percentile = 100.0 * place / leaderboardSize;
  // Places win over percentages, so that the player is marked once. Place 2 of 1000 also lies
  // within the top 10%, but only its row for 2nd place is marked.
  const bool isBeyondPlaces = place > (places.empty() ? 0 : places.back());
  for (int i = 0; i < std::ssize(percentages); i++)
    if (percentile <= percentages[i])
      addRow(_localization->beInTopPercent, percentages[i], At(*race.weeklyChallengeRankPercentRewardIds, i),
             isBeyondPlaces && At(percentages, i - 1) < percentile);
}

void RankRewardsInfoItemView::Repaint(const RankRewardsInfoViewModel::RankRewardsInfoItemViewModel& item) {
  _titleLabel->text = Localize(item.title);
  _backImage->color = item.isPlayer ? _playerColor : _defaultColor;
  RepaintRewardLabels(_rewardsLabels, item.rewards);
}

void RankRewardsInfoItemView::Describe(FieldTable& table) {
  using T = RankRewardsInfoItemView;
  table.Field("titleLabel", &T::_titleLabel)
      .Field("rewardsLabels", &T::_rewardsLabels)
      .Field("backImage", &T::_backImage);
  table.Field("defaultColor", &T::_defaultColor).Field("playerColor", &T::_playerColor);
}

void RankRewardsInfoView::Init(const std::function<void()>& onClose) {
  UIHelper::SetAction(_closeBtns, this, onClose);
  InitPoolOnce(_itemsPool, _itemPrefab);
}

void RankRewardsInfoView::Repaint(const RankRewardsInfoViewModel& model) {
  RepaintRows(_itemsPool, _itemPrefab->Object().Parent(), model.items);
}

void RankRewardsInfoView::Describe(FieldTable& table) {
  table.Field("closeBtns", &RankRewardsInfoView::_closeBtns)
      .Field("itemPrefab", &RankRewardsInfoView::_itemPrefab);
}

void RankRewardsInfoScreen::OnShow() {
  _view->Init(&Hide);
  // The helper reads its texts through this pointer for each row, so it must be set before the
  // first repaint.
  _viewModelHelper.Init(_localization);
}

Routine RankRewardsInfoScreen::RepaintAsync() {
  _viewModelHelper.Update(_viewModel);
  _view->Repaint(_viewModel);
  co_return;
}

void RankRewardsInfoScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &RankRewardsInfoScreen::_view)
      .Field("localization", &RankRewardsInfoScreen::_localization);
}

// --- the notice ---

void WeeklyChallengeRankRewardsPopupView::Init(std::function<void()> onOk) {
  // The exchange returns the old flag while setting it, so the button is bound once and further
  // calls drop their onOk.
  if (!std::exchange(_isInitialized, true)) UIHelper::SetAction(_btnOk, this, std::move(onOk));
}

void WeeklyChallengeRankRewardsPopupView::Repaint() { _debugText->text.clear(); }

void WeeklyChallengeRankRewardsPopupView::Describe(FieldTable& table) {
  using T = WeeklyChallengeRankRewardsPopupView;
  table.Field("btnOk", &T::_btnOk).Field("debugText", &T::_debugText);
}

void WeeklyChallengeRankRewardsPopup::OnShow() { _view->Init(&Hide); }

void WeeklyChallengeRankRewardsPopup::OnDisabled() {
  // Lets the next OnShow bind the button again; without it, Init would do nothing then.
  if (_view) _view->ResetView();
}

Routine WeeklyChallengeRankRewardsPopup::RepaintAsync() {
  _view->Repaint();
  co_return;
}

void WeeklyChallengeRankRewardsPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &WeeklyChallengeRankRewardsPopup::_view);
}

}  // namespace zr
