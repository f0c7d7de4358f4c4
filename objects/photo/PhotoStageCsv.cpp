/*
 * Turns the table's rows into PhotoStageRow records: _Load passes the cells of each row to the
 * Read methods, which split, check and store them. Values that fail are logged; single fields then
 * keep their defaults and lists go without the item. The row itself stays, so the row numbers by
 * which stages are looked up don't shift. The name must be set before the Read calls, whose log
 * lines use it.
 */
#include "objects/photo/PhotoStageCsv.h"

#include <algorithm>
#include <cmath>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/math/QuaternionProxy.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/formats.h"

namespace client {

namespace {

// None for a cell whose first item is empty.
std::vector<std::string_view> items(std::string_view cell, std::string_view separator) {
  if (cell.empty() || cell.starts_with(separator)) return {};
  return splitViews(cell, separator);
}

// The first `most` fields, others may say anything; none when one of these is no number.
std::vector<float> numbers(std::string_view item, std::string_view separator, size_t most) {
  std::vector<std::string_view> fields = splitViews(item, separator);
  // Cut before parsing, so that text past the first `most` fields can't void the item. Too few
  // fields give a shorter list, which callers tell by its size.
  fields.resize(std::min(fields.size(), most));
  std::vector<float> all;
  for (const std::string_view text : fields)
    if (!std::isfinite(all.emplace_back(parseFloat(text).value_or(NAN)))) return {};
  return all;
}

void report(const PhotoStageRow& row, const char* what, std::string_view item) {
  LDebug::Error("photostage " + row.m_sStageName + ": bad " + what + " ", item);
}

}  // namespace

void PhotoStageRow::ReadSize(int32_t height, int32_t width) {
  if (std::min(height, width) < 1 || std::max(height, width) > kMaxTextureSide)
    return report(*this, "size", toText(width) + " x " + toText(height));
  m_nTargetHeight = height;
  m_nTargetWidth = width;
}

void PhotoStageRow::ReadBackgrounds(std::string_view names, std::string_view ids) {
  const auto allNames = items(names, "\\"), allIds = items(ids, "\\");
  // The ids lead: a missing name becomes empty, and a name without an id is dropped. `i` also
  // counts skipped items, so later names stay with their ids. An id of 40000021;-1;0;2;1 gives the
  // rectangle (-1, 0, 2, 1).
  for (size_t i = 0; i < allIds.size(); ++i) {
    const size_t id = allIds[i].find(';');
    const std::vector<float> n =
        id == std::string_view::npos ? std::vector<float>{-1, -1, 2, 2} : numbers(allIds[i].substr(id + 1), ";", 4);
    if (n.size() < 4) {
      report(*this, "background", allIds[i]);
      continue;
    }
    backgrounds.push_back({StringProxy::String2Int(allIds[i].substr(0, id)),
                           std::string(i < allNames.size() ? allNames[i] : ""), Vec4(n[0], n[1], n[2], n[3])});
  }
}

void PhotoStageRow::ReadPhotoPositions(std::string_view cell) {
  for (const std::string_view item : splitViews(cell, "|", Empty::Drop)) {
    const std::vector<std::string_view> fields = splitViews(item, "_");
    // Seven fields are six numbers and the animation; otherwise seven numbers must come before it.
    // The size check below also guarantees that fields[animation] exists.
    const size_t animation = fields.size() == 7 ? 6 : 7;  // it may be empty
    const std::vector<float> n = numbers(item, "_", animation);
    if (n.size() < animation) {
      report(*this, "place", item);
      continue;
    }
    // In the cell w comes last, but glm's constructor takes it first, hence n[6] before n[3].
    Quat rotation;
    if (animation == 6)
      QuaternionProxy::FromEulerAngles(rotation, n[3], n[4] + c_fDefaultYRotation, n[5]);
    else
      rotation = Quat(glm::normalize(glm::dquat(n[6], n[3], n[4], n[5])));  // all 0: not turned
    places.push_back({{n[0], n[1], n[2]}, rotation, StringProxy::String2Int(fields[animation])});
  }
}

void PhotoStageRow::ReadCameraParam(std::string_view cell) {
  if (cell.empty()) return;
  const std::vector<float> n = numbers(cell, "_", 8);
  // The field of view only counts without orthographic projection, so m_bUseOrtho must be read
  // before this cell. Eight numbers that fail here are reported below, since their count isn't 4.
  if (n.size() >= 8 && n[6] > 0 && (m_bUseOrtho || (n[7] > 0 && n[7] < 180))) {
    m_vCamPosition = {n[0], n[1], n[2]};
    m_vCamRotation = {n[3], n[4], n[5]};
    m_fPhotoPixelMetreRate = n[6];
    m_fCameraFov = n[7];
  } else if (n.size() != 4 || n[3] <= 0) {
    report(*this, "camera", cell);
  } else if (!GlobalConfig::UseDevelop()) {
    LDebug::Error("拍照系统数px据结构已修改，请重新编辑保px存拍照数据");
  } else {
    // The older form: yaw, pitch, distance from the origin, pixels a metre.
    const float yaw = glm::radians(n[0]), pitch = glm::radians(n[1]);
    // Yaw 0, pitch 0 and distance 4 give (0, 0, -4), from where the camera looks back at the
    // origin.
    m_vCamPosition = n[2] * Vec3(-std::cos(pitch) * std::sin(yaw), std::sin(pitch), -std::cos(pitch) * std::cos(yaw));
    m_vCamRotation = eulerFromQuat(lookRotation(-m_vCamPosition, Vec3(0, 1, 0)));
    m_fPhotoPixelMetreRate = n[3];
  }
}

void PhotoStageCsv::_Load() {
  m_mapPhotoStage.clear();
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    PhotoStageRow& stage = m_mapPhotoStage.emplace_back();
    stage.m_uPhotoStageID = m_csv->GetIntData(row, idx_ID);
    stage.m_sStageName = m_csv->GetData(row, idx_Name);
    // Kept in a variable because C++ doesn't fix the order in which arguments are evaluated, and
    // height must be read before width. The names below are read ahead for the same reason.
    const int32_t height = m_csv->GetIntData(row, idx_StageHeight);
    stage.ReadSize(height, m_csv->GetIntData(row, idx_StageWidth));
    stage.m_bUseOrtho = m_csv->GetBoolData(row, idx_UseOrtho);
    const std::string names = m_csv->GetData(row, idx_BackgroundNames);
    stage.ReadBackgrounds(names, m_csv->GetData(row, idx_BackgroundIds));
    stage.ReadPhotoPositions(m_csv->GetData(row, idx_PhotoPositions));
    m_csv->GetData(row, idx_OtherParamerter);  // cells are read in their order
    stage.ReadCameraParam(m_csv->GetData(row, idx_CameraParamerter));
  }
}

}  // namespace client
