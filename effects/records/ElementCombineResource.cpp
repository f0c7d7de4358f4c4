/*
 * Loads, saves and edits the table of combines. Reading empties the table, checks the version and
 * then lets fields() walk through flag, count and records; saving goes through the same fields(),
 * so the layout is told once. Global::s_dataVersion must be set before a reader is made, since the
 * reader copies it. Binary data is taken whole or not at all, whereas text keeps the combines that
 * were read before an error.
 */
#include "effects/records/ElementCombineResource.h"

#include <algorithm>

#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"
#include "effects/records/ElementFields.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

using Global = ELEMENT_GLOBAL_DATA;

// The linear search keeps the order of first appearance: 7, 0, 7, 9 gives 7, 9. An unknown combine
// gives an empty list.
std::vector<int32_t> ElementCombineResource::GetElementRefResID(int32_t id) const {
  std::vector<int32_t> ids;
  if (const Combine combine = GetElementCombineData(id))
    for (const auto& element : combine->_listElement)
      if (const auto* shown = dynamic_cast<const RESOURCE_ELEMENTDATA*>(element.get());
          shown && shown->_uResID != 0 && !std::ranges::count(ids, shown->_uResID))
        ids.push_back(shown->_uResID);
  return ids;
}

// --- The file

void ElementCombineResource::fields(ElementFields& f) {
  // The text form has tokens for its reader's eye: each combine stands on a line of its own, behind its number.
  const bool text = f.form == ElementFields::Form::Text;
  // When text is read, the number in front is dropped. The key is the record's own _uID, so the
  // record can enter the map only after its fields() has run.
  const auto combine = [&](const Combine& record) {
    if (text) {
      f.unused(record->_uID);
      f.marker("{");
    }
    record->fields(f);
    if (f.reads) m_mapAllCombine.set(record->_uID, record);
    if (text) f.marker("}\n");
  };

  f("", Global::s_extDataFlag);
  int32_t left = int32_t(m_mapAllCombine.size());
  f("", left);
  if (text) f.marker("\n");
  if (!f.reads) {
    for (const auto& [id, record] : m_mapAllCombine) combine(record);
    return;
  }
  for (m_nElementCombineDataNums = left; left > 0; --left) {
    const Combine record = std::make_shared<ELEMENTCOMBINE_DATA>();
    try {
      combine(record);
    } catch (const Error& e) {
      if (text) throw;
      // If the data breaks off before _uID is read, the message shows its default, 0.
      throw BadData("combine " + toText(record->_uID) + ": " + e.what());
    }
  }
}

bool ElementCombineResource::LoadCustom() {
  return GetStream() && GetStream()->Length() > 0 && ReadFromStream(*GetStream());
}

bool ElementCombineResource::ReadFromStream(KerrowStream& stream) {
  _DestoryRes();
  const int32_t version = Global::s_dataVersion = stream.ReadInt();
  // With 39 and 26 as the limits, 40 and 25 are both refused, and the table stays empty because it
  // was cleared above.
  if (version > Global::s_curVersion) {
    logError("elementdata load Fail， code version is to low(" + toText(Global::s_curVersion) + ") data version(" +
             toText(version) + "）");
    return false;
  }
  if (version < Global::s_curCanLoadMinVer) {
    logError("elementdata load Fail， data version is to low(" + toText(version) + ") engine support min version(" +
             toText(Global::s_curCanLoadMinVer) + "）");
    return false;
  }
  try {
    ElementReader reader(stream);
    fields(reader);
  } catch (const Error& e) {
    logError(std::string(Global::s_GameFileName) + " is damaged: " + e.what());
    // The combines read before the damage go too, so that half a table is never used.
    RemoveAllCombine();
    return false;
  }
  stream.Close();
  return m_bLoaded = true;
}

bool ElementCombineResource::ReadFromeTxt(ElementKerrowText& text) {
  _DestoryRes();
  try {
    const int32_t version = Global::s_dataVersion = text.ReadInt();
    if (version > Global::s_curVersion) {
      logError("元素数据读取异常，无法使用低版本逻辑(" + toText(Global::s_curVersion) + ") 解析高版本数据(" +
               toText(version) + "）");
      return false;
    }
    if (version < Global::s_curCanLoadMinVer) {
      logError("元素数据版本过低，已经被引擎抛弃！！" + toText(Global::s_curVersion));
      return false;
    }
    ElementReader reader(text);
    fields(reader);
  } catch (const Error& e) {
    // An editor keeps what could be read.
    logError(e.what() + ("\n" + stackTrace()));
    // They can be looked up, though IsLoaded() stays false.
    return false;
  }
  return m_bLoaded = true;
}

bool ElementCombineResource::SaveToStream(KerrowStream& stream) {
  stream.WriteInt(Global::s_curVersion);
  ElementWriter writer(stream);
  fields(writer);
  // The single writes aren't checked, so the stream's state is asked once at the end.
  return !stream.IsInvalild();
}

bool ElementCombineResource::SaveToTxt(ElementKerrowText& text) {
  try {
    text.WriteInt(Global::s_curVersion);
    ElementWriter writer(text);
    fields(writer);
    return true;
  } catch (const Error& e) {
    logException(Global::s_EditorFileName, e);
    return false;
  }
}

void ElementCombineResource::_DestoryRes() {
  RemoveAllCombine();
  m_bLoaded = false;
}

// --- Editing

bool ElementCombineResource::AddCombine(int32_t id, Combine record) {
  // The record's _uID isn't touched, yet a file that is saved and read again is keyed by it, so
  // the caller must keep both equal.
  if (!record || !m_mapAllCombine.add(id, record).second) {
    logWarning("重复添加ElementCombine--id" + toText(id));
    return false;
  }
  ++m_nElementCombineDataNums;
  return true;
}

void ElementCombineResource::RemoveCombine(int32_t id) {
  m_mapAllCombine.erase(id);
  --m_nElementCombineDataNums;
}

void ElementCombineResource::RemoveAllCombine() {
  m_mapAllCombine.clear();
  m_nElementCombineDataNums = 0;
}

bool ElementCombineResource::TryCreateEC(int32_t id, const std::string& desc, const std::string& strClass) {
  // Looks first, so that a taken number logs no warning. RestBindEC with the same number twice
  // then fills in _uID and the texts of the empty record.
  return !m_mapAllCombine.contains(id) && AddCombine(id, std::make_shared<ELEMENTCOMBINE_DATA>()) &&
         RestBindEC(id, id, desc, strClass);
}

bool ElementCombineResource::RestBindEC(int32_t id, int32_t newId, const std::string& newDesc,
                                        const std::string& newClass) {
  const Combine record = GetElementCombineData(id);
  if (!record) return false;
  record->_uID = newId;
  record->_strDesc = newDesc;
  record->_strClass = newClass;
  // The local pointer keeps the record alive between leaving its old place and taking the new one.
  if (newId != id) m_mapAllCombine.erase(id);
  m_mapAllCombine.set(newId, record);
  return true;
}

}  // namespace client
