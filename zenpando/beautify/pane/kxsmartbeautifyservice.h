// What the panes of all views share: it opens and closes them, and knows the ids under which their work is reported.
#pragma once

#include <QHash>
#include <QJsonObject>
#include <QMap>
#include <QObject>
#include <QPointer>
#include <QVariantMap>

class KxSmartBeautifyPane;
class KxView;
class QWidget;
class _Presentation;
class _Slide;
struct RecognitionSnapshot;

// What was last applied to a slide.
struct SmartBeautifyInfo {
    QString featureName;
    int smartLayoutType = -1; // 0, 1, or -1 for all others
};

class KxSmartBeautifyService : public QObject
{
    Q_OBJECT

public:
    explicit KxSmartBeautifyService(QObject* parent = nullptr);

    // Opens the pane of the current view, or closes it. The source names the place that was clicked.
    void onSmartBeautifyEntrance(const RecognitionSnapshot* snapshot, bool fromList, const QString& source);
    void onFullTextBeautifyButtonClicked(const QString& source, const QString& button);

    // Names the work on one slide; made when it is first asked for. Empty for an unknown view.
    QString pathId(const KxView* view, bool resetIfPaneGone = false);
    void clearPathId(const KxView* view);
    QString documentId(const _Presentation* presentation); // the same for as long as it is open; empty for null

    // The user's own choice. Slides can have pictures that mustn't be cropped besides.
    bool denyCrop() const { return m_denyCrop; }
    void setDenyCrop(bool deny, bool notify);

    QHash<const _Slide*, SmartBeautifyInfo>& smartBeautifyInfos() { return m_infos; }

    // The indexes are those of buildSlideDesignIndexes. Their designs get a "masterType", by "cat" and "tdx" written
    // together; "slidesScheme" tells the looks of the slide and, from the nearest on, of its neighbours.
    static QJsonObject buildDesignInfo(const QVariantMap& indexes, const QMap<QString, int>& masterTypes,
                                       _Presentation* presentation, bool withNeighbours);

signals:
    void denyCropChanged();

private:
    struct SmartBeautifyButtonInfo {
        QPointer<KxSmartBeautifyPane> pane;
        QString pathId;
    };

    void registerView(KxView* view);

    QHash<const KxView*, SmartBeautifyButtonInfo> m_views;
    QHash<const _Presentation*, QString> m_documentIds;
    QHash<const _Slide*, SmartBeautifyInfo> m_infos;
    bool m_denyCrop = false;
};
