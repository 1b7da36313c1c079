#include "service/composing/page/ownlook.h"

#include "service/composing/changes/harm.h"
#include "service/composing/page/margins.h"
#include "service/composing/page/sheet.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

constexpr int columns = 160;        // of the grid that the ground is looked at in
constexpr int strongEdge = 22;      // between neighbours, in one of red, green and blue
constexpr double otherGround = 2.1; // contrast
constexpr double clearance = 10;    // points
constexpr double leastClear = 0.14; // share of the slide

// Ground and head of a design lie on the slide, among the panels of its body.
bool isOfFormerHead(const SlideContent& content, const Reading& reading, const SlideShape& shape)
{
    constexpr double headZone = 0.2;
    if (shape.unitType != "i")
        return false;
    const QRectF page({}, content.size);
    const auto reachesEdge = [&](const SlideShape& one) { return !holds(grown(page, -2), one.box); };
    QRectF body;
    for (const int part : reading.body)
        body |= content.shapes[part].box;
    if (reading.isCover()) {
        for (const Passages* text : {&reading.title, &reading.subtitle, &reading.byline, &reading.number})
            for (const Passage& passage : *text)
                body |= content.shapes[passage.parts.first().shape].box;
        return reachesEdge(shape) || gapBetween(shape.box, body) > 24 * content.scale();
    }
    const auto isFrameBelow = [&](int other) {
        const SlideShape& one = content.shapes[other];
        return one.unitType == "i" && one.box.bottom() > page.height() * headZone && !reachesEdge(one) &&
               holds(grown(one.box, 1), shape.box);
    };
    const bool isOnFrame = std::any_of(reading.spent.begin(), reading.spent.end(), isFrameBelow);
    return reachesEdge(shape) || !grown(shape.box, 12).intersects(body) ||
           (shape.box.bottom() < page.height() * headZone && !isOnFrame);
}

template<class Content>
auto& titleOf(Content& content, const Reading& reading)
{
    return content.shapes[reading.title.first().parts.first().shape];
}

bool isAboveBody(const SlideShape& title, const QRectF& letters, const QSizeF& page)
{
    return letters.center().y() < page.height() * 0.3 && title.box.width() > page.width() * 0.4;
}

void dropOwnSizes(const pugi::xml_node& text)
{
    for (const char* letters : {"a:rPr", "a:endParaRPr"})
        for (pugi::xml_node one : descendants(text, letters))
            one.remove_attribute("sz");
}

QRectF bodyAreaOf(const SlideFile& slide, const QString& page)
{
    QRectF area;
    for (const pugi::xml_node shape : shapesIn(slide.root(page).child("p:cSld").child("p:spTree")))
        if (placeholderKind(shape) == "body")
            area |= Inheritance(slide, shape).box();
    return area;
}

QRectF usedBy(const SlideContent& content, const Reading& reading)
{
    QRectF used;
    for (const SlideObject& object : reading.objects)
        used |= object.box;
    for (const int shape : reading.body)
        used |= content.shapes[shape].seen();
    return used;
}

// It stays in its columns, whatever room there is beside the page's art. Null without one.
QRectF tableIn(const SlideContent& content, const Reading& reading)
{
    for (const SlideObject& object : reading.objects)
        if (kindOf(content, object) == SlideShape::Kind::Table)
            return object.box;
    return {};
}

struct Grid {
    QSize size;
    std::vector<bool> isTaken;
};

// Photos and old paper have specks and creases all over, which words may lie on. Those only at the edges are ornaments.
void dropSpecks(Grid& grid, const std::vector<bool>& isFaint, const QRect& area)
{
    constexpr size_t mostOfSpeck = 8; // cells
    const auto cell = [&](const QPoint& at) { return size_t(at.y()) * grid.size.width() + at.x(); };
    std::vector<bool> isKnown(grid.isTaken.size());
    const QRect middle = area.adjusted(area.width() / 4, area.height() / 4, -area.width() / 4, -area.height() / 4);
    std::vector<QPoint> specks;
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x) {
            std::vector<QPoint> patch;
            const auto add = [&](const QPoint& at) {
                if (!area.contains(at) || !grid.isTaken[cell(at)] || isKnown[cell(at)])
                    return;
                isKnown[cell(at)] = true;
                patch.push_back(at);
            };
            add({x, y});
            for (size_t i = 0; i < patch.size(); ++i)
                for (const QPoint& by : {QPoint(-1, 0), {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, 1}, {-1, 1}, {1, -1}})
                    add(patch[i] + by);
            if (patch.size() <= mostOfSpeck &&
                std::all_of(patch.begin(), patch.end(), [&](const QPoint& at) { return isFaint[cell(at)]; }))
                specks.insert(specks.end(), patch.begin(), patch.end());
        }
    if (std::any_of(specks.begin(), specks.end(), [&](const QPoint& at) { return middle.contains(at); }))
        for (const QPoint& at : specks)
            grid.isTaken[cell(at)] = false;
}

