/*
 * Turns one count into the look of a whole row of stars. Cars and rewards are first reduced to
 * that count and then take the same path. A repaint goes over the full row, so no star or effect
 * of an earlier count is left; a missing car leaves the row untouched.
 */
#include "ui/widgets/car_labels/stars_view.h"

#include "server/profile/owned_car.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UIStarView>;
template struct Registered<UIStarsView>;

void UIStarView::Repaint(std::shared_ptr<Sprite> sprite, bool blinkFX, bool getFX) {
  ShowIcon(_image, std::move(sprite));
  SetActiveSafe(_blinkFXGo, blinkFX);
  SetActiveSafe(_getFXGo, getFX);
}

void UIStarView::Describe(FieldTable& table) {
  table.Field("image", &UIStarView::_image);
  table.Field("blinkFXGo", &UIStarView::_blinkFXGo, "none");
  table.Field("getFXGo", &UIStarView::_getFXGo, "none");
}

void UIStarsView::Repaint(int starsCount, bool glow, bool blinkFX, bool getFX) {
  for (int i = 0; i < int(_starViews.size()); ++i) {
    // With 3 stars in a row of 5, indexes 0 to 2 are filled, 3 is the next one and 4 is empty; the
    // get effect goes to index 2. A full row has no next star, and a count of 0 has no star for
    // the get effect.
    const bool isNext = i == starsCount;
    _starViews[size_t(i)]->Repaint(glow && isNext   ? _glowStar
                                   : i < starsCount ? _defaultStar
                                                    : _emptyStar,
                                   blinkFX && isNext, getFX && i + 1 == starsCount);
  }
}

void UIStarsView::Repaint(const CarInfo::DataPtr& car) {
  if (car) Repaint(OwnedCar::GetBaseStars(car->tier));
}

void UIStarsView::Set(const DropRewardItemData* item) {
  Repaint(DropRewardItemCarData::ShowFor(item, Object()));
}

void UIStarsView::Describe(FieldTable& table) {
  table.Field("emptyStar", &UIStarsView::_emptyStar);
  table.Field("defaultStar", &UIStarsView::_defaultStar);
  table.Field("glowStar", &UIStarsView::_glowStar);
  table.Field("starViews", &UIStarsView::_starViews);
}

}  // namespace zr
