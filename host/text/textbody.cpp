/*
 * Reads the text of a shape or a table cell from its XML, answers for it by position, paragraph
 * and run, and lays it out. The stages build on one another: content, runs, inherited looks,
 * paragraphs for the layout, the layout itself. They are kept in Private and made anew when a
 * revision, the slide number or the layout's input has changed, so callers ask for them again
 * instead of holding on to references. A paragraph ends with a mark that counts as one character,
 * so a body of length 1 has no words. Numbering lists are gathered apart from this and are not
 * rebuilt.
 */
#include "host/text/textbody.h"

#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/slide_numbers.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody_p.h"
#include "host/text/writtenproperties.h"

#include <cmath>

namespace text
{

TextBody::Private::Private(drawing::AbstractShape& owner, pugi::xml_node cell)
    : owner(owner)
    , cell(cell)
{
}

pugi::xml_node TextBody::Private::node() const
{
    // An owner that is free has no node to read; the empty one makes the readers find nothing.
    if (owner.isFree())
        return {};
    return cell ? cell.child("a:txBody") : owner.api().node().child("p:txBody");
}

package::Part& TextBody::Private::part() const
{
    return *owner.api().part();
}

package::Journal& TextBody::Private::journal() const
{
    return owner.api().journal();
}

int TextBody::Private::numberOf(const SlideBase& page)
{
    const auto* slide = dynamic_cast<const _Slide*>(&page);
    // 0 stands for a page that is no slide and so has no number to show.
    return slide ? shownNumber(*slide) : 0;
}

const TextContent& TextBody::Private::content() const
{
    const quint64 revision = owner.isFree() ? 0 : owner.api().revision();
    // A cache without paragraphs has not been filled yet. The slide number is compared only if the
    // text shows it, because it can change without a new revision of the shape.
    const bool isCurrent = m_cache.revision == revision && !m_cache.content.paragraphs.empty() &&
                           (!m_cache.content.hasSlideNumber || m_cache.slideNumber == slideNumber());
    if (!isCurrent) {
        m_cache.revision = revision;
        // The runs hold positions in the old content, so they must go together with it.
        m_cache.runs.reset();
        // The first reading finds out whether the text shows a slide number at all. Only then is
        // the number asked for and the text read again with it, since a longer number moves the
        // positions behind it.
        m_cache.content = TextContent::read(node(), 0);
        if (m_cache.content.hasSlideNumber) {
            m_cache.slideNumber = slideNumber();
            m_cache.content = TextContent::read(node(), m_cache.slideNumber);
        }
    }
    return m_cache.content;
}

const std::vector<TextSpan>& TextBody::Private::runs() const
{
    // This comes before the look at the kept runs, because content() drops them when it reads the
    // text anew.
    const TextContent& content = this->content();
    if (m_cache.runs)
        return *m_cache.runs;
    std::vector<TextSpan> runs;
    for (const TextParagraph& paragraph : content.paragraphs) {
        // Starting without a predecessor keeps runs from reaching across paragraphs. Bold "ab",
        // bold "c" and plain "d" at the start of the text give the runs {0, 3} and {3, 2}, the
        // second one with the mark.
        const TextPiece* before = nullptr;
        for (const TextPiece& piece : paragraph.pieces) {
            if (piece.text.isEmpty())
                continue;
            // A break without a look of its own has that of the text before it.
            const bool isSame = before && (haveEqualFormat(before->node, piece.node) ||
                                           (piece.kind == TextPiece::Break && !piece.node.child("a:rPr")));
            if (isSame)
                runs.back().length += piece.text.size();
            else
                runs.push_back({piece.start, piece.text.size()});
            // A break that joined the run is passed over as a predecessor, so the text after it is
            // compared with the text before it.
            if (!isSame || piece.kind != TextPiece::Break)
                before = &piece;
        }
        // The mark goes to the last run, or makes a run of its own in a paragraph without text. So
        // the runs cover the text without gaps, which runAt relies on.
        if (before)
            ++runs.back().length; // the mark
        else
            runs.push_back({paragraph.mark(), 1});
    }
    m_cache.runs = std::move(runs);
    return *m_cache.runs;
}

TextBody::Private::Looks& TextBody::Private::looks() const
{
    const quint64 revision = owner.isFree() ? 0 : Inheritance::revision(owner);
    bool isCurrent = m_looks.inheritance && m_looks.revision == revision;
    const Shape* table = cell && !owner.isFree() ? tableShapeOf(owner) : nullptr;
    const quint64 tableRevision = table ? table->revision() : 0;
    // The table may have changed in ways that do not concern this cell. The looks stay if the
    // values that the table gives are still equal.
    if (isCurrent && m_looks.tableRevision != tableRevision)
        isCurrent = Inheritance::valuesOfTable(owner) == m_looks.inheritance->styleValues();
    // Noted even when the looks stay, so that the next call need not compare the values again.
    m_looks.tableRevision = tableRevision;
    if (!isCurrent) {
        // This also drops the paragraphs, layouts and font scale made from the old looks.
        // References that layout() gave out end here.
        m_looks = {};
        m_looks.tableRevision = tableRevision;
        m_looks.revision = revision;
        m_looks.inheritance = std::make_unique<Inheritance>(owner, node(), cell);
    }
    return m_looks;
}

const Inheritance& TextBody::Private::inheritance() const
{
    return *looks().inheritance;
}

const drawing::ThemeFontScheme* TextBody::Private::fonts() const
{
    return owner.page().themeAgent().fontScheme();
}

PropertySet TextBody::Private::paragraphSet(const TextParagraph& paragraph) const
{
    const pugi::xml_node properties = paragraph.node.child("a:pPr");
    PropertySet::Values own = readProperties(PropertySet::Kind::Paragraph, properties, &part());
    // A level outside the known ones is brought to the nearest, so that inheritance() is asked for
    // an existing one.
    const int level = std::clamp(properties.attribute("lvl").as_int(), 0, levelCount - 1);
    return {PropertySet::Kind::Paragraph, std::move(own), inheritance().paragraph(level)};
}

PropertySet TextBody::Private::runSet(pugi::xml_node properties, int level) const
{
    return {PropertySet::Kind::Run, readProperties(PropertySet::Kind::Run, properties, &part()),
            inheritance().run(level)};
}

pugi::xml_node endFormatOf(const TextParagraph& paragraph)
{
    // The mark looks like the last piece before it, as it also belongs to the run of that piece.
    // The paragraph's own end format counts only where there are no pieces.
    if (paragraph.pieces.empty())
        return paragraph.node.child("a:endParaRPr");
    return paragraph.pieces.back().node.child("a:rPr");
}

std::shared_ptr<const std::vector<LayoutParagraph>>
TextBody::Private::layoutParagraphs(const TextContent& content) const
{
    const drawing::ThemeFontScheme* fonts = this->fonts();
    auto paragraphs = std::make_shared<std::vector<LayoutParagraph>>();
    for (const TextParagraph& paragraph : content.paragraphs) {
        LayoutParagraph made;
        made.text = paragraph.text();
        // The style comes first, because its level chooses the inherited values of the runs below.
        made.style = paragraphStyle(paragraphSet(paragraph), fonts);
        for (const TextPiece& piece : paragraph.pieces) {
            if (piece.text.isEmpty())
                continue;
            const PropertySet set = runSet(piece.node.child("a:rPr"), made.style.level);
            // Pieces count from the start of the body, layout runs from that of their paragraph: a
            // piece at 14 in a paragraph at 10 starts at 4.
            made.runs.push_back({piece.start - paragraph.start, piece.text.size(), characterStyle(set, fonts)});
        }
        made.endStyle = characterStyle(runSet(endFormatOf(paragraph), made.style.level), fonts);
        paragraphs->push_back(std::move(made));
    }
    return paragraphs;
}

// The area is measured from the owner's upper left corner. Cells, rectangles and shapes whose
// geometry gives no valid text rectangle use the whole frame.
QRectF TextBody::Private::area() const
{
    const QSizeF size = owner.frame().rectangle().size();
    const QRectF whole(QPointF(0, 0), size);
    if (cell)
        return whole;
    const std::optional<drawing::Geometry2D> geometry = owner.geometry();
    if (!geometry || geometry->geometryType() == drawing::Geometry2D::rectangleType)
        return whole;
    const QRectF inner = geometry->outlines(size).textRectangle;
    return inner.isValid() ? inner : whole;
}

TextLayoutInput TextBody::Private::layoutInput() const
{
    Looks& looks = this->looks();
    const int number = content().hasSlideNumber ? slideNumber() : 0;
    // New looks come without paragraphs, so they are made again after each change of the looks,
    // and also when the slide number shown is another one.
    if (!looks.paragraphs || looks.slideNumber != number) {
        looks.paragraphs = layoutParagraphs(content());
        looks.slideNumber = number;
    }
    TextLayoutInput input{looks.inheritance->frame(), area(), looks.paragraphs};
    if (input.frame.isUpright) {
        // Adding 360 before the remainder makes small negative turns positive: -90 becomes 270.
        const double turn = std::fmod(owner.rotation() + 360, 360);
        input.frame.rotation -= turn;
        // True from 45 up to but not including 135, and from 225 up to 315. A turn of 90 gives
        // 135, which is enough; 30 gives 75 and 200 gives 65, which are not.
        const bool liesOnItsSide = std::fmod(turn + 45, 180) >= 90;
        if (liesOnItsSide) {
            // Setting the size keeps the upper left corner, so the centre is put back afterwards.
            // An area of 200 by 100 becomes 100 by 200 around the same point.
            const QPointF center = input.area.center();
            input.area.setSize(input.area.size().transposed());
            input.area.moveCenter(center);
        }
    }
    return input;
}

const TextLayout& TextBody::Private::layout() const
{
    const TextLayoutInput input = layoutInput();
    // The whole input is compared, so changes that leave it equal cost no new layout.
    const bool isCurrent = m_looks.layout && m_looks.laidOut == input;
    if (!isCurrent) {
        m_looks.layout = fittingLayout(input, m_looks.fontScale);
        m_looks.laidOut = input;
    }
    return *m_looks.layout;
}

const TextLayout& TextBody::Private::layoutOn(const SlideBase& page) const
{
    const int number = numberOf(page);
    // The usual layout serves when the page has no number, has the number already shown, or when
    // the text shows none.
    if (number == 0 || number == slideNumber() || !content().hasSlideNumber)
        return layout();
    TextLayoutInput input = layoutInput();
    input.paragraphs = layoutParagraphs(TextContent::read(node(), number));
    // A scale of its own, so that the one kept for the usual layout, which shownFontScale answers,
    // is not overwritten.
    double fontScale = 1;
    m_looks.onSlide = fittingLayout(std::move(input), fontScale);
    return *m_looks.onSlide;
}

double TextBody::Private::shownFontScale() const
{
    // Laying out first brings the font scale up to date.
    layout();
    return m_looks.fontScale;
}

// The words of the layout's placeholder in the place of this one.
const TextLayout& TextBody::Private::promptLayout() const
{
    const Shape& shape = owner.api();
    const Shape* source = shape.placeholderSource();
    const TextBody* prompt = source ? source->drawing().textBody() : nullptr;
    TextLayoutInput input = layoutInput();
    const QString own = ownPrompt(shape);
    // A layout's text is there to be edited in the master view, unless it says that it is meant as the prompt.
    const bool isPrompt = source && placeholder::elementOf(source->node()).attribute("hasCustomPrompt").as_bool();
    if (own.isEmpty() && isPrompt && prompt && prompt->length() > 1) {
        input.paragraphs = prompt->d->layoutParagraphs(prompt->d->content());
    } else {
        // The paragraph is copied, since the shared ones are constant and serve the usual layout
        // too. It keeps its style, and the words take the look of the end mark, as an empty
        // paragraph has no runs to take it from.
        LayoutParagraph paragraph = input.paragraphs->front();
        paragraph.text = own.isEmpty() ? placeholder::promptText(placeholder::kindOf(shape.node())) : own;
        paragraph.runs = {{0, paragraph.text.size(), paragraph.endStyle}};
        input.paragraphs = std::make_shared<const std::vector<LayoutParagraph>>(1, std::move(paragraph));
    }
    m_looks.prompt = std::make_unique<TextLayout>(input);
    return *m_looks.prompt;
}

// --- the body ---

TextBody::TextBody(drawing::AbstractShape& owner, pugi::xml_node, pugi::xml_node cell)
    : d(new Private(owner, cell))
{
}

TextBody::~TextBody() = default;

void TextBody::dropCaches()
{
    d->dropCaches();
}

drawing::AbstractShape& TextBody::owner() const
{
    return d->owner;
}

pugi::xml_node TextBody::cell() const
{
    return d->cell;
}

pugi::xml_node TextBody::node() const
{
    return d->node();
}

bool TextBody::isPrompt() const
{
    const PageKind kind = d->owner.page().kind();
    return (kind == PageKind::Layout || kind == PageKind::Master) && d->owner.isPlaceholder();
}

int TextBody::length() const
{
    return d->content().length;
}

QString TextBody::text(int start, int length) const
{
    const TextContent& content = d->content();
    if (start < 0 || start >= content.length)
        return {};
    // A negative length means up to the end, and a longer one is cut there.
    const int end = length < 0 ? content.length : std::min<int>(content.length, start + length);
    auto paragraph = content.paragraphs.begin() + content.paragraphAt(start);
    const int first = paragraph->start;
    QString text;
    text.reserve(end - first);
    for (; paragraph != content.paragraphs.end() && paragraph->start < end; ++paragraph) {
        for (const TextPiece& piece : paragraph->pieces)
            text += piece.text;
        text += QChar(QChar::CarriageReturn);
    }
    // The text was gathered from the start of the first paragraph touched, so what lies before
    // "start" is cut off. With "ab" and "cd" as paragraphs, text(4, 1) gathers "cd" and its mark
    // from 3 on, and takes one character at 1: "d".
    return text.mid(start - first, end - start);
}

bool TextBody::hasText() const
{
    return !d->owner.isFree() && d->content().length > 1 && !isPrompt();
}

int TextBody::paragraphCount() const
{
    return static_cast<int>(d->content().paragraphs.size());
}

TextSpan TextBody::paragraph(int number) const
{
    if (number < 0 || number >= paragraphCount())
        return {};
    const TextParagraph& paragraph = d->content().paragraphs[static_cast<size_t>(number)];
    return {paragraph.start, paragraph.length};
}

bool TextBody::isBlank(int number) const
{
    const TextSpan span = paragraph(number);
    return text(span.start, span.length).trimmed().isEmpty();
}

int TextBody::paragraphAt(int position) const
{
    return position < 0 || position >= length() ? -1 : d->content().paragraphAt(position);
}

int TextBody::runCount() const
{
    return static_cast<int>(d->runs().size());
}

TextSpan TextBody::run(int number) const
{
    return number < 0 || number >= runCount() ? TextSpan() : d->runs()[static_cast<size_t>(number)];
}

int TextBody::runAt(int position) const
{
    if (position < 0 || position >= length())
        return -1;
    const std::vector<TextSpan>& runs = d->runs();
    // This finds the first run that begins behind the position; the one before it holds the
    // position. With runs at 0 and 3, position 3 finds the end, 2, and gives 1. The first run
    // begins at 0, so the answer is not negative here.
    const auto after = std::upper_bound(runs.begin(), runs.end(), position,
                                        [](int position, const TextSpan& run) { return position < run.start; });
    return static_cast<int>(after - runs.begin()) - 1;
}

PropertySet TextBody::runProperties(int position) const
{
    if (d->owner.isFree())
        return PropertySet(PropertySet::Kind::Run);
    const TextContent& content = d->content();
    const TextParagraph& paragraph =
        content.paragraphs[static_cast<size_t>(content.paragraphAt(std::clamp(position, 0, content.length - 1)))];
    // The end format stays when no piece holds the position, as at the mark. Positions outside the
    // text are brought to the first or last paragraph.
    pugi::xml_node properties = endFormatOf(paragraph);
    for (const TextPiece& piece : paragraph.pieces)
        if (position >= piece.start && position < piece.end())
            properties = piece.node.child("a:rPr");
    const int level = std::clamp(paragraph.node.child("a:pPr").attribute("lvl").as_int(), 0, levelCount - 1);
    return d->runSet(properties, level);
}

PropertySet TextBody::paragraphProperties(int position) const
{
    if (d->owner.isFree())
        return PropertySet(PropertySet::Kind::Paragraph);
    const TextContent& content = d->content();
    const PropertySet set = d->paragraphSet(
        content.paragraphs[static_cast<size_t>(content.paragraphAt(std::clamp(position, 0, content.length - 1)))]);
    if (set.bulletKind() != 2)
        return set;
    // Gathering first makes sure that the search below finds the list of this paragraph.
    d->collectLists();
    // A start number set nowhere reads as -1 and becomes 1. collectLists must build its lists in
    // the same way, or they would not compare equal.
    const NumberingList own{set.get(BulletNumberingStyle), std::max(1, set.get(BulletStartNumber))};
    const auto list = std::find(d->lists.begin(), d->lists.end(), own);
    // The index is added to a copy of the inherited values, which other sets share. As an
    // inherited value it can be read, but is not applied with the set's own ones.
    auto inherited = std::make_shared<PropertySet::Values>(*d->inheritance().paragraph(set.level()));
    (*inherited)[BulletListIndex] = static_cast<int>(list - d->lists.begin());
    return {PropertySet::Kind::Paragraph, set.own(), std::move(inherited)};
}

const TextLayout* TextBody::promptLayout() const
{
    if (d->owner.isFree())
        return nullptr;
    const PageKind page = d->owner.page().kind();
    // A length of 1 is the mark alone. Pages other than slides and layouts show no prompt.
    const bool isEmpty = (page == PageKind::Slide || page == PageKind::Layout) && d->content().length == 1;
    const bool asksForText = isEmpty && (d->owner.isPlaceholder() || !ownPrompt(d->owner.api()).isEmpty());
    return asksForText ? &d->promptLayout() : nullptr;
}

const TextLayout& TextBody::layout() const
{
    return d->layout();
}

const TextLayout& TextBody::layoutOn(const SlideBase* page) const
{
    return page && !d->owner.isFree() ? d->layoutOn(*page) : d->layout();
}

QRectF TextBody::outerRectangle() const
{
    return d->owner.isFree() ? QRectF() : d->layout().frameRectangle();
}

QRectF TextBody::textRectangle() const
{
    return d->owner.isFree() ? QRectF() : d->layout().textRectangle();
}

// --- numbering lists ---

// Lists are what paragraphs say: a style and a first number. Numbers of lists stay, also when nothing uses them.
void TextBody::Private::collectLists()
{
    for (const TextParagraph& paragraph : content().paragraphs) {
        const PropertySet set = paragraphSet(paragraph);
        if (set.bulletKind() != 2)
            continue;
        const NumberingList list{set.get(BulletNumberingStyle), std::max(1, set.get(BulletStartNumber))};
        // Lists are numbered in the order in which they first appear. Paragraphs with style 3
        // starting at 1, 1 and 5 give two lists, 0 and 1, and later calls add only what is new.
        if (std::find(lists.begin(), lists.end(), list) == lists.end())
            lists.push_back(list);
    }
}

int TextBody::numberingListCount() const
{
    d->collectLists();
    return static_cast<int>(d->lists.size());
}

NumberingList TextBody::numberingList(int index) const
{
    d->collectLists();
    const bool isKnown = index >= 0 && index < static_cast<int>(d->lists.size());
    // The style -1 tells an unknown index from a list.
    return isKnown ? d->lists[static_cast<size_t>(index)] : NumberingList{-1, 1};
}

int TextBody::addNumberingList(int at, int style, int start)
{
    d->collectLists();
    const int count = static_cast<int>(d->lists.size());
    // An index outside the lists appends: 5 with two lists gives 2. Inserting before others moves
    // their numbers up by one, so callers must use the index answered.
    const int index = at < 0 || at > count ? count : at;
    d->lists.insert(d->lists.begin() + index, {std::max(0, style), std::max(1, start)});
    return index;
}

HRESULT TextBody::takeNumberingLists(const TextBody& other)
{
    other.d->collectLists();
    d->collectLists();
    // The lists are copied first, because a vector must not insert a range of itself, as would
    // happen if "other" were this body. They are appended even if equal ones exist, so their order
    // stays that of the other body.
    const std::vector<NumberingList> taken = other.d->lists;
    d->lists.insert(d->lists.end(), taken.begin(), taken.end());
    return S_OK;
}

} // namespace text
