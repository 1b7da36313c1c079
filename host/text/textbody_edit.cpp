/*
 * Turns edits given in text positions into changes of the XML nodes of a body. An edit checks its
 * arguments, then works in a transaction that change() opens, which fits text and shape to each
 * other once something was written; sets of mere colours skip the fitting. Inside, ensureNode()
 * has to run before content() is read for its nodes, and TreeEditor cuts, moves and joins runs
 * through the journal. The pieces of a content are a snapshot: after a cut their texts and offsets
 * no longer match the tree, so the code reads the content again or works from behind.
 */
#include "host/text/textbody.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody_p.h"
#include "host/text/writtenproperties.h"

#include <algorithm>
#include <string_view>

namespace text
{

namespace
{

constexpr QChar paragraphMark{0x000D};
constexpr QChar lineBreak{0x000B};

// A null node has an empty name in pugixml, so it matches none of the element names and ends loops
// without a check of its own.
bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

std::string utf8(const QString& text)
{
    return text.toUtf8().toStdString();
}

// Ends of lines in the ways that other sources write them. Characters that no file can hold become blanks.
QString cleaned(QString text)
{
    // The pair has to go first. The loop below sees single characters and would make a paragraph
    // mark and a line break of it.
    text.replace(QLatin1String("\r\n"), QString(paragraphMark));
    for (QChar& c : text) {
        // A lone line feed breaks a line only, while a lone U+000D stays and ends a paragraph.
        // Each character is exchanged for one other, so the length no longer changes here.
        if (c == QLatin1Char('\n') || c == QChar::LineSeparator)
            c = lineBreak;
        else if (c == QChar::ParagraphSeparator)
            c = paragraphMark;
        else if (c.unicode() == 0xFFFE || c.unicode() == 0xFFFF ||
                 (c < QLatin1Char(' ') && c != QLatin1Char('\t') && c != paragraphMark && c != lineBreak))
            c = QLatin1Char(' ');
    }
    return text;
}

// Where new content goes: before "next" in the paragraph, last among the runs when it is null.
struct Place {
    pugi::xml_node paragraph;
    pugi::xml_node next;
};

// Works on nodes only and knows nothing of positions in the whole text beyond those in the pieces
// it is given. It holds references to the journal and the part, so it is made on the stack for one
// edit.
class TreeEditor
{
public:
    TreeEditor(package::Journal& journal, package::Part& part)
        : m_journal(journal)
        , m_part(part)
    {
    }

    void setText(pugi::xml_node run, const QString& text)
    {
        m_journal.setText(m_journal.ensure(run, "a:t"), utf8(text));
    }

    // A field whose text is edited stays as plain text.
    void makePlain(const TextPiece& piece)
    {
        // Pieces of other kinds pass untouched, so callers needn't ask for the kind first.
        if (piece.kind != TextPiece::Field)
            return;
        setText(piece.node, piece.text);
        // Paragraph properties, the id and the type belong to a field alone; a plain run may not
        // have them in the file format.
        m_journal.removeChildren(piece.node, {"a:pPr"});
        m_journal.removeAttribute(piece.node, "id");
        m_journal.removeAttribute(piece.node, "type");
        m_journal.rename(piece.node, "a:r");
    }

    // Cuts a run in two; answers the second half.
    pugi::xml_node split(const TextPiece& piece, int offset)
    {
        // Before the copy is made, so that both halves are plain runs rather than two fields.
        makePlain(piece);
        // The copy takes the format along. "Hello" cut at 2 leaves "He" in the old node and "llo"
        // in the new one behind it. The old node staying in front matters to callers that hold it
        // as the start of a range.
        const pugi::xml_node second = m_journal.insertCopy(piece.node.parent(), piece.node, piece.node.next_sibling());
        setText(piece.node, piece.text.left(offset));
        setText(second, piece.text.mid(offset));
        return second;
    }

    // Finds the node before which content at a position belongs, and cuts a run only when the
    // position is truly inside. With "abc" from 0 and "def" from 3, position 3 gives the place
    // before "def" without a cut, while 4 cuts "def" into "d" and "ef".
    Place placeAt(const TextParagraph& paragraph, int position)
    {
        for (const TextPiece& piece : paragraph.pieces) {
            if (position <= piece.start)
                return {paragraph.node, piece.node};
            if (position >= piece.end())
                continue;
            if (piece.kind == TextPiece::Run || piece.kind == TextPiece::Field)
                return {paragraph.node, split(piece, position - piece.start)};
            // Pieces of other kinds can't be cut, so the place is behind them.
            return {paragraph.node, piece.node.next_sibling()};
        }
        // Behind all pieces, yet before the properties of the paragraph's end, which must stay
        // last. Null when the paragraph has none.
        return {paragraph.node, paragraph.node.child("a:endParaRPr")};
    }

