// Which text box the user means, and what the service reads in it.
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"

#include "host/document/presentation.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/textbox/styles/style_reports.h"
#include "zenpando/textbox/styles/style_shapes.h"
#include "zenpando/textbox/styles/style_text.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>
#include <QNetworkRequest>

#include <algorithm>
#include <cstdlib>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QString textOf(Shape* shape)
{
    const text::TextBody* body = getShapeTextBody(getDrawingShape(shape));
    return body ? body->text() : QString();
}

int firstSize(const text::TextBody& body) // points
{
    constexpr int twipsPerPoint = 20;
    // The run's size comes in twentieths of a point: 360 gives 18. The first letter stands for the
    // whole box.
    return fontSizeWholePoints(body.runProperties(firstLetter(body))) / twipsPerPoint;
}

TextboxReference referenceTo(Shape& shape)
{
    const _Slide* slide = querySlideInterface(&shape);
    return slide ? TextboxReference{slide->presentation().id(), slide->id(), shape.id()} : TextboxReference();
}

// Of "place: name" each half is to have a line of its own. Where there is no room for these, the letters of all would get
// tiny: the lines stay whole there.
void joinHalvesWithoutRoom(Shape& box, QuickTextRecogniseDataHelper& reading)
{
    constexpr double lineHeight = 1.2;
    constexpr double smallestShare = 0.85; // of the present size
    const QRectF words = shapeWordBounds(box);
    const double size = box.textFrame().textRange().characters(0, 1).font().size();
    // One line is reckoned for each range, at 85 percent of the first character's size. Four
    // ranges at 20 points need 4 * 1.2 * 0.85 * 20 = 81.6 points; with the words starting at 100,
    // the halves stay apart only if the room reaches down to 181.6 or further.
    const double needed = reading.textRanges.size() * lineHeight * smallestShare * size;
    if (std::ranges::none_of(reading.textRanges, &BeautifyTextRange::split) ||
        words.top() + needed <= roomAround(box, words, {}).bottom)
        return;
    BeautifyTextRanges whole;
    for (const BeautifyTextRange& range : qAsConst(reading.textRanges)) {
        // A range marked split is continued by the next one: the joined range keeps the level of
        // the first and takes the end and the split mark of the second, so a chain of halves
        // becomes one. "Place:" (split), "name", "Place:" (split), "name" turn from four ranges
        // into two.
        if (whole.isEmpty() || !whole.last().split) {
            whole.append(range);
            continue;
        }
        whole.last().end = range.end;
        whole.last().split = range.split;
    }
    reading.textRanges = whole;
    // If only level 1 is left after joining, the text is no outline any more and is treated as
    // plain paragraphs.
    if (reading.kindLabel == QLatin1String("MultOutline") && reading.countOfLevel(1) == whole.size())
        reading.kindLabel = QStringLiteral("MultPara");
}

} // namespace

HRESULT KxPandoTextboxBeautifyDataService::recordSelectedTextbox()
{
    // A style on its way is meant for m_recorded; recording another box now would make
    // applyTemplateToSelection refuse it.
    if (m_busy)
        return E_FAIL;
    Shape* shape = singleSelectedShape();
    return shape && isTextboxBeautifiable(*shape) ? recordTextbox(shape) : E_FAIL;
}

HRESULT KxPandoTextboxBeautifyDataService::recordTextbox(Shape* shape)
{
    const TextboxReference box = shape ? referenceTo(*shape) : TextboxReference();
    if (box != m_recorded) {
        m_recorded = box;
        m_state.recognition.clear();
        m_state.kind = TextboxKind::None;
        m_state.readText.clear();
    }
    return box == TextboxReference() ? E_FAIL : S_OK;
}

Shape* KxPandoTextboxBeautifyDataService::recordedShape() const
{
    const _Presentation* presentation = getActivePresentation();
    if (!presentation || presentation->id() != m_recorded.presentation)
        return nullptr;
    return presentation->findShapeById(m_recorded.slide, m_recorded.shape);
}

bool KxPandoTextboxBeautifyDataService::isReadingValid() const
{
    // textOf gives an empty string for a box without a text body, so an empty readText has to be
    // refused, or the two would pass as equal.
    return m_state.recognition.shapeId == m_recorded.shape && !m_state.readText.isEmpty() &&
           textOf(recordedShape()) == m_state.readText;
}

HRESULT KxPandoTextboxBeautifyDataService::requestShapeRecognition()
{
    constexpr int timeoutMs = 3000;
    if (m_busy && !recordedShape()) { // the user has gone on while a style was on its way
        // m_busy has to be cleared first, as recordSelectedTextbox refuses while it is set.
        resetApplyState();
        rollbackPreview();
        recordSelectedTextbox();
    }
    Shape* shape = recordedShape();
    if (!shape)
        return E_FAIL;
    const Question question{m_recorded, textOf(shape)};
    if (m_recognitionRequest && m_question.box == question.box && m_question.text == question.text)
        return S_OK;

    const QByteArray body = buildRecognizeRequestParams(shape).toUtf8();
    KxNetworkManager* network = KxNetworkManager::instance();
    if (body.isEmpty() || !network)
        return E_FAIL;
    QNetworkRequest request(getDomainUrlWithPath("pomraapiquarx", "/proxy/biz/api/recognition/quick_text"));
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json; charset=utf8");

    // Deleting the earlier access drops its answer, so m_question belongs to the one request that
    // is left when the handler below reads it.
    delete m_recognitionRequest;
    m_question = question;
    m_recognitionRequest =
        new KCommonHttpAccess(network->post(request, body), QStringLiteral("getShapeRecogniseInfo"), timeoutMs);
    m_recognitionRequest->setParent(this);
    connect(m_recognitionRequest, &KCommonHttpAccess::done, this, [this](KCommonHttpAccess* access) {
        // Cleared before the signals go out, so that a listener can ask again at once. The access
        // is deleted later, as it is still sending its own signal.
        m_recognitionRequest.clear();
        access->deleteLater();
        onRecognitionReply(m_question, access->rawResult());
        emit recognitionFinished(access->isTimeout() ? QByteArray() : access->rawResult());
    });
    m_recognitionRequest->go();
    return S_OK;
}

