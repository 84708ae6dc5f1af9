/*
 * Splits a collected amount into a few flying icons and reports their progress through the static
 * notifications, to which the counters can listen. The screen overload finds the parent, the next
 * one announces the launch and looks up target and prefab, and then either the coroutine Fly runs
 * or End is called at once. Whichever way is taken, the shares and the rest handed to End add up
 * to the launched amount, provided that the icons land in time.
 */
#include "ui/widgets/resources/item_movement_launcher.h"

#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/resources/reward_movement_target.h"
#include "ui/widgets/resources/reward_mover.h"

namespace zr {

// Passed to Fly by value, so the coroutine owns its data after Launch has returned. The objects
// are held as Refs and tested again before an icon is made, as they may vanish during the launch.
struct ItemMovementLauncher::MovementParams {
  Ref<RewardMover> prefab;
  Ref<SceneObject> parent, start, goal;
  std::string rewardType;
  int count = 0;
  Options options;
};

void ItemMovementLauncher::Launch(Ref<BaseScreen> screen, Ref<SceneObject> start, const std::string& type,
                                  int count, Options options) {
  // With nothing to add, no notification is raised and the counters stay untouched, but the caller
  // still gets its onEnd.
  if (count <= 0) {
    if (options.onEnd) options.onEnd();
    return;
  }
  const Ref<SceneObject> parent = screen ? Ref<SceneObject>(screen->Object()) : Ref<SceneObject>();
  options.instantAdd |= !parent || !parent->IsActiveInHierarchy();
  Launch(start, parent, type, count, std::move(options));
}

void ItemMovementLauncher::Launch(Ref<SceneObject> start, Ref<SceneObject> parent, const std::string& type,
                                  int count, Options options) {
  // Targets and prefabs are looked up in lower case, so "Coin" and "coin" reach the same counter.
  const std::string key = ToLower(type);
  onLaunch.SafetyInvoke(key, count);
  const Ref<UIIconRewardMovementTarget> target = UIIconRewardMovementTarget::GetTargetByType(key);
  const Ref<SceneObject> prefab = target ? IconRewardManager::GetPrefabByType(key) : Ref<SceneObject>();
  // Without a flight the whole amount goes out as the rest, which makes up for what onLaunch
  // announced in one step.
  if (options.instantAdd || !target || !prefab) return End(key, count, options);
  CoroutineStarter::StartCoroutine(Fly(
      {prefab->Get<RewardMover>(), parent, start, target->IconTransform(), key, count, std::move(options)}));
}

Routine ItemMovementLauncher::Fly(MovementParams launch) {
  // An amount of 10 with 4 icons gives shares of 2, and the remaining 2 go to End. At least one
  // icon is assumed, which also keeps the division from a divisor of 0.
  const int icons = std::max(1, GetItemCount(launch.count)), share = launch.count / icons;
  const double deadline = Time::Now() + timeout;
  // Shared with the landing callbacks, because an icon may land after the deadline has ended this
  // coroutine and its locals are gone.
  const auto left = std::make_shared<int>(icons);
  const auto land = [left, share, type = launch.rewardType] {
    --*left;
    onItemReachDestination.SafetyInvoke(type, share);
  };
  const auto isShown = [&] { return launch.parent && launch.parent->IsActiveInHierarchy(); };

  for (int i = 0; i < icons; ++i) {
    const Ref<RewardMover> mover = launch.start && launch.goal && isShown()
                                       ? SceneObjectPool::Create(launch.prefab)
                                       : Ref<RewardMover>();
    // An icon that can't fly counts as landed at once, so its share isn't lost and the wait below
    // doesn't hang on it.
    if (!mover) {
      land();
      continue;
    }
    const Vec3 size = launch.prefab->Object().LocalScale() * sizeScaleCollect;
    mover->Object().SetParent(launch.parent, false);
    mover->Object().SetLocalScale({size.x, size.y, 1});
    mover->MoveTo(*launch.start, *launch.goal, land);
    if (const Ref<Canvas> canvas = mover->Get<Canvas>(); canvas && launch.options.canvasSorting >= 0) {
      canvas->overrideSorting = true;
      canvas->sortingOrder = launch.options.canvasSorting;
    }
    // Spreads the departures: 5 icons leave 0.13 seconds apart. If the parent gets hidden, the
    // pause breaks off and the remaining icons land without flying.
    for (const double next = Time::Now() + timeCollect / float(icons); Time::Now() < next && isShown();)
      co_await NextFrame();
  }
  while (*left > 0 && Time::Now() < deadline) co_await NextFrame();
  End(launch.rewardType, launch.count - icons * share, launch.options);
}

void ItemMovementLauncher::End(const std::string& type, int rest, const Options& options) {
  onAllItemsReachDestination.SafetyInvoke(type, rest);
  if (options.onEnd) options.onEnd();
}

std::string ItemMovementLauncher::GetCashString(schema::TCashType type) { return ToLower(ToText(type)); }
std::string ItemMovementLauncher::GetCashString(schema::THalloweenCurrency type) {
  return ToLower(ToText(type));
}

int ItemMovementLauncher::GetItemCount(int count) { return IconManager::Instance()->GetLaunchCount(count); }

// Counters never go beyond the profile's amount, so adding all of it brings them there.
void ItemMovementLauncher::InstantSetToServerValues() {
  for (const auto type : {schema::TCashType::Coin, schema::TCashType::Gear})
    onItemReachDestination.SafetyInvoke(GetCashString(type), Profile::GetCashByType(type));
}

}  // namespace zr
