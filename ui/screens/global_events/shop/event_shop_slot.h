#pragma once

#include <string>
#include <vector>

#include "foundation/time/clock_jump.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class Image;
class Label;
class UIGrayscale;
class UIIconCurrency;

// The look that the shop slots of both kinds of event share. A slot shows either the item that a video earns, with its
// cooldown, or an item with its price and discount.
class EventShopSlot : public Component {
 public:
  virtual void OnClick() = 0;

  void SetFree(bool on);
  void SetAd(bool on);
  void SetGrayScale(float amount);
  void SetDiscountCounter(int purchasesLeft);
  void SetTimer(float seconds);
  void UpdateTimer(float seconds);

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  struct Price {
    int now = 0, withoutDiscount = 0;
    int discountsLeft = 0;
    std::string icon;  // a sprite tag
  };

  virtual const char* AdColor() const = 0;
  virtual void OnTimerEnd() = 0;  // also when the time left is out of date

  void ShowVideo(const std::string& reward, int cooldownSeconds);  // it can be taken when none are left
  void ShowPrice(const std::string& reward, const Price& price);
  void FlyReward(const std::string& reward);  // to the screen's counters

  Ref<Button> _button;

 private:
  void ShowReward(const std::string& reward, bool isEnabled, const Color& foreground,
                  const Color& background);

  // --- settings; the formats are text keys, and those of prices take the currency's icon as {1} ---
  Ref<UIIconCurrency> _currency;
  std::vector<Ref<UIGrayscale>> _grayscale;
  Ref<SceneObject> _freePanel, _watchAdPanel, _timerPanel, _costPanel, _oldCostPanel, _discountPanel;
  Ref<Label> _freeLabel, _watchAdLabel, _timerLAbel, _costLabel, _oldCostItem, _discountLabel;
  std::string _freeFormat = "FREE", _watchAdFormat = "Short break", _timerFormat;
  std::string _costFormat = "{1} {0}", _oldCostFormat = "{0}", _discountFormat = "Sale! {0} left";
  Ref<Image> _foregroundImage, _freeImageBkg, _costImageBkg;
  Color _colorFree, _colorStandard, _colorCost;
  Ref<SceneObject> _anim;          // plays its clip whenever it is switched on
  float _timeUpdatePeriod = 0.5f;  // seconds

  // --- state ---
  float _timeLeft = -1;  // seconds of the cooldown
  ClockJump _clockJump;
  float _timeToUpdateTimer = 0;  // seconds since the label was written
};

}  // namespace zr
