// What the scripts do with the start screens, and the repairs behind them.
#include "app/Global.h"
#include "app/startup/LuaSteps.h"
#include "luabridge/Bridges.h"
#include "tests/app/start_world.h"

using namespace client;

namespace {

// Puts the bridges on top of the start screens of StartWorld, so that a repair begins with a
// script's call and ends in the dialog that the player sees.
class Repairs : public StartWorld {
 protected:
  Repairs() { bindBridges(lua); }
  void call(const std::string& code) { lua.run("luaBridge.EngineBridge.CommonBridge." + code, "test"); }
  // The player agrees; the program starts anew.
  void agree() {
    EXPECT_EQ(dialog(), "修复完毕，请重新启动游戏。（确定后将关闭游戏）");
    // There is no way to decline: cancel is hidden. The restart may not happen before the click,
    // and it comes some time after it, hence waitFor.
    EXPECT_FALSE(FirstAlert::Instance()->transform().find("btn_cancel")->object().activeInHierarchy());
    EXPECT_FALSE(shown("RestartApplication"));
    click("btn_ok");
    EXPECT_TRUE(waitFor([&] { return shown("RestartApplication"); }));
  }
  LuaState lua;
};

TEST_F(Repairs, EverythingDownloadedGoesAndTheProgramStartsAnew) {
  const std::string folder = persistentFolder();
  replaceFile(folder + "/res_version.px", "7");
  replaceFile(folder + "/deep/in/file", "x");
  call("ClearGameRes()");
  // The folder itself stays, but its files go at any depth and so do its subfolders.
  EXPECT_TRUE(folderExists(folder));
  EXPECT_TRUE(listFiles(folder, "*", true).empty());
  EXPECT_TRUE(listFolders(folder).empty());
  agree();
}

TEST_F(Repairs, DownloadedScriptsGo) {
  // The second file lies beside the pack to show that this repair removes nothing else.
  const std::string pack = LuaDiffHelper::PackPath(), other = persistentFolder() + "/other";
  replaceFile(pack, "x");
  replaceFile(other, "x");
  call("ClearLuaCache()");
  EXPECT_FALSE(fileExists(pack));
  EXPECT_TRUE(fileExists(other));
  agree();
}

TEST_F(Repairs, TheLoadingScreenEndsAtTheServerSelection) {
  call("ShowFirstLoading('soon', true, 0)");
  EXPECT_EQ(FirstMeet::Instance().loadingview().lab_desc->text, "soon");
  call("UnloadFirstLoading()");
  EXPECT_FALSE(FirstMeet::HasInstance());
  // Unloading also records that the server selection was reached. The flag is static, so it is
  // reset below.
  EXPECT_TRUE(Global::HasEnterSelectServer());
  Global::setHasEnterSelectServer(false);
  // Hiding a screen that is already gone must not create it anew.
  call("HideFirstLoading(0)");
  EXPECT_FALSE(FirstMeet::HasInstance());
}

}  // namespace
