/*
 * Takes lines that stood above the title, but now lie in texts below it, back up. Each
 * LinesAboveTitle is a reading of the slide at one moment: it collects such lines by their former
 * tops, and its spans no longer fit once a text is edited, so keepLinesAboveTitle builds a new one
 * after each success. Corners are tried first, one former text at a time; what remains is stacked
 * right above the title. Each attempt builds the new boxes, measures them and only then removes
 * the old paragraphs, all in one transaction.
 */
#include "zenpando/theme/template/slide/lines_above_title.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// The span counts from the start of the text's body and may include blanks that the words lack.
// All lines of one former text share the same former top, which is how they are grouped again.
struct Line {
    Shape* text;
    text::TextSpan span;
    QString words;
    double formerTop;
};

class LinesAboveTitle
{
public:
    LinesAboveTitle(_Slide& slide, Shape& title, const FormerContent& former)
        : m_slide(slide)
        , m_title(title)
        , m_all(slide.shapes().range().shapes())
    {
        const QRectF heading = seenRect(title);
        const QString words = title.textFrame().textRange().paragraph(1).text().trimmed();
        // If the title's words are unknown, this is 0 and no line can stand above it, so none is
        // collected.
        const double titleTop = former.topOf(words);
        m_formerTitle = former.placeOf(words);
        for (Shape* shape : m_all)
            if (shape != &title && !isHeaderOrFooter(*shape) && isPlainTextShape(shape) && !shape->hasLink() &&
                seenRect(*shape).top() >= heading.center().y())
                addLinesOf(*shape, former, titleTop);
        // Stable, so lines of one former text keep the order in which they are read now.
        std::ranges::stable_sort(m_lines, {}, &Line::formerTop);
        // The last line is the lowest; its former text's foot gives the distance to the title.
        if (!m_lines.empty())
            m_formerGap = titleTop - former.placeOf(m_lines.back().words).bottom();
    }

    // Each goes with all that stood in its text. False when none has a corner that is free.
    bool bringOneToItsCorner(const FormerContent& former) const
    {
        // Goes from one former text to the next; a corner that is missing or taken does not stop
        // the search.
        for (auto begin = m_lines.begin(); begin != m_lines.end();) {
            const auto end = std::find_if(begin, m_lines.end(),
                                          [&](const Line& line) { return line.formerTop != begin->formerTop; });
            const QRectF corner = former.cornerOf(begin->words);
            if (!corner.isNull() && bringTo(corner, {begin, end}))
                return true;
            begin = end;
        }
        return false;
    }

    void bringBack() const
    {
        if (m_lines.empty())
            return;
        // On a page 540 high, 27 points are tried if the lines stood at least that far away, and 9
        // if that fails or they stood closer.
        const double far = 3 * leastGap();
        if (m_formerGap < far || !bringBack(far))
            bringBack(leastGap());
    }

private:
    using Lines = std::vector<Line>;

    double leastGap() const { return m_slide.size().height() / 60; }

    void addLinesOf(Shape& shape, const FormerContent& former, double titleTop)
    {
        constexpr double sameRow = 8; // points
        const text::TextBody& body = *shape.drawing().textBody();
        for (int number = 0; number < body.paragraphCount(); ++number) {
            const text::TextSpan span = body.paragraph(number);
            const QString words = body.text(span.start, span.length).trimmed();
            const double top = former.topOf(words);
            // The 8 points leave out texts that stood level with the title, such as a label beside
            // it.
            if (!words.isEmpty() && top > 0 && top + sameRow < titleTop && !isCounter(words) &&
                !stoodBesideTitle(former.placeOf(words)))
                m_lines.push_back({&shape, span, words, top});
        }
    }

    // However high it began.
    bool stoodBesideTitle(const QRectF& text) const
    {
        return text.bottom() > m_formerTitle.top() &&
               (text.left() >= m_formerTitle.right() || text.right() <= m_formerTitle.left());
    }

    bool bringTo(const QRectF& corner, const Lines& lines) const
    {
        const bool isRight = corner.center().x() > m_slide.size().width() / 2;
        // A corner from 40 to 240 across becomes 40 to 340 on the left side of the page; on the
        // right it grows to the left instead.
        const double room = corner.width() / 2; // towards the middle, for wider letters
        return succeeded(m_slide.presentation().transactionTool().change([&] {
            Shape* text = newText(lines);
            if (!text)
                return E_FAIL;
            // The corner is the rectangle of the words themselves, so margins would push them
            // inwards.
            text->textFrame().setMargins(0, 0, 0, 0);
            text->textFrame().textRange().paragraphFormat().setAlignment(isRight ? AlignRight : AlignLeft);
            const HRESULT code = text->setFrame(corner.adjusted(isRight ? -room : 0, 0, isRight ? 0 : room, 0));
            // isFreeCorner measures the words, which need their new lines for that.
            text->drawing().textBody()->layoutNow();
            if (failed(code) || !isFreeCorner(*text))
                return E_FAIL;
            // Last, because isFreeCorner still goes through the shapes in m_all, and a removed one
            // must not be among them.
            removeFromFormerTexts(lines);
            return S_OK;
        }));
    }

