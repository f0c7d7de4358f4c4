// ChatFaceLabel: shows a chat message in a label, with animated faces for the codes "#f01" to "#f30" and icons for the
// markers that scripts write: "&PS*" a position, "$VE*" a voice message, "$VT*" and "$VM*" a red packet, open or not.
// "#f33" and "#f34" give red packets, too; "#f31" and "#f32" stay text. Scripts break up what gives icons in what
// players type, or these could fake a red packet.
//
//   chat.Clear();
//   chat.SetTxt("Well done #f03");
//
// A face is an instance of the template "ui_chat_face", which must be loaded; frame n of face k is the sprite "f" +
// (100 k + n) in four digits, with k from 0.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UILabel;
class UISprite;

class ChatFaceLabel : public StreamDataBehaviour {
 public:
  struct FacePostion {
    int32_t face;   // from 0
    Vec2 position;  // of its lower left corner, in the label
  };

  static constexpr int32_t FACE_NAME_LENGTH = 4, faceWH = 32, FACE_SPACE_Y = 5, FACE_FRAME = 10;
  static constexpr std::string_view M_USE_POS = "&PS*", M_USE_VOC = "$VE*", M_RESPACKET_ACTIVITE = "$VT*",
                                    M_RESPACKET_NOACTIVITE = "$VM*";

  Ref<UILabel> label;
  bool isFaceXReturn = false;  // kept for the scripts

  void SetTxt(const std::string& text);
  // Without faces.
  void SetCommonTxt(const std::string& text);
  void Clear();
  // Destroys its faces and lets go of the label.
  void Destory();
  const std::vector<FacePostion>& facePositions() const { return posList; }

  Vec2 GetSize() const;
  int32_t lineNum() const;
  // The width of the last line and the number of lines, when lines are `maxWidth` long.
  Vec2 CalculateTxtSize(const std::string& text, int32_t maxWidth) const;
  // A guess by the kinds of characters.
  static float CalculateSingleLineX(const std::string& text, int32_t fontSize);
  // The last frame of the face that this frame belongs to.
  static int32_t GetFaceEnd(int32_t frame);

  void onDestroyed() override { Destory(); }
  static void describe(ClassOf<ChatFaceLabel>& c);

 private:
  struct Gap {
    int32_t face, index;  // of its first blank in the text
    float x;              // in its line, which counts from 1
    int32_t line;
  };
  // Leaves a gap for every face.
  std::string replaceFace(std::string_view text, std::vector<Gap>& gaps, bool byWords) const;
  // Whether the label shows the gaps where they were measured.
  bool findPlaces(const std::vector<Gap>& gaps);
  // As the label breaks its lines.
  std::string wrapped(const std::string& text) const;
  void putFacesAway();
  UISprite* GetSprite();
  void DrawFace(const FacePostion& face);

  std::vector<FacePostion> posList;
  std::vector<Ref<UISprite>> faces, facePool;
  std::vector<int32_t> _faceIds;  // the find ids of both
};

}  // namespace client
