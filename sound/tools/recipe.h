#pragma once

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

// The text from which sounds are made. content/sounds/README.md describes it.
namespace zr {

constexpr int madeRate = 32000;  // samples per second

// "saw hz=200:80 level=0.5": a kind, options that are lists of numbers, and the remaining words.
struct RecipeLine {
  std::string kind;
  std::map<std::string, std::vector<double>> options;
  std::vector<std::string> words;

  bool Has(const std::string& option) const { return options.contains(option); }
  std::vector<double> List(const std::string& option, std::vector<double> otherwise = {}) const {
    return Has(option) ? options.at(option) : otherwise;
  }
  double Number(const std::string& option, double otherwise) const { return List(option, {otherwise}).at(0); }
};

// A line that begins with "sound" or "score", and the lines up to the next such one.
struct Recipe {
  RecipeLine head;
  std::vector<RecipeLine> lines;

  const std::string& Name() const { return head.words.at(0); }
  bool Is(const std::string& flag) const { return std::ranges::count(head.words, flag) > 0; }
};

inline RecipeLine ParseRecipeLine(const std::string& text) {
  RecipeLine line;
  std::istringstream words(text.substr(0, text.find("//")));
  words >> line.kind;
  for (std::string word; words >> word;) {
    const size_t equals = word.find('=');
    if (equals == std::string::npos) {
      line.words.push_back(word);
      continue;
    }
    std::istringstream numbers(word.substr(equals + 1));
    for (double number; numbers >> number; numbers.ignore())
      line.options[word.substr(0, equals)].push_back(number);
    if (!line.Has(word.substr(0, equals))) throw std::runtime_error(word + " has no number");
  }
  return line;
}

inline std::vector<Recipe> ReadRecipes(const std::string& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("it can't be read");
  std::vector<Recipe> recipes;
  for (std::string text; std::getline(file, text);) {
    RecipeLine line = ParseRecipeLine(text);
    if (line.kind == "sound" || line.kind == "score")
      recipes.push_back({std::move(line), {}});
    else if (!line.kind.empty())
      recipes.at(recipes.size() - 1).lines.push_back(std::move(line));
  }
  return recipes;
}

}  // namespace zr
