// Localization: the dictionary of the current language: the texts of labels, and those that stand on pictures.
//
//   label.setText(Localization::Inst().Get("背包"));
//
// Views use it by themselves, through LabelLocalization and ImageLocalizationEx. The toolkit's own table of texts is
// another thing: UILocalization.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"
#include "platform/object/object.h"

namespace client {

class KerrowStream;
class Resource;

// How a text stands on a picture; the names are those of its JSON.
struct ImageTextStyle {
  std::string fontName;
  int32_t fontSize = 0, overflow = 0, alignment = 0;
  Vec2 space;
  bool bShadow = false;
  Color32 shadowColor;
  Vec2 shadowDis, shadowSize, shadowDensity;
  bool bOutLine = false;
  Color32 outLineColor;
  Vec2 outlineSize, outlineDensity;
  bool bOutLight = false;
  Color32 outLightColor;
  float outLightStrength = 0;
  bool bGradient = false, bCenter = false;
  Color32 upColor, centerColor, downColor;
  float centerPos = 0;
  Vec3 localPos, localRot;  // from the picture's centre; in degrees
  Vec2 size;
  Color32 color;

  static void describe(ClassOf<ImageTextStyle>& c);
};

struct ImageText {
  std::string text;
  std::optional<ImageTextStyle> style;
};

// The dictionary as its file holds it, in front of the label styles.
struct Translations {
  OrderedMap<std::string, std::string> _dicImgTranslater, _dicTranslater;
  OrderedMap<std::string, std::vector<ImageText>> _dicImageText;

  // Throws when the stream is damaged.
  static Translations read(KerrowStream& stream);
  void write(KerrowStream& stream) const;
};

class Localization {
 public:
  static Localization& Inst();

  // The key itself when it has no translation.
  std::string Get(const std::string& key) const { return words_._dicTranslater.get(key, key); }
  // The translated texts of a picture: "atlas-sprite" or "-texture".
  std::vector<ImageText> GetImageText(const std::string& key) const;

  // Takes dictionary and label styles from a resource whose stream is still there, or from that stream. When it is
  // damaged, that is logged and both stay as they were; without it, only the label styles do.
  void LoadFormResource(const Resource& res);
  void Load(KerrowStream& stream);

  // Line ends stand in keys and translations as \n and \r; \\n and \\r stay as they are.
  static std::string escape(std::string_view text);
  static std::string unescape(std::string_view text);

 private:
  Translations words_;
};

}  // namespace client