    // A run with the look of another one's properties (a:rPr, a:endParaRPr), which may be null.
    pugi::xml_node addRun(const Place& place, const char* name, pugi::xml_node look, const PropertySet* format)
    {
        const pugi::xml_node run = m_journal.insert(place.paragraph, name, place.next);
        if (format) {
            writeProperties(m_journal, m_part, run, "a:rPr", *format, false);
        } else if (look) {
            // The look of an empty paragraph comes from its a:endParaRPr, a name that a run can't
            // hold.
            const pugi::xml_node copy = m_journal.insertCopy(run, look);
            if (!isNamed(copy, "a:rPr"))
                m_journal.rename(copy, "a:rPr");
        }
        return run;
    }

    // Everything from the place on becomes the next paragraph, in the same format.
    Place breakParagraph(const Place& place)
    {
        const pugi::xml_node body = place.paragraph.parent();
        const pugi::xml_node next = m_journal.insert(body, "a:p", place.paragraph.next_sibling());
        if (const pugi::xml_node properties = place.paragraph.child("a:pPr"))
            m_journal.insertCopy(next, properties);
        const pugi::xml_node end = place.paragraph.child("a:endParaRPr");
        pugi::xml_node first;
        for (pugi::xml_node node = place.next; node && node != end;) {
            // Read before the move, since afterwards the node has the siblings of its new
            // paragraph.
            const pugi::xml_node after = node.next_sibling();
            m_journal.move(node, next);
            first = first ? first : node;
            node = after;
        }
        // Copied last, to stand behind the runs that moved.
        const pugi::xml_node newEnd = end ? m_journal.insertCopy(next, end) : pugi::xml_node();
        return {next, first ? first : newEnd};
    }

    // Removes the nodes from the first up to, but not including, "until"; a null "until" means to
    // the end of the paragraph. Both kinds of paragraph properties are spared, so the paragraph
    // keeps its format.
    void removeFrom(pugi::xml_node first, pugi::xml_node until)
    {
        for (pugi::xml_node node = first; node && node != until;) {
            const pugi::xml_node after = node.next_sibling();
            if (!isNamed(node, "a:endParaRPr") && !isNamed(node, "a:pPr"))
                m_journal.remove(node);
            node = after;
        }
    }

    void moveRuns(const Place& from, pugi::xml_node paragraph)
    {
        // The runs go before the end properties of the paragraph that takes them, so its own end
        // stays in force.
        const pugi::xml_node end = paragraph.child("a:endParaRPr");
        for (pugi::xml_node node = from.next; node && !isNamed(node, "a:endParaRPr");) {
            const pugi::xml_node after = node.next_sibling();
            m_journal.move(node, paragraph, end);
            node = after;
        }
    }

    // Joins neighbouring runs of equal format, so that edits don't leave the text in ever smaller
    // bits. It removes nodes, so no place or piece of this paragraph may be used afterwards.
    void mergeRuns(pugi::xml_node paragraph)
    {
        for (pugi::xml_node run = paragraph.child("a:r"); run;) {
            const pugi::xml_node next = run.next_sibling();
            // Steps over breaks and fields too; at the last node "next" is null and the loop ends.
            if (!isNamed(next, "a:r") || !isNamed(run, "a:r") || !haveEqualFormat(run, next)) {
                run = next;
                continue;
            }
            const std::string joined = std::string(run.child("a:t").text().get()) + next.child("a:t").text().get();
            m_journal.setText(m_journal.ensure(run, "a:t"), joined);
            // The same run is compared again with its new neighbour, so "He", "ll" and "o" become
            // one "Hello".
            m_journal.remove(next);
        }
    }

