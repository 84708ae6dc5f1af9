/*
 * Gives a test the client's profile and connection, with a stub server that the test answers by
 * hand. The constructor points the network settings at the stub and starts the singletons, and
 * Login plays through the first exchange. After that a test triggers a call, gets the request from
 * Next and answers it, letting frames pass in between.
 */
#pragma once

#include <gtest/gtest.h>

#include "foundation/settings/network_settings.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "schema/types/account.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "schema/types/sync.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/tests/stub_server.h"
#include "testing/log_watcher.h"

namespace zr {

// The game's profile and connection in a world of their own, before a server that does what the test says.
class GameFixture : public testing::Test {
 protected:
  GameFixture() {
    NetworkSettings& settings = NetworkSettings::Instance();
    settings.network = true;
    settings.serverType = NetworkSettings::ServerType::Dev;
    // The stub is a member, so it exists before this body runs and can already tell its address.
    settings.servers = {{.type = settings.serverType, .url = stub.Address()}};
    SceneObject& object = SceneObject::Create("singletons");
    IInitializable* singletons[] = {&object.Add<RemotePrefabsManager>(), &object.Add<Profile>()};
    // Every Init runs before the first LateInit, so a LateInit can rely on the other singleton's
    // Init.
    for (IInitializable* singleton : singletons) singleton->Init();
    for (IInitializable* singleton : singletons) singleton->LateInit();
  }

  NetworkServiceManager& Network() { return *NetworkServiceManager::Instance(); }
  Profile& Player() { return *Profile::Instance(); }

  // World time, not real time, in steps of 0.1 and rounded up: 0.25 seconds make three frames.
  void Frames(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.1) world.Frame(0.1);
  }
  bool FramesUntil(const std::function<bool()>& condition) {
    return Until([this] { world.Frame(0.01); }, condition);
  }
  // The next request. Uploads of the profile come at any moment: they are answered on the way unless a test is about them.
  std::optional<StubServer::Request> Take() {
    std::optional<StubServer::Request> request = stub.Take();
    // An upload is confirmed and skipped by calling Take again, which ends at the first other
    // request or at an empty queue.
    if (!request || showUploads || request->frame.method != schema::TRpcMethod::save) return request;
    request->Answer(schema::TSaveResponse{.profileLastPersisted = 1});
    return Take();
  }
  // When no request comes before Until gives up, the test is marked as failed and gets an empty
  // one.
  StubServer::Request Next() {
    std::optional<StubServer::Request> request;
    EXPECT_TRUE(FramesUntil([&] { return (request = Take()).has_value(); }));
    return request.value_or(StubServer::Request());
  }
  // Answers the login and what follows it; the player owns the given cars.
  void Login(std::vector<schema::CarBaseId> cars = {schema::CarBaseId::Slugward_V02}) {
    // The answers follow the order of the client's requests: registration, time, synchronisation.
    // Next doesn't check which one it got, so a change in that order must be made here, too.
    Network().Connect();
    Next().Answer(schema::TRegistrationResponse{.profileId = schema::Bytes(16, 7),
                                                .profileSecret = schema::Bytes(32, 8)});
    Next().Answer(schema::TTimeResponse{.epochMilli = 1'700'000'000'000});
    Next().Answer(schema::TSyncResponse{.profile = schema::Profile{.id = schema::Bytes(16, 7),
                                                                   .clientPart = schema::ClientProfile{},
                                                                   .serverPart = Half(cars)}});
    // The last answer is sent but perhaps not yet handled, hence the wait. A failure here leaves
    // only Login, not the test that called it.
    ASSERT_TRUE(FramesUntil([] { return bool(ProfileSaveLoad::savingToServerAllowed); }));
  }
  static std::shared_ptr<schema::ServerProfile> Half(const std::vector<schema::CarBaseId>& cars) {
    auto half = std::make_shared<schema::ServerProfile>();
    for (schema::CarBaseId id : cars)
      half->cars.Edit().push_back(std::make_shared<schema::TPlayerCar>(schema::TPlayerCar{.baseId = id}));
    return half;
  }

  bool showUploads = false;
  LogWatcher log;
  StubServer stub;
  // Declared last, so it is destroyed first, while the stub and the log still exist.
  World world;
};

}  // namespace zr
