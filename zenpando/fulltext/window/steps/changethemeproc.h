// Gives the slides of a working copy a theme. First they are recognised and moved onto standard layouts, once; then they
// take the theme. Each start ends with one finished(); deleting the object before takes back what is half done.
#pragma once

#include "host/base/result.h"

#include <QJsonArray>
#include <QObject>
#include <QVariantMap>

#include <memory>
#include <optional>
#include <vector>

class Design;
class KUndoTransactionGuard;
class _Presentation;

namespace slide_theme
{
class ChangeThemeTimeInfoCollector;
}
namespace theme
{
class KxApplyTheme;
}

namespace fulltext_beautify::proc
{

class ChangeThemeProc : public QObject
{
    Q_OBJECT

public:
    // Indexes count from 0. The collector may be null.
    ChangeThemeProc(_Presentation& presentation, std::vector<int> slideIndexes,
                    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> themeEvent, QObject* parent);
    ~ChangeThemeProc() override;

    void skipStandardLayout() { m_skipsStandardLayout = true; } // the slides have been through it

    void preStandardLayout(); // ends in standardLayoutFinished or failure
    // {"datas": {"id"}, "lists", "templateInfo", "fonts": {"lists"}, "color"}. E_FAIL without a theme's number.
    HRESULT start(const QVariantMap& theme);

    void halt(); // takes back what is half done; nothing more is told

    int templateId() const { return m_datas.value(QStringLiteral("id")).toInt(); }
    QVariantMap datas() const { return m_datas; }
    QJsonArray recognizeResult() const { return m_recognizeResult; } // by slide; an item is null where nothing is known

    enum Error : int { NoApplier = -99, UnknownError = -4, ServerError = -3, NetworkError = -2, Timeout = -1 };
    int errorCode() const;

signals:
    void success();
    void failure();
    void finished(bool ok); // after one of the two
    void slideFinished(int slideIndex, int state); // from 1; state 1: it has the theme
    void standardLayoutFinished();
    void recognizeFinished();

private:
    theme::KxApplyTheme& ensureApplyTheme();
    HRESULT startChangeTheme(const QVariantMap& theme);
    void onStandardLayoutFinished();
    void onApplyThemeFinished();
    void endChangeTheme(const QString& reason);

    _Presentation& m_presentation;
    const std::vector<int> m_slideIndexes;
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_themeEvent;
    QVariantMap m_datas;
    QJsonArray m_recognizeResult;
    theme::KxApplyTheme* m_applier = nullptr; // a child
    std::unique_ptr<KUndoTransactionGuard> m_layoutStep; // while the slides move onto standard layouts
    std::optional<QVariantMap> m_waiting; // a theme that came meanwhile
    QString m_failure = QStringLiteral("failure");
    bool m_skipsStandardLayout = false;
    bool m_hasSucceeded = false;
};

// One text slide, back on its standard layout, takes a design that is there already. Indexes count from 0.
struct SingleSlideThemeProc {
    static HRESULT apply(_Presentation& working, _Presentation& snapshot, Design& design, int slideIndex);
};

} // namespace fulltext_beautify::proc
