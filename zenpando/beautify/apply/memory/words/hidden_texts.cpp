/*
 * Finds words and pictures that other shapes cover, and puts them out of sight again after a
 * change of look. A HiddenTexts is made before the change and holds the hidden words and the
 * frames of hidden pictures. Afterwards keep first makes uncovered pictures invisible, then moves
 * uncovered texts back in the stacking order until something covers them. Independently of this,
 * removeHiddenCopies deletes hidden texts that only repeat words in sight. Pictures and copies
 * that an animation may uncover are left alone.
 */
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"

#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QRegularExpression>

#include <algorithm>
#include <map>
#include <span>

using namespace BEAUTIFYDOCUMENT;

// An answer below a card that goes away at a click.
static bool canComeToLight(Shape& hidden, _Slide& slide)
{
    // The kind of effect doesn't matter. An animation of the hidden shape itself counts too, as
    // the shape is among those searched and its frame meets itself.
    const Timeline& timeline = slide.timeline();
    return std::ranges::any_of(slide.shapes().range(), [&](Shape* shape) {
        return seenFrame(*shape).intersects(seenFrame(hidden)) && timeline.animates(shape->id());
    });
}

// By its whole frame: a round one leaves the corners open.
static bool isCoveredBy(const Shape& picture, const Shape& other)
{
    const std::optional<drawing::Geometry2D> form = other.drawing().geometry();
    const bool fillsFrame = !form || form->geometryType() == drawing::Geometry2D::rectangleType;
    // Geometry is tested first, so the image is fetched and searched for transparency only if its
    // upright, rectangular frame holds the whole outline of the other. Without an image nothing
    // counts as covered.
    const drawing::PictureAtomPtr cover =
        other.drawing().isPicture() && isShown(other) && fillsFrame && other.rotation() == 0 &&
                drawing::CalcOutRect(other.drawing()).contains(drawing::CalcOutRect(picture.drawing()))
            ? getPictureBlipAtom(&other.drawing())
            : nullptr;
    return cover && other.drawing().picture().blip().effects().isEmpty() && !isSeeThrough(smallCopyOf(*cover));
}

bool isHiddenByPicture(const Shape& picture)
{
    // Shapes further along the list lie further forward, so the search starts at the picture
    // itself. If it isn't in the list, the range is empty and the answer is no.
    const std::vector<Shape*> shapes = picture.page().shapes().range().shapes();
    return std::any_of(std::ranges::find(shapes, &picture), shapes.end(),
                       [&](const Shape* other) { return other != &picture && isCoveredBy(picture, *other); });
}

static std::vector<Shape*> picturesOn(_Slide& slide)
{
    std::vector<Shape*> pictures = slide.shapes().range().shapes();
    std::erase_if(pictures, [](const Shape* shape) { return !shape->drawing().isPicture() || !isShown(*shape); });
    return pictures;
}

static QByteArray fileOf(const Shape& picture)
{
    // Pictures are known by the digest of their original and not by shape id, so one that a change
    // has put into another shape is still found.
    return digestOfOriginal(picture.drawing().picture().blip().blipAtom());
}

HiddenTexts::HiddenTexts(_Slide& slide)
    : m_paragraphs(SeenContent(slide).hiddenWords())
{
    const auto isHidden = [&](Shape* picture) {
        return isHiddenByPicture(*picture) && !canComeToLight(*picture, slide);
    };
    std::vector<Shape*> pictures = picturesOn(slide);
    const auto seen = std::ranges::partition(pictures, isHidden);
    // Hidden copies of one file share a single entry, in which a later frame replaces an earlier
    // one.
    for (const Shape* picture : std::span(pictures.begin(), seen.begin()))
        m_pictures.insert(fileOf(*picture), picture->frame());
    for (const Shape* picture : seen)
        m_pictures.remove(fileOf(*picture)); // it is there twice
}

