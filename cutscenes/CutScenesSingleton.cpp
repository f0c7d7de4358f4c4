/*
 * Leads a chain of cuts from the request to its end. ActiveCutScenes checks the links, want
 * records them, takeWanted asks the store again in each frame until all files are there, play
 * updates the current cut, and Stop either wants the succeeding cut or ends the chain. Two flags
 * guard against calls from within: mbInEndCallback refuses those that would change the chain while
 * an end is told, and m_inUpdate puts a Stop off until the update has returned. The backup is made
 * with the first cut and kept across the following ones until endChain restores it.
 */
#include "cutscenes/CutScenesSingleton.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "cutscenes/CutSceneContext.h"
#include "cutscenes/CutScenes.h"
#include "cutscenes/CutScenesResource.h"
#include "cutscenes/preview/CutSceneViewer.h"
#include "objects/ObjectSingleton.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

using enum eCutSceneResInspectionResult;

namespace {

// Holds a flag up for a scope, also when an exception leaves it. It ends with false and not with
// the former value, so two of them on the same flag must not be nested.
struct Raised {
  explicit Raised(bool& flag) : flag(flag) { flag = true; }
  ~Raised() { flag = false; }
  bool& flag;
};

// This installation lacks it.
bool isMissing(int32_t cut) { return !ResourceSingleton::Inst()->HasResource(cut); }

void refuseInEndCallback(const std::string& operation) {
  LDebug::Error("CutScenesSingleton." + operation, " must not be called from the end callback of a cutscene");
}

}  // namespace

// Chains

CutScenesSingleton::Link CutScenesSingleton::linkTo(const std::string& name, CutSceneContextPtr context) {
  // A link has a context even when the caller gave none, so the code below follows the pointer
  // without a test and can tell links apart by it.
  return {name, CutSceneStore::IdOf(name), context ? std::move(context) : std::make_shared<CutSceneContext>()};
}

// One round of a chain that leads back into itself.
std::vector<CutScenesSingleton::Link> CutScenesSingleton::chainFrom(const Link& first) {
  std::vector<Link> chain{first};
  for (;;) {
    const CutSceneContext& last = *chain.back().context;
    // Compares contexts and not names. If A leads to B and B's context names A with A's own
    // context again, the chain is A, B; the same cut with another context would be a further link.
    if (last.mSucceedingCut.empty() || std::ranges::count(chain, last.mSucceedingCutContext, &Link::context))
      return chain;
    chain.push_back(linkTo(last.mSucceedingCut, last.mSucceedingCutContext));
  }
}

const CutSceneContext* CutScenesSingleton::lastListener(std::span<const Link> chain) {
  // Tests before it counts down, so index 0 is still visited and an empty span gives none.
  for (size_t i = chain.size(); i-- > 0;)
    if (chain[i].context->funOnCutSceneEnd) return chain[i].context.get();
  return nullptr;
}

// Starting

bool CutScenesSingleton::ActiveCutScenes(const std::string& cutName, CutSceneContextPtr context) {
  if (IsBusy())
    return LDebug::Warning("CutScenesSingleton.ActiveCutScenes can't be called while a cutscene plays"), false;
  if (mbInEndCallback) return refuseInEndCallback("ActiveCutScenes"), false;

  const Link head = linkTo(cutName, std::move(context));
  if (head.id == 0) {
    LDebug::Error("CutSceneSington.ActiveCutScenes resID = 0 , cutName = ", cutName);
    CutSceneStage::AskForUIRoot();
    return false;
  }
  const std::vector<Link> chain = chainFrom(head);
  // When nobody listens from there on, what comes before it is played.
  const auto missing = std::ranges::find_if(chain, isMissing, &Link::id);
  // Only listeners from the first missing cut on count. In A, B, C without B, a listener of C is
  // told at once and nothing plays; if only A listens, A is played and want cuts the rest off.
  // With nothing missing the span is empty.
  if (const CutSceneContext* listener = lastListener({missing, chain.end()})) {
    const auto last = std::ranges::find_if(chain.rbegin(), chain.rend(), isMissing, &Link::id);
    logInfo(last->name + " is missing: the cutscene is not played");
    listener->funOnCutSceneEnd(cutName, listener->mCallBackCutID, listener->mCallBackIDEnd);
    return false;
  }
  want(head);
  CutSceneStage::AskForUIRoot();
  return true;
}

