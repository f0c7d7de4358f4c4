// Flat dolls of five parts, a stripe each, from the body at the bottom to the shoes at the top: the doll itself is
// orange, and there are suits in other colours.
#pragma once

#include "components/GameObjectOption.h"
#include "components/PlayerEffectControl.h"
#include "objects/equipment/EquipData.h"
#include "objects/equipment/EquipmentCombineManager.h"
#include "platform/base/number.h"
#include "scene/Classes.h"
#include "tests/objects/object_world.h"

namespace client {

// The constructor builds small suits as scene objects, writes them to files and fills the tables
// that lead to them, so figures load the way they do in the game. Tests ask for a figure by its
// row with request or make, dress it, and read the result from the drawn picture with seen or
// expectSoon. Files and tables have to be there before the first figure is asked for. Figures are
// deleted with remove, after which their reference must not be used.
class SuitWorld : public ObjectWorld {
 protected:
  // Resources. The last doll has four parts; the stranger's bone is none of the dolls'.
  enum : int32_t { kDoll = 2000, kBlue, kGreen, kShoeless, kStranger, kBroken, kSparkle };
  // Rows of the display table.
  enum : int32_t { kPlain = 1, kInBlue, kFourParts };
  using enum eBoneName;
  static constexpr const char* kFlow = "varnel/specific/fx/player_flow_light_phone";

  static void SetUpTestSuite() {
    ObjectWorld::SetUpTestSuite();
    registerSceneClasses();
  }

  SuitWorld() : ObjectWorld(Empty()) {
    managers.RegSingleton(&merges);
    addSuit(kDoll, {1, 0.4f, 0, 1});
    addSuit(kBlue, {0, 0, 1, 1});
    addSuit(kGreen, {0, 1, 0, 1});
    addSuit(kShoeless, {1, 0.4f, 0, 1}, 4);
    addSuit(kStranger, {0, 1, 0, 1}, 5, "tail");
    addSuit(kSparkle, {0, 1, 0, 1}, 5, "spine", eResType::eEffect);
    addFile(kBroken, eResType::eModel, ByteView("no model").copy(), "", 1);
    loadTable();
    // The names by which ChangeEquipment finds a resource. "broken" leads to a file that holds no
    // model, and "lost" to an id for which no file is added.
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string",
              {"blue,2001,", "green,2002,", "stranger,2004,", "broken,2005,", "sparkle,2006,", "lost,4711,"});
    addRow(kPlain, kDoll);
    addRow(kFourParts, kShoeless);
    DISPLAYCONFIG& row = addRow(kInBlue, kDoll);
    // Pieces are given by name and by id, and the two must agree: "blue" is 2001 in the table
    // above, and kBlue is kDoll + 1.
    row._strBody = row._strHelmet = "blue";
    row._idxBody = row._idxHelmet = kBlue;

    setResolution(240, 240, false);
    camera = &addCamera();
    camera->depth = 100;  // over the game's own
    // Shows 6 units on 240 pixels, so a stripe is 40 pixels high. Around y 2.5 that covers -0.5 to
    // 5.5, which holds all five stripes, and figures from x -2 to 2 fit in as well.
    camera->orthographicSize = 3;
    camera->transform().setPosition({0, 2.5f, -10});
  }
  ~SuitWorld() override {
    // merges is a member, so it has to leave the managers before it is destroyed.
    managers.UnRegSingleton(&merges);
    GlobalConfig::s_UseCombineEquipment = false;
  }

  // Returns at once, usually before the model is there; make waits for it.
  DisplayObjectVx& request(int32_t row, float x = 0) {
    return display(addDisplay({x, 0}, [&](DisplayObjectInfo& info) { info._displayID = row; }));
  }
  DisplayObjectVx& make(int32_t row, float x = 0) {
    DisplayObjectVx& made = request(row, x);
    runUntilDisplaysAreThere();
    return made;
  }
  void remove(DisplayObjectVx& one) {
    objects.DeleteDisplayObject(one.GetDisplayHandle());
    // Deletion is queued, so this waits until the queue is empty.
    EXPECT_TRUE(runUntil([&] { return objects.DestroyQueueNums() == 0; }));
  }

