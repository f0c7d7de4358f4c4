// Displays to look at: a round puppet that bends, another to ride on, and a sword, a shield and dust to hang on them.
#pragma once

#include "components/GameObjectOption.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/ShadowFeature.h"
#include "platform/base/number.h"
#include "scene/Classes.h"
#include "tests/objects/object_world.h"

namespace client {

// Makes a small world of displays whose models, clips and table rows are all built in code, so
// that a test can ask for one by its row number. The constructor writes the models and clips as
// files, then fills the tables that tie them together: a display row names a resource, and that
// resource's own row names its four clips. request() hands back a display at once, make() runs
// frames until it can be seen, and attach() hangs a further resource on it and waits in the same
// way. Tables and files refer to each other by plain numbers, so these must be changed together.
class DisplayWorld : public ObjectWorld {
 protected:
  // Resources; kBroken has a damaged file.
  enum : int32_t { kPuppet = 2000, kHorse, kSword, kShield, kDust, kBroken, kClips = 2010 };
  // Rows of the display table.
  enum : int32_t { kPlain = 1, kArmed, kMount, kWithTree, kWithPoints, kWithBrokenPart, kEgg };
  // Animations beside kStand and kRun; they take half a second and a whole one.
  static constexpr int32_t kStrike = 3, kFall = 4;

  // The base goes first, then the scene classes are registered. Being static, this runs once
  // before the first test of a suite, and so before the constructor builds its first model.
  static void SetUpTestSuite() {
    ObjectWorld::SetUpTestSuite();
    registerSceneClasses();
  }

  DisplayWorld() : ObjectWorld(Empty()) {
    addModels();
    loadTable();

    // The numbers here are those of the clips in addModels(): strike is 3 and fall is 4. The flag
    // is 1 for the two that loop and 0 for the two that play once.
    fill(eAllCSV::eAnimation, "int,string,bool", {"1,stand,1", "2,run,1", "3,strike,0", "4,fall,0"});
    fill(eAllCSV::eObjectAnimationResID, "int,string,string,int,int,int,int",
         {"2000,puppet,0,2011,2012,2013,2014", "2001,horse,0,2011,2012,2013,2014"});
    // These rows give names to resources by number: the sword is 2000 + 2, the shield 2003 and the
    // dust 2004. Putting a new entry into the middle of the resource enum would shift them.
    fill(eAllCSV::eFeatureInfo, "string,int,string", {"sword,2002,", "shield,2003,", "dust,2004,"});
    // The leading 5 is the value of kWithPoints, so the points belong to that row alone. It must
    // follow if the rows are renumbered.
    fill(eAllCSV::eVirtualPoint, "int,string,string,string,string,string,string", {"5,0,0,0_0_2_0_0_0_3,0,0,0"});
    addRow(kPlain, kPuppet);
    addRow(kArmed, kPuppet).MakeShow(eBoneName::eWeapon_r, "0_0_0#1_1_1#0_0_-40|AID2002");
    addRow(kMount, kHorse)._nAnimTree = 1;
    addRow(kWithTree, kPuppet)._nAnimTree = 1;
    addRow(kWithPoints, kPuppet);
    addRow(kEgg, kDust);
    // Two parts that can't be had: 2005 is kBroken, whose file holds no model, and 4711 is a
    // number for which no file is added.
    addRow(kWithBrokenPart, kPuppet).MakeShow(eBoneName::eBack, "AID2005|AID4711");
  }
  // Both are static and outlive the world. Left as they are, the events and the shadow's direction
  // of one test would reach the next.
  ~DisplayWorld() override {
    AnimationEventResouce::Clear();
    ShadowFeature::s_panelShadowDirection = {};
  }

