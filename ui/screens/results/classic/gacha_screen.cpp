/*
 * Paints the gacha cards from the offers in GachaInfo and opens the free one. The screen pairs
 * offers and cards by position, and a card refuses an offer of the other kind. The free card asks
 * Profile whether its waiting period is over, repaints itself about once a second until then, and
 * on a tap starts a new period and swaps the screen for the car gift.
 */
#include "ui/screens/results/classic/gacha_screen.h"

#include <stdexcept>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/car_views/car_stage_screens.h"
#include "ui/screens/garage/scene/race_garage_manager.h"

namespace zr {

// The handler is virtual, so the free card's button calls the override in GachaCardFree.
void GachaCard::OnCreated() { _btn->onClick.Add(this, &GachaCard::OnCardClick); }

void GachaCard::Repaint(const GachaInfo::Data& info) {
  _info = info;
  if (info.isFree) throw std::logic_error("is free card!!!");
  _priceLabel->text = std::to_string(info.priceGears);
}

void GachaCard::UnlockCar() {
  GachaScreen::Hide();
  CarGiftScreen::Show();
}

void GachaCardFree::Repaint(const GachaInfo::Data& info) {
  _info = info;
  if (!info.isFree) throw std::logic_error("is not free card!");
  RepaintTime();
}

void GachaCardFree::RepaintTime() {
  _isTimerStarted = !Profile::IsFreeTimerGachaFinish();
  _btn->interactable = !_isTimerStarted;
  SetActiveSafe(_timerLabel, _isTimerStarted);
  if (!_isTimerStarted) return;
  // With 11109 seconds left the parts are 3, 5 and 9. The remainder by a day keeps the hours below
  // 24.
  const std::chrono::hh_mm_ss left(Profile::GetTimerFreeGachaEnd() % std::chrono::days(1));
  _timerLabel->text = Format(Localize("next free in {0}h{1}m{2}s"), left.hours().count(),
                             left.minutes().count(), left.seconds().count());
}

void GachaCardFree::OnFrame() {
  if (!_isTimerStarted) return;
  _time -= Time::Delta();
  if (_time > 0) return;
  // Once the period is over, RepaintTime clears _isTimerStarted, which frees the button and stops
  // this countdown.
  _time = 1;
  RepaintTime();
}

void GachaCardFree::OnCardClick() {
  // A tap doesn't repaint the button, so this check, not the button's state, stops a second
  // opening in the same period.
  if (!Profile::IsFreeTimerGachaFinish()) return;
  Profile::StartFreeGachaTimer(_info.freeHours, _info.freeMinutes, _info.freeSeconds);
  UnlockCar();
}

void GachaScreen::OnPush() {
  if (const Ref<RaceGarageManager> garage = RaceGarageManager::Instance()) garage->SetState(GarageState::UI);
  Repaint();
}

void GachaScreen::Repaint() {
  // The order of the offers must match the kinds of the cards. at() throws if there are more
  // offers than cards; surplus cards are left unpainted.
  for (size_t i = 0; const GachaInfo::Data& info : GachaInfo::InfoList()) _cards.at(i++)->Repaint(info);
}

void GachaInfo::Data::Describe(FieldTable& table) {
  using T = GachaInfo::Data;
  table.Field("carName", &T::carName).Field("priceGears", &T::priceGears).Field("isFree", &T::isFree);
  table.Field("freeHours", &T::freeHours).Field("freeMinutes", &T::freeMinutes);
  table.Field("freeSeconds", &T::freeSeconds);
}
void GachaInfo::Describe(FieldTable& table) { table.Field("gatchaInfoList", &GachaInfo::_gatchaInfoList); }
template struct Registered<GachaInfo>;
void GachaCard::Describe(FieldTable& table) {
  table.Field("btn", &GachaCard::_btn).Field("priceLabel", &GachaCard::_priceLabel);
  table.Field("animator", &GachaCard::_animator, "none");
}
template struct Registered<GachaCard>;
void GachaCardFree::Describe(FieldTable& table) {
  GachaCard::Describe(table);
  table.Field("timerLabel", &GachaCardFree::_timerLabel);
}
template struct Registered<GachaCardFree>;
void GachaScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("cards", &GachaScreen::_cards);
}
template struct Registered<GachaScreen>;

}  // namespace zr
