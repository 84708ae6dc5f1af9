#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "rendering/decals/decal_authoring.h"

namespace zr {

class DecalPack;

// A small picture that can be put on a car. Its textures are there only after the library has loaded them.
class Decal {
 public:
  std::string decalId;  // within its pack; the digits among its last six characters are its short id
  DecalDesc::DecalType decalType = DecalDesc::DecalType::Unknown;
  int decalPackIndex = 0;  // in the library
  float fieldSmooth = 0;
  float aspect = 1;  // width by height
  std::string iconPath;

  DecalPack& GetDecalPack() const;
  uint16_t GetShortDecalId() const { return GetShortDecalId(decalId); }
  static uint16_t GetShortDecalId(std::string_view id);

  bool IsLoaded() const { return _tex1 != nullptr; }
  const std::shared_ptr<Texture>& Tex1() const { return _tex1; }  // the colours of an image, or the shape
  const std::shared_ptr<Texture>& Tex2() const { return _tex2; }  // the alpha of an image
  int RefCount() const { return _refCount; }                      // requests since it was last unloaded
  void SetContent(std::shared_ptr<Texture> tex1, std::shared_ptr<Texture> tex2);
  void AddRef() { ++_refCount; }
  void UnloadContent();

  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Texture> _tex1, _tex2;
  int _refCount = 0;
};

class DecalPack {
 public:
  std::shared_ptr<Texture> icon;
  std::string packId;
  std::string displayedName;
  std::vector<Decal> decals;

  int ShortPackId() const;                     // the digits of its id; -1 without decals
  Decal* FindDecal(std::string_view decalId);  // null when there is none
  static void Describe(FieldTable& table);

 private:
  friend class DecalLibrary;
  std::map<std::string, size_t, std::less<>> _decalIdToDecal;
};

// Lists every decal of the game, in content/Decals/DecalLibrary.json, and loads their textures on demand from
// content/Decals/<pack>/. A decal's short id is that of its pack times 100 plus its number in the pack. Packs and decals
// stay at their addresses until Init or the end of the library.
class DecalLibrary : public Component {
 public:
  static DecalLibrary& Instance();  // made on first use, in the active scene

  const std::vector<DecalPack>& Packs() const { return _packs; }
  void Init(std::vector<DecalPack> packs);

  // These give null or an empty text for what the library doesn't have.
  DecalPack* FindDecalPack(std::string_view packId);
  Decal* FindDecal(std::string_view packId, std::string_view decalId);
  std::string GetPackIdByShortDecalId(uint16_t shortId) const;
  std::string GetDecalIdByShortId(uint16_t shortId) const;

  // Each counts one request. A decal of unknown type is neither loaded nor counted.
  void LoadContent(Decal& decal) const;
  Routine LoadContentAsync(Decal& decal);  // one texture in each frame; start it on the library
  void UnloadAll();

  std::string GetBitmapPath(const Decal& decal) const { return PathOf(decal, ".color"); }
  std::string GetAlphaPath(const Decal& decal) const { return PathOf(decal, ".alpha"); }
  std::string GetShapePath(const Decal& decal) const { return PathOf(decal, ".shape"); }

  void OnCreated() override;
  void OnDestroyed() override { UnloadAll(); }
  static void Describe(FieldTable& table) { table.Field("_packs", &DecalLibrary::_packs); }

 private:
  friend class Decal;
  const DecalPack* FindPackByShortDecalId(uint16_t shortId) const;
  std::string PathOf(const Decal& decal, std::string_view ending) const;

  static inline Ref<DecalLibrary> _instance;
  std::vector<DecalPack> _packs;
  std::map<std::string, size_t, std::less<>> _packIdToPack;
};

}  // namespace zr
