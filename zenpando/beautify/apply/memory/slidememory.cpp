#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/carried_effects.h"
#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"
#include "zenpando/beautify/apply/memory/colours/equal_cards.h"
#include "zenpando/beautify/apply/memory/colours/grey_cells.h"
#include "zenpando/beautify/apply/memory/colours/list_marks.h"
#include "zenpando/beautify/apply/memory/colours/quiet_cards.h"
#include "zenpando/beautify/apply/memory/colours/speaking_colors.h"
#include "zenpando/beautify/apply/memory/covers/cover_height.h"
#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/title_bar.h"
#include "zenpando/beautify/apply/memory/covers/torn_cover.h"
#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/grounds/edge_bands.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/quiet_art.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/picture_edges.h"
#include "zenpando/beautify/apply/memory/tables_in_place.h"
#include "zenpando/beautify/apply/memory/theme_forms.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"
#include "zenpando/beautify/apply/memory/words/level_columns.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/apply/memory/words/text_places.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/beautify/apply/memory/words/tight_lines.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/color_names.h"
#include "zenpando/document/slides/effect_colours.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "host/text/textstyle.h"

#include <QSet>

#include <algorithm>
#include <limits>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

using Steps = std::vector<HRESULT (*)(_Slide&)>;

static Steps& colorSteps()
{
    static Steps steps;
    return steps;
}

static Steps& lineSteps()
{
    static Steps steps;
    return steps;
}

static HRESULT runAll(const Steps& steps, _Slide& slide)
{
    for (const auto step : steps)
        if (const HRESULT code = step(slide); failed(code))
            return code;
    return S_OK;
}

SlideColorsItem::SlideColorsItem(HRESULT (*recolor)(_Slide& slide))
{
    colorSteps().push_back(recolor);
}

SlideLinesItem::SlideLinesItem(HRESULT (*follow)(_Slide& slide))
{
    lineSteps().push_back(follow);
}

namespace
{

// What another layout has laid behind a picture or onto other words, or has made a list of, can't be mended by itself:
// the slide keeps its former arrangement then, and only colours and fonts are new.
class FormerArrangement
{
public:
    explicit FormerArrangement(_Slide& slide)
        : m_seen(slide)
    {
        for (drawing::AbstractShape* leaf : textsOf(slide))
            m_texts.insert(leaf->id(), readText(*leaf));
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            m_shapes.insert(leaf->id());
        m_panel = panelBeside(slide);
        m_comesAlong = m_panel > 0 && hasSidePanel(slide);
    }

    // Unless art of the new look stands there, or words would be lost. Texts keep their distances, if they can.
    bool bringBackInRoom(_Slide& slide) const
    {
        const Texts texts = unchangedTexts(slide);
        if (takeRoomOfPanel(slide, texts))
            return false;
        const bool areNearby = std::ranges::all_of(texts, [&](const auto& text) {
            const Text now = readText(*text.first);
            return !now.followsLayout || !text.second->followsLayout || isNearby(now, *text.second, slide) ||
                   placeholder::isHeaderOrFooter(PlaceholderKind(text.first->api().placeholderKind()));
        });
        return (!areNearby && bringBackInRoom(slide, false)) || bringBackInRoom(slide, true);
    }

    // False for a slide that is arranged well, or has changed in nothing.
    bool bringBack(_Slide& slide) const
    {
        std::vector<drawing::AbstractShape*> changed;
        bool isWorse = false;
        for (drawing::AbstractShape* leaf : textsOf(slide)) {
            const auto former = m_texts.find(leaf->id());
            if (former == m_texts.end() || former->letters != lettersOf(*leaf) || readText(*leaf) == *former)
                continue;
            leaf->textBody()->layoutNow();
            const Text now = readText(*leaf);
            if (now == *former)
                continue;
            changed.push_back(leaf);
            isWorse = isWorse || isWorseThan(*former, now, leaf->api());
        }
        if (changed.empty() || (!isWorse && m_seen.wordsLostIn(SeenContent(slide)).isEmpty()))
            return false;
        for (drawing::AbstractShape* leaf : changed)
            write(m_texts[leaf->id()], *leaf);
        return true;
    }

    // A long text goes on filling its room, as long as the title is larger: a design's letters are made for a few
    // points. The few words of a cover have nothing else beside them.
    void keepSizes(_Slide& slide) const
    {
        const Texts texts = unchangedTexts(slide);
        const bool isCover = isCoverOfWords(slide);
        double largest = std::numeric_limits<double>::max();
        for (const auto& [leaf, former] : texts)
            if (leaf->api().isTitle()) {
                if (leaf->api().frame() == former->frame || losesRank(*leaf, *former, texts))
                    enlarge(*leaf, former->size); // a design's letters are made for its own place
                enlarge(*leaf, sizeAbove(*former, texts));
                keepLineCount(*leaf, *former);
                largest = sizeOf(*leaf);
            }
        for (const auto& [leaf, former] : texts) {
            if (leaf->api().isTitle()) {
                if (hasBoldAndLight(*former)) // which a design's one weight would make alike
                    keepWeights(*leaf, *former);
                continue;
            }
            if (placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()))) {
                enlarge(*leaf, former->size);
                continue;
            }
            keepMarks(*leaf, *former);
            keepWeights(*leaf, *former);
            if (isCover || former->letters.size() >= shortest)
                enlarge(*leaf, std::min(former->size, largest));
            keepBelowTitle(*leaf, *former);
        }
    }

