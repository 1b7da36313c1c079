// The header of a main window: a row of tabs, and below it the groups of buttons of the current one.
#pragma once

#include "host/shell/widgets/flattabbar.h"

#include <QStackedWidget>
#include <QWidget>

class KMainWindow;

// Each tab is an object with the property "id".
class KRbSubTabBar : public FlatTabBar
{
    Q_OBJECT

public:
    explicit KRbSubTabBar(QWidget* parent = nullptr)
        : FlatTabBar(Underlined, parent)
    {
    }

    int currentIdx() const { return currentIndex(); }
    QObject* tabObject(int index) const; // null outside
    void addTabObject(const QString& id, const QString& text);

private:
    QList<QObject*> m_tabs;
};

class KRbTabWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KRbTabWidget(KMainWindow& window);

    KRbSubTabBar* subTabBar() const { return m_tabs; }
    void build(); // from the rows of "ribbon" and "quick"; again after a change of skin

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QWidget* makePage(const QString& tab);

    KMainWindow& m_window;
    KRbSubTabBar* m_tabs;
    QWidget* m_quick = nullptr;
    QStackedWidget* m_pages;
};
