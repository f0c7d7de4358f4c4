/*
 * Lays a text out without drawing it and records places instead of glyphs. Pen does the walk, with
 * the same reader and line breaks for all; its subclasses collect caret stops, character boxes, or
 * quads for caret and selection. Each subclass appends points for the current line at unaligned
 * positions and aligns them when the line ends, so it must remember where that line's points
 * begin. The two index functions then search the collected points for a position.
 */
#include "ui/text/printer/TextPositions.h"

#include <algorithm>
#include <cmath>

#include "ui/text/printer/TextAlign.h"
#include "ui/text/printer/TextReader.h"

namespace client {
namespace {

// Walks a text as the printer does and tells a subclass what it passes.
class Pen {
 public:
  explicit Pen(const TextSettings& settings) : settings_(settings) {}
  virtual ~Pen() = default;

  void walk(std::u16string_view text) {
    // A blank stands in, so that an empty text still has a character to pass.
    if (text.empty()) text = u" ";
    const TextReader reader(settings_, text);
    char32_t previous = 0;
    for (TextUnit unit; reader.next(unit);) {
      // This comes before the check for a full line, so what a subclass places here still belongs
      // to the old line.
      before(unit);
      const float width = reader.width(unit, previous);
      if (unit.kind == TextUnit::LineFeed) {
        nextLine(unit);
        previous = 0;
      } else if (unit.kind == TextUnit::Control) {
        previous = 0;
      } else if (width != 0) {
        if (reader.overflows(x_, unit, width)) {
          // It does not fit even at the start of a line, so a new line would not help.
          if (x_ == 0) return;
          nextLine(unit);
        }
        const float end = reader.behind(x_, unit, width);
        character(unit, end);
        x_ = end;
        previous = unit.kind == TextUnit::Symbol ? 0 : unit.character;
      }
    }
  }

 protected:
  // Every unit, before anything else is done with it.
  virtual void before(const TextUnit& unit) {}
  // A character or symbol that begins at the pen; the next one begins at `end`.
  virtual void character(const TextUnit& unit, float end) = 0;
  // The line is over because of this unit.
  virtual void endLine(const TextUnit& unit) = 0;

  float top() const { return -y_; }
  float bottom() const { return -y_ - settings_.glyphHeight(); }
  // Aligns the points from `first` on; the next line's begin behind them.
  void align(std::vector<Vec3>& points, size_t& first, size_t perCharacter) const {
    // The pen stands behind the last character's spacing, which is not part of the printed width.
    Align(settings_, std::span(points).subspan(first), x_ - settings_.finalSpacingX(), perCharacter);
    first = points.size();
  }

  const TextSettings& settings_;
  float x_ = 0, y_ = 0;

 private:
  void nextLine(const TextUnit& unit) {
    endLine(unit);
    x_ = 0;
    y_ += settings_.finalLineHeight();
  }
};

class StopPen : Pen {
 public:
  StopPen(const TextSettings& settings, std::u16string_view text) : Pen(settings) {
    stop(0, 0);
    // The walk calls virtual methods, so it must start in the subclass's constructor; in Pen's
    // they would not reach the overrides yet.
    if (!text.empty()) walk(text);
    align(stops.points, first_, 1);
  }
  CharacterPositions stops;

 private:
  void before(const TextUnit& unit) override {
    // A closing tag gets a stop at the same x as the character before it but with a later index,
    // so that text can be added outside the tag.
    if (unit.kind == TextUnit::Markup && unit.tag.closes) stop(x_, unit.end);
  }
  void character(const TextUnit& unit, float end) override {
    stop(end, unit.kind == TextUnit::Symbol ? unit.begin + 1 : unit.end);
  }
  void endLine(const TextUnit& unit) override {
    align(stops.points, first_, 1);
    // The new line's first stop is added after the old line is aligned, but before the pen moves
    // down; hence the extra line height. A line that is merely full adds none: the stop at its end
    // serves for both sides of the break.
    if (unit.kind == TextUnit::LineFeed) stop(0, unit.end, settings_.finalLineHeight());
  }
  void stop(float x, size_t index, float down = 0) {
    stops.points.emplace_back(x, -(y_ + down) - settings_.glyphHeight() * 0.5f, 0);
    stops.indices.push_back(int(index));
  }
  size_t first_ = 0;
};

class BoxPen : Pen {
 public:
  BoxPen(const TextSettings& settings, std::u16string_view text) : Pen(settings) {
    walk(text);
    // The walk ends lines only at breaks, so the last one is aligned here.
    endLine({});
  }
  CharacterPositions boxes;

