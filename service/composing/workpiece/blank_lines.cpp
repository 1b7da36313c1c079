/*
 * Strips blank lines before and after the words of a slide's title, then lets the letters return
 * to full size. Checks come first: the title has to be shrunk, not animated by parts of its text,
 * and clear of neighbours. Whole paragraphs go next, then the breaks left at both ends; blank
 * lines between words stay. Nodes are handles, so the document changes although the slide is
 * const.
 */
#include "service/composing/workpiece/blank_lines.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

// Other pieces, such as text fields, count as words.
bool isBlank(const pugi::xml_node& piece)
{
    return is(piece, "a:br") || (is(piece, "a:r") && QString(piece.child("a:t").text().get()).trimmed().isEmpty());
}

// Up to the words, from the paragraph's one end. A break without words before it is a blank line.
bool dropBreaks(pugi::xml_node paragraph, bool fromEnd)
{
    // Kept apart from the tree, so that the order can be turned round and nodes removed without
    // upsetting the walk.
    std::vector<pugi::xml_node> pieces;
    for (const pugi::xml_node piece : paragraph.children())
        if (!is(piece, "a:pPr") && !is(piece, "a:endParaRPr"))
            pieces.push_back(piece);
    if (fromEnd)
        std::reverse(pieces.begin(), pieces.end());
    const auto words = std::find_if_not(pieces.begin(), pieces.end(), isBlank);
    const bool hasBreaks =
        std::any_of(pieces.begin(), words, [](const pugi::xml_node& piece) { return is(piece, "a:br"); });
    // For a blank run, a break and "Plan", both pieces before "Plan" go. Blank runs without a
    // break stay.
    if (words == pieces.end() || !hasBreaks)
        return false;
    std::for_each(pieces.begin(), words, [&](const pugi::xml_node& piece) { paragraph.remove_child(piece); });
    return true;
}

bool hasWords(const pugi::xml_node& paragraph)
{
    const auto pieces = paragraph.children();
    return std::any_of(pieces.begin(), pieces.end(), [](const pugi::xml_node& piece) {
        return !is(piece, "a:pPr") && !is(piece, "a:endParaRPr") && !isBlank(piece);
    });
}

bool entersByParagraphs(const SlideFile& slide, int id)
{
    // Such a target names its text by position, which removed paragraphs would shift.
    for (const pugi::xml_node target : descendants(slide.root(slide.slide()).child("p:timing"), "p:spTgt"))
        if (target.attribute("spid").as_int() == id && target.child("p:txEl"))
            return true;
    return false;
}

// Larger letters may take all of the frame, or stand elsewhere in it.
bool hasFrameForItself(const SlideFile& slide, const pugi::xml_node& title)
{
    // A frame from 0 to 100 is tested from 10 to 90, so neighbours may overlap its rims slightly.
    constexpr double edge = 0.1; // of its height
    const QRectF frame = Inheritance(slide, title).box();
    const QRectF inner = frame.adjusted(0, edge * frame.height(), 0, -edge * frame.height());
    const auto others = shapesIn(slide.shapeTree());
    return std::none_of(others.begin(), others.end(), [&](const pugi::xml_node& other) {
        const QRectF box = other == title ? QRectF() : Inheritance(slide, other).box();
        return grown(box, 0.1).intersects(inner) && !holds(box, frame);
    });
}

} // namespace

bool dropBlankLinesOfTitle(const SlideFile& slide)
{
    for (const pugi::xml_node shape : shapesIn(slide.shapeTree())) {
        const char* kind = applicationPart(shape).child("p:ph").attribute("type").value();
        pugi::xml_node body = textBodyOf(shape);
        pugi::xml_node fit = body.child("a:bodyPr").child("a:normAutofit");
        if (qstrcmp(kind, "title") != 0 || !fit.attribute("fontScale") || entersByParagraphs(slide, idOf(shape)) ||
            !hasFrameForItself(slide, shape))
            continue;
        // Without this check the loops below would never end: a missing paragraph has no words
        // either.
        const auto paragraphs = body.children("a:p");
        if (std::none_of(paragraphs.begin(), paragraphs.end(), hasWords))
            continue;
        bool changes = false;
        for (; !hasWords(body.child("a:p")); changes = true)
            body.remove_child(body.child("a:p"));
        for (; !hasWords(body.last_child()); changes = true)
            body.remove_child(body.last_child());
        // Both ends now have words. A lone paragraph is trimmed from both sides.
        changes |= dropBreaks(body.child("a:p"), false);
        changes |= dropBreaks(body.last_child(), true);
        // Without fontScale the letters count as 100%.
        if (changes)
            fit.remove_attributes();
        return changes;
    }
    return false;
}
