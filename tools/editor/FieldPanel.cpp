/*
 * Draws editable rows for registered fields and buttons for registered methods, reading the values
 * anew in each onGui call and writing a change back at once. onGui walks the components, draw
 * picks their fields and methods, and drawValue edits one value in place. FieldText converts
 * between the stored value and its text.
 */
#include "tools/editor/FieldPanel.h"

#include "platform/app/screen.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/json_map.h"
#include "platform/startui/debug_gui.h"

namespace client {
namespace {

constexpr float kWidth = 400, kNameWidth = 160, kValueWidth = 205;

// A field's value as a person writes it. A text needs no quotes.
class FieldText : JsonMapper {
 public:
  FieldText(const Field& field, void* object) : type(*field.type), at(field.in(object)) { readable_ = true; }

  std::string get() {
    const Json value = writeValue(type, at);
    return value.isText() ? value.text() : writeJson(value);
  }
  // Throws BadData for a text that doesn't fit.
  void set(const std::string& text) {
    // An enum may be typed as its name or its number: "3" goes through parseJson as a number,
    // while a name is wrapped as a JSON text.
    const bool isText = type.kind == Kind::Text || (type.kind == Kind::Enum && !parseInt32(text));
    readValue(type, at, isText ? Json(text) : parseJson(text));
  }

 private:
  const TypeInfo& type;
  void* const at;
};

void drawValue(const Field& field, Object& object) {
  if (field.type->kind == Kind::Bool) {
    bool& on = *static_cast<bool*>(field.in(&object));
    on = gui::toggle(on, "");
    return;
  }
  FieldText value(field, &object);
  std::string text = value.get();
  // A text that can't be read is only logged. The exception must not leave this function, since
  // draw still has to close the row with endRow.
  try {
    if (gui::textField(text, kValueWidth)) value.set(text);
  } catch (const BadData& e) {
    logWarning(field.name + ": " + e.what());
  }
}

void draw(Component& component) {
  const ClassInfo &type = component.classInfo(), &common = classOf<Component>();
  Object& object = component;
  gui::box(type.shortName(), {.color = {1, 0.85f, 0.4f, 1}}, {kNameWidth + kValueWidth + 4});
  for (const Field* field : type.fields()) {
    // What Component itself registers is left out, here and for the methods below, so the panel
    // shows what the derived class adds.
    if (common.field(field->name) || holdsRefs(*field->type)) continue;
    gui::beginRow();
    gui::box(field->name, {}, {kNameWidth});
    drawValue(*field, object);
    gui::endRow();
  }
  for (const Method* method : type.methods()) {
    // The button comes last in the condition, so it is drawn only for a method that passed the
    // checks before it.
    if (common.method(method->id) || !method->arguments.empty() || !gui::button(method->name)) continue;
    const Value answer = method->call(&object, *method, nullptr);
    if (const std::string* text = answer.as<std::string>()) logInfo(*text);
  }
}

}  // namespace

void FieldPanel::onGui() {
  gui::beginScrollAt({float(screenWidth()) - kWidth - 10, top, kWidth, height});
  // The list is copied because a method called by a button may add or remove components during the
  // loop.
  for (Component* other : std::vector(object().components()))
    if (other != this && other != &transform()) draw(*other);
  gui::endScroll();
}

void FieldPanel::describe(ClassOf<FieldPanel>& c) {
  c.name("FieldPanel").base<Component>().open("top", &FieldPanel::top).open("height", &FieldPanel::height);
}

}  // namespace client
