#include "zenpando/beautify/apply/memory/grounds/ground_sets.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"

#include "host/document/slide.h"

#include <QCache>

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

using Edge = std::vector<QRgb>;

const Edge& edgeOf(const drawing::PictureAtom& picture)
{
    constexpr int mostKnown = 64;
    static QCache<QByteArray, Edge> known(mostKnown); // each slide asks for those of all others
    if (const Edge* edge = known.object(picture.digest()))
        return *edge;
    constexpr QSize size(96, 54); // a sheet may leave little of what it lies on
    const QImage small = picture.image().toImage(size).convertToFormat(QImage::Format_RGB32);
    auto* edge = new Edge;
    for (int x = 0; x < small.width(); ++x)
        for (const int y : {0, small.height() - 1})
            edge->push_back(small.pixel(x, y));
    for (int y = 1; y < small.height() - 1; ++y)
        for (const int x : {0, small.width() - 1})
            edge->push_back(small.pixel(x, y));
    known.insert(picture.digest(), edge);
    return *edge;
}

bool isWhite(QRgb pixel)
{
    constexpr int white = 235; // of 255
    return std::min({qRed(pixel), qGreen(pixel), qBlue(pixel)}) > white;
}

// White margins are nobody's.
bool areOfOneSet(const drawing::PictureAtom& one, const drawing::PictureAtom& other)
{
    constexpr int near = 30; // of 255
    constexpr double most = 0.7;
    const Edge edge = edgeOf(one), otherEdge = edgeOf(other);
    int alike = 0;
    for (size_t i = 0; i < std::min(edge.size(), otherEdge.size()); ++i)
        alike += !isWhite(edge[i]) && differenceBetween(edge[i], otherEdge[i]) <= near;
    return alike > most * double(edge.size());
}

} // namespace

bool haveGroundOfOneSet(_Slide& one, _Slide& other)
{
    const drawing::PictureAtomPtr picture = page_shares::groundPictureOf(one);
    const drawing::PictureAtomPtr otherPicture = page_shares::groundPictureOf(other);
    if (!picture || !otherPicture || picture->digest() == otherPicture->digest())
        return picture && otherPicture;
    return one.followMasterBackground() == TriTrue && other.followMasterBackground() == TriTrue &&
           areOfOneSet(*picture, *otherPicture);
}