private:
    struct Text;
    static constexpr int shortest = 60; // letters of a long text
    using Texts = std::vector<std::pair<drawing::AbstractShape*, const Text*>>;

    Texts unchangedTexts(_Slide& slide) const
    {
        Texts texts;
        for (drawing::AbstractShape* leaf : textsOf(slide))
            if (const auto former = m_texts.find(leaf->id());
                former != m_texts.end() && former->letters == lettersOf(*leaf))
                texts.emplace_back(leaf, &*former);
        return texts;
    }

    // A page number stands where the design wants it, unless the slide itself has a mark for it.
    static bool isFreeFooter(const drawing::AbstractShape& leaf, const Text& former, _Slide& slide)
    {
        constexpr double mark = 0.25; // of the page's width
        return placeholder::isHeaderOrFooter(PlaceholderKind(leaf.api().placeholderKind())) &&
               std::ranges::none_of(
                   collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const drawing::AbstractShape* other) {
                       const QRectF frame = other->api().frame();
                       return other != &leaf && isShown(other->api()) && !other->hasText() &&
                              frame.width() < mark * slide.size().width() && frame.intersects(former.frame);
                   });
    }

    // The width of what the old look has painted at the left of a slide of nothing but texts, 0 for none.
    static double panelBeside(_Slide& slide)
    {
        constexpr double narrowest = 0.2; // of the page's width
        double left = slide.size().width();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (isShown(leaf->api()) &&
                !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind()))) {
                if (!leaf->hasText() || leaf->api().fill() || leaf->api().parentGroup())
                    return 0; // it stays, and its texts with it
                left = std::min(left, shapeWordBounds(leaf->api()).left());
            }
        const bool isWide = left > narrowest * slide.size().width() && left < slide.size().width() / 2;
        return isWide && isPainted(slide, left) ? left : 0;
    }

    // Most of the page's left margin has another colour than the rest.
    static bool isPainted(_Slide& slide, double margin)
    {
        constexpr double scale = 0.1;
        constexpr int apart = 120; // in three channels
        const QImage ground = drawing::paintSlide(slide, (slide.size() * scale).toSize(), {.paintsOwnShapes = false});
        const int width = int(margin * scale);
        const QRgb rest = ground.copy(width, 0, ground.width() - width, ground.height())
                              .scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                              .pixel(0, 0);
        int painted = 0;
        for (int y = 0; y < ground.height(); ++y)
            for (int x = 0; x < width; ++x) {
                const QRgb one = ground.pixel(x, y);
                painted += std::abs(qRed(one) - qRed(rest)) + std::abs(qGreen(one) - qGreen(rest)) +
                               std::abs(qBlue(one) - qBlue(rest)) >
                           apart;
            }
        return 2 * painted > width * ground.height();
    }

    // Where a panel has gone, texts that stood beside it would leave its place empty.
    bool takeRoomOfPanel(_Slide& slide, const Texts& texts) const
    {
        const auto title = std::ranges::find_if(texts, [](const auto& text) { return text.first->api().isTitle(); });
        if (m_panel == 0 || title == texts.end() || 2 * shapeWordBounds(title->first->api()).left() > m_panel ||
            isPainted(slide, m_panel) || (m_comesAlong && isPageDark(slide)))
            return false;
        enlarge(*title->first, title->second->size);
        const double left = title->first->api().frame().left();
        for (const auto& [leaf, former] : texts)
            if (QRectF frame = leaf->api().frame(); frame == former->frame && former->alignment == AlignLeft &&
                                                    frame.left() > left && frame.left() < m_panel) {
                frame.setLeft(left);
                leaf->api().setFrame(frame);
            }
        return true;
    }

    bool bringBackInRoom(_Slide& slide, bool takesNearPlaces) const
    {
        struct Change {
            drawing::AbstractShape* leaf;
            Text former;
            std::vector<QRectF> art; // beside it
            std::vector<QRectF> pictures;
        };
        std::vector<Change> changed;
        const Texts texts = unchangedTexts(slide);
        for (const auto& [leaf, former] : texts) {
            if (readText(*leaf) == *former) // its program may have fitted the letters otherwise than we do
                continue;
            leaf->textBody()->layoutNow();
            const Text now = readText(*leaf);
            const Text wanted = takesNearPlaces && isNearby(now, *former, slide) &&
                                        !(leaf->api().isTitle() && losesGap(now, *former, texts, slide))
                                    ? inPlaceOf(now, *former)
                                    : *former;
            if (now != wanted && !isFreeFooter(*leaf, *former, slide))
                changed.push_back(
                    {leaf, wanted, artBeside(slide, shapeTextBounds(&leaf->api())), picturesBeside(*leaf)});
        }
        if (changed.empty())
            return false;
        return succeeded(slide.presentation().transactionTool().change([&] {
            for (const auto& [leaf, former, art, pictures] : changed) {
                const Text ofDesign = readText(*leaf);
                const int broken = brokenWordCount(leaf->api());
                write(former, *leaf);
                leaf->textBody()->layoutNow();
                keepAsWithEmptyLines(former, *leaf);
                if (brokenWordCount(leaf->api()) > broken || runsOntoPicture(*leaf, pictures) ||
                    (leaf->api().isTitle() && isCloseTo(art, *leaf) && !moveOff(art, *leaf))) {
                    write(ofDesign, *leaf);
                    leaf->textBody()->layoutNow();
                }
                const QRectF words = shapeTextBounds(&leaf->api());
                if (std::ranges::any_of(art, [&](const QRectF& one) { return one.intersects(words); }))
                    return E_FAIL;
            }
            return m_seen.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK : E_FAIL;
        }));
    }

    // Empty lines at the end of a text, which the change has taken away, had their share in the size and place of its
    // words.
    static void keepAsWithEmptyLines(const Text& former, drawing::AbstractShape& leaf)
    {
        constexpr double same = 0.5, seen = 2; // points
        if (leaf.textBody()->text().size() >= former.length)
            return;
        if (const double size = sizeOf(leaf); size > former.size + same)
            identify::layout::scaleShapeFonts(leaf.api(), former.size / size);
        leaf.textBody()->layoutNow();
        if (const double way = former.words.top() - shapeWordBounds(leaf.api()).top(); std::abs(way) > seen)
            leaf.api().setTop(leaf.api().top() + float(way));
    }

    // Other words, pictures and drawings that these words touch.
    static std::vector<QRectF> contentAt(const drawing::AbstractShape& leaf, double furtherDown = 0)
    {
        const QRectF words = shapeWordBounds(leaf.api()).adjusted(0, 0, 0, furtherDown);
        std::vector<QRectF> content;
        for (const drawing::AbstractShape* other : collectSlideShapes(leaf.api().page().shapes(), Collect::Leaves)) {
            if (other == &leaf || !isShown(other->api()))
                continue;
            const QRectF place = other->hasText() ? shapeWordBounds(other->api()) : seenRect(other->api());
            if (place.intersects(words))
                content.push_back(place);
        }
        return content;
    }

    // By the little that a strip at the edge of the page takes, as far as there is room.
    static bool moveOff(const std::vector<QRectF>& art, drawing::AbstractShape& leaf)
    {
        constexpr double gap = 6.5, furthest = 0.05; // points; of the page's height
        const size_t touched = contentAt(leaf).size();
        const QRectF words = shapeWordBounds(leaf.api());
        const double most = furthest * leaf.api().page().size().height();
        double way = 0;
        for (const QRectF& one : art)
            if (one.center().y() < words.center().y() && one.right() > words.left() && one.left() < words.right())
                way = std::max(way, one.bottom() + gap - words.top());
        if (way > most)
            return false;
        for (const QRectF& one : contentAt(leaf, most))
            if (one.top() >= words.bottom())
                way = std::min(way, one.top() - words.bottom());
        leaf.api().setTop(leaf.api().top() + float(way));
        const QRectF moved = words.translated(0, way);
        return std::ranges::none_of(art, [&](const QRectF& one) { return one.intersects(moved); }) &&
               contentAt(leaf).size() <= touched;
    }

    static bool isOpaque(const drawing::AbstractShape& shape)
    {
        const drawing::PictureAtomPtr picture = shape.picture().blip().blipAtom();
        return !picture || !isSeeThrough(smallCopyOf(*picture));
    }

    // Also what the new look has laid on the slide itself.
    std::vector<QRectF> picturesBeside(const drawing::AbstractShape& leaf) const
    {
        const QRectF words = shapeWordBounds(leaf.api());
        std::vector<QRectF> pictures;
        for (const drawing::AbstractShape* other : collectSlideShapes(leaf.api().page().shapes(), Collect::Leaves))
            if (const QRectF frame = seenFrame(other->api());
                (other->isPicture() ? isOpaque(*other) : !other->hasText() && !m_shapes.contains(other->id())) &&
                isShown(other->api()) && !frame.intersects(words))
                pictures.push_back(frame);
        return pictures;
    }

    // The page was as light as the picture, and may no longer be.
    static bool runsOntoPicture(const drawing::AbstractShape& leaf, const std::vector<QRectF>& pictures)
    {
        constexpr double touching = 3; // points
        const QRectF words = shapeWordBounds(leaf.api()).adjusted(touching, touching, -touching, -touching);
        return std::ranges::any_of(pictures,
                                   [&](const QRectF& one) { return one.intersects(words) && !one.contains(words); });
    }

    // A title that stood on a band of the old look may be next to an edge of the new one.
    static bool isCloseTo(const std::vector<QRectF>& art, const drawing::AbstractShape& title)
    {
        constexpr double gap = 6; // points
        const QRectF words = shapeWordBounds(title.api()).adjusted(-gap, -gap, gap, gap);
        return std::ranges::any_of(art, [&](const QRectF& one) { return one.intersects(words); });
    }

    // It followed its layout, and the new one has nearly the same place for it.
    static bool isNearby(const Text& now, const Text& former, const _Slide& slide)
    {
        constexpr double near = 0.025; // of the page's width
        const QPointF way = now.frame.center() - former.frame.center();
        const double aside = std::min(std::abs(way.x()), std::abs(now.frame.left() - former.frame.left()));
        return now.followsLayout && former.followsLayout && now.alignment == former.alignment &&
               std::max(aside, std::abs(way.y())) < near * slide.size().width();
    }

    // To what stays below it: a text that goes back to a place of its own, a table or a picture.
    bool losesGap(const Text& title, const Text& former, const Texts& texts, _Slide& slide) const
    {
        constexpr double tight = 0.3, much = 0.5; // of the size of its letters, of the former gap
        const double foot = title.words.center().y() + former.words.height() / 2;
        const auto isTight = [&](const QRectF& below) {
            const double before = below.top() - former.words.bottom(), gap = below.top() - foot;
            return before > 0 && gap < tight * former.size && gap < much * before &&
                   below.left() < title.words.right() && below.right() > title.words.left();
        };
        return std::ranges::any_of(texts,
                                   [&](const auto& text) {
                                       return isTight(text.second->words) &&
                                              !isNearby(readText(*text.first), *text.second, slide);
                                   }) ||
               std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves),
                                   [&](const drawing::AbstractShape* leaf) {
                                       return m_shapes.contains(leaf->id()) && !leaf->hasText() &&
                                              isShown(leaf->api()) && isTight(seenFrame(leaf->api()));
                                   });
    }

    static Text inPlaceOf(const Text& now, const Text& former)
    {
        Text text = now;
        text.runs = former.runs;
        return text;
    }

    // It was larger than a text that is larger now.
    static bool losesRank(const drawing::AbstractShape& title, const Text& former, const Texts& texts)
    {
        return std::ranges::any_of(texts, [&](const auto& text) {
            return former.size > text.second->size && sizeOf(title) < sizeOf(*text.first);
        });
    }

    // Without its band, a title is told from the text by its size.
    static double sizeAbove(const Text& title, const Texts& texts)
    {
        constexpr double clearly = 1.2;
        double size = 0;
        for (const auto& [leaf, former] : texts)
            if (title.size > former->size)
                size = std::max(size, clearly * sizeOf(*leaf));
        return size;
    }

    // A dash or star that was typed needs no bullet beside it, and a mark that stays needs its room: all levels of the
    // text keep theirs then, or points below others would stand in line with them.
    static void keepMarks(drawing::AbstractShape& leaf, const Text& former)
    {
        static const QString typedMarks = QStringLiteral("-–—•*·→►➢✓");
        constexpr double widthOfMark = 0.8; // in heights of letters
        text::TextBody& body = *leaf.textBody();
        const auto formerLook = [](const text::PropertySet::Values& before) {
            return text::PropertySet(text::PropertySet::Kind::Paragraph, before, nullptr);
        };
        const bool isTight = std::ranges::any_of(former.paragraphs, [&](const auto& paragraph) {
            const text::PropertySet now = body.paragraphProperties(paragraph.first.start);
            const text::PropertySet old = formerLook(paragraph.second);
            const auto hanging = [](const text::PropertySet& look) { return -look.get(text::FirstLineIndent); };
            const double size = body.runProperties(paragraph.first.start).size();
            return now.bulletKind() > BulletNone && old.bulletKind() == now.bulletKind() &&
                   hanging(now) < hanging(old) && hanging(now) < widthOfMark * size;
        });
        for (const auto& [span, before] : former.paragraphs) {
            const text::PropertySet now = body.paragraphProperties(span.start);
            const text::PropertySet old = formerLook(before);
            const QString words = body.text(span.start, span.length).trimmed();
            const auto hasBullet = [](const text::PropertySet& look) { // some have a blank for one
                return look.bulletKind() > BulletNone && look.get(text::BulletCharacterProperty) != ' ';
            };
            const bool isTyped = words.size() > 1 && typedMarks.contains(words[0]) && words[1].isSpace() &&
                                 !hasBullet(old) && hasBullet(now);
            if (!isTyped && !(isTight && old.bulletKind() == now.bulletKind()))
                continue;
            text::PropertySet look(text::PropertySet::Kind::Paragraph);
            if (isTyped)
                look.setBulletKind(BulletNone);
            for (const quint32 indent : {text::LeftIndent, text::FirstLineIndent})
                look.set(indent, old.has(indent) ? old.get(indent) : 0);
            body.apply(look, span.start, span.length);
        }
    }

    // A title that the design would show larger, in more lines than it had.
    static void keepLineCount(drawing::AbstractShape& leaf, const Text& former)
    {
        constexpr double step = 0.95;
        const TextRange words = leaf.api().textFrame().textRange();
        while (words.lineCount() > former.lines && sizeOf(leaf) * step >= former.size)
            if (failed(identify::layout::scaleShapeFonts(leaf.api(), step)))
                return;
    }

    // Words in the middle of a frame move down when it gets higher.
    static void keepBelowTitle(drawing::AbstractShape& leaf, const Text& former)
    {
        constexpr double muchHigher = 1.3;
        TextFrame frame = leaf.api().textFrame();
        if (leaf.api().frame().height() > muchHigher * former.frame.height() && frame.anchor() == AnchorMiddle &&
            former.anchor == AnchorMiddle)
            frame.setAnchor(AnchorTop);
    }

    void enlarge(drawing::AbstractShape& leaf, double formerSize) const
    {
        constexpr double step = 0.95;
        constexpr double tolerance = 1.05;
        const text::TextBody& body = *leaf.textBody();
        _Slide* slide = dynamic_cast<_Slide*>(&leaf.api().page());
        const double size = sizeOf(leaf);
        for (double wanted = formerSize; slide && size > 0 && wanted > tolerance * size; wanted *= step) {
            const HRESULT code = slide->presentation().transactionTool().change([&] {
                identify::layout::scaleShapeFonts(leaf.api(), wanted / size);
                leaf.textBody()->layoutNow();
                const bool fits = body.textRectangle().height() <= body.outerRectangle().height() &&
                                  sizeOf(leaf) * tolerance > wanted;
                return fits && m_seen.wordsLostIn(SeenContent(*slide)).isEmpty() ? S_OK : E_FAIL;
            });
            if (succeeded(code))
                return;
        }
    }

    static double sizeOf(const drawing::AbstractShape& leaf) // as it is seen
    {
        return leaf.api().textFrame().textRange().characters(0, 1).font().size();
    }

    using Formats = std::vector<std::pair<text::TextSpan, text::PropertySet::Values>>;
    using Weights = std::vector<std::pair<text::TextSpan, bool>>;
    struct Text {
        QRectF frame;
        bool followsLayout;
        QString letters;
        double size; // of the first one, as it is seen
        int lines;
        int anchor;
        int alignment;
        text::FrameStyle style;
        Formats paragraphs;
        Formats runs;
        QRectF words;
        int length;   // with the empty lines at its end
        Weights bold; // as seen
        bool operator==(const Text& other) const
        {
            const auto isSame = [](const auto& one, const auto& another) { return one.second == another.second; };
            return frame == other.frame && style == other.style &&
                   std::ranges::equal(paragraphs, other.paragraphs, isSame) &&
                   std::ranges::equal(runs, other.runs, isSame);
        }
    };

    static std::vector<drawing::AbstractShape*> textsOf(_Slide& slide)
    {
        std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
        std::erase_if(leaves, [](const drawing::AbstractShape* leaf) { return !leaf->hasText(); });
        return leaves;
    }

    static text::PropertySet::Values chosen(const text::PropertySet& set, std::initializer_list<quint32> ids)
    {
        text::PropertySet::Values values;
        for (const quint32 id : ids)
            if (const text::PropertyValue* value = set.find(id))
                values.emplace(id, *value);
        return values;
    }

    static bool isBold(const drawing::AbstractShape& leaf, const text::TextSpan& span)
    {
        return leaf.api().textFrame().textRange().characters(span.start, span.length).font().bold() == TriTrue;
    }

    // The points above others may have had their weight from their layout.
    static bool hasBoldAndLight(const Text& text)
    {
        return std::ranges::any_of(text.bold, [&](const auto& run) { return run.second != text.bold.front().second; });
    }

    static void keepWeights(drawing::AbstractShape& leaf, const Text& former)
    {
        for (const auto& [span, bold] : former.bold)
            if (isBold(leaf, span) != bold)
                leaf.api().textFrame().textRange().characters(span.start, span.length).font().setBold(bold);
    }

    // Without the empty lines at its end, which a change may take away.
    static QString lettersOf(const drawing::AbstractShape& leaf)
    {
        QString letters = leaf.textBody()->text();
        while (!letters.isEmpty() && letters.back().isSpace())
            letters.chop(1);
        return letters;
    }

    static Text readText(const drawing::AbstractShape& leaf)
    {
        const text::TextBody& body = *leaf.textBody();
        const Shape* place = leaf.api().placeholderSource();
        Text text{leaf.api().frame(),
                  place && place->frame() == leaf.api().frame(),
                  lettersOf(leaf),
                  sizeOf(leaf),
                  leaf.api().textFrame().textRange().lineCount(),
                  leaf.api().textFrame().anchor(),
                  leaf.api().textFrame().textRange().paragraphFormat().alignment(),
                  body.frameStyle(),
                  {},
                  {},
                  shapeWordBounds(leaf.api()),
                  body.text().size(),
                  {}};
        const int end = int(text.letters.size());
        const auto withWords = [end](text::TextSpan span) {
            span.length = std::min(span.length, end - span.start);
            return span;
        };
        for (int number = 0; number < body.paragraphCount() && body.paragraph(number).start < end; ++number) {
            const text::TextSpan span = withWords(body.paragraph(number));
            text.paragraphs.emplace_back(
                span, chosen(body.paragraphProperties(span.start),
                             {text::BulletKindProperty, text::BulletCharacterProperty, text::BulletSize,
                              text::BulletSizeFollows, text::BulletFont, text::BulletFontFollows, text::LineSpacing,
                              text::SpaceBefore, text::SpaceAfter, text::LeftIndent, text::FirstLineIndent,
                              text::ParagraphAlignment}));
        }
        for (int number = 0; number < body.runCount() && body.run(number).start < end; ++number) {
            const text::TextSpan span = withWords(body.run(number));
            text.runs.emplace_back(span,
                                   chosen(body.runProperties(span.start),
                                          {text::RunSize, text::RunItalic, text::RunUnderline, text::RunCapitals}));
            text.bold.emplace_back(span, isBold(leaf, span));
        }
        return text;
    }

    // A list of one short text, or a long text in letters a third smaller.
    static bool isWorseThan(const Text& former, const Text& now, const Shape& shape)
    {
        constexpr double smallest = 0.67;
        return (now.paragraphs.size() == 1 && bulletOf(former) == BulletNone && bulletOf(now) > BulletNone) ||
               (now.size < smallest * former.size && now.letters.size() >= shortest && !shape.isTitle());
    }

    static int bulletOf(const Text& text)
    {
        const auto kind = text.paragraphs.front().second.find(text::BulletKindProperty);
        return kind == text.paragraphs.front().second.end() ? int(BulletNone) : std::get<int>(kind->second);
    }

    static void write(const Text& former, drawing::AbstractShape& leaf)
    {
        text::TextBody& body = *leaf.textBody();
        for (const auto& [span, values] : former.paragraphs)
            body.apply({text::PropertySet::Kind::Paragraph, values, nullptr}, span.start, span.length);
        for (const auto& [span, values] : former.runs)
            body.apply({text::PropertySet::Kind::Run, values, nullptr}, span.start, span.length);
        body.setFrameStyle(former.style);
        if (leaf.api().frame() != former.frame)
            leaf.api().setFrame(former.frame);
    }

    SeenContent m_seen;
    QHash<int, Text> m_texts;
    QSet<int> m_shapes;
    double m_panel = 0;
    bool m_comesAlong = false; // into the dark
};

