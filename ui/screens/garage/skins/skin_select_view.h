/*
 * Declares the skin screen's view, its list item and the text keys for its gain button.
 * SkinSelectView owns a pool of SkinSelectItemView and fills both from the view model, while the
 * callbacks given to it carry the player's choices out. The Ref and Color members are bound by
 * name in the Describe methods, so a new one needs an entry there.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/content/resources.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/garage/skins/skin_select_view_model.h"

namespace zr {

class Button;
class CarCardOfferView;
class FormatLabel;
class Image;
class Label;
class Toggle;
class UICarIcon;
class UICarStarsView;

// Keys of the text table.
class SkinSelectLocalization : public Asset {
 public:
  std::string btnGainSelectText = "Wear", btnGainBuyText = "Buy";

  static void Describe(FieldTable& table);
};

// One skin in the list.
class SkinSelectItemView : public Component {
 public:
  std::function<void(schema::CarBaseId)> onClick;

  void Repaint(const SkinSelectItemViewModel& model);
  void ShowBuyVFX();

  void OnCreated() override;
  // A button that is switched off forgets its listener, so it reports no tap until the next
  // SkinSelectView::Repaint sets one again.
  void OnDisabled() override { onClick = {}; }
  static void Describe(FieldTable& table);

 private:
  void RepaintState(const SkinSelectItemViewModel& model);
  void RepaintPromo(schema::UniqueEvent event);

  Ref<Toggle> _toggle;
  Ref<Image> _background, _frame, _lockedIcon, _promoImage;
  Color _backgroundNormalColor, _backgroundSelectedColor, _backgroundLockedColor, _backgroundOfferColor;
  Color _frameNormalColor, _frameActiveColor, _frameSelectedColor, _frameLockedColor, _lockedIconNormalColor;
  Ref<UICarIcon> _carIcon;
  Ref<FormatLabel> _partsLabel, _priceLabel;
  Ref<SceneObject> _activeDoneMark, _promoView;
  Ref<SceneObject> _originLabel;  // where the skin comes from; the campaign gives all that aren't for sale
  Ref<CarCardOfferView> _offerView;
  Ref<Animator> _vfxAnimator;

  // The skin of the last Repaint, and what onClick is called with.
  schema::CarBaseId _skinCarBaseId = schema::CarBaseId::None;
};

// The skin screen's heading, its list, and the button that wears or buys the skin on the platform.
class SkinSelectView : public Component {
 public:
  // None hides the gain button; the other two choose its label and its callback.
  enum class SkinGainType { None, Select, Buy };

  void Init(std::function<void()> onClickSelect, std::function<void()> onClickBuy);
  void Repaint(const SkinSelectViewModel& model, const SkinSelectLocalization& localization,
               const std::function<void(schema::CarBaseId)>& onClickSkin, bool isSkinSuccessBought);
  // Init has to be called again before the next Repaint, which would otherwise give the button an
  // empty action.
  void ResetView() { _onClickSelect = _onClickBuy = {}; }
  static SkinGainType GetGainType(const SkinSelectViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarStarsView> _uiCarStarsView;
  Ref<Button> _btnGain;
  Ref<Label> _btnGainLabel;
  Ref<SkinSelectItemView> _skinButtonPrefab;
  Ref<SceneObject> _skinButtonCacheRectTransform;
  Ref<AnchoredRect> _skinListRectTransform;

  // Repaint hands one of these to the gain button, according to GetGainType.
  std::function<void()> _onClickSelect, _onClickBuy;
  UIPool<SkinSelectItemView> _skinButtonPool;
};

}  // namespace zr
