/*
 * Measures how well the texts of a page stand out from their grounds and keeps the results by
 * their words, so that two states of a page can be compared. The constructor takes the runs from a
 * TextReader and files a stretch for each under its paragraph and its number among equal
 * paragraphs; a second pass then evens out the colours and marks what is left over. Lookups go
 * through at() and pieceAt(), which also find a text that has since been joined with another or
 * parted at its line breaks.
 */
#include "zenpando/document/slides/readable_texts.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/readable/letter_effects.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"

#include <algorithm>
#include <functional>
#include <map>

namespace BEAUTIFYDOCUMENT
{

using namespace readable;

// Its outlines and shadows count, too.
static bool leavesNoTrace(const SeenRun& seen)
{
    constexpr double pixelsPerTwip = 1.0 / 40;
    const QRectF area = drawing::CalcOutRect(seen.shape->drawing());
    const QRgb ground = meanOf(seen.ground);
    // One pixel stands for 40 twips, so an area 7200 twips wide gives 180 pixels. At least one
    // pixel each way keeps a very thin area from giving a null picture.
    QImage picture((area.size() * pixelsPerTwip).toSize().expandedTo({1, 1}), QImage::Format_RGB32);
    const ovpt::PixelAllowance allowance(picture.size());
    if (picture.isNull())
        return false;
    // The ground is flattened to its mean, so a pixel that differs enough from it comes from the
    // text, and the first such pixel settles the matter.
    picture.fill(ground);
    QPainter painter(&picture);
    painter.scale(pixelsPerTwip, pixelsPerTwip);
    painter.translate(-area.topLeft());
    drawing::paintShapeText(painter, seen.shape->drawing());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (drawing::contrast(picture.pixel(x, y), ground) >= unseen)
                return false;
    return true;
}

// What looks like one colour is one, whoever picked it and whatever name it has: that of most letters. Greys mean what
// they are.
static std::map<QRgb, QRgb> usualColors(const TextReader& reader)
{
    constexpr int alike = 16, leastChroma = 16; // of 255; thin letters show no such difference
    std::map<QRgb, int> letters;
    for (const SeenRun& seen : reader.runs())
        if (const std::optional<QRgb> color = plainColor(seen.run.fill, reader.theme()))
            letters[*color] += seen.run.length;
    std::vector<QRgb> colors;
    for (const auto& [color, count] : letters)
        colors.push_back(color);
    std::ranges::stable_sort(colors, std::greater(), [&](QRgb color) { return letters[color]; });
    std::map<QRgb, QRgb> usual;
    std::vector<QRgb> leading;
    for (const QRgb color : colors) {
        // Compared with the leading colours only, not with those already drawn to one, so likeness
        // doesn't creep on: where three colours lie 10 apart in a row and the first has most
        // letters, the second joins it, but the third, 20 away, leads for itself.
        const auto like = std::ranges::find_if(leading, [&](QRgb one) {
            return std::min(chromaOf(one), chromaOf(color)) >= leastChroma && differenceBetween(one, color) <= alike &&
                   std::abs(qAlpha(one) - qAlpha(color)) <= alike;
        });
        usual[color] = like == leading.end() ? color : *like;
        if (like == leading.end())
            leading.push_back(color);
    }
    return usual;
}

TextContrasts::TextContrasts(SlideBase& page)
{
    const TextReader reader(page);
    std::vector<float> contrasts;
    for (const SeenRun& seen : reader.runs())
        contrasts.push_back(contrastOf(seen, reader.theme()));
    // The index comes from the address of the run, so this takes references to the elements of
    // reader.runs() and no copies.
    const auto contrastOfRun = [&](const SeenRun& seen) { return contrasts[size_t(&seen - reader.runs().data())]; };
    const auto isSeen = [&](const SeenRun& seen) { return contrastOfRun(seen) >= drawing::visibleContrast; };
    int moreSeen = 0; // letters; else the slide may have a ground that can't be painted here
    for (const SeenRun& seen : reader.runs())
        moreSeen += isSeen(seen) ? seen.run.length : -seen.run.length;
    // A white ground is doubted where the letters that can't be seen are as many as the others or
    // more.
    const auto isPainted = [&](const SeenRun& seen) {
        return moreSeen > 0 || meanOf(seen.ground) != QColor(Qt::white).rgb();
    };
    for (const auto& [art, texts] : reader.smartArts())
        for (const TextReader::SmartArtText& text : texts)
            m_smartArts[art->id()].push_back(text.contrast.value_or(0));
    const auto isFooter = [](const Shape& shape) {
        return shape.isPlaceholder() && placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
    };
    // Either seen letters of another shape lie over it, or it shows nothing when painted. The
    // latter doesn't count for placeholders other than headers and footers.
    const auto isForgotten = [&](const SeenRun& seen) {
        const Shape& shape = *seen.shape;
        return isCovered(seen, reader, isSeen) ||
               (isPainted(seen) && leavesNoTrace(seen) && (!shape.isPlaceholder() || isFooter(shape)));
    };
    const ShapeRange shapes = page.shapes().range();
    const auto titles = std::ranges::count_if(shapes, [](const Shape* shape) { return shape->isTitle(); });
    for (const SeenRun& seen : reader.runs()) {
        std::vector<std::vector<Stretch>>& equal = m_paragraphs[seen.paragraph];
        // Numbers whose runs the reader has skipped leave empty lists here, which at() has to
        // expect.
        equal.resize(std::max(equal.size(), size_t(seen.number) + 1));
        equal[size_t(seen.number)].push_back({seen.position + seen.run.length, contrastOfRun(seen), meanOf(seen.ground),
                                              plainColor(seen.run.fill, reader.theme()), seen.shape->id(), seen.mark,
                                              titles == 1 && seen.shape->isTitle(), isFooter(*seen.shape)});
        if (isBlurred(seen, reader.theme()))
            m_blurred.insert(seen.paragraph);
        if (contrastOfRun(seen) < unseen && !seen.shape->isCell() && isForgotten(seen))
            m_buried[seen.paragraph].insert(seen.shape->id());
    }
    // Only now are all stretches there, which both the count of letters and the comparison within
    // a paragraph need. usual.at() finds its key, as the map was made from the same runs.
    const std::map<QRgb, QRgb> usual = usualColors(reader);
    for (std::vector<std::vector<Stretch>>& equal : m_paragraphs)
        for (std::vector<Stretch>& stretches : equal)
            for (Stretch& one : stretches) {
                if (one.color)
                    one.color = usual.at(*one.color);
                one.isLeftOver =
                    one.contrast < unseen && std::ranges::any_of(stretches, [&](const Stretch& other) {
                        return other.contrast >= drawing::visibleContrast && !isAnotherColor(other.ground, one.ground);
                    });
            }
}

// Others come back in texts that they were no part of.
static bool isLongEnough(const QString& words)
{
    constexpr int shortest = 4, fewestSigns = 2;
    const auto isSign = [](QChar one) { return one.script() == QChar::Script_Han; };
    return words.size() >= shortest || std::ranges::count_if(words, isSign) >= fewestSigns;
}

// Looks up the last letter of each stretch in the former state; texts unknown there are passed
// over. A fall from 3 to 2 counts if 2 is below readableContrast, as 3 exceeds 1.3 * 2 = 2.6; one
// from 2.5 to 2 doesn't.
bool TextContrasts::hasFaded(const TextContrasts& before) const
{
    constexpr float clearly = 1.3f;
    for (auto paragraph = m_paragraphs.begin(); paragraph != m_paragraphs.end(); ++paragraph)
        for (size_t number = 0; number < paragraph->size(); ++number)
            for (const Stretch& now : (*paragraph)[number]) {
                const Stretch* former = before.at(paragraph.key(), int(number), now.end - 1);
                if (former && now.contrast < drawing::readableContrast && former->contrast > clearly * now.contrast)
                    return true;
            }
    return false;
}

// Gives null for an unknown text. A number beyond the known ones falls back to the last equal
// paragraph, a position past the last end to the last stretch. The pointer leads into this object
// and must not outlive it.
const TextContrasts::Stretch* TextContrasts::at(const QString& paragraph, int number, int position) const
{
    const Piece piece = pieceAt(paragraph, position);
    const auto equal = m_paragraphs.find(piece.paragraph);
    if (equal == m_paragraphs.end())
        return nullptr;
    const std::vector<Stretch>& stretches = (*equal)[std::min(size_t(number), equal->size() - 1)];
    if (stretches.empty())
        return nullptr;
    const auto found =
        std::ranges::find_if(stretches, [&](const Stretch& one) { return position - piece.start < one.end; });
    return found != stretches.end() ? &*found : &stretches.back();
}

// Counts in the given paragraph. For "CostsGrowth", joined from "Costs" and "Growth" of one colour
// each, position 0 gives 5, and position 5 gives 5 + 6 = 11. Past the last known end, the result
// may lie at or before the position.
int TextContrasts::endOfColorAt(const QString& paragraph, int number, int position) const
{
    if (const Stretch* known = at(paragraph, number, position)) {
        const Piece piece = pieceAt(paragraph, position);
        const int mark = piece.paragraph == paragraph ? 1 : 0; // at its end; another text may follow without one
        return piece.start + std::min(known->end, int(piece.paragraph.size()) + mark);
    }
    int end = int(paragraph.size());
    for (auto part = m_paragraphs.begin(); part != m_paragraphs.end(); ++part)
        if (const int next = isLongEnough(part.key()) ? int(paragraph.indexOf(part.key(), position)) : -1; next >= 0)
            end = std::min(end, next);
    return end;
}

TextContrasts::Piece TextContrasts::pieceAt(const QString& paragraph, int position) const
{
    return m_paragraphs.contains(paragraph) ? Piece{paragraph} : inJoined(paragraph, position);
}

// A change may have made one paragraph of two texts that stood side by side.
TextContrasts::Piece TextContrasts::inJoined(const QString& paragraph, int position) const
{
    Piece longest;
    for (auto part = m_paragraphs.begin(); part != m_paragraphs.end(); ++part) {
        const QString& words = part.key();
        const int start = isLongEnough(words) ? int(paragraph.indexOf(words)) : -1;
        // The longest text around the position wins over shorter ones within it. Between equal
        // lengths the smaller string does, so the order in which the map is walked doesn't matter.
        if (start >= 0 && start <= position && position < start + words.size() &&
            std::pair(-words.size(), words) < std::pair(-longest.paragraph.size(), longest.paragraph))
            longest = {words, start};
    }
    return longest.paragraph.isEmpty() ? inParted(paragraph) : longest;
}

// Or a paragraph of each line of one.
TextContrasts::Piece TextContrasts::inParted(const QString& line) const
{
    Piece found;
    for (auto whole = m_paragraphs.begin(); !line.isEmpty() && whole != m_paragraphs.end(); ++whole) {
        int start = 0;
        for (const QString& part : whole.key().split(u'\v')) {
            // The start is negative, as the line begins inside the whole: for "Two" from
            // "One\vTwo" it is -4, and position 1 of the line becomes 5 in the whole.
            if (part.trimmed() == line && (found.paragraph.isEmpty() || whole.key() < found.paragraph)) // in any order
                found = {whole.key(), -start - int(part.indexOf(line))};
            start += int(part.size()) + 1;
        }
    }
    return found;
}

bool TextContrasts::wasBlurred(const QString& paragraph) const
{
    return m_blurred.contains(paragraph);
}

bool TextContrasts::wasBuried(const QString& paragraph) const
{
    return m_buried.contains(paragraph) && m_paragraphs[paragraph].size() == 1; // else it may be the other one
}

bool TextContrasts::wasBuriedIn(int shape, const QString& paragraph) const
{
    return m_buried.value(paragraph).contains(shape);
}

} // namespace BEAUTIFYDOCUMENT
