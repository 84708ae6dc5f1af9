/*
 * Builds one table from key to text for the current language and answers lookups from it. The
 * layers go on in a fixed order: English, then the language's own file, then the server's rows,
 * each overwriting the one before. SelectLang prepares the new table aside, swaps it in and only
 * then notifies, labels before screens. LocalizationManager decides which language to select at
 * the start, and saves and reports a later choice.
 */
#include "foundation/localization/localization.h"

#include <cstdlib>
#include <optional>
#include <unordered_map>
#include <utility>

#include "foundation/saves/local_saves.h"
#include "foundation/text/text.h"
#include "foundation/upward/game_server_link.h"
#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/system_info.h"
#include "platform/core/world_state.h"
#include "schema/types/settings.h"

namespace zr {

namespace {

using Table = std::unordered_map<std::string, std::string>;

// A language of None means that no table is in use yet. The server's rows are kept beside the
// table because each newly selected language starts from the files and needs them laid on again.
struct Texts {
  Lang language = Lang::None;
  Table table;
  std::vector<std::shared_ptr<schema::TLocalizationText>> serverRows;
};

Texts& LoadedTexts() { return WorldState<Texts>(); }

std::string TablePath(Lang language) { return "localization/" + ToText(language) + ".json"; }

// Lays the language's file over the table. A language may have no file; false when it has a damaged one.
bool OverlayTable(Table& table, Lang language) {
  const std::string path = TablePath(language);
  if (!Resources::Exists(path)) return true;
  try {
    const Json json = Json::Parse(Resources::ReadFile(path).value_or(""));
    // An empty text is skipped, so that the English one below it stays. Keys are unescaped as
    // well, to match texts in code that hold real line breaks.
    for (const auto& [key, text] : json.Members())
      if (!text.AsText().empty())
        table[LocaleContainer::FixStrFromCsv(key)] = LocaleContainer::FixStrFromCsv(text.AsText());
    return true;
  } catch (const JsonError& error) {
    LogError("{0}: {1}", path, error.what());
    return false;
  }
}

// English fills every gap of another language, key by key.
std::optional<Table> LoadTable(Lang language) {
  Table table;
  // The result is ignored on purpose of the fallback: a damaged English file costs another
  // language only its gap fillers, but makes the selection of English itself fail below.
  if (language != Lang::ENG) OverlayTable(table, Lang::ENG);
  if (!OverlayTable(table, language)) return std::nullopt;
  return table;
}

const std::string& TextFor(const schema::TLocalizationText& row, Lang language) {
  // Static, because the function returns a reference that must outlive the call.
  static const std::string none;
  switch (language) {
    case Lang::ENG: return *row.ENG;
    case Lang::RUS: return *row.RUS;
    case Lang::ITA: return *row.ITA;
    case Lang::POR: return *row.POR;
    case Lang::GER: return *row.GER;
    case Lang::SPA: return *row.SPA;
    case Lang::FRE: return *row.FRE;
    case Lang::CHI: return *row.CHI;
    case Lang::JAP: return *row.JAP;
    case Lang::KOR: return *row.KOR;
    case Lang::TUR: return *row.TUR;
    // Languages without a column here, such as ESP_USA, get the empty text, which sends
    // ApplyServerRows to the English one.
    default: return none;
  }
}

// A row without a text in this language shows its English one, else its key, even where the shipped table has one.
void ApplyServerRows(Texts& texts, Table& table, Lang language) {
  if (texts.serverRows.empty()) return;
  for (const auto& row : texts.serverRows) {
    // For a row with the key "Cars", no German text and the English "Vehicles", German shows
    // "Vehicles", even if the German file has "Autos". Of two rows with the same key, the later
    // one wins.
    const std::string& text = TextFor(*row, language).empty() ? *row->ENG : TextFor(*row, language);
    table[LocaleContainer::FixStrFromCsv(*row->KEY)] =
        LocaleContainer::FixStrFromCsv(text.empty() ? *row->KEY : text);
  }
  LogInfo("Update translations from server (lang = '{0}')", language);
}

}  // namespace

Notification<> LocaleContainer::onTranslateLabels;
Notification<Lang> LocaleContainer::onChangeLanguage;

std::string LocaleContainer::FixStrFromCsv(std::string_view text) {
  if (text.find('\\') == std::string_view::npos) return std::string(text);
  return ReplaceAll(ReplaceAll(std::string(text), "\\r", "\r"), "\\n", "\n");
}

std::string LocaleContainer::FixStrToCsv(std::string_view text) {
  return ReplaceAll(ReplaceAll(std::string(text), "\r", "\\r"), "\n", "\\n");
}

std::string LocaleContainer::Process(std::string_view text) {
  const Table& table = LoadedTexts().table;
  auto found = table.find(std::string(text));
  std::string fixed;
  // The text is tried as it stands first. A key with "\n" spelled out is found in the second
  // attempt, since the table holds keys with real line breaks.
  if (found == table.end()) {
    fixed = FixStrFromCsv(text);
    if (fixed != text) found = table.find(fixed);
  }
  // An entry with an empty text counts as missing, so the player sees the key rather than nothing.
  if (found != table.end() && !found->second.empty()) return found->second;
  return fixed.empty() ? FixStrFromCsv(text) : fixed;
}

Lang LocaleContainer::CurrentLang() { return LoadedTexts().language; }

bool LocaleContainer::SelectLang(Lang lang) {
  Texts& texts = LoadedTexts();
  if (texts.language != Lang::None && texts.language == lang) return false;
  // Loaded into a separate table, so that a damaged file leaves the old texts and language in use.
  std::optional<Table> table = LoadTable(lang);
  if (!table) {
    LogError("Localization: Can't load localization for {0}!", lang);
    return false;
  }
  ApplyServerRows(texts, *table, lang);
  texts.table = std::move(*table);
  texts.language = lang;
  // Listeners call Process at once, so table and language must be in place by now. Labels come
  // first; otherwise they would overwrite what screens write in onChangeLanguage.
  onTranslateLabels.SafetyInvoke();
  onChangeLanguage.SafetyInvoke(lang);
  return true;
}

void LocaleContainer::SetServerRows(std::vector<std::shared_ptr<schema::TLocalizationText>> rows) {
  Texts& texts = LoadedTexts();
  texts.serverRows = std::move(rows);
  // Before the first selection the rows just wait for SelectLang. No notification is sent here, so
  // labels keep their present text until they are translated again.
  if (texts.language != Lang::None) ApplyServerRows(texts, texts.table, texts.language);
}

Lang LocaleContainer::GetSystemLang(Lang otherwise) {
  static constexpr std::pair<std::string_view, Lang> languages[] = {
      {"zh", Lang::CHI}, {"en", Lang::ENG}, {"fr", Lang::FRE}, {"de", Lang::GER},
      {"it", Lang::ITA}, {"ja", Lang::JAP}, {"ko", Lang::KOR}, {"pt", Lang::POR},
      {"ru", Lang::RUS}, {"es", Lang::SPA}, {"tr", Lang::TUR}};
  const std::string name = SystemInfo::Locale();
  if (name.empty()) return otherwise;
  // Only the first two letters count: "pt-BR" gives POR, provided that its table exists. A known
  // language without a file is treated like an unknown one.
  for (const auto& [code, lang] : languages)
    if (name.substr(0, 2) == code && Resources::Exists(TablePath(lang))) return lang;
  LogWarning("Localization: Unsupported system language '{0}'", name);
  return otherwise;
}

schema::TLanguage LocaleContainer::Lang2ThriftLang(Lang lang) {
  switch (lang) {
    case Lang::RUS: return schema::TLanguage::Russian;
    case Lang::ITA: return schema::TLanguage::Italian;
    case Lang::POR: return schema::TLanguage::PortugueseBRA;
    case Lang::GER: return schema::TLanguage::Deutsch;
    case Lang::SPA:
    case Lang::ESP_USA: return schema::TLanguage::Spanish;
    case Lang::FRE: return schema::TLanguage::French;
    case Lang::CHI: return schema::TLanguage::Chinese;
    case Lang::JAP: return schema::TLanguage::Japanese;
    case Lang::KOR: return schema::TLanguage::Korean;
    case Lang::TUR: return schema::TLanguage::Turkish;
    // Besides ENG this covers None, HALVORN and BACK_TO_KEY.
    default: return schema::TLanguage::English;
  }
}

void LocalizationManager::Init() {
  SingletonDontdestroy::Init();
  if (CurrentLang() != Lang::None) return;
  Lang chosen = LocalSaves::Saves().selectedLanguage;
  Lang lang = chosen != Lang::None ? chosen : LocaleContainer::GetSystemLang(defaultSystemLanguage);
  LogInfo("Localization: InitialSelectLang '{0}'", lang);
  // No language is set at this point, so a refusal can only mean a damaged table. The language
  // found here is not saved, which keeps the device's language apart from a choice by the player.
  if (!LocaleContainer::SelectLang(lang)) LocaleContainer::SelectLang(Lang::ENG);
}

bool LocalizationManager::SetLanguage(Lang lang) {
  // Nothing is saved or sent unless the language really changed; selecting the current one again
  // also ends here.
  if (!Instance() || !LocaleContainer::SelectLang(lang)) return false;
  LocalSaves::Saves().selectedLanguage = lang;
  LocalSaves::Save();
  Upward<GameServerLink>::Get().SaveLanguage(LocaleContainer::Lang2ThriftLang(lang));
  return true;
}

void LocalizationManager::Describe(FieldTable& table) {
  table.Field("defaultSystemLanguage", &LocalizationManager::defaultSystemLanguage);
}
template struct Registered<LocalizationManager>;

}  // namespace zr
