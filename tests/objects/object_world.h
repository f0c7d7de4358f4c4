// The object manager in a small installation: a figure whose clips are resources, an effect, and a display of the
// figure.
#pragma once

#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/CreationRecords.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/FeatureCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/app/loop.h"
#include "render/RenderSingleton.h"
#include "resources/tables/AnimationCsv.h"
#include "tests/loading/figure.h"

namespace client {

// Fills a table from its columns' types and its rows, each without the comma that lines begin with.
inline void fillTable(CsvWrapper& table, const std::string& types, const std::vector<std::string>& rows) {
  std::string names;
  // There is one column more than there are commas, hence the <=: "int,string,bool" makes
  // ",c0,c1,c2". The leading comma leaves room for the control column, and the lines of types and
  // rows below get the same comma.
  for (int i = 0; i <= std::ranges::count(types, ','); ++i) names += ",c" + std::to_string(i);
  std::string text = "\n控制列" + names + "\n" + names + "\n," + types + "\n\n";
  for (const std::string& row : rows) text += "," + row + "\n";
  table.ForceReload();
  ASSERT_EQ(table.LoadByString(text), eCsvErrorInfo::eNone);
}

class ObjectWorld : public TemplateWorld {
 protected:
  // A clip's resource id is kFirstClip plus its animation's number, so running (2) is 2012, as the
  // row of the model says below. kDamaged is a model whose file holds no template.
  static constexpr int32_t kModel = 2000, kEffect = 2001, kDamaged = 2002, kFirstClip = 2010;
  // The animation table has a row for the fourth, but the model's row has 0 in its place and
  // addFiles writes no clip for it.
  static constexpr int32_t kStand = 1, kRun = 2, kAttack = 3, kUnknownToIt = 4;
  static constexpr int32_t kHero = 7;  // the display
  static constexpr eWorldType kMain = eWorldType::eTrueWorld;

