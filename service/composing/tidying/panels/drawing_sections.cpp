#include "service/composing/tidying/drawing.h"

#include "service/composing/tidying/page_marks.h"
#include "service/composing/tidying/panels/air.h"
#include "service/composing/tidying/panels/figure_beside.h"
#include "service/composing/tidying/panels/sections.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

namespace
{

void addSpaceBelow(const Inheritance& inherited, pugi::xml_node paragraph, double points)
{
    const double all = inherited.spaceBelow(paragraph) + points;
    pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
    own.remove_child("a:spcAft");
    putInOrder(appendMarkup(own, QString("<a:spcAft><a:spcPts val=\"%1\"/></a:spcAft>").arg(std::lround(all * 100))));
}

// The only list of a slide, with a panel below each of its points, or one below all.
class PointPanels
{
public:
    PointPanels(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_scale(drawing.scale)
        , m_margin(leastMargin * drawing.page.width())
    {
        const Passages& title = drawing.order.drawing.title;
        if (!title.isEmpty())
            m_headline = drawing.letters[title.first().parts.first().shape];
    }

    bool run()
    {
        if (!findPoints())
            return false;
        const QVector<QRectF> boxes = m_drawing.boxes, letters = m_drawing.letters;
        const double raised = m_drawing.raised[m_text];
        const bool isSeen = m_drawing.order.lines != nullptr;
        // Words would touch pictures before these make room; their lines stay as they are.
        if (isSeen || !m_hasPictures) {
            if (!standBelowHeadline())
                return false;
            leaveAir();
        }
        if (!isSeen) {
            if (m_drawing.order.needsLines)
                *m_drawing.order.needsLines = true;
            return false;
        }
        if (seeLines(m_hasPictures ? m_drawing.boxes[m_text].topLeft() - boxes[m_text].topLeft() : QPointF()) &&
            joinUneven() && layPanels()) {
            moveApart();
            paint();
            return true;
        }
        m_drawing.boxes = boxes;
        m_drawing.letters = letters;
        m_drawing.raised[m_text] = raised;
        return false;
    }

private:
    static constexpr double leastMargin = 0.015;  // of the page's width
    static constexpr double besideLetters = 0.85; // of their size
    static constexpr double mostStandingOut = 16; // points, beyond lines above the panels

    const SlideShape& text() const { return m_drawing.at(m_text); }
    QRectF frame() const { return m_drawing.withoutInsets(m_text, m_drawing.boxes[m_text]); }
    const QRectF& page() const { return m_drawing.page; }
    Inheritance inherited() const { return {m_drawing.slide, text().node}; }
    bool hangs() const { return QString(inherited().ofFrame("anchor").as_string("t")) == "t"; }
    double size() const { return text().size() * m_drawing.raised[m_text] * m_drawing.growth; }
    double lineHeight() const { return m_drawing.order.lines->value(idOf(text().node)).first().box.height(); }

    bool findPoints()
    {
        constexpr double most = 0.6; // of all letters; else the panels would lie there like patches
        // Beside other figures than a picture they take more room than they give order.
        const auto isFigure = [this](int shape) { return m_drawing.isSeen(shape) && !m_drawing.at(shape).hasText(); };
        const QVector<int>& body = m_drawing.body;
        if (m_drawing.bare.isNull() || m_drawing.order.users.picture.isNull())
            return false;
        int count = 0, all = 0;
        for (const int shape : body) {
            const SlideShape& one = m_drawing.at(shape);
            all += one.isHidden ? 0 : widthOf(one.text());
            if (!m_drawing.isPlainText(shape) || m_drawing.liesOnPanel(shape) || hasListing(one))
                continue;
            if (const QVector<Section> found = sectionsOf(one); !found.isEmpty()) {
                ++count;
                m_text = shape;
                m_sections = found;
            }
        }
        for (const int shape : body)
            if (!m_headline.isNull() && m_drawing.isSubtitle(shape))
                m_headline.setBottom(std::max(m_headline.bottom(), m_drawing.letters[shape].bottom()));
        if (!std::all_of(m_sections.begin(), m_sections.end(), [](const Section& one) { return one.hasWords; }))
            joinAll();
        const auto isAboveOrBelow = [&](int shape) {
            const QRectF &words = m_drawing.letters[m_text], picture = m_drawing.shownBox(shape);
            return m_drawing.at(shape).kind == SlideShape::Kind::Picture &&
                   (picture.top() > words.bottom() || picture.bottom() < words.top());
        };
        m_hasPictures = std::any_of(body.begin(), body.end(), isFigure);
        if (count == 1 && std::any_of(body.begin(), body.end(),
                                      [&](int shape) { return isFigure(shape) && !isAboveOrBelow(shape); })) {
            const std::optional<FigureBeside> found = FigureBeside::of(m_drawing, m_text);
            if (!found)
                return false;
            m_figure.emplace(*found);
        }
        return count == 1 && widthOf(text().text()) >= most * all && m_drawing.alignmentOf(m_text) != "ctr";
    }

    // A box or a line of the page above or below the points that is wide enough for them.
    QRectF measureInLine() const
    {
        constexpr double nearly = 16; // points
        const QRectF words = m_drawing.withMarks(m_text, m_drawing.letters[m_text]);
        QVector<QRectF> measures = m_drawing.order.marks.lines();
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
            if (m_drawing.isSeen(other) && m_drawing.at(other).isPainted && m_drawing.at(other).hasText())
                measures += m_drawing.boxes[other];
        const auto found = std::find_if(measures.begin(), measures.end(), [&](const QRectF& one) {
            return sharedHeight(one, words) < 0 && std::abs(one.left() - words.left()) < nearly * m_scale &&
                   one.right() > words.right();
        });
        return found == measures.end() || m_figure ? QRectF() : *found;
    }

    // The panels begin where the headline does, and end as far from the page's edge, or stand in line with a box or a
    // rule. The words move in for that, with less air beside them where they need the room. False where even that isn't
    // enough.
    bool standBelowHeadline()
    {
        constexpr double farthest = 40;     // points
        constexpr double leastBeside = 0.5; // of the letters' size
        m_beside = std::min(besideLetters * size(), mostStandingOut * m_scale);
        const QRectF words = m_drawing.letters[m_text], before = frame();
        const double left = m_drawing.withMarks(m_text, words).left();
        const auto isNear = [&](double start) {
            return start >= m_margin && std::abs(start + besideLetters * size() - left) <= farthest * m_scale;
        };
        const QRectF measure = isNear(m_headline.left()) ? QRectF() : measureInLine();
        const double start = measure.isNull() ? m_headline.left() : measure.left();
        if (!isNear(start)) {
            moveWords(0, isRunningText() ? std::max(before.right(), page().right() - left) : before.right(), 1);
            return true;
        }
        const bool endsAtFigure = m_figure && !m_figure->isLeft();
        const double end = endsAtFigure       ? m_figure->endOfPanels()
                           : measure.isNull() ? m_drawing.margins.endFrom(start)
                                              : measure.right();
        m_end = measure.isNull() ? 0 : end;
        const double free = (end - start - (words.right() - left)) / 2;
        m_beside = besideLetters * size();
        if (!isRunningText() && free >= leastBeside * size())
            m_beside = std::min(m_beside, free);
        const double by = start + m_beside - left;
        if (isRunningText() || free >= m_beside) {
            moveWords(by, isRunningText() ? end - m_beside : before.right() + by, 1);
            return true;
        }
        const double right = std::min(before.right() + by, end - m_beside);
        const double letters = lettersIn(right - before.left() - by, before.width());
        if (m_hasPictures || m_drawing.raised[m_text] * m_drawing.growth * letters < 1)
            return false;
        moveWords(by, right, letters);
        return true;
    }

    void moveWords(double by, double right, double letters)
    {
        const QRectF before = frame();
        const double higher = isRunningText() ? before.width() / (right - before.left() - by) : letters;
        QRectF &box = m_drawing.boxes[m_text], &words = m_drawing.letters[m_text];
        box.adjust(by, 0, right - before.right(), 0);
        words = {words.left() + by, words.top(), words.width() * letters, words.height() * higher};
        m_drawing.raised[m_text] *= letters;
        if (const auto height = m_heights.find(idOf(text().node)); height != m_heights.end())
            *height *= std::max(1.0, higher);
    }

    // Its lines break anew without harm.
    bool isRunningText() const
    {
        constexpr double fewest = 2.2; // lines, in each of its paragraphs
        return !m_hasPictures && m_drawing.letters[m_text].height() > fewest * usualLine * size() * text().lines.size();
    }

    // Paragraphs in letters that have grown give some of it back, where panels would have no air around them.
    void leaveAir()
    {
        const QRectF words = m_drawing.letters[m_text];
        const double room = m_drawing.room.bottom() - words.top(), former = size();
        const auto needed = [&](double share) {
            const PanelAir air = airAround(usualLine * former * share, enoughAir);
            return words.height() * share * share + (2 * air.padding + air.between) * m_sections.size() - air.between;
        };
        double share = 1;
        while (isRunningText() && needed(share) > room && std::floor(share * former - 0.01) >= text().size())
            share = std::floor(share * former - 0.01) / former;
        m_drawing.raised[m_text] *= share;
        m_drawing.letters[m_text].setHeight(words.height() * share);
    }

    // By how much they shrink, so that their lines stay as they are. The file has whole points.
    double lettersIn(double width, double former) const
    {
        double hang = 0; // which doesn't shrink
        for (const SlideLine& line : text().lines)
            hang = std::max(hang, line.margin);
        return std::floor(std::round(size()) * (width - hang) / std::max(1.0, former - hang)) / size();
    }

    bool seeLines(const QPointF& moved)
    {
        m_places = placesOfParagraphs(m_drawing.order.lines->value(idOf(text().node)));
        for (QRectF& place : m_places)
            place.translate(moved);
        if (m_places.size() <= m_sections.last().last)
            return false;
        m_left = m_drawing.withMarks(m_text, m_drawing.letters[m_text]).left();
        m_right = frame().left();
        for (const QRectF& place : qAsConst(m_places))
            if (!place.isEmpty()) {
                m_left = std::min(m_left, place.left());
                m_right = std::max(m_right, place.right());
            }
        // Letters that were made to fit the frame come back to their size when it becomes higher.
        m_right = std::max(m_right, std::min(frame().right(), m_left + (m_right - m_left) / fontScaleOf(text().node)));
        m_above = m_sections.first().first - 1;
        while (m_above >= 0 && m_places[m_above].isEmpty())
            --m_above;
        return true;
    }

    // The first section that has words of the text above it.
    int firstBelow() const { return m_above >= 0 ? 0 : 1; }

    QVector<double> gapsFrom(int first) const
    {
        QVector<double> gaps;
        for (int i = first; i < m_sections.size(); ++i)
            gaps += m_places[m_sections[i].first].top() - m_places[i > 0 ? m_sections[i - 1].last : m_above].bottom();
        std::sort(gaps.begin(), gaps.end());
        return gaps;
    }

    void joinAll() { m_sections = {{m_sections.first().first, m_sections.last().last}}; }

    // Points with blank lines between some of them. False where a panel around all would be half empty.
    bool joinUneven()
    {
        constexpr double uneven = 8; // points
        constexpr double hole = 1.5; // in lines
        const QVector<double> gaps = gapsFrom(1);
        if (gaps.last() <= gaps.first() + uneven * m_scale)
            return true;
        joinAll();
        return gaps.last() <= hole * lineHeight();
    }

    bool isFree(const QRectF& panel, const PanelAir& air) const
    {
        constexpr double fromWords = 6, fromOthers = 14, fromFoot = 12; // points; others are none of the rows
        const QVector<SlideShape>& shapes = m_drawing.content.shapes;
        for (int other = 0; other < shapes.size(); ++other) {
            if (other != m_text && !(m_figure && m_figure->holds(other)) && m_drawing.isSeen(other) &&
                !m_drawing.order.drawing.grounds.contains(other) &&
                grown(m_drawing.coveredBy(other), std::max(air.between, fromOthers * m_scale)).intersects(panel))
                return false;
        }
        const QRectF inner = page().adjusted(m_margin, m_margin, 0, -m_foot); // long lines end at the page's edge
        const QRectF around =
            grown(panel, fromWords * m_scale).adjusted(0, 0, 0, (fromFoot - fromWords) * m_scale) & page();
        return inner.contains(panel) && !panel.intersects(m_headline) && m_drawing.carriesPanel(around);
    }

    // On a full colour a panel for all only dulls it.
    bool isPatch() const
    {
        constexpr double pale = 1.6; // contrast to white
        const QRectF words = m_drawing.letters[m_text];
        return m_sections.size() == 1 && !m_figure && contrast(m_drawing.order.inks.groundOf(words), Qt::white) > pale;
    }

    // With as much air as there is room for, below the last one first.
    bool layPanels()
    {
        for (; !isPatch(); joinAll()) {
            for (const double foot : {2 * m_margin, m_margin}) {
                m_foot = foot;
                if (layPanelsBelowSections())
                    return true;
            }
            // One for all would be a patch above pictures.
            if (m_sections.size() == 1 || (m_hasPictures && !m_figure))
                return false;
        }
        return false;
    }

    bool layPanelsBelowSections()
    {
        constexpr double most = 0.9, least = 0.12; // of a line's height
        constexpr double mostForLevel = 1.2, leastForLevel = 0.3;
        if (!m_figure)
            return layPanelsWithin(most, least);
        for (const FigureBeside::Fit level : {FigureBeside::Fit::Level, FigureBeside::Fit::Cropped}) {
            m_fit = level;
            if (layPanelsWithin(mostForLevel, leastForLevel))
                return true;
        }
        m_fit = FigureBeside::Fit::Whole;
        return layPanelsWithin(most, least);
    }

    bool layPanelsWithin(double most, double least)
    {
        constexpr double step = 0.95;
        constexpr double nearPicture = 0.7; // few lines end there
        const double narrowest = gapsFrom(firstBelow()).value(0, page().height());
        for (double share = most; share > least; share *= step) {
            const PanelAir air = airAround(lineHeight(), share);
            m_added = hangs() ? std::max(0.0, 2 * air.padding + air.between - narrowest) : 0;
            const double around = std::min((narrowest + m_added - air.between) / 2, air.padding);
            const double nearest = m_right + (m_figure ? nearPicture * m_beside : m_beside);
            const double usual = m_end > 0 ? m_end : m_drawing.margins.endFrom(m_left - m_beside);
            const QVector<double> ends{usual, frame().right(), nearest};
            for (const double end : m_figure && !m_figure->isLeft() ? QVector<double>{nearest} : ends)
                if (layPanelsWith(air, around, std::max(nearest, end)))
                    return true;
        }
        return false;
    }

    bool layPanelsWith(const PanelAir& air, double around, double end)
    {
        constexpr double leastPadding = 4; // points
        constexpr double low = 0.1;        // of a line's height, as letters stand in it
        // Of the letters' size: closer lines have their letters at the top, and need more air in a strip of their own.
        constexpr double usual = 1.17, leastStrip = 1.45;
        const double line = lineHeight(), lower = low * line - std::max(0.0, usual * size() - line) / 2;
        m_panels.clear();
        for (const Section& section : qAsConst(m_sections))
            m_panels += QRectF(QPointF(m_left - m_beside, m_places[section.first].top() - around),
                               QPointF(end, m_places[section.last].bottom() + around))
                            .translated(0, (m_panels.size() + 1 - firstBelow()) * m_added + lower);
        const bool isBelow =
            !m_headline.isEmpty() && m_places[m_sections.first().first].center().y() > m_headline.bottom();
        m_down = hangs() && isBelow
                     ? std::max(0.0, m_drawing.topOfRoomAbove(m_places[m_sections.first().first], m_headline) +
                                         air.belowTitle - m_panels.first().top())
                     : 0;
        for (QRectF& panel : m_panels)
            panel.translate(0, m_down);
        if (m_figure && !placeFigure())
            return false;
        const bool areAiry = m_panels.size() == 1 || line + 2 * around >= leastStrip * size();
        return around >= leastPadding * m_scale && areAiry &&
               std::all_of(m_panels.begin(), m_panels.end(), [&](const QRectF& panel) { return isFree(panel, air); }) &&
               !m_drawing.cardLookBelow({m_text}, allPanels()).isEmpty();
    }

    QRectF allPanels() const { return m_panels.first() | m_panels.last(); }

    // The panels reach up to it.
    bool placeFigure()
    {
        const QRectF all = allPanels();
        m_figurePlaces = m_figure->placesBeside(all, m_fit);
        double left = page().right();
        for (const QRectF& place : qAsConst(m_figurePlaces))
            left = std::min(left, place.left());
        for (QRectF& panel : m_panels)
            if (!m_figure->isLeft())
                panel.setRight(all.right() + std::max(0.0, left - m_figure->gap() - all.right()));
        return !m_figurePlaces.isEmpty();
    }

    // All points move down from the headline, and each from the one above it.
    void moveApart()
    {
        QRectF& box = m_drawing.boxes[m_text];
        const double inset = box.bottom() - frame().bottom();
        box.translate(0, m_down);
        m_drawing.letters[m_text].translate(0, m_down);
        if (m_added <= 0)
            return;
        const std::vector<pugi::xml_node> paragraphs = paragraphsOf(text());
        const double grown = m_drawing.raised[m_text] * m_drawing.growth; // the space grows along with the letters
        for (int i = firstBelow(); i < m_sections.size(); ++i)
            addSpaceBelow(inherited(), paragraphs[m_sections[i].first - 1], m_added / grown);
        box.setBottom(std::max(box.bottom(), m_panels.last().bottom() + inset));
        if (const auto height = m_heights.find(idOf(text().node)); height != m_heights.end())
            *height += (m_sections.size() - firstBelow()) * m_added;
    }

    void paint()
    {
        constexpr double bar = 4;      // points
        constexpr double clear = 1.11; // contrast
        if (m_figure)
            m_figure->set(m_figurePlaces);
        const Inks& inks = m_drawing.order.inks;
        const QRectF all = allPanels(); // shaded paper would give each a colour of its own
        const QColor ground = inks.groundOf(all);
        const QString accent = inks.accentOn(ground, m_drawing.headlineInk());
        const int hue = inks.theme().color(accent).hsvHue();
        const bool isRosy = hue >= 0 && (hue < 25 || hue > 320); // as a tint
        const bool isClear = contrast(m_drawing.cardColour(ground), ground) > clear;
        const QString look =
            isRosy || isClear ? m_drawing.cardLookBelow({m_text}, all) : m_drawing.clearLook({m_text}, all);
        const bool isPlain = m_drawing.groundBelow(all).isEven && !inks.hasArt(all);
        for (const QRectF& panel : qAsConst(m_panels)) {
            const pugi::xml_node card = m_drawing.addBelow("Card", panel, look);
            if (!isPlain)
                m_drawing.coverGround(card, {ground, false});
            m_drawing.addBelow("Line", {panel.topLeft(), QSizeF(bar * m_scale, panel.height())}, lookOfPanel(accent));
        }
    }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    const double m_margin; // that panels keep from the page's edge
    double m_foot = 0;     // from its lower one
    QRectF m_headline;
    int m_text = -1;
    QVector<Section> m_sections;
    QVector<QRectF> m_places; // of the text's paragraphs
    double m_left = 0, m_right = 0;
    double m_beside = 0; // from a panel's edge to its words
    double m_end = 0;    // of what the panels stand in line with, or 0
    int m_above = -1;    // the last paragraph of what leads to the points
    QVector<QRectF> m_panels;
    std::optional<FigureBeside> m_figure;
    bool m_hasPictures = false;
    FigureBeside::Fit m_fit = FigureBeside::Fit::Level;
    QVector<QRectF> m_figurePlaces;
    double m_added = 0, m_down = 0; // between the points, and above them all
};

} // namespace

bool Drawing::putPointsOnPanels(Heights& heights)
{
    return PointPanels(*this, heights).run();
}