void KxPandoTextboxBeautifyDataService::onRecognitionReply(const Question& question, const QByteArray& reply)
{
    const QJsonDocument answer = QJsonDocument::fromJson(reply);
    // The code may come as a number or as text: 2000 and "2000" both turn into the same string.
    if (question.box != m_recorded || answer["code"].toVariant().toString() != QLatin1String("2000"))
        return;
    QuickTextRecogniseDataHelper recognition;
    recognition.parse(answer["data"].toObject());
    if (recognition.shapeId != m_recorded.shape)
        return;
    if (Shape* shape = recordedShape())
        joinHalvesWithoutRoom(*shape, recognition);
    // takeOverRecognition checks the reading through isReadingValid, so both must be set before
    // it. readText is what was asked about, not what the box holds now: words edited meanwhile
    // make the reading invalid, and updatedShapeInfo isn't sent.
    m_state.recognition = recognition;
    m_state.readText = question.text;
    if (failed(takeOverRecognition()))
        return;
    emit updatedShapeInfo();
    reportMoreStyle(StyleReport::Shown, m_state.recognition.kindLabel);
}

HRESULT KxPandoTextboxBeautifyDataService::takeOverRecognition()
{
    constexpr int smallChange = 5; // points: a style may shrink the text, and the next one starts from what it was
    Shape* shape = recordedShape();
    const text::TextBody* body = getShapeTextBody(getDrawingShape(shape));
    if (!body || body->length() < 2)
        return E_FAIL;
    const int size = firstSize(*body);
    // With 18 on record, a box now at 15 keeps 18, while one at 24 is taken as a new size, also
    // for the next style.
    if (m_state.fontSize <= 0 || std::abs(m_state.fontSize - size) >= smallChange) {
        m_state.fontSize = size;
        m_templateFontSize = size;
        m_styledShapeKey = {styleGuidOf(*shape), shape->id()};
    }
    m_state.templateId = templateIdOf(*shape);
    m_state.kind = isReadingValid() ? textboxKind(m_state.recognition.kindLabel) : TextboxKind::None;
    return m_state.kind == TextboxKind::None ? E_FAIL : S_OK;
}

HRESULT KxPandoTextboxBeautifyDataService::currentTemplateInfo(TextboxStyleInfo* info, bool refresh)
{
    if (const HRESULT code = refresh ? takeOverRecognition() : S_OK; failed(code))
        return code;
    const bool isList = m_state.kind == TextboxKind::MultPara || m_state.kind == TextboxKind::MultOutline;
    // Marks need at least two points of level 1: "MultPara" with three becomes "MultPara_icon",
    // with one it stays as it is.
    const bool hasPoints = isList && m_state.recognition.countOfLevel(1) >= 2;
    *info = {m_state.templateId, m_state.recognition.kindLabel + QLatin1String(hasPoints ? "_icon" : ""),
             m_state.fontSize, m_templateFontSize};
    return S_OK;
}

HRESULT KxPandoTextboxBeautifyDataService::recordedTemplateIdAndFontSize(QString* templateId, int* fontSize) const
{
    Shape* shape = recordedShape();
    if (!shape)
        return E_FAIL;
    *templateId = templateIdOf(*shape);
    // Without a style the call succeeds and leaves *fontSize as the caller set it.
    if (templateId->isEmpty())
        return S_OK;
    const text::TextBody* body = getShapeTextBody(getDrawingShape(shape));
    if (!body)
        return E_FAIL;
    *fontSize = firstSize(*body);
    return S_OK;
}

void KxPandoTextboxBeautifyDataService::checkStyledShape()
{
    Shape* shape = m_state.fontSize == -1 ? nullptr : singleSelectedShape();
    if (!shape)
        return;
    const QString guid = styleGuidOf(*shape);
    const auto& [lastGuid, lastId] = m_styledShapeKey;
    // A shape with a guid is known by it even when its id has changed; one without is known by its
    // id. Otherwise the sizes go back to -1, and the next takeOverRecognition reads them anew.
    if (guid.isEmpty() ? shape->id() == lastId : guid == lastGuid) {
        m_styledShapeKey = {guid, shape->id()};
        return;
    }
    m_state.fontSize = -1;
    m_templateFontSize = -1;
}

HRESULT KxPandoTextboxBeautifyDataService::selectStyledTextbox()
{
    Shape* shape = recordedShape(); // a style leaves it the same one
    return shape ? shape->select() : E_FAIL;
}
