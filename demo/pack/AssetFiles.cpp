/*
 * Writes meshes, textures, materials, skeletons, animation clips and fonts to a stream, as runs of
 * values between the marks of ResourceToken. The order of the writes is the format itself: counts
 * and flags come before the data they describe, so a reader can tell what follows. The writers
 * share no state and can be called in any order; only WriteFonts() builds on another, as it puts a
 * whole texture inside its own marks. A texture passes through levelsOf(), formatOf() and
 * storedAs() before its data is written.
 */
#include "demo/pack/AssetFiles.h"

#include <algorithm>

#include "components/animation/AnimationClipData.h"
#include "demo/pack/Etc2.h"
#include "graphics/ShaderManager.h"
#include "platform/base/log.h"
#include "resources/loaders/ResourceToken.h"

namespace client {

using T = ResourceToken;

void WriteMesh(KerrowStream& out, const Mesh& mesh) {
  // Indices are written with 16 bits, which reach up to 65535, so 65536 vertices just fit. The
  // test comes before the first write, so a refused mesh leaves nothing in the stream.
  if (mesh.vertexCount() > 0x10000) throw Error("the mesh " + mesh.name() + " has too many vertices for a file");
  const bool weights = !mesh.boneWeights().empty(), colors = !mesh.colors32().empty(),
             normals = !mesh.normals().empty();
  out.WriteInt(T::FLAG_MESH_NAME_TOKEN);
  out.WriteString(mesh.name());
  out.WriteInt(T::FLAG_STATIC_BOUNDINGBOX);
  out.WriteVector3(mesh.bounds().max());
  out.WriteVector3(mesh.bounds().min());
  out.WriteInt(T::FLAG_MESH_DEFINE_TOKEN);
  // Tells which arrays follow, in the order in which they are written below. An absent array is
  // empty, so its loop writes nothing.
  for (const bool has :
       {true, normals, mesh.uvSize(0) > 0, mesh.uvSize(1) > 0, mesh.uvSize(2) > 0, weights, colors, false, false})
    out.WriteBool(has);

  out.WriteInt(T::FLAG_MESH_NUM_VERTS_TOKEN);
  out.WriteInt(mesh.vertexCount());
  for (const Vec3& v : mesh.positions()) out.WriteVector3(v);
  for (const Vec3& v : mesh.normals()) out.WriteVector3(v);
  for (int channel = 0; channel < 3; ++channel)
    for (const Vec2& v : mesh.uvs(channel)) out.WriteVector2(v);
  for (const BoneWeight& w : mesh.boneWeights()) {
    // Keeps the two strongest of four bones and scales their weights to a sum of 1. Weights of
    // 0.5, 0.3, 0.2 and 0 give two bones with 0.5 / 0.8 = 0.625 and 0.375. If the second strongest
    // is 0, one bone is written with a weight of exactly 1.
    std::array order{0, 1, 2, 3};
    std::ranges::stable_sort(order, std::greater(), [&](int i) { return w.weight[i]; });
    const int bones = w.weight[order[1]] > 0 ? 2 : 1;
    out.WriteOneByteByInt(bones);
    for (int i = 0; i < bones; ++i) {
      out.WriteShortByInt(w.bone[order[size_t(i)]]);
      out.WriteFloat(bones == 1 ? 1 : w.weight[order[size_t(i)]] / (w.weight[order[0]] + w.weight[order[1]]));
    }
  }
  for (const Color& c : mesh.colors()) out.WriteCorvaColor(c);

  out.WriteInt(T::FLAG_MESH_NUM_TRIS_TOKEN);
  // Counts indices, not triangles: two triangles give 6.
  out.WriteInt(int32_t(mesh.triangles().size()));
  for (const int32_t index : mesh.triangles()) out.WriteUShort(uint16_t(index));
  if (weights) {
    out.WriteInt(T::FLAG_MESH_NUM_BONE_TOKEN);
    out.WriteInt(int32_t(mesh.bindPoses().size()));
    // A matrix is indexed by column first but written row by row, hence the swapped indices.
    for (const Mat4& pose : mesh.bindPoses())
      for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) out.WriteFloat(pose[column][row]);
  }
  out.WriteInt(T::FLAG_MESH_END_TOKEN);
}

