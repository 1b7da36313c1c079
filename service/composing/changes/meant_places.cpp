/*
 * Decides from a slide's content and its reading whether words carry meaning by their place, size,
 * colour or neighbours. A reading refers to shapes by their index in content.shapes, so both
 * arguments must come from the same state of the slide. The public questions can be asked in any
 * order; only captionsAmongNotes builds on another, pictureNamedBeside. Distances given in points
 * are multiplied by content.scale(), and lengths of text are measured by widthOf in Latin letters.
 */
#include "service/composing/changes/meant_places.h"

#include "service/composing/page/inks.h"
#include "service/composing/page/ownlook.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/package/theme.h"
#include "service/reading/texts/facts.h"
#include "service/reading/texts/listings.h"
#include "service/reading/texts/quotations.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>

using Kind = SlideShape::Kind;

// One depth of typed indent or one line in columns may be chance, so it takes two different depths
// or two such lines. A single listing is enough by itself.
bool isTypedInPlace(const SlideContent& content, const Reading& reading)
{
    static const QRegularExpression indent("^(?:\\t| {2})\\s*"), columns("\\S *\\t\\s*\\t *\\S");
    int inColumns = 0;
    QSet<int> texts, indents;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages())
            for (const TextPart& part : passage.parts) {
                texts += part.shape;
                const QString text = textOf(content, part);
                inColumns += text.contains(columns) || isTypedInColumns(text);
                const SlideLine& line = lineOf(content, part);
                // Keeps lengths, not lines: indents of 2, 2 and 4 characters give two depths.
                // Lines with a mark are left out.
                if (const int typed = indent.match(line.text).capturedLength(); typed > 0 && line.mark == Mark::None)
                    indents += typed;
            }
    return indents.size() > 1 || inColumns > 1 ||
           std::any_of(texts.begin(), texts.end(), [&](int text) { return hasListing(content.shapes[text]); });
}

// Such as a letter with its greeting, or words about a quotation: a paragraph among lines that are far shorter. Or
// verses, whose lines go on from each other.
static bool isRunningText(const SlideContent& content, const QVector<SlideItem>& items)
{
    constexpr int fewest = 2;      // lines that go on
    constexpr int paragraph = 110; // in Latin letters
    constexpr double muchShorter = 0.3;
    int shortest = std::numeric_limits<int>::max(), longest = 0;
    for (const SlideItem& item : items) {
        const int width = widthOf(textOf(content, item.detail));
        shortest = std::min(shortest, width);
        longest = std::max(longest, width);
    }
    // The last line is left out, because a comma there leads to no further line.
    const auto goingOn = std::count_if(items.begin(), items.end() - 1, [&](const SlideItem& item) {
        return textOf(content, item.detail).endsWith(',');
    });
    // With a longest line of 150 letters, a shortest of 40 passes, being under 45. With a longest
    // of 100 no difference is enough.
    return goingOn >= fewest || (longest > paragraph && shortest < muchShorter * longest);
}

// How to reach somebody, with his name, when he is there and a greeting.
static bool areContactDetails(const SlideContent& content, const QVector<SlideItem>& items)
{
    constexpr int most = 3;     // lines for each that tells it
    constexpr int longest = 60; // in Latin letters
    const auto tells = std::count_if(items.begin(), items.end(), [&](const SlideItem& item) {
        const QString line = textOf(content, item.detail);
        const Facts facts = factsIn(line);
        return widthOf(line) <= longest && !(facts.mails + facts.telephoneNumbers).isEmpty();
    });
    // One telling line covers three: it is enough for up to three items, and four need two.
    return most * tells >= items.size();
}

static bool isQuotationInTwoBoxes(const SlideContent& content, const Passages& passages)
{
    return passages.size() == 2 && passages[0].parts.first().shape != passages[1].parts.first().shape &&
           isQuotationWithSource(textOf(content, passages));
}

