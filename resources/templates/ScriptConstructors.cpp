/*
 * Turns the binary blocks of a template into live components on a scene node. A token picks a
 * constructor from one of two tables, the caller gives it the block and the needed resources, and
 * Instantiate then runs the Make of that class. Make reads the fields in the order in which they
 * are stored; nothing in the stream names them, so a value without a use is still read to keep the
 * position right. Plain components are put on the node directly, while effects first get their
 * script from reflectData and then fill it from the block.
 */
#include "resources/templates/ScriptConstructors.h"

#include "components/animation/AnimationDataParseUtil.h"
#include "components/behaviours/ChainBehaviour.h"
#include "components/behaviours/LinkStrips.h"
#include "components/behaviours/TrailBehaviour.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/object/scene_object.h"
#include "render/BillBoardBehaviour.h"
#include "resources/templates/ParticleSystemConstructor.h"
#include "resources/ui/UIScriptConstructor.h"

namespace client {

// Keeps the address and no copy; a later call replaces the earlier set.
bool IOutterConstructor::LoadRelativeResource(const NeededResources& resources) {
  m_dResourcesNeeded = &resources;
  return true;
}

// Before LoadRelativeResource has run this gives one shared empty set, so callers such as
// NeededMaterial need no null check.
const NeededResources& IOutterConstructor::Needed() const {
  static const NeededResources none;
  return m_dResourcesNeeded ? *m_dResourcesNeeded : none;
}

Component* IOutterConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  // The member has given up its block after this, so a further Instantiate needs a new LoadData
  // first.
  KerrowStream data = std::move(m_data);  // it isn't needed again
  Component* made = Make(node, data);
  // One check after all the reads spares every Make from testing for the end of the block. The
  // component is already on the node when this throws.
  if (data.Overrun()) throw BadData("the data of a component of " + node.name() + " are cut short");
  return made;
}

// Each failed lookup creates a new material from the substitute shader, so two missing ids give
// two separate materials. The error names the id, which is the trace of a template whose resources
// are incomplete.
Material* IOutterConstructor::NeededMaterial(int32_t id, std::string_view substitute) {
  if (auto* material = Needed().Share<Material>(id)) return material;
  LDebug::Error("Fail to get related resource :" + toText(id));
  return Own(create<Material>(Shader::find(substitute)));
}

namespace {

class AnimatorConstructor final : public IOutterConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    constexpr uint32_t kSmallestClip = 21;
    auto& animation = node.add<Animation>();
    data.ReadInt();   // means nothing
    data.ReadBool();  // neither do these: whether it is switched on, and how fast it is
    data.ReadFloat();
    // Any number but 0 selects ByRenderers.
    animation.culling = data.ReadInt() ? AnimationCulling::ByRenderers : AnimationCulling::Always;
    for (int32_t left = data.ReadCount(kSmallestClip); left > 0; --left) {
      AnimationClip* clip = Own(AnimationDataParseUtil::LoadAnimationToClipByStream(data));
      clip->legacy = true;
      animation.addClip(*clip);
      // Only the first clip passes this test and becomes the default; with a count of 0 the
      // animation has no clips from here.
      if (!animation.defaultClip()) animation.setDefaultClip(clip);
    }
    return &animation;
  }
  eGOOComponent GooCompType() const override { return eGOOComponent::eAnimation; }
};

// Fills a camera field by field. The order is that of the block, for instance the far plane before
// the near one, so lines can't be swapped for looks.
class ForUICameraConstructor final : public IOutterConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto& camera = node.add<Camera>();
    camera.setEnabled(data.ReadBool());
    camera.cameraType = data.ReadInt();
    data.ReadFloat();  // the screen decides how wide it is
    camera.farPlane = data.ReadFloat();
    camera.nearPlane = data.ReadFloat();
    camera.hdr = data.ReadBool();
    camera.msaa = data.ReadBool();
    camera.clearMode = ClearMode(data.ReadInt());
    // The colour is in the block only for this clear mode. Reading it for another mode would shift
    // every field after it.
    if (camera.clearMode == ClearMode::Color) camera.background = data.ReadCorvaColor();
    camera.depth = data.ReadFloat();
    // The flag has to be known before the next number, which is one float with two meanings: the
    // size of an orthographic camera or else the field of view.
    camera.orthographic = data.ReadBool();
    (camera.orthographic ? camera.orthographicSize : camera.fieldOfView) = data.ReadFloat();
    data.ReadRect();  // in pixels; the share counts
    camera.setViewport(data.ReadRect());
    // The mask is stored as a signed number and the cast keeps its bits: -1 becomes 0xffffffff,
    // which has every bit set.
    camera.cullingMask = uint32_t(data.ReadInt());
    return &camera;
  }
};

