#include "service/composing/tidying/tidying.h"

#include "service/composing/changes/meant_places.h"
#include "service/composing/page/ownlook.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/joints.h"
#include "service/composing/tidying/page_marks.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/parts/covers.h"
#include "service/reading/texts/points.h"

#include <QCryptographicHash>

// In its row: its number or a badge right beside it, and what is noted at the page's other end, such as a version.
static QVector<int> signsOfTitle(const SlideContent& content, const Reading& drawing)
{
    constexpr double farthest = 2.5, highest = 2; // of the title's height
    constexpr double lowest = 0.25;               // of the page
    constexpr double smaller = 0.8;               // than the title's letters
    const int title = drawing.title.isEmpty() ? -1 : drawing.title.first().parts.first().shape;
    const QRectF words = title < 0 ? QRectF() : content.shapes[title].seen();
    if (words.isEmpty() || words.center().y() > lowest * content.size.height())
        return {};
    const auto isNote = [&](int shape) {
        const SlideShape& one = content.shapes[shape];
        const QRectF box = one.seen();
        const QRectF below(box.left(), box.bottom(), box.width(), farthest * box.height());
        return one.lines.size() == 1 && !one.isPainted && one.size() < smaller * content.shapes[title].size() &&
               box.top() > words.top() - 1 && box.bottom() < words.bottom() + 1 &&
               std::none_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
                   return other != shape && content.shapes[other].seen().intersects(below);
               });
    };
    QVector<int> signs;
    for (const int shape : drawing.body) {
        const SlideShape& one = content.shapes[shape];
        const QRectF box = one.seen();
        const bool isBeside = (!one.hasText() || isSign(one.text())) && box.height() < highest * words.height() &&
                              box.width() < highest * words.height() &&
                              gapBetween(box, words) < farthest * words.height();
        const bool isLevel = box.top() < words.center().y() && box.bottom() > words.center().y();
        if (one.group < 0 && one.kind == SlideShape::Kind::Text && ((isLevel && isBeside) || isNote(shape)))
            signs += shape;
    }
    return signs;
}

// Lines between parts of the drawing belong to it, and so does all that they lead to. Alone they may seem to be
// ornaments, and a box at the top a headline.
static void takeJoined(const SlideContent& content, Reading& drawing)
{
    constexpr double near = 2, beside = 6; // points
    constexpr double below = 3;            // sizes of letters, to a line of words
    constexpr double footZone = 0.9;
    const int title = drawing.title.isEmpty() ? -1 : drawing.title.first().parts.first().shape;
    const auto topOf = [&](int shape) { return content.shapes[shape].group < 0 ? shape : content.shapes[shape].group; };
    QVector<int> ends, ids, lines;
    QVector<QRectF> boxes;
    for (int shape = 0; shape < content.shapes.size(); ++shape) {
        const SlideShape& one = content.shapes[shape];
        if (one.isHidden || !one.node || drawing.footers.contains(shape) || drawing.grounds.contains(shape))
            continue;
        if (one.kind == SlideShape::Kind::Line)
            lines += shape;
        if (!one.isPainted || one.kind != SlideShape::Kind::Text || !one.placeholder.isEmpty())
            continue;
        ends += shape;
        ids += idOf(one.node);
        boxes += one.box;
    }
    const QVector<bool> areNames(boxes.size(), false);
    const auto joinedBy = [&](int line) {
        QVector<int> joined{topOf(line)};
        if (const auto joint = jointOf(content.shapes[line], line, boxes, ids, areNames, content.scale()))
            return joined + QVector<int>{topOf(ends[joint->from]), topOf(ends[joint->to])};
        const QRectF reach = grown(content.shapes[line].bounds(), near * content.scale());
        for (int i = 0; i < ends.size(); ++i) // also from a box to itself
            if (reach.intersects(boxes[i]))
                joined += topOf(ends[i]);
        return joined;
    };
    const auto isOfBody = [&](int shape) { return drawing.body.contains(shape); };
    const auto take = [&](int shape) {
        drawing.body += shape;
        drawing.head.removeOne(shape);
        drawing.fixed.removeOne(shape);
        if (shape == title)
            drawing.title.clear();
    };
    bool isDrawn = false;
    for (bool changes = true; changes;) {
        changes = false;
        for (const int line : qAsConst(lines)) {
            const QVector<int> joined = joinedBy(line);
            if (joined.size() < 2 || std::none_of(joined.begin(), joined.end(), isOfBody))
                continue;
            isDrawn = true;
            for (const int shape : joined)
                if (!isOfBody(shape)) {
                    take(shape);
                    changes = true;
                }
        }
    }
    QRectF all;
    for (const int shape : qAsConst(drawing.body))
        all |= content.shapes[shape].seen();
    const auto touches = [&](const SlideShape& label) {
        const QRectF words = label.seen();
        const bool isBelow = label.hasText() && label.lines.size() == 1 && words.height() < 2 * label.size() &&
                             words.top() > all.bottom() && words.center().x() > all.left() &&
                             words.right() < all.right();
        const double farthest = isBelow ? below * label.size() : beside * content.scale();
        return label.hasText() && words.bottom() < footZone * content.size.height() &&
               std::any_of(drawing.body.begin(), drawing.body.end(),
                           [&](int shape) { return gapBetween(content.shapes[shape].seen(), words) < farthest; });
    };
    for (int shape = 0; isDrawn && shape < content.shapes.size(); ++shape) // numbers, signs and labels among it
        if (const SlideShape& one = content.shapes[shape];
            one.group < 0 && shape != title && !one.isHidden && one.placeholder.isEmpty() &&
            (one.unitType.isEmpty() || one.hasText()) && !isOfBody(shape) && !drawing.footers.contains(shape) &&
            !drawing.grounds.contains(shape) &&
            (touches(one) || shareIn(one.seen(), grown(all, near * content.scale())) > 0.9))
            take(shape);
}