// One that has found another place is to be seen there.
void HiddenTexts::keepPictures(_Slide& slide) const
{
    // No digests are computed if there is nothing to look for. A picture is made invisible only if
    // it still has its former frame and nothing covers it now.
    for (Shape* picture : m_pictures.isEmpty() ? std::vector<Shape*>() : picturesOn(slide))
        if (const auto former = m_pictures.find(fileOf(*picture));
            former != m_pictures.end() && *former == picture->frame() && !isHiddenByPicture(*picture))
            picture->setVisible(false);
}

void HiddenTexts::keep(_Slide& slide) const
{
    keepPictures(slide);
    // The difference holds the words that were hidden and no longer are. If there are none, the
    // stacking order isn't touched.
    if (m_paragraphs.isEmpty() || (m_paragraphs - SeenContent(slide).hiddenWords()).isEmpty())
        return;
    // Paragraphs are gathered by shape, as a text is moved only if all that it shows was hidden
    // before. One that also has words formerly in sight stays where it is.
    std::map<Shape*, QSet<QString>> texts;
    for (const ShownParagraph& paragraph : shownParagraphs(slide))
        texts[paragraph.shape].insert(paragraph.words);
    for (Shape* shape : slide.shapes().range())
        if (const auto words = texts.find(shape); words != texts.end() && m_paragraphs.contains(words->second))
            hide(*shape, words->second);
}

// As whole words: "Ann" isn't said by "Announced". Chinese ones have no blanks between them.
static bool says(const QString& text, const QString& words)
{
    // Both values go into one call of arg, so a "%1" within the words isn't taken for a place to
    // fill.
    const QString letter = QStringLiteral("(?!\\p{Han})[\\p{L}\\p{N}]");
    return QRegularExpression(QStringLiteral("(?<!%1)%2(?!%1)").arg(letter, QRegularExpression::escape(words)))
        .match(text)
        .hasMatch();
}

HRESULT removeHiddenCopies(_Slide& slide)
{
    const QSet<QString> hidden = SeenContent(slide).hiddenWords();
    std::map<Shape*, QStringList> texts;
    QStringList inSight;
    for (const ShownParagraph& paragraph : hidden.isEmpty() ? std::vector<ShownParagraph>() : shownParagraphs(slide)) {
        texts[paragraph.shape].append(paragraph.words);
        if (!hidden.contains(paragraph.words))
            inSight.append(paragraph.words);
    }
    const auto isCopy = [&](const QString& words) {
        return hidden.contains(words) &&
               std::ranges::any_of(inSight, [&](const QString& other) { return says(other, words); });
    };
    // A single paragraph that is in sight, or that no visible text repeats, saves the whole shape.
    for (const auto& [shape, words] : texts)
        if (std::ranges::all_of(words, isCopy) && isPlainTextShape(shape) && !canComeToLight(*shape, slide))
            if (const HRESULT code = shape->remove(); failed(code))
                return code;
    return S_OK;
}

// Right below what covers it: there may be others further back.
void HiddenTexts::hide(Shape& shape, const QSet<QString>& words)
{
    _Slide& slide = static_cast<_Slide&>(shape.page());
    const auto isHidden = [&] { return SeenContent(slide).hiddenWords().contains(words); };
    if (isHidden())
        return;
    // Failing undoes the moves, so a text that nothing covers even at the very back returns to its
    // former place in the order.
    slide.presentation().transactionTool().change([&] {
        while (shape.zOrderPosition() > 0) {
            // Items count from 1 and zOrderPosition from 0: the third shape has position 2, and
            // item(2) is the one right below it. It has to be fetched before the move, which
            // changes the places.
            Shape& below = *slide.shapes().range().item(shape.zOrderPosition());
            const bool mayCover = seenFrame(below).intersects(seenFrame(shape));
            if (const HRESULT code = shape.zOrder(Shape::Backward); failed(code))
                return code;
            // Hidden words are searched again only after passing a shape whose frame meets the
            // text, as one that lies elsewhere can't have covered it.
            if (mayCover && isHidden())
                return S_OK;
        }
        return E_FAIL;
    });
}
