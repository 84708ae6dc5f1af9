#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <set>
#include <sstream>

#include "app/tests/unused/source_words.h"
#include "foundation/text/text.h"
#include "platform/content/content_tree.h"
#include "platform/content/resources.h"
#include "platform/scene/object.h"
#include "platform/scene/object_tree.h"
#include "server/items/item_registry.h"
#include "testing/name_list.h"
#include "testing/world_test.h"
#include "ui/framework/templates/layout_builder.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/framework/templates/template_builder.h"

// What is built but never met by a player: nothing opens, plays, reads or makes it. Each test has a list of what stays
// unused for a reason; everything else needs a door or goes.
namespace zr {
namespace {

const SourceWords& Sources() {
  static const SourceWords words;
  return words;
}

// Calls `visit` with each member of an object, at any depth. The elements of a list have the list's name.
void VisitMembers(const Json& json, const std::string& name, const auto& visit) {
  for (const Json& item : json.Items()) {
    visit(name, item);
    VisitMembers(item, name, visit);
  }
  for (const auto& [member, value] : json.Members()) {
    visit(member, value);
    VisitMembers(value, member, visit);
  }
}

struct ContentFile {
  std::string path;  // in lower case, without its extension
  Json content;
  std::string text;  // as it is written
};

struct Unused : WorldTest {
  // Every file of content below the folder, layouts as the templates that they become.
  static std::vector<ContentFile> ReadContent(const std::string& folder) {
    std::vector<ContentFile> all;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/" + folder)) {
      std::filesystem::path path = file.path().lexically_relative("content");
      const std::string extension = path.extension();
      if (extension != ".json" && extension != ".layout") continue;
      const std::string text = Resources::ReadFile(path.string()).value(),
                        name = path.replace_extension().string();
      all.push_back(
          {ToLower(name), extension == ".json" ? Json::Parse(text) : BuildLayout(name, text), text});
    }
    return all;
  }

  // Content is used when it is a scene or a screen that something opens, or when code or other such content names it.
  // Code may put a path together from its folder and a name.
  static std::set<std::string> ComponentsOfUsedContent() {
    std::vector<ContentFile> files = ReadContent("");
    std::set<std::string> texts, components;
    const auto collect = [&](const Json& file) {
      VisitMembers(Json::Array{file}, "", [&](const std::string&, const Json& object) {
        for (const auto& [type, fields] : object["components"].Members()) {
          EXPECT_TRUE(FindType(type)) << "There is no component " << type;
          components.insert(type);
        }
      });
    };
    const std::vector<std::string> unopened = UnopenedScreens();
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows()) {
      const std::string path = "ui/screens/" + row.name;
      if (std::ranges::count(unopened, row.type)) {
        components.insert(row.type);  // the list of screens has it
        std::erase_if(files, [&](const ContentFile& file) { return file.path == ToLower(path); });
      } else if (!Resources::Exists(path + ".layout") && !Resources::Exists(path + ".json"))
        collect(TemplateBuilder::Build(row));
    }

    for (const std::string& text : Sources().texts) texts.insert(ToLower(text));
    // What only unused content names is unused too, so each file counts once something used has named it.
    const auto isUsed = [&](const std::string& path) {
      return path.starts_with("scenes/") || path.starts_with("ui/screens/") || texts.contains(path) ||
             texts.contains(path.substr(0, path.rfind('/') + 1));
    };
    const auto use = [&](const ContentFile& file) {
      if (!isUsed(file.path)) return false;
      collect(file.content);
      VisitMembers(file.content, "", [&](const std::string&, const Json& value) {
        if (value.IsText()) texts.insert(ToLower(value.AsText()));
      });
      std::istringstream words(file.text);  // a piece that a layout extends leaves no trace in the template
      for (std::string word; words >> word;)
        if (word.starts_with("ui/")) texts.insert(ToLower(word));
      return true;
    };
    while (std::erase_if(files, use) > 0) continue;
    return components;
  }

