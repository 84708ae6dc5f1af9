#include <malloc.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <thread>

#include "app/options.h"
#include "app/pacer.h"
#include "app/player_folder.h"
#include "app/race_referee.h"
#include "app/race_server_program.h"
#include "app/script.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/dev/tutorial_skip.h"
#include "foundation/settings/network_settings.h"
#include "meta/modes/start_request.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/content/resources.h"
#include "platform/core/application.h"
#include "platform/core/hardware.h"
#include "platform/core/terminal_log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/random.h"
#include "platform/scene/world.h"
#include "platform/sound/sound.h"
#include "platform/sound/sound_data.h"
#include "race/net/session/u_network_time.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_result.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scene/race_trial.h"
#include "rendering/quality/quality_profile.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "ui/matchmaking/network_game.h"
#include "ui/screens/first_start/known_servers_popup.h"

namespace zr {
namespace {

constexpr double fixedFrameSeconds = 1 / 60.0;

std::string ReadWhole(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::invalid_argument("There is no file " + file);
  return {std::istreambuf_iterator<char>(in), {}};
}

void ListRaces() {
  const World world;
  for (const std::string& race : RaceTrial::Races()) std::puts(race.c_str());
}

schema::CarBaseId CarOf(const Options& options) {
  if (options.car.empty()) return schema::CarBaseId::None;
  if (const auto car = ParseEnum<schema::CarBaseId>(options.car)) return *car;
  throw std::invalid_argument("There is no car " + options.car);
}

// An account goes with its server to a new address, if the player says so. `chosen` becomes the old one, or empty for a new
// account; what it holds already was refused there. False when he leaves the game instead.
bool AskForKnownServer(PlayerFolder& folder, std::string& chosen, const Options& options, Script& script) {
  const std::vector<std::string> known = folder.KnownServers();
  if (known.empty()) return true;
  World world({.drawing = !options.undrawn});
  bool isAnswered = false;
  KnownServersPopup::Question question{.address = PlayerFolder::AddressOf(folder.Server()),
                                       .refused = PlayerFolder::AddressOf(chosen)};
  question.takeOver = [&](size_t server) {
    chosen = known[server];
    return isAnswered = folder.TakeOver(chosen);
  };
  question.startAnew = [&] {
    chosen.clear();
    folder.StartAnew();
    isAnswered = true;
  };
  std::ranges::transform(known, std::back_inserter(question.known), &PlayerFolder::AddressOf);
  world.onSceneLoaded.AddForever([&](Scene&, LoadMode) { KnownServersPopup::Open(question); });
  world.LoadScene("KnownServers");
  while (!isAnswered && !Device::IsClosing() && !Application::quitRequested) {
    script.Play();
    world.Frame();
  }
  return isAnswered;
}

// Where the processor draws and has few cores, a race in the usual size would stutter.
void OpenDevice(const Options& options, Device::Settings settings) {
  constexpr int coresForUsualSize = 6;
  if (options.width) settings.width = options.width, settings.height = options.height;
  Device::Open(settings);
  if (!options.width && Device::Info().IsSoftware() && Hardware::Current().usableCores < coresForUsualSize)
    Device::Resize(854, 480);
  Device::Appear();
}

// The player's other devices get what he did in the last seconds, too. The answer may be that one of them has gone on meanwhile,
// which this device has to know at its next start.
void UploadLastProgress(World& world) {
  using namespace std::chrono;
  const Ref<Profile> profile = Profile::Instance();
  if (!profile) return;
  // Without a connection the progress waits in the profile's file, which is written a frame after the last change.
  if (!ProfileSaveLoad::savingToServerAllowed) return world.Frame(0);
  if (!profile->Saved()) profile->ForceSaveProfile();
  const auto limit = steady_clock::now() + seconds(1);  // a server that hangs doesn't hold up the end
  while (!profile->SavingAllowed() && steady_clock::now() < limit) {
    world.Frame(0);
    std::this_thread::sleep_for(milliseconds(5));
  }
}

void Play(const Options& options) {
  PlayerFolder folder(options);
  Script script = Script::Parse(options.script.empty() ? "" : ReadWhole(options.script));
  const bool endsWithScript = !options.script.empty() && !options.frames;
  const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
  const bool hasWindow = hasDisplay && !options.offScreen && !options.undrawn;
  if (!hasDisplay && !options.offScreen && !options.undrawn && !options.EndsByItself())
    throw std::runtime_error("There is no display to play on. --off-screen runs the game unseen.");
  std::optional<RaceReferee> referee;
  if (options.autopilot && !options.race.empty()) referee.emplace();
  const bool fixedFrames = options.frames || options.undrawn || ((endsWithScript || referee) && !hasWindow);
  if (!options.undrawn)
    OpenDevice(options, {.window = hasWindow,
                         .title = "Zoomrails",
                         .fullScreen = options.fullScreen,
                         .fitsDesktop = !options.width && !options.EndsByItself(),
                         .keepsPace = !fixedFrames});
  if (!options.recordSound.empty())
    Sounds::OpenRecorder();
  else if (hasDisplay && !options.undrawn)
    Sounds::Open();
  const bool canAnswer = hasWindow && !options.EndsByItself();
  const bool asksForServer = canAnswer || !options.script.empty();
  std::string chosenServer;
  bool isRefused = false;  // the account from there
  const auto play = [&] {
    World world({.dataFolder = folder.Path(), .drawing = !options.undrawn});
    if (const auto icon = hasWindow ? Resources::Load<Sprite>("Icons/Interface/game") : nullptr)
      Device::SetIcon(*icon->texture);
    WorldState<TutorialSkip>().isOn =
        !options.tutorial && !(options.script.empty() && options.scene.empty() && options.race.empty());
    AutomaticPopups::SetOn(!WorldState<TutorialSkip>().isOn);
    RaceStarter::SetAutopilot(options.autopilot);
    ZRQualitySettings::Profile::FitSoftwareResolution(Hardware::Current().usableCores);
    if (options.seed) Random::Shared() = Random(uint64_t(options.seed));
    if (!options.race.empty()) RaceTrial::Request(options.race, options.autopilot, CarOf(options));
    StretchNetworkTimeouts(options.speed);
    if (!options.route.empty()) RaceListAsset::AllRaces().UseRouteForAll(options.route);
    if (!options.server.empty()) NetworkSettings::Instance().UseServer(options.server);
    if (!options.scene.empty()) ZRQualitySettings::Profile::Load();  // otherwise the first scene does
    world.LoadScene(options.scene.empty() ? "Init" : options.scene);
    if (folder.IsOnTrial()) {
      NetworkServiceManager& server = *NetworkServiceManager::Instance();
      server.onAuthenticatedSuccess.AddForever([&] { folder.Keep(); });
      server.onNoAccountKnown.AddForever(
          [&] { isRefused = asksForServer && !folder.KnownServers().empty(); });
    }

    using Clock = std::chrono::steady_clock;
    constexpr int warmUp = 30;  // frames in which the scene loads
    Clock::time_point last = Clock::now(), start = last;
    Pacer pacer(options.speed);
    int frame = 0, mostDrawCalls = 0;
    double longestFrame = 0;  // seconds; the one that loads a scene
    for (; !Device::IsClosing() && (!options.frames || frame < options.frames); frame++) {
      script.Play();
      if (Application::quitRequested || isRefused || (endsWithScript && script.IsOver()) ||
          (referee && referee->IsOver()))
        break;
      // Fixed frames run faster than real time, so the game server gets its share or calls would time out.
      if (fixedFrames && (NetworkServiceManager::IsAwaitingServer() || NetworkGame::Instance().IsSearching()))
        std::this_thread::sleep_for(std::chrono::duration<double>(fixedFrameSeconds));
      // Nobody drives while the player is in another window. Menus go on: they may wait for others.
      const bool isStopped =
          !Application::hasFocus && !options.EndsByItself() && Race::IsOn() && !UNetwork::IsConnected();
      if (isStopped) std::this_thread::sleep_for(std::chrono::milliseconds(100));
      const Clock::time_point now = Clock::now();
      const double passed = std::chrono::duration<double>(now - std::exchange(last, now)).count();
      if (frame == warmUp) start = now;
      longestFrame = std::max(longestFrame, passed);
      // An online race runs by the wall clock. Until the client has set its clock it has nothing to catch up with.
      const bool isPaced = UNetwork::IsClient() && (fixedFrames || options.speed > 1);
      if (!isPaced || (!UNetwork::NetworkTime().IsInited() && passed > Time::longestFrame))
        pacer.ForgetLostTime();
      world.Frame(isStopped     ? 0
                  : isPaced     ? pacer.NextFrame(fixedFrameSeconds, script.LongestFrame())
                  : fixedFrames ? fixedFrameSeconds
                                : passed);
      if (frame > warmUp) mostDrawCalls = std::max(mostDrawCalls, Device::LastFrame().drawCalls);
    }
    // One more frame saves and sends what a finished race has brought, and takes back a start that is still awaited.
    const bool isStartAwaited = StartRequest::Current().IsAwaited();
    StartRequest::Current().GiveUp();
    if (RaceResult::EndFinishedRace() || isStartAwaited) world.Frame();
    UploadLastProgress(world);
    const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
    if (options.figures) {
      const Device::Figures& figures = Device::LastFrame();
      std::printf(
          "%.1f frames a second, %d draw calls (at most %d), %d triangles, %d renderers; longest frame %.2f s\n",
          (frame - warmUp) / seconds, figures.drawCalls, mostDrawCalls, figures.triangles, figures.renderers,
          longestFrame);
    }
    if (!options.screenshot.empty()) SaveScreenshot(options.screenshot);
  };
  do {
    if (asksForServer && !AskForKnownServer(folder, chosenServer, options, script)) return;
    isRefused = false;
    play();
  } while (isRefused);
  if (!options.recordSound.empty())
    std::ofstream(options.recordSound, std::ios::binary) << Sounds::TakeRecording().ToWave();
  Sounds::Close();
  if (!options.undrawn) Device::Close();
  if (referee && !options.frames && !endsWithScript) referee->Conclude();
}

}  // namespace
}  // namespace zr

int main(int count, char** arguments) {
  // A software renderer takes and returns megabytes in every frame: let the process keep them.
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 64 << 20);
  mallopt(M_TOP_PAD, 16 << 20);
  try {
    const std::optional<zr::Options> options = zr::Options::Parse({arguments + 1, arguments + count});
    if (!options) {
      std::fputs(zr::Options::Help().c_str(), stdout);
      return 0;
    }
    if (!options->verbose) zr::PrintOnlyErrors();
    if (options->raceServer)
      zr::RunRaceServer(*options);
    else if (options->race == "list")
      zr::ListRaces();
    else
      zr::Play(*options);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