// Soft light and the like, which has no clear edge but another hue than the ground. Shades of the page change slowly.
bool beginsSoftly(const QImage& sample, const QPoint& at, QRgb ground)
{
    constexpr int reach = 3, clearly = 18; // cells; of 255
    const auto differ = [](QRgb a, QRgb b) {
        return std::max(std::abs(qRed(a) - qBlue(a) - qRed(b) + qBlue(b)),
                        std::abs(qRed(a) - qGreen(a) - qRed(b) + qGreen(b))) > clearly;
    };
    const QRgb own = sample.pixel(at);
    return differ(own, ground) && (differ(own, sample.pixel(std::max(0, at.x() - reach), at.y())) ||
                                   differ(own, sample.pixel(at.x(), std::max(0, at.y() - reach))));
}

// The page's ground as far as it shades off slowly from its middle, and letters that are read there still are.
std::vector<bool> shadesOf(const QImage& sample, const QRect& area, const QColor& ground)
{
    constexpr int slowly = 5; // of 255, from one cell to the next
    const QColor ink = contrast(ground, Qt::white) > contrast(ground, Qt::black) ? Qt::white : Qt::black;
    const auto cell = [&](const QPoint& at) { return size_t(at.y()) * sample.width() + at.x(); };
    const auto isNear = [](QRgb a, QRgb b) {
        return std::max({std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)),
                         std::abs(qBlue(a) - qBlue(b))}) <= slowly;
    };
    std::vector<bool> isShade(size_t(sample.width()) * sample.height());
    std::vector<QPoint> found;
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x)
            if (isNear(sample.pixel(x, y), ground.rgb())) {
                isShade[cell({x, y})] = true;
                found.emplace_back(x, y);
            }
    for (size_t i = 0; i < found.size(); ++i)
        for (const QPoint& by : {QPoint(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
            const QPoint at = found[i] + by;
            if (area.contains(at) && !isShade[cell(at)] && isNear(sample.pixel(at), sample.pixel(found[i])) &&
                contrast(sample.pixel(at), ink) >= visibleContrast) {
                isShade[cell(at)] = true;
                found.push_back(at);
            }
        }
    return isShade;
}

Grid ornamentsOf(const QImage& sample, const QRect& area, bool seesSoftOnes = false)
{
    std::vector<QRgb> middle;
    for (int y = area.top() + area.height() / 4; y <= area.bottom() - area.height() / 4; ++y)
        for (int x = area.left() + area.width() / 4; x <= area.right() - area.width() / 4; ++x)
            middle.push_back(sample.pixel(x, y));
    const auto median = middle.begin() + middle.size() / 2;
    std::nth_element(middle.begin(), median, middle.end(), [](QRgb a, QRgb b) { return qGray(a) < qGray(b); });
    const QColor ground = middle.empty() ? QColor(Qt::white) : QColor(*median);

    const auto differ = [](QRgb a, QRgb b) {
        return std::max({std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)), std::abs(qBlue(a) - qBlue(b))}) >
               strongEdge;
    };
    Grid grid{sample.size(), std::vector<bool>(size_t(sample.width()) * sample.height(), true)};
    std::vector<bool> isFaintCell = shadesOf(sample, area, ground);
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x) {
            const QRgb pixel = sample.pixel(x, y);
            const bool isEdge = differ(pixel, sample.pixel(std::max(0, x - 1), y)) ||
                                differ(pixel, sample.pixel(x, std::max(0, y - 1)));
            const bool isFaint = contrast(pixel, ground) < 1.25 &&
                                 contrast(sample.pixel(std::max(0, x - 1), std::max(0, y - 1)), ground) < 1.25;
            const size_t cell = size_t(y) * sample.width() + x;
            isFaintCell[cell] = isFaintCell[cell] || contrast(pixel, ground) <= otherGround;
            grid.isTaken[cell] = (isEdge && !isFaint) || !isFaintCell[cell] ||
                                 (seesSoftOnes && beginsSoftly(sample, {x, y}, ground.rgb()));
        }
    dropSpecks(grid, isFaintCell, area);
    return grid;
}

