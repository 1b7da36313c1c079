/*
 * Takes measurements of a slide before its layout is changed and compares them with the same
 * measurements afterwards, to tell whether the change lost or spoiled anything. The constructor
 * stores the state at that moment: words, room, overlaps, captions, pictures, letter sizes and
 * more. The const queries measure the slide anew through the same helpers, so the check has to be
 * built before the change and asked after it. Most results are limits rather than exact matches: a
 * slide may get better or gain words, but not fall behind what was stored. Edge and figure
 * detection can also be used without a check.
 */
#include "zenpando/beautify/apply/layout/layout_check.h"

#include "host/document/design.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A shape without text, picture, table or chart is decoration: it may overlap, stick out or vanish
// without changing any count here.
bool isContent(const drawing::AbstractShape& shape)
{
    const Shape& api = shape.api();
    return shape.hasText() || shape.isPicture() || api.table() || api.hasChart();
}

QVector<QRectF> contentFrames(_Slide& slide)
{
    QVector<QRectF> frames;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape))
            frames.append(seenFrame(shape->api()));
    return frames;
}

// How many things stick out of the page.
int cutCount(_Slide& slide)
{
    constexpr double tolerance = 4; // points
    // The page is widened on all sides, so a frame that reaches 3 points past the edge still fits,
    // while one that reaches 5 points past it is counted.
    const QRectF page = QRectF({}, slide.size()).adjusted(-tolerance, -tolerance, tolerance, tolerance);
    return int(std::ranges::count_if(contentFrames(slide), [&](const QRectF& frame) { return !page.contains(frame); }));
}

// How much of the slide its pictures, tables and charts have.
double areaOfObjects(_Slide& slide)
{
    double area = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape) && !shape->hasText()) {
            // Cut to the page, since a part that hangs over the edge shows nothing: a picture half
            // outside counts with half its area.
            const QRectF visible = shape->api().frame() & QRectF({}, slide.size());
            area += visible.width() * visible.height();
        }
    return area;
}

// Of the words beside the title, as they are shown; points. 0 without any.
double meanLetters(_Slide& slide)
{
    constexpr double point = 20; // twips
    const Shape* title = titleOf(slide);
    double sum = 0;
    int count = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const bool isCounted = shape->hasText() && &shape->api() != title && !isHeaderOrFooter(shape->api());
        const text::TextBody* body = isCounted ? shape->textBody() : nullptr;
        for (int number = 0; body && number < body->runCount(); ++number) {
            const text::TextSpan run = body->run(number);
            // Sizes come in twips and are weighted by length, so a few large words don't hide many
            // small ones. At full scale, 10 letters of 480 twips and 30 of 240 give (10 * 24 + 30
            // * 12) / 40 = 15 points.
            sum += run.length * body->runProperties(run.start).size() / point * body->shownFontScale();
            count += run.length;
        }
    }
    return count > 0 ? sum / count : 0;
}

// How many things lie on each other.
int overlapCount(const QVector<QRectF>& frames)
{
    // Measured against the smaller frame, so a small label on a large picture counts. Of 100 x 100
    // and 400 x 400, a shared strip of 20 x 100 is 2000, above the limit of 1500. Frames that
    // merely touch share no area.
    constexpr double leastShare = 0.15; // of the smaller one
    const auto area = [](const QRectF& frame) { return frame.width() * frame.height(); };
    int count = 0;
    for (int i = 0; i < frames.size(); ++i)
        for (int k = i + 1; k < frames.size(); ++k)
            count += area(frames[i] & frames[k]) > leastShare * std::min(area(frames[i]), area(frames[k]));
    return count;
}

int brokenGroundCount(_Slide& slide, int mostDifference)
{
    const SlideGrounds grounds(slide);
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    return int(std::ranges::count_if(shapes, [&](const drawing::AbstractShape* shape) {
        return shape->hasText() && hasEdge(grounds, shapeWordBounds(shape->api()), mostDifference);
    }));
}

