/*
 * Draws the player's nitro from the state of the car's boost manager, shows ability warnings and
 * counts hidden pick-ups. In the late frame HUDNitroAbilityBarV2 first notices a change of car,
 * then settles the minigame state, and passes the current values on to the flame, the strip and
 * the energy bars. The fill amounts left on the images serve as the memory of the previous frame,
 * which is how refills and growth are detected. AbilityAlertUI works apart from this: events note
 * a wanted warning, and OnFrame consumes it.
 */
#include "ui/hud/controls/nitro_bar.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/material.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/pickup_abilities/car_ability_processors.h"
#include "race/session/participants/player_context.h"
#include "services/events/race/race_events.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDNitroAbilityBarV2>;
template struct Registered<AbilityAlertUI>;
template struct Registered<HUDHidenPowerUpCounter>;

void HudEnergyBar::Init(float enhancedLevel, float enhancedFakeAdd) {
  nitroBar->fillAmount = 0;
  // Lowers the mark by the extra amount: a level of 0.4 with an extra of 0.05 puts it at 0.35.
  _enhancedFill = enhancedLevel - enhancedFakeAdd;
  _flareAnimState = Flare::None;
}

void HudEnergyBar::Update(bool isActive, float value, bool isMinigameAvailable, bool isMinigameActive) {
  // Compares with the fill of the previous call, so it has to come before fillAmount is
  // overwritten. A capacity that was 0.9 and is now 1 flashes once; the next call finds 1 already
  // there.
  if (value == 1 && value > nitroBar->fillAmount) Refill(false);
  enhancedBar->Object().SetActive(isMinigameAvailable && isActive);
  nitroBar->Object().SetActive(value > 0);
  nitroBar->fillAmount = value;
  const bool isBurning = value > 0 && isActive;
  flareAnimaiton->Object().SetActive(isBurning);
  if (!isBurning) {
    enhancedBar->fillAmount = 0;
    if (barAnimator->IsInState("nitro"))
      barAnimator->Play("idle");  // a refill's flash returns there by itself
    flareAnimaiton->Stop();
    _flareAnimState = Flare::None;
    return;
  }
  // The mark covers the end of the burn: at 0.35, a value of 0.8 fills this bar to 0.35 and a
  // value of 0.2 to 0.2, so it doesn't reach past the nitro bar.
  enhancedBar->fillAmount = std::min(_enhancedFill, value);
  barAnimator->Play("nitro", 1 - value);
  // Purple down to the mark; below it blue if the minigame runs, otherwise the flare stays as it
  // was. With a mark of 0.35, a burn from 0.5 to 0.3 without the minigame stays purple.
  const Flare wanted = value >= _enhancedFill ? Flare::Purple
                       : isMinigameActive     ? Flare::Blue
                                              : _flareAnimState;
  if (std::exchange(_flareAnimState, wanted) != wanted)
    flareAnimaiton->Play(wanted == Flare::Purple ? "Flare_Purple" : "Flare_Blue");
}

// A restart only sets the fills and shows the nitro bar. Otherwise the bar flashes and the race's
// analytics are told of a refill, which also happens for each bar when SetupBars prepares a car.
void HudEnergyBar::Refill(bool restart) const {
  nitroBar->fillAmount = 1;
  nitroBar->Object().SetActive(true);
  if (restart) {
    enhancedBar->fillAmount = _enhancedFill;
    return;
  }
  enhancedBar->Object().SetActive(false);
  StopAnimation();
  barAnimator->Play("refill");
  AnalyticEventRaceEnd::onRefillNitroBar.SafetyInvoke();
}

void HudEnergyBar::InstantSpend() const {
  StopAnimation();
  nitroBar->Object().SetActive(false);
  enhancedBar->Object().SetActive(false);
}

void HudEnergyBar::StopAnimation() const { barAnimator->Play("nitro", 1); }

// --- HUDNitroAbilityBarV2 ---

void HUDNitroAbilityBarV2::OnStarted() {
  _animator = Get<Animator>();
  const CarNitroSettings::ChargeSettings& charge = GameplaySettings::Nitro().charge;
  for (HudEnergyBar& bar : energyBars) bar.Init(charge.superBoostLevel, charge.superBoostFakeAdd);
}

