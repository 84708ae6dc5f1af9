/*
 * Pins down the edge cases of the text helpers: what a damaged, empty or missing field becomes,
 * which of several matches wins, and where numbers are cut off. Most tests run a table of inputs
 * with expected results and print the input on failure. Configuration and server texts depend on
 * these rules, so a changed expectation changes how existing data is read.
 */
#include "foundation/text/text.h"

#include <gtest/gtest.h>
#include <map>

#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/string_parser.h"

namespace zr {
namespace {

// A missing field keeps its default of 1, but an empty or unreadable one is 0: compare "item" with
// "item#". The last case doesn't fit into 32 bits and so is unreadable, too.
TEST(RewardStrings, ReadTheShortForm) {
  struct {
    const char* text;
    RewardItem item;
  } cases[] = {
      {"item", {"item", 1, 1}},     {"item#", {"item", 0, 1}},
      {"item#5@2", {"item", 5, 2}}, {"item#5@", {"item", 5, 0}},
      {"item@2", {"item", 1, 2}},   {"item@2#5", {"item", 2, 5}},
      {"item#5#7", {"item", 5, 1}}, {"item#5%30", {"item", 5, 1}},
      {"item%30", {"item", 1, 1}},  {"item # 5", {"item ", 5, 1}},
      {"#5", {"", 1, 1}},           {"item#99999999999", {"item", 0, 1}},
  };
  for (auto& [text, item] : cases) EXPECT_EQ(TryToParseIdCountString(text), item) << text;
  EXPECT_FALSE(TryToParseIdCountString(""));
  EXPECT_EQ(ComposeIdCountString("item", 5), "item#5");
}

// Here an empty amount gives 1, unlike the empty count of "item#", and an unreadable probability
// gives 100.
TEST(RewardStrings, ReadTheRandomDropForm) {
  struct {
    const char* text;
    RewardDrop drop;
  } cases[] = {
      {"drop#25#2@1#4@3", {"drop", 25, {2, 1}, {4, 3}}}, {"drop#25#2", {"drop", 25, {2, 1}, {2, 1}}},
      {"drop#x#2", {"drop", 100, {2, 1}, {2, 1}}},       {"drop#3", {"drop", 100, {3, 1}, {3, 1}}},
      {"drop#12.5##", {"drop", 12.5f, {1, 1}, {1, 1}}},
  };
  for (auto& [text, drop] : cases) EXPECT_EQ(TryToParseIdProbabilityCountString(text), drop) << text;
  EXPECT_EQ(ComposeIdCountString("drop", 25, 2, 4), "drop#25#2#4");
}

TEST(RewardStrings, ReadWeights) {
  EXPECT_EQ(TryParseLootboxWithWeight("item%30")->value, 30);
  // One field too many, one too few, and a weight that is no number.
  for (const char* text : {"item%30%5", "item", "item%x"})
    EXPECT_FALSE(TryParseLootboxWithWeight(text)) << text;
  EXPECT_EQ(TryToParseIdFloatString("bonus#0.5")->value, 0.5f);
  EXPECT_FALSE(TryToParseIdFloatString("bonus"));
}

TEST(StringParser, ReadsWhatItWasTold) {
  // Two variables share '#': the first number goes to count, the second to max.
  auto parser = StringParser::Create({"#count:int=1", "%weight:float=0.5", "#max:int=0"});
  ASSERT_TRUE(parser);
  EXPECT_TRUE(parser->Parse("item#100%2.5"));
  EXPECT_EQ(parser->Name(), "item");
  EXPECT_EQ(parser->GetInt("count"), 100);
  EXPECT_EQ(parser->GetFloat("weight"), 2.5f);
  EXPECT_EQ(parser->GetInt("max"), 0);
  // '@' isn't declared here, so it stays part of the name. The count is back at its default, which
  // shows that the 100 of the parse before is gone.
  EXPECT_TRUE(parser->Parse("item@3"));
  EXPECT_EQ(parser->Name(), "item@3");
  EXPECT_EQ(parser->GetInt("count"), 1);
  EXPECT_FALSE(parser->Parse("item#x"));
  // Three words for the two variables with '#'.
  EXPECT_FALSE(parser->Parse("item#1#2#3"));
  // In turn: nothing at all, a letter as prefix, no name, an unknown type, an empty type.
  for (const char* malformed : {"", "count", "#", "#count:long", "#count:=1"})
    EXPECT_FALSE(StringParser::Create({malformed}));
}

// "1.x" is below "1.0" because a field that is no number is smaller than 0. With depth 2 the
// differing third fields of "1.2.3" and "1.2.7" aren't looked at.
TEST(Text, ComparesVersions) {
  struct {
    const char *a, *b;
    int depth, result;
  } cases[] = {
      {"1.2", "1.2.0", 0, 0}, {"1.x", "1.0", 0, -1},    {"1.0", "1.x", 0, 1}, {"2", "10", 0, -1},
      {"1.10", "1.9", 0, 1},  {"1.2.3", "1.2.7", 2, 0}, {"", "1", 0, -1},     {"1", "", 0, 1},
  };
  for (auto& [a, b, depth, result] : cases) EXPECT_EQ(CompareVersion(a, b, depth), result) << a << " " << b;
}

TEST(Text, WritesDigits) {
  // The parts are an empty text for -1, then "7", "9999" and "ERR".
  EXPECT_EQ(GetDigits(-1) + GetDigits(7) + GetDigits(9999) + GetDigits(10000), "79999ERR");
  EXPECT_EQ(Get2Digits(5) + Get2Digits(120) + Get3Digits(-4), "0599000");
  // The first pair writes a second "{b}" into the text, and the next pair replaces both.
  EXPECT_EQ(ComposeStringWithVariables("{a} and {b}", {{"{a}", "{b}"}, {"{b}", "x"}}), "x and x");
}

// None is -1, so Tier1 is 0 and Tier2 is 1; the combined values below depend on it.
enum class CarTierLike { None = -1, Tier1, Tier2, Tier3 };

TEST(EnumParsing, FindsMembersLoosely) {
  // All three tiers contain the text; the first one wins.
  EXPECT_EQ(TryParsePartialEnumFromString<CarTierLike>("TIER"), CarTierLike::Tier1);
  EXPECT_EQ(TryParsePartialEnumFromString<CarTierLike>("tier3_blueprint"), CarTierLike::Tier3);
  EXPECT_EQ(TryParsePartialEnumFromString<CarTierLike>("gold"), std::nullopt);
  EXPECT_EQ(TryParsePartialNameToEnum<CarTierLike>("r2"), CarTierLike::Tier2);
  // Combined bit by bit, 1 and 0 give 1, which is Tier2.
  EXPECT_EQ(TryParseIgnoreCase<CarTierLike>(" tier2, TIER1 "), CarTierLike::Tier2);
  EXPECT_EQ(TryParseIgnoreCase<CarTierLike>("7"), static_cast<CarTierLike>(7));
  EXPECT_EQ(TryFindEnumValue<CarTierLike>({"foo", "TIER2"}), std::pair(CarTierLike::Tier2, 1));
  EXPECT_EQ(TryFindEnumValue<CarTierLike>({"foo", ""}), std::nullopt);
  EXPECT_TRUE(ContainsEnumOfType<CarTierLike>({"foo", "Tier2"}));
  EXPECT_FALSE(ContainsEnumOfType<CarTierLike>({"tier2"}));
  std::map<std::string, int> kinds = {{"Tier2", 5}};
  AddEnumNamesAsKeysForValue<CarTierLike>(kinds, 1);
  // The key was there before, so it keeps its 5.
  EXPECT_EQ(kinds["Tier2"], 5);
  EXPECT_EQ(kinds["Tier1"], 1);
}

}  // namespace
}  // namespace zr
