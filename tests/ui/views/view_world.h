// The road of a view in small: sources are packed as the packer does it and installed, and the demo's scripts for views
// run beside the managers that load them. The root and the atlases are the demo's.
#pragma once

#include <filesystem>

#include "app/phone/SafeAreaUtils.h"
#include "core/Hooks.h"
#include "core/config/Enumerations.h"
#include "core/frame/IntervalTimer.h"
#include "core/streams/CryptoUtils.h"
#include "demo/pack/types/Types.h"
#include "engine/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaSingleton.h"
#include "graphics/TextureManager.h"
#include "luabridge/Bridges.h"
#include "objects/UIObjectSingleton.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/lua/state.h"
#include "platform/object/phases.h"
#include "resources/types/CustomFontManager.h"
#include "resources/ui/UIInfoCsv.h"
#include "tests/platform/app/temp_home.h"
#include "tests/resources/resource_world.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIResource.h"
#include "ui/views/UIShowFacade.h"

namespace client {

// One row of the resource table with its packed bytes, and in `yield` what packing gave besides
// them: the scripts and the needed resources that ViewWorld installs.
struct PackedView {
  ResInfoPtr row;
  Bytes file;
  PackYield yield;
};

// The demo's root, atlases and font, and these views by their names; one without a text is the demo's. Throws what the
// packer throws.
inline std::vector<PackedView> packViews(const std::map<std::string, std::string>& views, bool onlyThese = false) {
  // Packing may be asked for several times in one process, but the classes and resource types are
  // registered just once.
  static std::once_flag registered;
  std::call_once(registered, [] {
    registerEngineClasses();
    ResType::Init();
  });
  // Cleans up on return and also when the packer throws, ending the packer's managers before the
  // folder is deleted. The process id in the name keeps test programs that run at the same time
  // apart.
  const struct Scratch {
    const std::string folder = temporaryFolder() + "/views" + std::to_string(getpid());
    ~Scratch() {
      EndPackManagers();
      deleteFolder(folder);
    }
  } scratch;
  const Sources content({scratch.folder, "demo/content"});
  std::vector<SourceRow> rows;
  // The id is the base plus the row's position in the whole list, so positions run on across
  // types: text is 61 + 0, glow 40000000 + 1, uiroot 115000000 + 8. Inserting a row shifts the ids
  // of all rows after it.
  const auto add = [&](eResType type, int32_t firstId, const std::string& name, const std::string& source) {
    rows.push_back(
        {std::make_shared<ResInfo>(name, "ui/", 1, type, 0, firstId + int32_t(rows.size())), content.find(source)});
  };
  add(eResType::eFont, 61, "text", "fonts/text.otf");
  add(eResType::eTex, 40000000, "glow", "pictures/glow.png");
  add(eResType::eUITex, 40000000, "title", "pictures/title.png");
  add(eResType::eUITex, 40000000, "backdrop", "installation/firstloading/tex_first_loading_default.jpg");
  for (const std::string name : {"common", "items0", "items1", "faces"})
    add(eResType::eUIAtlas, 100000000, name, "atlases/" + name);
  add(eResType::ePlumeResource, 115000000, "uiroot", "views/uiroot.view.json");
  // Nine rows precede the caller's views, so the first of them gets id 115000009.
  const size_t own = rows.size();
  for (const auto& [name, text] : views) {
    const std::string folder = "views/" + name, file = folder + ".view.json";
    if (!text.empty()) replaceFile(joinPath(scratch.folder, file), text, false);
    const bool isFolder = std::filesystem::is_directory("demo/content/" + folder);
    // A part gets its text written to the scratch folder but no row of its own: it exists only to
    // be used by other views.
    if (!name.starts_with("parts/")) add(eResType::ePlumeResource, 115000000, name, isFolder ? folder : file);
  }
  std::vector<PackedView> packed;
  for (size_t i = onlyThese ? own : 0; i < rows.size(); ++i) {
    // The job is given all rows even if `onlyThese` skips packing the first ones, so a view can
    // still refer to the demo's atlases and textures.
    PackJob job(rows[i], rows, content);
    Bytes file = FindPackType(rows[i].row->m_Type)->pack(job);
    packed.push_back({rows[i].row, std::move(file), std::move(job.yield)});
  }
  return packed;
}

// Made before the managers of ResourceWorld: the packer has its own.
struct ViewSources {
  // Views that a test program adds before its first test.
  static std::map<std::string, std::string>& more() {
    // A local static exists from the first call on, so views can be added while other globals are
    // still being initialized.
    static std::map<std::string, std::string> views;
    return views;
  }
  static const std::vector<PackedView>& packed() {
    // insert leaves names that are already there alone, so a test program's own "card" wins over
    // this one.
    more().insert({
        {"card", R"({"UIPanel": {}, "children": [
          {"name": "frame", "use": "parts/sprite", "bind": "UISprite"},
          {"name": "row", "PrefabBinder": {}, "children": [
            {"name": "icon", "use": "parts/icon", "pos": [30, 0], "bind": "UISprite"},
            {"name": "text", "use": "parts/label", "bind": {"text": "UILabel", "textNode": true}},
            {"name": "cell", "PrefabBinder": {}, "children": [{"name": "mark", "UIWidget": {}, "bind": "UIWidget"}]}]},
          {"name": "spare", "use": "parts/icon", "active": false, "bind": "UISprite"},
          {"name": "inner", "UIPanel": {"mDepth": 5}, "bind": "UIPanel"},
          {"name": "picture", "UITexture": {"mTexture": "@title"}}]})"},
        {"plain", R"({"UIPanel": {}, "children": [{"name": "blocker", "use": "parts/blocker", "bind": true}]})"},
        {"ui_comm_currency_bar", R"({"UIPanel": {}})"},
        {"damaged", "{}"},
    });
    // Packed once per process, at the first call; whatever is added to more() afterwards has no
    // effect.
    static const std::vector<PackedView> all = packViews(more());
    return all;
  }
  // Members are made in the order of declaration, so packing, and the ending of the packer's
  // managers, is over before `textures` is made. Keep this one first.
  const std::vector<PackedView>& all = packed();
  TextureManager textures;
  const TempHome home;
  CustomFontManager fonts;
};

