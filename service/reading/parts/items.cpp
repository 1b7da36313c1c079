/*
 * Sorts the texts of a slide's body into a lead, items and a closing note, and ties captions,
 * numerals and objects to them. ItemReader keeps the texts not yet placed in one shrinking list:
 * each step takes out what it recognises and leaves the rest to the next, so the order of the
 * steps decides what a text becomes. Results go straight into the caller's Reading, whose objects
 * must already be there and whose lead or note, once filled, stops later steps from claiming
 * another. The count of boxes and the verdict on labels come back separately.
 */
#include "service/reading/parts/items.h"

#include "service/package/geometry.h"
#include "service/reading/parts/covers.h"
#include "service/reading/parts/figures.h"
#include "service/reading/texts/points.h"

#include <map>

namespace
{

constexpr int longestCaption = 110; // widths, in Latin letters
constexpr int mostBoxes = 12;       // with points; more are the labels of something

// Meant for one run: the steps use up m_texts and add to the Reading, so a second run would start
// from leftovers. The content and the Reading are held by reference and must outlive the reader.
class ItemReader
{
public:
    ItemReader(const SlideContent& content, const QVector<int>& texts, Reading& reading)
        : m_content(content)
        , m_scale(content.scale())
        , m_reading(reading)
        , m_texts(texts)
    {
    }