  static std::vector<std::string> UnopenedScreens() {
    std::set<std::string> ofButtons;  // whose layouts name the screen
    for (const ContentFile& file : ReadContent("ui"))
      VisitMembers(file.content, "", [&](const std::string& member, const Json& value) {
        if (member == "screenName") ofButtons.insert(value.AsText());
      });
    const SourceWords& code = Sources();
    std::vector<std::string> unopened;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows()) {
      const bool isOpened = std::ranges::any_of(std::array{"::Open", "::Show", "::Approve", "::Check"},
                                                [&](auto verb) { return code.HasUse(row.type + verb); });
      if (!isOpened && !code.uses.contains("OpenOnce<" + row.type) && !code.texts.contains(row.type) &&
          !code.texts.contains(row.name) && !ofButtons.contains(row.name))
        unopened.push_back(row.type);
    }
    return unopened;
  }
};

// A wrong name or form leaves out what it stands for, and the log tells so only when somebody comes across the template.
TEST_F(Unused, EveryTemplateAndSceneIsReadWithoutAnError) {
  for (const auto& file : std::filesystem::directory_iterator("content/scenes")) {
    const std::string name = file.path().stem();
    if (name == "race") continue;  // which other scenes include
    const auto roots = ReadScene(name);
    EXPECT_TRUE(roots) << name;
    if (roots)
      for (SceneObject* root : *roots) ObjectTree::DeleteTree(*root);
  }
  const std::array members = {"name", "template", "components", "children"};  // a template has one at least
  for (const ContentFile& file : ReadContent(""))
    if (!file.path.starts_with("scenes/") &&
        std::ranges::any_of(members, [&](auto member) { return file.content.Has(member); }))
      ObjectTree::DeleteTree(*ReadTemplate(file.path, file.content));
}

TEST_F(Unused, EveryScreenIsOpenedSomewhere) {
  SCOPED_TRACE("No code opens these screens. Give each its button, or list it with the reason.");
  ExpectListed(UnopenedScreens(), "app/tests/unused/screens.txt");
}

TEST_F(Unused, EveryKindOfGoodsIsShownSomewhere) {
  const std::map<std::string, std::string> shownBy = {
      {"Car", "CarListScreen"},
      {"UpgradePart", "UpgradeScreen"},
      {"UniversalPart", "UpgradeScreen"},  // as parts of the chosen car
      {"Lootbox", "LootboxSceneScreen"},
      {"Booster", "ShopScreenWithTabs"},
      {"CollectionCard", "CollectionsHub"},
      {"coin", "GarageScreen"},
      {"gear", "GarageScreen"},
      {"ticket", "GarageScreen"},
      {"leaguetrophies", "GarageScreen"},
      {"autoraceticket", "CampaignRaceInfoPopUp"},
      {"steeltoken", "ShopScreenWithTabs"},
      {"tarneltoken", "ShopScreenWithTabs"},
      {"cratepoint", "ShopScreenWithTabs"},
      {"exp", "ProfileScreen"},
      {"seasonexp", "SeasonsScreen"},
      {"christmax2019_cdecos", "GlobalEventScreen"},
      {"christmax2019_rdecos", "GlobalEventScreen"},
      {"christmax2019_rtokens", "GlobalEventScreen"},
      {"christmax2019_udecos", "GlobalEventScreen"},
      {"christmax2019_utokens", "GlobalEventScreen"},
      {"candy", "HalloweenScreen"},
      {"pumpkincandy", "HalloweenScreen"},
      {"pumpkinticket", "HalloweenScreen"},
      {"ghostcandy", "HalloweenScreen"},
      {"ghostticket", "HalloweenScreen"},
  };
  const std::vector<std::string> unopened = UnopenedScreens();
  StartMidGame();  // which makes the goods known
  std::set<std::string> kinds;
  for (const ContentFile& file : ReadContent("prefabs"))
    VisitMembers(file.content, "", [&](const std::string&, const Json& value) {
      const std::string id = value.AsText().substr(0, value.AsText().find_first_of("#%"));
      switch (const DropType type = ItemRegistry::GetDropItemType(id)) {
        case DropType::Unknown:
        case DropType::Event:
        case DropType::ShopItem:
        case DropType::CashPack:
        case DropType::CarsPack: break;
        case DropType::Currency: kinds.insert(ToLower(id)); break;
        default: kinds.insert(ToText(type));
      }
    });
  for (const std::string& kind : kinds) {
    const auto screen = shownBy.find(kind);
    if (screen == shownBy.end())
      ADD_FAILURE() << "Players get " << kind << ". Name the screen that shows how much of it they have.";
    else
      EXPECT_EQ(std::ranges::count(unopened, screen->second), 0)
          << "Players get " << kind << ", but nothing opens " << screen->second << ", which shows it.";
  }
}

