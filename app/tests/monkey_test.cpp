#include <cstdlib>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "platform/maths/random.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/types/matchmaking.h"
#include "server/facade/network_service_manager.h"
#include "testing/event_calendar.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"
#include "ui/tutorial/items/tutorial_marker.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"
#include "ui/tutorial/scripted/tests/intro_player.h"

namespace zr {
namespace {

int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

// Taps, drags and presses keys at random, against a real game server whose connection drops and whose clock jumps.
// Nothing may log an error, and the garage must stay within reach. `./check` has a short run. A long one on request:
//
//   MONKEY_STEPS=5000 MONKEY_SEED=7 build/app_tests --gtest_filter='Monkey.*'
class Monkey : public LessonPlayer {
 protected:
  void Romp() {
    constexpr int stepsBetweenHomecomings = 50;
    constexpr size_t fewestScreens = 8;  // one whose taps reach nothing would find no fault either
    AutomaticPopups::SetOn(true);
    while (std::ssize(_trail) < _steps) {
      for (int i = 0; i < stepsBetweenHomecomings; ++i) Step(IsDriving() ? atTheWheel : whims);
      if (!GoHome()) return;
    }
    EXPECT_GE(_visited.size(), fewestScreens) << testing::PrintToString(_visited);
    if (_isLong) PrintMissedScreens();
  }

 private:
  // Something to do. Tells what it was, or nothing when there was no occasion for it.
  using Deed = std::string (Monkey::*)();
  struct Chance {
    int weight;
    Deed deed;
  };
  using Mood = std::vector<Chance>;
  static const Mood whims, atTheWheel, homesickness;

  void Step(const Mood& mood) {
    constexpr float longestPause = 0.5f, longestWait = 60;  // seconds
    const std::string screen = TopName();
    _visited.insert(screen);
    _trail.push_back(screen + ": " + DoSomething(mood));
    if (_isLong) std::printf("%s\n", _trail.back().c_str()), std::fflush(stdout);
    PassSlowly(_random.Range(0.0f, longestPause));
    for (float waited = 0; IsBusy() && waited < longestWait; waited += slowFrame) Frames(1, slowFrame);
    EXPECT_FALSE(IsBusy()) << Trail();
    CutRaceShort();
    LetFriendReact();
    for (const std::string& error : log.TakeAll())
      if (!IsOfTheMonkeysMaking(error) && _reported.insert(error).second)
        ADD_FAILURE() << error << "\n" << Trail();
  }

  std::string DoSomething(const Mood& mood) {
    int all = 0;
    for (const Chance& chance : mood) all += chance.weight;
    for (;;) {
      int draw = _random.Range(0, all);
      const auto drawn =
          std::ranges::find_if(mood, [&](const Chance& chance) { return (draw -= chance.weight) < 0; });
      if (std::string done = (this->*drawn->deed)(); !done.empty()) return done;
    }
  }

  bool GoHome() {
    constexpr int patience = 400;  // steps; a lesson has to be played to its end first
    for (int step = 0; step < patience; ++step, Step(homesickness))
      if (TopName() == "GarageScreen") return true;
    ADD_FAILURE() << "No way to the garage from " << StackNames() << " with "
                  << Join(NamedControls::Tappable(), " ") << "\n"
                  << Trail();
    return false;
  }

  // Calls that were on their way when the connection dropped, and letters and challenges that expired in the player's
  // hands.
  bool IsOfTheMonkeysMaking(const std::string& error) const {
    return (_hasLostConnection && error.find("Server(client side issue)") != std::string::npos) ||
           (_hasSlept && (error.find("MarkMailAsRead Error!") != std::string::npos ||
                          error.find("event_not_active") != std::string::npos));
  }

  // --- deeds ---

  std::string TapControl() { return TapOneWith({""}); }

  std::string TapWayOut() { return TapOneWith({"close", "Close", "btnBack", "BackButton", "exit", "Exit"}); }

  // Left to chance alone, races would be rare.
  std::string TapWayToRace() {
    return TapOneWith({"PlayButton", "LeaguesButtonUnlocked", "LeagueModeView", "ChallengesButton",
                       "EventHUB", "EventsListItem", "CampaignButton", "CampaignChapter", "playBtn", "raceB",
                       "RaceB"});
  }

  // A control whose name has one of the words.
  std::string TapOneWith(const std::vector<std::string_view>& words) {
    const auto control = NamedControls::AnyTappable(_random, [&](const std::string& name) {
      return std::ranges::any_of(words, [&](std::string_view word) { return name.find(word) != name.npos; });
    });
    if (!control) return {};
    Tap(control->pixel);
    return control->name;
  }