// The constructor installs the packed views as files, loads the table from them and boots the
// scripts up to the open root. Tests then open views and drive everything by frames, since nothing
// moves on between calls.
class ViewWorld : protected ViewSources, public ResourceWorld {
 protected:
  static constexpr double kStep = 0.05;

  ViewWorld() {
    setManualStep(kStep);
    setResolution(160, 90, false);  // little to draw; the interface is 1280 x 720 all the same
    // In milliseconds, so 50 for each step of 0.05 seconds.
    hooks().timerDistance = [] { return kStep * 1000; };
    UIInfoCsv names;
    names.ReCreateCSVTitle();
    for (const auto& [row, file, yield] : all) {
      // The table gets the packed size, which the packer's own row leaves at 0.
      table.AddRes(
          std::make_shared<ResInfo>(row->m_OrgName, "ui/", 1, row->m_Type, int32_t(file.size()), row->m_ResID));
      names.AddUICSV({row->m_OrgName, row->m_ResID});
      const bool damaged = row->m_OrgName == "damaged";
      // The damaged view packs normally and is listed like the others; only its installed bytes
      // are replaced, so the trouble first shows when it is loaded.
      replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), damaged ? Bytes(40, 7) : file, false);
      // Drops the four characters of the extension, since scripts are keyed without it, as in
      // "Core/View".
      for (const auto& [path, text] : yield.scripts) addScript(path.substr(0, path.size() - 4), text);
      if (yield.needs.empty()) continue;
      const auto relations = std::make_shared<RESOURCERELATIONSHIP>();
      relations->m_perfResId = row->m_ResID;
      relations->ResRelations[0] = yield.needs;
      needs.AddRelationship(relations);
    }
    objects.InitSingleton();
    addUIResources();
    replaceFile(
        ResInfo::s_readonlyPath + ResInfo("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1).GetChangedShortPath(),
        WriteResinfoFile({{"resinfo", &table}, {"resourcereleaseship", &needs}, {"uiinfo", &names}}, {}));
    LoadProcess process;
    process.QuestResFileDown("table");
    // GetPercent is called before each IsOver and its result discarded; IsOver alone ends the
    // loop.
    framesUntil([&] { return process.GetPercent(), process.IsOver(); });
    objects.OnEngineInitedAndProLoadResLoaded();
    startScripts();
  }
  // The step, the timer hook and the script table are global and would reach into the next test,
  // so they are reset here. Pending callbacks get a last run while `host` still exists.
  ~ViewWorld() override {
    objects.UnInitSingleton();
    CallBackManager::Inst()->ExecuteAction();
    runFrame();
    hooks().timerDistance = nullptr;
    LuaFileUtils::allLuaFile.clear();
    setManualStep(0);
  }

  // A frame of the managers and of the scene.
  void frame() {
    // Callbacks are executed after the managers and `objects` have had their turn and before the
    // scene's own frame. Every clock gets the same kStep, so that they don't drift apart.
    runMainQueue();
    managers.OnFrame();
    pass(kStep);
    objects.SingletonUpdate(0, kStep);
    CallBackManager::Inst()->ExecuteAction();
    IntervalTimer::Inst()->SingletonUpdate(0, kStep);
    runFrame();
  }
  void wait(double seconds) {
    // Counts game time, which moves by kStep a frame: 0.2 seconds take about four frames, however
    // long they really last.
    for (const double end = gameTime() + seconds; gameTime() < end;) frame();
  }
  // Until the script's expression is true.
  bool waitFor(const std::string& condition) {
    // Gives up after 2000 frames and returns false without failing the test itself. From the
    // seventh frame on it sleeps 2 ms each time, about four seconds in all, to leave real time for
    // work outside the frames.
    for (int i = 0; i < 2000 && !is(condition); ++i) frame(), sleepFor(i > 5 ? 0.002 : 0);
    return is(condition);
  }

  void run(const std::string& code) { host.lua()->run(code, "test"); }
  // The expression's values as text.
  std::string value(const std::string& expression) {
    run("function answer() return show_(" + expression + ") end");
    return host.lua()->globals().call<std::string>("answer");
  }
  // The double `not` turns nil into false, and the parentheses keep a comparison or an `or`
  // together.
  bool is(const std::string& condition) { return value("not not (" + condition + ")") == "true"; }
  // Opens it as scripts do, into the script's global of that name; returns its find id.
  int32_t open(const std::string& global, const std::string& name, const std::string& options = "") {
    // The global has three states: nil while opening, false when it failed, otherwise the view.
    // Clearing it first keeps an earlier view from ending the wait at once, and `opened or false`
    // makes a failure end it too.
    run(global + " = nil View.open('" + name + "', {" + options + "}, function(opened) " + global +
        " = opened or false end)");
    EXPECT_TRUE(waitFor(global + " ~= nil"));
    return is(global) ? std::stoi(value(global + ".findId")) : -1;
  }

  UIObjectSingleton objects;
  LuaSingleton host;

 private:
  static void addScript(const std::string& key, const std::string& text) {
    Bytes script = ByteView(text).copy();
    // Encrypts a copy in place, so the caller's text stays readable.
    CryptoUtils::EncryptSimple(script);
    LuaFileUtils::allLuaFile[key] = std::move(script);
  }
  void startScripts() {
    for (const std::string name :
         {"Core/Tables", "Core/CallBacks", "Core/Timer", "Core/View", "Core/List", "Varnel/LuaEngineBridge"})
      addScript(name, readText("demo/content/scripts/" + name + ".lua"));
    addScript("Core/Display", "return {fit = function() end}");  // the test chooses the size
    // `attempt` calls straight through, so an error in the script isn't caught there.
    addScript("Core/Main/LuaPreloadBegin",
              "function print() end function attempt(call, ...) call(...) end "
              "require 'Core.Tables' require 'Core.CallBacks' require 'Core.Timer'");
    // show_ rounds numbers to two decimals, 0.126 to 0.13, writes a table with an x as its x, y
    // and z, and puts other tables in braces, so that tests can compare plain text.
    addScript("Core/Main/LuaPreloadEnd", R"(
      View, res, show = require 'Core.View', CCore.UI.UIResFacade, CCore.UI.UIShowFacade
      bridges, util = luaBridge.UIBridge, CCore.UI.UIUtilBridge
      function show_(...)
        local all = {...}
        for i = 1, select('#', ...) do
          local v = all[i]
          if type(v) == 'table' then v = v.x and show_(v.x, v.y, v.z) or '{' .. show_(unpack(v)) .. '}' end
          all[i] = type(v) == 'number' and ('%.12g'):format(math.floor(v * 100 + 0.5) / 100) or tostring(v)
        end
        return table.concat(all, ' ')
      end
      -- A callback id whose reports are noted in `heard`.
      heard = {}
      function hear(name) return CallBacks.add(function(ids) heard[name] = ids end, true) end
    )");
    // Has to be set before the boot, as the preload text above already uses luaBridge.
    hooks().bindBridges = bind<&bindBridges>();
    host.ReBoot_Begin();
    CsCallLuaMgr::InitLuaTable();
    run("show.InitRoot(hear 'root')");
    EXPECT_TRUE(waitFor("heard.root"));
    // Any error during setup fails here, so a test can compare `errors` as a whole with what it
    // caused itself.
    EXPECT_EQ(errors, std::vector<std::string>());
  }
};

}  // namespace client