  // For those who bring their own resources and rows.
  struct Empty {};
  explicit ObjectWorld(Empty) {
    GlobalConfig::s_EngineIsRuning = true;
    resources.UnRegManager(eResType::eModel);
    // Both are members, registered by address; render goes first, and the destructor takes them
    // off in the opposite order.
    for (Singleton* one : std::initializer_list<Singleton*>{&render, &objects}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
    render.OnEngineInitedAndProLoadResLoaded();
  }
  explicit ObjectWorld(int bones = 6) : ObjectWorld(Empty()) {
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eAnimation), "int,string,bool",
              {"1,stand,1", "2,run,1", "3,attack,0", "4,dance,0"});
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eObjectAnimationResID), "int,string,string,int,int,int,int",
              {"2000,hero,0,2011,2012,2013,0"});
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string", {"sparks,2001,", "doll,2000,"});
    const auto row = std::make_shared<DISPLAYCONFIG>();
    row->_uID = kHero;
    row->_uResID = kModel;
    row->_sResName = "hero";
    row->SetColliderSize({0, 1.5f, 0}, {1, 3, 1});
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
    // Comes after the animation rows, because addFiles asks AnimationCsv for the names of the
    // clips and whether they loop.
    addFiles(bones);
    loadTable();
  }
  // Unregistering has to happen here, before the members themselves end. The map is looked at
  // afterwards, so that a model or an effect which is still entered when both managers are gone
  // fails the test.
  ~ObjectWorld() override {
    managers.UnRegSingleton(&objects);
    managers.UnRegSingleton(&render);
    for (const int32_t id : {kModel, kEffect}) EXPECT_EQ(Resource::GetMapGame2Resource().get(id), 0) << id;
    GlobalConfig::s_EngineIsRuning = false;
  }

  // Whole frames of a sixtieth of a second.
  void run(int count = 1) {
    while (count-- > 0) {
      runFrame();
      managers.OnFrame();
      managers.LateUpdate();
    }
  }
  // Gives up after 3000 frames, fifty seconds of game time. From the twelfth frame on it also
  // sleeps a millisecond each time, for work that needs real time and not frames. The condition is
  // asked once more at the end, so it must bear another call after it was true.
  bool runUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 3000 && !done(); ++i) {
      run();
      if (i > 10) sleepFor(0.001);
    }
    return done();
  }

  template <class T = DynamicObject>
  T& make(int32_t resId, Vec3 at = {}, const OnCreated& ready = {}) {
    return *objects._GetObject<T>(objects._CreateBaseObject(ready, _CreateCommonBaseInfo(resId, kMain, true, at, 0)),
                                  false);
  }
  template <class T = DynamicObject>
  T& makeReady(int32_t resId, Vec3 at = {}) {
    T& object = make<T>(resId, at);
    EXPECT_TRUE(runUntil([&] { return object.IsInited(); }));
    return object;
  }
  void remove(const EngineObject& object, bool cache) { objects._DeleteObject(object.GetObjectHandle(), false, cache); }

  uint32_t addDisplay(Vec2 at = {}, const std::function<void(DisplayObjectInfo&)>& change = {}) {
    DisplayObjectInfo* request = DisplayObjectInfo::Take();
    request->_displayID = kHero;
    request->_vPos = at;
    if (change) change(*request);
    return objects.CreateDisplayObject(request, 0, {}, {}, {}, {});
  }
  DisplayObjectVx& display(uint32_t handle) { return *objects.GetDisplayObject(handle); }
  // Until all that there are have appeared, or are shielded.
  void runUntilDisplaysAreThere() {
    // Empty entries are passed over, and with no display at all this is true at once, so the
    // displays have to be added first.
    EXPECT_TRUE(runUntil([&] {
      return std::ranges::all_of(objects.GetAllDisplayObject(),
                                 [](const auto& one) { return !one || one->_GetInnerObject()->IsVisible(); });
    }));
  }

  RenderSingleton render;
  ObjectSingleton objects;

 private:
  // Each clip lasts a second, in which it takes bone1 from x = its animation's number to one more, and bends
  // the bones above it a little.
  void addFiles(int bones) {
    const Figure f = makeFigure(bones);
    Transform& root = f.root->transform();
    destroyNow(&root.find("blade")->object());
    SceneObject& sparks = root.find("sparks")->object();
    // The sparks become an effect of their own: they must leave the figure before its template is
    // written, or the model would contain them too. As they are no longer below the root, they are
    // destroyed separately at the end.
    sparks.transform().setParent(nullptr, Transform::Keep::Local);
    child(root.find("bip001/bone1")->object(), "v_head", {0, 1, 0});
    root.find("body")->object().setName("mod_chest");
    f.root->get<Animation>()->removeClip("wave");
    addFile(kTexture, eResType::eTex, fileOf(*f.glow));
    addFile(kModel, eResType::eModel, WriteTemplate(*f.root, TemplateForm::Combined, numbersFor(f)), "", 1);
    addFile(kEffect, eResType::eEffect, WriteTemplate(sparks, TemplateForm::Combined, numbersFor(f)), "1000", 1);
    addFile(kDamaged, eResType::eModel, ByteView("no template").copy(), "", 1);
    for (const int32_t id : {kStand, kRun, kAttack}) {
      AnimationClip& clip = *create<AnimationClip>();
      clip.setName(AnimationCsv::GetAnimNameByIndex(id));
      clip.wrapMode = AnimationCsv::IsLoop(id) ? WrapMode::Loop : WrapMode::Once;
      clip.bind("bip001/bone1", "Transform", "m_LocalPosition.x", Curve::line(0, float(id), 1, float(id + 1)));
      std::string path = "bip001/bone1";
      // The path grows by one bone each time: with six bones the loop binds bone2 to bone5, and
      // with two or fewer it binds none.
      for (int i = 2; i < bones; ++i)
        clip.bind(path += "/bone" + std::to_string(i), "Transform", "localEuler.z", Curve::line(0, 0, 1, 2));
      KerrowStream file;
      WriteClip(file, clip);
      // The shift binds tighter than the |, so the animation goes into the top byte and 1000 into
      // the bits below: 0x020003E8 for running.
      addFile(kFirstClip + id, eResType::eAnim, UtilCompress::CompressInZlib(file.PopBuffer()), "", id << 24 | 1000);
    }
    destroyNow(f.root);
    destroyNow(&sparks);
  }
};

}  // namespace client