TEST_F(Unused, EverySoundIsPlayedSomewhere) {
  std::set<std::string> named, events;
  for (const std::string& text : Sources().texts) named.insert(ToLower(text));
  const auto isEvent = [](const std::string& member) { return member == "names" || member == "placedNames"; };
  for (const ContentFile& bank : ReadContent("sounds/banks"))
    VisitMembers(bank.content, "", [&](const std::string& member, const Json& value) {
      if (isEvent(member)) events.insert(ToLower(value.AsText()));
    });
  for (const ContentFile& file : ReadContent(""))
    VisitMembers(file.content, "", [&](const std::string& member, const Json& value) {
      if (!isEvent(member)) named.insert(ToLower(value.AsText()));
    });

  // The player's car has its own version of a sound, and the other cars have theirs.
  std::vector<std::string> unplayed;
  for (const std::string& event : events)
    if (!named.contains(event) &&
        !named.contains(event.substr(event.starts_with("p_") || event.starts_with("o_") ? 2 : 0)))
      unplayed.push_back(event);
  for (const auto& file : std::filesystem::directory_iterator("content/sounds/source")) {
    std::ifstream recipes(file.path());
    for (std::string line, kind, name; std::getline(recipes, line);)
      if (std::istringstream(line) >> kind >> name && (kind == "sound" || kind == "score") &&
          !named.contains("sounds/made/" + ToLower(name)))
        unplayed.push_back(name);
  }
  SCOPED_TRACE(
      "No code or content plays these sounds. Name each where it belongs, or take it out of its bank.");
  ExpectListed(unplayed, "app/tests/unused/sounds.txt");
}

TEST_F(Unused, EveryKeyOfTheConfigurationIsRead) {
  std::vector<std::string> unread;
  for (ContentFile& file : ReadContent("prefabs")) {
    file.content.Remove("repeat");
    VisitMembers(file.content, "", [&](const std::string& key, const Json&) {
      if (key != "defaults" && !Sources().members.contains(key)) unread.push_back(key);
    });
  }
  SCOPED_TRACE("No code reads these keys of content/prefabs. Make them act, or take them out.");
  ExpectListed(unread, "app/tests/unused/configuration.txt");
}

// A base class counts as made with each class that derives from it.
TEST_F(Unused, EveryComponentIsMadeSomewhere) {
  const std::set<std::string> named = ComponentsOfUsedContent();
  std::vector<const TypeInfo*> unmade;
  std::vector<std::unique_ptr<Living>> made;
  constexpr std::string_view registration = "Registered<";
  const SourceWords& code = Sources();
  for (auto use = code.uses.lower_bound(registration); use->starts_with(registration); ++use) {
    const std::string name = use->substr(registration.size());
    const TypeInfo* type = FindType(name);
    if (!type || !type->create || !(type->hooks & Component::Any)) continue;
    if (named.contains(name) || code.uses.contains("Add<" + name) ||
        code.uses.contains("GetOrCreate<" + name) || code.texts.contains(name))
      made.emplace_back(static_cast<Living*>(type->create()));
    else
      unmade.push_back(type);
  }
  std::vector<std::string> names;
  for (const TypeInfo* type : unmade)
    if (std::ranges::none_of(made, [&](const auto& sample) { return type->from(sample.get()); }))
      names.emplace_back(type->name);
  SCOPED_TRACE("No content or code makes these components. Place each where it belongs, or take it out.");
  ExpectListed(names, "app/tests/unused/components.txt");
}

}  // namespace
}  // namespace zr