// Each level is half as wide and high as the one before it, down to one pixel.
static std::vector<Color32> levelsOf(const Texture2D& texture) {
  std::vector<Color32> all = texture.getPixels32();
  // The levels stand one after another in a single list, the full picture first. A picture of 8 by
  // 2 is followed by 4 by 1, 2 by 1 and 1 by 1.
  for (int width = texture.width(), height = texture.height(); texture.hasMipmaps() && width * height > 1;) {
    const size_t level = all.size() - size_t(width * height);
    // Reads the level that was added last. The limits matter once a side is down to one pixel,
    // where the neighbour at x + 1 or y + 1 would lie outside; the pixel itself is then counted
    // twice. It looks up by index, as push_back may move the list.
    const auto at = [&](int x, int y) {
      return Vec4(toFloats(all[level + size_t(std::min(y, height - 1) * width + std::min(x, width - 1))]));
    };
    const int nextWidth = std::max(width / 2, 1), nextHeight = std::max(height / 2, 1);
    for (int y = 0; y < 2 * nextHeight; y += 2)
      for (int x = 0; x < 2 * nextWidth; x += 2) {
        const Vec4 mean = (at(x, y) + at(x + 1, y) + at(x, y + 1) + at(x + 1, y + 1)) / 4.0f;
        all.push_back(toBytes(Color{mean.x, mean.y, mean.z, mean.w}));
      }
    // Changed only after the level is complete, since the lookup above uses both by reference.
    width = nextWidth, height = nextHeight;
  }
  return all;
}

// Small pictures stay exact, as palettes must; large ones are packed.
static TextureFormat formatOf(const Texture2D& texture, const std::vector<Color32>& pixels) {
  constexpr int kLargestExact = 128 * 128;
  // The area decides, not the sides: 256 by 64 is 16384 pixels and stays exact, too.
  if (texture.width() * texture.height() <= kLargestExact) return TextureFormat::RGBA32;
  const bool solid = std::ranges::all_of(pixels, [](const Color32& pixel) { return pixel.a == 255; });
  return solid ? TextureFormat::ETC2_RGB : TextureFormat::ETC2_RGBA8;
}

static std::vector<uint8_t> storedAs(TextureFormat format, const Texture2D& texture, std::span<const Color32> pixels) {
  const auto* bytes = reinterpret_cast<const uint8_t*>(pixels.data());
  if (format == TextureFormat::RGBA32) return {bytes, bytes + pixels.size_bytes()};
  std::vector<uint8_t> packed;
  // Walks through the list that levelsOf() made, cutting off one level per round. Both must halve
  // the sides in the same way, or the levels would be cut in the wrong places.
  for (int width = texture.width(), height = texture.height(); !pixels.empty();) {
    AppendEtc2(packed, pixels, width, height, format == TextureFormat::ETC2_RGBA8);
    pixels = pixels.subspan(size_t(width * height));
    width = std::max(width / 2, 1), height = std::max(height / 2, 1);
  }
  return packed;
}

void WriteTexture(KerrowStream& out, const Texture2D& texture) {
  const std::vector<Color32> pixels = levelsOf(texture);
  const TextureFormat format = formatOf(texture, pixels);
  out.WriteInt(T::FLAG_TEXTURE_PARAM_TOKEN);
  out.WriteString(texture.name());
  out.WriteInt(texture.width());
  out.WriteInt(texture.height());
  out.WriteBool(texture.hasMipmaps());
  out.WriteInt(int32_t(texture.wrapMode()));
  out.WriteInt(int32_t(texture.filterMode()));
  out.WriteInt(int32_t(format));
  out.WriteInt(texture.anisoLevel());
  // Packed before its mark is written, because the size in bytes has to stand in front of the
  // data.
  const std::vector<uint8_t> data = storedAs(format, texture, pixels);
  out.WriteInt(T::FLAG_TEXTURE_DATA_TOKEN);
  out.WriteInt(int32_t(data.size()));
  out.Write(data);
  out.WriteInt(T::FLAG_TEXTURE_END_TOKEN);
}

void WriteMaterial(KerrowStream& out, const Material& material, const NumberOf& textures) {
  const ShaderManager& shaders = *ShaderManager::Inst();
  using Kind = PropertySet::Entry::Kind;
  struct Property {
    int32_t id;
    const PropertySet::Entry* entry;
  };
  // Collected before anything is written: the file needs their number first, and an unknown
  // property then throws while the stream is still untouched. The pointers lead into the
  // material's own entries, which must stay as they are until the end.
  std::vector<Property> properties;
  for (const PropertySet::Entry& entry : material.values.entries()) {
    // The file has a form for textures, single floats and vectors of four; matrices and kinds
    // after Texture are passed over without an error.
    if (entry.kind > Kind::Texture || entry.kind == Kind::Matrix) continue;
    const int32_t* id = shaders.m_dicProName2EngineID.find(propertyName(entry.id));
    if (!id)
      throw Error("the material " + material.name() + " sets " + propertyName(entry.id) + ", which no shader has");
    properties.push_back({*id, &entry});
  }

  out.WriteInt(T::FLAG_VERSION_TOKEN);
  out.WriteInt(3);
  out.WriteInt(T::FLAG_MATERIAL_DATA_TOKEN);
  out.WriteASCIIString(material.name());
  out.WriteInt(shaders.GetShaderIdByName(material.shader().name()));
  // Written the other way round: true means that the pass is off.
  out.WriteBool(!material.passEnabled("Vertex"));
  out.WriteInt(material.renderQueue());
  out.WriteInt(int32_t(properties.size()));
  for (const auto& [id, entry] : properties) {
    out.WriteInt(id);
    // The number after the id tells the reader which form the value has: 2 for a texture with
    // scale and offset, 1 for a float, 0 for four floats. A texture property without a texture
    // gets -1 in place of a number.
    if (entry->kind == Kind::Texture) {
      out.WriteInt(2);
      out.WriteVector2(material.getTextureScale(entry->id));
      out.WriteVector2(material.getTextureOffset(entry->id));
      out.WriteInt(entry->texture ? textures(*entry->texture) : -1);
    } else if (entry->kind == Kind::Float) {
      out.WriteInt(1);
      out.WriteFloat(entry->value.x);
    } else {
      out.WriteInt(0);
      out.WriteVector4(entry->value);
    }
  }
  out.WriteInt(T::FLAG_MATERIAL_END_TOKEN);
}