    // Pairing compares objects and items by position, so it comes before the sorting by numbers;
    // from then on an item holds the index of its object and can move freely. The pairing needs
    // two objects or more and the lines around a table exactly one, so these two never act on the
    // same slide.
    BodyItems run()
    {
        takeItems();
        refineItems(m_content, m_reading);
        pairObjectsWithItems();
        takeLinesAroundTable();
        sortByNumbers(m_content, m_reading);
        return {m_boxes, m_areLabels};
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    int widthOfShape(int shape) const { return widthOf(at(shape).text()); }

    void takeItems()
    {
        sortAsRead(m_content, m_texts);
        // Needs the order that sortAsRead has just made. Later steps rely on the result too: the
        // first text is the candidate for the lead, and the first fitting text becomes a caption.
        sortByObjects(m_content, m_reading.objects, m_texts);
        // Taken before the captions, or a number right below a picture could pass for one. They
        // are held back here until the items exist.
        const QVector<int> numerals = takeNumerals();
        takeCaptions();
        // Clients mark the only text of a slide so, too.
        const auto isLead = [&](int shape) { return at(shape).unitType == "f" && at(shape).unitIndex == "2"; };
        // Only where some other text remains is the marked one a lead; otherwise the slide would
        // lose its whole body to it.
        if (!std::all_of(m_texts.begin(), m_texts.end(), isLead))
            for (const int shape : takeWhere(m_texts, isLead))
                m_reading.lead += asOnePassage(m_content, shape);
        // Marked items already tell what belongs together, so the places of the remaining boxes
        // are judged only without them.
        if (!takeMarkedItems())
            m_areLabels = areLabels();
        // A single box is split into its own points. If marked items were found, a single leftover
        // text is an addition to them and goes the way of the boxes.
        if (m_texts.size() == 1 && m_reading.items.isEmpty())
            takeItemsOfBox(m_texts.first());
        else
            takeItemsOfBoxes();
        giveNumerals(numerals);
    }

    // Takes the numerals out only if there are at least two and they are no more than half of the
    // texts: 3 among 6 are taken, 3 among 5 stay ordinary texts.
    QVector<int> takeNumerals()
    {
        const auto counts = [&](int shape) { return isNumeral(at(shape).text()); };
        const auto count = std::count_if(m_texts.begin(), m_texts.end(), counts);
        return count >= 2 && count * 2 <= m_texts.size() ? takeWhere(m_texts, counts) : QVector<int>();
    }

    // Unites the boxes of the item's lines. A line without a box of its own counts with the whole
    // frame of its shape, and an item without parts gives an empty rectangle.
    QRectF boxOf(const SlideItem& item) const
    {
        QRectF box;
        for (const Passage& passage : item.passages())
            for (const TextPart& part : passage.parts)
                box |= lineOf(m_content, part).box.isEmpty() ? at(part.shape).box : lineOf(m_content, part).box;
        return box;
    }

    // Numbers that don't count the items are figures that belong where they stand.
    void giveNumerals(QVector<int> numerals)
    {
        // On a mismatch no numeral is given out. They have already left m_texts, so they are in no
        // item, and the caller learns of it only through the flag.
        m_areLabels |= !numerals.isEmpty() && numerals.size() != m_reading.items.size();
        if (m_areLabels || numerals.isEmpty())
            return;
        // Each item in turn takes the best numeral that is left. Since there are as many numerals
        // as items, the list can't run empty before the last item is served.
        for (SlideItem& item : m_reading.items) {
            const QRectF box = boxOf(item);
            const auto distance = [&](int shape) {
                // The second place of the index counts from 1 and the items from 0, so "1_2"
                // belongs to the item at position 1. The position comes from the item's address,
                // so the items must not be moved or resized within this loop.
                const bool isOwn = at(shape).unitType.contains('_') && at(shape).unitIndex.section('_', 1, 1).toInt() ==
                                                                           1 + (&item - m_reading.items.data());
                const QRectF numeral = at(shape).seen();
                // The gap alone can't tell neighbours apart, so the way to the item's top left
                // corner counts for a little. A numeral with a gap of 10 but 100 away from the
                // corner gets 40, one with a gap of 20 and 20 away gets 26 and wins. The item's
                // own numeral gets -1 to come before measured ones.
                return isOwn ? -1 : gapBetween(numeral, box) + 0.3 * QLineF(numeral.center(), box.topLeft()).length();
            };
            const auto nearest = std::min_element(numerals.begin(), numerals.end(),
                                                  [&](int a, int b) { return distance(a) < distance(b); });
            item.number = asOnePassage(m_content, *nearest).first().parts;
            numerals.erase(nearest);
        }
        // Compares values, not letters, so "10." comes after "2.". What doesn't convert counts as
        // 0 and goes to the front, and equal numbers keep their order.
        std::stable_sort(m_reading.items.begin(), m_reading.items.end(), [&](auto& a, auto& b) {
            return textOf(m_content, a.number).remove('.').toInt() < textOf(m_content, b.number).remove('.').toInt();
        });
    }

    // Each object takes the first fitting text in reading order and removes it, so where two
    // objects could claim the same text the earlier object gets it.
    void takeCaptions()
    {
        constexpr double near = 30, nearInSmallLetters = 60, small = 0.7; // of most texts' size
        // Measured once, before captions are removed, so that the limit is the same for all
        // objects. With a usual size of 20, letters below 14 count as small and may stand twice as
        // far from the object.
        const double smallSize = small * m_content.usualSize(m_texts);
        for (SlideObject& object : m_reading.objects) {
            const auto caption = std::find_if(m_texts.begin(), m_texts.end(), [&](int shape) {
                const QRectF box = at(shape).seen();
                const double reach = at(shape).size() < smallSize ? nearInSmallLetters : near;
                // A caption is an unmarked text of one or two lines outside any placeholder. Its
                // middle must lie below the object and between the object's sides, so a text
                // beside a picture is not taken.
                return at(shape).placeholder.isEmpty() && at(shape).lines.size() <= 2 &&
                       at(shape).lines.first().mark == Mark::None && widthOfShape(shape) <= longestCaption &&
                       box.center().y() > object.box.bottom() && gapBetween(box, object.box) < reach * m_scale &&
                       object.box.left() < box.center().x() && box.center().x() < object.box.right();
            });
            if (caption == m_texts.end())
                continue;
            object.caption = linesAsPassages(m_content, *caption);
            m_texts.erase(caption);
        }
    }

    // As an earlier design says: the item's number stands in the second place of the index.
    bool takeMarkedItems()
    {
        // The ordered map puts the items in the order of their numbers, whatever their places on
        // the slide. The keys are integers, so 10 follows 9; a missing second place counts as 0.
        std::map<std::pair<int, int>, Passages> marked;
        // The search works on a copy, so that giving up below leaves m_texts as it was.
        QVector<int> rest = m_texts;
        QVector<int> shapes = takeWhere(rest, [&](int shape) {
            const QString type = at(shape).unitType;
            return type.endsWith("_h_a") || type.endsWith("_h_f") || type == "l_t";
        });
        // Headings have to come first, because the first text under a key becomes the top of that
        // item. Within headings and within details the reading order stays.
        std::stable_partition(shapes.begin(), shapes.end(),
                              [&](int shape) { return at(shape).unitType.endsWith('a'); });
        for (const int shape : qAsConst(shapes)) {
            const QString index = at(shape).unitIndex;
            Passages& all = marked[{index.section('_', 0, 0).toInt(), index.section('_', 1, 1).toInt()}];
            // Asked before the loop, as the shape's own first passage would otherwise make its
            // later ones look like details of another shape.
            const bool hasHeading = !all.isEmpty();
            for (Passage passage : passagesOf(m_content, shape)) {
                // Below a heading, details at levels 0 and 1 become 1 and 2. Without one, the
                // first passage leads the item and the others go at least one deeper: 0, 0, 1
                // becomes 0, 1, 1.
                passage.level = hasHeading ? passage.level + 1 : all.isEmpty() ? 0 : std::max(1, passage.level);
                all += passage;
            }
        }
        // One group alone is no list, so its texts go back to be read as ordinary boxes.
        if (marked.size() < 2)
            return false;
        for (const auto& [number, passages] : marked)
            m_reading.items += itemsOf(passages);
        m_texts = rest;
        return true;
    }

    // Many boxes, or boxes that stand in no rows and columns, mean something by their places.
    bool areLabels() const
    {
        // Sharing a left edge, a top edge or a middle line with one other box is enough, within a
        // small tolerance.
        const auto isAligned = [&](int shape) {
            return std::any_of(m_texts.begin(), m_texts.end(), [&](int other) {
                const QRectF one = at(shape).box, there = at(other).box;
                return other != shape &&
                       std::min({std::abs(one.left() - there.left()), std::abs(one.top() - there.top()),
                                 std::abs(one.center().x() - there.center().x()),
                                 std::abs(one.center().y() - there.center().y())}) < 12 * m_scale;
            });
        };
        // With four to twelve boxes, one may stand out of line: of 5 boxes, 4 aligned ones are
        // still a layout, 3 make them labels. Three boxes or fewer are never labels.
        return m_texts.size() > mostBoxes ||
               (m_texts.size() > 3 && std::count_if(m_texts.begin(), m_texts.end(), isAligned) < m_texts.size() - 1);
    }

    // "Contact: ..." below the bullets, behind a blank line or in smaller letters where these begin, and what follows
    // it. Thanks to the audience are no point, however they are marked, nor are a few words that alone stand apart.
    void takeClosingLines(Passages& passages)
    {
        constexpr int fewest = 2, most = 3; // points, lines
        // First the last passage alone is tried. The size is checked before anything else because
        // standsAloneBelow needs a first and a last passage that differ.
        if (const QString last = passages.isEmpty() ? QString() : textOf(m_content, passages.last().parts).trimmed();
            passages.size() > fewest && m_reading.note.isEmpty() && widthOf(last) <= shortLine &&
            (beginsWithThanks(last) || standsAloneBelow(passages))) {
            m_reading.note = {passages.takeLast()};
            return;
        }
        const auto isPoint = [](const Passage& one) { return one.mark != Mark::None; };
        // Otherwise the box must begin with at least two marked points, and all that follows the
        // last of this first run is the candidate for the note.
        const auto end = std::find_if_not(passages.begin(), passages.end(), isPoint);
        const int points = int(end - passages.begin()), lines = passages.size() - points;
        if (points < fewest || lines == 0 || lines > most || !m_reading.note.isEmpty())
            return;
        const TextPart& first = end->parts.first();
        // The line above exists, because at least two points of the same box come before this one.
        const SlideLine &line = lineOf(m_content, first), &above = at(first.shape).lines[first.line - 1];
        constexpr double smaller = 0.9;
        // Both signs are needed: below points of size 20 the line must be smaller than 18 and also
        // begin further left. Smaller letters alone could be a remark on the last point.
        const bool isSmaller = line.size > 0 && line.size < smaller * above.size && line.margin < above.margin;
        // One marked, long or numbered passage among the closing lines keeps all of them with the
        // points.
        if ((followsBlankLine(*end) || isSmaller) && std::all_of(end, passages.end(), [&](auto& passage) {
                const QString text = textOf(m_content, passage.parts);
                return !isPoint(passage) && widthOf(text) <= longestCaption && typedNumberLength(text) == 0;
            })) {
            m_reading.note = passages.mid(points);
            passages.resize(points);
        }
    }

    // Of lines that have no other blank one between them.
    bool standsAloneBelow(const Passages& passages) const
    {
        // A blank line between earlier passages means that blank lines are just spacing here, so
        // the last one says nothing. What stands before the first passage doesn't matter and isn't
        // asked.
        return passages.last().level == 0 && passages.last().mark != Mark::Number &&
               followsBlankLine(passages.last()) &&
               std::none_of(passages.begin() + 1, passages.end() - 1,
                            [&](const Passage& one) { return followsBlankLine(one); });
    }

    // Names, dates or an address above the points, with a blank line between them: the last of these lines doesn't lead
    // to the points.
    void takeOpeningLines(Passages& passages)
    {
        constexpr int fewest = 2, most = 4; // lines; one alone is a heading
        const auto isPoint = [](const Passage& one) { return one.mark != Mark::None; };
        const auto first = std::find_if(passages.begin(), passages.end(), isPoint);
        const int lines = int(first - passages.begin());
        // All passages from the first mark on must be points, and at least two of them, so a box
        // that mixes points with plain lines is left whole.
        if (lines < fewest || lines > most || passages.size() - lines < fewest || !m_reading.lead.isEmpty() ||
            !std::all_of(first, passages.end(), isPoint) || !followsBlankLine(*first) ||
            std::any_of(passages.begin(), first,
                        [&](const Passage& line) { return widthOf(textOf(m_content, line.parts)) > longestCaption; }))
            return;
        m_reading.lead = passages.mid(0, lines);
        passages.remove(0, lines);
        // The first point becomes the top level and the others keep their distance from it: 1, 1,
        // 2 becomes 0, 0, 1.
        const int level = passages.first().level;
        for (Passage& passage : passages)
            passage.level = std::max(0, passage.level - level);
    }

    bool followsBlankLine(const Passage& passage) const
    {
        const TextPart& part = passage.parts.first();
        if (part.line == 0)
            return false;
        const SlideLine &line = lineOf(m_content, part), &above = at(part.shape).lines[part.line - 1];
        // Compares offsets in the shape's text, where one separator ends a line. After a line of 5
        // letters that starts at 0, the next one starts at 6; a start at 7 or more means an empty
        // line between.
        return line.start > above.start + above.text.size() + 1;
    }

    void takeItemsOfBox(int shape)
    {
        Passages passages = passagesOf(m_content, shape);
        // The opening lines go first, since the search for closing lines expects the points at the
        // very beginning.
        takeOpeningLines(passages);
        takeClosingLines(passages);
        // A lead that was marked, or found above the points, stays, and the first passage then
        // isn't tried for the role.
        if (m_reading.lead.isEmpty())
            m_reading.lead = takeLead(m_content, passages);
        m_reading.items += itemsOf(passages);
    }

    // The text that stands right below a short line, else beside it, in smaller or lighter letters. Frames may reach
    // into each other.
    int detailOf(int heading) const
    {
        const SlideShape& one = at(heading);
        const bool announces = endsInColon(one.text());
        const bool isShort =
            one.lines.size() <= 2 && widthOfShape(heading) <= (announces ? longestCaption : shortLine * 3 / 2);
        // A longer line may still have a detail, but only within its own group; a short one may
        // find it anywhere near.
        const bool canAnnounceItsGroup = one.group >= 0 && widthOfShape(heading) <= longestCaption;
        if ((!isShort && !canAnnounceItsGroup) || one.lines.first().mark != Mark::None)
            return -1;
        int best = -1;
        const double farthest = 60 * m_scale;
        // Pairs compare their first part first and false is less than true, so a text below wins
        // over one beside, however near that is.
        std::pair nearest(true, farthest); // whether it stands beside the line, and the gap
        for (const int other : m_texts) {
            const SlideShape& text = at(other);
            // Any one sign will do: smaller letters, a bold line above plain ones, or a text much
            // longer than the line.
            const bool isQuieter = text.size() < one.size() - 0.5 ||
                                   (one.lines.first().bold && !text.lines.first().bold) ||
                                   widthOfShape(other) > std::max(shortLine, 2 * widthOfShape(heading));
            // A heading may stand at the foot of its frame, beside the first line of its text.
            const double lower =
                std::max(text.box.top() - one.box.top(), text.seen().top() - one.seen().top()) - one.size() / 2;
            const bool isBelow = lower > 0 && text.seen().bottom() > one.seen().bottom() &&
                                 text.box.left() < one.box.center().x() && one.box.center().x() < text.box.right();
            const bool isBeside = text.box.center().x() > one.box.right() && text.box.top() < one.box.center().y() &&
                                  one.box.center().y() < text.box.bottom();
            // A text beside pays 10 extra, so at a scale of 1 it must be less than 50 away, while
            // one below may be almost 60 away.
            const std::pair distance(!isBelow, gapBetween(one.box, text.box) + (isBelow ? 0 : 10));
            if (other != heading && (isShort || text.group == one.group) &&
                (isQuieter || (announces && !endsInColon(text.text()))) && (isBelow || isBeside) &&
                distance.second < farthest && distance < nearest) {
                best = other;
                nearest = distance;
            }
        }
        return best;
    }

    // The first box leads to the others when it stands above them all, and is one sentence or ends in a colon.
    void takeLeadingBox()
    {
        // Something must remain for the box to lead to, be it another text or a marked item.
        if (m_texts.isEmpty() || !m_reading.lead.isEmpty() || m_texts.size() + m_reading.items.size() < 2)
            return;
        constexpr double clearlyLarger = 1.2;
        const int first = m_texts.first();
        const Passages passages = passagesOf(m_content, first);
        const QRectF box = at(first).seen();
        // Each other box has to begin below the middle of the first and differ from it in lines,
        // width or size. Otherwise the first is just one of several equal boxes and stays an item.
        const auto isUnlike = [&](int other) {
            return other == first ||
                   (at(other).seen().top() >= box.center().y() &&
                    (at(other).lines.size() > 2 || at(other).box.width() < at(first).box.width() * 0.6 ||
                     at(other).size() * clearlyLarger < at(first).size()));
        };
        const bool isAbove = m_reading.items.isEmpty() || box.center().y() < boxOf(m_reading.items.first()).top();
        // With more than two texts, a first box that has a detail of its own is the heading of the
        // first item, not the lead for all.
        const bool isHeading = m_texts.size() > 2 && detailOf(first) >= 0 && at(first).placeholder.isEmpty();
        if (passages.size() == 1 && isAbove && !isHeading && std::all_of(m_texts.begin(), m_texts.end(), isUnlike))
            m_reading.lead = asOnePassage(m_content, m_texts.takeFirst());
    }

    // The smallest empty frame around a text.
    int frameAround(int text) const
    {
        const auto sizeOf = [&](int shape) { return areaOf(at(shape).box); };
        int best = -1;
        // Takes the smallest, so that a card wins over a larger panel behind several cards. A
        // tenth of the words' area may stick out.
        for (int shape = 0; shape < m_content.shapes.size(); ++shape)
            if (at(shape).kind == SlideShape::Kind::Text && at(shape).isPainted && !at(shape).hasText() &&
                !at(shape).isHidden && shareIn(at(text).seen(), at(shape).box) > 0.9 &&
                (best < 0 || sizeOf(shape) < sizeOf(best)))
                best = shape;
        return best;
    }

    // Texts that share a frame are one item, led by the first of them.
    bool takeItemsOfFrames()
    {
        // Everything is gathered here first. A text without a frame, a frame with a single text or
        // fewer than two frames end the attempt with nothing changed, and the boxes are then read
        // one by one.
        QVector<QVector<int>> items;
        QHash<int, int> itemOf; // by its frame
        for (const int text : qAsConst(m_texts)) {
            const int frame = frameAround(text);
            if (frame < 0)
                return false;
            if (!itemOf.contains(frame)) {
                itemOf[frame] = items.size();
                items += QVector<int>();
            }
            items[itemOf[frame]] += text;
        }
        if (items.size() < 2 || std::any_of(items.begin(), items.end(), [](auto& one) { return one.size() < 2; }))
            return false;
        for (const QVector<int>& texts : qAsConst(items)) {
            Passages passages = asOnePassage(m_content, texts.first());
            for (const int text : texts.mid(1))
                for (Passage passage : passagesOf(m_content, text)) {
                    ++passage.level;
                    passages += passage;
                }
            m_reading.items += itemsOf(passages);
        }
        m_boxes = items.size();
        return true;
    }

    // Lists side by side, each below a short line that alone is bold, whatever bullet it has.
    bool areHeadedColumns() const
    {
        const auto isHeaded = [&](int shape) {
            const Passages passages = passagesOf(m_content, shape);
            const auto isBold = [&](const Passage& one) { return lineOf(m_content, one.parts.first()).bold; };
            // The second passage must still be at the top level; if it is already deeper, the list
            // has its ranks and needs no shift.
            return passages.size() > 1 && isBold(passages.first()) && passages[1].level == 0 &&
                   std::none_of(passages.begin() + 1, passages.end(), isBold) &&
                   widthOf(textOf(m_content, passages.first().parts)) <= shortLine;
        };
        const auto isBesideOthers = [&](int shape) {
            return std::all_of(m_texts.begin(), m_texts.end(), [&](int other) {
                const QRectF box = at(shape).box, there = at(other).box;
                // Boxes count as side by side when they overlap in height and neither reaches past
                // the middle of the other, so frames may overlap a little.
                return other == shape || (box.top() < there.center().y() && there.top() < box.center().y() &&
                                          (box.right() <= there.center().x() || there.right() <= box.center().x()));
            });
        };
        return m_texts.size() > 1 && std::all_of(m_texts.begin(), m_texts.end(),
                                                 [&](int shape) { return isHeaded(shape) && isBesideOthers(shape); });
    }

    // Points in a box of their own, further in and smaller than those right above them.
    bool standsBelowPointsOf(int above, int list) const
    {
        constexpr double furtherIn = 8, farthest = 30; // points
        constexpr double smaller = 0.92;
        // The last passage is asked, because a box with points may begin with an unmarked heading.
        const auto isList = [&](int shape) { return passagesOf(m_content, shape).last().mark != Mark::None; };
        const QRectF words = at(list).seen(), others = at(above).seen();
        const double in = words.left() - others.left(), gap = words.top() - others.bottom();
        // The gap may be negative where the boxes reach into each other, so the middle of the
        // lower words must lie below the upper ones. Under letters of size 20 the lower ones must
        // be smaller than 18.4.
        return in > furtherIn * m_scale && words.left() < others.center().x() && words.center().y() > others.bottom() &&
               gap < farthest * m_scale && at(list).size() < smaller * at(above).size() && isList(above) &&
               isList(list);
    }

    void takeItemsOfBoxes()
    {
        takeLeadingBox();
        if (m_reading.items.isEmpty() && takeItemsOfFrames())
            return;
        QHash<int, int> details;
        // Walks over a copy because details leave m_texts on the way. A box already taken as a
        // detail gets none itself, and one that already has a detail can't become the detail of
        // another, so the chain never goes deeper than one step.
        for (const int shape : QVector<int>(m_texts))
            if (const int detail = m_texts.contains(shape) ? detailOf(shape) : -1;
                detail >= 0 && !details.contains(detail)) {
                details[shape] = detail;
                m_texts.removeOne(detail);
            }
        // Counted after the details have gone, as a heading and its detail are one box to the
        // reader.
        m_boxes = m_texts.size();
        const bool areHeaded = areHeadedColumns();
        const auto isCounted = [&](const Passage& one) { return typedNumberLength(textOf(m_content, one.parts)) > 0; };
        int above = -1; // the last box with points of the first rank
        QVector<Passages> lists;
        for (const int shape : qAsConst(m_texts)) {
            Passages passages = details.contains(shape) ? asOnePassage(m_content, shape) : passagesOf(m_content, shape);
            // A card carries its heading as its first line. Two typed numbers in a row, as in "1.
            // ..." and "2. ...", show equal points instead, and these must not be put below one
            // another.
            const bool isCard = m_texts.size() > 1 && at(shape).placeholder.isEmpty() && passages.size() > 1 &&
                                passages.first().mark == Mark::None && passages[1].level == 0 &&
                                !(isCounted(passages[0]) && isCounted(passages[1])) &&
                                (widthOf(textOf(m_content, passages.first().parts)) <= shortLine ||
                                 endsInColon(textOf(m_content, passages.first().parts)));
            // The heading stays at its level and the rest goes one deeper: 0, 0, 1 becomes 0, 1,
            // 2.
            for (int i = 1; (isCard || areHeaded) && i < passages.size(); ++i)
                ++passages[i].level;
            for (Passage passage : details.contains(shape) ? passagesOf(m_content, details[shape]) : Passages()) {
                ++passage.level;
                passages += passage;
            }
            if (above >= 0 && standsBelowPointsOf(above, shape)) {
                for (Passage& passage : passages)
                    ++passage.level;
                // A list to add to exists, since above is set only together with a new one. It
                // stays unchanged here, so a further box is again compared with the box of the
                // first rank.
                lists.last() += passages;
                --m_boxes;
                continue;
            }
            above = shape;
            lists += passages;
        }
        // Items are formed only now, when all lower boxes have joined the lists they belong to.
        for (const Passages& list : qAsConst(lists))
            m_reading.items += itemsOf(list);
        takeLeadingHeading();
    }

    // What stands above all points is none of them; beside a picture it is their heading. Numbers belong to the title.
    void takeLeadingHeading()
    {
        if (m_reading.items.size() != 1 || m_reading.items.first().heading.isEmpty() || !m_reading.objects.isEmpty())
            return;
        const Passages lead = m_reading.lead + m_reading.items.first().heading;
        const QVector<SlideItem> points = itemsOf(m_reading.items.first().detail);
        // Moving the heading up pays only if its details then make at least two items; otherwise
        // the one item stays whole.
        if (points.size() < 2 || std::any_of(lead.begin(), lead.end(), [&](const Passage& one) {
                return isNumeral(textOf(m_content, one.parts));
            }))
            return;
        m_reading.lead = lead;
        m_reading.items = points;
    }

    // The one above leads to it, the other says what follows.
    void takeLinesAroundTable()
    {
        QVector<SlideItem>& items = m_reading.items;
        const auto isLine = [&](const SlideItem& item) {
            return item.heading.isEmpty() && item.detail.size() == 1 && item.detail.first().mark == Mark::None &&
                   widthOf(textOf(m_content, item.detail)) <= longestCaption;
        };
        if (m_reading.objects.size() != 1 || kindOf(m_content, m_reading.objects.first()) != SlideShape::Kind::Table ||
            items.size() != 2 || !std::all_of(items.begin(), items.end(), isLine) || !m_reading.lead.isEmpty() ||
            !m_reading.note.isEmpty())
            return;
        const QRectF table = m_reading.objects.first().box;
        // A line that reaches with its middle into the table's height is neither before nor after
        // it, so both stay items.
        if (boxOf(items.first()).center().y() > table.top() || boxOf(items.last()).center().y() < table.bottom())
            return;
        m_reading.lead = items.first().passages();
        m_reading.note = items.last().passages();
        items.clear();
    }

    // Each object has a caption, or stands level with one point, or above it.
    void pairObjectsWithItems()
    {
        QVector<SlideObject>& objects = m_reading.objects;
        QVector<SlideItem>& items = m_reading.items;
        const bool haveCaptions =
            std::none_of(objects.begin(), objects.end(), [](auto& one) { return one.caption.isEmpty(); });
        if (objects.size() < 2)
            return;
        // The captions themselves become the items. A single item that is already there moves to
        // the lead, and if the lead is taken the objects keep their captions.
        if (haveCaptions && items.size() <= 1 && (items.isEmpty() || m_reading.lead.isEmpty())) {
            if (!items.isEmpty())
                m_reading.lead = items.takeFirst().passages();
            // The caption is moved out of the object, so that the same words don't appear in both
            // places.
            for (int i = 0; i < objects.size(); ++i)
                items.append({{}, {}, {}, std::exchange(objects[i].caption, {}), i});
            m_reading.isProse = false;
            return;
        }
        if (objects.size() != items.size())
            return;
        // Checks all pairs before any is written, so one that doesn't fit leaves every item
        // without an object.
        for (int i = 0; i < items.size(); ++i) {
            const QRectF point = boxOf(items[i]), object = objects[i].box;
            const bool isLevel = point.top() < object.bottom() && object.top() < point.bottom();
            const bool isInColumn = object.left() < point.center().x() && point.center().x() < object.right();
            // Pictures in a row are level with all points of a list beside them.
            const bool isInRow = i > 0 && objects[i - 1].box.bottom() > object.center().y();
            const bool isInList = i > 0 && boxOf(items[i - 1]).bottom() < point.center().y();
            if ((!isLevel && !isInColumn) || (isInRow && isInList) || !objects[i].caption.isEmpty())
                return;
        }
        for (int i = 0; i < items.size(); ++i)
            items[i].object = i;
    }

    const SlideContent& m_content;
    const double m_scale;
    Reading& m_reading;
    QVector<int> m_texts; // that belong to no item yet
    // Frames or boxes that were read as items, without details and lists that joined another box.
    // Stays 0 where a single text was split into points.
    int m_boxes = 0;
    bool m_areLabels = false;
};

} // namespace

// Works on its own copy of the texts and writes to the reading in place: captions may move from
// its objects into its items.
BodyItems readItems(const SlideContent& content, const QVector<int>& texts, Reading& reading)
{
    return ItemReader(content, texts, reading).run();
}
