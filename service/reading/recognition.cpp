#include "service/reading/recognition.h"

#include "service/package/geometry.h"
#include "service/reading/arrangements.h"
#include "service/reading/figures.h"
#include "service/reading/ornaments.h"
#include "service/reading/points.h"
#include "service/reading/titles.h"

#include <QRegularExpression>

#include <map>

namespace
{

using Kind = SlideShape::Kind;

constexpr int longestNote = 320; // widths, in Latin letters
constexpr int longestCaption = 110;
constexpr int mostOnCover = 280;
constexpr int mostOnSection = 140;
constexpr int mostBoxes = 12;       // with points; more are the labels of something
constexpr double groundShare = 0.8; // of the slide
constexpr double smallObject = 0.08;
constexpr double smallLetters = 14.5; // points, on a slide of the usual size
constexpr double footZone = 0.8;      // of the slide's height, from its top
constexpr double largestLogo = 0.035;
constexpr double largestButton = 0.008;

const QStringList slideTypes = {"title", "contents", "sectionTitle", "text", "endPage"};
const QRegularExpression contentsWords("^(contents|table of contents|agenda|outline|overview|目\\s?录|议程|提纲)$",
                                       QRegularExpression::CaseInsensitiveOption);
const QRegularExpression maskedContentsWords("^(Z[Zz]{5}|Z[Zz]{7}|阿\\s?阿)$");
const QRegularExpression thanksWords("thank|感谢|谢谢|the end|questions|q ?& ?a",
                                     QRegularExpression::CaseInsensitiveOption);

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
        setAsideWhatIsNoContent();
        takeOrnaments();
        takeTitle();
        takeRunningTexts();
        takeGroundsAndLogos();
        if (takeCover())
            return m_reading;
        takeNotes();

        m_reading.body = m_open;
        Survey found = survey(m_content, m_open);
        m_reading.objects = found.objects;
        m_reading.spent += found.spent;
        m_texts = found.texts;
        const bool isDrawing = holdsTogether(m_content, found);
        takeItems();
        refineItems(m_content, m_reading);
        pairObjectsWithItems();
        sortByNumbers(m_content, m_reading);
        m_areLabels |= m_boxes > 2 && !m_reading.objects.isEmpty() && m_reading.items.value(0).object < 0 &&
                       m_reading.items.size() > 3;
        m_reading.type = isAgenda() ? "contents" : "text";
        if (m_reading.type == "text")
            m_areLabels |= (isDrawing && m_reading.items.value(0).object < 0) ||
                           isArranged(m_content, m_reading, m_title < 0 ? 0 : at(m_title).size());
        const QVector<SlideObject>& objects = m_reading.objects;
        if (objects.size() == 1 && kindOf(m_content, objects.first()) == Kind::Group)
            m_areLabels |= isLabel(objects.first().box);
        if (!m_areLabels)
            return m_reading;
        giveNotesBack();
        giveTitleBack();
        return withBodyAsFigure(m_content, m_reading);
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    int widthOfShape(int shape) const { return widthOf(at(shape).text()); }

    template<class Holds>
    static QVector<int> take(QVector<int>& shapes, Holds holds)
    {
        const auto rest = std::stable_partition(shapes.begin(), shapes.end(), holds);
        const QVector<int> taken(shapes.begin(), rest);
        shapes.erase(shapes.begin(), rest);
        return taken;
    }

    bool isBlank(int shape) const { return at(shape).kind == Kind::Text && !at(shape).hasText(); }

    // -- around the body ---------------------------------------------------------------------------------------------

