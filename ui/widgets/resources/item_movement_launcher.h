#pragma once

#include <functional>
#include <string>

#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"
#include "schema/enumerations/seasonal_event.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// Lets a few icons fly from a collected reward to its counter, which counts up as each one lands. The profile and the
// counters have the new amount already, so onLaunch sets the counters back. Every launch of something ends with exactly
// one onAllItemsReachDestination and then its own `onEnd`, also when nothing could fly.
class ItemMovementLauncher {
 public:
  static constexpr float timeCollect = 0.65f;  // seconds over which the icons leave
  static constexpr float sizeScaleCollect = 0.5f;
  static constexpr float timeout = 3;  // seconds after which a launch ends, even with icons in the air

  // They carry the counter's type and an amount: all of it, an icon's share, and what the shares have left over.
  static inline Notification<const std::string&, int> onLaunch, onItemReachDestination,
      onAllItemsReachDestination;

  struct Options {
    bool instantAdd = false;  // without icons
    int canvasSorting = -1;   // from 0 on: the icons are drawn at this place in the order of canvases
    std::function<void()> onEnd;
  };

  // The icons live below the screen or the parent.
  static void Launch(Ref<BaseScreen> screen, Ref<SceneObject> start, const std::string& type, int count,
                     Options options);
  static void Launch(Ref<BaseScreen> screen, Ref<SceneObject> start, schema::TCashType type, int count,
                     Options options) {
    Launch(screen, start, GetCashString(type), count, std::move(options));
  }
  static void Launch(Ref<SceneObject> start, Ref<SceneObject> parent, const std::string& type, int count,
                     Options options);
  template <class TScreen, class Type>
  static void Launch(Ref<SceneObject> start, const Type& type, int count, Options options) {
    Launch(Ref<BaseScreen>(ScreenController::Instance().GetScreen<TScreen>()), start, type, count,
           std::move(options));
  }

  // The types under which counters are known.
  static std::string GetCashString(schema::TCashType type);
  static std::string GetCashString(schema::TGECurrency type) { return ToText(type); }
  static std::string GetCashString(schema::THalloweenCurrency type);

  static int GetItemCount(int count);  // icons for that amount
  static void InstantSetToServerValues();

 private:
  struct MovementParams;
  static Routine Fly(MovementParams launch);
  static void End(const std::string& type, int rest, const Options& options);
};

}  // namespace zr
