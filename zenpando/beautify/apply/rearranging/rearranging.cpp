/*
 * Finds other arrangements for the shapes of a slide and tries them on a copy before it offers
 * them. The slide is first cut into blocks, and the free room of the page is measured with and
 * without the title. Several ways to fill that room then make lists of frames, one per shape,
 * where a null frame leaves its shape alone. Candidates pass quick checks of their geometry first,
 * and then a trial that sets the frames on the copy and compares it with its former state. The
 * lists that are left can be applied to the slide itself by number.
 */
#include "zenpando/beautify/apply/rearranging/rearranging.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/beautify/apply/rearranging/figure_row.h"
#include "zenpando/beautify/apply/rearranging/free_room.h"
#include "zenpando/beautify/apply/rearranging/lone_text.h"
#include "zenpando/beautify/apply/rearranging/photo_collage.h"
#include "zenpando/beautify/apply/rearranging/picture_rows.h"
#include "zenpando/beautify/apply/rearranging/sides.h"
#include "zenpando/beautify/apply/rearranging/text_columns.h"
#include "zenpando/beautify/apply/rearranging/text_heights.h"
#include "zenpando/beautify/apply/rearranging/texts_beside_photo.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The first limits what is offered, the second how many candidates are set on the copy for a
// trial, which costs far more than the checks before it.
constexpr size_t mostOffers = 6;
constexpr int mostTries = 24;

// From one block's former place to its new one.
void moveBlock(const SlideBlock& block, const QRectF& place, const std::vector<Shape*>& shapes, ShapeFrames& frames)
{
    // Shapes of a picture block keep their places within it: if it grows from 200 to 300 wide, one
    // that stood 20 from its left edge stands 30 from it. Text isn't scaled. Its place is that of
    // the words, so the margins of the shape are added around it.
    const double growth = block.kind == RoomBlock::Picture ? place.width() / block.frame.width() : 1;
    for (const int number : block.shapes) {
        const QRectF frame = shapes[size_t(number)]->frame();
        frames[number] =
            block.kind == RoomBlock::Text
                ? place.marginsAdded(marginsOf(*shapes[size_t(number)]))
                : QRectF(place.topLeft() + (frame.topLeft() - block.frame.topLeft()) * growth, frame.size() * growth);
    }
}

