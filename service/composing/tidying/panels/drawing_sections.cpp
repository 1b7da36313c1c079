#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"
#include "service/reading/texts/quotations.h"

namespace
{

// A point with all that belongs to it, by its first and last paragraph.
struct Section {
    int first = 0, last = 0;
};

struct Paragraph {
    int index = 0;
    int level = 1;
    int length = 0;
    bool isMarked = false;
    bool followsBlank = false;
    bool goesOn = false; // a sentence that began before it
    bool isBold = false;
    double margin = 0;
};

std::vector<pugi::xml_node> paragraphsOf(const SlideShape& text)
{
    const auto all = textBodyOf(text.node).children("a:p");
    return {all.begin(), all.end()};
}

QVector<Paragraph> wordsOf(const SlideShape& text)
{
    QVector<Paragraph> words;
    const std::vector<pugi::xml_node> all = paragraphsOf(text);
    for (int i = 0; i < int(all.size()); ++i) {
        Paragraph one;
        for (const SlideLine& line : text.lines)
            if (line.paragraph == all[i] && !line.text.trimmed().isEmpty()) {
                one.level = one.length == 0 ? line.level : one.level;
                one.margin = line.margin;
                one.isBold = one.length == 0 ? line.bold : one.isBold && line.bold;
                one.goesOn |= one.length == 0 && line.mark == Mark::None && line.text.trimmed()[0].isLower();
                one.isMarked |= line.mark != Mark::None;
                one.length += widthOf(line.text);
            }
        one.index = i;
        one.followsBlank = !words.isEmpty() && words.last().index < i - 1;
        if (one.length > 0)
            words += one;
    }
    return words;
}

// What leads to the points stands above them. Empty where its lines are no points.
QVector<Section> sectionsOf(const SlideShape& text)
{
    constexpr int most = 10;
    constexpr int verse = 45; // in Latin letters: without marks, shorter lines are verses, names or one message
    QVector<Paragraph> words = wordsOf(text);
    const auto isMarked = [](const Paragraph& one) { return one.isMarked; };
    const auto top = [&] {
        return std::min_element(words.begin(), words.end(), [](auto& a, auto& b) { return a.level < b.level; })->level;
    };
    if (words.size() < 2 || isQuotationWithSource(text.text()))
        return {};
    const int highest = top();
    const bool leadsAll = words.first().level == highest &&
                          std::all_of(words.begin() + 1, words.end(), [&](auto& one) { return one.level > highest; });
    if (leadsAll || (!words.first().isMarked && std::all_of(words.begin() + 1, words.end(), isMarked)))
        words.removeFirst();
    const int level = top();
    const bool hasMarks = std::any_of(words.begin(), words.end(), isMarked);
    const bool hasBlanks = std::any_of(words.begin(), words.end(), [](auto& one) { return one.followsBlank; });
    const bool hasHeadings = hasMarks && !words.first().isMarked; // above marked lines
    const auto isHeading = [](const Paragraph& one) { return one.isBold; };
    const bool hasBoldOnes = !hasMarks && words.first().isBold && !std::all_of(words.begin(), words.end(), isHeading);
    // Below a list, and not in line with the words of its last point.
    const auto isOutdented = [&](int i) {
        return i > 0 && !words[i].isMarked && words[i - 1].isMarked && words[i].margin < words[i - 1].margin;
    };
    QVector<Section> sections;
    QVector<int> lengths;
    for (int i = 0; i < words.size(); ++i) {
        const Paragraph& one = words[i];
        const bool begins = one.level == level &&
                            (hasHeadings   ? !one.isMarked && (words[std::max(0, i - 1)].isMarked || one.followsBlank)
                             : hasBoldOnes ? one.isBold
                             : hasMarks    ? one.isMarked || one.followsBlank || isOutdented(i)
                                           : one.followsBlank || !hasBlanks);
        if (sections.isEmpty() || begins) {
            if (one.goesOn)
                return {};
            sections += Section{one.index, one.index};
            lengths += 0;
        }
        sections.last().last = one.index;
        lengths.last() += one.length;
    }
    const bool arePoints = hasMarks || *std::min_element(lengths.begin(), lengths.end()) > verse;
    return sections.size() >= 2 && sections.size() <= most && arePoints ? sections : QVector<Section>();
}

void addSpaceBelow(const Inheritance& inherited, pugi::xml_node paragraph, double points)
{
    const double all = inherited.spaceBelow(paragraph) + points;
    pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
    own.remove_child("a:spcAft");
    putInOrder(appendMarkup(own, QString("<a:spcAft><a:spcPts val=\"%1\"/></a:spcAft>").arg(std::lround(all * 100))));
}

} // namespace

