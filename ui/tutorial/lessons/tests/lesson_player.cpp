/*
 * Plays the game through its own screens, so that tests can watch the lessons run. PlayUntil is
 * the loop behind it: it lets a moment pass, checks the goal, and then tries to follow the shown
 * step, to finish a race or to tap a button that leads on. When none of this applies for a while,
 * it runs the test's errand. BeginSession has to come before the first scene loads, and again
 * whenever Restart has built a new world. Steps, taps, boxes and unlocks are gathered on the way
 * for the tests to judge.
 */
#include "ui/tutorial/lessons/tests/lesson_player.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/dev/tutorial_skip.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/unbiased_time.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/canvas/graphic.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scoring/race_stats.h"
#include "schema/enumerations/common.h"
#include "schema/types/lootboxes.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/startup/reconnect_window.h"
#include "ui/tests/screen_inspection.h"
#include "ui/tutorial/comics/comics_tutorial_popup.h"
#include "ui/tutorial/items/tutorial_marker.h"
#include "ui/tutorial/items/tutorial_trigger.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"
#include "ui/tutorial/scripted/tests/intro_player.h"
#include "ui/widgets/buttons/screen_buttons.h"

namespace zr {
namespace {

// The buttons that lead on from results, rewards and announcements.
constexpr std::string_view onwardButtons[] = {"ComicsTutorialView.btnOk",
                                              "ComicsTutorialView.btnRightArrow",
                                              ".collectBtn",
                                              ".collectButton",
                                              ".proceedBtn",
                                              ".continueBtn",
                                              ".tapToContinueButton",
                                              ".nextButton",
                                              ".btnNext",
                                              ".btnContinue",
                                              ".btnTapArea",
                                              ".nextBtn",
                                              ".buttonClaim",
                                              ".btnAccept",
                                              ".buttonOk",
                                              ".notNowBtn",
                                              ".buttonCancel",
                                              "WatchAdActionButton.cancelButton",
                                              "CollectionsProfileLevelUpView.button",
                                              "BeforeRacePopup.raceBtn",
                                              "LootboxOpeningScreen.openBtn",
                                              "SeasonsRewardView.okBtn",
                                              "SeasonsLevelUpView.btnOk",
                                              "UnlockScreenView.laterButton",
                                              "FirstDaysLoginRewardsView.btnClaim",
                                              "FirstDaysLoginRewardsView.btnClose",
                                              ".btnConvert",
                                              ".buttonExitToGarage",
                                              ".selectOk"};

// TapOnward comes to these only after it has found no onward button.
constexpr std::string_view screensToClose[] = {"ReceivingRewardsPopup", "OfferSceneScreen", "InboxPopup"};

constexpr int displayHeight = 720;

// Text that is no number gives a width of 0, so LESSON_WIDTH has to be a plain count of pixels.
int DisplayWidth() {
  const char* width = std::getenv("LESSON_WIDTH");
  return width ? std::atoi(width) : 1280;
}

// Gives the answers to both sides: consent goes into the client's profile, and the account type to
// the server.
void SkipAgeGate() {
  Profile::Client().acceptedAccount = true;
  Profile::Client().gdprConsent = schema::TBoolWithNone::True;
  server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});
}

// Tests run faster than the server's clock, and a box that only the client takes for ready doesn't open.
void SetClockToServer() {
  // The clock moves when the reply arrives, and nothing here waits for it. Follow lets 0.6 seconds
  // pass afterwards.
  server::GetTime().OnResult([](const schema::TTimeResponse& reply) {
    UnbiasedTime::SetServerTime(FromUnixTimeStampMilliseconds(*reply.epochMilli));
  });
}

Rect PixelsOf(const Component& component) { return component.Get<AnchoredRect>()->ScreenRect(); }

}  // namespace

