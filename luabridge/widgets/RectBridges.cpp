// Rectangles of any kind, widgets, panels and the root.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"
#include "ui/text/UILabel.h"
#include "ui/views/UIShowFacade.h"

namespace client {

namespace {

// What all three bridges of rectangles have.
template <class W>
void addRectMembers(Widgets<W>& w) {
  // The names are looked up in W, so a type that has its own version of a member gets that one
  // bound. Each of UIRect, UIWidget and UIPanel must offer all of them, or the template won't
  // compile.
  w.rw("GetAlpha", "SetAlpha", &W::GetAlpha, &W::SetAlpha).fn("CalculateFinalAlpha", &W::CalculateFinalAlpha);
  w.fn("GetLocalCorners", &W::GetLocalCorners).fn("GetWorldCorners", &W::GetWorldCorners);
  w.fn("Invalidate", &W::Invalidate).fn("SetRect", &W::SetRect).fn("ParentHasChanged", &W::ParentHasChanged);
}

struct UIRectBridge {};
void describe(LuaClass<UIRectBridge>& c) {
  using R = UIRect;
  c.name("luaBridge.UIBridge.UIRectBridge");
  Widgets<R> w(c);
  addRectMembers(w);
  w.rw("finalAlpha", &R::finalAlpha);
  // Of these bridges only this one offers the calls that update and reset anchors, so scripts go
  // through it for widgets and panels as well.
  w.fn("isFullyAnchored", &R::isFullyAnchored).fn("isAnchored", &R::isAnchored);
  w.fn("GetIsAnchoredHorizontally", &R::GetIsAnchoredHorizontally);
  w.fn("GetIsAnchoredVertically", &R::GetIsAnchoredVertically).fn("GetCanBeAnchored", &R::GetCanBeAnchored);
  w.fn("UpdateAnchors", &R::UpdateAnchors).fn("ResetAnchors", &R::ResetAnchors);
  w.fn("ResetAndUpdateAnchors", &R::ResetAndUpdateAnchors).fn("SetScreenRect", &R::SetScreenRect);
  c.fn("SetAnchorTransform", [](Ui<R> rect, bool isLeft) {
    const UIShowFacade& views = UIShowFacade::inst();
    // True picks the left node and false the right one. The address is taken of the transform, not
    // of the node, and the chosen node has to exist by the time a script calls this.
    rect->SetAnchorTransform(&(isLeft ? views.leftAdaptNode : views.rightAdaptNode)->transform());
  });
}

// In the order of the hierarchy, with labels somewhat in front.
void SetChildrenDepth(Node<> node, int32_t depth) {
  // The counter rises by one for each widget, and a label gets 9 more than another widget would in
  // its place. From depth 5, a sprite, a label and a sprite get 5+1=6, 6+10=16 and 7+1=8. The lead
  // is limited: a plain widget nine places after a label has the same depth as the label, and
  // those further on lie in front of it.
  for (UIWidget* widget : node->getAllInChildren<UIWidget>())
    widget->setDepth(depth++ + (widget->is<UILabel>() ? 10 : 1));
}

struct UIWidgetBridge {};
void describe(LuaClass<UIWidgetBridge>& c) {
  using W = UIWidget;
  c.name("luaBridge.UIBridge.UIWidgetBridge");
  Widgets<W> w(c);
  addRectMembers(w);
  w.rw("autoResizeBoxCollider", &W::autoResizeBoxCollider).rw("hideIfOffScreen", &W::hideIfOffScreen);
  w.rw("aspectRatio", &W::aspectRatio).rw("fillGeometry", &W::fillGeometry).rw("isForceRayHit", &W::isForceRayHit);

  // Both sizes are written through setters, with Guard::Find in place of the default guard that
  // most members here use.
  w.rw("width", &W::width, &W::setWidth, Guard::Find).rw("height", &W::height, &W::setHeight, Guard::Find);
  w.fn("SetDimensions", &W::SetDimensions).fn("GetMinWidth", &W::GetMinWidth).fn("GetMinHeight", &W::GetMinHeight);
  // These two aren't a pair: the first reads pivotOffset, while the second hands its argument to
  // setPivot.
  w.fn("GetPivot", &W::pivotOffset).fn("pivotSet", &W::setPivot);
  w.fn("localCenter", &W::localCenter).fn("worldCenter", &W::worldCenter).fn("GetLocalSize", &W::GetLocalSize);
  w.fn("GetDrawingDimensions", &W::GetDrawingDimensions).fn("GetBorder", &W::GetBorder);
  // The border comes as one array of four numbers and is passed on in the same order. The texture
  // bridge takes four separate numbers for its own SetBorder.
  c.fn("SetBorder", [](Ui<W> widget, std::array<float, 4> b) { widget->SetBorder({b[0], b[1], b[2], b[3]}); });
  w.fn("MakePixelPerfect", &W::MakePixelPerfect);

  w.fn("color", &W::color).fn("GetGrayState", &W::grayState);
  c.fn("SetColor",
       [](Ui<W, Guard::Both> widget, float r, float g, float b, float a) { widget->setColor({r, g, b, a}); });
  w.fn("CalculateCumulativeAlpha", &W::CalculateCumulativeAlpha);
  w.fn("isVisible", &W::isVisible).fn("hasVertices", &W::hasVertices);

  w.rw("depth", &W::depth, &W::setDepth).fn("raycastDepth", &W::raycastDepth);
  c.fn("SetChildrenDepth", &SetChildrenDepth);
  // Moves all the widgets by the same amount, so their order and the lead of the labels stay:
  // depths of 6, 16 and 8 with a delta of 100 become 106, 116 and 108. Repeated calls add up,
  // whereas SetChildrenDepth numbers the widgets afresh and gives the same result each time. A
  // negative delta moves them back.
  c.fn("AddChildrenDepth", [](Node<> node, int32_t delta) {
    for (W* widget : node->getAllInChildren<W>()) widget->setDepth(widget->depth() + delta);
  });
  w.fn("hasBoxCollider", &W::hasBoxCollider).fn("ResizeCollider", &W::ResizeCollider);

  w.fn("UpdateVisibility", &W::UpdateVisibility).fn("UpdateTransform", &W::UpdateTransform);
  w.fn("UpdateGeometry", &W::UpdateGeometry).fn("SetDirty", &W::SetDirty).fn("MarkAsChanged", &W::MarkAsChanged);
  w.fn("RemoveFromPanel", &W::RemoveFromPanel).fn("CheckLayer", &W::CheckLayer);
}

struct UIPanelBridge {};
void describe(LuaClass<UIPanelBridge>& c) {
  using P = UIPanel;
  using Point = std::array<float, 3>;
  c.name("luaBridge.UIBridge.UIPanelBridge");
  Widgets<P> w(c);
  addRectMembers(w);
  w.rw("showInPanelTool", &P::showInPanelTool).rw("generateNormals", &P::generateNormals);
  w.rw("generateUV2", &P::generateUV2).rw("widgetsAreStatic", &P::widgetsAreStatic);
  w.rw("cullWhileDragging", &P::cullWhileDragging).rw("alwaysOnScreen", &P::alwaysOnScreen);
  w.rw("anchorOffset", &P::anchorOffset).rw("softBorderPadding", &P::softBorderPadding);
  w.rw("startingRenderQueue", &P::startingRenderQueue);
  // Depth and sorting order go through setters, unlike the members above that are bound by a
  // single name.
  w.rw("depth", &P::depth, &P::setDepth).rw("sortingOrder", &P::sortingOrder, &P::setSortingOrder);
  c.fn("nextUnusedDepth", &P::nextUnusedDepth);

  c.fn("drawCallClipRange", [](Ui<P> p) { return p->drawCallClipRange; });
  // Written straight into the field, while the offset, the base region and the softness of the
  // clipping below go through the panel's setters.
  c.fn("drawCallClipRangeSet",
       [](Ui<P> p, float x, float y, float z, float w) { p->drawCallClipRange = {x, y, z, w}; });
  w.fn("clipOffset", &P::clipOffset).fn("baseClipRegion", &P::baseClipRegion).fn("clipSoftness", &P::clipSoftness);
  c.fn("clipOffsetSet", [](Ui<P, Guard::Both> p, float x, float y) { p->setClipOffset({x, y}); });
  c.fn("baseClipRegionSet", [](Ui<P> p, float x, float y, float z, float w) { p->setBaseClipRegion({x, y, z, w}); });
  c.fn("clipSoftnessSet", [](Ui<P> p, float x, float y) { p->setClipSoftness({x, y}); });
  w.fn("width", &P::width).fn("height", &P::height).fn("GetViewSize", &P::GetViewSize);
  w.fn("finalClipRegion", &P::finalClipRegion).fn("clipCount", &P::clipCount).fn("hasClipping", &P::hasClipping);
  w.fn("hasCumulativeClipping", &P::hasCumulativeClipping).fn("GetCanBeAnchored", &P::GetCanBeAnchored);
  w.fn("usedForUI", &P::usedForUI);
  // A fixed answer: the panel is taken as an argument but isn't asked.
  c.fn("halfPixelOffset", [](Ui<P>) { return false; });

  // Inside this lambda c is the third point, not the class being described. Each point comes as an
  // array of three numbers and is turned into a Vec3, and the four keep their order.
  c.fn("IsVisible", [](Ui<P> p, Point a, Point b, Point c, Point d) {
    const auto vec = [](const Point& v) { return Vec3(v[0], v[1], v[2]); };
    return p->IsVisible(vec(a), vec(b), vec(c), vec(d));
  });
  c.fn("IsVisibleWorldPos", [](Ui<P> p, float x, float y, float z) { return p->IsVisibleWorldPos({x, y, z}); });
  // The corners come as two arrays of two numbers, the minimum first. Swapping them would compile
  // just as well, since both have the same type.
  c.fn("CalculateConstrainOffset", [](Ui<P> p, std::array<float, 2> min, std::array<float, 2> max) {
    return p->CalculateConstrainOffset({min[0], min[1]}, {max[0], max[1]});
  });
  w.fn("RebuildAllDrawCalls", &P::RebuildAllDrawCalls).fn("SetDirty", &P::SetDirty);
  w.fn("SortWidgets", &P::SortWidgets).fn("Refresh", &P::Refresh);
}

struct UIRootBridge {};
void describe(LuaClass<UIRootBridge>& c) {
  using R = UIRoot;
  c.name("luaBridge.UIBridge.UIRootBridge");
  // The root doesn't get the shared rectangle members, so alpha, corners and the like aren't
  // offered under this bridge.
  Widgets<R> w(c);
  w.rw("manualWidth", &R::manualWidth).rw("manualHeight", &R::manualHeight);
  w.rw("minimumHeight", &R::minimumHeight).rw("maximumHeight", &R::maximumHeight);
  w.rw("fitWidth", &R::fitWidth).rw("fitHeight", &R::fitHeight);
  w.rw("adjustByDPI", &R::adjustByDPI).rw("shrinkPortraitUI", &R::shrinkPortraitUI);
  w.fn("activeHeight", &R::activeHeight).fn("pixelSizeAdjustment", &R::pixelSizeAdjustment);
  w.fn("GetPixelSizeAdjustment", &R::GetPixelSizeAdjustment).fn("UpdateScale", &R::UpdateScale);
  c.fn("Broadcast", &R::Broadcast).fn("BroadcastParam", &R::BroadcastParam);
}

}  // namespace

// The four bridges are registered one by one. What addRectMembers adds is registered separately
// for each of the three that call it, so a change there shows in all three.
void bindRectBridges(LuaState& lua) {
  bindLua<UIRectBridge>(lua);
  bindLua<UIWidgetBridge>(lua);
  bindLua<UIPanelBridge>(lua);
  bindLua<UIRootBridge>(lua);
}

}  // namespace client
