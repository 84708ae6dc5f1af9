/*
 * Declares an interface for getting pictures by id, some returned at once and two handed to a
 * callback. Absent implements it without any pictures: its direct getters return an empty pointer,
 * and its asynchronous ones call back with null. Code that asks therefore needs one path for a
 * missing picture, whichever implementation answers.
 */
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "foundation/upward.h"

namespace zr {

// A forward declaration is enough, because a shared_ptr to an incomplete type can be passed,
// copied and left empty.
class Sprite;

// The pictures of reward items and seasons. A missing one is null.
class ItemIcons {
 public:
  class Absent;
  using OnSprite = std::function<void(const std::shared_ptr<Sprite>&)>;
  virtual ~ItemIcons() = default;

  virtual std::shared_ptr<Sprite> GetShopIcon(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetCarIcon(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetCarClassIcon(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetCashPackIcon(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetLootboxIcon(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetEventIcon(std::string_view id) = 0;
  virtual void GetEventIconAsync(std::string_view id, OnSprite onSprite) = 0;
  virtual void GetCarTierIconAsync(std::string_view id, OnSprite onSprite) = 0;
  virtual std::shared_ptr<Sprite> GetSeasonSlider(std::string_view id) = 0;
  virtual std::shared_ptr<Sprite> GetSpecialTierIcon(std::string_view id, bool mini) = 0;
};

class ItemIcons::Absent : public ItemIcons {
  std::shared_ptr<Sprite> GetShopIcon(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetCarIcon(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetCarClassIcon(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetCashPackIcon(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetLootboxIcon(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetEventIcon(std::string_view) override { return {}; }
  // The callback runs before the call returns, so a caller that waits for its picture still gets
  // an answer. An empty OnSprite would throw std::bad_function_call here.
  void GetEventIconAsync(std::string_view, OnSprite onSprite) override { onSprite(nullptr); }
  void GetCarTierIconAsync(std::string_view, OnSprite onSprite) override { onSprite(nullptr); }
  std::shared_ptr<Sprite> GetSeasonSlider(std::string_view) override { return {}; }
  std::shared_ptr<Sprite> GetSpecialTierIcon(std::string_view, bool) override { return {}; }
};

}  // namespace zr
