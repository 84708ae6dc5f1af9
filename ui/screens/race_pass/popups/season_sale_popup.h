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
      if (!T::InStack() || SeasonsManager::Instance()->Progress().SeasonId() == _seasonId) return;
      NotificationService::Instance()->ShowMessage("The season is over", true);
      T::Close();
    });
  }
  void OnPush() override { _seasonId = SeasonsManager::Instance()->Progress().SeasonId(); }

 private:
  std::string _seasonId;
};

}  // namespace zr
