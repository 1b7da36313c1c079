/*
 * Sets a diagram from a presentation file on the selected slide in place of the texts it repeats.
 * A url leads to a kept file or a download, and both end in apply(file), which goes on through
 * applyMemData and replaceSources to bringDiagram. There the shapes are copied, settled among the
 * user's own and then recoloured, in that order. The first failing HRESULT ends the chain before
 * the undo step is marked as successful. Listeners learn the outcome from applyFinish, not from
 * what apply(url) returns.
 */
#include "zenpando/diagram/apply/zentexttosmartartdataservice.h"

#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/document/slides.h"
#include "host/net/kpomraresnetworksdk.h"
#include "host/runtime/language.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/diagrams/diagram_numbers.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/units/scheme_color_tags.h"
#include "zenpando/textbox/styles/style_shapes.h"
#include "zenpando/web/utils/resource_report.h"

using namespace BEAUTIFYDOCUMENT;
using ai_text_to_smartart::logTextToSmartArtInfo;
using ovpomraresnetwork::DownloadFailInfo;

namespace
{

// Files, not bytes: each is inserted at the default cost of one, so a fifth pushes out the one
// that was used longest ago.
constexpr int keptFiles = 4;
const QString resourceKind = QStringLiteral("smartart");

// Numbers that only count, prompts and a template's examples are none.
bool haveWords(const ShapeRange& shapes)
{
    QStringList texts;
    for (Shape* shape : shapes)
        if (QString text; succeeded(getShapeText(shape, &text)) && !text.trimmed().isEmpty())
            texts.append(text.trimmed());
    // One text beyond the counters is enough. Without texts it compares 0 with 0 and says no.
    return countersAmong(texts).size() < texts.size();
}

} // namespace

ZENTextToSmartArtDataService::ZENTextToSmartArtDataService(Data data, QObject* parent)
    : QObject(parent)
    , m_data(std::move(data))
    , m_files(keptFiles)
{
}

ZENTextToSmartArtDataService::~ZENTextToSmartArtDataService()
{
    cancelDownload();
}

void ZENTextToSmartArtDataService::setResourceInfo(int fileType, const QString& id)
{
    // A file type that isn't listed gives kind 0.
    static const QHash<int, int> kinds{{120, 68}, {121, 69}, {122, 70}};
    m_resourceKind = kinds.value(fileType, 0);
    m_resourceId = id;
}

void ZENTextToSmartArtDataService::cancelDownload()
{
    // Also called before each new start, so a service has one download under way at most. With
    // none running it only clears the state.
    KPomraResNetworkSDK* downloads = KPomraResNetworkSDK::getInstance();
    if (downloads && !m_download.isEmpty())
        downloads->cancelDownload(m_download);
    m_download.clear();
    m_work.reset();
}

bool ZENTextToSmartArtDataService::apply(const QString& url)
{
    // True means that the work has begun, or for a kept file that it has been tried. On false no
    // signal follows.
    KPomraResNetworkSDK* downloads = KPomraResNetworkSDK::getInstance();
    if (!m_data || !downloads)
        return false;
    cancelDownload();
    // An empty download is kept too, but not used from here, so the next try loads it again.
    if (const QByteArray* known = m_files.object(url); known && !known->isEmpty()) {
        // A copy, because a receiver of applyFinish may start another download, and the file that
        // comes with it could push this one out while it is in use.
        apply(QByteArray(*known));
        return true;
    }
    m_work.emplace(QStringLiteral("the file of a diagram"));
    ovpomraresnetwork::DownloadArgs args;
    args.resourceKind = QStringLiteral("smartart");
    // Blanks and letters beyond ASCII become percent codes, "a b" being sent as "a%20b". The files
    // are kept under the url as it was given.
    args.urls = QStringList{QUrl(url, QUrl::TolerantMode).toString(QUrl::FullyEncoded)};
    m_download = downloads->startDownload(
        args,
        [self = QPointer(this), url](const QString&, const ovpomraresnetwork::DownloadSuccessInfo& result) {
            // The service may be gone by the time the answer comes.
            if (!self)
                return;
            // The download is over, so a later cancelDownload mustn't name it.
            self->m_download.clear();
            // Opened before the download's work is closed, so that there is no moment between the
            // two with no work open.
            const OpenWork work(QStringLiteral("setting a diagram on the slide"));
            self->m_work.reset();
            const QByteArray file = result.extra.value(QStringLiteral("fileByteArray")).toByteArray();
            // m_files owns the new array. What is applied below is the local one, which lasts even
            // if this entry is pushed out.
            self->m_files.insert(url, new QByteArray(file));
            self->apply(file);
        },
        {},
        [self = QPointer(this)](const QString&, const DownloadFailInfo& reason) {
            if (self)
                self->onDownloadFailed(reason);
        });
    return true;
}