void WriteSkeleton(KerrowStream& out, const std::vector<const Transform*>& bones) {
  out.WriteInt(T::FLAG_VERSION_TOKEN);
  out.WriteInt(2);
  out.WriteInt(T::FLAG_JOINT_DATA_TOKEN);
  out.WriteInt(int32_t(bones.size()));
  for (const Transform* bone : bones) {
    // A parent is given by its place in this list, so the order of the bones matters. A bone whose
    // parent is not in the list gets -1.
    const auto parent = std::ranges::find(bones, bone->parent());
    out.WriteString(bone->name());
    out.WriteInt(parent == bones.end() ? -1 : int32_t(parent - bones.begin()));
    out.WriteVector3(bone->localPosition());
    // As if w were 1, so half a turn can only nearly be written. Files may hold it with a w of 1e-24.
    const Quat turn = bone->localRotation();
    // A quarter turn about y has y and w both near 0.7071 and is written as (0, 1, 0). A negative
    // w does no harm, as a quaternion and its negative are the same turn.
    out.WriteVector3(Vec3(turn.x, turn.y, turn.z) / (std::abs(turn.w) < 1e-6f ? 1e-6f : turn.w));
    out.WriteVector3(bone->localScale());
  }
  out.WriteInt(T::FLAG_JOINT_END_TOKEN);
}

void WriteClip(KerrowStream& out, const AnimationClip& clip) {
  AnimationClipData data;
  data._name = clip.name();
  data._frameRate = clip.frameRate;
  data._legacy = clip.legacy;
  data._wrapMode = int32_t(clip.wrapMode);
  // Only WrapMode::Loop sets this; any other mode is told by _wrapMode alone.
  data._isLooping = clip.wrapMode == WrapMode::Loop;
  for (const BoundCurve& curve : clip.curves()) {
    AnimationCurveData& to = data._curves.emplace_back();
    to._path = curve.path;
    to._mainName = curve.className;
    to._propertyName = curve.property;
    to._keyFrame = curve.curve.keys();
    to._preWrapMode = int32_t(curve.curve.before);
    to._postWrapMode = int32_t(curve.curve.after);
  }
  // Only warns, and the curves are still written.
  if (!clip.events().empty() || !clip.assetTracks().empty())
    logWarning("left out, as such files can't hold them: the events and assetTracks of " + clip.name());
  data.Save(out);
}

void WriteFonts(KerrowStream& out, const std::vector<FontData>& fonts, const Texture2D& texture) {
  out.WriteInt(T::FLAG_CUSTOMFONT_BEGGIN_TOKETN);
  out.WriteInt(int32_t(fonts.size()));
  for (const FontData& font : fonts) {
    out.WriteString(font.fontName);
    out.WriteInt(font.fontSize);
    out.WriteString(font.texName);
    out.WriteInt(int32_t(font.fontNames.size()));
    for (const std::string& name : font.fontNames) out.WriteString(name);
    out.WriteInt(int32_t(font.vInfo.size()));
    // vName runs parallel to vInfo and must have a name for each character.
    for (size_t i = 0; i < font.vInfo.size(); ++i) {
      const CharacterInfo& c = font.vInfo[i];
      out.WriteString(font.vName[i]);
      out.WriteInt(c.index);
      out.WriteInt(int32_t(c.style));
      // Height and width are derived: x from 1 to 9 and y from -2 to 10 give 12 and 8. The cast
      // drops fractions towards zero, so 7.9 becomes 7 and -0.5 becomes 0.
      for (const float number : {c.advance, c.minX, c.maxY - c.minY, c.maxX - c.minX, c.maxX, c.maxY, c.minX, c.minY})
        out.WriteInt(int32_t(number));
      // True if the two bottom corners differ in v, so the character lies turned in the texture.
      // Only two opposite corners are written below, which alone would not show this.
      out.WriteBool(c.uvBottomRight.y != c.uvBottomLeft.y);
      out.WriteVector2(c.uvBottomLeft);
      out.WriteVector2(c.uvTopRight);
      out.WriteVector4({});
    }
  }
  WriteTexture(out, texture);
  out.WriteInt(T::FLAG_CUSTOMFONT_END_TOKETN);
}

}  // namespace client
