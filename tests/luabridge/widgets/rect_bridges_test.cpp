// Sprites, textures, panels and models as scripts see them.
#include "luabridge/Widgets.h"
#include "platform/app/paths.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"
#include "tests/engine/scripts.h"
#include "tests/local_server.h"
#include "tests/rounds.h"
#include "tests/ui/stage.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"
#include "ui/views/UIMaterial.h"

namespace client {
namespace {

// One view, 1, whose root is a sprite.
class RectBridges : public Scripts {
 protected:
  // The order of these members matters. The widgets are made on the stage, the label is a child of
  // the sprite, and parts takes the addresses of them all, so each must come after what it uses.
  UIStage stage{400, 300};
  UISprite& sprite = stage.sprite("frame", {}, {100, 40});
  UILabel& label = stage.widget<UILabel>({}, {50, 20}, &sprite);
  UITexture &texture = stage.widget<UITexture>({}, {60, 60}), &second = stage.widget<UITexture>({}, {60, 60});
  UIPanel& panel = stage.subPanel({}, {200, 100});
  SceneObject& model = PlumeTools::AddChildStepLayer(stage.panel->owner());
  ModelSinMotion& motion = model.add<ModelSinMotion>();
  MyRenderItem& item = model.add<MyRenderItem>();
  // By component id, from 1.
  const std::vector<Component*> parts{&sprite, &label, &texture, &second, &panel, stage.root.get(), &motion, &item};
  // Copied before the constructor replaces the functions of the directory. They capture this
  // fixture, so the destructor has to put the old ones back.
  const UiDirectory before = uiDirectory();

  RectBridges() {
    stage.keep(SceneObject::make("Game"));  // web requests live on it
    start();
    UiDirectory& ui = uiDirectory();
    ui.exists = [](int32_t id) { return id == 1; };
    ui.root = [this](int32_t id) { return id == 1 ? sprite.owner() : nullptr; };
    // The view isn't looked at here; exists and root do that. An id of 0 turns into a huge number
    // through size_t(id - 1), so the one comparison catches ids that are too small as well as too
    // large.
    ui.component = [this](int32_t, int32_t id) {
      return size_t(id - 1) < parts.size() ? parts[size_t(id - 1)] : nullptr;
    };
    // show writes a colour or a vector as its numbers with commas between them. A table with r
    // counts as a colour. A vector without z or w simply ends earlier, since table.concat stops at
    // the first nil.
    run(R"(B, LuaUrlLoadTexture = luaBridge.UIBridge, noting 'Url'
           CsCallLuaMgr.InitLuaTable()
           Sprite, Widget, Texture, Panel = B.UISpriteBridge, B.UIWidgetBridge, B.UITextureBridge, B.UIPanelBridge
           Rect, Root, Url = B.UIRectBridge, B.UIRootBridge, B.UrlLoadTextureBridge
           function show(v)
             if type(v) ~= 'table' then return tostring(v) end
             return table.concat(v.r and {v.r, v.g, v.b, v.a} or {v.x, v.y, v.z, v.w}, ',')
           end)");
    runFrame();
  }
  ~RectBridges() override { uiDirectory() = before; }