// Figures with a 2D skeleton

std::vector<std::string> ReadTexts(KerrowStream& data) {
  // A count and then that many strings; a count of 0 gives an empty list.
  std::vector<std::string> texts(size_t(data.ReadCount(2)));
  for (std::string& text : texts) text = data.ReadString();
  return texts;
}

// Fills a skeleton animation, reusing one that the node already has. The SkeletonData is new for
// each call and gets its scale, mix, atlas and material from later parts of the same block.
class TendraResourceConstructor final : public IOutterConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto& figure = node.findOrAdd<SkeletonAnimation>();
    SkeletonData* skeleton = Own(create<SkeletonData>());
    // The flag tells which form follows. True means a length and that many bytes, copied so that
    // the skeleton doesn't depend on the stream. False means pieces of text, joined in order with
    // nothing between them: "ab" and "cd" become "abcd".
    if (data.ReadBool())
      skeleton->bytes = data.ReadView(uint32_t(data.ReadCount(1))).copy();
    else
      for (const std::string& piece : ReadTexts(data)) skeleton->text += piece;
    ReadTexts(data);  // another form of the atlas
    figure.loop = data.ReadBool();
    figure.timeScale = data.ReadFloat();
    figure.initialSkinName = data.ReadString();
    figure.initialFlipX = data.ReadBool();
    figure.initialFlipY = data.ReadBool();
    figure.separatorSlotNames = ReadTexts(data);
    figure.zSpacing = float(data.ReadInt());
    SkeletonSwitches& s = figure.switches;
    // The order of this list is the order in the block, so a switch may be moved or added only
    // together with the format. The last flag goes to figure.valid, which is set to true below
    // whatever was read.
    for (bool* on : {&s.useClipping, &s.immutableTriangles, &s.pmaVertexColors, &s.clearStateOnDisable, &s.tintBlack,
                     &s.singleSubmesh, &s.addNormals, &s.calculateTangents, &s.logErrors, &s.disableRenderingOnOverride,
                     &figure.valid})
      *on = data.ReadBool();
    figure.order = data.ReadInt();
    skeleton->scale = data.ReadFloat();
    skeleton->defaultMix = data.ReadFloat();
    skeleton->atlas = data.ReadString();
    skeleton->material = NeededMaterial(data.ReadInt(), "varnel/2d/skeleton");
    figure.data = skeleton;
    figure.valid = true;
    // Comes last, when the data, the skin name, the flips and the switches are all in place for
    // it.
    figure.initialize(true);
    return &figure;
  }
};

// Reads nothing from its block: the component being there is all that is needed.
class SkeletonUtilityConstructor final : public IOutterConstructor {
  Component* Make(SceneObject& node, KerrowStream&) override { return &node.findOrAdd<SkeletonUtility>(); }
};

class SkeletonUtilityBoneConstructor final : public IOutterConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto& bone = node.findOrAdd<SkeletonUtilityBone>();
    bone.boneName = data.ReadString();
    bone.mode = data.ReadInt();
    // The four flags are stored in just this order.
    for (bool* on : {&bone.position, &bone.rotation, &bone.scale, &bone.zPosition}) *on = data.ReadBool();
    data.ReadFloat();  // a share and a place that mean nothing
    data.ReadInt();
    // Runs once the stored fields are in; valid is set after it, so its final value doesn't depend
    // on what reset does.
    bone.reset();
    bone.valid = true;
    return &bone;
  }
};

