/*
 * Replaces example texts in the units of a slide by phrases chosen for the unit's type and the
 * length of its present text. correctSlide() hands each shape to correctShape(), which goes down
 * into groups, checks the conditions, weighs the text and asks presetTextFor() for a phrase.
 * applyPresetText() then writes it to both the preset tag and the shape, so that a later run still
 * knows it as an example. proposeCorrection() and correctText() start from a given text instead
 * and compare it with the phrase by edit distance.
 */
#include "zenpando/beautify/identify/kcorrectprevtext.h"

#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// From this weight on, subtitles and body texts are composed of several phrases; below it they get
// a single one.
constexpr int longTextWeight = 44;

QString phrase(const char* text)
{
    return ovrt::kCachedTr("QObject", text);
}

// The lead stands first because composeLongText() begins with the first entry, so the text opens
// with what the unit is for. The list must not be empty, as that method indexes it without a
// check.
QStringList longTextsBehind(const char* lead)
{
    return {
        phrase(lead),
        phrase("The text is an extract of your thoughts.In order to demonstrate the good effect of the release, please "
               "brief and elaborate your views."),
        phrase("Your content has been concise and to the point, every word, but the information is intricate, "
               "intricate, need to use more words to express; But please try your best to refine the essence of the "
               "thought, otherwise easy to cause the viewer's reading pressure, counterproductive."),
        phrase("Just as we all want to change the world and bring light to others, but more often than not we just "
               "need to plant a seed that will naturally be blown by the breeze and nourished by rain and dew."),
        phrase("Proper expression of views, often times with half the effort."),
        phrase("By the time your content reaches this point, it may not be used purely for demonstration purposes, but "
               "most likely for reading. Whether it's spreading ideas, sharing knowledge, or reporting work, it's "
               "important to be specific, but be sure to keep the information frame clear so that the content is "
               "organized and the page is simple and easy to read."),
        phrase("If your content is really important and difficult to simplify, use segmentation to simply tease out "
               "and refine the content so that the logical framework is relatively clear."),
        phrase("In order to let you have the more intuitive feelings, and to further ease of use, we set the text to "
               "the greatest extent, when you type the words here, that is on the verge of pages contained ceiling, if "
               "there are more content, please take into consideration the smaller size, but we don't suggest you text "
               "font size is less than 14 pounds, please be sure to pay attention to."),
    };
}

// Three narrow characters take the room of a wide one.
int weightOf(const QString& text)
{
    const int narrow = identify::diagram::countAscii(text);
    // Ten ASCII characters weigh 10 - 10 + 3 = 3. The division drops the remainder, so one or two
    // narrow characters alone weigh nothing.
    return text.size() - narrow + narrow / 3;
}

bool isLatinWord(const QString& text)
{
    const auto letters =
        std::count_if(text.begin(), text.end(), [](QChar c) { return c.unicode() < 128 && c.isLetter(); });
    // A text of one or two characters must consist of ASCII letters: "OK" passes, "A1" doesn't. A
    // longer one needs four of them anywhere, so "Title" passes and "abc" doesn't. An empty text
    // is no Latin word.
    return text.size() <= 2 ? letters > 0 && letters == text.size() : letters >= 4;
}

} // namespace

HRESULT KCorrectPrevText::correctSlide(_Slide& slide, Conditions conditions)
{
    if (slide.isFree())
        return E_FAIL;
    const QString slideType = KBeautifySlide(&slide).slideType();
    // The codes of the single shapes are dropped, so S_OK doesn't mean that each of them was
    // changed.
    for (Shape* shape : slide.shapes().range())
        correctShape(slideType, *shape, conditions);
    return S_OK;
}

HRESULT KCorrectPrevText::correctShape(const QString& slideType, Shape& shape, Conditions conditions)
{
    if (shape.isFree())
        return E_FAIL;
    if (shape.type() == ShapeType::Group) {
        // Unlike on the slide, the first member that fails ends the work on its group. Members
        // before it keep their new text.
        for (Shape* member : shape.groupItems())
            if (const HRESULT code = correctShape(slideType, *member, conditions); failed(code))
                return code;
        return S_OK;
    }

    const KPandoBeautifyUnit unit(&shape);
    const text::TextBody* body = shape.drawing().textBody();
    // The test for a body must come first, since the weight below is taken from it. A shape that
    // is passed over counts as success, not as failure.
    if (!body || !unit.isBeautifyUnit() || (conditions.requireUnchangedPreset && !unit.isPresetTextUnchanged()) ||
        (conditions.requireOverflow && !textOverflowsFrame(&shape.drawing())))
        return S_OK;
    const QString preset = presetTextFor(slideType, shape, weightOf(body->text(0, body->length() - 1)));
    return preset.isEmpty() ? S_OK : applyPresetText(&shape, preset);
}

