#pragma once

#include <dlfcn.h>

#include <stdexcept>

namespace zr {

// A shared library that is loaded with the first call into it, and stays. What only the drawn game needs is loaded like
// this, because each race server would hold it in memory too, with all the libraries that it brings.
class LateLibrary {
 public:
  explicit constexpr LateLibrary(const char* file) : _file(file) {}

  void* Find(const char* function) {
    if (!_handle) _handle = dlopen(_file, RTLD_NOW);
    void* found = _handle ? dlsym(_handle, function) : nullptr;
    if (!found) throw std::runtime_error(dlerror());
    return found;
  }

 private:
  const char* _file;
  void* _handle = nullptr;
};

// One function of such a library, called by its own name:
//
//   constinit LateFunction<decltype(SDL_Init)> SDL_Init(sdl, "SDL_Init");
//
// A function that was forgotten here is an undefined symbol for the linker, because no program links the library.
template <class Function>
class LateFunction;
template <class Result, class... Arguments, bool neverThrows>
class LateFunction<Result(Arguments...) noexcept(neverThrows)> {
 public:
  constexpr LateFunction(LateLibrary& library, const char* name) : _library(&library), _name(name) {}

  Result operator()(Arguments... arguments) {
    if (!_function) _function = reinterpret_cast<Result (*)(Arguments...)>(_library->Find(_name));
    return _function(arguments...);
  }

 private:
  LateLibrary* _library;
  const char* _name;
  Result (*_function)(Arguments...) = nullptr;
};

}  // namespace zr
