// The page has chosen a family of layouts. The service tells for each slide which of them suits it and which unit goes
// where. Slides that open a section and hold the same units are asked for together, so that they look alike.
#pragma once

#include "zenpando/fulltext/engine/matching/kxfulltextmatchdownload.h"
#include "zenpando/online/downloads/templatedownloadrunners.h"

#include <QSet>

#include <deque>

class kxTidyLayoutMatchDownload : public kxFullTextMatchDownload
{
    Q_OBJECT
public:
    explicit kxTidyLayoutMatchDownload(KxFullBeautifyController& controller);

protected:
    void reset() override;
    bool prepare(CommandResult& result, const QVariantMap& parameters) override;
    void matchSlide(CommandResult& result) override;
    void matchSections(const std::vector<CommandResult*>& results) override;

private:
    using Group = QList<QPointer<CommandResult>>;

    QString matchKey(const CommandResult& result) const;
    void askForLayout(CommandResult& result);
    void askForSpecialPages(const Group& group);
    void endLayoutRequest();
    void takeMatches(const Group& group, const QJsonObject& match);
    void takeFiles(const Group& group, const QJsonArray& files);
    void endAll(const Group& group, Status status);

    int m_layoutId = -1;
    QSet<QString> m_files;
    int m_layoutRequests = 0; // on their way
    std::deque<QPointer<CommandResult>> m_parked;
    TemplateDownloadRunners m_downloads;
};
