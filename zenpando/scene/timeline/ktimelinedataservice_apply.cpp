/*
 * Does the work of a timeline request once its files are there. An insertion goes into the user's
 * presentation as a named step; a preview runs the same insertion in a hidden presentation and
 * sends pictures of the result; a change replaces the diagram on one slide and then colours,
 * emphasises or animates it. These paths read m_request and the template records, whose last two
 * are the looks of emphasised and of other events, so begin must have filled both. The first
 * failing code ends the work, and the task returns false.
 */
#include "zenpando/scene/timeline/ktimelinedataservice.h"

#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scheme_color_tags.h"
#include "zenpando/scene/pages/slide_pictures.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/language.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// As a colour id. recolor then takes the colours remembered for the slide, while emphasize passes
// no colours, so that those of the files stay.
const QString ownColors = QStringLiteral("0");
const QString lookOfTemplate = QStringLiteral("1"); // as a style of emphasis

QString nameOf(TimelineChange change)
{
    constexpr auto module = "zenpando_translate";
    switch (change) {
    case TimelineChange::Color:
        return ovrt::kCachedTr(module, "change timeline color", "ZenPando_ChangeTimeLineColor");
    case TimelineChange::Emphasis:
        return ovrt::kCachedTr(module, "change emphasis", "ZenPando_ChangeEmphasis");
    case TimelineChange::Template:
        // Template shares the last return with any number that isn't in the enumeration, since
        // pages send these as plain numbers.
        break;
    }
    return ovrt::kCachedTr(module, "change timeline", "ZenPando_ChangeTimeline");
}

// Events and style are kept in two tags. Both go before a change, so that the old emphasis isn't
// left on a slide whose new timeline has none.
HRESULT forgetEmphasis(_Slide& slide)
{
    const HRESULT code = slide.tags().remove(TagKey::timelineEmphasis);
    return failed(code) ? code : slide.tags().remove(TagKey::timelineEmphasisStyle);
}

// A hidden presentation that offers the same layouts. It begins with a slide of the user's.
std::unique_ptr<_Presentation> scratchFor(_Presentation& user, int position)
{
    // Looks first for a slide that already has the layout meant for this place, then for the first
    // one at or after the position, and else makes a presentation like the user's. With position 3
    // among five slides and no slide of that layout, slide 3 is the model.
    const CustomLayout* layout = layoutForContent(user, position, LayoutTitleOnly);
    const std::vector<_Slide*>& slides = user.slides().all();
    auto model = std::ranges::find_if(slides, [&](const _Slide* slide) { return slide->layout() == layout; });
    if (model == slides.end())
        model = std::ranges::find_if(slides, [&](const _Slide* slide) { return slide->index() >= position; });
    if (model == slides.end())
        return _Presentation::createLike(user);
    return createPresentationOfSlides(SlideRange({*model}),
                                      [&](const CustomLayout& one) { return one.code() == LayoutTitleOnly; });
}

} // namespace

HRESULT KTimelineDataService::insertSlides(_Presentation& presentation, int position)
{
    const TimelineChoice& choice = m_request.choice;
    for (int i = 0; i < slideCount(); ++i) {
        const KMatchTemplateInfo& record = *m_templateInfoList[size_t(i)];
        NewSlidesChoice slide;
        slide.path = record.localPath;
        slide.password = record.fileKeyDigest;
        slide.category = record.category;
        slide.rebuilds = slide.matchesDestination = true;
        // The position is that of the slide before the new ones. With position 2 and five records,
        // three slides go in and become 3, 4 and 5, which is the range of the next loop.
        if (const HRESULT code = insertNewSlideFromFile(&presentation, position + i, slide); failed(code))
            return code;
    }
    // The choice numbers events across all the new slides, while emphasize counts on one slide. If
    // the first slide has 4 events, number 6 is event 2 of the second.
    int before = 0; // events on the slides before this one
    for (int number = position + 1; number <= position + slideCount(); ++number) {
        QStringList items;
        const int count = slideItemCount(&presentation, number);
        for (int item = 1; item <= count; ++item)
            if (choice.emphasis.contains(QString::number(before + item)))
                items.append(QString::number(item));
        before += count;
        // This asks for the whole choice and not for this slide's items: a slide without an
        // emphasised event still goes through emphasize, so that its events get the look of the
        // others.
        HRESULT code =
            choice.emphasis.isEmpty() ? recolor(presentation, number) : emphasize(presentation, number, items);
        _Slide& slide = *presentation.slides().item(number);
        // Accents and texts are looked at after the colouring, because that decides what can be
        // seen and read.
        if (succeeded(code))
            code = replaceHiddenAccents(slide, slide.shapes().range());
        if (succeeded(code))
            code = keepTextsReadable(slide);
        if (failed(code))
            return code;
    }
    return S_OK;
}

