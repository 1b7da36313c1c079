/*
 * Keeps columns made with tabs where they were when a change alters the text's look. The
 * constructor notes, for each paragraph, how far from its start the words after each tab begin;
 * keep measures again after the change and writes tab stops where they have moved. Both measure
 * through tabsOf, so a paragraph that it turns down is left alone. The two states are matched by
 * the shape's id and then by equal text and nearly equal width.
 */
#include "zenpando/beautify/apply/memory/words/tabbed_columns.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double same = 20; // twips

struct Tab {
    double left, right;
};

// Of a single line that begins at its left, with stops there.
std::vector<Tab> tabsOf(const text::TextBody& body, int number)
{
    const text::TextSpan span = body.paragraph(number);
    const QString letters = body.text(span.start, span.length);
    const text::TextLayout& layout = body.layout();
    // Letters without a tab end the test first, so an empty paragraph never gets to the position
    // of its last letter.
    if (!letters.contains(u'\t') || layout.isVertical() ||
        layout.lineAt(span.start) != layout.lineAt(span.start + span.length - 1))
        return {};
    const text::ParagraphStyle style = text::paragraphStyle(body.paragraphProperties(span.start), nullptr);
    if (style.alignment != AlignLeft || style.rightToLeft ||
        std::ranges::any_of(style.tabs, [](const text::TabStop& stop) { return stop.kind != 'l'; }))
        return {};
    std::vector<Tab> tabs;
    const double left = layout.rectangle(span.start, 0).left(); // from where stops count
    // left is where the words before the tab end and right is where those after it begin, both
    // counted from the line's start.
    for (int place = 0; place < letters.size(); ++place)
        if (letters[place] == u'\t')
            tabs.push_back({layout.rectangle(span.start + place, 0).left() - left,
                            layout.rectangle(span.start + place + 1, 0).left() - left});
    return tabs;
}

text::WrittenElement stopsAt(const std::vector<double>& places)
{
    constexpr int emuPerTwip = 635;
    QByteArray stops;
    for (const double place : places)
        stops += "<a:tab pos=\"" + QByteArray::number(qRound(place) * emuPerTwip) + "\" algn=\"l\"/>";
    return {"<a:tabLst>" + stops + "</a:tabLst>", {}};
}

// Where its words would begin again as before, or right after those that have become too long for that.
std::vector<double> wantedPlaces(const std::vector<Tab>& tabs, const std::vector<double>& former)
{
    // Needs as many former places as tabs. With tabs now at 1500 to 2000 and 2600 to 3000, and
    // former places 1440 and 2880, the first words end at 1500, so the first stop moves to 1520.
    // The next words are 600 wide and then end at 2120, which leaves room for the old 2880.
    std::vector<double> wanted;
    for (size_t i = 0; i < tabs.size(); ++i) {
        const double end = i == 0 ? tabs[0].left : wanted[i - 1] + tabs[i].left - tabs[i - 1].right;
        wanted.push_back(std::max(former[i], end + same));
    }
    return wanted;
}

} // namespace

TabbedColumns::TabbedColumns(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : shownTexts(slide)) {
        const text::TextBody& body = *leaf->textBody();
        if (!body.text().contains(u'\t'))
            continue;
        Text text{body.text(), body.outerRectangle().width(), {}};
        for (int number = 0; number < body.paragraphCount(); ++number) {
            // A paragraph without usable tabs gets an empty list too, so that a list's index stays
            // the paragraph's number.
            std::vector<double>& places = text.paragraphs.emplace_back();
            for (const Tab& tab : tabsOf(body, number))
                places.push_back(tab.right);
        }
        m_texts.insert(leaf->id(), text);
    }
}

void TabbedColumns::keep(_Slide& slide) const
{
    for (const drawing::AbstractShape* leaf : shownTexts(slide)) {
        text::TextBody& body = *leaf->textBody();
        const auto former = m_texts.constFind(leaf->id());
        // Equal text means equal paragraphs, so the numbers below fit the lists noted before. In a
        // box of another width the old places would no longer suit.
        if (former == m_texts.constEnd() || former->letters != body.text() ||
            std::abs(former->width - body.outerRectangle().width()) > same)
            continue;
        for (int number = 0; number < body.paragraphCount(); ++number) {
            const std::vector<Tab> tabs = tabsOf(body, number);
            const std::vector<double>& places = former->paragraphs[size_t(number)];
            const auto isInPlace = [](const Tab& tab, double place) { return std::abs(tab.right - place) <= same; };
            // The counts differ if the paragraph could be measured only before or only after the
            // change, for instance because it now wraps. Places within 20 twips are left, so that
            // no stops are written needlessly.
            if (tabs.empty() || tabs.size() != places.size() || std::ranges::equal(tabs, places, isInPlace))
                continue;
            text::PropertySet stops(text::PropertySet::Kind::Paragraph);
            stops.put(text::Tabs, stopsAt(wantedPlaces(tabs, places)));
            const text::TextSpan span = body.paragraph(number);
            body.apply(stops, span.start, span.length);
        }
    }
}