// What stands on the slide beside its title.
QRectF bodyFrame(_Slide& slide)
{
    QRectF frame;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape) && !shape->api().isTitle())
            frame |= seenFrame(shape->api());
    // What sticks out is left to cutCount, so it neither widens the room that is stored nor breaks
    // it later.
    return frame & QRectF({}, slide.size());
}

// Where the deck lets it stand: around it is the art of its master.
QRectF roomForBody(_Slide& slide)
{
    constexpr double tolerance = 0.03; // of the slide's width
    constexpr double toleranceAtTop = 0.01;
    QRectF title;
    QRectF offered;
    // Without a layout both frames stay null, and the room is just the present body with its
    // tolerance.
    for (const Shape* shape : slide.layout() ? slide.layout()->shapes().range() : ShapeRange())
        if (shape->isPlaceholder() && !isHeaderOrFooter(*shape))
            (shape->isTitle() ? title : offered) |= shape->frame();
    // A layout with nothing but a title offers everything below it, as wide as the title.
    // Otherwise the gap between title and content belongs to the room as well.
    if (offered.isNull() && !title.isNull())
        offered = QRectF(title.bottomLeft(), QPointF(title.right(), slide.size().height()));
    else if (!title.isNull() && title.bottom() < offered.top())
        offered.setTop(title.bottom());
    const double width = slide.size().width();
    // The present body is included, so a slide that already left the offered area isn't blamed for
    // it. With a width of 960 there are 28.8 to spare at the sides and below, but just 9.6 towards
    // the title.
    return (bodyFrame(slide) | offered)
        .adjusted(-tolerance * width, -toleranceAtTop * width, tolerance * width, tolerance * width);
}

int numberedParagraphs(_Slide& slide)
{
    int count = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const text::TextBody* body = shape->hasText() ? shape->textBody() : nullptr)
            for (int i = 0; i < body->paragraphCount(); ++i)
                count += body->paragraphProperties(body->paragraph(i).start).bulletKind() == BulletNumbered;
    return count;
}