// Made for one search on a copy that must outlive it. The constructor measures the former state,
// which the checks compare with later, and find() does the rest.
class Rearranging
{
public:
    Rearranging(const SlideBlocks& blocks, _Slide& copy)
        : m_copy(copy)
        , m_check(copy)
        , m_grounds(copy, SlideGrounds::PageAlone)
        , m_former(copy, m_grounds)
        , m_shapes(copy.shapes().range().shapes())
        , m_blocks(blocks)
        , m_rows(m_shapes, copy.size().height())
        , m_marks(smallMarks(copy, m_grounds))
    {
        // Margins are in parts of the width: on a page 960 wide the least is 28.8 and the usual
        // one, for slides without a title, 76.8.
        constexpr double leastMargin = 0.03, usualMargin = 0.08; // of the page's width
        QRectF content;
        for (const int number : m_blocks.moving)
            content |= seenPlace(*m_shapes[size_t(number)]);
        for (const SlideBlock& block : m_blocks.blocks) {
            // One place per block and in the blocks' order. The checks compare former and new
            // places by index, so this order must remain.
            m_now.places.append(block.frame);
            if (!RoomBlock::isFigure(block.kind))
                m_highestText = std::min(m_highestText, block.frame.top());
        }
        // On a page 960 wide, art thinner than 11.52 is a rule that texts shouldn't cross. Thicker
        // art counts as a panel only where it is seen on the ground.
        constexpr double thin = 0.012; // of the page's width
        for (const QRectF& art : artBeside(copy, {}))
            if (std::min(art.width(), art.height()) < thin * copy.size().width())
                m_rules.push_back(art);
            else if (isSeenOn(m_grounds, art))
                m_panels.push_back(art);
        m_firstSize = std::sqrt(m_former.objectsScale());
        const bool hasText =
            !std::ranges::all_of(m_blocks.moving, [this](int number) { return isPicture(*m_shapes[size_t(number)]); });
        // Pictures alone may go further down: to 496.8 on a page 540 high, but to 464.4 as soon as
        // something else moves with them.
        const double foot = copy.size().height() * (hasText ? 0.86 : 0.92);
        content &= QRectF({}, copy.size());
        QVector<QRectF> obstacles = marksBeside(copy, content);
        // A staying shape that holds all the content is behind it rather than in its way. As an
        // obstacle it would leave no room at all.
        for (const int number : m_blocks.staying)
            if (const QRectF frame = m_shapes[size_t(number)]->frame(); !frame.contains(content))
                obstacles.append(frame);
        const double start =
            m_blocks.title < 0 ? usualMargin * copy.size().width() : m_shapes[size_t(m_blocks.title)]->frame().left();
        // No wider than the content's or the title's present distance from the left edge, and no
        // narrower than the least: with the title at 60 and content at 40 it is 40.
        const double margin = std::max(leastMargin * copy.size().width(), std::min(start, content.left()));
        // Must come before the title joins the obstacles, as this room is for layouts that move
        // the title too. Without content on the page both rooms are empty, and find() leaves out
        // all that needs one.
        m_roomWithHead = content.isEmpty() ? content : freeRoom(copy, content, obstacles, margin, foot);
        if (m_blocks.title >= 0)
            obstacles.append(placeWithAir(*m_shapes[size_t(m_blocks.title)]));
        m_room = content.isEmpty() ? content : freeRoom(copy, content, obstacles, margin, foot);
    }

    // The ways are tried from the usual to the special. The collage and those after it get a turn
    // only while nothing has been found, so one of them yields a single offer at most. Exchanging
    // the sides comes last and is the only one that does without free room.
    std::vector<ShapeFrames> find()
    {
        if (isLoneText())
            return m_room.isEmpty() ? std::vector<ShapeFrames>() : findForText();
        std::vector<ShapeFrames> found;
        // Each list passes the trial on the copy before it counts, so an empty result of one way
        // simply leads on to the next.
        const auto add = [&](const ShapeFrames& frames) {
            if (!frames.isEmpty() && losesNothing(frames))
                found.push_back(frames);
        };
        const auto heightOf = [this](int text, double width) { return heightsOf(text)(width); };
        if (!m_room.isEmpty())
            add(framesInEvenRow(m_shapes, m_blocks.moving, m_room, heightOf));
        const bool isTitleOfSide =
            m_blocks.title >= 0 && standsBesidePicture(*m_shapes[size_t(m_blocks.title)], m_shapes, m_copy.size());
        if (!m_room.isEmpty() && !m_blocks.blocks.empty() && !holdsWordsOfCover() && !isTitleOfSide)
            addForBlocks(found);
        if (found.empty() && !m_room.isEmpty())
            for (const ShapeFrames& frames : framesInCollage(m_shapes, m_blocks.moving, m_room, heightOf))
                if (found.empty())
                    add(frames);
        if (found.empty() && !m_room.isEmpty() && m_blocks.title >= 0)
            add(framesWithTextsBesidePhoto(m_shapes, m_blocks.moving, m_room, heightOf));
        if (found.empty())
            add(framesWithSidesExchanged(m_copy, m_blocks.title, m_grounds, m_panels, m_marks));
        return found;
    }

private:
    // The places are those of the blocks in their order. If the title moves too, its place comes
    // after them, so the index that equals the number of blocks means the title.
    struct Candidate {
        ShapeFrames frames;
        QVector<QRectF> places;
    };

