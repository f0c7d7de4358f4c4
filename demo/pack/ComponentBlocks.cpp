/*
 * Turns components into the byte blocks of a template file. WriteBlock finds the writer by the
 * component's class and returns the bytes with a token and a flag, or nothing for a class without
 * a block. The data carries no field names, so the order of the writes, and the modes, flags and
 * counts that decide what follows, are the format: a reader has to take the same branches. The
 * particle writers are built from the overloads of Write for curves, gradients and axes.
 * WriteScript stands apart: it names its fields and gives each a token for its kind.
 */
#include "demo/pack/ComponentBlocks.h"

#include "components/animation/AnimationClipData.h"
#include "components/behaviours/ChainBehaviour.h"
#include "components/behaviours/LinkStrips.h"
#include "components/behaviours/TrailBehaviour.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "platform/base/log.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "render/BillBoardBehaviour.h"
#include "resources/loaders/ResourceToken.h"

namespace client {

using T = ResourceToken;

namespace {

// Particles

void Write(KerrowStream& out, const Curve& curve) {
  // The count goes first, since nothing marks the end of the keys.
  out.WriteShortByInt(int32_t(curve.keys().size()));
  for (const CurveKey& key : curve.keys()) {
    // Tangents and weights go ahead of the time and value, unlike the order in which CurveKey
    // itself is filled (time, value, in, out).
    for (const float part : {key.inTangent, key.outTangent, key.inWeight, key.outWeight}) out.WriteFloat(part);
    out.WriteShortByInt(key.weightedMode);
    out.WriteFloat(key.time);
    out.WriteFloat(key.value);
  }
  // The enum for after precedes the one for before; both are sent as numbers, so renumbering them
  // changes the files.
  out.WriteShortByInt(int32_t(curve.after));
  out.WriteShortByInt(int32_t(curve.before));
}

// The mode decides what follows: Constant has one number, TwoConstants the larger and then the
// smaller, Curve a multiplier and a curve, TwoCurves a multiplier and both curves. So TwoConstants
// from 1 to 3 is written as the mode, 3, 1.
void Write(KerrowStream& out, const MinMaxCurve& curve) {
  using Mode = MinMaxCurve::Mode;
  out.WriteShortByInt(int32_t(curve.mode));
  if (curve.mode == Mode::Constant || curve.mode == Mode::TwoConstants) out.WriteFloat(curve.constantMax);
  if (curve.mode == Mode::TwoConstants) out.WriteFloat(curve.constantMin);
  if (curve.mode == Mode::Curve || curve.mode == Mode::TwoCurves) {
    // One multiplier stands for both curves, so it is written once, ahead of them.
    out.WriteFloat(curve.multiplier);
    Write(out, curve.curveMax);
  }
  if (curve.mode == Mode::TwoCurves) Write(out, curve.curveMin);
}

// Alphas and colours are separate lists with their own counts and times, so neither needs as many
// keys as the other.
void Write(KerrowStream& out, const Gradient& gradient) {
  out.WriteBool(gradient.mode == Gradient::Mode::Fixed);
  out.WriteShortByInt(int32_t(gradient.alphas().size()));
  for (const AlphaKey& key : gradient.alphas()) {
    out.WriteFloat(key.time);
    out.WriteFloat(key.alpha);
  }
  out.WriteShortByInt(int32_t(gradient.colors().size()));
  for (const ColorKey& key : gradient.colors()) {
    out.WriteFloat(key.time);
    // Three parts only: the alpha of a colour key is dropped here, because the alpha keys above
    // carry it.
    out.WriteVector3({key.color.r, key.color.g, key.color.b});
  }
}

// The minimum goes before the maximum here, the other way round than for curves. A mode that is
// neither a colour nor a pair of gradients falls through to the last line and writes gradientMax
// alone.
void Write(KerrowStream& out, const MinMaxGradient& color) {
  using Mode = MinMaxGradient::Mode;
  out.WriteShortByInt(int32_t(color.mode));
  if (color.mode == Mode::TwoColors) out.WriteCorvaColor(color.colorMin);
  if (color.mode == Mode::TwoColors || color.mode == Mode::Color) return out.WriteCorvaColor(color.colorMax);
  if (color.mode == Mode::TwoGradients) Write(out, color.gradientMin);
  Write(out, color.gradientMax);
}

// When the axes aren't separate, the flag is followed by one curve, and the caller says which:
// WriteParticles passes x for sizes and z for rotations.
void Write(KerrowStream& out, const AxisCurves& axes, const MinMaxCurve& single) {
  out.WriteBool(axes.separate);
  if (!axes.separate) return Write(out, single);
  for (const MinMaxCurve* curve : {&axes.x, &axes.y, &axes.z}) Write(out, *curve);
}

void WriteShape(KerrowStream& out, const ShapeModule& shape) {
  out.WriteBool(shape.enabled);
  // A shape that is off takes up its flag and nothing more.
  if (!shape.enabled) return;
  // How emission moves along an arc or an edge. The speed is there only for Loop and PingPong,
  // while the spread follows in each mode.
  const auto walk = [&](ShapeWalk mode, const MinMaxCurve& speed, float spread) {
    out.WriteShortByInt(int32_t(mode));
    if (mode == ShapeWalk::Loop || mode == ShapeWalk::PingPong) Write(out, speed);
    out.WriteFloat(spread);
  };
  out.WriteShortByInt(int32_t(shape.kind));
  switch (shape.kind) {
    case ShapeKind::Sphere:
    case ShapeKind::Hemisphere:
      out.WriteFloat(shape.radius);
      out.WriteFloat(shape.radiusThickness);
      break;
    case ShapeKind::Cone:
    case ShapeKind::ConeVolume:
    case ShapeKind::Circle:
      // A circle shares the cones' branch, but has neither angle nor length; these two tests must
      // stay alike, or the numbers after them shift.
      if (shape.kind != ShapeKind::Circle) out.WriteFloat(shape.angle);
      out.WriteFloat(shape.radius);
      out.WriteFloat(shape.arc);
      if (shape.kind != ShapeKind::Circle) out.WriteFloat(shape.length);
      walk(shape.arcMode, shape.arcSpeed, shape.arcSpread);
      out.WriteFloat(shape.radiusThickness);
      break;
    case ShapeKind::Edge:
      out.WriteFloat(shape.radius);
      walk(shape.radiusMode, shape.radiusSpeed, shape.radiusSpread);
      break;
    // What has no case above is described by its scale alone. WriteParticleRenderer warns when a
    // kind that isn't a box has a scale that gets lost.
    default:
      out.WriteVector3(shape.scale);
  }
  out.WriteBool(shape.alignToDirection);
  out.WriteFloat(shape.randomDirectionAmount);
  out.WriteFloat(shape.sphericalDirectionAmount);
}

// Writes the main module, the emission and the shape, then the modules over lifetime and the
// texture sheet. From the shape on, each module starts with a flag, and its values follow only
// when it is on.
void WriteParticles(KerrowStream& out, const ParticleSystem& particles) {
  const MainModule& main = particles.main;
  out.WriteFloat(main.duration);
  out.WriteBool(main.loop);
  out.WriteBool(main.prewarm);
  for (const MinMaxCurve* curve : {&main.startDelay, &main.startLifetime, &main.startSpeed}) Write(out, *curve);
  // The second curve is what a reader gets when the axes aren't separate: x for the size and, in
  // the next line, z for the rotation.
  Write(out, main.startSize, main.startSize.x);
  Write(out, main.startRotation, main.startRotation.z);
  Write(out, main.startColor);
  Write(out, main.gravityModifier);
  out.WriteShortByInt(int32_t(main.simulationSpace));
  out.WriteFloat(main.simulationSpeed);
  out.WriteBool(main.useUnscaledTime);
  out.WriteShortByInt(int32_t(main.scalingMode));
  out.WriteBool(main.playOnAwake);
  out.WriteShortByInt(int32_t(main.emitterVelocityMode));
  // Capped at the largest signed 16-bit number, so 100000 becomes 32767 instead of wrapping to
  // something else.
  out.WriteShortByInt(std::min(main.maxParticles, 32767));
  out.WriteBool(main.useAutoRandomSeed);

  Write(out, particles.emission.rateOverTime);
  Write(out, particles.emission.rateOverDistance);
  out.WriteShortByInt(int32_t(particles.emission.bursts.size()));
  for (const Burst& burst : particles.emission.bursts) {
    out.WriteFloat(burst.time);
    out.WriteShortByInt(burst.minCount);
    out.WriteShortByInt(burst.maxCount);
    // The cycles take a full int, unlike the two counts before them.
    out.WriteInt(burst.cycleCount);
    out.WriteFloat(burst.repeatInterval);
  }
  WriteShape(out, particles.shape);

  const VelocityModule& velocity = particles.velocityOverLifetime;
  out.WriteBool(velocity.enabled);
  if (velocity.enabled) {
    out.WriteShortByInt(int32_t(velocity.space));
    for (const MinMaxCurve* curve : {&velocity.x, &velocity.y, &velocity.z}) Write(out, *curve);
  }
  const LimitVelocityModule& limit = particles.limitVelocityOverLifetime;
  out.WriteBool(limit.enabled);
  if (limit.enabled) {
    out.WriteBool(limit.separateAxes);
    Write(out, limit.limit);
    out.WriteFloat(limit.dampen);
  }
  out.WriteBool(particles.colorOverLifetime.enabled);
  if (particles.colorOverLifetime.enabled) Write(out, particles.colorOverLifetime.color);
  const AxesModule &size = particles.sizeOverLifetime, &turn = particles.rotationOverLifetime;
  out.WriteBool(size.enabled);
  // The same fallbacks as at the start: x for the size, z for the turn.
  if (size.enabled) Write(out, size.curves, size.curves.x);
  out.WriteBool(turn.enabled);
  if (turn.enabled) Write(out, turn.curves, turn.curves.z);

  const TextureSheetModule& sheet = particles.textureSheet;
  out.WriteBool(sheet.enabled);
  // Leaving early works because the sheet comes last. Whatever is added after it would be missing
  // for particles without a sheet.
  if (!sheet.enabled) return;
  out.WriteInt(sheet.tilesX);
  out.WriteInt(sheet.tilesY);
  out.WriteOneByteByInt(int32_t(sheet.kind));
  if (sheet.kind == SheetKind::SingleRow) {
    out.WriteBool(sheet.randomRow);
    // The row is written only when it isn't picked at random; the flag before it tells which.
    if (!sheet.randomRow) out.WriteOneByteByInt(sheet.rowIndex);
  }
  Write(out, sheet.frameOverTime);
  Write(out, sheet.startFrame);
  out.WriteInt(sheet.cycleCount);
  out.WriteFloat(sheet.flipU);
  out.WriteFloat(sheet.flipV);
}

void WriteParticleRenderer(KerrowStream& out, const ParticleRenderer& renderer, const NumberOf& resources,
                           const NumberOf& meshes) {
  using Mode = ParticleRenderMode;
  // A renderer that is off leaves out its mode, sizes and sorting, but its material is still
  // written below.
  out.WriteBool(renderer.enabled());
  if (renderer.enabled()) {
    out.WriteShortByInt(int32_t(renderer.renderMode));
    if (renderer.renderMode == Mode::Mesh) {
      // Built-in shapes go by their name and need no number, so they get -1. A mesh of the
      // template's own gets its place in the template.
      const int32_t shape = ShapeOf(renderer.mesh.get());
      out.WriteString(MeshType::TypeToName(shape));
      out.WriteInt(shape == eMeshType::eNormalMesh ? meshes(*renderer.mesh) : -1);
      out.WriteShortByInt(int32_t(renderer.alignment));
    } else if (renderer.renderMode != Mode::None) {
      // Billboards and stretched particles come through here first, and their own values follow
      // below. None writes nothing before the sort mode.
      for (const float number : {renderer.normalDirection, renderer.minParticleSize, renderer.maxParticleSize})
        out.WriteFloat(number);
    }
    // A billboard's alignment comes after the three numbers above, whereas a mesh has its
    // alignment right after its shape.
    if (renderer.renderMode == Mode::Billboard) out.WriteShortByInt(int32_t(renderer.alignment));
    if (renderer.renderMode == Mode::Stretched)
      for (const float number : {renderer.cameraVelocityScale, renderer.lengthScale, renderer.velocityScale})
        out.WriteFloat(number);
    out.WriteShortByInt(int32_t(renderer.sortMode));
    out.WriteFloat(renderer.fudge);
    out.WriteVector3(renderer.pivot);
  }
  // The material's name and shader are written without a flag, so a missing material can't be
  // expressed and has to stop the export.
  if (!renderer.sharedMaterial()) throw Error("the particles of " + renderer.name() + " have no material");
  const Material& material = *renderer.sharedMaterial();
  const Texture* texture = material.mainTexture();
  out.WriteString(material.name());
  out.WriteString(material.shader().name());
  out.WriteInt(ShaderManager::Inst()->GetShaderIdByName(material.shader().name()));
  // The texture's name, number, offset and scale follow only when this flag is true.
  out.WriteBool(texture);
  if (texture) {
    out.WriteString(texture->name());
    out.WriteInt(resources(*texture));
    out.WriteVector2(material.getTextureOffset(propertyId("_MainTex")));
    out.WriteVector2(material.getTextureScale(propertyId("_MainTex")));
  }
  out.WriteCorvaColor(material.getColor("_TintColor"));
  out.WriteFloat(material.getFloat("_MMultiplier"));

  // From here on nothing is written: the rest only tells the user what gets lost, and the export
  // goes on.
  const auto leftOut = [&](const std::string& what) {
    logWarning("left out, as such files can't hold it: " + what + " of the particles of " + renderer.name());
  };
  // Looks for properties of the material that the lines above didn't write. Those that the shader
  // doesn't have, or that equal the shader's own value, make no difference; one with a texture is
  // reported whatever its value.
  for (const PropertySet::Entry& entry : material.values.entries()) {
    const ShaderProperty* own = material.shader().property(entry.id);
    if (!own || (!entry.texture && entry.value == own->value)) continue;  // nothing is seen of it
    const std::string& name = propertyName(entry.id);
    // These four are the ones written above; _MainTex_ST holds the offset and scale of _MainTex. A
    // property that gets written one day has to be added here, or the warning would be wrong.
    if (name != "_MainTex" && name != "_MainTex_ST" && name != "_TintColor" && name != "_MMultiplier") leftOut(name);
  }
  if (material.renderQueue() != material.shader().renderQueue()) leftOut("the material's queue");
  const ShapeModule& shape = renderer.object().get<ParticleSystem>()->shape;
  // Depends on the order of ShapeKind: whatever comes from BoxShell on counts as a box. WriteShape
  // writes the scale of such kinds, so only the others can lose one.
  const bool isBox = shape.kind == ShapeKind::Box || shape.kind >= ShapeKind::BoxShell;
  if (shape.enabled && !isBox && shape.scale != Vec3(1.0f)) leftOut("the shape's scale");
}

// Others

void WriteCamera(KerrowStream& out, const Camera& camera) {
  out.WriteBool(camera.enabled());
  out.WriteInt(camera.cameraType);
  out.WriteFloat(camera.aspect());
  out.WriteFloat(camera.farPlane);
  out.WriteFloat(camera.nearPlane);
  out.WriteBool(camera.hdr);
  out.WriteBool(camera.msaa);
  out.WriteInt(int32_t(camera.clearMode));
  // The background is there only when the camera clears to a colour.
  if (camera.clearMode == ClearMode::Color) out.WriteCorvaColor(camera.background);
  out.WriteFloat(camera.depth);
  out.WriteBool(camera.orthographic);
  // One number with two meanings: the flag just before it tells whether it is the orthographic
  // size or the field of view.
  out.WriteFloat(camera.orthographic ? camera.orthographicSize : camera.fieldOfView);
  out.WriteRect(camera.pixelRect());
  out.WriteRect(camera.viewport());
  out.WriteInt(int32_t(camera.cullingMask));
}

// Has a layout of its own instead of that of Write for a Gradient: full ints as counts, each value
// before its time, and colours written whole.
void WriteTrail(KerrowStream& out, const TrailBase& trail) {
  out.WriteInt(int32_t(trail.colors.alphas().size()));
  for (const AlphaKey& key : trail.colors.alphas()) {
    out.WriteFloat(key.alpha);
    out.WriteFloat(key.time);
  }
  out.WriteInt(int32_t(trail.colors.colors().size()));
  for (const ColorKey& key : trail.colors.colors()) {
    out.WriteCorvaColor(key.color);
    out.WriteFloat(key.time);
  }
  out.WriteInt(0);
  // The width goes through AnimationCurveData, so its Save decides the layout and not Write for a
  // Curve. Only the keys are handed over.
  AnimationCurveData width;
  width._keyFrame = trail.width.keys();
  width.Save(out);
}

// Lists that each carry their own entries; the three lists of ranges must keep their order, as
// nothing in the data tells them apart.
void WriteBolt(KerrowStream& out, const LightingBoltBehaviour& bolt) {
  out.WriteArrayInt(bolt.segementNum);
  out.WriteArrayFloat(bolt.uvSpeed);
  out.WriteArrayFloat(bolt.height);
  for (const auto* ranges : {&bolt.randomCenterPos, &bolt.randomWidth, &bolt.randomRotate}) out.WriteArrayVec2(*ranges);
  out.WriteArrayFloat(bolt.randomY);
  out.WriteArrayFloat(bolt.randomXZ);
}

// Starts like a bolt, but its height is a list of ranges and joins the other ranges, and there are
// no lists for Y and XZ.
void WriteLink(KerrowStream& out, const LinkTargetBehaviour& link) {
  out.WriteArrayInt(link.segementNum);
  out.WriteArrayFloat(link.uvSpeed);
  for (const auto* ranges : {&link.randomHeight, &link.randomCenterPos, &link.randomWidth, &link.randomRotate})
    out.WriteArrayVec2(*ranges);
}

void WriteChain(KerrowStream& out, const ChainBehaviour& chain, const NumberOf& resources) {
  // The number of materials comes first, but the materials themselves come last, after the width
  // and the time.
  out.WriteInt(int32_t(chain.mMaterial.size()));
  out.WriteFloat(chain.mWidth);
  out.WriteFloat(chain.mLinkTime);
  // An empty place is written as -1 and not skipped, so that the count above stays right and the
  // later materials keep their places.
  for (const Ref<Material>& material : chain.mMaterial) out.WriteInt(material ? resources(*material) : -1);
}

// The tokens of a value and of a list of such; 0 for what can't be written.
std::pair<int32_t, int32_t> TokensOf(Value::Kind kind) {
  switch (kind) {
    case Value::Kind::Bool:
      return {T::FLAG_GAMEOBJECT_CUSTOM_BOOL_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_BOOL_ARRAY_TOKEN};
    case Value::Kind::Int32:
      return {T::FLAG_GAMEOBJECT_CUSTOM_INT_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_INT_ARRAY_TOKEN};
    case Value::Kind::Float:
      return {T::FLAG_GAMEOBJECT_CUSTOM_FLOAT_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_FLOAT_ARRAY_TOKEN};
    case Value::Kind::Double:
      return {T::FLAG_GAMEOBJECT_CUSTOM_DOUBLE_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_DOUBLE_ARRAY_TOKEN};
    case Value::Kind::Text:
      return {T::FLAG_GAMEOBJECT_CUSTOM_STRING_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_STRING_ARRAY_TOKEN};
    case Value::Kind::Vec2:
      return {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR2_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR2_ARRAY_TOKEN};
    case Value::Kind::Vec3:
      return {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR3_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR3_ARRAY_TOKEN};
    case Value::Kind::Vec4:
      return {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR4_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR4_ARRAY_TOKEN};
    case Value::Kind::Color:
      return {T::FLAG_GAMEOBJECT_CUSTOM_COLOR_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_COLOR_ARRAY_TOKEN};
    // An empty pair is two zeros, and WriteScript leaves out a field whose first token is 0. A
    // kind that gets tokens here needs a line in Write for a Value as well, or its token would be
    // followed by no data.
    default:
      return {};
  }
}

// Writes the bare value: its kind isn't repeated here, since WriteScript has put the token before
// it, once for a whole list. A kind without a line here writes nothing.
void Write(KerrowStream& out, const Value& value) {
  if (auto* v = value.as<bool>()) out.WriteBool(*v);
  if (auto* v = value.as<int32_t>()) out.WriteInt(*v);
  if (auto* v = value.as<float>()) out.WriteFloat(*v);
  if (auto* v = value.as<double>()) out.WriteDouble(*v);
  if (auto* v = value.as<std::string>()) out.WriteString(*v);
  if (auto* v = value.as<Vec2>()) out.WriteVector2(*v);
  if (auto* v = value.as<Vec3>()) out.WriteVector3(*v);
  if (auto* v = value.as<Vec4>()) out.WriteVector4(*v);
  if (auto* v = value.as<Color>()) out.WriteCorvaColor(*v);
}

// 2D skeletons

void WriteFigure(KerrowStream& out, const SkeletonAnimation& figure, const NumberOf& resources) {
  if (!figure.data) throw Error("the skeleton of " + figure.name() + " has no data");
  const SkeletonData& data = *figure.data;
  // What is measured is the length of the atlas text, which is written as a string further down:
  // 32767 is the most that gets through.
  if (data.atlas.size() > INT16_MAX) throw Error("the atlas of " + figure.name() + " has too many regions");
  out.WriteBool(true);
  // The skeleton may be stored as bytes or as text; the bytes win when there are both.
  out.WriteBytes(KerrowStream(data.bytes.empty() ? ByteView(data.text).copy() : data.bytes));
  out.WriteInt(0);
  out.WriteBool(figure.loop);
  out.WriteFloat(figure.timeScale);
  out.WriteString(figure.initialSkinName);
  out.WriteBool(figure.initialFlipX);
  out.WriteBool(figure.initialFlipY);
  out.WriteInt(int32_t(figure.separatorSlotNames.size()));
  for (const std::string& slot : figure.separatorSlotNames) out.WriteString(slot);
  out.WriteInt(int32_t(figure.zSpacing));
  // These flags are told apart by their places alone, so a new one can't go in between. The last
  // one comes from the figure and not from its switches.
  const SkeletonSwitches& s = figure.switches;
  for (const bool on :
       {s.useClipping, s.immutableTriangles, s.pmaVertexColors, s.clearStateOnDisable, s.tintBlack, s.singleSubmesh,
        s.addNormals, s.calculateTangents, s.logErrors, s.disableRenderingOnOverride, figure.valid})
    out.WriteBool(on);
  out.WriteInt(figure.order);
  out.WriteFloat(data.scale);
  out.WriteFloat(data.defaultMix);
  out.WriteString(data.atlas);
  // The material is optional here, unlike that of particles: -1 says that there is none.
  out.WriteInt(data.material ? resources(*data.material) : -1);
}

void WriteJoint(KerrowStream& out, const SkeletonUtilityBone& bone) {
  out.WriteString(bone.boneName);
  out.WriteInt(bone.mode);
  for (const bool on : {bone.position, bone.rotation, bone.scale, bone.zPosition}) out.WriteBool(on);
  out.WriteFloat(1);
  out.WriteInt(0);
}

}  // namespace

// Compares addresses, so only the shared primitive itself is recognised; a copy of the cube counts
// as a mesh of the template's own. The loop needs the enum to run without gaps from the cube to
// the quad.
int32_t ShapeOf(const Mesh* mesh) {
  for (int32_t shape = eMeshType::ePrimitiveCube; shape <= eMeshType::ePrimitiveQuad; ++shape)
    if (PrimitiveFactory::GetPrimitive(shape) == mesh) return shape;
  return eMeshType::eNormalMesh;
}

void WriteScript(KerrowStream& out, const Component& script) {
  out.WriteString(script.classInfo().name());
  out.WriteString(script.name());
  out.WriteBool(script.enabled());
  // The fields go into a stream of their own because their count comes before them and is known
  // only after the loop.
  KerrowStream fields;
  int32_t count = 0;
  for (const Field* field : script.classInfo().fields()) {
    // The cast gives the field the address of the Object part of the script, from which it finds
    // its value.
    const Value value = field->type->box(field->in(static_cast<const Object*>(&script)));
    // An empty list has no element to take a kind from, so it is treated by the kind of the value
    // as a whole.
    const bool isList = !value.list().empty();
    // The first element decides the token for the entire list, so the elements have to be of one
    // kind.
    const auto [single, list] = TokensOf(isList ? value.list()[0].kind() : value.kind());
    // Skipped before it is counted, so the count matches the fields that are written.
    if (!single) continue;
    ++count;
    fields.WriteString(field->name);
    fields.WriteInt(isList ? list : single);
    if (!isList) {
      Write(fields, value);
      continue;
    }
    // A list has its length after the token; a single value follows its token directly.
    fields.WriteInt(int32_t(value.list().size()));
    for (const Value& element : value.list()) Write(fields, element);
  }
  out.WriteInt(count);
  out.CopyTo(fields);
}

// Tests the classes one after another, and the first that fits decides. The flag in the result is
// false for engine components and true for the behaviours, which are both a script and a block.
std::optional<ComponentBlock> WriteBlock(Component& component, const NumberOf& resources, const NumberOf& meshes) {
  KerrowStream out;
  if (auto* particles = as<ParticleSystem>(&component)) {
    WriteParticles(out, *particles);
    // The renderer has no block of its own; its data follows directly after that of the particles.
    WriteParticleRenderer(out, particles->renderer(), resources, meshes);
    return ComponentBlock{T::FLAG_GAMEOBJECT_PARTICLE_TOKEN, false, std::move(out)};
  }
  if (auto* camera = as<Camera>(&component)) {
    WriteCamera(out, *camera);
    return ComponentBlock{T::FLAG_GAMEOBJECT_UI_CAMERA_TOKEN, false, std::move(out)};
  }
  if (auto* figure = as<SkeletonAnimation>(&component)) {
    WriteFigure(out, *figure, resources);
    return ComponentBlock{T::FLAG_GAMEOBJECT_TENDRA_SKELETON_ANIMATION_TOKEN, false, std::move(out)};
  }
  // There is nothing to store, so the block is empty and its token alone says that the component
  // is there.
  if (component.is<SkeletonUtility>())
    return ComponentBlock{T::FLAG_GAMEOBJECT_TENDRA_SKELETON_UTILITY_TOKEN, false, std::move(out)};
  if (auto* bone = as<SkeletonUtilityBone>(&component)) {
    WriteJoint(out, *bone);
    return ComponentBlock{T::FLAG_GAMEOBJECT_TENDRA_SKELETON_UTILITY_BONE_TOKEN, false, std::move(out)};
  }
  if (auto* board = as<BillBoardBehaviour>(&component)) {
    out.WriteInt(board->m_uRotAxis);
    return ComponentBlock{T::FLAG_GAMEOBJECT_BILLBOARD_TOKEN, true, std::move(out)};
  }
  if (auto* chain = as<ChainBehaviour>(&component)) {
    WriteChain(out, *chain, resources);
    return ComponentBlock{T::FLAG_GAMEOBJECT_CHAINBEHAVIOUR_TOKEN, true, std::move(out)};
  }
  // Trails, bolts and links are reached only as kinds of EffectMaterilBehaviour. Their blocks
  // share a beginning, the material's number, and then differ by class.
  const auto* effect = as<EffectMaterilBehaviour>(&component);
  if (!effect) return std::nullopt;
  // Stands for the plain effect, whose block is the material alone; the classes below replace it
  // with their own.
  int32_t token = T::FLAG_GAMEOBJECT_EFFECT_MATERIL_TOKEN;
  out.WriteInt(effect->material ? resources(*effect->material) : -1);
  if (auto* trail = as<TrailBase>(&component)) {
    // A trail that is no TrailBehaviour is taken for a smoke trail, so a further kind of TrailBase
    // needs a test here.
    token = component.is<TrailBehaviour>() ? T::FLAG_GAMEOBJECT_TRAILBEHAVIOUR_TOKEN
                                           : T::FLAG_GAMEOBJECT_SMOKETRAILBEHAVIOUR_TOKEN;
    WriteTrail(out, *trail);
  } else if (auto* bolt = as<LightingBoltBehaviour>(&component)) {
    token = T::FLAG_GAMEOBJECT_LIGHTBOLTBEHAVIOUR_TOKEN;
    WriteBolt(out, *bolt);
  } else if (auto* link = as<LinkTargetBehaviour>(&component)) {
    token = T::FLAG_GAMEOBJECT_LINKTARGETBEHAVIOUR_TOKEN;
    WriteLink(out, *link);
  }
  return ComponentBlock{token, true, std::move(out)};
}

}  // namespace client