// Effects

constexpr const char* kTrail = "varnel/other/trail_add";

// Makes a script whose block begins with a material id. Used alone it reads no more than that; the
// trail, bolt and link constructors derive from it, call Effect first and go on reading where it
// stopped.
class EffectMaterialConstructor : public ISpecialScriptConstructor {
 protected:
  // The script with its material.
  template <class T>
  T* Effect(SceneObject& node, KerrowStream& data) {
    // When the script is of another class this is null and nothing is read, so a derived Make must
    // return at once instead of reading on.
    T* effect = Script<T>(node);
    if (effect) effect->material = NeededMaterial(data.ReadInt(), kTrail);
    return effect;
  }
  Component* Make(SceneObject& node, KerrowStream& data) override { return Effect<EffectMaterilBehaviour>(node, data); }
};

class BillBoardConstructor final : public ISpecialScriptConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto* board = Script<BillBoardBehaviour>(node);
    // Without a board the block stays unread and the result is null.
    if (board) board->m_uRotAxis = BillBoardAxisType::IntToType(data.ReadInt());
    return board;
  }
};

// Of both kinds.
class TrailBehaviourConstructor final : public EffectMaterialConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto* trail = Effect<TrailBase>(node, data);
    if (!trail) return nullptr;
    // A key is two floats, 8 bytes in all, which is the number passed here. The colour keys below
    // take 20: four floats of colour and one of time.
    std::vector<AlphaKey> alphas(size_t(data.ReadCount(8)));
    for (AlphaKey& key : alphas) {
      key.alpha = data.ReadFloat();
      key.time = data.ReadFloat();
    }
    std::vector<ColorKey> colors(size_t(data.ReadCount(20)));
    for (ColorKey& key : colors) {
      key.color = data.ReadCorvaColor();
      key.time = data.ReadFloat();
    }
    // The alpha keys come first in the block, but Gradient takes the colours first.
    trail->colors = Gradient(std::move(colors), std::move(alphas));
    data.ReadInt();  // means nothing
    AnimationCurveData width;
    width.Read(data);
    trail->width = AnimationDataParseUtil::TransToAnimationCurve(width);
    return trail;
  }
};

// Reads arrays for a bolt after the material. Here the height is a plain float array, whereas
// LinkTargetBehaviourConstructor reads its randomHeight as an array of pairs.
class LightingBoltBehaviourConstructor final : public EffectMaterialConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto* bolt = Effect<LightingBoltBehaviour>(node, data);
    if (!bolt) return nullptr;
    bolt->segementNum = data.ReadArrayInt();
    bolt->uvSpeed = data.ReadArrayFloat();
    bolt->height = data.ReadArrayFloat();
    for (auto* range : {&bolt->randomCenterPos, &bolt->randomWidth, &bolt->randomRotate}) *range = data.ReadArrayVec2();
    bolt->randomY = data.ReadArrayFloat();
    bolt->randomXZ = data.ReadArrayFloat();
    return bolt;
  }
};

class LinkTargetBehaviourConstructor final : public EffectMaterialConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto* link = Effect<LinkTargetBehaviour>(node, data);
    if (!link) return nullptr;
    link->segementNum = data.ReadArrayInt();
    link->uvSpeed = data.ReadArrayFloat();
    // The order of the four fields is the order in the block.
    for (auto* range : {&link->randomHeight, &link->randomCenterPos, &link->randomWidth, &link->randomRotate})
      *range = data.ReadArrayVec2();
    return link;
  }
};

class ChainBehaviourConstructor final : public ISpecialScriptConstructor {
  Component* Make(SceneObject& node, KerrowStream& data) override {
    auto* chain = Script<ChainBehaviour>(node);
    if (!chain) return nullptr;
    chain->mSubChainNum = data.ReadInt();
    chain->mWidth = data.ReadFloat();
    chain->mLinkTime = data.ReadFloat();
    // At most MAX_SUB_CHAIN ids are read, however large the stored number is; 0 or less reads
    // none. mSubChainNum itself keeps the stored number.
    for (int32_t i = 0; i < std::min(chain->mSubChainNum, ChainBehaviour::MAX_SUB_CHAIN); ++i)
      chain->mMaterial.push_back(NeededMaterial(data.ReadInt(), "varnel/other/chain_alpha_uvanim"));
    return chain;
  }
};

