/*
 * Lists the ways to divide a slide between a panel for the words and a place for the figures. Each
 * method tries a row of widths or heights with several paddings and returns the `Split` candidates
 * that pass its checks; an empty list means that this way is not open. Where a panel shall reach
 * the page's edges, `SplitGround` says how far it can go; blocks are laid into the free room
 * instead. `besideFullPhotos` builds on `atSide`, and `inPhotoBlock` on `inBlock`. `innerOf` then
 * gives the room for words within a panel.
 */
#include "service/composing/rearranging/split/split_places.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

// What stands beside a panel with the headline is as far from this as from the page's edge: by the deck's margin,
// or by less.
QVector<Split> SplitPlaces::atSide(const SplitGround& ground, const QRectF& room, bool isLeft, bool keepsMargin)
{
    const double between = gap * m_scale;
    const QRectF sheet = isOnSheet() ? grown(m_drawing.sheet, -between) : m_drawing.sheet;
    // Figures that already touch the far edge keep touching it, so no margin is left there.
    const bool bleeds = isLeft ? m_shown.right() > sheet.right() - 1 : m_shown.left() < sheet.left() + 1;
    const double outside = bleeds ? 0 : between;
    QVector<Split> found;
    // 21 widths from 24% to 64% of the sheet, each with three paddings.
    for (int step = 0; step < 63; ++step) {
        const double width = (0.24 + 0.02 * (step / 3)) * sheet.width();
        Split tried;
        tried.padding = paddings[step % 3] * m_scale;
        const QRectF part(isLeft ? sheet.left() : sheet.right() - width, room.top(), width, room.height());
        // With a headline of its own above, the panel may not go higher than the room; otherwise
        // it may go to the page's top.
        tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top());
        // This also drops the empty panel of a refusal, as its bottom is 0.
        if (!reachesFoot(tried.panel))
            continue;
        // Has to come before the place is worked out: a panel that takes in the title begins at 0,
        // and the figures may then start higher too.
        takeInTitle(tried, ground);
        tried.place = {
            QPointF(isLeft ? tried.panel.right() + between : sheet.left() + outside,
                    std::min(room.top(), tried.panel.top() + between)),
            QPointF(isLeft ? sheet.right() - outside : tried.panel.left() - between,
                    std::min(sheet.bottom() - between, std::max(room.bottom(), tried.panel.bottom() - between)))};
        const QRectF inLine = m_drawing.inLineWithHeadline(tried.place, m_shown);
        if (tried.below <= 0 || bleeds)
            tried.place = inLine;
        else if (keepsMargin)
            tried.place = isLeft ? inLine.adjusted(sheet.right() - inLine.right() - outside, 0, 0, 0)
                                 : inLine.adjusted(0, 0, sheet.left() + outside - inLine.left(), 0);
        withinGround(tried, ground, room);
        found += tried;
    }
    return found;
}

// Or the line of footers. What ends above something else looks cut off.
bool SplitPlaces::reachesFoot(const QRectF& panel) const
{
    constexpr double foot = 0.865; // of the page
    // On a sheet 540 high that starts at 0, a panel has to end below 467.
    return panel.bottom() > m_drawing.sheet.top() + foot * m_drawing.sheet.height();
}

// Wide pictures leave more room above or below them.
QVector<Split> SplitPlaces::across(const SplitGround& ground, const QRectF& room)
{
    const QRectF page = m_drawing.page;
    // Within 2% of the page's width counts as reaching the edge.
    const auto reaches = [&](double edge, double shown) { return std::abs(edge - shown) < 0.02 * page.width(); };
    const bool bleeds = reaches(page.left(), m_shown.left()) && reaches(page.right(), m_shown.right());
    const double between = gap * m_scale, beside = bleeds ? 0 : between;
    const bool isAbove = m_words.center().y() < m_shown.center().y();
    QVector<Split> found;
    // 15 heights from 8% to 43% of the room, each with two paddings.
    for (int step = 0; step < 30; ++step) {
        const double height = (0.08 + 0.025 * (step / 2)) * room.height();
        Split tried;
        tried.form = Form::Across;
        tried.padding = (step % 2 == 0 ? leastPadding : thinPadding) * m_scale;
        const QRectF part(0, isAbove ? room.top() : room.bottom() - height, page.width(), height);
        // The panel grows just away from the figures. Its other side stays at the height tried, or
        // it would take their room.
        tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top(), isAbove, !isAbove);
        if (tried.panel.isEmpty())
            continue;
        tried.place =
            QRectF(QPointF(beside, isAbove ? tried.panel.bottom() + between : room.top()),
                   QPointF(page.right() - beside, isAbove ? page.bottom() - between : tried.panel.top() - between));
        // Pictures from edge to edge stay so; lining them up with the headline would pull them in.
        if (!bleeds)
            tried.place = m_drawing.inLineWithHeadline(tried.place, m_shown);
        withinGround(tried, ground, room);
        found += tried;
    }
    return found;
}

