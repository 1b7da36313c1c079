/*
 * Lays a field of colour over the plain upper part of a section title page and sets its one or two
 * texts there. fillAboveArt checks the collected texts, asks fieldAboveArt for the place, lets
 * fitsInto look for sizes and gives the result to paint. m_subtitle links these steps: above 0 it
 * marks the later lines of the title as a subtitle, for which straightenLines then writes a size
 * of their own, so it has to be set before sizes are tried.
 */
#include "service/composing/tidying/covers/coversetter.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

// Greys have equal channels and count as no colour. A page of 1000 by 500 pixels needs more than
// 1000 coloured ones.
static bool hasColouredArt(const QImage& bare)
{
    constexpr double least = 0.002; // of the page
    constexpr int coloured = 16;    // of 255
    int found = 0;
    for (int y = 0; y < bare.height(); ++y)
        for (int x = 0; x < bare.width(); ++x) {
            const QRgb one = bare.pixel(x, y);
            found += std::max({qRed(one), qGreen(one), qBlue(one)}) - std::min({qRed(one), qGreen(one), qBlue(one)}) >
                     coloured;
        }
    return found > least * bare.width() * bare.height();
}

// The full colour from the top of the page down to where its art begins; null where the page is no plain light one.
QRectF CoverSetter::fieldAboveArt() const
{
    constexpr double white = 1.1; // contrast
    constexpr double least = 0.6; // of the page's height
    constexpr double fine = 1.06; // contrast; such patterns would be cut, too
    const QColor ground = m_drawing.order.inks.groundOf({0, 0, m_page.width(), least * m_page.height()});
    if (contrast(ground, Qt::white) > white || !hasColouredArt(m_drawing.bare))
        return {}; // then no colour is the deck's
    const double step = m_scale;
    double bottom = 0;
    // Each strip spans the whole width, so art at either side ends the field as well. Where even
    // the first strip is uneven, bottom stays 0, the height below turns negative and the field
    // comes out null.
    while (bottom + step <= m_page.height() && m_drawing.isEvenIn({0, bottom, m_page.width(), step}, ground, fine))
        bottom += step;
    const QRectF field(0, 0, m_page.width(), bottom - 2 * m_scale);
    return field.height() > least * m_page.height() ? field : QRectF();
}

// One or two short texts of a section, and nothing else. Commands and code are none.
bool CoverSetter::fillAboveArt()
{
    constexpr int longest = 90; // in Latin letters
    constexpr double highest = 0.75, leastOfSubtitle = 0.9;
    int length = 0;
    for (const Words& words : qAsConst(m_words)) {
        const QVector<SlideLine>& lines = at(words.shape).lines;
        length += ::widthOf(at(words.shape).text());
        if (std::any_of(lines.begin(), lines.end(), [](auto& line) { return isMonospaced(line.face); }))
            return false;
    }
    if (m_drawing.order.drawing.type != "sectionTitle" || m_words.size() > 2 || length > longest ||
        !m_badge.isEmpty() || !m_kept.isEmpty() || !m_rules.isEmpty())
        return false;
    const QRectF field = fieldAboveArt();
    if (field.isEmpty())
        return false;
    const auto [align, words] = std::pair(m_align, m_words);
    m_align = "l";
    m_isField = true;
    if (hasSubtitleInTitle()) {
        m_subtitle = 1;
        // Tries 1, 0.95 and about 0.9 at most. If a line still breaks then, smaller letters have
        // gained nothing and the full size returns.
        while (m_subtitle > leastOfSubtitle && breaksSubtitle(columnIn(field).width()))
            m_subtitle -= 0.05;
        if (breaksSubtitle(columnIn(field).width()))
            m_subtitle = 1;
    }
    if (fitsInto(field, highest * field.height()) && paint({field, int(m_words.size()), 1, m_words}))
        return true;
    m_subtitle = 0;
    m_isField = false;
    std::tie(m_align, m_words, m_margin) = std::tuple(align, words, 1);
    return false;
}

bool CoverSetter::fitsInto(const QRectF& box, double height)
{
    // Margins go 1, 0.9 and so on to about 0.5; the bound of 0.45 keeps rounding from dropping the
    // last. m_margin stays at the first value that fits.
    for (m_margin = 1; m_margin > 0.45; m_margin -= 0.1) {
        const double width = columnIn(box).width();
        const auto isBroken = [&](const Words& words) { return rowsIn(words, width, words.by) > words.rows; };
        if (setSizes(width) && heightOf(0, m_words.size()) <= height &&
            std::none_of(m_words.begin(), m_words.end(), isBroken))
            return true;
    }
    return false;
}

// Its first line is a title by itself: the others are smaller, or were set in with blanks.
bool CoverSetter::hasSubtitleInTitle() const
{
    constexpr double smaller = 0.95;
    const QVector<SlideLine>& lines = at(m_words[m_title].shape).lines;
    if (lines.size() < 2)
        return false;
    const SlideLine &first = lines[0], &second = lines[1];
    // After a first line of 40, a second of 36 is below 38 and counts as a subtitle; one of 39
    // needs a leading blank as well. Widths are taken without surplus blanks, so indenting makes
    // no line wider.
    return ::widthOf(first.text.simplified()) <= ::widthOf(second.text.simplified()) && second.size <= first.size &&
           (second.size < smaller * first.size || second.text.front().isSpace());
}

bool CoverSetter::isSubtitle(const Words& words, const SlideLine& line) const
{
    // Compares addresses, so line has to be a reference into the shape's own lines; a copy of the
    // first would pass for a subtitle.
    return m_subtitle > 0 && isTitle(words) && &line != &at(words.shape).lines.first();
}

bool CoverSetter::breaksSubtitle(double width)
{
    const Words& title = m_words[m_title];
    const QVector<SlideLine>& lines = at(title.shape).lines;
    return std::any_of(lines.begin() + 1, lines.end(), [&](const SlideLine& line) {
        return measured(title, line).linesIn(width / sizeOf(title, line, 1)) > 1;
    });
}

// Blanks and tabs only moved words to where they looked well.
void CoverSetter::straightenLines(const Words& title) const
{
    static const QRegularExpression blanks("\\s{2,}|\\t");
    const Inheritance inherited(m_drawing.slide, at(title.shape).node);
    bool isFirst = true;
    for (const pugi::xml_node paragraph : textBodyOf(at(title.shape).node).children("a:p")) {
        bool begins = true;
        for (const pugi::xml_node run : runsOf(paragraph)) {
            if (is(run, "a:br")) {
                isFirst = false;
                begins = true;
                continue;
            }
            QString words = textOfRun(run).replace(blanks, " ");
            while (begins && !words.isEmpty() && words.front().isSpace())
                words.remove(0, 1);
            // Stays true over runs that came out empty, so blanks spread over several runs at the
            // start of a line all go.
            begins &= words.isEmpty();
            run.child("a:t").text().set(words.toUtf8().constData());
            if (isFirst || m_subtitle == 0)
                continue;
            // Sizes are in hundredths of a point. With 2400, m_subtitle 0.9 and title.by 1.5 this
            // writes 1440; times 1.5 that is 2160, which is 0.9 of the former size.
            const double size = inherited.ofRun(run, "sz").as_double(1800) * m_subtitle / title.by;
            set(lettersOf(run), "sz", std::lround(size));
            set(lettersOf(run), "b", 0);
        }
        // A paragraph with no words does not use up the first line.
        isFirst &= begins;
    }
}