  // The answer takes the same way as other notes, so notes that are still waiting would stand
  // before it. Errors become the word "error".
  std::string value(const std::string& expression) {
    run("local ok, v = pcall(function() return " + expression + " end) note(ok and show(v) or 'error')");
    return notes();
  }
  // What the scripts hear next.
  std::string waitForNotes() {
    std::string heard;
    // Web pictures need frames to arrive, so each round runs one and sleeps 2 ms. After 5000
    // rounds the result is empty.
    for (int i = 0; i < 5000 && (heard = notes()).empty(); ++i) {
      runFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return heard;
  }
  static std::string png(int width) {
    // Two rows of width pixels with 4 bytes each make width * 8 bytes. The tests tell pictures
    // apart by their width alone.
    const Bytes file = encodePng({width, 2, std::vector<uint8_t>(size_t(width) * 8, 255)});
    return {file.begin(), file.end()};
  }
};

TEST_F(RectBridges, MembersAnswerAndGuard) {
  // Rows change the same widgets and later ones count on it. Ids 1 to 8 follow parts, so 2 is the
  // label and spriteName(1, 2) fails. The panel's clip region has its centre at 10 and a width of
  // 200, so its right edge is at 110; content that ends at 130 has to move by -20. Adding 4 to the
  // label's depth of 111 gives 115. A height of 1 counts as 2 for the root, which makes 320 / 2 =
  // 160.
  const std::pair<const char*, const char*> cases[] = {
      {"Sprite.spriteName(1, 1)", "frame"},
      {"Sprite.spriteName(1, 2)", "error"},
      {"Sprite.spriteNameSet(1, 2, 'white')", "nil"},
      {"Sprite.GetBorder(1, 1)", "4,4,4,4"},
      {"Sprite.loadSpriteName(1, 1, 'any', 'white') or Sprite.GetBorder(1, 1)", "0,0,0,0"},
      {"Sprite.getAtlasName(1, 1)", "atlas"},
      {"Sprite.setAtlas(1, 1, 1, 99)", "error"},
      {"Sprite.setAtlas(1, 99, 1, 99)", "nil"},
      {"Sprite.nameSet(1, 1, 'window') or Sprite.name(1, 1)", "window"},
      {"Sprite.SetIconFlowColor(1, 1, 1, 2, 3) or Sprite.SetIconFlowColor(1, 1, 1, 2, 3, 4, 5, 6, 7, 8, 9)", "nil"},
      {"Sprite.SetIconFlowColor(1, 1, 1, 2)", "error"},
      {"Sprite.setSpriteType(1, 1, 99) or Panel.Refresh(1, 5) or Widget.hasVertices(1, 1)", "false"},

      {"Widget.widthSet(2, 1, 5)", "nil"},
      {"Widget.widthSet(1, 99, 5)", "error"},
      {"Widget.GetLocalCorners(1, 1)[3]", "50,20,0"},
      {"Widget.pivotSet(1, 1, 12) or Widget.GetPivot(1, 1)", "0,0"},
      {"Widget.SetColor(1, 5, 1, 0, 0, 1) or Widget.SetColor(1, 1, 1, 0, 0.5, 1) or Widget.color(1, 1)", "1,0,0.5,1"},
      {"Widget.SetBorder(1, 3, {1, 2, 3})", "error"},
      {"Widget.SetBorder(1, 3, {1, 2, 3, 4}) or Texture.GetBorder(1, 3)", "1,2,3,4"},
      {"Widget.SetChildrenDepth(1, 0, 100) or Widget.depth(1, 1) .. ' ' .. Widget.depth(1, 2)", "101 111"},
      {"Widget.AddChildrenDepth(1, -1, 4) or Widget.depth(1, 2)", "115"},

      {"Texture.GetSize(1, 3)", "error"},
      {"Texture.setSize(1, 3, 30, 20) or Widget.GetLocalSize(1, 3)", "30,20"},
      {"Texture.SetMainTextureByPhoto(1, 1, 7)", "error"},
      {"Texture.SetMainTextureByPhoto(2, 3, 7) or Texture.SetMainTextureByPhoto(1, 3, 7)", "nil"},

      {"Panel.clipOffsetSet(1, 1, 5, 5) or Panel.clipOffsetSet(1, 5, 10, 0) or Panel.finalClipRegion(1, 5)",
       "10,0,200,100"},
      {"Panel.clipOffset(2, 5)", "error"},
      {"Panel.CalculateConstrainOffset(1, 5, {100, 0}, {130, 10})", "-20,0,0"},
      {"Panel.IsVisible(1, 5, {0, 0}, {0, 0, 0}, {0, 0, 0}, {0, 0, 0})", "error"},
      {"Panel.IsVisibleWorldPos(1, 5, 0, 0, 0)", "true"},
      {"Panel.SetAlpha(1, 5, -1) or Panel.IsVisibleWorldPos(1, 5, 0, 0, 0)", "false"},
      {"Panel.depthSet(1, 5, 7) or Panel.nextUnusedDepth()", "8"},

      {"Rect.SetAlpha(1, 5, 1.5) or Rect.SetAlpha(1, 3, 1.5) or Rect.GetAlpha(1, 5) + Rect.GetAlpha(1, 3)", "2.5"},
      {"Rect.SetScreenRect(1, 3, 10, 20, 100, 50) or Widget.GetLocalSize(1, 3)", "100,50"},
      {"Rect.SetAnchorTransform(1, 3, true)", "error"},
      {"Rect.isAnchored(1, 3)", "true"},
      {"Root.minimumHeightSet(1, 6, 320) or Root.GetPixelSizeAdjustment(1, 6, 1)", "160"},
      {"Root.Broadcast('SetDiabled') or B.MotionSinModelBridge.GetModelMotionEnabled(1, 7)", "false"},
      {"B.MyRenderItemBridge.SetAlpha(1, 7, 0.5)", "nil"},
      {"B.MyRenderItemBridge.SetAlpha(1, 8, 0.5)", "error"},
  };
  for (const auto& [call, result] : cases) EXPECT_EQ(value(call), result) << call;
  // The errors above were caught by pcall, so nothing may have been reported on the side.
  EXPECT_EQ(faults, "");
  // The motion was switched off by the broadcast in the table. A nil parameter is reported as a
  // fault and must not switch it on.
  run("Root.BroadcastParam('SetEnabled', nil)");
  EXPECT_FALSE(motion.enabled());
  EXPECT_NE(faults, "");
}

TEST_F(RectBridges, AnAlphaTextureGoesOnlyWhenAsked) {
  texture.SetTexture(stage.atlas->texture(), stage.atlas->texture());
  // No texture has the id 77, so the main texture is emptied. The last argument decides whether
  // the alpha texture goes too; when it stays, a fault is reported.
  run("Texture.SetMainTexture(1, 3, 77, 0, false)");
  EXPECT_TRUE(!texture.GetMainTexture() && texture.GetAlphaTexture());
  EXPECT_NE(faults.find("UITex.GetAlphaTexture():"), std::string::npos);
  run("Texture.SetMainTexture(1, 3, 77, 0, true)");
  EXPECT_FALSE(texture.GetAlphaTexture());
}

TEST_F(RectBridges, AModelBobsAndFades) {
  // A sine reaches its top after a quarter of the period, here 0.1 s. Switching the motion off and
  // on must leave it running, and five frames later the model stands at that top, 10 up.
  motion.amplitude = 10, motion.period = 0.4f;
  run("B.MotionSinModelBridge.SetModelMotionEnabled(1, 7, false) B.MotionSinModelBridge.SetModelMotionEnabled(1, 7, "
      "true)");
  for (int i = 0; i < 5; ++i) runFrame();
  EXPECT_NEAR(model.transform().localPosition().y, 10, 0.001f);

  Material& shared = stage.keep(create<Material>(Shader::find("varnel/particle/particle_add_color")));
  item.render = &model.add<MeshRenderer>();
  item.render->setSharedMaterial(&shared);
  run("B.MyRenderItemBridge.SetAlpha(1, 8, 0.5)");
  // The two alphas are 0.5 each, so they add up to 1. The item changes a material of its own: the
  // shared one keeps its alpha of 1, or other models that use it would fade too.
  EXPECT_EQ(item.render->material()->color().a + item.render->material()->getColor("_TintColor").a, 1);
  EXPECT_EQ(shared.color().a, 1);
}

TEST_F(RectBridges, APictureIsKeptUntilEveryRequestIsStopped) {
  LocalServer server;
  server.serve("/a.png", png(6));
  // Two requests for one address, one for each texture widget. The picture is loaded for both and
  // counted twice.
  run("url = '" + server.url("/a.png") + "' Url.LoadTextureByUrl(url, 0, 1, 3) Url.LoadTextureByUrl(url, 0, 1, 4)");
  std::string heard = waitForNotes();
  // The two notices may come in the same frame or in different ones. A missing ';' means that only
  // one has been heard so far.
  if (heard.find(';') == std::string::npos) heard += "; " + waitForNotes();
  const std::string notice = "Url.DoLoadTextureCompleteFunc " + server.url("/a.png");
  EXPECT_EQ(heard, notice + "; " + notice);
  // This reference doesn't keep the texture alive. It turns empty once the texture is destroyed,
  // which is checked further down.
  const Ref<Texture> picture = texture.GetMainTexture();
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture, second.GetMainTexture());

