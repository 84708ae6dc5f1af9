#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/scene/object.h"

namespace zr::schema {
struct THalloweenBazaarItem;
}

namespace zr {

class Button;
class Image;
class Label;
class UICarSlot;
class UIGrayscale;

// What the cells of the seasonal bazaar share: the offer, its price and the tap.
class HalloweenBazaarCell : public Component {
 public:
  using OfferPtr = std::shared_ptr<const schema::THalloweenBazaarItem>;
  using OnClick = std::function<void(const OfferPtr&)>;  // may be empty

  static void Describe(FieldTable& table);

 protected:
  void SetOffer(OfferPtr offer, OnClick onClick);
  std::string CostText() const;  // red when it is too dear

  Ref<UIGrayscale> _grayscale;
  Ref<Label> _cost;
  OfferPtr _item;

 private:
  Ref<Button> _button;
};

// A car or a skin. It is grey once the player owns it.
class HalloweenCarItem : public HalloweenBazaarCell {
 public:
  // `isFromHere`: a car that the player owns was bought in this bazaar.
  void Set(OfferPtr offer, const std::string& carId, bool isFromHere, OnClick onClick);
  void SetDescription(const std::string& text);
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _car;
  Ref<Label> _description;                                           // may be missing
  std::string _purchasedFormat = "Purchased", _ownedText = "Owned";  // text keys

  bool _haveCar = false;
};

// A pack of parts or currency. It is grey once today's stock is sold.
class HalloweenBazaarItem : public HalloweenBazaarCell {
 public:
  void Set(OfferPtr offer, OnClick onClick);
  void RePaint();
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Label> _count, _available;
  std::string _availableText = "Left today: {0}";  // a text key
};

}  // namespace zr
