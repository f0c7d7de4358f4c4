// PostEffect: one type of effect in one world: its script beside the camera, and the textures that it has loaded for
// it.
//
// It has no script when the world has no camera, the table no row for the type or the type no script, and when the
// camera carries such a script already. Then setting things does nothing.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>

#include "render/HeldTexture.h"
#include "render/post/PostEffectType.h"

namespace client {

class PostEffectsBase;

// How long a value stays: until the next one, or at most until the effect is given back.
enum class ValueFor { Good, Borrowers };

class PostEffect {
 public:
  explicit PostEffect(ePostEffectType id) : m_uId(id) {}

  ePostEffectType PostEffectId() const { return m_uId; }
  PostEffectsBase* PostEffectScript() const;

  // Attaches the script to the camera on that object and gives it the table's values; takes it from another camera.
  void LoadPostEffect(SceneObject* root);
  void RemoveEffectScript();
  void SetEnable(bool b);

  // The script's open fields by name. One that it lacks is logged, a float's only once.
  void SetFloat(std::string_view name, float val, ValueFor whom = ValueFor::Good);
  // The value that stays, also while the field has a borrower's. None when the script lacks it.
  std::optional<float> GetFloat(std::string_view name) const;
  void SetTexture(std::string_view property, Texture* tex, ValueFor whom = ValueFor::Good);
  // Empty until the resource has loaded.
  void SetCusTexture(const std::string& name, int32_t resId);

  // --- Who wants it; see PostEffectSingleton.h

  void SetOpened(bool opened) { m_bOpened = opened; }
  void Borrow() { m_bBorrowed = true; }
  // The first to do so does it for all who have borrowed it: its fields have the values that were set for good, also
  // those that came meanwhile.
  void GiveBack();
  bool IsWanted() const { return m_bOpened || m_bBorrowed; }

 private:
  // False when the script has no open field of that name and type.
  template <class T>
  bool setField(std::string_view name, const T& value, ValueFor whom = ValueFor::Good);
  void SetPosteffect(std::string_view data);

  const ePostEffectType m_uId;
  Ref<SceneObject> m_root;
  Ref<PostEffectsBase> m_script;
  std::map<std::string, HeldTexture> m_dicResouce;  // by field
  std::string m_lastUnknown;
  bool m_bOpened = false, m_bBorrowed = false;
  using FieldValue = std::variant<float, Vec4, Color, Ref<Texture>>;
  std::map<std::string, FieldValue, std::less<>> m_good;  // of the fields that have a borrower's value
};

}  // namespace client