    // What stands clear of the title gets no closer to it than its letters are high.
    QRectF placeWithAir(Shape& title) const
    {
        const QRectF head = seenPlace(title);
        double air = title.textFrame().textRange().run(1).font().size();
        for (const QRectF& one : m_now.places)
            if (one.left() < head.right() && head.left() < one.right())
                air = std::min(air, one.top() - head.bottom());
        return head.adjusted(0, 0, 0, std::max(0.0, air));
    }

    // Offers two at most: the text in two columns below the title, and the text beside the title.
    // Both need a ground like the former one and must keep off the marks before they are tried.
    std::vector<ShapeFrames> findForText()
    {
        std::vector<ShapeFrames> found;
        const int text = m_blocks.blocks.front().shapes.front();
        const auto add = [&](const ShapeFrame& place, const ShapeFrame& head) {
            ShapeFrames frames(int(m_shapes.size()));
            frames[text] = place;
            if (m_blocks.title >= 0)
                frames[m_blocks.title] = head;
            if (!place.isNull() && hasLikeGround(m_grounds, place, m_blocks.blocks.front().frame) &&
                keepsOffMarks(m_marks, place, m_blocks.blocks.front().frame) && losesNothing(frames))
                found.push_back(frames);
        };
        QRectF room = m_room;
        // The columns begin where the text did, but no lower than the middle of the room: in a
        // room from 100 to 500, a text that began at 350 begins at 300.
        room.setTop(std::max(room.top(), std::min(m_highestText, room.center().y())));
        add(inTwoColumns(*m_shapes[size_t(text)], room), {});
        if (m_blocks.title < 0)
            return found;
        Shape& title = *m_shapes[size_t(m_blocks.title)];
        const QRectF head = seenPlace(title);
        // The title keeps its place if it is centred, stands outside the room or has a rule of the
        // deck in that room, as such a rule parts it from the rest.
        if (!isFlowingText(title) || title.textFrame().textRange().paragraphFormat().alignment() == AlignCenter ||
            !m_roomWithHead.contains(head) || isRuled(m_roomWithHead))
            return found;
        room = m_roomWithHead;
        room.setTop(head.top());
        const auto [first, second] = besideEachOther(title, *m_shapes[size_t(text)], room, m_blocks.isFromRight);
        if (!first.isNull() && hasLikeGround(m_grounds, first, head))
            add(second, first);
        return found;
    }

    // Those that are unlike all that have been found before.
    void addForBlocks(std::vector<ShapeFrames>& found)
    {
        std::vector<Candidate> candidates = belowTitle();
        // Layouts that leave the title alone come first, so they use up the offers and tries
        // before those that move it.
        const std::vector<Candidate> beside = besideTitle();
        candidates.insert(candidates.end(), beside.begin(), beside.end());
        // What was found before counts as taken, so no near copy of it is offered. A candidate
        // that fails its trial isn't added, and one like it may still be tried.
        std::vector<Candidate> taken;
        for (const ShapeFrames& frames : found)
            taken.push_back({frames, placesIn(frames)});
        int tries = 0;
        for (const Candidate& one : candidates) {
            if (found.size() == mostOffers || tries == mostTries)
                break;
            // Cheap checks on places and frames, before the trial. Only candidates that pass them
            // count as tries.
            if (std::ranges::any_of(taken, [&](const Candidate& other) { return isLike(one, other); }) ||
                !textsStandOut(one) || !staysOnPanels(one) || !keepsOffTitle(one) || !m_rows.stayIn(one.frames))
                continue;
            ++tries;
            if (!losesNothing(one.frames))
                continue;
            taken.push_back(one);
            found.push_back(one.frames);
        }
    }

    // Of the blocks.
    QVector<QRectF> placesIn(const ShapeFrames& frames) const
    {
        QVector<QRectF> places;
        for (const SlideBlock& block : m_blocks.blocks) {
            QRectF place;
            // A shape without a new frame stays, so its present one stands in. Without that, the
            // block's place would shrink to the shapes that move.
            for (const int number : block.shapes)
                place |= frames[number].isNull() ? m_shapes[size_t(number)]->frame() : QRectF(frames[number]);
            places.append(place);
        }
        return places;
    }

