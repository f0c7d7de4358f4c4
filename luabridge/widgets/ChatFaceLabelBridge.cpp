// The scripts' chat labels with faces.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/text/ChatFaceLabel.h"
#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

struct ChatFaceLabelBridge {};

void describe(LuaClass<ChatFaceLabelBridge>& c) {
  using L = ChatFaceLabel;
  c.name("luaBridge.UIBridge.ChatFaceLabelBridge");
  Widgets<L> w(c);
  w.fn("SetTxt", &L::SetTxt).fn("SetCommonTxt", &L::SetCommonTxt);
  // The string is the name that scripts call, so its spelling has to stay as it is even if the
  // method is renamed.
  w.fn("Clear", &L::Clear, Guard::Both).fn("Destory", &L::Destory, Guard::Both);
  w.fn("GetLineNum", &L::lineNum).fn("GetSize", &L::GetSize);
  c.fn("SetIsFaceXReturn", [](Ui<L> l, bool value) { l->isFaceXReturn = value; });
  // The last argument is a Skip without a name: its value isn't used, and only the text and the
  // width reach the label.
  c.fn("CalculateTxtSize",
       [](Ui<L> l, const std::string& text, int32_t maxW, Skip) { return l->CalculateTxtSize(text, maxW); });
  // The calculation is static and gets nothing from the label, so the font size has to come with
  // the text.
  c.fn("CalculateSingleLineX",
       [](Ui<L>, const std::string& text, int32_t fontSize) { return L::CalculateSingleLineX(text, fontSize); });
  c.fn("StripSymbols", [](Ui<L>, std::string_view text) { return PlumeText::StripSymbols(text); });
}

}  // namespace

void bindChatFaceLabelBridge(LuaState& lua) { bindLua<ChatFaceLabelBridge>(lua); }

}  // namespace client