// Figures that are large already stay so, and at most move away from the words, up to the deck's margin.
QVector<Split> SplitPlaces::besideKept(const SplitGround& ground, const QRectF& room, bool isLeft)
{
    const QRectF page = m_drawing.page;
    const double between = gap * m_scale;
    const QRectF within = m_drawing.inLineWithHeadline(grown(page, -between / 2), m_shown);
    // How far the figures can move outwards; it is negative when they already stand beyond that
    // line, and counts as 0 then.
    const double free = isLeft ? within.right() - m_shown.right() : m_shown.left() - within.left();
    QVector<Split> found;
    constexpr double large = 0.12; // of the page
    const double area = std::accumulate(m_figures.begin(), m_figures.end(), 0.0, [&](double sum, int figure) {
        return sum + areaOf(m_drawing.shownBox(figure));
    });
    // Pictures below 12% of the page are not large enough to be kept; figures of other kinds are
    // not held to that.
    if (!standBeside() || isOnSheet() || (m_arePictures && area < large * areaOf(page)))
        return found;
    const bool isFlush = m_arePictures && fillsSide(isLeft);
    for (int step = 0; step < 27; ++step) {
        // `step` holds three choices at once: the move is none, half or all of what is free, the
        // gap is 4, 5 or 6 fifths of the usual, and the padding is one of three. Step 14 moves by
        // half, with the usual gap and the third padding.
        const double away = std::max(0.0, free) * (step / 9) / 2,
                     clear = isFlush ? 0 : between * (4 + step / 3 % 3) / 5;
        Split tried;
        tried.keeps = true;
        tried.padding = paddings[step % 3] * m_scale;
        tried.place = m_shown.translated(isLeft ? away : -away, 0);
        QRectF part(0, room.top(), page.width(), room.height());
        if (isLeft)
            part.setRight(tried.place.left() - clear);
        else
            part.setLeft(tried.place.right() + clear);
        // The figures' present place needs no check; a new one has to be free. The part is not
        // valid when they leave no room at that side.
        if (!part.isValid() || (away > 0 && !ground.isFree(tried.place)))
            continue;
        tried.panel =
            isFlush ? belowHeadlineIn(part, ground) : ground.panelFrom(part, m_headline.isNull() ? 0 : room.top());
        // One unit of overlap is let pass, since panels are rounded outwards to whole pixels.
        if (tried.panel.isEmpty() || tried.panel.intersects(grown(tried.place, -1)) || !reachesFoot(tried.panel))
            continue;
        takeInTitle(tried, ground);
        tried.isWhole = isFlush;
        found += tried;
    }
    return found;
}

// On a bare page, which it takes down to the foot; `takeInTitle` adds the rest.
QRectF SplitPlaces::belowHeadlineIn(QRectF part, const SplitGround& ground) const
{
    const Passages& title = m_drawing.order.drawing.title;
    const QRectF words = title.isEmpty() ? QRectF() : lettersOf(title.first().parts.first().shape);
    part.setTop(words.bottom());
    part.setBottom(m_drawing.page.bottom());
    // Looks at the page down to its foot and not just at the panel's part, so anything besides the
    // title rules this out.
    return !title.isEmpty() && ground.isBareAbove(part.bottom(), words) ? part : QRectF();
}

