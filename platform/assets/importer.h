// Importers: what a file of a bundle becomes, by its extension. Textures, fonts, materials, texts, trees and scenes are
// known from the start; sound and video add theirs. A picture NAME.tiled.png gets mipmaps; so does NAME.clamped.png,
// which doesn't repeat.
#pragma once

#include <any>
#include <functional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/object/object.h"

namespace platform {

class Bundle;

struct Importer {
  const ClassInfo* makes = nullptr;
  // The costly part. It may run on a worker, so it must not touch engine objects. Both throw for damaged files.
  std::function<std::any(Bytes file)> decode;
  // The object itself, on the main thread. The bundle finds what the file refers to.
  std::function<Object*(std::any decoded, const std::string& name, Bundle& from)> make;
};

// At start; the extension begins with its point and may have several: ".tree.json".
void addImporter(const std::string& extension, Importer importer);
// By the longest extension that fits, in any case; nullptr when there is none. `stem` gets the name without it.
const Importer* findImporter(std::string_view fileName, std::string_view* stem = nullptr);

// The content of a .txt, .bytes or .lua file.
class TextAsset final : public Object {
 public:
  Bytes bytes;
  std::string text() const;  // without a byte-order mark
  static void describe(ClassOf<TextAsset>& c);
};

}  // namespace platform
