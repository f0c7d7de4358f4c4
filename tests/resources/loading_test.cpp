/*
 * Drives the resource manager frame by frame through small text resources that are parsed in
 * different ways, and checks what becomes of them: loading with their needs, callbacks, reference
 * counts, locks, unloading after a time and recovery when a file turns up late. A test fills the
 * table with add, calls loadTable, and only then loads and lets frames or time pass. Some replace
 * the source of the files, to refuse requests or to deliver the streams by hand. Several change
 * global settings and put them back.
 */
#include "core/config/EngineQualitySet.h"
#include "tests/resources/resource_world.h"

using namespace client;

namespace {

// A few dozen resources of all kinds at once. Whatever is wrong with some of them, the batch ends and each fault is
// told once.
TEST_F(ResourceWorld, ABatchEndsWhateverIsWrongWithIt) {
  constexpr eResType kinds[] = {atOnce, worker, slices};
  std::vector<int32_t> ids;
  for (int32_t id = 2000; id < 2040; ++id) {
    // From 2010 on each needs two earlier ones, so 2025 needs 2015 and 2016, and these needs form
    // chains several levels deep through all three kinds.
    const std::string need = id >= 2010 ? std::to_string(id - 10) + "_" + std::to_string(id - 9) : "";
    add(id, kinds[id % 3], "text" + std::to_string(id), need);
    ids.push_back(id);
  }
  add(3000, atOnce, "");         // no file
  add(3001, worker, "damaged");  // parses badly, each in its way
  add(3002, atOnce, "damaged");
  add(3003, slices, "damaged");
  add(3004, worker, "fine", "3000_3001_3999_2000");  // needs some of these, and one that isn't in the table
  add(3005, atOnce, "fine", "3006");                 // a circle
  add(3006, worker, "fine", "3005");
  add(3007, worker, "fine", "3007");                 // needs itself
  const ResInfoPtr broken = add(3008, atOnce, "x");  // no packed file
  // Written over the file that add has made, so that it exists but can't be unpacked.
  replaceFile(ResInfo::s_readonlyPath + broken->GetChangedShortPath(), "this was never packed");
  add(3009, eResType::eSound, "no manager");
  for (int32_t id = 3000; id < 3010; ++id) ids.push_back(id);
  loadTable();

  // Taken before anything is loaded, to show at the end that neither a resource nor its counted
  // size has been left behind.
  const int32_t before = Resource::s_uTotalNums;
  const int64_t bytes = Resource::s_uTotalSize;
  errors.clear();
  LoadProcess batch;
  for (const int32_t id : ids) batch.AddNeedDownLoadResources(id, id % 6, false);
  // A batch is over when nothing in it is still under way, failures included; m_bDone stays false
  // if something has failed. GetPercent updates both, so it is called first.
  ASSERT_TRUE(framesUntil([&] { return batch.GetPercent(), batch.IsOver(); }));
  EXPECT_FALSE(batch.m_bDone);

  std::vector<int32_t> failed;
  for (const int32_t id : ids) {
    const ResourcePtr res = resources.GetResource(id);
    if (!res || !res->IsLoaded()) failed.push_back(id);
    resources.UnLoadResource(res);
  }
  // Only their own faults make resources fail: 3004 loads without some of its needs, and 3005 to
  // 3007 load in spite of their circles. That leaves 44 of the 50 as loaded.
  EXPECT_EQ(failed, (std::vector<int32_t>{3000, 3001, 3002, 3003, 3008, 3009}));
  EXPECT_EQ(batch.m_DownLoadedResNumber, int32_t(ids.size() - failed.size()));
  for (const char* name : {"3000", "3001", "3002", "3003", "3008"})
    EXPECT_EQ(errorsWith("res" + std::string(name)), 1) << name;
  EXPECT_EQ(errorsWith("错误的资源ID,资源不存在--3999"), 1);

  // What it needs is there when a resource is parsed, but for what failed.
  const ResourcePtr some = load(2025), lame = load(3004);
  EXPECT_EQ(static_cast<TextResource&>(*some).needs, "text2015 text2016 ");
  // 3004 names four needs: 3000 and 3001 failed and give a dash each, 3999 has no row and leaves
  // no trace, and 2000 gives its text.
  EXPECT_EQ(static_cast<TextResource&>(*lame).needs, "- - text2000 ");
  resources.UnLoadResource(some);
  resources.UnLoadResource(lame);

  // All goes when its time is up, the circles too.
  batch.UnLoadResource();
  // The time is passed again in each round, because a need is let go only when its owner has been
  // destroyed, and its own time begins then.
  EXPECT_TRUE(framesUntil([&] { return pass(31), Resource::s_uTotalNums == before; }));
  EXPECT_EQ(Resource::s_uTotalSize, bytes);
}

TEST_F(ResourceWorld, CallbacksComeOnceAndInOrder) {
  for (const int32_t id : {2000, 2001, 2002}) add(id, atOnce, "text");
  loadTable();
  std::string calls;
  const OnResourceLoaded second = [&](const ResourcePtr&) { calls += "second "; };
  const OnResourceLoaded third = [&](const ResourcePtr&) { calls += "third "; };
  ResourcePtr res = load(2000, [&](const ResourcePtr& loaded) {
    calls += "first ";
    EXPECT_TRUE(loaded->IsLoaded());
    // One of those that are still to come lets go, and the rest may ask for more.
    resources.UnLoadResource(loaded, third);
    EXPECT_EQ(load(2000, second), loaded);
    load(2001, second);
    // What a callback throws has to be caught and reported, and those after it must still be
    // called.
    throw Error("a caller's mistake");
  });
  load(2000, second);
  load(2000, second);
  load(2000, third);
  EXPECT_TRUE(framesUntil([&] { return std::count(calls.begin(), calls.end(), ' ') == 4; }));
  // A few more frames, so that a callback coming once too often would show.
  frames(3);
  // third was taken out before its turn. second is passed to four loads but called three times,
  // while the references below count every request.
  EXPECT_EQ(calls, "first second second second ");
  EXPECT_EQ(errorsWith("a caller's mistake"), 1);
  // One of the manager, four from the loads outside, less the one let go in the callback and plus
  // the one asked for there: 1 + 4 - 1 + 1 = 5.
  EXPECT_EQ(res->GetRef(), 5);  // one is the manager's
}

TEST_F(ResourceWorld, AnUnusedResourceStaysForItsTime) {
  add(2000, atOnce, "text");
  add(2001, atOnce, "other", "2000");
  loadTable();
  ResourcePtr res = load(2001);
  ASSERT_TRUE(framesUntil([&] { return res->IsLoaded(); }));
  const ResourcePtr need = res->GetNeedResource(2000);

  resources.UnLoadResource(res);
  pass(20);
  EXPECT_EQ(load(2001), res);  // it is taken back, with its whole time
  resources.UnLoadResource(res);
  pass(20);
  // 40 have passed since it was first let go, but only 20 since the second time, which is what
  // counts.
  EXPECT_FALSE(res->IsDestroyed());
  res->SetLockResource(true);
  pass(100);
  EXPECT_FALSE(res->IsDestroyed());
  // A lock extends to the needs, or a locked resource could lose its parts.
  EXPECT_TRUE(need->IsLockResource());
  res->SetLockResource(false);
  // The 20 from before the lock aren't forgotten, so 11 more are enough to exceed its time.
  pass(11);
  EXPECT_TRUE(res->IsDestroyed());
  EXPECT_EQ(res->GetResInfo()->m_ResID, 2001);  // stays readable
  // Its owner held it until just now, so its own time has barely begun; the call below doesn't
  // wait for that.
  EXPECT_FALSE(need->IsDestroyed());
  resources.UnLoadUnRefResource();
  EXPECT_TRUE(need->IsDestroyed());

  const ResourcePtr again = load(2001);
  EXPECT_NE(again, res);
  resources.UnLoadResource(again);  // while it loads: that goes on, then its time runs
  ASSERT_TRUE(framesUntil([&] { return again->IsLoaded(); }));
  pass(0);
  pass(31);
  EXPECT_TRUE(again->IsDestroyed());
}

TEST_F(ResourceWorld, UnusedResourcesGoAtOnceWhenThereAreTooMany) {
  add(2000, atOnce, "text");
  loadTable();
  const ResourcePtr res = load(2000);
  ASSERT_TRUE(framesUntil([&] { return res->IsLoaded(); }));
  resources.UnLoadResource(res);
  frames(1);
  EXPECT_FALSE(res->IsDestroyed());
  // Pretends that far too much memory is in use. The same amount is subtracted afterwards instead
  // of restoring the old value, since destroying the resource changes the total in between.
  Resource::s_uTotalSize += int64_t(1) << 50;
  frames(1);
  Resource::s_uTotalSize -= int64_t(1) << 50;
  EXPECT_TRUE(res->IsDestroyed());
}

TEST_F(ResourceWorld, WhatCouldNotBeHadComesByItself) {
  const ResInfoPtr row = add(2000, atOnce, "");
  loadTable();
  std::string told;
  const auto by = [&told](const char* who) {
    return OnResourceLoaded([=, &told](const ResourcePtr&) { told += who; });
  };
  // Kept in a variable because UnLoadResource needs the same callback to find the one that is to
  // be dropped.
  const OnResourceLoaded leaver = by("leaver ");
  const ResourcePtr res = load(2000, by("first "));
  load(2000, leaver);
  ASSERT_TRUE(framesUntil([&] { return res->IsLoadEnd(); }));
  pass(20);  // it isn't there then, either
  frames(3);
  resources.UnLoadResource(res, leaver);
  EXPECT_EQ(load(2000, by("late ")), res);
  EXPECT_TRUE(res->IsLoadEnd() && !res->IsLoaded()) << "nobody is held up by it";
  replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), UtilCompress::CompressInZlib("text"));
  // The file is there now, but a failed resource is tried again only after some time, so these
  // frames change nothing.
  frames(3);
  EXPECT_EQ(told, "") << "it isn't asked for in every frame";
  pass(60);
  EXPECT_TRUE(framesUntil([&] { return res->IsLoaded(); }));
  // The failure in between has not used up the callbacks: those who stayed are told in the order
  // they asked, and leaver is not among them.
  EXPECT_EQ(told, "first late ");
  EXPECT_EQ(errors.size(), 1u) << "it is told once";
  // The manager, first and late; the reference of leaver was given back with its callback.
  EXPECT_EQ(res->GetRef(), 3);
}

