// Nothing calls these yet.

#include "base/script/StepScriptText.h"

#include <algorithm>
#include <cctype>
#include <span>

namespace {

using Lines = std::vector<std::string>;

// Looked for anywhere in a line but letter by letter, so the spacing counts, and main's last line
// needs the comment behind its "end;".
constexpr std::string_view kMainBegin = "function main()", kMainEnd = "end;--main";

// FindLabel searches for this spelling, with double quotes and no blanks, so the two must change
// together.
std::string LabelLine(const std::string& name) { return "Label(\"" + name + "\");"; }
std::string JumpLine(const std::string& name) { return "Goto(\"" + name + "\");"; }

/// A jump always finds the first label of a name, so none is given twice in the life of the program.
std::string NewLabel(const char* kind) {
    static int next = 0;
    // Both kinds share the counter: "ReturnLabel0" may be followed by "AutoLabel1".
    return kind + std::to_string(next++);
}

bool BeginsWithWord(const std::string& line, std::string_view word, std::string_view behind) {
    // For a blank line this is the line's size, where the comparison fails without throwing.
    const size_t start = std::min(line.find_first_not_of(" \t\r"), line.size());
    if (line.compare(start, word.size(), word) != 0) return false;
    const size_t end = start + word.size();
    // Lines hold no newline, so one in the list stands for the end of the line. "if(x)" passes for
    // "if" and "iffy" does not; a bare "else" passes because its list has the newline.
    return end == line.size() ? behind.find('\n') != behind.npos : behind.find(line[end]) != behind.npos;
}

bool HoldsEnd(const std::string& line) {
    const auto isInName = [&](size_t at) {
        // For a match at 0 the place before it wraps to a huge number and counts as no name. So
        // "end" alone is found, but not "friend" or "endless". The mask keeps bytes above 127 from
        // reaching isalnum as negative values.
        return at < line.size() && (std::isalnum(line[at] & 0xFF) || line[at] == '_');
    };
    for (size_t at = 0; (at = line.find("end", at)) != line.npos; at += 3)
        if (!isInName(at - 1) && !isInName(at + 3)) return true;
    return false;
}

/// An "if" that ends on its own line can run as it is.
bool OpensBlock(const std::string& line) { return BeginsWithWord(line, "if", "\t\r (") && !HoldsEnd(line); }
bool IsElse(const std::string& line) { return BeginsWithWord(line, "else", "\t\n\r ("); }

// Makes blocks of "if" that span lines fit for running line by line. "if a then", "X()", "end"
// becomes if a then Goto("AutoLabel1") end; followed by Label("ReturnLabel0");. Behind the end of
// main come Label("AutoLabel1");, X() and Goto("ReturnLabel0");. For one use only, as Convert
// moves the result out.
class Converter {
public:
    Lines Convert(std::span<const std::string> main) {
        for (const std::string& line : main) Take(line);
        LeaveAsWritten();
        // Keeps main from running on into the moved branches, which are reached by jumps.
        m_lines.push_back("Exit();");
        m_lines.insert(m_lines.end(), m_moved.begin(), m_moved.end());
        return std::move(m_lines);
    }

private:
    struct Branch {
        std::string head;  // its line with "if", "elseif" or "else"
        Lines lines;
    };
    using Block = std::vector<Branch>;

    void Take(const std::string& line) {
        const bool inside = !m_open.empty();
        const bool mayBranch = inside && !IsElse(m_open.back().back().head);  // behind "else" the compiler refuses it
        if (OpensBlock(line))
            m_open.push_back({{line, {}}});
        else if (mayBranch && (BeginsWithWord(line, "elseif", "\t\r (") || IsElse(line)))
            m_open.back().push_back({line, {}});
        else if (inside && BeginsWithWord(line, "end", "\t\n\r ;"))
            Close();
        else
            Current().push_back(line);
    }

    /// Where the next line belongs.
    Lines& Current() { return m_open.empty() ? m_lines : m_open.back().back().lines; }

    void Close() {
        // Taken off first, so that Current() means the block around it. The jump lines of an inner
        // block thus land in the outer branch and move along with it.
        Block block = std::move(m_open.back());
        m_open.pop_back();
        const std::string back = NewLabel("ReturnLabel");
        const auto move = [&](const Branch& branch) {
            const std::string label = NewLabel("AutoLabel");
            m_moved.push_back(LabelLine(label));
            m_moved.insert(m_moved.end(), branch.lines.begin(), branch.lines.end());
            m_moved.push_back(JumpLine(back));
            return "Goto(\"" + label + "\")";
        };
        const bool hasElse = IsElse(block.back().head);
        // "else" has no condition of its own, so it gets no line but joins that of the last
        // condition.
        const size_t conditions = block.size() - hasElse;
        for (size_t i = 0; i < conditions; i++) {
            std::string head = block[i].head;
            // Cuts "else" off: "elseif b then" becomes "if b then". It can stand alone because a
            // branch taken earlier jumps behind all these lines.
            if (i > 0) head.erase(head.find("elseif"), 4);
            head += " " + move(block[i]);
            // This line is reached only when the earlier conditions failed, so its "else" covers
            // the whole block.
            if (hasElse && i + 1 == conditions) head += " else " + move(block.back());
            Current().push_back(head + " end;");
        }
        Current().push_back(LabelLine(back));
    }

    /// Blocks without an end: the compiler will say so.
    void LeaveAsWritten() {
        // From the outermost block inwards, which keeps the lines in the order they came.
        for (const Block& block : m_open)
            for (const Branch& branch : block) {
                m_lines.push_back(branch.head);
                m_lines.insert(m_lines.end(), branch.lines.begin(), branch.lines.end());
            }
    }

    std::vector<Block> m_open;  // the innermost last
    Lines m_lines, m_moved;
};

}  // namespace

StepScriptText::StepScriptText(std::string_view source) {
    while (!source.empty()) {
        const size_t end = std::min(source.find('\n'), source.size());
        lines.emplace_back(source.substr(0, end));
        // A newline at the very end adds no empty line. A "\r" stays in its line, which is why the
        // word tests allow for it.
        source.remove_prefix(std::min(end + 1, source.size()));
    }
    const auto holds = [](std::string_view mark) {
        return [mark](const std::string& line) { return line.find(mark) != std::string::npos; };
    };
    const auto head = std::ranges::find_if(lines, holds(kMainBegin));
    if (head == lines.end()) return;
    // The lines with the two marks stay outside the range, so the joined text still holds a whole
    // function.
    const auto begin = head + 1, end = std::find_if(begin, lines.end(), holds(kMainEnd));
    if (end == lines.end()) return;
    // Converted and measured before the lines are replaced, as that would leave the span and the
    // iterators pointing nowhere.
    const Lines main = Converter().Convert(std::span(begin, end));
    mainBegin = begin - lines.begin();
    mainEnd = mainBegin + main.size();
    lines.insert(lines.erase(begin, end), main.begin(), main.end());
}

std::string StepScriptText::Joined() const {
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    return text;
}

size_t StepScriptText::FindLabel(std::string_view label) const {
    const std::string call = "Label(\"" + std::string(label) + "\")";
    const auto found =
        std::ranges::find_if(lines, [&](const auto& line) { return line.find(call) != std::string::npos; });
    // A label at index 12 gives 13. Without a match the sum is one above the size and is cut back
    // to it, which GotoLabel takes as none.
    return std::min<size_t>(found - lines.begin() + 1, lines.size());
}
