// The type "element": all effect combines, from a folder with a file NAME.effect.json for each, or for a list of them.
// demo/README.md tells what such a file holds.
#include <algorithm>
#include <set>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/SourceJson.h"
#include "demo/pack/types/Types.h"
#include "effects/records/BindingRecords.h"
#include "effects/records/ElementCombineResource.h"
#include "effects/records/ElementFields.h"
#include "effects/records/ScreenRecords.h"
#include "effects/tracks/ElementTrackFactory.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

namespace {

std::string inQuotes(std::string_view text) { return "\"" + std::string(text) + "\""; }

// Reads the fields that an object names; the others keep their usual values.
class NamedFields final : public ElementFields {
 public:
  // A record's fields() calls the operators below with its members' names. Each looks its name up
  // in the object, leaves the value alone when it is missing, and throws with the place in the
  // file when it doesn't fit. The file and the object are kept by reference and must outlive this
  // reader.
  NamedFields(const SourceJson& file, const Json& object)
      : ElementFields(Form::Named, true, ELEMENT_GLOBAL_DATA::s_curVersion), m_file(file), m_object(object) {
    if (!object.isObject()) throw file.wrong(object, "an object is expected here: {...}");
  }

  // The member, or nullptr; from now on it is a known one.
  const Json* take(const char* name) {
    // Noted even when the member is missing, so that refuseOthers can list all names that would
    // have been possible.
    m_known.push_back(name);
    return m_object.has(name) ? &m_object[name] : nullptr;
  }
  // Call it last.
  void refuseOthers() const {
    // A member that nobody has asked for by now counts as unknown, so one that is taken later
    // would be refused wrongly.
    for (const auto& [name, value] : m_object.members())
      if (!std::ranges::count(m_known, name))
        throw m_file.wrong(value, "there is no " + inQuotes(name) + " here, but " + join(m_known, ", "));
  }
  // A list of so many numbers.
  std::vector<float> numbers(const Json& list, size_t count, const std::string& what) const {
    std::vector<float> all;
    for (const Json& item : list.items())
      if (item.isNumber() && std::isfinite(float(item.number()))) all.push_back(float(item.number()));
    // Both sizes are compared, because unfit items are skipped above: of [1, "a", 2, 3] three
    // numbers remain, but the list has four items.
    if (all.size() != count || list.size() != count) throw m_file.wrong(list, what);
    return all;
  }

  using ElementFields::operator();
  void operator()(const char* name, bool& value) override {
    if (const Json* given = take(name, Json::Kind::Bool, "true or false")) value = given->boolean();
  }
  void operator()(const char* name, int32_t& value) override { whole(name, value); }
  void operator()(const char* name, uint32_t& value) override { whole(name, value); }
  void operator()(const char* name, float& value) override {
    const Json* given = take(name);
    if (!given) return;
    value = float(given->number());
    // Tested after the conversion, so a number too large for a float is refused too.
    if (!given->isNumber() || !std::isfinite(value)) throw m_file.wrong(*given, inQuotes(name) + " is a number");
  }
  void operator()(const char* name, std::string& value) override {
    if (const Json* given = take(name, Json::Kind::Text, "a text")) value = given->text();
  }
  void operator()(const char* name, Vec3& value) override {
    if (const Json* given = take(name)) {
      const std::vector<float> parts = numbers(*given, 3, inQuotes(name) + " is [x, y, z]");
      value = {parts[0], parts[1], parts[2]};
    }
  }
  void operator()(const char* name, Color& value) override {
    if (const Json* given = take(name)) {
      const std::vector<float> parts = numbers(*given, 4, inQuotes(name) + " is [red, green, blue, alpha]");
      value = {parts[0], parts[1], parts[2], parts[3]};
    }
  }