// Designs are made for languages that read from the left. Paragraphs are known by their words.
class ReadingDirections
{
public:
    explicit ReadingDirections(_Slide& slide)
    {
        forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
            const text::PropertySet look = body.paragraphProperties(span.start);
            if (look.get(text::RightToLeft) > 0)
                m_fromTheRight.insert(words, look.get(text::ParagraphAlignment));
        });
    }

    void keep(_Slide& slide) const
    {
        if (m_fromTheRight.isEmpty())
            return;
        forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
            const auto former = m_fromTheRight.find(words);
            const text::PropertySet look = body.paragraphProperties(span.start);
            if (former == m_fromTheRight.end() || look.get(text::RightToLeft) > 0)
                return;
            text::PropertySet direction(text::PropertySet::Kind::Paragraph);
            direction.set(text::RightToLeft, 1);
            const bool changesSides = look.get(text::ParagraphAlignment) == AlignLeft && *former != AlignLeft;
            if (changesSides)
                direction.set(text::ParagraphAlignment, AlignRight);
            body.apply(direction, span.start, span.length);
            if (changesSides)
                keepOffPictures(body.owner().api(), slide);
        });
    }

private:
    // A logo may stand at the side where the words begin now.
    static void keepOffPictures(Shape& text, _Slide& slide)
    {
        constexpr double gap = 6;          // points
        constexpr double leastWidth = 0.4; // of the frame
        const TextRange words = text.textFrame().textRange();
        const QRectF place(words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight());
        QRectF frame = text.frame();
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (const QRectF picture = leaf->api().frame();
                leaf->isPicture() && isShown(leaf->api()) && picture.intersects(place) && !picture.contains(frame))
                frame.setRight(std::min(frame.right(), picture.left() - gap));
        if (frame.width() < text.width() && frame.width() > leastWidth * text.width())
            text.setFrame(frame);
    }

    template<class Visit>
    static void forEachParagraph(_Slide& slide, Visit visit)
    {
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            for (int number = 0; leaf->hasText() && number < leaf->textBody()->paragraphCount(); ++number) {
                const text::TextSpan span = leaf->textBody()->paragraph(number);
                if (const QString words = leaf->textBody()->text(span.start, span.length).trimmed(); !words.isEmpty())
                    visit(words, *leaf->textBody(), span);
            }
    }

    QHash<QString, int> m_fromTheRight; // and how they are aligned
};

} // namespace

