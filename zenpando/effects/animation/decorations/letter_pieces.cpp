/*
 * Cuts a title into one shape per visible letter and keeps such shapes true to it.
 * createCharacterCopies strips a duplicate of the title down to a bare model, duplicates that for
 * each letter, and then removes it. Creation, placing and checking all take their spans from
 * visibleLetters, so piece i belongs to letter i in text order. On failure, what was made stays on
 * the slide for the caller's step to take back.
 */
#include "zenpando/effects/animation/decorations/letter_pieces.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QTextBoundaryFinder>
#include <QTransform>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The list is built before the call, so all setters in it run, in order, even after one has
// failed; the first failing code comes back.
HRESULT firstFailure(std::initializer_list<HRESULT> codes)
{
    const auto bad = std::find_if(codes.begin(), codes.end(), [](HRESULT code) { return failed(code); });
    return bad == codes.end() ? S_OK : *bad;
}

// Nothing but the letters of the title, which all pieces are cut from.
HRESULT makeBare(Shape& copy)
{
    HRESULT code = removeShapeEffectsFromSlide(querySlideInterface(&copy), &copy.drawing());
    if (succeeded(code))
        code = copy.tags().clear();
    if (succeeded(code))
        code = copy.tags().add(TagKey::unitSubType, QStringLiteral("f"));
    if (succeeded(code) && copy.fill())
        code = copy.setFill(drawing::Fill());
    if (succeeded(code) && copy.line().isVisible())
        code = copy.lineFormat().setVisible(false);
    // No margin, wrapping or second column may shift a letter within its small frame. These
    // setters run only if the steps above succeeded.
    TextFrame frame = copy.textFrame();
    return failed(code) ? code
                        : firstFailure({frame.setAutoSize(FitNone), frame.setWordWrap(false), frame.setMargins(0, 0, 0, 0),
                                        frame.setAnchor(AnchorMiddle), frame.setColumnCount(1)});
}

HRESULT showOneLetter(Shape& piece, const text::TextBody& letters, text::TextSpan span, float size)
{
    // The span counts in the title's text, so the body that is copied from must still hold all of
    // it, not one letter.
    text::TextBody& body = *piece.drawing().textBody();
    HRESULT code = body.setText({});
    if (succeeded(code))
        code = body.insertCopy(0, letters, span);
    if (failed(code))
        return code;
    TextRange text = piece.textFrame().textRange();
    ParagraphFormat paragraph = text.paragraphFormat();
    return firstFailure({text.font().setSize(size), paragraph.setBulletKind(BulletNone), paragraph.setLeftIndent(0),
                         paragraph.setFirstLineIndent(0), paragraph.setSpaceBefore(0), paragraph.setSpaceAfter(0),
                         paragraph.setAlignment(AlignCenter)});
}

// Texts count as if their shape weren't turned; a turned title turns the places of its letters about its middle.
HRESULT placeOver(Shape& piece, const Shape& title, const QRectF& letter)
{
    constexpr double nearEnough = 0.5; // points
    // The middles of the laid-out texts are compared, not the frames. With a title centred on
    // (200, 100) and turned by 90 degrees, a letter centred on (150, 100) belongs at (200, 50).
    // Less than half a point off on both axes counts as there.
    const QPointF middle = title.frame().center();
    const QPointF wanted = middle + QTransform().rotate(title.rotation()).map(letter.center() - middle);
    const QPointF away = wanted - boundsOf(piece.textFrame().textRange()).center();
    if (std::max(std::abs(away.x()), std::abs(away.y())) < nearEnough)
        return S_FALSE;
    return piece.setFrame(piece.frame().translated(away));
}

// Sizes may differ by less than half a point, so 18 and 18.4 match while 18 and 18.5 don't; the
// rest must be equal.
bool looksLike(const Font& one, const Font& other)
{
    constexpr float nearEnough = 0.5; // points
    return std::abs(one.size() - other.size()) < nearEnough && one.name() == other.name() &&
           one.bold() == other.bold() && one.italic() == other.italic() && one.color() == other.color();
}

} // namespace