// Spending first resets every bar before its flash. Refill leaves the fill at 1, so an Update that
// then finds a full capacity doesn't flash a second time.
void HUDNitroAbilityBarV2::SetupBars() const {
  for (const HudEnergyBar& bar : energyBars) bar.InstantSpend();
  for (const HudEnergyBar& bar : energyBars) bar.Refill(false);
}

void HUDNitroAbilityBarV2::OnCarChanged(CarController& car) {
  SetMinigame(false);
  SetupBars();
  _cachedCarController = car;
}

void HUDNitroAbilityBarV2::OnLateFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return SetMinigame(false);
  if (car != _cachedCarController) OnCarChanged(*car);
  const CarBoostInputManager& boost = car->BoostManager();
  // Comes before the flame and the bars, which rely on _isMinigame for this frame.
  SetMinigame(boost.IsMinigameActive());
  if (_isMinigame) UpdateFlame(boost);
  UpdateAccumulation(boost);
  const bool isMinigameAvailable =
      boost.CanActivateMinigame() || _isMinigame || boost.BoostMode() == CarBoostInputManager::Mode::Single;
  for (int i = 0; i < std::ssize(energyBars); ++i)
    energyBars[i].Update(boost.Capacity_IsActive(i), boost.CapacityValue(i), isMinigameAvailable,
                         _isMinigame);
}

void HUDNitroAbilityBarV2::SetMinigame(bool isActive) {
  // Called in every late frame, so the trigger is set only when the state really changes.
  if (std::exchange(_isMinigame, isActive) == isActive) return;
  _animator->SetTrigger(isActive ? "NitroMiniGame" : "NitroMiniGameOff");
  SetActiveSafe(flameImage, isActive);
}

void HUDNitroAbilityBarV2::UpdateFlame(const CarBoostInputManager& boost) const {
  constexpr Vec2 fullSize{590, 132};  // canvas units
  constexpr float leastShare = 0.005f;
  float share = 0;
  // Averages the capacities: with three at 1, 0.5 and 0 the share is 0.5 and the flame is 295
  // units wide.
  for (int i = 0; i < std::ssize(energyBars); ++i)
    share += boost.CapacityValue(i) / CarBoostInputManager::boostCapacities;
  if (share < leastShare) share = 0;
  if (flameImage) {
    flameImage->Area().sizeDelta = {share * fullSize.x, fullSize.y};
    // The flame's material adds its light; without one, the template's children show it.
    flameImage->SetAlpha(0);
  }
  if (!flameMaterial) return;
  // The texture's scale shrinks together with the width, so a shorter flame shows less of the
  // pattern instead of squeezing it.
  flameMaterial->Set("_MainTex_ST", Vec4{share, 0.5f, 0, 0});
  flameMaterial->Set("_MainTex2_ST", Vec4{share, 0.3f, 0, 0});
}

void HUDNitroAbilityBarV2::UpdateAccumulation(const CarBoostInputManager& boost) {
  constexpr double glowSeconds = 0.05;  // after the strip grew
  constexpr float nearlyEmpty = 0.1f, leastStep = 0.00001f;
  const float value = boost.AccumulationValue(), shown = accumulated->fillAmount;
  if (value > shown) _previousFillUpdateTime = Time::Now();
  // The glow lasts a little past the last growth, so that it doesn't flicker over frames in which
  // the value stands still.
  if (accumulatedBarAnimator)
    accumulatedBarAnimator->Play(
        Time::Now() - _previousFillUpdateTime < glowSeconds ? "NitroSmall" : "NitroSmall_idle", value);
  // A drop across the limit since the last call, say from 0.95 to 0, plays the reset once.
  if (value < nearlyEmpty && shown > nearlyEmpty) fillResetAnim->Play(fillResetAnimName);
  // An unchanged value counts as growing while the last tick added something, which keeps the
  // spark lit between ticks.
  const bool isGrowing = value > 0 && value >= shown && boost.LastAccumulationTickValue() > leastStep;
  fillFlare->Object().SetActive(isGrowing);
  if (isGrowing && !fillFlareAnim->IsPlaying()) fillFlareAnim->Play(fillFlareAnimName);
  fillFlare->Area().anchoredPosition.x = value * accumulated->Area().Size().x;
  accumulated->fillAmount = value;
}

// --- AbilityAlertUI ---

