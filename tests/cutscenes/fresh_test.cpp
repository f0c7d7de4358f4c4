// Stories at random: afterwards the game is as if there had been none, with what scripts have changed meanwhile.
#include <set>

#include "objects/features/AttachFeature.h"
#include "platform/app/time.h"
#include "platform/gfx/render/render_settings.h"
#include "scene/blocks/LookBlocks.h"
#include "tests/cutscenes/cut_world.h"
#include "tests/engine/scripts.h"
#include "tests/rounds.h"
#include "tests/scene/maps/door.h"

namespace client {
namespace {

constexpr int32_t kSuit = 3200, kGiant = 8;

// The table CharacterMgr must be there before the scripts start, because each round later puts its
// own GetMultiPlayerHandles into it.
struct Game : Scripts {
  Game() {
    add("Core/Main/LuaPreloadEnd", "CharacterMgr = {}");
    start();
  }
  using Scripts::run;
  // Scripts is a fixture of its own; with a body for the pure TestBody it can be an ordinary
  // object inside another test.
  void TestBody() override {}
};

// Writes three stories about the same player that interfere with him in different ways: "a"
// borrows him with the sounds muted, "b" shows the map and uses a copy, "c" shows everything and
// takes from his left hand what he carries. Each lasts half a second, so a few random steps can
// meet any part of it.
class FreshStories : public CutWorld {
 protected:
  FreshStories() {
    const auto giant = std::make_shared<DISPLAYCONFIG>();
    giant->_uID = kGiant, giant->_uResID = kModel, giant->_fSize = 2;
    // The assignment runs through both rows: the hero's existing row gets the same animation tree
    // as the giant's, so a strike works whichever of the two models he has.
    giant->_nAnimTree = DisplayConfigCsv::Table()->GetDisplayCSV(kHero)->_nAnimTree = 1;
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(giant);
    copyModel(kSuit);
    // The text stops inside the role, which lets each story add its own last fields, such as
    // "copy", before it closes the brackets.
    const std::string hero = R"("roles": [{"name": "hero", "display": 7, "player": 1, "way": [{"at": [5, 0, 5]}],
      "turns": [{"angles": [0, 90, 0]}], "sizes": [{"size": [2, 2, 2]}], "plays": [{"animation": "run"},
      {"time": 0.2, "animation": "run", "mount": 7}], "equipment": [{}, {"time": 0.1, "on": [{"bone": "v_head", "display": 7}]}])";
    const auto dress = [](CutSceneData& data) {
      using enum eCutSceneEquipType;
      for (const auto& item : data.Items())
        if (item->First<CutSceneEquipKey>(eCutSceneKeyType::eEquip))
          static_cast<CutSceneEquipKey&>(item->AddKey(eCutSceneKeyType::eEquip)).mEquipKeyDatas = {
              {eChangePart, eBoneName::ePart_body, kSuit, "suit"}, {eAttachRes, eBoneName::eWeapon_l, kEffect}};
    };
    // First gives a const key, hence the cast. Only items with equipment are changed, which leaves
    // the camera's alone.
    const auto disarm = [](CutSceneData& data) {
      for (const auto& item : data.Items())
        if (auto* key = const_cast<CutSceneEquipKey*>(item->First<CutSceneEquipKey>(eCutSceneKeyType::eEquip)))
          key->mEquipKeyDatas.push_back({eCutSceneEquipType::eDetachRes, eBoneName::eWeapon_l, kEffect, "sparks"});
    };
    write("a",
          R"("seconds": 0.5, "mute": true, "fog": false, "camera": {"fov": 20, "way": [{"at": [1, 2, 3]}]}, )" + hero +
              "}]",
          dress);
    write("b",
          R"("seconds": 0.5, "shows": "map", "fog": false, "camera": {"fov": 30, "way": [{"at": [1, 2, 3]}]}, )" +
              hero + R"(, "copy": true}])",
          dress);
    write("c", R"("seconds": 0.5, "shows": "all", "camera": {"way": [{"at": [3, 2, 1]}]}, )" + hero + "}]", disarm);
    for (const int32_t map : {1, 2}) addMap(map, sample());
    // Whoever repeats a strike that begins again wouldn't hear of its end.
    AnimationEventNode::s_AllAnimationNodes[DoorTree::kOpenOutwards]->m_sameBreak = AnimationEventNode::kKeep;
  }

