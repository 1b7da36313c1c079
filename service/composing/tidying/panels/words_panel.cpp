/*
 * Adds a card behind the longest text of a slide, with the heading right above it, where pictures
 * stand at one side, and lays these words out anew on it. run() picks texts and pictures, takes in
 * the painted lines, lists candidate places and tries each in letters that shrink step by step. A
 * trial leaves its result in m_panel and m_by, and set() builds from these, so it may run only
 * right after a trial that succeeded. Heights come from the painted lines taken in before, which
 * stay the same while set() moves the texts.
 */
#include "service/composing/tidying/drawing.h"

#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/tidying/pictures/column_of_texts.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

using Kind = SlideShape::Kind;

namespace
{

// Most of a slide's words, beside pictures, where nothing has set them anew: their lines are known as painted.
class WordsPanel
{
public:
    WordsPanel(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_scale(drawing.scale)
        , m_column(drawing)
    {
    }

    bool run()
    {
        // The order matters: haveGrown() reads the text that findTexts() has chosen, and
        // findPictures() measures against the letters of that column.
        if (m_drawing.bare.isNull() || m_drawing.order.users.picture.isNull() || !findTexts() || !haveGrown() ||
            !findPictures())
            return false;
        // Painted lines are asked for only once texts and pictures have qualified. Where there are
        // none yet, the flag tells the caller that they are wanted, and this run ends without a
        // panel.
        const PaintedLines* seen = m_drawing.order.lines;
        if (!seen && m_drawing.order.needsLines)
            *m_drawing.order.needsLines = true;
        if (!seen || !seeLines(*seen))
            return false;
        // This needs m_left, m_right and m_words, which seeLines() has just filled.
        QVector<QRectF> places = placesBeside();
        // A box in line with the first place goes before all others, but lends only its left edge
        // and its width. Top and height stay those of the place beside the pictures.
        if (const QRectF measure = measureInLine(places.first()); !measure.isNull())
            places.prepend({measure.left(), places.first().top(), measure.width(), places.first().height()});
        // A panel level with the pictures is worth a narrower padding, so both paddings are tried
        // before fitWords() gets its turn. any_of stops at the first place that fits, which leaves
        // m_panel, m_by and m_padding as set() needs them.
        for (const double padding : {usualPadding, leastPadding}) {
            m_padding = padding * m_scale;
            if (std::any_of(places.begin(), places.end(), [&](const QRectF& place) { return fitLevel(place); }))
                return set();
        }
        // The loop has left the narrower padding behind. Panels as high as their words are tried
        // with the usual one alone.
        m_padding = usualPadding * m_scale;
        return std::any_of(places.begin(), places.end(), [&](const QRectF& place) { return fitWords(place); }) && set();
    }

private:
    static constexpr double usualPadding = 14, leastPadding = 10, gap = 12; // points

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    QRectF headline() const
    {
        // A slide without a title gives a null rectangle, which the callers test for.
        const Passages& title = m_drawing.order.drawing.title;
        return title.isEmpty() ? QRectF() : m_drawing.letters[title.first().parts.first().shape];
    }

    // Centred words are left out, since the column sets its texts from the left edge, and so are
    // listings, subtitles and what has a panel already.
    bool mayStandOnPanel(int text) const
    {
        return m_drawing.isPlainText(text) && !m_drawing.liesOnPanel(text) && !hasListing(at(text)) &&
               !m_drawing.isSubtitle(text) && m_drawing.alignmentOf(text) != "ctr";
    }

    // The longest one, with its heading.
    bool findTexts()
    {
        constexpr int fewest = 60;   // letters
        constexpr double most = 0.6; // of all
        int all = 0, longest = 0, text = -1;
        // Hidden texts count as nothing. Of two equally long texts the first one stays chosen.
        // With 200 of 320 letters a text has 0.625 of all and passes, with 180 it has 0.56 and
        // fails.
        for (const int shape : m_drawing.body) {
            const int width = at(shape).isHidden ? 0 : widthOf(at(shape).text());
            all += width;
            if (width > longest) {
                longest = width;
                text = shape;
            }
        }
        // Where no text was found, longest is 0 and the first test ends this before the index -1
        // is used.
        if (longest < fewest || longest < most * all || !mayStandOnPanel(text))
            return false;
        m_column.texts = {text};
        // The text can't be taken for its own heading, because leads() wants the bottom of one
        // above the middle of the other.
        const auto heading = std::find_if(m_drawing.body.begin(), m_drawing.body.end(),
                                          [&](int other) { return mayStandOnPanel(other) && leads(other, text); });
        // The heading goes first, so that the texts run from top to bottom and the long one is
        // last, which haveGrown() relies on.
        if (heading != m_drawing.body.end())
            m_column.texts.prepend(*heading);
        return true;
    }

    // Right above it, from the same left edge.
    bool leads(int heading, int text) const
    {
        constexpr double farthest = 1.5; // sizes of its letters
        // With a heading in size 20, the gap must be under 30, the left edges less than 20 apart,
        // and the heading may reach less than 20 beyond the words' right edge.
        const QRectF &line = m_drawing.letters[heading], &words = m_drawing.letters[text];
        const double size = at(heading).size();
        return line.bottom() < words.center().y() && words.top() - line.bottom() < farthest * size &&
               std::abs(line.left() - words.left()) < size && line.right() < words.right() + size;
    }

    // All at one side.
    bool findPictures()
    {
        constexpr double level = 0.3; // of the lower one's height
        const QRectF words = m_column.letters();
        bool standBeside = false;
        for (const int shape : m_drawing.outermost()) {
            const QRectF box = m_drawing.shownBox(shape);
            const bool isLeft = box.center().x() < words.center().x();
            // Against words 300 high, a picture 100 high is beside them from 30 of shared height
            // on.
            const bool isBeside = sharedHeight(box, words) >= level * std::min(box.height(), words.height());
            // Passed over are shapes with text, lines, forgotten ones, and what is neither level
            // with the words nor wholly to one side of them, such as a picture right below.
            if (at(shape).hasText() || m_drawing.isLine(shape) || m_drawing.forgotten.contains(shape) ||
                !(isBeside || (isLeft ? box.right() < words.left() : box.left() > words.right())))
                continue;
            standBeside |= isBeside;
            // Anything else at the side, or a picture at the other side, rules the panel out
            // altogether, since the panel's edge is taken from one group of pictures.
            if ((at(shape).kind != Kind::Picture && at(shape).kind != Kind::Media) ||
                (!m_pictures.isEmpty() && isLeft != m_areLeft))
                return false;
            m_areLeft = isLeft;
            m_pictures += shape;
            m_shown |= box;
        }
        // Pictures that are only further left or right, but not level with the words, are no
        // reason for a panel. True also means that m_pictures has at least one entry.
        return standBeside;
    }

    bool seeLines(const PaintedLines& seen)
    {
        for (const int text : qAsConst(m_column.texts)) {
            // m_lines and m_words get one entry for each text, in the order of m_column.texts, and
            // are read by the same index later. A text without painted lines ends the run, as its
            // height couldn't be told.
            m_lines += seen.value(idOf(at(text).node));
            QRectF words;
            for (const PaintedLine& line : qAsConst(m_lines.last()))
                words |= line.box;
            if (words.isEmpty())
                return false;
            m_words += words;
            // Marks stand left of the letters and have to be on the panel too, so the left edge
            // includes them.
            m_left = std::min(m_left, m_drawing.withMarks(text, words).left());
            m_right = std::max(m_right, words.right());
        }
        return true;
    }

    // As high as the pictures, but below the headline and its rule. Where the words stand in line with that, the panel
    // does.
    QVector<QRectF> placesBeside() const
    {
        constexpr double near = 40;           // points
        constexpr double leastMargin = 0.025; // of the page's width
        const QRectF title = headline(), &page = m_drawing.page;
        const double margin = leastMargin * page.width(), apart = gapToPictures();
        const bool isInLine = !title.isEmpty() && std::abs(title.left() - m_left) < near * m_scale;
        // Where the pictures reach the page's bottom edge, the place stops a margin above it.
        // fitLevel() then turns it down, as it no longer ends with the pictures.
        const double bottom = std::min(m_shown.bottom(), page.bottom() - margin);
        // A title lower than the middle of the first text keeps nothing free above, so only the
        // page's margin counts there.
        const double head = title.bottom() < m_words.first().center().y()
                                ? m_drawing.topOfRoomAbove(m_words.first(), title) + gap * m_scale
                                : margin;
        const double top = std::max(m_shown.top(), head);
        if (!m_areLeft) {
            // Words that stand in line with the headline get a panel that starts at the headline,
            // otherwise one that starts a padding left of them, but not beyond the margin.
            const double left = isInLine ? title.left() : std::max(margin, m_left - usualPadding * m_scale);
            return {{QPointF(left, top), QPointF(m_shown.left() - apart, bottom)}};
        }
        // The headline's edge can be used only if it lies right of the pictures. Next comes the
        // edge that other texts share with the words, and last the gap beside the pictures.
        const double left = isInLine && title.left() > m_shown.right() ? title.left()
                            : isInLineWithOthers()                     ? m_left
                                                                       : m_shown.right() + apart;
        const double end = m_drawing.margins.endFrom(title.isEmpty() ? m_left : title.left());
        QVector<QRectF> found;
        // The wider place comes first. The second one ends a padding behind the painted words, for
        // pages where something stands further right.
        for (const double right : {std::max(end, m_right), m_right + usualPadding * m_scale}) // beside the page's art
            found += QRectF(QPointF(left, top), QPointF(std::min(right, page.right() - margin), bottom));
        return found;
    }

    // That between pictures in a row, as far as the words leave it.
    double gapToPictures() const
    {
        // The page's width stands for no row at all, as no gap on the page is as wide.
        double inRow = m_drawing.page.width();
        for (const int one : m_pictures)
            for (const int other : m_pictures) {
                const QRectF box = m_drawing.shownBox(one), next = m_drawing.shownBox(other);
                if (sharedHeight(box, next) > 0 && next.left() >= box.right())
                    inRow = std::min(inRow, next.left() - box.right());
            }
        // The space between words and pictures limits the gap. In a row with 50 between its
        // pictures and words 60 away the panel keeps 50, with words 30 away it keeps 30, and it
        // keeps at least the usual gap in any case.
        const double own = m_areLeft ? m_left - m_shown.right() : m_shown.left() - m_right;
        return std::max(gap * m_scale, inRow < m_drawing.page.width() ? std::min(inRow, own) : 0);
    }

    // Texts above or below the words begin where these do.
    bool isInLineWithOthers() const
    {
        constexpr double near = 3; // points
        const QRectF words = m_column.letters();
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            const QRectF& there = m_drawing.letters[other];
            // A negative shared height means that the two are wholly above or below one another.
            return !m_column.texts.contains(other) && !m_drawing.at(other).isHidden && m_drawing.at(other).hasText() &&
                   sharedHeight(there, words) < 0 && std::abs(there.left() - m_left) < near * m_scale;
        });
    }

