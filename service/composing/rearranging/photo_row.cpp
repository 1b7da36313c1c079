/*
 * Collects photos that stand level, with the captions below them, and works out frames for them in
 * a new place. among() builds the row or refuses it; framesIn() then only proposes frames,
 * insetCaptions() may narrow the captions in them, and set() finally writes them into the drawing.
 * All photos of a row share one height, so their widths follow from their forms (width by height),
 * and the captions take their height from the same place.
 */
#include "service/composing/rearranging/photo_row.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <numeric>

// In points, on a slide of the usual size.
static constexpr double between = 8, apart = 14, aboveCaption = 5;

// The figures are sorted from left to right, and the parts keep that order. Texts wait until all
// photos are known, since a caption may begin further left than its photo. One figure that does
// not fit makes the whole result null, as does one that enters later.
std::unique_ptr<PhotoRow> PhotoRow::among(Drawing& drawing, const QVector<int>& figures)
{
    constexpr double farthest = 0.05; // of the page's height
    std::unique_ptr<PhotoRow> row(new PhotoRow(drawing));
    QVector<int> photos = figures, texts;
    std::sort(photos.begin(), photos.end(),
              [&](int a, int b) { return drawing.shownBox(a).left() < drawing.shownBox(b).left(); });
    for (const int figure : qAsConst(photos)) {
        if (drawing.isPlainText(figure)) {
            texts += figure;
            continue;
        }
        const PhotoCrop photo(drawing, figure);
        if (!photo.hasEdges() || drawing.entering.contains(idOf(drawing.at(figure).node)))
            return {};
        row->m_parts.push_back({photo, drawing.shownBox(figure), ColumnOfTexts(drawing)});
    }
    for (const int text : qAsConst(texts)) {
        const QRectF& words = drawing.letters[text];
        // A caption has its middle below the photo and between its sides, and begins less than 5 %
        // of the page's height under it, which is 27 points on a page of 540. A second text under
        // the same photo refuses the row.
        const auto owner = std::find_if(row->m_parts.begin(), row->m_parts.end(), [&](const Part& one) {
            return one.was.left() < words.center().x() && words.center().x() < one.was.right() &&
                   words.center().y() > one.was.bottom() &&
                   words.top() - one.was.bottom() < farthest * drawing.page.height();
        });
        if (owner == row->m_parts.end() || !owner->caption.texts.isEmpty() ||
            drawing.entering.contains(idOf(drawing.at(text).node)))
            return {};
        owner->caption.texts += text;
    }
    // An empty row is refused here, so the other methods can rely on m_parts.front() and on
    // forms() not being zero.
    return row->isRow() ? std::move(row) : nullptr;
}

bool PhotoRow::isRow() const
{
    constexpr double level = 0.04; // of the page's height
    for (const Part& one : m_parts)
        if (std::abs(one.was.top() - m_parts.front().was.top()) > level * m_drawing.page.height() ||
            std::abs(one.was.bottom() - m_parts.front().was.bottom()) > level * m_drawing.page.height())
            return false;
    return !m_parts.empty();
}

QVector<int> PhotoRow::captions() const
{
    QVector<int> all;
    for (const Part& one : m_parts)
        all += one.caption.texts;
    return all;
}

// Small ones become readable.
double PhotoRow::raisedCaptions() const
{
    constexpr double good = 15, most = 1.3; // points
    double largest = 0;
    for (const int text : captions())
        largest = std::max(largest, m_drawing.at(text).size());
    // Captions of 12 points at scale 1 grow by 15 / 12 = 1.25; those of 11 would need 1.36 and
    // stop at 1.3. Larger ones than 15 never shrink. The largest decides, so that all grow alike.
    return largest <= 0 || m_drawing.order.caution >= raisesNone
               ? 1
               : std::clamp(good * m_drawing.scale / largest, 1.0, most);
}

double PhotoRow::gaps() const
{
    return between * m_drawing.scale * double(m_parts.size() - 1);
}

double PhotoRow::forms() const
{
    return std::accumulate(m_parts.begin(), m_parts.end(), 0.0,
                           [](double sum, const Part& one) { return sum + formOf(one); });
}

