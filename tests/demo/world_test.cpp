// The demo world as people use it: packed, served and played by the programs themselves.
#include "demo/pack/World.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "platform/base/image.h"
#include "platform/base/json.h"
#include "platform/base/process.h"
#include "platform/base/text.h"
#include "platform/io/thread.h"
#include "tests/platform/app/temp_home.h"

using namespace client;

namespace {

class DemoWorld : public testing::Test {
 protected:
  DemoWorld() { std::filesystem::copy("demo/content", content, std::filesystem::copy_options::recursive); }

  PackResult pack() { return PackWorld(content, world); }

  static std::string programs() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path().string();
  }

  // The file with the settings of this player, whom `server` lets in.
  std::string settingsOf(const std::string& player, Process& server) const {
    const std::string file = world + "/" + player + ".json";
    while (!fileExists(file) && server.running()) sleepFor(0.01);
    return file;
  }

  // A start of the client up to this line; its log.
  std::string play(const std::string& until, const std::string& shot = "") {
    const std::string log = home.path + "/log.txt";
    Process server({programs() + "/demo_server", world});
    const std::string settings = settingsOf("player", server);
    std::vector<std::string> command{"timeout",  // a test that is given up leaves no client behind
                                     "1100",
                                     "env",
                                     "CLIENT_SETTINGS=" + settings,
                                     programs() + "/client",
                                     "--headless",
                                     "--frames",
                                     "6000",
                                     "--until",
                                     until,
                                     "--log",
                                     log};
    if (!shot.empty()) command.insert(command.end(), {"--shot", shot});
    const int code = Process(command).wait();
    server.end();
    EXPECT_EQ(server.wait(), 0);
    deleteFile(settings);
    const std::string text = fileExists(log) ? readText(log) : "";
    EXPECT_EQ(code, 0) << text;
    return text;
  }

  const TempHome home;
  const std::string content = home.path + "/content", world = home.path + "/world";
};

bool has(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }

}  // namespace

TEST_F(DemoWorld, InstallsUpdatesAndMendsItself) {
  EXPECT_TRUE(pack().installed);
  const std::string greeting = "The gate is open", mended = "修复完成", shot = home.path + "/shot.png";
  std::string log = play(greeting, shot);
  EXPECT_TRUE(has(log, "The valley is open.")) << "the scripts weren't updated";
  EXPECT_TRUE(has(log, "OnFuHuaOver 2")) << "the resources weren't updated";
  EXPECT_EQ(decodePicture(readFile(shot)).width, 1280);

  log = play(greeting);
  EXPECT_FALSE(has(log, "LuaDiff64_") || has(log, "diff_1to2")) << "it was up to date";

  // What was downloaded, what was copied from the installation, and a part of the installation itself.
  const std::string files = world + "/player/Android/data/files/";
  const char* lost[] = {"pack_desc_v2.px", "bytes/csv_v2.bytes", "origin_lua.zip", "buildconfig.txt"};
  for (const char* file : lost) EXPECT_TRUE(deleteFile(files + file)) << file;
  play(mended);
  for (const char* file : lost) EXPECT_TRUE(fileExists(files + file)) << file;
  EXPECT_TRUE(deleteFile(world + "/data/assets/bytes/resinfo.bytes"));
  EXPECT_TRUE(pack().installed);

  replaceFile(content + "/scripts/World/News.lua", "return 'A bridge was built.'");
  replaceFile(content + "/server/ver.txt", "0.8;0.9\r\n");  // as an editor ends it: the client would refuse it
  const PackResult edited = pack();
  EXPECT_FALSE(edited.installed);
  EXPECT_EQ(edited.packed, 0);  // scripts are one pack
  EXPECT_TRUE(fileExists(world + "/server/diff_1to" + std::to_string(edited.resources) + "_0.zip"))
      << "players may still have the first installation";
  EXPECT_TRUE(has(play(greeting), "A bridge was built."));
}