// A number or a mark that was typed before a paragraph may become a real one, and numbers that only count give way to
// those of the design.
QStringList wordsOf(_Slide& slide)
{
    // Takes the marks at the start of a line and at most one number with its punctuation: "3)
    // Costs" becomes "Costs", while "3 Costs" keeps its number.
    static const QRegularExpression typedMark("^\\W*(\\d+[.)、．）]\\W*)?",
                                              QRegularExpression::MultilineOption |
                                                  QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression gaps("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
    QStringList texts, words;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (shape->hasText())
            texts += shape->textBody()->text();
    // Has to come before the loop, which changes the texts in place: counters are recognized by
    // the whole, untouched text.
    const QStringList counters = countersAmong(texts);
    for (QString& text : texts)
        if (!counters.contains(text))
            words += text.replace('\r', '\n').remove(typedMark).split(gaps, Qt::SkipEmptyParts);
    // std::includes in keepsContent needs both lists sorted the same way. Duplicates stay, so a
    // word that stood twice has to be found twice.
    words.sort();
    return words;
}

QByteArray digestOfPicture(const drawing::AbstractShape& shape)
{
    // Pictures without an atom share one digest, so areasOfPictures adds them up as if they showed
    // the same.
    const drawing::PictureAtomPtr atom = shape.api().picture().atom();
    return atom ? atom->digest() : QByteArray();
}

// By what they show.
QHash<QByteArray, double> areasOfPictures(_Slide& slide)
{
    QHash<QByteArray, double> areas;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (shape->isPicture()) {
            const QRectF visible = shape->api().frame() & QRectF({}, slide.size());
            // Copies of one picture add up, so one larger copy may replace two smaller ones.
            areas[digestOfPicture(*shape)] += visible.width() * visible.height();
        }
    return areas;
}

} // namespace

int spreadOfLights(const std::vector<QRgb>& colors)
{
    constexpr size_t leastTail = 20; // else the outline of a card counts
    std::vector<int> lights;
    for (const QRgb color : colors)
        lights.push_back(qGray(color));
    std::ranges::sort(lights);
    // Both ends are cut off before the range is taken. Of 200 colors, 20 go at each end: 20 white
    // ones on black give 0, but with 21 the result is 255.
    const size_t tail = std::max(leastTail, lights.size() / 10);
    // With 40 colors or fewer nothing would be left between the tails, so they count as even.
    return lights.size() > 2 * tail ? lights[lights.size() - 1 - tail] - lights[tail] : 0;
}

bool hasEdge(const SlideGrounds& grounds, const QRectF& place, int mostDifference)
{
    constexpr int samples = 200;
    return spreadOfLights(grounds.colorsBehind(QPolygonF(place), samples)) > mostDifference;
}

bool isDrawnFigure(_Slide& slide)
{
    QVector<QRectF> labels;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const Shape& api = shape->api();
        const drawing::Outline line = api.type() == ShapeType::Line ? shape->outline() : drawing::Outline();
        // A line with an arrowhead relates things to each other, which makes the slide a figure at
        // once.
        if (line.headEndType() != drawing::LineEndType::None || line.tailEndType() != drawing::LineEndType::None)
            return true;
        if (shape->hasText() && !api.isPlaceholder())
            labels.append(api.frame());
    }
    // A label lying wholly within the frame of another also makes a figure. Equal frames are
    // skipped, else each label would contain itself.
    return std::any_of(labels.begin(), labels.end(), [&](const QRectF& outer) {
        return std::any_of(labels.begin(), labels.end(),
                           [&](const QRectF& inner) { return inner != outer && outer.contains(inner); });
    });
}

// Short texts right below a picture say what it shows.
QVector<LayoutCheck::Caption> LayoutCheck::captionsOf(_Slide& slide)
{
    constexpr int longestCaption = 60;
    constexpr double farthest = 20; // points
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    QVector<Caption> captions;
    for (const drawing::AbstractShape* text : shapes) {
        if (!text->hasText() || text->api().isTitle() || text->textBody()->length() > longestCaption)
            continue;
        const QRectF words = seenFrame(text->api());
        const auto picture = std::ranges::find_if(shapes, [&](const drawing::AbstractShape* shape) {
            // Anything but a picture gets a null frame, which can't pass the strict comparison of
            // left and right below.
            const QRectF frame = shape->isPicture() ? seenFrame(shape->api()) : QRectF();
            // The text may reach into the picture a little: below a bottom edge at 300, words from
            // 290 to 320 have their center at 305 and count, while words starting at 320 are too
            // far away.
            return frame.left() < words.center().x() && words.center().x() < frame.right() &&
                   words.center().y() > frame.bottom() && words.top() < frame.bottom() + farthest;
        });
        if (picture != shapes.end())
            captions.append({text->textBody()->text().simplified(), digestOfPicture(**picture)});
    }
    return captions;
}

// They may stand beside their pictures, too, as long as no other one is nearer.
bool LayoutCheck::keepsCaptions() const
{
    constexpr double farthest = 60; // points
    const DrawingShapes shapes = collectSlideShapes(m_slide.shapes(), Collect::Leaves);
    return std::ranges::all_of(m_captions, [&](const Caption& caption) {
        // One text with exactly these words at the right picture is enough. A caption merged into
        // a longer text is no longer found.
        return std::ranges::any_of(shapes, [&](const drawing::AbstractShape* text) {
            if (!text->hasText() || text->textBody()->text().simplified() != caption.words)
                return false;
            const QRectF words = seenFrame(text->api());
            // Starts at the limit, so a picture 60 points away or more is never found. With
            // pictures at 12 and 40 points, the one at 12 decides.
            double nearest = farthest;
            const drawing::AbstractShape* found = nullptr;
            for (const drawing::AbstractShape* shape : shapes) {
                const QRectF frame = shape->isPicture() ? seenFrame(shape->api()) : QRectF();
                const double gap = gapBetween(words, frame);
                if (shape->isPicture() && gap < nearest) {
                    nearest = gap;
                    found = shape;
                }
            }
            return found && digestOfPicture(*found) == caption.picture;
        });
    });
}

