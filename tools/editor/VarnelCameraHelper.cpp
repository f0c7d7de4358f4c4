#include "tools/editor/VarnelCameraHelper.h"

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/base/log.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "tools/tables/CsvHelper.h"

namespace client {

constexpr Vec3 kUp{0, 1, 0};

// The file's rows, kept apart from the game's table, which frees them.
class VarnelCameraHelper::Table : public CsvEx {
 public:
  explicit Table(const CsvEx& file) : CsvEx(file) {}

  void SetCameraSetting(int32_t displayId, const DISPLAYCAMERADATA& setting) {
    for (int32_t row = 0; row < GetRows(); ++row)
      if (GetIntData(row, DisplayConfigCsv::idx_Display_ID) == displayId) SetData(row, column(), setting.ToString());
  }

 private:
  // It is added when it is first needed.
  int32_t column() {
    const auto index = int32_t(std::ranges::find(m_strArrEName, "Camera") - m_strArrEName.begin());
    if (size_t(index) < m_strArrEName.size()) return index;
    m_strArrCName.push_back("相机");
    m_strArrEName.push_back("Camera");
    m_IndexType.push_back(eCsvValueType::eTypeString);
    for (Texts& cells : m_dt) cells.resize(m_strArrEName.size(), "0");
    return index;
  }
};

VarnelCameraHelper::VarnelCameraHelper() = default;
VarnelCameraHelper::~VarnelCameraHelper() = default;

void VarnelCameraHelper::onUpdate() {
  RenderSingleton* render = RenderSingleton::Inst();
  const Camera* camera = render ? render->GetMainCamera() : nullptr;
  if (camera) {
    _rt = camera->transform().right();
    _fwd = cross(_rt, kUp);
  }
  if (std::exchange(Copy, false)) {
    s_cmrData = _cmrData;
    logInfo("Copy camera settings done.");
  }
  if (std::exchange(Paste, false)) _Paste();
  _CheckRefresh();

  if (CameraDistance < 0 && RenderConfig::s_fDefaultCameraDis > 0) CameraDistance = RenderConfig::s_fDefaultCameraDis;
  Vec3 bias = _cmrData._bias;
  if (camera) bias = CameraBias.x * _rt + CameraBias.y * kUp + CameraBias.z * _fwd;
  _cmrData = {UseWorldCoordinate ? CameraBias : bias, CameraDistance, Angle, Speed};
  if (std::exchange(Save, false)) {
    _SaveCsv();
    _SaveToDisk();
  }

  if (!camera) return;
  if (Use) render->SetCameraBiasAndDis(_cmrData);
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
  _SaveCsv();
  _lastDisplayID = player->GetDisplayID();
  _lastFwd = _fwd;
}

// --- The table

std::string VarnelCameraHelper::path() const {
  return TablePath.empty() ? CsvHelper::GetEditorCsvPath(eAllCSV::eDisplay, false) : TablePath;
}

bool VarnelCameraHelper::_GetCsv() {
  if (_csv) return true;
  std::unique_ptr<CsvEx> file = fileExists(path()) ? CsvHelper::LoadCsvEx(path()) : nullptr;
  const auto games = CsvWrapperManager::Inst()->GetOrCreateCsv(eAllCSV::eDisplay);
  if (!file || file->GetRows() == 0 || !games) {
    logError("Can't load displayconfig.csv path " + path());
    return false;
  }
  _csv = std::make_unique<Table>(*file);
  games->ClearCsv();
  games->SetCsv(std::move(file));
  games->_Load();
  return true;
}

void VarnelCameraHelper::_SaveCsv() {
  if (!ObjectSingleton::Inst()) return logWarning("Engine not initialized!");
  if (_GetCsv() && _lastDisplayID != 0) _csv->SetCameraSetting(_lastDisplayID, _cmrData);
}

void VarnelCameraHelper::_SaveToDisk() {
  if (!_csv) return;
  CsvHelper::SaveCsvData(*_csv, path(), true, true);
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
