/*
 * Queues granted rewards and shows them one request at a time. Open either settles a request at
 * once, with a toast or nothing at all, or appends it and lets ShowNext open the page. The view
 * then calls Proceed for each step and Collect at the end, which removes the request, calls its
 * owner back and moves on to the next. What is painted is derived anew from the first request, the
 * reward index and the totals after an ad, so a change to these needs only a repaint.
 */
#include "ui/screens/rewards/rewards_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/rewards/rewards_screen_view.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<RewardsScreen>;

// Opens the screen for the layers below.
class RewardScreenOpener : public SingletonDontdestroy<RewardScreenOpener>, public RewardScreens {
 public:
  void Open(Request request) override { RewardsScreen::Open(std::move(request)); }
  void Init() override {
    SingletonDontdestroy::Init();
    // Only the copy that became the singleton offers itself, so a second one can't take its place.
    if (Instance().Get() == this) Upward<RewardScreens>::Offer(this);
  }
};
template struct Registered<RewardScreenOpener>;

namespace {

void FlyToTopBar(const std::string& id, int count, SceneObject& start) {
  // Only known currencies fly; for other ids, such as parts, nothing is launched.
  if (const auto currency = CurrencyNameToType::GetTypeByName(id))
    ItemMovementLauncher::Launch(ScreenController::Instance().Top(), start, *currency, count, {});
}

}  // namespace

// Everything is decided before anything is launched, so after a false the caller can still open
// the page without having shown the rewards twice.
bool RewardsScreen::ShowInPassing(const Request& request) {
  constexpr size_t mostInToast = 4;
  // How far a bonus still is fits into the toast.
  const bool leadsToBonus = request.rewardType == RewardScreens::RewardType::Congrats &&
                            !request.desc.additionalCurrencyReward.empty();
  // An offered ad, rewards shown one by one or an extra text need the page. The one text that a
  // toast can carry is that of a congratulation that leads to a bonus.
  const bool isPlain = !request.onAdSuccessShown && !request.desc.onlyFirstStep &&
                       (request.desc.additionalText.empty() || leadsToBonus);
  const auto items = DropItemsInfo::GetItemsFromDrop(request.rewards);
  const auto typeOf = [](const auto& item) { return DropItemsInfo::GetDropItemType(item.first); };
  const auto isSmall = [&](const auto& item) {
    return Contains({DropType::Currency, DropType::UpgradePart}, typeOf(item));
  };
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  // Four currencies pass and five don't, and a single car is enough to ask for the page.
  if (!isPlain || !top || items.size() > mostInToast || !std::ranges::all_of(items, isSmall)) return false;

  std::string note;
  for (const auto& item : items) {
    const auto& [id, count] = item;
    note += note.empty() ? "+ " : "   ";
    note += "<nobr>";  // an icon stays beside its number
    if (typeOf(item) == DropType::UpgradePart)
      note += UIFontSprite::UpgradePartString(id, count);
    else if (CurrencyNameToType::GetTypeByName(id))
      note += UIFontSprite::CurrencyString(id, count);
    else  // the money of an event
      note += UIFontSprite::GetGESpriteTag(ToLower(id)) + " " + UIColor::GetOswaldString(AmountText(count));
    note += "</nobr>";
    FlyToTopBar(id, count, top->Object());
  }
  if (leadsToBonus) note += "   " + request.desc.additionalText;
  if (!request.reason.empty()) note = request.reason + "\n" + note;
  // Rewards announced elsewhere still fly to the top bar, but get no second message.
  if (!request.isAnnounced) NotificationService::Instance()->ShowNews(note);
  return true;
}

Ref<RewardsScreen> RewardsScreen::Open(Request request) {
  // Only a request that arrives empty is logged. One that the car filter empties is normal and
  // just calls back.
  if (request.rewards.empty()) LogError("RewardsScreen: Can't open for empty rewards.");
  if (request.filterCars) request.rewards = RewardsManager::FilterCars(request.rewards);
  if (request.rewards.empty() || ShowInPassing(request)) {
    if (request.onCollect) request.onCollect();
    return {};
  }
  const Ref<RewardsScreen> screen = ScreenController::Instance().GetScreen<RewardsScreen>();
  // While the page is open the request only waits here, so the returned screen may still be
  // showing an earlier one.
  screen->_requests.push_back(std::move(request));
  screen->ShowNext();
  return screen;
}

// Does nothing while the page is open, which makes it harmless to call after each new request and
// each collection. The index and the ad's totals are reset so that the next request doesn't start
// with those of the last.
void RewardsScreen::ShowNext() {
  if (_requests.empty() || InStack()) return;
  ++_opening;
  _rewardIndex = 0;
  _adRewards.reset();
  _view->ResetView();
  OpenAsync();
}

