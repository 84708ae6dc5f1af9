/*
 * Picks the words of a mail: custom text is returned untouched, otherwise a template from the
 * remote configuration supplies them. The body then branches on the key of the template that was
 * found, not on the mail's type. That key also decides how the content bytes are read: as a day
 * count, a league id or a season id.
 */
#include "meta/mail/mail_texts.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

// The content ends with the days left, as four bytes with the highest first.
std::string GetDailyPackBody(const std::string& body, const schema::Bytes& content) {
  // Bytes 9, 0, 0, 1, 2 give 258: the leading 9 is skipped and 1 * 256 + 2 remains. Content under
  // four bytes leaves zero and so gets the zero-days text.
  uint32_t days = 0;
  if (content.size() >= sizeof days)
    for (auto byte = content.end() - sizeof days; byte != content.end(); ++byte) days = days << 8 | *byte;
  if (days == 0) return GameplaySettings::MailSettings().weeklyResourcePackZeroDaysLeftText;
  return ReplaceAll(body, "{0}", std::to_string(int32_t(days)));
}

std::string GetLeagueEndBody(const std::string& body, std::string_view leagueId) {
  const int league = leagueId.empty() ? -1 : LeagueManager::GetLeagueIndexById(leagueId);
  // With no leagues configured, LeaguesCount() - 1 is -1, which is also the index used for an
  // empty id; the first test keeps that from passing for the top league.
  if (league >= 0 && league == LeagueManager::LeaguesCount() - 1)
    return Localize(GameplaySettings::MailSettings().seasonEndMaxLeagueText);
  return ReplaceAll(body, "League Name",
                    Localize(league >= 0 ? LeagueManager::GetLeagueName(league) : std::string()));
}

}  // namespace

std::shared_ptr<schema::TMailMessageTemplate> MailTexts::GetTemplate(const schema::Mail& mail) {
  auto find = [](const std::string& key) {
    return FindRecord(RemotePrefabsManager::Prefabs().mailTemplates, &schema::TMailMessageTemplate::key, key);
  };
  // A template key that matches no record falls back to the type's name, just as an empty key
  // does.
  const auto named = mail.templateKey.empty() ? nullptr : find(mail.templateKey);
  return named ? named : find(ToText(mail.type));
}

std::string MailTexts::GetMailTitle(const schema::Mail& mail) {
  if (mail.customText) return mail.customText->header;
  const auto texts = GetTemplate(mail);
  return texts ? *texts->headerKey : ToText(mail.type);
}

std::string MailTexts::GetMailBody(const schema::Mail& mail) {
  if (mail.customText) return mail.customText->body;
  const auto texts = GetTemplate(mail);
  // Unlike the title, which falls back to the type's name, the body stays empty.
  if (!texts) return {};
  const std::string& key = texts->key;
  const std::string body = Localize(texts->bodyKey), content(mail.content.begin(), mail.content.end());
  if (key == "DailyProgressionPack" || key == "DailyVehiclePack" || key == "DailyExtremeOffer")
    return GetDailyPackBody(body, mail.content);
  if (key == "EndSeasonReward") return GetLeagueEndBody(body, content);
  // A season's id is the key of its name. The configuration may no longer list a season that has ended.
  if (key == "SeasonEnd") return ReplaceAll(body, "{SeasonName}", Localize(content));
  // The stats service is asked for a name only when the profile isn't a child's.
  if (key == "SubscriptionDailyReward")
    return ReplaceAll(body, "{0}",
                      Profile::IsChild() ? Profile::GeneratedName()
                                         : ServicesManager::GetPlayerStatsService()->PlayerNameForUI());
  return texts->bodyKey;
}

}  // namespace zr
