// Keeps what stands beside a text in step with the user: the button for outline levels, and the sizes that are known of
// a styled text box. Notices only leave marks here; what follows from them comes once the user's action is done.
#pragma once

#include "host/base/notify.h"

#include <QObject>

#include <vector>

class KMainWindow;

class KxPandoTextboxBeautifyNotify : public QObject, public IKCoreNotifyFilter
{
    Q_OBJECT

public:
    explicit KxPandoTextboxBeautifyNotify(QObject* parent = nullptr);
    ~KxPandoTextboxBeautifyNotify() override;

    int notify(const ovoNotify& notice) override;
    bool event(QEvent* event) override;

    void setTextChanged(bool changed); // false: nobody types any longer
    void setOutlineApplied(bool applied);

signals:
    void selectionChange();
    void textChange(bool);

private:
    void attachToOpenDocuments(); // and to their views, which come and go with the windows

    NotifySourcePointer m_documents;
    std::vector<NotifySourcePointer> m_views;
    bool m_textChanged = false;
    bool m_selectionChanged = false;
    bool m_outlineApplied = false;
};
