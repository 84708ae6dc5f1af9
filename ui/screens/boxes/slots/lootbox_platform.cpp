/*
 * Drives one platform from the slot status it is given: Repaint stores the status, makes the
 * matching model and picks the animation states of box and floor. Flags settle conflicts between
 * repaints and longer clips: a running destruction holds back repaints and model changes, and an
 * opened box doesn't fall back to its ready state. AnimateBoxOpening leads on to the opening
 * screen, while AnimateDestruction ends by repainting the whole garage screen. A small selector at
 * the end toggles common and seasonal visuals.
 */
#include "ui/screens/boxes/slots/lootbox_platform.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/animation_extensions.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "meta/seasons/season_art.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/widgets/lootboxes/lootbox_timer.h"

namespace zr {

template struct Registered<LootboxPlatform>;
template struct Registered<LootboxVisualSelector>;

namespace {

constexpr std::string_view boxTimer = "Box_timer", boxTimerIdle = "Box_timer_idle", boxReady = "Box_ready",
                           boxOpening = "Box_opening", boxOpened = "Box_opened", boxDestroy = "Box_destroy";
constexpr std::string_view floorTimer = "LootboxPlatform_timer", floorReady = "LootboxPlatform_ready",
                           floorIdle = "LootboxPlatform_idle";

// Outlives the platforms, so that a running timer doesn't play its start again at the next visit.
struct PrevBoxAnims : std::array<std::string, LootboxStatus::slotsNumber> {};

}  // namespace

void LootboxPlatform::Repaint(const LootboxStatus::Status& slotStatus, int index) {
  using enum LootboxStatus::State;
  const LootboxStatus::State previous = std::exchange(status, slotStatus).state;
  SetActiveSafe(collider, status.state != Empty && !_destroyAnimationPlaying);
  // The new status is stored by now, but the visuals wait: PlayDestruction repaints the screen
  // after its clip.
  if (_destroyAnimationPlaying) return;

  _timer->Init(status);
  AnimateFloor(status.state == InProgress    ? floorTimer
               : status.state == ReadyToLoot ? floorReady
                                             : floorIdle);
  if (status.state == Empty) return ClearModel();
  // The model has to be there before the box is animated, since the animator is looked up inside
  // it.
  SetBoxModel(status.slot->type);

  if (status.state == InProgress) {
    // The first repaint of a running timer finds another state remembered and plays Box_timer; the
    // next one finds Box_timer and goes on to Box_timer_idle. Once Box_ready has been remembered,
    // the next box in this slot gets its start animation again.
    const std::string& played = WorldState<PrevBoxAnims>().at(size_t(index));
    AnimateBox(played == boxTimer || played == boxTimerIdle ? boxTimerIdle : boxTimer, index);
  } else if (status.state == ReadyToLoot && !_isOpened) {
    AnimateBox(boxReady, index);
    // Sounds on the change only: a repaint from InProgress to ReadyToLoot plays it, a second one
    // in ReadyToLoot stays silent.
    if (previous != ReadyToLoot) _readyBoxSound.Play();
  } else if (status.state == ReadyToLoot && !_openingAnimationPlaying) {
    // The opened pose waits until PlayOpeningClip is done, or a repaint would cut the clip short.
    AnimateBox(boxOpened, index);
  }
}

void LootboxPlatform::SetBoxModel(const std::string& boxId) {
  // Leaving an unchanged model alone lets its animator go on, where a new copy would start over.
  if (_destroyAnimationPlaying || boxId == _boxModelId) return;
  ClearModel();
  const auto config = LootboxStatus::ConfigFor(boxId);
  const BoxData* data = config ? FindEntry(_boxDataList, &BoxData::lootboxId, *config->iconId) : nullptr;
  // The id stays empty after ClearModel, so the next repaint looks for a model again.
  if (!data) return;
  _boxModel = Copy(data->boxModel, _boxContainer);
  SetLayerRecursively(*_boxModel, Object().layer);
  _boxModelId = boxId;
}

void LootboxPlatform::ClearModel() {
  if (_destroyAnimationPlaying) return;
  // Destroyed at once, because BoxAnimator searches the container's children and could find a
  // leftover model instead of the new one.
  if (_boxModel) DestroyNow(std::exchange(_boxModel, {}));
  _boxModelId.clear();
}

Ref<Animator> LootboxPlatform::BoxAnimator() const {
  return _boxContainer ? _boxContainer->GetInChildren<Animator>(true) : nullptr;
}

void LootboxPlatform::AnimateBox(std::string_view state, int index) {
  const Ref<Animator> animator = BoxAnimator();
  // Repaints ask for the same state again and again, and playing it each time would restart it.
  if (!animator || animator->IsInState(state)) return;
  animator->Play(state);
  if (index >= 0) WorldState<PrevBoxAnims>().at(size_t(index)) = state;
}

void LootboxPlatform::AnimateFloor(std::string_view state) {
  if (!_floorAnim->IsInState(state)) _floorAnim->Play(state);
}

Routine LootboxPlatform::AnimateBoxOpening(std::function<void()> onFailed) {
  _isOpened = true;
  SetActiveSafe(collider, false);
  AnimateBox(boxOpening);
  // Runs beside this routine: the opening screen follows after _delayForBoxOpeningAnimation,
  // whether or not the clip has ended by then.
  StartRoutine(PlayOpeningClip());
  const Ref<LootboxPlatform> self = this;  // the caller's screen runs this, and outlives the garage
  if (BoxAnimator()) co_await Seconds(_delayForBoxOpeningAnimation);
  if (!self) co_return;
  const Ref<LootboxPlatformCarousel> ring = LootboxPlatformCarousel::Instance();
  if (!ring) {  // the player has left meanwhile
    _isOpened = false;
    co_return;
  }
  LootboxOpeningScreen::Open(ring->SelectedPlatformIdx(), schema::TLootboxSlotType::delayed, true, {},
                             LateCallback<>(this, [this, onFailed] {
                               // Cleared before onFailed, so that a repaint made there shows the
                               // box as ready and no longer as opened.
                               _isOpened = false;
                               onFailed();
                             }));
}

Routine LootboxPlatform::PlayOpeningClip() {
  _openingAnimationPlaying = true;
  if (const Ref<Animator> animator = BoxAnimator()) {
    _openBoxSound.Play();
    co_await Seconds(GetDurationClip(animator, boxOpening));
  }
  _openingAnimationPlaying = false;
}

void LootboxPlatform::AnimateDestruction() {
  AnimateBox(boxDestroy);
  AnimateFloor(floorIdle);
  StartRoutine(PlayDestruction());
}

Routine LootboxPlatform::PlayDestruction() {
  constexpr float pauseBeforeTurning = 0.5f;  // seconds
  _destroyAnimationPlaying = true;
  const float rotation = LootboxPlatformCarousel::Instance()->rotation;
  if (const Ref<Animator> animator = BoxAnimator()) {
    _destroyBoxSound.Play();
    co_await Seconds(GetDurationClip(animator, boxDestroy));
  }
  // Has to be cleared before ClearModel and the screen's repaint, which both leave the platform
  // alone while it is set.
  _destroyAnimationPlaying = false;

  // The model has vanished. If the pick-up was lost, the repaint brings a closed box back.
  _isOpened = false;
  ClearModel();
  co_await Seconds(pauseBeforeTurning);
  const Ref<LootboxSceneScreen> screen = ScreenController::Instance().GetScreen<LootboxSceneScreen>();
  screen->Repaint();
  // A ring at rest keeps its rotation unchanged to the last bit, so an exact comparison tells
  // whether it moved since the destruction began. If it did, the player's own choice of slot
  // stands.
  if (!LeagueManager::Instance()->IsTutorial() && LootboxPlatformCarousel::Instance()->rotation == rotation)
    screen->SelectNonEmptySlot(true);
}

void LootboxPlatform::OnDisabled() {
  // A routine cut short by the disabling wouldn't reach its own resets, and a destroy flag left
  // set would block every later Repaint.
  _destroyAnimationPlaying = _openingAnimationPlaying = _isOpened = false;
  AnimateBox(floorIdle);
  for (SoundEvent* sound : {&_startTimerSound, &_readyBoxSound, &_openBoxSound, &_destroyBoxSound})
    sound->Stop();
}

void LootboxPlatform::BoxData::Describe(FieldTable& table) {
  table.Field("lootboxId", &BoxData::lootboxId).Field("boxModel", &BoxData::boxModel);
}

void LootboxPlatform::Describe(FieldTable& table) {
  using T = LootboxPlatform;
  table.Field("boxContainer", &T::_boxContainer).Field("collider", &T::collider);
  table.Field("boxDataList", &T::_boxDataList).Field("timer", &T::_timer).Field("floorAnim", &T::_floorAnim);
  table.Field("delayForBoxOpeningAnimation", &T::_delayForBoxOpeningAnimation);
  table.Field("startTimerSound", &T::_startTimerSound).Field("readyBoxSound", &T::_readyBoxSound);
  table.Field("openBoxSound", &T::_openBoxSound).Field("destroyBoxSound", &T::_destroyBoxSound);
}

void LootboxVisualSelector::Select(std::string_view boxId) {
  const Ref<SeasonsCustomVisual> visual = SeasonsManager::Visual();
  // Without a season visual the common look is chosen; Select turns on exactly one of the two.
  const bool isSeasonal = visual && visual->CheckIfLootboxHasSeasonsVisual(boxId);
  Show(!isSeasonal, isSeasonal);
}

void LootboxVisualSelector::Show(bool common, bool seasonal) {
  SetActiveSafe(_commonVisual, common);
  SetActiveSafe(_seasonsVisual, seasonal);
}

void LootboxVisualSelector::Describe(FieldTable& table) {
  table.Field("commonVisual", &LootboxVisualSelector::_commonVisual);
  table.Field("seasonsVisual", &LootboxVisualSelector::_seasonsVisual);
}

}  // namespace zr