    // As between the blocks now, where they stand close.
    double gap() const
    {
        // On a page 960 wide the gap is from 14.4 to 24: blocks 18 apart give 18, and blocks 5
        // apart still give 14.4.
        constexpr double usual = 0.025, least = 0.015; // of the page's width; the marks of lists need some
        double smallest = usual * m_copy.size().width();
        for (const SlideBlock& one : m_blocks.blocks)
            for (const SlideBlock& other : m_blocks.blocks) {
                // The larger of the two distances is positive when the other block is clear to the
                // right or below. Each pair comes in both orders, so left and above are covered,
                // and a block against itself is negative and drops out.
                const double between =
                    std::max(other.frame.left() - one.frame.right(), other.frame.top() - one.frame.bottom());
                if (between > 0)
                    smallest = std::min(smallest, between);
            }
        return std::max(least * m_copy.size().width(), smallest);
    }

    std::vector<RoomDivision> divisionsOf(const QRectF& room, const std::vector<RoomBlock>& blocks) const
    {
        std::vector<RoomDivision> divisions = divideRoom(room, blocks, gap());
        for (RoomDivision& division : divisions)
            for (QRectF& place : division.places)
                if (m_blocks.isFromRight)
                    place.moveLeft(room.left() + room.right() - place.right());
        return divisions;
    }

    // All blocks get the height of the highest text, which remains at 1e6 when there is none.
    // Pictures enter with their size from before the first layout, so that repeated layouts don't
    // build on each other's sizes.
    RoomBlock roomBlock(const SlideBlock& block)
    {
        RoomBlock one{block.kind, block.frame.size()};
        if (block.kind == RoomBlock::Picture)
            one.size *= m_firstSize;
        one.highest = m_highestText;
        // Holds a reference into the map, not a copy. That works because std::map leaves its
        // elements where they are when others are added, which a vector wouldn't.
        if (block.kind == RoomBlock::Text)
            one.heightFor = std::ref(heightsOf(block.shapes.front()));
        return one;
    }

    // Made when a text is first asked for and used again afterwards, as the same text is measured
    // for many widths.
    TextHeights& heightsOf(int text) { return m_heights.try_emplace(text, *m_shapes[size_t(text)]).first->second; }

    Candidate candidate(const QVector<QRectF>& places) const
    {
        // Shapes outside the blocks keep null frames and so their places. The title is among them
        // until besideTitle() sets its frame.
        Candidate made{ShapeFrames(int(m_shapes.size())), places};
        for (int i = 0; i < int(m_blocks.blocks.size()); ++i)
            moveBlock(m_blocks.blocks[size_t(i)], places[i], m_shapes, made.frames);
        return made;
    }

    // The steps build on each other: places are levelled, then texts are aligned with the title,
    // and only then do texts take the width of the picture above them. Each division yields up to
    // two candidates, with the former air and without it.
    std::vector<Candidate> belowTitle()
    {
        std::vector<RoomBlock> blocks;
        for (const SlideBlock& block : m_blocks.blocks)
            blocks.push_back(roomBlock(block));
        constexpr double clearly = 1.12;
        std::vector<Candidate> candidates;
        for (RoomDivision division : divisionsOf(m_room, blocks)) {
            m_rows.level(m_blocks.blocks, division.places);
            if (!beginWithTitle(division.places))
                continue;
            standBelowPictures(m_blocks.blocks, division.places, m_room.bottom(),
                               [this](int shape, double width) { return heightsOf(shape)(width); });
            const QVector<QRectF> spaced =
                withFormerAir(m_blocks.blocks, division.places, m_copy.size().width(), m_highestText, m_room.bottom(),
                              [this](int shape, double width) { return heightsOf(shape)(width); });
            const auto add = [&](const QVector<QRectF>& divided) {
                const QVector<QRectF> places = asCloseAsBefore(m_blocks.blocks, divided, m_shapes);
                // An arrangement like the present one is worth offering only if it makes things
                // clearly larger, by more than 12%.
                if (const Candidate one = candidate(places);
                    keepsLead(places) && keepsRows(places) && (!isLike(one, m_now) || division.growth > clearly))
                    candidates.push_back(one);
            };
            // The spaced one goes first, and the stable sort below keeps it ahead of its twin if
            // both tear the lines equally.
            add(spaced);
            if (division.places != spaced)
                add(division.places);
        }
        // Stable, so that candidates with equal values remain in the order of the divisions.
        std::ranges::stable_sort(candidates, {}, [this](const Candidate& one) { return tornLinesIn(one); });
        return candidates;
    }

