// A modal dialog that counts the pages of a batch. It closes and deletes itself when all went well; else it names the
// number of failed pages and offers to try those again.
#pragma once

#include "host/shell/widgets/kliteprogress.h"
#include "host/shell/widgets/klitewidget.h"

class KLiteLabel;
class QStackedLayout;
class QVBoxLayout;

class KxBeautifyProgressBar : public KLiteProgressBar
{
    Q_OBJECT

public:
    using KLiteProgressBar::KLiteProgressBar;

signals:
    void sigPaint(double displayedValue);

protected:
    void paintEvent(QPaintEvent* event) override;
};

class KxBeautifyProgressWidget : public KLiteDialog
{
    Q_OBJECT

public:
    KxBeautifyProgressWidget(const QString& title, int totalPages, QWidget* parent);

    void onPageSucceeded();
    void onPageFailed();
    void setPage(int page);       // the bar follows
    void setPercent(int percent); // the page follows
    void setCurrentPage(int page);
    void setProgressPercent(int percent);
    void setFailedCount(int count);
    void setSlowFollowSpeed(double speed);

    int totalPages() const { return m_totalPages; }
    int currentPage() const { return m_currentPage; }
    int failedCount() const { return m_failedCount; }

signals:
    void sigRetryClicked(); // the failed pages are the new total; the owner reports each of them again

protected slots:
    void onCloseClicked();
    void onRetryClicked();
    void onProgressDisplayEnded();

private:
    QVBoxLayout* addPage(const QString& title);
    void addProgressPage(const QString& title);
    void addFailurePage(const QString& title);

    int m_totalPages;
    int m_currentPage = 0;
    int m_failedCount = 0;
    QStackedLayout* m_pages;
    KLiteLabel* m_pageLabel = nullptr;
    KLiteLabel* m_failureLabel = nullptr;
    KxBeautifyProgressBar* m_bar = nullptr;
};