  // Alone, the random taps would take some hundred steps to do this.
  std::string ChooseAge() {
    if (!ScreensByName::IsTop("CoppaScreenV4")) return {};
    if (std::string accepted = TapOneWith({"acceptAgeAndPrivacyBtn"}); !accepted.empty()) return accepted;
    TapOneWith({"ageDropdown"});
    Pass(0.3f);
    Tap({float(Screen::Width()) / 2, _random.Range(0.3f, 0.5f) * float(Screen::Height())});
    return "an age";
  }

  std::string TapLessonsTarget() {
    const Ref<TutorialMarker> target = TutorialMarker::TapTarget();
    if (!target) return {};
    Tap(target->Get<AnchoredRect>()->ScreenRect().Center());
    return "what the lesson points at";
  }

  std::string GoOnward() { return TapOnward() ? "onward" : ""; }

  // Also finds the controls that have no name, such as the options of a dropdown.
  std::string TapAnywhere() {
    constexpr int tries = 30;
    Vec2 pixel;
    for (int i = 0; i < tries; ++i) {
      const Ref<Graphic> hit = Pointers::HitTest(pixel = AnyPixel());
      if (hit && hit->Object().GetInParents<Selectable>()) break;
    }
    Tap(pixel);
    return "tap anywhere";
  }

  std::string Drag() {
    const Vec2 from = AnyPixel(), to = AnyPixel();
    Input::PushTouch(0, Touch::Phase::Began, from);
    for (const float share : {0.3f, 0.6f, 1.0f}) {
      Frames(1);
      Input::PushTouch(0, share < 1 ? Touch::Phase::Moved : Touch::Phase::Ended, Lerp(from, to, share));
    }
    return "drag";
  }

  std::string GoBack() { return Press(Key::Back); }

  std::string Drive() {
    constexpr std::array keys{Key::Left, Key::Right, Key::Up, Key::Down, Key::Space};
    return Race::Instance() ? Press(keys.at(size_t(_random.Range(0, int(keys.size()))))) : "";
  }

  // The intro race ends only for a player who does what it teaches.
  std::string DriveIntro() {
    constexpr double longestRace = 240;  // seconds
    const auto isOver = [this] { return world.ActiveScene().Name() != "Track_tutorial"; };
    if (isOver()) return {};
    IntroPlayer player;
    EXPECT_TRUE(FramesUntil([&] { return isOver() || (player.Obey(), false); }, longestRace));
    return "the intro race";
  }

  // A friend of the player's makes all the moves that a party allows. The popups follow on the screens that let them.
  std::string MeetFriend() {
    using schema::TRpcMethod;
    const std::string version = "1.240";  // of the race servers
    const schema::Bytes player = FriendList::PlayerId();
    if (!_friend) _friend = OtherPlayer::Join();
    if (!FriendList::GetFriendByProfileId(_friend->id)) {
      _friend->Call<TRpcMethod::add_to_friends>({.targetProfileId = player});
      FriendList::AnswerInvite(_friend->id, true);
      return "a new friend";
    }
    switch (_random.Range(0, 5)) {
      case 0:
        _friend->Call<TRpcMethod::group_create>(
            {.gameServerVersion = version, .groupRace = schema::TGroupRace{.slotIdx = 1}});
        _friend->Call<TRpcMethod::group_invite>({.player = player});
        return "a friend invites";
      case 1:
        _friend->Call<TRpcMethod::group_request>({.player = player, .gameServerVersion = version});
        return "a friend asks to join";
      case 2:
        _friend->Call<TRpcMethod::group_accept_invite>(
            {.groupId = _friend->invitation.groupId, .gameServerVersion = version});
        return "a friend joins";
      case 3:
        _friend->Call<TRpcMethod::group_set_ready>(
            {.gameServerVersion = version, .state = FriendGroup::ReadyState::league_screen_ready});
        return "a friend is ready";
      default: _friend->Call<TRpcMethod::group_remove>(); return "a friend leaves";
    }
  }

  // As the friend's own game does: once all are ready it searches a race, and without race servers that fails at once.
  void LetFriendReact() {
    using enum FriendGroup::ReadyState;
    if (!_friend) return;
    _friend->client.Update(slowFrame);
    const auto& party = *_friend->group.players;
    const bool isReady = party.size() > 1 && std::ranges::all_of(party, [](const auto& member) {
                           return member->state == league_screen_ready;
                         });
    if (!isReady) return;
    _friend->Call<schema::TRpcMethod::start_matching>();
    _friend->Call<schema::TRpcMethod::group_set_ready>(
        {.gameServerVersion = "1.240", .state = league_screen});
  }

  std::string LoseConnection() {
    NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
    _hasLostConnection = true;
    return "lost connection";
  }

  std::string SleepOverNight() {
    _calendar.MoveTo(++_day);
    _hasSlept = true;
    return Format("day {0}", _day);
  }

