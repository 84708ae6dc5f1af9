/*
 * Presents rewards as cards on a full screen and handles the button that collects them. There are
 * two ways in: a mail, whose collection is reported to the server, and a plain list of promo
 * rewards, for which _mail stays null and Collect only closes the screen and shows the new cars.
 * Both Repaint overloads call Clear first and then turn on just the parts they need. MailingState
 * lies outside the screen and links one opening to the next.
 */
#include "ui/screens/inbox/mailing_screen.h"

#include <algorithm>

#include "foundation/localization/numbers.h"
#include "meta/leagues/league_manager.h"
#include "meta/mail/inbox_manager.h"
#include "meta/mail/mail_wrapper.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/mail.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/events/common/event_images.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<MailingScreenEventTitle>;
template struct Registered<MailingScreenLeagueTitle>;
template struct Registered<MailingScreenMessageTitle>;
template struct Registered<MailingScreen>;

namespace {

// The static functions that open the screen use this before they have a screen, so it can't be
// held in members.
struct MailingState {
  std::string lastMailId;  // that was collected on this screen
  std::vector<schema::CarBaseId> newCarsByPromo;
};

}  // namespace

// --- the titles ---

void MailingScreenEventTitle::Repaint(const schema::Mail& mail) {
  const std::optional<schema::ChampionshipRewardInfo> result = GetChampionshipResult(mail);
  if (!result) return LogError("Can`t find championship reward info");
  const auto event = FindRecord(RemotePrefabsManager::Prefabs().gameEventPrefabs,
                                &schema::TGameEventPrefab::id, result->eventPrefabId);
  // A result whose event has no prefab leaves the pictures and the label as they were.
  if (!event) return;

  _imageBack->Repaint(*event);
  _imageIcon->Repaint(event->eventType);
  _imageClass->Repaint(event->eventType);
  _imageCar->Repaint(*event);

  // Places up to the largest number in placeAbs are shown exactly, later ones as a percentage.
  // With placeAbs of 1, 3 and 10, place 7 gives "7", while place 50 at 12 percent gives "12%". An
  // empty list has no maximum to take, so the limit becomes 0 and every place from 1 on is shown
  // as a percentage.
  const int cutOff = event->placeAbs.empty() ? 0 : std::ranges::max(*event->placeAbs);
  const std::string place = result->place <= cutOff
                                ? std::to_string(*result->place)
                                : LocalizeNumber(Format("{0}%", *result->placePercentage));
  _placeLabel->text = UIFontSprite::GetSpriteTag("icn_position", UIColor::White) + " " +
                      UIColor::GetColoredString(Localize(_placeText) + " " + place, UIColor::White);
}

void MailingScreenEventTitle::Describe(FieldTable& table) {
  using Self = MailingScreenEventTitle;
  table.Field("imageBack", &Self::_imageBack).Field("imageCar", &Self::_imageCar);
  table.Field("imageIcon", &Self::_imageIcon).Field("imageClass", &Self::_imageClass);
  table.Field("placeLabel", &Self::_placeLabel).Field("placeText", &Self::_placeText);
}

void MailingScreenLeagueTitle::Describe(FieldTable& table) {
  table.Field("leagueIcon", &MailingScreenLeagueTitle::_leagueIcon);
  table.Field("descriptionLabel", &MailingScreenLeagueTitle::_descriptionLabel);
}

void MailingScreenMessageTitle::Describe(FieldTable& table) {
  table.Field("titleLabel", &MailingScreenMessageTitle::_titleLabel);
  table.Field("descriptionLabel", &MailingScreenMessageTitle::_descriptionLabel);
}

// --- opening ---

Ref<MailingScreen> MailingScreen::Open(std::shared_ptr<schema::Mail> mail) {
  // The mail must not be null, and the caller has to expect an empty result. Only the latest id is
  // remembered: once A and then B have been collected, B is turned away but A is not.
  const std::string& lastMailId = WorldState<MailingState>().lastMailId;
  if (!lastMailId.empty() && lastMailId == *mail->id) return {};
  const Ref<MailingScreen> screen = SimpleScreen::Open();
  screen->Repaint(std::move(mail));
  return screen;
}

Ref<MailingScreen> MailingScreen::OpenAndroidPreRegistrationPromo(const ItemList& rewards) {
  FillNewCarBaseIds(rewards);
  const Ref<MailingScreen> screen = SimpleScreen::Open();
  screen->Repaint(rewards);
  // This has to follow Repaint, whose Clear hides the title.
  SetActiveSafe(screen->_anroidPreregTitle, true);
  return screen;
}

// The cars wait here until Collect takes them. The list is emptied first, so that cars of an
// earlier promo that was never collected don't show up with these. Rewards that name no car are
// passed over.
void MailingScreen::FillNewCarBaseIds(const ItemList& rewards) {
  std::vector<schema::CarBaseId>& cars = WorldState<MailingState>().newCarsByPromo;
  cars.clear();
  for (const std::string& reward : rewards)
    if (const CarInfo::DataPtr car = CarInfo::GetDataById(reward)) cars.push_back(car->baseId);
}

// --- painting ---

void MailingScreen::Clear() {
  // A null mail is what tells Collect that there is nothing to report to the server, so the mail
  // overload of Repaint sets its own only after this.
  _mail = nullptr;
  DestroyAndClear(_items);
  SetActiveSafe(
      std::vector<Ref<Component>>{_eventTitle, _leagueTitle, _messageTitle, _leagueIcon, _cupsLabel}, false);
  SetActiveSafe(_anroidPreregTitle, false);
}