  // Although declared below the constructor, it is built before the constructor's body runs, and
  // the body needs that to change one of the tree's nodes.
  DoorTree tree;

  // What a player sees of him at once, and what may take some frames to load.
  static std::string placeOf(DisplayObjectVx& who) {
    // Text rather than numbers, so that a failed comparison names the property in which the two
    // differ. The numbers are rounded because the two may have come to the same place by different
    // sums.
    std::ostringstream out;
    const Transform& node = who.node()->transform();
    out << "at" << rounded(node.position()) << ", looks" << rounded(node.forward()) << ", size"
        << rounded(node.localScale()) << ", ";
    out << "layer " << node.object().layer() << ", world " << int(who.visibility().worldType())
        << (who.visibility().IsShowing() ? ", seen" : ", hidden")
        << (who.visibility().ImportantDisplayObject() ? ", important" : "");
    return out.str();
  }
  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    out << placeOf(who) << ", wears";
    for (const int32_t suit : who.equipment().wornSuits())
      if (suit != kModel) out << " " << suit;  // his own looks the same put on again
    if (const Transform* body = who.node()->transform().find("mod_chest"))
      if (const Material& cloth = *body->object().get<Renderer>()->sharedMaterial(); true)
        out << " in " << cloth.color().r << " " << cloth.color().a;
    out << ", at " << who.animation().GetAnimationRate() << (who.look().CastShadow() ? ", has a shadow" : "");
    out << ", carries";
    // IsAttached is asked first, since only a part that is attached has an object to ask whether
    // it shows.
    for (const auto& part : who.feature<AttachFeature>().GetBoneAttachInfo(eBoneName::eWeapon_l))
      out << " " << part->m_uResId << (part->IsAttached() && part->m_obj->IsShowing() ? " seen" : "");
    return out.str();
  }
};