void AbilityAlertUI::OnCreated() {
  CarAbilityProcessorLightning::onWarning.Add(this,
                                              [this] { ProcessMessageEvent(CarAbilityType::Lighting); });
  CarAbilityProcessorGhost::onWarning.Add(this, [this] { ProcessMessageEvent(CarAbilityType::Ghost); });
  CarAbilityProcessorMines::onWarning.Add(this, [this] { ProcessMessageEvent(CarAbilityType::Mines); });
}

const AbilityAlertUI::Data* AbilityAlertUI::GetData(CarAbilityType type) const {
  return FindEntry(messages, &Data::type, type);
}

void AbilityAlertUI::ProcessMessageEvent(CarAbilityType type) {
  using enum CarAbilityType;
  if (!IsActiveAndEnabled()) return;
  if (!GetData(type)) return LogError("Ability message data not found!");
  // Among the warnings of one frame Ghost wins over the others and Lighting over Mines, whatever
  // order they come in.
  if ((type == Mines && _desired == Lighting) || _desired == Ghost) return;
  // A warning on display keeps its place: another type gets in only after OnFrame has let it
  // lapse.
  if (_current == None || _current == type) _desired = type;
}

void AbilityAlertUI::OnFrame() {
  constexpr double lingerSeconds = 0.25;
  const CarAbilityType desired = std::exchange(_desired, CarAbilityType::None);
  const bool isAlive = IsCarAlive(PlayerContext::Car());
  if (isAlive && desired != CarAbilityType::None) {
    _lastUpdate = Time::Now();
    // The entry is there to be found, because ProcessMessageEvent turns away types that aren't
    // listed. The text is looked up only when the type changes.
    if (std::exchange(_current, desired) != desired) messageTxt->text = Localize(GetData(desired)->txt);
  }
  // A wreck hides the alert at once, while a warning that stops coming lingers: one last raised at
  // 10.0 seconds is gone from 10.25.
  const bool isShown = isAlive && Time::Now() < _lastUpdate + lingerSeconds;
  alert->SetActive(isShown);
  if (!isShown) _current = CarAbilityType::None;
}

// With the default of 1, a count of 0 hides the container; the text is kept current either way.
void HUDHidenPowerUpCounter::SetCount(int count) const {
  container->SetActive(count >= countToShow);
  text->text = Format(textPattern, count);
}

void HudEnergyBar::Describe(FieldTable& table) {
  table.Field("nitroBar", &HudEnergyBar::nitroBar);
  table.Field("enhancedBar", &HudEnergyBar::enhancedBar);
  table.Field("barAnimator", &HudEnergyBar::barAnimator);
  table.Field("flareAnimaiton", &HudEnergyBar::flareAnimaiton);
}

void HUDNitroAbilityBarV2::Describe(FieldTable& table) {
  table.Field("energyBars", &HUDNitroAbilityBarV2::energyBars);
  table.Field("accumulated", &HUDNitroAbilityBarV2::accumulated);
  table.Field("fillFlare", &HUDNitroAbilityBarV2::fillFlare);
  table.Field("accumulatedBarAnimator", &HUDNitroAbilityBarV2::accumulatedBarAnimator);
  table.Field("fillResetAnim", &HUDNitroAbilityBarV2::fillResetAnim);
  table.Field("fillFlareAnim", &HUDNitroAbilityBarV2::fillFlareAnim);
  table.Field("fillResetAnimName", &HUDNitroAbilityBarV2::fillResetAnimName);
  table.Field("fillFlareAnimName", &HUDNitroAbilityBarV2::fillFlareAnimName);
  table.Field("flameImage", &HUDNitroAbilityBarV2::flameImage);
  table.Field("flameMaterial", &HUDNitroAbilityBarV2::flameMaterial);
}

void AbilityAlertUI::Data::Describe(FieldTable& table) {
  table.Field("txt", &Data::txt);
  table.Field("type", &Data::type);
}

void AbilityAlertUI::Describe(FieldTable& table) {
  table.Field("alert", &AbilityAlertUI::alert);
  table.Field("messageTxt", &AbilityAlertUI::messageTxt);
  table.Field("messages", &AbilityAlertUI::messages);
}

void HUDHidenPowerUpCounter::Describe(FieldTable& table) {
  table.Field("text", &HUDHidenPowerUpCounter::text);
  table.Field("textPattern", &HUDHidenPowerUpCounter::textPattern);
  table.Field("container", &HUDHidenPowerUpCounter::container);
  table.Field("countToShow", &HUDHidenPowerUpCounter::countToShow);
}

}  // namespace zr
