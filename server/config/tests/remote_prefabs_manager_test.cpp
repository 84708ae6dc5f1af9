/*
 * Checks that a configuration from the server outlives a restart: one manager stores it, and a
 * second one with nothing in memory has to get it back from the cached file and the preferences.
 */
#include "server/config/remote_prefabs_manager.h"

#include "server/tests/game_fixture.h"

namespace zr {
namespace {

using ConfigurationTest = GameFixture;

TEST_F(ConfigurationTest, TheCachedOneKeepsItsRevisionAndVersion) {
  // Without this, LoadFromCachedPrefabs gives up before it looks for the file.
  NetworkSettings::Instance().loadPrefabsFromServer = true;
  RemotePrefabsManager::Instance()->SetClientConfig({.id = schema::Bytes{'l', 'i', 'v', 'e'},
                                                     .prefabs = schema::Prefabs{},
                                                     .lastPersisted = 5,
                                                     .version = "r7"});

  RemotePrefabsManager& nextStart = SceneObject::Create("next start").Add<RemotePrefabsManager>();
  nextStart.LateInit();
  EXPECT_EQ(nextStart.ClientConfig().lastPersisted, 5);
  EXPECT_EQ(nextStart.ConfigRevision(), "r7");
  EXPECT_EQ(nextStart.ConfigVersion(), "live");
}

}  // namespace
}  // namespace zr
