// The game's languages. The source of the row "custom_1" is a folder with a file for each, named like its code; each of
// these becomes a resource "language_CODE". demo/README.md describes the files. Other custom rows are packed as they
// are.
#include <set>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/types/Types.h"
#include "demo/pack/views/ViewAssets.h"
#include "demo/pack/views/ViewSource.h"
#include "demo/pack/views/ViewTree.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/object/transform.h"
#include "platform/registry/json_map.h"
#include "platform/registry/tree.h"
#include "ui/language/LanaguageLoadProcessSub.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelStyleManager.h"
#include "ui/text/TextWidget.h"

namespace client {
namespace {

// PackCustom knows a language's row by this prefix, and languageList names the same rows with it,
// so what LanguageRows builds has to agree with both.
constexpr std::string_view kRowPrefix = "language_";

bool isList(const ResInfo& row) { return row.m_OrgName == LanaguageLoadProcessSub::kConfigFeature; }
// Cuts at the first dot of the file's name, without its folder: "de.json" gives "de", and
// "a.b.json" gives "a".
std::string codeOf(const std::string& file) { return fileName(file).substr(0, fileName(file).find('.')); }

// Of an object that may be left out.
const std::vector<WrittenJson>& membersOf(const WrittenJson& object) {
  // A null value passes without the check of its kind, so callers can loop over a section that the
  // file leaves out.
  return object.value.isNull() ? object.parts : object.as(Json::Kind::Object).parts;
}

// Each member changes the record's field of its name.
template <class T>
void overlay(T& record, const WrittenJson& fields) {
  for (const WrittenJson& field : membersOf(fields)) {
    const Field* known = classOf<T>().field(field.key);
    if (!known) throw field.wrong("a style has no \"" + field.key + "\"");
    try {
      // Each member is read as an object of its own, so a bad value is blamed on its own place in
      // the file. Fields that aren't named keep what the record had: {"fontSize": 30} over a style
      // of size 24 in white gives 30, still in white.
      fromJson(Json().set(field.key, PlainFor(field, known->type->kind)), record);
    } catch (const BadData& e) {
      throw field.wrong(e.what());
    }
  }
}

// The name must be that of a font's row, and the fault points at the JSON that named it.
void checkFont(PackJob& job, const std::string& name, const WrittenJson& where) {
  if (!job.find(eResType::eFont, name)) throw where.wrong("there is no font \"" + name + "\" in resources.csv");
}

// --- The list

std::string languageList(PackJob& job) {
  std::vector<LanguageConfig> languages;
  std::set<std::string> standIns;
  for (const std::string& file : listFiles(job.source, "*.json")) {
    // The reference holds only until the next emplace_back, which may move the vector; nothing
    // else is added within this round.
    LanguageConfig& language = languages.emplace_back(codeOf(file));
    language.translationResName = std::string(kRowPrefix) + language.language;
    const WrittenJson source = WrittenJson::read(file);
    for (const WrittenJson& font : membersOf(source["fonts"])) {
      // Both sides must be fonts of the content: the key is the font that is replaced, the text
      // the one that takes its place.
      checkFont(job, font.key, font);
      checkFont(job, font.text(), font);
      language.orgFontName.push_back(font.key);
      language.newFontName.push_back(font.text());
      standIns.insert(font.text());
    }
    language.newFontResName = language.newFontName;
  }

  // Fonts that stand in for others are loaded by their languages alone, the rest by all.
  Json::Array list;
  for (LanguageConfig& language : languages) {
    for (const SourceRow* font : job.ofType(eResType::eFont))
      if (!standIns.contains(font->row->m_OrgName)) language.addFontName.push_back(font->row->m_OrgName);
    language.addFontResName = language.addFontName;
    list.push_back(toJson(language));
  }
  return writeJson(list);
}

// --- One language

Translations translations(PackJob& job, const WrittenJson& source) {
  Translations words;
  // Keys are escaped just as the texts are, so a lookup has to use the escaped form of the key.
  for (const WrittenJson& text : membersOf(source["texts"]))
    words._dicTranslater.set(Localization::escape(text.key), Localization::escape(text.text()));
  for (const WrittenJson& image : membersOf(source["images"]))
    for (WrittenJson lettering : image.as(Json::Kind::Array).parts) {
      if (!lettering.find("text")) throw lettering.wrong("a picture's lettering needs a \"text\"");
      ImageText text{lettering["text"].text(), ImageTextStyle{.fontSize = 24, .color = {255, 255, 255, 255}}};
      // The text is already taken, and overlay would refuse it as no field of a style. The loop
      // copies each lettering, so the source stays whole.
      std::erase_if(lettering.parts, [](const WrittenJson& member) { return member.key == "text"; });
      overlay(*text.style, lettering);
      // Comes after the overlay, so that a lettering which names no font has its default checked
      // as well.
      checkFont(job, text.style->fontName, lettering);
      words._dicImageText[image.key].push_back(std::move(text));
    }
  return words;
}

// A style says everything about a label, so each begins as the label is in its view.
void addStyles(PackJob& job, const WrittenJson& labels, UILabelStyleSysData& styles) {
  const SourceRow* view = job.find(eResType::ePlumeResource, labels.key);
  if (!view) throw labels.wrong("there is no view \"" + labels.key + "\" in resources.csv");
  // A view's source is either a folder, with the tree in a file called like the view, or that file
  // itself. Using it through the job also covers the language's dependence on the view.
  const std::string file = folderExists(job.use(view->source))
                               ? joinPath(view->source, labels.key + std::string(kViewExtension))
                               : view->source;

  ViewAssets assets(job);
  if (file != view->source) assets.takeFolder(view->source);
  const auto asset = [&](const std::string& name, const ClassInfo& wanted) {
    return &assets.find({.value = "@" + name, .file = file}, wanted).asset;
  };
  // Owns the scene objects, so they are destroyed even when one of the throws below leaves the
  // function. The root and the labels point into this tree and must not outlive it.
  const struct Tree {
    SceneObject* root;
    ~Tree() { destroyNow(root); }
  } tree{readTree(ExpandView(ReadViewSource(job, file), labels.key, assets, true).tree, {asset})};
  // This empties the whole list, so a need of the language itself would have to be added after the
  // styles.
  job.yield.needs.clear();  // they are the view's
  const Transform& root = tree.root->transform();

  for (const WrittenJson& changes : membersOf(labels)) {
    // An empty key means the root of the view, other keys are paths below it.
    const Transform* node = changes.key.empty() ? &root : root.find(changes.key);
    const TextWidget* label = node ? node->object().get<TextWidget>() : nullptr;
    if (!label) throw changes.wrong("the view \"" + labels.key + "\" has no label \"" + changes.key + "\"");
    // The number comes from the label and the root of its view, before any change is laid over the
    // record.
    UILabelStyleMainData record{.m_hashID = UILabelStyleManager::GetNewLabelHashCode(*label, &root)};
    record.m_styleInfo.Collect(*node);
    record.m_styleInfo.width = label->width(), record.m_styleInfo.height = label->height();  // also of one that grows
    // Has to be last: the record is first filled from the label, then gets its actual size, and
    // what the language's file says wins over both.
    overlay(record.m_styleInfo, changes);
    // Only a font that the file names is checked here; one taken over from the view is not.
    if (changes.find("mFontName")) checkFont(job, record.m_styleInfo.mFontName, changes["mFontName"]);
    // The styles of all views of a language share this map, so two labels can clash even when they
    // are in different views.
    if (!styles.m_allLabelDatas.add(record.m_hashID, record).second)
      throw changes.wrong("another label has the same number; one of them needs a new name");
  }
}

void writeLanguage(PackJob& job, KerrowStream& out) {
  // Must come before addStyles, which builds the views' objects.
  NeedPackManagers();
  const WrittenJson source = WrittenJson::read(job.source);
  // Refuses a misspelt section instead of passing over it. "fonts" is allowed but not written
  // here, as languageList puts it into the list.
  for (const WrittenJson& member : membersOf(source))
    if (member.key != "fonts" && member.key != "texts" && member.key != "images" && member.key != "styles")
      throw member.wrong("a language has \"fonts\", \"texts\", \"images\" and \"styles\"");
  // The translations come first in the stream and the styles follow directly, so a reader must
  // take them in this order.
  translations(job, source).write(out);
  UILabelStyleSysData styles;
  for (const WrittenJson& view : membersOf(source["styles"])) addStyles(job, view, styles);
  styles.SaveToStreamData(out);
}

}  // namespace

std::vector<SourceRow> LanguageRows(const SourceRow& one, const Sources&) {
  std::vector<SourceRow> rows;
  if (!isList(*one.row)) return rows;
  if (!folderExists(one.source)) throw SourceError(one.source, 0, "the languages are a folder");
  for (const std::string& file : listFiles(one.source, "*.json")) {
    const std::string name = std::string(kRowPrefix) + codeOf(file);
    // The row's source is the single file, not the folder, and its type is custom again, so
    // "de.json" comes back to PackCustom as "language_de".
    rows.push_back({std::make_shared<ResInfo>(name, one.row->m_Url, 0, eResType::eCustom, 0, 0), file});
  }
  return rows;
}

// The list is told by its full name and a language by its prefix. Any other row is only compressed
// and returns early, so it gets no line in "featureinfo".
Bytes PackCustom(PackJob& job) {
  KerrowStream out;
  if (isList(job.row))
    out.WriteString(languageList(job));
  else if (job.row.m_OrgName.starts_with(kRowPrefix))
    writeLanguage(job, out);
  else
    return UtilCompress::CompressInZlib(readFile(job.source));
  job.addRow("featureinfo", {job.row.m_OrgName, toText(job.row.m_ResID), ""});
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

}  // namespace client
