/*
 * Tries to put a slide's only text beside its pictures when it now stands above or below them.
 * takeSides collects the parts and takes captions and remarks off the list first, since each would
 * count as a further text. bestSides then tries letter sizes against widths for the pictures, and
 * the winner goes to set. m_raised holds the scale of the current trial, so takeSides has to put
 * the winner's scale back before it calls set.
 */
#include "service/composing/tidying/pictures/spread.h"

#include "service/composing/changes/meant_places.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <numeric>

// Words beside a picture that say what it shows.
void Spread::takeRemarks()
{
    // A copy, since m_parts shrinks inside the loop. A part that is no text gets -1, which no
    // picture contains.
    const QVector<Part> all = m_parts;
    for (const Part& text : all) {
        const int named = text.kind == Part::Text ? pictureNamedBeside(m_drawing.content, text.shapes.first()) : -1;
        for (Part& picture : m_parts)
            if (picture.kind == Part::Picture && picture.caption < 0 && picture.shapes.contains(named)) {
                // Set before the erase, which moves the parts and leaves the reference and the
                // loop's iterators invalid. That is also why the break must follow at once.
                picture.caption = text.shapes.first();
                m_parts.erase(std::find_if(m_parts.begin(), m_parts.end(),
                                           [&](const Part& one) { return one.shapes == text.shapes; }));
                break;
            }
    }
}

Spread::Laid Spread::layColumn(int text, const QSizeF& room)
{
    constexpr double ofPoorEnd = 0.05, ofLoneWords = 0.1; // against larger letters
    // Has to come first, as the questions to m_column below name only a width and a scale, not the
    // text.
    m_column.texts = {m_parts[text].shapes.first()};
    const double width = room.width(), height = m_column.heightIn(width, m_raised);
    if (height > room.height() || !m_column.keepsWords(width, m_raised) || m_column.partsUnits(width, m_raised) ||
        !m_column.keepsCode(width, m_raised) || !m_column.keepsTypedIndents(width, m_raised))
        return {};
    // Zero at best. Lone words cost 0.1, about what letters 10% larger gain in bestSides, where
    // log(1.1) is 0.095.
    const double merit =
        -ofPoorEnd * m_column.poorEnds(width, m_raised) - (m_column.leavesLoneWords(width, m_raised) ? ofLoneWords : 0);
    return {merit, {width, height}, {{text, {0, 0, width, height}}}};
}

// A text above or below small pictures leaves much of the page empty. Beside each other both have room to grow.
bool Spread::takeSides(bool comeInTurns)
{
    constexpr double level = 0.2; // of the lower one's height
    // Set before collect, whose merging of pictures depends on it.
    m_comeInTurns = comeInTurns;
    if (m_drawing.bare.isNull() || m_drawing.order.drawing.isCover() || m_drawing.isHeadlineBesidePicture() ||
        !collect())
        return false;
    findCaptions();
    takeRemarks();
    QVector<int> texts, pictures;
    QRectF shown;
    for (int i = 0; i < m_parts.size(); ++i) {
        const Part& part = m_parts[i];
        (part.kind == Part::Text ? texts : pictures) += i;
        shown |= part.kind == Part::Text ? QRectF() : part.box;
    }
    // Exactly one text and otherwise only pictures; a single drawing among them ends the attempt,
    // as do pictures that are all plates.
    if (texts.size() != 1 || !are(pictures, Part::Picture) ||
        std::all_of(pictures.begin(), pictures.end(),
                    [&](int part) { return m_drawing.isPlate(m_parts[part].shapes.first()); }))
        return false;
    const QRectF &words = m_parts[texts.first()].box, room = this->room();
    // They already stand beside each other. With words 100 high and pictures 300 high, up to 20 of
    // shared height still counts as above or below.
    if (sharedHeight(words, shown) > level * std::min(words.height(), shown.height()))
        return false;
    const auto [best, raised] = bestSides(texts.first(), pictures, room.size());
    if (best.merit <= impossible)
        return false;
    m_raised = raised;
    m_isWrong = true; // nothing needs to stay above or below the other
    const double lowest = room.top() + 0.4 * (room.height() - best.size.height());
    // The highest of the present tops and the usual 0.4 position, but not above the room. With a
    // room from 100, a usual position of 140 and words at 120, it begins at 120.
    const double top = std::max(room.top(), std::min({words.top(), shown.top(), lowest})); // as on other slides
    // The room is exactly as high as the layout, so set finds no spare height and keeps this top.
    return set(best, {room.left(), top, room.width(), best.size.height()});
}

