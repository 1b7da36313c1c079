// What new colours and new fonts for a deck have in common: a preview of the slide on the screen, and an apply that can
// be cancelled until all changed slides go back in one step.
//
// An apply ends in one of its three signals. One that is under way refuses all else.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include <QImage>

#include <optional>

class SchemeController : public KxFullBeautifyController
{
    Q_OBJECT

public:
    explicit SchemeController(QObject* parent = nullptr);
    ~SchemeController() override;

    void init();        // the active presentation, unless one is set, and working copies
    void resetIfIdle(); // ends a preview
    bool isBusy() const { return m_isBusy; }
    void setPictureSize(const QSize& size) { m_pictureSize = size; } // of previews

public slots:
    virtual void cancelApply();

signals:
    void previewFinished(const QImage& slide); // null when there is nothing to show
    void slidesProcessed(int done, int total); // of an apply
    void writingBack();                        // it can't be cancelled any more
    void applySucceeded();
    void applyFailed();
    void applyCancelled(); // by the user, a slide show or the end of the presentation

protected:
    // "method" names the command. All slides are changed in the working copy, after a recognition where it is wanted.
    HRESULT startPreview(const QVariantMap& parameters, bool recognizes); // of the slide on the screen
    HRESULT startApply(const QVariantMap& parameters, const std::vector<int>& slides, bool recognizes);
    void setBusy(const QString& work); // from before the slides are changed on
    void endApply(bool isDone);
    std::vector<int> allSlides() const;

    virtual HRESULT changeDesigns() { return S_OK; } // in the step that brings the slides back

    void onSlideFinished(int slideIndex, int status) override;
    void onSlideBeautifyAllFinished() override;

private:
    HRESULT startRun(const QVariantMap& parameters, const std::vector<int>& slides, bool recognizes);
    QImage pictureOf(int slideIndex) const;
    void onInterrupted();
    HRESULT copyBack();
    void writeBack();

    QSize m_pictureSize;
    QVector<int> m_selectedSlides; // as the apply has found them
    std::optional<OpenWork> m_work;
    int m_changedSlides = 0;
    int m_run = 0; // queued calls of earlier ones do nothing
    bool m_isBusy = false;
};

// Nothing is asked during a slide show. The asker may be gone afterwards.
bool asksForRetry(QWidget* parent);