void ZENTextToSmartArtDataService::onDownloadFailed(const DownloadFailInfo& reason)
{
    m_download.clear();
    m_work.reset();
    logTextToSmartArtInfo(QStringLiteral("ZENTextToSmartArtDataService::_onDownloadTemplateData"),
                          QStringLiteral("DownloadFailInfo: ") + downloadFailInfoToString(reason));
    reportResourceApply(resourceKind, ResourceApply::DownloadFailed);
    // A receiver of applyFinish may delete the service, so it is looked at again before the second
    // signal.
    const QPointer<ZENTextToSmartArtDataService> self(this);
    emit applyFinish(false);
    if (self)
        emit downloadFailedWithMessage(reason.errorMsg, reason.description, reason.httpStatusCode, 0);
}

bool ZENTextToSmartArtDataService::apply(const QByteArray& file)
{
    const bool ok = succeeded(applyMemData(file));
    logTextToSmartArtInfo(QString::fromLatin1(metaObject()->className()) + QStringLiteral("::apply"),
                          ok ? QStringLiteral("success") : QStringLiteral("failed"));
    reportResourceApply(resourceKind, ok ? ResourceApply::Applied : ResourceApply::ApplyFailed);
    // Nothing of the object is used after this, since a receiver may delete it. The answer is a
    // local value.
    emit applyFinish(ok);
    return ok;
}

HRESULT ZENTextToSmartArtDataService::applyMemData(const QByteArray& file)
{
    // Checked before anything is undone, so an empty file leaves the slide as it is.
    if (file.isEmpty() || !m_data || !m_data->presentation())
        return E_FAIL;
    // This has to come before replaceSources, which reads the target shapes and checks them for
    // changes. They should be seen as they stand after the undoing. If the new diagram fails,
    // redoUndone brings back what was there.
    m_data->transCountHelper()->undoCounted();
    const HRESULT code = replaceSources(file);
    if (failed(code))
        m_data->transCountHelper()->redoUndone();
    return code;
}

HRESULT ZENTextToSmartArtDataService::replaceSources(const QByteArray& file)
{
    _Slide* slide = m_data->selectionSlide();
    const ShapeRange sources(m_data->targetShapes());
    // Only a service that needs sources insists on them, and on their being unchanged since they
    // were chosen.
    if (!slide || (needsSources() && (sources.count() == 0 || !m_data->isUnchanged())))
        return E_FAIL;

    // Everything that changes the slide from here on belongs to one step. An early return leaves
    // it without setSuccess.
    KUndoTransactionGuard step(slide->presentation().transactionTool(),
                               ovrt::kCachedTr("zenpando_translate", "TextToSmartart"));
    const auto bring = [&] { return bringDiagram(*slide, sources, file); };
    // Without words of the user's the diagram comes with its samples.
    HRESULT code = needsSources() && haveWords(sources) ? bring() : changeWithPrompts(*slide, bring);
    if (failed(code))
        return code;
    step.setSuccess();
    // Closing the step can fail as well, so nothing is counted or reported before its result is
    // known.
    code = step.finish();
    if (failed(code))
        return code;
    m_data->transCountHelper()->onTransactionCommit();
    reportResourceApplied();
    return S_OK;
}

