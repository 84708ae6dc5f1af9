#include <algorithm>
#include <filesystem>
#include <memory>

#include "app/tests/unused/source_words.h"
#include "foundation/text/text.h"
#include "platform/content/resources.h"
#include "platform/scene/object.h"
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

struct Unused : WorldTest {
  // Every file of content below the folder, layouts as the templates that they become.
  static std::vector<Json> ReadContent(const std::string& folder) {
    std::vector<Json> all;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/" + folder)) {
      std::filesystem::path path = file.path().lexically_relative("content");
      const std::string extension = path.extension();
      if (extension != ".json" && extension != ".layout") continue;
      const std::string text = Resources::ReadFile(path.string()).value();
      all.push_back(extension == ".json" ? Json::Parse(text)
                                         : BuildLayout(path.replace_extension().string(), text));
    }
    return all;
  }
};

TEST_F(Unused, EveryScreenIsOpenedSomewhere) {
  std::set<std::string> ofButtons;  // whose layouts name the screen
  for (const Json& file : ReadContent("ui"))
    VisitMembers(file, "", [&](const std::string& member, const Json& value) {
      if (member == "screenName") ofButtons.insert(value.AsText());
    });
  const auto isOpened = [&](const ScreenManifest::Row& row) {
    const SourceWords& code = Sources();
    for (const char* verb : {"::Open", "::Show", "::Approve", "::Check"})
      if (code.HasUse(row.type + verb)) return true;
    return code.uses.contains("OpenOnce<" + row.type) || code.texts.contains(row.type) ||
           code.texts.contains(row.name) || ofButtons.contains(row.name);
  };
  std::vector<std::string> unopened;
  for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
    if (!isOpened(row)) unopened.push_back(row.type);
  SCOPED_TRACE("No code opens these screens. Give each its button, or list it with the reason.");
  ExpectListed(unopened, "app/tests/unused/screens.txt");
}

TEST_F(Unused, EverySoundIsPlayedSomewhere) {
  std::set<std::string> named, events;
  for (const std::string& text : Sources().texts) named.insert(ToLower(text));
  const auto isEvent = [](const std::string& member) { return member == "names" || member == "placedNames"; };
  for (const Json& bank : ReadContent("sounds/banks"))
    VisitMembers(bank, "", [&](const std::string& member, const Json& value) {
      if (isEvent(member)) events.insert(ToLower(value.AsText()));
    });
  for (const Json& file : ReadContent(""))
    VisitMembers(file, "", [&](const std::string& member, const Json& value) {
      if (!isEvent(member)) named.insert(ToLower(value.AsText()));
    });

  // The player's car has its own version of a sound, and the other cars have theirs.
  std::vector<std::string> unplayed;
  for (const std::string& event : events)
    if (!named.contains(event) &&
        !named.contains(event.substr(event.starts_with("p_") || event.starts_with("o_") ? 2 : 0)))
      unplayed.push_back(event);
  SCOPED_TRACE(
      "No code or content plays these sounds. Name each where it belongs, or take it out of its bank.");
  ExpectListed(unplayed, "app/tests/unused/sounds.txt");
}

TEST_F(Unused, EveryKeyOfTheConfigurationIsRead) {
  std::vector<std::string> unread;
  for (Json& file : ReadContent("prefabs")) {
    file.Remove("repeat");
    VisitMembers(file, "", [&](const std::string& key, const Json&) {
      if (key != "defaults" && !Sources().members.contains(key)) unread.push_back(key);
    });
  }
  SCOPED_TRACE("No code reads these keys of content/prefabs. Make them act, or take them out.");
  ExpectListed(unread, "app/tests/unused/configuration.txt");
}

// A base class counts as made with each class that derives from it.
TEST_F(Unused, EveryComponentIsMadeSomewhere) {
  std::set<std::string> named;
  const auto collect = [&](const Json& file) {
    VisitMembers(Json::Array{file}, "", [&](const std::string&, const Json& object) {
      for (const auto& [type, fields] : object["components"].Members()) named.insert(type);
    });
  };
  for (const Json& file : ReadContent("")) collect(file);
  for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
    if (!Resources::Exists("ui/screens/" + row.name + ".layout")) collect(TemplateBuilder::Build(row));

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
