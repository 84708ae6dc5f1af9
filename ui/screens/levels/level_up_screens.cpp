/*
 * Runs the two screens of a level up. An opener, offered at the start of each world, answers
 * requests for the popup by showing LevelUpScreen, whose button closes it and has
 * PlayerLevelSystem raise the level. LevelUpScreenV2 lists the rewards of a level by copying
 * prototype cards into a grid. Its button runs the caller's callback, closes the screen and passes
 * on a car for unboxing. It has to be enabled before Repaint, because OnEnabled resets the car
 * that Repaint finds.
 */
#include "ui/screens/levels/level_up_screens.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "platform/core/world_state.h"
#include "platform/scene/frame.h"
#include "server/cars/car_info.h"
#include "server/profile/player_level_system.h"
#include "server/upward/car_unpacking.h"
#include "server/upward/level_up_popup.h"
#include "ui/screens/levels/level_up_items.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/ui_lootbox.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<LevelUpScreenV2>;
template struct Registered<LevelUpScreen>;

namespace {

// The game server raises the level. Each level is announced once, so that the player isn't held until it has.
struct LevelUpOpener : Living, LevelUpPopup {
  int announcedLevel = 0;

  void ShowLevelUp() override {
    const int level = PlayerLevelSystem::GetPlayerLevelInfo().next.number;
    // The number is stored only while the screen is down, so a request made while it is up doesn't
    // count as an announcement. With 4 stored and 5 as the next level, 5 is stored and the screen
    // shows. A further request for 5 finds it stored and does nothing.
    if (!LevelUpScreen::IsActive() && std::exchange(announcedLevel, level) != level) LevelUpScreen::Show();
  }
};

// The constant is there for its initializer, which registers the offer during static
// initialization.
const bool levelUpAnswersInEveryWorld = JoinFrame(
    FramePhase::WorldStart, [](World&) { Upward<LevelUpPopup>::Offer(&WorldState<LevelUpOpener>()); });

}  // namespace

void LevelUpScreenV2::OnEnabled() {
  // Forgets the car of an earlier showing, which Accept would otherwise unbox again. Repaint
  // doesn't reset it.
  _car = schema::CarBaseId::None;
  _btnAccept->onClick.Add(this, &LevelUpScreenV2::Accept);
}

void LevelUpScreenV2::OnDisabled() {
  if (_btnAccept) _btnAccept->onClick.RemoveAll();
}

// Copies a prototype into the grid and switches the copy on, whatever the state of the prototype.
// The copy is noted in children, through which the next Repaint destroys it.
template <class Cell>
Ref<Cell> LevelUpScreenV2::AddToList(Ref<Cell> prototype) {
  const Ref<Cell> cell = Copy(prototype, grid);
  cell->Object().SetActive(true);
  children.push_back(cell->Object());
  return cell;
}

void LevelUpScreenV2::Repaint(int level, std::function<void()> onCollect) {
  DestroyAndClear(children);
  _onCollect = std::move(onCollect);
  _level = level;
  _levelLabel->text = Format("{0:00}", _level);

  const std::shared_ptr<schema::PlayerLevel> record = PlayerLevelSystem::GetLevelInfoByLevel(_level);
  // The number is already on the screen by now and the callback is stored, so Accept still works
  // for a level without a record, just with no cards.
  if (!record) return;
  for (const auto& [id, count] : DropItemsInfo::GetItemsFromDrop(record->awardItemIds)) AddReward(id, count);
  // Added after the rewards, and for each level that has a record. The copy is then hidden if the
  // level unlocks no events.
  children.push_back(Copy(_eventsItem, grid));
  children.back()->SetActive(LevelUnlocksEvents(*record));
}

// Chooses the card by the type of the drop. An id that fits no branch, such as a currency that
// can't be drawn, gets no card. A base skin uses the car card and another skin the skin card, and
// both put their car in _car for Accept.
void LevelUpScreenV2::AddReward(const std::string& id, int count) {
  const DropType type = DropItemsInfo::GetDropItemType(id);
  if (type == DropType::Currency && UICurrencyReward::CanDraw(id))
    AddToList(currencyProto)->RepaintReward(id, count, false);
  else if (type == DropType::UpgradePart)
    AddToList(carUpgradePartProto)->RepaintReward(id, count, false);
  else if (type == DropType::Lootbox)
    AddToList(lootboxProto)->RepaintReward(id, true, 1);
  else if (type == DropType::Car && CarInfo::IsCar(id))
    _car = AddToList(CarInfo::IsBaseSkin(id) ? carItem : skinItem)->Repaint(id);
}

void LevelUpScreenV2::Accept() {
  // The callback is taken out of the field before it runs, so a second press finds it empty and
  // can't collect twice.
  if (const std::function<void()> onCollect = std::exchange(_onCollect, {})) onCollect();
  Close();
  if (_car != schema::CarBaseId::None) Upward<CarUnpacking>::Get().AddNewCar({_car});
}

void LevelUpScreenV2::Describe(FieldTable& table) {
  using Self = LevelUpScreenV2;
  BaseScreen::Describe(table);
  table.Field("btnAccept", &Self::_btnAccept).Field("levelLabel", &Self::_levelLabel);
  table.Field("tierItem", &Self::_tierItem).Field("eventsItem", &Self::_eventsItem);
  table.Field("carUpgradePartProto", &Self::carUpgradePartProto).Field("currencyProto", &Self::currencyProto);
  table.Field("carItem", &Self::carItem).Field("skinItem", &Self::skinItem);
  table.Field("lootboxProto", &Self::lootboxProto).Field("grid", &Self::grid);
}

// Added once, at creation, and not removed on hiding, unlike the listener of LevelUpScreenV2,
// which comes and goes with each showing.
void LevelUpScreen::OnCreated() { _collectButton->onClick.Add(this, &LevelUpScreen::OnCollect); }

void LevelUpScreen::Repaint() { _label->SetText(PlayerLevelSystem::GetPlayerLevelInfo().next.number); }

void LevelUpScreen::OnCollect() {
  Close();
  PlayerLevelSystem::Instance().DoLevelUp();
}

void LevelUpScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("label", &LevelUpScreen::_label).Field("collectButton", &LevelUpScreen::_collectButton);
}

}  // namespace zr