LessonSurroundings::LessonSurroundings() {
  // Without the variable the folder's name stays empty, which is how the destructor and
  // TakePicture know that no display is open.
  const char* folder = std::getenv("LESSON_PICTURES");
  if (!folder) return;
  picturesFolder = folder;
  std::filesystem::create_directories(picturesFolder);
  Device::Open({DisplayWidth(), displayHeight, false, "Lessons"});
  // The display rests between pictures; TakePicture wakes it for its own frames.
  Device::SetPaused(true);
}

// LessonPlayer names this base before ScreenTest, so it is destroyed last, and the display closes
// after the world has gone.
LessonSurroundings::~LessonSurroundings() {
  if (!picturesFolder.empty()) Device::Close();
}

void LessonPlayer::BeginSession() {
  WorldState<TutorialSkip>().isOn = false;
  AutomaticPopups::SetOn(true);
  // The autopilot takes the flag at this moment, so a test has to set drivesRaces before it starts
  // the game.
  RaceStarter::SetAutopilot(drivesRaces);
  Screen::Set(DisplayWidth(), displayHeight);
  // Owns the listener below. Each session gets a new one.
  _session = std::make_unique<Living>();
  FeaturesLocker::onNewUnlock.Add(_session.get(), [this](Feature feature) {
    // An unlock that isn't persistent yet is passed over. AddOnce keeps the order of the first
    // announcements and drops repeats, such as those after a restart.
    if (FeaturesLocker::IsUnlockedPersistent(feature)) AddOnce(unlocked, feature);
  });
}

void LessonPlayer::CountTutorialBoxes() {
  // Only a rise in the number of boxes held counts. From 0 to 1 adds one; from 1 to 0, when the
  // box has been opened, the difference is -1 and max makes it 0. The number held survives
  // Restart, so a box that is still there afterwards isn't counted twice.
  const int held = int(std::ranges::count_if(LootboxStatus::GetAllSlots(), [](const auto& slot) {
    return slot.state != LootboxStatus::State::Empty && slot.cfg && slot.cfg->tutorial;
  }));
  tutorialBoxesGot += std::max(held - std::exchange(_tutorialBoxesHeld, held), 0);
}

void LessonPlayer::PlayIntroRace() {
  constexpr double longestIntro = 240;  // seconds
  BeginSession();
  StartServer();
  const Living adult;
  // Added before the scene loads, so that the first sync finds it.
  GameServerLink::onSyncSuccess.Add(&adult, &SkipAgeGate);
  world.LoadScene("Init");
  IntroPlayer player;
  // In each frame that isn't the last, the comma lets the player obey and then yields false, so
  // that the wait goes on.
  ASSERT_TRUE(FramesUntil([&] { return IntroPlayer::IsDone() || (player.Obey(), false); }, longestIntro));
}

void LessonPlayer::StartAfterIntroRace() {
  BeginSession();
  const Living graduate;
  // The steps are completed within the sync, when the profile has come from the server, and not
  // before it.
  GameServerLink::onSyncSuccess.Add(&graduate, [] {
    using enum TutorialStepName;
    for (const TutorialStepName step : {Step1LaunchFirstRace, Step1PrepareRace, Step1Intro, Step1Intro3,
                                        Step2ReachFinish, Step2Unpacking, Step3FirstCar})
      Tutorial().CompleteStep(step, true);
    Tutorial().SaveCompletedSteps();
    SkipAgeGate();
  });
  StartGame();
}

// --- interruptions ---

void LessonPlayer::Restart() {
  // The copy is made while the old world still stands, so whatever that world writes on its way
  // out is lost, as in a crash. The counter gives each restart a folder of its own: 1, 2, 3.
  const std::filesystem::path saved = savedGames.Path() / std::to_string(++_restarts);
  std::filesystem::copy(world.GetSettings().dataFolder, saved, std::filesystem::copy_options::recursive);
  // Read before the old world goes and given to the new one before its first scene, so that the
  // player comes back to the same server.
  const std::string server = NetworkSettings::Instance().ServerUrl();
  // The world is rebuilt in the same place, so references to it stay good. Between these two lines
  // there is none, and nothing may use it.
  std::destroy_at(&world);
  std::construct_at(&world, World::Settings{.dataFolder = saved.string(), .drawing = Device::IsOpen()});
  BeginSession();
  NetworkSettings::Instance().UseServer(server);
  world.LoadScene("Init");
  // The garage need only be somewhere in the stack, as a popup or a lesson may already lie on top
  // of it.
  EXPECT_TRUE(
      FramesUntil([] { return GarageScreen::InStack() && !NetworkServiceManager::IsAwaitingServer(); }));
}

