// The progress of a theme change in the download window: the work on the slides, and the fonts as its last share.
#pragma once

#include <QObject>

#include <memory>

namespace slide_theme
{

class IThemeSchedule : public QObject
{
    Q_OBJECT

public:
    virtual bool show(bool replacePage) = 0; // the page of a theme that replaces the whole document
    virtual bool close() = 0;                // was a window open?
    virtual void showFailed() = 0;           // an open window stays until the user closes it, unless he has cancelled
    virtual void setCurrent(qint64 value) = 0;
    virtual void init(qint64 current, qint64 total, int fontShare) = 0; // the share in percent

public slots:
    virtual void addPercent(int delta = 1) = 0;
    virtual void updateExternPercent(int percent) = 0; // of the fonts, below 100
    virtual void switchFontProcess() = 0;

signals:
    void canceled();
};

// Kinds 1 and 2 have a display of their own, and get a schedule that shows nothing.
std::unique_ptr<IThemeSchedule> createThemeSchedule(int kind);

} // namespace slide_theme
