/*
 * Paints the rewards block of a race popup: a title, a line with the tries left or the wait for
 * new ones, and the list of drops. RewardsView::Repaint sets title and countdown, then hands the
 * rewards to DropRewardList, which draws those inside the bonus range from a separate set of
 * prototypes. OnFrame counts the wait down and calls the callback given to Init when it runs out.
 * ResetView must come before another Init is accepted.
 */
#include "ui/screens/campaign/race_info/race_info_rewards_view.h"

#include <algorithm>

#include "foundation/time/calendar.h"
#include "platform/core/time.h"
#include "ui/widgets/reward_cells/framed_rewards.h"

namespace zr {

template struct Registered<UICampaignRaceInfoPopUp::DropRewardList>;
template struct Registered<UICampaignRaceInfoPopUp::RewardsView>;

namespace UICampaignRaceInfoPopUp {

void DropRewardList::Init() {
  UIDropRewardList::Init();
  _uiBonusDropRewardListProtos.Init();
}

void DropRewardList::RepaintReward(const ItemList& rewards, const BonusRewardsData& bonusPackData) {
  // Stored before the base list is drawn, since RepaintOneReward takes the bonus range from it.
  _bonusPackData = bonusPackData;
  RepaintReward(rewards, false, false);
}

const BaseUIRewardListProtos& DropRewardList::GetCurrentUiRewardListProtos() const {
  return _isBonusCell ? _uiBonusDropRewardListProtos : UIDropRewardList::GetCurrentUiRewardListProtos();
}

Ref<BaseUIReward> DropRewardList::RepaintOneReward(const DropRewardItemData* record, int index) {
  // Both ends belong to the range: with 2 and 4, cells 2, 3 and 4 are bonus cells and 5 is a plain
  // one. With both at the default -1, an index from 0 up goes to the base class.
  if (index < _bonusPackData.startIdx || index > _bonusPackData.endIdx)
    return UIDropRewardList::RepaintOneReward(record, index);

  // Up only while this cell is made, so that GetCurrentUiRewardListProtos gives the bonus set here
  // and the usual set for the next plain cell.
  _isBonusCell = true;
  const Ref<UIBonusDropReward> cell = InstantiateUIReward<UIBonusDropReward>(record);
  _isBonusCell = false;

  // Entries are matched by position in the whole list, not within the bonus range; a cell without
  // an entry gets 0.
  const auto bonus = std::ranges::find(_bonusPackData.allRewardData, index, &BonusRewardData::idx);
  const int remaining = bonus == _bonusPackData.allRewardData.end() ? 0 : bonus->bonusRemainCount;
  if (cell) cell->Set(*record, _bonusPackData.offerType, _bonusPackData.isPurchased, remaining);
  return cell;
}

void DropRewardList::Describe(FieldTable& table) {
  UIDropRewardList::Describe(table);
  table.Field("uiBonusDropRewardListProtos", &DropRewardList::_uiBonusDropRewardListProtos);
}

void RewardsView::Init(std::function<void()> onTodayTriesRefreshTimerElapsed) {
  if (!std::exchange(_isInitialized, true))
    _onTodayTriesRefreshTimerElapsed = std::move(onTodayTriesRefreshTimerElapsed);
}

void RewardsView::ResetTries() {
  _todayTriesLeftCount = 0;
  _todayTriesRefreshTimeSpan = {};
  _timer = 0;
}

void RewardsView::ResetView() {
  ResetTries();
  _onTodayTriesRefreshTimerElapsed = {};
  _isInitialized = false;
}

void RewardsView::Repaint(const RewardsViewModel& model) {
  RepaintTitle(model);
  _uiRewardList->RepaintReward(model.rewards, model.bonusRewardsData);
}

void RewardsView::RepaintTitle(const RewardsViewModel& model) {
  SetActiveSafe(_titleInfoLabel, model.isMainRaceMayDrop);
  ResetTries();
  // A first completion wins over a possible drop when both are set, while the info line depends on
  // the drop alone.
  _titleLabel->text = Localize(model.isMainRaceFirstCompletion ? _titleLabelFirstCompletionRewardText
                               : model.isMainRaceMayDrop       ? _titleLabelMayDropText
                                                               : _titleLabelRewardText);
  if (!model.isMainRaceMayDrop) return;

  _todayTriesLeftCount = model.todayTriesLeftCount;
  // A moment already past gives 0, which RepaintTries takes as tries being available and OnFrame
  // as nothing to count.
  _todayTriesRefreshTimeSpan = std::max(model.todayTriesRefreshTicks - UnbiasedTime::Now(), TimeSpan(0));
  RepaintTries();
}

void RewardsView::RepaintTries() {
  const bool isWaiting = _todayTriesRefreshTimeSpan > TimeSpan(0);
  _titleInfoLabel->format =
      isWaiting ? _titleInfoLabelTodayTriesRefreshFormatText : _titleInfoLabelTodayTriesFormatText;
  _titleInfoLabel->SetText(isWaiting ? GetLongTimerText(_todayTriesRefreshTimeSpan)
                                     : std::to_string(_todayTriesLeftCount));
}

void RewardsView::OnFrame() {
  if (!_titleInfoLabel->Object().IsActiveInHierarchy() || _todayTriesRefreshTimeSpan <= TimeSpan(0)) return;
  _timer += Time::Delta();
  // At most one second goes per frame and the remainder is kept: 0.75 plus a frame of 0.5 makes
  // 1.25, so 0.25 stays for the next second.
  if (_timer <= 1) return;

  _timer -= 1;
  _todayTriesRefreshTimeSpan -= std::chrono::seconds(1);
  // Once the span is at 0, the early return above stops further ticks, so a countdown calls back
  // once.
  _todayTriesRefreshTimeSpan > TimeSpan(0) ? RepaintTries() : OnTodayTriesRefreshTimerElapsed();
}

void RewardsView::OnTodayTriesRefreshTimerElapsed() {
  if (_onTodayTriesRefreshTimerElapsed) _onTodayTriesRefreshTimerElapsed();
}

void RewardsView::Describe(FieldTable& table) {
  using Self = RewardsView;
  table.Field("titleLabel", &Self::_titleLabel).Field("titleLabelRewardText", &Self::_titleLabelRewardText);
  table.Field("titleLabelFirstCompletionRewardText", &Self::_titleLabelFirstCompletionRewardText);
  table.Field("titleLabelMayDropText", &Self::_titleLabelMayDropText)
      .Field("titleInfoLabel", &Self::_titleInfoLabel);
  table.Field("titleInfoLabelTodayTriesFormatText", &Self::_titleInfoLabelTodayTriesFormatText);
  table.Field("titleInfoLabelTodayTriesRefreshFormatText", &Self::_titleInfoLabelTodayTriesRefreshFormatText);
  table.Field("uiRewardList", &Self::_uiRewardList);
}

}  // namespace UICampaignRaceInfoPopUp
}  // namespace zr
