#pragma once

#include <functional>
#include <utility>

#include "platform/core/life.h"

namespace zr {

// A callback that may be called after its receiver is gone. It is stored with its owner and skipped once the owner has
// died:
//
//   IconManager::GetLeagueIconAsync("Gold", {this, [this](const Icon& icon) { Show(icon); }});
template <class... Arguments>
class LateCallback : public std::function<void(Arguments...)> {
 public:
  using Function = std::function<void(Arguments...)>;
  using Function::Function;
  LateCallback(const Living* owner, Function action)
      : Function([life = LifeOf(owner), action = std::move(action)](Arguments... arguments) {
          if (IsAlive(life) && action) action(arguments...);
        }) {}
};

}  // namespace zr