// That holds these columns; null where something stands in them all.
QRect largestFree(const Grid& grid, const QRect& spanned = {})
{
    QRect best;
    std::vector<int> heights(grid.size.width()); // of the free cells above each
    for (int y = 0; y < grid.size.height(); ++y)
        for (int x = 0; x < grid.size.width(); ++x) {
            heights[x] = grid.isTaken[size_t(y) * grid.size.width() + x] ? 0 : heights[x] + 1;
            for (int left = x, height = heights[x]; left >= 0 && (height = std::min(height, heights[left])) > 0; --left)
                if ((spanned.isEmpty() || (left <= spanned.left() && x >= spanned.right())) &&
                    (x - left + 1) * height > best.width() * best.height())
                    best = {left, y - height + 1, x - left + 1, height};
        }
    return best;
}

// Where rules of the deck, or the edges of its panels, run across most of the area.
std::vector<double> edgesAcross(const QRectF& area, const QSizeF& page, const QImage& bare)
{
    constexpr int visible = 4;                // of 255, from one row to the next; shades run more softly
    constexpr double calm = 0.05, most = 0.4; // of the area's width; lines may be dotted
    const QTransform toPixels = transformBetween({{}, page}, bare.rect());
    const QRect pixels = toPixels.mapRect(area).toAlignedRect() & bare.rect();
    std::vector<double> edges;
    double before = 1;
    for (int y = pixels.top() + 1; y <= pixels.bottom(); ++y) {
        int differing = 0;
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const QRgb one = bare.pixel(x, y), above = bare.pixel(x, y - 1);
            differing += std::max({std::abs(qRed(one) - qRed(above)), std::abs(qGreen(one) - qGreen(above)),
                                   std::abs(qBlue(one) - qBlue(above))}) >= visible;
        }
        const double share = double(differing) / pixels.width();
        if (before < calm && share > most)
            edges.push_back(toPixels.inverted().map(QPointF(0, y)).y());
        before = share;
    }
    return edges;
}

// The area between the panel or rule of the page's title and that of its foot.
QRectF betweenHeadAndFoot(QRectF area, const QSizeF& page, const QImage& bare, double air)
{
    constexpr double upper = 0.3, lower = 0.7; // of the page
    const QRectF head = area & QRectF(0, 0, page.width(), upper * page.height());
    const QRectF foot = area.adjusted(0, 0, 0, air) & QRectF(0, lower * page.height(), page.width(), page.height());
    if (const std::vector<double> edges = edgesAcross(head, page, bare); !edges.empty())
        area.setTop(std::max(area.top(), edges.back() + air));
    if (const std::vector<double> edges = edgesAcross(foot, page, bare); !edges.empty())
        area.setBottom(std::min(area.bottom(), edges.front() - air));
    return area;
}

// Small words at its foot melt into the page's ground where one looks at it coarsely. Panels leave them some air.
QRectF aboveSmallWords(QRectF room, const QSizeF& page, const QImage& bare, double air)
{
    constexpr double clear = 1.5, most = 0.3; // contrast; of the room's width, bars have more
    const QTransform toPixels = transformBetween({{}, page}, bare.rect());
    const QRect pixels =
        toPixels.mapRect(QRectF(room.left(), room.bottom(), room.width(), air)).toAlignedRect() & bare.rect();
    for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
        int marks = 0;
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            marks += contrast(bare.pixelColor(x, y), bare.pixelColor(pixels.left(), y)) > clear;
        if (marks > 0 && marks < most * pixels.width()) {
            room.setBottom(std::min(room.bottom(), toPixels.inverted().map(QPointF(0, y)).y() - air));
            return room;
        }
    }
    return room;
}

} // namespace

Reading withTitleInBody(const SlideContent& content, Reading reading)
{
    if (reading.title.isEmpty())
        return reading;
    const QRectF page({}, content.size), title = titleOf(content, reading).seen();
    const auto isOfTitle = [&](int shape) {
        const QRectF box = content.shapes[shape].bounds();
        return holds(grown(page, -2), box) && gapBetween(box, title) < 24 * content.scale();
    };
    const auto rest = std::stable_partition(reading.head.begin(), reading.head.end(), isOfTitle);
    reading.spent += QVector<int>(reading.head.begin(), rest);
    reading.head.erase(reading.head.begin(), rest);
    return reading;
}

