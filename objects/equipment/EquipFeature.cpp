/*
 * Dresses the five parts of a display's model with pieces of other suits. A wish goes through
 * putOn: without a model it is only noted in the part; with one, a cached suit is shown at once
 * and any other becomes the part's request. Update counts down the wait, begins the load and hands
 * a loaded suit to the parts that want it, and both ways end in _OnResIsPrepared. Side by side, a
 * part keeps what it wears, what it waits for and what it gets back after a loan. Nothing is shown
 * before OnDisplayBaseInited has set the model, and ResetEquipmentState drops all three states
 * with it.
 */
#include "objects/equipment/EquipFeature.h"

#include <algorithm>
#include <utility>

#include "components/GameObjectOption.h"
#include "components/PlayerEffectControl.h"
#include "core/LDebug.h"
#include "graphics/ShaderManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/engine/TemplateResources.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "objects/features/ShaderFeatures.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

EquipFeature::EquipFeature(DisplayObjectVx& display) : Feature(display) { ResetEquipmentState(); }

// Asking for pieces

bool EquipFeature::ChangeEquipment_Engine(int32_t idxSuitID, eBoneName e, const OnEquipChanged& onChanged) {
  if (!IsPart(e)) return false;
  if (idxSuitID == 0) {
    RemoveEquipment(e);
    return false;
  }
  Part& part = partAt(e);
  // During a loan the wish only replaces what TakeBack will put on. Looks told before the model is
  // there carry over to the new wish; later a new piece starts with none.
  Request wanted{.id = idxSuitID, .onChanged = onChanged, .look = m_model ? Look() : lookOf(part)};
  if (part.own)
    part.own = std::move(wanted);
  else
    putOn(part, std::move(wanted));
  return bool(m_model);
}

// Without a model the request stays in the part until OnDisplayBaseInited takes it up. When the
// model has no node for the part, the wish is dropped and its callback isn't called.
void EquipFeature::putOn(Part& part, Request wanted) {
  if (!m_model)
    request(part, std::move(wanted));
  else if (m_vSuit[part.slot])
    _ChangeEquipment(part, std::move(wanted));
}

// A cached suit skips the waiting time and the limit of one suit a frame, so the callback can run
// before the caller has its answer.
void EquipFeature::_ChangeEquipment(Part& part, Request wanted) {
  if (const SuitInstance* cached = ObjectSingleton::Inst()->EquipCache().TryGetObj(wanted.id))
    _OnResIsPrepared(*cached, part, std::move(wanted));
  else
    request(part, std::move(wanted));
}

void EquipFeature::request(Part& part, Request wanted) {
  // Set before anything has come, so that RemoveEquipment asks for the model's own suit and
  // thereby replaces this request.
  part.changed = true;
  if (!part.request || part.request->id != wanted.id) {
    part.request = std::move(wanted);
  } else {  // it goes on loading
    part.request->onChanged = std::move(wanted.onChanged);
    part.request->look = std::move(wanted.look);
  }
}

// During a loan only the saved piece changes, and its id 0 stands for the model's own. A changed
// part asks for the model's resource like any other suit, so the old piece can stay visible until
// that has loaded. Without a model it is enough to drop the request.
bool EquipFeature::RemoveEquipment(eBoneName e) {
  if (!IsPart(e)) return bool(m_model);
  Part& part = partAt(e);
  if (part.own)
    part.own = Request();
  else if (m_model && part.changed)
    ChangeEquipment_Engine(m_object->GetResID(), e, {});
  else if (const auto dropped = std::exchange(part.request, std::nullopt))
    part.look = dropped->look;  // for the piece that comes instead
  return bool(m_model);
}

void EquipFeature::RemoveAllEquipment() {
  if (ObjectSingleton::m_bgameExit) return;
  // The whole suit is shown only when all five parts are of one, so all are taken from the model when one is.
  const bool changed = std::ranges::any_of(m_parts, &Part::changed);
  for (Part& part : m_parts) {
    part.changed = changed;
    RemoveEquipment(part.slot);
  }
}

void EquipFeature::Lend(eBoneName e, int32_t suit) {
  if (!IsPart(e)) return;
  Part& part = partAt(e);
  // The saved piece is taken out first, or RemoveEquipment would write to it and leave the model
  // alone; it goes back at the end. A second loan keeps what the first one saved. Otherwise a
  // request still on its way is saved, or else what the part wears, with the id 0 if it was never
  // changed.
  Request own = std::exchange(part.own, std::nullopt)
                    .value_or(part.request && !part.request->late ? *part.request
                                                                  : Request{.id = wears(part).id(), .look = part.look});
  if (suit != 0)
    putOn(part, {.id = suit});
  else
    RemoveEquipment(e);
  part.own = std::move(own);
}