    bool isFreeCorner(Shape& text) const
    {
        constexpr double gap = 10; // points
        const QRectF words = seenRect(text).adjusted(-gap, -gap, gap, gap);
        // Art may lie wholly behind the words or wholly apart from them, but its edge must not run
        // through them.
        const auto isCut = [&](const QRectF& art) { return art.intersects(words) && !art.contains(words); };
        return words.bottom() < seenRect(m_title).top() && std::ranges::none_of(artBeside(m_slide, {}), isCut) &&
               std::ranges::none_of(m_all, [&](Shape* other) {
                   return isGroundArt(*other) ? isCut(seenRect(*other)) : seenRect(*other).intersects(words);
               });
    }

    bool bringBack(double gap) const
    {
        return succeeded(m_slide.presentation().transactionTool().change([&] {
            // Works upwards from the title: with its top at 200 and a gap of 27, the lowest text
            // ends at 173, and the next ends a least gap above that one's top.
            double foot = seenRect(m_title).top() - gap;
            for (auto end = m_lines.end(); end != m_lines.begin();) {
                // What stood in one text comes into one again.
                const auto begin = std::ranges::find(m_lines.begin(), end, (end - 1)->formerTop, &Line::formerTop);
                Shape* text = newText({begin, end});
                if (!text)
                    return E_FAIL;
                // Moved by the distance between the seen foot and the wanted one, as the box and
                // its words may differ in height.
                text->setTop(text->top() + float(foot - seenRect(*text).bottom()));
                if (!isFree(seenRect(*text)))
                    return E_FAIL;
                foot = seenRect(*text).top() - leastGap();
                end = begin;
            }
            removeFromFormerTexts(m_lines);
            return S_OK;
        }));
    }

    Shape* newText(const Lines& lines) const
    {
        Shape* text = m_slide.shapes().addTextBox(m_title.left(), 0, m_title.width(), 0);
        if (!text)
            return nullptr;
        text::TextBody& body = *text->drawing().textBody();
        // Backwards, so each insertion can go to position 0: for A and B, first B, then the
        // paragraph mark, then A before it.
        for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
            const text::TextBody& source = *line->text->drawing().textBody();
            // Skips leading blanks, so the copied span covers exactly the trimmed words.
            const int blanks = source.text(line->span.start, line->span.length).indexOf(line->words);
            if (line != lines.rbegin() && failed(body.insert(0, QString(QChar::CarriageReturn))))
                return nullptr;
            if (failed(body.insertCopy(0, source, {line->span.start + blanks, int(line->words.size())})))
                return nullptr;
        }
        const text::TextBody& source = *lines.front().text->drawing().textBody();
        const int start = lines.front().span.start;
        applyLook(body, {source.paragraphProperties(start), source.runProperties(start)});
        const TextFrame ofTitle = m_title.textFrame();
        // With the title's side margins and alignment, the words begin or end where the title's
        // do.
        text->textFrame().setMargins(ofTitle.marginLeft(), 0, ofTitle.marginRight(), 0);
        text->textFrame().textRange().paragraphFormat().setAlignment(ofTitle.textRange().paragraphFormat().alignment());
        body.layoutNow();
        return text;
    }

    bool isFree(const QRectF& words) const
    {
        constexpr double margin = 0.07; // of the page's height
        return words.top() >= margin * m_slide.size().height() && std::ranges::none_of(m_all, [&](Shape* other) {
                   // Boxes made in this attempt are not in m_all; the rising foot keeps them
                   // apart.
                   return !isGroundArt(*other) && seenRect(*other).intersects(words);
               });
    }

    void removeFromFormerTexts(Lines lines) const
    {
        // From the back, so removing a paragraph does not shift the spans still to be removed from
        // the same text.
        std::ranges::sort(lines, std::greater(), [](const Line& line) { return line.span.start; });
        for (const Line& line : lines) {
            text::TextBody& body = *line.text->drawing().textBody();
            // Removing the only paragraph would leave an empty box, so the shape goes. No later
            // line can refer to it.
            if (body.paragraphCount() == 1) {
                line.text->remove();
                continue;
            }
            // For the last paragraph the range moves back by one, to take in the mark that parts
            // it from the one before.
            const bool isLast = line.span.start + line.span.length >= body.length();
            body.remove(line.span.start - (isLast ? 1 : 0), line.span.length); // the last mark stays
        }
    }

    _Slide& m_slide;
    Shape& m_title;
    // Read once on construction, so boxes added later are not in it and do not block themselves.
    const std::vector<Shape*> m_all;
    QRectF m_formerTitle;
    Lines m_lines;          // as they were read
    double m_formerGap = 0; // between them and the title
};

} // namespace

void keepLinesAboveTitle(_Slide& slide, const FormerContent& former)
{
    const std::vector<Shape*> all = slide.shapes().range().shapes();
    const auto title =
        std::ranges::find_if(all, [](const Shape* shape) { return shape->isTitle() && shape->drawing().hasText(); });
    if (title == all.end())
        return;
    // Ends because each success takes at least one line out of the texts below the title, and its
    // new box stands above it.
    while (LinesAboveTitle(slide, **title, former).bringOneToItsCorner(former))
        ;
    LinesAboveTitle(slide, **title, former).bringBack();
}

} // namespace theme_template