QVector<int> shapesThatGo(const SlideContent& content, Reading reading, bool keepsHead)
{
    if (keepsHead && !reading.isCover())
        reading.title.clear();
    QVector<int> shapes = keepsHead ? reading.spent : reading.spent + reading.head;
    reading.forEachText([&](const TextParts& parts) {
        for (const TextPart& part : parts)
            shapes += part.shape;
    });
    QVector<int> going;
    const auto isHotspot = [](const SlideShape& shape) {
        return !shape.isPainted && !shape.hasText() && linkOf(shape.node);
    };
    for (const int shape : qAsConst(shapes))
        if (content.shapes[shape].group < 0 && !going.contains(shape) && !isHotspot(content.shapes[shape]) &&
            !(keepsHead && isOfFormerHead(content, reading, content.shapes[shape])))
            going += shape;
    return going;
}

void bringTitleBack(const SlideFile& slide, SlideContent& content, const Reading& reading)
{
    constexpr double nearest = 4; // points
    constexpr double usualInset = 7.2;
    if (reading.title.isEmpty() || !reading.grounds.isEmpty() || reading.isCover())
        return;
    SlideShape& title = titleOf(content, reading);
    if (title.placeholder != "title" || title.rotation != 0 || !frameOf(title.node) ||
        isAboveBody(title, title.box, content.size))
        return;
    const pugi::xml_attribute inset = Inheritance(slide, title.node).ofFrame("lIns");
    if (title.box.left() + (inset ? inset.as_double() / emuPerPoint : usualInset) >= nearest)
        return;

    pugi::xml_document copies;
    const pugi::xml_node copy = copies.append_copy(title.node);
    frameOf(copy).parent().remove_child(frameOf(copy));
    dropOwnSizes(copy);
    const Inheritance layout(slide, copy);
    const QRectF place = layout.box();
    const bool isFree = std::none_of(reading.fixed.begin(), reading.fixed.end(),
                                     [&](int shape) { return content.shapes[shape].seen().intersects(place); });
    if (place.isEmpty() || place.left() < nearest || !isFree)
        return;
    frameOf(title.node).parent().remove_child(frameOf(title.node));
    title.box = place;
    const std::vector<pugi::xml_node> runs = descendants(copy, "a:r");
    if (!runs.empty() && title.text().size() * layout.sizeOf(runs.front()) <= place.width()) // room for one line
        dropOwnSizes(title.node);
}

void removeBody(SlideFile& slide, const SlideContent& content, const Reading& reading)
{
    QVector<int> shapes = shapesThatGo(content, reading, true);
    for (const SlideObject& object : reading.objects)
        shapes += object.shapes;
    for (const int shape : reading.fixed) // they hold no place
        if (content.isHiddenMark(shape) && content.shapes[shape].group < 0)
            shapes += shape;
    for (const int shape : QSet<int>(shapes.begin(), shapes.end()))
        slide.shapeTree().remove_child(content.shapes[shape].node);
    slide.root(slide.slide()).remove_child("p:timing");
}

QRectF barOfTitle(const SlideContent& content, const Reading& reading, const PaintedSlide& bare)
{
    constexpr double alike = 1.1; // contrast
    constexpr double least = 0.5; // of the page
    if (reading.title.isEmpty() || reading.isCover() || bare.picture.isNull())
        return {};
    const SlideShape& title = titleOf(content, reading);
    const QTransform toPixels = transformBetween({{}, content.size}, bare.picture.rect());
    const QRect words = toPixels.mapRect(bare.bounds.value(idOf(title.node), title.seen())).toAlignedRect();
    const int y = words.center().y(), last = bare.picture.width() - 1;
    int left = words.left() - 2, right = words.right() + 2;
    if (!bare.picture.rect().contains(left, y) || !bare.picture.rect().contains(right, y))
        return {};
    const auto areAlike = [&](int x, int other) {
        return contrast(bare.picture.pixelColor(x, y), bare.picture.pixelColor(other, y)) < alike;
    };
    while (left > 0 && areAlike(left, left - 1)) // it may be shaded
        --left;
    while (right < last && areAlike(right, right + 1))
        ++right;
    if (left == 0 || right == last || !areAlike(0, last) || areAlike(0, left) || right - left < least * last)
        return {};
    return toPixels.inverted().mapRect(QRectF(QPointF(left, words.top()), QPointF(right + 1, words.bottom())));
}

