#pragma once

#include <string>

#include "schema/enumerations/settings.h"

namespace zr::schema {
struct TOffer;
struct TOfferStatus;
}  // namespace zr::schema

namespace zr {

// An A/B test of the server's configuration. The player's group follows from the profile id and is the same in all tests.
class ABTest {
 public:
  explicit ABTest(schema::TABTestType type = schema::TABTestType::None) : _type(type) {}

  static std::string CurrentGroup();  // "A" or "B"
  static bool IsGroupA();
  bool IsType(schema::TABTestType type) const { return _type == type; }
  std::string GetTestName() const;
  std::string GetGroupName() const;  // as this test calls the player's group

 private:
  schema::TABTestType _type;
};

// Chooses the one active test: the first enabled one of the configuration.
class ABTestService {
 public:
  static void Init();  // the services registry calls this after every synchronisation
  static void Reset();
  static const ABTest& GetActiveTest();  // of the type None while there is none
};

// Which offers the player's groups hide.
struct ABTestOffers {
  static bool IsActiveOffer(const schema::TOffer& offer);
  static bool IsSkipBySplitTest(const schema::TOfferStatus& status, const schema::TOffer& offer);
};

}  // namespace zr