// Up to the page's edges: a panel beside them joins them there.
bool SplitPlaces::fillsSide(bool isLeft) const
{
    // Grown by 1, so that pictures that end a hair within the page still count as reaching its
    // edges.
    const QRectF shown = grown(m_shown, 1), &page = m_drawing.page;
    return shown.top() < page.top() && shown.bottom() > page.bottom() &&
           (isLeft ? shown.right() > page.right() : shown.left() < page.left());
}

// The deck's art takes the edges: pictures and a panel of their height make one block.
QVector<Split> SplitPlaces::inBlock(const QRectF& room, bool isLeft)
{
    const QRectF free = belowOrnaments(
        m_drawing.inLineWithHeadline(room & grown(m_drawing.page, -0.04 * m_drawing.page.height()), m_words | m_shown));
    QVector<Split> found;
    // 20 widths from 22% to 60% of the page, each with three paddings.
    for (int step = 0; step < 60; ++step) {
        const double width = (0.22 + 0.02 * (step / 3)) * m_drawing.page.width();
        Split tried;
        tried.form = Form::Block;
        tried.padding = paddings[step % 3] * m_scale;
        tried.panel = {isLeft ? free.left() : free.right() - width, free.top(), width, free.height()};
        // Panel and place share one edge and together fill `free` exactly. A wide panel can use it
        // up, and such a one is left out.
        tried.place = isLeft ? free.adjusted(width, 0, 0, 0) : free.adjusted(0, 0, -width, 0);
        if (tried.place.width() > 0)
            found += tried;
    }
    return found;
}

// Panel and photos share the page up to its edges.
QVector<Split> SplitPlaces::besideFullPhotos(const SplitGround& ground, const QRectF& room, bool isLeft)
{
    // A single photo has the gap that `m_photos` asks for; with several the place begins right at
    // the panel. `m_photos` has to be set for this and for `inPhotoBlock`.
    const double apart = m_photos->isSingle() ? m_photos->gapBeside() : 0;
    QVector<Split> found;
    if (isOnSheet())
        return found;
    for (Split tried : atSide(ground, room, isLeft, true)) {
        tried.fills = true;
        // The candidate's own place is given up: the photos take everything beside the panel, at
        // the panel's height, and that larger area has to be free as well.
        tried.place = m_drawing.page;
        tried.place.setTop(tried.panel.top());
        tried.place.setBottom(tried.panel.bottom());
        if (isLeft)
            tried.place.setLeft(tried.panel.right() + apart);
        else
            tried.place.setRight(tried.panel.left() - apart);
        if (ground.isFree(tried.place))
            found += tried;
    }
    return found;
}

// Or the room between its margins, as one block.
QVector<Split> SplitPlaces::inPhotoBlock(QRectF room, bool isLeft, bool isOneCard)
{
    constexpr double lowest = 0.6, step = 0.08;            // of the room
    constexpr double leastStrip = 8, strip = 12, most = 5; // below the captions, in points; steps
    room.setTop(std::max(room.top(), belowHeadline() + gap * m_scale));
    room.setLeft(std::min({room.left(), m_words.left(), m_shown.left()})); // as far as anything stands there
    room.setRight(std::max({room.right(), m_words.right(), m_shown.right()}));
    QVector<Split> found;
    // Divides a block anew: the photos get `width` at the outer side, then comes their gap, and
    // the panel has what is left. In a block of 800 with photos of 400 and a gap of 10 that is
    // 390. Nothing is added if the height does not fit or no width remains.
    const auto add = [&](Split tried, double width, double height) {
        const QRectF block = tried.panel | tried.place;
        const double besides = block.width() - width - m_photos->gapBeside();
        tried.fills = true;
        tried.padding = std::max(tried.padding, leastBeside * m_scale);
        tried.place = {isLeft ? block.right() - width : block.left(), block.top(), width, height};
        tried.panel = {isLeft ? block.left() : block.right() - besides, block.top(), besides, height};
        tried.card = isOneCard ? tried.panel | tried.place : QRectF();
        if (height <= block.height() && besides > 0)
            found += tried;
    };
    const QVector<Split> blocks = inBlock(room, isLeft);
    for (const Split& one : blocks) {
        const double width = one.place.width(), whole = m_photos->heightIn(width);
        // On one card the height follows from the photos: as high as they are at this width, plus
        // a strip of 8, 20, 32, 44 or 56 points times the scale.
        for (int i = 0; isOneCard && i < most; ++i)
            add(one, width, whole + (leastStrip + i * strip) * m_scale);
        // Otherwise the height shrinks from the full block in steps of 8% towards 60%, at the same
        // widths.
        for (double share = 1; !isOneCard && share > lowest; share -= step)
            add(one, width, share * one.place.height());
    }
    // The first blocks differ in their padding alone, which is all that is needed here, as `add`
    // works out the panel's width from that of the photos. The heights go down in finer steps of
    // 4%.
    for (const Split& one : blocks.mid(0, int(std::size(paddings)))) // whole photos tell the width
        for (double share = 1; !isOneCard && share > lowest; share -= step / 2)
            add(one, m_photos->widthIn(share * one.place.height()), share * one.place.height());
    return found;
}