bool KTimelineDataService::insertForUser()
{
    _Presentation* presentation = m_request.place.presentation();
    const int position = m_request.place.position();
    // The place was noted when the request began; by the time the files are there it may no longer
    // exist.
    if (!presentation || position < 0)
        return false;
    const QString name = ovrt::kCachedTr("zenpando_translate", "insert timeline", "ZenPando_InsertTimeline");
    return succeeded(inStep(*presentation, name, [&] {
        if (const HRESULT code = insertSlides(*presentation, position); failed(code))
            return code;
        // Only slides for the user get prompts. The preview, which is painted, translates the
        // samples instead.
        for (int number = position + 1; number <= position + slideCount(); ++number)
            if (const HRESULT code = turnSamplesIntoPrompts(SlideRange({presentation->slides().item(number)}));
                failed(code))
                return code;
        return presentation->slides().item(position + 1)->select();
    }));
}

bool KTimelineDataService::preview()
{
    emit timeLineGetPreviewProgress(2);
    _Presentation* user = m_request.place.presentation();
    const int position = m_request.place.position();
    const std::unique_ptr<_Presentation> scratch = user && position >= 0 ? scratchFor(*user, position) : nullptr;
    if (!scratch)
        return false;
    // The same test as in insertSlides, so the step told to the page matches the work that
    // follows.
    emit timeLineGetPreviewProgress(m_request.choice.emphasis.isEmpty() ? 4 : 3);
    // The hidden presentation can begin with a slide of the user's. With that one slide, first is
    // 2, the insertion goes behind slide 1, and only the slides from 2 on are painted.
    const int first = scratch->slides().count() + 1;
    if (failed(insertSlides(*scratch, first - 1)))
        return false;
    emit timeLineGetPreviewProgress(5);
    QJsonArray pictures;
    for (int number = first; number <= scratch->slides().count(); ++number) {
        _Slide* slide = scratch->slides().item(number);
        if (failed(translateSamples(SlideRange({slide}))))
            return false;
        // A slide that can't be painted adds an empty address, so the pictures keep their places
        // in the list.
        pictures.append(slidePictureAddress(*slide, m_request.size));
    }
    const QJsonObject result{{"list", pictures},
                             {"colorid", m_request.choice.colorId},
                             {"direction", int(itemArrangement(scratch->slides().item(first)))}};
    emit getTimeLinePreview(QString::fromUtf8(QJsonDocument(result).toJson(QJsonDocument::Compact)));
    return true;
}

bool KTimelineDataService::changeForUser()
{
    // Null when the slide has gone since the request; the change then fails without opening a
    // step.
    _Slide* slide = m_request.slide.slide();
    if (!slide)
        return false;
    _Presentation& presentation = slide->presentation();
    const TimelineChoice& choice = m_request.choice;
    const auto change = [&] {
        // The old emphasis goes first, then the diagram is replaced, and only then comes one of
        // three ways: colours alone, the animation for styles other than "1", or the looks from
        // the files for "1".
        HRESULT result = forgetEmphasis(*slide);
        if (succeeded(result))
            result = replaceDiagram(*slide);
        if (failed(result))
            return result;
        if (!choice.hasEmphasis())
            return recolor(presentation, slide->index());
        if (choice.emphasisStyle != lookOfTemplate)
            return animate(*slide);
        QStringList items = choice.emphasis;
        items.sort();
        result = emphasize(presentation, slide->index(), items);
        // Only this way needs the tag added here; animate writes it itself, and without emphasis
        // it stays removed.
        return failed(result) ? result : slide->tags().add(TagKey::timelineEmphasisStyle, choice.emphasisStyle);
    };
    const HRESULT code =
        inStep(presentation, nameOf(m_request.change), [&] { return changeWithPrompts(*slide, change); });
    if (failed(code))
        return false;
    emit sigNeedSelectDiagram();
    refreshPresentation(&presentation);
    // Queued, so that it plays once control is back in the event loop and not in the middle of the
    // change. Changes of template or colour don't play.
    if (m_request.change == TimelineChange::Emphasis && choice.hasEmphasis())
        QMetaObject::invokeMethod(this, &KTimelineDataService::previewSlide, Qt::QueuedConnection);
    return true;
}

