/*
 * Offers a web page for adding slides and keeps that one page across popups. update() enables the
 * command only for a presentation with a nonzero edit flag and while the add-on is found.
 * createExtendedWidget() makes and loads the page the first time and later just moves it to the
 * new parent. The add-on supplies the script interface through createJsApi().
 */
#include "host/shell/kxnewslidewebgallerycommand.h"

#include "host/addons/kpluginmanager.h"
#include "host/document/presentation.h"
#include "host/runtime/kdomainmgr.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "host/web/kxcommonwebwidget.h"
#include "host/web/kxwebviewcontainer.h"

namespace
{

const KCommandFactoryItem<KxNewSlideWebGalleryCommand, KxMainWindow> item("KxNewSlideWebGalleryCommand");

// The three forms of slides, as pages and services number them.
int screenTypeOf(const QSizeF& size)
{
    enum : int { Standard = 1, Wide = 2, Phone = 3 };
    // An empty size counts as 2, so it is Wide and nothing is divided by zero. 960 by 720 gives
    // 1.33, Standard; 1280 by 720 gives 1.78, Wide; 720 by 1280 gives 0.56, Phone. Exactly 1 is
    // Standard, exactly 1.5 is Wide.
    const double ratio = size.isEmpty() ? 2 : size.width() / size.height();
    return ratio < 1 ? Phone : ratio < 1.5 ? Standard : Wide;
}

QObject* addOn()
{
    const KPluginManager* plugins = KPluginManager::getInstance();
    return plugins ? plugins->getPluginInstanceObject(QStringLiteral("zenpando_openfulltxtbeautify")) : nullptr;
}

class NewSlidesPage : public ovolite::KxCommonWebWidget
{
public:
    using KxCommonWebWidget::KxCommonWebWidget;

protected:
    ovolite::KxCommonJsApi* createJsApi() override
    {
        QObject* api = nullptr;
        // Resolved by name at run time, so the argument types must match the add-on's method. If
        // the call fails, api stays null and so does the result.
        QMetaObject::invokeMethod(addOn(), "createNewSlideJsapi", Q_RETURN_ARG(QObject*, api),
                                  Q_ARG(QWidget*, webViewContainer()), Q_ARG(QWidget*, this));
        return qobject_cast<ovolite::KxCommonJsApi*>(api);
    }
};

} // namespace

KxNewSlideWebGalleryCommand::~KxNewSlideWebGalleryCommand()
{
    delete m_page.data(); // between two popups nobody else owns it
}

void KxNewSlideWebGalleryCommand::update()
{
    const _Presentation* presentation = mainWindow() ? mainWindow()->activePresentation() : nullptr;
    setEnabled(presentation && presentation->editFlag() != 0 && addOn());
}

QWidget* KxNewSlideWebGalleryCommand::createExtendedWidget(QWidget* parent)
{
    _Presentation* presentation = mainWindow() ? mainWindow()->activePresentation() : nullptr;
    if (!presentation || !addOn())
        return nullptr;
    // Noted before m_page is set, because init() below must run only for a new page; loading again
    // would lose what the user has begun.
    const bool isNew = !m_page;
    if (isNew)
        m_page = new NewSlidesPage(parent);
    else
        m_page->setParent(parent);
    // m_page is only set just above, to a NewSlidesPage, so the static cast holds.
    auto* page = static_cast<NewSlidesPage*>(m_page.data());
    page->setFixedSize(scaled(780), scaled(580));
    if (isNew)
        page->init(KDomainMgr::instance()->getDomainUrl(QStringLiteral("pomraclientweb")) +
                       QStringLiteral("/beautifypando/newslide/index.html#/batch"),
                   QStringLiteral("new_slides"));
    const PageSetup& setup = presentation->pageSetup();
    // Set at each popup, not only for a new page, since the kept page may now serve a presentation
    // of another shape.
    page->webViewContainer()->setProperty("screenType", screenTypeOf({setup.width(), setup.height()}));
    return page;
}