// The lower end of what somebody has drawn under the headline, or 0.
static double ruleBelow(const QRectF& headline, const SlideContent& content, const Reading& reading)
{
    constexpr double thickest = 0.3; // of the headline's height
    const double body = usedBy(content, reading).top();
    double lowest = 0;
    for (const int shape : reading.head) {
        const QRectF rule = content.shapes[shape].bounds();
        if (!content.shapes[shape].isHidden && !content.shapes[shape].hasText() &&
            rule.height() < thickest * headline.height() && rule.top() > headline.center().y() && rule.bottom() < body)
            lowest = std::max(lowest, rule.bottom());
    }
    return lowest;
}

QRectF areaForBody(const SlideFile& slide, const SlideContent& content, const Reading& reading,
                   const PaintedSlide& bare, double leastEnd)
{
    const QRectF page({}, content.size);
    const double margin = clearance * content.scale();
    QRectF area = bodyAreaOf(slide, slide.layout());
    if (areaOf(area) < areaOf(page) * 0.1)
        area = bodyAreaOf(slide, slide.master());
    if (areaOf(area) < areaOf(page) * 0.1 || reading.isCover())
        area = grown(page, -4.5 * margin);
    if (area.height() < page.height() * 0.68) // such a placeholder grows with its text
        area.setBottom(std::max(area.bottom(), page.height() * 0.88));
    area.setBottom(std::max(area.bottom(), page.height() * leastEnd));
    // Some layouts end short of their headlines.
    area.setRight(std::max(area.right(), Margins(slide, bare.picture, content.size).endFrom(area.left())));
    area &= grown(sheetOn(bare.picture, content.size), -2 * margin);
    area |= usedBy(content, reading);
    area &= page.adjusted(3 * margin, 2 * margin, -3 * margin, -2.4 * margin);

    if (const QRectF bar = barOfTitle(content, reading, bare); !bar.isEmpty())
        area &= QRectF(bar.left(), 0, bar.width(), page.height());
    if (!reading.title.isEmpty() && !reading.isCover()) {
        const SlideShape& title = titleOf(content, reading);
        const QRectF letters = bare.bounds.value(idOf(title.node), title.box);
        const double own = tableIn(content, reading).top() - letters.bottom(); // tables have a strong head
        const double air = std::clamp(own, 1.6 * margin, 3 * margin);
        const double head = std::max(letters.bottom(), ruleBelow(letters, content, reading));
        area = clearOf(area, isAboveBody(title, letters, content.size) ? QRectF(0, 0, page.width(), head + air)
                                                                       : grown(letters | title.box, margin));
    }
    for (const int shape : reading.footers)
        if (const auto letters = bare.bounds.find(idOf(content.shapes[shape].node)); letters != bare.bounds.end())
            area = clearOf(area, grown(*letters, margin));
    return area;
}

QRectF roomForBody(const SlideFile& slide, const SlideContent& content, const Reading& reading,
                   const PaintedSlide& bare, double leastEnd)
{
    const QRectF page({}, content.size);
    const double margin = clearance * content.scale(), air = 1.2 * margin;
    const QRectF area =
        betweenHeadAndFoot(areaForBody(slide, content, reading, bare, leastEnd), content.size, bare.picture, air);
    const QImage sample = bare.picture.scaledToWidth(columns, Qt::SmoothTransformation);
    const QTransform toGrid = transformBetween(page, sample.rect());
    const QRect cells = toGrid.mapRect(grown(area, margin)).toRect() & sample.rect();
    if (cells.isEmpty())
        return area;
    const Grid grid = ornamentsOf(sample, cells);
    const QRect table = toGrid.mapRect(tableIn(content, reading)).toRect() & cells;
    QRect free = largestFree(grid, table);
    if (free.height() < table.height())
        free = largestFree(grid);
    constexpr double nearlyAll = 0.75; // with no soft art that would be covered by half
    constexpr int hardly = 4;          // cells
    // Points that lie across such art needn't leave the headline's line for it.
    const double start = std::max<double>(free.left(), toGrid.map(usedBy(content, reading).topLeft()).x());
    if (const QRect even =
            table.isEmpty() && !reading.isCover() ? largestFree(ornamentsOf(sample, cells, true)) : QRect();
        even.width() * even.height() > nearlyAll * free.width() * free.height() && even.left() <= start + hardly)
        free = even;
    const QRectF clear = grown(toGrid.inverted().mapRect(QRectF(free)), -margin);
    // Cells are coarse: a side that has met nothing stays where the layout has it.
    const auto near = [&](double found, double own) {
        return std::abs(found - own) < page.width() / columns ? own : found;
    };
    const QRectF room(QPointF(near(clear.left(), area.left()), near(clear.top(), area.top())),
                      QPointF(near(clear.right(), area.right()), near(clear.bottom(), area.bottom())));
    if (!room.isEmpty() && areaOf(room) >= leastClear * areaOf(page))
        return reading.objects.isEmpty() && !reading.isCover()
                   ? aboveSmallWords(room, content.size, bare.picture, 2.4 * margin)
                   : room;
    if (reading.grounds.isEmpty())
        return {};
    return area & grown(usedBy(content, reading), margin); // on his picture, where the user has it
}

