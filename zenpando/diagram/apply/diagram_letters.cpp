#include "zenpando/diagram/apply/diagram_letters.h"

#include "host/text/propertyset.h"

#include <algorithm>

namespace
{

// A few words within their paragraph. What all of it has was its style, and the diagram has its own.
bool standsOut(const text::TextBody& body, const text::TextSpan& run, quint32 mark)
{
    if (body.runProperties(run.start).get(mark) <= 0)
        return false;
    const text::TextSpan around = body.paragraph(body.paragraphAt(run.start));
    for (int number = 0; number < body.runCount(); ++number)
        if (const text::TextSpan other = body.run(number);
            other.start >= around.start && other.start < around.start + around.length &&
            body.runProperties(other.start).get(mark) <= 0 && !body.text(other.start, other.length).trimmed().isEmpty())
            return true;
    return false;
}

} // namespace

DiagramLetters::DiagramLetters(const std::vector<text::TextBody*>& diagram)
{
    for (text::TextBody* body : diagram)
        for (int number = 0; number < body->paragraphCount(); ++number)
            if (Paragraph one = read(*body, body->paragraph(number)); !one.letters.isEmpty()) {
                one.body = body;
                m_paragraphs.push_back(one);
            }
}

HRESULT DiagramLetters::takeMarks(const text::TextBody& source)
{
    const std::vector<Place> places = placesOf(source);
    for (int number = 0; number < source.runCount(); ++number) {
        const text::TextSpan run = source.run(number);
        const text::PropertySet format = source.runProperties(run.start);
        text::PropertySet marks;
        for (const quint32 kind : {text::RunClickLink, text::RunHoverLink, text::RunBaseline, text::RunStrike})
            if (format.isOwn(kind))
                marks.put(kind, *format.find(kind));
        for (const quint32 kind : {text::RunBold, text::RunItalic, text::RunUnderline})
            if (standsOut(source, run, kind))
                marks.put(kind, *format.find(kind));
        if (marks.own().empty() || source.text(run.start, run.length).trimmed().isEmpty())
            continue;
        bool isFound = false;
        for (int from = run.start; from < run.start + run.length;) {
            const Place first = places[size_t(from)];
            Place last = first;
            for (++from; from < run.start + run.length; ++from) {
                const Place& next = places[size_t(from)];
                if (next.body && (next.body != first.body || next.position < last.position))
                    break;
                if (next.body)
                    last = next;
            }
            if (!first.body)
                continue;
            isFound = true;
            if (const HRESULT code = first.body->apply(marks, first.position, last.position + 1 - first.position);
                failed(code))
                return code;
        }
        if (const bool leads = format.isOwn(text::RunClickLink) || format.isOwn(text::RunHoverLink); leads && !isFound)
            return E_FAIL;
    }
    return S_OK;
}

bool DiagramLetters::Paragraph::isBetweenWords(int letter) const
{
    return letter == 0 || letter == letters.size() || positions[size_t(letter)] > positions[size_t(letter - 1)] + 1 ||
           !letters[letter - 1].isLetterOrNumber() || !letters[letter].isLetterOrNumber();
}

DiagramLetters::Paragraph DiagramLetters::read(const text::TextBody& body, const text::TextSpan& span)
{
    Paragraph paragraph;
    const QString text = body.text(span.start, span.length);
    for (int i = 0; i < text.size(); ++i)
        if (!text[i].isSpace()) {
            paragraph.letters.append(text[i]);
            paragraph.positions.push_back(span.start + i);
        }
    return paragraph;
}

// One for each character of the text. Each paragraph of the diagram serves once.
std::vector<DiagramLetters::Place> DiagramLetters::placesOf(const text::TextBody& source)
{
    std::vector<Place> places(size_t(source.length()));
    for (int number = 0; number < source.paragraphCount(); ++number) {
        const Paragraph own = read(source, source.paragraph(number));
        for (int at = 0; at < own.letters.size();) {
            Paragraph* found = own.isBetweenWords(at) ? findAt(own, at) : nullptr;
            if (!found) {
                ++at;
                continue;
            }
            const int begin = std::max(0, found->letters.indexOf(own.letters.mid(at)));
            found->isUsed = true;
            for (int i = begin; i < found->letters.size() && at < own.letters.size(); ++i)
                places[size_t(own.positions[size_t(at++)])] = {found->body, found->positions[size_t(i)]};
        }
    }
    return places;
}

// The longest that the rest of a text begins with, else one that has all the rest.
DiagramLetters::Paragraph* DiagramLetters::findAt(const Paragraph& text, int at)
{
    const QString rest = text.letters.mid(at);
    Paragraph* found = nullptr;
    for (Paragraph& one : m_paragraphs)
        if (!one.isUsed && rest.startsWith(one.letters) && text.isBetweenWords(at + one.letters.size()) &&
            (!found || one.letters.size() > found->letters.size()))
            found = &one;
    for (Paragraph& one : m_paragraphs)
        if (!found && at == 0 && !one.isUsed && one.letters.contains(rest))
            found = &one;
    return found;
}