void MailingScreen::Repaint(std::shared_ptr<schema::Mail> mail) {
  Clear();
  _mail = std::move(mail);
  PopulateRewardItems(RewardItemData::GetRewardItemsFromMail(*_mail));
  // Mail of any other type gets the player's current league as its heading.
  if (_mail->type != schema::MailType::EventChampReward) return RepaintLeague();
  SetActiveSafe(_eventTitle, true);
  _eventTitle->Repaint(*_mail);
}

void MailingScreen::Repaint(const ItemList& rewards) {
  Clear();
  PopulateRewardItems(RewardItemData::GetRewardItemsData(rewards, false));
}

void MailingScreen::RepaintLeague() {
  const auto& leagues = *RemotePrefabsManager::Prefabs().leagues;
  const auto current = LeagueManager::CurrentLeague();
  SetActiveSafe(_leagueIcon, true);
  // A player without a current league gets the icon of "league_0".
  IconManager::GetLeagueIconAsync(current ? *current->id : "league_0", IconInto(_leagueIcon));

  SetActiveSafe(_cupsLabel, !leagues.empty());
  if (leagues.size() > 1)
    _cupsLabel->text = Format("{0}-{1}", *leagues[0]->rating, *leagues[1]->rating - 1);
  else if (!leagues.empty())
    _cupsLabel->text = Format("{0}+", *leagues[0]->rating);
}

// The copy goes under the prototype's own parent, so each kind of card appears where its prototype
// was placed. _items keeps the copies alone, which lets Clear destroy them and leave the
// prototypes for the next painting.
template <class Card>
void MailingScreen::AddCard(Ref<Card> prototype, const RewardItemData& reward) {
  const Ref<Card> card = Copy(prototype, prototype->Object().Parent());
  SetActiveSafe(card, true);
  card->Set(reward);
  _items.push_back(card->Object());
}

void MailingScreen::PopulateRewardItems(const RewardItemData::List& rewards) {
  for (const RewardItemData::Ptr& reward : rewards) {
    // One missing entry is logged and skipped, so that the other rewards still appear.
    if (!reward) {
      LogError("Empty reward data");
      continue;
    }
    // Null for a reward that isn't a RewardItemCarData. The UpgradePart and Car cases use it
    // unchecked, so rewards of those two types must be of that class.
    const auto* car = dynamic_cast<const RewardItemCarData*>(reward.get());
    switch (reward->rewardType) {
      case DropType::Currency: AddCard(_itemCurrency, *reward); break;
      case DropType::Lootbox: AddCard(_itemLootbox, *reward); break;
      case DropType::UpgradePart:
        car->carData ? AddCard(_itemCarParts, *car) : AddCard(_itemMaterial, *car);
        break;
      case DropType::Car: car->isSkin ? AddCard(_itemCarSkin, *car) : AddCard(_itemCar, *car); break;
      default: break;
    }
  }
}

// --- collecting ---

void MailingScreen::OnEnabled() {
  // Collect switches the button off, so it has to be switched on again for the next showing.
  _collectBtn->interactable = true;
  _collectBtn->onClick.Add(this, &MailingScreen::Collect);
}

void MailingScreen::OnDisabled() {
  if (_collectBtn) _collectBtn->onClick.RemoveAll();
}

void MailingScreen::Collect() {
  if (!_mail) {
    Close();
    // Taking the list out of the state leaves it empty, so the same cars are not unpacked a second
    // time.
    if (const auto cars = std::exchange(WorldState<MailingState>().newCarsByPromo, {}); !cars.empty())
      UnpackScreen::AddNewCar(cars);
    return;
  }

  // A second tap must not send the same claim again while the answer is awaited.
  _collectBtn->interactable = false;
  // The result handler holds the mail itself and not the screen, so it can finish its work
  // whatever has become of the screen. A refused claim changes neither the mail nor lastMailId, so
  // Open will still accept that mail.
  BehindWaitPopup(InboxManager::Utils::MarkMailAsRead(_mail->id))
      .OnResult([mail = _mail](const schema::TMarkMailReadResponse& reply) {
        if (!reply.ok) return;
        mail->state = schema::TMailState::AttachmentApplied;  // also for the inbox and the list of events
        WorldState<MailingState>().lastMailId = mail->id;
        Profile::Instance()->ForceSaveProfile();
      })
      .OnComplete(this, [] { Close(); });
}

void MailingScreen::Describe(FieldTable& table) {
  using Self = MailingScreen;
  // This Describe hides the one of the base, so the base's fields are added by an explicit call.
  BaseScreen::Describe(table);
  table.Field("collectBtn", &Self::_collectBtn)
      .Field("leagueIcon", &Self::_leagueIcon)
      .Field("cupsLabel", &Self::_cupsLabel);
  table.Field("eventTitle", &Self::_eventTitle).Field("leagueTitle", &Self::_leagueTitle);
  table.Field("messageTitle", &Self::_messageTitle).Field("anroidPreregTitle", &Self::_anroidPreregTitle);
  table.Field("itemCurrency", &Self::_itemCurrency).Field("itemCar", &Self::_itemCar);
  table.Field("itemLootbox", &Self::_itemLootbox).Field("itemCarParts", &Self::_itemCarParts);
  table.Field("itemMaterial", &Self::_itemMaterial).Field("itemCarSkin", &Self::_itemCarSkin);
}

}  // namespace zr
