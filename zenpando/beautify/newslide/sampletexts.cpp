/*
 * Finds the sample texts on slides and turns them into prompts or into the language of the
 * application. Two lists decide: samples wait to be replaced, fixedTexts are words to be kept. One
 * way goes through the shapes of the given slides as they are. The other runs a change and then
 * takes the samples that it brought, told from the slide's own texts by a record made beforehand.
 * A failing call ends the work, and its code goes back to the caller.
 */
#include "zenpando/beautify/newslide/sampletexts.h"

#include "host/document/ownprompt.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/slides.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"

#include <QCoreApplication>
#include <QRegularExpression>
#include <QSet>

#include <map>

namespace
{

// Must be the same as in the macros below, or the lookup finds no translation.
constexpr const char* context = "TemplateTexts";
// These are compared letter by letter with the texts of shapes and are the keys of the
// translations as well. A wording changed here no longer matches slides or translations that hold
// the former one.
const char* const samples[] = {
    QT_TRANSLATE_NOOP("TemplateTexts", "Add a title"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add a subtitle or a name"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Heading"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Date"),
    QT_TRANSLATE_NOOP("TemplateTexts", "What happened, in a few words"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Name it"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Say one thing here, in a few words"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Describe this point in a few words. One clear thought is easier to remember."),
    QT_TRANSLATE_NOOP("TemplateTexts",
                      "Describe this point in a few words. One clear thought is easier to remember than "
                      "three, so leave out what can just as well be said aloud."),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add a subtitle"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add the speaker's name"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add the date"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add an entry"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add a section title"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add closing words"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add text"),
    QT_TRANSLATE_NOOP("TemplateTexts", "Add a heading")};
const char* const fixedTexts[] = {QT_TRANSLATE_NOOP("TemplateTexts", "Contents"),
                                  QT_TRANSLATE_NOOP("TemplateTexts", "Thank you")};

// Returns the entry of the list and not the text that was passed, since its callers need the
// literal as the key of the translation.
const char* find(const QString& text, std::span<const char* const> texts)
{
    const auto known = std::ranges::find_if(texts, [&](const char* one) { return text == QLatin1String(one); });
    return known == texts.end() ? nullptr : *known;
}

QString textOf(Shape& shape)
{
    return shape.hasTextFrame() == TriTrue ? shape.textFrame().textRange().text().trimmed() : QString();
}

HRESULT translate(Shape& shape)
{
    const QString text = textOf(shape);
    const char* sample = find(text, samples);
    const char* known = sample ? sample : find(text, fixedTexts);
    const QString translated = known ? QCoreApplication::translate(context, known) : text;
    // Without a translation the lookup gives back the text itself, and nothing is written.
    return translated == text ? S_OK : shape.textFrame().textRange().setText(translated);
}

// Layouts write longer or shorter ones, which stand in the shape's tags, too.
bool isSample(Shape& shape)
{
    // Runs of spaces and line breaks count as one space on both sides, so a preset that was
    // wrapped is still recognised. A shape marked as title, subtitle or text counts as a sample
    // while it holds its preset text; once the user has changed the words it doesn't.
    const QString text = textOf(shape).simplified();
    const QString letter = BEAUTIFYDOCUMENT::lastPathPart(shape.tags().value(TagKey::unitType));
    return find(text, samples) ||
           (!text.isEmpty() && !find(text, fixedTexts) &&
            (BEAUTIFYDOCUMENT::isTitleOrSubTitleUnitType(letter) || BEAUTIFYDOCUMENT::isTextUnitType(letter)) &&
            text == BEAUTIFYDOCUMENT::shapePresetText(&shape).simplified());
}

HRESULT adopt(Shape& shape)
{
    const QString text = textOf(shape);
    // Without the tag, fixed texts can't be held against a preset later on. Unknown texts come
    // through translate unchanged.
    if (!isSample(shape)) {
        if (find(text, fixedTexts))
            shape.tags().remove(TagKey::unitPresetText); // words to be kept, like the user's own
        return translate(shape);
    }
    if (shape.isPlaceholder()) // it has a prompt of its own
        return shape.textFrame().textRange().setText({});
    const char* known = find(text, samples);
    // A preset that a layout wrote itself isn't in the list, so its own words become the prompt.
    return askForText(shape, known ? QCoreApplication::translate(context, known) : text);
}

// The first failure ends the loop; shapes that were done before it stay changed.
HRESULT changeTexts(const SlideRange& slides, HRESULT (*change)(Shape&))
{
    for (_Slide* slide : slides)
        for (Shape* shape : slide->shapes().range())
            if (shape->hasTextFrame() == TriTrue)
                if (const HRESULT code = change(*shape); failed(code))
                    return code;
    return S_OK;
}

BEAUTIFYDOCUMENT::DrawingShapes leavesOf(_Slide& slide)
{
    return collectSlideShapes(slide.shapes(), BEAUTIFYDOCUMENT::Collect::Leaves);
}

// "take" gets the samples that the change brings. The slides are a copy, as a deck's own list is read anew after it.
HRESULT changeAndTake(std::vector<_Slide*> slides, const std::function<HRESULT()>& change, HRESULT (*take)(Shape&))
{
    std::map<_Slide*, QSet<QString>> own; // texts, and their lines, which the change may put into shapes of their own
    // A text of two lines, Date and Heading, gives three entries: the whole and both lines. If the
    // change puts the lines into two shapes, they are still known as the slide's own and stay as
    // they are.
    for (_Slide* slide : slides)
        for (const drawing::AbstractShape* shape : leavesOf(*slide)) {
            const QString text = textOf(shape->api());
            own[slide].insert(text);
            for (const QString& line : text.split(QRegularExpression("[\r\v]")))
                own[slide].insert(line.trimmed());
        }
    HRESULT code = change();
    // The change may have removed a slide, which isFree tells, and its shapes must not be read
    // then. On the others the shapes are collected anew, because the change may have replaced
    // them. After a failure nothing more is taken.
    for (_Slide* slide : slides)
        for (const drawing::AbstractShape* shape :
             slide->isFree() ? BEAUTIFYDOCUMENT::DrawingShapes() : leavesOf(*slide))
            if (succeeded(code) && !own[slide].contains(textOf(shape->api())) && isSample(shape->api()))
                code = take(shape->api());
    return code;
}

} // namespace

HRESULT turnSamplesIntoPrompts(const SlideRange& slides)
{
    return changeTexts(slides, adopt);
}

HRESULT translateSamples(const SlideRange& slides)
{
    return changeTexts(slides, translate);
}

HRESULT changeWithPrompts(_Slide& slide, const std::function<HRESULT()>& change)
{
    return changeAndTake({&slide}, change, adopt);
}

HRESULT changeWithPrompts(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change)
{
    return changeAndTake(slides, change, adopt);
}

// Samples are translated but stay real text in their shapes, where changeWithPrompts would make
// prompts of them.
HRESULT changeForPicture(_Slide& slide, const std::function<HRESULT()>& change)
{
    return changeAndTake({&slide}, change, translate);
}