// The lowest box of a drawing, such as the last street of a plan, passes for a note. It begins and ends where others
// do.
static QVector<int> boxesAmongNotes(const SlideContent& content, const Reading& reading, const Reading& drawing)
{
    constexpr double nearly = 1; // points
    QVector<int> boxes;
    for (const Passage& note : reading.note) {
        const int text = note.parts.first().shape;
        const QRectF& own = content.shapes[text].box;
        if (content.shapes[text].isPainted && !drawing.body.contains(text) &&
            std::any_of(drawing.body.begin(), drawing.body.end(), [&](int other) {
                const SlideShape& there = content.shapes[other];
                return there.isPainted && there.hasText() && std::abs(there.box.left() - own.left()) < nearly &&
                       std::abs(there.box.right() - own.right()) < nearly;
            }))
            boxes += text;
    }
    return boxes;
}

Reading drawingOn(const SlideContent& content, const Reading& reading, const PageMarks& marks, bool withJoined)
{
    constexpr double footZone = 0.94;
    const auto isAtFoot = [&](int shape) { // a footer that is no placeholder
        const SlideShape& one = content.shapes[shape];
        return one.hasText() && one.seen().center().y() > footZone * content.size.height();
    };
    Reading drawing = withBodyAsFigure(content, reading);
    if (reading.isCover()) {
        drawing.body.clear();
        for (const int shape : shapesThatGo(content, withTitleInBody(content, reading), true))
            if (!content.shapes[shape].isHidden && !isAtFoot(shape))
                drawing.body += shape;
        for (const SlideObject& object : reading.objects)
            drawing.body += object.shapes;
        drawing.head.erase(std::remove_if(drawing.head.begin(), drawing.head.end(),
                                          [&](int shape) { return drawing.body.contains(shape); }),
                           drawing.head.end());
        drawing.title.clear();
    } else {
        drawing.body += captionsAmongNotes(content, reading);
        const QVector<int> boxes = boxesAmongNotes(content, reading, drawing);
        drawing.body += boxes;
        drawing.note.erase(
            std::remove_if(drawing.note.begin(), drawing.note.end(),
                           [&](const Passage& note) { return boxes.contains(note.parts.first().shape); }),
            drawing.note.end());
        if (withJoined)
            takeJoined(content, drawing);
    }
    for (const int sign : signsOfTitle(content, drawing)) {
        drawing.body.removeOne(sign);
        drawing.head += sign;
    }
    const auto isFramed = [&](int shape) {
        const SlideShape& one = content.shapes[shape];
        return one.kind == SlideShape::Kind::Picture && one.group < 0 && marks.frame(one.bounds());
    };
    const auto framed = std::stable_partition(drawing.body.begin(), drawing.body.end(), std::not_fn(isFramed));
    if (framed != drawing.body.begin()) {
        std::copy(framed, drawing.body.end(), std::back_inserter(drawing.fixed));
        drawing.body.erase(framed, drawing.body.end());
    }
    for (Passages* texts : {&drawing.subtitle, &drawing.byline, &drawing.number, &drawing.lead})
        texts->clear();
    drawing.note.erase(
        std::remove_if(drawing.note.begin(), drawing.note.end(),
                       [&](const Passage& note) { return !drawing.body.contains(note.parts.first().shape); }),
        drawing.note.end());
    drawing.items.clear();
    drawing.spent.clear();
    drawing.objects.clear();
    if (!drawing.body.isEmpty())
        drawing.objects += objectOf(content, drawing.body);
    return drawing;
}

