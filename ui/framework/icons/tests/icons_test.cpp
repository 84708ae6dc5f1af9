/*
 * Paints icons by path and checks the resulting pixels: described icons aren't blank, icons of one
 * kind differ from each other, and unknown names give nothing. Paths are built from enumerations,
 * car skins and shipped tracks, then handed to PaintIcon, whose pixel buffers are compared whole.
 * The cache test writes pixels to disk, then damages and renames the stored files to see that
 * they're refused. The last test asks the faces of a font for characters.
 */
#include <algorithm>
#include <map>

#include "foundation/scenes/scene_name.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/font.h"
#include "platform/content/storage.h"
#include "platform/drawing/textures/texture.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/events.h"
#include "schema/enumerations/tasks.h"
#include "server/cars/car_info.h"
#include "testing/world_test.h"
#include "ui/framework/icons/icon_cache.h"
#include "ui/framework/icons/icon_painter.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {
namespace {

struct Icons : WorldTest {
  static void ExpectAllDifferent(const std::vector<std::string>& paths) {
    // Keyed by the whole pixel buffer, so two icons clash only if every pixel is equal. The path
    // kept with it names the earlier icon in the failure message.
    std::map<std::vector<uint32_t>, std::string> seen;
    for (const std::string& path : paths) {
      const std::shared_ptr<Sprite> icon = PaintIcon(path);
      // A missing icon ends only this helper; the calling test goes on with its next list.
      ASSERT_TRUE(icon) << path;
      const auto [first, isNew] = seen.emplace(icon->texture->pixels, path);
      EXPECT_TRUE(isNew) << path << " looks like " << first->second;
    }
  }
  template <class E>
  static std::vector<std::string> OfEveryMember(const std::string& folder) {
    std::vector<std::string> paths;
    for (const auto& member : EnumOf<E>().Members()) paths.push_back(folder + std::string(member.name));
    return paths;
  }
};

TEST_F(Icons, EveryEntryPaintsSomethingWithoutADevice) {
  for (const std::string& path : DescribedIcons()) {
    const std::shared_ptr<Sprite> icon = PaintIcon(path);
    ASSERT_TRUE(icon) << path;
    // One pixel with a non-zero top byte is enough: 0xFF00FF00 counts, 0x00FFFFFF doesn't.
    EXPECT_TRUE(std::ranges::any_of(icon->texture->pixels, [](uint32_t pixel) { return pixel >> 24; }))
        << path;
  }
}

TEST_F(Icons, TellSkinsGoalsTasksAndPartsApart) {
  std::vector<std::string> skins;
  for (const auto& model : EnumOf<schema::CarModel>().Members())
    for (schema::CarBaseId skin : CarInfo::GetBaseIdsByModel(static_cast<schema::CarModel>(model.value)))
      skins.push_back("Icons/CarIconsSmall/" + ToText(skin));
  // An empty list would pass the comparison without checking anything.
  ASSERT_FALSE(skins.empty());
  ExpectAllDifferent(skins);
  ExpectAllDifferent(OfEveryMember<schema::TRaceGoalType>("Icons/Campaign/Goal/"));
  ExpectAllDifferent(OfEveryMember<schema::TDailyTaskType>("Icons/DailyTasks/"));
  ExpectAllDifferent(OfEveryMember<schema::ClassMaterial>("Icons/Parts/"));
  ExpectAllDifferent(OfEveryMember<schema::TierBlueprint>("Icons/Parts/"));
}

TEST_F(Icons, EveryRouteHasAPictureOfItsOwn) {
  std::vector<std::string> routes;
  for (const std::string& scene : SceneTracksStorage::Shipped().SceneNames())
    if (scene != GetName(SceneName::Track_tutorial))  // which borrows New York's
      for (const SceneTracks::Data& route : SceneTracksStorage::Shipped().GetSceneTracks(scene)->trackData)
        routes.push_back("Icons/Cities/icn_" + IconManager::CityIconOf(scene, route.trackName));
  ASSERT_FALSE(routes.empty());
  ExpectAllDifferent(routes);
}

TEST_F(Icons, AreMissingForUnknownNames) {
  for (const char* path : {"Icons/CarIcons/Handcart", "Icons/Campaign/Goal/mini_Juggling", "Icons/Nowhere/x",
                           "Icons/Symbols/car\"; model \"cars/car"})
    EXPECT_FALSE(PaintIcon(path)) << path;
}

TEST_F(Icons, TheCacheOutlivesTheProgramButNeitherDamageNorAnotherVersion) {
  const std::vector<uint32_t> painted{1, 2, 3, 0xFF00FF00};
  std::vector<uint32_t> read(painted.size()), larger(painted.size() + 1);
  IconCache().Write("disc", painted);
  EXPECT_TRUE(IconCache().Read("disc", read));
  EXPECT_EQ(read, painted);
  EXPECT_FALSE(IconCache().Read("tile", read));
  // The buffer's length is part of the request: four pixels are stored, five are asked for, so
  // it's a miss.
  EXPECT_FALSE(IconCache().Read("disc", larger));

  namespace files = std::filesystem;
  // The order of a directory listing is unspecified, so this counts on a single folder here with a
  // single file in it.
  const files::path version = *files::directory_iterator(DataFiles::FullPath("icons"));
  const files::path file = *files::directory_iterator(version);
  files::resize_file(file, files::file_size(file) - 1);
  EXPECT_FALSE(IconCache().Read("disc", read));

  // Makes the entry whole again, so that only the folder's name can cause the next miss.
  IconCache().Write("disc", painted);
  const files::path older = version.parent_path() / "1";
  files::rename(version, older);
  EXPECT_FALSE(IconCache().Read("disc", read));
  // Being ignored isn't enough: the folder of another version must be gone by now.
  EXPECT_FALSE(files::exists(older));
}

TEST_F(Icons, FontsFallBackToIdeographsAndColouredEmoji) {
  const auto& faces = Font::Find("Body").faces;
  for (const uint32_t character : {U'車', U'あ', U'한'})
    EXPECT_TRUE(std::ranges::any_of(faces, [&](auto& face) { return face->Has(character); })) << character;
  // Finds the first face that has the flag; a coloured face further down the list wouldn't satisfy
  // the check.
  const auto emoji = std::ranges::find_if(faces, [](auto& face) { return face->Has(U'🏁'); });
  ASSERT_NE(emoji, faces.end());
  EXPECT_TRUE((*emoji)->IsColored());
}

}  // namespace
}  // namespace zr
