/*
 * Sorts the text of the current slide into a model type by counting its dates and percentages, and
 * asks for a tip when an edit has brought about a new type. The start of an edit stores the
 * slide's id and text and the end compares with them, so the two events must come in that order.
 * Showing waits for the limits, so the slide and the view are looked up again by then. Clicks on
 * the tip are handed on to the button for new slides.
 */
#include "zenpando/scene/tips/kscenebeautifytipsassistant.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/scene/tips/ksceneballoonsconfigs.h"
#include "zenpando/scene/tips/kxscenetips.h"

#include <QRegularExpression>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int datesOfTimeline = 3;
constexpr int percentagesOfDiagram = 2;

int countOf(const QRegularExpression& expression, const QString& text)
{
    int count = 0;
    // Only next() moves the iterator on; without it the loop would not end.
    for (auto match = expression.globalMatch(text); match.hasNext(); match.next())
        ++count;
    return count;
}

QString textsOf(_Slide* slide)
{
    QStringList texts;
    if (slide)
        visitSlideShapeTree(*slide, [&](Shape& shape) {
            QString text;
            if (!isGroupApiShape(&shape) && succeeded(getShapeText(&shape, &text)))
                texts.append(text);
            return true;
        });
    // The line break keeps the numbers of different shapes apart: "1998" and "2007" run together
    // as "19982007" would give no date.
    return texts.join('\n');
}

} // namespace

// Years run from 1500 to 2099 and may not touch further digits: 19990 gives none, and neither does
// 2000%. "2021-03" counts once, since the month belongs to the same match.
QString modelOfTexts(const QString& texts)
{
    // A year, with or without more of the date, or a month and a day.
    static const QRegularExpression date(
        R"((?<![\d.,/-])(?:(?:1[5-9]|20)\d\d(?:\s*年(?:\s*\d{1,2}\s*月)?|[-/.]\d{1,2}(?:[-/.]\d{1,2})?)?)"
        R"(|\d{1,2}\s*月\s*\d{1,2}\s*日)(?![\d%％‰]|[.,]\d))");
    static const QRegularExpression percentage(R"(\d(?:[.,]\d+)?\s*[%％])");
    // Dates are tried first, so three dates and two percentages together make a timeline.
    if (countOf(date, texts) >= datesOfTimeline)
        return "timeline";
    return countOf(percentage, texts) >= percentagesOfDiagram ? "numdgm" : QString();
}

KSceneBeautifyTipsAssistant* KSceneBeautifyTipsAssistant::instance()
{
    return ZenPandoManager::instance()->service<KSceneBeautifyTipsAssistant>(
        [] { return new KSceneBeautifyTipsAssistant; });
}

KSceneBeautifyTipsAssistant::KSceneBeautifyTipsAssistant()
{
    followTyping();
}

// A tip comes when the user is done with a text and has changed it.
void KSceneBeautifyTipsAssistant::followTyping()
{
    connect(ZenPandoManager::instance()->getSceneEvent(), &KSceneEvent::enterUnitEdit, this, [this](int, bool begins) {
        _Slide* slide = getCurrentSlide();
        const QString texts = textsOf(slide);
        const int slideId = slide ? slide->id() : 0;
        if (begins) {
            m_typedSlide = slideId;
            m_textBefore = texts;
            return;
        }
        if (slideId != m_typedSlide) // it ended because another slide is shown
            return;
        const QString modelType = texts == m_textBefore ? QString() : modelOfTexts(texts);
        // A slide that had three dates when the edit began gets no tip for a fourth, since its
        // type stays "timeline".
        if (slide && !modelType.isEmpty() && modelType != modelOfTexts(m_textBefore))
            modelTypeChanged(slide->id(), modelType, true);
    });
}

KxSceneTips* KSceneBeautifyTipsAssistant::tipsForCurrentView()
{
    auto* view = qobject_cast<KxView*>(findMainWindowFrameWidget(IKView::SlideFrame));
    if (!view)
        return nullptr;
    auto* tips = view->findChild<KxSceneTips*>(QString(), Qt::FindDirectChildrenOnly);
    if (!tips) {
        tips = new KxSceneTips(*view);
        // Connected only where the tips are made; doing it on later calls too would answer one
        // click several times.
        connect(tips, &KxSceneTips::okClicked, this, &KSceneBeautifyTipsAssistant::onOkClicked);
    }
    return tips;
}

void KSceneBeautifyTipsAssistant::modelTypeChanged(int slideId, const QString& modelType, bool show)
{
    KSceneBalloonsConfigs* limits = ZenPandoManager::instance()->getSceneBalloonsConfigs();
    if (!show || !limits)
        return;
    limits->whenKnown(this, [=, this] {
        _Slide* slide = getCurrentSlide();
        KxSceneTips* tips = tipsForCurrentView();
        // canShowTip counts the tip it allows, so it stands last: a slide that was left or has a
        // diagram uses up nothing.
        if (tips && slide && slide->id() == slideId && !slideHasGraphicUnit(slide) && limits->canShowTip(modelType))
            tips->showTip(slideId, modelType);
    });
}

void KSceneBeautifyTipsAssistant::onOkClicked(int slideIndex, const QString& modelType, const QString& action)
{
    ZenPandoManager::instance()->getSceneBalloonsConfigs()->triggerSlideSmartWidget(slideIndex, modelType, action);
}
