/*
 * Tries DestroyForServer with the four combinations of the server and client flags, first on a
 * component and then on its object, and expects destruction for a server that is not also a
 * client.
 */
#include "foundation/scenes/destroy_for_server.h"

#include "testing/world_test.h"

namespace zr {
namespace {

struct Presentation : Component {};

TEST_F(WorldTest, OnlyADedicatedRaceServerDestroysPresentation) {
  for (const auto& [isServer, isClient] :
       {std::pair(false, false), {false, true}, {true, true}, {true, false}}) {
    RaceRole::Current().isServer = isServer;
    RaceRole::Current().isClient = isClient;
    const bool isDedicated = isServer && !isClient;
    const Ref<SceneObject> object = SceneObject::Create("Sign");
    const Ref<Presentation> component = object->Add<Presentation>();
    EXPECT_EQ(DestroyForServer(*component), isDedicated);
    // A Ref reads as false once its target is destroyed.
    EXPECT_EQ(!component, isDedicated);
    // Destroying the component must leave its object alive, which the next call then needs.
    EXPECT_TRUE(object);
    EXPECT_EQ(DestroyForServer(*object), isDedicated);
    EXPECT_EQ(!object, isDedicated);
  }
}

}  // namespace
}  // namespace zr