 private:
  void character(const TextUnit& unit, float end) override {
    // The box reaches to the next character's start, spacing included, which leaves no gaps to
    // miss: with an advance of 10 and a spacing of 2 the boxes are 0 to 12 and 12 to 24.
    boxes.points.emplace_back(x_, bottom(), 0);
    boxes.points.emplace_back(end, top(), 0);
    boxes.indices.push_back(int(unit.begin));
  }
  void endLine(const TextUnit&) override { align(boxes.points, first_, 2); }
  size_t first_ = 0;
};

class CaretPen : Pen {
 public:
  CaretPen(const TextSettings& settings, std::u16string_view text, int start, int end, std::vector<Vec3>* caret,
           std::vector<Vec3>* highlight)
      : Pen(settings),
        caretIndex_(end),
        from_(std::min(start, end)),
        to_(std::max(start, end)),
        caret_(caret),
        highlight_(highlight),
        caretFirst_(caret ? caret->size() : 0),
        highlightFirst_(highlight ? highlight->size() : 0) {
    walk(text);
    placeCaret();
    finishLine(from_ < to_ && to_ == int(text.size()));
  }

 private:
  bool selected(const TextUnit& unit) const { return from_ <= int(unit.begin) && int(unit.begin) < to_; }

  void before(const TextUnit& unit) override {
    // At or behind, not only at: the index may lie inside a tag or symbol, and then the caret goes
    // before the next unit.
    if (int(unit.begin) >= caretIndex_) placeCaret();
  }
  void character(const TextUnit& unit, float end) override {
    if (!selected(unit)) {
      closeHighlight();
    } else if (highlight_) {
      if (!highlightOpen_) left_ = x_;
      highlightOpen_ = true;
      right_ = end - settings_.finalSpacingX();
    }
  }
  void endLine(const TextUnit& unit) override { finishLine(selected(unit)); }

  void quad(std::vector<Vec3>& to, float left, float right) const {
    to.insert(to.end(), {{left, bottom(), 0}, {left, top(), 0}, {right, top(), 0}, {right, bottom(), 0}});
  }
  void placeCaret() {
    // An unchanged size means that no caret has been placed, so later calls do nothing.
    if (caret_ && caret_->size() == caretFirst_) quad(*caret_, x_ - 1, x_ + 1);
  }
  void closeHighlight() {
    // The highlight is only ever opened when there is a list for it, so the pointer is not null
    // here.
    if (std::exchange(highlightOpen_, false)) quad(*highlight_, left_, right_);
  }
  void finishLine(bool endIsSelected) {
    // Giving up the pointer keeps the caret from being aligned again with each later line.
    if (caret_ && caret_->size() > caretFirst_) align(*std::exchange(caret_, nullptr), caretFirst_, 4);
    if (!highlight_) return;
    // A narrow mark shows that a line's end is selected where no character of it is, as on an
    // empty line.
    if (!highlightOpen_ && endIsSelected) quad(*highlight_, x_, x_ + 2);
    closeHighlight();
    align(*highlight_, highlightFirst_, 4);
  }

  const int caretIndex_, from_, to_;
  std::vector<Vec3>*caret_, *highlight_;  // the caret's until its line is over
  size_t caretFirst_, highlightFirst_;
  bool highlightOpen_ = false;
  float left_ = 0, right_ = 0;
};

}  // namespace

CharacterPositions PrintApproximateCharacterPositions(const TextSettings& settings, std::u16string_view text) {
  return std::move(StopPen(settings, text).stops);
}

int GetApproximateCharacterIndex(const CharacterPositions& stops, Vec2 position) {
  int best = 0;
  Vec2 nearest(INFINITY);
  for (size_t i = 0; i < stops.indices.size(); ++i) {
    const Vec2 distance(std::abs(stops.points[i].x - position.x), std::abs(stops.points[i].y - position.y));
    // Height decides first. Stops on one line have exactly equal y, as aligning changes only x, so
    // x decides among them; `<=` lets the later of two equal ones win.
    if (distance.y < nearest.y || (distance.y == nearest.y && distance.x <= nearest.x)) {
      nearest = distance;
      best = stops.indices[i];
    }
  }
  return best;
}

CharacterPositions PrintExactCharacterPositions(const TextSettings& settings, std::u16string_view text) {
  return std::move(BoxPen(settings, text).boxes);
}

int GetExactCharacterIndex(const CharacterPositions& boxes, Vec2 position) {
  for (size_t i = 0; i < boxes.indices.size(); ++i) {
    const Vec3 low = boxes.points[2 * i], high = boxes.points[2 * i + 1];
    // The edges belong to the box, so on an edge shared by two boxes the first one wins.
    if (position.x >= low.x && position.x <= high.x && position.y >= low.y && position.y <= high.y)
      return boxes.indices[i];
  }
  return -1;
}

void PrintCaretAndSelection(const TextSettings& settings, std::u16string_view text, int start, int end,
                            std::vector<Vec3>* caret, std::vector<Vec3>* highlight) {
  CaretPen(settings, text, start, end, caret, highlight);
}

}  // namespace client
