#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/upward.h"

namespace zr {

namespace schema {
struct Mail;
}

// The inbox with its news, and the screen of one mail.
class InboxScreens {
 public:
  class Absent;

  virtual ~InboxScreens() = default;

  virtual void ShowMail() = 0;
  virtual void OpenMail(std::shared_ptr<schema::Mail> mail) = 0;
  virtual void ShowNews() = 0;
  virtual bool IsTimeOfNews() const = 0;  // there are news that the player has not been shown
  virtual void OpenAndroidPreRegistrationPromo(const std::vector<std::string>& rewards) = 0;
};

class InboxScreens::Absent : public InboxScreens {
  void ShowMail() override {}
  void OpenMail(std::shared_ptr<schema::Mail>) override {}
  void ShowNews() override {}
  bool IsTimeOfNews() const override { return false; }
  void OpenAndroidPreRegistrationPromo(const std::vector<std::string>&) override {}
};

}  // namespace zr