double PhotoRow::widthOf(const Part& part, double all) const
{
    // With photos of 300 by 200 and 200 by 200, the forms are 1.5 and 1. A place 508 wide at scale
    // 1 leaves 500 after the gap, so they get 300 and 200, and both are 200 high.
    return (all - gaps()) * formOf(part) / forms();
}

double PhotoRow::heightBelow(double width)
{
    // The highest caption counts for the whole row, since the photos have to end on one line.
    // Without captions the gap above them falls away, too.
    double highest = 0;
    for (Part& one : m_parts)
        highest = std::max(highest, one.caption.heightIn(widthOf(one, width), raisedCaptions()));
    return highest > 0 ? highest + aboveCaption * m_drawing.scale : 0;
}

double PhotoRow::heightIn(double width)
{
    return (width - gaps()) / forms() + heightBelow(width);
}

double PhotoRow::widthIn(double height)
{
    // How high captions get depends on the width, which is what is sought. So they are measured at
    // the width that the row would have without them, and the photos get the height that is left.
    const double width = forms() * height + gaps();
    return forms() * (height - heightBelow(width)) + gaps();
}

double PhotoRow::gapBeside() const
{
    return m_isApart ? apart * m_drawing.scale : isSingle() ? 0 : between * m_drawing.scale;
}

bool PhotoRow::meltsInto(const QColor& panel, bool isPanelLeft) const
{
    constexpr double inside = 1, deep = 4; // points
    const QRectF& photo = m_parts.front().was;
    // A narrow strip just inside the side that would touch the panel. It is read from the picture
    // of the slide as the user had it, so it lies where the photo was, not where it goes.
    QRectF edge(0, photo.top(), deep * m_drawing.scale, photo.height());
    const double away = inside * m_drawing.scale;
    edge.moveLeft(isPanelLeft ? photo.left() + away : photo.right() - away - edge.width());
    const QColor shown =
        shownAround(edge.adjusted(0, away, 0, -away), m_drawing.order.users.picture, m_drawing.page.size());
    return isSingle() && shown.isValid() && areNear(shown, panel);
}

PhotoRow::Frames PhotoRow::framesIn(const QRectF& place)
{
    Frames frames;
    frames.raised = raisedCaptions();
    const double below = heightBelow(place.width());
    double area = 0, now = 0;
    QRectF box(place.topLeft(), QSizeF(0, place.height() - below));
    for (Part& one : m_parts) {
        box.setWidth(widthOf(one, place.width()));
        // Captions can use up the whole height. Such a box is not valid and counts as nothing
        // kept, before shareKept() would divide by its height.
        const double kept = box.isValid() ? one.photo.shareKept(box.size()) : 0;
        // A single photo may be cropped as far as shareKept() allows. Photos in a row have to stay
        // whole but for 1 %. The frames returned are empty then, and must not be given to set().
        if (kept <= (isSingle() ? 0 : wholePhoto))
            return {};
        frames.kept = std::min(frames.kept, kept);
        frames.photos += box;
        frames.captions += QRectF(box.left(), box.bottom() + aboveCaption * m_drawing.scale, box.width(),
                                  one.caption.heightIn(box.width(), frames.raised));
        area += areaOf(one.was);
        now += areaOf(box);
        box.moveLeft(box.right() + between * m_drawing.scale);
    }
    // The root turns areas into lengths: photos that cover 1.44 times their former area are 1.2
    // times as large.
    frames.scale = std::sqrt(now / area);
    return frames;
}

void PhotoRow::insetCaptions(Frames& frames, double by)
{
    for (size_t i = 0; i < m_parts.size(); ++i) {
        QRectF& caption = frames.captions[int(i)];
        const QRectF inner = caption.adjusted(by, 0, -by, 0);
        // Narrower lines may break once more. Then the caption keeps its full width, as its height
        // was already taken from the photos.
        if (m_parts[i].caption.heightIn(inner.width(), frames.raised) <= caption.height())
            caption = inner;
    }
}

void PhotoRow::set(const Frames& frames, Heights& heights)
{
    for (size_t i = 0; i < m_parts.size(); ++i) {
        m_parts[i].photo.fill(frames.photos[int(i)]);
        for (const int text : qAsConst(m_parts[i].caption.texts)) {
            const QRectF& place = frames.captions[int(i)];
            m_parts[i].caption.set(text, place, frames.raised, false);
            heights[idOf(m_drawing.at(text).node)] = place.height() + 2;
        }
    }
}
