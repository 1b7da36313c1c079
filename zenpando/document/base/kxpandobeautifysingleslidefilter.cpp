#include "zenpando/document/base/kxpandobeautifysingleslidefilter.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/document/slides.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kxpandobeautifyslidetransactionfilter.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/web/utils/host_access.h"

using Filter = KxPandoBeautifySingleSlideFilter;

KxPandoBeautifySingleSlideFilter::KxPandoBeautifySingleSlideFilter(QObject* parent)
    : QObject(parent)
{
    using Notices = KxSceneBeautifyNotifyFilter;
    if (Notices* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        connect(notices, &Notices::itemActivation, this, &Filter::onDocumentChanged);
        connect(notices, &Notices::itemRemove, this, &Filter::onDocumentChanged);
        connect(notices, &Notices::itemRemove, this, &Filter::documentDestroy);
        connect(notices, qOverload<KxMainWindow*>(&Notices::selectionShapeChanged), this,
                &Filter::selectionShapeChanged);
    }
    auto* steps = new KxPandoBeautifySlideTransactionFilter(this);
    connect(steps, &KxPandoBeautifySlideTransactionFilter::transCommit, this, [this] { tell(takeChanges()); });
    connect(steps, &KxPandoBeautifySlideTransactionFilter::transUndo, this, [this] {
        Changes changes = takeChanges();
        const Changes::value_type shown(&Filter::slideChange, BEAUTIFYDOCUMENT::getActiveViewSlideId());
        if (!changes.contains(shown))
            changes.append(shown);
        tell(changes);
    });
    takeChanges();
}

void KxPandoBeautifySingleSlideFilter::onDocumentChanged()
{
    takeChanges();
    emit selectionDocumentChanged(qobject_cast<KxMainWindow*>(currentMainWindow()));
}

Filter::Changes KxPandoBeautifySingleSlideFilter::takeChanges()
{
    const QHash<const void*, quint64> before = std::exchange(m_revisions, {});
    _Presentation* presentation = getActivePresentation();
    if (!presentation || presentation->isClosed())
        return {};
    Changes changes;
    const auto look = [&](const SlideBase& page, Signal signal) {
        const quint64 revision = page.part() ? presentation->models().revision(*page.part()) : 0;
        m_revisions.insert(&page, revision);
        if (!before.contains(&page) || before.value(&page) != revision)
            changes.append({signal, page.id()});
    };
    for (const _Slide* slide : presentation->slides().range())
        look(*slide, &Filter::slideChange);
    for (int number = 1; number <= presentation->designs().count(); ++number) {
        const _Master& master = presentation->designs().item(number)->master();
        look(master, &Filter::slideMasterChange);
        for (const CustomLayout* layout : master.layouts())
            look(*layout, &Filter::slideLayoutChange);
    }
    return changes;
}

void KxPandoBeautifySingleSlideFilter::tell(const Changes& changes)
{
    for (const auto& [signal, id] : changes)
        emit(this->*signal)(id);
}