  // The display exists as soon as this returns, but its model may not. Tests use this instead of
  // make() when they want to give orders before the model is there.
  DisplayObjectVx& request(int32_t row, Vec2 at = {}) {
    DisplayObjectInfo* info = DisplayObjectInfo::Take();
    info->_displayID = row;
    info->_vPos = at;
    return *objects.GetDisplayObject(objects.CreateDisplayObject(info, 0, {}, {}, {}, {}));
  }
  // Once it has appeared.
  DisplayObjectVx& make(int32_t row, Vec2 at = {}) {
    DisplayObjectVx& display = request(row, at);
    EXPECT_TRUE(runUntil([&] { return display.IsCreated() && display.visibility().IsVisibleAndShow(); })) << row;
    return display;
  }
  // Once it hangs there.
  AttachInfo& attach(DisplayObjectVx& display, eBoneName bone, int32_t resource) {
    // The entry is in the list of its bone as soon as AttachByInfo() has accepted it, which is why
    // back() can fetch it before its model has loaded. The frames that follow only wait for the
    // model.
    EXPECT_TRUE(display.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(bone, resource, false, 0)));
    AttachInfo& part = *partsOf(display, bone).back();
    EXPECT_TRUE(runUntil([&] { return part.IsAttached(); }));
    return part;
  }
  // This is the list itself and not a copy, in the order of hanging: attach() relies on the newest
  // being last.
  static const AttachFeature::Parts& partsOf(DisplayObjectVx& display, eBoneName bone) {
    return display.feature<AttachFeature>().GetBoneAttachInfo(bone);
  }
  // No node and no renderer both count as not drawn. The search takes in inactive children too, so
  // the last condition is what tells a hidden one from a visible one. Only the first renderer
  // found is judged.
  static bool isDrawn(const SceneObject* node) {
    const Renderer* renderer = node ? node->getInChildren<Renderer>(true) : nullptr;
    return renderer && renderer->enabled() && renderer->object().activeInHierarchy();
  }
  // Runs on after the deletion so that its consequences can be seen. Don't use the display after
  // this.
  void remove(DisplayObjectVx& display) {
    objects.DeleteDisplayObject(display.GetDisplayHandle());
    run();
  }

  // The row is returned after it has gone into the table, so callers can still set a tree or parts
  // on it. The reference outlives the local pointer and is good only as long as the table holds
  // the row. The box is worked out from its string here, so a caller who changes the string must
  // update it again.
  DISPLAYCONFIG& addRow(int32_t id, int32_t resource) {
    const auto row = std::make_shared<DISPLAYCONFIG>();
    row->_uID = id;
    row->_uResID = resource;
    row->_bNeedShadow = true;
    row->_strBoundingBox = "-0.5_0_-0.5_0.5_2_0.5_-0.5_0_-0.5_0.5_2_0.5";
    row->UpdateBoundingBox();
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
    return *row;
  }

  // A box of one colour, around that point.
  static SceneObject& box(const std::string& name, Vec3 center, Vec3 size, const Color& color) {
    // The size goes to the child and not to the root, so that the root keeps a scale of one. The
    // sword's centre at 0.6 with a height of 1.2 makes it reach from 0 to 1.2, with its lower end
    // at the point where it hangs.
    SceneObject& root = *SceneObject::make(name);
    SceneObject& shape = child(root, "shape", center);
    shape.transform().setLocalScale(size);
    shape.add<MeshFilter>().setSharedMesh(PrimitiveFactory::CreateCubeMesh());
    shape.add<MeshRenderer>().setSharedMaterial(material("paint", kSolid, nullptr, color));
    return root;
  }

 private:
  void fill(eAllCSV id, const std::string& types, const std::vector<std::string>& rows) {
    fillTable(*tables.GetOrCreateCsv(id), types, rows);
  }