// Ties a token to a plain function that creates the constructor, so a table is constant data and
// creates nothing until a row is chosen.
template <class Base>
struct Row {
  int32_t token;
  std::unique_ptr<Base> (*make)();
};
// One such function exists for each pair of types, and its signature fits Row::make. T must derive
// from Base, or the returned pointer doesn't convert.
template <class T, class Base>
std::unique_ptr<Base> make() {
  return std::make_unique<T>();
}
// Searches from the top, so the first row with the token wins. N is deduced from the table, and
// adding a row needs no other change.
template <class Base, size_t N>
std::unique_ptr<Base> find(const Row<Base> (&rows)[N], int32_t token) {
  for (const Row<Base>& row : rows)
    if (row.token == token) return row.make();
  return nullptr;
}

}  // namespace

// An unknown token gives null without a message, unlike in GetSpecialConstructor.
std::unique_ptr<IOutterConstructor> OutterScriptHelper::GetConstructor(int32_t token) {
  using T = ResourceToken;
  using Base = IOutterConstructor;
  static const Row<Base> rows[] = {
      {T::FLAG_GAMEOBJECT_ANIMATOR_TOKEN, make<AnimatorConstructor, Base>},
      {T::FLAG_GAMEOBJECT_PARTICLE_TOKEN, make<ParticleSystemConstructor, Base>},
      {T::FLAG_GAMEOBJECT_UI_SCRIPT_TOKEN, make<UIScriptConstructor, Base>},
      {T::FLAG_GAMEOBJECT_UI_CAMERA_TOKEN, make<ForUICameraConstructor, Base>},
      {T::FLAG_GAMEOBJECT_TENDRA_SKELETON_ANIMATION_TOKEN, make<TendraResourceConstructor, Base>},
      {T::FLAG_GAMEOBJECT_TENDRA_SKELETON_UTILITY_TOKEN, make<SkeletonUtilityConstructor, Base>},
      {T::FLAG_GAMEOBJECT_TENDRA_SKELETON_UTILITY_BONE_TOKEN, make<SkeletonUtilityBoneConstructor, Base>},
  };
  return find(rows, token);
}

// Both trail tokens lead to the same constructor, since their blocks have the same layout.
std::unique_ptr<ISpecialScriptConstructor> OutterScriptHelper::GetSpecialConstructor(int32_t token) {
  using T = ResourceToken;
  using Base = ISpecialScriptConstructor;
  static const Row<Base> rows[] = {
      {T::FLAG_GAMEOBJECT_EFFECT_MATERIL_TOKEN, make<EffectMaterialConstructor, Base>},
      {T::FLAG_GAMEOBJECT_BILLBOARD_TOKEN, make<BillBoardConstructor, Base>},
      {T::FLAG_GAMEOBJECT_TRAILBEHAVIOUR_TOKEN, make<TrailBehaviourConstructor, Base>},
      {T::FLAG_GAMEOBJECT_SMOKETRAILBEHAVIOUR_TOKEN, make<TrailBehaviourConstructor, Base>},
      {T::FLAG_GAMEOBJECT_LIGHTBOLTBEHAVIOUR_TOKEN, make<LightingBoltBehaviourConstructor, Base>},
      {T::FLAG_GAMEOBJECT_LINKTARGETBEHAVIOUR_TOKEN, make<LinkTargetBehaviourConstructor, Base>},
      {T::FLAG_GAMEOBJECT_CHAINBEHAVIOUR_TOKEN, make<ChainBehaviourConstructor, Base>},
  };
  if (auto made = find(rows, token)) return made;
  LDebug::Error("Unkonw Token" + toText(token));
  return nullptr;
}

}  // namespace client
