#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Offer;

// A view of one offer. Its screen calls Init, activates it, and then calls OnShow and Repaint.
class BaseOfferPack : public Component {
 public:
  virtual Ref<Image> SceneView() const { return {}; }  // into which the offer's 3D scene is drawn
  virtual void Init(std::shared_ptr<Offer> offer) { _offer = std::move(offer); }
  virtual void OnShow();
  virtual void Repaint() = 0;
  const std::shared_ptr<Offer>& GetOffer() const { return _offer; }

 protected:
  std::shared_ptr<Offer> _offer;
};

}  // namespace zr
