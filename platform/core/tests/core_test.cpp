/*
 * Checks the enumeration helpers, the raising of notifications while their list changes, and
 * references that outlive their object. The notification tests write down who was called, so one
 * text shows both the order and the omissions.
 */
#include <gtest/gtest.h>

#include "platform/content/fields.h"
#include "platform/core/life.h"
#include "platform/core/notification.h"

namespace zr {
namespace {

enum class Gear { Reverse = -1, Neutral, First, Fifth = 5 };

TEST(Enumeration, KnowsItsMembersByNameAndValue) {
  std::string order;
  for (auto& member : EnumOf<Gear>().Members()) order += std::string(member.name) + " ";
  // The negative member is expected after the others, not in front of them.
  EXPECT_EQ(order, "Neutral First Fifth Reverse ");
  EXPECT_EQ(ToText(Gear::Reverse), "Reverse");
  // No member has the value 3, so its number stands in for a name.
  EXPECT_EQ(ToText(static_cast<Gear>(3)), "3");
  EXPECT_EQ(ParseEnum<Gear>("Fifth"), Gear::Fifth);
  EXPECT_EQ(ParseEnum<Gear>("fifth"), std::nullopt);
  EXPECT_EQ(EnumOf<Gear>().FindIgnoringCase("fifth")->value, 5);
}

struct Listener : Living {
  std::string* heard = nullptr;
  char name = '?';
  void Hear() { *heard += name; }
};

TEST(Notification, RaisesOverTheListAsItStoodAndSkipsTheDead) {
  std::string heard;
  Notification<> event;
  event.SafetyInvoke();
  Listener a, c;
  auto b = std::make_unique<Listener>();
  a.heard = b->heard = c.heard = &heard;
  a.name = 'a', b->name = 'b', c.name = 'c';
  event.Add(&a, &Listener::Hear);
  // Changes the list in the middle of a raise: c is removed, a is added again and b dies. The
  // raise goes on over the old list, so c is still heard, b is skipped as dead and the second a
  // has to wait: "ac".
  auto token = event.Add(&a, [&] {
    event.Remove(&c, &Listener::Hear);
    event.Add(&a, &Listener::Hear);
    b.reset();
  });
  event.Add(b.get(), &Listener::Hear);
  event.Add(&c, &Listener::Hear);
  event.SafetyInvoke();
  EXPECT_EQ(heard, "ac");
  event.Remove(token);
  // c is already gone, so this removes nothing. Both entries of a remain, hence "aa" below.
  event.Remove(&c, &Listener::Hear);
  heard.clear();
  event.SafetyInvoke();
  EXPECT_EQ(heard, "aa");
}

TEST(Notification, LetsAnErrorReachTheRaiser) {
  Notification<int> event;
  int last = 0;
  event.AddForever([&](int value) { last = value; });
  event.AddForever([](int) { throw std::runtime_error("second"); });
  // Not reached, because the listener before it throws; last keeps the 4.
  event.AddForever([&](int) { last = -1; });
  EXPECT_THROW(event.SafetyInvoke(4), std::runtime_error);
  EXPECT_EQ(last, 4);
}

TEST(Ref, ReadsAsNoneOnceItsObjectIsGone) {
  auto listener = std::make_unique<Listener>();
  Ref<Listener> ref = listener.get();
  Ref<Living> base = ref;
  EXPECT_EQ(ref.Get(), listener.get());
  listener.reset();
  // May land at the address just freed. The old references must still read as none.
  auto reuse = std::make_unique<Listener>();
  EXPECT_FALSE(ref);
  EXPECT_FALSE(base);
  EXPECT_EQ(ref, nullptr);
  EXPECT_THROW(ref->Hear(), NoneError);
}

}  // namespace
}  // namespace zr