    // By how much centred texts get higher. They are composed, such as on covers, and look torn in a narrow column.
    int tornLinesIn(const Candidate& one) const
    {
        double higher = 0;
        for (int i = 0; i < int(m_blocks.blocks.size()); ++i) {
            const SlideBlock& block = m_blocks.blocks[size_t(i)];
            const TextRange words = m_shapes[size_t(block.shapes.front())]->textFrame().textRange();
            if (block.kind == RoomBlock::Text && words.paragraphFormat().alignment() == AlignCenter)
                higher += std::max(0.0, one.places[i].height() - block.frame.height());
        }
        // Whole points only: candidates whose centred texts grow by less than one point in all
        // count as equal and aren't reordered.
        return int(higher);
    }

    // No text starts before the title, or the text that did so furthest out. False where it would need more lines then.
    bool beginWithTitle(QVector<QRectF>& places)
    {
        // With words of the title at 60 and a text that already began at 48, the start is 48. A
        // place from 40 to 440 then becomes 48 to 440.
        double start = m_blocks.title < 0 ? 0 : startOfWords(*m_shapes[size_t(m_blocks.title)]);
        for (const SlideBlock& block : m_blocks.blocks)
            if (block.kind == RoomBlock::Text)
                start = std::min(start, block.frame.left());
        for (int i = 0; i < places.size(); ++i) {
            const SlideBlock& block = m_blocks.blocks[size_t(i)];
            if (block.kind != RoomBlock::Text || places[i].left() >= start)
                continue;
            places[i].setLeft(start);
            // Only the left edge has moved, so the text is narrower and may wrap once more. The
            // places are already changed when this returns false, and the caller must drop them.
            if (heightsOf(block.shapes.front())(places[i].width()) > places[i].height() + 1)
                return false;
        }
        return true;
    }

    // The title comes first. Below it stand texts or nothing, and all isn't cut into narrow columns.
    bool leadsColumn(const RoomDivision& division) const
    {
        // Each place shares a column with itself, hence more than one.
        const auto sharesColumn = [&](const QRectF& one) {
            return std::ranges::count_if(division.places, [&](const QRectF& other) {
                       return one.left() < other.right() && other.left() < one.right();
                   }) > 1;
        };
        if (division.places.size() > 2 && std::ranges::none_of(division.places, sharesColumn))
            return false;
        // The title is the first place here, so the place at i belongs to the block at i - 1.
        const QRectF title = division.places.first();
        for (int i = 1; i < division.places.size(); ++i) {
            const QRectF& one = division.places[i];
            const bool isInColumn = one.left() < title.right() && one.right() > title.left();
            if (one.bottom() < title.bottom() || (isInColumn && m_blocks.blocks[size_t(i - 1)].kind != RoomBlock::Text))
                return false;
        }
        return true;
    }