 private:
  const Json* take(const char* name, Json::Kind kind, const char* what) {
    const Json* given = take(name);
    if (given && given->kind() != kind) throw m_file.wrong(*given, inQuotes(name) + " is " + what);
    return given;
  }
  template <class T>
  void whole(const char* name, T& value) {
    const Json* given = take(name, Json::Kind::Whole, "a whole number");
    // Converts and compares with the original: 3000000000 becomes -1294967296 in an int32_t and is
    // refused, as is -1 for a uint32_t.
    if (given && (value = T(given->whole())) != given->whole())
      throw m_file.wrong(*given, inQuotes(name) + " is out of range");
  }
  void member(const char* name, int32_t& number, const EnumInfo& members) override {
    const Json* given = take(name);
    if (!given) return;
    // Enum values are given by name; an unknown one is answered with the list of all names.
    const int64_t* found = members.find(given->text());
    if (!found) {
      std::vector<std::string> names;
      for (const auto& [one, value] : members.members) names.push_back(one);
      throw m_file.wrong(*given, inQuotes(name) + " is one of " + join(names, ", "));
    }
    number = int32_t(*found);
  }

  const SourceJson& m_file;
  const Json& m_object;
  std::vector<std::string> m_known;
};

// The number of the resource that an element names.
int32_t resourceOf(PackJob& job, const SourceJson& file, const Json& name, const RESOURCE_ELEMENTDATA& element) {
  // Sounds are found by their event, and 0 means that there is none.
  if (element._eType == eElementType::eSound) {
    if (const int32_t sound = SoundOfEvent(job, element._sResName)) return sound;
    throw file.wrong(name, "no sound has the event " + inQuotes(name.text()));
  }
  // Post effects take a texture. Others take an effect, or a model when no effect has the name, so
  // an effect wins over a model of the same name.
  const bool post = dynamic_cast<const POST_EFFECT_ELEMENTDATA*>(&element);
  const SourceRow* found = job.find(post ? eResType::eTex : eResType::eEffect, element._sResName);
  if (!found && !post) found = job.find(eResType::eModel, element._sResName);
  if (found) return found->row->m_ResID;
  throw file.wrong(name,
                   std::string("resources.csv has no ") + (post ? "tex " : "effect or model ") + inQuotes(name.text()));
}

// Reads one element and appends it to the combine with its keys. The combine's own fields must
// have been read before, as the check of the duration uses them.
void readElement(PackJob& job, const SourceJson& file, const Json& source, ELEMENTCOMBINE_DATA& combine) {
  NamedFields f(file, source);
  // The type comes first, because it decides which record is created and so which fields there
  // are.
  eElementType _eType = eElementType::eNone;
  ELEMENT_FIELD(_eType, ElementType::IntToType);
  const std::shared_ptr<ELEMENTDATA> element = ElementTrackFactory::CreateElementData(_eType);
  if (!element) throw file.wrong(source, "an element needs its \"_eType\"");
  // The usual index is the place in the list, counted from 1. This and the link flag are set
  // before fields(f), so that values from the file replace them.
  element->_nSelfIndex = int32_t(combine._listElement.size()) + 1;
  if (source.has("_nParentIndex")) element->_nLinkFlag = eEleDataLinkType::eLinkStart;
  try {
    element->fields(f);
  } catch (const OutOfRange& e) {
    // The exception knows only the value; here it gets the place in the file.
    throw file.wrong(source, std::string("files can't name this ") + e.what());
  }

  FrameKeyElementData keys;
  // Each channel is looked up under its own name, and a missing one stays without keys. A key
  // [0.5, 1, 2, 3] is the vector (1, 2, 3) at half a second.
  for (FrameKeyVector_3DTypeData* channel : {&keys.rotationFrame, &keys.scaleFrame, &keys.offsetFrame}) {
    const Json* list = f.take(channel->_name.c_str());
    if (!list) continue;
    const std::string form = "keys are [[seconds, x, y, z], ...]";
    if (!list->isArray()) throw file.wrong(*list, form);
    for (const Json& key : list->items()) {
      const std::vector<float> parts = f.numbers(key, 4, form);
      channel->_keyFrames.emplace_back(parts[0], Vec3(parts[1], parts[2], parts[3]));
    }
    // The file may give the keys in any order.
    channel->SortKeyFrames();
  }
  // Only now have the three channels been taken; earlier they would be refused as unknown.
  f.refuseOthers();

  // An empty or negative duration is allowed only for a looping element of a combine that lives
  // forever.
  if (element->duration() <= 0 && !(combine._bForeverAlive && element->GetLoopEnable()))
    throw file.wrong(source, "its \"_fEndTime\" must lie behind its \"_fBeingTime\"");
  if (auto* shown = dynamic_cast<RESOURCE_ELEMENTDATA*>(element.get()); shown && !shown->_sResName.empty())
    shown->_uResID = resourceOf(job, file, source["_sResName"], *shown);
  // A given index can meet a usual one: if the first element calls itself 2, the second, which is
  // 2 by its place, fails.
  for (const auto& other : combine._listElement)
    if (other->_nSelfIndex == element->_nSelfIndex)
      throw file.wrong(source, "another element has the index " + toText(element->_nSelfIndex));
  // The two lists run in parallel: the keys at a position belong to the element at the same
  // position.
  combine._listElement.push_back(element);
  combine._listKeys.push_back(keys);
}

std::shared_ptr<ELEMENTCOMBINE_DATA> readCombine(PackJob& job, const SourceJson& file, const Json& source) {
  const auto combine = std::make_shared<ELEMENTCOMBINE_DATA>();
  const std::string name = fileName(file.file);
  // The name up to its first dot: "fire.effect.json" gives "fire".
  combine->_strDesc = name.substr(0, name.find('.'));
  NamedFields f(file, source);
  // Before the elements, since readElement asks for _bForeverAlive.
  combine->fields(f);
  const Json* elements = f.take("elements");
  f.refuseOthers();
  if (combine->_uID <= 0) throw file.wrong(source, "a combine needs an \"_uID\" above 0");
  if (!elements || !elements->isArray()) throw file.wrong(source, "a combine needs a list of \"elements\"");

  for (const Json& element : elements->items()) readElement(job, file, element, *combine);
  // Parents are checked only after all elements are read, so an element may name one that comes
  // later in the list.
  std::set<int32_t> enabled;
  for (const auto& element : combine->_listElement)
    if (element->_bEnable) enabled.insert(element->_nSelfIndex);
  // Only enabled elements count towards the limit.
  if (enabled.size() > ELEMENT_GLOBAL_DATA::MAX_TRACK_NUM)
    throw file.wrong(*elements, "a combine plays 12 elements at most");
  // The positions agree with those of the file, because readElement adds exactly one element or
  // throws. A parent of -1 means none; a disabled parent is refused like a missing one.
  for (size_t i = 0; i < elements->size(); ++i)
    if (const ELEMENTDATA& element = *combine->_listElement[i];
        element._bEnable && element._nParentIndex != -1 &&
        (element._nParentIndex == element._nSelfIndex || !enabled.contains(element._nParentIndex)))
      throw file.wrong((*elements)[i]["_nParentIndex"],
                       "no other element has the index " + toText(element._nParentIndex));
  // Worked out from the finished elements, unless the file gives it.
  if (!source.has("_bHasDisplayAnim"))
    combine->_bHasDisplayAnim = ELEMENT_ANIMATION_INFO_DATA().GetAnimationInfo(*combine);
  return combine;
}

}  // namespace

Bytes PackEffects(PackJob& job) {
  if (!folderExists(job.source)) throw job.wrong("effect combines are a folder of .effect.json files");
  std::vector<std::string> paths = listFiles(job.source, "*.effect.json", true);
  // Sorted, so that the result doesn't depend on the order in which the folder is listed.
  std::ranges::sort(paths);
  ElementCombineResource all;
  for (const std::string& path : paths) {
    const SourceJson file(path);
    const auto add = [&](const Json& source) {
      const auto combine = readCombine(job, file, source);
      // Numbers must differ across all files of the folder, not only within one.
      if (const auto other = all.GetElementCombineData(combine->_uID))
        throw file.wrong(source["_uID"], inQuotes(other->_strDesc) + " has this number already");
      all.AddCombine(combine->_uID, combine);
    };
    // A file holds one combine or a list of them.
    if (file.root.isArray())
      std::ranges::for_each(file.root.items(), add);
    else
      add(file.root);
  }
  KerrowStream out;
  all.SaveToStream(out);
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

}  // namespace client