HRESULT KTimelineDataService::replaceDiagram(_Slide& slide)
{
    DiagramChoice diagram;
    diagram.unitKey = timelineKey(slide);
    // The third part of the key holds the type and index as its first two characters: "a*b*m1xx"
    // gives "m" and "1". A part shorter than four characters leaves both empty.
    if (const QString groupCode = diagram.unitKey.section(QLatin1Char('*'), 2, 2); groupCode.size() >= 4) {
        diagram.unitType = groupCode.mid(0, 1);
        diagram.unitIndex = groupCode.mid(1, 1);
    }
    // One slide changes, so only the first record is used. begin refuses requests without a slide,
    // so this is never one of the two looks.
    const KMatchTemplateInfo& record = *m_templateInfoList.front();
    return changeDiagramStyleOrNum(&slide.presentation(), slide.index(), DiagramChange::ItemCount,
                                   {record.localPath, record.fileKeyDigest, {}, {}}, diagram);
}

// Colours that nobody knows leave it as it is.
HRESULT KTimelineDataService::recolor(_Presentation& presentation, int number)
{
    const QString& id = m_request.choice.colorId;
    _Slide* slide = presentation.slides().item(number);
    // For "0" the remembered colours are used, as the diagram they were read from has just been
    // replaced in a change.
    const QStringList colors =
        id == ownColors ? withoutHiddenColors(*slide, getSlideColorScheme(slide)) : colorsById(id);
    return colors.isEmpty() ? S_OK : applyTimelineColorsAt(&presentation, number, id, colors);
}

HRESULT KTimelineDataService::emphasize(_Presentation& presentation, int number, const QStringList& items)
{
    _Slide& slide = *presentation.slides().item(number);
    // The rest of the events on this slide: with five events and items 2 and 4, these are 1, 3 and
    // 5.
    QStringList others;
    for (int item = 1; item <= slideItemCount(&presentation, number); ++item)
        if (!items.contains(QString::number(item)))
            others.append(QString::number(item));

    const auto& files = m_templateInfoList;
    const QString& id = m_request.choice.colorId;
    TimelineStyle style;
    style.colors = id == ownColors ? QStringList() : colorsById(id); // the files' own are those of the theme
    style.colorText = id;
    QVector<int> changed;
    // Two rounds: the emphasised events with the last file but one, then the others with the last
    // file. Only the first round sets records.
    for (const auto& [events, file] :
         {std::pair(&items, files[files.size() - 2].get()), {&others, files.back().get()}}) {
        style.items = *events;
        style.path = file->localPath;
        style.records = events == &items;
        // With nothing emphasised on this slide, the first round is skipped and every event gets
        // the look of the others.
        if (events->isEmpty())
            continue;
        if (const HRESULT code = changeTimelineStyle(&presentation, number, style, &changed); failed(code))
            return code;
    }
    // An empty id writes no tag, so one that is already there stays. The list of what changed has
    // been passed through both rounds, so the call below leaves out what either of them noted.
    const HRESULT code = id.isEmpty() ? S_OK : slide.tags().add(TagKey::timelineColor, id);
    return failed(code) ? code : applySchemeColorTagsExcept(&slide, changed, style.colors);
}

HRESULT KTimelineDataService::animate(_Slide& slide)
{
    QStringList items = m_request.choice.emphasis;
    items.sort();
    // Colours come first: recolor works on the whole timeline and knows nothing of the chosen
    // events.
    HRESULT code = recolor(slide.presentation(), slide.index());
    if (succeeded(code))
        code = changeTimelineEmphasis(&slide.presentation(), &slide, items, m_animationFile.localPath);
    // Written last, so a failed emphasis leaves no style on the slide; changeForUser has already
    // removed the old one.
    return failed(code) ? code : slide.tags().add(TagKey::timelineEmphasisStyle, m_request.choice.emphasisStyle);
}

// Works on the view that is active when it runs. For the call queued by changeForUser that is some
// time after the change itself.
void KTimelineDataService::previewSlide()
{
    refreshActiveView();
    emit sigNeedSelectDiagram();
}
