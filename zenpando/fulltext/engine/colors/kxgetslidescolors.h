// Proposes theme colours that suit a slide or some of its pictures. The search runs beside the UI thread.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QImage>
#include <QJsonArray>
#include <QObject>
#include <QVector>

#include <functional>

class _Presentation;
class _Slide;

class KxGetSlidesColors : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;

    // Each takes the place of what is under way. With success the signal comes once, in a later turn.
    HRESULT getSlideMainColorByThread(_Presentation* presentation, int slideNumber); // from 1
    HRESULT getPictureMainColors(_Slide* slide, const QVector<int>& shapeIds);
    void stop(); // without a word

    // The twelve names of a scheme for each picture, none for one without colours. Never empty after the signal.
    const QJsonArray& results() const { return m_results; }

signals:
    void getColorsFinished();

private:
    using Picture = std::function<QImage()>; // for the other thread
    void start(const QVector<Picture>& pictures, const QVector<QColor>& themeColors);

    QJsonArray m_results;
    int m_run = 0;
};