// Nothing moves: the words get a panel in a full colour between the headline's line and the figures.
QVector<Split> SplitPlaces::inPlace(const QRectF& room, bool isLeft, bool isLevel) const
{
    const double between = gap * m_scale, beside = m_photos ? m_photos->gapBeside() : between;
    const QRectF bare = bareDrawing(), free = belowOrnaments(room & grown(m_drawing.page, -between));
    QVector<Split> found;
    if (!standBeside() || bare.isEmpty())
        return found;
    const double head = std::max(free.top(), belowHeadline() + between);
    const QRectF own = m_drawing.withMarks(m_column.texts.first(), m_words);
    const double line = lineOfHeadline();
    // The side away from the figures: at the right as far as words or free room go, at the left
    // the headline's line, or the words' own start where there is no such line.
    const double outer = !isLeft ? std::max(own.right(), free.right()) : line > 0 ? line : own.left();
    // A level panel has the figures' top and bottom, but never begins above the headline's end;
    // the other kind runs from there down to the free room's foot or the figures', whichever is
    // lower.
    const double top = isLevel ? std::max(head, bare.top()) : head;
    const double bottom = isLevel ? bare.bottom() : std::max(bare.bottom(), free.bottom());
    Split tried;
    tried.form = Form::Block;
    tried.keeps = true;
    tried.padding = leastPadding * m_scale;
    tried.place = m_shown;
    tried.panel = isLeft ? QRectF(QPointF(outer, top), QPointF(bare.left() - beside, bottom))
                         : QRectF(QPointF(bare.right() + beside, top), QPointF(outer, bottom));
    // Both differences are added: 1 at either end still passes, 1.5 at both does not.
    if (m_photos && std::abs(tried.panel.top() - bare.top()) + std::abs(tried.panel.bottom() - bare.bottom()) > 2)
        return found; // it would be out of line with them
    // Since nothing is moved, the panel must suit the ground as it is, and a strong look has to be
    // found for the words on it.
    if (tried.panel.isValid() && isCalmFor(tried.panel) && !m_drawing.strongLook(m_column.texts, tried.panel).isEmpty())
        found += tried;
    return found;
}

double SplitPlaces::belowHeadline() const
{
    const Passages& title = m_drawing.order.drawing.title;
    // Letters can run out of their box, so the lower of the two counts.
    return std::max(m_headline.bottom(), title.isEmpty() ? 0 : lettersOf(title.first().parts.first().shape).bottom());
}

// Cuts the place down in two steps, and just where the ground is not free: first to the room's
// height, while its width may stay beyond the room, then to the room itself.
void SplitPlaces::withinGround(Split& tried, const SplitGround& ground, const QRectF& room)
{
    QRectF& place = tried.place;
    // Ten times the room's width stands for no limit at the right.
    if (!ground.isFree(place))
        place &= QRectF(std::min(room.left(), place.left()), room.top(), 10 * room.width(), room.height());
    if (!ground.isFree(place))
        place &= room;
}

