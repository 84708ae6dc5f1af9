#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/scene/object.h"

namespace zr {

class Button;
class FormatLabel;
class Label;
class Offer;
class UITimer;

// The badge with an offer's discount, as a percentage or as a multiple of its worth. Without a discount it hides.
class OfferDiscountView : public Component {
 public:
  void RepaintPercent(float fraction);
  void RepaintValue(int value);
  void SetVisible(bool percent, bool value);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _percentState, _valueState;
  Ref<FormatLabel> _discountPercentLabel, _xValueLabel;
};

// The button that takes an offer, or the mark that it has been taken with the time until it may come back.
class OfferPurchaseView : public Component {
 public:
  // `isOptional` tells which of the offer's two variants was taken. The profile has the rewards by then.
  using OnBuySuccess = std::function<void(const std::shared_ptr<Offer>& offer, bool isOptional)>;

  void Repaint(std::shared_ptr<Offer> offer, OnBuySuccess onBuySuccess, bool isOptional);
  void SetInteractable(bool value);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintDiscount(const Offer& offer);
  float GetDicount(const Offer& offer) const;
  int GetValue(const Offer& offer) const;
  void OnEndPurchaseCooldownTimer();
  void Take();

  // --- settings; every part may be missing ---
  Ref<Button> _purchaseButton;
  Ref<Label> _priceLabel;
  Ref<SceneObject> _notPurchasedStateGo, _purchasedStateGo;
  Ref<UITimer> _purchaseCooldownTimer;
  Ref<OfferDiscountView> _offerDiscountView;
  std::string _failedText = "The offer couldn't be taken. Please try again.";  // a text key

  // --- state ---
  std::shared_ptr<Offer> _offer;
  OnBuySuccess _onBuySuccess;
  bool _isOptional = false;
  bool _isWaitingForServer = false;
};

}  // namespace zr
