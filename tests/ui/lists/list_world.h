// A ViewWorld in which the view `lists` is open: it has one of each list control. Their items are `row`, 100 x 100, and
// `heading`, 100 x 40.
#pragma once

#include "tests/ui/views/view_world.h"

namespace client {

// Registers the sources of a view with one of each list control, and of the items and parts it
// uses, then opens that view for each test. The lambda runs during static initialisation, so
// including the header is enough; being inline, the variable is initialised once for the program.
inline const bool kHasListViews = [] {
  ViewSources::more() = {
      {"row", R"({"UIWidget": {"mPivot": "eTopLeft"}, "MyTreeItem": {"text": "#text", "bg": "#back"}, "children": [
        {"name": "back", "UISprite": {"mAtlas": "@common", "mSpriteName": "slot", "mPivot": "eTopLeft"}},
        {"name": "text", "use": "parts/label", "bind": "UILabel", "UILabel": {"mPivot": "eTopLeft", "mWidth": 80}}]})"},
      {"heading", R"({"UIWidget": {"mPivot": "eTopLeft", "mHeight": 40}})"},
      {"parts/scroller",
       R"({"UIPanel": {"mClipping": "eSoftClip", "mClipRange": [0, 0, 300, 400], "mClipSoftness": [0, 0]},
                             "MyUIScrollView": {"movement": "eVertical", "PixelFix": false}})"},
      {"lists", R"({"UIPanel": {}, "children": [
        {"name": "grid", "bind": "MyUIGrid", "MyUIGrid": {"maxPerLine": 2, "cellWidth": 100, "cellHeight": 100}},
        {"name": "table", "bind": "MyUITable", "MyUITable": {"columns": 1}},
        {"name": "tree", "bind": "MyTree", "MyTree": {"itemTitleHeight": 60, "itemHeight": 40}},
        {"name": "scroller", "use": "parts/scroller", "bind": "MyUIScrollView", "children": [
          {"name": "long", "pos": [-150, 200], "bind": "MyReusableGrid", "MyReusableGrid": {"cellWidth": 100, "cellHeight": 100}}]},
        {"name": "pager", "use": "parts/scroller", "bind": "MyUIScrollView", "children": [
          {"name": "batches", "pos": [-150, 200], "bind": "MyUIGridEx",
           "MyUIGridEx": {"maxPerLine": 2, "cellWidth": 100, "cellHeight": 100, "m_scrollView": "#pager"}}]}]})"},
  };
  // The value has no meaning; it only gives the lambda a variable to initialise.
  return true;
}();

// Opens the view as `v` while the fixture is constructed, so a test finds it ready.
class ListWorld : public ViewWorld {
 protected:
  const int32_t findId = open("v", "lists");

  template <class T>
  T& control(const std::string& name) {
    // Reads the control's id as text through its bound name, then looks the component up in the
    // opened view. T has to be the type bound under that name.
    return *PrefabBinderGlobal::GetComponent<T>(findId, std::stoi(value("v." + name + ".id")));
  }
};

}  // namespace client
