// The window in which the user picks a presentation, sees how its theme is made, and decides on the result.
#pragma once

#include "host/web/kxcommonwebwidget.h"

namespace doc_to_theme
{

class KxDocToThemeScheduleJsapi;

class KxDocToThemeScheduleDialog : public ovolite::KxCommonWebDialog
{
    Q_OBJECT

public:
    // Over the main window that holds the anchor, once the user is signed in. `selectsNow`: the file dialog opens at
    // once.
    static void showStyleClone(QObject* anchor, const QString& entrance, bool selectsNow = false);

    QString entrance() const { return m_entrance; }
    void showProcess();     // in the size of the progress page
    void reject() override; // Esc: ends what runs, else the window

private:
    KxDocToThemeScheduleDialog(QWidget* window, const QString& entrance, const QSize& size);
    KxDocToThemeScheduleJsapi* api() const;

    const QString m_entrance;
};

} // namespace doc_to_theme
