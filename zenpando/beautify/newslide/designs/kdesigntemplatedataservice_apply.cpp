/*
 * Puts the downloaded or local files on the presentation and repairs what the change of design
 * would spoil. Catalogue designs and users' own files both pass through applyAndFit, which copies
 * the slides, changes the design, fits colours, texts and ornaments, and then compares the slides
 * with their copies. For a catalogue design this runs inside one step together with the change of
 * slide size and the inserted slides. While it runs, m_turns holds other requests back. Layouts
 * are used only while the slides are still the ones, in the same order, that were matched.
 */
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/grounds/stated_grounds.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/newslide/designs/covers_with_art.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/beautify/pageapi/page_properties.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/designs_from_files.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/heading_face.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/online/requests/kslideinfocoll.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/oneclick/toast/deckchangebar.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/slide/text_fitting.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QJsonObject>

#include <map>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString slideColorSchemeVersion = QStringLiteral("OVO_VQ_SLIDE_COLORSCHEME_VERSION");

// A title that stood beside the entries of an agenda may lie on them now; there is a place for it on the layout.
void keepTitleClear(_Slide& slide)
{
    Shape* title = nullptr;
    QVector<QRectF> words;
    // Leaves are looked through, so texts inside groups count too. The first title found is the
    // one that may be moved; further ones are neither moved nor counted as words in its way.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api(); shape.isTitle() || isTitleUnitType(shape.tags().value(TagKey::unitType)))
            title = title ? title : &shape;
        else if (leaf->hasText())
            words.append(theme_template::seenRect(shape));
    const auto isClear = [&] { return !rectIntersectsAny(theme_template::seenRect(*title), words); };
    // The title is tested first because isClear reads through it.
    if (!title || !slide.layout() || isClear())
        return;
    for (const Shape* place : slide.layout()->shapes().range()) {
        if (!place->isTitle())
            continue;
        // The layout's place is tried and measured, and the title goes back if it would lie on
        // words there too. Only the first title place of the layout is tried.
        const QRectF former = title->frame();
        title->setFrame(place->frame());
        if (!isClear())
            title->setFrame(former);
        return;
    }
}

enum class Source { Catalogue, OwnFile }; // a user's own design may be as plain as it likes

// Slides may have grounds of their own, which the new design's texts were not made for.
HRESULT applyAndFit(_Presentation& presentation, Source source, const std::function<HRESULT()>& apply)
{
    // Notes the design of each slide beforehand. Whoever has another one afterwards was reached by
    // the change; only those are fitted, so slides outside a selection stay as they are.
    std::map<_Slide*, const Design*> former;
    FormerSlides copies(presentation);
    for (_Slide* slide : presentation.slides().all()) {
        former[slide] = slide->design();
        // Copies have to be made before the first edit, since they are the measure for everything
        // compared or given back below.
        copies.add(*slide);
    }
    constexpr int touches = SlideMemory::Colors | SlideMemory::Fonts | SlideMemory::Design;
    slide_theme::DeckChangeBar bar(presentation, stepName(Step::DesignTemplate));
    const auto change = [&] {
        for (_Slide* slide : presentation.slides().all())
            dropStatedGround(*slide);
        HRESULT code = changeWithPrompts(presentation.slides().all(), apply);
        // Asked only after the design was applied, as the slides' designs tell who got a new one.
        std::vector<_Slide*> dressed = presentation.slides().all();
        std::erase_if(dressed, [&](_Slide* slide) { return slide->design() == former[slide]; });
        if (succeeded(code) && !dressed.empty())
            code = completeHeadingFaces({dressed.front()->master()}, presentation);
        if (succeeded(code))
            code = dropLightGroundsInTheDark(dressed);
        const UpdateThemeColorParams params;
        // Ornaments hidden for the old design are shown before colours and texts are fitted. The
        // title comes last, because refitting can change the room that the words take.
        for (_Slide* slide : dressed)
            if (succeeded(code)) {
                theme_template::showHiddenOrnaments(*slide);
                theme_color::ChangeThemeColor().updateThemeColor(slide, true, &params);
                theme_template::refitTexts(*slide);
                keepTitleClear(*slide);
            }
        return code;
    };
    const HRESULT code =
        changeLook(presentation.slides().all(), touches, change, [&](double share) { return bar.goesOn(share); });
    std::vector<_Slide*> changed = failed(code) ? std::vector<_Slide*>() : presentation.slides().all();
    std::erase_if(changed, [&](_Slide* slide) { return slide->design() == former[slide]; });
    // Nothing got a new design, or the change failed; in both cases there is nothing to compare
    // and the code is passed on.
    if (changed.empty())
        return code;
    for (_Slide* slide : changed) {
        // Covers of words get their letter sizes back before the art is considered and before the
        // comparison, so that both see the slide with its large title. A failure here ends the
        // whole change.
        if (const HRESULT regained = isCoverOfWords(*slide) ? copies.regainSizes(*slide) : S_OK; failed(regained))
            return regained;
        if (_Slide* before = copies.copyOf(*slide))
            takeCoverWithArt(*before, *slide); // on the bare page it would seem to lose its own
        copies.compare(*slide);
    }
    // Only for catalogue designs, as a user's own file may look plainer than what was there.
    if (source == Source::Catalogue)
        copies.compareLooks(changed);
    // Noted before slides that lost too much are brought back. Those may have another design
    // afterwards, and the loop below must pass them over, as well as slides that had this design
    // from the start.
    const Design* design = changed.back()->design();
    HRESULT done = copies.bringBackLosers(presentation, changed.back()->design()->master());
    for (_Slide* slide : presentation.slides().all())
        if (succeeded(done) && slide->design() == design && former[slide] != design)
            done = theme_template::hideOrnamentsInTheWay(*slide);
    // Texts are tied to the theme's fonts last, and not for a user's own file, where they keep the
    // faces they have.
    return failed(done) || source == Source::OwnFile ? done : followThemeFonts(changed);
}

} // namespace

