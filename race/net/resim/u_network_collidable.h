#pragma once

#include "platform/scene/object.h"

namespace zr {

namespace UNetworkPhysics {
class Sample;
}

// On the body of a sample: makes it react to other samples and to walls as its car would. The reaction goes into the
// sample's state. Nobody is damaged, and nothing is shown or heard.
class UNetworkCollidable : public Component {
 public:
  Ref<UNetworkPhysics::Sample> sample;

  void OnContactBegin(const Contact& contact) override { ProcessContact(contact, true); }
  void OnContactStay(const Contact& contact) override { ProcessContact(contact, false); }
  static void Describe(FieldTable&) {}

 private:
  void ProcessContact(const Contact& contact, bool isFirst);
  void ProcessCarContact(const Contact& contact, UNetworkPhysics::Sample& other);
  void ProcessWallContact(const Contact& contact, bool isFirst);
};

}  // namespace zr
