// What the slides of a presentation were made from, as pages and requests for new designs want to know it. Numbers of
// slides count from 1.
#pragma once

#include <QStringList>
#include <QVariantList>
#include <QVector>

class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// One map for each slide; empty where some shape comes from no template, and while the beautify operations are not
// there. Positions count from 0; those beyond the last slide are left out.
QVariantList collectSlidesTemplateInfo(_Presentation* presentation);
QVariantList collectSlidesTemplateInfoAt(_Presentation* presentation, const QVector<int>& positions);

// Of the diagram that the slide's first item belongs to; empty without one.
QString firstGroupedUnitTemplateIndex(_Slide* slide);
// The same of other slides, so that a new diagram looks different: up to three from the first slide on, and up to three
// from behind the given one.
QStringList collectSlideVariants(_Presentation* presentation, int number);

// Of all other slides that come from templates, the nearest first. See slideTemplateInfo().
QVariantList collectNeighbourSlideTemplateInfo(_Slide* slide);

// Of the active presentation. Empty, or false, without such a slide.
bool hasOnlineDiagramInfo(int number);    // the slide has a diagram
QStringList getCurrentSlideThemeColors(); // see themeColorNames()
QString currentSlideTagText(const QString& name);

} // namespace BEAUTIFYDOCUMENT
