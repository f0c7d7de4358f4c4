// PhotoStageCsv: the table "photostage". A stage is known by the number of its row, from 0.
//
//   ,0,wardrobe,512,384,false,hall\sky,40000020\40000021;-1;0;2;1,0_0_0_0_1_0_0_0,,0_1_-4_0_0_0_256_30
//
// backgrounds  parted by \: a texture, or texture;x;y;width;height, where the whole picture is -1;-1;2;2
// places       parted by |: x_y_z_qx_qy_qz_qw_animation, or x_y_z_ex_ey_ez_animation in radians, with 180 added to ey
// camera       x_y_z, its turn x_y_z in degrees, pixels a metre, field of view
//
// An item with too few or bad numbers is logged and left out.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/tables/CsvWrapper.h"
#include "platform/base/math.h"

namespace client {

struct PhotoStageRow {
  static constexpr float c_fDefaultYRotation = 180;
  struct Place {
    Vec3 position;
    Quat rotation;
    int32_t animation;
  };
  struct Background {
    int32_t resId;
    std::string name;
    Vec4 rectangle;
  };

  int32_t m_uPhotoStageID = 0;
  std::string m_sStageName;
  int32_t m_nTargetHeight = 512, m_nTargetWidth = 512;
  bool m_bUseOrtho = true;
  std::vector<Background> backgrounds;
  std::vector<Place> places;
  Vec3 m_vCamPosition, m_vCamRotation;
  float m_fPhotoPixelMetreRate = 256, m_fCameraFov = 60;

  void ReadSize(int32_t height, int32_t width);
  void ReadBackgrounds(std::string_view names, std::string_view ids);
  void ReadPhotoPositions(std::string_view cell);
  void ReadCameraParam(std::string_view cell);
};

class PhotoStageCsv : public CsvWrapper {
 public:
  static constexpr int32_t idx_ID = 0, idx_Name = 1, idx_StageHeight = 2, idx_StageWidth = 3, idx_UseOrtho = 4,
                           idx_BackgroundNames = 5, idx_BackgroundIds = 6, idx_PhotoPositions = 7,
                           idx_OtherParamerter = 8, idx_CameraParamerter = 9;

  PhotoStageCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<PhotoStageCsv>(); }

  // None outside the table. Good until it is loaded again.
  const PhotoStageRow* GetPhotoStage(int32_t row) const {
    return size_t(row) < m_mapPhotoStage.size() ? &m_mapPhotoStage[size_t(row)] : nullptr;
  }

  void _Load() override;

 private:
  std::vector<PhotoStageRow> m_mapPhotoStage;
};

}  // namespace client
