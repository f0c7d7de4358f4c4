// EffectCombineDataBeta: how an effect looks whose many small parts were merged into a few meshes. Each mesh is drawn
// at once; the shader finds place, colour and picture of every part in arrays of the material.
//
//   EffectCombineDataBeta::Look look = data.m_look;     // at the beginning; each instance has its own
//   look.Show(materials);                               // one a mesh
//   ...each frame:
//   data.UpdateCombinedObject(time, look);
//   look.Show(materials);
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/curve.h"
#include "platform/gfx/material/material.h"

namespace client {

class KerrowStream;

// Which part: the number of its mesh, and its own there.
struct MergedPart {
  int32_t combineId, objectId;
};
// How one number of some parts changes.
struct ANIMCURVEESET {
  int32_t propetryId = 0;
  Curve animCurve;
  std::vector<MergedPart> targets;  // none: it was damaged
};
// Where some parts are, a matrix a frame.
struct ANIMTRANSSET {
  std::vector<Mat4> arrTransMatrix;
  std::vector<MergedPart> targets;
};
struct InnerAnimationController {
  CurveWrap warpMode = CurveWrap::Hold;
  std::vector<ANIMCURVEESET> arrCurveSet;
  std::vector<ANIMTRANSSET> arrTransSet;
};

class EffectCombineDataBeta {
 public:
  static constexpr int32_t kMostParts = 64;  // of a mesh; the shaders hold no more

  // What the parts of one mesh look like, an entry each.
  struct MeshLook {
    bool scrolls = false;  // a second picture runs over the first
    int32_t renderQueue = 6000;
    enum Array { Row0, Row1, Row2, Tint, Frame1, Frame2, Scroll, Picture1, Picture2, SampleMode, kArrays };
    std::array<std::vector<Vec4>, kArrays> values;
    std::vector<float> multiplier, visible;
    uint32_t changed = ~0u;  // a bit an array; the multipliers come after them

    void setPlace(int32_t part, const Mat4& place);
  };
  struct Look {
    std::vector<MeshLook> meshes;
    // Gives the materials what has changed.
    void Show(const std::vector<Ref<Material>>& materials);
  };

  // Throws when it is damaged.
  void Read(KerrowStream& stream);
  // Seconds since the effect began.
  void UpdateCombinedObject(float time, Look& look) const;

  Look m_look;
  std::vector<InnerAnimationController> m_listController;

 private:
  void ReadController(KerrowStream& stream);
  std::vector<MergedPart> ReadTargets(KerrowStream& stream) const;
  MergedPart ReadPart(KerrowStream& stream) const;
};

}  // namespace client
