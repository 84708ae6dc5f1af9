/*
 * Reads the configuration as of now, encodes it and writes the bytes to a file. A standard
 * exception becomes a message on stderr and exit code 1.
 */
#include <cstdio>
#include <fstream>

#include "schema/records.h"
#include "server/config/config_text.h"

// Makes the configuration that ships with the game: write_prefabs CONTENT-FOLDER FILE
int main(int count, char** arguments) {
  try {
    if (count != 3) throw std::invalid_argument("write_prefabs CONTENT-FOLDER FILE");
    zr::DateTime today = std::chrono::time_point_cast<zr::TimeSpan>(std::chrono::system_clock::now());
    std::string bytes = zr::schema::Encode(zr::ReadPrefabs(arguments[1], today));
    std::ofstream file(arguments[2], std::ios::binary);
    file << bytes;
    // Closing flushes what is buffered, so a failed write may show only after it.
    file.close();
    if (!file) throw std::runtime_error(std::string(arguments[2]) + " can't be written");
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