    // In a column of its own or above a text, where no art of the deck belongs to its former place.
    std::vector<Candidate> besideTitle()
    {
        // With more than two blocks beside it the title would lose its lead, so such slides get
        // nothing from here.
        constexpr size_t mostBeside = 2;
        constexpr double widest = 0.6;
        if (m_blocks.title < 0 || m_blocks.blocks.size() > mostBeside)
            return {};
        Shape& title = *m_shapes[size_t(m_blocks.title)];
        const QRectF head = seenPlace(title);
        const QRectF& room = m_roomWithHead;
        const bool isCentered = title.textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
        if (!isFlowingText(title) || isCentered || !room.contains(head) || isRuled(room))
            return {};
        // So wide that the title hardly wraps, this gives its height in one line. At 40 for that,
        // a place up to 100 high passes: two lines do, three don't.
        constexpr double endless = 4000, mostLines = 2.5;
        const double lineHeight = heightsOf(m_blocks.title)(endless);
        // The title goes in as the first block, which leadsColumn() and the loop below rely on.
        std::vector<RoomBlock> blocks{{RoomBlock::Text, head.size(), std::ref(heightsOf(m_blocks.title)), true}};
        for (const SlideBlock& block : m_blocks.blocks)
            blocks.push_back(roomBlock(block));
        std::vector<Candidate> candidates;
        for (const RoomDivision& division : divisionsOf(room, blocks)) {
            const QRectF place = division.places.first();
            if (place.top() > room.top() + 1 || place.width() > widest * room.width() || !leadsColumn(division) ||
                place.height() > mostLines * lineHeight)
                continue;
            // The blocks get their places without the title's, whose frame is set by hand. Its
            // place is appended afterwards, at the end where textsStandOut() looks for it.
            Candidate made = candidate(division.places.mid(1));
            made.frames[m_blocks.title] = place.marginsAdded(marginsOf(title));
            made.places.append(place);
            candidates.push_back(made);
        }
        return candidates;
    }

    bool isLike(const Candidate& one, const Candidate& other) const
    {
        // Compares how far the middles are apart: on a page 960 wide, three blocks are alike if
        // their ways sum up to less than 288. A candidate that moves the title has one place more
        // and so is never like one that doesn't.
        constexpr double little = 0.1; // of the page, on an average
        if (one.places.size() != other.places.size())
            return false;
        double ways = 0;
        for (int i = 0; i < one.places.size(); ++i) {
            const QPointF way = one.places[i].center() - other.places[i].center();
            ways += std::hypot(way.x(), way.y());
        }
        return ways < little * m_copy.size().width() * one.places.size();
    }

    bool isRuled(const QRectF& place) const
    {
        return std::ranges::any_of(m_rules, [&](const QRectF& rule) { return rule.intersects(place); });
    }

    // A picture doesn't get above a text that led to it, and nothing above one that led to all the rest.
    bool keepsLead(const QVector<QRectF>& places) const
    {
        const auto isBelow = [](const QRectF& one, const QRectF& other) { return one.top() >= other.bottom() - 1; };
        // Former and new places are held to different measures. Before, all others had to begin
        // below the text's foot to make it the first. Now it is enough that none begins above its
        // top, so they may also stand beside it.
        const auto isFirst = [&](int text, const QVector<QRectF>& all, double height) {
            return std::ranges::all_of(
                all, [&](const QRectF& one) { return &one == &all[text] || one.top() >= all[text].top() + height; });
        };
        for (int text = 0; text < places.size(); ++text)
            if (m_blocks.blocks[size_t(text)].kind != RoomBlock::Picture && places.size() > 2 &&
                isFirst(text, m_now.places, m_now.places[text].height() - 1) && !isFirst(text, places, -1))
                return false;
        // This one holds for pairs: a text must not get below a figure unless it was below it
        // already.
        for (int text = 0; text < places.size(); ++text)
            for (int picture = 0; picture < places.size(); ++picture)
                if (!RoomBlock::isFigure(m_blocks.blocks[size_t(text)].kind) &&
                    RoomBlock::isFigure(m_blocks.blocks[size_t(picture)].kind) &&
                    isBelow(places[text], places[picture]) && !isBelow(m_now.places[text], m_now.places[picture]))
                    return false;
        return true;
    }