bool Drawing::rearrange(const QString& name, Heights& heights)
{
    static const QHash<QString, bool (Drawing::*)(Heights&)> all{
        {"beside", &Drawing::layBeside},   {"joined", &Drawing::layJoined},   {"filled", &Drawing::layFilled},
        {"split", &Drawing::laySplit},     {"parts", &Drawing::laySameParts}, {"listing", &Drawing::layListing},
        {"remarks", &Drawing::layRemarks}, {"album", &Drawing::layAlbum}};
    const auto found = all.find(name);
    return found != all.end() && (this->*found.value())(heights);
}

// In the show some of it enters only after a while: cards would stand there empty.
static bool comesInParts(const Drawing& drawing)
{
    return std::any_of(drawing.body.begin(), drawing.body.end(),
                       [&](int shape) { return drawing.entering.contains(idOf(drawing.at(shape).node)); });
}

constexpr int atSide = 1, inCorner = 2; // of the page's edges

// A single figure from beyond the page, which cuts it off at so many edges at most, and would float anywhere else. So
// would one that hangs there on what it is grouped with. Art around the page has its place in any arrangement.
static bool hasPeekingFigure(const Drawing& drawing, int mostEdges)
{
    return std::any_of(drawing.body.begin(), drawing.body.end(), [&](int shape) {
        const SlideShape& one = drawing.at(shape);
        const QRectF &page = drawing.page, box = grown(drawing.at(drawing.topOf(shape)).box, 1);
        const int edges = (box.left() < page.left()) + (box.top() < page.top()) + (box.right() > page.right()) +
                          (box.bottom() > page.bottom());
        return one.kind == SlideShape::Kind::Picture && !one.isHidden && edges > 0 && edges <= mostEdges &&
               (drawing.melts(shape) || drawing.order.subjectOf(one).isSeeThrough);
    });
}

// Panels around figures, or beside them, are only welcome along with larger letters; tables have a ground of their own.
static bool earnsPanels(const Drawing& drawing)
{
    return (drawing.isClearlyLarger() && drawing.tables.isEmpty()) ||
           std::all_of(drawing.body.begin(), drawing.body.end(),
                       [&](int shape) { return drawing.at(shape).hasText() || !drawing.isSeen(shape); });
}

// A slide's mark: the words that it had when it was tidied.
static const QString tidiedWords = "OVO_VQ_SLIDE_TIDIED_WORDS";

static QString digestOfWords(const SlideContent& content)
{
    QCryptographicHash digest(QCryptographicHash::Md5);
    for (const SlideShape& shape : content.shapes)
        digest.addData(shape.text().toUtf8());
    return digest.result().toHex();
}

