#include "zenpando/convert/slide/smallmodel/smallmodelconverter.h"

#include "host/document/presentation.h"
#include "zenpando/convert/slide/convert_log.h"
#include "zenpando/convert/slide/smallmodel/unit_page_builder.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QJsonArray>

using namespace beautify_common_data;

namespace slide_convert
{

namespace
{

PageType pageTypeOf(const QString& pageKind)
{
    static const QMap<QString, PageType> types = {{"title", PageType::Title},
                                                  {"contents", PageType::Contents},
                                                  {"sectionTitle", PageType::SectionTitle},
                                                  {"text", PageType::Text},
                                                  {"endPage", PageType::End}};
    return types.value(pageKind, PageType::Text);
}

bool selectReading(SlideRecContext& readings, const char* kind)
{
    for (int i = readings.readings().size() - 1; i >= 0; --i) {
        if (readings.readings()[i].recType != kind)
            continue;
        readings.setCurrentUnit(i);
        return true;
    }
    return false;
}

} // namespace

SmallModelConverter::SmallModelConverter() = default;

SmallModelConverter::~SmallModelConverter() = default; // the request is a child

void SmallModelConverter::start(const ConvertParams& params)
{
    _Slide& slide = slideOf(params);
    m_slide = SlideReference(&slide);
    m_readings.reset();
    if (m_runner)
        m_runner->release();
    m_runner = new KxRecognizeRunner(this);
    connect(m_runner, &KxRunnerBase::done, this,
            [this](BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply) {
                std::exchange(m_runner, nullptr)->release();
                onIdentifyFetch(result == BEAUTIFYDOCUMENT::RunnerResult::Success ? reply.object() : QJsonObject());
            });
    m_runner->request("smartmenu", KxNetworkManager::instance()->networkAccessManager(), params.presentation, &slide,
                      BEAUTIFYDOCUMENT::makeTempPptxObjectKey(),
                      {{"set_cache", "false"}, {"set_common_cache", "false"}});
}

void SmallModelConverter::onIdentifyFetch(const QJsonObject& reply)
{
    logJson("slide_convert::SmallModelConverter::onIdentifyFetch", reply);
    const QJsonArray readings = reply["data"].toArray();
    _Slide* slide = m_slide.slide();
    const bool isUsable = slide && reply["code"].toString() == "2000" && !readings.isEmpty();
    if (isUsable) {
        m_readings = std::make_shared<SlideRecContext>();
        m_readings->loadShapes(*slide, readings);
    }
    emit identifyFinished(isUsable);
}

QString SmallModelConverter::pageKind() const
{
    return m_readings ? m_readings->slideType(m_readings->slideId()) : QString();
}

RootPtr SmallModelConverter::buildTree(const ShapeGuids& guids)
{
    _Slide* slide = m_slide.slide();
    if (!slide)
        throw ConvertException("Slide is null", RecognizeFailed);
    if (!m_readings)
        return createDefaultRoot(&slide->presentation());

    const BEAUTIFYDOCUMENT::KRecognitionStoreScope inForce(m_readings);
    auto root = std::make_shared<Root>();
    auto page = std::make_unique<Page>();
    page->type = pageTypeOf(pageKind());
    const QSize size = slideSizeInPoints(&slide->presentation());
    page->width = size.width();
    page->height = size.height();
    page->attachmentId = addPresentationAttachment(*root);

    bool isAgenda = false;
    if (!selectReading(*m_readings, "tag")) {
        isAgenda = page->type == PageType::Contents && selectReading(*m_readings, "multi_text_diagram");
        if (!isAgenda && !selectReading(*m_readings, "normal"))
            throw ConvertException("Recognize slide failed.", RecognizeFailed);
    }

    UnitPageBuilder builder(*slide, *page, guids);
    builder.appendDiagrams();
    if (!isAgenda && (page->type == PageType::Contents || page->type == PageType::Text))
        builder.appendOutlines();
    builder.appendFormulaAndWebShapes();
    builder.appendUnits();
    root->rootNode = std::move(page);
    return root;
}

} // namespace slide_convert
