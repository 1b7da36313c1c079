/*
 * Tells which ways of rearranging a slide there are, which slides they suit and what their new
 * order is worth. The table at the end ties the name of an arrangement to one of the tests above
 * it. rearrangementOf finds the entry for a design, so that its caller can ask suits about a slide
 * and its reading. The tests only read what they are given, share smaller ones such as mayMove and
 * hasWords, and may be true of the same slide side by side.
 */
#include "service/matching/rearrangements.h"

#include "service/package/geometry.h"
#include "service/reading/parts/connectors.h"
#include "service/reading/texts/listings.h"
#include "service/reading/texts/points.h"
#include "service/store/design.h"

namespace
{

using Kind = SlideShape::Kind;

// Also where nobody can tell its points.
bool hasWords(const SlideContent& content, const Reading& reading)
{
    constexpr int fewest = 40; // letters in a text of its own
    // A text of 39 letters doesn't count, nor does a painted one, however long.
    return !reading.items.isEmpty() || std::any_of(reading.body.begin(), reading.body.end(), [&](int shape) {
        const SlideShape& one = content.shapes[shape];
        return one.kind == Kind::Text && !one.isPainted && widthOf(one.text()) >= fewest;
    });
}

// And no text of its own.
bool showsPictures(const SlideContent& content, const Reading& reading)
{
    return !reading.isCover() && reading.items.isEmpty() &&
           std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
               return std::any_of(object.shapes.begin(), object.shapes.end(),
                                  [&](int shape) { return content.shapes[shape].kind == Kind::Picture; });
           });
}

// Several texts besides the title, not only a list with a line beside it.
bool hasPartsOfText(const SlideContent& content)
{
    // A list in a placeholder with one free line beside it gives free 1, all 2 and lists 1, which
    // isn't enough. A second free text, a third text or a second one of several lines is.
    int free = 0, all = 0, lists = 0;
    for (const SlideShape& shape : content.shapes) {
        const bool counts = shape.hasText() && shape.placeholder != "title" && !shape.isHidden;
        all += counts;
        free += counts && shape.placeholder.isEmpty();
        lists += counts && shape.lines.size() > 1;
    }
    return free > 1 || all > 2 || lists > 1;
}

// Several objects, each with a text of its own at its side.
bool areExplainedInRows(const SlideContent& content, const Reading& reading)
{
    constexpr double level = 0.5; // of the lower one's height
    QSet<int> texts;
    for (const SlideObject& object : reading.objects) {
        // The object has to add exactly one text to those found so far. Two texts beside it refuse
        // the slide, and so does one text beside two objects, as the second adds nothing new.
        const int known = texts.size();
        for (const int shape : reading.body) {
            const SlideShape& text = content.shapes[shape];
            const double shared = sharedHeight(text.seen(), object.box);
            // A text 60 high and an object 200 high have to share more than 30. The object's own
            // shapes are left out, or it could explain itself.
            if (text.kind == Kind::Text && text.hasText() && !object.shapes.contains(shape) &&
                shared > level * std::min(text.seen().height(), object.box.height()))
                texts += shape;
        }
        if (texts.size() != known + 1)
            return false;
    }
    return reading.objects.size() > 1;
}

bool isTable(const SlideContent& content, const SlideObject& object)
{
    return kindOf(content, object) == Kind::Table;
}

// Tables that stand for themselves have ways of their own.
bool mayMove(const SlideContent& content, const Reading& reading)
{
    // Points lift the ban on tables, so a test that can't do with one has to look for it itself.
    return !reading.items.isEmpty() ||
           std::none_of(reading.objects.begin(), reading.objects.end(),
                        [&](const SlideObject& object) { return isTable(content, object); });
}

bool holdsWordsAndFigures(const SlideContent& content, const Reading& reading)
{
    const auto has = [&](auto isWanted) {
        return std::any_of(reading.body.begin(), reading.body.end(),
                           [&](int shape) { return isWanted(content.shapes[shape].kind); });
    };
    // A table in the body refuses the slide even where its points get it past mayMove. Texts and
    // lines alone aren't enough: there must be a shape of another kind to set beside the words.
    return hasWords(content, reading) && !content.isUpright() && mayMove(content, reading) &&
           !has([](Kind kind) { return kind == Kind::Table; }) &&
           has([](Kind kind) { return kind != Kind::Text && kind != Kind::Line; });
}