// The link is taken by value, because Stop passes *m_succeeding, which follow resets in here.
void CutScenesSingleton::want(Link link) {
  m_chain = chainFrom(link);
  // Before a name that is unknown, or a cut that is missing, the chain ends.
  const auto ends = [](int32_t cut) { return cut == 0 || isMissing(cut); };
  // The search begins at the second link. The first stays even if it is missing: takeWanted then
  // finds it lost and the chain is given up, and m_chain.front() exists as long as something is
  // wanted.
  m_chain.erase(std::ranges::find_if(m_chain.begin() + 1, m_chain.end(), ends, &Link::id), m_chain.end());
  for (const Link& one : m_chain) m_store.DropLost(one.id);
  m_wanted = true;
  follow(link.context->mSucceedingCut, link.context->mSucceedingCutContext);
  takeWanted();
}

// Forgets the former successor before it looks at the name, so an empty or unknown name leaves
// none. JumpToCut with an unknown name therefore ends the chain.
void CutScenesSingleton::follow(const std::string& name, CutSceneContextPtr context) {
  m_succeeding.reset();
  if (name.empty()) return;
  if (Link next = linkTo(name, std::move(context)); next.id != 0)
    m_succeeding = std::move(next);
  else
    LDebug::Error("CutSceneSington.SetSucceedingCut resID = 0 , cutName = ", name);
}

// Once the files of the whole chain are there, so that it isn't broken off in the middle.
void CutScenesSingleton::takeWanted() {
  std::shared_ptr<CutScenes> first;
  mCheckResult = eAllExist;
  // A copy, because a callback within Get may stop the cut or ask for another, which changes
  // m_chain during the loop. The first link's context then shows whether this is still the same
  // request.
  const std::vector<Link> chain = m_chain;
  for (const Link& link : chain) {
    const CutSceneStore::Found found =
        isMissing(link.id) ? CutSceneStore::Found{.lost = true} : m_store.Get(link.id, 2, chain.front().context);
    // Who is told of a file that is there may have stopped it.
    if (m_chain.empty() || m_chain.front().context != chain.front().context) return;
    if (found.lost) return void(mCheckResult = eSomeLost);
    // Goes on to the remaining links, so that one pass asks for all files. The result stays
    // eChecking, which makes play call again in the next frame.
    if (!found.cut) mCheckResult = eChecking;
    if (&link == &chain.front()) first = found.cut;
  }
  if (mCheckResult != eAllExist) return;
  m_wanted = false;
  m_curCutScene = first;
  lendGameTo(*first);
  first->Init(m_chain.front().context);
}

// Before its items are made: its camera already moves then.
void CutScenesSingleton::lendGameTo(const CutScenes& cut) {
  CutSceneViewer::Close();  // it has borrowed the same, and its figures would stand in the picture
  // Made once for a chain: a second cut would otherwise take what the first has changed for the
  // state of the game.
  if (!m_backup) m_backup = std::make_unique<GameStateBackup>();
  if (cut.Data().mbTrueWorld) return;
  m_backup->KeepOwnCamera(*Ref<Camera>(CutSceneStage::WorldOf(cut.Data()).GetCamera()));
  ObjectSingleton::Inst()->picking().Suspend(true);
}

// The game may have set it since it asked for the cut.
void CutScenesSingleton::keepMainCamera() {
  // Once the cut is active, or another of the chain has played before it, the camera may stand
  // where a cutscene has put it, and that must not be kept as the game's.
  if (!m_curCutScene->IsActive() && !mIsCutting && !m_curCutScene->Data().mbTrueWorld) m_backup->KeepMainCamera();
}

// A frame

void CutScenesSingleton::SingletonUpdate(float fTime, float fDTime) {
  if (!IsBusy()) return;
  // The next cut sets its stage in the same frame, so that none is drawn without one.
  if (play(fTime, mEditorPlaying ? mDelta : fDTime) && IsBusy()) play(fTime, 0);
}