  // A round body, which a suit may replace, two units high, with a hand at its side and a saddle on top.
  SceneObject& puppet(const Color& color) const {
    // Nine rings of twelve points give 108 points, and the eight bands between them 192 triangles.
    constexpr int kAround = 12, kRings = 9;
    SceneObject& root = *SceneObject::make("puppet");
    // Four bones in a chain, each half a unit above the last: 0, 0.5, 1 and 1.5. A pose undoes the
    // height of its bone, so the third has -1, and the mesh keeps its shape while nothing bends.
    std::vector<Ref<Transform>> skeleton{&child(root, "bip001").transform()};
    std::vector<Mat4> poses{Mat4(1)};
    const float length = 2 / float(kBones);
    for (int i = 1; i < kBones; ++i) {
      skeleton.push_back(&child(skeleton.back()->object(), "bone", {0, length, 0}).transform());
      poses.push_back(translation({0, -length * float(i), 0}));
    }
    // Hand and saddle hang on the lowest bone, which the clips don't turn, so they stay in place
    // while the body bends.
    child(skeleton[0]->object(), "v_weapon_r", {0.5f, 1, 0});
    child(skeleton[0]->object(), "v_ride_link", {0, 2, 0});

    std::vector<Vec3> positions;
    std::vector<BoneWeight> weights;
    std::vector<int32_t> triangles;
    for (int ring = 0; ring < kRings; ++ring)
      for (int i = 0; i < kAround; ++i) {
        const float up = float(ring) / (kRings - 1), angle = float(i) * 6.2832f / kAround;
        // The lower limit keeps the root from failing: 3.1416 is a little more than pi, so the
        // sine at the top ring is just below zero. It also leaves the ends a tiny radius instead
        // of none.
        const float radius = 0.4f * std::sqrt(std::max(std::sin(up * 3.1416f), 0.001f));
        positions.push_back({radius * std::cos(angle), 2 * up, radius * std::sin(angle)});
        // Each point follows one bone with full weight. At a quarter of the height that is bone 1;
        // at the very top the product is 4, which min() brings back to 3, the last one.
        weights.push_back({{std::min(int(up * float(kBones)), kBones - 1), 0}, {1, 0}});
        // The remainder joins the last point of a ring to its first: after 11 comes 0. The top
        // ring has no ring above it and starts no triangles.
        const int a = ring * kAround + i, b = ring * kAround + (i + 1) % kAround;
        if (ring + 1 < kRings) triangles.insert(triangles.end(), {a, a + kAround, b, b, a + kAround, b + kAround});
      }
    Mesh& mesh = *create<Mesh>();
    mesh.setName("body");
    mesh.setPositions(positions);
    mesh.setBoneWeights(weights);
    mesh.setBindPoses(poses);
    mesh.setTriangles(triangles);
    mesh.recalculateNormals();
    auto& skin = child(root, "mod_chest").add<SkinnedMeshRenderer>();
    skin.setSharedMesh(&mesh);
    skin.setSharedMaterial(material("cloth", kSolid, nullptr, color));
    skin.rootBone = skeleton[0];
    skin.setBones(skeleton);
    skin.setLocalBounds({{0, 1, 0}, {2, 2, 2}});
    root.add<Animation>();
    return root;
  }

  void addModel(int32_t id, eResType type, SceneObject& root) {
    // The model is stored inactive, and the original is destroyed once its bytes are written, so
    // root must not be used after this call.
    root.setActive(false);
    addFile(id, type, WriteTemplate(root, TemplateForm::Combined, [](const Object&) { return -1; }), "", 1);
    destroyNow(&root);
  }

  // It bends by that many degrees.
  void addClip(int32_t animation, const char* name, float seconds, float bend) {
    AnimationClip& clip = *create<AnimationClip>();
    clip.setName(name);
    clip.wrapMode = animation <= kRun ? WrapMode::Loop : WrapMode::Once;
    std::string path = "bip001";
    // The path grows by one bone in each round and must match the names that puppet() gives. Three
    // joints turn by a quarter of the bend each: for run's 40 degrees that is 10 apiece.
    for (int i = 1; i < kBones; ++i)
      clip.bind(path += "/bone", "Transform", "localEuler.z", Curve::line(0, 0, seconds, bend / float(kBones)));
    KerrowStream file;
    WriteClip(file, clip);
    // The file's number is 2010 plus the animation, so strike is 2013, as the table in the
    // constructor says. The last value holds the animation in its top byte and the length in
    // milliseconds below: 3 and 500 for strike.
    addFile(kClips + animation, eResType::eAnim, UtilCompress::CompressInZlib(file.PopBuffer()), "",
            animation << 24 | int32_t(seconds * 1000));
  }

  void addModels() {
    addModel(kPuppet, eResType::eModel, puppet({1, 0.4f, 0, 1}));
    addModel(kHorse, eResType::eModel, puppet({0.4f, 0.2f, 0.6f, 1}));
    addModel(kSword, eResType::eModel, box("sword", {0, 0.6f, 0}, {0.2f, 1.2f, 0.2f}, {0, 1, 1, 1}));
    addModel(kShield, eResType::eModel, box("shield", {}, {0.6f, 0.6f, 0.1f}, {0, 1, 0, 1}));
    addModel(kDust, eResType::eEffect, box("dust", {}, Vec3(0.3f), Color::white()));
    addFile(kBroken, eResType::eModel, ByteView("no model").copy(), "", 1);
    addClip(kStand, "stand", 1, 0);
    addClip(kRun, "run", 1, 40);
    addClip(kStrike, "strike", 0.5f, -60);
    addClip(kFall, "fall", 1, 120);
  }

  static constexpr int kBones = 4;
};

}  // namespace client
