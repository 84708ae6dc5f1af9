#include "services/upward/screen_facts.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// Tells the services which screens are on the stack.
class ScreenReader : public Component, public ScreenFacts {
 public:
  void OnCreated() override { Upward<ScreenFacts>::Offer(this); }

 private:
  static ScreenController& Stack() { return ScreenController::Instance(); }
  // Also true for a class that derives from the named one.
  static bool IsTop(std::string_view screenClass) {
    const TypeInfo* type = FindType(screenClass);
    return type && type->from(Stack().Top().Get());
  }

  std::string TopName() const override { return ScreenExtentions::GetName(Stack().Top()); }
  std::string TopTabName() const override { return ScreenExtentions::GetTabName(Stack().Top()); }
  std::string UnderTopName() const override { return ScreenExtentions::GetName(Stack().UnderTop()); }
  std::string PreviousName() const override {
    return ScreenExtentions::GetName(Stack().TransitionData().previous);
  }
  bool IsGarageScreenTop() const override { return IsTop("GarageScreen"); }
  bool IsOfferScreenTop() const override { return IsTop("OfferSceneScreen"); }
};

template struct Registered<ScreenReader>;

}  // namespace zr
