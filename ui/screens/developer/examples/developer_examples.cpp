/*
 * Registers the developer screens as screen examples, through the initialiser of a constant that
 * serves no other purpose here.
 */
#include "server/profile/profile.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/developer/account_screens.h"
#include "ui/screens/developer/network_screen.h"
#include "ui/screens/startup/unsupported_device.h"

namespace zr {
namespace {

const bool developerExamplesAdded = AddScreenExamples({
    {"NetworkScreen", "", []() -> Routine { co_return NetworkScreen::Show(); }},
    {"LoginScreen", "", []() -> Routine { co_return LoginScreen::Show(); }},
    {"SaveDataCollision", "",
     []() -> Routine {
       // The screen gets its own copy of the current profile in place of a server's, so both sides
       // start out equal. The cast drops the returned screen.
       co_return void(SaveDataCollisionScreen::ShowWithProfile(
           std::make_shared<schema::Profile>(Profile::Instance()->profile)));
     }},
    {"InitScreen", "", []() -> Routine { co_return InitScreen::Show(); }},
});

}  // namespace

}  // namespace zr
