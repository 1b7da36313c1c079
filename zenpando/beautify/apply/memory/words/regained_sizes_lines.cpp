// What told the lines of a cover apart: their steps in size, and what was bold.
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <functional>

static constexpr double sameSize = 0.5; // points

// Of the letters alone: a break may have become a new paragraph, and empty lines have gone.
static std::vector<int> placesOfLetters(const QString& text)
{
    // The n-th entry is where the n-th letter stands. Two texts that are equal without blanks have
    // as many entries, so a number from one serves the other although places differ: "A\vB" gives
    // 0 and 2, "A \rB" gives 0 and 3.
    std::vector<int> places;
    for (int place = 0; place < text.size(); ++place)
        if (!text[place].isSpace())
            places.push_back(place);
    return places;
}

static QString withoutBlanks(QString text)
{
    return text.remove(QRegularExpression(QStringLiteral("\\s+")));
}

// Finds the text of now with the same letters as a former one, and walks both letter by letter.
// Where the present letters are all of one size, the runs that were smaller get their share of
// that size.
void regainSteps(_Slide& former, _Slide& now)
{
    constexpr double clearly = 0.9, belowHeading = 0.7;
    constexpr double readable = 18; // points
    const auto sizesOf = [](const TextRange& words) {
        std::vector<double> sizes;
        for (const int place : placesOfLetters(words.text()))
            sizes.push_back(words.characters(place, 1).font().size());
        return sizes;
    };
    for (const Shape* before : textsOfCover(former)) {
        const TextRange words = before->textFrame().textRange();
        const std::vector<double> own = sizesOf(words);
        for (Shape* shape : textsOfCover(now)) {
            const TextRange present = shape->textFrame().textRange();
            // Equal letters also mean that both lists of sizes are as long, so neither is empty
            // when its largest entry is sought below.
            if (own.empty() || withoutBlanks(present.text()) != withoutBlanks(words.text()))
                continue;
            const std::vector<double> sizes = sizesOf(present);
            const double size = std::ranges::max(sizes), largest = std::ranges::max(own);
            // Steps that the present text has already are kept.
            if (size - std::ranges::min(sizes) >= sameSize)
                continue;
            const std::vector<int> places = placesOfLetters(present.text());
            const double scale = shape->drawing().textBody()->shownFontScale(); // which changes with each line
            // For a heading of 40 points this is 18, for one of 20 it is 14, so that the lower
            // line stays below its heading.
            const double least = std::min(readable, belowHeading * size);
            // Goes from run to run of exactly equal former sizes; last is the final letter of the
            // run, not the one after it.
            for (size_t first = 0, last = 0; first < own.size(); first = last + 1) {
                for (last = first; last + 1 < own.size() && own[last + 1] == own[first];)
                    ++last;
                // Was 40 above 20 and is 30 now: the share is 15, but least is 18, so 18 it is.
                // Was it 12, the share is 9 and the line gets its former 12: the lower limit lifts
                // no line above its former size.
                const double step = std::max(size * own[first] / largest, std::min(own[first], least));
                if (own[first] > 0 && own[first] < clearly * largest)
                    present.characters(places[first], places[last] - places[first] + 1)
                        .font()
                        .setSize(float(step / scale));
            }
        }
    }
}

// Compares lines that stand in two shapes now but stood in one before, and makes the larger as
// small as the other. Lines are found again by their words.
void levelLines(_Slide& former, _Slide& now)
{
    const auto sizeOf = [](const ShownParagraph& line) { return line.range.characters(0, 1).font().size(); };
    const std::vector<ShownParagraph> own = shownParagraphs(former), lines = shownParagraphs(now);
    const auto formerOf = [&](const ShownParagraph& line) {
        return std::ranges::find(own, line.words, &ShownParagraph::words);
    };
    for (const ShownParagraph& line : lines)
        for (const ShownParagraph& other : lines) {
            const auto one = formerOf(line), next = formerOf(other);
            // The two tests for the end must come before the shapes of the found lines are
            // compared.
            if (line.shape == other.shape || line.shape->isTitle() || other.shape->isTitle() || one == own.end() ||
                next == own.end() || one->shape != next->shape || std::abs(sizeOf(*one) - sizeOf(*next)) >= sameSize)
                continue;
            // Both orders of a pair come up, so it is enough to shrink the line at hand. Sizes are
            // read as shown but set unscaled, hence the division.
            if (const double size = sizeOf(other); sizeOf(line) - size >= sameSize)
                line.range.font().setSize(float(size / line.shape->drawing().textBody()->shownFontScale()));
        }
}

// Works on texts that were partly bold and are all bold or all plain now; other texts keep their
// weights.
void regainWeights(_Slide& former, _Slide& now)
{
    const auto weightsOf = [](const TextRange& words) {
        std::vector<bool> weights;
        for (const int place : placesOfLetters(words.text()))
            weights.push_back(words.characters(place, 1).font().bold() == TriTrue);
        return weights;
    };
    const auto areAlike = [](const std::vector<bool>& weights) {
        return std::ranges::adjacent_find(weights, std::not_equal_to()) == weights.end();
    };
    for (const Shape* before : textsOfCover(former)) {
        const TextRange words = before->textFrame().textRange();
        const std::vector<bool> own = weightsOf(words);
        for (const Shape* shape : areAlike(own) ? std::vector<Shape*>() : textsOfCover(now)) {
            const TextRange present = shape->textFrame().textRange();
            if (withoutBlanks(present.text()) != withoutBlanks(words.text()) || !areAlike(weightsOf(present)))
                continue;
            const std::vector<int> places = placesOfLetters(present.text());
            for (size_t first = 0, last = 0; first < own.size(); first = last + 1) {
                for (last = first; last + 1 < own.size() && own[last + 1] == own[first];)
                    ++last;
                // Sets plain runs as well as bold ones, since the look may have made either of
                // them like the rest.
                present.characters(places[first], places[last] - places[first] + 1).font().setBold(own[first]);
            }
        }
    }
}

// Adds weight but takes none away. Lines are matched by words, so a line may have moved to another
// shape.
void regainStress(_Slide& former, _Slide& now)
{
    const auto isBold = [](const ShownParagraph& line) { return line.range.font().bold() == TriTrue; };
    std::vector<ShownParagraph> own = shownParagraphs(former);
    std::erase_if(own, [](const ShownParagraph& line) { return line.shape->isTitle(); });
    // Also leaves when no line but the title was there, as all_of holds for an empty list.
    if (std::ranges::all_of(own, isBold))
        return;
    for (const ShownParagraph& line : shownParagraphs(now)) {
        const auto before = std::ranges::find(own, line.words, &ShownParagraph::words);
        if (before != own.end() && isBold(*before) && !isBold(line))
            line.range.font().setBold(true);
    }
}

// With 40 more, a centred text moves its left edge by 20 and its right edge by 20, one aligned
// right moves the left edge by 40, and others move the right edge by 40. A negative value makes
// the text narrower in the same way.
HRESULT changeWidth(Shape& text, double more)
{
    const int alignment = text.textFrame().textRange().paragraphFormat().alignment();
    const double left = alignment == AlignCenter ? more / 2 : alignment == AlignRight ? more : 0;
    const HRESULT code = text.setFrame(text.frame().adjusted(-left, 0, more - left, 0));
    // Lines are laid out at once, so that what is measured next belongs to the new width.
    text.drawing().textBody()->layoutNow();
    return code;
}