// First settles a quotation in two boxes, then demands plain lines from one shape, and last looks
// for a sign that they belong together: all centred, running text or contact details with no
// objects around, or clearly different sizes.
bool isOneMessage(const SlideFile& slide, const SlideContent& content, const Reading& reading)
{
    constexpr double sameSize = 1.12;
    const auto lineAt = [&](const SlideItem& item) { return lineOf(content, item.detail.first().parts.first()); };
    // The order of the tests matters: size() == 1 must hold before lineAt may take the first part.
    // As all_of starts with the first item, its detail is known to be there when later ones are
    // compared with its shape.
    const auto isPlainLine = [&](const SlideItem& item) {
        return item.heading.isEmpty() && item.detail.size() == 1 && item.number.isEmpty() &&
               lineAt(item).mark == Mark::None &&
               lineAt(item).text.left(item.detail.first().parts.first().start).trimmed().isEmpty() && // nor a typed one
               item.detail.first().parts.first().shape == reading.items.first().detail.first().parts.first().shape;
    };
    const auto isCentred = [&](const SlideItem& item) {
        const SlideShape& shape = content.shapes[item.detail.first().parts.first().shape];
        return qstrcmp(Inheritance(slide, shape.node).ofParagraph(lineAt(item).paragraph, "algn").value(), "ctr") == 0;
    };
    const QVector<SlideItem>& items = reading.items;
    // Must come before the check for two items, since part of the quotation can be in the lead and
    // leave just one item.
    if (items.size() == 1 && isQuotationInTwoBoxes(content, reading.lead + items.first().passages()))
        return true;
    if (items.size() < 2 || !std::all_of(items.begin(), items.end(), isPlainLine))
        return false;
    const auto [least, most] = std::minmax_element(items.begin(), items.end(),
                                                   [&](auto& a, auto& b) { return lineAt(a).size < lineAt(b).size; });
    // Sizes 20 and 18 count as the same, as 1.12 * 18 is 20.16. With 24 and 20 the limit is 22.4,
    // so they differ.
    return std::all_of(items.begin(), items.end(), isCentred) ||
           (reading.objects.isEmpty() && (isRunningText(content, items) || areContactDetails(content, items))) ||
           lineAt(*most).size > sameSize * lineAt(*least).size;
}

bool announcesObjects(const SlideContent& content, const Reading& reading)
{
    // The next paragraph must have no runs and must be followed by another, so an empty one at the
    // end of the text is no room. The second colon is the full-width one of East Asian text.
    const auto leavesRoom = [](const SlideLine& line) {
        const pugi::xml_node next = line.paragraph.next_sibling("a:p");
        return QString(line.text).trimmed().contains(QRegularExpression("[:\uFF1A]$")) && next && !next.child("a:r") &&
               next.next_sibling("a:p");
    };
    return std::any_of(reading.body.begin(), reading.body.end(), [&](int text) {
        const SlideShape& one = content.shapes[text];
        return std::any_of(one.lines.begin(), one.lines.end(), leavesRoom) &&
               std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
                   // The frame and the words are joined to one rectangle, as words can run out of
                   // their frame.
                   return (one.box | one.seen()).contains(object.box.center());
               });
    });
}

bool isPointedAt(const SlideContent& content, const Reading& reading)
{
    constexpr double near = 12; // points
    // An end without a type counts as none, so a plain line is no arrow.
    const auto hasHead = [](const SlideShape& line) {
        const pugi::xml_node outline = line.node.child("p:spPr").child("a:ln");
        return QString(outline.child("a:headEnd").attribute("type").as_string("none")) != "none" ||
               QString(outline.child("a:tailEnd").attribute("type").as_string("none")) != "none";
    };
    const auto isOfObject = [&](int shape) {
        return std::any_of(reading.objects.begin(), reading.objects.end(),
                           [&](const SlideObject& object) { return object.shapes.contains(shape); });
    };
    for (int line = 0; line < content.shapes.size(); ++line)
        if (const SlideShape& arrow = content.shapes[line];
            arrow.kind == Kind::Line && !arrow.isHidden && hasHead(arrow) && !isOfObject(line) &&
            std::any_of(reading.body.begin(), reading.body.end(), [&](int text) {
                const SlideShape& one = content.shapes[text];
                return one.hasText() && gapBetween(one.box, arrow.bounds()) < near * content.scale();
            }))
            return true;
    return false;
}

