/*
 * Shows numbers of the profile and keeps two values apart: the profile's own and _currentValue,
 * which is on display and may lag behind while icons fly. Enabling copies the profile's number
 * silently, profile updates copy it with an effect, and UpdateCount moves the shown one by steps.
 * The subclasses supply the number, its text and the key of the movement target. Tickets are also
 * compared in every frame, together with their refill timer.
 */
#include "ui/widgets/resources/profile_values.h"

#include "foundation/objects/animation_extensions.h"
#include "platform/canvas/layout.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<UIProfileFundValue>;
template struct Registered<UIProfileTicketsValue>;
template struct Registered<UIProfileTicketsRefillValue>;

namespace {

// A player who has never reached the game server has no tickets to ask about.
bool AreTicketsKnown() { return Profile::Instance() && Profile::Server().clientValues; }

}  // namespace

// The sum is formed in 64 bits and held between 0 and the profile's number: with 90 shown and 100
// in the profile, +20 gives 100, and -200 gives 0. The effect plays even if the number ends up the
// same.
void BaseUIProfileValue::UpdateCount(int delta) {
  _currentValue =
      int(std::max<int64_t>(0, std::min<int64_t>(int64_t(_currentValue) + delta, GetCurrentProfileValue())));
  UpdateView(true);
}

void BaseUIProfileValue::Repaint() {
  _currentValue = GetCurrentProfileValue();
  UpdateView(false);
}

void BaseUIProfileValue::PlayVfx() {
  if (_vfxAnim) _vfxAnim->Play();
}

void BaseUIProfileValue::OnCreated() {
  // The launcher searches with a lower-cased key, so the types returned by the subclasses should
  // be in lower case too.
  if (const auto target = Get<UIIconRewardMovementTarget>())
    target->Init({this, Life()}, GetMoverTargetType());
}

// Updates that came while this was disabled were not received, so the number is read afresh here.
void BaseUIProfileValue::OnEnabled() {
  ResetCurrentAnimations(_vfxAnim);
  Repaint();
  Profile::onProfileUpdate.Add(this, &BaseUIProfileValue::OnProfileUpdate);
}

void BaseUIProfileValue::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &BaseUIProfileValue::OnProfileUpdate);
}

void BaseUIProfileValue::OnProfileUpdate() {
  // A blocked update is dropped, not queued. The number then waits for the next update, a repaint
  // or UpdateCount.
  if (!CommonScreensManager::Instance()->blockTopInfoUpdate) OnProfileUpdateInternal();
}

void BaseUIProfileValue::OnProfileUpdateInternal() {
  const int value = GetCurrentProfileValue();
  // The new value is stored before the view is updated, because the subclasses build their text
  // from _currentValue.
  if (std::exchange(_currentValue, value) != value) UpdateView(true);
}

void BaseUIProfileValue::UpdateView(bool withEffect) {
  if (!_valueTxt) return;
  const size_t oldLength = std::exchange(_valueTxt->text, GetCurrentProfileValueText()).size();
  if (withEffect) PlayVfx();
  // The layout is rebuilt when the length of the text changes, as from 99 to 100, but not from 41
  // to 42. The length includes any colour tags.
  if (_valueTxt->text.size() != oldLength) LayoutGroup::Rebuild(*Get<AnchoredRect>());
}

void BaseUIProfileValue::Describe(FieldTable& table) {
  table.Field("icon", &BaseUIProfileValue::_icon);
  table.Field("valueTxt", &BaseUIProfileValue::_valueTxt);
  table.Field("vfxAnim", &BaseUIProfileValue::_vfxAnim, "none");
}

std::string UIProfileFundValue::GetMoverTargetType() const {
  return ItemMovementLauncher::GetCashString(_type);
}

int UIProfileFundValue::GetCurrentProfileValue() const { return Profile::GetCashByType(_type); }

void UIProfileFundValue::Describe(FieldTable& table) {
  BaseUIProfileValue::Describe(table);
  table.Field("type", &UIProfileFundValue::_type);
}

int BaseUIProfileTicketsValue::GetCurrentProfileValue() const {
  return AreTicketsKnown() ? Profile::Instance()->Tickets().Current() : 0;
}

// The first number is the one on display, not the profile's, so it can count up during a flight.
// With the default colours, 0 of 5 shows a red 0 and a white 5.
std::string BaseUIProfileTicketsValue::GetCurrentProfileValueText() const {
  const int maximum = Profile::Instance() ? Profile::Instance()->Tickets().Max() : 0;
  return UIColor::GetColoredString(_currentValue,
                                   _currentValue == 0 ? _colorTicketEmpty : _colorTicketNormal) +
         "/" + UIColor::GetColoredString(maximum, _colorTicketNormal);
}

void BaseUIProfileTicketsValue::Repaint() {
  BaseUIProfileValue::Repaint();
  ShowBooster();
}

void BaseUIProfileTicketsValue::OnProfileUpdateInternal() {
  BaseUIProfileValue::OnProfileUpdateInternal();
  ShowBooster();
}

void BaseUIProfileTicketsValue::ShowBooster() {
  const bool isBoosted = Profile::HasActiveBooster(schema::BoosterType::Ticket);
  SetActiveSafe(_icon, !isBoosted);
  SetActiveSafe(_boosterIcon, isBoosted);
}

void BaseUIProfileTicketsValue::OnFrame() {
  const int value = GetCurrentProfileValue();
  // Compares with the profile's number of the last frame, not with the shown one. Otherwise a
  // counter set back for flying icons would jump to the full number in the next frame. The base
  // version is called directly, so a blocked top bar doesn't stop this.
  if (std::exchange(_lastValue, value) != value) BaseUIProfileValue::OnProfileUpdateInternal();
  UpdateRefillTimer();
}

void BaseUIProfileTicketsValue::UpdateRefillTimer() {
  if (!_refillTimer || !AreTicketsKnown()) return;
  const int seconds = Profile::Instance()->Tickets().TimeRemainSingle();  // 0 while they are full
  SetActiveSafe(_refillTimer, seconds > 0);
  // The timer gets a new time when the whole second changes, not in every frame. The starting
  // value of -1 lets the first reading through, even a 0.
  if (std::exchange(_refillSeconds, seconds) != seconds) _refillTimer->SetTime(seconds);
}

void BaseUIProfileTicketsValue::Describe(FieldTable& table) {
  BaseUIProfileValue::Describe(table);
  table.Field("boosterIcon", &BaseUIProfileTicketsValue::_boosterIcon, "none");
  table.Field("colorTicketEmpty", &BaseUIProfileTicketsValue::_colorTicketEmpty);
  table.Field("colorTicketNormal", &BaseUIProfileTicketsValue::_colorTicketNormal);
  table.Field("refillTimer", &BaseUIProfileTicketsValue::_refillTimer, "none");
}

}  // namespace zr