// True when a cut has ended.
bool CutScenesSingleton::play(float fTime, float fDTime) {
  if (m_wanted && mCheckResult == eChecking) takeWanted();
  const std::shared_ptr<CutScenes> cut = m_curCutScene;
  if (cut && !cut->IsActive()) {
    keepMainCamera();
    // A root that is still awaited is no failure; the cut just doesn't count as lost yet.
    const bool noRoot = cut->Data().mbHaveUIItem && !CutSceneStage::HasUIRoot() && !CutSceneStage::IsUIRootAwaited();
    if (noRoot || cut->IsLost()) mCheckResult = eSomeLost;
  }
  if (mCheckResult == eSomeLost) return giveUp(), false;
  if (!cut) return false;

  {
    const Raised updating(m_inUpdate);
    // An end of its own is noted as false, which keeps the successor. If a callback has called
    // Stop(true) during the same Update, value_or leaves that true in place.
    if (cut->CheckActive(fTime) && !m_stopAfterUpdate && !cut->Update(fDTime))
      m_stopAfterUpdate = m_stopAfterUpdate.value_or(false);
  }
  // Asks whether a stop is noted, not which: a noted false stops the cut as well. It is taken out
  // before Stop runs, or the next cut would be stopped by it too.
  if (!m_stopAfterUpdate) return false;
  Stop(*std::exchange(m_stopAfterUpdate, std::nullopt));
  return true;
}

// Ending

void CutScenesSingleton::Stop(bool bStopSucceedingCut) {
  if (mbInEndCallback) return refuseInEndCallback("Stop,");
  // Several requests in one update are joined: Stop(false) and Stop(true), in either order, give
  // true, and the successor is dropped.
  if (m_inUpdate) return void(m_stopAfterUpdate = m_stopAfterUpdate.value_or(false) || bStopSucceedingCut);
  mEditorPlaying = isShake = false;
  mEditorTime = mDelta = 0;
  if (!IsBusy()) return;

  // A copy, since want and endChain replace or clear m_chain below.
  const Link stopped = m_chain.front();
  if (bStopSucceedingCut) m_succeeding.reset();
  if (m_curCutScene) {
    keepMainCamera();
    const Raised ending(mbInEndCallback);
    m_curCutScene->Stop();
  } else {
    tellEnd(stopped.context.get(), stopped.name);
  }
  clearCurrent();
  if (stopped.context->mbAutoDelete) m_store.Drop(stopped.id);

  if (m_succeeding) {
    // Set before want, which may take the next cut and call its Init at once.
    mIsCutting = true;
    want(*m_succeeding);
  } else {
    endChain(stopped.name);
  }
  if (mCutScenePreview) mCutScenePreview->CorrectSceneCam();
}

// Unlike Stop, it tries no successor and tells one listener for the whole chain, under the name of
// its first link. The copy of the chain keeps that listener's context alive during the call.
void CutScenesSingleton::giveUp() {
  const std::vector<Link> chain = m_chain;
  logWarning("the cutscene " + chain.front().name + " is not played: something that it needs is missing or damaged");
  m_succeeding.reset();
  tellEnd(lastListener(chain), chain.front().name);
  clearCurrent();
  for (const Link& link : chain)
    if (link.context->mbAutoDelete) m_store.Drop(link.id);
  endChain(chain.front().name);
}

// What a callback throws is logged here, so that the caller still clears the cut and gives the
// game its state back.
void CutScenesSingleton::tellEnd(const CutSceneContext* listener, const std::string& name) try {
  const Raised ending(mbInEndCallback);
  if (listener) listener->funOnCutSceneEnd(name, listener->mCallBackCutID, listener->mCallBackIDEnd);
} catch (const std::exception& e) {
  logException("after the cutscene " + name, e);
}

void CutScenesSingleton::clearCurrent() {
  const Raised ending(mbInEndCallback);  // its views tell the scripts of their end
  if (m_curCutScene) m_curCutScene->Clear();
  m_curCutScene = nullptr;
  m_wanted = false;
}

void CutScenesSingleton::endChain(std::string name) {
  mIsCutting = false;
  m_chain.clear();
  // The backup has left the member and is gone before chainEnded is raised. By then nothing is
  // busy, so a listener can ask for a new chain, which makes a backup of its own.
  if (const auto before = std::move(m_backup)) before->Restore();
  chainEnded(name);
}

// While it plays

bool CutScenesSingleton::mayRedirect(const char* operation) const {
  if (mbInEndCallback)
    refuseInEndCallback(operation);
  else if (!IsBusy())
    LDebug::Error(std::string("CutScenesSingleton.") + operation,
                  " no cutscene is playing; cutscenes are chained by the context that ActiveCutScenes is given");
  return IsBusy() && !mbInEndCallback;
}

