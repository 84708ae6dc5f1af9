/*
 * Opens game screens from the links in letters. GetDeepLink chooses a class by the link's id and
 * hands it the link; Use then checks IsValid and calls DoUse, which opens the screen. A link may
 * carry a parameter, such as a shop tab or a car, which is parsed only when the screen is opened.
 * SetLink has to come before the other calls, since without a link there is neither a parameter
 * nor a description.
 */
#include "ui/screens/inbox/deep_linking.h"

#include "foundation/localization/localization.h"
#include "meta/new_user_tasks/task_navigation.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/records.h"
#include "schema/types/mail.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

namespace {

template <class Screen>
class ScreenDeepLink : public BaseDeepLink {
 public:
  bool IsValid() const override {
    // A screen type for which the controller knows no name cannot be opened, so the link counts as
    // invalid.
    return !ScreenController::TryGetScreenNameByType(TypeOf<Screen>()).empty();
  }

 protected:
  // None without a parameter. One that names no member is logged with `complaint`.
  template <class E>
  std::optional<E> ParseParam(std::string_view complaint) const {
    if (!Link() || Link()->paramPrefabId.empty()) return std::nullopt;
    const std::optional<E> member = FindMemberIgnoringCase<E>(*Link()->paramPrefabId);
    // A wrong name is only logged and then treated like a missing one, so the screen still opens
    // in its default way.
    if (!member) LogError(complaint, *Link()->paramPrefabId);
    return member;
  }
};

class ShopScreenDeepLink : public ScreenDeepLink<ShopScreenWithTabs> {
  std::optional<ShopScreenWithTabs::CenteredOn> TryGetCenterOn() const {
    return ParseParam<ShopScreenWithTabs::CenteredOn>("Wrong tab = {0}");
  }

  void DoUse() override {
    const auto tab = TryGetCenterOn();
    // Without a usable tab the shop opens wherever its plain Open leads.
    tab ? ShopScreenWithTabs::Open(*tab) : ShopScreenWithTabs::Open();
  }
};

class EventHubDeepLink : public ScreenDeepLink<EventHUBScreen> {
  // The letter may come before the challenges are unlocked.
  bool IsValid() const override {
    return ScreenDeepLink::IsValid() &&
           NewUserTasksScreenValidator::ScreenIsAvailable(schema::DailyTaskScreen::ChallengeHub);
  }
  void DoUse() override { EventHUBScreen::ShowThroughDeepLink(); }
};

class UpgradeScreenDeepLink : public ScreenDeepLink<UpgradeScreen> {
  std::optional<schema::CarBaseId> GetCarBaseId() const {
    return ParseParam<schema::CarBaseId>("Wrong carId = {0}");
  }

  void DoUse() override {
    // A missing or unknown car falls back to the current one. The argument of value_or is
    // evaluated in either case, so a current car must exist even when the link names another.
    UpgradeScreen::Open(
        GetCarBaseId().value_or(Profile::Instance()->Fleets().CurrentFleet().CurrentCar()->BaseId()));
  }
};

}  // namespace

// Validity is checked at the moment of use, so a caller may call this without asking IsValid
// first. An invalid link opens nothing and leaves a log entry.
void BaseDeepLink::Use() {
  if (IsValid())
    DoUse();
  else
    LogError("DeepLink is not valid! (link={0})", _link ? schema::ToText(*_link) : std::string());
}

std::string BaseDeepLink::GetDescription() const {
  if (!_link) return {};
  const auto record =
      FindRecord(RemotePrefabsManager::Prefabs().mailLinks, &schema::MailLink::id, _link->linkPrefabId);
  if (!record || record->description.empty()) return {};

  const std::string description = Localize(record->description), param = GetParamText();
  // The parameter is itself a text key and is localized before it goes in: "Open {0}" with a
  // parameter that reads "Garage" becomes "Open Garage". With no parameter the description is
  // returned unformatted.
  return param.empty() ? description : Format(description, Localize(param));
}

std::unique_ptr<IDeepLink> DeepLinking::GetDeepLink(std::shared_ptr<const schema::Link> link) {
  // Copied out first, because the link is moved away below. A null link gives an empty id, which
  // matches none of the names.
  const std::string id = link ? *link->linkPrefabId : std::string();
  std::unique_ptr<IDeepLink> deepLink;
  // These ids must match in letter case, unlike the names in the parameter.
  if (id == "ShopScreen")
    deepLink = std::make_unique<ShopScreenDeepLink>();
  else if (id == "EventHub")
    deepLink = std::make_unique<EventHubDeepLink>();
  else if (id == "UpgradeScreen")
    deepLink = std::make_unique<UpgradeScreenDeepLink>();

  if (deepLink) deepLink->SetLink(std::move(link));
  return deepLink;
}

}  // namespace zr
