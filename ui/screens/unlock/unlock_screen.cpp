/*
 * Shows one announcement and carries out the player's answer. Open stores the mode, parameter and
 * callback in a shared Announcement, RepaintAsync turns that into a model for the view, and
 * ExitScreen runs the callback and closes. Both answers copy what they still need before they
 * exit, and navigate only afterwards. A mode that can be shown needs a case in GetDesc as well as
 * in OnClickGo.
 */
#include "ui/screens/unlock/unlock_screen.h"

#include <stdexcept>
#include <utility>

#include "foundation/dev/automatic_popups.h"
#include "foundation/localization/localization.h"
#include "foundation/scenes/deep_link_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/leagues/league_slot_manager.h"
#include "schema/types/campaign.h"
#include "ui/features/feature_handlers.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/unlock/content_observers.h"
#include "ui/screens/unlock/unlock_screen_view.h"

namespace zr {

template struct Registered<UnlockScreen>;

namespace {

constexpr std::string_view putOff = "Later";  // has the turn, so that nothing else comes before the next race

// Kept in the world state, since Open fills it before the screen is there and ExitScreen is
// static. The callback is emptied when it runs; mode and parameter stay until the next Open.
struct Announcement {
  UnlockScreen::Mode mode = UnlockScreen::Mode::None;
  std::string param;
  std::function<void()> onClose;
};

std::optional<UnlockCampaignBlockViewModel> GetCampaignBlockDesc(const std::string& tierId) {
  const CampaignTierPtr tier = CampaignManager::Instance()->GetTierById(tierId);
  // An unknown id gives no model, and the view then hides this part.
  if (!tier) return std::nullopt;
  const schema::TCampaignTier& record = tier->Prefab();
  // The parameter is read only for tiers that are unlocked by stars; others show 0.
  const int stars = record.unlockType == schema::TTierUnlockType::Stars ? *record.unlockParam : 0;
  return {{{.carTier = *record.carTier,
            .backSprite = ToText(*record.carTier),
            .unlocked = tier->IsUnlocked(),
            .icon = ToText(*record.carImage),
            .unlockValue = stars,
            .closedOnStart = true,
            .unlockEffect = true,
            .starsToUnlock = stars,
            .sectionIcon = tier->GetComplexityIcon()}}};
}

std::optional<UnlockCampaignChapterViewModel> GetCampaignChapterDesc(const std::string& chapterId) {
  // Only the chapter's id is known, so the tiers are searched for the one that holds it. That tier
  // is also needed for the background, whose name joins the tier's and the chapter's class with an
  // underscore.
  for (const CampaignTierPtr& tier : CampaignManager::Instance()->Tiers())
    if (const CampaignChapterPtr chapter = tier->GetChapterById(chapterId))
      return {{{.id = chapter->Id(),
                .carClass = chapter->Class(),
                .backSprite = ToText(*tier->Prefab().carTier) + "_" + ToText(chapter->Class()),
                .starsCount = chapter->CurrentStars(),
                .maxStarsCount = ActiveCampaignChapter::maxStars,
                .tricksCount = chapter->CurrentTricks(),
                .maxTricksCount = ActiveCampaignChapter::numMainRaces,
                .hiddenObjectCount = chapter->CurrentHiddenObjects(),
                .maxHiddenObjectCount = ActiveCampaignChapter::numMainRaces,
                .unlocked = chapter->IsUnlocked(),
                .unlockEffect = true,
                .chapterNum = chapter->Number()}}};
  return std::nullopt;
}

std::optional<UnlockLeagueSlotViewModel> GetLeagueSlotDesc() {
  // The slot is looked up when the screen is painted and does not come with the announcement. If
  // there is none by then, the result is empty.
  const int slot = UnlockLeagueSlotObserver::GetAvailableSlot();
  const RaceEventPtr race =
      slot == UnlockLeagueSlotObserver::noSlot ? nullptr : LeagueSlotManager::GetRaceEventForSlot(slot);
  if (!race) return std::nullopt;
  const LeagueModeScreen::ModeSlotDesc desc = LeagueModeScreen::GetUnlockedLeagueSlotDesc(slot, *race);
  // The current and the previous state are the same, so the view has no difference to show.
  return {{desc, desc}};
}

}  // namespace

void UnlockScreen::Open(Mode mode, std::string param, std::function<void()> onClose) {
  if (AutomaticPopups::AreOn()) {
    // Stored before the screen opens, because painting reads it.
    WorldState<Announcement>() = {mode, std::move(param), std::move(onClose)};
    OpenAsync();
  } else if (onClose) {
    // Without popups the content counts as announced: the callback runs at once, and an
    // UnlockObserver's feature is unlocked through it.
    onClose();
  }
}

// The answer is kept as nothing but the name of the turn, so it holds as long as the turn has that
// name.
bool UnlockScreen::WasPutOff() { return WorldState<AutomaticPopups>().turn == putOff; }

Routine UnlockScreen::RepaintAsync() {
  _view->Init([this] { OnClickGo(); }, [this] { OnClickGoLater(); });
  co_await _view->Repaint(GetDesc());
}

UnlockScreenViewModel UnlockScreen::GetDesc() const {
  const Announcement& shown = WorldState<Announcement>();
  UnlockScreenViewModel model;
  for (const TitleDescription& option : _titleOptions)
    if (option.mode == shown.mode) model.title = option.title;

  switch (shown.mode) {
    case Mode::CampaignBlock: model.campaignBlock = GetCampaignBlockDesc(shown.param); break;
    case Mode::CampaignChapter: model.campaignChapter = GetCampaignChapterDesc(shown.param); break;
    case Mode::LeagueSlot: model.leagueSlot = GetLeagueSlotDesc(); break;
    // Modes without data of their own get an empty model, whose mere presence makes the view show
    // their part.
    case Mode::Challenge: model.challenge.emplace(); break;
    case Mode::LeagueMode: model.leagueMode.emplace(); break;
    case Mode::WeeklyChallenge: model.weeklySlot.emplace(); break;
    case Mode::RacePass: model.racePass.emplace(); break;
    // Reached by Mode::None, which must not come to a screen.
    default: throw std::logic_error(Format("No announcement is implemented for the mode {0}", shown.mode));
  }
  return model;
}

void UnlockScreen::ExitScreen() {
  // Runs before closing, because the closing changes the stack and makes the manager look again. A
  // feature still locked at that point would be new once more. Taking the callback out first
  // limits it to one run.
  if (const auto onClose = std::exchange(WorldState<Announcement>().onClose, {})) onClose();
  Close();
}

void UnlockScreen::OnClickGo() {
  // A copy, since the callback run by ExitScreen could lead to another Open that overwrites the
  // shared one.
  const Announcement shown = WorldState<Announcement>();
  ExitScreen();
  switch (shown.mode) {
    case Mode::CampaignChapter:
      // If no race in the chapter is available, the player gets the campaign map instead.
      if (const auto race = CampaignFeatureHandler::GetFirstAvailableRaceInChapter(shown.param))
        return CampaignMainScreen::OpenRace(race->Id(), true);
      [[fallthrough]];
    case Mode::CampaignBlock: return CampaignMainScreen::Open();
    case Mode::Challenge:
    case Mode::WeeklyChallenge: return EventHUBScreen::Open();
    case Mode::LeagueMode:
    case Mode::LeagueSlot: return LeagueModeScreen::Open();
    case Mode::RacePass: return DeepLinkManager::OpenScreenAndScene("SeasonsScreen", {}, true);
    case Mode::None: return;
  }
}

// The race pass brings the season's art into the garage, which takes a new load of the scene.
void UnlockScreen::OnClickGoLater() {
  // Taken before the exit, so that the look caused by closing already finds the turn occupied.
  AutomaticPopups::TakeTurn(putOff);
  const Mode mode = WorldState<Announcement>().mode;
  ExitScreen();
  // After the exit the top is the screen that lay below. It is opened again if a deep link can
  // lead there, and the garage otherwise.
  if (const Ref<BaseScreen> top = ScreenController::Instance().Top(); top && mode == Mode::RacePass)
    DeepLinkManager::OpenScreenAndScene(
        DeepLinkManager::CanOpen(top->Type().name) ? top->Type().name : "GarageScreen", {}, true);
}

// Merely closing would leave the announced feature locked.
void UnlockScreen::HandleBackPressed(OnComplete onComplete) {
  // Also takes the turn and runs the closing callback, through which an observer unlocks its
  // feature.
  OnClickGoLater();
  if (onComplete) onComplete();
}

void UnlockScreen::TitleDescription::Describe(FieldTable& table) {
  table.Field("mode", &TitleDescription::mode).Field("title", &TitleDescription::title);
}

void UnlockScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("titleOptions", &UnlockScreen::_titleOptions).Field("view", &UnlockScreen::_view);
}

}  // namespace zr