struct SlideMemory::Parts {
    _Slide& slide;
    _Slide* former;
    int touches = 0;
    std::optional<FormerArrangement> arrangement;
    std::optional<CoverHeight> height;
    std::optional<TornCover> cover;
    std::optional<TitleBar> bar;
    std::optional<EdgeBands> bands;
    std::optional<QuietArt> art;
    std::optional<CarriedEffects> effects;
    std::optional<TextPlaces> places;
    std::optional<TextsInRoom> room;
    std::optional<TightLines> lines;
    std::optional<KeptLines> breaks;
    std::optional<LevelColumns> columns;
    std::optional<TablesInPlace> tables;
    std::optional<KeptPlaceholders> placeholders;
    std::optional<ReadingDirections> directions;
    std::optional<KeptLogos> logos;
    std::optional<HiddenTexts> hidden;
    std::optional<FootersInPlace> footers;
    std::optional<PictureEdges> edges;
    std::optional<ThemeForms> forms;
    std::optional<SpeakingColors> speaking;
    std::optional<ListMarks> marks;
    std::optional<ChartContrasts> charts;
    std::optional<GreyCells> cells;
    std::optional<CellGrounds> heads;
    std::optional<QuietCards> cards;
    std::optional<EqualCards> equalCards;
    std::optional<ShapeContrasts> shapes;
    std::optional<theme_color::DrawingContrasts> drawings;
    std::optional<TextContrasts> texts;
    std::optional<ReturningEffects> returning;
    QVector<QColor> theme; // none where the slide may have changed already
};

