/*
 * Reads the dictionary of a language from a stream and answers from it for labels and pictures.
 * Three tables follow one another: the words on pictures, the words of labels, and the texts with
 * their styles for each picture. The label styles come next in the same stream, so Load passes it
 * on to UILabelStyleManager. The new dictionary is built apart and takes the old one's place when
 * both parts have been read.
 */
#include "ui/language/Localization.h"

#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/registry/json_map.h"
#include "resources/Resource.h"
#include "ui/language/UILabelStyleManager.h"

namespace client {

void ImageTextStyle::describe(ClassOf<ImageTextStyle>& c) {
  c.name("ImageTextStyle");
// The field names become the names in the JSON of a style, so renaming a field changes the format.
#define OPEN(field) c.open(#field, &ImageTextStyle::field)
  OPEN(fontName), OPEN(fontSize), OPEN(overflow), OPEN(alignment), OPEN(space);
  OPEN(bShadow), OPEN(shadowColor), OPEN(shadowDis), OPEN(shadowSize), OPEN(shadowDensity);
  OPEN(bOutLine), OPEN(outLineColor), OPEN(outlineSize), OPEN(outlineDensity);
  OPEN(bOutLight), OPEN(outLightColor), OPEN(outLightStrength);
  OPEN(bGradient), OPEN(upColor), OPEN(bCenter), OPEN(centerPos), OPEN(centerColor), OPEN(downColor);
  OPEN(localPos), OPEN(localRot), OPEN(size), OPEN(color);
#undef OPEN
}

Translations Translations::read(KerrowStream& stream) {
  Translations read;
  stream.ReadInt();  // a header that means nothing
  for (auto* words : {&read._dicImgTranslater, &read._dicTranslater})
    for (int32_t left = stream.ReadCount(4); left > 0; --left) {
      // Read in a statement of its own, because C++ doesn't fix the order in which the arguments
      // of one call are evaluated.
      const std::string key = stream.ReadString();
      words->add(key, stream.ReadString());
    }
  for (int32_t left = stream.ReadCount(6); left > 0; --left) {
    const std::string key = stream.ReadString();
    std::vector<ImageText> texts;
    for (int32_t count = stream.ReadCount(4); count > 0; --count) {
      ImageText& text = texts.emplace_back(stream.ReadString());
      // An empty string means no style, and write() puts one there for a text without.
      if (const std::string style = stream.ReadString(); !style.empty())
        fromJson(parseJson(style), text.style.emplace());
    }
    read._dicImageText.set(key, std::move(texts));
  }
  // Asked once after all three tables; the exception discards everything read so far.
  if (stream.Overrun()) throw BadData("the dictionary ends too early");
  return read;
}

void Translations::write(KerrowStream& stream) const {
  stream.WriteInt(1);
  for (const auto* words : {&_dicImgTranslater, &_dicTranslater}) {
    stream.WriteInt(int32_t(words->size()));
    for (const auto& [key, translation] : *words) {
      stream.WriteString(key);
      stream.WriteString(translation);
    }
  }
  stream.WriteInt(int32_t(_dicImageText.size()));
  for (const auto& [key, texts] : _dicImageText) {
    stream.WriteString(key);
    stream.WriteInt(int32_t(texts.size()));
    for (const ImageText& text : texts) {
      stream.WriteString(text.text);
      stream.WriteString(text.style ? writeJson(toJson(*text.style)) : "");
    }
  }
}

Localization& Localization::Inst() {
  static Localization one;
  return one;
}

std::vector<ImageText> Localization::GetImageText(const std::string& key) const {
  // A copy, so that the dictionary keeps the untranslated texts, which are the keys into the words
  // for pictures.
  std::vector<ImageText> texts = words_._dicImageText.get(key);
  for (ImageText& one : texts) one.text = words_._dicImgTranslater.get(one.text, one.text);
  return texts;
}

void Localization::LoadFormResource(const Resource& res) {
  if (res.GetStream()) return Load(*res.GetStream());
  words_ = {};
  logError("翻译资源加载失败！");
}

void Localization::Load(KerrowStream& stream) {
  logInfo("start load translater");
  try {
    Translations read = Translations::read(stream);
    // Needs the stream just behind the dictionary, so it can't come earlier. If it throws, words_
    // hasn't been touched yet.
    UILabelStyleManager::InitData(stream);
    words_ = std::move(read);
    logInfo("end load translater");
  } catch (const std::exception& e) {
    logError(std::string("翻译资源加载失败！") + e.what());
  }
}

std::string Localization::escape(std::string_view text) {
  return replaceAll(replaceAll(text, "\n", "\\n"), "\r", "\\r");
}

std::string Localization::unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool lineEnd = text.substr(i, 2) == "\\n" || text.substr(i, 2) == "\\r";
    // The look back keeps \\n whole: at its second backslash it finds the first one, so all three
    // characters are copied. For a plain \n the ++i below steps over the letter.
    if (lineEnd && (i == 0 || text[i - 1] != '\\'))
      plain += text[++i] == 'n' ? '\n' : '\r';
    else
      plain += text[i];
  }
  return plain;
}

}  // namespace client