// The finder returns -1 after the last boundary, which ends the loop. Spans count UTF-16 units:
// "Go 🚀" gives {0, 1}, {1, 1} and {3, 2}, as the blank at 2 is dropped and the rocket takes two
// units.
std::vector<text::TextSpan> visibleLetters(const QString& text)
{
    std::vector<text::TextSpan> letters;
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    for (int start = 0, end = finder.toNextBoundary(); end > start; start = end, end = finder.toNextBoundary())
        if (!text.midRef(start, end - start).trimmed().isEmpty())
            letters.push_back({start, end - start});
    return letters;
}

HRESULT createCharacterCopies(drawing::AbstractShape& title, const AnimatePiece& animate, DrawingShapes* pieces)
{
    Shape& shape = title.api();
    const text::TextBody* words = title.textBody();
    if (!words || shape.isFree())
        return E_FAIL;
    const std::vector<text::TextSpan> letters = visibleLetters(words->text());
    Shape* model = letters.empty() ? nullptr : shape.duplicate();
    if (!model)
        return letters.empty() ? linkDecorations(&title, {}) : E_FAIL;
    HRESULT code = makeBare(*model);
    const text::TextBody& look = *model->drawing().textBody();

    DrawingShapes made;
    for (const text::TextSpan& letter : letters) {
        const TextRange there = shape.textFrame().textRange().characters(letter.start, letter.length);
        Shape* piece = succeeded(code) ? model->duplicate() : nullptr;
        if (!piece)
            return failed(code) ? code : E_FAIL;
        code = showOneLetter(*piece, look, letter, there.font().size());
        if (succeeded(code))
            code = piece->setFrame(boundsOf(there));
        if (succeeded(code))
            code = placeOver(*piece, shape, boundsOf(there));
        // The piece takes the title's present position and pushes the title one up, so the title
        // stays in front of all its pieces.
        if (succeeded(code))
            code = piece->setZOrderPosition(shape.zOrderPosition());
        if (succeeded(code))
            code = animate(piece->drawing());
        made.push_back(&piece->drawing());
    }
    // The model must last until here: each piece is duplicated from it, and look refers to its
    // text.
    if (succeeded(code))
        code = model->remove();
    if (succeeded(code))
        code = linkDecorations(&title, made);
    if (pieces)
        *pieces = made;
    return code;
}

HRESULT placeCharacterCopies(drawing::AbstractShape& title, const DrawingShapes& pieces)
{
    const TextRange text = title.api().textFrame().textRange();
    const std::vector<text::TextSpan> letters = visibleLetters(text.text());
    HRESULT result = S_FALSE;
    // If the counts differ, the surplus on either side is left alone; showLettersOf is what
    // notices it.
    for (size_t i = 0; i < std::min(letters.size(), pieces.size()); ++i) {
        const QRectF letter = boundsOf(text.characters(letters[i].start, letters[i].length));
        const HRESULT code = placeOver(pieces[i]->api(), title.api(), letter);
        if (failed(code))
            return code;
        if (code == S_OK)
            result = S_OK;
    }
    return result;
}

bool showLettersOf(const DrawingShapes& pieces, drawing::AbstractShape& title)
{
    const QString text = title.textBody() ? title.textBody()->text() : QString();
    const std::vector<text::TextSpan> letters = visibleLetters(text);
    // One that is left without a letter keeps the effects for those to come.
    const auto letterOf = [](drawing::AbstractShape* piece) { return piece->api().textFrame().textRange().text(); };
    if (letters.empty())
        return pieces.size() == 1 && letterOf(pieces.front()).isEmpty();
    // Comparing the counts first keeps std::equal within pieces. When "A cat" becomes "A cut", the
    // third piece fails on its text.
    return pieces.size() == letters.size() &&
           std::equal(letters.begin(), letters.end(), pieces.begin(), [&](const auto& letter, auto* piece) {
               return text.midRef(letter.start, letter.length) == letterOf(piece) &&
                      looksLike(piece->api().textFrame().textRange().font(),
                                title.api().textFrame().textRange().characters(letter.start, letter.length).font());
           });
}
