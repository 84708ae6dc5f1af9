#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/scene/object.h"

namespace zr::schema {
struct TGEShopItem;
}

namespace zr {

class Button;
class Image;
class Label;
class UICarSlot;
class UIGrayscale;

using GlobalEventShopItem = std::shared_ptr<const schema::TGEShopItem>;
using OnGlobalEventItemClick = std::function<void(const GlobalEventShopItem&)>;

// A pack of parts or currency in the global event's bazaar. It is grey once today's stock is sold.
class UIGlobalEventItem : public Component {
 public:
  void Set(GlobalEventShopItem item, OnGlobalEventItemClick onClick);
  void RePaint();
  static void Describe(FieldTable& table);

 private:
  void LoadIcon(const std::string& id, int count);

  Ref<UIGrayscale> _grayscale;
  Ref<Image> _icon;  // may be missing
  Ref<Label> _count, _available, _cost;
  Ref<Button> _button;
  std::string _availableText = "Left today: {0}";  // a text key

  GlobalEventShopItem _item;
};

// A car or a skin in the global event's bazaar. It is grey once the player owns it.
class UIGlobalEventCarItem : public Component {
 public:
  // `isFromHere`: a car that the player owns was bought in this bazaar.
  void Set(GlobalEventShopItem item, const std::string& carId, bool isFromHere,
           OnGlobalEventItemClick onClick);
  void SetDescription(const std::string& text);
  static void Describe(FieldTable& table);

 private:
  Ref<UIGrayscale> _grayscale;
  Ref<UICarSlot> _car;
  Ref<Label> _cost;
  Ref<Label> _description;  // may be missing
  Ref<Button> _button;
  std::string _purchasedFormat = "Purchased", _ownedText = "Owned";  // text keys

  GlobalEventShopItem _item;
  bool _haveCar = false;
};

}  // namespace zr
