#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/offers.h"

namespace zr {

class Button;
class Image;
class Label;
class Offer;
class Sprite;
class UITimer;

// A button that advertises the most important current offer of its types, and lets that offer open by itself. On a
// screen about one car it shows only offers of that car, unless the player came straight from the main menu.
class OfferNotificationWidget : public Component {
 public:
  bool ContainsOfferType(schema::TOfferType type) const;
  void Repaint();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsVisible(const Offer* offer);
  void UpdateUI(const Offer& offer, std::shared_ptr<Sprite> icon);
  void OnUpdateOffers();
  static void OnEndTimer();
  void OnClick();
  void StartTryAutoOpenCoroutine(std::shared_ptr<Offer> offer, std::function<void(bool)> onEnd);
  void StopTryAutoOpenCoroutine() { _tryAutoOpenCoroutine.Stop(); }
  void OnAutoOpenEnded(bool isOpened);

  // --- settings; the parts of the content may be missing ---
  std::vector<schema::TOfferType> _offerTypes;
  Ref<SceneObject> _content;
  Ref<Label> _nameLabel;
  Ref<Image> _iconImage, _iconImage2;
  Ref<UITimer> _timer;
  Ref<Button> _button;

  // --- state ---
  std::shared_ptr<Offer> _offer;
  Routine _tryAutoOpenCoroutine;
};

}  // namespace zr