// A large one doesn't make up for another that can't be made out any more.
bool LayoutCheck::keepsPictures() const
{
    constexpr double leastShare = 0.44; // two thirds of its width
    constexpr double smallest = 0.02;   // of the slide; less is a mark or an icon
    const double least = smallest * m_slide.size().width() * m_slide.size().height();
    const QHash<QByteArray, double> areas = areasOfPictures(m_slide);
    // A picture that is gone has an area of 0 and fails. One of 300 x 200 needs 26400 of its
    // 60000: 200 x 133 passes, 190 x 127 doesn't.
    for (auto former = m_pictures.begin(); former != m_pictures.end(); ++former)
        if (*former > least && areas.value(former.key()) < leastShare * *former)
            return false;
    return true;
}

// Members are initialized in the order of their declaration, so m_mostDifference has to be
// declared before m_brokenGrounds, which reads it. Later counts use the same threshold, else they
// couldn't be compared.
LayoutCheck::LayoutCheck(_Slide& slide, bool isForOtherLook)
    : m_slide(slide)
    , m_words(wordsOf(slide))
    , m_room(roomForBody(slide))
    , m_overlaps(overlapCount(contentFrames(slide)))
    , m_cut(cutCount(slide))
    , m_captions(captionsOf(slide))
    , m_mostDifference(isForOtherLook ? unrestDifference : edgeDifference)
    , m_brokenGrounds(brokenGroundCount(slide, m_mostDifference))
    , m_objects(areaOfObjects(slide))
    , m_pictures(areasOfPictures(slide))
    , m_letters(meanLetters(slide))
    , m_numbers(numberedParagraphs(slide))
{
}

bool LayoutCheck::isFulfilled() const
{
    // The room is the one stored at construction, not that of a layout the slide has got since.
    // Objects may lose a tenth of their total area.
    return m_room.contains(bodyFrame(m_slide)) && keepsContent(0.9);
}

// Leaves out the room, so a caller who moves the body elsewhere can still ask for the content,
// with a share of its own.
bool LayoutCheck::keepsContent(double leastShareOfObjects) const
{
    constexpr double leastShareOfLetters = 0.66;
    // Caps the demand on large text: a mean of 24 points may fall to 15.84, but one of 40 to 18
    // instead of 26.4.
    constexpr double largeLetters = 18;
    const QStringList words = wordsOf(m_slide);
    const double letters = meanLetters(m_slide);
    // A slide that had 12 words and 3 numbered paragraphs, and has none numbered now, needs at
    // least 15 words.
    const bool hasNumbers = numberedParagraphs(m_slide) >= m_numbers || // else shapes of the design show them
                            words.size() >= m_words.size() + m_numbers;
    // New words are allowed, lost ones aren't. Overlaps, cuts and broken grounds are compared as
    // totals, so one that is resolved makes up for a new one.
    return std::includes(words.begin(), words.end(), m_words.begin(), m_words.end()) && hasNumbers &&
           overlapCount(contentFrames(m_slide)) <= m_overlaps && cutCount(m_slide) <= m_cut && keepsCaptions() &&
           brokenGroundCount(m_slide, m_mostDifference) <= m_brokenGrounds &&
           areaOfObjects(m_slide) >= leastShareOfObjects * m_objects && keepsPictures() &&
           (letters == 0 || letters >= std::min(leastShareOfLetters * m_letters, largeLetters));
}