// Nor does it come for those who have left: it ends, and a later request begins anew.
TEST_F(ResourceWorld, NobodyAsksForWhatNobodyWants) {
  const ResInfoPtr row = add(2000, atOnce, "");
  loadTable();
  const ResourcePtr res = load(2000);
  ASSERT_TRUE(framesUntil([&] { return res->IsLoadEnd(); }));
  resources.UnLoadResource(res);
  replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), UtilCompress::CompressInZlib("text"));
  // Ten times 3.1 makes 31, just beyond the time an unused resource stays, though no single pause
  // comes near it.
  for (int i = 0; i < 10; ++i) {  // asking for it doesn't begin its time anew
    resources.UnLoadResource(load(2000));
    pass(3.1f);
  }
  // The file has been there since before the loop, yet nobody held the resource, so it was not
  // fetched.
  EXPECT_TRUE(res->IsDestroyed() && !res->IsLoaded());
  const ResourcePtr good = load(2000);
  EXPECT_TRUE(framesUntil([&] { return good->IsLoaded(); }));
}

// It is made without what can't be had; once that has come, the next one is whole.
TEST_F(ResourceWorld, OneThatLacksSomethingIsMadeAnew) {
  const ResInfoPtr inner = add(2000, worker, "");
  add(2001, atOnce, "middle", "2000");
  add(2002, slices, "outer", "2001");
  loadTable();
  // Looks one level down: for 2002 it returns what its part 2001 has found of 2000, so it shows
  // whether a change at the bottom reaches the top.
  const auto needsOf = [&](const ResourcePtr& res) {
    EXPECT_TRUE(framesUntil([&] { return res->IsLoaded(); }));
    return static_cast<TextResource&>(*res->DependResource().m_listNeedResource.at(0)).needs;
  };
  const ResourcePtr lame = load(2002);
  EXPECT_EQ(needsOf(lame), "- ");
  EXPECT_EQ(load(2002), lame) << "another one would be no better";
  resources.UnLoadResource(lame);
  replaceFile(ResInfo::s_readonlyPath + inner->GetChangedShortPath(), UtilCompress::CompressInZlib("text"));
  pass(60);
  // The news has to climb two levels, from 2000 to 2001 and on to 2002, which itself lacks nothing
  // directly.
  ASSERT_TRUE(framesUntil([&] { return lame->IsOutdated(); }));

  const ResourcePtr whole = load(2002);
  EXPECT_EQ(needsOf(whole), "text ");
  EXPECT_FALSE(lame->IsDestroyed()) << "somebody shows it";
  resources.UnLoadResource(lame);
  // An outdated resource is of no use to later requests, so it goes within frames of being let go
  // and doesn't wait out its time.
  frames(2);
  EXPECT_TRUE(lame->IsDestroyed());
  EXPECT_EQ(load(2002), whole);
}