    // An empty paragraph remembers how its text looked.
    void keepLook(pugi::xml_node paragraph, pugi::xml_node look)
    {
        // Only a paragraph without runs, breaks and fields takes the look; others show it in their
        // runs.
        if (!look || paragraph.child("a:r") || paragraph.child("a:br") || paragraph.child("a:fld"))
            return;
        m_journal.removeChildren(paragraph, {"a:endParaRPr"});
        const pugi::xml_node end = m_journal.insertCopy(paragraph, look);
        m_journal.rename(end, "a:endParaRPr");
        // Without this, text typed later into the empty paragraph would become part of the link.
        m_journal.removeChildren(end, {"a:hlinkClick", "a:hlinkMouseOver"});
    }

private:
    package::Journal& m_journal;
    package::Part& m_part;
};

bool isPlainTyping(const QString& text)
{
    return !text.contains(paragraphMark) && !text.contains(lineBreak);
}

// The run that typed text joins: the one before the place, else the one behind it.
const TextPiece* runFor(const TextParagraph& paragraph, int position)
{
    const TextPiece* before = nullptr;
    for (const TextPiece& piece : paragraph.pieces) {
        if (piece.start < position || !before)
            before = &piece;
        if (piece.end() >= position)
            break;
    }
    return before;
}

} // namespace

// Makes what is missing of the body, its properties and a first paragraph, and leaves what is
// there. Edits call it first, since the content of a missing body has no nodes to write to.
pugi::xml_node TextBody::Private::ensureNode()
{
    const pugi::xml_node body =
        cell ? journal().ensure(cell, "a:txBody") : journal().ensure(owner.api().node(), "p:txBody");
    journal().ensure(body, "a:bodyPr");
    journal().ensure(body, "a:p");
    return body;
}

// Edits may nest: setText() and replace() call insert() and remove() inside their own change. The
// result is that of the edit unless the fitting fails.
HRESULT TextBody::Private::change(const std::function<HRESULT()>& edit)
{
    if (owner.isFree())
        return E_FAIL;
    return owner.api().presentation().transactionTool().change([&] {
        const quint64 before = owner.api().revision();
        const HRESULT code = edit();
        // An edit that failed or wrote nothing leaves the revision alone or needs no fitting, so
        // shape and text keep their sizes.
        if (failed(code) || owner.api().revision() == before)
            return code;
        const HRESULT fitted = fit();
        return failed(fitted) ? fitted : code;
    });
}

HRESULT TextBody::insert(int position, const QString& given, const PropertySet* runFormat)
{
    if (d->owner.isFree())
        return E_FAIL;
    // The last valid position is the one before the final mark: 0 in an empty body of length 1.
    if (position < 0 || position >= length())
        return E_INVALIDARG;
    if (given.isEmpty())
        return S_OK;
    const QString text = cleaned(given);
    return d->change([&] {
        package::Journal& journal = d->journal();
        TreeEditor editor(journal, d->part());
        d->ensureNode();
        // A copy, because the paragraph and its neighbour are still read while the tree changes.
        const TextContent content = d->content();
        const TextParagraph& paragraph = content.paragraphs[static_cast<size_t>(content.paragraphAt(position))];
        const TextPiece* neighbour = runFor(paragraph, position);
        // Common typing only changes the text of one run: no cuts and no new nodes. Fields are
        // left out, as they would lose their kind.
        if (!runFormat && neighbour && neighbour->kind == TextPiece::Run && isPlainTyping(text)) {
            QString joined = neighbour->text;
            // "Helo" from 10 and an "l" at 13 give the offset 3 and "Hello".
            joined.insert(std::clamp<int>(position - neighbour->start, 0, joined.size()), text);
            editor.setText(neighbour->node, joined);
            return S_OK;
        }
        const pugi::xml_node look = neighbour ? neighbour->node.child("a:rPr") : paragraph.node.child("a:endParaRPr");
        Place place = editor.placeAt(paragraph, position);
        std::vector<pugi::xml_node> touched{place.paragraph};
        QString run;
        // Writes the letters gathered so far as one run before the place. Nothing gathered makes
        // no run, so marks in a row leave no empty ones.
        const auto finishRun = [&] {
            if (!run.isEmpty())
                editor.setText(editor.addRun(place, "a:r", look, runFormat), run);
            run.clear();
        };
        for (const QChar c : text) {
            if (c != paragraphMark && c != lineBreak) {
                run += c;
                continue;
            }
            finishRun();
            if (c == lineBreak) {
                editor.addRun(place, "a:br", look, runFormat);
                continue;
            }
            // "ab", a mark and "cd" put into "XY" at 1: "ab" goes before "Y", then "Y" moves to
            // the new paragraph and "cd" goes before it. That leaves "Xab" and "cdY".
            const pugi::xml_node left = place.paragraph;
            place = editor.breakParagraph(place);
            editor.keepLook(left, look);
            touched.push_back(place.paragraph);
        }
        finishRun();
        editor.keepLook(place.paragraph, look);
        // Only at the very end, as joining may remove the node that the place points to.
        for (const pugi::xml_node one : touched)
            editor.mergeRuns(one);
        return S_OK;
    });
}

HRESULT TextBody::remove(int position, int length)
{
    if (d->owner.isFree())
        return E_FAIL;
    const int whole = this->length();
    // A length of -1 means up to the end. The comparison subtracts, so that a huge length can't
    // overflow a sum.
    if (position < 0 || position >= whole || length < -1 || (length > 0 && length > whole - position))
        return E_INVALIDARG;
    int end = length < 0 ? whole : position + length;
    // The text always ends in a mark. When the last one goes with its whole paragraph, the mark before takes its place.
    if (end == whole) {
        --end;
        // In "ab", mark, "cd", mark, removing 3 to 6 becomes 2 to 5: the mark behind "ab" goes
        // with "cd", and no empty paragraph is left. Removing 4 to 6 takes the "d" only.
        if (position > 0 && d->content().paragraphs.back().start == position)
            --position;
    }
    if (position >= end)
        return S_OK;
    return d->change([&] {
        TreeEditor editor(d->journal(), d->part());
        const TextContent content = d->content();
        const TextParagraph& first = content.paragraphs[static_cast<size_t>(content.paragraphAt(position))];
        const TextPiece* piece = runFor(first, position + 1);
        // A part of a single run only needs a new text. When the whole run goes, the way below is
        // taken, so that no empty run stays behind.
        if (piece && piece->kind == TextPiece::Run && piece->start <= position && piece->end() >= end &&
            end - position < piece->text.size()) {
            QString rest = piece->text;
            editor.setText(piece->node, rest.remove(position - piece->start, end - position));
            return S_OK;
        }
        const pugi::xml_node look = piece ? piece->node.child("a:rPr") : pugi::xml_node();
        const int lastNumber = content.paragraphAt(end);
        const Place from = editor.placeAt(first, position);
        // The content is read again, because the first place may have cut a run. Paragraph numbers
        // don't change by that, and a second cut leaves the start of the range in its old node.
        // Removing 1 to 5 from "abc" and "def" gives "a", "bc", "de", "f" and takes the middle
        // two.
        const Place to = editor.placeAt(d->content().paragraphs[static_cast<size_t>(lastNumber)], end);
        if (from.paragraph == to.paragraph) {
            editor.removeFrom(from.next, to.next);
        } else {
            // The rest of the first paragraph goes, then the paragraphs between, and what is left
            // of the last one joins the first. The result has the paragraph format of the first.
            editor.removeFrom(from.next, {});
            while (from.paragraph.next_sibling() != to.paragraph)
                d->journal().remove(from.paragraph.next_sibling());
            editor.moveRuns(to, from.paragraph);
            d->journal().remove(to.paragraph);
        }
        editor.keepLook(from.paragraph, look);
        editor.mergeRuns(from.paragraph);
        return S_OK;
    });
}

HRESULT TextBody::replace(int position, int length, const QString& text)
{
    if (length <= 0)
        return insert(position, text);
    // The final mark can't be replaced, so the range has to end before it.
    if (position < 0 || position + length >= this->length())
        return d->owner.isFree() ? E_FAIL : E_INVALIDARG;
    return d->change([&] {
        // The new text joins the run of the first character, which then goes with the others.
        const int before = this->length();
        if (const HRESULT code = insert(position + 1, text); failed(code))
            return code;
        // Measured rather than taken from the text, since cleaning may shorten it. Replacing "bc"
        // in "abcd" by "XY" gives "abXYcd", then "abXYd", then "aXYd".
        const int added = this->length() - before;
        if (const HRESULT code = length > 1 ? remove(position + 1 + added, length - 1) : S_OK; failed(code))
            return code;
        return remove(position, 1);
    });
}

HRESULT TextBody::setText(const QString& given)
{
    if (d->owner.isFree())
        return E_FAIL;
    const QString text = cleaned(given);
    // The same text writes nothing, so mixed formats inside it survive.
    if (text == this->text(0, length() - 1))
        return S_OK;
    return d->change([&] {
        // The emptied paragraph keeps the look of the first character, if that has one, and the
        // insertion takes it up from there.
        const HRESULT removed = remove(0, -1);
        return failed(removed) ? removed : insert(0, text);
    });
}

HRESULT TextBody::copyFrom(const TextBody& other)
{
    if (d->owner.isFree() || other.d->owner.isFree())
        return E_FAIL;
    if (&other == this)
        return S_OK;
    return d->change([&] {
        package::Journal& journal = d->journal();
        const pugi::xml_node body = d->ensureNode();
        const pugi::xml_node source = other.node();
        if (!source.child("a:p"))
            return setText({});
        // Copies go before the old paragraphs, which leave afterwards, so the body is never
        // without one. Its own a:bodyPr stays.
        const pugi::xml_node oldFirst = body.child("a:p");
        for (const pugi::xml_node paragraph : source.children("a:p"))
            journal.insertCopy(body, paragraph, oldFirst);
        for (pugi::xml_node old = oldFirst; old;) {
            const pugi::xml_node next = old.next_sibling("a:p");
            journal.remove(old);
            old = next;
        }
        return S_OK;
    });
}

HRESULT TextBody::insertCopy(int position, const TextBody& other, TextSpan span)
{
    if (d->owner.isFree() || other.d->owner.isFree())
        return E_FAIL;
    if (position < 0 || position >= length() || other.paragraphAt(span.start) < 0 || &other == this)
        return E_INVALIDARG;

    // Only the paragraph in which the span starts is read; a span that reaches further is cut at
    // its end.
    const TextParagraph source = other.d->content().paragraphs[static_cast<size_t>(other.paragraphAt(span.start))];
    return d->change([&] {
        TreeEditor editor(d->journal(), d->part());
        d->ensureNode();
        const TextParagraph paragraph = d->content().paragraphs[static_cast<size_t>(paragraphAt(position))];
        const Place place = editor.placeAt(paragraph, position);
        for (TextPiece piece : source.pieces) {
            // The part of the piece inside the span. A span of 5 from 4 over "Hello" from 2 gives
            // 2 to 5, which is "llo".
            const int from = std::max(span.start, piece.start) - piece.start;
            const int to = std::min(span.start + span.length, piece.end()) - piece.start;
            if (from >= to)
                continue;
            // The local piece now stands for the copy, so the trimming below leaves the other body
            // as it is.
            piece.node = d->journal().insertCopy(place.paragraph, piece.node, place.next);
            // Whole pieces keep everything, so fields stay fields. Foreign ones come whole even
            // when the span covers a part.
            if (to - from == piece.text.size() || piece.kind == TextPiece::Foreign)
                continue;
            editor.makePlain(piece);
            editor.setText(piece.node, piece.text.mid(from, to - from));
        }
        editor.mergeRuns(place.paragraph);
        return S_OK;
    });
}

// --- formats ---

namespace
{

constexpr int clearMissingMode = 2;

// Asked before a run is cut, so that applying values it already has leaves the tree alone.
bool wouldChange(const PropertySet& set, pugi::xml_node owner, const char* element, const package::Part& part,
                 bool clearMissing)
{
    return !differences(set, readProperties(set.kind(), owner.child(element), &part), clearMissing).isEmpty();
}

// They take no other room, so letters and shapes keep the sizes that they were given.
bool areColors(const PropertySet& set)
{
    const auto isColor = [isOfRuns = set.kind() == PropertySet::Kind::Run](const auto& one) {
        return isOfRuns ? one.first == RunFill || one.first == RunClickLink // a link tells whose colour counts
                        : one.first == BulletColor || one.first == BulletColorFollows;
    };
    // An empty set would pass the test of all its values, hence the first condition.
    return !set.own().empty() && std::ranges::all_of(set.own(), isColor);
}

} // namespace

HRESULT TextBody::apply(const PropertySet& set, int start, int length, int mode)
{
    if (d->owner.isFree())
        return E_FAIL;
    const int whole = this->length();
    if (start < 0 || start >= whole || length < -1 || (length > 0 && length > whole - start))
        return E_INVALIDARG;
    const int end = length < 0 ? whole : start + length;
    const bool clearMissing = mode == clearMissingMode;
    // Optional, because it is for equations only, yet has to live until the change below is done.
    std::optional<package::Journal::AllBranches> keep;
    if (d->owner.isEquation()) // another look isn't worth the formula
        keep.emplace(d->journal());
    const auto write = [&] {
        return set.kind() == PropertySet::Kind::Run ? d->applyToRuns(set, start, end, clearMissing)
                                                    : d->applyToParagraphs(set, start, end, clearMissing);
    };
    // Clearing can also take away sizes or fonts that the set doesn't name, so it needs the
    // fitting even when the set holds colours only.
    return !clearMissing && areColors(set) ? d->owner.api().presentation().transactionTool().change(write)
                                           : d->change(write);
}

HRESULT TextBody::Private::applyToRuns(const PropertySet& set, int start, int end, bool clearMissing)
{
    const TextContent content = this->content();
    TreeEditor editor(journal(), part());
    const auto write = [&](pugi::xml_node owner, const char* element) {
        writeProperties(journal(), part(), owner, element, set, clearMissing);
    };
    for (const TextParagraph& paragraph : content.paragraphs) {
        // The second condition keeps an empty range alive: with start and end equal, the paragraph
        // that begins right there is still handled.
        if (paragraph.start >= end && paragraph.start > start)
            break;
        if (paragraph.end() <= start)
            continue;
        bool isTouched = false;
        for (const TextPiece& piece : paragraph.pieces) {
            // A field stays one, and looks the same all through.
            const bool isField = piece.kind == TextPiece::Field && start < piece.end() && end > piece.start;
            const int from = isField ? 0 : std::max(start, piece.start) - piece.start;
            const int to = isField ? piece.text.size() : std::min(end, piece.end()) - piece.start;
            if (from >= to || piece.kind == TextPiece::Foreign ||
                !wouldChange(set, piece.node, "a:rPr", part(), clearMissing))
                continue;
            // From behind, so that the offsets stay true.
            pugi::xml_node target = piece.node;
            // In "Hello" with the range 1 to 3, this cuts off "lo"; the next cut parts "H" from
            // "el", which is the target.
            if (to < piece.text.size())
                editor.split(piece, to);
            if (from > 0) {
                TextPiece left = piece;
                // The piece has to match what the node holds now, else the second cut would write
                // the removed end back.
                left.text.truncate(to);
                left.kind = to < piece.text.size() ? TextPiece::Run : piece.kind;
                target = editor.split(left, from);
            }
            write(target, "a:rPr");
            isTouched = true;
        }
        const bool coversMark = paragraph.mark() >= start && paragraph.mark() < end;
        const bool isEmptyPlace = start == end && paragraph.length == 1; // formats what will be typed there
        if ((coversMark || isEmptyPlace) && wouldChange(set, paragraph.node, "a:endParaRPr", part(), clearMissing)) {
            ensureNode();
            // Looked up anew by its number, as a body that was missing until now had no node for
            // the paragraph.
            write(this->content().paragraphs[static_cast<size_t>(content.paragraphAt(paragraph.start))].node,
                  "a:endParaRPr");
        }
        if (isTouched)
            editor.mergeRuns(paragraph.node);
    }
    return S_OK;
}

HRESULT TextBody::Private::applyToParagraphs(const PropertySet& given, int start, int end, bool clearMissing)
{
    PropertySet set = given;
    // The index only has a meaning within this body. It is exchanged for the style and start of
    // the list it names and then cleared, so that it isn't written. When no list is found, the
    // given style and start stay.
    if (set.isOwn(BulletListIndex)) {
        collectLists();
        const int index = set.get(BulletListIndex);
        const int style = set.get(BulletNumberingStyle);
        const NumberingList* list = nullptr;
        if (index >= 0 && index < static_cast<int>(lists.size()))
            list = &lists[static_cast<size_t>(index)];
        // Numbers of lists that are yet to come to this body stand for the newest one of that style.
        for (size_t i = lists.size(); !list && i-- > 0;)
            if (lists[i].style == style)
                list = &lists[i];
        if (list) {
            set.set(BulletNumberingStyle, list->style);
            set.set(BulletStartNumber, list->start);
        }
        set.clear(BulletListIndex);
    }
    ensureNode();
    for (const TextParagraph& paragraph : TextContent(content()).paragraphs)
        if (paragraph.start <= std::max(start, end - 1) && paragraph.end() > start)
            writeProperties(journal(), part(), paragraph.node, "a:pPr", set, clearMissing);
    return S_OK;
}

} // namespace text