TEST_F(DemoWorld, MistakesAreToldByFileAndLine) {
  const std::string titles =
      "x\n控制列,一,二,三,四,五,六,七,八\n,id,name,folder,type,source,number,text,later\n"
      ",int,string,string,string,string,int,string,bool\n\n";
  std::vector<std::tuple<const char*, std::string, const char*>> cases{
      {"resources.csv", titles + ",4,a,b,txe,pictures/mapblack.png,,,\n", "resources.csv:6: there is no type \"txe\""},
      {"resources.csv", titles + ",4,a,b,tex,pictures/none.png,,,\n", "resources.csv:6: there is no file"},
      {"resources.csv", titles + ",4,a,b,tex,pictures/mapblack.png,,,\n,4,c,b,tex,pictures/mapblack.png,,,\n",
       "resources.csv:7: the number 4 is taken by line 6; 5 is free"},
      {"resources.csv", titles + ",20000001,a,b,tex,pictures/mapblack.png,,,\n",
       "belongs to another type; 40000001 is free"},
      {"resources.csv", titles + ",4,a,b,tex,pictures/mapblack.png,,,\n,5,a,c,tex,pictures/mapblack.png,,,\n",
       "resources.csv:7: the name \"a\" is taken"},
      {"resources.csv", titles + ",4,a,b,tex,pictures/mapblack.png,,,\n,5,A,b,uitex,pictures/mapblack.png,,,\n",
       "resources.csv:7: the name \"A\" is taken by one with other capitals"},
      {"resources.csv", titles + ",4,a,b,tex,pictures/mapblack.png\n", "resources.csv:6: the row has 5 cells"},
      {"resources.csv", titles + ",x4,a,b,tex,pictures/mapblack.png,,,\n", "resources.csv:6: id is no number"},
      {"resources.csv", titles + ",4,a,../b,tex,pictures/mapblack.png,,,\n", "resources.csv:6: the folder leads out"},
      {"tables/animation.csv", "x\n控制列,一\n,a\n,int\n\n,1\n,\n,2\n", "animation.csv:7: the row is empty"},
      {"tables/animation.csv", "x\n控制列,一,二\n,a,b\n,int,bool\n\n,1,yes\n", "animation.csv:6: b is neither 1 nor 0"},
      {"tables/animation.csv", "x\n控制列,一,二\n,a,b\n,int,text\n\n,1,a\n",
       "animation.csv:4: there is no type \"text\""},
      {"tables/animation.csv", "x\n控制列,一,二\n,a,b\n,int,float\n\n,1,\"1,5\"\n",
       "animation.csv:6: b is no number: \"1,5\""},
      {"tables/animation.csv", "x\n控制列,一,二\n,a,b\n,int,string\n\n,1,\"a\nb\"\n",
       "animation.csv:6: a quote has no end"},
      {"tables/animation.csv", "控制列;一\n;a\n;int\n\n;1\n", "animation.csv:1: the cells must have commas"},
      {"pictures/footshadow.png", "no picture", "footshadow.png"},
      {"models/lantern/lantern.tree.json", "{\n\"name\": }", "lantern/lantern.tree.json:2: "},
      {"models/lantern/wood.material.json",
       R"({"shader": "varnel/3d/normal/opaque/texture", "textures": {"_MainTxe": "@wood"}})",
       "models/lantern: the material wood sets _MainTxe"},
      {"resources.csv", titles + ",4,a,b,material,pictures/mapblack.png,,,\n", "mapblack.png: a material is a"},
      {"weather.json", "{\"maps\": [{\"name\": \"isle\",\n\"effects\": [\"hail\"]}]}",
       "weather.json:2: maps[0].effects names \"hail\", which isn't there"},
      {"weather.json", R"({"effects": [{"name": "snow", "particles": "fireflies", "rate": 200}]})",
       "effects[0].rate is from 0 to 110"},
      {"models/fireflies/fireflies.tree.json", R"({"name": "fireflies", "components": [{"type": "ParticleSystem"}]})",
       "models/fireflies: the particles of fireflies have no material"},
      {"models/lantern/cap.obj", "v 1 2 3\nv 1 x", "lantern/cap.obj:2: a number is missing"},
      {"maps/cave/map.json", R"({"id": 2, "size": [48, 48], "grounds": ["cliff"], "camera": {"fow": 3}})",
       "cave/map.json:1: camera.fow is unknown; there are: far, fov, pitch, turn"},
      {"maps/cave/map.json", "{\"id\": 2, \"size\": [48, 48], \"grounds\": [\"cliff\"],\n\"skye\": \"\"}",
       "cave/map.json:2: skye is unknown"},
      {"maps/cave/map.json", "{\"id\": 2, \"size\": [48, 48],\n\"ground\": [\"cliff\"]}",
       "cave/map.json:2: grounds is missing; is it \"ground\"?"},
      {"maps/cave/map.json",
       R"({"id": 2, "size": [48, 48], "grounds": ["cliff"], "entities": [{"model": "elm", "at": [1, 1]}]})", "\"elm\""},
      {"maps/cave/map.json", R"({"id": 1, "size": [48, 48], "grounds": ["cliff"]})", "has the id 1 too"},
      {"maps/isle/map2d.json", R"({"id": 3, "pixelsPerUnit": 0})", "isle/map2d.json:1: pixelsPerUnit"},
      {"maps/isle/map2d.json", R"({"id": 3, "entities": [{"at": [1, 1]}]})", "a model is needed"},
      {"maps/isle/map2d.json", R"({"id": 3, "entities": [{"picture": "elm", "at": [1, 1]}]})", "isle/elm.png"},
      {"models/wanderer/sprites.json", "{\n\"run\": {\"frames\": 0}}", "sprites.json:2: run needs its frames"},
      {"models/puff/puff_bones.skeleton.json", R"({"material": "@puff_paint", "slots": [{"bone": "tail"}]})",
       "there is no bone \"tail\""},
      {"sounds/tones/bank.json", R"({"events": [{"path": "event:/low", "file": "low.wav"}]})",
       "tones/bank.json: events[0].file is unknown"},
      {"sounds/tones/bank.json", replaceAll(readText(content + "/sounds/tones/bank.json"), "/Effects", "/Effect"),
       "tones/bank.json: events[1].vca is one of vca:/Music, vca:/Effects, vca:/Stories"},
      {"cuts/gate_meet.cut.json",
       replaceAll(readText(content + "/cuts/gate_meet.cut.json"), "\"display\": 4", "\"display\": 333"),
       "display is a row of tables/displayconfig.csv"},
      {"cuts/gate_bless.cut.json", R"({"seconds": 1, "sounds": [{"sound": "hum", "volume": 0.5}]})",
       "sounds[0].volume is unknown; there are: from, loop, sound, until"},
      {"maps/yard/heigth.png", "", "heigth.png: nothing reads this file; is it height.png?"},
      {"maps/cave/map.json",
       R"({"id": 2, "size": [48, 48], "grounds": ["cliff"], "entities": [{"model": "oak", "at": [240, 24]}]})",
       "cave/map.json:1: entities[0].at lies outside the map, which is 48 x 48"},
      {"models/hero/hero.glb", "<html>", "hero/hero.glb: this is a web page, no glTF file"},
      {"tables/displayconfig.csv", replaceAll(readText(content + "/tables/displayconfig.csv"), ",20000018,", ",77,"),
       "displayconfig.csv:12: the ResID is 77, but \"horse\" has the number 20000018"},
      {"tables/displayconfig.csv", replaceAll(readText(content + "/tables/displayconfig.csv"), ",wolf,", ",wulf,"),
       "displayconfig.csv:11: resources.csv has no name \"wulf\""},
      {"tables/displayconfig.csv", replaceAll(readText(content + "/tables/displayconfig.csv"), "AID20000019", "AID77"),
       "displayconfig.csv:10: Weapon_r names AID77"},
      {"tables/displayconfig.csv",
       replaceAll(readText(content + "/tables/displayconfig.csv"), "AID20000019", "ADI20000019"),
       "displayconfig.csv:10: Weapon_r has \"ADI20000019\""},
      {"tables/displayconfig.csv", replaceAll(readText(content + "/tables/displayconfig.csv"), "_1.1_", "_110_"),
       "displayconfig.csv:11: the model wolf is 1."},
      {"tables/displayconfig.csv", replaceAll(readText(content + "/tables/displayconfig.csv"), "1.4,1,2,", "1.4,1,1,"),
       "displayconfig.csv:11: the event tree \"person\" plays \"attack2\", which the model wolf doesn't have"},
      {"tables/displayconfig.csv",
       replaceAll(readText(content + "/tables/displayconfig.csv"), "a sword that was dropped,prop,1,1,0.08,0.8,0,0",
                  "a sword that was dropped,prop,1,1,0.08,0.8,0,1"),
       "displayconfig.csv:17: the model sword has no skin"},
      {"tables/animation.csv",
       replaceAll(replaceAll(readText(content + "/tables/animation.csv"), "hit", "hurt"), "die", "end"),
       "again and again:\n,13,hit,0\n,14,die,0"},
      {"tables/animation.csv", readText(content + "/tables/animation.csv") + ",13,stand,0\n",
       "animation.csv:18: the name \"stand\" is taken"},
      {"scripts/World/News.lua", "return\n'\xC9\xBD\xB9\xC8'", "News.lua:2: the text isn't UTF-8"},
      {"server/start_config.txt", "language=english|English;de|Deutsch",
       "start_config.txt: there is no file languages/de.json"},
  };
  std::string many = readText(content + "/tables/animation.csv");
  for (int i = 13; i <= 256; ++i) many += "," + std::to_string(i) + ",more" + std::to_string(i) + ",0\n";
  cases.emplace_back("tables/animation.csv", many, "animation.csv:261: there are more than 255 animations");
  std::string script = "a = 5LL\n";
  for (int i = 2; i <= 2000; ++i) script += "a = 'text " + std::to_string(i) + "'\n";
  cases.emplace_back("scripts/World/News.lua", script + "for\n", "News.lua:");
  replaceFile(content + "/tables/.~lock.animation.csv#", "a spreadsheet has it open");
  pack();
  const std::string state = readText(world + "/state.json");
  for (const auto& [file, text, message] : cases) {
    const std::string path = joinPath(content, file);
    const bool isNew = !fileExists(path);
    const Bytes good = isNew ? Bytes() : readFile(path);
    replaceFile(path, text);
    try {
      pack();
      ADD_FAILURE() << message;
    } catch (const Error& e) {
      EXPECT_TRUE(has(e.what(), message)) << e.what();
    }
    isNew ? void(deleteFile(path)) : replaceFile(path, good);
  }
  EXPECT_EQ(readText(world + "/state.json"), state);
  EXPECT_EQ(pack().packed, 0);
  const std::string rows = joinPath(content, "resources.csv");
  copyFile(content + "/pictures/glow.png", content + "/pictures/another.png");
  replaceFile(rows,
              std::string(trimmed(readText(rows))) + "\n,40000999,another,textures,tex,pictures/another.png,,,\n");
  EXPECT_EQ(pack().packed, 2) << "a new picture: its file, and the tables that name it, but no model";
  const std::string actions = joinPath(content, "tables/animation.csv");
  replaceFile(actions, readText(actions) + ",13,dance,0\n");
  EXPECT_LT(pack().packed, 20) << "a new animation: the tables and what reads them, but none of the many models";
  replaceFile(actions, readText(actions) + ",14,bow,0\n");
  const int32_t latest = pack().resources;
  const auto update = [&](int32_t from) {
    return world + "/server/diff_" + std::to_string(from) + "to" + std::to_string(latest) + "_0.zip";
  };
  EXPECT_TRUE(std::filesystem::equivalent(update(latest - 1), update(latest - 2))) << "an equal update is kept once";
  for (const auto& [file, old, text] :
       {std::tuple("installation/scenes/terrace/terrace.scene.json", R"("FX.EffectMake.CameraRotation")",
                   R"("FX.Effect.Spread", "fields": {"shader": "@varnel/filter/spread"})"),
        {"views/parts/backdrop.view.json", R"("mTexture")",
         R"("mShader": "@Unlit/Transparent Colored Add", "mTexture")"},
        {"views/parts/backdrop.view.json", R"("UITexture")", R"("MonoParams": {"p_int": 5}, "UITexture")"}}) {
    const std::string source = readText(joinPath(content, file));
    ASSERT_TRUE(has(source, old)) << file;
    replaceFile(joinPath(content, file), replaceAll(source, old, text));
  }
  EXPECT_NO_THROW(pack()) << "the client's own shaders and components are known";
}