// Whoever shows it has it without that part.
TEST_F(ResourceWorld, APartThatComesWhileItsWholeIsReadIsStillMissing) {
  const ResInfoPtr inner = add(2000, atOnce, "");
  add(2001, slices, "outer", "2000");
  loadTable();
  const ResourcePtr outer = load(2001);
  // The test has to step in while the parsing is under way, so the outer one is of the kind that
  // takes several frames.
  ASSERT_TRUE(framesUntil([&] { return outer->m_bParsing; }));
  const ResourcePtr part = outer->GetNeedResource(2000);
  static_cast<TextResource&>(*part).text = "it has come";
  ASSERT_TRUE(framesUntil([&] { return outer->IsLoaded(); }));
  EXPECT_TRUE(outer->IsOutdated());
}

TEST_F(ResourceWorld, WhatWaitsForItsNeedsLoadsAtAnySpeed) {
  add(2000, worker, "part");
  add(2001, atOnce, "whole", "2000");
  loadTable();
  const int32_t usual = std::exchange(EngineQualitySet::s_LoadSpeed, 0);
  // An ASSERT would leave the test on failure and skip the next line, and the speed of 0 would
  // stay for the tests that follow.
  EXPECT_TRUE(framesUntil([whole = load(2001)] { return whole->IsLoaded(); }));
  EngineQualitySet::s_LoadSpeed = usual;
}

