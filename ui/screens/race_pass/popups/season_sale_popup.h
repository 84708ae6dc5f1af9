#pragma once

#include <string>

#include "meta/seasons/seasons_manager.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A popup that sells something of the running season. It closes when that is over, also if the next one has begun.
template <class T>
class SeasonSalePopup : public SimpleScreen<T> {
 public:
  void OnCreate() override {
    SimpleScreen<T>::OnCreate();
    SeasonsManager::onUpdateState.Add(this, [this] {
      if (T::InStack() && SeasonsManager::Instance()->Progress().SeasonId() != _seasonId) CloseAsOver();
    });
  }
  void OnPush() override { _seasonId = SeasonsManager::Instance()->Progress().SeasonId(); }

 protected:
  // Asked before each payment. The next season is heard of a moment after its start, but the game server would already
  // sell for that one, also if the payment is on its way when it begins.
  bool CloseIfOver() {
    constexpr std::chrono::seconds longestWay(1);
    if (SeasonsManager::Instance()->EndOfSeasonTimeSpan() > longestWay) return false;
    CloseAsOver();
    return true;
  }

 private:
  static void CloseAsOver() {
    NotificationService::Instance()->ShowMessage("The season is over", true);
    T::Close();
  }

  std::string _seasonId;
};

}  // namespace zr
