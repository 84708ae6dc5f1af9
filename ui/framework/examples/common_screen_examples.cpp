/*
 * Adds examples of the common popups, web views and network notices to the collection of screen
 * examples. Each entry names a screen and a variant and holds a routine that opens it with fixed
 * texts or settings. The entries are added while the program's static objects are set up, so no
 * call from elsewhere is needed.
 */
#include "foundation/settings/network_settings.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/framework/popups/web_view_screen.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/startup/reconnect_window.h"

namespace zr {
namespace {

// The issue is a template argument, so each instance is a function without parameters and fits
// into the table like the lambdas do.
template <NetworkReconnectWindow::TypeIssue issue>
Routine ShowIssue() {
  // Returning the call through co_return makes this a coroutine, which is how the Routine comes
  // about; a plain call would leave nothing to return.
  co_return NetworkReconnectWindow::Open()->ShowWindow(issue);
}

using TypeIssue = NetworkReconnectWindow::TypeIssue;

// The constant exists for the sake of its initializer, which does the adding. The second text
// tells examples of one screen apart: WebView occurs three times, with an empty variant, "privacy"
// and "licence".
const bool commonExamplesAdded = AddScreenExamples({
    {"MessageBox", "",
     []() -> Routine {
       MessageBox::Open(
           {"No opponents found", "Nobody is racing in your league right now. Try again in a moment."});
       // Without this statement the lambda would be no coroutine and would end without the Routine
       // that it promises.
       co_return;
     }},
    {"Warning_PopUp", "",
     []() -> Routine {
       WarningPopup::Open(WarningPopup::Desc{"Leave the race?",
                                             "You will lose the trophies that are at stake.", "LEAVE", "STAY"}
                              .Localized());
       co_return;
     }},
    {"WaitPopupScreen", "", []() -> Routine { co_return WaitPopupScreen::Open(true); }, true},
    {"WebView", "", []() -> Routine { co_return WebViewScreen::Open("https://example.org/privacy"); }},
    {"WebView", "privacy",
     []() -> Routine { co_return UILink::OpenWebView(NetworkSettings::Instance().privacyPolicyLink); }},
    {"WebView", "licence",
     []() -> Routine { co_return UILink::OpenWebView(NetworkSettings::Instance().eulaLink); }},
    {"NetworkIssue", "reconnect", ShowIssue<TypeIssue::Reconnect>},
    {"NetworkIssue", "update", ShowIssue<TypeIssue::Update>},
    {"NetworkIssue", "server_update", ShowIssue<TypeIssue::ServerUpdate>},
    {"NetworkIssue", "race_server", ShowIssue<TypeIssue::GameServerIssue>},
    {"NetworkIssue", "maintenance", ShowIssue<TypeIssue::Maintenance>},
    {"NetworkIssue", "account_in_use", ShowIssue<TypeIssue::ConcurrentAccess>},
    {"NetworkIssue", "unknown_account", ShowIssue<TypeIssue::UnknownAccount>},
    {"NetworkIssue", "untrusted_server", ShowIssue<TypeIssue::UntrustedServer>},
});

}  // namespace
}  // namespace zr