TEST_F(ResourceWorld, ABatchIsDoneWhenAllItsResourcesAndStepsAre) {
  struct Step : LoadProcessSub {
    bool isDone = false;
    bool IsDone() override { return isDone; }
    float GetPercent() override { return isDone; }
  };
  add(2000, atOnce, "text");
  add(2001, slices, "text");
  loadTable();
  LoadProcess batch;
  const auto step = std::make_shared<Step>(), other = std::make_shared<Step>();
  for (const auto& each : {step, other}) batch.AddSubProcess(each);
  // With no resources the share is full at once, so m_bDone has to depend on the steps as well.
  EXPECT_EQ(batch.GetPercent(), 1) << "as there are no resources";
  EXPECT_FALSE(batch.m_bDone || batch.IsOver());
  other->isDone = true;
  for (int i = 0; i < 2; ++i) batch.AddNeedDownLoadResources(2000, 1, false);
  // The second request for the same resource isn't counted, or the batch would wait for two.
  EXPECT_EQ(batch.m_TotleDownLoadResNumber, 1);
  EXPECT_LT(batch.GetPercent(), 1);
  ASSERT_TRUE(framesUntil([&] { return load(2000)->IsLoaded(); }));
  other->isDone = false;
  // All resources are loaded, but the percentage stops short of 1 as long as a step is open.
  EXPECT_NEAR(batch.GetPercent(), 0.98f, 0.0001f);
  EXPECT_FALSE(batch.m_bDone);
  step->isDone = other->isDone = true;
  EXPECT_EQ(batch.GetPercent(), 1);
  EXPECT_TRUE(batch.m_bDone);

  batch.AddNeedDownLoadResources(2001, 1, false);
  EXPECT_EQ(batch.GetPercent(), 1) << "until it is told otherwise";
  // m_bDone holds the result once it is reached; it must be cleared by hand before resources added
  // later are looked at.
  batch.m_bDone = false;
  EXPECT_LT(batch.GetPercent(), 1);
  EXPECT_TRUE(framesUntil([&] { return batch.GetPercent(), batch.m_bDone; }));
  EXPECT_TRUE(load(2001)->IsLoaded());
}

