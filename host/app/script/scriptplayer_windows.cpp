// The steps that use windows, buttons and keys.
#include "host/app/script/scriptplayer.h"

#include "host/animation/slideplayer.h"
#include "host/app/script/pages.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/drawing/slidepainter.h"
#include "host/runtime/language.h"
#include "host/shell/chat/chatpane.h"
#include "host/shell/commandbutton.h"
#include "host/shell/commandrows.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/kgalleryinline.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/dialogs.h"
#include "host/web/kxwebviewcontainer.h"

#include <QAbstractButton>
#include <QFileInfo>
#include <QKeyEvent>
#include <QMenu>
#include <QPainter>

namespace
{

// Never below the window that it belongs to.
int layerOf(const QWidget* window)
{
    const QWidget* owner = window->parentWidget();
    const int own = window->windowType() == Qt::Popup          ? 3
                    : window->isModal()                        ? 2
                    : qobject_cast<const KMainWindow*>(window) ? 0
                                                               : 1;
    return owner ? std::max(own, layerOf(owner->window())) : own;
}

// A window lies above the one that it belongs to.
int depthOf(const QWidget* window)
{
    const QWidget* owner = window->parentWidget();
    return owner ? 1 + depthOf(owner->window()) : 0;
}

// The main window and what lies over it, from the back.
QWidgetList windowsOver(QWidget& main)
{
    QWidgetList windows{&main};
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->isVisible() && layerOf(window) > 0)
            windows.append(window);
    std::stable_sort(windows.begin(), windows.end(), [](QWidget* a, QWidget* b) {
        return std::pair(layerOf(a), depthOf(a)) < std::pair(layerOf(b), depthOf(b));
    });
    return windows;
}

QImage pictureOfAll(QWidget& main)
{
    const QWidgetList windows = windowsOver(main);
    QRect all;
    for (const QWidget* window : windows)
        all |= window->geometry();
    QImage image(all.size() * main.devicePixelRatioF(), QImage::Format_RGB32);
    image.setDevicePixelRatio(main.devicePixelRatioF());
    image.fill(Qt::gray);
    QPainter painter(&image);
    for (QWidget* window : windows)
        painter.drawPixmap(window->geometry().topLeft() - all.topLeft(), window->grab());
    return image;
}

bool isCalled(const QObject& object, QString text, const QString& name)
{
    text.remove('&');
    return object.property("qtspyName") == name || text == name ||
           text == ovrt::kCachedTr("pando_pandouil", name.toUtf8(), name.toUtf8());
}

// What a click on the button or menu entry of that name does; nothing when none can be clicked.
std::function<void()> buttonCalled(QWidget& main, const QString& name)
{
    const QWidgetList windows = windowsOver(main);
    for (auto window = windows.rbegin(); window != windows.rend(); ++window) {
        if (auto* menu = qobject_cast<QMenu*>(*window))
            for (QAction* entry : menu->actions())
                if (entry->isEnabled() && isCalled(*entry, entry->text(), name))
                    return [menu, entry] {
                        menu->close();
                        entry->trigger();
                    };
        for (QAbstractButton* button : (*window)->findChildren<QAbstractButton*>())
            if (button->isVisible() && button->isEnabled() && isCalled(*button, button->text(), name))
                return [button] { button->click(); };
        if ((*window)->isModal())
            break;
    }
    return {};
}

// The one on the open tab, if it has several.
KToolButton* buttonOf(const QWidget& window, const KCommand& command)
{
    KToolButton* found = nullptr;
    for (KToolButton* button : window.findChildren<KToolButton*>())
        if (button->getDefaultCommand() == &command && (!found || button->isVisible()))
            found = button;
    return found;
}

} // namespace

QString ScriptPlayer::runCommand(const QStringList& words)
{
    KCommand* command = commandNamed(*window(), words.value(0));
    if (!command)
        return tr("no such command");
    command->update();
    if (!command->isEnabled())
        return tr("the command can't be used now");
    auto* gallery = qobject_cast<KxGalleryCommand*>(command);
    if (!gallery)
        command->trigger();
    else if (KToolButton* button = buttonOf(*window(), *command))
        button->click();
    else if (gallery->isExtensible())
        KPopupWidget::showCommand(*gallery, *window());
    return {};
}

// push NAME: a button of the toolkit or an entry of an open menu, by its "qtspyName" or its English text.
void ScriptPlayer::push(const QStringList& words, const Done& done)
{
    const auto pushButton = [this, name = words.join(' ')] {
        kxApp->forceIdle();
        const std::function<void()> click = window() ? buttonCalled(*window(), name) : nullptr;
        if (!click)
            return tr("no such button can be pushed");
        click();
        return QString();
    };
    keepTrying([this, pushButton](const Done& tried) { act(pushButton, tried); }, done);
}

