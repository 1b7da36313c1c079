// The engine without a page: whoever makes one gives it a presentation and the parameters of one command, and hears two
// signals. The changed slides go into the presentation itself, or into a target that was given.
#pragma once

#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

class LookColors;

class KxFullBeautifyControllerTp : public KxFullBeautifyController
{
    Q_OBJECT
public:
    explicit KxFullBeautifyControllerTp(QObject* parent = nullptr, _Presentation* target = nullptr);

    void attachPresentation(_Presentation* presentation); // null: the active one

    // "method", "slideIndexs", "width" and "height", and what the command needs. The end comes later as a signal; after
    // a failure nothing follows. With "userTarget" false the slides go into the target, if there is one.
    HRESULT apply(const QVariantMap& parameters) override;
    QString entrance() const override { return QStringLiteral("lumeo-sidebar"); }
    void updateProgress(double, int) override {} // its owner counts slides

signals:
    void sigSlideFinished(int done, int total);
    void sigFullTextBeautifyApplyFinished(bool ok);

protected slots:
    void onSlideFinished(int slideIndex, int status) override;
    void onSlideBeautifyAllFinished() override;
    void onEndApplyTemplate(bool ok) override;

private:
    HRESULT applyParameters(const QVariantMap& parameters);
    HRESULT joinDesigns() const;
    HRESULT colorSlidesWithoutLook(const LookColors& colors) const;

    _Presentation* m_target;
    std::weak_ptr<const void> m_targetLife;
    bool m_isUserTarget = true;
    bool m_changesSkin = false;
};