void LessonPlayer::DropConnection() {
  const Living listener;
  bool isSynchronised = false;
  // Added before the connection is cut, so that the sync can't slip by. To ask only whether the
  // server is awaited might end the wait before the reconnection has begun.
  GameServerLink::onSyncSuccess.Add(&listener, [&] { isSynchronised = true; });
  NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();  // it connects again by itself
  EXPECT_TRUE(FramesUntil([&] { return isSynchronised && !NetworkServiceManager::IsAwaitingServer(); }));
}

// --- playing ---

bool LessonPlayer::PlayLesson(Block block, const std::function<void()>& errand) {
  // A lesson that is complete already returns true after one glance, without a move or an errand.
  return PlayUntil([block] { return TutorialManager::IsBlockComplete(block); }, errand);
}

// Gives up after 300 glances of 0.4 seconds, about two minutes of game time, in which no new step
// was seen and no race began or ended. An earlier failure of the test ends the loop at the next
// turn. In both cases the result is false and the screen's state is reported.
bool LessonPlayer::PlayUntil(const std::function<bool()>& isDone, const std::function<void()>& errand) {
  constexpr float glance = 0.4f;  // seconds between the player's moves
  constexpr int glancesToRest = 4, patience = 300;
  for (int glances = 0, idle = 0; glances < patience && !HasFailure(); ++glances) {
    const size_t stepsBefore = shownSteps.size();
    const bool wasInRace = bool(Race::Instance());
    Pass(glance);
    CountTutorialBoxes();
    if (isDone()) return true;
    // The order counts, as the first of these that applies ends the glance. Nothing is tapped
    // during loading or while the server is awaited, and a shown step goes before the race and the
    // onward buttons, which might otherwise be tapped behind the lesson's back.
    const bool isBusy = LoadingSceneManager::IsLoading() || NetworkServiceManager::IsAwaitingServer() ||
                        Follow(ShownStep()) || FinishRace() || TapOnward();
    // With no lesson running, the errand comes at the fifth idle glance (5 > 4), after about 2
    // seconds. While a lesson runs it comes at the 21st (21 > 20), after about 8. In a race it
    // waits.
    idle = isBusy ? 0 : idle + 1;
    // A lesson may be waiting for an animation, so the player gives it longer.
    if (idle > glancesToRest * (TutorialManager::IsRunning() ? 5 : 1) && errand && !Race::Instance()) {
      errand();
      idle = 0;
    }
    // A step seen before doesn't renew the patience, so a lesson that goes round in circles still
    // ends as stuck.
    if (shownSteps.size() > stepsBefore || wasInRace != bool(Race::Instance())) glances = 0;
  }
  TakePicture("stuck");
  ADD_FAILURE() << "Stuck on " << ScreenExtentions::GetName(Stack().Top()) << " in the lesson "
                << ToText(TutorialManager::Instance()->CurrentBlockType()) << " after "
                << (shownSteps.empty() ? "" : shownSteps.back()) << " with the buttons "
                << testing::PrintToString(NamedControls::Tappable()) << " after the taps\n"
                << Join(forcedTaps, "\n");
  return false;
}

std::string LessonPlayer::ShownStep() {
  const TutorialManager::BlockPtr& block = TutorialManager::Instance()->CurrentBlock();
  // A step whose popup isn't on top counts as not shown, which leaves the glance to the race or to
  // the screen that covers it.
  const bool isShown = Stack().IsTop<DynamicTutorialPopup>() || Stack().IsTop<ComicsTutorialPopup>();
  return isShown && block && block->CurrentStep() ? block->CurrentStep()->Uid() : "";
}

