#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/core/enumeration.h"
#include "schema/types/settings.h"

namespace zr {

// The member that a link names in any letter case. A number names none.
template <class E>
std::optional<E> FindMemberIgnoringCase(std::string_view name) {
  const EnumInfo::Member* member = EnumOf<E>().FindIgnoringCase(name);
  return member ? std::optional(static_cast<E>(member->value)) : std::nullopt;
}

// A letter's link into a screen of the game.
class IDeepLink {
 public:
  virtual ~IDeepLink() = default;

  virtual void SetLink(std::shared_ptr<const schema::Link> link) = 0;
  virtual bool IsValid() const = 0;  // the game has the screen
  virtual void Use() = 0;
  virtual std::string GetDescription() const = 0;  // for its button; empty when the configuration has none
};

class BaseDeepLink : public IDeepLink {
 public:
  void SetLink(std::shared_ptr<const schema::Link> link) override { _link = std::move(link); }
  const std::shared_ptr<const schema::Link>& Link() const { return _link; }
  bool IsValid() const override { return false; }
  void Use() override;
  std::string GetDescription() const override;

 protected:
  virtual void DoUse() = 0;
  virtual std::string GetParamText() const { return {}; }  // a text key that goes into the description

 private:
  std::shared_ptr<const schema::Link> _link;
};

struct DeepLinking {
  // For the ids "ShopScreen", "EventHub" and "UpgradeScreen"; null for any other.
  static std::unique_ptr<IDeepLink> GetDeepLink(std::shared_ptr<const schema::Link> link);
};

}  // namespace zr