TEST_F(ResourceWorld, UnlockingGivesBackOnlyWhatThePreloadForgot) {
  add(2000, atOnce, "text");
  loadTable();
  LoadProcess preload;
  // Takes a locked reference on behalf of the preload. With the manager's and the user's the count
  // is then 3, and 2 is what must remain whenever the preload's share has been given back, exactly
  // once.
  const auto fill = [&] {
    preload.ResetLoadProcess();
    preload.AddNeedDownLoadResources(2000, 1, true);
    EXPECT_TRUE(framesUntil([&] { return preload.GetPercent(), preload.m_bDone; }));
  };
  fill();
  const ResourcePtr res = load(2000);  // a user
  EXPECT_TRUE(res->IsLockResource());
  // Unlocking and Clear together may give back one reference, not two, or the user would lose his.
  resources.UnLockResource(2000);
  preload.Clear();
  EXPECT_EQ(res->GetRef(), 2);
  resources.UnLockResource(2000);  // nothing of a preload is left
  EXPECT_EQ(res->GetRef(), 2);
  fill();
  preload.ResetLoadProcess();  // gives back its own
  resources.UnLockResource(2000);
  EXPECT_EQ(res->GetRef(), 2);
  fill();
  // The reverse order of the round before: unlocking comes first, and the reset must then find
  // nothing left to return.
  resources.UnLockResource(2000);
  preload.ResetLoadProcess();
  EXPECT_EQ(res->GetRef(), 2);
  resources.LoadResourceByID(2000, {}, 1, 0, {}, true);  // without a batch
  EXPECT_EQ(res->GetRef(), 3);
  resources.UnLockResource(2000);
  EXPECT_EQ(res->GetRef(), 2);
  resources.LoadResourceByID(2000, {}, 1, 0, {}, true);
  // The count goes from 3 to 1, so the locked load has lost its reference too. Unlocking must not
  // take the manager's, which the last line shows: 1 and a new load make 2.
  for (int i = 0; i < 2; ++i) resources.UnLoadResource(res);  // all have let go
  resources.UnLockResource(2000);
  EXPECT_EQ(load(2000)->GetRef(), 2);
}

TEST_F(ResourceWorld, UnlockingLetsGoOfWhatWasReplacedToo) {
  const ResInfoPtr part = add(2000, worker, "");
  add(2001, worker, "another part");
  add(2002, atOnce, "whole", "2000_2001");
  loadTable();
  const int32_t before = Resource::s_uTotalNums;
  LoadProcess preload;
  preload.AddNeedDownLoadResources(2002, 1, true);
  EXPECT_TRUE(framesUntil([&] { return preload.GetPercent(), preload.m_bDone; }));
  // The preload forgets the locked resource without letting go of it, so only UnLockResource can
  // free it now.
  preload.Clear();
  replaceFile(ResInfo::s_readonlyPath + part->GetChangedShortPath(), UtilCompress::CompressInZlib("text"));
  pass(60);
  // Looked up in the manager's map and not with load, which would take a reference and keep the
  // part alive to the end.
  EXPECT_TRUE(framesUntil([&] { return resources.GetManager(worker)->GetMapResource().get(2000)->IsLoaded(); }));
  // The first 2002 was made without 2000, so this request gets a new one. Unlocking by number must
  // still reach the old one that the lock holds, or the final count would stay above before.
  resources.UnLoadResource(load(2002));  // another one, with that part
  resources.UnLockResource(2002);
  EXPECT_TRUE(framesUntil([&] { return pass(31), Resource::s_uTotalNums == before; }));
}

