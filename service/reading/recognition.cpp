#include "service/reading/recognition.h"

#include "service/package/geometry.h"
#include "service/reading/parts/arrangements.h"
#include "service/reading/parts/covers.h"
#include "service/reading/parts/figures.h"
#include "service/reading/parts/items.h"
#include "service/reading/parts/ornaments.h"
#include "service/reading/parts/titles.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr int longestNote = 320;    // widths, in Latin letters
constexpr double groundShare = 0.8; // of the slide
constexpr double largestLogo = 0.035;
constexpr double largestButton = 0.008;

class Recogniser
{
public:
    explicit Recogniser(const SlideContent& content)
        : m_content(content)
        , m_page(QPointF(), content.size)
        , m_scale(content.scale())
    {
        for (int i = 0; i < content.shapes.size(); ++i)
            if (content.shapes[i].group < 0)
                m_open += i;
    }

    Reading run()
    {
        const QVector<int> unfilled = takeUnfilledDiagram();
        setAsideWhatIsNoContent();
        takeOrnaments();
        takeTitle();
        takeRunningTexts();
        takeGroundsAndLogos();
        if (unfilled.isEmpty() && readCover(m_content, {m_title, m_open, m_running}, m_reading))
            return m_reading;
        takeNotes();

        m_reading.body = m_open;
        const Survey found = survey(m_content, m_open);
        m_reading.objects = found.objects;
        if (!unfilled.isEmpty()) {
            m_reading.body += unfilled;
            m_reading.objects += objectOf(m_content, unfilled);
        }
        m_reading.spent += found.spent;
        const bool isDrawing = holdsTogether(m_content, found);
        auto [boxes, areLabels] = readItems(m_content, found.texts, m_reading);
        areLabels |= boxes > 2 && !m_reading.objects.isEmpty() && m_reading.items.value(0).object < 0 &&
                     m_reading.items.size() > 3;
        m_reading.type = isAgenda() ? "contents" : "text";
        if (m_reading.type == "text")
            areLabels |= (isDrawing && m_reading.items.value(0).object < 0) ||
                         isArranged(m_content, m_reading, m_title < 0 ? 0 : at(m_title).size());
        const QVector<SlideObject>& objects = m_reading.objects;
        if (objects.size() == 1 && kindOf(m_content, objects.first()) == Kind::Group)
            areLabels |= isLabel(objects.first().box);
        if (!areLabels)
            return m_reading;
        giveNotesBack();
        giveTitleBack();
        joinBody(spentFormsOfDiagrams(m_content, m_reading));
        return withBodyAsFigure(m_content, m_reading);
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    int widthOfShape(int shape) const { return widthOf(at(shape).text()); }

    bool isBlank(int shape) const { return at(shape).kind == Kind::Text && !at(shape).hasText(); }

    // -- around the body ---------------------------------------------------------------------------------------------

    // One that waits for its words says nothing yet. It stays as it is, with its places.
    QVector<int> takeUnfilledDiagram()
    {
        const auto isPart = [&](int shape) { return at(shape).unitType.contains('_'); };
        const auto isPlace = [&](int shape) {
            return isPart(shape) && isBlank(shape) && !at(shape).unitType.endsWith('i');
        };
        const auto isFilled = [&](int shape) {
            const QString text = at(shape).text(); // masked letters of other scripts are stars
            return isPart(shape) && std::any_of(text.begin(), text.end(),
                                                [](QChar letter) { return letter.isLetter() || letter == '*'; });
        };
        const bool saysMore =
            std::any_of(m_open.begin(), m_open.end(), [&](int shape) { return m_content.hasWords(shape); });
        if (!saysMore || std::none_of(m_open.begin(), m_open.end(), isPlace) ||
            std::any_of(m_open.begin(), m_open.end(), isFilled))
            return {};
        return takeWhere(m_open, isPart);
    }

    void setAsideWhatIsNoContent()
    {
        m_reading.footers = takeWhere(m_open, [&](int shape) { return at(shape).placeholder == "footer"; });
        m_reading.fixed = takeWhere(m_open, [&](int shape) {
            const QRectF box = at(shape).seen();
            const bool isPageNumber = isNumeral(at(shape).text()) && box.top() > m_page.height() * 0.9;
            const bool isFootBand = at(shape).kind == Kind::Group && box.top() > m_page.height() * 0.9 &&
                                    box.width() > 0.95 * m_page.width();
            const bool isLogo = at(shape).unitType == "j" && areaOf(box) < largestLogo * areaOf(m_page);
            const bool isSound = at(shape).kind == Kind::Media && !at(shape).isFilm && // shown by a loudspeaker
                                 areaOf(box) < largestLogo * areaOf(m_page);
            return at(shape).isHidden || isPageNumber || isFootBand || isLogo || isSound ||
                   (!m_page.isEmpty() && shareIn(box, m_page) < (at(shape).hasText() ? 0.4 : 0.05));
        });
        m_reading.spent = takeWhere(m_open, [&](int shape) {
            const SlideShape& one = at(shape);
            const bool isOfDesign = one.unitType.section('_', -1) == "i" && !one.hasText() &&
                                    one.kind != Kind::Picture && one.kind != Kind::Group;
            return one.isAnimationCopy || isOfDesign ||
                   (isBlank(shape) && (!one.isPainted || !one.placeholder.isEmpty() || !one.unitType.isEmpty()));
        });
    }

    void takeOrnaments()
    {
        const Ornaments found = ornamentsAmong(m_content, m_open);
        m_reading.head += takeWhere(m_open, [&](int shape) { return found.drawn.contains(shape); });
        m_reading.fixed += takeWhere(m_open, [&](int shape) { return found.logos.contains(shape); });
    }

    void takeRunningTexts()
    {
        m_running = runningTextsAmong(m_content, m_open, m_title < 0 ? 0 : at(m_title).size());
        m_reading.fixed += takeWhere(m_open, [&](int shape) { return m_running.contains(shape); });
    }

    void takeTitle()
    {
        m_title = findTitle(m_content, m_open);
        if (m_title < 0)
            return;
        const int own = at(m_title).group < 0 ? m_title : at(m_title).group;
        m_open.removeOne(own);
        if (own != m_title)
            m_reading.head += own;
        m_reading.title = asOnePassage(m_content, m_title);
        for (const int member : m_content.membersOf(own))
            if (member != m_title && at(member).hasText())
                m_reading.title.first().parts += asOnePassage(m_content, member).first().parts;
        for (const int shape : takeWhere(m_open, [&](int shape) { return continuesTitle(shape); }))
            m_reading.title.first().parts += asOnePassage(m_content, shape).first().parts;
        for (const int shape : takeWhere(m_open, [&](int shape) { return countsTitle(shape); }))
            m_reading.title.first().parts =
                asOnePassage(m_content, shape).first().parts + m_reading.title.first().parts;
        m_reading.head += takeWhere(m_open, [&](int shape) { return dressesTitle(shape); });
        m_reading.fixed += takeWhere(m_open, [&](int shape) { return endsHead(shape); }); // its words go nowhere else
    }

    // Its number, in a box of its own before it.
    bool countsTitle(int shape) const
    {
        constexpr double headZone = 0.2, farthest = 0.1;
        const QRectF title = at(m_title).seen(), box = at(shape).seen();
        return title.center().y() < headZone * m_page.height() && isNumeral(at(shape).text()) && !at(shape).isPainted &&
               at(shape).placeholder.isEmpty() && box.right() < title.left() + 4 * m_scale &&
               std::abs(box.center().y() - title.center().y()) < title.height() / 2 &&
               gapBetween(box, title) < farthest * m_page.width() && !isLabelOfBox(shape);
    }

    // Such as a number's name, in a box of its own. A new look may have made that one the title.
    bool continuesTitle(int shape) const
    {
        constexpr double headZone = 0.2, farthest = 0.2;
        const QRectF title = at(m_title).seen(), box = at(shape).seen();
        return title.center().y() < headZone * m_page.height() && at(shape).hasText() && !at(shape).isPainted &&
               (at(shape).placeholder.isEmpty() || at(shape).placeholder == "title") && at(shape).lines.size() == 1 &&
               widthOfShape(shape) <= shortLine && at(shape).size() <= at(m_title).size() &&
               box.left() > title.left() && std::abs(box.center().y() - title.center().y()) < title.height() / 2 &&
               gapBetween(box, title) < farthest * m_page.width() && !isLabelOfBox(shape) && !isOneOfRow(shape);
    }

    // A short line right below a title that begins at the left, at the other side of the page.
    bool endsHead(int shape) const
    {
        constexpr double headZone = 0.2, farthest = 24, left = 0.3, right = 0.5;
        const QRectF title = at(m_title).seen(), box = at(shape).seen();
        const double gap = (box.top() - title.bottom()) / m_scale;
        return title.center().y() < headZone * m_page.height() && at(shape).hasText() && !at(shape).isPainted &&
               !at(shape).placeholder.isEmpty() && at(shape).lines.size() == 1 &&
               at(shape).lines.first().mark == Mark::None && widthOfShape(shape) <= shortLine &&
               at(shape).size() < at(m_title).size() && title.left() < left * m_page.width() &&
               box.left() > right * m_page.width() && gap > -0.5 * at(shape).size() && gap < farthest &&
               std::any_of(m_open.begin(), m_open.end(),
                           [&](int other) {
                               return at(other).hasText() && at(other).seen().top() >= box.bottom() &&
                                      at(other).seen().left() < left * m_page.width();
                           }) &&
               !isOneOfRow(shape);
    }

    // Such as the headings of columns.
    bool isOneOfRow(int shape) const
    {
        const QRectF box = at(shape).seen();
        return std::any_of(m_open.begin(), m_open.end(), [&](int other) {
            return other != shape && m_content.hasWords(other) && at(other).seen().top() < box.bottom() &&
                   at(other).seen().bottom() > box.top();
        });
    }

    // Its box is a shape of its own, apart from the title.
    bool isLabelOfBox(int shape) const
    {
        return std::any_of(m_open.begin(), m_open.end(), [&](int other) {
            const QRectF box = at(other).bounds();
            return isBlank(other) && at(other).isPainted && shareIn(at(shape).seen(), box) > 0.9 &&
                   shareIn(at(m_title).seen(), box) < 0.5;
        });
    }

    // Its panel and rule, and small signs beside it.
    bool dressesTitle(int shape) const
    {
        const QRectF title = at(m_title).seen(), box = at(shape).bounds();
        const double gap = gapBetween(box, title) / m_scale;
        const bool isPanel = isWordlessDrawing(m_content, shape) && shareIn(title, box) > 0.7;
        if (at(shape).kind == Kind::Group)
            return (isPanel && box.height() < 2 * at(m_title).box.height()) ||
                   (!m_content.hasWords(shape) && gap < 24 && areaOf(box) < 0.01 * areaOf(m_page) &&
                    box.height() < 1.6 * at(m_title).box.height());
        if (!isBlank(shape) && at(shape).kind != Kind::Line)
            return false;
        const bool isSign = std::max(box.width(), box.height()) < 1.2 * title.height() && gap < 16 &&
                            box.center().y() < title.bottom() + 4;
        const bool isRule = std::min(box.width(), box.height()) < 8 * m_scale && gap < 24 &&
                            box.height() < 2 * at(m_title).box.height();
        return isSign || isRule || (isBlank(shape) && isPanel);
    }

    bool standsAlone(int shape) const
    {
        return std::none_of(m_open.begin(), m_open.end(), [&](int other) {
            const QRectF box = at(shape).bounds(), there = at(other).seen();
            const bool isKindred =
                at(other).kind == Kind::Picture && std::abs(there.left() - box.left()) < box.width() / 2;
            const bool isBeside = at(other).hasText() && box.top() < there.bottom() && there.top() < box.bottom() &&
                                  gapBetween(box, there) < 40 * m_scale;
            return other != shape && (gapBetween(box, there) < 4 || isKindred || isBeside);
        });
    }

    // Such as the arrows in a corner that lead to other slides.
    bool isButton(int shape) const
    {
        const auto isSmall = [&](int one) {
            const QRectF box = at(one).bounds();
            return isBlank(one) && areaOf(box) < largestButton * areaOf(m_page) && isAtEdge(m_content, box) &&
                   box.top() > m_page.height() * 0.75;
        };
        return isSmall(shape) && std::none_of(m_open.begin(), m_open.end(), [&](int other) {
                   return !isSmall(other) && (at(other).kind != Kind::Text || at(other).isPainted) &&
                          gapBetween(at(shape).bounds(), at(other).seen()) < 4;
               });
    }

    void takeGroundsAndLogos()
    {
        const bool hasTexts = std::any_of(m_open.begin(), m_open.end(), [&](int shape) { return at(shape).hasText(); });
        m_reading.grounds = takeWhere(m_open, [&](int shape) {
            return at(shape).kind == Kind::Picture && shareIn(m_page, at(shape).bounds()) > groundShare &&
                   (m_title < 0 ? hasTexts : shape < m_title && shareIn(at(m_title).seen(), at(shape).bounds()) > 0.9);
        });
        QVector<int> fixed;
        for (const int shape : qAsConst(m_open)) {
            const QRectF box = at(shape).bounds();
            const bool isLogo = at(shape).kind == Kind::Picture && at(shape).unitType != "d" &&
                                areaOf(box) < largestLogo * areaOf(m_page);
            const bool isOrnament = isBlank(shape) && !grown(m_page, -2).contains(box);
            if (isButton(shape) || (at(shape).isPainted && closesList(shape, m_open)) || isMarkOfHeadline(shape) ||
                ((isLogo || isOrnament) && isAtEdge(m_content, box) && standsAlone(shape)))
                fixed += shape;
        }
        m_reading.fixed += takeWhere(m_open, [&](int shape) { return fixed.contains(shape); });
    }

    // A stamp, a logo, an icon or a small photo in its row, above all else that there is.
    bool isMarkOfHeadline(int shape) const
    {
        constexpr double largest = 0.07;  // of the page
        constexpr double headZone = 0.35; // of its height; on covers, titles stand lower
        const QRectF title = m_title < 0 ? QRectF() : at(m_title).seen();
        const auto standsInRow = [&](int one) {
            const QRectF box = at(one).bounds();
            return at(one).kind == Kind::Picture && areaOf(box) < largest * areaOf(m_page) &&
                   box.top() < title.bottom() && title.top() < box.bottom() && !box.intersects(title);
        };
        QVector<int> others;
        for (const int other : m_open)
            if (other != m_title && !standsInRow(other))
                others += other;
        return m_title >= 0 && title.center().y() < headZone * m_page.height() && standsInRow(shape) &&
               !others.isEmpty() && std::all_of(others.begin(), others.end(), [&](int other) {
                   return at(other).seen().top() > at(shape).bounds().bottom() - 1;
               });
    }

    // A line or two in a box of their own, below a list: they are none of its points.
    bool closesList(int shape, const QVector<int>& all) const
    {
        constexpr int mostLines = 2;
        constexpr double farBelow = 2.5; // sizes of letters: then the others may have no marks
        const auto isPoint = [](const SlideLine& line) { return line.mark != Mark::None; };
        const SlideShape& one = at(shape);
        if (one.kind != Kind::Text || !one.hasText() || !one.placeholder.isEmpty() || one.lines.size() > mostLines ||
            std::any_of(one.lines.begin(), one.lines.end(), isPoint))
            return false;
        const QRectF words = one.seen();
        bool isBelowList = false; // captions stand beside it
        for (const int other : all) {
            if (other == shape)
                continue;
            const QVector<SlideLine>& lines = at(other).lines;
            const QRectF there = at(other).seen();
            const bool isList =
                lines.size() > 1 && ((isPoint(lines.first()) && isPoint(lines.last())) ||
                                     words.top() - there.bottom() > farBelow * std::max(one.size(), at(other).size()));
            if (there.bottom() > words.top() || (at(other).hasText() && !isList))
                return false;
            isBelowList |= isList && words.left() < there.right() && there.left() < words.right();
        }
        return isBelowList;
    }

    void takeNotes()
    {
        constexpr double quieter = 0.95; // or they are the slide's text
        double largest = 0;
        for (const int shape : qAsConst(m_open))
            largest = std::max(largest, at(shape).size());
        const QVector<int> all = m_open;
        const auto usualBeside = [&](int shape) {
            QVector<int> others = all;
            others.removeOne(shape);
            const double usual = m_content.usualSize(others);
            return usual > 0 || m_title < 0 ? usual : at(m_title).size();
        };
        QVector<int> notes = takeWhere(m_open, [&](int shape) {
            const SlideShape& one = at(shape);
            if ((one.unitType == "f" && one.unitIndex == "3") || (!one.isPainted && closesList(shape, all)))
                return true;
            const bool isSmall = (one.size() <= smallLetters * m_scale || one.size() <= largest * 0.7) &&
                                 one.size() < quieter * usualBeside(shape);
            const auto isRuleAbove = [&](const QRectF& line) { // as above footnotes
                return line.height() < 1 && line.bottom() <= one.seen().center().y();
            };
            const bool isInFigure = std::any_of(all.begin(), all.end(), [&](int other) {
                return at(other).kind == Kind::Line
                           ? gapBetween(at(other).bounds(), one.seen()) < 8 && !isRuleAbove(at(other).bounds())
                           : at(other).kind == Kind::Picture && shareIn(one.seen(), at(other).bounds()) > 0.8;
            });
            return one.hasText() && one.size() > 0 && isSmall && !isInFigure && !one.unitType.contains('_') &&
                   one.seen().top() > footZone * m_page.height() && widthOfShape(shape) <= longestNote;
        });
        sortAsRead(m_content, notes);
        for (const int shape : notes)
            for (const Passage& line : passagesOf(m_content, shape))
                m_reading.note += Passage{line.parts};
        m_notes = notes;
    }

    // What stands among the parts of a drawing is a label, however small.
    void giveNotesBack()
    {
        const QRectF drawing = objectOf(m_content, m_reading.body).box;
        if (std::none_of(m_notes.begin(), m_notes.end(),
                         [&](int shape) { return shareIn(at(shape).seen(), drawing) > 0.5; }))
            return;
        m_reading.note.clear();
        joinBody(m_notes);
    }

    // The same holds for a headline between pictures, where neither a placeholder nor a habit makes it the title.
    bool isLabel(const QRectF& drawing) const
    {
        return m_title >= 0 && at(m_title).placeholder.isEmpty() && at(m_title).likes.slides < 2 &&
               drawing.contains(at(m_title).seen().center());
    }

    void giveTitleBack()
    {
        if (!isLabel(objectOf(m_content, m_reading.body).box))
            return;
        QVector<int> shapes;
        for (const TextPart& part : qAsConst(m_reading.title.first().parts))
            shapes += at(part.shape).group < 0 ? part.shape : at(part.shape).group;
        m_reading.title.clear();
        joinBody(shapes);
    }

    void joinBody(const QVector<int>& shapes)
    {
        for (const int shape : shapes) {
            m_reading.head.removeAll(shape);
            if (!m_reading.body.contains(shape))
                m_reading.body += shape;
        }
        m_reading.objects = {objectOf(m_content, m_reading.body)};
        for (const int shape : qAsConst(m_reading.body))
            m_reading.spent.removeAll(shape);
    }

    // Masked words leave a guess, so designs for agendas are offered to all short lines.
    bool isAgenda() const
    {
        const QVector<SlideItem>& items = m_reading.items;
        const bool areLines = items.size() >= 2 && m_reading.objects.isEmpty() &&
                              std::all_of(items.begin(), items.end(), [&](const SlideItem& item) {
                                  return item.heading.isEmpty() && widthOf(textOf(m_content, item.detail)) <= shortLine;
                              });
        return areLines && (m_content.type == "contents" || announcesContents(m_content, m_reading));
    }

    const SlideContent& m_content;
    const QRectF m_page;
    const double m_scale;
    Reading m_reading;
    QVector<int> m_open;    // shapes that have no role yet
    QVector<int> m_running; // heads and feet that hardly change
    QVector<int> m_notes;
    int m_title = -1;
};

} // namespace

Reading recognise(const SlideContent& content)
{
    return Recogniser(content).run();
}

Reading recogniseText(const SlideContent& content, int shape)
{
    Reading reading;
    reading.type = "text";
    reading.body = {shape};
    Passages passages = passagesOf(content, shape);
    reading.lead = takeLead(content, passages);
    reading.items = itemsOf(passages);
    if (reading.items.size() == 1 && !cutAtEnumeration(content, reading))
        reading.items = sentencesOf(content, reading.items.first());
    refineItems(content, reading);
    return reading;
}
