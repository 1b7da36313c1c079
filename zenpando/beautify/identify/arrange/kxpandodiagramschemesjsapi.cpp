/*
 * Answers a web page's calls about the arrangements of the current slide's diagram. getSchemes
 * takes a layout from the cache or makes one, answers with the list, and then starts the painting;
 * pictures reach the page through a listener, and their end as the event schemesFinished.
 * applyScheme works on the layout that getSchemes left in m_layout and answers false without one.
 */
#include "zenpando/beautify/identify/arrange/kxpandodiagramschemesjsapi.h"

#include "zenpando/beautify/identify/arrange/kxpandosmartdiagramrecognizelayout.h"
#include "zenpando/document/base/active_document.h"

#include <QTimer>

namespace
{

using Layout = KxPandoSmartDiagramRecognizeLayout;

// A layout made here is a child of owner, but one from the cache keeps its first parent and may
// die before this owner does. Hold the result in a QPointer.
Layout* findOrCreateLayout(_Slide& slide, QObject* owner)
{
    if (Layout* known = KxPandoSmartDiagramRecognizeLayoutCache::find(slide))
        return known;
    Layout* made = Layout::createRecognizeLayout(slide, owner);
    if (made)
        KxPandoSmartDiagramRecognizeLayoutCache::add(made);
    return made;
}

QVariantList listOf(const identify::layout::Schemes& schemes)
{
    QVariantList list;
    // Each pair of name and item count is listed once, at the place of its first scheme.
    for (const identify::layout::Scheme& scheme : schemes)
        if (const QVariantMap entry{{"scheme", scheme.name}, {"count", int(scheme.itemCount)}}; !list.contains(entry))
            list.append(entry);
    return list;
}

} // namespace

void KxPandoDiagramSchemesJsApi::getSchemes(KxWebViewJSContext& context)
{
    // Without this, a second call on the same layout would connect twice and the page would get
    // schemesFinished twice.
    if (m_layout)
        m_layout->disconnect(this);
    _Slide* slide = BEAUTIFYDOCUMENT::getCurrentSlide();
    m_layout = slide ? findOrCreateLayout(*slide, this) : nullptr;
    if (!m_layout) {
        setResult(context, QVariantMap{{"current", QString()}, {"itemCount", 0}, {"schemes", QVariantList()}});
        QTimer::singleShot(0, this, &KxPandoDiagramSchemesJsApi::onSchemesFinished);
        return;
    }
    setResult(context, QVariantMap{{"current", m_layout->currentScheme()},
                                   {"itemCount", int(m_layout->itemCount())},
                                   {"aspect", slide->size().width() / slide->size().height()},
                                   {"schemes", listOf(m_layout->schemes())}});
    // Listener and connection must be in place before markTags asks for the pictures.
    m_layout->addListener(std::make_unique<ImageBase64LayoutFinished>(this, context.getValue("callback").toString()));
    connect(m_layout, &Layout::finished, this, &KxPandoDiagramSchemesJsApi::onSchemesFinished);
    m_layout->markTags();
}

void KxPandoDiagramSchemesJsApi::onSchemesFinished()
{
    callbackToJS(QStringLiteral("schemesFinished"), formatResult(true));
}

// The step tells the manager that its result for the slide is outdated.
void KxPandoDiagramSchemesJsApi::applyScheme(KxWebViewJSContext& context)
{
    const bool applied = m_layout && succeeded(m_layout->applyScheme(context.getValue("scheme").toString()));
    // The destructor takes the layout out of the cache and the QPointer turns null, so a further
    // applyScheme answers false until getSchemes is called again.
    if (applied)
        delete m_layout;
    setResult(context, QVariantMap{{"result", applied}});
}
