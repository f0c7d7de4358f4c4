// EquipFeature: dresses a display. Its model has five parts; putting a piece on loads a suit, which is another model,
// and gives the part the mesh and the material of the suit's. Taking it off does the same with the display's own model.
// Callers use display.equipment().
//
// A piece is asked for, loaded a moment later, and shown, one suit a frame; one of a cached suit is shown at once. What
// can't be loaded is logged once, and the part stays as it was until it can. A new model begins with the suit of its
// row.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "objects/engine/GameObjectHelper.h"
#include "objects/equipment/EquipData.h"
#include "objects/features/Feature.h"
#include "platform/base/delegate.h"

namespace platform {
class Material;
}

namespace client {

// A piece is shown: by that node, and as that part of it when it is merged.
using OnEquipChanged = Delegate<void(SceneObject* changedObj, int32_t idx)>;

class EquipFeature : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_EquitManager;
  static constexpr int32_t kFirstPart = EquipmentConfig::s_min_equipment_part_index, kParts = 5;
  static inline float s_waitingTime = EquipmentConfig::s_change_equipment_waiting_time;  // test scenes wait longer
  static bool IsPart(int32_t slot) { return slot >= kFirstPart && slot < kFirstPart + kParts; }

  explicit EquipFeature(DisplayObjectVx& display);

  // --- Pieces. Slots that are no part are left alone.

  // False when it waits for the model, and for the suit 0, which takes the piece off.
  bool ChangeEquipment_Engine(int32_t idxSuitID, eBoneName e, const OnEquipChanged& onChanged);
  // False without a model.
  bool RemoveEquipment(eBoneName e);
  void RemoveAllEquipment();
  // A story's, see DisplayEquipment.
  void Lend(eBoneName e, int32_t suit);
  void TakeBack();
  // Puts on what the other one wears, as it looks there.
  void PostChangePartForCopy(const EquipFeature& other);

  // --- Their look. It is that of the piece that the part waits for, or else wears, and ends with it. What is told
  // before the model is there counts for whatever comes.

  // The piece gets a copy of it.
  void ChangeEquipMaterial(eBoneName e, Material* mat);
  // Two or three colours by turns, for a piece that glows.
  void ChangeEquipColor(eBoneName e, int32_t nColorNum, const Color& color1, const Color& color2, const Color& color3);

  // --- How far it is

  // The model is there, and no piece is waited for.
  bool ChangeOver() const;
  SceneObject* GetEquipmentObject(int32_t slot) const { return IsPart(slot) ? m_vSuit[slot].get() : nullptr; }
  // What is drawn for that part: its node, or the one with the whole suit.
  SceneObject* GetShownObject(int32_t slot) const;
  // Resources in the order of the parts: those that are asked for, those of them that load, and those that are worn.
  std::vector<int32_t> GetPartResIDs() const;
  std::vector<int32_t> GetLoadingRes() const;
  std::vector<int32_t> wornSuits() const;
  // How often it has had each suit loaded.
  const std::map<int32_t, int32_t>& GetLoadedRes() const { return m_mapAllRes; }

  bool InitSelf() override;
  void OnDisplayBaseInited() override;
  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void Destroy() override;
  // The other one gets what this one wears and waits for.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 protected:
  // What scripts have told a piece to look like.
  struct Look {
    struct Colors {
      int32_t count;
      Color first, second, third;
      bool operator==(const Colors&) const = default;
    };
    std::optional<Colors> colors;
    Ref<Material> material;
    explicit operator bool() const { return colors || material; }
    bool operator==(const Look&) const = default;
  };
  struct Request {
    int32_t id = 0;
    OnEquipChanged onChanged;
    Look look;
    float waitingTime = s_waitingTime;
    SuitResource loading;  // once that is over
    bool late = false;     // it can't be had for now: nobody waits, but it is put on when it comes
  };
  struct Part {
    eBoneName slot;
    std::optional<Request> request;
    std::optional<Request> own;  // to be put on when a story is over; the suit 0 is the model's own
    SuitResource worn;           // none until it is changed
    bool changed = false;        // or asked to be
    bool foreign = false;        // its node has the mesh of another model, or looks as it was told
    Look look;
  };

  // The model is there.
  virtual void _ChangeEquipment(Part& part, Request wanted);
  // For all parts that wait for it.
  virtual void OnSuitResourceLoaded(const SuitResource& suit);
  virtual void OnRequestDropped() {}
  // The model is there, and what the part wears has been told how to look.
  virtual void OnLookTold(Part& part);
  // What is logged before the name of a suit that is no model.
  virtual const char* noModelText() const { return "换装时加载了非模px型资源作为部件: "; }
  virtual void CallOnChanged(const OnEquipChanged& onChanged, SceneObject* obj, eBoneName slot) {
    onChanged(obj, slot);
  }
  // After each piece, with the callback that it came with, and after its look has changed.
  virtual void OnEquiptChandedComplete(const OnEquipChanged& onChanged) {}

  // Asks for it in place of what was asked for before, also when it is cached.
  void request(Part& part, Request wanted);
  // Takes the part's request when it is for that suit.
  static std::optional<Request> takeRequest(Part& part, const SuitResource& suit);
  // What the part wears, also while it is being merged; none when it was never changed.
  virtual const SuitResource& wears(const Part& part) const { return part.worn; }
  // The same, and then the model's own.
  int32_t wornBy(const Part& part) const;
  // Gives the colours to the piece that this node shows.
  static void showColors(const SceneObject& node, const Look& look);
  // The node with a whole suit in one mesh; none when the model has none.
  static SceneObject* wholeOf(const SceneObject& model);
  // Shows the parts and hides that node.
  void ChangeToMulti();

  Ref<SceneObject> m_model;  // from OnDisplayBaseInited on
  GameObjectHelper::SuitParts m_vSuit;
  std::array<Part, kParts> m_parts;
  int32_t m_loadsAFrame = kParts;

 private:
  Part& partAt(eBoneName slot) { return m_parts[size_t(slot - kFirstPart)]; }
  static Look& lookOf(Part& part) { return part.own ? part.own->look : part.request ? part.request->look : part.look; }
  void putOn(Part& part, Request wanted);
  void tellLook(eBoneName slot, auto change);
  void startLoads(float fDTime);
  void showLoaded();
  void giveUp(const SuitResource& suit);
  void _OnResIsPrepared(const SuitInstance& suit, Part& part, Request wanted);
  bool _ShowSuit(Part& part, SceneObject& suit, const Look& look);
  void showLook(const Part& part);
  void paint(const Part& part, const Material& material);
  void ChangeRTShader(Part& part);
  void ResetEffectColor();
  void ResetEquipmentState();

  std::map<int32_t, int32_t> m_mapAllRes;
};

}  // namespace client
