/*
 * Reads a particle system from a binary block and sets up a system, its renderer and its material
 * from it. ParticleSystemData::Load goes through the block section by section; nothing in it names
 * a field, so the order and the conditions of the reads are the format itself. Faults are thrown
 * by the readers, caught in Load, logged and turned into false. Templates use Instantiate,
 * MakeMaterial and, once textures are there, SetTexture as separate steps; ParticleLoader::Load
 * does them all in one go on a system that already exists.
 */
#include "resources/templates/ParticleSystemData.h"

#include "core/LDebug.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "platform/base/number.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/loaders/NeededResources.h"

namespace client {

namespace {

size_t ReadCount(KerrowStream& in, uint32_t itemSize) {
  const int32_t count = in.ReadShort();
  // Checked before the caller makes room for the items, so a wrong count can't ask for memory that
  // the block could never fill. Ten curve keys of 26 bytes need 260 bytes: with 259 left it
  // throws, with exactly 260 it passes.
  if (count < 0 || uint32_t(count) * itemSize > in.GetRest()) throw OutOfRanceError();
  return size_t(count);
}

Curve ReadKeys(KerrowStream& in) {
  // 26 bytes a key: four floats for the tangents and weights, a short, and two floats for time and
  // value. The number must change along with the reads below.
  std::vector<CurveKey> keys(ReadCount(in, 26));
  for (CurveKey& key : keys) {
    for (float* part : {&key.inTangent, &key.outTangent, &key.inWeight, &key.outWeight}) *part = in.ReadFloat();
    key.weightedMode = in.ReadShort();
    key.time = in.ReadFloat();
    key.value = in.ReadFloat();
  }
  Curve curve(std::move(keys));
  curve.after = CurveWrap(in.ReadShort());
  curve.before = CurveWrap(in.ReadShort());
  return curve;
}

MinMaxCurve ReadCurve(KerrowStream& in) {
  MinMaxCurve curve;
  curve.mode = MinMaxCurve::Mode(in.ReadShort());
  switch (curve.mode) {
    case MinMaxCurve::Mode::Constant:
      curve.constantMin = curve.constantMax = in.ReadFloat();
      break;
    case MinMaxCurve::Mode::TwoConstants:
      // Max comes first here and with two curves, but second with two colours or two gradients.
      // Read the other way round, the range would be swapped without an error.
      curve.constantMax = in.ReadFloat();
      curve.constantMin = in.ReadFloat();
      break;
    case MinMaxCurve::Mode::Curve:
    case MinMaxCurve::Mode::TwoCurves:
      curve.multiplier = in.ReadFloat();
      curve.curveMax = ReadKeys(in);
      if (curve.mode == MinMaxCurve::Mode::TwoCurves) curve.curveMin = ReadKeys(in);
      break;
  }
  return curve;
}

Gradient ReadGradient(KerrowStream& in) {
  const auto mode = in.ReadBool() ? Gradient::Mode::Fixed : Gradient::Mode::Blend;
  std::vector<AlphaKey> alphas(ReadCount(in, 8));
  for (AlphaKey& key : alphas) {
    key.time = in.ReadFloat();
    key.alpha = in.ReadFloat();
  }
  std::vector<ColorKey> colors(ReadCount(in, 16));
  for (ColorKey& key : colors) {
    key.time = in.ReadFloat();
    const Vec3 c = in.ReadVector3();
    // The file gives no opacity with a colour; it stands in the alpha keys, which come first in
    // the block.
    key.color = {c.r, c.g, c.b, 0};
  }
  return Gradient(std::move(colors), std::move(alphas), mode);
}

MinMaxGradient ReadColor(KerrowStream& in) {
  using Mode = MinMaxGradient::Mode;
  MinMaxGradient color;
  color.mode = Mode(in.ReadShort());
  switch (color.mode) {
    case Mode::Color:
      color.colorMin = color.colorMax = in.ReadCorvaColor();
      break;
    case Mode::TwoColors:
      color.colorMin = in.ReadCorvaColor();
      color.colorMax = in.ReadCorvaColor();
      break;
    case Mode::TwoGradients:
      // Two gradients lie in the file as min, then max: this reads the first and falls through for
      // the second. The modes with one gradient fill gradientMax alone.
      color.gradientMin = ReadGradient(in);
      [[fallthrough]];
    case Mode::Gradient:
    case Mode::RandomColor:
      color.gradientMax = ReadGradient(in);
      break;
  }
  return color;
}

// Three curves, or one for the axis that stands for all.
AxisCurves ReadAxes(KerrowStream& in, MinMaxCurve AxisCurves::* single) {
  AxisCurves axes;
  axes.separate = in.ReadBool();
  if (!axes.separate)
    axes.*single = ReadCurve(in);
  else
    for (MinMaxCurve* curve : {&axes.x, &axes.y, &axes.z}) *curve = ReadCurve(in);
  return axes;
}

void ReadMain(KerrowStream& in, MainModule& main) {
  main.duration = in.ReadFloat();
  main.loop = in.ReadBool();
  main.prewarm = in.ReadBool();
  for (MinMaxCurve* curve : {&main.startDelay, &main.startLifetime, &main.startSpeed}) *curve = ReadCurve(in);
  main.startSize = ReadAxes(in, &AxisCurves::x);
  // A lone rotation is kept in z, whereas a lone size goes to x. Nothing in the block would show a
  // wrong axis, so the two calls must stay different.
  main.startRotation = ReadAxes(in, &AxisCurves::z);
  main.startColor = ReadColor(in);
  main.gravityModifier = ReadCurve(in);
  main.simulationSpace = ParticleSpace(in.ReadShort());
  main.simulationSpeed = in.ReadFloat();
  main.useUnscaledTime = in.ReadBool();
  main.scalingMode = ParticleScaling(in.ReadShort());
  main.playOnAwake = in.ReadBool();
  main.emitterVelocityMode = EmitterVelocity(in.ReadShort());
  main.maxParticles = in.ReadShort();
  main.useAutoRandomSeed = in.ReadBool();
}

void ReadEmission(KerrowStream& in, EmissionModule& emission) {
  emission.rateOverTime = ReadCurve(in);
  emission.rateOverDistance = ReadCurve(in);
  int32_t left = in.ReadShort();
  // When the block has no bursts, those already there stay, which matters when ParticleLoader
  // begins with a copy of the live system. The loop also ends with the data, so a count that is
  // too large can't go on adding bursts past it.
  if (left > 0) emission.bursts.clear();
  for (; left > 0 && in.GetRest() > 0; --left) {
    Burst& burst = emission.bursts.emplace_back();
    burst.time = in.ReadFloat();
    burst.minCount = in.ReadShort();
    burst.maxCount = in.ReadShort();
    burst.cycleCount = in.ReadInt();
    burst.repeatInterval = in.ReadFloat();
  }
}

// What else a file may say, and nobody draws.
struct RefusedShape : BadData {
  explicit RefusedShape(int32_t kind) : BadData("particles can't come out of the shape " + toText(kind)), kind(kind) {}
  bool isMesh() const { return kind == 6 || kind == 13 || kind == 14; }
  int32_t kind;
};

void ReportInTemplate(const RefusedShape& shape) {
  const int32_t kind = shape.kind;
  if (shape.isMesh()) return LDebug::Error("ParticleSystemData.LoadEmitShape 目前不支持 Mesh 类型！");
  switch (kind) {
    case 17:
      LDebug::Warning("ParticleSystemData.LoadEmitShape， 粒子发射器目前不支持 Donut 形状，请检查！");
      break;
    case 1:
    case 3:
    case 7:
    case 9:
    case 11:
      LDebug::Warning(
          "ParticleSystemData.LoadEmitShape， 使用了 "
          "Corva2017 已经废弃px的类型，请检查效果是否符合px预期，并重新保存Prefab！",
          kind);
      break;
    default:
      LDebug::Warning("ParticleSystemData.LoadEmitShape Undef Type，请检查效果px是否符合预期，并重新保存Prefab！",
                      kind);
  }
}

// "root/child/object"
std::string GetPSPath(const ParticleSystem& particles) { return particles.transform().path().substr(1); }

void ReportOn(const std::string& path, const RefusedShape& shape) {
  if (shape.isMesh()) return LDebug::Error(path, "，ParticleLoader.LoadEmitShape 目前不支持 Mesh 类型！");
  LDebug::Warning(path, " ，ParticleLoader.LoadEmitShape Undef Type，请检查效果是否px符合预期，并重新保存Prefab！",
                  shape.kind);
}

void ReadShape(KerrowStream& in, ShapeModule& shape) {
  shape.enabled = in.ReadBool();
  if (!shape.enabled) return;
  // A speed follows in the file for Loop and PingPong and for no other mode; reading it regardless
  // would take the bytes of the field behind it.
  const auto walk = [&](ShapeWalk& mode, MinMaxCurve& speed) {
    mode = ShapeWalk(in.ReadShort());
    if (mode == ShapeWalk::Loop || mode == ShapeWalk::PingPong) speed = ReadCurve(in);
  };
  shape.kind = ShapeKind(in.ReadShort());
  switch (shape.kind) {
    case ShapeKind::Sphere:
    case ShapeKind::Hemisphere:
      shape.radius = in.ReadFloat();
      shape.radiusThickness = in.ReadFloat();
      break;
    case ShapeKind::Cone:
    case ShapeKind::ConeVolume:
    case ShapeKind::Circle: {
      // Cones and circles share one layout, but a circle has no angle and no length. A cone holds
      // angle, radius, arc, length, mode, perhaps a speed, spread and thickness.
      const bool cone = shape.kind != ShapeKind::Circle;
      if (cone) shape.angle = in.ReadFloat();
      shape.radius = in.ReadFloat();
      shape.arc = in.ReadFloat();
      if (cone) shape.length = in.ReadFloat();
      walk(shape.arcMode, shape.arcSpeed);
      shape.arcSpread = in.ReadFloat();
      shape.radiusThickness = in.ReadFloat();
      break;
    }
    case ShapeKind::Edge:
      shape.radius = in.ReadFloat();
      walk(shape.radiusMode, shape.radiusSpeed);
      shape.radiusSpread = in.ReadFloat();
      break;
    case ShapeKind::Box:
    case ShapeKind::BoxShell:
    case ShapeKind::BoxEdge:
      shape.scale = in.ReadVector3();
      break;
    default:
      // How many bytes such a shape takes isn't known here, so nothing behind it could be read in
      // its right place; the whole block is given up.
      throw RefusedShape(int32_t(shape.kind));
  }
  shape.alignToDirection = in.ReadBool();
  shape.randomDirectionAmount = in.ReadFloat();
  shape.sphericalDirectionAmount = in.ReadFloat();
}

void ReadLifetime(KerrowStream& in, ParticleSystemData& particles) {
  VelocityModule& velocity = particles.velocityOverLifetime;
  // Each module begins with its flag, and when that is off, nothing more of it is in the block.
  // The single = stores the flag and tests it in one go.
  if ((velocity.enabled = in.ReadBool())) {
    velocity.space = ParticleSpace(in.ReadShort());
    for (MinMaxCurve* curve : {&velocity.x, &velocity.y, &velocity.z}) *curve = ReadCurve(in);
  }
  LimitVelocityModule& limit = particles.limitVelocityOverLifetime;
  if ((limit.enabled = in.ReadBool())) {
    limit.separateAxes = in.ReadBool();
    limit.limit = ReadCurve(in);
    limit.dampen = in.ReadFloat();
  }
  ColorModule& color = particles.colorOverLifetime;
  if ((color.enabled = in.ReadBool())) color.color = ReadColor(in);
  AxesModule &size = particles.sizeOverLifetime, &turn = particles.rotationOverLifetime;
  if ((size.enabled = in.ReadBool())) size.curves = ReadAxes(in, &AxisCurves::x);
  if ((turn.enabled = in.ReadBool())) turn.curves = ReadAxes(in, &AxisCurves::z);

  TextureSheetModule& sheet = particles.textureSheet;
  if (!(sheet.enabled = in.ReadBool())) return;
  sheet.tilesX = in.ReadInt();
  sheet.tilesY = in.ReadInt();
  sheet.kind = SheetKind(in.ReadOneByte());
  if (sheet.kind == SheetKind::SingleRow) {
    sheet.randomRow = in.ReadBool();
    if (!sheet.randomRow) sheet.rowIndex = in.ReadOneByte();
  }
  sheet.frameOverTime = ReadCurve(in);
  sheet.startFrame = ReadCurve(in);
  sheet.cycleCount = in.ReadInt();
  sheet.flipU = in.ReadFloat();
  sheet.flipV = in.ReadFloat();
}

void ReadRenderer(KerrowStream& in, ParticleSystemData& data) {
  // With the renderer off none of its fields follow, but the material's still do; Load calls
  // ReadMaterial in either case.
  if (!(data.rendererEnable = in.ReadBool())) return;
  using Mode = ParticleRenderMode;
  const Mode mode = data.renderMode = Mode(in.ReadShort());
  if (mode == Mode::Mesh) {
    data.meshName = in.ReadString();
    data.shootModelResID = in.ReadInt();
  } else if (mode != Mode::None) {
    data.sizes = in.ReadVector3();
  }
  // What a mode doesn't hold stays empty, and Instantiate then leaves the renderer's own value
  // alone. A stretched system reads sizes, then stretch, then the sort mode, and its alignment
  // stays empty.
  if (mode == Mode::Mesh || mode == Mode::Billboard) data.renderAlignment = ParticleAlignment(in.ReadShort());
  if (mode == Mode::Stretched) data.stretch = in.ReadVector3();
  data.sortMode = ParticleSort(in.ReadShort());
  data.sortingFudge = in.ReadFloat();
  data.pivot = in.ReadVector3();
}

void ReadMaterial(KerrowStream& in, ParticleSystemData& data) {
  data.matName = in.ReadString();
  data.shaderName = in.ReadString();
  data.shaderid = in.ReadInt();
  if ((data.bUseTexture = in.ReadBool())) {
    data.texName = in.ReadString();
    data.texResID = in.ReadInt();
    data.mainTextureOffset = in.ReadVector2();
    data.mainTextureScale = in.ReadVector2();
  }
  data.matBaseColor = in.ReadCorvaColor();
  data.matMutiplier = in.ReadFloat();
}

}  // namespace

// On failure the fields read so far are already overwritten, so the data mustn't be used after
// false. ParticleLoader loses nothing by that, as it reads into a local copy.
bool ParticleSystemData::Load(KerrowStream& stream, const ParticleSystem* meantFor) {
  try {
    ReadMain(stream, main);
    ReadEmission(stream, emission);
    ReadShape(stream, shape);
    ReadLifetime(stream, *this);
    ReadRenderer(stream, *this);
    ReadMaterial(stream, *this);
    // Most readers above don't ask whether a value was still there; this one test at the end finds
    // a block that ran out.
    if (stream.Overrun()) throw BadData("the data of a particle system are cut short");
    if (!meantFor) FindShader();  // a missing one is told at once, and again when it is needed
    return true;
  } catch (const RefusedShape& shape) {
    meantFor ? ReportOn(GetPSPath(*meantFor), shape) : ReportInTemplate(shape);
  } catch (const Error& e) {
    LDebug::Error(e.what());
  }
  return false;
}

ParticleRenderer& ParticleSystemData::Instantiate(ParticleSystem& particles, int32_t builtIn,
                                                  const std::function<Mesh*(int32_t)>& getMesh) const {
  static_cast<ParticleModules&>(particles) = *this;

  auto& renderer = particles.object().findOrAdd<ParticleRenderer>();
  renderer.setEnabled(rendererEnable);
  // A renderer that is off gets no mode and no mesh here, but both callers still give it a
  // material.
  if (!rendererEnable) return renderer;
  renderer.renderMode = renderMode;
  renderer.alignment = renderAlignment.value_or(renderer.alignment);
  if (sizes) {
    renderer.normalDirection = sizes->x;
    renderer.minParticleSize = sizes->y;
    renderer.maxParticleSize = sizes->z;
  }
  if (stretch) {
    renderer.cameraVelocityScale = stretch->x;
    renderer.lengthScale = stretch->y;
    renderer.velocityScale = stretch->z;
  }
  renderer.sortMode = sortMode;
  renderer.fudge = sortingFudge;
  renderer.pivot = pivot;
  if (renderMode != ParticleRenderMode::Mesh) return renderer;
  // builtIn is the number that means a primitive, found by name. In a template it is -1: number -1
  // takes the primitive called meshName, and number 12 goes to getMesh. ParticleLoader passes 0
  // and leaves getMesh empty when the resource is missing, so number 12 then ends in the first
  // error.
  if (shootModelResID != builtIn && getMesh)
    renderer.mesh = getMesh(shootModelResID);
  else if (shootModelResID != builtIn)
    LDebug::Error(GetPSPath(particles) + " ，ParticleLoader.Load Invalid ShootModelResource，meshName = " + meshName +
                  "， id = " + toText(shootModelResID));
  else if (const eMeshType type = MeshType::NameToType(meshName); type != eMeshType::eNormalMesh)
    renderer.mesh = PrimitiveFactory::GetPrimitive(type);
  else
    LDebug::Error(GetPSPath(particles) + " ，ParticleLoader.Load Invalid，meshName = " + meshName);
  return renderer;
}

Shader* ParticleSystemData::FindShader() const {
  Shader* shader = ShaderManager::Inst()->GetShader(shaderid);
  if (!shader)
    LDebug::Error("ParticleLoader.LoadMaterial Shader = null , " + matName + " , " + shaderName + " , " +
                  toText(shaderid));
  return shader;
}

Material* ParticleSystemData::MakeMaterial() const {
  auto* material = create<Material>(FindShader());
  material->setName(matName);
  if (bUseTexture) {
    material->setTextureOffset("_MainTex", mainTextureOffset);
    material->setTextureScale("_MainTex", mainTextureScale);
  }
  material->setColor("_TintColor", matBaseColor);
  material->setFloat("_MMultiplier", matMutiplier);
  return material;
}

void ParticleSystemData::SetTexture(Material& material, const NeededResources& needed) const {
  if (!bUseTexture) return;
  if (needed.Get(texResID)) return material.setMainTexture(needed.Share<Texture>(texResID));
  LDebug::Error("ParticleLoader.LoadMaterial Invalid TextureResource " + texName + ", id = " + toText(texResID));
}

bool ParticleLoader::Load(ParticleSystem& particles, KerrowStream& stream, const NeededResources& needed) {
  ParticleSystemData data;
  static_cast<ParticleModules&>(data) = particles;  // what the block leaves out stays
  if (!data.Load(stream, &particles)) return false;
  SceneObject& object = particles.object();
  // Remembers the object's own flag, so that one which was asleep before isn't woken at the end.
  const bool active = object.active();
  object.setActive(false);  // so that it begins anew
  std::function<Mesh*(int32_t)> getMesh;
  // The lambda holds a reference to needed, so it mustn't outlive this call; Instantiate uses it
  // at once and doesn't keep it.
  if (needed.Get(data.shootModelResID)) getMesh = [&](int32_t id) { return needed.Share<Mesh>(id); };
  ParticleRenderer& renderer = data.Instantiate(particles, 0, getMesh);
  Material* material = data.MakeMaterial();
  data.SetTexture(*material, needed);
  // The texture must be on the material before this: the renderer gets a material of its own, and
  // the one made here is destroyed right after.
  renderer.setMaterial(*material);
  destroy(material);
  object.setActive(active);
  return true;
}

}  // namespace client