// Such as whom to ask: a box of its own, without the marks that the points above it have.
static bool hasTextBelowList(const SlideContent& content, const Reading& reading)
{
    QMap<int, int> marked, plain; // points, by texts
    for (const SlideItem& item : reading.items) {
        const TextPart first = item.passages().first().parts.first();
        // Counts points by text, apart for those with and without a mark. A text with both kinds
        // is in both maps, which is why the list itself is ruled out below.
        ++(lineOf(content, first).mark == Mark::None ? plain : marked)[first.shape];
    }
    return marked.size() == 1 && marked.first() > 1 && std::any_of(plain.keyBegin(), plain.keyEnd(), [&](int text) {
               const SlideShape& one = content.shapes[text];
               return text != marked.firstKey() && one.placeholder.isEmpty() &&
                      one.seen().top() > content.shapes[marked.firstKey()].seen().bottom();
           });
}

bool hasRemark(const SlideContent& content, const Reading& reading)
{
    static const QRegularExpression bubbles("[cC]allout|^cloud|^star\\d|^irregularSeal|^heart"), arrows("Arrow");
    int inArrows = 0;
    // A set, so that several points in one shape count it once. Otherwise the comparison with
    // inArrows would set shapes against points.
    QSet<int> texts;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages())
            texts += passage.parts.first().shape;
    for (const int text : qAsConst(texts)) {
        const SlideShape& one = content.shapes[text];
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        // A quotation that is the only text is what the slide is about and no remark, hence the
        // need for a second text.
        if ((one.isPainted && form.contains(bubbles)) || (texts.size() > 1 && isQuotationWithSource(one.text())))
            return true;
        inArrows += one.isPainted && form.contains(arrows);
    }
    // One arrow among three texts is a remark, but three arrows of three are not.
    return (inArrows > 0 && inArrows < texts.size()) || // else they are steps
           hasTextBelowList(content, reading);
}

bool hasLineOfHeadline(const SlideContent& content, const Reading& reading)
{
    if (reading.title.isEmpty() || reading.lead.isEmpty() || reading.items.isEmpty())
        return false;
    const auto wordsOf = [&](const Passages& passages) {
        return content.shapes[passages.first().parts.first().shape].seen();
    };
    const QRectF title = wordsOf(reading.title), line = wordsOf(reading.lead);
    const QRectF points = wordsOf(reading.items.first().passages());
    const auto standsBesidePoints = [&](const QRectF& one) {
        return one.right() <= points.left() || one.left() >= points.right();
    };
    // The line starts no higher than the middle of the title and shares some of its width. With
    // points from 360 on, a title from 60 to 320 and a line below it from 60 to 320 pass.
    return standsBesidePoints(title) && standsBesidePoints(line) && line.top() >= title.center().y() &&
           line.left() < title.right() && title.left() < line.right();
}

bool hasColouredParts(const SlideContent& content, const Reading& reading, const Theme& theme)
{
    constexpr int strong = 70;  // saturation, of 255
    constexpr int another = 20; // degrees between hues
    QVector<QColor> hues;
    for (const SlideItem& item : reading.items) {
        const TextPart first = item.passages().first().parts.first();
        const SlideShape& shape = content.shapes[first.shape];
        const QColor fill = shape.isPainted ? theme.fillOf(shape.node) : QColor(), ink = lineOf(content, first).ink;
        // The fill of a painted shape comes first. The ink counts when there is no fill or only a
        // plain one.
        const QColor colour = fill.isValid() && !isPlain(fill) ? fill : ink;
        // One part without a strong colour settles the answer, however the others look.
        if (!colour.isValid() || isPlain(colour) || colour.hsvSaturation() < strong)
            return false;
        // A hue is kept when it is at least 20 degrees from those kept so far: of 0, 10 and 20
        // degrees, the first and the last.
        if (std::none_of(hues.begin(), hues.end(), [&](auto& hue) { return hueDistance(hue, colour) < another; }))
            hues += colour;
    }
    return hues.size() > 1;
}