  // The first stop leaves one request, so the width is still 6. The second takes the last one and
  // the width is 0. The texture itself is gone after the next frame.
  EXPECT_EQ(value("Url.StopLoadAndDestoryByUrl(url) or Url.GetTextureWidthByUrl(url)"), "6");
  EXPECT_EQ(value("Url.StopLoadAndDestoryByUrl(url) or Url.GetTextureWidthByUrl(url)"), "0");
  runFrame();
  EXPECT_FALSE(picture);
  // The request is stopped before its answer can come. The frames that follow give it time to
  // arrive, and neither a notice nor a saved file may result.
  run("Url.LoadTextureByUrl(url, 1, 0, 0) Url.StopLoadCompleteByUrl(url)");
  for (int i = 0; i < 50; ++i) runFrame(), sleepFor(0.002);
  EXPECT_EQ(notes(), "");
  EXPECT_TRUE(listFiles(persistentFolder()).empty()) << "a picture that nobody wants any more isn't saved";
}

TEST_F(RectBridges, FailuresAndDamagedCopiesAreTriedAgain) {
  LocalServer server;
  const auto load = [&](const std::string& path) {
    run("url = '" + server.url(path) + "' Url.LoadTextureByUrl(url, 1, 1, 3)");
    waitForNotes();
    return value("Url.GetTextureWidthByUrl(url)");
  };
  // Stops more often than was asked for, because a test may have loaded an address twice, and
  // stops beyond the count do nothing. With the picture out of memory, the next load has to use
  // the saved copy or the server.
  const auto forget = [&] { run("for i = 1, 3 do Url.StopLoadAndDestoryByUrl(url) end"); };
  // Nothing is served yet, so the load fails. The same address is asked again below and must not
  // be remembered as broken.
  EXPECT_EQ(load("/anna/132"), "0");
  server.serve("/anna/132", png(8));
  server.serve("/ben/132", png(9));
  EXPECT_EQ(load("/anna/132"), "8");
  forget();
  // The copy is named after the last part of the address, so /anna/132 and /ben/132 share one
  // file.
  const std::string copy = persistentFolder() + "/132";
  EXPECT_EQ(readFile(copy)[0], 0xFF) << "saved as a JPEG";
  // The server now has a picture of width 10. An answer of 8 proves that the copy was used.
  server.serve("/anna/132", png(10));
  EXPECT_EQ(load("/anna/132"), "8") << "from the saved copy";
  forget();
  EXPECT_EQ(load("/ben/132"), "9") << "not the face of somebody whose address ends alike";
  forget();

  replaceFile(copy, ByteView("damaged"));
  // The copy can't be read, so the picture is fetched again with width 11 and saved over it. The
  // next load still gives 11 although the server has moved on to 12.
  server.serve("/ben/132", png(11));
  EXPECT_EQ(load("/ben/132"), "11");
  forget();
  server.serve("/ben/132", png(12));
  EXPECT_EQ(load("/ben/132"), "11") << "the copy is sound again";
  forget();

  // The notes in this folder tell which address a copy belongs to. Without one, the copy is taken
  // as it is, so 11 comes back again.
  emptyFolder(persistentFolder() + "/webpictures");
  EXPECT_EQ(load("/ben/132"), "11") << "copies of old have no note";
  forget();
  server.serve("/pack.lua", png(6));
  EXPECT_EQ(load("/pack.lua"), "6");
  EXPECT_FALSE(fileExists(persistentFolder() + "/pack.lua")) << "a server can't replace the program's own files";
  forget();
}

TEST_F(RectBridges, AWidgetShowsThePictureItAskedForLast) {
  // Declared before the server, whose handler reads it from another thread, so that it outlives
  // the server.
  std::atomic<bool> release = false;
  LocalServer server;
  server.on("/slow.png", [&](const LocalServer::Request&) -> LocalServer::Answer {
    while (!release) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return {.body = png(5)};
  });
  server.serve("/fast.png", png(7));
  run("slow, fast = '" + server.url("/slow.png") + "', '" + server.url("/fast.png") + "'");
  // The added ?2 makes a second address with the same slow answer, so each widget waits for a
  // picture of its own.
  run("Url.LoadTextureByUrl(slow, 0, 1, 3) Url.LoadTextureByUrl(slow .. '?2', 0, 1, 4)");
  run("Url.LoadTextureByUrl(fast, 0, 1, 3)");
  EXPECT_EQ(waitForNotes(), "Url.DoLoadTextureCompleteFunc " + server.url("/fast.png"));
  // The fast picture is already loaded and is put into the second widget at once, while that
  // widget's own request is still open.
  run("Url.SetTextureByUITexturenId(fast, 1, 4)");
  release = true;
  if (waitForNotes().find(';') == std::string::npos) waitForNotes();
  // Both slow pictures did arrive, 5 + 5 = 10, but too late to replace the one of width 7.
  EXPECT_EQ(value("Url.GetTextureWidthByUrl(slow) + Url.GetTextureWidthByUrl(slow .. '?2')"), "10");
  for (UITexture* widget : {&texture, &second}) EXPECT_EQ(widget->GetMainTexture()->width(), 7);

  release = false;
  // Emptying the widget also counts as the last word: the picture that arrives afterwards must not
  // fill it.
  run("Url.LoadTextureByUrl(slow .. '?3', 0, 1, 3) Texture.SetMainTexture(1, 3, 0, 0, false)");
  release = true;
  EXPECT_EQ(waitForNotes(), "Url.DoLoadTextureCompleteFunc " + server.url("/slow.png?3"));
  EXPECT_EQ(texture.GetMainTexture(), nullptr);
  run("for _, url in ipairs{slow, slow .. '?2', slow .. '?3', fast} do Url.StopLoadAndDestoryByUrl(url) end");
}

// Whatever was asked for, stopped, failed and put in its place: each widget shows what it was told last.
TEST_F(RectBridges, FreshWidgetsShowTheSameWebPictures) {
  const auto fails = std::make_shared<std::atomic<bool>>(false);  // outlives the server's answers
  LocalServer server;
  const auto urlOf = [&](int32_t picture) { return "'" + server.url("/" + toText(picture)) + "'"; };
  for (int32_t i = 0; i < 3; ++i)
    server.on("/" + toText(i), [=](const LocalServer::Request&) {
      return LocalServer::Answer{.status = *fails ? 500 : 200, .body = png(5 + i)};
    });
  forRounds(20, [&](Round& round) {
    // These two variables are a simple model of what the bridge should do. ask, stop and the steps
    // below change the model and the bridge together.
    int32_t held[3] = {};             // the requests for each picture that weren't stopped
    std::map<int32_t, int32_t> told;  // the picture that a widget was told, as long as it is held
    const auto ask = [&](int32_t i, int32_t kind, int32_t widget) {
      round.note(toText(i) + " for " + toText(widget));
      ++held[i];
      // A widget of 0 means a request that no widget waits for; it counts as held but tells nobody
      // anything.
      if (widget) told[widget] = i;
      run("Url.LoadTextureByUrl(" + urlOf(i) + ", " + toText(kind) + (widget ? ", 1, " : ", 0, ") + toText(widget) +
          ")");
    };
    const auto stop = [&](int32_t i, const char* function) {
      round.note(toText(i));
      // Nothing is stopped that isn't held, so the count can't fall below 0.
      if (held[i] == 0) return;
      run(std::string(function) + "(" + urlOf(i) + ")");
      // With the last request the picture goes, so the model no longer expects it in any widget.
      if (--held[i] == 0) std::erase_if(told, [=](const auto& one) { return one.second == i; });
    };
    for (int32_t left = round.below(20); left > 0; --left) {
      const int32_t i = round.below(3), widget = 3 + round.below(2);
      // "ask" is listed twice to make it twice as likely, so that there is more to stop and to
      // show.
      round.step({{"ask", [&] { ask(i, round.below(3), widget); }},
                  {"ask", [&] { ask(i, round.below(3), widget); }},
                  {"stop", [&] { stop(i, "Url.StopLoadCompleteByUrl"); }},
                  {"stop and destroy", [&] { stop(i, "Url.StopLoadAndDestoryByUrl"); }},
                  {"show",
                   [&] {
                     // Notices that have piled up are thrown away first; they would stand before
                     // the width and spoil the comparison.
                     notes();
                     // A picture that isn't loaded has the width 0 and can't be shown, so the
                     // widget keeps what it was told before. The call is made in both cases.
                     if (value("Url.GetTextureWidthByUrl(" + urlOf(i) + ")") != "0") told[widget] = i;
                     run("Url.SetTextureByUITexturenId(" + urlOf(i) + ", 1, " + toText(widget) + ")");
                   }},
                  {"show another",
                   [&] {
                     told.erase(widget);
                     run("Texture.SetMainTexture(1, " + toText(widget) + ", 0, 0, false)");
                   }},
                  {"the server changes", [&] { *fails = !*fails; }},
                  {"go on", [&] {
                     for (int32_t frames = round.below(9); frames > 0; --frames) runFrame(), sleepFor(0.001);
                   }}});
    }
    *fails = false;
    // The server answers properly from here on. These requests are counted in held too, so the
    // loop at the end stops them as well.
    for (int32_t i = 0; i < 3; ++i) ask(i, 0, 0);  // somebody else, who also brings what had failed
    // Picture i is 5 + i wide, so the width tells which one the widget shows.
    const auto isShown = [&](const auto& one) {
      const Texture* shown = static_cast<UITexture&>(*parts[size_t(one.first - 1)]).GetMainTexture();
      return shown && shown->width() == 5 + one.second;
    };
    // Runs until the widgets show what they were told, for at most 1000 frames. If nothing is
    // told, it ends at once.
    for (int32_t i = 0; i < 1000 && !std::ranges::all_of(told, isShown); ++i) runFrame(), sleepFor(0.001);
    for (const auto& one : told) EXPECT_TRUE(isShown(one)) << one.first << " was told " << one.second;
    // Leaves no request open, so the next round starts with nothing loaded.
    for (int32_t i = 0; i < 3; ++i)
      while (held[i] > 0) stop(i, "Url.StopLoadAndDestoryByUrl");
  });
}

TEST_F(RectBridges, ASmallFileCannotFillTheMemory) {
  LocalServer server;
  // 8192 * 513 * 4 is about 16.8 million bytes once unpacked, but as zeros they pack into a small
  // file. The picture has one row more than 2^22 pixels, and its load must end with a width of 0.
  const Bytes wide = encodePng({8192, 513, std::vector<uint8_t>(size_t(8192) * 513 * 4)});
  server.serve("/wide.png", {wide.begin(), wide.end()});
  run("url = '" + server.url("/wide.png") + "' Url.LoadTextureByUrl(url, 1, 1, 3)");
  waitForNotes();
  EXPECT_EQ(value("Url.GetTextureWidthByUrl(url)"), "0");
  run("Url.StopLoadAndDestoryByUrl(url)");
}

}  // namespace
}  // namespace client
