/*
 * Gathers short texts that the layout and master show near the top or bottom edge, with their size
 * and edge. Shapes pass a row of tests, and the whole result is dropped if too many remain.
 */
#include "service/composing/setting/runninglines.h"

#include "service/composing/setting/shapes_behind.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

constexpr double edgeZone = 0.16; // share of the height
constexpr int longest = 90;       // letters
constexpr int mostLines = 2;      // more are a template's own words

QString wordsOf(const pugi::xml_node& shape)
{
    QStringList words;
    for (const pugi::xml_node run : descendants(textBodyOf(shape), "a:r"))
        words += textOfRun(run);
    return words.join(QString()).simplified();
}

} // namespace

QVector<RunningLine> linesBehind(const SlideFile& slide)
{
    constexpr double usualSize = 12;
    QVector<RunningLine> lines;
    forEachBehind(slide, [&](const pugi::xml_node& shape, const QString&) {
        const double middle = boxOf(shape).center().y() / slide.size().height();
        const QString text = wordsOf(shape);
        const bool isAtEdge = middle < edgeZone || middle > 1 - edgeZone;
        // Placeholders, hidden or turned shapes, long texts, texts without a letter, and fields
        // such as slide numbers are left out.
        if (placeholderOf(shape) || identityOf(shape).attribute("hidden").as_bool() || !isAtEdge ||
            frameOf(shape).attribute("rot").as_int() != 0 || text.size() > longest ||
            std::none_of(text.begin(), text.end(), [](QChar one) { return one.isLetter(); }) ||
            !descendants(textBodyOf(shape), "a:fld").empty())
            return;
        const std::vector<pugi::xml_node> letters = descendants(textBodyOf(shape), "a:rPr");
        // Sizes are in hundredths of a point, so 1400 gives 14. The first properties speak for the
        // whole shape; without a size there, 12 is taken.
        const double size = letters.empty() ? 0 : letters.front().attribute("sz").as_double() / 100;
        lines += RunningLine{text, size > 0 ? size : usualSize, middle < 0.5};
    });
    return lines.size() <= mostLines ? lines : QVector<RunningLine>();
}