// On bare pages, where the headline ends within the panel.
void SplitPlaces::takeInTitle(Split& tried, const SplitGround& ground) const
{
    const Passages& title = m_drawing.order.drawing.title;
    if (title.isEmpty() || !m_headline.isNull() || entersLater(m_column.texts.first()))
        return;
    const int shape = title.first().parts.first().shape;
    const QRectF words = lettersOf(shape);
    const double pad = tried.padding;
    // The title may stick out of the panel's sides by no more than the padding, and may end at
    // most 2 below its top.
    if (!m_drawing.isPlainText(shape) || words.width() > innerOf(tried).width() ||
        words.left() < tried.panel.left() - pad || words.right() > tried.panel.right() + pad ||
        words.bottom() > tried.panel.top() + 2 || !ground.isBareAbove(tried.panel.top(), words))
        return;
    // From here on `below` is what tells the others that the title lies within the panel, and
    // keeps the words under it.
    tried.below = words.bottom();
    tried.panel.setTop(0);
}

bool SplitPlaces::isBelowHeadline(const Split& one) const
{
    // Holds for panels at the left edge, where words and headline can begin on one line.
    return one.form == Form::AtSide && one.panel.left() < m_drawing.sheet.left() + 1;
}

// Its first letter stands where its length has it.
bool SplitPlaces::isCentred(const Passage& title) const
{
    const SlideShape& shape = at(title.parts.first().shape);
    // The alignment may come from the layout or master, so it is asked for through `Inheritance`;
    // where none is set, left is assumed.
    return !shape.lines.isEmpty() && QString(Inheritance(m_drawing.slide, shape.node)
                                                 .ofParagraph(shape.lines.first().paragraph, "algn")
                                                 .as_string("l")) == "ctr";
}

// Where its first letter stands, and all else that begins at the page's left; without one there, where the words
// have begun so far.
double SplitPlaces::lineOfHeadline() const
{
    // On a page 960 wide the limit is 115. A title that begins at 60 gives 60; if it begins at
    // 400, words that begin at 70 give 70; if those are too far in as well, the answer is 0, which
    // callers take for no line.
    const double farthest = 0.12 * m_drawing.page.width();
    const Passages& title = m_drawing.order.drawing.title;
    const double first =
        title.isEmpty() || isCentred(title.first()) ? 0 : lettersOf(title.first().parts.first().shape).left();
    const double own = m_drawing.withMarks(m_column.texts.first(), m_words).left();
    return first > 0 && first < farthest ? first : own < farthest ? own : 0;
}

QRectF SplitPlaces::innerOf(const Split& one) const
{
    constexpr double ofLetters = 1.3, ofEnds = 0.85; // beside photos
    const double pad = one.padding;
    // The sides can get more room than top and bottom: the padding is raised to a least width,
    // which differs for figures that are kept.
    const double beside = std::max(pad, (one.keeps ? thinPadding - 1 : leastBeside) * m_scale);
    QRectF inner = one.panel.adjusted(beside, pad, -beside, -pad);
    const double letters = m_drawing.content.usualSize(m_column.texts);
    // Next to a photo the inset grows with the letters: at a size of 20 it is at least 26 where
    // lines begin and 17 where they end, as ragged line ends leave air of their own.
    if (one.fills && one.panel.left() > one.place.left()) // they begin beside a photo
        inner.setLeft(one.panel.left() + std::max({beside, besidePhoto * m_scale, ofLetters * letters}));
    else if (one.fills)
        inner.setRight(one.panel.right() - std::max(beside, ofEnds * letters));
    if (one.form == Form::Across) {
        const double usual = usualPadding * m_scale;
        // These panels begin at the page's left edge, so padding and headline's line can be
        // compared as positions.
        inner.setLeft(std::max(usual, lineOfHeadline()));
        inner.setRight(one.panel.right() - usual);
    } else if (isBelowHeadline(one)) {
        inner.setLeft(std::max(inner.left(), lineOfHeadline()));
    }
    // Below a title within the panel, 60% of the padding is kept: with the title ending at 100 and
    // a padding of 20, words begin at 112 or lower.
    inner.setTop(std::max(inner.top(), one.below > 0 ? one.below + 0.6 * pad : 0));
    return inner;
}