TEST_F(ResourceWorld, OnlyAFewAreAskedForInAFrame) {
  struct Busy : ResourceSource {
    int asked = 0, waiting = 0;
    // Counts the request and declines it, so all the resources stay in the queue and are there to
    // be asked for in the next frame.
    bool HelpMe(const ResourcePtr&) override { return ++asked, false; }
    void AdjustDownloadHelper(int32_t n) override { waiting = n; }
  };
  for (int32_t id = 2000; id < 4000; ++id) add(id, atOnce, "");
  loadTable();
  auto owned = std::make_unique<Busy>();
  // The pointer is handed over below, but the object stays where it is, so the reference can still
  // read its counters.
  Busy& busy = *owned;
  ResourceSource::SetInst(std::move(owned));
  for (int32_t id = 2000; id < 4000; ++id) load(id, {}, id % 2 ? 0 : 9);
  // The loads themselves may have asked already; only the requests of the next frame are to count.
  busy.asked = 0;
  frames(1);
  EXPECT_EQ(busy.waiting, 2000);
  // The limit keeps a long queue from holding up a frame: 2000 are waiting and fewer than 110 are
  // asked for, or 6 without parallel loading.
  EXPECT_LT(busy.asked, 110);
  GlobalConfig::s_ResParallelDownLoad = false;
  busy.asked = 0;
  frames(1);
  GlobalConfig::s_ResParallelDownLoad = true;
  EXPECT_EQ(busy.asked, 6);
}

namespace {
// Accepts each request but delivers nothing, so a resource stays in loading until the test gives
// it a stream. That fixes the order in which files arrive.
struct ByHand : ResourceSource {
  bool HelpMe(const ResourcePtr&) override { return true; }
};
}  // namespace

TEST_F(ResourceWorld, AskedForTwiceWithoutAFileItIsParsedOnce) {
  add(2000, atOnce, "part");
  add(2001, atOnce, "", "2000");
  loadTable();
  ResourceSource::SetInst(std::make_unique<ByHand>());
  int32_t loads = 0;
  const auto ask = [&] {
    return resources._ImpLoadResourceByID(resources.GetResInfo(2001), [&](const ResourcePtr&) { ++loads; });
  };
  const ResourcePtr whole = ask(), part = whole->GetNeedResource(2000);
  // The stream is set without OnDownLoadend; the next frame has to notice it by itself.
  whole->SetStream(std::make_shared<KerrowStream>(UtilCompress::CompressInZlib("whole")));
  frames(1);  // now it waits for its part
  // A second request while it waits must join the first and not start it anew, even though the
  // table has no file for it.
  EXPECT_EQ(ask(), whole);
  EXPECT_EQ(load(2001), whole);
  frames(1);
  part->SetStream(std::make_shared<KerrowStream>(UtilCompress::CompressInZlib("part")));
  resources.OnDownLoadend(part);
  frames(3);
  // Both callers of ask are told once each, though there was a single parse.
  EXPECT_EQ(loads, 2);
  EXPECT_EQ(static_cast<TextResource&>(*whole).needs, "part ");
}

TEST_F(ResourceWorld, AStoppedRequestCanBeMadeAgain) {
  add(2000, atOnce, "part");
  add(2001, atOnce, "whole", "2000");
  loadTable();
  ResourceSource::SetInst(std::make_unique<ByHand>());
  const ResourcePtr whole = load(2001), part = whole->GetNeedResource(2000);
  for (const ResourcePtr& res : {whole, part}) {
    res->SetStream(std::make_shared<KerrowStream>(UtilCompress::CompressInZlib("text")));
    resources.OnDownLoadend(res);
    // Stopped after its own file has come and before that of its part, so the arrival of the part
    // must not set it going again.
    if (res == whole) resources.StopDownLoad(whole);  // it waits for its part
  }
  frames(3);
  EXPECT_TRUE(part->IsLoaded() && !whole->IsLoaded());
  // Takes the manual source away, so that the new request finds its file in the usual way.
  ResourceSource::SetInst(nullptr);
  EXPECT_EQ(load(2001), whole);
  EXPECT_TRUE(framesUntil([&] { return whole->IsLoaded(); }));
}

TEST_F(ResourceWorld, EndsWhileWorkersParse) {
  // Long texts keep the workers busy, and all but the first need 2000, so many are still waiting
  // when the test ends.
  for (int32_t id = 2000; id < 2100; ++id) add(id, worker, std::string(100000, 'x'), id == 2000 ? "" : "2000");
  loadTable();
  for (int32_t id = 2000; id < 2100; ++id) load(id);
  // It stops here on purpose without waiting: what is tested is that the world can be taken down
  // while parsing goes on.
  frames(6);
}

}  // namespace