// Returns false only without a step. Otherwise the glance is used up, even if nothing could be
// tapped.
bool LessonPlayer::Follow(const std::string& uid) {
  if (uid.empty()) return false;
  const bool isNew = AddOnce(shownSteps, uid);
  // The exchange stores the new uid and compares the old one, so the pause comes once per change
  // of step and not before each repeated tap. If the step has changed during the pause, the next
  // glance deals with what is shown then.
  if (std::exchange(_lastStep, uid) != uid) {
    SetClockToServer();
    Pass(0.6f);  // lists glide into place
    if (ShownStep() != uid) return true;
  }
  if (isNew) {
    // The step is in the list already, so the first picture gets 101, and the files sort in the
    // order of the steps.
    TakePicture(Format("{0}_{1}", 100 + shownSteps.size(), uid));
    if (Stack().IsTop<DynamicTutorialPopup>()) InspectHint(uid);
    // After an interruption the screen with the target may be gone, so nothing is tapped in this
    // glance.
    if (onNewStep && onNewStep(uid)) return true;
  }
  constexpr std::string_view comicsOk = "ComicsTutorialView.btnOk";
  if (std::ranges::count(NamedControls::Tappable(), comicsOk) > 0) {
    NoteTap(uid);
    Click(comicsOk);
    return true;
  }
  const Ref<TutorialMarker> target = TutorialMarker::TapTarget();
  if (target &&
      !target->Object().GetInParents<TutorialHintPlacer>()) {  // what only tells something passes by itself
    NoteTap(uid);
    Tap(PixelsOf(*target).Center());
  }
  return true;
}

void LessonPlayer::InspectHint(const std::string& uid) const {
  SCOPED_TRACE(uid);
  const Ref<TutorialHintPlacer> hint = Stack().Top()->Object().GetInChildren<TutorialHintPlacer>();
  ASSERT_TRUE(hint);
  // Each fault is added without leaving the method, so that one run reports them all.
  for (const std::string& fault : InspectScreen(hint->Object())) ADD_FAILURE() << fault;
  EXPECT_TRUE(ScreenController::ScreenIsActive(Stack().UnderTop()))
      << "Below the hint, " << ScreenExtentions::GetName(Stack().UnderTop()) << " is hidden.";
  const Ref<TutorialMarker> target = TutorialMarker::TapTarget();
  // A target that is part of the hint lies within its area by nature, so only one outside it is
  // checked.
  if (!target || target->Object().IsChildOf(hint->Object())) return;
  // The centre is what counts, because Follow taps there.
  EXPECT_FALSE(PixelsOf(*hint).Contains(PixelsOf(*target).Center())) << "The hint covers its target.";
}

// With pictures, each screen that asks for a tap gets one.
void LessonPlayer::NoteTap(std::string_view what) {
  const std::string tap = Format("{0}: {1}", ScreenExtentions::GetName(Stack().Top()), what);
  // Only the last entry is compared. Tapping A, A, B, A is noted as A, B, A.
  if (!forcedTaps.empty() && forcedTaps.back() == tap) return;  // the player was too impatient
  forcedTaps.push_back(tap);
  // The number runs through the whole test, from 1001 on, even when the test empties forcedTaps
  // between races.
  TakePicture(Format("tap_{0}_{1}", 1000 + ++_taps, ScreenExtentions::GetName(Stack().Top())));
}

void LessonPlayer::TakePicture(const std::string& name) {
  if (picturesFolder.empty()) return;
  // The display has to draw before it can be read. These two frames also move the game on a
  // little.
  Device::SetPaused(false);
  Frames(2);
  std::ofstream(picturesFolder + "/" + name + ".png", std::ios::binary) << Device::ReadScreen()->EncodePng();
  Device::SetPaused(true);
}

