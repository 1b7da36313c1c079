// New colours and fonts for all slides of a working copy. They reach every design that a slide uses, and the one that
// further slides are to get.
#pragma once

#include "host/base/result.h"

#include <QObject>
#include <QPointer>
#include <QVariantMap>

#include <memory>

class Design;
class _Presentation;

namespace slide_theme
{
class CloudFont;
}

namespace fulltext_beautify::proc
{

struct ChangeColorsProc {
    // {"colors": {"color_scheme"}, "style"}. The design may be null.
    static HRESULT start(_Presentation& presentation, Design* keptDesign, const QVariantMap& colors);
};

// The fonts are fetched first. Each start ends with one finished(), in a later turn.
class ChangeFontProc : public QObject
{
    Q_OBJECT

public:
    ChangeFontProc(_Presentation& presentation, Design* keptDesign, QObject* parent);
    ~ChangeFontProc() override;

    void start(const QVariantMap& params); // {"fonts": [{"use_type", "name"}]}

signals:
    void finished(bool ok);

private:
    void onDownloadFontSuccess();
    bool applyToSlides(const QVariantList& fonts);

    _Presentation& m_presentation;
    Design* m_keptDesign;
    QVariantMap m_params;
    std::unique_ptr<slide_theme::CloudFont> m_cloudFont;
};

} // namespace fulltext_beautify::proc
