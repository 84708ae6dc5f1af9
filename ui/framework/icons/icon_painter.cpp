/*
 * Paints icons from the recipes in ui/icons.json and offers them as sprites for paths under Icons/
 * and atlases/. A path is matched to a folder and a pattern, which yields a recipe: a size and
 * layers parted by semicolons. PaintRecipe draws the layers in order onto one canvas, and a layer
 * may in turn paint another icon. IconFrom does this for all callers, who differ only in how the
 * texture is made: from the cache, as a blank or freshly painted. It also turns the exceptions of
 * broken or missing icons into a null sprite.
 */
#include "ui/framework/icons/icon_painter.h"

#include <algorithm>
#include <map>
#include <set>

#include "foundation/text/enum_parsing.h"
#include "foundation/text/text.h"
#include "graphics/car_factory/car_templates.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/content/field_io.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "server/cars/car_info.h"
#include "ui/framework/icons/icon_cache.h"
#include "ui/framework/icons/icon_shapes.h"
#include "ui/framework/icons/model_painter.h"
#include "ui/framework/templates/layout_file.h"

namespace zr {
namespace {

// Read once, at the first use. If the file is missing or can't be parsed, the value stays empty
// and no recipe is found.
const Json& IconFolders() {
  static const Json folders = [] {
    try {
      if (auto text = Resources::ReadFile("ui/icons.json")) return Json::Parse(*text);
    } catch (const JsonError& error) {
      LogError("content/ui/icons.json: {0}", error.what());
    }
    return Json();
  }();
  return folders;
}

struct IconRecipe {
  Vec2 size{160, 160};  // pixels
  std::string layers;
};

// What the pattern's wildcard stands for in the name, if the name fits. Letter case doesn't matter.
std::optional<std::string_view> MatchIconName(std::string_view pattern, std::string_view name) {
  const std::string lowerPattern = ToLower(pattern), lowerName = ToLower(name);
  const size_t star = pattern.find('*');
  if (star == std::string_view::npos) return lowerPattern == lowerName ? std::optional(name) : std::nullopt;
  // The length check keeps the parts before and after the star from sharing letters: "a*a" doesn't
  // fit "a", but fits "aa" with an empty wildcard.
  if (name.size() + 1 < pattern.size() || !lowerName.starts_with(lowerPattern.substr(0, star)) ||
      !lowerName.ends_with(lowerPattern.substr(star + 1)))
    return std::nullopt;
  // The pattern "icon_*_big" has 10 letters and its star at 5. For "icon_gear_big", with 13, this
  // takes 13 + 1 - 10 = 4 letters from 5 on: "gear". They come from the name itself and so keep
  // its letter case.
  return name.substr(star, name.size() + 1 - pattern.size());
}

std::optional<IconRecipe> FindIconRecipe(std::string_view path) {
  const std::string_view name = path.substr(path.rfind('/') + 1);
  // The innermost folder that is described counts, because pictures may lie deeper.
  std::string_view folderPath = path;
  while (folderPath.find('/') != std::string_view::npos && !IconFolders().Has(folderPath))
    folderPath = folderPath.substr(0, folderPath.rfind('/'));
  const Json& folder = IconFolders()[folderPath];

  // The first pattern that fits wins, so a narrow pattern has to come before a wide one that also
  // covers its names.
  for (const auto& [patterns, layers] : folder["icons"].Members())
    for (std::string_view pattern : Split(patterns, "|"))
      if (const auto wildcard = MatchIconName(pattern, name); wildcard && !name.empty()) {
        // The folder's common layers come first and so lie beneath the icon's own. With "round"
        // below, the layers "model {0}" and the wildcard "gear", the result is "round;model gear".
        IconRecipe recipe{.layers = folder["below"].AsText() + ";" + Format(layers.AsText(), *wildcard)};
        if (folder.Has("size")) recipe.size = LayoutLine::Word{"size", folder["size"]}.Pair();
        return recipe;
      }
  return std::nullopt;
}

// The car of a skin's id, or the first skin of a model's name.
Ref<SceneObject> FindCarTemplate(std::string_view name) {
  // The id of a skin takes precedence. A model's name is used only if no skin has that name, and a
  // name that is neither gives an empty reference.
  std::optional<schema::CarBaseId> id = TryParseIgnoreCase<schema::CarBaseId>(name);
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(name); model && !id)
    if (const auto& skins = CarInfo::GetBaseIdsByModel(*model); !skins.empty()) id = skins.front();
  return id ? CarTemplates::LoadLook(CarInfo::TryGetPrefabByCarBaseId(*id)) : Ref<SceneObject>();
}

// Thrown where a layer shows something that doesn't exist and may not, so that the icon is simply missing.
struct NoSuchIcon {};

// Declared ahead because the two need each other: PaintRecipe creates layers, and a layer that
// uses another icon calls PaintRecipe.
PixelCanvas PaintRecipe(const IconRecipe& recipe, int depth);

// One layer of a recipe. Its words are written like those of a layout file.
class IconLayer {
 public:
  IconLayer(std::string_view text, int depth) : _line(LayoutLine::Parse(text)), _depth(depth) {}

