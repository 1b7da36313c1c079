/*
 * Gathers the Latin letters of a deck's titles, then checks each design's two Latin faces against
 * them. A design whose heading face lacks a letter gets its text face for headings, provided that
 * one has them all. With no letters gathered every face passes, so no design is changed.
 */
#include "zenpando/document/designs/heading_face.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/fonts.h"
#include "host/text/textbody.h"

#include <QFont>
#include <QRawFont>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Of alphabets that one face can have; a letter alone is a sign.
QString wordsOfTitles(_Presentation& deck)
{
    QString words;
    for (_Slide* slide : deck.slides().all())
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide->shapes(), Collect::Leaves)) {
            // A title counts by its placeholder or by its unit type tag.
            if (!leaf->hasText() ||
                !(leaf->api().isTitle() || isTitleUnitType(leaf->api().tags().value(TagKey::unitType))))
                continue;
            // The added spaces give the first and last character a neighbour to look at. "B 2 Go"
            // yields "Go": B stands between spaces and 2 is no letter.
            const QString text = u' ' + leaf->textBody()->text() + u' ';
            for (int i = 1; i + 1 < text.size(); ++i)
                if (text[i].isLetter() && (text[i - 1].isLetter() || text[i + 1].isLetter()) &&
                    text::scriptOf(text[i].unicode(), false) == text::Script::Latin)
                    words += text[i];
        }
    return words;
}

bool hasAll(const QString& face, const QString& letters)
{
    const QRawFont font = QRawFont::fromFont(QFont(text::familyFor(face, text::Script::Latin)));
    return std::ranges::all_of(letters, [&](QChar letter) { return font.supportsCharacter(letter); });
}

} // namespace

HRESULT completeHeadingFaces(const std::vector<_Master*>& designs, _Presentation& deck)
{
    const QString letters = wordsOfTitles(deck);
    for (_Master* design : designs) {
        drawing::ThemeFontScheme scheme = design->fontScheme();
        drawing::FontCollection headings = scheme.majorFont();
        const QString ofTexts = scheme.minorFont().latinFont();
        // If neither face has all letters, the heading face stays, as a swap would complete
        // nothing.
        if (hasAll(headings.latinFont(), letters) || !hasAll(ofTexts, letters))
            continue;
        headings.setLatinFont(ofTexts);
        scheme.setMajorFont(headings);
        // The first failure ends the loop; designs before it have already been changed.
        if (const HRESULT code = design->setFontScheme(scheme); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
