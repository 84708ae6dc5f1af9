#include "server/profile/profile.h"
#include "server/upward/sign_in_warning.h"
#include "services/ads/ads_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/first_start/parents_gate_popup.h"

namespace zr {
namespace {

const bool firstStartExamplesAdded = AddScreenExamples({
    {"CoppaScreen_V4", "", []() -> Routine { co_return void(CoppaScreenV4::OpenChooseAgeAndPrivacy()); }},
    {"CoppaScreen_V4", "tracking", []() -> Routine { co_return void(CoppaScreenV4::OpenTracking({})); }},
    {"AdsData_PopUp", "", []() -> Routine { co_return AdsManager::OpenGdprRelatedConsentPopup(); }},
    {"ParentGate_PopUp", "",
     []() -> Routine {
       Profile::Server().accountType = schema::TAccountType::Child;
       co_return ParentsGatePopup::Open([] {});
     }},
    {"Warning_PopUp", "signed_out", []() -> Routine { co_return Upward<SignInWarning>::Get().Show([] {}); }},
});

}  // namespace
}  // namespace zr
