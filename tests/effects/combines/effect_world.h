// Effect combines between real displays. Tests define them as the demo's files do.
#pragma once

#include "components/behaviours/LinkStrips.h"
#include "demo/pack/types/Types.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "effects/records/ElementCombineResource.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/base/number.h"
#include "resources/types/TokenResources.h"
#include "tests/platform/media/made_files.h"
#include "tests/scene/scene_world.h"

namespace client {

// Sets up a world in which effects are written as JSON text, packed like content and played
// between three displays. The constructor registers the effect and sound managers, then adds and
// loads an empty combine resource, two beams and a looping sound. A test calls `define` for a
// number, `request` for a filled request with that number and `play` to start it; callbacks append
// words to `heard`, which `hear` takes after running frames. `addDisplays` has to come before
// `request`, which copies the handles as they are at that moment.
class EffectWorld : public SceneWorld {
 protected:
  // Beside "sparks": beams, and "absent", which only the packer knows.
  static constexpr int32_t kLink = 2100, kLightning = 2101, kAbsent = 2102, kWhoosh = 2103, kBeamMaterial = 2110;

  explicit EffectWorld(int bones = 6) : SceneWorld(bones) {
    for (Singleton* one : std::initializer_list<Singleton*>{&effects, &sounds}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
    effects.OnEngineInitedAndProLoadResLoaded();
    KerrowStream none;
    // The combine resource starts empty. `defineWhole` numbers by count() + 1, so the first effect
    // that a test defines gets number 1 and the next one 2.
    ElementCombineResource().SaveToStream(none);
    addLate(6, eResType::eElement, UtilCompress::CompressInZlib(none.GetBuffer()));
    addBeams();
    addSound();
    for (const int32_t id : {6, kEffect, kLink, kLightning, kWhoosh}) held.push_back(loadNow(id));
    render.GetMainCamera()->setEnabled(false);
  }
  ~EffectWorld() override {
    for (const ResourcePtr& one : held) resources.UnLoadResource(one);
    managers.UnRegSingleton(&effects);
    managers.UnRegSingleton(&sounds);
    AnimationEventResouce::Clear();
  }

  // The event "whoosh", which loops.
  void addSound() {
    // The clip lasts a tenth of a second but its event loops. A sound that falls silent later was
    // therefore stopped by its effect and did not just run out.
    const std::string bank = R"({"events": [{"path": "event:/whoosh", "files": ["a.wav"], "loop": true}]})";
    addLate(kWhoosh, eResType::eSound, UtilCompress::CompressInZlib(soundBank(bank, {{"a.wav", wav(0.1)}})));
    const auto event = std::make_shared<FModEvent>();
    event->m_eventPath = "event:/whoosh";
    event->m_data = std::make_shared<BankData>();
    event->m_data->m_resID = kWhoosh;
    // The collection has to be set first, because the next line writes into what Collection()
    // returns.
    sounds.SetSoundCollection(std::make_shared<BankCollection>());
    sounds.Collection()->m_soundEventMap.set("whoosh", event);
  }
  SoundSingleton sounds;

  // The members of an .effect.json file but its number, which it answers.
  int32_t defineWhole(const std::string& members) {
    // The number continues the live resource, but the file keeps one name and is overwritten, so
    // each pack holds just the newest effect. The pack is unzipped and read into a resource of its
    // own, from which this one combine is added to the live one.
    const int32_t id = effects.GetElementCombineResource()->count() + 1;
    replaceFile(folder + "/effects/one.effect.json", "{\"_uID\": " + toText(id) + ", " + members + "}");
    // The first row is the one being packed. The others let the packer turn a name such as
    // "sparks" into its number, so a resource that a test names in an element needs a row here.
    std::vector<SourceRow> rows{
        {std::make_shared<ResInfo>("element", "", 0, eResType::eElement, 0, 6), folder + "/effects"}};
    for (const auto& [name, number] :
         {std::pair("sparks", kEffect), {"link", kLink}, {"lightning", kLightning}, {"absent", kAbsent}})
      rows.push_back({std::make_shared<ResInfo>(name, "", 0, eResType::eEffect, 0, number)});
    rows.push_back({std::make_shared<ResInfo>("whoosh", "", 0, eResType::eSound, 0, kWhoosh)});
    const Sources content({folder});
    PackJob job(rows[0], rows, content);
    KerrowStream file(FindPackType(eResType::eElement)->pack(job));
    file.UncompressFromZip();
    ElementCombineResource packed;
    packed.ReadFromStream(file);
    effects.GetElementCombineResource()->AddCombine(id, packed.GetElementCombineData(id));
    return id;
  }
  // `more` is put before the elements as it is, so it has to bring its own comma at the end, as in
  // "_bRepeat": true, with that comma.
  int32_t define(const std::string& elements, const std::string& more = "") {
    return defineWhole(more + "\"elements\": [" + elements + "]");
  }

  // At rest figures stand from now on, and they know the first event of a skill.
  static void teachSkill() {
    const auto tree = std::make_shared<AnimationEventTree>();
    const auto rest = std::make_shared<AnimationEventNode>();
    rest->m_AnimEventID = 1;
    rest->m_uAnimationID = {kStand};
    AnimationEventNode::AddExrAnimationNode(rest);
    AnimationEventLeaf& root = *tree->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
    AnimationEventLeaf& skill = *(root.m_childs[10] = std::make_unique<AnimationEventLeaf>());
    root.m_nNodeID = 1;
    skill.m_nNodeID = 10;
    skill.m_parent = &root;
    root.m_root = skill.m_root = tree.get();
    // Place 0 stays null so that the tree is found at place 1, the number that the hero's row gets
    // in the next line.
    AnimationEventTree::s_AllAnimationEventTree = {nullptr, tree};
    DisplayConfigCsv::Table()->GetDisplayCSV(kHero)->_nAnimTree = 1;
  }

  // The source at the origin, facing the destination ten units along x; and a thing that lies about.
  void addDisplays() {
    src = addDisplay({0, 0}, [](DisplayObjectInfo& info) { info._fDir = 90; });
    dest = addDisplay({10, 0});
    item = addDisplay({0, -8});
    runUntilDisplaysAreThere();
  }

  // Its callbacks write into `heard`.
  ElementCombineLocation& request(int32_t id) {
    ElementCombineLocation& made = *ElementCombineLocation::New();
    made._uElementCombineID = id;
    made._uHandleSrc = src;
    made._uHandleDest = dest;
    // Both places lie off the displays along z, by 2 and by 4. A result thus shows which was used:
    // a beam that ends at 10 0 0 goes to the figure, one that ends at 10 0 4 to the place.
    made._vSrcPos = {0, 0, 2};
    made._vDestPos = {10, 0, 4};
    made._fYSrcPosRotate = 90;
    // Each word ends in a space, so what is heard in a row can be compared as one string, such as
    // "hit1 track1 end ".
    const auto hit = [this](const char* what) {
      return [this, what](uint32_t, ElementCombineLocation&, int32_t index, eElementType) {
        heard += what + toText(index) + " ";
        return true;
      };
    };
    made._ElementHitTarget = hit("hit");
    made._ElementConfigTimeHitTarget = hit("frame");
    made._ElementItemTrackEnd = [this](int32_t index, ElementCombineLocation&, eElementType) {
      heard += "track" + toText(index) + " ";
    };
    made._ElementCombineEnd = [this](ElementCombineLocation&) { heard += "end "; };
    made._SrcSkillAnimEventEnd = [this](const Value&, int32_t) { heard += "animation "; };
    return made;
  }
  uint32_t play(ElementCombineLocation& wish, bool autoDelete = true) {
    const uint32_t handle = effects._CreateElementCombine(&wish, autoDelete);
    // A handle of 0 means that no effect was made of the request, so it goes back to the pool from
    // here.
    if (handle == 0) pools.Delete(&wish);
    return handle;
  }
  uint32_t play(int32_t id, bool autoDelete = true) { return play(request(id), autoDelete); }
  // What was heard in that many frames, and before.
  std::string hear(int frames) {
    run(frames);
    return std::exchange(heard, {});
  }

  std::vector<ObjectWrapper*> effectObjects() const {
    std::vector<ObjectWrapper*> all;
    for (const auto& [handle, object] : objects._GetObjectMap(false))
      if (object->GetObjectType() == eObjectType::eEffectObject) all.push_back(&*object);
    return all;
  }

  ElementCombineSingleton effects;
  uint32_t src = 0, dest = 0, item = 0;
  std::string heard;

 private:
  void addLate(int32_t id, eResType type, const Bytes& file) {
    addFile(id, type, file, "", 1);
    // The scene's tables exist already when these files are added, so the row has to be entered in
    // the live table as well.
    tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(table.GetResInfo(id));
  }
  void addBeams() {
    manage<MaterialResource>(eResType::eMaterial, "material");
    Material* glow = create<Material>(Shader::find("varnel/other/trail_add"));
    // The writers ask this for the number of an object that they refer to: the glow material has
    // one, everything else gets -1.
    const auto numbers = [glow](const Object& object) { return &object == glow ? kBeamMaterial : -1; };
    KerrowStream file;
    WriteMaterial(file, *glow, numbers);
    addLate(kBeamMaterial, eResType::eMaterial, file.PopBuffer());
    for (const int32_t id : {kLink, kLightning}) {
      SceneObject& root = *SceneObject::make("beam");
      LinkStrips& beam =
          id == kLink ? static_cast<LinkStrips&>(root.add<LinkTargetBehaviour>()) : root.add<LightingBoltBehaviour>();
      beam.segementNum = {4};
      beam.material = glow;
      addLate(id, eResType::eEffect, WriteTemplate(root, TemplateForm::Combined, numbers));
      // Names the beam material as something that this beam needs. The constructor doesn't load
      // the material by itself.
      const auto need = std::make_shared<RESOURCERELATIONSHIP>();
      need->m_perfResId = id;
      need->SetIdColData(0, toText(kBeamMaterial));
      tables.GetOrCreateCsv<ResourceRelationshipCsv>(eAllCSV::eResourceReleaseship)->AddRelationship(need);
      destroyNow(&root);
    }
    // Both beams use the material, so it may go only after the second one has been written.
    destroyNow(glow);
  }

  std::vector<ResourcePtr> held;
};

}  // namespace client