    // A picture or a box above or below the words that is nearly as wide as their panel.
    QRectF measureInLine(const QRectF& panel) const
    {
        constexpr double nearly = 30; // points
        const QRectF words = m_column.letters();
        for (const int other : m_drawing.outermost()) {
            const QRectF box = m_drawing.shownBox(other);
            const bool isBox = at(other).isPainted || at(other).kind == Kind::Picture;
            // Both edges have to be near. A box that shares only one of them would give the panel
            // a width that has nothing to do with its place.
            if (isBox && !m_pictures.contains(other) && sharedHeight(box, words) < 0 &&
                std::abs(box.left() - panel.left()) < nearly * m_scale &&
                std::abs(box.right() - panel.right()) < nearly * m_scale)
                return box;
        }
        return {};
    }

    // But for papers below the whole drawing.
    bool isClear(const QRectF& area) const
    {
        constexpr double around = 6; // points
        const auto isPaper = [&](int other) {
            // A paper has to hold the whole area. One that ends within it is in the way like any
            // other shape.
            return other < m_drawing.topOf(m_drawing.body.first()) && m_drawing.coveredBy(other).contains(area);
        };
        // The texts of the column are left out, since they are what goes onto the panel.
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
            if (!m_column.texts.contains(other) && m_drawing.isSeen(other) && !isPaper(other) &&
                !m_drawing.order.drawing.grounds.contains(other) &&
                grown(m_drawing.coveredBy(other), around * m_scale).intersects(area))
                return false;
        return true;
    }