// pick COMMAND N [hover] | pick COMMAND more: a tile of a strip in the ribbon, from 1, or its extend button.
void ScriptPlayer::pick(const QStringList& words, const Done& done)
{
    const auto pickTile = [this, words] {
        kxApp->forceIdle();
        for (KGalleryInline* strip : window() ? window()->findChildren<KGalleryInline*>() : QList<KGalleryInline*>()) {
            if (!strip->isVisible() || !strip->command() || strip->command()->commandName() != words.value(0))
                continue;
            if (words.value(1) == QLatin1String("more")) {
                strip->extendButtonClicked();
                return QString();
            }
            const int index = words.value(1).toInt() - 1;
            const bool isDone = words.value(2) == QLatin1String("hover") ? strip->hover(index) : strip->click(index);
            return isDone ? QString() : tr("there is no such tile");
        }
        return tr("no such strip can be seen");
    };
    keepTrying([this, pickTile](const Done& tried) { act(pickTile, tried); }, done);
}

// Keys go to the popup or modal window in front, else to the slide.
QString ScriptPlayer::press(const QStringList& words)
{
    for (const QString& word : words) {
        const QKeySequence keys(word);
        if (keys.isEmpty() || keys[0] == Qt::Key_unknown)
            return tr("%1 is no key").arg(word);
        if (!presentation())
            return tr("no document is open");
        QWidget* front = windowsOver(*window()).last();
        const bool takesKeys = layerOf(front) >= 2 || qobject_cast<KPopupWidget*>(front);
        QWidget* target = !takesKeys ? window()->getActiveView() : front->focusWidget() ? front->focusWidget() : front;
        const auto modifiers = Qt::KeyboardModifiers(keys[0] & int(Qt::KeyboardModifierMask));
        QKeyEvent event(QEvent::KeyPress, keys[0] & ~int(Qt::KeyboardModifierMask), modifiers);
        QCoreApplication::sendEvent(target, &event);
    }
    return {};
}

// picture window FILE | picture slide N FILE | picture page FILE
// picture effects CLICKS MS FILE: the current slide as a show has it, a time after its last click
QString ScriptPlayer::picture(const QStringList& words)
{
    const QString path = words.value(words.size() - 1);
    QImage image;
    kxApp->forceIdle(); // buttons and bars show what has just happened
    if (words.value(0) == QLatin1String("window")) {
        image = pictureOfAll(*window());
    } else if (words.value(0) == QLatin1String("page")) {
        if (KxWebViewContainer* page = script::pageInFront())
            image = page->window()->grab().toImage();
    } else if (words.value(0) == QLatin1String("effects")) {
        if (_Slide* slide = presentation()->selection().currentSlide())
            image = animation::pictureOfEffects(*slide, words.value(1).toInt(), words.value(2).toDouble(),
                                                drawing::paintSlide(*slide).size());
    } else if (_Slide* slide = presentation()->slides().item(words.value(1).toInt())) {
        image = drawing::paintSlide(*slide);
    }
    if (image.isNull())
        return tr("there is nothing to see");
    return image.save(path) ? QString() : tr("%1 can't be written").arg(path);
}

QString ScriptPlayer::resize(const QStringList& words)
{
    const QSize size(words.value(0).toInt(), words.value(1).toInt());
    window()->resize(size);
    return size.isEmpty() ? tr("say a width and a height") : QString();
}

// tab Insert: of the ribbon, by its English name.
QString ScriptPlayer::tab(const QStringList& words)
{
    KRbSubTabBar* tabs = window()->headerBar()->subTabBar();
    for (int i = 0; i < tabs->count(); ++i) {
        if (tabs->tabObject(i)->property("id").toString() == words.join(QLatin1Char(' '))) {
            tabs->setCurrentIndex(i);
            return {};
        }
    }
    return tr("there is no such tab");
}

// chat TEXT: says it to the assistant, in the pane. The next step waits until that is done.
QString ScriptPlayer::chat(const QStringList& words)
{
    if (!window()->findChild<ChatPane*>())
        if (const QString problem = runCommand({QStringLiteral("TpCopilot")}); !problem.isEmpty())
            return problem;
    auto* pane = window()->findChild<ChatPane*>();
    if (!pane)
        return tr("there is no chat");
    pane->send(words.join(QLatin1Char(' ')));
    return {};
}

// The next dialogs don't show and take these answers.
QString ScriptPlayer::answer(const QStringList& words)
{
    for (const QString& word : words) {
        bool isNumber = false;
        const int number = word.toInt(&isNumber);
        const QString sample = QCoreApplication::applicationDirPath() + QLatin1String("/service-data/") + word;
        const bool isSample = !isNumber && !QFileInfo::exists(word) && QFileInfo(sample).isFile();
        queueDialogAnswer(isNumber ? QVariant(number) : QVariant(isSample ? sample : word));
    }
    return {};
}