void EquipFeature::TakeBack() {
  for (Part& part : m_parts) {
    if (!part.own) continue;
    Request own = *std::exchange(part.own, std::nullopt);
    // A saved 0 becomes the model's resource id, so that it can be compared with wornBy and loaded
    // like any suit. Without a model it stays 0, and just the look is kept for the row's piece.
    if (own.id == 0 && m_model) own.id = m_object->GetResID();
    if (m_model && own.id == wornBy(part) && own.look == part.look) {
      part.request.reset();  // what the story wanted hasn't come yet
    } else if (own.id != 0) {
      putOn(part, std::move(own));
    } else {
      part.request.reset();
      part.look = own.look;
    }
  }
}

void EquipFeature::PostChangePartForCopy(const EquipFeature& other) {
  // A part that was never changed and has no look is skipped, so the copy keeps its own piece
  // there.
  for (const Part& part : other.m_parts)
    if (other.wears(part) || part.look) putOn(partAt(part.slot), {.id = other.wornBy(part), .look = part.look});
}

void EquipFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<EquipFeature*>(other);
  if (!copy || copy == this) return;
  // What is worn goes first and what is waited for second, so that the request has the last word
  // for a part with both. The callbacks stay with the original.
  copy->PostChangePartForCopy(*this);
  for (const Part& part : m_parts)
    if (part.request) copy->putOn(copy->partAt(part.slot), {.id = part.request->id, .look = part.request->look});
}

// Loading them

void EquipFeature::Update(float fTime, float fDTime) {
  if (!m_model || std::ranges::none_of(m_parts, [](const Part& part) { return part.request.has_value(); })) return;
  // Loads begin first, so a suit whose resource is already loaded can be shown in the same frame.
  startLoads(fDTime);
  showLoaded();
}

void EquipFeature::startLoads(float fDTime) {
  int32_t left = m_loadsAFrame;
  for (Part& part : m_parts) {
    // With a wait of 0.5 and frames of 0.2, the rest goes to 0.3, 0.1 and -0.1, so the load begins
    // in the third frame. Once m_loadsAFrame loads have been tried, the parts behind don't count
    // down in that frame.
    if (!part.request || part.request->loading || (part.request->waitingTime -= fDTime) > 0) continue;
    // One that didn't exist may come with another table.
    if (part.request->late && !ResourceSingleton::Inst()->GetResInfo(part.request->id)) continue;
    part.request->loading = SuitResource(part.request->id);
    if (part.request->loading) {
      // Counted by part: five parts that each begin to load the same suit add 5.
      ++m_mapAllRes[part.request->id];
    } else if (!std::exchange(part.request->late, true)) {
      LDebug::Error("Can not find suit resource: ", part.request->id);
      OnRequestDropped();
    }
    if (--left == 0) return;
  }
}

void EquipFeature::showLoaded() {
  for (Part& part : m_parts) {
    // A copy, because the resource must outlive the requests that are cleared below.
    const SuitResource suit = part.request ? part.request->loading : SuitResource();
    if (!suit) continue;
    if (!suit->IsLoaded()) {
      // The load is over without success. The request is still looked at in later frames, so the
      // suit is shown if it gets loaded after all.
      if (!suit->IsLoadEnd() || std::exchange(part.request->late, true)) continue;
      LDebug::Error("Can not find suit resource: ", suit.id());
      OnRequestDropped();
    } else if (!dynamic_cast<ModelResource*>(&*suit)) {
      LDebug::Error(noModelText(), suit->GetOrgName());
      // Another try wouldn't make it a model, so unlike after a failed load the requests for it
      // are dropped.
      giveUp(suit);
    } else if (ObjectWrapper::CanInst()) {
      // Returning keeps it to one suit a frame. While no instance can be made, the request just
      // stays.
      return OnSuitResourceLoaded(suit);
    }
  }
}

// Ids are compared, not loads, so a part whose wait isn't over gets the suit along with the part
// that loaded it.
std::optional<EquipFeature::Request> EquipFeature::takeRequest(Part& part, const SuitResource& suit) {
  return part.request && part.request->id == suit.id() ? std::exchange(part.request, std::nullopt) : std::nullopt;
}

void EquipFeature::giveUp(const SuitResource& suit) {
  for (Part& part : m_parts) takeRequest(part, suit);
  OnRequestDropped();
}

// Showing them

void EquipFeature::OnSuitResourceLoaded(const SuitResource& suit) {
  // The requests are taken one by one and not gathered first, because the callback for one part
  // may change or drop those of the later ones.
  for (Part& part : m_parts)
    if (std::optional<Request> request = takeRequest(part, suit))
      if (const SuitInstance* instance = ObjectSingleton::Inst()->EquipCache().GetOrStore(suit))
        _OnResIsPrepared(*instance, part, std::move(*request));
}