    bool isFree(const QRectF& panel) const
    {
        constexpr double aside = 40; // points: a box right beside the page's lines is one frame too many
        // Only the art of the page is looked for in the wider area, and only to the left and
        // right. Shapes are tested against the panel itself.
        const QRectF around = panel.adjusted(-aside * m_scale, 0, aside * m_scale, 0) & m_drawing.page;
        // The test for validity comes first, because a place can turn out with its right edge left
        // of its left one, or its bottom above its top.
        return panel.isValid() && isClear(panel) && !m_drawing.art.isHiddenBy(around) && m_drawing.mayTakePanel(panel);
    }

    // Of a text, in letters that grow by so much.
    double heightOf(int i, double width, double by)
    {
        constexpr double nearly = 0.97; // fonts differ
        const QVector<PaintedLine>& lines = m_lines[i];
        const SlideLine& first = at(m_column.texts[i]).lines.first();
        double added = 0;
        // Each round takes the lines of one paragraph together, since words can move between these
        // but not into the next paragraph.
        for (int from = 0, to = 0; from < lines.size(); from = to) {
            double seen = 0;
            QString text;
            for (; to < lines.size() && lines[to].paragraph == lines[from].paragraph; ++to) {
                seen += lines[to].box.width();
                text += lines[to].text;
            }
            const Measure::Text& measured = m_measure.of(text, {first.face, {}, first.bold});
            const double size = by * seen / std::max(0.1, measured.width());
            const double free = nearly * (width - by * (lines[from].box.left() - m_left));
            // A paragraph painted in one line that still fits by its painted width stays one row,
            // whatever the measured font says. A paragraph that needs fewer rows than before makes
            // added negative.
            const int rows = to == from + 1 && by * seen < free ? 1 : measured.linesIn(free / size);
            added += (rows - (to - from)) * lines[from].box.height();
        }
        // The painted height already has the room between paragraphs in it, so only the rows
        // gained or lost are added before scaling.
        return by * (m_words[i].height() + added);
    }