// The order of the tests matters: the end page comes before other titles, and long texts before
// the short phrases, whose highest threshold they would pass as well. A subtitle of weight 43 gets
// the phrase above 32, one of 44 a composed text.
QString KCorrectPrevText::presetTextFor(const QString& slideType, Shape& shape, int weight) const
{
    const QString type = shape.tags().value(TagKey::unitType);
    if (isTitleUnitType(type) && slideType == QLatin1String("endPage"))
        return pickPhrase({{1, phrase("Thanks")}, {3, phrase("Thanks for viewing")}}, weight);
    if (isTitleUnitType(type))
        return pickPhrase({{1, phrase("The title")},
                           {3, phrase("Add the title")},
                           {6, phrase("Click add header")},
                           {10, phrase("Click here to add the headline content")}},
                          weight);
    if (isSubTitleUnitType(type) && weight >= longTextWeight)
        return composeLongText(longTextsBehind("Click here to add the subtitle,"), weight, shape);
    if (isSubTitleUnitType(type))
        return pickPhrase({{4, phrase("Add a subtitle")},
                           {9, phrase("Click to add a subtitle")},
                           {32, phrase("Click here to add the subtitle, The text is an extract of your thoughts.")}},
                          weight);
    // Matches anywhere in the type, so the first part doesn't matter: "l_h_a" and "m_h_a" are
    // treated alike.
    if (type.contains(QLatin1String("h_a")))
        return pickPhrase({{3, phrase("Add the sub title")},
                           {7, phrase("Click here to add a title")},
                           {8, phrase("Click here to add a subtitle")}},
                          weight);
    if (!type.endsWith(QLatin1Char('f')))
        return {};
    if (weight >= longTextWeight)
        return composeLongText(longTextsBehind("Click here to add the text,"), weight, shape);
    return pickPhrase({{4, phrase("Add body.")},
                       {8, phrase("Click here to add text.")},
                       {31, phrase("Click here to add the text, The text is an extract of your thoughts.")}},
                      weight);
}

QString KCorrectPrevText::pickPhrase(const Phrases& phrases, int weight) const
{
    // Searching from the back finds the highest threshold below the weight, which holds only while
    // the phrases are sorted. With 1, 3, 6 and 10, a weight of 6 gets the phrase of 3, because the
    // comparison is strict. A weight of 1 gets none, and the unit keeps its text.
    const auto found =
        std::find_if(phrases.rbegin(), phrases.rend(), [&](const Phrase& one) { return one.threshold < weight; });
    return found == phrases.rend() ? QString() : found->text;
}

QString KCorrectPrevText::composeLongText(const QStringList& phrases, int weight, Shape&) const
{
    QString text;
    // Stops at the first phrase that doesn't fit, even if a later one would. For weight 44 the
    // body's lead of 27 characters goes in, and the long phrase after it ends the loop. A lead
    // that is too long gives an empty text. At least one phrase must have characters, or the loop
    // would not end.
    for (int next = 0; text.size() + phrases[next].size() < weight; next = (next + 1) % phrases.size())
        text += phrases[next];
    return text;
}

HRESULT KCorrectPrevText::applyPresetText(Shape* shape, const QString& text)
{
    if (!shape)
        return E_FAIL;
    // The tag goes first: if it can't be written, the shown text stays untouched.
    const HRESULT code = shape->tags().add(TagKey::unitPresetText, text);
    return failed(code) ? code : setShapeText(shape, text);
}

bool KCorrectPrevText::proposeCorrection(Shape& shape, const QString& text, QString* result) const
{
    *result = text;
    if (isLatinWord(text) || text.size() > identify::diagram::longestComparedText)
        return false;
    // Without a slide type the phrases of the end page are never proposed. The length is taken in
    // plain characters here, not as a weight.
    const QString preset = presetTextFor({}, shape, text.size());
    if (preset.isEmpty())
        return false;
    // What the longer text has beyond the edit distance counts as common. With ten characters each
    // and distance 4, common is 6 and 12 > 10 makes a near copy; distance 5 gives 10 > 10 and
    // doesn't. For a text shorter than the preset, exactly half is enough.
    const int common = std::max(text.size(), preset.size()) - identify::diagram::editDistance(text, preset);
    const bool isNearCopy = text.size() >= preset.size() ? 2 * common > preset.size() : 2 * common >= preset.size();
    if (isNearCopy)
        *result = preset;
    return isNearCopy;
}

HRESULT KCorrectPrevText::correctText(Shape& shape, const QString& text, QString* corrected) const
{
    QString result;
    // The answer isn't needed, since the result is filled either way. Without a near copy the text
    // itself is written back and noted as the preset.
    proposeCorrection(shape, text, &result);
    const HRESULT code = applyPresetText(&shape, result);
    if (succeeded(code) && corrected)
        *corrected = result;
    return code;
}
