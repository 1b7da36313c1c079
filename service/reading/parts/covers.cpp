#include "service/reading/parts/covers.h"

#include "service/package/geometry.h"
#include "service/reading/parts/figures.h"
#include "service/reading/parts/ornaments.h"
#include "service/reading/parts/titles.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

using Kind = SlideShape::Kind;

constexpr int mostOnCover = 280; // widths, in Latin letters
constexpr int mostOnSection = 140;
constexpr int mostLines = 8;
constexpr int longestName = shortLine * 3 / 2;       // or date, place, address
constexpr int fewestBoxes = 3;                       // with a fill, which are the parts of a drawing
constexpr double smallObject = 0.08;                 // of the slide
constexpr double largeObject = 0.25, largeArt = 0.3; // with words on it
constexpr double wholeObject = 0.8;

const QStringList slideTypes = {"title", "contents", "sectionTitle", "text", "endPage"};
const QRegularExpression contentsWords("^(contents|table of contents|agenda|outline|overview|目\\s?录|议程|提纲)$",
                                       QRegularExpression::CaseInsensitiveOption);
const QRegularExpression maskedContentsWords("^(Z[Zz]{5}|Z[Zz]{7}|阿\\s?阿)$");
// "Thanks to ..." names a cause, unless it goes on with the audience.
const QRegularExpression thanksWords(
    "感谢|谢谢|(?<!\\w)(?:thank ?you|(?:many )?thanks\\b(?! to (?!you\\b|all\\b|every))|(?:vielen |herzlichen )dank|"
    "danke\\b|bedankt|dank (?:je|u)\\b|tack för|takk? for|dziękuj|"
    "(?:muchas |mille |muito )?(?:merci|gracias|grazie|obrigad[oa])\\b(?! (?:à|al?|alla)\\b))",
    QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
const QRegularExpression closingWords("the end|questions|q ?& ?a", QRegularExpression::CaseInsensitiveOption);

class CoverReader
{
public:
    CoverReader(const SlideContent& content, const CoverParts& parts, Reading& reading)
        : m_content(content)
        , m_page(QPointF(), content.size)
        , m_scale(content.scale())
        , m_title(parts.title)
        , m_shapes(parts.shapes)
        , m_running(parts.running)
        , m_reading(reading)
    {
    }

    bool run()
    {
        constexpr double leastBehind = 0.3; // of the title
        Survey found = survey(m_content, m_shapes);
        const bool isNamed = isTitleWithNames();
        const QVector<int> art = isNamed ? takeApart(found) : QVector<int>();
        if (found.objects.isEmpty() && m_reading.grounds.size() == 1)
            found.objects += objectOf(m_content, m_reading.grounds);
        // Where there is nothing to explain, drawings are ornaments.
        const auto drawings = std::stable_partition(found.objects.begin(), found.objects.end(), [&](auto& object) {
            const auto isEach = [&](auto holds) {
                return std::all_of(object.shapes.begin(), object.shapes.end(), holds);
            };
            const bool isOfPage = isNamed && (shareIn(at(m_title).seen(), object.box) > leastBehind ||
                                              !grown(m_page, -1).contains(object.box));
            const bool isIllustration = !isOfPage && at(object.shapes.first()).likes.slides == 0 &&
                                        areaOf(object.box) > smallObject * areaOf(m_page);
            const bool hangsFromEdge = object.shapes.size() > 1 && isEach([&](int shape) {
                                           return at(shape).kind == Kind::Group && !m_content.hasWords(shape) &&
                                                  !grown(m_page, -1).contains(at(shape).bounds());
                                       });
            const bool liesAmongOrnaments =
                object.shapes.size() > 1 && isEach([&](int shape) { return !m_content.hasWords(shape); }) &&
                std::any_of(m_reading.head.begin(), m_reading.head.end(),
                            [&](int ornament) { return shareIn(at(ornament).bounds(), object.box) > 0.5; });
            // What no other slide shows is no ornament.
            const bool hasOwnPicture = std::any_of(object.shapes.begin(), object.shapes.end(), [&](int shape) {
                return at(shape).kind == Kind::Picture && at(shape).likes.slides == 0 &&
                       areaOf(at(shape).box) > smallObject * areaOf(m_page);
            });
            return hasOwnPicture ||
                   (!hangsFromEdge && !liesAmongOrnaments &&
                    (isIllustration || !isEach([&](int shape) { return isWordlessDrawing(m_content, shape); })));
        });
        const QVector<SlideObject> ornaments(drawings, found.objects.end());
        found.objects.erase(drawings, found.objects.end());
        const bool isSmall =
            found.objects.isEmpty() || areaOf(found.objects.first().box) < smallObject * areaOf(m_page);
        const auto saysNothing = [&](int shape) { // but its number
            return !m_content.hasWords(shape) || isNumeral(at(shape).text());
        };
        const auto isIllustration = [&](const SlideObject& object) {
            const Kind kind = kindOf(m_content, object);
            return kind == Kind::Picture ||
                   (kind == Kind::Group && std::all_of(object.shapes.begin(), object.shapes.end(), saysNothing));
        };
        if (isSmall || isIllustration(found.objects.first()))
            m_reading.type = coverType(found.texts, found.objects, isSmall);
        if (m_reading.type.isEmpty())
            return false;
        m_reading.head += art;
        for (const SlideObject& ornament : ornaments)
            m_reading.head += ornament.shapes;

        if (!found.objects.isEmpty() && found.objects.first().shapes == m_reading.grounds)
            m_reading.grounds.clear();
        m_reading.objects = found.objects;
        m_reading.spent += found.spent;
        // Where pictures fill the page, nothing can stay at its foot.
        found.texts += takeWhere(m_reading.fixed, [&](int shape) {
            const QString text = at(shape).text();
            return m_running.contains(shape) &&
                   std::any_of(text.begin(), text.end(), [](QChar c) { return c.isLetter(); });
        });
        sortAsRead(m_content, found.texts);
        std::stable_partition(found.texts.begin(), found.texts.end(), [&](int shape) {
            return at(shape).placeholder == "subTitle" || at(shape).unitType == "b";
        });
        putLargestFirst(found.texts);
        for (const int shape : qAsConst(found.texts)) {
            if (m_reading.type == "sectionTitle" && m_reading.number.isEmpty() && isNumeral(at(shape).text()))
                m_reading.number = asOnePassage(m_content, shape);
            else
                m_reading.byline += passagesOf(m_content, shape);
        }
        for (Passage& line : m_reading.byline)
            line = {line.parts};
        takeSubtitle();
        return true;
    }

private:
    // The first line. On the last page it goes on up to one that says more than names and dates do; on others such a
    // line may name somebody's place of work.
    void takeSubtitle()
    {
        Passages& lines = m_reading.byline;
        if (lines.isEmpty())
            return;
        int count = 1;
        for (int i = 1; m_reading.type == "endPage" && i < lines.size(); ++i) {
            const TextPart &part = lines[i].parts.first(), &first = lines.first().parts.first();
            if (part.shape != first.shape || lineOf(m_content, part).size < lineOf(m_content, first).size)
                break;
            if (widthOf(textOf(m_content, lines[i].parts)) > shortLine)
                count = i + 1;
        }
        m_reading.subtitle = lines.mid(0, count);
        lines.remove(0, count);
    }

    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    int widthOfShape(int shape) const { return widthOf(at(shape).text()); }

    QVector<int> textsOf(int shape) const
    {
        QVector<int> texts;
        for (const int one : m_content.membersOf(shape) + QVector<int>{shape})
            if (at(one).hasText())
                texts += one;
        return texts;
    }

    // A first slide of one large line, with names and dates around it, whatever drawing they stand on.
    bool isTitleWithNames() const
    {
        constexpr double clearlyLarger = 1.25;
        if (m_content.index != 1 || m_content.count < 2 || m_title < 0 || isHeadline())
            return false;
        int width = 0, lines = 0, boxes = 0;
        const auto isDrawn = [&](int one) { return at(one).kind == Kind::Text || at(one).kind == Kind::Line; };
        for (const int shape : m_shapes) {
            const QVector<int> members = m_content.membersOf(shape);
            const bool isGroup = at(shape).kind == Kind::Group &&
                                 (!m_content.hasWords(shape) || std::all_of(members.begin(), members.end(), isDrawn));
            if (!isDrawn(shape) && at(shape).kind != Kind::Picture && !isGroup)
                return false;
            for (const int text : textsOf(shape)) {
                if (!isNumeral(at(text).text()) && at(text).size() * clearlyLarger > at(m_title).size())
                    return false;
                width += widthOfShape(text);
                lines += at(text).lines.size();
                boxes += at(text).isPainted;
                for (const SlideLine& line : at(text).lines)
                    if (line.mark != Mark::None || widthOf(line.text) > longestName)
                        return false;
            }
        }
        return width > 0 && width <= mostOnCover && lines <= mostLines && boxes < fewestBoxes;
    }

    // The texts of what looks like a figure. Its drawings are returned: they are the cover's art.
    QVector<int> takeApart(Survey& found) const
    {
        QVector<SlideObject> pictures;
        QVector<int> art;
        for (const SlideObject& object : qAsConst(found.objects)) {
            QVector<int> texts;
            for (const int shape : object.shapes)
                texts += textsOf(shape);
            if (texts.isEmpty()) {
                pictures += object;
                continue;
            }
            for (const int shape : object.shapes) {
                if (at(shape).kind == Kind::Group && m_content.hasWords(shape))
                    found.spent += shape;
                else if (!at(shape).hasText() && at(shape).kind == Kind::Picture)
                    pictures += objectOf(m_content, {shape});
                else if (!at(shape).hasText())
                    art += shape;
            }
            found.texts += texts;
        }
        found.objects = pictures;
        return art;
    }

    bool isHeadline() const { return at(m_title).seen().center().y() < m_page.height() * 0.25; }

    // Far below all others, as "Any questions?" at the foot.
    bool standsLast(int shape, const QVector<int>& texts) const
    {
        constexpr double far = 2; // of its lines
        const QRectF own = at(shape).seen();
        return texts.size() > 1 && std::ranges::all_of(texts, [&](int other) {
                   return other == shape || own.top() - at(other).seen().bottom() > far * at(shape).size();
               });
    }

    // What has clearly larger letters than the place for a subtitle is more of one.
    void putLargestFirst(QVector<int>& texts) const
    {
        constexpr double clearlyLarger = 1.2;
        const auto sizeOf = [&](int shape) {
            return isNumeral(at(shape).text()) || standsLast(shape, texts) ? 0 : at(shape).size();
        };
        const auto largest = std::ranges::max_element(texts, {}, sizeOf);
        if (largest != texts.end() && sizeOf(texts.first()) > 0 &&
            sizeOf(*largest) > clearlyLarger * sizeOf(texts.first()))
            std::rotate(texts.begin(), largest, largest + 1);
    }

    // Its number, its title at mid-height, and in small letters what comes.
    bool isNumberedSection(const QVector<int>& texts) const
    {
        constexpr double headZone = 0.25, ofTitle = 0.6;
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

    // A share or an amount in letters far larger than the title's, which explains it. Or the mark of a quotation.
    bool showsFigure(const QVector<int>& texts) const
    {
        constexpr double farLarger = 2;
        return std::ranges::any_of(texts, [&](int shape) {
            const QString text = at(shape).text();
            return at(shape).size() > farLarger * at(m_title).size() && !isNumeral(text) && !isCount(text) &&
                   (hasOnlySigns(text) || std::ranges::any_of(text, [](QChar one) { return one.isDigit(); }));
        });
    }

    // A headline above the place where its text is still to be typed.
    bool awaitsText() const
    {
        return isHeadline() && m_content.layout.isEmpty() &&
               std::ranges::any_of(m_content.shapes, [](const SlideShape& shape) {
                   return shape.placeholder == "body" && shape.kind == Kind::Text && !shape.hasText() &&
                          !shape.isHidden;
               });
    }

    bool isAtFoot(int shape) const
    {
        return at(shape).size() <= smallLetters * m_scale && at(shape).seen().top() > footZone * m_page.height();
    }

    // Words on a fill of their own, or of their group, with a line at least as long.
    int boxCount(int longestLine = 0) const
    {
        int boxes = 0;
        for (const int shape : m_shapes) {
            const QVector<int> members = m_content.membersOf(shape);
            const bool hasPanel = std::any_of(members.begin(), members.end(), [&](int member) {
                return at(member).kind == Kind::Text && at(member).isPainted && !at(member).hasText();
            });
            for (const int text : textsOf(shape))
                boxes += text != m_title && (hasPanel || at(text).isPainted) && !isNumeral(at(text).text()) &&
                         std::any_of(at(text).lines.begin(), at(text).lines.end(),
                                     [&](const SlideLine& line) { return widthOf(line.text) >= longestLine; });
        }
        return boxes;
    }

    QString coverType(const QVector<int>& texts, const QVector<SlideObject>& pictures, bool areSmall) const
    {
        const int objects = pictures.size();
        int width = 0, lines = 0, marked = 0, typed = 0, longest = 0;
        for (const int shape : texts) {
            width += widthOfShape(shape);
            lines += isAtFoot(shape) ? 0 : at(shape).lines.size();
            for (const SlideLine& line : at(shape).lines) {
                marked += line.mark != Mark::None;
                typed += line.mark == Mark::None && typedNumberLength(line.text) > 0;
                longest = std::max(longest, widthOf(line.text));
            }
            for (const Passage& passage : passagesOf(m_content, shape))
                typed += passage.mark == Mark::Bullet && at(shape).lines[passage.parts.first().line].mark == Mark::None;
        }
        if (typed > 1) // a single number may begin a date, a single dash a name
            marked += typed;
        if (m_title >= 0 && objects == 0 && isNumberedSection(texts) && !slideTypes.contains(m_content.type))
            return "sectionTitle";
        const bool isFirst = m_content.index == 1;
        const bool isLast = m_content.count > 1 && m_content.index == m_content.count;
        const bool hasCoverLayout = m_content.layout == "title" && (isFirst || isLast); // some use it for all slides
        if (m_title < 0 || width > mostOnCover || lines > mostLines || marked > 2 ||
            (boxCount() >= fewestBoxes && (!isFirst || isHeadline())) ||
            (!isFirst && isHeadline() && boxCount(longestName + 1) > 0) || // what is still to be told
            (objects > 1 && !(hasCoverLayout && areSmall)) ||
            (announcesContents(m_content, m_reading) && texts.size() > 1))
            return {};
        if (slideTypes.contains(m_content.type))
            return m_content.type == "text" || m_content.type == "contents" ? QString() : m_content.type;

        if (marked == 0 && thanksTheAudience(at(m_title).text()) && (isLast || lines <= 1))
            return "endPage";
        if (texts.isEmpty() && objects == 0 && awaitsText())
            return {};
        const bool areNames = marked == 0 && longest <= longestName;
        const bool standsFree = marked == 0 && (!isHeadline() || (hasCoverLayout && areNames));
        if (isLast && (standsFree || (areNames && areSmall && (lines <= 2 || texts.size() > 1))))
            return "endPage";
        if (isFirst && (standsFree || (marked == 0 && areSmall && m_content.count > 1)))
            return "title";
        if (showsFigure(texts))
            return {};
        if (width > mostOnSection || lines > 3 || marked > 1)
            return standsFree && areNames && m_content.index <= 2 ? "title" : "";
        if (m_content.layout == "sectionTitle" || (lines == 0 && objects == 0))
            return "sectionTitle";
        const auto isOnPicture = [&](const SlideShape& shape) { // such as the section's number
            return shape.hasText() && !shape.isHidden && shareIn(shape.seen(), pictures.first().box) > 0.5;
        };
        const double share = objects > 0 ? areaOf(pictures.first().box) / areaOf(m_page) : 0;
        const bool isOnArt = objects > 0 && std::any_of(m_content.shapes.begin(), m_content.shapes.end(), isOnPicture);
        const bool fillsPlaceForText =
            objects > 0 && m_content.layout.isEmpty() &&
            std::ranges::any_of(pictures.first().shapes, [&](int shape) { return at(shape).placeholder == "body"; });
        if (share < wholeObject && (share > (isOnArt ? largeArt : largeObject) || fillsPlaceForText))
            return {}; // it is what the slide shows
        return !standsFree && isHeadline()                           ? ""
               : m_content.layout == "title" && m_content.index <= 2 ? "title"
                                                                     : "sectionTitle";
    }

    const SlideContent& m_content;
    const QRectF m_page;
    const double m_scale;
    const int m_title;
    const QVector<int>& m_shapes;
    const QVector<int>& m_running;
    Reading& m_reading;
};

} // namespace

bool readCover(const SlideContent& content, const CoverParts& parts, Reading& reading)
{
    return CoverReader(content, parts, reading).run();
}

bool opensDeck(const SlideContent& content)
{
    constexpr int mostLinesOfAll = 12; // with those of logos
    int width = 0, lines = 0, marked = 0;
    for (const SlideShape& shape : content.shapes) {
        width += shape.isHidden ? 0 : widthOf(shape.text());
        lines += shape.isHidden ? 0 : shape.lines.size();
        marked += std::count_if(shape.lines.begin(), shape.lines.end(),
                                [](const SlideLine& line) { return line.mark != Mark::None; });
    }
    return content.index == 1 && content.count > 2 && marked == 0 && width <= mostOnCover && lines <= mostLinesOfAll;
}

bool announcesContents(const SlideContent& content, const Reading& reading)
{
    const QString title = textOf(content, reading.title);
    const bool mayBe = content.index <= 4 && maskedContentsWords.match(title).hasMatch();
    return mayBe || contentsWords.match(title).hasMatch();
}

bool thanksTheAudience(const QString& title)
{
    return thanksWords.match(title).hasMatch() || closingWords.match(title).hasMatch();
}

bool beginsWithThanks(const QString& text)
{
    return thanksWords.match(text).capturedStart() == 0;
}