    // Texts that overlap have no gap, not a negative one that would make the column too low.
    double between(int i) const { return i > 0 ? std::max(0.0, m_words[i].top() - m_words[i - 1].bottom()) : 0; }

    double heightIn(double width, double by)
    {
        double height = 0;
        for (int i = 0; i < m_lines.size(); ++i)
            height += heightOf(i, width, by) + by * between(i);
        return height;
    }

    // Behind letters that haven't a panel is but a patch.
    bool haveGrown() const
    {
        constexpr double visibly = 1.05;
        return m_drawing.raised[m_column.texts.last()] * m_drawing.growth >= visibly;
    }

    // They may give some of it back.
    double smallest() const
    {
        // Letters keep at least 0.85 of their size and don't fall below the one they had before
        // growing. Grown by 1.1 they may shrink to 0.91, grown by 1.25 only to 0.85 although 0.8
        // would be their former size.
        double least = 0.85;
        for (const int text : m_column.texts)
            least = std::max(least, 1 / (m_drawing.raised[text] * m_drawing.growth));
        return least;
    }

    // The panel ends where the pictures do. Where a headline keeps it from beginning there too, the words fill it.
    bool fitLevel(const QRectF& place)
    {
        constexpr double step = 0.02, full = 0.98;
        // Where the headline pushes the top down, 0.8 of the inner height has to be filled,
        // elsewhere half of it is enough.
        const double leastFull = place.top() > m_shown.top() + 1 ? 0.8 : 0.5;
        const QRectF inner = grown(place, -m_padding);
        if (place.bottom() < m_shown.bottom() - 1 || !isFree(place))
            return false;
        m_panel = place;
        // The small allowance keeps rounding in the repeated subtraction from skipping the last
        // step.
        for (m_by = 1; m_by >= smallest() - 0.001; m_by -= step)
            if (const double height = heightIn(inner.width(), m_by); height <= full * inner.height())
                return height > leastFull * inner.height();
        return false;
    }

