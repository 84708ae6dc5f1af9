#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/core/format.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TLocalizationText;
}

namespace zr {

// clang-format off
// The members' names are those of the tables: content/localization/RUS.json. Values are stored.
enum class Lang {
  None, ENG, RUS, ITA, POR, GER, SPA, FRE, ESP_USA, HALVORN, CHI, JAP, KOR, TUR = 14, BACK_TO_KEY = 31,
};
// clang-format on

// Every text that the player reads goes through here. Texts in code, settings and server records are keys, as a rule
// the English wording itself: where the current language has no translation, the English one is shown, else the key. The game server's rows
// win over the shipped tables.
class LocaleContainer {
 public:
  // The translation, else the text itself; "\n" and "\r" spelled out in it become line breaks.
  static std::string Process(std::string_view text);

  // Tables and keys spell line breaks out, as "\n" and "\r".
  static std::string FixStrFromCsv(std::string_view text);
  static std::string FixStrToCsv(std::string_view text);

  static Lang CurrentLang();  // None until a table was loaded
  // False for the current language, and for one whose table is damaged: then nothing changes.
  static bool SelectLang(Lang lang);
  static Lang GetSystemLang(Lang otherwise);  // the device's, unless the game doesn't know it
  // Labels translate themselves first. Then screens write anew what they had put into labels by themselves.
  static Notification<> onTranslateLabels;
  static Notification<Lang> onChangeLanguage;

  // From the server's configuration; they hold for every language that is selected from now on, too.
  static void SetServerRows(std::vector<std::shared_ptr<schema::TLocalizationText>> rows);

  static schema::TLanguage Lang2ThriftLang(Lang lang);  // the profile's enumeration
};

inline std::string Localize(std::string_view text) { return LocaleContainer::Process(text); }

// The language that the player chose: remembered on this device, and told to the profile.
class LocalizationManager : public SingletonDontdestroy<LocalizationManager> {
 public:
  Lang defaultSystemLanguage = Lang::ENG;  // for devices in a language that the game doesn't know

  static bool SetLanguage(Lang lang);  // answers as SelectLang does
  static Lang CurrentLang() { return LocaleContainer::CurrentLang(); }

  void Init() override;  // the language chosen earlier, else the device's
  static void Describe(FieldTable& table);
};

// Translates the members of an enumeration, with prefix + name + postfix as the key. It can be a field of a settings
// asset.
template <class E>
struct LocalizationEnum {
  std::string prefix, postfix;

  std::string GetLocalize(E value) const { return Localize(prefix + ToText(value) + postfix); }
  static void Describe(FieldTable& table) {
    table.Field("prefix", &LocalizationEnum::prefix).Field("postfix", &LocalizationEnum::postfix);
  }
};

}  // namespace zr