TEST_F(DemoWorld, SpreadsheetsMaySaveTablesTheirWay) {
  const PackResult before = pack();
  const std::string file = content + "/tables/animation.csv", text = readText(file);
  const std::string padded = replaceAll(text, "\n", ",,\r\n") + ",,,,,\r\n,,,,,\r\n";
  for (const std::string& saved : {"\xEF\xBB\xBF" + padded, std::string(ByteView(toGbk(padded)).text())}) {
    replaceFile(file, saved);
    EXPECT_EQ(pack().resources, before.resources) << "it holds the same";
  }
}

TEST_F(DemoWorld, WhoPlayAtTheSameTimeMeetAndHaveAFolderEach) {
  pack();
  const std::string program = programs() + "/demo_server";
  const auto isServed = [&] { return Process({"flock", "-n", world + "/server.lock", "true"}).wait() != 0; };
  const auto settings = [&](const std::string& player, Process& server) {
    const std::string file = settingsOf(player, server);
    const Json read = parseJson(readText(file));
    deleteFile(file);
    return read;
  };
  Process first({program, world});
  const Json one = settings("player", first);
  Process second({program, world});
  const Json two = settings("player2", second);
  EXPECT_EQ(one["connect"], two["connect"]) << "they are at the same server";
  EXPECT_NE(one["folders"]["persistent"], two["folders"]["persistent"]);

  first.end();
  EXPECT_EQ(first.wait(), 0);
  EXPECT_TRUE(isServed()) << "it has left one behind";
  Process third({program, world});
  EXPECT_EQ(settings("player", third), one);
  for (Process* each : {&second, &third}) {
    each->end();
    each->wait();
  }
  while (isServed()) sleepFor(0.01);
}
