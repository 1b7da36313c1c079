// Reports, once for each, when the user deletes a slide that a summary has made, or undoes its making.
#pragma once

#include <QMap>
#include <QObject>
#include <QString>

class KxPandoSmartSummarizeReporter : public QObject
{
    Q_OBJECT

public:
    static KxPandoSmartSummarizeReporter* instance(); // null once the module is unloaded

    KxPandoSmartSummarizeReporter();

    QString newSlideId(); // of the current slide, which a summary has just made; empty without one

private slots:
    void onTransactionUndo();
    void onTransactionStart();
    void onTransactionCommit(const QString& name);
    void onReportCommandClick(uint documentId, uint slideId, const QString& command);

private:
    // By the ids of documents.
    QMap<uint, uint> m_pendingSlides; // made by the last step
    QMap<uint, uint> m_slidesAtStart; // current when the last step began
    QMap<uint, QMap<uint, QString>> m_generatedSlides;
};
