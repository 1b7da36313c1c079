// What floats above a slide view: a small bar beside the selected shapes, and the button for the next slide.
#pragma once

#include "host/shell/commandbutton.h"

#include <QHash>
#include <QPointer>
#include <QWidget>

class KMainWindow;
class KxQuickHelpBarContainer;
class KxView;

class KQuickHelpButton : public KToolButton
{
    Q_OBJECT

public:
    using KToolButton::KToolButton;

signals:
    void aboutPopup(); // before its command or popup comes

protected:
    void act() override;
};

// One that stands alone, with a ground and a shadow of its own.
class KQuickHelpShadowButton : public KQuickHelpButton
{
    Q_OBJECT

public:
    using KQuickHelpButton::KQuickHelpButton;
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
};

// A panel that lies inside a window or floats above it.
class KxSubPanelContainer : public QWidget
{
    Q_OBJECT

public:
    using QWidget::QWidget;
    bool isFloating() const { return isWindow(); }
};

class KQuickHelpBarWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KQuickHelpBarWidget(QWidget* parent = nullptr);

    // A command with a kind ("table", "chart") is there only while the bar belongs to one such shape.
    void add(KCommand* command, const QString& kind = {});
    void setKind(const QString& kind); // of the shape that the bar belongs to; empty for others
    bool isEmpty() const;
    void setShapeRect(const QRect& rect) { m_shapeRect = rect; } // what the bar belongs to, in pixels of the view
    QRect shapeRect() const { return m_shapeRect; }
    void closeAllPopupWidget();

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QRect m_shapeRect;
    QHash<QString, QWidget*> m_groups; // of buttons, by their kinds
};

// Keeps the bar beside the selected shapes; out of the way while the user drags or types. Add-ons derive bars for other
// things from it, with commands of another place.
class KxQuickHelpBarContainer : public KxSubPanelContainer
{
    Q_OBJECT

public:
    KxQuickHelpBarContainer(KxView& view, KMainWindow& window,
                            const QString& place = QStringLiteral("quickhelp/shape"));
    ~KxQuickHelpBarContainer() override;

    enum Type { ForShapes = 16, ForOthers = 0 };
    int getType() const { return m_type; }
    virtual void updateBar(); // shows, moves or hides it

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    KxView& view() const { return m_view; }
    virtual QRectF followedRectangle() const; // twips of the page; null when there is nothing to follow

private:
    void addRows(KMainWindow& window, const QString& place, const QString& kind = {});
    QRect rectangleInView() const; // null when no bar belongs there

    KxView& m_view;
    KQuickHelpBarWidget* m_bar;
    const Type m_type;
    bool m_userIsBusy = false;
};

// In a corner of the slide view: its button adds a slide.
class KxPandoSlideSmartWidget : public KxSubPanelContainer
{
    Q_OBJECT

public:
    KxPandoSlideSmartWidget(KxView& view, KMainWindow& window);

    // Comes below a slide's picture in the slide list, counted from 0, and goes back with the user's next click
    // elsewhere. False when that picture can't be seen.
    bool standUnderThumbnail(int position);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void place();
    void goBack();

    QPointer<KxView> m_view;
};

// Keeps bars hidden for those who show something in their place. Every call counts: a bar is back when all who hid it
// have given it back.
class KxQuickHelpBarManager : public QObject
{
    Q_OBJECT

public:
    static KxQuickHelpBarManager& instance();

    void hideAll();
    void restoreAll();
    void hide(KxQuickHelpBarContainer* container);
    void restore(KxQuickHelpBarContainer* container, bool = true);
    bool isHeldBack(const KxQuickHelpBarContainer* container) const;

private:
    friend class KxQuickHelpBarContainer;
    using QObject::QObject;
    void updateAll();

    QList<KxQuickHelpBarContainer*> m_containers;
    QHash<const KxQuickHelpBarContainer*, int> m_holds;
    int m_holdsOfAll = 0;
};