    // Pictures of one height that stand beside each other are seen together.
    bool keepsRows(const QVector<QRectF>& places) const
    {
        // For pictures 200 high, both the tops and the feet must be within 20 of each other. This
        // looks at whole blocks, while the check of the picture rows looks at single pictures.
        constexpr double alike = 0.1; // of their height
        const auto areInRow = [](const QRectF& one, const QRectF& other) {
            return std::abs(one.top() - other.top()) < alike * one.height() &&
                   std::abs(one.bottom() - other.bottom()) < alike * one.height();
        };
        for (int i = 0; i < places.size(); ++i)
            for (int k = 0; k < i; ++k)
                if (m_blocks.blocks[size_t(i)].kind == RoomBlock::Picture &&
                    m_blocks.blocks[size_t(k)].kind == RoomBlock::Picture &&
                    areInRow(m_now.places[i], m_now.places[k]) && !areInRow(places[i], places[k]))
                    return false;
        return true;
    }

    bool staysOnPanels(const Candidate& one) const
    {
        // Counts the former places, so a title's place at the end of the candidate's isn't looked
        // at.
        for (int i = 0; i < m_now.places.size(); ++i)
            if (!keepsToPanels(m_panels, one.places[i], m_now.places[i]))
                return false;
        return true;
    }

    // A picture that grows presses neither on the title beside it nor on the one above it.
    bool keepsOffTitle(const Candidate& one) const
    {
        // A title that moves got its place together with the blocks, so there is nothing to check.
        constexpr double air = 10, airBelow = 0.6; // points; of its letters
        if (m_blocks.title < 0 || !one.frames[m_blocks.title].isNull())
            return true;
        Shape& title = *m_shapes[size_t(m_blocks.title)];
        const QRectF head = seenPlace(title);
        const double usual = airBelow * title.textFrame().textRange().run(1).font().size();
        for (int i = 0; i < m_now.places.size(); ++i) {
            const bool isPicture = m_blocks.blocks[size_t(i)].kind == RoomBlock::Picture;
            const double former = m_now.places[i].top() - head.bottom();
            // Below a title with letters of 40, a picture keeps off by 24, or by 18 if it was that
            // close before, but by no less than 10. A block that was within this reach already may
            // remain there.
            const QRectF reach =
                head.adjusted(-air, -air, air, isPicture ? std::max(air, std::min(usual, former)) : air);
            if (one.places[i].intersects(reach) && !m_now.places[i].intersects(reach))
                return false;
        }
        return true;
    }

    bool textsStandOut(const Candidate& one) const
    {
        // The top 4% of the page, 21.6 on one 540 high, stay free of text unless it already stood
        // higher.
        const double highest = 0.04 * m_copy.size().height();
        for (int i = 0; i < one.places.size(); ++i) {
            const bool isTitle = i == int(m_blocks.blocks.size());
            const bool isText = isTitle || m_blocks.blocks[size_t(i)].kind != RoomBlock::Picture;
            const QRectF former = isTitle ? seenPlace(*m_shapes[size_t(m_blocks.title)]) : m_now.places[i];
            // Each condition compares with the former place, so a text is turned down for what
            // gets worse, not for a rule that it crossed before.
            if (isText &&
                (one.places[i].top() < std::min(highest, former.top()) ||
                 !hasLikeGround(m_grounds, withAirBeside(one.places[i]), withAirBeside(former)) ||
                 !keepsOffMarks(m_marks, one.places[i], former) || (isRuled(one.places[i]) && !isRuled(former))))
                return false;
        }
        return true;
    }

    // A large one leads the others, wherever they stand, and keeps its distance to them.
    bool holdsWordsOfCover() const
    {
        return m_blocks.title < 0 && std::ranges::count(m_blocks.blocks, RoomBlock::Text, &SlideBlock::kind) > 1;
    }

    bool isLoneText() const { return m_blocks.blocks.size() == 1 && m_blocks.blocks.front().kind == RoomBlock::Text; }