  // The stripes of the doll that stands there, by the first letters of their colours; w is white.
  std::string seen(float x = 0, bool save = false) {
    const Picture picture = Pictures::drawFrame();
    if (save) Pictures::expectPixels(picture, {});
    std::string stripes;
    for (int part = 0; part < 5; ++part) {
      // The middle of each stripe, away from its edges.
      const Vec3 at = camera->worldToScreen({x, float(part) + 0.5f, 0});
      const Color32 c = Pictures::pixel(picture, int(at.x), int(at.y));
      // Red counts 4, green 2 and blue 1, each if above 200. Orange has a green of 0.4, about 102,
      // so it gives 4 and 'o'; white gives 7 and 'w', and the dark background 0 and '.'.
      const int bright = (c.r > 200) * 4 + (c.g > 200) * 2 + (c.b > 200);
      stripes += ".bg?o??w"[bright];
    }
    return stripes;
  }
  void expectSoon(const std::string& stripes, float x = 0) {
    for (int i = 0; i < 400 && seen(x) != stripes; ++i) {
      run(2);
      // Gives worker threads real time, which running frames alone may not. After 400 tries the
      // check below fails with the stripes last seen.
      sleepFor(0.001);
    }
    EXPECT_EQ(seen(x, true), stripes);
  }
  // The names of the nodes that are drawn.
  static std::string drawn(const DisplayObjectVx& one) {
    std::string names;
    // The figure's node must be there already.
    for (const Renderer* renderer : one.node()->getAllInChildren<Renderer>())
      names += (names.empty() ? "" : " ") + renderer->name();
    return names;
  }
  static constexpr const char* kAllParts = "mod_chest mod_helmet mod_glove mod_leg mod_shoes";
  int errorsWith(const std::string& text) const {
    return int(std::ranges::count_if(errors, [&](const std::string& one) { return one.find(text) != one.npos; }));
  }

  // The stripes `from` to before `to`, on the second of the two bones.
  static SceneObject& stripes(SceneObject& root, const std::string& name, int from, int to, Material* cloth) {
    // Takes the first child of the root as the hips and its first child as the second bone, so the
    // bones must be added before any stripe.
    Transform& hips = root.transform().child(0);
    Mesh& mesh = *create<Mesh>();
    mesh.setName(name);
    mesh.setPositions({{-0.5f, from, 0}, {0.5f, from, 0}, {-0.5f, to, 0}, {0.5f, to, 0}});
    mesh.setUVs(0, std::vector<Vec2>{{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    mesh.setBoneWeights(std::vector(4, BoneWeight{{1, 0}, {1, 0}}));
    // The second bone stands at height 1, and its bind pose takes that off again. At rest the
    // vertices are thus drawn where they were written.
    mesh.setBindPoses({Mat4(1), translation({0, -1, 0})});
    // Each triangle is there in both windings, so the stripes can be seen from either side.
    mesh.setTriangles(std::array{0, 2, 1, 1, 2, 3, 0, 1, 2, 1, 3, 2});
    mesh.setNormals({{-1, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {1, 0, 0}});
    auto& skin = child(root, name).add<SkinnedMeshRenderer>();
    skin.setSharedMesh(&mesh);
    skin.setSharedMaterial(cloth);
    skin.rootBone = &hips;
    skin.setBones({&hips, &hips.child(0)});
    return skin.object();
  }
  static SceneObject& suit(const Color& color, int parts = 5, const char* bone = "spine") {
    SceneObject& root = *SceneObject::make("suit");
    root.setActive(false);
    child(child(child(root, "bip001"), bone, {0, 1, 0}), "v_ride_link");
    Material* cloth = material("cloth", kFlow, paint("cloth", [&](Vec2) { return color; }), Color::white());
    // Only the blue suit has its own tiling, and its chest also carries a PlayerEffectControl.
    if (color.b == 1) {
      cloth->setVector("_Tiling", {7, 7, 0, 0});
      stripes(root, "mod_chest", 0, 1, cloth).add<PlayerEffectControl>().Color1 = color;
    }
    // Starts at 1 for the blue suit, whose chest is already made, and at 0 for the others. With
    // four parts it ends before the shoes.
    for (int i = color.b == 1; i < parts; ++i)
      stripes(root, std::string(BoneName::GetBoneName(ePart_body + i)), i, i + 1, cloth);
    stripes(root, "combine_render", 0, parts, cloth).setActive(false);
    return root;
  }

  EquipmentCombineManager merges;
  Ref<Camera> camera;

 private:
  void addSuit(int32_t id, const Color& color, int parts = 5, const char* bone = "spine",
               eResType type = eResType::eModel) {
    SceneObject& root = suit(color, parts, bone);
    addFile(id, type, WriteTemplate(root, TemplateForm::Combined, [](const Object&) { return -1; }), "", 1);
    // The suit is only needed until it is written; figures get theirs from the file.
    destroyNow(&root);
  }
  DISPLAYCONFIG& addRow(int32_t id, int32_t resource) {
    const auto row = std::make_shared<DISPLAYCONFIG>();
    row->_uID = id;
    row->_uResID = resource;
    row->UpdateBoundingBox();
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
    // The constructor goes on filling in the row through this reference, so the table has to keep
    // the row alive.
    return *row;
  }
};

}  // namespace client