std::optional<Heights> tidy(SlideFile& slide, const TidyingOrder& order)
{
    Heights heights;
    Drawing drawing(slide, order);
    const pugi::xml_node page = slide.shapeTree().parent();
    QMap<QString, QString> tags = slide.tags(page);
    const QString words = digestOfWords(order.content);
    const bool moves = order.caution < keepsPlaces;
    const bool isNew = tags.value(tidiedWords) != words && !drawing.hasOurs(); // else it would grow each time
    const auto finish = [&] {
        if (isNew)
            drawing.closeGaps();
        tags[tidiedWords] = words;
        slide.setTags(page, tags);
        drawing.write();
        return heights;
    };
    bool changes = isNew && drawing.joinBrokenLines();
    changes |= order.hasNewTitle;
    changes |= isNew && drawing.widenTornTexts();
    changes |= isNew && drawing.holdWords();
    const bool opens = order.drawing.isCover() || (order.drawing.title.isEmpty() && opensDeck(order.content));
    if (opens && !order.rearrangement.isEmpty())
        return {};
    if (isNew && opens && moves) {
        bool isLarger = drawing.enlargeCover(heights, true);
        if (!isLarger && !order.keepsPaper && drawing.setCover(heights))
            return finish();
        isLarger = isLarger || drawing.setBlockOfCover(heights) || drawing.enlargeCover(heights, false);
        isLarger |= drawing.enlargePictureOfCover();
        if (isLarger) {
            drawing.mendInks();
            return finish();
        }
    }
    changes |= isNew && moves && drawing.clearHeadline();
    changes |= isNew && drawing.liftOffArt();
    changes |= isNew && drawing.wrapChartTitles();
    changes |= isNew && drawing.showHiddenBars();
    const bool arranges = moves && !order.staysPut;
    if (arranges)
        drawing.alignRows(); // which is hard to see
    else
        drawing.area = drawing.areaBelow(drawing.room.top());
    const bool comesInTurns = comesInParts(drawing);
    const bool mayHold = isNew && !order.keepsGround && !comesInTurns;
    bool holds = false, isPainted = false;
    if (!order.rearrangement.isEmpty()) {
        if (!isNew || !drawing.rearrange(order.rearrangement, heights))
            return {};
        changes = holds = true;
    } else if (isNew) {
        changes |= holds = !order.keepsGround && drawing.calmGround();
        const bool mayGrow = !hasPeekingFigure(drawing, atSide); // in its corner art grows along with the rest
        const bool mayPart = !hasPeekingFigure(drawing, inCorner);
        const bool isLaidOut =
            arranges && (drawing.growTables(heights) || (mayPart && drawing.takeSides(heights, comesInTurns)) ||
                         (mayPart && (drawing.layPictures(comesInTurns) || drawing.spreadOut(heights, comesInTurns))) ||
                         (mayGrow && drawing.grow()));
        *order.enlarges = !isLaidOut && moves && !order.keepsPicture && drawing.enlargePicture();
        changes |= isLaidOut || *order.enlarges;
        changes |= arranges && drawing.levelPhotos();
        changes |= arranges && order.caution < keepsLetters && drawing.partTexts(heights, mayHold);
        changes |= arranges && order.caution < raisesNone && !order.drawing.isCover() && drawing.growPanels(heights);
        changes |= arranges && order.caution < raisesNone && !order.drawing.isCover() && drawing.growColumns(heights);
        changes |= order.caution < raisesNone && drawing.fillBoxesOfCode(heights);
        const bool raises = order.caution < raisesNone && drawing.raiseLetters(heights);
        changes |= raises;
        drawing.fitCalmGround();
        drawing.centreArrows();
    }
    changes |= isNew && order.caution < raisesNone && drawing.growLabelsInPlace();
    changes |= drawing.mendInks();
    changes |= drawing.mendHeadsOfTables();
    changes |= drawing.fillBoxes();
    if (order.drawing.isCover()) {
        isPainted = isNew && !order.keepsPaper && drawing.paintCover();
        changes |= isPainted;
    } else {
        holds |= mayHold && !holds && (drawing.markStrongRow() || (earnsPanels(drawing) && drawing.putGroupsOnCards()));
        changes |= holds;
    }
    const bool isDecorated = isNew && !isPainted && drawing.decorate(heights, mayHold && !holds, earnsPanels(drawing));
    changes |= isDecorated;
    // Designs for covers set their words anew, which costs more than it gains.
    const bool goesOn = order.needsLines && *order.needsLines;
    if (!changes && !goesOn && !isNew)
        return {}; // else the slide as it is comes before all other looks
    return finish();
}
