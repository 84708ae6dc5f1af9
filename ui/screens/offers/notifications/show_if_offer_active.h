#pragma once

#include <memory>
#include <vector>

#include "schema/enumerations/offers.h"
#include "ui/framework/loading/ui_grayscale.h"

namespace zr {

class Button;

// Shows some objects while the player has taken an offer of its type. Otherwise it shows others, and greys its pictures.
class ShowIfOfferActive : public Component {
 public:
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintObjects(bool isActive);
  void RepaintGrayscale(bool isActive);
  void InitGrayscaleController();
  void OnUpdateOffers();
  void OnClick() {}  // the button only swallows taps

  // --- settings ---
  schema::TOfferType _offerType = {};
  Ref<Button> _btn;  // may be missing
  std::vector<Ref<SceneObject>> _showIfActiveObjects, _showIfNotActiveObjects;
  std::shared_ptr<Shader> _grayscaleShader;  // null: the usual one
  std::vector<Ref<Image>> _grayscaleImages;
  std::vector<Ref<Label>> _grayscaleLabels;

  // --- state ---
  UIGrayscaleController _grayscaleController{"_Grayscale"};
  bool _isGrayscaleControllerInitialized = false;
};

}  // namespace zr