    // It is as high as the words need, and ends below the pictures only where nothing else stands there. Pictures that
    // come from the page's edge are in line with nothing; beside others it begins where they do.
    bool fitWords(const QRectF& place)
    {
        // Pictures that start at the page's top edge are excepted. Beside others, a place that
        // starts more than a point lower is turned down.
        if (m_shown.top() > m_drawing.page.top() + 1 && place.top() > m_shown.top() + 1)
            return false;
        constexpr double step = 0.03, spare = 1.03;
        constexpr double foot = 0.95; // of the page
        for (m_by = 1; m_by >= smallest() - 0.001; m_by -= step) {
            m_panel = place;
            // The height follows from the words at this size, with a little to spare and the
            // padding above and below. The height of the given place is not used.
            m_panel.setHeight(spare * heightIn(place.width() - 2 * m_padding, m_by) + 2 * m_padding);
            // The foot of the page stays free, and a panel that ends below the pictures is allowed
            // only if the room under them is empty as well.
            if (m_panel.bottom() < foot * m_drawing.page.height() && isFree(m_panel) &&
                (m_panel.bottom() <= m_shown.bottom() + 1 || isClear(belowPictures())))
                return true;
        }
        return false;
    }

    QRectF belowPictures() const
    {
        // One point more than isClear() adds around each shape, or the pictures themselves would
        // stand in the way.
        constexpr double clear = 7; // points, of the pictures themselves
        return {QPointF(m_shown.left(), m_shown.bottom() + clear * m_scale),
                QPointF(m_shown.right(), std::max(m_panel.bottom(), m_shown.bottom() + (clear + 1) * m_scale))};
    }

    // It ends with the panel, where it loses little by that.
    void levelPhoto()
    {
        const int picture = m_pictures.first();
        QRectF frame = m_drawing.boxes[picture];
        frame.setBottom(m_panel.bottom());
        PhotoCrop photo(m_drawing, picture);
        // Only a single picture is made longer, and only where the panel ends below it. A share of
        // 0 means that the photo can't take this frame, and it stays as it was.
        if (m_pictures.size() == 1 && m_panel.bottom() > m_shown.bottom() + 1 && photo.shareKept(frame.size()) > 0)
            photo.fill(frame);
    }

    bool set()
    {
        levelPhoto();
        const QString quiet = m_drawing.quietLook(m_column.texts, m_panel);
        // The quiet look is preferred. The strong one takes over where none is offered.
        m_drawing.addCard(m_panel, quiet.isEmpty() ? m_drawing.strongLook(m_column.texts, m_panel) : quiet);
        // The ground is asked for after the card is in place, since the words will be read on
        // that.
        const QColor ground = m_drawing.order.inks.groundOf(m_panel);
        const QRectF inner = grown(m_panel, -m_padding);
        const bool isAlone = m_column.texts.size() == 1;
        // What the words leave free is halved, so 240 of words in 300 start 30 down. Words that
        // are too high start at the top edge.
        double top = inner.top() + std::max(0.0, inner.height() - heightIn(inner.width(), m_by)) / 2;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            const int text = m_column.texts[i];
            top += m_by * between(i);
            // A text that stands alone gets the whole inner area and is centred in it by its
            // frame. With a heading, each text gets just its own height, one below the other.
            const QRectF place =
                isAlone ? inner : QRectF(inner.left(), top, inner.width(), heightOf(i, inner.width(), m_by));
            // m_by scales what the letters have grown already, so raised is read here before the
            // call puts the product in its place.
            m_column.set(text, place, m_by * m_drawing.raised[text], isAlone);
            m_heights[idOf(at(text).node)] = place.height() + (isAlone ? m_padding / 2 : 2);
            m_drawing.keepReadable(text, ground);
            top = place.bottom();
        }
        return true;
    }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    Measure m_measure;
    ColumnOfTexts m_column;
    QVector<QVector<PaintedLine>> m_lines; // of each text
    QVector<QRectF> m_words;               // where they stand
    // They start the wrong way round, so that the first text sets both.
    double m_left = 1e9, m_right = 0;      // of them all, with their marks
    QVector<int> m_pictures;
    QRectF m_shown;
    bool m_areLeft = false;
    // What the last trial came to. Other trials overwrite them, and they mean something only after
    // one has returned true.
    QRectF m_panel;
    double m_padding = 0, m_by = 1;
};

} // namespace

// False means that no panel was set. The lines may have been asked for on the way.
bool Drawing::putWordsOnPanel(Heights& heights)
{
    return WordsPanel(*this, heights).run();
}