// With the letters' scale.
std::pair<Spread::Laid, double> Spread::bestSides(int text, const QVector<int>& pictures, const QSizeF& room)
{
    constexpr double good = 28;                                     // points
    constexpr double step = 0.04;                                   // of the letters' size
    constexpr double narrowest = 0.26, widest = 0.64, wider = 0.02; // pictures, of the room
    constexpr double comfortable = 13;                              // letters' sizes in a line
    constexpr double beside = 1.5;                                  // of the gap
    constexpr double visibly = 1.15;                                // larger, pictures and letters together
    constexpr double ofPictures = 0.6, mostScale = 2;               // against that of letters
    const auto areaIn = [](const Laid& laid) {
        return std::accumulate(laid.places.begin(), laid.places.end(), 0.0,
                               [](double sum, const auto& place) { return sum + areaOf(place.second); });
    };
    const double before = std::accumulate(pictures.begin(), pictures.end(), 0.0,
                                          [&](double sum, int part) { return sum + areaOf(m_parts[part].box); });
    const SlideShape& words = at(m_parts[text].shapes.first());
    const bool isTextLeft = !words.text().isRightToLeft();
    std::pair<Laid, double> best;
    const double most = m_drawing.order.caution >= keepsLetters ? 1 : lettersWanted(good);
    // Goes one step past 1 and lifts that to 1, so the present size is tried as well: from 1.1
    // come 1.1, 1.06, 1.02 and 1. If most is 1, there is one round.
    for (double by = most; by > 1 - step; by -= step) {
        m_raised = std::max(1.0, by);
        for (double share = narrowest; share < widest; share += wider) {
            const Laid figures = layPictures(pictures, {share * room.width(), room.height()});
            // The text gets what the pictures really leave, which can be more than their share
            // suggests.
            const double width = room.width() - figures.size.width() - beside * m_gap;
            // The root turns areas into a scale of lengths: four times the area is a scale of 2.
            const double scale = std::sqrt(areaIn(figures) / before);
            // Letters of 20 points raised by 1.2 need a column of 312. Pictures scaled by 1.2 with
            // unchanged letters are worth the change; letters raised by 1.1 with unchanged
            // pictures are not.
            if (figures.merit <= impossible || width < comfortable * m_raised * words.size() ||
                scale * m_raised < visibly)
                continue;
            const Laid column = layColumn(text, {width, room.height()});
            if (column.merit <= impossible)
                continue;
            Laid tried = joined(isTextLeft ? column : figures, isTextLeft ? figures : column, true, room, true);
            // Logarithms weigh equal ratios equally. Letters at 1.2 and pictures at 1.5 give 0.18
            // + 0.6 * 0.41, about 0.43, less the column's flaws. Beyond 2, larger pictures gain
            // nothing.
            tried.merit = column.merit + std::log(m_raised) + ofPictures * std::log(std::min(scale, mostScale));
            // The scale is stored with its layout, as the next round overwrites m_raised. On equal
            // merit the earlier try stays, the one with larger letters or narrower pictures.
            if (tried.merit > best.first.merit)
                best = {tried, m_raised};
        }
    }
    return best;
}

bool Drawing::takeSides(Heights& heights, bool comeInTurns)
{
    // A new Spread for each attempt, because collect adds to m_parts without clearing it.
    return Spread(*this, heights).takeSides(comeInTurns);
}
