/*
 * Loads an effect whose parts were merged into meshes, and animates it through arrays that hold
 * one entry per part. Read fills a look with the starting values and collects the controllers.
 * UpdateCombinedObject evaluates these at a given time into a look and marks the arrays it
 * changed, and Show sends the marked arrays to the materials and clears the marks. The look passed
 * in must have the same meshes and part counts as the loaded one, since parts are indexed there
 * without a check.
 */
#include "components/animation/EffectCombineDataBeta.h"

#include <algorithm>
#include <cmath>
#include <glm/matrix.hpp>

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "graphics/StaticMeshShaderConfig.h"
#include "platform/base/number.h"

namespace client {

namespace {

using MeshLook = EffectCombineDataBeta::MeshLook;

// What a curve drives, as files number it. Colours, frames and speeds have four curves in a row.
enum Driven {
  Scale = 3,
  Rotation = 4,
  Position = 5,
  Color = 6,
  Frame1 = 7,
  Frame2 = 8,
  Visible = 9,
  Multiplier = 10,
  Scroll = 12
};

// Gives -1 for what has no vector array: Visible and Multiplier are single floats, and places come
// from matrices. UpdateCombinedObject tells these cases apart itself.
int32_t arrayOf(int32_t driven) {
  switch (driven) {
    case Color:
      return MeshLook::Tint;
    case Frame1:
      return MeshLook::Frame1;
    case Frame2:
      return MeshLook::Frame2;
    case Scroll:
      return MeshLook::Scroll;
    default:
      return -1;
  }
}

Mat4 ReadMatrix(KerrowStream& stream) {
  Mat4 matrix;
  for (int column = 0; column < 4; ++column) matrix[column] = stream.ReadVector4();
  return matrix;
}

// The frames of a second are numbered from 0 to 30, so a new one begins at 31.
size_t frameAt(float time) {
  // At 2.5 seconds this gives 2 * 31 + 15 = 77. The time must not be negative, as the result is
  // unsigned; UpdateCombinedObject clamps it beforehand.
  const float whole = std::floor(time);
  return size_t(whole) * 31 + size_t((time - whole) * 30);
}

}  // namespace

void MeshLook::setPlace(int32_t part, const Mat4& place) {
  // glm indexes a matrix by column, so it is transposed to get at its rows. Only the first three
  // are kept, with the translation in their last components.
  const Mat4 rows = glm::transpose(place);
  for (const int row : {0, 1, 2}) values[size_t(Row0 + row)][size_t(part)] = rows[row];
  changed |= 1u << Row0 | 1u << Row1 | 1u << Row2;
}

void EffectCombineDataBeta::Look::Show(const std::vector<Ref<Material>>& materials) {
  using C = StaticMeshShaderConfig;
  // Must keep the order of MeshLook's arrays: one index picks the name, the values and the bit in
  // changed.
  constexpr std::string_view names[] = {
      C::strArrMatrixRow0, C::strArrMatrixRow1, C::strArrMatrixRow2, C::strArrTintColor, C::strArrUVTrans,
      C::strArrUVTrans2,   C::strArrScroll,     C::strArrTexTrans,   C::strArrTexTrans2, C::strArrSampleMode};
  for (size_t i = 0; i < std::min(materials.size(), meshes.size()); ++i) {
    MeshLook& mesh = meshes[i];
    // Skips before the marks are cleared, so the changes are still sent if a material is there at
    // a later call.
    if (!materials[i]) continue;
    Material& material = *materials[i];
    // All bits set means the look hasn't been shown yet; later changes set single bits only. The
    // queue is raised to at least 3000: 2450 becomes 3000, while 3100 stays.
    if (mesh.changed == ~0u) material.setRenderQueue(std::max(mesh.renderQueue, 3000));  // at the beginning
    for (size_t a = 0; a < mesh.values.size(); ++a)
      if (mesh.changed >> a & 1) material.values.setVectorArray(propertyId(names[a]), mesh.values[a]);
    // The bit after the vector arrays covers both float lists, which are sent as one product: a
    // multiplier of 0.8 with a visibility of 0 gives 0.
    if (mesh.changed >> MeshLook::kArrays & 1) {
      std::vector<float> shown(mesh.multiplier.size());
      for (size_t part = 0; part < shown.size(); ++part) shown[part] = mesh.multiplier[part] * mesh.visible[part];
      material.values.setFloatArray(propertyId(C::strArrMultiplier), shown);
    }
    mesh.changed = 0;
  }
}

void EffectCombineDataBeta::Read(KerrowStream& stream) {
  // The smallest mesh entry is an empty string of 2 bytes and two ints, 10 in all. The other
  // counts follow the same sums: a placed part below takes 8 + 64 + 32 + 12 = 116.
  m_look.meshes.resize(size_t(stream.ReadCount(10)));
  for (MeshLook& mesh : m_look.meshes) {
    stream.ReadString();  // a name
    const int32_t parts = stream.ReadInt();
    // Tested before the arrays are sized by it: with 1600 bytes left, more than 100 parts are
    // refused.
    if (parts < 0 || uint32_t(parts) > stream.BytesAvailable() / 16)
      throw BadData("a merged effect with " + toText(parts) + " parts in a mesh");
    // Too many parts are logged but not refused. The arrays still get the full count, as later
    // records address parts by number.
    if (parts > kMostParts)
      LDebug::Error("a merged effect has " + toText(parts) + " parts in a mesh, of which it shows ", kMostParts);
    mesh.scrolls = StaticMeshShaderConfig::MaterialIsUVShader(stream.ReadInt());
    for (auto& array : mesh.values) array.resize(size_t(parts));
    mesh.multiplier.resize(size_t(parts));
    mesh.visible.resize(size_t(parts));
  }
  if (stream.ReadBool())
    for (int32_t left = stream.ReadCount(9); left > 0; --left) ReadController(stream);

  // Without this tag both counts below are taken as 0 and nothing more is read; the controllers
  // loaded above stay.
  const bool isPlaced = stream.ReadString() == "Tranform";
  if (!isPlaced) LDebug::Log("wrong data");  // its parts aren't seen
  for (int32_t left = isPlaced ? stream.ReadCount(116) : 0; left > 0; --left) {
    const auto [combine, part] = ReadPart(stream);
    MeshLook& mesh = m_look.meshes[size_t(combine)];
    const auto read = [&, at = size_t(part)](MeshLook::Array array) { mesh.values[array][at] = stream.ReadVector4(); };
    mesh.setPlace(part, ReadMatrix(stream));
    read(MeshLook::Frame1);
    read(MeshLook::Tint);
    mesh.multiplier[size_t(part)] = stream.ReadFloat();
    mesh.visible[size_t(part)] = stream.ReadFloat();
    // A mesh has one material for all its parts, so the lowest queue among them is kept.
    mesh.renderQueue = std::min(mesh.renderQueue, stream.ReadInt());
    // The last two vectors are in the stream only for meshes that scroll; reading them for others
    // would put the next part out of step.
    if (!mesh.scrolls) continue;
    read(MeshLook::Scroll);
    read(MeshLook::Frame2);
  }
  for (int32_t left = isPlaced ? stream.ReadCount(8) : 0; left > 0; --left) {
    const int32_t combine = stream.ReadInt(), parts = stream.ReadInt();
    if (combine < 0 || size_t(combine) >= m_look.meshes.size()) throw OutOfRanceError();
    MeshLook& mesh = m_look.meshes[size_t(combine)];
    // A block may cover fewer parts than the mesh has, always counted from the first; the rest
    // keep the values they had.
    if (parts < 0 || size_t(parts) > mesh.multiplier.size()) throw OutOfRanceError();
    for (size_t part = 0; part < size_t(parts); ++part) {
      // Whether a picture is taken from the first or the second texture, for both pictures.
      mesh.values[MeshLook::Picture1][part] = stream.ReadVector4();
      const float first = float(stream.ReadInt());
      // Turns the number into a pair of weights: 0 gives (1, 0) and 1 gives (0, 1). Meshes that
      // scroll get a second pair in z and w.
      mesh.values[MeshLook::SampleMode][part] = {1 - first, first, 0, 0};
      if (!mesh.scrolls) continue;
      mesh.values[MeshLook::Picture2][part] = stream.ReadVector4();
      const float second = float(stream.ReadInt());
      mesh.values[MeshLook::SampleMode][part] = {1 - first, first, 1 - second, second};
    }
  }
  if (stream.Overrun()) throw BadData("a merged effect is cut short");
}

void EffectCombineDataBeta::ReadController(KerrowStream& stream) {
  InnerAnimationController& controller = m_listController.emplace_back();
  controller.warpMode = CurveWrap(stream.ReadInt());
  controller.arrCurveSet.resize(size_t(stream.ReadCount(20)));
  for (ANIMCURVEESET& set : controller.arrCurveSet) {
    set.propetryId = stream.ReadInt();
    // Two numbers are read and dropped to reach the keys.
    stream.ReadInt();
    stream.ReadInt();
    std::vector<CurveKey> keys(size_t(stream.ReadCount(16)));
    // These keys hold four floats, unlike those of the clip files, so weights and weighted mode
    // keep their defaults.
    for (CurveKey& key : keys)
      for (float* part : {&key.time, &key.value, &key.inTangent, &key.outTangent}) *part = stream.ReadFloat();
    set.animCurve = Curve(std::move(keys));
    set.animCurve.before = set.animCurve.after = controller.warpMode;
    set.targets = ReadTargets(stream);
    if (set.targets.empty()) LDebug::Error("找不到动px画的目标合并物体！数据错误");
  }
  // Without matrices the list stays empty, and UpdateCombinedObject goes on to the next controller
  // after the curves.
  if (!stream.ReadBool()) return;
  controller.arrTransSet.resize(size_t(stream.ReadCount(8)));
  for (ANIMTRANSSET& set : controller.arrTransSet) {
    set.arrTransMatrix.resize(size_t(stream.ReadCount(64)));
    for (Mat4& matrix : set.arrTransMatrix) matrix = ReadMatrix(stream);
    set.targets = ReadTargets(stream);
    if (set.targets.empty()) LDebug::Error("找不到动画px的目标合并物体！数据px错误");
  }
}

std::vector<MergedPart> EffectCombineDataBeta::ReadTargets(KerrowStream& stream) const {
  std::vector<MergedPart> targets(size_t(stream.ReadCount(8, KerrowStream::kIsNone)));
  for (MergedPart& target : targets) target = ReadPart(stream);
  return targets;
}

// Throws for a part outside the meshes. It checks against the sizes set at the start of Read, so
// the meshes must be loaded before any controller or placed part.
MergedPart EffectCombineDataBeta::ReadPart(KerrowStream& stream) const {
  const int32_t combine = stream.ReadInt(), object = stream.ReadInt();
  if (combine < 0 || size_t(combine) >= m_look.meshes.size() || object < 0 ||
      size_t(object) >= m_look.meshes[size_t(combine)].multiplier.size())
    throw OutOfRanceError("a part of a merged effect");
  return {combine, object};
}

void EffectCombineDataBeta::UpdateCombinedObject(float time, Look& look) const {
  time = std::max(time, 0.0f);
  for (const InnerAnimationController& controller : m_listController) {
    const std::vector<ANIMCURVEESET>& curves = controller.arrCurveSet;
    for (size_t i = 0; i < curves.size(); ++i) {
      const int32_t driven = curves[i].propetryId, array = arrayOf(driven);
      if (curves[i].targets.empty()) continue;
      const float value = curves[i].animCurve.evaluate(time);
      if (array >= 0) {
        // A missing one is like the last.
        const auto next = [&](size_t k) -> const ANIMCURVEESET& { return curves[std::min(i + k, curves.size() - 1)]; };
        // Four curves in a row give x, y, z and w. If only two are left, the second also serves as
        // z and w.
        const Vec4 all(value, next(1).animCurve.evaluate(time), next(2).animCurve.evaluate(time),
                       next(3).animCurve.evaluate(time));
        // The targets are taken from the fourth curve of the row, not from the first.
        for (const auto [combine, part] : next(3).targets) {
          look.meshes[size_t(combine)].values[size_t(array)][size_t(part)] = all;
          look.meshes[size_t(combine)].changed |= 1u << array;
        }
        // Together with the loop's own step this passes the whole row: from 0 it goes on at 4.
        i += 3;
      } else if (driven == Visible || driven == Multiplier) {
        for (const auto [combine, part] : curves[i].targets) {
          MeshLook& mesh = look.meshes[size_t(combine)];
          (driven == Visible ? mesh.visible : mesh.multiplier)[size_t(part)] = value;
          mesh.changed |= 1u << MeshLook::kArrays;
        }
      } else if (driven == Scale || driven == Rotation || driven == Position) {
        // Skips the other two axes of the three.
        i += 2;  // the matrices say it
      }
    }

    if (controller.arrTransSet.empty()) continue;
    size_t frame = frameAt(time);
    // The first track's length wraps the frame for all tracks: with 62 matrices, frame 77 shows
    // 15. An empty track must be left out, as the remainder would divide by zero.
    if (const size_t length = controller.arrTransSet[0].arrTransMatrix.size();
        controller.warpMode == CurveWrap::Loop && length > 0)
      frame %= length;
    // A track that is too short for the frame sets nothing, so its parts keep the place they
    // already have in the look.
    for (const ANIMTRANSSET& set : controller.arrTransSet)
      if (frame < set.arrTransMatrix.size())
        for (const auto [combine, part] : set.targets)
          look.meshes[size_t(combine)].setPlace(part, set.arrTransMatrix[frame]);
  }
}

}  // namespace client