// Takes the nearest picture, rejects it if it is too small, overlaps the words or is not level
// with them, and then weighs it against the other texts.
int pictureNamedBeside(const SlideContent& content, int text)
{
    constexpr double farthest = 0.1;  // of the page's width
    constexpr double smallest = 0.02; // of the page; less is an icon
    constexpr double smaller = 0.95;  // than the slide's other words, at least by a step
    constexpr double ofLetter = 0.45; // width, of its height
    constexpr double level = 2;       // sizes of these letters; less is above or below
    constexpr int longest = 120;      // in Latin letters
    const SlideShape& one = content.shapes[text];
    QRectF words = one.seen(); // which goes on behind short lines
    // A frame may be much wider than its words, so their width is estimated from the left edge: 14
    // letters of size 20 give 0.45 * 20 * 14 = 126, even in a frame of 300.
    words.setWidth(std::min(words.width(), ofLetter * one.size() * widthOf(one.text())));
    if (!one.hasText() || one.isPainted || one.isHidden || one.group >= 0 || one.rotation != 0 ||
        widthOf(one.text()) > longest)
        return -1;
    int nearest = -1;
    // Starts as the limit, 96 on a page 960 wide, and shrinks to the gap of the nearest picture so
    // far. The other texts are then measured against that gap.
    double away = farthest * content.size.width();
    for (int i = 0; i < content.shapes.size(); ++i)
        if (const SlideShape& picture = content.shapes[i];
            picture.kind == Kind::Picture && !picture.isHidden && gapBetween(words, picture.bounds()) < away) {
            away = gapBetween(words, picture.bounds());
            nearest = i;
        }
    const QRectF box = nearest < 0 ? QRectF() : content.shapes[nearest].bounds();
    // Without a picture the box is empty and its area 0, so this also ends the search when none
    // was near.
    if (areaOf(box) < smallest * content.size.width() * content.size.height() || box.intersects(words) ||
        sharedHeight(words, box) < 0.5 * words.height())
        return -1;
    bool isSmaller = false;
    for (int i = 0; i < content.shapes.size(); ++i) {
        const SlideShape& other = content.shapes[i];
        if (i == text || !other.hasText() || other.isHidden)
            continue;
        // Words closer to another text than to the picture are not the picture's own.
        if (gapBetween(other.seen(), words) < away)
            return -1;
        // Size 22 is a step below 24, as 0.95 * 24 is 22.8. The larger text must share less than
        // two letter sizes of height with the picture, so one that stands level with it is no
        // measure.
        isSmaller |= other.placeholder != "title" && one.size() < smaller * other.size() &&
                     sharedHeight(other.seen(), box) < level * one.size();
    }
    return isSmaller ? nearest : -1;
}

QVector<int> captionsAmongNotes(const SlideContent& content, const Reading& reading)
{
    constexpr double near = 12, belowMiddle = 40; // points
    constexpr double inMiddle = 0.03;             // of the picture's width
    constexpr double narrower = 0.9;              // in wider frames words begin anywhere
    // A centred note may be up to 40 points away, another only 12. Under a picture 360 wide,
    // centred means narrower than 324, with the middles less than 10.8 apart.
    const auto isBelow = [&](const QRectF& note, const SlideShape& picture) {
        const QRectF box = picture.bounds();
        const bool isCentred = note.width() < narrower * box.width() &&
                               std::abs(note.center().x() - box.center().x()) < inMiddle * box.width();
        return (picture.kind == Kind::Picture || picture.kind == Kind::Chart || picture.kind == Kind::Group) &&
               !picture.isHidden && note.center().y() > box.bottom() &&
               gapBetween(note, box) < (isCentred ? belowMiddle : near) * content.scale() &&
               box.left() < note.center().x() && note.center().x() < box.right();
    };
    QVector<int> captions;
    for (const Passage& note : reading.note) {
        const int text = note.parts.first().shape;
        const QRectF box = content.shapes[text].seen();
        if (pictureNamedBeside(content, text) >= 0 ||
            std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
                return std::any_of(object.shapes.begin(), object.shapes.end(),
                                   [&](int shape) { return isBelow(box, content.shapes[shape]); });
            }))
            captions += text;
    }
    return captions;
}

bool losesLink(const SlideContent& content, const Reading& reading, bool keepsHead)
{
    const QVector<int> going = shapesThatGo(content, reading, keepsHead);
    for (int i = 0; i < content.shapes.size(); ++i)
        if (const SlideShape& shape = content.shapes[i]; !shape.hasText() && linkOf(shape.node))
            if (going.contains(shape.group < 0 ? i : shape.group))
                return true;
    return false;
}