IScreenEntityViewModel* RewardsScreen::GetViewModel() {
  // With the queue empty the last model stays as it was.
  if (_requests.empty()) return &_model;
  const Request& request = _requests.front();
  _model.rewardType = request.rewardType;
  _model.rewards = request.rewards;
  _model.title = request.rewardType == RewardType::Events ? _titleYouReceiveText : _titleCongratulationsText;
  _model.description = _descriptionText;
  _model.rewardIndex = _rewardIndex;
  // Two rewards shown one by one take the indexes 0 and 1, and index 2 brings the summary of both.
  _model.showOpeningState = request.desc.onlyFirstStep && _rewardIndex < std::ssize(request.rewards);
  _model.descriptionByGoalIdx = request.goals;
  // There may be fewer goals than rewards. Filling up with empty texts gives each reward an entry
  // at its own index.
  _model.descriptionByGoalIdx.resize(request.rewards.size());
  _model.isAdSuccessShown = _adRewards.has_value();
  _model.adRewards = _adRewards;
  _model.additionalText = request.desc.additionalText;
  _model.additionalCurrencyReward = request.desc.additionalCurrencyReward;
  return &_model;
}

Routine RewardsScreen::RepaintAsync() {
  const Ref<RewardsScreen> self = this;  // the ad service may call back after a change of scenes
  // Input is off while the ad runs and comes back when it has been shown, whatever its result.
  _view->Init([this] { Proceed(); }, {.onAdShow = [this] { SetAcceptInput(false); },
                                      .onAdShown =
                                          [self](const AdVideoResult&) {
                                            if (self) self->SetAcceptInput(true);
                                          },
                                      .onAdSuccessShown =
                                          [self](AdsManager::Done done) {
                                            // The ad service waits for an answer, so it gets one
                                            // even when the screen is gone.
                                            self ? self->OnAdSuccessShown(std::move(done)) : done(nullptr);
                                          },
                                      .onAdCancel = [this] { Collect(); }});
  GetViewModel();
  _view->Repaint(_model);
  co_return;
}

void RewardsScreen::Proceed() {
  if (_model.rewards.size() == 1) return Collect();  // the summary would show the same card again
  ++_rewardIndex;
  StartRepaintAsync();
}

void RewardsScreen::Collect() {
  // A second tap finds the page hidden or the queue empty, and can't collect the next request by
  // mistake.
  if (_requests.empty() || !InStack()) return;
  // Copied out, because the request is removed before the call. The callback may then open further
  // rewards without finding this one still in the queue.
  const std::function<void()> onCollect = _requests.front().onCollect;
  _requests.pop_front();
  const Ref<RewardsScreen> self = this;
  // Asked before hiding, while the view still has its cells to start the flights from.
  const std::vector<UIRewardItemInfo> shown = _view->ShownRewards();
  Hide();
  for (const auto& [record, cell] : shown)
    if (cell) FlyToTopBar(record->id, record->count, cell->Object());
  if (onCollect) onCollect();
  // The callback may have ended the screen, for example by changing the scene.
  if (self) ShowNext();
}

void RewardsScreen::OnAdSuccessShown(AdsManager::Done done) {
  if (_requests.empty() || !_requests.front().onAdSuccessShown) return done(nullptr);
  const auto onExtra = [self = Ref(this), opening = _opening](const ItemList& extra) {
    // A reply to opening 3 that arrives while opening 4 is shown is dropped, as it would add its
    // extra to the wrong rewards.
    if (!self || self->_opening != opening || self->_requests.empty()) return;
    // The totals include what was granted before: 350 gears and an extra 700 are shown as 1050.
    self->_adRewards = DropItemsInfo::AddAllRewards({self->_requests.front().rewards, extra});
    self->StartRepaintAsync();
  };
  _requests.front().onAdSuccessShown(onExtra, std::move(done));
}

void RewardsScreen::OnHide() {
  // The flag is cleared as it is read, so hiding a page that was never shown, or hiding it twice,
  // opens no box.
  if (std::exchange(_isShown, false)) Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
}

// Reports back without hiding, so the key can't skip the collection and its callback.
void RewardsScreen::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

void RewardsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &RewardsScreen::_view);
  table.Field("titleCongratulationsText", &RewardsScreen::_titleCongratulationsText);
  table.Field("titleYouReceiveText", &RewardsScreen::_titleYouReceiveText);
  table.Field("descriptionText", &RewardsScreen::_descriptionText);
}

}  // namespace zr
