/*
 * Adds ready-made openings of the first-start screens and of related popups to the program's
 * screen examples, each under a screen name and a variant. An entry is a routine that opens its
 * screen with made-up data, so that no real start, server or advert has to lead there. The list is
 * handed over while the namespace's constants are initialised, so nothing needs to call this code.
 */
#include "schema/enumerations/common.h"
#include "server/profile/profile.h"
#include "server/upward/sign_in_warning.h"
#include "services/ads/ads_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/first_start/known_servers_popup.h"
#include "ui/screens/first_start/parents_gate_popup.h"

namespace zr {
namespace {

const bool firstStartExamplesAdded = AddScreenExamples({
    {"KnownServers_PopUp", "",
     []() -> Routine {
       // The empty second member selects the ordinary question. As takeOver returns false, a click
       // on an address shows the text for an account in use.
       KnownServersPopup::Open({"192.168.1.77:8080",
                                "",
                                {"192.168.1.20:8080", "203.0.113.5:8080"},
                                [](size_t) { return false; },
                                [] {}});
       co_return;
     },
     ignoresBackKey},
    {"KnownServers_PopUp", "refused",
     []() -> Routine {
       // The refused address is also one of the known ones, so its button is still offered.
       KnownServersPopup::Open({"192.168.1.77:8080",
                                "203.0.113.5:8080",
                                {"192.168.1.20:8080", "203.0.113.5:8080"},
                                [](size_t) { return false; },
                                [] {}});
       co_return;
     },
     ignoresBackKey},
    {"CoppaScreen_V4", "", []() -> Routine { co_return void(CoppaScreenV4::OpenChooseAgeAndPrivacy()); },
     ignoresBackKey},
    {"CoppaScreen_V4", "tracking", []() -> Routine { co_return void(CoppaScreenV4::OpenTracking({})); },
     ignoresBackKey},
    {"AdsData_PopUp", "", []() -> Routine { co_return AdsManager::OpenGdprRelatedConsentPopup(); }},
    {"ParentGate_PopUp", "",
     []() -> Routine {
       // Open lets an adult through without showing the popup, so the account has to be a child's
       // first.
       Profile::Server().accountType = schema::TAccountType::Child;
       co_return ParentsGatePopup::Open([] {});
     }},
    {"Warning_PopUp", "signed_out", []() -> Routine { co_return Upward<SignInWarning>::Get().Show([] {}); }},
});

}  // namespace
}  // namespace zr