// The league's lesson pauses on the way, so its race is driven until the last pause is over. Any other is won at once.
bool LessonPlayer::FinishRace() {
  // False means that there is no race to finish; true keeps the loop from tapping onward while one
  // is still going on.
  if (!Race::Instance() || PlayerContext::Player().isRaceEnded) return false;
  if (NetworkReconnectWindow::IsActive()) return false;  // the race server is gone
  if (drivesRaces) return true;
  // A pause is ahead as long as the trigger leagues_gate_again hasn't fired, or while a step is
  // still current after it. IsRunning has to be asked first, as the last term uses the current
  // block.
  const bool hasPausesAhead = Tutorial().IsFirstLeagueRace() && TutorialManager::IsRunning() &&
                              (!DynamicTutorialTrigger::IsTriggered(Block::Leagues, "leagues_gate_again") ||
                               TutorialManager::Instance()->CurrentBlock()->CurrentStep());
  if (!RaceEndController::IsGameStarted() || Time::Scale() < 1 || hasPausesAhead) return true;
  if (isBestOfTeam && Tutorial().IsFirstLeagueRace()) {
    // That is 30 seconds.
    constexpr int unbeatable = 3000;  // hundredths of a second
    RaceStats::AddStatWithCostForCar(PlayerContext::Player(), RaceStatsType::GateTime, unbeatable,
                                     unbeatable);
    Pass(0.3f);  // the scores follow
  }
  if (Race::IsCampaign()) CampaignManager::CheatWin();
  EndRaceForAll();
  return true;
}

void LessonPlayer::EndRaceForAll() {
  // The player ends before his rivals, which gives him the first place. The rivals are taken from
  // a copy of the list, so that the loop stands even if ending a car changes the list.
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  for (const ParticipantPtr& rival : std::vector(Race::Instance()->Opponents()))
    if (!rival->isNotPlayable) RaceEndController::Instance()->CarEndRace(*rival, true);
}

// Makes at most one choice per call and goes from the particular to the general: the leagues'
// announcement, then the onward buttons, then screens that need a tap of their own.
bool LessonPlayer::TapOnward() {
  if (Stack().IsTop<GarageScreen>()) return false;  // saves the search
  const std::vector<std::string> tappable = NamedControls::Tappable();
  // Has to come before the onward buttons, since laterButton is among them and would put the
  // leagues off.
  const Ref<SceneObject> leagues = Find("UnlockScreenView.unlockLeagueModeView");
  if (!putsLeaguesOff && leagues && leagues->IsActive() &&
      Contains(tappable, std::string("UnlockScreenView.goNowButton"))) {
    NoteTap("leagues");
    Click("UnlockScreenView.goNowButton");
    return true;
  }
  const auto result = Stack().GetScreen<CampaignResultScreen>();
  if (result && result == Stack().Top() && result->CurrentTabName() == "extra_goal") {
    Pass(7);  // such pages go on by themselves, except for the last one
    if (result->CurrentTabName() != "extra_goal") return true;
  }
  // The outer loop runs over the endings, so the order of onwardButtons decides when several
  // buttons can be tapped. An ending with a dot in front fits the button of any view; the full
  // names fit one view.
  for (const std::string_view ending : onwardButtons)
    for (const std::string& name : tappable)
      if (name.ends_with(ending)) {
        NoteTap(name);
        Click(name);
        return true;
      }
  if (ScreensByName::IsTop("CarSelectScreen")) return Click("CarListCardView.button"), true;
  if (std::ranges::any_of(screensToClose, &ScreensByName::IsTop)) {
    // The back key does nothing in the tutorial, so each needs a button. The first may be the dimmed background.
    NoteTap("close");
    const auto buttons = Stack().Top()->Object().GetAllInChildren<UICloseButton>();
    if (!buttons.empty()) Tap(PixelsOf(*buttons.back()).Center());
    return true;
  }
  if (!ScreensByName::IsTop("UnpackScreen")) return false;
  NoteTap("car");
  Tap(Vec2{float(Screen::Width()), float(Screen::Height())} / 2);
  return true;
}

}  // namespace zr
