/*
 * Shows a bonus category as a coloured shield with a sprite and passes clicks on to an action.
 * Init sets the action and Repaint picks the look from the configured icons; neither needs the
 * other to come first.
 */
#include "ui/widgets/kit/collections_shield.h"

#include <algorithm>
#include <utility>

#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/controls/button.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<CollectionsSmallShieldView>;

// Sets the flag and tests its earlier value in one step: after Init(a), Init(b) is ignored and a
// click runs a until ResetView.
void CollectionsSmallShieldView::Init(std::function<void()> onClick) {
  if (!std::exchange(_isInitialized, true)) _onClick = std::move(onClick);
}

void CollectionsSmallShieldView::ResetView() {
  _onClick = {};
  _isInitialized = false;
}

void CollectionsSmallShieldView::Repaint(BonusCategoryType category) {
  const auto look = std::ranges::find(icons, category, &Icon::type);
  Object().SetActive(look != icons.end());
  if (look == icons.end()) return;
  shield->color = look->color;
  icon->sprite = look->sprite;
}

void CollectionsSmallShieldView::OnEnabled() {
  // The lambda reads _onClick at the moment of the click, so an action set after enabling works
  // too.
  UIHelper::SetAction(_btn, this, [this] {
    if (const auto onClick = _onClick) onClick();  // a copy: it may reset the view
  });
}

void CollectionsSmallShieldView::Icon::Describe(FieldTable& table) {
  table.Field("type", &Icon::type);
  table.Field("color", &Icon::color);
  table.Field("sprite", &Icon::sprite);
}

void CollectionsSmallShieldView::Describe(FieldTable& table) {
  table.Field("btn", &CollectionsSmallShieldView::_btn);
  table.Field("shield", &CollectionsSmallShieldView::shield);
  table.Field("icon", &CollectionsSmallShieldView::icon);
  table.Field("icons", &CollectionsSmallShieldView::icons);
}

}  // namespace zr
