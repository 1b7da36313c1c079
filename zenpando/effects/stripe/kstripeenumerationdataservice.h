// What pages can do with a diagram of items: animate it item by item, give it other colours, another style or another
// number of items. One for the module: ZenPandoManager::getStripeEnumerationDataService.
//
// Diagrams are named by the keys of their units. Those that were found among plain shapes are marked as such with the
// first change. Styles and numbers of items change as in KOnlineDiagramDataService.
#pragma once

#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/effects/animation/engine/structure_codes.h"

#include <QJsonArray>

class DemoSlides;

class KStripeEnumerationDataService : public KOnlineDiagramDataService
{
    Q_OBJECT

public:
    explicit KStripeEnumerationDataService(QObject* parent = nullptr);

    // The record of an animation as pages know it, and its file when they know that. Each ends by signals; it goes to
    // the slide, diagram and shapes of now. The asker is the page API that it is for.
    void startSmartAnimApply(const QVariantMap& record, const QVariantList& files, const QString& diagramKey,
                             QObject* asker); // the selected items alone
    void startStripeEnumApply(const QVariantMap& record, const QVariantList& files, const QString& diagramKey,
                              QObject* asker);
    void showDemoSlides(const QString& url, const QString& md5, QObject* asker);
    HRESULT changeDiagram(const DiagramRequest& request) override;

    // How an animation takes the items: each as one shape, or part by part.
    enum class StripeKind : int { AsTemplate = 0, WholeItems = 1, SingleParts = 2 };
    // A file that is here. A step of its own, or part of the caller's.
    HRESULT applyStripeTemplate(_Slide& slide, const QString& diagramKey, const QString& path, const QString& password,
                                StripeKind kind, const QString& animationId);

    // At once, on the current slide, each a step.
    HRESULT adjustStripeColor(const QString& diagramKey, const QString& color); // what lights up; "rrggbb"
    HRESULT clearSmartAnimation(const QString& diagramKey);                     // all animations of the slide
    struct TintRequest {
        QString diagramKey;
        QJsonArray colors;            // all twelve of the theme, for this slide alone; none: they stay
        int textTint = 0;             // see StripeTint
        bool usedAccentColor = false; // see usesAccentColors
    };
    HRESULT changeColors(const TintRequest& request);

    QString stripeAnimationId(const QString& diagramKey) const; // empty without one
    QString currentStripeColor() const;                         // empty: that of the theme
    int currentTextTint() const;                                // 0: none was chosen

    // Texts that can't be read on what lies behind them get a colour that can. Inside the caller's step.
    static HRESULT fixTextContrast(_Slide& slide); // all of the slide
    static HRESULT fixTextContrast(_Slide& slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

signals:
    void applySmartAnimationFinish(); // only when it was applied

protected:
    bool parseTemplateInfo(const QVariantMap& record) override;
    bool applyTemplate() override;
    HRESULT applyDiagramTemplate() override;
    void onApplyTemplateFinish(bool ok) override;
    void onDownloadFailedWithMessage(const QString& result, const QString& message, int downState,
                                     int waitTime) override;

private:
    HRESULT recolorHighlight(_Slide& slide, const QString& diagramKey, const QString& color); // inside a step
    enum class ApplyMode { None, SelectedItems, Diagram };
    struct Target {
        SlideReference slide;
        QString diagramKey;
        QVector<int> shapes; // as they were selected
    };

    void start(ApplyMode mode, const QVariantMap& record, const QVariantList& files, const QString& diagramKey,
               QObject* asker);
    HRESULT applyStripeSmartAnimation();
    void showResult(_Slide& slide, AnimationClass animationClass);
    // Inside the caller's step.
    static HRESULT applyTextTint(_Slide& slide, const TintRequest& request);
    static HRESULT reapplyTextTint(_Slide& slide, const QString& diagramKey);

    ApplyMode m_applyMode = ApplyMode::None;
    StripeKind m_stripeKind = StripeKind::AsTemplate;
    Target m_target;
    DemoSlides* m_demo;
};