    void setAsideWhatIsNoContent()
    {
        m_reading.footers = take(m_open, [&](int shape) { return at(shape).placeholder == "footer"; });
        m_reading.fixed = take(m_open, [&](int shape) {
            const QRectF box = at(shape).seen();
            const bool isPageNumber = isNumeral(at(shape).text()) && box.top() > m_page.height() * 0.9;
            const bool isLogo = at(shape).unitType == "j" && areaOf(box) < largestLogo * areaOf(m_page);
            return at(shape).isHidden || isPageNumber || isLogo ||
                   (!m_page.isEmpty() && shareIn(box, m_page) < (at(shape).hasText() ? 0.4 : 0.05));
        });
        m_reading.spent = take(m_open, [&](int shape) {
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
        m_reading.head += take(m_open, [&](int shape) { return found.drawn.contains(shape); });
        m_reading.fixed += take(m_open, [&](int shape) { return found.logos.contains(shape); });
    }

    void takeRunningTexts()
    {
        m_running = runningTextsAmong(m_content, m_open, m_title < 0 ? 0 : at(m_title).size());
        m_reading.fixed += take(m_open, [&](int shape) { return m_running.contains(shape); });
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
        for (const int shape : take(m_open, [&](int shape) { return continuesTitle(shape); }))
            m_reading.title.first().parts += asOnePassage(m_content, shape).first().parts;
        m_reading.head += take(m_open, [&](int shape) { return dressesTitle(shape); });
    }

    // Such as a number's name, in a box of its own.
    bool continuesTitle(int shape) const
    {
        constexpr double headZone = 0.2, farthest = 0.2;
        const QRectF title = at(m_title).seen(), box = at(shape).seen();
        return title.center().y() < headZone * m_page.height() && at(shape).hasText() && !at(shape).isPainted &&
               at(shape).placeholder.isEmpty() && at(shape).lines.size() == 1 && widthOfShape(shape) <= shortLine &&
               at(shape).size() <= at(m_title).size() && box.left() > title.left() &&
               std::abs(box.center().y() - title.center().y()) < title.height() / 2 &&
               gapBetween(box, title) < farthest * m_page.width() && !isLabelOfBox(shape);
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
        m_reading.grounds = take(m_open, [&](int shape) {
            return at(shape).kind == Kind::Picture && shareIn(m_page, at(shape).bounds()) > groundShare &&
                   (m_title < 0 ? hasTexts : shape < m_title && shareIn(at(m_title).seen(), at(shape).bounds()) > 0.9);
        });
        QVector<int> fixed;
        for (const int shape : qAsConst(m_open)) {
            const QRectF box = at(shape).bounds();
            const bool isLogo = at(shape).kind == Kind::Picture && at(shape).unitType != "d" &&
                                areaOf(box) < largestLogo * areaOf(m_page);
            const bool isOrnament = isBlank(shape) && !grown(m_page, -2).contains(box);
            if (isButton(shape) || ((isLogo || isOrnament) && isAtEdge(m_content, box) && standsAlone(shape)))
                fixed += shape;
        }
        m_reading.fixed += take(m_open, [&](int shape) { return fixed.contains(shape); });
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
        QVector<int> notes = take(m_open, [&](int shape) {
            const SlideShape& one = at(shape);
            if (one.unitType == "f" && one.unitIndex == "3")
                return true;
            const bool isSmall = (one.size() <= smallLetters * m_scale || one.size() <= largest * 0.7) &&
                                 one.size() < quieter * usualBeside(shape);
            const bool isInFigure = std::any_of(all.begin(), all.end(), [&](int other) {
                return at(other).kind == Kind::Line
                           ? gapBetween(at(other).bounds(), one.seen()) < 8
                           : at(other).kind == Kind::Picture && shareIn(one.seen(), at(other).bounds()) > 0.8;
            });
            return one.hasText() && one.size() > 0 && isSmall && !isInFigure && !one.unitType.contains('_') &&
                   one.seen().top() > footZone * m_page.height() && widthOfShape(shape) <= longestNote;
        });
        sortAsRead(m_content, notes);
        for (const int shape : notes)
            m_reading.note += asOnePassage(m_content, shape);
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

    // -- covers, sections and ends -----------------------------------------------------------------------------------

    // Its number, its title at mid-height, and in small letters what comes.
    bool isNumberedSection(const QVector<int>& texts) const
    {
        constexpr double headZone = 0.25, ofTitle = 0.6;
        constexpr int mostLines = 8;
        int numbers = 0, lines = 0;
        for (const int shape : texts) {
            const bool isNumber = isCount(at(shape).text());
            numbers += isNumber;
            lines += isNumber ? 0 : at(shape).lines.size();
            if (!isNumber && at(shape).size() > ofTitle * at(m_title).size())
                return false;
        }
        const double middle = at(m_title).seen().center().y() / m_page.height();
        return numbers == 1 && lines <= mostLines && middle > headZone && middle < 1 - headZone;
    }

    bool isAtFoot(int shape) const
    {
        return at(shape).size() <= smallLetters * m_scale && at(shape).seen().top() > footZone * m_page.height();
    }

    QString coverType(const QVector<int>& texts, int objects, bool areSmall) const
    {
        int width = 0, lines = 0, marked = 0, longest = 0;
        for (const int shape : texts) {
            width += widthOfShape(shape);
            lines += isAtFoot(shape) ? 0 : at(shape).lines.size();
            for (const SlideLine& line : at(shape).lines) {
                marked += line.mark != Mark::None;
                longest = std::max(longest, widthOf(line.text));
            }
        }
        if (m_title >= 0 && objects == 0 && isNumberedSection(texts) && !slideTypes.contains(m_content.type))
            return "sectionTitle";
        const bool isFirst = m_content.index == 1;
        const bool isLast = m_content.count > 1 && m_content.index == m_content.count;
        const bool hasCoverLayout = m_content.layout == "title" && (isFirst || isLast); // some use it for all slides
        if (m_title < 0 || width > mostOnCover || lines > 8 || marked > 2 ||
            (objects > 1 && !(hasCoverLayout && areSmall)) || (announcesContents() && texts.size() > 1))
            return {};
        if (slideTypes.contains(m_content.type))
            return m_content.type == "text" || m_content.type == "contents" ? QString() : m_content.type;

        const bool isHeadline = at(m_title).seen().center().y() < m_page.height() * 0.25;
        if (marked == 0 && thanksTheAudience(at(m_title).text()) && (isLast || lines <= 1))
            return "endPage";
        const bool areNames = marked == 0 && longest <= shortLine * 3 / 2; // and dates, places, addresses
        const bool standsFree = marked == 0 && (!isHeadline || (hasCoverLayout && areNames));
        if (isLast && (standsFree || (areNames && areSmall && (lines <= 2 || texts.size() > 1))))
            return "endPage";
        if (isFirst && (standsFree || (marked == 0 && areSmall && m_content.count > 1)))
            return "title";
        if (width > mostOnSection || lines > 3 || marked > 1)
            return standsFree && areNames && m_content.index <= 2 ? "title" : "";
        if (m_content.layout == "sectionTitle" || (lines == 0 && objects == 0))
            return "sectionTitle";
        return !standsFree && isHeadline                             ? ""
               : m_content.layout == "title" && m_content.index <= 2 ? "title"
                                                                     : "sectionTitle";
    }

    bool takeCover()
    {
        Survey found = survey(m_content, m_open);
        if (found.objects.isEmpty() && m_reading.grounds.size() == 1)
            found.objects += objectOf(m_content, m_reading.grounds);
        // Where there is nothing to explain, drawings are ornaments.
        const auto drawings = std::stable_partition(found.objects.begin(), found.objects.end(), [&](auto& object) {
            const auto isEach = [&](auto holds) {
                return std::all_of(object.shapes.begin(), object.shapes.end(), holds);
            };
            const bool isIllustration =
                at(object.shapes.first()).likes.slides == 0 && areaOf(object.box) > smallObject * areaOf(m_page);
            const bool hangsFromEdge = object.shapes.size() > 1 && isEach([&](int shape) {
                                           return at(shape).kind == Kind::Group && !m_content.hasWords(shape) &&
                                                  !grown(m_page, -1).contains(at(shape).bounds());
                                       });
            const bool liesAmongOrnaments =
                object.shapes.size() > 1 && isEach([&](int shape) { return !m_content.hasWords(shape); }) &&
                std::any_of(m_reading.head.begin(), m_reading.head.end(),
                            [&](int ornament) { return shareIn(at(ornament).bounds(), object.box) > 0.5; });
            return !hangsFromEdge && !liesAmongOrnaments &&
                   (isIllustration || !isEach([&](int shape) { return isWordlessDrawing(m_content, shape); }));
        });
        const QVector<SlideObject> ornaments(drawings, found.objects.end());
        found.objects.erase(drawings, found.objects.end());
        const bool isSmall =
            found.objects.isEmpty() || areaOf(found.objects.first().box) < smallObject * areaOf(m_page);
        const auto saysNothing = [&](int shape) { return !m_content.hasWords(shape); };
        const auto isIllustration = [&](const SlideObject& object) {
            const Kind kind = kindOf(m_content, object);
            return kind == Kind::Picture ||
                   (kind == Kind::Group && std::all_of(object.shapes.begin(), object.shapes.end(), saysNothing));
        };
        if (isSmall || isIllustration(found.objects.first()))
            m_reading.type = coverType(found.texts, found.objects.size(), isSmall);
        if (m_reading.type.isEmpty())
            return false;
        for (const SlideObject& ornament : ornaments)
            m_reading.head += ornament.shapes;

        if (!found.objects.isEmpty() && found.objects.first().shapes == m_reading.grounds)
            m_reading.grounds.clear();
        m_reading.objects = found.objects;
        m_reading.spent += found.spent;
        // Where pictures fill the page, nothing can stay at its foot.
        found.texts += take(m_reading.fixed, [&](int shape) {
            const QString text = at(shape).text();
            return m_running.contains(shape) &&
                   std::any_of(text.begin(), text.end(), [](QChar c) { return c.isLetter(); });
        });
        sortAsRead(m_content, found.texts);
        std::stable_partition(found.texts.begin(), found.texts.end(), [&](int shape) {
            return at(shape).placeholder == "subTitle" || at(shape).unitType == "b";
        });
        for (const int shape : qAsConst(found.texts)) {
            if (m_reading.type == "sectionTitle" && m_reading.number.isEmpty() && isNumeral(at(shape).text()))
                m_reading.number = asOnePassage(m_content, shape);
            else
                m_reading.byline += passagesOf(m_content, shape);
        }
        for (Passage& line : m_reading.byline)
            line = {line.parts};
        if (!m_reading.byline.isEmpty())
            m_reading.subtitle = {m_reading.byline.takeFirst()};
        return true;
    }

    // -- the points --------------------------------------------------------------------------------------------------

    void takeItems()
    {
        sortAsRead(m_content, m_texts);
        const QVector<int> numerals = takeNumerals();
        takeCaptions();
        // Clients mark the only text of a slide so, too.
        const auto isLead = [&](int shape) { return at(shape).unitType == "f" && at(shape).unitIndex == "2"; };
        if (!std::all_of(m_texts.begin(), m_texts.end(), isLead))
            for (const int shape : take(m_texts, isLead))
                m_reading.lead += asOnePassage(m_content, shape);
        if (!takeMarkedItems())
            m_areLabels = areLabels();
        if (m_texts.size() == 1 && m_reading.items.isEmpty())
            takeItemsOfBox(m_texts.first());
        else
            takeItemsOfBoxes();
        giveNumerals(numerals);
    }

    QVector<int> takeNumerals()
    {
        const auto counts = [&](int shape) { return isNumeral(at(shape).text()); };
        const auto count = std::count_if(m_texts.begin(), m_texts.end(), counts);
        return count >= 2 && count * 2 <= m_texts.size() ? take(m_texts, counts) : QVector<int>();
    }

    QRectF boxOf(const SlideItem& item) const
    {
        QRectF box;
        for (const Passage& passage : item.passages())
            for (const TextPart& part : passage.parts)
                box |= lineOf(m_content, part).box.isEmpty() ? at(part.shape).box : lineOf(m_content, part).box;
        return box;
    }

    // Numbers that don't count the items are figures that belong where they stand.
    void giveNumerals(QVector<int> numerals)
    {
        m_areLabels |= !numerals.isEmpty() && numerals.size() != m_reading.items.size();
        if (m_areLabels || numerals.isEmpty())
            return;
        for (SlideItem& item : m_reading.items) {
            const QRectF box = boxOf(item);
            const auto distance = [&](int shape) {
                const bool isOwn = at(shape).unitType.contains('_') && at(shape).unitIndex.section('_', 1, 1).toInt() ==
                                                                           1 + (&item - m_reading.items.data());
                const QRectF numeral = at(shape).seen();
                return isOwn ? -1 : gapBetween(numeral, box) + 0.3 * QLineF(numeral.center(), box.topLeft()).length();
            };
            const auto nearest = std::min_element(numerals.begin(), numerals.end(),
                                                  [&](int a, int b) { return distance(a) < distance(b); });
            item.number = asOnePassage(m_content, *nearest).first().parts;
            numerals.erase(nearest);
        }
        std::stable_sort(m_reading.items.begin(), m_reading.items.end(), [&](auto& a, auto& b) {
            return textOf(m_content, a.number).remove('.').toInt() < textOf(m_content, b.number).remove('.').toInt();
        });
    }

    void takeCaptions()
    {
        for (SlideObject& object : m_reading.objects) {
            const auto caption = std::find_if(m_texts.begin(), m_texts.end(), [&](int shape) {
                const QRectF box = at(shape).seen();
                return at(shape).placeholder.isEmpty() && at(shape).lines.size() <= 2 &&
                       at(shape).lines.first().mark == Mark::None && widthOfShape(shape) <= longestCaption &&
                       box.center().y() > object.box.bottom() && gapBetween(box, object.box) < 30 * m_scale &&
                       object.box.left() < box.center().x() && box.center().x() < object.box.right();
            });
            if (caption == m_texts.end())
                continue;
            object.caption = linesAsPassages(m_content, *caption);
            m_texts.erase(caption);
        }
    }

    // As an earlier design says: the item's number stands in the second place of the index.
    bool takeMarkedItems()
    {
        std::map<std::pair<int, int>, Passages> marked;
        QVector<int> rest = m_texts;
        QVector<int> shapes = take(rest, [&](int shape) {
            const QString type = at(shape).unitType;
            return type.endsWith("_h_a") || type.endsWith("_h_f") || type == "l_t";
        });
        std::stable_partition(shapes.begin(), shapes.end(),
                              [&](int shape) { return at(shape).unitType.endsWith('a'); });
        for (const int shape : qAsConst(shapes)) {
            const QString index = at(shape).unitIndex;
            Passages& all = marked[{index.section('_', 0, 0).toInt(), index.section('_', 1, 1).toInt()}];
            const bool hasHeading = !all.isEmpty();
            for (Passage passage : passagesOf(m_content, shape)) {
                passage.level = hasHeading ? passage.level + 1 : all.isEmpty() ? 0 : std::max(1, passage.level);
                all += passage;
            }
        }
        if (marked.size() < 2)
            return false;
        for (const auto& [number, passages] : marked)
            m_reading.items += itemsOf(passages);
        m_texts = rest;
        return true;
    }

    // Many boxes, or boxes that stand in no rows and columns, mean something by their places.
    bool areLabels() const
    {
        const auto isAligned = [&](int shape) {
            return std::any_of(m_texts.begin(), m_texts.end(), [&](int other) {
                const QRectF one = at(shape).box, there = at(other).box;
                return other != shape &&
                       std::min({std::abs(one.left() - there.left()), std::abs(one.top() - there.top()),
                                 std::abs(one.center().x() - there.center().x()),
                                 std::abs(one.center().y() - there.center().y())}) < 12 * m_scale;
            });
        };
        return m_texts.size() > mostBoxes ||
               (m_texts.size() > 3 && std::count_if(m_texts.begin(), m_texts.end(), isAligned) < m_texts.size() - 1);
    }

    void takeItemsOfBox(int shape)
    {
        Passages passages = passagesOf(m_content, shape);
        if (m_reading.lead.isEmpty())
            m_reading.lead = takeLead(m_content, passages);
        m_reading.items += itemsOf(passages);
    }

    // The text that stands right below a short line, or beside it, in smaller or lighter letters.
    int detailOf(int heading) const
    {
        const SlideShape& one = at(heading);
        const bool announces = endsInColon(one.text());
        const bool isShort =
            one.lines.size() <= 2 && widthOfShape(heading) <= (announces ? longestCaption : shortLine * 3 / 2);
        const bool canAnnounceItsGroup = one.group >= 0 && widthOfShape(heading) <= longestCaption;
        if ((!isShort && !canAnnounceItsGroup) || one.lines.first().mark != Mark::None)
            return -1;
        int best = -1;
        double nearest = 60 * m_scale;
        for (const int other : m_texts) {
            const SlideShape& text = at(other);
            const bool isQuieter = text.size() < one.size() - 0.5 ||
                                   (one.lines.first().bold && !text.lines.first().bold) ||
                                   widthOfShape(other) > std::max(shortLine, 2 * widthOfShape(heading));
            const bool isBelow = text.seen().top() > one.seen().center().y() &&
                                 text.box.left() < one.box.center().x() && one.box.center().x() < text.box.right();
            const bool isBeside = text.box.center().x() > one.box.right() && text.box.top() < one.box.center().y() &&
                                  one.box.center().y() < text.box.bottom();
            const double gap = gapBetween(one.box, text.box) + (isBelow ? 0 : 10);
            if (other != heading && (isShort || text.group == one.group) && (isQuieter || announces) &&
                (isBelow || isBeside) && gap < nearest) {
                best = other;
                nearest = gap;
            }
        }
        return best;
    }

    // The first box leads to the others when it stands above them all, and is one sentence or ends in a colon.
    void takeLeadingBox()
    {
        if (m_texts.isEmpty() || !m_reading.lead.isEmpty() || m_texts.size() + m_reading.items.size() < 2)
            return;
        const int first = m_texts.first();
        const Passages passages = passagesOf(m_content, first);
        const QRectF box = at(first).seen();
        const auto isUnlike = [&](int other) {
            return other == first ||
                   (at(other).seen().top() >= box.center().y() &&
                    (at(other).lines.size() > 2 || at(other).box.width() < at(first).box.width() * 0.6));
        };
        const bool isAbove = m_reading.items.isEmpty() || box.center().y() < boxOf(m_reading.items.first()).top();
        const bool isHeading = m_texts.size() > 2 && detailOf(first) >= 0 && at(first).placeholder.isEmpty();
        if (passages.size() == 1 && isAbove && !isHeading && std::all_of(m_texts.begin(), m_texts.end(), isUnlike))
            m_reading.lead = asOnePassage(m_content, m_texts.takeFirst());
    }

    void takeItemsOfBoxes()
    {
        takeLeadingBox();
        QHash<int, int> details;
        for (const int shape : QVector<int>(m_texts))
            if (const int detail = m_texts.contains(shape) ? detailOf(shape) : -1;
                detail >= 0 && !details.contains(detail)) {
                details[shape] = detail;
                m_texts.removeOne(detail);
            }
        m_boxes = m_texts.size();
        for (const int shape : qAsConst(m_texts)) {
            Passages passages = details.contains(shape) ? asOnePassage(m_content, shape) : passagesOf(m_content, shape);
            const bool isCard = m_texts.size() > 1 && at(shape).placeholder.isEmpty() && passages.size() > 1 &&
                                passages.first().mark == Mark::None && passages[1].level == 0 &&
                                (widthOf(textOf(m_content, passages.first().parts)) <= shortLine ||
                                 endsInColon(textOf(m_content, passages.first().parts)));
            for (int i = 1; isCard && i < passages.size(); ++i)
                ++passages[i].level;
            for (Passage passage : details.contains(shape) ? passagesOf(m_content, details[shape]) : Passages()) {
                ++passage.level;
                passages += passage;
            }
            m_reading.items += itemsOf(passages);
        }
    }

    // Each object has a caption, or stands level with one point, or above it.
    void pairObjectsWithItems()
    {
        QVector<SlideObject>& objects = m_reading.objects;
        QVector<SlideItem>& items = m_reading.items;
        const bool haveCaptions =
            std::none_of(objects.begin(), objects.end(), [](auto& one) { return one.caption.isEmpty(); });
        if (objects.size() < 2)
            return;
        if (haveCaptions && items.size() <= 1 && (items.isEmpty() || m_reading.lead.isEmpty())) {
            if (!items.isEmpty())
                m_reading.lead = items.takeFirst().passages();
            for (int i = 0; i < objects.size(); ++i)
                items.append({{}, {}, {}, std::exchange(objects[i].caption, {}), i});
            m_reading.isProse = false;
            return;
        }
        if (objects.size() != items.size())
            return;
        for (int i = 0; i < items.size(); ++i) {
            const QRectF point = boxOf(items[i]), object = objects[i].box;
            const bool isLevel = point.top() < object.bottom() && object.top() < point.bottom();
            const bool isInColumn = object.left() < point.center().x() && point.center().x() < object.right();
            // Pictures in a row are level with all points of a list beside them.
            const bool isInRow = i > 0 && objects[i - 1].box.bottom() > object.center().y();
            const bool isInList = i > 0 && boxOf(items[i - 1]).bottom() < point.center().y();
            if ((!isLevel && !isInColumn) || (isInRow && isInList) || !objects[i].caption.isEmpty())
                return;
        }
        for (int i = 0; i < items.size(); ++i)
            items[i].object = i;
    }

    // Masked words leave a guess, so designs for agendas are offered to all short lines.
    bool isAgenda() const
    {
        const QVector<SlideItem>& items = m_reading.items;
        const bool areLines = items.size() >= 2 && m_reading.objects.isEmpty() &&
                              std::all_of(items.begin(), items.end(), [&](const SlideItem& item) {
                                  return item.heading.isEmpty() && widthOf(textOf(m_content, item.detail)) <= shortLine;
                              });
        return areLines && (m_content.type == "contents" || announcesContents());
    }

    bool announcesContents() const
    {
        const QString title = textOf(m_content, m_reading.title);
        const bool mayBe = m_content.index <= 4 && maskedContentsWords.match(title).hasMatch();
        return mayBe || contentsWords.match(title).hasMatch();
    }

    const SlideContent& m_content;
    const QRectF m_page;
    const double m_scale;
    Reading m_reading;
    QVector<int> m_open; // shapes that have no role yet
    QVector<int> m_texts;
    QVector<int> m_running; // heads and feet that hardly change
    QVector<int> m_notes;
    int m_title = -1;
    int m_boxes = 0; // that the items stand in
    bool m_areLabels = false;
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

bool thanksTheAudience(const QString& title)
{
    return thanksWords.match(title).hasMatch();
}