void CutScenesSingleton::SetSucceedingCut(const std::string& cutName, CutSceneContextPtr context) {
  if (mayRedirect("SetSucceedingCut")) follow(cutName, std::move(context));
}

void CutScenesSingleton::JumpToCut(const std::string& cutName, CutSceneContextPtr context) {
  if (!mayRedirect("JumpToCut")) return;
  follow(cutName, std::move(context));
  // Called from within an update, this only notes the stop; the successor set above waits until
  // the update has returned.
  Stop(false);
}

void CutScenesSingleton::Pause() {
  m_curCutScene ? m_curCutScene->Pause() : LDebug::Warning("CutScenesSingleton.Pause , no cutscene is playing");
}
void CutScenesSingleton::Resume() {
  m_curCutScene ? m_curCutScene->Resume() : LDebug::Warning("CutScenesSingleton.Resume , no cutscene is playing");
}

bool CutScenesSingleton::IsPaused() const { return m_curCutScene && m_curCutScene->IsPause(); }
std::string CutScenesSingleton::CurrentCutSceneName() const {
  return m_curCutScene ? m_curCutScene->CutSceneName() : "";
}
float CutScenesSingleton::CurrentTime() const {
  return m_curCutScene && m_curCutScene->IsActive() ? m_curCutScene->CurrentTime() : 0;
}

void CutScenesSingleton::MuteOtherSounds(bool mute) const {
  // Without a chain there is no backup, and the call does nothing.
  if (m_backup) m_backup->MuteOtherSounds(mute);
}

void CutScenesSingleton::setPreviewPause(bool paused) {
  if (mCutScenePreview) mCutScenePreview->mbPause = paused;
}
void CutScenesSingleton::setPreviewActive(bool active) {
  if (mCutScenePreview) mCutScenePreview->mbActive = active;
}

// Releasing

void CutScenesSingleton::DestoryCutSceneResource(const std::string& cutName) {
  const int32_t id = m_store.TakePreload(cutName);
  // The current cut can't just be dropped from the store: it is stopped, and its successors with
  // it.
  if (m_curCutScene && m_curCutScene->ID() == id && !mbInEndCallback)
    Stop(true);
  else
    m_store.Drop(id);
}

void CutScenesSingleton::DestoryCutSceneListResource(const std::vector<std::string>& cutNames) {
  for (const std::string& name : cutNames) DestoryCutSceneResource(name);
}

void CutScenesSingleton::InitSingleton() { CutScenesResource::Register(); }

void CutScenesSingleton::UnInitSingleton() {
  // Comes first, because ending a chain may still drop cuts from the store and restores the game
  // through other managers.
  Stop(true);
  CutSceneViewer::Close();
  m_store.Clear();
}

void CutScenesSingleton::describe(ClassOf<CutScenesSingleton>& c) {
  using C = CutScenesSingleton;
  c.name("CutScenesSingleton").open("Inst", &C::Inst);
  c.open("UICamera", &CutSceneStage::UICamera).open("bHaveUIRoot", &CutSceneStage::HasUIRoot);
  c.open("CurrentCutSceneName", &C::CurrentCutSceneName).open("CurrentTime", &C::CurrentTime);
  c.open("IsCutting", &C::IsCutting).open("LoadedCutNums", &C::LoadedCutNums).msg("IsPaused", &C::IsPaused);
  FOR_SCRIPTS(ActiveCutScenes, SetSucceedingCut, JumpToCut, Stop, Pause, Resume, IsInCutSceneMode, GetCheckResult,
              DestoryCutSceneResource, DestoryCutSceneListResource, bHaveSucceedingCut, isShake, IsInPreviewMode,
              mEditorPlaying, UpdateTime);
  c.msg(
      "GetCameraWorld", +[](const C& cuts) {
        // The world is read from the current cut's record, so without a cut there is no answer and
        // the script gets an exception.
        if (!cuts.m_curCutScene) throw NullReference("no cutscene plays");
        return RenderSingleton::Inst()->GetCameraWorld(cuts.m_curCutScene->Data().WorldType());
      });
  c.msg("ResetSoundState", +[](const C& cuts) { cuts.MuteOtherSounds(false); });
}

}  // namespace client
