// Shows how far the way from a text to a diagram has come, and then the choice: keep it, take the next one, or none. It
// owns the service that does the work, which ends with it.
#pragma once

#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"

#include <optional>

class KxTextToDiagramToast : public KxBeautifyToastWidget
{
    Q_OBJECT

public:
    explicit KxTextToDiagramToast(QWidget* parent);

    void onStatusChanged(int status); // see RunStatus and Outcome; closes for those that need no word

signals:
    void stopClicked();
    void retryClicked();
    void cancelClicked();
    void changeClicked();
    void confirmClicked();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    enum class Retry { Offered, Useless };

    void showLoading(const QString& text, bool offersChange);
    void showDecision();
    void showMessage(const QString& text, int width, Retry retry);
    void showNotice();

    bool m_offersChange = true;
    bool m_isWide = false;
    std::optional<int> m_waiting; // a status that came while the last one was still being shown
};
