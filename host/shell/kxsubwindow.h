// One document in a main window: the slide list, the slide view with the notes below it, and the master view.
#pragma once

#include "host/base/notify.h"

#include <QPointer>
#include <QSplitter>
#include <QWidget>

#include <vector>

class KMainWindow;
class KxView;
class NotesWidget;
class QLabel;
class SlideListWidget;
class _Presentation;

// Frame 0 slide list, 1 slide view, 4 master view. State 1 = the one people work in.
struct KxFrame {
    int id;
    QWidget* widget;
    int state;
};

class KxSubWindow : public QWidget, private IKCoreNotifyFilter
{
    Q_OBJECT

public:
    explicit KxSubWindow(_Presentation& presentation, QWidget* parent = nullptr);
    ~KxSubWindow() override;

    std::vector<KxFrame> frames() const;
    QWidget* frameWidget(int id) const; // null for an unknown id
    KxView* slideView() const { return m_slideView; }
    KxView* masterView() const { return m_masterView; }
    KxView* activeView() const;
    SlideListWidget* slideList() const { return m_list; }

    // 9 normal, 2 masters
    enum ViewType { MasterView = 2, NotesPageView = 3, OverviewType = 7, NormalView = 9 };
    int viewType() const { return m_viewType; }
    void setViewType(int type);

    bool areNotesVisible() const;
    void setNotesVisible(bool visible);
    void updateReadOnlyLine(); // after each save: a copy can be changed

signals:
    void viewTypeChanged(int type);

private:
    int notify(const ovoNotify& notice) override; // the view follows what is selected, as after undo

    _Presentation& m_presentation;
    QLabel* m_readOnlyLine;
    SlideListWidget* m_list;
    // Add-ons put panes of their own between slide and notes: the notes are found by pointer, never by place.
    QSplitter* m_notesSplitter;
    KxView* m_slideView;
    KxView* m_masterView;
    NotesWidget* m_notes;
    SlideListWidget* m_masterList;
    int m_viewType = NormalView;
};
