// The figures of the 2D games, with the demo's sheets and skeleton.
#pragma once

#include "demo/pack/types/Types.h"
#include "objects/flat/DisplayObjectPelq.h"
#include "objects/flat/SpriteObject2D.h"
#include "platform/assets/bundle.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "resources/types/TokenResources.h"
#include "tests/objects/object_world.h"

namespace client {

// Builds small 2D worlds whose figures tests can request, draw and look into. The game type is
// switched first, then the general object world comes up, then a table of two animations and a
// camera, and last a derived world adds its rows and packed files and loads its table. Tests ask
// for a figure by the id of its row, and the row leads to the files by its resource id. The game
// type is static, so it is put back when the world ends.
template <int32_t type>
struct GameType {
  const int32_t before = std::exchange(GlobalConfig::s_GameType, type);
  ~GameType() { GlobalConfig::s_GameType = before; }
};

// GameType is the first base, so the type is set before ObjectWorld is built and put back after
// ObjectWorld has ended. With the bases swapped, the objects would start under the former type.
template <int32_t type>
class FlatWorld : GameType<type>, public ObjectWorld {
 protected:
  static constexpr int32_t kOther = 2003, kSecond = 8;

  FlatWorld() : ObjectWorld(Empty()) {
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eAnimation), "int,string,bool", {"1,stand,1", "2,run,1"});
    setResolution(256, 256, false);
    Camera& camera = addCamera();
    camera.depth = 100;
    camera.orthographicSize = 2;  // 64 pixels a unit
    camera.background = {0, 0, 1, 1};
  }
  // Callers go on filling the row when it is already in the table. The local pointer ends here, so
  // the reference lives only as long as the table keeps the row.
  DISPLAYCONFIG& addRow(int32_t id, int32_t resource) {
    const auto row = std::make_shared<DISPLAYCONFIG>();
    row->_uID = id;
    row->_uResID = resource;
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
    return *row;
  }
  // Being loaded isn't enough: this waits until the figure stands as well, so that tests begin
  // with the same animation.
  DisplayObjectVx& appear(int32_t id = kHero) {
    DisplayObjectVx& made = display(addDisplay({}, [&](DisplayObjectInfo& info) { info._displayID = id; }));
    runUntilDisplaysAreThere();
    EXPECT_TRUE(runUntil([&] { return made.animation().GetCurAnim() == kStand; }));
    return made;
  }
  Picture picture() {
    run();
    Picture drawn = Pictures::drawFrame();
    Pictures::expectPixels(drawn, {});
    return drawn;
  }
  // The middle of the view is pixel 128, so (1, -0.5) reads pixel (192, 96). The background has no
  // red, so red above 20 means a figure is there. Both coordinates must stay within -2 and 2,
  // exclusive of 2.
  static bool covered(const Picture& picture, Vec2 at) {
    return Pictures::pixel(picture, 128 + int(at.x * 64), 128 + int(at.y * 64)).r > 20;
  }
};

class Sprites : public FlatWorld<0> {
 protected:
  Sprites() {
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eObjectAnimationResID), "int,string,string,int,int",
              {"2000,hero,0,2011,2012", "2003,shadow,0,2013,2014"});
    addRow(kHero, kModel).MakeShow(eBoneName::eBack, "SO_3_4_5_6_7");
    addRow(kSecond, kOther);
    SceneObject& root = *SceneObject::make("hero");
    root.add<SpriteRenderer>().setSharedMaterial(nullptr);  // it gets one when it wakes
    child(root, "foot");
    // Both models are made of these bytes, so the two figures differ by their rows and sheets. The
    // object must be written before it is destroyed.
    const Bytes model = WriteTemplate(root, TemplateForm::Combined, {});
    destroyNow(&root);
    for (const int32_t id : {kModel, kOther}) addFile(id, eResType::eModel, model, "", 1);
    addSheet(2011, "stand", kStand, "0_0_0|0_0_0|0_0_0|32_0_0|");
    addSheet(2012, "run", kRun, "");
    addSheet(2013, "stand", kStand, "0_0_0|0_0_0|0_0_0|96_64_0|");
    addSheet(2014, "run", kRun, "");
    loadTable();
  }
  void addSheet(int32_t id, const std::string& name, int32_t animation, const std::string& anchors) {
    const SourceRow one{add(id, eResType::eSprite, "", ""), "demo/content/models/wanderer/" + name + ".png"};
    // The animation sits from bit 24 upwards: 2 becomes 0x02000000. The row's fields are filled
    // before the job is made, since the job packs by this row.
    one.row->m_ResExr = animation << 24;
    one.row->m_ExtString = anchors;
    const Sources content({"demo/content"});
    const std::vector<SourceRow> all;
    PackJob job(one, all, content);
    replaceFile(ResInfo::s_readonlyPath + one.row->GetChangedShortPath(), FindPackType(eResType::eSprite)->pack(job));
  }
  static SpriteObject2D& objectOf(DisplayObjectVx& display) {
    return dynamic_cast<SpriteObject2D&>(*display._GetInnerObject());
  }
  static SpriteRenderer& rendererOf(const ObjectWrapper& object) { return *object.GetObject()->get<SpriteRenderer>(); }
  static Animator::Now stateOf(const ObjectWrapper& object) { return object.GetObject()->get<Animator>()->now(); }
};

class Balls : public FlatWorld<4> {
 protected:
  Balls() {
    manage<MaterialResource>(eResType::eMaterial, "material");
    addRow(kHero, kModel);
    addRow(kSecond, kOther)._fPhysicBoundRadius = 1.5f;
    // Whatever is wanted from the folder besides the figure must be turned into bytes within the
    // callback, because unloading with true also destroys what was loaded from it.
    const auto pack = [&](const char* name, const std::function<void(Bundle&)>& also) {
      const Ref<Bundle> folder = Bundle::openFolder(std::string("demo/content/models/") + name, name);
      also(*folder);
      const Bytes file =
          WriteTemplate(*folder->load<SceneObject>(name), TemplateForm::Combined, [](const Object&) { return kCloth; });
      folder->unload(true);
      return file;
    };
    const Bytes puff = pack("puff", [&](Bundle& folder) {
      addFile(kTexture, eResType::eTex, fileOf(*folder.load<Texture2D>("puff_parts")));
      KerrowStream paint;
      // The material's references all become kTexture here, as the templates' become kCloth, so
      // puff and ball share one material and one texture.
      WriteMaterial(paint, *folder.load<Material>("puff_paint"), [](const Object&) { return kTexture; });
      addFile(kCloth, eResType::eMaterial, paint.PopBuffer(), "1000");
    });
    addFile(kModel, eResType::eSkeletonModel2D, puff, "1002", 1);
    const Bytes ball = pack("ball", [](Bundle&) {});
    addFile(kOther, eResType::eModel, ball, "", 1);
    addFile(kEffect, eResType::eEffect, ball, "", 1);
    loadTable();
  }
  DisplayObjectPelq& ball(int32_t id) { return dynamic_cast<DisplayObjectPelq&>(appear(id)); }
};

}  // namespace client
