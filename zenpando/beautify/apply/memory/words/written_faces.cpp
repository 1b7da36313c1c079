/*
 * Turns faces that are written on runs of text into references to the theme, so that they change
 * with it. One pass handles Latin faces and compares them with the theme's present ones, so it has
 * to run before these are replaced. The other handles East Asian faces and compares them with
 * those used most on the former slides. Both gather the runs of a text before they write to it,
 * stop at the first failure and return S_FALSE when they decide to leave the slides as they are.
 */
#include "zenpando/beautify/apply/memory/words/written_faces.h"

#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/kept_faces.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/text/fonts.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Groups are opened down to their leaves, and the cells of a table are added one by one, since
// each has a text of its own. Rows and columns count from 1.
std::vector<Shape*> textsOf(_Slide& slide)
{
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (leaf->hasText())
            texts.push_back(&leaf->api());
        const Table* table = leaf->api().table();
        for (int row = 1; table && row <= table->rowCount(); ++row)
            for (int column = 1; column <= table->columnCount(); ++column)
                if (Shape* cell = table->cell(row, column))
                    texts.push_back(cell);
    }
    return texts;
}

bool hasOwnFace(const TextRange& run)
{
    return run.font().themeReference(Font::Latin) == Font::OwnFace;
}

// Letters are weighed, not runs, and over all slides together: a slide written by hand among many
// others is still changed. A tie counts as no, and so do slides without words.
bool isMostlyInFacesOfTheme(const std::vector<_Slide*>& slides)
{
    int ofTheme = 0, written = 0; // letters
    for (_Slide* slide : slides)
        for (const Shape* text : textsOf(*slide)) {
            const TextRange words = text->textFrame().textRange();
            for (int number = 1; number <= words.runCount(); ++number)
                (hasOwnFace(words.run(number)) ? written : ofTheme) += words.run(number).length();
        }
    return ofTheme > written;
}

HRESULT nameFacesOf(const Shape& text, const drawing::ThemeFontScheme& fonts)
{
    const QString major = fonts.majorFont().latinFont(), minor = fonts.minorFont().latinFont();
    const TextRange words = text.textFrame().textRange();
    std::vector<std::pair<TextRange, QString>> named; // all are read first, as runs join when they become alike
    for (int number = 1; number <= words.runCount(); ++number) {
        const TextRange run = words.run(number);
        const QString face = run.font().name();
        // The matching face decides, even outside a title: text in the major face gets "+mj-lt".
        // Where major and minor are the same, the name can't tell, so titles get "+mj-lt" and
        // other texts "+mn-lt". A run in a third face stays as it is.
        if (hasOwnFace(run) && (face == major || face == minor))
            named.emplace_back(run, face == major && (face != minor || text.isTitle()) ? "+mj-lt" : "+mn-lt");
    }
    // A failure ends the loop at once; runs named before it keep their references.
    for (const auto& [run, reference] : named)
        if (const HRESULT code = setLatinFace(run, reference); failed(code))
            return code;
    return S_OK;
}

} // namespace

HRESULT nameWrittenFaces(const std::vector<_Slide*>& slides)
{
    if (!isMostlyInFacesOfTheme(slides))
        return S_FALSE;
    for (_Slide* slide : slides)
        if (const drawing::ThemeFontScheme* fonts = slide->themeAgent().fontScheme())
            for (const Shape* text : textsOf(*slide))
                if (const HRESULT code = nameFacesOf(*text, *fonts); failed(code))
                    return code;
    return S_OK;
}

namespace
{

struct UsualFaces {
    QString ofHeadlines, ofTexts; // empty without such signs
};

// Among faces with equally many signs, the one that sorts first by name wins, as the map is
// ordered and max_element takes the first.
QString mostWritten(const std::map<QString, qsizetype>& signsByFace)
{
    const auto most = std::ranges::max_element(signsByFace, {}, [](const auto& one) { return one.second; });
    return most == signsByFace.end() ? QString() : most->first;
}

UsualFaces usualFacesOf(const std::vector<SlideInLook>& slides)
{
    const auto isEastAsian = [](QChar sign) {
        return text::scriptOf(sign.unicode(), false) == text::Script::EastAsian;
    };
    std::map<QString, qsizetype> ofHeadlines, ofTexts;
    for (const SlideInLook& slide : slides) {
        const drawing::AbstractShape* headline = headlineShapeOf(*slide.former);
        for (const Shape* text : textsOf(*slide.former)) {
            const TextRange words = text->textFrame().textRange();
            for (int number = 1; number <= words.runCount(); ++number) {
                const TextRange run = words.run(number);
                // Only East Asian signs are counted, so a run of ten Latin letters and two Chinese
                // signs adds 2. Without a headline on the slide, all goes to the texts.
                if (const auto signs = std::ranges::count_if(run.text(), isEastAsian); signs > 0)
                    (headline && text == &headline->api() ? ofHeadlines : ofTexts)[run.font().eastAsianName()] += signs;
            }
        }
    }
    return {mostWritten(ofHeadlines), mostWritten(ofTexts)};
}

HRESULT followLook(const Shape& text, bool isHeadline, const UsualFaces& usual)
{
    const TextRange words = text.textFrame().textRange();
    std::vector<TextRange> following; // all are read first, as runs join when they become alike
    for (int number = 1; number <= words.runCount(); ++number) {
        const TextRange run = words.run(number);
        const QString face = run.font().eastAsianName();
        // An empty name is ruled out because a usual face is empty, too, when no signs were found
        // for it; the two would match.
        if (run.font().themeReference(Font::EastAsian) == Font::OwnFace && !face.isEmpty() &&
            (face == usual.ofHeadlines || face == usual.ofTexts))
            following.push_back(run);
    }
    for (const TextRange& run : following)
        if (const HRESULT code = run.font().setEastAsianName(isHeadline ? "+mj-ea" : "+mn-ea"); failed(code))
            return code;
    return S_OK;
}

} // namespace

HRESULT followLookInUsualFaces(const std::vector<SlideInLook>& slides)
{
    // The usual faces come from the former slides, but the references are written to the present
    // ones. The headline is therefore looked up again below, for each present slide.
    const UsualFaces usual = usualFacesOf(slides);
    if (usual.ofHeadlines.isEmpty() && usual.ofTexts.isEmpty())
        return S_FALSE;
    for (const SlideInLook& slide : slides) {
        const drawing::AbstractShape* headline = headlineShapeOf(*slide.now);
        for (const Shape* text : textsOf(*slide.now))
            if (const HRESULT code = followLook(*text, headline && text == &headline->api(), usual); failed(code))
                return code;
    }
    return S_OK;
}
