#pragma once

#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "testing/sent_events.h"
#include "testing/world_test.h"

namespace zr {

// For tests of the services and of analytics events, which run in the whole game.
class AnalyticsTest : public WorldTest {
 protected:
  void StartAs(schema::TAccountType account) {
    StartGame();
    SetAge(account);
  }
  void StartAsAdult() { StartAs(schema::TAccountType::Adult); }

  // What the age gate does.
  void SetAge(schema::TAccountType account) {
    bool isAnswered = false;
    server::SetAccountAgeType({.accountType = account}).OnComplete([&] { isAnswered = true; });
    ASSERT_TRUE(FramesUntil([&] { return isAnswered; }));
    constexpr int framesUntilServicesStart = 5;
    Frames(framesUntilServicesStart);
  }

  // These change only the game's copies, as if the server had sent them.
  static void SetCash(schema::TCashType type, int amount) {
    Profile::Server().fund.Edit().values.Edit()[type] = amount;
  }
  static schema::Prefabs& Configuration() {
    return const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs());
  }
  template <class Record>
  static std::vector<std::shared_ptr<Record>> Records(std::initializer_list<Record> records) {
    std::vector<std::shared_ptr<Record>> shared;
    for (const Record& record : records) shared.push_back(std::make_shared<Record>(record));
    return shared;
  }

  void PassSeconds(double seconds) {
    constexpr double frame = 0.25;
    Frames(static_cast<int>(seconds / frame), frame);
  }

  // The values of the keys in the latest event of that name; see Pick.
  static std::string Last(std::string_view name, std::initializer_list<std::string_view> keys) {
    const std::vector<Json> events = SentEvents(name);
    return events.empty() ? "no such event" : Pick(events.back(), keys);
  }
  // The value of one key in all events of that name.
  static std::string All(std::string_view name, std::string_view key) {
    Json::Array values;
    for (const Json& event : SentEvents(name)) values.push_back(event[key]);
    return Json(std::move(values)).Write();
  }
};

}  // namespace zr