QRectF inLineWithPanels(const QRectF& room, const SlideContent& content, const Reading& reading,
                        const PaintedSlide& bare)
{
    constexpr double farthest = 0.05, inset = 0.015; // of the page's width; a frame's words begin so much further in
    const QRectF page({}, content.size);
    for (const int shape : reading.fixed) {
        const SlideShape& panel = content.shapes[shape];
        const double by = panel.box.right() - room.right();
        const QRectF added(room.right(), room.top(), by, room.height());
        if (panel.isPainted && panel.hasText() && std::abs(panel.box.left() - room.left()) < inset * page.width() &&
            std::abs(by) < farthest * page.width() && (by < 0 || artIn(added, page, bare.picture) < moreArt))
            return {panel.box.left(), room.top(), panel.box.width(), room.height()};
    }
    return room;
}

// Where the line below the headline ends, which somebody has drawn on the slide or its layout; else 0.
static double endOfRule(const QRectF& headline, double lowest, const SlideFile& slide)
{
    constexpr double thickest = 4, near = 10; // points
    for (const QString& part : {slide.slide(), slide.layout(), slide.master()})
        for (const pugi::xml_node shape : shapesIn(slide.root(part).child("p:cSld").child("p:spTree")))
            if (const QRectF rule = boxOf(shape); rule.height() < thickest && rule.right() > headline.right() &&
                                                  rule.top() > headline.center().y() && rule.bottom() < lowest &&
                                                  std::abs(rule.left() - headline.left()) < near)
                return rule.right();
    return 0;
}

// All points begin with the headline, far from the page's edge.
static bool standBelow(const QRectF& headline, const SlideContent& content, const Reading& reading)
{
    constexpr double near = 0.02; // of the page's width
    return !reading.items.isEmpty() &&
           std::all_of(reading.items.begin(), reading.items.end(), [&](const SlideItem& item) {
               const Passages passages = item.passages();
               const SlideShape& points = content.shapes[passages.first().parts.first().shape];
               return std::abs(points.seen().left() - headline.left()) < near * content.size.width();
           });
}

QVector<QRectF> roomsBelowTitle(const QRectF& room, const SlideFile& slide, const SlideContent& content,
                                const Reading& reading, const PaintedSlide& bare)
{
    constexpr double farthest = 0.07; // of the page's width
    constexpr double uneven = 0.025;  // margins
    if (reading.title.isEmpty() || reading.isCover())
        return {};
    const SlideShape& title = titleOf(content, reading);
    const QRectF letters = bare.bounds.value(idOf(title.node), title.seen());
    const double width = content.size.width(), by = letters.left() - room.left();
    const QString align = Inheritance(slide, title.node).ofParagraph(title.lines.first().paragraph, "algn").value();
    if (letters.bottom() > room.top() || align == "ctr" || by < 0)
        return {};
    QVector<QRectF> rooms{room.adjusted(by, 0, 0, 0)};
    if (by > farthest * width)
        return standBelow(letters, content, reading) ? rooms : QVector<QRectF>();
    const double rule = endOfRule(letters, room.top(), slide);
    const double end = rule > 0 ? rule : Margins(slide, bare.picture, content.size).endFrom(letters.left());
    if (end < room.right() - (rule > 0 ? 0 : uneven * width))
        rooms.prepend({QPointF(letters.left(), room.top()), QPointF(end, room.bottom())});
    return rooms;
}
