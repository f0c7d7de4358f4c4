/*
 * Turns the designers' text into a table and back. A load cuts the text into lines, finds the
 * control line, makes columns of the four title lines and then parses the rows, ending with an
 * error code or BadData at the first stage that fails. What was stored until then stays. Titles
 * and rows are appended, so a load expects a table that has none yet. Saving is left to saveText,
 * which gets the server's names as a ready line.
 */
#include "tools/tables/CsvExForEditor.h"

#include "platform/base/error.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {

void CsvExForEditor::SetTitle(Texts chineseNames, Texts englishNames, std::vector<eCsvValueType> types,
                              Texts serverNames) {
  CsvEx::SetTitle(std::move(chineseNames), std::move(englishNames), std::move(types));
  m_strArrSName = std::move(serverNames);
}

void CsvExForEditor::ClearTitle() { SetTitle({}, {}, {}, {}); }

bool CsvExForEditor::CheckCSV() const {
  const std::string fault = unequalRows();
  if (!fault.empty()) logError(fault + "换行(\n)</color>");
  return fault.empty();
}

eCsvErrorInfo CsvExForEditor::LoadStreamByString(std::string_view text) {
  if (text.empty()) return eCsvErrorInfo::eNullStream;
  IsBytes = false;
  Texts lines = split(text, "\n");
  size_t control = 0;
  while (control < lines.size() && !lines[control].starts_with("控制列,")) ++control;
  if (control == lines.size()) return eCsvErrorInfo::eCSVRuleError;
  // A control line at index 0 means that no description precedes it; without a control line the
  // load has already ended with eCSVRuleError.
  if (control == 0) throw BadData(FileName + ": a line of description must stand before the titles");
  for (size_t i = 0; i < control; ++i) m_strLine1 += lines[i] + (i + 1 < control ? "\n" : "");

  lines.erase(lines.begin(), lines.begin() + ptrdiff_t(control));
  for (std::string& line : lines) line = withoutReturn(line);
  // Taken before the trailing empty line goes: after three title lines and a final newline,
  // lines[3] is that empty line, so m_strLine5 is empty.
  if (lines.size() > 3) m_strLine5 = lines[3];
  if (lines.back().empty()) lines.pop_back();
  if (lines.size() < 3) {
    logError("无法打开表格请检查");
    return eCsvErrorInfo::eNullStream;
  }

  lines.resize(std::max<size_t>(lines.size(), 4));
  Texts titles[4];  // names for people, for the client; types; names for the server
  for (size_t i = 0; i < 4; ++i) {
    const std::string_view cells = afterControlCell(lines[i]);
    if (cells.empty()) return eCsvErrorInfo::eCSVRuleError;
    titles[i] = split(cells, ",");
  }
  // The loop below indexes the four lists by the count of client names. With three of those, two
  // server names throw, while a fourth would be ignored.
  for (const Texts& one : titles)
    if (one.size() < titles[1].size()) throw BadData(FileName + ": a title line has too few cells");
  for (size_t i = 0; i < titles[1].size(); ++i) {
    m_strArrCName.push_back(titles[0][i]);
    m_strArrEName.push_back(titles[1][i]);
    m_IndexType.push_back(CsvValueType::String2Type(titles[2][i]));
    m_strArrSName.push_back(titles[3][i]);
  }
  if (!NoSame(m_strArrEName)) return eCsvErrorInfo::eEnglishNameRepeat;
  if (!NoSame(m_strArrCName)) return eCsvErrorInfo::eChineseNameRepeat;

  for (size_t i = 4; i < lines.size(); ++i) {
    Texts cells;
    if (!ParseLine2(lines[i], {}, cells)) return eCsvErrorInfo::eValueTypeError;
    m_dt.push_back(std::move(cells));
  }
  return eCsvErrorInfo::eNone;
}

void CsvExForEditor::SaveStreamToString(Texts& lines) {
  saveText(
      lines,
      {.english = "CLIENT", .line5 = m_strArrSName.empty() ? "" : "SERVER," + join(m_strArrSName, ","), .last = "END"});
}

}  // namespace client
