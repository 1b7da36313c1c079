#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/zenpandomanager.h"

using SelectionSignals = HostFixture;

TEST_F(SelectionSignals, followADocumentThatIsOpenedLater)
{
    using Filter = KxSceneBeautifyNotifyFilter;
    Filter* filter = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter();
    QObject listener;
    QStringList heard;
    QObject::connect(filter, &Filter::selectionSlideChanged, &listener, [&] { heard << "slide"; });
    QObject::connect(filter, qOverload<>(&Filter::selectionShapeChanged), &listener, [&] { heard << "shape"; });
    QObject::connect(filter, &Filter::itemActivation, &listener, [&] { heard << "active"; });
    QObject::connect(filter, &Filter::itemRemove, &listener,
                     [&](_Presentation* closing) { heard << (closing->isClosed() ? "too late" : "closing"); });

    _Presentation& second = *DocumentCollection::instance().create();
    KSubWindow* subWindow = window().showDocument(second);
    EXPECT_EQ(heard.count("active"), 1);

    heard.clear();
    second.selection().setShapes(second.slides().item(1)->shapes().range());
    EXPECT_EQ(heard, QStringList{"shape"});

    heard.clear();
    window().closeDocument(*subWindow);
    EXPECT_EQ(heard, (QStringList{"closing", "active"}));

    heard.clear();
    presentation().selection().setSlides(presentation().slides().range(2));
    EXPECT_EQ(heard.count("slide"), 1);
}
