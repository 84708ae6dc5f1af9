#pragma once

#include <memory>
#include <string>

#include "schema/types/mail.h"

namespace zr {

// The words of a letter. Its own text goes first, then that of its template in the configuration.
struct MailTexts {
  // The one that the mail names, else the one named after its type; null when there is neither.
  static std::shared_ptr<schema::TMailMessageTemplate> GetTemplate(const schema::Mail& mail);
  static std::string GetMailTitle(const schema::Mail& mail);
  static std::string GetMailBody(const schema::Mail& mail);
};

}  // namespace zr