SlideMemory::SlideMemory(_Slide& slide, int touches, _Slide* former)
    : m_parts(new Parts{.slide = slide, .former = former})
{
    add(touches);
}

SlideMemory::SlideMemory(SlideMemory&&) noexcept = default;
SlideMemory::~SlideMemory() = default;

void SlideMemory::add(int touches)
{
    _Slide& slide = m_parts->slide;
    _Slide* former = m_parts->former;
    _Slide& before = former ? *former : slide;
    m_parts->touches |= touches;
    if (touches & (Places | Design) && !m_parts->arrangement)
        m_parts->arrangement.emplace(before);
    if (touches & (Places | Design) && !m_parts->bands) {
        m_parts->bands.emplace(before);
        m_parts->height.emplace(before);
        m_parts->cover.emplace(before);
    }
    if (touches & Fonts) {
        m_parts->lines.emplace(before);
        TightLines::giveBack(slide);
        m_parts->breaks.emplace(before);
        m_parts->columns.emplace(before);
        KeptLines::giveBack(slide);
        LevelColumns::giveBack(slide);
        m_parts->places.emplace(before);
        m_parts->room.emplace(before);
        m_parts->tables.emplace(before);
    }
    if (touches & Colors) {
        m_parts->placeholders.emplace(before);
        m_parts->directions.emplace(before);
        m_parts->logos.emplace(before);
        m_parts->hidden.emplace(before);
        m_parts->footers.emplace(before);
        m_parts->edges.emplace(before);
        m_parts->forms.emplace(before);
        m_parts->bar.emplace(before);
        m_parts->marks.emplace(before);
        m_parts->drawings.emplace(before, m_parts->logos->groundsOfMarks());
    }
    if (touches & (Colors | Scheme)) {
        m_parts->art.emplace(before);
        m_parts->shapes.emplace(before);
        m_parts->texts.emplace(before);
        m_parts->returning.emplace(before);
        const std::vector<colored::Thing> seen = colored::thingsOf(before, before.themeAgent().interpreter());
        m_parts->charts.emplace(before, seen);
        m_parts->cells.emplace(before);
        m_parts->heads.emplace(before);
        m_parts->cards.emplace(before);
        m_parts->equalCards.emplace(seen);
        returnOwnColors(slide);
        GreyCells::giveBack(slide);
        CellGrounds::giveBack(slide);
        m_parts->speaking.emplace(slide, before);
        if (touches & Colors) {
            PictureEdges::takeAway(slide);
            joinEqualAccents(slide, before); // by the names that the user's own colours have
        }
        if (!former)
            m_parts->theme = themeColorsOfModel(&slide);
    }
    if (touches & Shapes) {
        m_parts->effects.emplace(slide, former);
        m_parts->arrangement.reset();
    }
}