// Two characters are made alike and each step does the same to both, but only the first is a
// player whom the stories may use. Whatever the steps were, the two must be equal in the end, so
// the second shows what the game would be without stories. A new step therefore has to go to both,
// and has to note in the variables here what it expects of the camera, the fog, the sounds and the
// picking.
TEST_F(FreshStories, LeaveTheGameAsItWouldBeWithoutThem) {
  Game game;
  Camera& main = *render.GetMainCamera();
  const RenderSettings air = renderSettings();
  const Ref<Material> dyes[] = {material("red", "varnel/surface/diffuse", nullptr, {1, 0, 0, 1}),
                                material("dark", "varnel/surface/diffuse", nullptr, {0.5f, 0, 0, 1})};
  forRounds(60, [&](Round& round) {
    int arrivals[] = {0, 0}, strikes = 0;
    std::set<std::pair<int, int>> waiting;  // for the ends of their strikes
    // The callback counts each arrival through a reference to this round's counters, so the
    // characters must be deleted before the round ends.
    const auto add = [&](int& arrived) {
      DisplayObjectInfo* request = DisplayObjectInfo::Take();
      request->_displayID = kHero;
      request->_vPos = {1, 2};
      return objects.CreateDisplayObject(request, 0, {}, {}, {}, [&](Vec3, int32_t, const Value&) { ++arrived; });
    };
    uint32_t handles[] = {add(arrivals[0]), add(arrivals[1])};  // the second is in no story
    uint32_t horses[] = {addDisplay({3, 3}), addDisplay({3, 3})};
    const auto ride = [&](bool up) {
      for (int i : {0, 1})
        up ? display(horses[i]).attachments().AddRefObject(&display(handles[i]), eBoneName::eRide_link, false)
           : display(horses[i]).attachments().RemoveRefObject(&display(handles[i]));
    };
    // Names the first character alone as a player. It has to run again whenever he is made anew,
    // because he then has another handle.
    const auto begin = [&] {
      game.run("CharacterMgr.GetMultiPlayerHandles = function() return {" + toText(handles[0]) + "} end");
    };
    begin();
    runUntilDisplaysAreThere();
    CamBlendSkyBoxData view;
    view.m_fFov = 50, view.m_fNear = 0.3f, view.m_fFar = 300;
    view.Apply();
    float distance = view.m_fOrthoSize;
    RenderSettingData fog;
    fog.m_bFog = true, fog.m_fFogBegin = 10, fog.m_fFogEnd = 100;
    fog.Apply();

    told.clear();
    int plays = 0;
    bool muted = false, picks = true;
    const auto name = [&] { return std::string(1, char('a' + round.below(3))); };
    const auto both = [&](const std::function<void(DisplayObjectVx&)>& change) {
      for (const uint32_t handle : handles) change(display(handle));
    };
    // Whoever rides is where his mount is, and as fast.
    const auto onFoot = [&](const std::function<void(DisplayObjectVx&)>& change) {
      both([&](auto& one) { one.m_bBindDisplay ? void() : change(one); });
    };
    // One number for the whole round, from 1 to 9. Steps with two variants take the first from 5
    // on, so both characters get the same one.
    const float value = float(1 + round.below(9));
    for (int32_t left = 2 + round.below(12); left > 0; --left)
      round.step({
          {"play",
           [&] {
             const std::string one = name();
             if (!cuts.IsBusy()) plays += cuts.ActiveCutScenes(one, context(one));
           }},
          {"play two",
           [&] {
             const std::string one = name(), next = name();
             // A chain counts as one play although it may tell of two ends, which is why the ends
             // are compared below with "at least".
             if (!cuts.IsBusy()) plays += cuts.ActiveCutScenes(one, context(one, next, context(next)));
           }},
          {"jump",
           [&] {
             const std::string one = name();
             if (cuts.IsBusy()) cuts.JumpToCut(one, context(one));
           }},
          {"skip", [&] { cuts.Stop(false); }},
          {"stop", [&] { cuts.Stop(true); }},
          {"pause",
           [&] {
             if (cuts.IsInCutSceneMode()) cuts.Pause();
           }},
          {"resume",
           [&] {
             if (cuts.IsInCutSceneMode()) cuts.Resume();
           }},
          {"a frame", [&] { run(); }},
          {"some frames", [&] { run(12); }},
          {"a long frame", [&] { setManualStep(0.4), run(), setManualStep(1 / 60.); }},
          {"place", [&] { onFoot([&](auto& one) { one.motion().SetPosXYZ(value, 0, 3); }); }},
          {"turn", [&] { onFoot([&](auto& one) { one.motion().SetDirection(value * 10); }); }},
          {"size", [&] { both([&](auto& one) { one.motion().SetSize(value); }); }},
          {"go", [&] { both([&](auto& one) { one.motion().Go({9, 0, 9}, value, 0.1f); }); }},
          {"hide", [&] { both([&](auto& one) { one.visibility().SetShow(false); }); }},
          {"show", [&] { both([&](auto& one) { one.visibility().SetShow(true); }); }},
          {"disappear", [&] { both([&](auto& one) { one.visibility().SetVisible(false); }); }},
          {"appear", [&] { both([&](auto& one) { one.visibility().SetVisible(true); }); }},
          {"layer",
           [&] {
             both([&](auto& one) {
               one.visibility().SetLayer(value > 4 ? eCullLayerDefine::eCL_UI : eCullLayerDefine::eCL_SceneModel);
             });
           }},
          {"important", [&] { both([&](auto& one) { one.visibility().setImportantDisplayObject(value > 4); }); }},
          {"colour", [&] { both([&](auto& one) { one.look().SetVecColorScale(value / 9, 1, 1, 1); }); }},
          {"alpha", [&] { both([&](auto& one) { one.look().ForceSetAlpha(value > 4 ? 0.5f : 1); }); }},
          {"speed", [&] { onFoot([&](auto& one) { one.animation().SetAnimationRate(value); }); }},
          {"shadow", [&] { both([&](auto& one) { one.look().setCastShadow(value > 4); }); }},
          {"another camera",
           [&] {
             both([&](auto& one) {
               one.visibility().setWorldType(value > 4 ? eWorldType::eTrueWorld : eWorldType::eSmallPhotoWorld);
             });
           }},
          {"dress",
           [&] {
             both([&](auto& one) { one.equipment().ChangeEquipment_Engine(kSuit, eBoneName::ePart_body, false); });
           }},
          {"undress", [&] { both([&](auto& one) { one.equipment().RemoveEquipment(eBoneName::ePart_body); }); }},
          {"dye",
           [&] {
             // What is told while a model loads counts for whatever he wears then, and each loads as fast as it may.
             for (const uint32_t handle : handles)
               if (!display(handle).IsInited()) return;
             both([&](auto& one) {
               one.equipment().ChangeEquipment_Engine(0, eBoneName::ePart_shoes, false);  // only the dressed take it
               one.equipment().SetEquipMaterial(eBoneName::ePart_body, dyes[value > 4].get());
             });
           }},
          {"arm",
           [&] {
             both([&](auto& one) {
               one.attachments().AttachByInfo(
                   DisplayAttachInfo::NewEmpty_Engine(eBoneName::eWeapon_l, kEffect, false, 0));
             });
           }},
          {"disarm",
           [&] {
             both([&](auto& one) { one.attachments().DetachObject_Engine(eBoneName::eWeapon_l, kEffect, false); });
           }},
          {"sheathe",
           [&] {
             both([&](auto& one) {
               one.attachments().SetAttachVisible_Engine(eBoneName::eWeapon_l, kEffect, value > 4);
             });
           }},
          {"strike",
           [&] {
             for (int i : {0, 1}) {
               // The end and the interruption share one answer, and erasing a pair that is gone
               // already does nothing. The pair is put into the set before the event is passed on,
               // because an answer may come during that call.
               const auto answer = [&waiting, one = std::pair(i, strikes)](const Value&, int32_t) {
                 waiting.erase(one);
               };
               waiting.emplace(i, strikes);
               display(handles[i])
                   .animation()
                   .PassEvent(UseEventData::Take(
                       {._nEvent = DoorTree::kOpenOutwards, ._onAnimEnd = answer, ._onInterrupt = answer}));
             }
             ++strikes;
           }},
          {"ride", [&] { ride(true); }},
          {"get off", [&] { ride(false); }},
          {"pick", [&] { objects.picking().setEnableLookAndPick(picks = !picks); }},
          {"mute", [&] { sounds.SetGroupMute(1, muted = !muted); }},
          {"another model",
           [&] { both([&](auto& one) { one.ChangeDisplayID(one.GetDisplayID() == kHero ? kGiant : kHero); }); }},
          {"die and come back",
           [&] {
             // The counters start again with the new characters, else an arrival of one who is
             // gone would be compared with none of his successor.
             arrivals[0] = arrivals[1] = 0;
             for (int i : {0, 1}) objects.DeleteDisplayObject(handles[i]), handles[i] = add(arrivals[i]);
             begin();
           }},
          {"view", [&] { view.m_fFov = value * 10, view.Apply(), distance = view.m_fOrthoSize; }},
          {"zoom",
           [&] {
             // From 0.001 to 9.999. The move is ended at once, so the camera has this very
             // distance and not one on the way to it.
             render.SetCameraDistance(distance = float(1 + round.below(9999)) / 1000, 0), render.EndCameraMoves();
           }},
          {"fog", [&] { fog.m_fFogBegin = value, fog.Apply(); }},
          {"travel",
           [&] {
             if (!go(1 + round.below(2))) return;
             arrive();
             // A new map brings its own view and fog, which here are the values that these types
             // start with. They replace what earlier steps had set.
             distance = CamBlendSkyBoxData().m_fOrthoSize;
             view.m_fFov = CamBlendSkyBoxData().m_fFov, fog.m_fFogBegin = RenderSettingData().m_fFogBegin;
           }},
      });
    // A paused story would never come to its end in finish. About half the rounds let it end by
    // itself, the others break it off where it is.
    if (cuts.IsPaused()) cuts.Resume();
    if (round.maybe()) finish();
    cuts.Stop(true);

    // Looked up only now, because a step may have deleted the characters and made others with new
    // handles.
    DisplayObjectVx &hero = display(handles[0]), &other = display(handles[1]);
    // Whose new clothes still load may have been in the story without them.
    if (hero.IsInited() && other.IsInited() && other._GetInnerObject()->IsVisible())
      EXPECT_EQ(placeOf(hero), placeOf(other)) << "at once";
    const auto isThere = [](DisplayObjectVx& one) { return one.IsCreated() && one.conditions().IsTrue(); };
    ASSERT_TRUE(runUntil([&] { return isThere(hero) && isThere(other); }));
    // The result is left aside on purpose: if the looks never become equal, the comparison below
    // shows both texts.
    runUntil([&] { return looksOf(hero) == looksOf(other); });
    EXPECT_EQ(looksOf(hero), looksOf(other));
    EXPECT_EQ(main.fieldOfView, view.m_fFov);
    EXPECT_EQ(main.orthographicSize, distance);
    EXPECT_EQ(renderSettings().fogStart, fog.m_fFogBegin);
    EXPECT_TRUE(main.object().active() && render.GetCurActiveSceneCamera() == &main);
    EXPECT_EQ(objects.picking().EnableLookAndPick(), picks);
    EXPECT_EQ(sounds.GetGroupMute(1), muted);
    EXPECT_EQ(arrivals[0], arrivals[1]);
    // Ends the strikes that still run. After it each strike must have been answered, whether it
    // ended, was interrupted or met a story.
    both([](auto& one) { one.animation().ReSetEvent(0); });
    EXPECT_TRUE(waiting.empty());
    EXPECT_GE(std::ranges::count(told, '-'), plays);
    // Each entry has three characters, such as "+a ". After a start at i the end of the same cut
    // must stand at i + 3, with nothing between them: "+a -a " passes, "+a +b " doesn't. An end
    // without a start is allowed, for a cut that was skipped before it began.
    for (size_t i = 0; i < told.size(); i += 3)
      if (told[i] == '+') EXPECT_EQ(told.substr(i + 3, 2), "-" + told.substr(i + 1, 1)) << told;
    // The two characters and their two horses. A fifth would be a copy, a mount or a head left
    // over from a story.
    EXPECT_EQ(figures().size(), 4u);
    EXPECT_TRUE(!scene.GetCurMap() || runUntil([&] { return shown("2_ngm"); })) << "the map round the player";
    scene.UnloadCurrentScene();
    EXPECT_EQ(effects.ElCombineNums(), 0);
    // Muting, picking and riding outlast a round, so they are set back before the next one begins
    // with its own assumptions.
    sounds.SetGroupMute(1, false);
    objects.picking().setEnableLookAndPick(true);
    ride(false);
    for (const auto* all : {handles, horses})
      for (int i : {0, 1}) objects.DeleteDisplayObject(all[i]);
    run(2);
  });
  renderSettings() = air;
}

}  // namespace
}  // namespace client