void EquipFeature::_OnResIsPrepared(const SuitInstance& suit, Part& part, Request wanted) {
  // Cleared before the callback runs, so that a request made by the callback isn't lost.
  part.request.reset();
  part.changed = true;
  const bool shown = _ShowSuit(part, *suit.obj(), wanted.look);
  if (shown) {
    part.worn = suit.res();
    // On a model with the resource 100, the suit 200 makes the part foreign, and the suit 100
    // without a look makes it the model's own again.
    part.foreign = part.look || part.worn.id() != m_object->GetResID();
    m_disyplayobject.look().SetMaterialPropertys();
    CallOnChanged(wanted.onChanged, m_vSuit[part.slot].get(), part.slot);
    if (!m_model) return;  // whoever was told has changed it
  }
  m_disyplayobject.look().RefreshShadow();
  // When the change failed, the part keeps its old look and worn suit, and the end is told without
  // a callback.
  OnEquiptChandedComplete(shown ? wanted.onChanged : nullptr);
}

bool EquipFeature::_ShowSuit(Part& part, SceneObject& suit, const Look& look) {
  GameObjectHelper::SuitParts pieces;
  GameObjectHelper::FindAllSuitPart(suit, pieces);
  if (!GameObjectHelper::ChangeSuit(pieces, m_vSuit, part.slot, *m_model, option()->m_lisBoneName, option()->m_lisBone,
                                    m_disyplayobject.visibility().GetDisPlayVisible())) {
    LDebug::Warning("Change equip fail: ", suit.name(), "，part-: " + std::string(BoneName::GetBoneName(part.slot)));
    return false;
  }
  // A suit brings its values only, not the shader and the colour.
  const auto* piece = pieces[part.slot]->get<Renderer>();
  // This asks for the look of the piece that goes, so it has to come before the new look is
  // stored.
  if (part.look.material && piece && piece->sharedMaterial()) paint(part, *piece->sharedMaterial());
  part.look = look;
  showLook(part);
  // Comes after showLook, because it replaces the shader of whatever material the renderer has by
  // then.
  ChangeRTShader(part);
  ResetEffectColor();
  return true;
}

SceneObject* EquipFeature::wholeOf(const SceneObject& model) {
  const Transform* whole = model.transform().find(CombineEquipFeature::COMBINE_NODE_NAME);
  return whole ? &whole->object() : nullptr;
}

void EquipFeature::ChangeToMulti() {
  SceneObject* whole = wholeOf(*m_model);
  if (!whole) return;
  whole->setActive(false);
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) node->setActive(true);
}

// Their look

void EquipFeature::ChangeEquipMaterial(eBoneName e, Material* mat) {
  tellLook(e, [&](Look& look) { look.material = mat; });
}

void EquipFeature::ChangeEquipColor(eBoneName e, int32_t nColorNum, const Color& color1, const Color& color2,
                                    const Color& color3) {
  tellLook(e, [&](Look& look) {
    // Without a node, a count such as 1 or 4 also clears colours told earlier.
    look.colors = {nColorNum, color1, color2, color3};
    // Before there is a part, only two or three colours are kept for it.
    if (!m_vSuit[e] && nColorNum != 2 && nColorNum != 3) look.colors.reset();
  });
}

void EquipFeature::tellLook(eBoneName slot, auto change) {
  if (!IsPart(slot)) return;
  Part& part = partAt(slot);
  // The look that changes is the saved piece's during a loan, else the request's, else the worn
  // one's. Only the last is on the screen, so only that is shown at once.
  change(lookOf(part));
  if (m_vSuit[slot] && !part.request && !part.own) OnLookTold(part);
}

void EquipFeature::OnLookTold(Part& part) {
  part.changed = part.foreign = true;  // so that the next owner of the model finds its own look
  showLook(part);
  ResetEffectColor();
  OnEquiptChandedComplete({});
}

void EquipFeature::showLook(const Part& part) {
  // The material goes first, since paint hands it to the glow control before the colours are set
  // there.
  if (part.look.material) paint(part, *part.look.material);
  showColors(*m_vSuit[part.slot], part.look);
}

void EquipFeature::paint(const Part& part, const Material& material) {
  const SceneObject& node = *m_vSuit[part.slot];
  m_disyplayobject.look().ChangeMaterials([&] { option()->SetMaterial(node.name(), material); });
  m_disyplayobject.m_dirty = true;  // the next one's suits wouldn't give the shader back
  auto* renderer = node.get<Renderer>();
  if (auto* glow = node.get<PlayerEffectControl>(); glow && renderer) glow->SetMateiral(renderer->material());
}

void EquipFeature::showColors(const SceneObject& node, const Look& look) {
  auto* glow = node.get<PlayerEffectControl>();
  if (const auto& colors = look.colors; glow && colors)
    glow->SetControllerColor(colors->count, colors->first, colors->second, colors->third);
}

