/*
 * Reads a slide either by its layout or by sending it to a classifier, and later turns the outcome
 * into a tree. The layout is tried first, and the classifier is asked when the layout says too
 * little or the runner refuses the slide. Whether a layout runner is still held tells buildTree
 * which way was taken. Where neither outcome gives a tree, the default one is returned.
 */
#include "zenpando/convert/slide/layout/cvmodelconverter.h"

#include "host/document/presentation.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/convert/slide/layout/klayoutrecognizerunner.h"
#include "zenpando/convert/slide/layout/layout_tree.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

using namespace beautify_ai_recognize;
using BEAUTIFYDOCUMENT::RunnerResult;

namespace slide_convert
{

CvModelConverter::CvModelConverter() = default;

CvModelConverter::~CvModelConverter() = default;

void CvModelConverter::start(const ConvertParams& params)
{
    _Slide& slide = slideOf(params);
    m_slide = SlideReference(&slide);
    if (isLayoutRecognizable(slide)) {
        m_layoutRunner = std::make_unique<KLayoutRecognizeRunner>();
        // Connected before recognize is called, because the runner may emit inside that call and
        // the signal would be lost.
        connect(m_layoutRunner.get(), &KLayoutRecognizeRunner::identifyFinished, this, &IConverter::identifyFinished);
        if (m_layoutRunner->recognize(slide))
            return;
        // A refusal has emitted nothing, so the classifier's signal will be the first. Were the
        // runner kept, buildTree would take its empty findings for the answer.
        m_layoutRunner.reset();
    }
    askClassifier(params);
}

void CvModelConverter::askClassifier(const ConvertParams& params)
{
    constexpr int timeoutMs = 100000;
    // A request for the whole document goes through object storage whatever the setting says; for
    // a single slide the setting decides.
    const UploadType uploadType = params.sourceFlag ? UploadType::ObjectStorage : readUploadType();
    auto* runner = new KRecognizeRunner(this, params.sourceFlag ? 1 : 0, uploadType, timeoutMs, recognizeImageSize);
    connect(runner, &KxRunnerBase::done, this, [this, runner](RunnerResult result, const QJsonDocument& answer) {
        // Released before the signal, since a listener may delete this converter and nothing
        // captured here could be used afterwards.
        runner->release();
        if (result == RunnerResult::Success)
            m_classifierAnswer = answer;
        emit identifyFinished(result == RunnerResult::Success);
    });
    runner->recognizeSlides("beautifySlide", KxNetworkManager::instance()->networkAccessManager(), params.presentation,
                            {params.slideIndex}, BEAUTIFYDOCUMENT::makeTempPptxObjectKey());
}

RootPtr CvModelConverter::buildTree(const ShapeGuids& guids)
{
    _Slide* slide = m_slide.slide();
    if (!slide)
        return createDefaultRoot(nullptr);
    if (m_layoutRunner) {
        const RootPtr root = buildLayoutCommonData(*m_layoutRunner, *slide, guids);
        return root ? root : createDefaultRoot(&slide->presentation());
    }
    auto root = std::make_shared<beautify_common_data::Root>();
    ClassifierAnswerContext context(&slide->presentation());
    // The size has to be the one askClassifier gave to the runner. If reading fails, the tree
    // filled so far is dropped for the default one.
    const bool isRead = parsePageAnswer(context, *slide, m_classifierAnswer, *root, recognizeImageSize, guids);
    return isRead ? root : createDefaultRoot(&slide->presentation());
}

} // namespace slide_convert
