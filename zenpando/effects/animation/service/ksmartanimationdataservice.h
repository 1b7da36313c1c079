// Smart animations from the page to the slide: fetches the template that the user chose, carries its animation over to
// the shapes that were selected then, and takes animations off again. One for the module:
// ZenPandoManager::getSmartAnimationDataService.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/effects/animation/engine/structure_codes.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

#include <QJsonObject>

class DemoSlides;
class _Presentation;
class _Slide;

class KSmartAnimationDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KSmartAnimationDataService(QObject* parent = nullptr);

    // The record of a template as pages know it, and its files when they know them. What follows comes by signals. True
    // when nothing could begin. The asker is the page API that it is for.
    bool requestSmartAnimation(const QVariantMap& record, const QVariantMap& files, QObject* asker = nullptr);

    // What is selected, in words: "type" and "feature".
    HRESULT getStructureInfo(QJsonObject* out) const;
    QString getSelectedObject() const; // {"is_ok", "exist"}

    static bool canRemoveAnimation();
    // Asks first. From the selected shapes, else from the selected slides; the anchor is in the window for the dialogs.
    HRESULT removeSmartAnimation(QObject* anchor);

    HRESULT playDemoSlides(const QString& url, const QString& md5, QObject* asker = nullptr);

signals:
    void beginApplySmartAnimation();
    void applySmartAnimationFinish(); // only when it was applied

protected:
    bool parseTemplateInfo(const QVariantMap& record) override;
    void parseBulkDownloadInfo(const QJsonValue& data) override;
    bool applyTemplate() override;

private:
    struct Target {
        quint32 presentation = 0;
        int slide = -1;
        QVector<int> shapes; // as they were selected

        _Presentation* document() const; // null once it is closed
    };
    static Target selectedTarget();

    HRESULT applySmartAnimationFile(const QString& path);
    // Inside the step.
    HRESULT animate(_Slide& slide, _Slide& templateSlide, AnimationClass animationClass,
                    const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
    HRESULT tagAnimatedShapes(const BEAUTIFYDOCUMENT::DrawingShapes& shapes, AnimationClass animationClass);
    QString newDynamicNumberIndex();
    // After the step: what the user has to know of the result, or the result itself.
    void showResult(_Slide& slide, AnimationClass animationClass, int shapeCount);
    void checkDynamicNumberDuration(_Slide& slide);
    void tell(const QString& text); // in a later turn, unless the document is closed by then

    HRESULT removeShapesAnimation(_Slide& slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
    HRESULT removeFromSlide(_Slide& slide);

    Target m_target;
    qint64 m_lastIndex = 0;
    DemoSlides* m_demo;
};