  // --- helpers ---

  std::string Press(Key key) {
    Input::PushKey(key, true);
    PassSlowly(_random.Range(0.0f, 0.6f));
    Input::PushKey(key, false);
    Frames(1);
    return ToText(key);
  }

  static bool IsDriving() { return Race::IsOn() && !PlayerContext::Player().isRaceEnded; }

  // Races have tests of their own. Some are won here, and in some the time runs out.
  void CutRaceShort() {
    constexpr float length = 3;  // seconds
    if (!IsDriving() || RaceEndController::IsIntroRace() || RaceEndController::RaceTime() < length) return;
    _random.Range(0, 3) ? EndRaceForAll() : RaceEndController::Instance()->MakeAllFinish();
  }

  Vec2 AnyPixel() {
    return {_random.Value() * static_cast<float>(Screen::Width()),
            _random.Value() * static_cast<float>(Screen::Height())};
  }

  // Fewer frames show more screens in the same time.
  static constexpr float slowFrame = 0.05f;  // seconds
  void PassSlowly(float seconds) { Frames(RoundToInt(seconds / slowFrame), slowFrame); }

  static bool IsBusy() {
    return LoadingSceneManager::IsLoading() || NetworkServiceManager::IsAwaitingServer();
  }

  static std::string TopName() {
    return Stack().Top() ? std::string(Stack().Top()->Type().name) : "no screen";
  }

  static std::string StackNames() {
    std::map<int, std::string> names;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (ScreensByName::InStack(row.type)) names[ScreensByName::Find(row.type)->SortingOrder()] = row.type;
    std::string text;
    for (const auto& [order, name] : names) text += Format("{0} {1}, ", order, name);
    return text;
  }

  std::string Trail() const {
    constexpr size_t shown = 8;
    std::string text = Format("Step {0}, on {1}, after:", _trail.size(), TopName());
    for (size_t i = _trail.size() - std::min(shown, _trail.size()); i < _trail.size(); ++i)
      text += "\n  " + _trail[i];
    return text;
  }

  void PrintMissedScreens() const {
    std::string missed;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (!_visited.contains(row.type)) missed += " " + row.type;
    std::printf("%zu steps. Never reached:%s\n", _trail.size(), missed.c_str());
  }

  static constexpr int shortRun = 300;
  const int _steps = NumberFromEnvironment("MONKEY_STEPS", shortRun);
  const bool _isLong = _steps > shortRun;
  Random _random{static_cast<uint64_t>(NumberFromEnvironment("MONKEY_SEED", 1))};
  // Before, in or after one of the two limited-time events.
  int _day = _random.Range(0, EventCalendar::nextRound) + _random.Range(0, 2) * EventCalendar::seasonalStarts;
  EventCalendar _calendar{_day};
  bool _hasLostConnection = false, _hasSlept = false;
  std::unique_ptr<OtherPlayer> _friend;
  std::vector<std::string> _trail;
  std::set<std::string> _visited, _reported;
};

const Monkey::Mood Monkey::whims = {
    {600, &Monkey::TapControl}, {300, &Monkey::TapWayToRace}, {200, &Monkey::TapAnywhere},
    {150, &Monkey::TapWayOut},  {40, &Monkey::GoOnward},      {300, &Monkey::TapLessonsTarget},
    {80, &Monkey::Drag},        {60, &Monkey::GoBack},        {300, &Monkey::ChooseAge},
    {30, &Monkey::MeetFriend},  {5, &Monkey::LoseConnection}, {4, &Monkey::SleepOverNight}};

const Monkey::Mood Monkey::atTheWheel = {{500, &Monkey::Drive},       {300, &Monkey::TapLessonsTarget},
                                         {30, &Monkey::TapControl},   {30, &Monkey::TapAnywhere},
                                         {20, &Monkey::Drag},         {10, &Monkey::GoBack},
                                         {3, &Monkey::LoseConnection}};

const Monkey::Mood Monkey::homesickness = {{10'000, &Monkey::DriveIntro}, {1000, &Monkey::TapLessonsTarget},
                                           {1000, &Monkey::ChooseAge},    {300, &Monkey::TapWayOut},
                                           {300, &Monkey::GoBack},        {200, &Monkey::GoOnward},
                                           {100, &Monkey::TapControl},    {100, &Monkey::TapAnywhere}};

TEST_F(Monkey, BreaksNothingForAPlayerOfSomeWeeks) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Romp();
}

TEST_F(Monkey, BreaksNothingForANewPlayer) {
  BeginSession();
  StartServer();
  world.LoadScene("Init");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("CoppaScreenV4"); }));
  Romp();
}

}  // namespace
}  // namespace zr
