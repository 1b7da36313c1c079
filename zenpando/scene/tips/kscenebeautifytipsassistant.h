// Offers the pages of scenes beside a slide, when what the user has typed there would suit one: three dates a
// timeline, two percentages a diagram of numbers. Rarely; see KSceneBalloonsConfigs.
#pragma once

#include <QObject>
#include <QPointer>
#include <QString>

class KxSceneTips;
class _Slide;

class KSceneBeautifyTipsAssistant : public QObject
{
    Q_OBJECT

public:
    static KSceneBeautifyTipsAssistant* instance();

    KxSceneTips* tipsForCurrentView(); // made when there is none; null without a view

public slots:
    // Shows the tip on the current slide, when it has this id and no diagram yet. Without `show` nothing happens.
    void modelTypeChanged(int slideId, const QString& modelType, bool show);
    void onOkClicked(int slideIndex, const QString& modelType, const QString& action);

private:
    friend class ZenPandoManager;
    KSceneBeautifyTipsAssistant();
    void followTyping();

    int m_typedSlide = 0; // by its id
    QString m_textBefore; // of that slide, when the user began to type
};

// "timeline", "numdgm", or empty.
QString modelOfTexts(const QString& texts);