  void PaintOn(PixelCanvas& canvas) const {
    static constexpr std::string_view known[] = {"size",  "at",   "turn", "color",
                                                 "lower", "tint", "flat", "yaw"};
    // The first word may be unknown if it has no value, because it can be the layer's subject.
    // Anywhere else a misspelt word is an error instead of being ignored.
    for (const LayoutLine::Word& word : _line.words)
      if (!std::ranges::count(known, word.key) && (&word != &_line.words[0] || !word.value.IsNull()))
        throw LayoutError(0, Format("there is no word '{0}'", word.key));

    // The size is a share of the canvas: 0.5 on 160 x 160 pixels leaves a room of 80 x 80.
    const Vec2 room = canvas.Size() * Number("size", 1);
    PixelCanvas picture = Picture(room);
    if (_line.Find("tint")) picture.Recolor(ColorOf("tint"));
    const Vec2 share = _line.Find("at") ? _line.Find("at")->Pair() : Vec2{0.5f, 0.5f};
    // A picture is scaled to fit its room both ways: 200 x 100 in 80 x 80 takes the smaller of 0.4
    // and 0.8 and becomes 80 x 40. Text already has its height from the room, so it is only
    // shrunk, and only when it is wider than the canvas: 320 on 160 gives 0.5.
    const float fit = _line.kind == "text" ? std::min(1.0f, canvas.Size().x / picture.Size().x)
                                           : std::min(room.x / picture.Size().x, room.y / picture.Size().y);
    canvas.Draw(picture, {share.x * canvas.Size().x, share.y * canvas.Size().y}, fit, Number("turn", 0));
  }

 private:
  float Number(std::string_view key, float otherwise) const {
    return _line.Find(key) ? _line.Find(key)->Number() : otherwise;
  }
  Color ColorOf(std::string_view key) const {
    const LayoutLine::Word* word = _line.Find(key);
    // A missing word means the default colour, whereas a word that can't be read as a colour is an
    // error.
    const std::optional<Color> color = word ? ReadColor(word->value) : Color();
    if (!color) throw LayoutError(0, Format("{0} is no colour", word->value.Write()));
    return *color;
  }
  std::string Subject() const { return _line.text.value_or(_line.words.empty() ? "" : _line.words[0].key); }

  PixelCanvas Picture(Vec2 room) const {
    const std::string& kind = _line.kind;
    const int width = RoundToInt(room.x), height = RoundToInt(room.y), side = std::min(width, height);
    if (kind == "text") return IconShapes::Text(Subject(), side, ColorOf("color"));
    if (kind == "use") return Borrowed(room);
    // A photo that can't be loaded doesn't end the search here; the attempts further down follow.
    if (kind == "photo")
      if (const auto photo = Resources::Load<Texture>("ui/photos/" + Subject())) return PixelCanvas(*photo);
    if (kind == "car" || kind == "model") {
      const Ref<SceneObject> model =
          kind == "car" ? FindCarTemplate(Subject()) : Resources::LoadTemplate(Subject());
      // The name may come from a wildcard, so an unknown car or model counts as a missing icon and
      // isn't logged as a faulty recipe.
      if (!model) throw NoSuchIcon();
      ModelView view;
      if (kind == "model") view.pitch = 24;
      view.yaw = Number("yaw", view.yaw);
      return PaintModel(*model, view, width, height);
    }
    // The sources are tried in turn, and the first that knows the kind supplies the picture. Only
    // when all have failed is the kind, or the symbol's name, reported.
    std::optional<PixelCanvas> picture;
    if (kind == "symbol") picture = IconShapes::Symbol(Subject(), side, ColorOf("color"), _line.Find("flat"));
    if (!picture) picture = IconShapes::Plate(kind, side, ColorOf("color"));
    if (!picture) picture = IconShapes::Scenery(kind, width, height, ColorOf("color"), ColorOf("lower"));
    if (!picture) picture = IconShapes::Emoji(kind, side);
    if (!picture)
      throw LayoutError(0, Format("there is no picture '{0}'", kind == "symbol" ? Subject() : kind));
    return std::move(*picture);
  }

  PixelCanvas Borrowed(Vec2 room) const {
    constexpr int deepest = 8;
    std::optional<IconRecipe> recipe = FindIconRecipe("Icons/" + Subject());
    if (!recipe) throw NoSuchIcon();
    // An icon that uses itself would never end. The outermost recipe has depth 0 and each borrowed
    // one adds 1, so a layer at depth 9 may borrow no more.
    if (_depth > deepest) throw LayoutError(0, Format("'{0}' uses itself", Subject()));
    // The size is changed before painting, so the borrowed icon is drawn at the size it needs and
    // not scaled afterwards. An icon of 160 x 160 in a room of 80 x 40 is painted at 40 x 40.
    recipe->size = recipe->size * std::min(room.x / recipe->size.x, room.y / recipe->size.y);
    return PaintRecipe(*recipe, _depth + 1);
  }

