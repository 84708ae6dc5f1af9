/*
 * Checks how paint data becomes colours, materials and textures. The CarPaints tests build
 * settings, details or pictures in code, let them be restored, queried or generated, and read the
 * values and pixels straight from the objects. The last test draws a car's paint map on the
 * graphics device and reads it back.
 */
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_look/paint/car_paint_settings.h"
#include "graphics/car_look/paint/car_static_paint_map.h"
#include "graphics/car_look/paint/paint_textures.h"
#include "graphics/car_look/wheels/wheel_spin_generator.h"
#include "platform/content/field_io.h"
#include "platform/maths/random.h"
#include "rendering/location/location_render_settings.h"
#include "testing/drawn_test.h"

namespace zr {

namespace {

using CarPaints = WorldTest;

TEST_F(CarPaints, SettingsHandOutIdsAndKeepTheirSelectionValid) {
  CarVisualSettings fresh;
  fresh.OnRestored();
  // NextId holds the last id handed out, not a free one: 1, 2 and 3 went to the paint, the wheel
  // paint and the decals.
  EXPECT_EQ(std::tuple(fresh.PaintId(), fresh.WheelPaintId(), fresh.DecalsId(), fresh.NextId()),
            std::tuple(1, 2, 3, 3));

  CarVisualSettings settings;
  settings.name = "Car_A_Settings";
  FieldReader("test").Read(
      Json::Parse(R"({"paints": [{"id": 7}, {"id": 9}], "wheelPaints": [{}], "nextId": 4, "paint": 5})"),
      settings);
  // Restoring repairs the data. The wheel paint without an id gets 10, one above the highest in
  // use, though the stored counter says 4, and the stored paint 5 ends as 9, the id of the last
  // paint.
  settings.OnRestored();
  EXPECT_EQ(settings.WheelPaintId(), 10);
  EXPECT_EQ(settings.PaintId(), 9);
  const int first = settings.CreatePreset().id;
  settings.CreatePreset();
  EXPECT_EQ(settings.GetCurrentPreset(), customLookId);
  // An unknown id selects the first paint, 7. That also turns the current look from the custom one
  // into the first of the two presets.
  settings.SetPaintId(42);
  EXPECT_EQ(settings.PaintId(), 7);
  EXPECT_EQ(settings.GetCurrentPreset(), first);
  EXPECT_EQ(settings.Clone()->AmbientOcclusionPath(), "CarAmbientOcclusion/car_a_ao");

  EXPECT_FALSE(CarVisualSettings::LoadSettingsByCarName("nothing"));
  EXPECT_TRUE(log.Take("Can't find CarPaint data for nothing"));
  log.Take("is missing");
}

TEST_F(CarPaints, DetailsReachTheMaterialOnceThereIsALocation) {
  CarPaintSettings &flakes = SceneObject::Create("flakes").Add<CarPaintSettings>(),
                   &glass = SceneObject::Create("glass").Add<CarPaintSettings>(),
                   &stray = SceneObject::Create("stray").Add<CarPaintSettings>();
  flakes.instanceIndex = 0, flakes.useGlintcoat = true, flakes.data.roughness = 0.35f;
  glass.instanceIndex = 1;
  glass.asset = std::make_shared<CarPaintSettingsAsset>();
  glass.asset->settings.diffuseColor = {0.1f, 0.2f, 0.3f, 0.4f};
  glass.SetMaterialType(CarMaterialType::Glass);
  const auto material = std::make_shared<Material>();
  // The scratch has room for two details, which take the indices 0 and 1; the third keeps its
  // index of -1 and is reported.
  CarPaintSettings::SetupScratch scratch(2);
  CarPaintSettings::FillMaterialProperties(material, scratch, {flakes, glass, stray});
  Frames(2);
  EXPECT_FALSE(material->Find("_CarPaintConstants"));

  SceneObject::Create("location").Add<LocationRenderSettings>().specularBoost = 1.5f;
  Frames(1);
  EXPECT_EQ(material->Find("_CarPaintConstants")->numbers[2], 3.5f);
  // Four numbers belong to each detail, so the glass at index 1 fills the second four with a 3 and
  // its red, green and blue. Its alpha of 0.4 goes to place 1 of _CarPaintConstants3.
  EXPECT_EQ(material->Find("_CarPaintConstants2")->numbers,
            (std::vector<float>{3, 1, 0, 0, 3, 0.1f, 0.2f, 0.3f}));
  EXPECT_EQ(material->Find("_CarPaintConstants3")->numbers, (std::vector<float>{0, 0.4f}));
  EXPECT_TRUE(log.Take("stray has the unusable index -1"));
}

TEST_F(CarPaints, EachClearCoatDerivesItsColours) {
  const struct {
    ClearCoatType type;
    Color diffuse, specular;
  } cases[] = {{ClearCoatType::GLOSS, colors::red, colors::red},
               {ClearCoatType::MATTE, colors::red, colors::white},
               {ClearCoatType::METALLIC, colors::red, {1, 1, 0}},
               {ClearCoatType::PEARL, {0.1f, 0, 0}, colors::red}};
  // The four coats start from the same red: matte gets a white highlight, metallic a yellow one,
  // and pearl cuts the diffuse red to a tenth and leaves the full red to the highlight.
  for (const auto& [type, diffuse, specular] : cases) {
    const ClearCoatSetupData data =
        ClearCoatLibrary::Instance()->CreateSetupData(type, std::array{colors::red});
    EXPECT_TRUE(Resembles(data.diffuseColor.at(0), diffuse, 1e-3f)) << ToText(type);
    EXPECT_TRUE(Resembles(data.specularColor2.at(0), specular, 1e-3f)) << ToText(type);
  }
}

TEST_F(CarPaints, AFinishColoursACopyOfItsTemplate) {
  CarPaintMaterialLibrary& library = SceneObject::Create("library").Add<CarPaintMaterialLibrary>();
  // One template serves both finishes. If CreateMaterial coloured it in place, the pearl call
  // would overwrite the metallic colours that are checked below.
  library.metallic = library.pearl = std::make_shared<Material>();
  const std::shared_ptr<Material> metallic = library.CreateMaterial(PaintFinishType::METALLIC, colors::red),
                                  pearl = library.CreateMaterial(PaintFinishType::PEARL, colors::red);
  EXPECT_TRUE(Resembles(metallic->GetColor("_Color"), colors::red, 1e-3f));
  EXPECT_TRUE(Resembles(metallic->GetColor("_SpecularColor2"), {1, 1, 0}, 1e-3f));
  EXPECT_TRUE(Resembles(pearl->GetColor("_Color"), {0.1f, 0, 0}, 1e-3f));
  EXPECT_FALSE(library.CreateMaterial(PaintFinishType::MATTE, colors::red));
  EXPECT_FALSE(library.CreateMaterial({}, colors::red));
}

TEST_F(CarPaints, FlakesFollowTheirCurveAndTheRampRunsBackwards) {
  Random random(1);
  const std::vector<uint8_t> flakes = MetallicPaintSettings::DrawIntensities(Curve::Constant(1), 256, random);
  // 256 flakes show 255 different values with 0 twice, so each other value occurs once. The last
  // check makes sure that they come in mixed order.
  EXPECT_EQ(std::ranges::count(flakes, 0), 2);
  EXPECT_EQ(std::set(flakes.begin(), flakes.end()).size(), 255u);
  EXPECT_FALSE(std::ranges::is_sorted(flakes));

  ChameleonPaintSettings shift;
  shift.gradient = {colors::red, colors::blue};
  shift.OnRestored();
  EXPECT_EQ(shift.texture->pixels.front(), PackColor(colors::blue));
  EXPECT_EQ(shift.texture->pixels.back(), PackColor(colors::red));
}

TEST_F(CarPaints, DecalQueriesSearchEveryCachedCar) {
  using Names = CarVisualSettings::DecalNames;
  EXPECT_EQ(CarVisualSettings::GetUsedDecals({"brawnstreak/Brawnstreak_V02"}), Names{"racing_01/flag_0101"});
  EXPECT_TRUE(CarVisualSettings::GetUnusedDecals({"slugward"}).contains("racing_01/roundel_0102"));
  EXPECT_FALSE(CarVisualSettings::GetUnusedDecals({"slugward"}).contains("racing_01/flag_0101"));
  // The decal is added to the very object that LoadSettingsByCarName returns, so the next query
  // finds it only by reading the same cached settings. An empty list of cars loads nothing by
  // itself, hence the empty result after the cleanup.
  CarVisualSettings::LoadSettingsByCarName("slugward")
      ->decalSets[0]
      .viewTop.push_back({.packId = "sport", .decalId = "flame"});
  EXPECT_EQ(CarVisualSettings::GetWrongDecals({}), Names{"sport/flame"});
  CarVisualSettings::CleanupSettingsCache();
  EXPECT_TRUE(CarVisualSettings::GetUsedDecals({}).empty());
}

TEST_F(CarPaints, AFasterWheelIsSmearedFurther) {
  constexpr int side = 64, half = side / 2;
  // The 4 by 4 mark sits in the quarter at (0, half), 8 to 11 pixels to the right of that
  // quarter's centre, and covers 16 pixels. Generate must leave it alone and fill the other three
  // quarters with ever longer smears.
  const auto picture = std::make_shared<Texture>(side, side);
  for (int y = 14; y < 18; ++y)
    std::fill_n(&picture->pixels[(half + y) * side + 24], 4, PackColor(colors::white));
  WheelSpinGenerator{.sourceTexture = picture}.Generate();
  const auto covered = [&](int left, int bottom) {
    int count = 0;
    for (int i = 0; i < half * half; ++i)
      count += picture->pixels[(bottom + i / half) * side + left + i % half] >> 24 > 0;
    return count;
  };
  EXPECT_EQ(covered(0, half), 16);
  EXPECT_GT(covered(half, half), 16);
  EXPECT_GT(covered(0, 0), covered(half, half));
  EXPECT_GT(covered(half, 0), covered(0, 0));
}

using StaticPaintMap = DrawnTest;

TEST_F(StaticPaintMap, PartsAreFilledInAndDecalsLieOverThem) {
  CarStaticPaintMap& tool =
      *Copy(CarTemplates::LoadLook("cars/slugward"))->GetInChildren<CarStaticPaintMap>();
  CarStaticPaintMap::SetupData leftHalf{
      ClearCoatLibrary::Instance()->CreateSetupData(ClearCoatType::GLOSS, std::array{colors::red}),
      std::make_shared<Mesh>()};
  // The quad covers the left half of the map around its centre at (0.25, 0.5). The right half
  // belongs to no part and must stay black even under white decals.
  leftHalf.fillMesh->AddQuad({0.25f, 0.5f, 0}, Vec3::Right() / 4, Vec3::Up() / 2);
  leftHalf.fillMesh->Changed();
  const auto map = std::make_shared<RenderTexture>(8, 8, false);
  Material body;
  for (const auto& [decals, shown] :
       {std::pair{std::shared_ptr<Texture>(), colors::red}, {Texture::White(), colors::white}}) {
    tool.ApplyForAllParts(body, map, {&leftHalf, 1}, decals);
    EXPECT_TRUE(Resembles(ColorAt(*map->ReadBack(), {0.25f, 0.5f}), shown));
    EXPECT_TRUE(Resembles(ColorAt(*map->ReadBack(), {0.75f, 0.5f}), colors::black));
  }
  EXPECT_EQ(body.GetTexture("_DecalsMap"), tool.settings->Paint().DecalsMap());
}

}  // namespace

}  // namespace zr
