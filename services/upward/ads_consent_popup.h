#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// AdsDataPopup, which asks for the consent to tailored ads and stores the choice in the client profile.
class AdsConsentPopup {
 public:
  class Absent;
  virtual ~AdsConsentPopup() = default;
  // `onComplete` gets false when the player closed the popup and kept an earlier choice.
  virtual void Open(std::function<void(bool chosen)> onComplete) = 0;
};

// Without a popup the game goes on, and no consent is stored or passed on.
class AdsConsentPopup::Absent : public AdsConsentPopup {
  void Open(std::function<void(bool)> onComplete) override { onComplete(true); }
};

}  // namespace zr