  const LayoutLine _line;
  const int _depth;  // of icons that use icons
};

PixelCanvas PaintRecipe(const IconRecipe& recipe, int depth) {
  PixelCanvas canvas(RoundToInt(recipe.size.x), RoundToInt(recipe.size.y));
  // Empty layers are skipped, because a recipe starts with a semicolon when its folder has nothing
  // below. Later layers cover earlier ones.
  for (std::string_view layer : Split(recipe.layers, ";"))
    if (!Trim(layer).empty()) IconLayer(Trim(layer), depth).PaintOn(canvas);
  return canvas;
}

std::shared_ptr<Texture> PaintedTexture(const IconRecipe& recipe) {
  return PaintRecipe(recipe, 0).ToTexture();
}

std::shared_ptr<Texture> CachedTexture(const IconRecipe& recipe) {
  const IconCache& cache = WorldState<IconCache>();
  // The key holds all that this function knows of the picture. The wildcard is already filled in,
  // so paths with equal layers and size share one entry, and an edited recipe gets a new one.
  const std::string key = Format("{0} {1} {2}", recipe.size.x, recipe.size.y, recipe.layers);
  std::shared_ptr<Texture> texture = PixelCanvas(0, 0).ToTexture();  // filtered like a painted one
  // Read fills exactly as many pixels as it is given, so the texture needs its final size first.
  texture->Resize(RoundToInt(recipe.size.x), RoundToInt(recipe.size.y));
  if (cache.Read(key, texture->pixels)) return texture;
  // A failed Read may have overwritten some pixels, so the texture is replaced and not painted
  // over.
  texture = PaintedTexture(recipe);
  cache.Write(key, texture->pixels);
  return texture;
}

// Where nothing is drawn only the icon's size counts, and whether its recipe works. A miniature tells that quickly, and
// once is enough, also for the worlds after this one. Icons of one size share their empty pixels.
std::shared_ptr<Texture> BlankTexture(const IconRecipe& recipe) {
  constexpr float miniatureSide = 24;    // pixels
  static std::set<std::string> working;  // by their layers
  if (!working.contains(recipe.layers)) {
    IconRecipe miniature = recipe;
    // The shorter side becomes 24 pixels and the proportions stay: 320 x 160 turns into 48 x 24.
    miniature.size = recipe.size * (miniatureSide / std::min(recipe.size.x, recipe.size.y));
    PaintRecipe(miniature, 0);
    // Reached only if the painting threw nothing. A faulty recipe isn't remembered, so each
    // request for it fails again and IconFrom can report it.
    working.insert(recipe.layers);
  }
  static std::map<std::pair<int, int>, std::shared_ptr<Texture>> blanks;  // by their size
  const std::pair size{RoundToInt(recipe.size.x), RoundToInt(recipe.size.y)};
  std::shared_ptr<Texture>& blank = blanks[size];
  if (!blank) blank = std::make_shared<Texture>(size.first, size.second);
  return blank;
}

std::shared_ptr<Sprite> IconFrom(std::string_view path,
                                 std::shared_ptr<Texture> (&makeTexture)(const IconRecipe&)) {
  // Names come from other players too, and must not add words or layers to a recipe.
  if (path.find_first_of(";\"\\\n[]{}") != std::string_view::npos) return nullptr;
  try {
    if (const std::optional<IconRecipe> recipe = FindIconRecipe(path))
      return std::make_shared<Sprite>(makeTexture(*recipe));
  } catch (const NoSuchIcon&) {
    // Names that don't exist are expected here, so this case stays silent, while an error in the
    // recipe is logged below.
    return nullptr;
  } catch (const LayoutError& error) {
    LogError("content/ui/icons.json, {0}: {1}", path, error.what());
  }
  return nullptr;
}

// An empty result means that the path isn't one of an icon. A path in these folders without a
// working recipe gives a result that holds a null sprite, so the two cases can be told apart.
std::optional<std::shared_ptr<Asset>> MakeIcon(std::string_view path) {
  if (!path.starts_with("Icons/") && !path.starts_with("atlases/")) return std::nullopt;
  return IconFrom(path, Device::IsOpen() ? CachedTexture : BlankTexture);
}
// The initializer registers the maker while static objects are set up. The constant itself is
// never read, hence the attribute.
[[maybe_unused]] const bool paintsIcons = Resources::AddMaker<Sprite>(&MakeIcon);

}  // namespace

// Paints at every call, whether or not a device is open, and neither reads nor fills the cache.
std::shared_ptr<Sprite> PaintIcon(std::string_view path) { return IconFrom(path, PaintedTexture); }

// Gives one path for each entry, made from the first of its patterns. The pattern "icon_*_big"
// becomes "icon_gear_big" if the folder's example is "gear", and "icon_1_big" if it has none.
std::vector<std::string> DescribedIcons() {
  std::vector<std::string> paths;
  for (const auto& [folderPath, folder] : IconFolders().Members())
    for (const auto& [patterns, layers] : folder["icons"].Members()) {
      std::string name(Split(patterns, "|").front());
      if (const size_t star = name.find('*'); star != std::string::npos)
        name.replace(star, 1, folder.Has("example") ? folder["example"].AsText() : "1");
      paths.push_back(folderPath + "/" + name);
    }
  return paths;
}

}  // namespace zr
