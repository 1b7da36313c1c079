// A command whose popup shows a widget that is made once: a derived command only brings that widget.
//
//     class MyCommand : public KPomraCommonCommand<KxGalleryCommand> { QWidget* createContentWidget(QWidget*) override;
//     };
//
// Each popup that is open at the same time has a holder of its own. One that its popup has let go serves the next, and
// goes when memory is short.
#pragma once

#include "host/shell/kxapplication.h"
#include "zenpando/web/kpomracommonindependwidget.h"
#include "zenpando/web/popuparound.h"

#include <QLabel>

using KxBeautifyCachedWidget = KPomraCommonIndependWidget;

template<class Base>
class KPomraCommonCommand : public Base
{
public:
    explicit KPomraCommonCommand(KMainWindow* window, QObject* parent = nullptr)
        : Base(window, parent)
    {
        if (kxApp)
            QObject::connect(kxApp, &KxApplication::signalReduceMemory, this, [this] { reduceMemory(); });
    }

    ~KPomraCommonCommand() override
    {
        for (KPomraCommonIndependWidget* holder : m_holders)
            if (holder)
                holder->deleteLater();
    }

    // Null when the parent lies in no popup, or when there is nothing to show.
    QWidget* createExtendedWidget(QWidget* parent) override
    {
        KPopupWidget* popup = popupAround(parent);
        KPomraCommonIndependWidget* holder = popup ? freeHolder(parent) : nullptr;
        if (!holder)
            return nullptr;
        holder->attachToPopup(popup);
        onContentWidgetAttached(holder);
        popup->adjustSize();
        return holder;
    }

    void reduceMemory()
    {
        const QList<QPointer<KPomraCommonIndependWidget>> holders = m_holders;
        for (KPomraCommonIndependWidget* holder : holders)
            if (holder && !holder->parentWidget())
                delete holder;
        m_holders.removeAll({});
    }

protected:
    virtual QWidget* createContentWidget(QWidget* parent)
    {
        auto* label = new QLabel(QStringLiteral("Undefined Widget"), parent);
        label->setProperty("InvalidWidget", true);
        return label;
    }
    virtual void onContentWidgetAttached(QWidget*) {}

private:
    // A content that several commands share may have moved on to another holder.
    static bool hasContent(const KPomraCommonIndependWidget& holder)
    {
        return holder.contentWidget() && holder.isAncestorOf(holder.contentWidget());
    }

    KPomraCommonIndependWidget* freeHolder(QWidget* parent)
    {
        m_holders.removeAll({});
        for (KPomraCommonIndependWidget* holder : std::as_const(m_holders))
            if (!holder->parentWidget() && hasContent(*holder))
                return holder;
        auto* holder = new KPomraCommonIndependWidget(parent);
        QWidget* content = createContentWidget(holder);
        if (!content) {
            holder->deleteLater();
            return nullptr;
        }
        holder->setContentWidget(content);
        m_holders.append(holder);
        return holder;
    }

    QList<QPointer<KPomraCommonIndependWidget>> m_holders;
};

template<class Base>
using KxBeautifyCacheCommand = KPomraCommonCommand<Base>;
