/*
 * Turns the paragraphs of a body in the XML tree into flat text with positions. One walk gives
 * each piece and paragraph its place in a running count, where a break takes one character and a
 * paragraph ends with one more for its mark. Lookup by position and the joined text rest on that
 * count, so both describe the tree as it was when read.
 */
#include "host/text/textcontent.h"

#include <algorithm>
#include <string_view>

namespace text
{

namespace
{

constexpr QChar paragraphMark{0x000D};
constexpr QChar lineBreak{0x000B};

// Line ends inside a run's text are blanks for every reader of the format.
QString plainText(const char* written)
{
    QString text = QString::fromUtf8(written);
    for (QChar& c : text)
        if (c == QLatin1Char('\n') || c == paragraphMark || c == lineBreak)
            c = QLatin1Char(' ');
    return text;
}

// The characters of a formula, in reading order.
void collectText(pugi::xml_node node, QString& text)
{
    // Character data has an empty name, so going on below a match adds nothing twice.
    const std::string_view name = node.name();
    if (name == "a:t" || name == "m:t")
        text += plainText(node.text().get());
    for (const pugi::xml_node child : node.children())
        collectText(child, text);
}

} // namespace

QString TextParagraph::text() const
{
    QString text;
    text.reserve(length);
    for (const TextPiece& piece : pieces)
        text += piece.text;
    return text;
}

TextContent TextContent::read(pugi::xml_node body, int slideNumber)
{
    TextContent content;
    int position = 0;
    for (const pugi::xml_node node : body.children("a:p")) {
        TextParagraph paragraph;
        paragraph.node = node;
        paragraph.start = position;
        for (const pugi::xml_node child : node.children()) {
            const std::string_view name = child.name();
            TextPiece piece;
            piece.node = child;
            piece.start = position;
            if (name == "a:r") {
                piece.text = plainText(child.child("a:t").text().get());
            } else if (name == "a:br") {
                piece.kind = TextPiece::Break;
                piece.text = lineBreak;
            } else if (name == "a:fld") {
                piece.kind = TextPiece::Field;
                const bool isNumber = std::string_view(child.attribute("type").value()) == "slidenum";
                content.hasSlideNumber = content.hasSlideNumber || isNumber;
                // Without a number to show, the stored text serves. On slide 12 the piece is two
                // characters long, whatever is stored, and later starts follow from that.
                piece.text = isNumber && slideNumber > 0 ? QString::number(slideNumber)
                                                         : plainText(child.child("a:t").text().get());
            } else if (name == "mc:AlternateContent" || name == "a14:m") {
                piece.kind = TextPiece::Foreign;
                const pugi::xml_node fallback = child.child("mc:Fallback");
                collectText(fallback ? fallback : child, piece.text);
            } else {
                // Other children, such as the paragraph's properties, take no position.
                continue;
            }
            position += piece.text.size();
            paragraph.pieces.push_back(std::move(piece));
        }
        // The mark takes a position of its own: "ab" at 0 gives a length of 3, and the next
        // paragraph starts at 3.
        paragraph.length = ++position - paragraph.start;
        content.paragraphs.push_back(std::move(paragraph));
    }
    if (content.paragraphs.empty())
        content.paragraphs.emplace_back();
    content.length = std::max(1, position);
    return content;
}

int TextContent::paragraphAt(int position) const
{
    const auto after =
        std::upper_bound(paragraphs.begin(), paragraphs.end(), position,
                         [](int position, const TextParagraph& paragraph) { return position < paragraph.start; });
    // With starts 0 and 3, position 2 gives 0 and position 3 gives 1. Below 0 it is the first
    // paragraph, beyond the end the last.
    return std::max(0, static_cast<int>(after - paragraphs.begin()) - 1);
}

QString TextContent::text() const
{
    QString text;
    text.reserve(length);
    for (const TextParagraph& paragraph : paragraphs) {
        text += paragraph.text();
        text += paragraphMark;
    }
    return text;
}

} // namespace text