// All parts begin their cycles together.
void EquipFeature::ResetEffectColor() {
  for (const Ref<SceneObject>& node : m_vSuit)
    if (auto* glow = node ? node->get<PlayerEffectControl>() : nullptr) glow->ReSetIndex();
}

void EquipFeature::ChangeRTShader(Part& part) {
  auto* renderer = m_vSuit[part.slot]->get<Renderer>();
  if (!m_disyplayobject.findFeature<RTFeature>() || !renderer->sharedMaterial()) return;
  if (Shader* shader = ShaderManager::Inst()->GetRtReplaceShader(&renderer->sharedMaterial()->shader()))
    renderer->material()->setShader(shader);
}

// How far it is

bool EquipFeature::ChangeOver() const {
  // Late requests don't count, or one suit that can't be had would hold up the display.
  return m_model && std::ranges::none_of(m_parts, [](const Part& part) { return part.request && !part.request->late; });
}

SceneObject* EquipFeature::GetShownObject(int32_t slot) const {
  SceneObject* part = GetEquipmentObject(slot);
  // An inactive node means that the merged one stands in for it, so several parts can give the
  // same object.
  return part && !part->active() ? wholeOf(*m_model) : part;
}

int32_t EquipFeature::wornBy(const Part& part) const {
  const SuitResource& worn = wears(part);
  return worn ? worn.id() : m_object->GetResID();
}

static std::vector<int32_t> idsOf(const auto& parts, auto idOf) {
  // Zeros are left out and repeats are kept: 7, 0, 7, 0, 0 gives {7, 7}, so the place in the list
  // doesn't tell the part.
  std::vector<int32_t> ids;
  for (const auto& part : parts)
    if (const int32_t id = idOf(part)) ids.push_back(id);
  return ids;
}

std::vector<int32_t> EquipFeature::GetPartResIDs() const {
  return idsOf(m_parts, [](const Part& part) { return part.request ? part.request->id : 0; });
}
std::vector<int32_t> EquipFeature::GetLoadingRes() const {
  return idsOf(m_parts, [](const Part& part) { return part.request ? part.request->loading.id() : 0; });
}
std::vector<int32_t> EquipFeature::wornSuits() const {
  return idsOf(m_parts, [this](const Part& part) { return wears(part).id(); });
}

// Its life

bool EquipFeature::InitSelf() {
  m_con.AddCondition(bind<&EquipFeature::ChangeOver>(this));
  return true;
}

void EquipFeature::OnDisplayBaseInited() {
  // m_model stays empty then, and the requests go on waiting.
  if (!option()) return;
  m_model = m_object->GetObject();
  m_object->GetObjectBaseInfo()->m_bEquiped = GameObjectHelper::FindAllSuitPart(*m_model, m_vSuit);

  // What was asked for meanwhile takes the place of the row's piece.
  const DISPLAYCONFIG& row = *m_display;
  // This must be in the order of the slots from kFirstPart on, as the slot gives the index.
  const int32_t ofRow[] = {row._idxBody, row._idxHelmet, row._idxHand, row._idxLeg, row._idxShoes};
  for (Part& part : m_parts) {
    const int32_t first = ofRow[part.slot - kFirstPart];
    // Left at 0, it would come back as the model's own suit and not as the row's piece.
    if (part.own && part.own->id == 0) part.own->id = first;
    Request wanted = std::exchange(part.request, std::nullopt).value_or(Request{.id = first, .look = part.look});
    // The new model still has its own pieces; putOn sets this again when a suit is asked for. An
    // id of 0 leaves the model's piece and shows only a look told earlier.
    part.changed = false;
    if (wanted.id != 0)
      putOn(part, std::move(wanted));
    else if (part.look && m_vSuit[part.slot])
      OnLookTold(part);
  }
}

bool EquipFeature::ResetFeatureBegin(int32_t uDisplayID) {
  // Before there is a model, the parts hold only wishes, which must last until it comes.
  if (m_model) ResetEquipmentState();
  return true;
}

// A model that still wears a piece is of no use to the next one.
void EquipFeature::ResetEquipmentState() {
  // Has to be read before the parts are cleared. The loop below also gives them their slots, which
  // the constructor relies on.
  if (std::ranges::any_of(m_parts, &Part::foreign)) m_disyplayobject.m_dirty = true;
  m_model = nullptr;
  m_vSuit = {};
  for (int32_t i = 0; i < kParts; ++i) m_parts[size_t(i)] = {.slot = eBoneName(kFirstPart + i)};
}

void EquipFeature::Destroy() {
  m_con.RemoveCondition(bind<&EquipFeature::ChangeOver>(this));
  ResetEquipmentState();
  Feature::Destroy();
}

}  // namespace client
