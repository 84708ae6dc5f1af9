/*
 * Keeps one list of examples for the whole program, inside a function so that it exists at the
 * first add, whichever static initializer runs first.
 */
#include "ui/examples/screen_examples.h"

namespace zr {
namespace {

std::vector<ScreenExample>& AddedExamples() {
  static std::vector<ScreenExample> examples;  // filled before main begins
  return examples;
}

}  // namespace

bool AddScreenExamples(std::vector<ScreenExample> examples) {
  AddedExamples().insert(AddedExamples().end(), examples.begin(), examples.end());
  return true;
}

const std::vector<ScreenExample>& ScreenExamples() { return AddedExamples(); }

}  // namespace zr
