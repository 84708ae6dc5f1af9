#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr::schema {
struct TGEShopItem;
}

namespace zr {

class Button;
class Label;
class UIGrayscale;
class UIIconCurrency;

// The daily gift on an event's home tab. It follows the profile and the days while it is shown.
class EventDailyReward : public Component {
 public:
  virtual void UpdateReward() = 0;
  virtual void OnCollect() = 0;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void Paint(const std::string& item, bool canCollect);  // an empty item hides the icon
  static void Congratulate(std::vector<std::string> rewards);

  Ref<Button> collectBtn;

 private:
  Routine UpdateAtMidnight();

  Ref<UIIconCurrency> iconReward;
  Ref<UIGrayscale> grayscale;
  std::vector<Ref<SceneObject>> activeObjects;                         // shown while it can be collected
  Ref<Label> _textBtn;                                                 // may be missing
  std::string _collectText = "Collect", _collectedText = "Collected";  // text keys
};

class UIGlobalEventDailyReward : public EventDailyReward {
 public:
  void UpdateReward() override;
  void OnCollect() override;

 private:
  std::shared_ptr<const schema::TGEShopItem> _dailyReward;
};

// The seasonal gifts form a cycle. The player's place in it lies in the profile's client half.
class HalloweenHomeDaily : public EventDailyReward {
 public:
  static int GetRewardIdx();
  static std::string GetReward(int index);  // empty outside the list
  static std::string GetReward() { return GetReward(GetRewardIdx()); }
  static std::string GetCollectedReward();
  static bool CanCollect();  // once on each day

  void UpdateReward() override { Paint(CanCollect() ? GetReward() : GetCollectedReward(), CanCollect()); }
  void OnCollect() override;
};

}  // namespace zr