bool KDesignTemplateDataService::applyTemplate()
{
    // Set to "0" first, so that a failure doesn't leave the value of an earlier success.
    setPageProperty(QStringLiteral("LASTOP_HASCATEGORY"), QStringLiteral("0"));
    if (failed(m_turns.holdBack(this, [this] { return applyDesignTemplate(); })))
        return false;
    const KMatchTemplateInfo& design = templateInfo();
    if (!design.tdx.isEmpty() && isCustomOrBaseTag(design.category))
        setPageProperty(QStringLiteral("LASTOP_HASCATEGORY"), QStringLiteral("1"));
    return true;
}

HRESULT KDesignTemplateDataService::applyDesignTemplate()
{
    _Presentation* presentation = m_place.presentation();
    // Looked at before the step is opened: without the design's file there is nothing to undo.
    if (!presentation || !QFileInfo(templateInfo().localPath).isFile())
        return E_FAIL;
    const QString name = ovrt::kCachedTr("pando_pandouil", "Beautify Document", "QvBEAUTIFYDOCUMENT");
    const HRESULT code = inStep(*presentation, name, [&] {
        // The size comes first, so that the design is applied and fitted in the final form of the
        // slides. Inserted slides come last, because they take on the design that the presentation
        // has by then.
        HRESULT done = m_usesSourceSlideSize ? setPresentationScreenType(presentation, m_screenType) : S_OK;
        if (succeeded(done))
            done = applyAndFit(*presentation, Source::Catalogue, [&] { return applyDesign(*presentation); });
        return failed(done) ? done : insertChosenSlides(*presentation);
    });
    if (failed(code))
        return code;
    refreshPresentation(presentation);
    m_infoCollect.insert(QStringLiteral("templateID"), templateInfo().category + '_' + templateInfo().tdx);
    // The count is reported only when no slides came along, so it is the number of slides that
    // were there to be changed.
    if (m_inserted.empty())
        m_infoCollect.insert(QStringLiteral("slideCount"), QString::number(presentation->slides().count()));
    buildApplyDiagramTemplateEvent(m_infoCollect);
    return S_OK;
}

// Layouts were matched to slides by their places. When these are others by now, only the design counts.
HRESULT KDesignTemplateDataService::applyDesign(_Presentation& presentation)
{
    QVector<int> ids;
    for (const _Slide* slide : presentation.slides().all())
        ids.append(slide->id());
    QVector<const KMatchTemplateInfo*> layouts;
    // Slides matched as 256, 257, 258 that now stand as 257, 256, 258 get no layouts at all, only
    // the design. The same goes for an added or a missing slide, and for a match with another
    // number of entries.
    if (ids == m_slideIds && ids.size() == int(m_matched.size()))
        for (const auto& record : m_matched)
            layouts.append(record->localPath.isEmpty() ? nullptr : record.get());
    if (&presentation == getActivePresentation())
        return applyTemplateInfo(&presentation, templateInfo(), layouts);
    // Another presentation than the active one is told its slides by index, here 0 to one less
    // than their count.
    QVector<int> all(ids.size());
    std::iota(all.begin(), all.end(), 0);
    return beautifySpecialDocument(&presentation, all, templateInfo(), layouts);
}

