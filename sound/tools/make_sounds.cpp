// make_sounds TEXT FOLDER FLUIDSYNTH SOUND_FONT: writes each sound and score of the text into the folder.
#include <fcntl.h>
#include <sndfile.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "sound/tools/score.h"
#include "sound/tools/synthesis.h"

namespace zr {
namespace {

constexpr float peak = 0.85f;  // leaves room for what compression adds
constexpr float faintestNote = 0.001f;

// Only its errors are shown; the build's steps stand on the standard output.
void Run(std::vector<std::string> command) {
  std::vector<char*> arguments;
  for (std::string& word : command) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  pid_t process = 0;
  int status = -1;
  if (posix_spawn(&process, arguments[0], &files, nullptr, arguments.data(), environ) == 0)
    waitpid(process, &status, 0);
  posix_spawn_file_actions_destroy(&files);
  if (status != 0) throw std::runtime_error(command[0] + " has failed");
}

// In a loop, what rings on after the last bar is added to the first, so that the joint can't be heard.
std::vector<float> RenderScore(const Recipe& score, const std::string& path, const char* synthesizer,
                               const char* font) {
  const std::string midi = path + ".mid", raw = path + ".raw", commands = path + ".commands";
  std::ofstream(midi, std::ios::binary) << MidiWriter(score).File();
  // Loaded this way, the font selects no instruments. Unpacking the default piano would take seconds.
  std::ofstream(commands) << "load " << font << " 0\n";
  Run({synthesizer,
       "-niq",
       "-r",
       std::to_string(madeRate),
       "-C0",
       "-o",
       "synth.dynamic-sample-loading=1",
       "-o",
       "synth.lock-memory=0",
       "-o",
       "synth.default-soundfont=",
       "-o",
       "player.reset-synth=0",
       "-f",
       commands,
       "-T",
       "raw",
       "-O",
       "float",
       "-F",
       raw,
       midi});
  const auto samplesIn = [](double seconds) { return 2 * static_cast<size_t>(seconds * madeRate); };
  const size_t length = samplesIn(ScoreSeconds(score));
  std::vector<float> samples(length + samplesIn(scoreTail));
  const bool isWhole{std::ifstream(raw, std::ios::binary)
                         .read(reinterpret_cast<char*>(samples.data()),
                               static_cast<std::streamsize>(samples.size() * sizeof(float)))};
  for (const std::string& file : {midi, raw, commands}) std::filesystem::remove(file);
  // The synthesizer also reports success when it couldn't load the font or write its output.
  if (!isWhole) throw std::runtime_error("the synthesizer has written too little; the disk may be full");
  if (std::ranges::none_of(samples, [](float sample) { return std::fabs(sample) > faintestNote; }))
    throw std::runtime_error("the synthesizer has made no sound");
  for (size_t i = length; i < samples.size(); i++) {
    samples[i] *= static_cast<float>(samples.size() - i) / static_cast<float>(samples.size() - length);
    if (score.Is("loop")) samples[i - length] += samples[i];
  }
  if (score.Is("loop")) samples.resize(length);
  return samples;
}

void WriteSound(const std::string& path, std::vector<float> samples, int channels, bool isStreamed) {
  Normalize(samples, peak);
  SF_INFO form{.samplerate = madeRate,
               .channels = channels,
               .format = isStreamed ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16};
  const std::string name = path + (isStreamed ? ".ogg" : ".wav");
  SNDFILE* file = sf_open(name.c_str(), SFM_WRITE, &form);
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  constexpr size_t piece = 8192;  // the encoder keeps what it is given on the stack
  for (size_t i = 0; i < samples.size(); i += piece)
    sf_write_float(file, &samples[i], static_cast<sf_count_t>(std::min(piece, samples.size() - i)));
  sf_close(file);
  // The encoder also reports success when the disk had no room for the end.
  SF_INFO written{};
  sf_close(sf_open(name.c_str(), SFM_READ, &written));
  if (static_cast<size_t>(written.frames * channels) != samples.size())
    throw std::runtime_error("it can't be written; the disk may be full");
}

}  // namespace
}  // namespace zr

int main(int count, char** arguments) {
  if (count != 5) return std::fputs("make_sounds TEXT FOLDER FLUIDSYNTH SOUND_FONT\n", stderr), 2;
  std::string name;
  try {
    std::filesystem::create_directories(arguments[2]);
    for (const zr::Recipe& recipe : zr::ReadRecipes(arguments[1])) {
      name = recipe.Name();
      const std::string path = std::string(arguments[2]) + "/" + name;
      if (recipe.head.kind == "score")
        zr::WriteSound(path, zr::RenderScore(recipe, path, arguments[3], arguments[4]), 2, true);
      else
        zr::WriteSound(path, zr::Synthesize(recipe), 1, recipe.Is("stream"));
    }
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "%s: %s: %s\n", arguments[1], name.c_str(), error.what()), 1;
  }
}