// How far a text has grown over the line at which it and the headline began.
double Drawing::outgrownLeft(int text, int title) const
{
    constexpr double near = 3; // points
    const auto leftOf = [&](int shape, const QRectF& box) { return withoutInsets(shape, box).left(); };
    const double before = leftOf(title, at(title).box) - leftOf(text, at(text).box);
    const double now = leftOf(title, boxes[title]) - leftOf(text, boxes[text]);
    return std::abs(before) < near * scale && now > near * scale ? now : 0;
}

bool Drawing::putPointsOnPanels(Heights& heights)
{
    constexpr double most = 0.6; // of all letters; else the panels would lie there like patches
    // In points.
    constexpr double leastPadding = 4, leastBeside = 12, bar = 4;
    constexpr struct {
        double padding, between, beside, belowTitle;
    } airs[] = {{14, 9, 16, 12}, {10, 6, 14, 10}, {7, 4, 12, 8}, {4.5, 2.5, 12, 6}};
    constexpr double fromOthers = 6, fromPictures = 12;
    constexpr double uneven = 8;               // gaps, where some have a blank line
    constexpr double hole = 1.5;               // in lines: a panel around all would be half empty
    constexpr double leastMargin = 0.015;      // of the page's width
    constexpr double softly = 3, clear = 1.11; // contrast
    // Beside a figure they take more room than they give order.
    const auto isFigure = [this](int shape) { return isSeen(shape) && !at(shape).hasText(); };
    if (bare.isNull() || order.users.picture.isNull() || std::any_of(body.begin(), body.end(), isFigure))
        return false;
    int text = -1, count = 0, all = 0;
    QVector<Section> sections;
    for (const int shape : qAsConst(body)) {
        all += at(shape).isHidden ? 0 : widthOf(at(shape).text());
        if (!isPlainText(shape) || liesOnPanel(shape) || hasListing(at(shape)))
            continue;
        if (const QVector<Section> found = sectionsOf(at(shape)); !found.isEmpty()) {
            ++count;
            text = shape;
            sections = found;
        }
    }
    if (count != 1 || widthOf(at(text).text()) < most * all)
        return false;
    const Inheritance inherited(slide, at(text).node);
    if (QString(inherited.ofParagraph(at(text).lines.first().paragraph, "algn").as_string("l")) == "ctr")
        return false;
    if (!order.lines) {
        if (order.needsLines)
            *order.needsLines = true;
        return false;
    }
    QVector<QRectF> places = placesOfParagraphs(order.lines->value(idOf(at(text).node)));
    if (places.size() <= sections.last().last)
        return false;

    const Passages& title = order.drawing.title;
    const QRectF headline = title.isEmpty() ? QRectF() : letters[title.first().parts.first().shape];
    const double margin = leastMargin * page.width();
    if (const double aside = title.isEmpty() ? 0 : outgrownLeft(text, title.first().parts.first().shape); aside > 0) {
        double end = 0;
        for (const QRectF& place : places)
            end = std::max(end, place.right());
        if (end + aside + leastBeside * scale < page.right() - margin) {
            boxes[text].translate(aside, 0);
            letters[text].translate(aside, 0);
            for (QRectF& place : places)
                place.translate(place.isEmpty() ? 0 : aside, 0);
        }
    }
    const QRectF frame = withoutInsets(text, boxes[text]);
    double left = withMarks(text, letters[text]).left(), right = frame.left();
    for (const QRectF& place : places)
        if (!place.isEmpty()) {
            left = std::min(left, place.left());
            right = std::max(right, place.right());
        }
    // Letters that were made to fit the frame come back to their size when it becomes higher.
    right = std::max(right, std::min(frame.right(), left + (right - left) / fontScaleOf(at(text).node)));
    int above = sections.first().first - 1; // what leads to the points
    while (above >= 0 && places[above].isEmpty())
        --above;
    const int first = above >= 0 ? 0 : 1; // that has words of the text above it
    const auto gapsFrom = [&](int first) {
        QVector<double> gaps;
        for (int i = first; i < sections.size(); ++i)
            gaps += places[sections[i].first].top() - places[i > 0 ? sections[i - 1].last : above].bottom();
        std::sort(gaps.begin(), gaps.end());
        return gaps;
    };
    const auto joinAll = [&] { sections = {{sections.first().first, sections.last().last}}; };
    if (const QVector<double> gaps = gapsFrom(1); gaps.last() > gaps.first() + uneven * scale) {
        if (gaps.last() > hole * order.lines->value(idOf(at(text).node)).first().box.height())
            return false;
        joinAll();
    }

    const QRectF inner = page.adjusted(margin, margin, 0, -margin); // long lines end at the page's edge
    const auto isFree = [&](const QRectF& panel) {
        for (int other = 0; other < content.shapes.size(); ++other)
            if (other != text && isSeen(other) && !order.drawing.grounds.contains(other) &&
                grown(coveredBy(other),
                      (at(other).kind == SlideShape::Kind::Picture ? fromPictures : fromOthers) * scale)
                    .intersects(panel))
                return false;
        const QRectF around = grown(panel, fromOthers * scale);
        return inner.contains(panel) && !panel.intersects(headline) &&
               (isEvenIn(around, order.inks.groundOf(panel), softly) || isFaintIn(around)) &&
               !cardLookBelow({text}, panel).isEmpty();
    };
    const bool hangs = QString(inherited.ofFrame("anchor").as_string("t")) == "t";
    // The points move apart by so much, and all of them down from the headline.
    double added = 0, down = 0;
    const auto panelsWith = [&](double around, double end, double beside, double belowTitle) {
        constexpr double low = 0.1; // of a line's height, as letters stand in it
        // Of the letters' size: closer lines have their letters at the top, and need more air in a strip of their own.
        constexpr double usual = 1.17, leastStrip = 1.45;
        const double size = at(text).size() * raised[text] * growth;
        const double line = order.lines->value(idOf(at(text).node)).first().box.height();
        const double lower = low * line - std::max(0.0, usual * size - line) / 2;
        QVector<QRectF> panels;
        for (const Section& section : qAsConst(sections))
            panels += QRectF(QPointF(left - beside * scale, places[section.first].top() - around),
                             QPointF(end > page.right() - margin ? page.right() : end,
                                     places[section.last].bottom() + around))
                          .translated(0, (panels.size() + 1 - first) * added + lower);
        const double gap = panels.first().top() - headline.bottom();
        const bool isBelow = !headline.isEmpty() && places[sections.first().first].center().y() > headline.bottom();
        down = hangs && isBelow ? std::max(0.0, belowTitle * scale - gap) : 0;
        for (QRectF& panel : panels)
            panel.translate(0, down);
        const bool areAiry = panels.size() == 1 || line + 2 * around >= leastStrip * size;
        return around >= leastPadding * scale && areAiry && std::all_of(panels.begin(), panels.end(), isFree)
                   ? panels
                   : QVector<QRectF>();
    };
    // A frame that reaches the page's edge says nothing: then both sides have one margin.
    const double usualEnd =
        frame.right() > page.right() - margin ? page.right() - (left - leastBeside * scale) : frame.right();
    QVector<QRectF> panels;
    while (panels.isEmpty()) {
        const double narrowest = gapsFrom(first).value(0, page.height());
        for (const auto& air : airs)
            for (const bool isUsual : {true, false})
                if (panels.isEmpty()) {
                    const double nearest = right + air.beside * scale;
                    const double end = isUsual ? std::max(nearest, usualEnd) : nearest;
                    added = hangs ? std::max(0.0, (2 * air.padding + air.between) * scale - narrowest) : 0;
                    panels = panelsWith(std::min((narrowest + added - air.between * scale) / 2, air.padding * scale),
                                        end, air.beside, air.belowTitle);
                }
        if (panels.isEmpty() && sections.size() == 1)
            return false;
        if (panels.isEmpty())
            joinAll();
    }
    boxes[text].translate(0, down);
    letters[text].translate(0, down);

    if (added > 0) {
        const double sum = (sections.size() - first) * added;
        const std::vector<pugi::xml_node> paragraphs = paragraphsOf(at(text));
        for (int i = first; i < sections.size(); ++i) // the space grows along with the letters
            addSpaceBelow(inherited, paragraphs[sections[i].first - 1], added / (raised[text] * growth));
        const double inset = boxes[text].bottom() - frame.bottom();
        boxes[text].setBottom(std::max(boxes[text].bottom(), panels.last().bottom() + inset));
        if (const auto height = heights.find(idOf(at(text).node)); height != heights.end())
            *height += sum;
    }
    const QString accent = order.inks.accentOn(order.inks.groundOf(panels.first()), headlineInk());
    const QColor ground = order.inks.groundOf(panels.first());
    const int hue = order.inks.theme().color(accent).hsvHue();
    const bool isRosy = hue >= 0 && (hue < 25 || hue > 320); // as a tint
    const bool isClear = contrast(cardColour(ground), ground) > clear;
    QStringList looks; // before one of them belongs to the ground
    for (const QRectF& panel : qAsConst(panels))
        looks += isRosy || isClear ? cardLookBelow({text}, panel) : clearLook({text}, panel);
    for (int i = 0; i < panels.size(); ++i) {
        addBelow("Card", panels[i], looks[i]);
        addBelow("Line", {panels[i].topLeft(), QSizeF(bar * scale, panels[i].height())}, lookOfPanel(accent));
    }
    return true;
}
