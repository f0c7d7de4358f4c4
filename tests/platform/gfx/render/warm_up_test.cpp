/*
 * Plays several starts of the program in one process to check that programs drawn in one start are
 * compiled in the next, before anything is drawn. Each start loads the pack afresh and runs the
 * warm-up to its end; the list in the file is what carries over between starts. The count of
 * compiled programs of one shader tells whether a list was followed, ignored or thrown away.
 */
#include "platform/gfx/render/warm_up.h"

#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/io/file.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class WarmUpTest : public SceneTest {
 protected:
  // The file's name is declared below but is set before this body runs, as members are initialized
  // first.
  WarmUpTest() { deleteFile(file); }
  ~WarmUpTest() override { deleteFile(file); }

  // As a new start does. The shaders have no programs yet.
  size_t start(const std::string& firstList = "", const std::string& moreSource = "") {
    ShaderPack::Files files = ShaderPack::readFolder("assets/shaders");
    files["mesh.glsl"] += moreSource;
    files["programs.tsv"] = firstList;
    ShaderPack::load(files);
    beginWarmUp(file);
    while (warmUp(1)) {
    }
    return compiled();
  }
  static size_t compiled() { return Shader::find(kSolid)->programs().compiledCount(); }
  static void draw() {
    addCamera();
    addQuad({}, {2, 2}, kRed, kSolid);
    drawFrame();
  }

  // The process id keeps test runs at the same time from sharing a list.
  const std::string file = temporaryFolder() + "/programs" + std::to_string(getpid()) + ".tsv";
};

TEST_F(WarmUpTest, TheNextStartMakesWhatWasDrawn) {
  EXPECT_EQ(start(), 0u);
  draw();
  EXPECT_EQ(compiled(), 1u);
  EXPECT_EQ(start(), 1u);
  const std::string list = readText(file);
  draw();
  EXPECT_EQ(compiled(), 1u) << "its first draw makes nothing";
  EXPECT_EQ(readText(file), list) << "and is noted once";

  EXPECT_EQ(start(std::string(kSolid) + "\t0\t\t2\n"), 1u) << "another pack: its own list in place of the player's";
  EXPECT_TRUE(Shader::find(kSolid)->programs().get(0, 0, 2));
  // Still one: the program just fetched was the one from the pack's list. Had the player's old
  // entry been followed too, there would be two.
  EXPECT_EQ(compiled(), 1u);
  EXPECT_EQ(readText(file).find(kSolid), std::string::npos);
}

TEST_F(WarmUpTest, WhatTheDriverRefusesStopsNothing) {
  const std::string refused = std::string(kSolid) + "\t0\t\t2\n", good = std::string(kSolid) + "\t0\t\t0\n";
  // The refused program stands first, so the good one is reached just when the warm-up goes on
  // after a failure.
  start(refused + good, "\n#ifdef SKINNED\n#error not here\n#endif\n");
  EXPECT_FALSE(Shader::find(kSolid)->programs().get(0, 0, 2));
  EXPECT_TRUE(Shader::find(kSolid)->programs().get(0, 0, 0));
  EXPECT_EQ(compiled(), 2u) << "both were tried";
}

TEST_F(WarmUpTest, ABrokenListIsBegunAnew) {
  start();
  const std::string head = readText(file), good = std::string(kSolid) + "\t0\t\t0\n", solid = kSolid;
  // Several of these hold a good line before the bad one, and still nothing may be compiled: one
  // fault discards the whole list. The last needs its length of 6, as a plain literal would end at
  // the zero byte.
  for (const std::string& bad :
       {std::string("no list"), head + good + "cut o", head + good + solid + "\t99\t\t0\n",
        head + solid + "\t-1\t\t0\n", head + solid + "\t0\tNOT_THERE\t0\n", head + solid + "\t0\t\t1000000\n",
        head + "unknown\t0\t\t0\n", head + std::string(1 << 20, '\n'), head + std::string("\0\t\t\t\xff\n", 6)}) {
    replaceFile(file, bad);
    EXPECT_EQ(start(), 0u) << bad.substr(0, 200);
    EXPECT_EQ(readText(file), head) << bad.substr(0, 200);
  }
  deleteFile(file);
  makeFolders(file);  // something in the way
  EXPECT_EQ(start(), 0u);
  draw();
  deleteFolder(file);
}

// Made by playing; assets/shaders/README.md tells how.
TEST_F(WarmUpTest, TheFirstListNamesWhatThereIs) {
  std::string said;
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind) { said += text; };
  logged().add(listener);
  ShaderPack::load(ShaderPack::readFolder("assets/shaders"));
  beginWarmUp(file);
  while (warmUp(1)) {
  }
  // Removed before the checks, because the listener writes to a local string that ends with this
  // test.
  logged().remove(listener);
  EXPECT_EQ(said, "");
  EXPECT_GT(compiled(), 0u);
}

}  // namespace
}  // namespace platform