HRESULT ZENTextToSmartArtDataService::bringDiagram(_Slide& slide, const ShapeRange& sources, const QByteArray& file)
{
    // It has to outlive the copying, since page points into the presentation it has opened.
    const OpenFreePresentationFileHelper opened(file);
    _Presentation* presentation = opened.GetPresentation();
    // Slides count from 1. Only the first one of the file is used.
    _Slide* page = presentation ? presentation->slides().item(1) : nullptr;
    if (!page || page->shapes().count() == 0)
        return E_FAIL;
    // Before the copying, so that the diagram arrives in the measures of the user's slide.
    HRESULT code = matchPresentationSlideSize(presentation, &slide.presentation(), false);
    if (failed(code))
        return code;
    recordSlideSchemeColors(page);
    Arrival arrival{slide, sources, {}};
    code = page->shapes().range().copyTo(slide, m_keepSourceFormat ? ShapeRange::KeepLook : ShapeRange::TargetLook,
                                         &arrival.diagram);
    if (succeeded(code))
        code = renumberNewDiagrams(slide, arrival.diagram);
    // The diagram finds its place and the old texts go before colours are checked, so that these
    // are judged against what will really be around it.
    if (succeeded(code))
        code = settle(arrival);
    // A diagram that keeps its own look keeps its accents as well.
    if (succeeded(code) && !m_keepSourceFormat)
        code = replaceHiddenAccents(slide, arrival.diagram);
    if (succeeded(code))
        code = keepNewTextsReadable(slide, arrival.diagram);
    return failed(code) ? code : arrival.diagram.select();
}

HRESULT ZENTextToSmartArtDataService::settle(Arrival& arrival)
{
    return replaceTexts(arrival);
}

HRESULT ZENTextToSmartArtDataService::replaceTexts(Arrival& arrival)
{
    // One stock for all texts. If two boxes say "Sow" and the diagram says it once, the first is
    // taken and the second stays on the slide.
    DiagramWords words(arrival.diagram);
    const ShapeRange replaceable = replaceableTexts(arrival.sources);
    const QStringList counters = countersIn(replaceable);
    std::vector<Shape*> taken;
    for (Shape* text : replaceable) {
        const DiagramWords::Taken part = words.take(*text, counters);
        // Removing a text that is only partly in the diagram would lose the rest, and keeping it
        // would show the other part twice. So the whole diagram is given up.
        if (part == DiagramWords::Taken::Some)
            return E_FAIL;
        if (part == DiagramWords::Taken::All)
            taken.push_back(text);
    }
    if (taken.empty())
        return E_FAIL;
    for (Shape* text : std::vector(taken)) // what a style has given them goes along; it may be selected, too
        if (!text->isFree())
            if (const HRESULT code = removeStyleAccessories(*text); failed(code))
                return code;
    // Removing accessories can free shapes that are in this list themselves. They have to be out
    // before the list is used again.
    taken.erase(std::remove_if(taken.begin(), taken.end(), [](const Shape* one) { return one->isFree(); }),
                taken.end());
    ShapeRange texts(taken);
    // The diagram is already on the slide, so it counts as leaving like the texts. Otherwise it
    // would stand in the way of its own room.
    HRESULT code = fitDiagramIntoArea(arrival.diagram, diagramRoom(arrival.slide, joined(texts, arrival.diagram)));
    if (succeeded(code))
        code = takeTextMarks(texts, arrival.diagram);
    if (succeeded(code))
        code = stackAbove(arrival.diagram, *taken.front());
    // The texts go last, since their marks, their links and their place in the stack are read from
    // them above.
    return failed(code) ? code : texts.remove();
}

void ZENTextToSmartArtDataService::reportResourceApplied() const
{
    IKPomraCore* core = getPomraCore();
    // A kind of -1 leaves the use unrecorded.
    if (core && m_resourceKind != -1)
        core->resourceUse()->record(*m_data->presentation(), m_resourceKind, m_resourceId, 100);
}

QString downloadFailInfoToString(const DownloadFailInfo& reason)
{
    // The content is given by its size only, so what the server sent doesn't fill the log. The two
    // flags read 0 or 1.
    return QStringLiteral("errorCode: %1, httpStatusCode: %2, description: %3, bMd5Err %4, bUnzipErr %5, content: %6 "
                          "bytes")
        .arg(reason.errorCode)
        .arg(reason.httpStatusCode)
        .arg(reason.description)
        .arg(int(reason.bMd5Err))
        .arg(int(reason.bUnzipErr))
        .arg(reason.content.size());
}