bool holdsWordsAndPictures(const SlideContent& content, const Reading& reading)
{
    // The objects are checked for being there, because all_of is true for none. One object of
    // another kind, such as a table, is enough to refuse.
    return hasWords(content, reading) && !reading.objects.isEmpty() && !content.isUpright() &&
           !areExplainedInRows(content, reading) &&
           std::all_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
               const Kind kind = kindOf(content, object);
               return kind == Kind::Picture || kind == Kind::Media || kind == Kind::Group;
           });
}

bool holdsPictures(const SlideContent& content, const Reading& reading)
{
    // These slides have no points, so a single table among the objects refuses them.
    return mayMove(content, reading) && showsPictures(content, reading);
}

bool holdsSeveralPictures(const SlideContent& content, const Reading& reading)
{
    // Counts shapes of the body, not objects, and points may stand beside them.
    return !reading.isCover() && mayMove(content, reading) &&
           std::count_if(reading.body.begin(), reading.body.end(),
                         [&](int shape) { return content.shapes[shape].kind == Kind::Picture; }) > 1;
}

bool holdsParts(const SlideContent& content, const Reading& reading)
{
    return !content.isUpright() && mayMove(content, reading) && hasPartsOfText(content);
}

// Texts of its own beside a figure.
bool holdsRemarks(const SlideContent& content, const Reading& reading)
{
    constexpr int fewest = 2;
    // Placeholders don't count, so a title and a list in theirs aren't remarks, and neither are
    // texts in a group.
    const auto isRemark = [](const SlideShape& one) {
        return one.hasText() && one.group < 0 && !one.isHidden && one.placeholder.isEmpty();
    };
    return !reading.isCover() && !content.isUpright() && !reading.objects.isEmpty() && mayMove(content, reading) &&
           std::count_if(content.shapes.begin(), content.shapes.end(), isRemark) >= fewest;
}

// A table among it would stay as small as it is.
bool holdsJoined(const SlideContent& content, const Reading&)
{
    // The reading isn't needed, but the parameter has to stay, as the table holds functions of one
    // signature.
    return mayBeJoined(content) && std::none_of(content.shapes.begin(), content.shapes.end(),
                                                [](auto& one) { return one.kind == Kind::Table; });
}

bool holdsListing(const SlideContent& content, const Reading& reading)
{
    return std::any_of(reading.body.begin(), reading.body.end(),
                       [&](int shape) { return hasListing(content.shapes[shape]); });
}

constexpr double ofPanel = 0.03; // behind texts, against larger letters and pictures
constexpr double ofBlock = 0.06; // the same, as one with the pictures
constexpr double ofAll = 0.25;   // comes to new places
constexpr double ofCards = 0.4;  // gets a place like the others'
constexpr double ofRows = -0.1;  // a drawing is best known as it stands

// The flags go by position: split sets isLoud, while album has to write out false to reach
// weighsPictures. The rest leave both false. Only joined has a worth below zero, so its order by
// itself counts as a loss.
constexpr Rearrangement all[] = {{"listing", holdsListing, ofAll},
                                 {"split", holdsWordsAndFigures, ofBlock, true},
                                 {"beside", holdsWordsAndPictures, ofPanel},
                                 {"filled", holdsPictures, ofPanel},
                                 {"parts", holdsParts, ofCards},
                                 {"remarks", holdsRemarks, ofAll},
                                 {"album", holdsSeveralPictures, ofCards, false, true},
                                 {"joined", holdsJoined, ofRows}};

} // namespace

const Rearrangement* rearrangementOf(const Design& design)
{
    // The name alone isn't enough: without rearranges a design gets null. The result points into
    // the table, which lasts as long as the program, so nobody frees it.
    const auto found = std::find_if(std::begin(all), std::end(all), [&](const Rearrangement& one) {
        return design.rearranges && design.arrangement == QLatin1String(one.name);
    });
    return found == std::end(all) ? nullptr : found;
}
