/*
 * Checks how a chat label turns face codes in a message into gaps of six spaces and reports where
 * each face belongs. Each case sets a text, then compares the label's text with the positions,
 * which follow from the label's width, height and overflow method.
 */
#include "tests/ui/text/text_stage.h"
#include "ui/text/ChatFaceLabel.h"

using namespace client;

class ChatLabels : public TextStage {};

// Without the faces' template the gaps stay empty; the tour "language" shows them filled.
TEST_F(ChatLabels, LeaveGapsForFaces) {
  UILabel& label = addLabel("", {}, 100, 40);
  label.setOverflowMethod(eOverflow::eResizeHeight);
  ChatFaceLabel& chat = label.object().add<ChatFaceLabel>();
  chat.label = &label;
  // Reads the positions afresh at each call and flattens them to tuples, which compare and print
  // easily.
  const auto faces = [&] {
    std::vector<std::tuple<int, float, float>> all;
    for (const auto& [face, at] : chat.facePositions()) all.emplace_back(face, at.x, at.y);
    return all;
  };

  chat.SetCommonTxt("one\ntwo\nthree");
  EXPECT_EQ(chat.lineNum(), 3);
  chat.SetTxt("[b]你好[/b]#f01世界&PS*");
  EXPECT_EQ(label.text(), "[b]你好[/b]      世界      ");
  // Codes count from 1 and faces from 0. A face sits 5 left of its gap: 你好 is 40 wide, so x is 35.
  // In the second line 界 alone precedes the gap, 20 - 5 = 15.
  EXPECT_EQ(faces(), (decltype(faces()){{0, 35, -22}, {30, 15, -46}}));
  chat.SetTxt("你好世界#f30");
  EXPECT_EQ(label.text(), "你好世界\n      ");
  // Four characters take 80 of 100, too much for a gap beside them, so it opens a line of its own
  // at -5.
  EXPECT_EQ(faces(), (decltype(faces()){{29, -5, -46}}));
  EXPECT_EQ(chat.lineNum(), 2);

  // Words stay whole, and the gap lies behind them.
  chat.SetTxt("wait by the #f01");
  EXPECT_TRUE(label.processedText().starts_with("wait by\nthe  ")) << label.processedText();
  ASSERT_EQ(faces().size(), 1u);
  EXPECT_EQ(faces()[0], (std::tuple(0, chat.CalculateTxtSize("the ", 100).x - 5, -46.f)));
  chat.SetTxt("by the door there#f01");
  EXPECT_EQ(faces(), (decltype(faces()){{0, -5, -70}})) << "a gap at a line's end isn't lost";

  // A bubble that grows breaks its lines only where it may not grow any more.
  label.setOverflowMethod(eOverflow::eResizeFreely);
  chat.SetTxt("你好世界#f01你好#f02");
  EXPECT_EQ(label.text(), "你好世界      你好      ");
  label.setOverflowWidth(100);
  chat.SetTxt("你好世界#f01");
  EXPECT_EQ(label.text(), "你好世界\n      ");

  chat.Clear();
  label.setOverflowMethod(eOverflow::eClampContent);
  label.setWidth(100);
  label.setHeight(25);
  chat.SetTxt("你好#f01世界#f02");
  EXPECT_EQ(faces(), (decltype(faces()){{0, 35, -22}})) << "there is no room for the other one";

  const std::string typed = "#f00 #f31 #f32 #f35 &PS& #f你 #f1";
  chat.SetTxt(typed);
  // Numbers outside 1 to 30 and unfinished codes remain as typed.
  EXPECT_EQ(label.text(), typed);
  EXPECT_EQ(faces(), decltype(faces())());
  EXPECT_FLOAT_EQ(ChatFaceLabel::CalculateSingleLineX("[b]Aa1", 20), 35.4f);
  EXPECT_EQ(ChatFaceLabel::GetFaceEnd(501), 505);

  chat.Destory();
  EXPECT_THROW(chat.SetTxt("late"), NullReference);
}
