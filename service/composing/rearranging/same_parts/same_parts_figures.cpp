/*
 * Works out how far the pictures of like parts grow to fill a common cell, and which ground could
 * serve as paper below them. The cell takes the largest width and the largest height among the
 * figures. Once paperOf finds a ground, edges of pictures no longer matter to growthToCells.
 */
#include "service/composing/rearranging/same_parts/same_parts_figures.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/workpiece/subject.h"

QVector<double> growthToCells(const Drawing& drawing, const QVector<SameParts::Part>& parts, bool isAbove)
{
    constexpr double most = 2.2; // else they are blurred
    QVector<double> growth(parts.size(), 1);
    QVector<QRectF> figures;
    QSizeF cell;
    bool haveEdges = false, areSingle = true;
    for (const SameParts::Part& part : parts) {
        figures += part.figure;
        cell = cell.expandedTo(part.figure.size());
        areSingle &= part.pictures == 1 && part.figures.size() == 1;
    }
    if (parts.first().panel >= 0 || parts.first().pictures == 0 || !areUneven(figures))
        return growth;
    // An empty result is a refusal, while ones mean that nothing has to grow.
    if (!areSingle)
        return {};
    for (const SameParts::Part& part : parts)
        haveEdges |= !drawing.order.subjectOf(drawing.at(part.figures.first())).isSeeThrough;
    haveEdges &= !paperOf(drawing, parts).isValid();
    for (int i = 0; i < parts.size(); ++i) {
        const QSizeF own = figures[i].size();
        const double byHeight = cell.height() / own.height(), byWidth = cell.width() / own.width();
        // In a cell of 200 by 150, a figure of 200 by 100 with edges grows by 1.5 above its text,
        // to 300 by 150; without edges its width holds it at 1.
        growth[i] = std::min(most, haveEdges && isAbove ? byHeight : std::min(byHeight, byWidth));
        figures[i].setSize(own * growth[i]);
    }
    return haveEdges && isAbove && areUneven(figures) ? QVector<double>() : growth;
}

QColor paperOf(const Drawing& drawing, const QVector<SameParts::Part>& parts)
{
    for (const SameParts::Part& part : parts)
        for (const int figure : part.figures) {
            const Subject subject = drawing.order.subjectOf(drawing.at(figure));
            const QColor& ground = subject.edges.ground;
            if (!subject.isSeeThrough && ground.isValid() && ground.alpha() == 255 && drawing.melts(figure))
                return ground;
        }
    return {};
}