HRESULT KDesignTemplateDataService::insertChosenSlides(_Presentation& presentation)
{
    int position = m_place.position();
    // A lost position only matters when there are slides to insert; a change of design alone goes
    // through.
    if (!m_inserted.empty() && position < 0)
        return E_FAIL;
    NewSlidesChoice choice;
    choice.takesSize = m_usesSourceSlideSize;
    choice.matchesDestination = true; // the presentation has the template's design by now
    for (const auto& record : m_inserted)
        if (const HRESULT code = bringTemplateSlides(presentation, position++, *record, choice, SlideLook::AsChosen);
            failed(code))
            return code;
    return S_OK;
}

bool KDesignTemplateDataService::applyDesignTemplateFromMap(const QVariantMap& info)
{
    const auto setLocalFile = [](KMatchTemplateInfo& record, const QVariantMap& map) {
        setFile(record, {}, {}, {}, map.value(QStringLiteral("file_key")).toString());
        record.localPath = map.value(QStringLiteral("file_name")).toString();
    };
    // Refused and not queued, because the function below holds references to isApplied and to
    // info. It has to run before this method returns.
    if (m_turns.isBusy())
        return false;
    bool isApplied = false;
    DesignRequest request;
    // With no current slide the index may be negative; new slides then go to the front.
    request.position = std::max(getCurrentSlideIndex(), 0);
    start(request, [&] {
        // Only the design is passed on as a match. The "slides" of this map are slides to insert,
        // not layouts for those that are there, so no layout gets assigned.
        readMatch({{QStringLiteral("design"), info}}, 0);
        setLocalFile(templateInfo(), info);
        for (const QVariant& slide : info.value(QStringLiteral("slides")).toList())
            setLocalFile(addInsertedSlide(info, slide.toMap()), slide.toMap());
        isApplied = succeeded(m_turns.holdBack(this, [this] { return applyDesignTemplate(); }));
    });
    return isApplied;
}

HRESULT KDesignTemplateDataService::beautifyDocumentWithLocalTemplate(const QVariantMap& info)
{
    return applyLocalDesignFile(info.value(QStringLiteral("templatePath")).toString());
}

HRESULT KDesignTemplateDataService::applyLocalDesignFile(const QString& path)
{
    KTemplateInfo file;
    file.localPath = path;
    // Works on the active presentation at once, without the records and without waiting for a
    // turn.
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return E_FAIL;
    return inStep(*presentation, BEAUTIFYDOCUMENT::Step::DesignTemplate, [&] {
        return applyAndFit(*presentation, Source::OwnFile, [&] {
            // An empty choice means the whole deck. Otherwise only the chosen slides change, and
            // applyAndFit leaves the others alone because their design is the same as before.
            const QVector<int> slides = collectTargetSlideIndexes(presentation);
            return slides.isEmpty() ? BEAUTIFYDOCUMENT::applyDesignTemplate(path)
                                    : applyDesignTemplateToSlides(presentation, slides, file);
        });
    });
}

bool KDesignTemplateDataService::collectSlideCanvasInfo(QJsonArray& infos)
{
    _Presentation* presentation = m_place.presentation();
    // Records belong to slides by place, so with another count no slide could be told from its
    // record.
    if (!presentation || presentation->slides().count() != int(m_matched.size()))
        return false;
    for (int i = 0; i < int(m_matched.size()); ++i) {
        // Slides are counted from 1, records from 0.
        Tags& tags = presentation->slides().item(i + 1)->tags();
        const QString id = tags.value(TagKey::slideId);
        const QString type = tags.value(TagKey::slideType);
        // Left out are slides that get a layout of their own and those whose tags don't mark them
        // as beautified with a colour scheme version that begins with 3. Being left out is no
        // failure; the others are still collected.
        if (QFileInfo(m_matched[i]->localPath).isFile() || id.isEmpty() || type.isEmpty() ||
            tags.value(TagKey::beautifyFlag) != TagKey::beautifyFlagValue ||
            !tags.value(slideColorSchemeVersion).startsWith('3'))
            continue;
        infos.append(QJsonObject{{QStringLiteral("slideType"), type},
                                 {QStringLiteral("slideCanvasColor"), slideBackgroundColorText(type)},
                                 {QStringLiteral("splicedSlideID"), id}});
    }
    return true;
}
