/*
 * Pins down how the core turns values into text and back: filling placeholders, parsing numbers,
 * and reading and writing JSON. The format cases are finished strings in a table, built before the
 * first comparison. One JSON test reads relaxed input, changes a value, writes it and reads it
 * again, so that reader and writer check one another. Malformed input has to end in an empty
 * optional or a JsonError.
 */
#include <gtest/gtest.h>

#include "platform/core/format.h"
#include "platform/core/json.h"

namespace zr {
namespace {

TEST(Format, FillsPlaceholders) {
  const struct {
    std::string expected, actual;
  } cases[] = {
      {"a 1 b", Format("{1} {0} {2}", 1, "a", std::string("b"))},
      {"0.50 | 1,234,567.9 | 007", Format("{0:0.00} | {1:N1} | {2:000}", 0.5f, 1234567.89, 7)},
      {"1.5 2 -3", Format("{0:0.##} {1:0.##} {2:#,##0}", 1.5, 2.0, -3)},
      {"0.3 3 -2.13 0.1", Format("{0:F1} {1:F0} {2:0.00} {3:F1}", 0.25, 2.5f, -2.125, 0.125)},
      {"[  12][12  ]", Format("[{0,4}][{0,-4}]", 12)},
      {"0.1 True FF", Format("{0} {1} {2:X}", 0.1f, true, 255)},
      {"100000 0.0001 1e+20", Format("{0} {1} {2}", 100000.0f, 0.0001, 1e20)},
      {"{0} 1", Format("{{0}} {0}", 1)},
      {"0.00", Format("{0:0.00}", -0.001)},
      {"-9223372036854775808", Format("{0}", INT64_MIN)},
      // What can't be filled in stays, whatever a server sent.
      {"{3} {x} {", Format("{3} {x} {", 1)},
      {"{0,99999999999}", Format("{0,99999999999}", 1)},
      {"{0,-9223372036854775808}", Format("{0,-9223372036854775808}", 1)},
      {"{0:0." + std::string(500, '0') + "}", Format("{0:0." + std::string(500, '0') + "}", 1.5)},
  };
  for (const auto& c : cases) EXPECT_EQ(c.expected, c.actual);
}

TEST(Format, ReadsNumbersWhole) {
  EXPECT_EQ(ParseNumber("1.5e3"), 1500);
  // The comma is refused here, although N1 above writes one between thousands.
  EXPECT_EQ(ParseNumber("1,5"), std::nullopt);
  EXPECT_EQ(ParseInteger("+42"), 42);
  // Twenty digits are more than 64 bits can hold, so the result is nothing rather than a wrapped
  // number.
  EXPECT_EQ(ParseInteger("99999999999999999999"), std::nullopt);
}

TEST(Json, ReadsWhatPeopleWrite) {
  Json value = Json::Parse(R"({
    // a comment
    "name": "Turbo", "size": [1, 2.5, -3,], "on": true,
  })");
  EXPECT_EQ(value["name"].AsText(), "Turbo");
  EXPECT_EQ(value["size"][1].AsNumber(), 2.5);
  // Index 9 lies past the three items; it reads as 0 instead of throwing.
  EXPECT_EQ(value["size"][9].AsInteger(), 0);
  EXPECT_TRUE(value["missing"]["deeper"].IsNull());
  // Replacing a member keeps its place, so the text below still starts with the name.
  value.Set("name", Json::Array{1, nullptr});
  EXPECT_EQ(value.Write(), R"({"name":[1,null],"size":[1,2.5,-3],"on":true})");
  EXPECT_EQ(Json::Parse(value.Write(true)), value);
}

TEST(Json, KeepsATimeInMillisecondsAWholeNumber) { EXPECT_TRUE(Json::Parse("1798416000000").IsInteger()); }

TEST(Json, NamesThePlaceOfAnError) {
  try {
    Json::Parse("{\n  \"a\": nope\n}");
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_NE(std::string(error.what()).find("line 2, column"), std::string::npos) << error.what();
  }
  // Nesting this deep has to end in an error before it uses up the stack.
  EXPECT_THROW(Json::Parse(std::string(100000, '[')), JsonError);
  EXPECT_THROW(Json::Parse(""), JsonError);
  EXPECT_THROW(Json::Parse("{} {}"), JsonError);
}

}  // namespace
}  // namespace zr