    // Sets the frames on the copy for a trial, hence not const. The check against staying shapes
    // needs only geometry and goes first.
    bool losesNothing(const ShapeFrames& frames)
    {
        for (const int number : m_blocks.staying) {
            const QRectF there = m_shapes[size_t(number)]->frame();
            // Only a new overlap counts. A shape that lies wholly within a staying one, such as on
            // a card, passes, and null frames intersect nothing.
            for (int i = 0; i < frames.size(); ++i)
                if (frames[i].intersects(there) && !there.contains(frames[i]) &&
                    !m_shapes[size_t(i)]->frame().intersects(there))
                    return false;
        }
        bool isGood = false;
        // The change ends with E_FAIL whatever the result, so the verdict leaves through isGood,
        // which stays false if the frames can't be set.
        m_copy.presentation().transactionTool().change([&] {
            if (failed(rearrange(m_copy, frames)))
                return E_FAIL;
            const Arrangement now(m_copy, m_grounds);
            const QString loss = now.lossAgainst(m_former);
            isGood = (loss.isEmpty() || (isLoneText() && loss == QLatin1String("difference"))) && // it moves as a whole
                     now.keepsLinesWhole(m_former) && m_check.keepsContent();
            return E_FAIL; // this was a trial
        });
        return isGood;
    }

    // Members are set up in the order in which they stand here, not in that of the constructor's
    // list. The former arrangement and the marks need the grounds, and the picture rows need the
    // shapes, so those must stay above them.
    _Slide& m_copy;
    const LayoutCheck m_check;
    const SlideGrounds m_grounds; // without its own shapes
    const Arrangement m_former;
    std::vector<Shape*> m_shapes;
    std::map<int, TextHeights> m_heights; // by the numbers of their shapes
    SlideBlocks m_blocks;
    const PictureRows m_rows;
    // The present state. Its frames remain empty, as only its places are compared.
    Candidate m_now;
    double m_highestText = 1e6;
    std::vector<QRectF> m_rules; // of the deck, which part its head or foot from the rest
    std::vector<QRectF> m_panels;
    const std::vector<QRectF> m_marks;
    double m_firstSize = 1; // of pictures, before the first layout that was taken here
    QRectF m_room;          // below the title
    QRectF m_roomWithHead;  // that would be there without it
};

} // namespace

// The blocks come from the slide but the frames are tried on the copy, so both must list their
// shapes in the same order. Returns nothing if the copy can't be made.
std::vector<ShapeFrames> rearrangementsOf(_Slide& slide)
{
    const SlideBlocks blocks = blocksOf(slide);
    const std::unique_ptr<_Presentation> scratch = createPresentationOfSlides(SlideRange({&slide}));
    if (!scratch)
        return {};
    // The items count from 1, and the copy holds just this slide.
    _Slide& copy = *scratch->slides().item(1);
    markLikes(slide.shapes().range(), copy.shapes().range());
    std::vector<ShapeFrames> found;
    // The search ends within this step, before the scratch presentation goes, and only plain
    // frames are taken out of it.
    inStep(*scratch, Step::IntelligentLayout, [&] {
        found = Rearranging(blocks, copy).find();
        return S_OK;
    });
    return found;
}

// A list of another length belongs to other shapes, so it is refused before anything moves. On a
// later failure the shapes before it have already moved, so undoing them is up to the caller's
// transaction.
HRESULT rearrange(_Slide& slide, const ShapeFrames& frames)
{
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    if (frames.size() != int(shapes.size()))
        return E_ABORT;
    HRESULT code = S_OK;
    for (int i = 0; i < frames.size() && succeeded(code); ++i)
        if (!frames[i].isNull()) {
            // The frame first, then the columns, and these only where the frame asks for some.
            // Otherwise the shape keeps those it has.
            code = shapes[size_t(i)]->setFrame(frames[i]);
            if (succeeded(code) && frames[i].columns > 0)
                code = frames[i].setColumns(*shapes[size_t(i)]);
        }
    return code;
}