HRESULT SlideMemory::settle()
{
    _Slide& slide = m_parts->slide;
    if (slide.isFree())
        return S_FALSE;
    if (m_parts->effects)
        m_parts->effects->restore();
    if (m_parts->directions)
        m_parts->directions->keep(slide);
    if (m_parts->places && m_parts->touches == Fonts)
        m_parts->places->keepInOtherLetters(slide);
    else if (m_parts->places)
        m_parts->places->keep(slide);
    if (m_parts->arrangement) {
        const bool isBack = m_parts->touches & Design && !m_parts->cover->takeLayout(slide) &&
                            m_parts->arrangement->bringBackInRoom(slide);
        if ((isBack || m_parts->arrangement->bringBack(slide)) && m_parts->places)
            m_parts->places->keep(slide);
        m_parts->arrangement->keepSizes(slide);
    }
    if (m_parts->room)
        m_parts->room->keep(slide);
    if (m_parts->lines)
        m_parts->lines->keep(slide);
    if (m_parts->breaks)
        m_parts->breaks->keep(slide);
    if (m_parts->columns)
        m_parts->columns->keep(slide);
    if (m_parts->tables)
        if (const HRESULT code = m_parts->tables->keep(slide); failed(code))
            return code;
    if (m_parts->places)
        if (const HRESULT code = runAll(lineSteps(), slide); failed(code))
            return code;
    if (m_parts->logos)
        m_parts->logos->restore(slide, *m_parts->footers);
    if (m_parts->hidden)
        m_parts->hidden->keep(slide);
    if (m_parts->footers)
        m_parts->footers->keep(slide);
    if (m_parts->bands)
        m_parts->bands->keepOff(slide);
    if (m_parts->height)
        m_parts->height->keep(slide);
    if (!m_parts->texts)
        return S_OK;
    if (m_parts->forms)
        m_parts->forms->keep(slide);
    if (m_parts->touches & Colors && isPageDark(slide))
        if (const HRESULT code = colorPapers(slide); failed(code))
            return code;
    if (themeColorsOfModel(&slide) != m_parts->theme)
        if (const HRESULT code = runAll(colorSteps(), slide); failed(code))
            return code;
    if (const HRESULT code = m_parts->art->keep(slide); failed(code))
        return code;
    m_parts->speaking->keep(slide);
    if (m_parts->marks)
        if (const HRESULT code = m_parts->marks->follow(slide); failed(code))
            return code;
    m_parts->charts->keep(slide);
    if (const HRESULT code = m_parts->cells->follow(slide); failed(code))
        return code;
    if (const HRESULT code = m_parts->heads->keep(slide); failed(code))
        return code;
    theme_color::layPapersBehindObjects(slide);
    if (m_parts->drawings)
        m_parts->drawings->turnDrawingsBelowOthers(slide);
    if (const HRESULT code = keepShapesVisible(slide, *m_parts->shapes); failed(code))
        return code;
    if (m_parts->drawings)
        m_parts->drawings->keepVisible(slide);
    if (const HRESULT code = m_parts->cards->keep(slide); failed(code))
        return code;
    if (const HRESULT code = m_parts->equalCards->keep(slide); failed(code))
        return code;
    m_parts->charts->keepFellows(slide);
    if (const HRESULT code = m_parts->speaking->keepSignals(slide); failed(code))
        return code;
    theme_color::layPapersBehindObjects(slide);
    if (m_parts->edges)
        m_parts->edges->keep(slide);
    if (m_parts->footers)
        m_parts->footers->keepInSight(slide);
    HRESULT code = keepTextsReadable(slide, *m_parts->texts);
    if (m_parts->footers)
        keepFootersQuiet(slide, *m_parts->texts);
    if (succeeded(code) && m_parts->placeholders)
        code = m_parts->placeholders->restore(slide);
    if (succeeded(code) && m_parts->bar)
        code = m_parts->bar->follow(slide);
    return failed(code) ? code : m_parts->returning->renew(slide);
}

void SlideMemory::keepDrawingsVisible() const
{
    if (m_parts->drawings && !m_parts->slide.isFree())
        m_parts->drawings->keepVisible(m_parts->slide);
}

HRESULT changeLook(const std::vector<_Slide*>& slides, int touches, const std::function<HRESULT()>& change,
                   const std::function<bool(double)>& goesOn)
{
    const auto isStopped = [&](size_t done) { return goesOn && !goesOn(double(done) / (2.0 * double(slides.size()))); };
    std::vector<SlideMemory> before;
    before.reserve(slides.size());
    for (_Slide* slide : slides) {
        before.emplace_back(*slide, touches);
        if (isStopped(before.size()))
            return E_ABORT;
    }
    HRESULT code = change();
    for (size_t i = 0; i < before.size() && !failed(code); ++i) {
        if (const HRESULT settled = before[i].settle(); failed(settled))
            code = settled;
        else if (isStopped(slides.size() + i + 1))
            code = E_ABORT;
    }
    return code;
}
