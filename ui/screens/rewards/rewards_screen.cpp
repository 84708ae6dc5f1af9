#include "ui/screens/rewards/rewards_screen.h"

#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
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
    if (Instance().Get() == this) Upward<RewardScreens>::Offer(this);
  }
};
template struct Registered<RewardScreenOpener>;

namespace {

// The counters have the new balances already. They are set back by what then flies in.
void FlyToTopBar(const std::vector<UIRewardItemInfo>& rewards) {
  for (const auto& [record, cell] : rewards) {
    const auto currency = CurrencyNameToType::GetTypeByName(record->id);
    if (!currency || !cell) continue;
    ItemMovementLauncher::onItemReachDestination.SafetyInvoke(ItemMovementLauncher::GetCashString(*currency),
                                                              -record->count);
    ItemMovementLauncher::Launch(ScreenController::Instance().Top(), cell->Object(), *currency, record->count,
                                 {});
  }
}

}  // namespace

Ref<RewardsScreen> RewardsScreen::Open(Request request) {
  if (request.rewards.empty()) LogError("RewardsScreen: Can't open for empty rewards.");
  if (request.filterCars) request.rewards = RewardsManager::FilterCars(request.rewards);
  if (request.rewards.empty()) {
    if (request.onCollect) request.onCollect();
    return {};
  }
  const Ref<RewardsScreen> screen = ScreenController::Instance().GetScreen<RewardsScreen>();
  screen->_requests.push_back(std::move(request));
  screen->ShowNext();
  return screen;
}

void RewardsScreen::ShowNext() {
  if (_requests.empty() || InStack()) return;
  ++_opening;
  _rewardIndex = 0;
  _adRewards.reset();
  _view->ResetView();
  OpenAsync();
}

IScreenEntityViewModel* RewardsScreen::GetViewModel() {
  if (_requests.empty()) return &_model;
  const Request& request = _requests.front();
  _model.rewardType = request.rewardType;
  _model.rewards = request.rewards;
  _model.title = request.rewardType == RewardType::Events ? _titleYouReceiveText : _titleCongratulationsText;
  _model.description = _descriptionText;
  _model.rewardIndex = _rewardIndex;
  _model.showOpeningState = request.desc.onlyFirstStep && _rewardIndex < std::ssize(request.rewards);
  _model.descriptionByGoalIdx = request.goals;
  _model.descriptionByGoalIdx.resize(request.rewards.size());
  _model.isAdSuccessShown = _adRewards.has_value();
  _model.adRewards = _adRewards;
  _model.additionalText = request.desc.additionalText;
  _model.additionalCurrencyReward = request.desc.additionalCurrencyReward;
  return &_model;
}

Routine RewardsScreen::RepaintAsync() {
  const Ref<RewardsScreen> self = this;  // the ad service may call back after a change of scenes
  _view->Init([this] { Proceed(); }, {.onAdShow = [this] { SetAcceptInput(false); },
                                      .onAdShown =
                                          [self](const AdVideoResult&) {
                                            if (self) self->SetAcceptInput(true);
                                          },
                                      .onAdSuccessShown =
                                          [self](AdsManager::Done done) {
                                            self ? self->OnAdSuccessShown(std::move(done)) : done(nullptr);
                                          },
                                      .onAdCancel = [this] { Collect(); }});
  GetViewModel();
  _view->Repaint(_model);
  co_return;
}

void RewardsScreen::Proceed() {
  ++_rewardIndex;
  StartRepaintAsync();
}

void RewardsScreen::Collect() {
  if (_requests.empty() || !InStack()) return;
  const std::function<void()> onCollect = _requests.front().onCollect;
  _requests.pop_front();
  const Ref<RewardsScreen> self = this;
  const std::vector<UIRewardItemInfo> shown = _view->ShownRewards();
  Hide();
  FlyToTopBar(shown);
  if (onCollect) onCollect();
  if (self) ShowNext();
}

void RewardsScreen::OnAdSuccessShown(AdsManager::Done done) {
  if (_requests.empty() || !_requests.front().onAdSuccessShown) return done(nullptr);
  const auto onExtra = [self = Ref(this), opening = _opening](const ItemList& extra) {
    if (!self || self->_opening != opening || self->_requests.empty()) return;
    self->_adRewards = DropItemsInfo::AddAllRewards({self->_requests.front().rewards, extra});
    self->StartRepaintAsync();
  };
  _requests.front().onAdSuccessShown(onExtra, std::move(done));
}

void RewardsScreen::OnHide() {
  if (std::exchange(_isShown, false)) Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
}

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
