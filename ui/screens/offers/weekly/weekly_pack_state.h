#pragma once

#include <string_view>
#include <vector>

#include "foundation/time/late_callback.h"
#include "ui/screens/offers/weekly/offer_reward_placeholder.h"
#include "ui/widgets/car_render/ui_car_render.h"

namespace zr {

// The renderer of the weekly pack's scene.
class WeeklyPackCarRender : public UICarRender {};

// One layout of the weekly pack: a picture of a car, and a fixed number of places for rewards.
class OfferWeeklyPackState : public Component {
 public:
  static constexpr std::string_view carRenderScene = "CarRenderWeeklyPack";
  static constexpr int defaultCameraSlot = 0;

  static void Prepare(LateCallback<> onComplete = {});  // loads the scene in which the car's picture is taken

  int RewardHoldersCount() const { return int(_rewardHolders.size()); }
  void Set(const ItemList& rewards, schema::CarBaseId car);

  static void Describe(FieldTable& table);

 private:
  void RenderCar(schema::CarBaseId car);

  // --- settings ---
  Ref<Image> _carIcon;
  std::vector<Ref<OfferRewardPlaceholder>> _rewardHolders;
  WeeklyRewardIcons _icons;

  // --- state ---
  Ref<Image> _prevImage;  // that a car was rendered into last
  schema::CarBaseId _prevCarBaseId = schema::CarBaseId::None;
};

}  // namespace zr
