/*
 * Edits the game camera's bias, distance, angle and speed while it runs, keeps them per display,
 * and writes them into the display table. onUpdate drives this in a fixed order: axes from the
 * camera, copy and paste, _CheckRefresh, then _cmrData rebuilt from the edited fields, saving, and
 * last the camera. _cmrData holds the bias in world axes, CameraBias the one being edited.
 * _SaveCsv only collects settings in _settings; _SaveToDisk merges them into the file's text.
 */
#include "tools/editor/VarnelCameraHelper.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "tools/tables/CsvHelper.h"

namespace client {

constexpr Vec3 kUp{0, 1, 0};

namespace {

// Cell 0 is the one in front of the columns. A line that is too short is filled up.
void setCell(std::string& line, size_t cell, std::string_view text) {
  const bool returns = line.ends_with('\r');
  if (returns) line.pop_back();
  size_t begin = 0, end = 0;
  for (size_t i = 0;; ++i, begin = end + 1) {
    bool inQuotes = false;  // they begin with the cell; two in a row are a quote that is meant
    // A comma inside quotes doesn't end the cell. In "a""b" the second quote closes and the third,
    // right behind it, opens again.
    for (end = begin; end < line.size() && (inQuotes || line[end] != ','); ++end)
      if (line[end] == '"' && (inQuotes || end == begin || line[end - 1] == '"')) inQuotes = !inQuotes;
    if (i == cell) break;
    // Each added comma makes one more empty cell: for cell 3 the line "1,2" grows to "1,2,,"
    // before the text goes in.
    if (end == line.size()) line += ',';
  }
  line.replace(begin, end - begin, text);
  if (returns) line += '\r';
}

// The text in the file's encoding, with a byte-order mark if that has one.
Bytes encodedLike(ByteView file, const std::string& text) {
  for (const char* encoding : {"utf-8", "utf-16le", "utf-16be"})
    if (const Bytes mark = toEncoding("\uFEFF", encoding); file.text().starts_with(ByteView(mark).text()))
      return toEncoding("\uFEFF" + text, encoding);
  // Without a mark the old file's bytes decide: valid UTF-8 stays UTF-8, anything else is written
  // as GBK.
  return isUtf8(file.text()) ? ByteView(text).copy() : toGbk(text);
}

// Puts them into the column "Camera", which is added when it is missing, and leaves all else in the table as it stands.
std::string withSettings(const std::string& table, const std::map<int32_t, std::string>& settings) {
  CsvEx csv;
  csv.LoadStreamByString(table);
  if (csv.GetRows() == 0) throw BadData("the display table has no rows");
  std::vector<std::string> lines = split(table, "\n");
  size_t titles = 0;
  while (!lines[titles].starts_with("控制列")) ++titles;
  const size_t first = titles + (lines[titles + 2].starts_with("CLIENTTYPE") ? 6 : 4);
  // The first cell isn't counted, so index i here is cell i + 1 for setCell. Empty cells at the
  // end are dropped, which lets a blank row count as empty.
  const auto cellsOf = [&](size_t line) {  // those behind the first
    CsvEx::Texts cells;
    CsvEx::ParseLine2(lines[line], {}, cells);
    while (!cells.empty() && cells.back().empty()) cells.pop_back();
    return cells;
  };
  const CsvEx::Texts names = cellsOf(titles + 1);
  const auto columnOf = [&](const std::string& name) { return size_t(std::ranges::find(names, name) - names.begin()); };

  const size_t id = columnOf(csv.GetEnglishNameByIndex(DisplayConfigCsv::idx_Display_ID));
  size_t camera = columnOf("Camera");
  const bool isNew = camera == names.size();
  if (isNew) {
    // The new column goes behind the widest row, so it covers no filled cell: with 12 names and a
    // row of 14 cells, camera becomes 14. After the three title rows the loop jumps to the first
    // data row.
    for (size_t i = titles; i < lines.size(); i = i == titles + 2 ? first : i + 1)
      camera = std::max(camera, cellsOf(i).size());
    for (size_t i = titles; const char* title : {"相机", "Camera", "string"}) setCell(lines[i++], camera + 1, title);
  }
  for (size_t i = first; i < lines.size(); ++i) {
    const CsvEx::Texts cells = cellsOf(i);
    // A row without a readable ID counts as 0, a key under which _SaveCsv stores nothing. Such a
    // row can still get the "0" of a new column, unless it is blank.
    const auto setting = settings.find(id < cells.size() ? parseInt32(cells[id]).value_or(0) : 0);
    if (setting != settings.end())
      setCell(lines[i], camera + 1, setting->second);
    else if (isNew && !cells.empty())
      setCell(lines[i], camera + 1, "0");
  }
  return join(lines, "\n");
}

}  // namespace

void VarnelCameraHelper::onUpdate() {
  RenderSingleton* render = RenderSingleton::Inst();
  const Camera* camera = render ? render->GetMainCamera() : nullptr;
  if (camera) {
    _rt = camera->transform().right();
    // The cross product with up is horizontal, so the camera's pitch adds no height to it: right
    // (1, 0, 0) gives (0, 0, 1).
    _fwd = cross(_rt, kUp);
  }
  if (std::exchange(Copy, false)) {
    s_cmrData = _cmrData;
    logInfo("Copy camera settings done.");
  }
  if (std::exchange(Paste, false)) _Paste();
  _CheckRefresh();

  // A negative distance counts as not set and waits here until a default is known.
  if (CameraDistance < 0 && RenderConfig::s_fDefaultCameraDis > 0) CameraDistance = RenderConfig::s_fDefaultCameraDis;
  Vec3 bias = _cmrData._bias;
  // With _rt (0, 0, -1) and _fwd (1, 0, 0), a CameraBias of (2, 1, 3) becomes (3, 1, -2). showBias
  // gets (2, 1, 3) back through the dot products.
  if (camera) bias = CameraBias.x * _rt + CameraBias.y * kUp + CameraBias.z * _fwd;
  _cmrData = {UseWorldCoordinate ? CameraBias : bias, CameraDistance, Angle, Speed};
  if (std::exchange(Save, false)) {
    _SaveCsv();
    _SaveToDisk();
  }

  if (!camera) return;
  if (Use) render->SetCameraBiasAndDis(_cmrData);
  // _used holds the state of the last frame with a camera, so the restoring happens once, when Use
  // goes off.
  if (!Use && _used) render->RestoreCamera();
  _used = Use;
}

void VarnelCameraHelper::_Paste() {
  _cmrData = s_cmrData;
  CameraDistance = _cmrData._dis;
  Angle = _cmrData._angle;
  Speed = _cmrData._speed;
  showBias();
  logInfo("Paste camera settings done.");
}

void VarnelCameraHelper::showBias() {
  const Vec3 bias = _cmrData._bias;
  CameraBias = UseWorldCoordinate ? bias : Vec3(dot(bias, _rt), bias.y, dot(bias, _fwd));
}

// The bias stays where it is in the world when the camera turns, or the player gets another display.
void VarnelCameraHelper::_CheckRefresh() {
  if (!GlobalConfig::s_EngineInited || !_GetCsv()) return;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  const DisplayObjectVx* player = objects.GetDisplayObject(objects.picking().GetMVPObject());
  if (!player || (player->GetDisplayID() == _lastDisplayID && distance(_fwd, _lastFwd) < 1e-5f)) return;
  showBias();
  // This must come before _lastDisplayID changes: the settings belong to the display that was
  // shown until now.
  _SaveCsv();
  _lastDisplayID = player->GetDisplayID();
  _lastFwd = _fwd;
}

// --- The table

std::string VarnelCameraHelper::path() const {
  return TablePath.empty() ? CsvHelper::GetEditorCsvPath(eAllCSV::eDisplay, false) : TablePath;
}

bool VarnelCameraHelper::_GetCsv() {
  if (_loaded) return true;
  std::unique_ptr<CsvEx> file = fileExists(path()) ? CsvHelper::LoadCsvEx(path()) : nullptr;
  const auto games = CsvWrapperManager::Inst()->GetOrCreateCsv(eAllCSV::eDisplay);
  if (!file || file->GetRows() == 0 || !games) {
    // After a failure _loaded stays false, so the next call tries again.
    logError("Can't load displayconfig.csv path ");
    return false;
  }
  _loaded = true;
  games->ClearCsv();
  games->SetCsv(std::move(file));
  games->_Load();
  return true;
}

void VarnelCameraHelper::_SaveCsv() {
  if (!ObjectSingleton::Inst()) return logWarning("Engine not initialized!");
  if (_GetCsv() && _lastDisplayID != 0) _settings[_lastDisplayID] = _cmrData.ToString();
}

void VarnelCameraHelper::_SaveToDisk() {
  if (!_loaded) return;
  // Its author may have changed it meanwhile.
  const Bytes file = readFile(path());
  // The whole text is made before replaceFile runs, so a throw from here leaves the file as it
  // was.
  const std::string text = withSettings(decodeText(file), _settings);
  replaceFile(path(), encodedLike(file, text));
  logInfo("Save displayconfig done.");
}

void VarnelCameraHelper::describe(ClassOf<VarnelCameraHelper>& c) {
  using T = VarnelCameraHelper;
  c.name("VarnelCameraHelper").base<Component>();
  c.open("Copy", &T::Copy).open("Paste", &T::Paste).open("Use", &T::Use).open("Speed", &T::Speed);
  c.open("Angle", &T::Angle).open("CameraBias", &T::CameraBias).open("CameraDistance", &T::CameraDistance);
  c.open("UseWorldCoordinate", &T::UseWorldCoordinate).open("Save", &T::Save).open("TablePath", &T::TablePath);
}

}  // namespace client
