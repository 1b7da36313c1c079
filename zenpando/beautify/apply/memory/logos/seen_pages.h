// What a slide, its layout and its master show together.
#pragma once

#include "host/document/slide.h"
#include "host/drawing/fill.h"

#include <QRectF>

#include <vector>

namespace drawing
{
class AbstractShape;
}

namespace seen_pages
{

// The slide itself, its layout and its master, as far as they are shown.
template<class Visit>
void forEachPage(_Slide& slide, Visit visit)
{
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        visit(*page);
}

// In the colours that it had first.
QByteArray pictureOf(const drawing::AbstractShape& shape);
drawing::Fill groundOf(_Slide& slide);
drawing::PictureAtomPtr groundPictureOf(_Slide& slide);

enum class Pages { All, Behind };
bool isShownOn(_Slide& slide, const QByteArray& picture, Pages pages = Pages::All);
bool saysOn(_Slide& slide, const QString& words, Pages pages = Pages::All);

QString wordsOf(const drawing::AbstractShape& shape);
// Line by line: the boxes of words are often wider.
std::vector<QRectF> linesOf(drawing::AbstractShape& shape);

} // namespace seen_pages
